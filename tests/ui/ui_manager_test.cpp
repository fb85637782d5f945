/*
 * Opens and closes panels through UIManager and checks which are shown, what the callbacks are
 * told and which layers are switched on. The fixture packs a small template for each of seven
 * panels, whose types decide the layer, the stacking and whether a closed panel is kept. A ShowUI
 * whose last argument is false loads within the call, so its result can be checked on the next
 * line. Otherwise the file is read beside the frames, and the tests run frames until the callback
 * has spoken. Told and Layers turn the outcome into short texts for comparison.
 */
#include "ui/framework/ui_manager.h"

#include "config/running_scene.h"
#include "lobby/user_account_data.h"
#include "support/held_file.h"
#include "ui/framework/ui_tools.h"
#include "ui/panels_fixture.h"
#include "ui/toolkit/ui_panel.h"

namespace client {

CLIENT_COMPONENT_FIELDS(RoutineHost)

namespace {

// The panels are fields with initial values, so they are complete when the constructor's body
// packs their templates. "Part" starts inactive, so that showing "Inner" has something to turn on.
class UIManagerTest : public PanelsTest {
protected:
    UIManagerTest() {
        for (const UIPathData* panel : {&m_Login, &m_Base, &m_Map, &m_Shop, &m_Chest, &m_Question, &m_Tip})
            AddPanel(*panel, "    node Part\n        active = false\n        node Inner\n");
    }

    // What an opening told, and how.
    UIManager::OnOpenUIDelegate Teller() {
        // Adds "+" for an opened and "-" for a failed panel, then the parameter. Since it appends,
        // a callback that came twice would show as "+1+1".
        return [this](bool isOpen, const Value& param) { m_Told += (isOpen ? "+" : "-") + param.ToText(); };
    }
    // Empties the record as it reads it, so a later check sees just what came in between.
    std::string Told() { return std::exchange(m_Told, {}); }

    // The layers that may be switched, in order.
    std::string Layers() const {
        // Reads each layer's own switch and not whether its parents are on. The positions in the
        // text are those of the root's first seven children.
        std::string shown;
        for (int32_t i = 0; i < 7; ++i)
            shown += m_Root->Child(i)->IsActiveSelf() ? '+' : '-';
        return shown;
    }

    const UIPathData m_Login{"Prefab/Test/TestLogin", UITYPE::TYPE_LOGIN},
        m_Base{"Prefab/Test/TestBase", UITYPE::TYPE_BASE},
        m_Map{"Prefab/Test/TestMap", UITYPE::TYPE_POP_COVER},
        m_Shop{"Prefab/Test/TestShop", UITYPE::TYPE_POP_HIDE},
        m_Chest{"Prefab/Test/TestChest", UITYPE::TYPE_POP_COVER},
        m_Question{"Prefab/Test/TestQuestion", UITYPE::TYPE_MESSAGE},
        m_Tip{"Prefab/Test/TestTip", UITYPE::TYPE_TIP, false};
    std::string m_Told;
};

TEST_F(UIManagerTest, NamesArePathsEndsAndTheFirstRecordDecides) {
    EXPECT_EQ(UIPathData::NameOf("Prefab/Tips/ConnectTips"), "ConnectTips");
    EXPECT_EQ(UIPathData::NameOf("LoginPanel"), "LoginPanel");
    // A slash at the very beginning does not separate anything, while one at the end leaves an
    // empty name.
    EXPECT_EQ(UIPathData::NameOf("/LoginPanel"), "/LoginPanel");
    EXPECT_EQ(UIPathData::NameOf("Prefab/"), "");
    // Asks for true under a name that UIDefine has already recorded with false; the earlier record
    // must stay.
    const UIPathData other("Elsewhere/BattleKillTipUI", UITYPE::TYPE_TIP, true);
    EXPECT_FALSE(UIPathData::DicUIName().at(other.name).isDestroyOnUnload);
    EXPECT_EQ(UIDefine::Find("WeaponLevelUpPanel"), &UIDefine::WeaponLevelUpPanel);
    EXPECT_EQ(UIDefine::Find("CampsiteUpdatePanel")->path, "Prefab/BattleBase/CampsiteUpdatePanel");
    EXPECT_EQ(UIDefine::Find("Nothing"), nullptr);
}

TEST_F(UIManagerTest, RequestsForALoadingPanelMerge) {
    {
        // While the file is held, the loading cannot finish, so the second request surely meets
        // the first one under way.
        const HeldFile file(FileOf(m_Map));
        EXPECT_TRUE(UIManager::ShowUI(m_Map, Teller(), 1));
        // Joins the loading and returns false. Its wish not to show the panel replaces the earlier
        // one, but its callback is dropped: "+1" is told and the panel is there, hidden.
        EXPECT_FALSE(UIManager::ShowUI(m_Map, Teller(), 2, false));
    }
    RunUntil([&] { return !m_Told.empty(); });
    EXPECT_EQ(Told(), "+1");
    ASSERT_NE(m_Manager->GetUIObjByPath(m_Map.name), nullptr);
    EXPECT_FALSE(IsOpen(m_Map));

    EXPECT_TRUE(UIManager::ShowUI(m_Map, Teller(), 3));
    EXPECT_EQ(Told(), "+3"); // at once, since it is there
    EXPECT_TRUE(IsOpen(m_Map));

    {
        const HeldFile file(FileOf(m_Shop));
        UIManager::ShowUI(m_Shop, Teller());
        // Closing a panel that is still loading calls the opening off, and its callback stays
        // silent too.
        UIManager::CloseUI(m_Shop);
    }
    UIManager::ShowUI(m_Chest, Teller(), 4); // as long on its way, so the first would be there by then
    RunUntil([&] { return IsOpen(m_Chest); });
    Frames(20);
    EXPECT_EQ(Told(), "+4");
    EXPECT_FALSE(IsOpen(m_Shop));
}

TEST_F(UIManagerTest, WhatCannotBeShownLeavesNothingBehind) {
    // Types that ShowUI does not open. It says so by returning false and leaves the callback
    // alone, unlike a missing file below, which returns true and tells "-5".
    for (UITYPE type : {UITYPE::TYPE_ITEM, UITYPE::TYPE_NAMEBOARD, UITYPE::INVALID}) {
        EXPECT_FALSE(UIManager::ShowUI({m_Map.path, type}, Teller()));
        EXPECT_EQ(Told(), "");
    }
    const UIPathData missing("Prefab/Test/Missing", UITYPE::TYPE_POP_COVER);
    EXPECT_TRUE(UIManager::ShowUI(m_Map, {}, {}, true, false));
    EXPECT_TRUE(UIManager::ShowUI(missing, Teller(), 5, true, false));
    EXPECT_EQ(Told(), "-5");
    // Throws away the messages about the missing file, so that the check at the end sees later
    // ones alone.
    m_Errors.Take();
    UIManager::CloseUI(m_Map); // on top of the stack, so that nothing comes back
    Frames(20);
    EXPECT_FALSE(IsOpen(m_Map));
    // Silence means that nothing tried to load the missing panel again when the map was closed.
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(UIManagerTest, ClosingAPopUpOpensTheOneBelow) {
    UIManager::ShowUI(m_Map, {}, {}, true, false);
    UIManager::ShowUI(m_Shop, {}, {}, true, false);
    // Whoever opens later lies higher.
    EXPECT_GT(m_Manager->GetUIObjByPath(m_Shop.name)->GetComponent<UIPanel>()->Depth(),
              m_Manager->GetUIObjByPath(m_Map.name)->GetComponent<UIPanel>()->Depth());
    EXPECT_EQ(Layers(), "----+++");
    EXPECT_FALSE(IsOpen(m_Map)); // its layer is hidden
    UIManager::ShowUI(m_Chest, {}, {}, true, false);
    // Taken out from the middle of the stack, so closing the chest leads past the shop to the map.
    UIManager::CloseUI(m_Shop); // which stays away
    UIManager::CloseUI(m_Chest);
    // Gives the map time to come back, and the shop time to do so wrongly.
    Frames(20);
    EXPECT_TRUE(IsOpen(m_Map));
    EXPECT_FALSE(IsOpen(m_Shop));
    UIManager::CloseUI(m_Map);
    Frames(20);
    EXPECT_FALSE(IsOpen(m_Map) || IsOpen(m_Shop) || IsOpen(m_Chest));
}

TEST_F(UIManagerTest, ClosedPanelsAreKeptHiddenOrDestroyed) {
    struct Case {
        const UIPathData& panel;
        bool isKept;
    };
    // The base panel and the question are both recorded without a third value, yet one is kept and
    // the other is not: the type has a say besides the flag.
    for (const Case& c : {Case{m_Tip, true}, {m_Base, true}, {m_Question, false}}) {
        SCOPED_TRACE(c.panel.name);
        UIManager::ShowUI(c.panel, {}, {}, true, false);
        const Ref<Node> first = m_Manager->GetUIObjByPath(c.panel.name);
        UIManager::CloseUI(c.panel);
        EXPECT_FALSE(first->IsActive());
        // Lets a destruction that was put off until the frame take place before the panel is
        // opened again.
        Frames();
        UIManager::ShowUI(c.panel, {}, {}, true, false);
        EXPECT_TRUE(IsOpen(c.panel));
        // The same node means that it was just hidden, another one that it was loaded anew.
        EXPECT_EQ(m_Manager->GetUIObjByPath(c.panel.name) == first.Get(), c.isKept);
    }
    // One that somebody destroyed is loaded again.
    m_Manager->GetUIObjByPath(m_Tip.name)->DestroyNow();
    UIManager::ShowUI(m_Tip, {}, {}, true, false);
    EXPECT_TRUE(IsOpen(m_Tip));
}

TEST_F(UIManagerTest, WhatOpensAndClosesSwitchesLayers) {
    EXPECT_EQ(Layers(), "+++++++");
    const auto open = [&](const UIPathData& panel) {
        UIManager::ShowUI(panel, {}, {}, true, false);
        return Layers();
    };
    const auto close = [&](const UIPathData& panel) {
        UIManager::CloseUI(panel);
        return Layers();
    };
    EXPECT_EQ(open(m_Login), "-++---+");
    EXPECT_EQ(open(m_Tip), "-++--++");
    // From "-++--++" the second layer goes off with the login panel and the fourth comes back. The
    // sixth, which the tip switched on, stays.
    EXPECT_EQ(close(m_Login), "--++-++");
    // The same text as at the first opening: the login panel switches the tip's layer off again
    // although nobody closed the tip.
    EXPECT_EQ(open(m_Login), "-++---+");
    EXPECT_EQ(open(m_Base), "--+++++");
    EXPECT_FALSE(IsOpen(m_Login));
    EXPECT_EQ(open(m_Shop), "----+++");
    // Back to what the base panel had set before the shop hid it.
    EXPECT_EQ(close(m_Shop), "--+++++");
    UIManager::CloseBattleBaseAndTipUI();
    EXPECT_EQ(Layers(), "---++-+");
    // After that call the tip's layer stays off even when a tip is opened, until the layers are
    // switched on together.
    EXPECT_EQ(open(m_Tip), "---++-+");
    UIManager::EnableAllUIVisible(true);
    EXPECT_EQ(Layers(), "+++++++");
}

TEST_F(UIManagerTest, ShowActionsOpenAndCloseByName) {
    QueueShow(Show::UiShow{m_Question.name, Teller(), std::string("text")});
    QueueShow(Show::UiSubPathShow{true, m_Question.path, "Part/Inner"});
    // Queued actions do nothing until the queue runs.
    EXPECT_FALSE(IsOpen(m_Question));
    // Loads the panel beforehand, so that the queued opening finds it there and can tell at once,
    // and the path below it exists for the second action.
    UIManager::ShowUI(m_Question, {}, {}, true, false);
    RunQueue();
    EXPECT_EQ(Told(), "+text");
    // A node counts as active just when its parents are too, so "Part" must have been switched on
    // along with "Inner".
    EXPECT_TRUE(m_Manager->GetUIObjByPath(m_Question.name)->Find("Part/Inner")->IsActive());
    QueueShow(Show::UiClose{m_Question.name});
    RunQueue();
    EXPECT_FALSE(IsOpen(m_Question));
    // The closed question is gone, so the search gives null and leaves a message with the panel's
    // path.
    EXPECT_EQ(UITools::FindSubPathObj(m_Question.path, "Part"), nullptr);
    EXPECT_EQ(m_Errors.Take(),
              "SetTransSameWithUIPathPos find uiObj failed, UIDefinePath " + m_Question.path + "\n");
}

TEST_F(UIManagerTest, ScriptsOpenTheScenesPanels) {
    UserAccountData::SetIsLogin(true);
    m_Manager->OnSceneEnter();
    EXPECT_EQ(RunQueue(), "WaitingPanel_WaitingAni ");
    // The lobby is opened some frames after the waiting panel, not in the same step.
    Frames(8);
    EXPECT_EQ(RunQueue(), "UIRootControl.ShowLobbyUI(True) ");
    UserAccountData::SetIsLogin(false);
    m_Manager->OnSceneEnter();
    // As long as the lobby took above, so an opening that was merely late would show.
    Frames(8);
    EXPECT_EQ(RunQueue(), "");
    // In these scenes the panel is asked for right on entering, with no frames between.
    for (int32_t scene : {RunningScene::LOADING, 2}) {
        RunningScene::Current().SceneId = scene;
        m_Manager->OnSceneEnter();
        EXPECT_THAT(RunQueue(), testing::StartsWith(scene == 2 ? "UIRootControl.ShowBattleReadyUI("
                                                               : "UIRootControl.ShowLoadingUI("));
    }
    // The running scene is shared with other tests and has to go back to its initial state.
    RunningScene::Current() = {};
}

TEST_F(UIManagerTest, ASceneEndTakesAllButLoginAndLoadingPanels) {
    AddPanel(UIDefine::LoadingPanelRoot);
    UIManager::ShowUI(UIDefine::LoadingPanelRoot, {}, {}, true, false);
    // Closing would keep this one hidden for later, but the scene's end takes it from view as
    // well.
    UIManager::ShowUI(m_Tip, {}, {}, true, false);
    UIManager::ShowUI(m_Map, {}, {}, true, false);
    m_Manager->OnSceneExit();
    Frames();
    EXPECT_FALSE(IsOpen(m_Tip));
    EXPECT_FALSE(IsOpen(m_Map));
    EXPECT_TRUE(UIManager::IsShowLoadingPanel());
    UIManager::CloseLoadingPanel();
    EXPECT_FALSE(UIManager::IsShowLoadingPanel());
}

TEST_F(UIManagerTest, ASceneEndGivesUpWhatIsStillLoading) {
    UIManager::ShowUI(m_Map, Teller(), 1);
    UIManager::ShowUI(m_Base, Teller(), 2);
    m_Manager->OnSceneExit();
    Told();                                 // a reading thread may have been quicker than this one
    // Were the first request for it still alive, this one would merge with it and "+2" would be
    // told in place of "+3".
    UIManager::ShowUI(m_Base, Teller(), 3); // the next scene wants it, too
    RunUntil([&] { return !m_Told.empty(); });
    // Time enough for the map to appear after all, if its loading had not been given up.
    Frames(20);
    EXPECT_EQ(Told(), "+3");
    EXPECT_FALSE(IsOpen(m_Map));
    EXPECT_TRUE(IsOpen(m_Base));
}

} // namespace
} // namespace client
