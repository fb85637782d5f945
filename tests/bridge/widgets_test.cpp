/*
 * Hands UI components to Lua and checks both directions: what a script sets or calls takes effect
 * in the widget, and what the widget raises reaches the script's functions. Run passes its further
 * arguments to the script, which takes them from "...", and an empty result means that the
 * script's asserts held. Nodes are made below m_Top, which the fixture destroys after each test.
 */
#include "bridge/bridge.h"
#include "engine/scene/node.h"
#include "support/script_events.h"
#include "support/script_fixture.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_progress_bar.h"
#include "ui/toolkit/ui_scroll_view.h"
#include "ui/widgets/tab_controller.h"
#include "ui/widgets/ui_wrap_table.h"

namespace client {
namespace {

class WidgetsForScripts : public ScriptFixture {
protected:
    static void SetUpTestSuite() { ExposeBridge(); }
    ~WidgetsForScripts() override { m_Top->DestroyNow(); }

    Node* m_Top = Node::Create("Top");
};

// Hear is added to the toggle twice but called once per change, else "true1x" would stand there
// twice. The second entry comes from the slider, and after Remove the last change of the toggle
// adds nothing. Setting the input's text isn't submitting it, so the function that raises an error
// must stay silent.
TEST_F(WidgetsForScripts, CallTheirFunctions) {
    auto toggle = Node::Create("Toggle", m_Top)->AddComponent<UIToggle>();
    auto slider = Node::Create("Slider", m_Top)->AddComponent<UISlider>();
    auto input = Node::Create("Input", m_Top)->AddComponent<UIInput>();
    EXPECT_EQ(Run(R"(
        local toggle, slider, input = ...
        local heard = ""
        local function Hear() heard = heard .. tostring(toggle.Value) .. slider.Value .. input.Value .. " " end
        toggle.m_OnChange:Add(Hear)
        toggle.m_OnChange:Add(Hear)
        slider.m_OnChange:Add(Hear)
        input.m_OnSubmit:Add(function() error("nobody submitted") end)
        input.Value = "x"
        toggle.Value = true
        slider.Value = 0.5
        toggle.m_OnChange:Remove(Hear)
        toggle.Value = false
        assert(heard == "true1x true0.5x ", heard)
    )",
                  toggle, slider, input),
              "");
}

TEST_F(WidgetsForScripts, ShowTabsAndRows) {
    Node* grid = Node::Create("Tabs", m_Top);
    grid->AddComponent<UIGrid>();
    for (const char* name : {"Tribes", "Weapons"}) {
        Node* tab = Node::Create(name, grid);
        tab->AddComponent<TabButton>()->targetObject = Node::Create("Page", tab);
    }
    // Added when both tabs already hang below the grid; the script then asks for them by the names
    // of their nodes.
    auto tabs = grid->AddComponent<TabController>();
    auto row = Node::Create("Row", m_Top)->AddComponent<UIWrapTable>();
    auto rows = Node::Create("Rows", m_Top)->AddComponent<UIWrapContent>();
    // ChangeTab calls the delegate before it returns, so chosen can be checked right away.
    // UpdateItem hands on the item, its place and its index: "Page", 1 and 12 joined give
    // "Page112".
    EXPECT_EQ(Run(R"(
        local tabs, row, rows = ...
        local chosen, filled
        tabs.delTabChanged = Game.UI.TabController.TabChangedDelegate(function(tab) chosen = tab end)
        local weapons = tabs:GetTabButton("Weapons")
        local page = tabs:ChangeTab("Weapons")
        assert(chosen == weapons and tabs:GetHighlightTab() == weapons and page == weapons.targetObject)
        assert(page.IsActiveSelf and not tabs:GetTabButton("Tribes").targetObject.IsActiveSelf)
        row.onInitializeItem = function(item, place, index) filled = item.Name .. place .. index end
        row:UpdateItem(page, 1, 12)
        assert(filled == "Page112", filled)
        rows:SetOnInitializeItem(function(item, index) end)
    )",
                  tabs, row, rows),
              "");
    // The script has ended, yet the widget still holds its function. That function does nothing,
    // so the lack of an error is the whole result.
    rows->m_OnInitializeItem(m_Top, 1);
    EXPECT_EQ(m_Errors.Take(), "");
}

// The rounds build on each other: after the second registration a submit must still raise one
// event and not two, and after the third round none. The first letter tells the two registering
// names from the other.
TEST_F(WidgetsForScripts, HearOfSubmittedTextsOnce) {
    auto input = Node::Create("Input", m_Top)->AddComponent<UIInput>();
    for (const char* change : {"RegistUiputCallBack", "RegistUiputCallBack", "UnregistUiputCallBack"}) {
        EXPECT_EQ(Run(std::string("Game.Lua.LuaDataUtil.") + change + "(...)", input), "");
        // Made anew in each round, so it holds the events of this round alone.
        ScriptEvents events;
        input->m_OnSubmit();
        EXPECT_EQ(events.Take(), change[0] == 'R' ? "UI_SubmitText " : "");
    }
}

// Nil, an empty path and a node with nothing but a label must be tolerated. Where no result is
// compared, it is enough that the call raises no error.
TEST_F(WidgetsForScripts, AreAskedThroughLuaDataUtil) {
    auto label = Node::Create("Label", m_Top)->AddComponent<UILabel>();
    EXPECT_EQ(Run(R"(
        local Data, label = Game.Lua.LuaDataUtil, ...
        assert(Data.GetLabelLineCount(label) == 1 and Data.GetLabelLineCount(nil) == 0) -- an empty one
        Data.SetPlayerInfoRadarValue(label:GetNode(), 1, 1, 1, 1, 1)
        Data.ResizeTexture(nil)
        Data.ShowItemTip(label:GetNode(), 1)
        Data.CloseTip()
        assert(Data.LoadTexture("") == nil)
    )",
                  label),
              "");
}

} // namespace
} // namespace client
