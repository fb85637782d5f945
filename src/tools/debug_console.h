#pragma once

#include "core/singleton.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// The developers' console: takes lines, runs the commands they name, and keeps a log of what was said. It is
// only there with the game masters' password, which the lobby server checks too. ConsolePanel shows it.
class DebugConsole {
public:
    static constexpr const char* VERSION = "3.0";
    // Others compute such a battle, too.
    static constexpr const char* ONLINE = "not in an online battle: it would change this client only";
    static bool IsInSharedBattle();
    static constexpr size_t MAX_LINES = 500;

    enum class MessageType : int32_t { NORMAL, WARNING, ERROR, SYSTEM, INPUT, OUTPUT };
    struct Message {
        std::string text;
        MessageType type = MessageType::NORMAL;

        std::string ToGUIString() const;
        std::string ToString() const; // for the plain text
    };
    using Words = std::vector<std::string>; // of a line, the keyword first
    using DebugCommand = std::function<std::string(const Words&)>;

    // The lines that were entered, for the arrow keys.
    class History {
    public:
        void Add(const std::string& line);
        // The line before the one shown, or the one after it. Past either end stands what was being typed.
        std::string Fetch(const std::string& current, bool isOlder);

    private:
        std::vector<std::string> m_Lines;
        size_t m_Back = 0; // so many lines back from the newest, from 1 on; 0 while not browsing
        std::string m_Current;
    };

    static DebugConsole& Instance() { return *Singleton<DebugConsole>::GetInstance(); }
    DebugConsole();

    // Empty without one, and then nothing opens the console.
    const std::string& GMPassword() const { return m_GMPassword; }
    void SetGMPassword(const std::string& password) { m_GMPassword = password; }
    bool IsOpen() const { return m_IsOpen; }
    void SetOpen(bool isOpen) { m_IsOpen = isOpen && !m_GMPassword.empty(); }

    void Log(const std::string& text, MessageType type = MessageType::NORMAL);
    void Clear();
    const std::deque<Message>& Messages() const { return m_Messages; }
    std::string GetDisplayString() const;
    int32_t ChangeCount() const { return m_ChangeCount; } // goes up with every change of the log

    void Execute(std::string_view line); // as if it had been typed
    // Keywords are the same in any letter case; a new command takes the place of an older one.
    void RegisterCommand(std::string_view keyword, DebugCommand command);
    void UnRegisterCommand(std::string_view keyword);
    std::vector<std::string> Keywords() const; // as they were registered
    History& Entered() { return m_History; }

private:
    struct Command {
        std::string keyword;
        DebugCommand run;
    };
    Command* Find(std::string_view keyword);

    std::string m_GMPassword;
    bool m_IsOpen = false;
    std::deque<Message> m_Messages;
    std::vector<Command> m_Commands;
    History m_History;
    int32_t m_ChangeCount = 0;
};

} // namespace client
