/*
 * Sends log texts on to the current host. Console lines and error reports go out on the calling
 * thread; synchronisation lines are queued and written to files by one background thread. The
 * mutex in s_Sync guards the queue, the file name, the thread handle and the stop flag, and is
 * released while lines are written. WriteLog starts the writer when it is needed; Stop drains the
 * queue and ends it, also when the host changes.
 */
#include "core/log_util.h"

#include "core/time_util.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <algorithm>
#include <condition_variable>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <thread>

namespace client {

namespace {

constexpr size_t MAX_REPORT_LENGTH = 250; // characters of an error text that analytics takes

LogHost& s_DefaultHost = *new LogHost; // never destroyed: a thread may log until the process is gone
LogHost* s_LogHost = &s_DefaultHost;

// Others' texts could steer a terminal by them. Line ends and tabs stay.
std::string WithoutControls(std::string_view text) {
    constexpr char16_t REPLACEMENT = 0xFFFD;
    // In UTF-8 the controls from 0x80 to 0x9F take two bytes, so the text is checked in UTF-16,
    // where each is one unit.
    std::u16string units = Text::ToUtf16(text);
    std::ranges::replace_if(
        units, [](char16_t c) { return (c < 0x20 && c != '\n' && c != '\t') || (c >= 0x7F && c < 0xA0); },
        REPLACEMENT);
    return Text::FromUtf16(units);
}

struct SyncLine {
    // Fixed when the line is queued, so a later GenerateLogName does not move waiting lines to the
    // new file.
    std::string file;
    std::string text;
};

// The queue of the synchronisation log and its writer thread.
struct SyncLog {
    std::mutex lock;
    std::condition_variable wake;
    std::vector<SyncLine> queue;
    std::string fileName;
    std::thread writer;
    bool isStopping = false;

    // The members still exist while this body runs; a std::thread destroyed while joinable would
    // end the process through std::terminate.
    ~SyncLog() { LogUtil::Stop(); }
} s_Sync;

bool IsSyncLogWanted() {
    return s_LogHost->IsOpenSyncLog() || s_LogHost->IsServerEnableLog();
}

void Append(const std::vector<SyncLine>& lines) {
    for (size_t i = 0; i < lines.size();) {
        const std::string& file = lines[i].file;
        std::string text;
        // Neighbours with the same file are joined into one write: lines for A, A, B give two
        // AppendFile calls, in the order they were queued.
        for (; i < lines.size() && lines[i].file == file; ++i)
            text += lines[i].text + "\n";
        s_LogHost->AppendFile(file, text);
    }
}

} // namespace

void LogHost::WriteConsole(LOG_TYPE, const std::string& line) {
    std::fprintf(stderr, "%s\n", line.c_str());
}
void LogHost::ReportError(const std::string& text) {
    std::fprintf(stderr, "error: %s\n", text.c_str());
}

void LogHost::AppendFile(const std::string& path, const std::string& text) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    std::ofstream file(path, std::ios::app | std::ios::binary);
    // Flushed before the test, since buffered text may fail only when it reaches the disk.
    if (!file.write(text.data(), static_cast<std::streamsize>(text.size())).flush())
        LogUtil::ErrorLog("can't write to {0}", path);
}

OnOutputLog LogUtil::onOutputLog;
// Matches no generated object: object ids start at 65 and pre-show ids at -1.
int32_t LogUtil::m_AILogObjId = 0;
LOG_TYPE LogUtil::m_AIDebugRate = LOG_TYPE::DEGUG_LOG;
LOG_TYPE LogUtil::m_AIDebugChange = LOG_TYPE::DEGUG_LOG;
LOG_TYPE LogUtil::m_AIDebugOther = LOG_TYPE::DEGUG_LOG;
bool LogUtil::DrawAIPath = false;
bool LogUtil::DrawAIMoveTarget = false;
bool LogUtil::DrawAITargetAltar = false;
Color LogUtil::AIPathColor;
Color LogUtil::AIMoveTargetColor;
Color LogUtil::AITargetAltarColor;

void LogUtil::SetHost(LogHost* host) {
    Stop(); // the writer thread uses the host
    s_LogHost = host ? host : &s_DefaultHost;
}

bool LogUtil::IsConsoleOn() {
    return s_LogHost->IsEnableLogOnConsole();
}
bool LogUtil::IsSyncLogOn() {
    return s_LogHost->IsEnableLogOnConsole() && IsSyncLogWanted();
}

std::string LogUtil::CallStack() {
    constexpr int MAX_DEPTH = 32;
    void* frames[MAX_DEPTH];
    int count = backtrace(frames, MAX_DEPTH);
    std::string text;
    for (int i = 1; i < count; ++i) { // the first is this function
        Dl_info info;
        if (!dladdr(frames[i], &info) || !info.dli_fname)
            continue;
        char offset[32];
        // Relative to where the module was loaded: address 0x7a10 in a module at 0x7000 gives
        // "+a10".
        std::snprintf(
            offset, sizeof offset, "+%zx",
            static_cast<size_t>(static_cast<char*>(frames[i]) - static_cast<char*>(info.dli_fbase)));
        text += text.empty() ? "" : " < ";
        text += std::filesystem::path(info.dli_fname).filename().string() + offset;
    }
    return text;
}

void LogUtil::Error(const std::string& msg) {
    // Reported even with the console off. Only the report is cut; the console gets the whole text.
    s_LogHost->ReportError(Text::Cut(WithoutControls(msg), 0, MAX_REPORT_LENGTH));
    if (IsConsoleOn())
        WriteLog(msg, LOG_TYPE::ERROR_LOG);
}

void LogUtil::LogAI(int32_t objId, DEBUG_AI_TYPE type, const std::string& msg) {
    if (!IsConsoleOn() || objId != m_AILogObjId)
        return;
    // The level doubles as a switch: a kind set to NONE_LOG is silent, one set to TEXT_LOG goes to
    // the synchronisation log.
    LOG_TYPE level = CheckAILogType(type);
    if (level != LOG_TYPE::NONE_LOG)
        WriteLog(Text::Format("Time {0} AI({1}) {2}", Clock::Time(), objId, msg), level);
}

LOG_TYPE LogUtil::CheckAILogType(DEBUG_AI_TYPE type) {
    switch (type) {
    case DEBUG_AI_TYPE::AI_RATE:
        return m_AIDebugRate;
    case DEBUG_AI_TYPE::AI_CHANGE:
        return m_AIDebugChange;
    case DEBUG_AI_TYPE::AI_OTHER:
        return m_AIDebugOther;
    }
    return LOG_TYPE::NONE_LOG;
}

void LogUtil::WriteLog(const std::string& msg, LOG_TYPE type) {
    if (type == LOG_TYPE::TEXT_LOG) {
        if (LogFileName().empty())
            GenerateLogName();
        std::string line = Text::Format("CurProcessTurnId: {0}  Info: {1}", s_LogHost->CurProcessTurnId(),
                                        WithoutControls(msg));
        {
            std::lock_guard guard(s_Sync.lock);
            s_Sync.queue.push_back({s_Sync.fileName, std::move(line)});
        }
        WriteFileLog();
    } else if (type != LOG_TYPE::NONE_LOG) {
        s_LogHost->WriteConsole(type, WithoutControls(msg));
    }
}

void LogUtil::GenerateLogName() {
    std::string time = TimeUtil::Format(Clock::LocalTime(), "yyyy-MM-dd_HH-mm-ss");
    std::string name = Text::Format("{0}/Log/LockStepSync_{1}_{2}.log", s_LogHost->PersistentDataPath(), time,
                                    s_LogHost->DeviceUDID());
    std::lock_guard guard(s_Sync.lock);
    s_Sync.fileName = name;
}

std::string LogUtil::LogFileName() {
    std::lock_guard guard(s_Sync.lock);
    return s_Sync.fileName;
}

void LogUtil::WriteFileLog() {
    if (!IsSyncLogWanted())
        return;
    std::lock_guard guard(s_Sync.lock);
    // While Stop is joining, the handle is already empty, and the flag keeps a second writer from
    // starting beside the first.
    if (!s_Sync.writer.joinable() && !s_Sync.isStopping)
        s_Sync.writer = std::thread(&LogUtil::WriteFile);
}

void LogUtil::WriteFile() {
    std::unique_lock guard(s_Sync.lock);
    while (!s_Sync.isStopping || !s_Sync.queue.empty()) {
        // Wakes early only for Stop, so lines gather for up to half a second and go out in
        // batches. Once stopping, it returns at once and the loop runs until the queue is empty.
        s_Sync.wake.wait_for(guard, std::chrono::milliseconds(500), [] { return s_Sync.isStopping; });
        std::vector<SyncLine> lines;
        lines.swap(s_Sync.queue);
        // Written outside the lock: a thread that logs never waits for the disk.
        guard.unlock();
        Append(lines);
        guard.lock();
    }
}

void LogUtil::Stop() {
    std::thread writer;
    {
        std::lock_guard guard(s_Sync.lock);
        if (!s_Sync.writer.joinable())
            return;
        s_Sync.isStopping = true;
        // Taken out under the lock, so of two threads in Stop one joins and the other returns at
        // once.
        writer = std::move(s_Sync.writer);
    }
    s_Sync.wake.notify_all();
    // Joined without the lock, which the writer needs to finish.
    writer.join();
    std::lock_guard guard(s_Sync.lock);
    s_Sync.isStopping = false;
}

} // namespace client
