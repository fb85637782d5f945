/*
 * Takes the game to another scene by way of the loading scene. LoadInnerScene stops a change under
 * way and gives the target to SceneManager; ChangeABScene, called once the loading scene is
 * entered, starts the coroutine that preloads, loads and finishes. For a battle the shown progress
 * runs from 0 to 0.9 while resources load and on to 0.99 with the scene; ProcedureState_SceneEnter
 * reports the full 100. m_ChangeProgress links the two sides: the progress methods write it, and
 * the upload coroutine sends it to the battle server.
 */
#include "app/procedure/procedure_state_scene_change.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "battle/flow/combat_util.h"
#include "core/log_util.h"
#include "engine/scene/coroutine_helper.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "lobby/user_game_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/room/room_msg_sender.h"
#include "net/room/room_network_system.h"
#include "show/scene/scene_preload.h"

#include <algorithm>
#include <numeric>

namespace client {

namespace {

// Each part of a change runs as a coroutine under its own key. Stop has to name them all, so a new
// key belongs there too.
constexpr const char* KEY_CHANGE = "SceneChange";
constexpr const char* KEY_UPLOAD = "UploadLoadingProgress";
constexpr const char* KEY_BASE = "LoadBattleBaseABRes";
constexpr const char* KEY_LOAD = "LoadABScene";
// A row added here is started, counted in the progress and stopped with the others, since those
// places walk through the table.
constexpr struct {
    const char* key;
    Routine (*load)(ScenePreload::Info);
} PRELOADS[] = {{"PreloadModels", &ScenePreload::AsyncPreloadBattleModelResource},
                {"PreloadEffects", &ScenePreload::AsyncPreloadBattleEffectResource},
                {"PreloadSounds", &ScenePreload::AsyncPreloadBattleSoundResource}};
// From 0.9 to 0.99 the walk takes about nine frames.
constexpr float STEP = 0.01f; // of the shown progress, in a frame

} // namespace

void ProcedureState_SceneChange::Execute(Args paramArr) {
    LoadInnerScene(paramArr.Get<int32_t>(0));
}

void ProcedureState_SceneChange::LoadInnerScene(int32_t toSceneId) {
    SceneManager& scenes = SceneManager::Instance();
    // A next scene other than the lobby means that the player is on his way out. Asking for the
    // lobby must then go through a real change, which ends that one; a mere refresh would let it
    // go on.
    const bool isLeaving = scenes.GetNextLoadABSceneId() != RunningScene::LOBBY;
    if (toSceneId == RunningScene::LOBBY && scenes.IsOnLobbyScene() && !isLeaving)
        return RefreshLobby();
    // Comes before the new target is set, or the old coroutines would go on beside the new change.
    Stop();
    scenes.LoadInnerScene(toSceneId);
}

// Somebody has just signed in.
void ProcedureState_SceneChange::RefreshLobby() {
    // Leaves and enters the same scene without loading it, so that what depends on the user is
    // built anew.
    GameProcedure::ExitScene({});
    if (UserGameData::Instance().IsFirstEnterLobbyScene)
        LobbyMsgSender::SendRequestNoticeMessage();
    GameProcedure::EnterScene({});
}

void ProcedureState_SceneChange::ChangeABScene() {
    CoroutineHelper::StopCoroutine(KEY_CHANGE);
    CoroutineHelper::StartCoroutine(KEY_CHANGE,
                                    OnABSceneChange(SceneManager::Instance().GetNextLoadABSceneId()));
}

// The loads run under keys of their own, so stopping the change alone would leave them running.
void ProcedureState_SceneChange::Stop() {
    for (const char* key : {KEY_CHANGE, KEY_UPLOAD, KEY_BASE, KEY_LOAD})
        CoroutineHelper::StopCoroutine(key);
    for (const auto& preload : PRELOADS)
        CoroutineHelper::StopCoroutine(preload.key);
}

Routine ProcedureState_SceneChange::OnABSceneChange(int32_t toSceneId) {
    StartSceneChange();
    // Not waited for: it runs beside the steps below and may outlast them, though Stop can still
    // end it.
    CoroutineHelper::StartCoroutine(KEY_BASE, BundleManager::AsyncLoadLogicBaseABRes()); // for later
    co_await PreloadBattleSceneABRes(toSceneId);
    co_await LoadABScene();
    FinishSceneChange(toSceneId);
}

// Progress goes back to 0 before the upload starts, or the server would first hear the last value
// of the change before.
void ProcedureState_SceneChange::StartSceneChange() {
    ShowChangeProgressTips(0);
    CoroutineHelper::StopCoroutine(KEY_UPLOAD);
    CoroutineHelper::StartCoroutine(KEY_UPLOAD, UploadLoadingProgress());
}

// All preloads start before the first wait and so run side by side, each with its own progress
// record. Other scenes skip this, and their progress goes from 0 straight to the 0.9 where
// LoadABScene begins.
Routine ProcedureState_SceneChange::PreloadBattleSceneABRes(int32_t toSceneId) {
    constexpr float TARGET = 0.9f;
    if (!SceneManager::IsBattleScene(toSceneId))
        co_return;
    std::vector<std::shared_ptr<ResAsyncInfo>> loads;
    for (const auto& preload : PRELOADS)
        CoroutineHelper::StartCoroutine(preload.key,
                                        preload.load(loads.emplace_back(std::make_shared<ResAsyncInfo>())));
    co_await DoAsyncShowProgress(loads, 0, TARGET);
}

Routine ProcedureState_SceneChange::LoadABScene() {
    constexpr float START = 0.9f, TARGET = 0.99f;
    auto process = std::make_shared<AsyncProcessInfo>();
    process->StartProcess();
    // The routine is kept because it is used twice: started under a key that Stop knows, and
    // awaited at the end. The process being done ends the progress display; the second wait makes
    // sure that the routine itself has returned before the result is judged.
    const Routine load = SceneManager::Instance().LoadABScene(process);
    CoroutineHelper::StartCoroutine(KEY_LOAD, load);
    co_await DoAsyncShowProgress(process, START, TARGET);
    co_await load;
}

// In an online battle the scene begins when the server tells that everybody has loaded it.
void ProcedureState_SceneChange::FinishSceneChange(int32_t toSceneId) {
    // First of all, so that no percentage follows the message that loading has finished.
    CoroutineHelper::StopCoroutine(KEY_UPLOAD);
    if (!SceneManager::Instance().IsNextSceneLoaded()) {
        LogUtil::ErrorLog("the scene {0} can't be loaded", toSceneId);
        GameProcedure::ChangeToLobbyScene();
    } else if (SceneManager::IsBattleScene(toSceneId) && CombatUtil::IsNeedOnLine()) {
        RoomMsgSender::SendLoadingFinished();
    } else {
        // Offline battles and other scenes have nobody to wait for.
        SceneManager::Instance().EnableNextSceneActivation();
    }
}

// Has no end of its own and runs until its key is stopped. A round in which nothing can be sent is
// simply left out, since the next one sends the newest value anyway.
Routine ProcedureState_SceneChange::UploadLoadingProgress() {
    constexpr float INTERVAL = 0.2f; // seconds
    while (true) {
        if (RoomNetworkSystem::Instance().CanSendMessage())
            RoomMsgSender::SendLoadingPercent(m_ChangeProgress);
        co_await Seconds(INTERVAL);
    }
}

// Shows the mean of all loads, scaled into the given range. With loads at 1, 0.5 and 0 the mean is
// 0.5, and between 0 and 0.9 that shows 0.45. An empty list counts as done at once, so the
// division by its size is not reached.
Routine ProcedureState_SceneChange::DoAsyncShowProgress(std::vector<std::shared_ptr<ResAsyncInfo>> preloads,
                                                        float start, float target) {
    const auto progress = [](const std::vector<std::shared_ptr<ResAsyncInfo>>& all) {
        return std::accumulate(all.begin(), all.end(), 0.0f,
                               [](float sum, const auto& each) { return sum + each->Progress(); }) /
               static_cast<float>(all.size());
    };
    while (!std::ranges::all_of(preloads, [](const auto& each) { return each->IsDone(); })) {
        ShowChangeProgressTips(start + progress(preloads) * (target - start));
        co_await FrameEnd();
    }
    ShowChangeProgressTips(target);
    co_await FrameShare();
}

// Shows a steady walk towards the target, whatever the process does.
Routine ProcedureState_SceneChange::DoAsyncShowProgress(AsyncProcessInfoPtr process, float start,
                                                        float target) {
    // A slow process leaves the display standing at the target; a fast one makes it jump there
    // after the loop.
    float shown = start;
    while (!process->IsDone()) {
        if (shown < target)
            ShowChangeProgressTips(shown = std::min(shown + STEP, target));
        co_await FrameEnd();
    }
    ShowChangeProgressTips(target);
    co_await FrameShare();
}

// The fraction is kept for the upload, while the panel gets a whole percentage, cut and not
// rounded: 0.456 becomes 45.
void ProcedureState_SceneChange::ShowChangeProgressTips(float fProgress) {
    m_ChangeProgress = fProgress;
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
        CLEventDefine::UI_SceneLoading_ProgressUpdate, {static_cast<int32_t>(fProgress * 100)});
}

} // namespace client
