#include "core/ombrevin/log_system.h"

#include "core/text.h"
#include "core/time_util.h"

namespace client::Ombrevin {

LogSystemOutputDelegation LogSystem::OnOutput;

void LogSystem::Output(Log_Type type, const std::string& msg) {
    if (OnOutput)
        OnOutput(type, msg);
}

void LogSystem::Write(Log_Type type, std::string_view label, std::string_view format, const ValueList& args) {
    std::string line = TimeUtil::Format(Clock::LocalTime(), "MM/dd/yyyy HH:mm:ss");
    line += label;
    line += format;
    try {
        line = Text::FormatArgs(line, args);
    } catch (const std::runtime_error&) {
        // A text that can't be formatted is logged raw.
    }
    Output(type, line);
}

} // namespace client::Ombrevin
