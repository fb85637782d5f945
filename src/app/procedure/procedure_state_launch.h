#pragma once

#include "core/value.h"
#include "engine/scene/coroutine_helper.h"

#include <string_view>
#include <vector>

namespace client {

class SceneLoad;
struct GlobalSettings;

// The way from the icon to the login: updates, then scripts, settings and tables, then what the servers
// announce. One chain at a time. A step that fails ends it, with a text on the launch panel.
class ProcedureState_Launch {
public:
    static void Execute(Args paramArr);
    static void Continue(); // the player wants the download
    static void Stop();     // waits for the worker, so that it does not outlive what it fills

    struct Phase {
        std::string_view name;
        float milliseconds;
    };
    static const std::vector<Phase>& Phases(); // of the last launch, as far as it has come
    static bool IsRunning();
    static bool IsSuccess();
    static bool IsFailed();

private:
    enum class State { IDLE, RUNNING, ASKING, LAUNCHED, FAILED };

    static void Start(const Routine& steps);
    static Routine Run(Routine steps);
    static Routine DoLaunch();
    static Routine ContinueLaunch(bool bNeedDownload);

    static void CheckNetwork();
    static bool CanJoinOthers();
    static bool CheckIsNeedExtractGameRes();
    static Routine ExtractGameRes();
    static Routine UpdateGameRes(Routine update);
    static bool CheckForceUpdate(); // false when the player needs a newer application
    static Routine ReloadGameRes();
    static Routine OnReloadSaveRes();
    static void ThreadLoadFileRes(AsyncProcessInfoPtr info, std::shared_ptr<GlobalSettings> settings);
    static std::shared_ptr<SceneLoad> LoadSavedScene(); // none where it is as the package's
    static Routine FinishLaunch(std::shared_ptr<SceneLoad> saved);

    // Requests to the service.
    static Routine RequestUpdateUrlList();
    static Routine RequestNoticeInfo();
    static Routine RequestServerList();

    static Routine DoAsyncShowProgress(AsyncProcessInfoPtr process, float start, float target, int32_t tip);
    static void ShowLaunchProgressTips(float fProgress, int32_t tip);

    static inline State s_State = State::IDLE;
};

} // namespace client
