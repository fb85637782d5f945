#pragma once

#include "core/value.h"

#include <functional>
#include <string>
#include <string_view>

namespace client::Ombrevin {

enum class Log_Type : int32_t {
    LT_Debug = 0,
    LT_Info = 1,
    LT_Warn = 2,
    LT_Monitor = 3,
    LT_Error = 4,
    LT_Assert = 5,
    LT_Statistic = 6
};

using LogSystemOutputDelegation = std::function<void(Log_Type type, const std::string& msg)>;

// The logger of the network layer and of the message codec. Without an output its lines go nowhere.
class LogSystem {
public:
    static LogSystemOutputDelegation OnOutput;

    template <typename... T>
    static void Info(std::string_view format, const T&... args) {
        if (OnOutput)
            Write(Log_Type::LT_Info, "[Info]:", format, {Value(args)...});
    }
    template <typename... T>
    static void Error(std::string_view format, const T&... args) {
        if (OnOutput)
            Write(Log_Type::LT_Error, "[Error]:", format, {Value(args)...});
    }
    static void Output(Log_Type type, const std::string& msg);

private:
    static void Write(Log_Type type, std::string_view label, std::string_view format, const ValueList& args);
};

} // namespace client::Ombrevin
