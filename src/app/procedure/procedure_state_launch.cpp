/*
 * Runs the launch as a coroutine: fetch the update address, extract and update the game files,
 * reload scripts, settings and tables, ask for notice and server, then enter the scene. Execute
 * starts it; if a download needs the player's consent it stops in ASKING, and Continue takes it up
 * again. Steps report failure by throwing LaunchFailure, which Run turns into a log line and an
 * event. Several clients may share the saved files, so StagedSaveRoot's Hold, Join and Share
 * decide who may change them and when.
 */
#include "app/procedure/procedure_state_launch.h"

#include "app/client_data.h"
#include "app/platform/platform_helper.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/launch_tip.h"
#include "app/update/last_check.h"
#include "app/update/staged_save_root.h"
#include "app/update/update_helper.h"
#include "battle/battle_files.h"
#include "bridge/guide/guide_manager.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "config/version_config.h"
#include "core/build_config.h"
#include "core/clock.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "core/text.h"
#include "engine/assets/resource_manager.h"
#include "engine/assets/xml_helper.h"
#include "engine/scene/background_work.h"
#include "engine/scene/scene_loader.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "files/file_helper.h"
#include "lobby/user_account_data.h"
#include "lobby/user_preference_data.h"
#include "protocol/security_helper.h"
#include "script/lua_manager.h"
#include "show/scene/scene_preload.h"
#include "sound/sound_manager.h"
#include "ui/framework/image_cache.h"
#include "ui/framework/ui_manager.h"

#include <filesystem>
#include <thread>

namespace client {

namespace {

// At most one loading thread exists; Stop joins it before another takes its place.
std::jthread s_LoadThread;
// Cleared by Execute but not by Continue, so a launch that had to ask keeps the phases from before
// the question, and "update" can appear twice.
std::vector<ProcedureState_Launch::Phase> s_Phases;

// Notes how long a phase took, the frames that passed meanwhile included.
class PhaseTimer {
public:
    // The name is kept as a view, here and in s_Phases, so pass a literal.
    explicit PhaseTimer(std::string_view name) : m_Name(name), m_Start(Clock::MonotonicNanoseconds()) {}
    // Runs on every way out of the scope, so a phase that throws is noted too. Nanoseconds times
    // 1e-6 are milliseconds: 2500000 gives 2.5.
    ~PhaseTimer() {
        const float milliseconds = static_cast<float>(Clock::MonotonicNanoseconds() - m_Start) * 1e-6f;
        s_Phases.push_back({m_Name, milliseconds});
        LogUtil::DebugLog("launch: {0} took {1} ms", m_Name, milliseconds);
    }

private:
    std::string_view m_Name;
    int64_t m_Start;
};

// The size fills the tip's placeholder and is empty for failures without one. A tip that isn't
// found becomes an empty text, so the event is still sent.
void Tell(const Event<void(std::string)>& event, const LaunchFailure& reason) {
    const auto tip = TextHelper::GetLaunchTipByID(static_cast<int32_t>(reason.tip));
    event.Dispatch(Text::Format(tip.value_or(""), reason.size));
}

// The same amount twice: exact bytes for the log, and a readable size for the player.
LaunchFailure NoRoom(int64_t missing) {
    return {LaunchTip::NO_ROOM, Text::Format("{0} bytes are missing", missing),
            TextHelper::GetFileSizeStr(missing)};
}

// Half a package would only fill the disk.
void CheckRoomForPackage() {
    Md5FileInfos files;
    XmlHelper::ReadVersionFileToDic(FileHelper::GetInnerFileLoadPath(UpdateHelper::LIST_PATH, true), files);
    int64_t size = 0;
    for (const auto& [path, file] : files)
        size += file.size;
    // The number of files counts as well as their total size. A result above zero is what the disk
    // lacks.
    const int64_t missing =
        StagedSaveRoot::MissingRoom(FileHelper::Roots().persistentDataPath, size, files.Size());
    if (missing > 0)
        throw NoRoom(missing);
}

// For results that end the launch with a plain tip. UpdateGameRes deals with success, the question
// to the player and lack of room before it comes here; values not listed get the general tip.
LaunchTip TipOf(UpdateHelper::UpdateResult result) {
    using enum UpdateHelper::UpdateResult;
    switch (result) {
    case GET_REMOTE_RESDATAINFO_FAIL:
        return LaunchTip::NO_REMOTE_LIST;
    case DOWNLOAD_REMOTE_RESDATA_UNCOMPLETE:
    case DOWNLOAD_REMOTE_RESDATA_FAIL:
        return LaunchTip::DOWNLOAD_FAILED;
    case COPY_CACHE_RESDATA_TO_SAVE_FAIL:
    case GEN_SAVE_RESDATAINFO_FAIL:
        return LaunchTip::SAVING_FAILED;
    case CHECK_FILES_MD5_FAILED:
        return LaunchTip::WRONG_FILES;
    case OLDER_APPLICATION:
        return LaunchTip::NO_SERVER;
    default:
        return LaunchTip::UPDATE_FAILED;
    }
}

} // namespace

const std::vector<ProcedureState_Launch::Phase>& ProcedureState_Launch::Phases() {
    return s_Phases;
}
bool ProcedureState_Launch::IsRunning() {
    return s_State == State::RUNNING;
}
bool ProcedureState_Launch::IsSuccess() {
    return s_State == State::LAUNCHED;
}
bool ProcedureState_Launch::IsFailed() {
    return s_State == State::FAILED;
}

// Waits until the loading thread has finished by itself; it doesn't interrupt it. Joining a thread
// that was never started would throw, hence the check.
void ProcedureState_Launch::Stop() {
    if (s_LoadThread.joinable())
        s_LoadThread.join();
}

void ProcedureState_Launch::Execute(Args) {
    // A launch under way isn't started twice. From any other state, ASKING included, everything
    // begins anew.
    if (s_State == State::RUNNING)
        return;
    // Holds back GameProcedure::Update until FinishLaunch sets it again.
    UserAccountData::IsLaunch = false;
    s_Phases.clear();
    Start(DoLaunch());
}

void ProcedureState_Launch::Continue() {
    // Start leaves ASKING at once, so a second call does nothing.
    if (s_State == State::ASKING)
        Start(ContinueLaunch(true));
}

void ProcedureState_Launch::Start(const Routine& steps) {
    // Set before the coroutine starts, because the steps change the state themselves and a later
    // assignment could overwrite theirs.
    s_State = State::RUNNING;
    CoroutineHelper::StartCoroutine(Run(steps));
}

// Takes the steps by value, so they live in this coroutine's frame after Start has returned. If
// they end without an exception the state is left alone: they have set it to LAUNCHED, ASKING or
// FAILED.
Routine ProcedureState_Launch::Run(Routine steps) {
    LaunchFailure failure{LaunchTip::LAUNCH_FAILED};
    try {
        co_await steps;
        co_return;
    } catch (const LaunchFailure& error) {
        failure = error;
    } catch (...) {
        // Any other exception keeps the general tip, and its text goes to the log only.
        failure.text = CurrentErrorText();
    }
    // Set before the event goes out, so a listener that asks IsFailed gets the right answer.
    s_State = State::FAILED;
    StagedSaveRoot::Share(); // other clients needn't wait for the player
    LogUtil::ErrorLog("launch failed info: {0} {1}", static_cast<int32_t>(failure.tip), failure.text);
    Tell(CCEventDefine::UI_LaunchFailed, failure);
}

Routine ProcedureState_Launch::DoLaunch() {
    UIManager::ShowLaunchPanel();
    // Gives the panel a frame before the first check can fail.
    co_await FrameEnd();
    if (BuildConfig::HasService()) {
        CheckNetwork();
        co_await RequestUpdateUrlList();
    }
    if (BuildConfig::IsEnableUpdate()) {
        // Each frame tries to hold the files alone, and failing that to join the clients that use
        // them. The loop ends with isAlone false only if joining worked.
        bool isAlone = StagedSaveRoot::Hold();
        for (; !isAlone && !CanJoinOthers(); isAlone = StagedSaveRoot::Hold()) {
            ShowLaunchProgressTips(0, static_cast<int32_t>(LaunchTip::WAITING));
            co_await FrameEnd();
        }
        if (isAlone && CheckIsNeedExtractGameRes())
            co_await ExtractGameRes();
        // Only the client that holds the files may change them. One that joined takes them as they
        // are, and gives up if a save root exists but isn't whole.
        if (isAlone)
            co_await UpdateGameRes(UpdateHelper::StartUpdate());
        else if (std::filesystem::exists(FileHelper::SavePathRoot()) && !UpdateHelper::IsSavedWhole())
            throw LaunchFailure{LaunchTip::RELOAD_FAILED, "another client plays from damaged files"};
        // UpdateGameRes doesn't throw when the player must be asked, so its callers have to look
        // at the state. Going on here would load files that are not yet up to date.
        if (s_State == State::ASKING)
            co_return;
    }
    co_await ContinueLaunch(false);
}

Routine ProcedureState_Launch::ContinueLaunch(bool bNeedDownload) {
    if (bNeedDownload) {
        // The network may have gone while the player was making up his mind, so it is checked
        // again.
        CheckNetwork();
        co_await UpdateGameRes(UpdateHelper::ConfirmDownload());
        if (s_State == State::ASKING) // a next version came meanwhile
            co_return;
    }
    // The files are written by now; the launch goes on to read them only once they are shared with
    // the other clients.
    while (!StagedSaveRoot::Share()) {
        ShowLaunchProgressTips(0, static_cast<int32_t>(LaunchTip::WAITING));
        co_await FrameEnd();
    }
    // Reads the versions again, since the update may have changed them and the next check compares
    // them.
    VersionConfig::Init(); // from here on the files stay as they are
    // CheckForceUpdate has already set the state and told the panel, so this ends without an
    // exception and Run reports nothing more.
    if (!CheckForceUpdate())
        co_return;
    ClientData::LetSavedIn();
    // Started before the reload, so that the scene loads in the background while scripts and
    // tables are read.
    const std::shared_ptr<SceneLoad> scene = LoadSavedScene();
    co_await ReloadGameRes();
    if (BuildConfig::HasService()) {
        co_await RequestNoticeInfo();
        co_await RequestServerList();
    }
    co_await FinishLaunch(scene);
}

// A server that was named by hand may well be this machine.
void ProcedureState_Launch::CheckNetwork() {
    if (BuildConfig::IsEnableUpdate() && !PlatformHelper::IsDeviceInternetReachable())
        throw LaunchFailure{LaunchTip::NO_NETWORK};
}

// Another client updates the files for both, or plays already, unless with those of an older program.
bool ProcedureState_Launch::CanJoinOthers() {
    VersionConfig::Init();
    // If the package is newer than the saved files, they must be extracted anew, which needs the
    // files alone. So this client waits rather than joins.
    const bool isOlder =
        VersionConfig::IsSaveVersionFileExist() && VersionConfig::IsInnerVersionGreaterThanSave(false);
    return !isOlder && StagedSaveRoot::Join();
}

bool ProcedureState_Launch::CheckIsNeedExtractGameRes() {
    if (!BuildConfig::IsPackageResToApp())
        return false;
    // The first reason that applies is logged. Versions are compared only when both files exist,
    // and a null reason means the saved files can stay.
    const char* reason = !UpdateHelper::IsSaveVersionFileExist()    ? "resdata.info is not exist"
                         : !VersionConfig::IsSaveVersionFileExist() ? "save versionconfig file is not exist"
                         : VersionConfig::IsInnerVersionGreaterThanSave(false)
                             ? "inner version is bigger than save version"
                             : nullptr;
    if (reason)
        LogUtil::DebugLog("Ready extract res for {0}", reason);
    return reason != nullptr;
}

// The outdated files are of no use any more, and the disk may not hold both. The version file comes last, and
// all of it becomes the root at once.
Routine ProcedureState_Launch::ExtractGameRes() {
    PhaseTimer timer("extraction");
    ShowLaunchProgressTips(0, static_cast<int32_t>(LaunchTip::EXTRACTING));
    co_await FrameEnd();
    // Deleting comes before the check for room, because the space this frees counts towards what
    // the package needs.
    StagedSaveRoot::DeleteSaveRoot();
    CheckRoomForPackage();
    StagedSaveRoot::Begin();
    auto process = std::make_shared<AsyncProcessInfo>();
    process->StartProcess();
    FileHelper::ExtractPackedFile(FileHelper::GetInnerFileLoadPath("/EncryptedMap.db", true),
                                  StagedSaveRoot::Path(), process);
    // Taken right after the start: a process that is already done and turns out unsuccessful
    // failed before the extraction got going, which points to the package and not to saving. It
    // only picks the tip below.
    const bool isPackageFine = !process->IsDone();
    co_await DoAsyncShowProgress(process, 0, 1, static_cast<int32_t>(LaunchTip::EXTRACTING));
    // The version file uses the same process, so the next check covers both extractions.
    if (process->IsSuccess())
        FileHelper::ExtractSingleFile(
            FileHelper::GetInnerFileLoadPath(VersionConfig::c_VersionConfigPath, true),
            StagedSaveRoot::Path() + VersionConfig::c_VersionConfigPath, process);
    if (!process->IsSuccess()) {
        StagedSaveRoot::Discard(); // the disk may be full
        throw LaunchFailure{isPackageFine ? LaunchTip::SAVING_FAILED : LaunchTip::LAUNCH_FAILED,
                            "the package can't be taken out"};
    }
    // Reached only when everything was extracted; until then the files lie in the staging folder.
    StagedSaveRoot::Commit();
}

// Awaits either the first update or the confirmed download and judges both by the same result. A
// needed confirmation sets ASKING and returns normally; other results apart from success throw.
Routine ProcedureState_Launch::UpdateGameRes(Routine update) {
    PhaseTimer timer("update");
    co_await update;
    const UpdateHelper::UpdateResult result = UpdateHelper::CurUpdateResult();
    if (result == UpdateHelper::UpdateResult::WAIT_CONFIRM_DOWNLOAD)
        s_State = State::ASKING;
    else if (result == UpdateHelper::UpdateResult::NO_ROOM)
        throw NoRoom(UpdateHelper::MissingRoom());
    else if (result != UpdateHelper::UpdateResult::SUCCESS)
        throw LaunchFailure{TipOf(result)};
}

bool ProcedureState_Launch::CheckForceUpdate() {
    // Saved files newer than the program need a newer program. True means that the launch may go
    // on, as it also does where updates are switched off.
    if (!BuildConfig::IsEnableUpdate() || !VersionConfig::IsInnerVersionLessThanSave(false))
        return true;
    s_State = State::FAILED;
    // Has its own event instead of UI_LaunchFailed, so the panel can offer the download;
    // GameProcedure::ForceUpdate then opens the page.
    Tell(CCEventDefine::UI_LaunchForceUpdateAskIsDownload, {LaunchTip::NEWER_APPLICATION});
    return false;
}

// Until now the package's has been shown. It waits for the launch's end, and loads while that waits for
// others.
std::shared_ptr<SceneLoad> ProcedureState_Launch::LoadSavedScene() {
    // Without saved files the scene on show is already the right one, and null tells FinishLaunch
    // so.
    if (FileHelper::IsPackageAlone() || !UpdateHelper::IsSaveVersionFileExist())
        return nullptr;
    Md5FileInfos packaged, saved;
    XmlHelper::ReadVersionFileToDic(FileHelper::StreamingAssetsPath() + UpdateHelper::LIST_PATH, packaged);
    XmlHelper::ReadVersionFileToDic(FileHelper::SavePathRoot() + UpdateHelper::LIST_PATH, saved);
    const bool isAnother = ResourceManager::ForgetChanged([&](const std::string& bundle) {
        // Drops the folder's first character so that the path matches the form used in the lists.
        const std::string path = FileHelper::GetInternalBundleFolder().substr(1) + "/" + bundle;
        const Md5FileInfo *before = packaged.Find(path), *now = saved.Find(path);
        // Only a bundle that is in both lists with different checksums counts as changed.
        return before && now && before->md5 != now->md5;
    });
    // The scene is loaded again only if some bundle was dropped as changed.
    return isAnother ? SceneLoader::LoadInBackground(SceneLoader::ActiveScene(), true) : nullptr;
}

// A save root that can't be used goes, so that the next launch begins with the package's files.
Routine ProcedureState_Launch::ReloadGameRes() {
    std::string error;
    try {
        co_await OnReloadSaveRes();
        co_return;
    } catch (...) {
        error = CurrentErrorText();
    }
    // Deletes only if no other client has the files in use. The launch fails either way, with the
    // text of the first error.
    if (StagedSaveRoot::Hold())
        StagedSaveRoot::DeleteSaveRoot();
    throw LaunchFailure{LaunchTip::RELOAD_FAILED, error};
}

Routine ProcedureState_Launch::OnReloadSaveRes() {
    // The settings and tables fill the progress bar from 0 to 0.8, the bundles the rest.
    constexpr float TABLES = 0.8f;
    constexpr auto TIP = static_cast<int32_t>(LaunchTip::RELOADING);
    auto process = std::make_shared<AsyncProcessInfo>();
    {
        // The braces end the timer with its phase; without them it would count the following
        // phases too.
        PhaseTimer timer("scripts");
        if (!Singleton<LuaManager>::GetInstance()->LoadFile())
            throw std::runtime_error("the scripts can't be loaded");
    }
    {
        PhaseTimer timer("settings and tables");
        // The thread fills a copy, so the main thread can go on reading the current settings
        // without a lock. The copy replaces them only after success.
        auto settings = std::make_shared<GlobalSettings>(GlobalConfig::Values());
        SoundManager::Instance().SetLoading(true);
        ThreadLoadFileRes(process, settings);
        co_await DoAsyncShowProgress(process, 0, TABLES, TIP);
        // Comes before the check for success, so that a failed load doesn't leave the sound
        // manager in its loading state.
        SoundManager::Instance().SetLoading(false);
        if (!process->IsSuccess())
            throw std::runtime_error("the settings or the tables can't be loaded");
        GlobalConfig::Use(std::move(*settings));
        // The key is read from GlobalConfig, so this must follow Use, or it would come from the
        // old settings.
        Ombrevin::SecurityHelper::SetKey(GlobalConfig::LoginMessageKey());
        Singleton<GuideManager>::GetInstance()->Init();
    }
    PhaseTimer timer("bundles");
    CoroutineHelper::StartCoroutine(ScenePreload::AsyncPreloadBaseAndLobbyResource(process));
    co_await DoAsyncShowProgress(process, TABLES, 1, TIP);
}

void ProcedureState_Launch::ThreadLoadFileRes(AsyncProcessInfoPtr info,
                                              std::shared_ptr<GlobalSettings> settings) {
    // Started before the thread exists, so the caller's wait never sees a process that hasn't
    // begun.
    info->StartProcess();
    Stop(); // one of an earlier launch fills the same tables
    // Both pointers are captured by value and keep their objects alive while the thread runs, even
    // if the launch has ended.
    s_LoadThread = std::jthread([info, settings] {
        bool isSuccess = false;
        try {
            VersionConfig::Init();
            isSuccess = BattleFiles::Load(*settings);
        } catch (const std::exception& e) {
            // An exception that left the thread's function would end the program, so it becomes a
            // failed process instead.
            LogUtil::ErrorLog("loading settings and tables failed: {0}", e.what());
        }
        // Must be reached after a failure too, since DoAsyncShowProgress waits for it without a
        // time limit.
        info->FinishProcess(isSuccess);
    });
}

// A saved scene enters itself when it begins. If it can't be read, the package's goes on.
Routine ProcedureState_Launch::FinishLaunch(std::shared_ptr<SceneLoad> saved) {
    UserAccountData::IsLaunch = true;
    if (UserPreferenceData::IsAppFirstRun())
        UserPreferenceData::SetIsAppFirstRun(false);
    LastCheck::Keep();
    LastCheck::ReadCovered();
    BackgroundWork::Start(&ImageCache::TidyUp);
    if (saved) {
        PhaseTimer timer("saved scene");
        // The loaded scene has been held back until now, so that it doesn't begin before scripts,
        // tables and server are ready.
        saved->AllowActivation(true);
        co_await saved;
    }
    // Covers both no saved scene and one that failed to load; a saved scene that loaded must not
    // be entered a second time.
    if (!saved || saved->HasFailed())
        GameProcedure::EnterScene({});
    s_State = State::LAUNCHED;
}

// Maps the process's own progress onto a part of the bar: from 0.8 to 1, a progress of 0.5 shows
// 0.8 + 0.5 * 0.2 = 0.9. It returns when the process is done, successful or not, so the caller
// checks the outcome.
Routine ProcedureState_Launch::DoAsyncShowProgress(AsyncProcessInfoPtr process, float start, float target,
                                                   int32_t tip) {
    while (!process->IsDone()) {
        ShowLaunchProgressTips(start + process->Progress() * (target - start), tip);
        co_await FrameEnd();
    }
    ShowLaunchProgressTips(target, tip);
}

// Sends progress and tip to the panel together; a tip that isn't found shows as empty text.
void ProcedureState_Launch::ShowLaunchProgressTips(float fProgress, int32_t tip) {
    CCEventDefine::UI_LaunchProgressUpdate.Dispatch(fProgress,
                                                    TextHelper::GetLaunchTipByID(tip).value_or(""));
}

} // namespace client
