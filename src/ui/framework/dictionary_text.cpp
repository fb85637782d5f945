/*
 * Sets the text for m_DictionaryId on the label of the same node, on enabling or, through ShowAll,
 * for the scene's and the lasting trees together.
 */
#include "ui/framework/dictionary_text.h"

#include "config/text/text_helper.h"
#include "engine/scene/node_tree.h"
#include "lobby/user_account_data.h"
#include "ui/toolkit/ui_label.h"

namespace client {

CLIENT_COMPONENT_FIELDS(DictionaryText, m_DictionaryId)

void DictionaryText::Show() {
    if (UILabel* label = GetComponent<UILabel>())
        label->SetText(TextHelper::GetStrDicByID(m_DictionaryId));
}

void DictionaryText::ShowAll() {
    for (const auto* nodes : {&NodeTree::SceneNodes(), &NodeTree::LastingNodes()}) {
        for (Node* top : *nodes) {
            for (DictionaryText* text : top->GetComponentsBelow<DictionaryText>(true))
                text->Show();
        }
    }
}

void DictionaryText::OnEnable() {
    // A label enabled before the launch stays as it is until a later Show or enabling.
    if (UserAccountData::IsLaunch)
        Show();
}

} // namespace client
