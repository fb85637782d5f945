#pragma once

namespace client {

class DebugConsole;

// All that developers can have done: to the device, the battle, the connections, and by the lobby server.
void RegisterConsoleCommands(DebugConsole& console);

} // namespace client
