#pragma once

#include "core/log_util.h"

#include <mutex>
#include <string>
#include <utility>

namespace client {

// Collects the errors logged during a test in place of showing them.
class ErrorLines : LogHost {
public:
    ErrorLines() { LogUtil::SetHost(this); }
    ~ErrorLines() override { LogUtil::SetHost(nullptr); }

    // The lines since the last call, each with its line end.
    std::string Take() {
        std::lock_guard guard(m_Lock);
        return std::exchange(m_Lines, {});
    }

private:
    void ReportError(const std::string& text) override {
        std::lock_guard guard(m_Lock);
        m_Lines += text + "\n";
    }

    std::mutex m_Lock;
    std::string m_Lines;
};

} // namespace client
