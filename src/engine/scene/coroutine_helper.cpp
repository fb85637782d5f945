/*
 * Runs routines on one host component for callers that have none, and wraps work in coroutines
 * that keep a progress record. Both StartAsyncProcess forms build a CoroutineProcess, whose
 * Process object opens the record before the work and closes it on every way out. SetHost has to
 * come first, since without a host a start is dropped silently.
 */
#include "engine/scene/coroutine_helper.h"

#include <map>

namespace client {

namespace {

Ref<Component> s_Host;
std::map<std::string, Routine> m_EnumeratorDic;

// The record of a process, which has failed unless it comes to Finish: an exception or a stop may end the
// routine's frame before.
class Process {
public:
    explicit Process(AsyncProcessInfoPtr info) : m_Info(std::move(info)) {
        if (m_Info)
            m_Info->StartProcess();
    }
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;
    ~Process() {
        if (m_Info)
            m_Info->FinishProcess(false);
    }
    bool IsReportedGood() const { return m_Info && m_Info->IsDone() && m_Info->IsSuccess(); }
    void Finish(bool isSuccess) {
        // Empties m_Info along with the report, so the destructor doesn't follow a success with a
        // failure.
        if (m_Info)
            std::exchange(m_Info, nullptr)->FinishProcess(isSuccess);
    }

private:
    AsyncProcessInfoPtr m_Info;
};

// Parameters come by value because the coroutine's frame must own them across the wait; references
// would dangle once StartAsyncProcess returns.
Routine CoroutineProcess(std::function<bool()> func, MyAction<> callBack,
                         AsyncProcessInfoPtr asyncProcessInfo) {
    Process process(std::move(asyncProcessInfo));
    // A missing function counts as failure here, whereas the overload below takes a missing
    // routine as success.
    bool isSuccess = func && func();
    co_await NextFrame();
    callBack();
    process.Finish(isSuccess);
}

Routine CoroutineProcess(Routine func, MyAction<> callBack, AsyncProcessInfoPtr asyncProcessInfo) {
    Process process(std::move(asyncProcessInfo));
    if (func)
        co_await func;
    callBack();
    // The record is read after the callback, and before Finish lets go of it.
    process.Finish(!func || process.IsReportedGood());
}

} // namespace

void CoroutineHelper::SetHost(Component* host) {
    s_Host = host;
}

void CoroutineHelper::StartCoroutine(const Routine& routine) {
    if (s_Host)
        s_Host->StartRoutine(routine);
}

void CoroutineHelper::StartCoroutine(const std::string& strKey, const Routine& routine) {
    // Stored before the start, because the first step runs inside it and may already use the key.
    // A finished routine stays listed until its key is stopped or reused.
    m_EnumeratorDic[strKey] = routine;
    StartCoroutine(routine);
}

void CoroutineHelper::StopCoroutine(const std::string& strKey) {
    auto found = m_EnumeratorDic.find(strKey);
    if (found == m_EnumeratorDic.end())
        return;
    // Copied first, because erasing destroys the stored handle.
    Routine routine = found->second;
    m_EnumeratorDic.erase(found);
    if (s_Host)
        s_Host->StopRoutine(routine);
}

void CoroutineHelper::StartAsyncProcess(std::function<bool()> func, MyAction<> callBack,
                                        AsyncProcessInfoPtr asyncProcessInfo) {
    StartCoroutine(CoroutineProcess(std::move(func), std::move(callBack), std::move(asyncProcessInfo)));
}

void CoroutineHelper::StartAsyncProcess(const Routine& func, MyAction<> callBack,
                                        AsyncProcessInfoPtr asyncProcessInfo) {
    StartCoroutine(CoroutineProcess(func, std::move(callBack), std::move(asyncProcessInfo)));
}

Routine CoroutineHelper::WaitForUpdateProcess(AsyncProcessInfoPtr asyncProcessInfo, float fProgress) {
    asyncProcessInfo->SetProgress(fProgress);
    co_await NextFrame();
}

} // namespace client
