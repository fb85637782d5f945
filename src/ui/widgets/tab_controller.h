#pragma once

#include "engine/scene/collider.h"
#include "engine/scene/node.h"

namespace client {

class TabController;

// A tab: its looks, and the page that it shows. One whose collider is off can't be chosen and keeps its
// looks.
class TabButton : public Component {
    CLIENT_COMPONENT(TabButton, Component)
public:
    Ref<Node> objHighLight, objNormal, targetObject;
    Ref<Node> objDisable; // none: the child "SpriteDis"

    void HighLightTab(bool bHighLight);
    void SetLightTabEnabled(bool bEnabled);
    void OnTabClick(); // for the button's click

    void Awake() override;

private:
    Ref<TabController> m_curController;
};

// Tabs of which one is chosen. They are the children of the grid on its node or on that one's first child.
class TabController : public Component {
    CLIENT_COMPONENT(TabController, Component)
public:
    using TabChangedDelegate = MyAction<TabButton*>;

    int32_t startSelectTab = 0; // among all children of the grid
    TabChangedDelegate delTabChanged;

    void InitData(); // once
    void InitGrid(); // finds the tabs anew, after some came or went
    void OnTabClicked(TabButton* curTab);
    Node* ChangeTab(const std::string& tabName); // the page that shows then
    void EnableClick(bool bEnable) { m_bEnableClick = bEnable; }
    TabButton* GetTabButton(const std::string& tabName);
    TabButton* GetHighlightTab() const { return curHighLightTab; }
    void SortTabGrid();

    void Awake() override { InitData(); }

private:
    Node* FindTab(const std::string& tabName) const;
    Node* Change(TabButton* curTab);

    Ref<TabButton> curHighLightTab;
    Ref<Node> m_grid;
    bool m_bEnableClick = false;
    std::vector<Ref<TabButton>> tabBtnList;
};

} // namespace client
