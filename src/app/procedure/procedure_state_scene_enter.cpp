/*
 * Sets up a scene that has just been entered, in two stages. Texts, panels, SceneManager and the
 * kind of reconnecting are dealt with at once; a coroutine chosen by the kind of scene spreads the
 * rest over the following frames. The loading scene's coroutine hands over to
 * ProcedureState_SceneChange, which loads the scene behind it. The battle's coroutine prepares
 * show, scripts, panels and lockstep in that order, then either starts the turns itself or reports
 * to the server. All three share one key, so that one entry is under way at a time.
 */
#include "app/procedure/procedure_state_scene_enter.h"

#include "app/procedure/procedure_state_scene_change.h"
#include "app/procedure/scene_manager.h"
#include "battle/battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "battle/flow/lockstep/lockstep_replay.h"
#include "battle/flow/scene_logic_manager.h"
#include "core/clock.h"
#include "core/pooled_tool.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/node_tree.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "hud/controls/game_move_input.h"
#include "lobby/user_account_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_work_manager.h"
#include "net/room/room_msg_sender.h"
#include "script/lua_manager.h"
#include "show/scene/scene_preload.h"
#include "show/scene/scene_show_manager.h"
#include "show/voice/voice_manager.h"
#include "sound/sound_manager.h"
#include "tools/console_panel.h"
#include "ui/framework/dictionary_text.h"
#include "ui/framework/ui_manager.h"

namespace client {

namespace {

constexpr const char* KEY_ENTER = "SceneEnter";
constexpr const char* ROOT_SCRIPT = "UIRootControl";

void ShowTexts() {
    for (Node* top : NodeTree::SceneNodes()) {
        for (DictionaryText* text : top->GetComponentsBelow<DictionaryText>(true))
            text->Show();
    }
}

} // namespace

void ProcedureState_SceneEnter::OnSceneEnter() {
    // An earlier entry may still be in its first frames, and its remaining steps belong to a scene
    // that is no longer wanted.
    Stop();
    ShowTexts();
    SceneManager& scenes = SceneManager::Instance();
    if (UIManager* panels = UIManager::Instance())
        panels->OnSceneEnter();
    ConsolePanel::Offer();
    scenes.OnSceneEnter();
    // Whatever is not the lobby counts as a room here, the loading scene included.
    NetWorkManager::Instance().ChangeReconnectShowType(scenes.IsOnLobbyScene() ? NetWorkType::TYPE_LOBBY
                                                                               : NetWorkType::TYPE_ROOM);
    // What is neither lobby nor loading scene is taken for a battle without a further check.
    CoroutineHelper::StartCoroutine(KEY_ENTER, scenes.IsOnLobbyScene()     ? DelayEnterLobbyScene()
                                               : scenes.IsOnLoadingScene() ? DelayEnterLoadingScene()
                                                                           : DelayEnterBattleScene());
}

void ProcedureState_SceneEnter::Stop() {
    CoroutineHelper::StopCoroutine(KEY_ENTER);
}

// The change runs under keys of its own, so from then on Stop here no longer reaches it;
// ProcedureState_SceneChange has its own Stop.
Routine ProcedureState_SceneEnter::DelayEnterLoadingScene() {
    co_await FrameEnd();
    SoundManager::Instance().PlaySceneMusic();
    ProcedureState_SceneChange::ChangeABScene();
}

Routine ProcedureState_SceneEnter::DelayEnterLobbyScene() {
    co_await FrameEnd();
    VoiceManager::Instance().CleanUp();
    SceneShowManager::Instance().Init();
    // The same scene serves the login and the lobby, and the music tells which of them the player
    // is in.
    if (UserAccountData::IsLogin())
        SoundManager::Instance().PlaySceneMusic();
    else
        SoundManager::Instance().PlayLoginMusic();
    PooledTool::CleanUpAll();
    LobbyMsgSender::StopBattleEndRequests();
}

Routine ProcedureState_SceneEnter::DelayEnterBattleScene() {
    Clock::SetTimeScale(1); // whatever a developer had chosen before
    // The change behind the loading scene stopped at 99, so the last percent is reported here,
    // once the battle scene is running.
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
        CLEventDefine::UI_SceneLoading_ProgressUpdate, {100});
    co_await FrameEnd();
    VoiceManager::Instance().CleanUp();
    SceneShowManager::Instance().Init();
    // A whole frame lies between this and EndPreCreate, so what is created here is there while
    // that frame runs. Putting both into one frame would take this away.
    ScenePreload::PreCreate();
    co_await FrameEnd();
    ScenePreload::EndPreCreate();
    Singleton<LuaManager>::GetInstance()->StartBattle();
    SceneLogicManager::Instance().PreCreate();
    co_await FrameShare();
    // The loading progress goes into an object that nobody here reads, since the display already
    // stands at 100.
    co_await UIManager::PreloadBattleUIRes(std::make_shared<AsyncProcessInfo>());
    GameMoveInput::Instance().Init();
    // Needed on both ways: offline the turns start below, online they wait for the server.
    LockstepManager::Instance().PreStartLockstep();
    if (CombatUtil::IsNeedOnLine()) {
        co_await JoinOnlineBattle();
        co_return;
    }
    co_await ShowBattlePanels();
    // Comes before the curtain, so that the frames counted there already belong to the running
    // battle.
    LockstepManager::Instance().StartLockstep();
    co_await OpenCurtain();
}

// The battle begins once they are there, since its first news are for them.
Routine ProcedureState_SceneEnter::ShowBattlePanels() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(ROOT_SCRIPT, CLEventDefine::UI_Scene_ShowBattleStartUI,
                                                      false);
    // The event returns before the panels are open, so their opening is followed frame by frame.
    // If none is opening, no frame is spent.
    while (UIManager::IsOpening())
        co_await FrameEnd();
}

// Not before the panels and those who fight were drawn once: what they show has reached the graphics device
// then, and the battle's first frame is as short as all others.
Routine ProcedureState_SceneEnter::OpenCurtain() {
    constexpr int32_t FIRST_FRAMES = 4; // which bring everybody in
    for (int32_t frame = 0; frame < FIRST_FRAMES; ++frame)
        co_await FrameEnd();
    GameEventDispatch::DispatchEventToLWithLuaTabName(ROOT_SCRIPT, CLEventDefine::UI_Scene_CloseLoadingUI);
}

// Its turns come once the server knows that the player is there. Who comes late catches up behind the loading
// panel.
Routine ProcedureState_SceneEnter::JoinOnlineBattle() {
    // Replaces the offline start: StartLockstep is not called on this way.
    const LockstepReconnector& reconnector = *Singleton<LockstepReconnector>::GetInstance();
    LockstepReplay& replay = *Singleton<LockstepReplay>::GetInstance();
    // One of the three is enough to take the short way, whether a replay is running, a
    // reconnection is going on or its scene was being loaded. It leaves out the start panels, the
    // voice room and the curtain, so the loading panel stays up while the replay catches up.
    if (replay.IsOnReplaying() || reconnector.Reconnecting() || reconnector.SceneLoading()) {
        co_await FrameEnd();
        RoomMsgSender::SendClientEnter();
        replay.StartReplay();
        co_return;
    }
    // The panels come before the report, because the server may send turns as soon as it has heard
    // of the player.
    co_await ShowBattlePanels();
    RoomMsgSender::SendClientEnter();
    BattleHost::Instance().JoinVoiceRoom(CombatUtil::GetVoiceRoomName());
    co_await OpenCurtain();
}

} // namespace client
