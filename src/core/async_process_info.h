#pragma once

#include <atomic>
#include <memory>

namespace client {

// What an asynchronous process reports and a progress display polls, once per frame. The process may finish
// on another thread: whoever sees IsDone also sees the final IsSuccess. Its two sides share it.
class AsyncProcessInfo {
public:
    void StartProcess() {
        m_bIsStageDone = false;
        m_bIsDone = false;
        m_bIsSuccess = false;
    }
    void FinishProcess(bool isSuccess) {
        m_bIsSuccess = isSuccess;
        m_bIsStageDone = true;
        m_bIsDone = true;
    }
    void FinishStageDone() { m_bIsStageDone = true; }

    bool IsStageDone() const { return m_bIsStageDone; }
    bool IsDone() const { return m_bIsDone; }
    bool IsSuccess() const { return m_bIsSuccess; }
    float Progress() const { return m_fProgress; } // 0 to 1
    void SetProgress(float progress) { m_fProgress = progress; }

private:
    std::atomic<bool> m_bIsStageDone{false};
    std::atomic<bool> m_bIsDone{false};
    std::atomic<bool> m_bIsSuccess{false};
    std::atomic<float> m_fProgress{0};
};

using AsyncProcessInfoPtr = std::shared_ptr<AsyncProcessInfo>;

} // namespace client
