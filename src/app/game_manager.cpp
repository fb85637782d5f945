/*
 * Runs the application from one object. Awake makes the first instance the host of coroutines and
 * sets the managers up, Start launches the first phase, Update and LateUpdate drive the managers
 * each frame, and OnDestroy releases them. m_gameManager tells this instance from a later one,
 * which the launch, frame, pause and release paths pass over. Errors during set-up, in a frame or
 * in a manager's release are caught and logged here.
 */
#include "app/game_manager.h"

#include "app/platform/platform_helper.h"
#include "app/platform/platform_listener.h"
#include "app/platform/push_notification.h"
#include "app/platform/statistical_manager.h"
#include "app/procedure/game_procedure.h"
#include "app/update/downloader.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "bridge/guide/guide_manager.h"
#include "core/errors.h"
#include "core/game_setting.h"
#include "core/log_util.h"
#include "core/profiler_helper.h"
#include "engine/assets/resource_manager.h"
#include "engine/input/input.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/node.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "event/game_event_manager.h"
#include "files/file_helper.h"
#include "files/preferences.h"
#include "hud/controls/game_move_input.h"
#include "hud/tips/message_tip_logic.h"
#include "lobby/user_account_data.h"
#include "net/net_work_manager.h"
#include "script/lua_manager.h"
#include "show/objects/own_sounds.h"
#include "show/show_layer.h"
#include "show/voice/voice_manager.h"
#include "sound/sound_manager.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(GameManager)

bool GameManager::m_bIsHaveInitGame = false;
Ref<GameManager> GameManager::m_gameManager;

namespace {

// Catches whatever steps throws, even what isn't a std::exception, and logs it. The rest of steps
// is skipped, so what is put into one call decides how much a single error can stop.
template <typename F>
void Guarded(F steps) {
    try {
        steps();
    } catch (...) {
        LogUtil::ErrorLog(CurrentErrorText());
    }
}

// Spreads file work over frames. Each call of step gets the nanoseconds left of this frame's share
// and returns true while there is more to do; the wait in between lets the frame go on.
Routine RunSteps(FileHelper::Step step) {
    while (step(std::chrono::nanoseconds(FrameShare::Left())))
        co_await FrameShare();
}

} // namespace

void GameManager::Awake() {
    // A second application object goes at once; the first and its managers never hear of it.
    if (m_gameManager) {
        GetNode()->Destroy();
        return;
    }
    Guarded([this] {
        // Comes before Init, because gameManager() is how other code finds the application object.
        m_gameManager = this;
        CoroutineHelper::SetHost(this);
        // Needs the coroutine host from the line above, as each file step is started as a routine.
        FileHelper::SetStepRunner(
            [](FileHelper::Step step) { CoroutineHelper::StartCoroutine(RunSteps(std::move(step))); });
        GetNode()->SurviveSceneLoads();
        Init();
    });
}

// The flag is set last, so it stays false if a step throws. It is static, which keeps a later
// application object from initialising the managers a second time.
void GameManager::Init() {
    if (m_bIsHaveInitGame)
        return;
    InitGameSetting(); // before the managers, which may read it
    InitGameNotDestroyObj();
    InitGameFrameComponents();
    m_bIsHaveInitGame = true;
}

void GameManager::InitGameSetting() {
    GameSetting::Init();
}

// Each prefab is created only while its class has no instance, so one that is already there is
// kept.
void GameManager::InitGameNotDestroyObj() {
    if (!UIManager::Instance())
        ResourceManager::InstantiateResource("Prefab/Logic/UI Root", false);
    if (!PlatformListener::Instance())
        ResourceManager::InstantiateResource("Prefab/Logic/PlatformListener", false);
}

void GameManager::InitGameFrameComponents() {
    NetWorkManager::Instance().Init();
    Singleton<GameEventManager>::GetInstance()->Init();
    Singleton<LuaManager>::GetInstance()->Init();
    Singleton<AsyncShowCenter>::GetInstance()->Init();
    SoundManager::Instance().Init();
    ShowLayer::Start();
    MessageTipLogic::Instance().Start();
    LockstepManager::Instance().Init();
}

// OnDisable has to name the same method and object to take this handler away again.
void GameManager::OnEnable() {
    EngineLog::AddHandler(EngineLog::Handler::Of<&GameManager::OnLog>(this));
}
void GameManager::OnDisable() {
    EngineLog::RemoveHandler(EngineLog::Handler::Of<&GameManager::OnLog>(this));
}

// Errors of the engine are in the log already.
void GameManager::OnLog(const std::string& message, EngineLogKind kind) {
    if (kind == EngineLogKind::WARNING)
        LogUtil::WarningLog(message);
    else if (kind == EngineLogKind::MESSAGE)
        LogUtil::DebugLog(message);
}

void GameManager::Start() {
    if (m_gameManager != this)
        return;
    PlatformHelper::AppStart();
    GameProcedure::Launch({});
}

void GameManager::Update() {
    if (m_gameManager == this)
        Guarded([this] { UpdateByFrame(); });
}

// One guard surrounds the whole frame: if a manager throws, those after it get no update until the
// next frame, and GameProcedure::Update, being last, is skipped too.
void GameManager::UpdateByFrame() {
    // From here on everything in the frame counts against its time budget.
    ProfilerHelper::StartWatch();
    Preferences::TryAgain();
    DownloadManager::Instance().Update();
    NetWorkManager::Instance().Update();
    LockstepManager::Instance().Update();
    GameMoveInput::Instance().Update();
    // Quits when the key is let go, not when it is pressed, and not while the player is typing.
    if (Input::GetKeyUp(KeyCode::ESCAPE) && !Input::IsTyping())
        GameProcedure::Quit();
    Singleton<LuaManager>::GetInstance()->Update();
    OwnSounds::Instance().Update();
    SoundManager::Instance().Update();
    VoiceManager::Instance().Update();
    Singleton<GuideManager>::GetInstance()->Update();
    ResourceManager::Update();
    GameProcedure::Update();
}

void GameManager::LateUpdate() {
    if (m_gameManager == this)
        Guarded([this] { LateUpdateByFrame(); });
}

void GameManager::LateUpdateByFrame() {
    Singleton<AsyncShowCenter>::GetInstance()->Update();
}

// The client's notifications are cleaned up on pausing and on resuming alike, and before a pause
// asks for new ones; the other way round the clean-up would follow the new ones. On resuming,
// voice is back before scripts hear of it, and the network manager is told last in both cases.
void GameManager::OnPause(bool isPaused) {
    if (m_gameManager != this)
        return;
    PushNotification::CleanUpClientNotification();
    if (isPaused) {
        GameMoveInput::Instance().Stop(); // others may fight on, and he can't steer
        VoiceManager::Instance().Pause();
        PushNotification::NotificationMessageFromClient();
        PushNotification::NotificationMessageFromServer();
    } else {
        VoiceManager::Instance().Resume();
        GameEventDispatch::DispatchEventToL(CLEventDefine::OnApplicationResume, Value());
    }
    NetWorkManager::Instance().OnApplicationPause(isPaused);
}

// However the window was closed.
void GameManager::OnQuit() {
    GameEventDispatch::DispatchEventToL("SignsOut", Args());
}

void GameManager::OnDestroy() {
    if (m_gameManager == this)
        Release();
}

// A manager that fails to end doesn't keep the others from it.
void GameManager::Release() {
    Guarded([] { Preferences::TryAgain(0); });
    Guarded([] { DownloadManager::Instance().Release(); });
    Guarded([] { NetWorkManager::Instance().Release(); });
    Guarded([] { LockstepManager::Instance().Release(); });
    Guarded([] { Singleton<AsyncShowCenter>::GetInstance()->Release(); });
    Guarded([] { Singleton<LuaManager>::GetInstance()->Release(); });
    Guarded([] { SoundManager::Instance().Release(); });
    Guarded([] { VoiceManager::Instance().Release(); });
    Guarded([] { Singleton<GuideManager>::GetInstance()->Release(); });
    Guarded([] { Singleton<GameEventManager>::GetInstance()->Release(); });
    // Resources go after the managers above, which may still use them while they end.
    Guarded(ResourceManager::Reset);
    // Only a player who is signed in has a profile to sign off.
    if (UserAccountData::IsLogin())
        StatisticalManager::Instance().ProfileSignOff();
}

} // namespace client
