#include "engine/scene/coroutine_helper.h"

#include "core/log_util.h"

#include <map>

namespace client {

namespace {

Ref<Component> s_Host;
std::map<std::string, Routine> m_EnumeratorDic;

// Runs a part of a process. False, and the record ends as failed, when it throws.
bool Guard(const AsyncProcessInfoPtr& asyncProcessInfo, const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("an asynchronous process failed: {0}", error.what());
        if (asyncProcessInfo)
            asyncProcessInfo->FinishProcess(false);
        return false;
    }
}

Routine CoroutineProcess(std::function<bool()> func, MyAction<> callBack,
                         AsyncProcessInfoPtr asyncProcessInfo) {
    if (asyncProcessInfo)
        asyncProcessInfo->StartProcess();
    bool isSuccess = false;
    if (func && !Guard(asyncProcessInfo, [&] { isSuccess = func(); }))
        co_return;
    co_await NextFrame();
    if (Guard(asyncProcessInfo, callBack) && asyncProcessInfo)
        asyncProcessInfo->FinishProcess(isSuccess);
}

Routine CoroutineProcess(Routine func, MyAction<> callBack, AsyncProcessInfoPtr asyncProcessInfo) {
    if (asyncProcessInfo)
        asyncProcessInfo->StartProcess();
    std::exception_ptr failure;
    try {
        if (func)
            co_await func;
    } catch (...) {
        failure = std::current_exception();
    }
    bool hasEnded = Guard(asyncProcessInfo, [&] {
        if (failure)
            std::rethrow_exception(failure);
        callBack();
    });
    if (hasEnded && asyncProcessInfo && !asyncProcessInfo->IsDone())
        asyncProcessInfo->FinishProcess(!func);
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
    m_EnumeratorDic[strKey] = routine;
    StartCoroutine(routine);
}

void CoroutineHelper::StopCoroutine(const std::string& strKey) {
    auto found = m_EnumeratorDic.find(strKey);
    if (found == m_EnumeratorDic.end())
        return;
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
