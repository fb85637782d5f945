/*
 * Write queues lines under the lock, and Dispatch swaps the queue out and calls the handlers on
 * its own thread, so none of them runs inside Write.
 */
#include "engine/engine_log.h"

#include "core/log_util.h"

#include <mutex>
#include <vector>

namespace client {

namespace {

struct Line {
    EngineLogKind kind;
    std::string message;
};

std::mutex s_Lock; // guards s_Lines
std::vector<Line> s_Lines;
std::vector<EngineLog::Handler> s_Handlers;

} // namespace

void EngineLog::Write(EngineLogKind kind, std::string message) {
    if (kind != EngineLogKind::WARNING && kind != EngineLogKind::MESSAGE)
        LogUtil::ErrorLog(message);
    std::lock_guard guard(s_Lock);
    s_Lines.push_back({kind, std::move(message)});
}

void EngineLog::AddHandler(const Handler& handler) {
    s_Handlers.push_back(handler);
}
void EngineLog::RemoveHandler(const Handler& handler) {
    std::erase(s_Handlers, handler);
}

void EngineLog::Dispatch() {
    std::vector<Line> lines;
    {
        // The lock is let go before the handlers run, so one may call Write without a deadlock;
        // its line waits for the next Dispatch.
        std::lock_guard guard(s_Lock);
        lines.swap(s_Lines);
    }
    for (const Line& line : lines) {
        // Copied for each line, so that a handler may add or remove handlers meanwhile.
        for (const Handler& handler : std::vector(s_Handlers))
            handler(line.message, line.kind);
    }
}

} // namespace client
