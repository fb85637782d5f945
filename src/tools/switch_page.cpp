/*
 * Builds a row of buttons from the list that Switches returns and keeps their texts current. Make
 * copies m_Button once for each entry, Update then shows, hides and relabels the copies each
 * frame, and Press finds an entry by its text and runs the same action as a click.
 */
#include "tools/switch_page.h"

#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SwitchPage, m_Button)

void SwitchPage::Make() {
    if (std::exchange(m_IsMade, true))
        return;
    for (Switch& entry : Switches()) {
        Node* node = m_Button ? Node::Copy(m_Button, m_Button->Parent()) : nullptr;
        if (node) {
            node->SetActive(true);
            // The action takes its own copy of press, since the entry is moved into m_Shown just
            // below.
            node->GetComponent<UIButton>()->m_OnClick.Set(MyAction<>([press = entry.press] { press(); }));
        }
        m_Shown.push_back(
            {std::move(entry), node, node ? node->Find("Text")->GetComponent<UILabel>() : nullptr});
    }
    if (m_Button)
        m_Button->SetActive(false);
}

void SwitchPage::Start() {
    Make();
    Update();
}

void SwitchPage::Update() {
    bool isChanged = false;
    for (const Shown& shown : m_Shown) {
        if (!shown.node)
            continue;
        const bool isThere = !shown.entry.isThere || shown.entry.isThere();
        // Compared before SetActive, which would wipe out the difference; the grid is laid out
        // again only after a change.
        isChanged = isChanged || shown.node->IsActiveSelf() != isThere;
        shown.node->SetActive(isThere);
        shown.label->SetText(shown.entry.text());
    }
    auto grid = isChanged ? m_Button->Parent()->GetComponent<UIGrid>() : nullptr;
    if (grid)
        grid->RepositionLater();
}

bool SwitchPage::Press(std::string_view text) {
    Make();
    for (const Shown& shown : m_Shown) {
        if (!shown.entry.text().starts_with(text) || (shown.entry.isThere && !shown.entry.isThere()))
            continue;
        shown.entry.press();
        return true;
    }
    return false;
}

} // namespace client
