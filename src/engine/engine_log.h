#pragma once

#include "core/enum_members.h"
#include "core/my_action.h"

#include <string>

namespace client {

CLIENT_ENUM(EngineLogKind, ERROR, ASSERTION, WARNING, MESSAGE, EXCEPTION);

// What the libraries below the engine have to say, for whoever keeps a log. They may say it on any thread;
// handlers hear of it on the main one, at the top of the next frame. Errors go to the client's log at once.
class EngineLog {
public:
    using Handler = MyAction<const std::string& /*message*/, EngineLogKind>;

    static void Write(EngineLogKind kind, std::string message);
    static void AddHandler(const Handler& handler);
    static void RemoveHandler(const Handler& handler);
    static void Dispatch(); // the engine calls it
};

} // namespace client
