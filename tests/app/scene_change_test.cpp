/*
 * Takes the launched client from the lobby into battles and back, and checks which scenes it
 * passes, what stays on the screen and what is left behind. A change of scene is only asked for
 * through GameProcedure and happens in later frames, so a test asks first and then lets frames
 * pass with Until, Frames or WayTo. The managers are shared by the whole process, and so tests
 * that start a battle return to the lobby before they end. The later tests cover message boxes,
 * failed loading, turning back on the way, time and memory.
 */
#include "launched_fixture.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/platform/window.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "lobby/user_account_data.h"
#include "net/net_host.h"
#include "support/fake_clock.h"
#include "support/other_threads.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/message_box.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_root.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <malloc.h>

namespace client {
namespace {

using testing::HasSubstr;

// Two kinds of number: 12 is the battle that CopySceneId names, 10 the scene in which it runs and
// which WayTo reports.
constexpr int32_t BATTLE = 12, BATTLE_SCENE = 10;

// From the lobby to battles and back, with the game's own data.
class SceneChangeTest : public LaunchedFixture {
protected:
    // The battle must be chosen before the scene is asked for. On return the lobby is still
    // running. Static, so that it can also be passed as a plain function pointer.
    static void GoToBattle() {
        LocalBattle::Choose({BATTLE, 6, 1});
        GameProcedure::ChangeScene(BATTLE_SCENE);
    }
    // Each scene that ran, in their order, until the given one does.
    static std::string WayTo(int32_t sceneId) {
        std::string way;
        const auto isThere = [&] {
            // The space keeps the ids apart. Without it a way that ends with 10 would also seem to
            // end with 0, and the return to the lobby would never be written down.
            const std::string id = " " + std::to_string(m_Scenes.GetRunningScene());
            if (!way.ends_with(id))
                way += id;
            return m_Scenes.GetRunningScene() == sceneId;
        };
        EXPECT_TRUE(Until(isThere));
        return way;
    }

    static inline SceneManager& m_Scenes = SceneManager::Instance();
};

TEST_F(SceneChangeTest, ToABattleAndBackAgainAndAgain) {
    // Three rounds, as what one battle forgets to reset shows only in the next.
    for (int32_t i = 0; i < 3; ++i) {
        EXPECT_TRUE(m_Scenes.IsOnLobbyScene());
        GoToBattle();
        m_Errors.Take();
        // The way in leads through the loading scene, 1, while the way back goes straight from 10
        // to 0.
        EXPECT_EQ(WayTo(BATTLE_SCENE), " 0 1 10") << m_Errors.Take();
        EXPECT_EQ(RunningScene::Current().CopySceneId, BATTLE);
        EXPECT_TRUE(Until([] { return LockstepManager::Instance().CurProcessTurnId() == 100; }));
        EXPECT_EQ(CombatUtil::GetCurPlayerCount(), 6);
        GameProcedure::ChangeToLobbyScene();
        EXPECT_EQ(WayTo(RunningScene::LOBBY), " 10 0");
        EXPECT_EQ(RunningScene::Current().CopySceneId, -1);
        // A lockstep that was still running would have counted turns again within these frames.
        Frames(10);
        EXPECT_EQ(LockstepManager::Instance().CurProcessTurnId(), 0u);
    }
}

// Calls the receivers directly, without a place on the screen, so what lies over the button
// doesn't matter. A failed ASSERT here leaves only this function, not the test.
void Press(const Node* button) {
    ASSERT_NE(button, nullptr);
    for (Component* component : button->Components()) {
        if (auto* receiver = dynamic_cast<TouchReceiver*>(component))
            receiver->OnClick();
    }
}

// Or on narrow ones the lobby's buttons would lie on each other.
TEST_F(SceneChangeTest, TheLobbyIsAsWideAsAllPanels) {
    // The size belongs to the whole process and is put back at the end, or later tests would run
    // on a narrow screen.
    const int32_t width = Screen::Width(), height = Screen::Height();
    Screen::SetSize(1024, 768);
    EXPECT_NEAR(UIRoot::ActiveSizeOf(Node::FindActive("LobbyPanel")).x,
                UIRoot::ActiveSizeOf(UIManager::Instance()->GetNode()).x, 1);
    Screen::SetSize(width, height);
}

TEST_F(SceneChangeTest, ABattleOfBotsEndsAtTheFire) {
    Frames(5);
    Press(Node::FindActive("Fight"));
    EXPECT_EQ(WayTo(BATTLE_SCENE), " 0 1 10");
    EXPECT_TRUE(Until([] { return ObjManager::Instance().MainPlayer() != nullptr; }));
    EXPECT_TRUE(Until(&CombatUtil::IsStatusEnd)); // he never moves, and won't last
    Node* result = nullptr;
    // Assigns and tests in one: waiting stops at the first frame in which the panel exists, and
    // the pointer is then used below.
    ASSERT_TRUE(Until([&] { return (result = UIManager::Instance()->GetUIObjByPath("BattleResultPanel")); }));
    Frames(5);
    const auto* back = result->Find("Box/Back")->GetComponent<UIButton>();
    EXPECT_FALSE(back->IsClickable()); // a thumb that still strikes would press it
    ASSERT_TRUE(Until([&] { return back->IsClickable(); }));
    Press(back->GetNode());
    EXPECT_EQ(WayTo(RunningScene::LOBBY), " 10 0");
}

// His result came up in the next battle, and closed its buttons.
TEST_F(SceneChangeTest, WhoLosesAndLeavesAtOnceCanPlayTheNextBattle) {
    // The first round only leaves a result behind that is still due; the second one is where it
    // could do harm.
    for (int32_t i = 0; i < 2; ++i) {
        LocalBattle::Choose({.CopySceneId = BATTLE, .PlayerCount = 6, .Seed = 1, .HasPlayer = true});
        GameProcedure::ChangeScene(BATTLE_SCENE);
        EXPECT_TRUE(Until(&CombatUtil::IsStatusOpen));
        // Time for a late result to come up before the buttons are looked at.
        Frames(60);
        const Node* buttons = UIManager::Instance()->GetUIObjByPath("SkillBarRoot");
        EXPECT_TRUE(buttons && buttons->IsActive());
        ObjManager::Instance().MainPlayer()->KillSelf();
        EXPECT_TRUE(Until(&CombatUtil::IsStatusEnd));
        Frames(2);
        GameProcedure::ChangeToLobbyScene();
        WayTo(RunningScene::LOBBY);
    }
}

// "Waiting for word from the camp" stayed over the sign-in.
TEST_F(SceneChangeTest, WhoHasLostHisSignInWaitsForNoAnswer) {
    const auto isWaiting = [] { return UIManager::Instance()->GetUIObjByPath("WaitingPanel") != nullptr; };
    UserAccountData::SetIsLogin(true);
    GameEventDispatch::DispatchEventToLWithLuaTabName("UIRootControl", CLEventDefine::UI_Scene_ShowLobbyUI,
                                                      false);
    GameEventDispatch::DispatchEventToL(CLEventDefine::UI_WaitingPanel_MessagesPair, 1, 1, false);
    EXPECT_TRUE(Until(isWaiting));
    // The panel has to stay for as long as this by itself, so that its going away below can only
    // come from the lost sign-in.
    Frames(90);
    EXPECT_TRUE(isWaiting());
    UserAccountData::SetIsLogin(false);
    EXPECT_TRUE(Until([&] { return !isWaiting(); }));
}

TEST_F(SceneChangeTest, TheBackKeyAsksWhetherToLeaveAndTakesItBack) {
    // Opens the real box and also keeps what its OK would do, so the test can answer yes without
    // finding the button. A later question replaces the earlier one: by the time ok is called, it
    // is the one about leaving.
    struct Box : ClientNetHost {
        void OpenOKCancelBox(int32_t text, int32_t title, const MyAction<>& onOK) override {
            ClientNetHost::OpenOKCancelBox(text, title, onOK);
            ok = onOK;
        }
        MyAction<> ok;
    } box;
    HeadlessDisplay display; // which reads the keys
    Engine::SetDisplay(&display);
    // Down and up fall into different frames, and the two frames after them let the box open or
    // close.
    const auto pressBack = [] {
        Input::OnKey(KeyCode::ESCAPE, true);
        Frames(1);
        Input::OnKey(KeyCode::ESCAPE, false);
        Frames(2);
    };
    const auto pressTwice = [&](int32_t question) {
        pressBack();
        EXPECT_TRUE(CMessageBoxLogic::IsShown(question)) << question;
        pressBack();
        EXPECT_FALSE(CMessageBoxLogic::IsShown()) << question;
    };
    constexpr int32_t QUIT = 1626, LEAVE = 1627;
    Frames(5);
    EXPECT_TRUE(Until([] { return !UITouchCamera::IsResting(); })); // nobody means what has just come up
    pressTwice(QUIT);
    GoToBattle();
    WayTo(BATTLE_SCENE);
    pressTwice(LEAVE);
    box.ok();
    WayTo(RunningScene::LOBBY);
    EXPECT_TRUE(m_Scenes.IsOnLobbyScene());
    // The display is a local of this test, and the engine holds a pointer to it.
    Engine::SetDisplay(nullptr);
}

TEST_F(SceneChangeTest, WhetherToQuitIsStillAskedWhenTheBattleHasLoaded) {
    constexpr int32_t QUIT = 1626;
    EXPECT_TRUE(Until([] { return !UITouchCamera::IsResting(); }));
    // The question must outlast both CloseBox and the change of scenes, and a second Quit must
    // still find it and take it back.
    GameProcedure::Quit();
    EXPECT_TRUE(CMessageBoxLogic::IsShown(QUIT));
    NetHost::Instance().CloseBox(); // the battle's server has answered
    GoToBattle();
    WayTo(BATTLE_SCENE);
    EXPECT_TRUE(Until(&CombatUtil::IsStatusEnter));
    EXPECT_TRUE(CMessageBoxLogic::IsShown(QUIT));
    GameProcedure::Quit();
    EXPECT_FALSE(CMessageBoxLogic::IsShown());
    GameProcedure::ChangeToLobbyScene();
    WayTo(RunningScene::LOBBY);
}

TEST_F(SceneChangeTest, TheBackKeyAnswersWhatIsOnlyToBeRead) {
    constexpr int32_t BATTLE_GONE = 27801, NOTICE = 1000;
    // Static, so that the lambda can count without a capture. It is therefore set to 0 on each
    // run, as a repeated test would go on from the old count.
    static int32_t s_Answers;
    s_Answers = 0;
    EXPECT_TRUE(Until([] { return !UITouchCamera::IsResting(); }));
    NetHost::Instance().OpenOKBox(BATTLE_GONE, NOTICE, [] { ++s_Answers; });
    // With a box on the screen that has only an OK, Quit presses that instead of asking its own
    // question.
    GameProcedure::Quit();
    EXPECT_EQ(s_Answers, 1);
    EXPECT_FALSE(CMessageBoxLogic::IsShown());
}

TEST_F(SceneChangeTest, WhatCantBeLoadedLeadsToTheLobby) {
    m_Errors.Take();
    GameProcedure::ChangeScene(999);
    GameProcedure::ChangeScene(RunningScene::LOADING);
    Frames(5);
    // Just one line: the unknown scene is reported, while asking for the loading scene is passed
    // over in silence.
    EXPECT_EQ(m_Errors.Take(), "next scene not defined: 999\n");
    EXPECT_TRUE(m_Scenes.IsOnLobbyScene());

    // The row stays valid but names a scene that doesn't exist, so the failure comes only when
    // loading has begun. That is why the way leads to 1 first and from there back to 0.
    const_cast<Tab_SceneClass*>(TableManager::GetSceneClassByID(BATTLE_SCENE, 0))->ResName = "Nowhere";
    GoToBattle();
    EXPECT_EQ(WayTo(RunningScene::LOADING), " 0 1");
    EXPECT_EQ(WayTo(RunningScene::LOBBY), " 1 0");
    EXPECT_THAT(m_Errors.Take(), HasSubstr("the scene 10 can't be loaded"));
}

TEST_F(SceneChangeTest, WhoTurnsBackOnTheWayStaysInTheLobby) {
    // Turns back after 1 to 20 frames, to meet the loading at many of its stages. The 50 frames
    // that follow give a battle that still comes through the time to show itself.
    for (int32_t frames = 1; frames <= 20; ++frames) {
        GoToBattle();
        Frames(frames);
        GameProcedure::ChangeToLobbyScene();
        Frames(50);
        EXPECT_TRUE(m_Scenes.IsOnLobbyScene()) << frames;
        EXPECT_EQ(SceneLoader::ActiveScene(), "Lobby");
        EXPECT_EQ(LockstepManager::Instance().CurProcessTurnId(), 0u);
    }
}

// Within a frame time stands still, so nobody ever needs another one for his work. Those that are counted
// passed because somebody waited, and on any machine there are as many.
TEST_F(SceneChangeTest, NoFramePassesForNothingOnTheWayIntoABattle) {
    constexpr int32_t SECOND = 30; // frames
    constexpr std::chrono::nanoseconds FRAME = std::chrono::nanoseconds(std::chrono::seconds(1)) / SECOND;
    const auto beginLesson = [] { GameEventDispatch::DispatchEventToLWithLuaTabName("Lesson", "Begin"); };
    // The plus turns the lambda into a plain function pointer, so both entries have one type.
    for (void (*go)() : {&GoToBattle, +beginLesson}) {
        // Read before the fake clock takes over, which then goes on from the real time and doesn't
        // jump back.
        const int64_t now = Clock::MonotonicNanoseconds();
        FakeClock clock;
        clock.nanoseconds = now;
        go();
        int32_t frames = 0;
        EXPECT_TRUE(Until([&] {
            // Work on other threads is finished before time moves on by 33,333,333 ns, so a slow
            // machine needs no more frames than a fast one.
            EXPECT_TRUE(LetOtherThreadsFinish());
            clock.nanoseconds += FRAME.count();
            ++frames;
            return m_Scenes.IsOnBattleScene() && CombatUtil::IsStatusEnter() &&
                   !UIManager::IsShowLoadingPanel();
        }));
        EXPECT_LT(frames, SECOND);
        GameProcedure::ChangeToLobbyScene();
        WayTo(RunningScene::LOBBY);
    }
}

TEST_F(SceneChangeTest, TenBattlesLeaveNoMoreBehindThanTwo) {
    // What a scene brought may go a moment sooner or later, and then makes one battle look greedy.
    size_t afterTwo = 0, afterTen = SIZE_MAX;
    // The first two battles may fill caches that stay, so they set the measure. Battles 3 to 7
    // only add to what might leak.
    for (int32_t i = 1; i <= 10; ++i) {
        GoToBattle();
        EXPECT_TRUE(Until([] { return LockstepManager::Instance().CurProcessTurnId() == 150; }));
        GameProcedure::ChangeToLobbyScene();
        WayTo(RunningScene::LOBBY);
        Frames(30);
        // The bytes that malloc has given out and not got back, as glibc counts them.
        const size_t inUse = mallinfo2().uordblks;
        if (i <= 2)
            afterTwo = std::max(afterTwo, inUse);
        else if (i > 7)
            afterTen = std::min(afterTen, inUse);
    }
    // The least of battles 8 to 10 against the most of 1 and 2: a steady leak has at least six
    // battles to add up. At 200,000 bytes each that makes 1,200,000, more than the 1,048,576
    // allowed.
    EXPECT_LT(afterTen, afterTwo + (1 << 20));
}

} // namespace
} // namespace client
