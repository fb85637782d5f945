#include "app/dictionary_text.h"

#include "config/text/text_helper.h"
#include "engine/render/text_renderer.h"

namespace client {

CLIENT_COMPONENT_FIELDS(DictionaryText, m_DictionaryId)

void DictionaryText::Show() {
    if (TextRenderer* text = GetComponent<TextRenderer>())
        text->m_Text = TextHelper::GetStrDicByID(m_DictionaryId);
}

} // namespace client
