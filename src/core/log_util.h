#pragma once

#include "core/math/float_types.h"
#include "core/text.h"

#include <functional>
#include <string>
#include <string_view>

namespace client {

enum class LOG_TYPE : int32_t { DEGUG_LOG = 0, WARNING_LOG = 1, ERROR_LOG = 2, TEXT_LOG = 3, NONE_LOG = 4 };
enum class DEBUG_AI_TYPE : int32_t { AI_RATE = 0, AI_CHANGE = 1, AI_OTHER = 2 };

// What the logger asks of the layers above it. Unless the application has set one, errors go to the standard
// error output and everything else nowhere.
class LogHost {
public:
    virtual ~LogHost() = default;
    virtual bool IsEnableLogOnConsole() { return false; }
    virtual bool IsOpenSyncLog() { return false; }
    virtual bool IsServerEnableLog() { return false; } // stands in for IsOpenSyncLog
    virtual uint32_t CurProcessTurnId() { return 0; }
    virtual void WriteConsole(LOG_TYPE type, const std::string& line);
    virtual void ReportError(const std::string& text); // to analytics, 250 characters at the most
    virtual std::string PersistentDataPath() { return "."; }
    virtual std::string DeviceUDID() { return "unknown"; }
    // Appends lines to a file and makes its folder. May be called on the writer thread.
    virtual void AppendFile(const std::string& path, const std::string& text);
};

using OnOutputLog = std::function<void(const std::string& _msg)>;

// The game's logger: console lines, error reports, the battle's synchronisation log and the trace of one
// object's AI. Any thread may log.
class LogUtil {
public:
    // The host must outlive its use; none restores the default.
    static void SetHost(LogHost* host);

    // A format without arguments is written as it stands.
    template <typename... T>
    static void DebugLog(std::string_view format, const T&... arguments) {
        if (IsConsoleOn())
            WriteLog(Compose(format, arguments...), LOG_TYPE::DEGUG_LOG);
    }
    template <typename... T>
    static void WarningLog(std::string_view format, const T&... arguments) {
        if (IsConsoleOn())
            WriteLog(Compose(format, arguments...), LOG_TYPE::WARNING_LOG);
    }
    template <typename... T>
    static void ErrorLog(std::string_view format, const T&... arguments) {
        Error(Compose(format, arguments...));
    }
    template <typename... T>
    static void TextLog(std::string_view format, const T&... arguments) {
        if (IsSyncLogOn())
            WriteLog(Compose(format, arguments...), LOG_TYPE::TEXT_LOG);
    }

    // Whether TextLog writes at all, for lines that are costly to make.
    static bool IsSyncLogOn();
    // The functions that led here, as "module+offset" each, alike from run to run.
    static std::string CallStack();

    static void LogAI(int32_t objId, DEBUG_AI_TYPE type, const std::string& msg);
    static LOG_TYPE CheckAILogType(DEBUG_AI_TYPE type);

    static void GenerateLogName();
    static std::string LogFileName();
    static void WriteLog(const std::string& msg, LOG_TYPE type);
    static void WriteFileLog();
    // Writes what is queued and ends the writer thread; a later line starts it anew.
    static void Stop();

    static OnOutputLog onOutputLog; // scripts may set it; the logger never calls it
    static int32_t m_AILogObjId;
    static LOG_TYPE m_AIDebugRate, m_AIDebugChange, m_AIDebugOther;
    static bool DrawAIPath, DrawAIMoveTarget, DrawAITargetAltar;
    static Color AIPathColor, AIMoveTargetColor, AITargetAltarColor;

private:
    static bool IsConsoleOn();
    static void Error(const std::string& msg);
    static void WriteFile();

    // A text that can't be formatted is logged raw.
    template <typename... T>
    static std::string Compose(std::string_view format, const T&... arguments) {
        if constexpr (sizeof...(T) > 0) {
            try {
                return Text::Format(format, arguments...);
            } catch (const FormatError&) {
            } catch (const OverflowError&) {
            }
        }
        return std::string(format);
    }
};

} // namespace client
