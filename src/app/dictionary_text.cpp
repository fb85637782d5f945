/*
 * Puts the dictionary text for m_DictionaryId into the UILabel on the same node; without a label
 * nothing happens.
 */
#include "app/dictionary_text.h"

#include "config/text/text_helper.h"
#include "ui/toolkit/ui_label.h"

namespace client {

CLIENT_COMPONENT_FIELDS(DictionaryText, m_DictionaryId)

void DictionaryText::Show() {
    if (UILabel* label = GetComponent<UILabel>())
        label->SetText(TextHelper::GetStrDicByID(m_DictionaryId));
}

} // namespace client
