#include "app/procedure/procedure_state_launch.h"

#include "app/procedure/game_procedure.h"
#include "config/settings/global_config.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "engine/assets/bundle_manager.h"
#include "protocol/security_helper.h"
#include "script/lua_manager.h"

#include <thread>

namespace client {

namespace {

std::jthread s_LoadThread;
std::vector<ProcedureState_Launch::Phase> s_Phases;
AsyncProcessInfo s_Launch;
bool s_IsStarted = false;

// Notes how long a phase took, the frames that passed meanwhile included.
class PhaseTimer {
public:
    explicit PhaseTimer(std::string_view name) : m_Name(name), m_Start(Clock::MonotonicNanoseconds()) {}
    ~PhaseTimer() {
        s_Phases.push_back({m_Name, static_cast<float>(Clock::MonotonicNanoseconds() - m_Start) * 1e-6f});
    }

private:
    std::string_view m_Name;
    int64_t m_Start;
};

} // namespace

const std::vector<ProcedureState_Launch::Phase>& ProcedureState_Launch::Phases() {
    return s_Phases;
}
bool ProcedureState_Launch::IsRunning() {
    return s_IsStarted && !s_Launch.IsDone();
}
bool ProcedureState_Launch::IsSuccess() {
    return s_Launch.IsSuccess();
}

void ProcedureState_Launch::Stop() {
    if (s_LoadThread.joinable())
        s_LoadThread.join();
}

void ProcedureState_Launch::Execute(Args) {
    s_Phases.clear();
    s_Launch.StartProcess();
    s_IsStarted = true;
    CoroutineHelper::StartCoroutine(Run());
}

Routine ProcedureState_Launch::Run() {
    auto info = std::make_shared<AsyncProcessInfo>();
    co_await BundleManager::AsyncLoadRootBundleMainfest(info, 1); // without it no panel loads
    co_await ReloadGameRes(info);
    if (info->IsSuccess())
        GameProcedure::EnterScene({});
    s_Launch.FinishProcess(info->IsSuccess());
}

Routine ProcedureState_Launch::ReloadGameRes(AsyncProcessInfoPtr info) {
    {
        PhaseTimer timer("scripts");
        CoroutineHelper::StartAsyncProcess([] { return Singleton<LuaManager>::GetInstance()->LoadFile(); },
                                           {}, info);
        while (!info->IsDone())
            co_await NextFrame();
    }
    if (!info->IsSuccess())
        co_return;
    PhaseTimer timer("settings and tables");
    auto settings = std::make_shared<GlobalSettings>(GlobalConfig::Values());
    ThreadLoadFileRes(info, settings);
    while (!info->IsDone())
        co_await NextFrame();
    GlobalConfig::Use(std::move(*settings));
    Ombrevin::SecurityHelper::SetKey(GlobalConfig::LoginMessageKey());
}

void ProcedureState_Launch::ThreadLoadFileRes(AsyncProcessInfoPtr info,
                                              std::shared_ptr<GlobalSettings> settings) {
    info->StartProcess();
    Stop(); // one of an earlier launch fills the same tables
    s_LoadThread = std::jthread([info, settings] {
        bool isSuccess = false;
        try {
            isSuccess = GlobalConfig::Load(*settings) && TableManager::InitTable();
        } catch (const std::exception& e) {
            LogUtil::ErrorLog("loading settings and tables failed: {0}", e.what());
        }
        info->FinishProcess(isSuccess);
    });
}

} // namespace client
