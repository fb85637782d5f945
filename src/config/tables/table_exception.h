#pragma once

#include "core/log_util.h"

#include <stdexcept>

namespace client {

// A table that doesn't have the columns that the client knows.
class TableException : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;

    // Logs the error and gives it back for the caller to throw.
    template <typename... T>
    static TableException ErrorReader(std::string_view format, const T&... args) {
        std::string message = Text::Format(format, args...);
        LogUtil::ErrorLog(message);
        return TableException(message);
    }
};

} // namespace client
