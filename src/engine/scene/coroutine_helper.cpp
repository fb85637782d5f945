#include "engine/scene/coroutine_helper.h"

#include "core/log_util.h"

#include <map>

namespace client {

namespace {

Ref<Component> s_Host;
std::map<std::string, Routine> m_EnumeratorDic;

using AsyncProcessInfoPtr = std::shared_ptr<AsyncProcessInfo>;

void LogFailure(const std::exception& error) {
    LogUtil::ErrorLog("an asynchronous process failed: {0}", error.what());
}

Routine CoroutineProcess(std::function<bool()> func, MyAction<> callBack,
                         AsyncProcessInfoPtr asyncProcessInfo) {
    if (asyncProcessInfo)
        asyncProcessInfo->StartProcess();
    bool isSuccess = false;
    try {
        isSuccess = func && func();
    } catch (const std::exception& error) {
        LogFailure(error);
    }
    co_await NextFrame();
    callBack();
    if (asyncProcessInfo)
        asyncProcessInfo->FinishProcess(isSuccess);
}

Routine CoroutineProcess(Routine func, MyAction<> callBack, AsyncProcessInfoPtr asyncProcessInfo) {
    if (asyncProcessInfo)
        asyncProcessInfo->StartProcess();
    bool isSuccess = !func;
    try {
        if (func)
            co_await func;
        if (asyncProcessInfo && asyncProcessInfo->IsDone())
            isSuccess = asyncProcessInfo->IsSuccess();
    } catch (const std::exception& error) {
        LogFailure(error);
    }
    callBack();
    if (asyncProcessInfo)
        asyncProcessInfo->FinishProcess(isSuccess);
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
