/*
 * Switches a group of tabs and the pages that belong to them. A click goes from the tab up to its
 * controller, which drops it while clicks are off or the tab is already chosen; ChangeTab goes by
 * name and skips both checks. Either way Change does the switch and then tells the listener.
 */
#include "ui/widgets/tab_controller.h"

#include "core/log_util.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

CLIENT_COMPONENT_FIELDS(TabButton, objHighLight, objNormal, targetObject, objDisable)
CLIENT_COMPONENT_METHODS(TabButton, OnTabClick)
CLIENT_COMPONENT_FIELDS(TabController, startSelectTab)

namespace {

void SetShown(Node* node, bool isShown) {
    if (node)
        node->SetActive(isShown);
}

} // namespace

// ---- a tab

void TabButton::Awake() {
    // The child wins over a node that was set in the field.
    if (Node* disabled = GetNode()->Find("SpriteDis"))
        objDisable = disabled;
    SetShown(objDisable, false);
}

void TabButton::HighLightTab(bool bHighLight) {
    auto collider = GetComponent<Collider>();
    // Lets the controller call this on all its tabs without touching the looks of disabled ones.
    if (collider && !collider->IsEnabled())
        return;
    SetShown(objHighLight, bHighLight);
    SetShown(objNormal, !bHighLight);
    SetShown(targetObject, bHighLight);
}

void TabButton::SetLightTabEnabled(bool bEnabled) {
    if (auto collider = GetComponent<Collider>())
        collider->SetEnabled(bEnabled);
    SetShown(objHighLight, false);
    SetShown(objNormal, bEnabled);
    SetShown(objDisable, !bEnabled);
}

void TabButton::OnTabClick() {
    if (!m_curController && GetNode()->Parent())
        m_curController = GetNode()->Parent()->GetComponentAbove<TabController>();
    if (m_curController)
        m_curController->OnTabClicked(this);
}

// ---- the group

void TabController::InitData() {
    if (m_grid)
        return;
    // The grid is this node if it has a UIGrid or no children, otherwise its first child. Once
    // set, it also marks InitData as done.
    m_grid = GetComponent<UIGrid>() || GetNode()->ChildCount() == 0 ? GetNode() : GetNode()->Child(0);
    InitGrid();
    m_bEnableClick = true;
}

void TabController::InitGrid() {
    tabBtnList.clear();
    for (int32_t i = 0; m_grid && i < m_grid->ChildCount(); ++i) {
        auto tab = m_grid->Child(i)->GetComponent<TabButton>();
        if (!tab)
            continue;
        tabBtnList.push_back(tab);
        // The index counts children without a TabButton too: with a title before two tabs, 1 picks
        // the first tab. The listener isn't told of this choice.
        if (i == startSelectTab)
            curHighLightTab = tab;
        tab->HighLightTab(i == startSelectTab);
    }
}

void TabController::OnTabClicked(TabButton* curTab) {
    if (m_bEnableClick && curTab != curHighLightTab)
        Change(curTab);
}

Node* TabController::ChangeTab(const std::string& tabName) {
    InitData();
    Node* tab = FindTab(tabName);
    return tab ? Change(tab->GetComponent<TabButton>()) : nullptr;
}

TabButton* TabController::GetTabButton(const std::string& tabName) {
    // Before InitData there is no grid to search, so the answer is null; ChangeTab sets the grid
    // up itself.
    Node* tab = m_grid ? FindTab(tabName) : nullptr;
    return tab ? tab->GetComponent<TabButton>() : nullptr;
}

Node* TabController::FindTab(const std::string& tabName) const {
    Node* tab = m_grid->Find(tabName);
    if (!tab)
        LogUtil::ErrorLog("can not find tabButton{0}", tabName);
    return tab;
}

Node* TabController::Change(TabButton* curTab) {
    // All go off before one goes on, so a page that two tabs share ends up shown.
    for (TabButton* tab : tabBtnList)
        tab->HighLightTab(false);
    if (curTab)
        curTab->HighLightTab(true);
    // Set before the listener runs, so that it can already ask for the new tab.
    curHighLightTab = curTab;
    delTabChanged(curTab);
    return curHighLightTab ? curHighLightTab->targetObject : nullptr; // the listener may have chosen another
}

void TabController::SortTabGrid() {
    if (auto grid = m_grid ? m_grid->GetComponent<UIGrid>() : nullptr)
        grid->Reposition();
}

} // namespace client
