/*
 * Splits an entered line into words, finds the command that its first word names, runs it, and
 * puts both the line and the answer into a log of limited length. The commands stand in a list
 * that the constructor fills through RegisterConsoleCommands and that a running command may
 * change. Entered lines also go into a history of their own, browsed by counting steps back from
 * the newest. Each change of the log raises a counter, so whoever shows it can compare one number
 * instead of the messages.
 */
#include "tools/debug_console.h"

#include "battle/flow/combat_util.h"
#include "config/running_scene.h"
#include "core/log_util.h"
#include "core/text.h"
#include "tools/console_commands.h"

#include <algorithm>

namespace client {

namespace {

// These take the rest of their line as one word, blanks included.
constexpr std::string_view WHOLE_LINE_KEYWORDS[] = {"command", "cmd", "script", "scp"};

DebugConsole::Words WordsOf(std::string_view line) {
    const size_t blank = line.find(' ');
    // A line of one word keeps its letter case here, which is why Execute lowers the keyword once
    // more.
    if (blank == std::string_view::npos)
        return {std::string(line)};
    DebugConsole::Words words{Text::ToLower(Text::Trim(line.substr(0, blank)))};
    const std::string_view rest = Text::Trim(line.substr(blank + 1));
    if (std::ranges::count(WHOLE_LINE_KEYWORDS, words[0])) {
        words.emplace_back(rest);
        return words;
    }
    // Blanks in a row leave empty pieces, which must not become words: "+ 10001  20" gives "+",
    // "10001" and "20".
    for (std::string_view word : Text::Split(rest, ' ')) {
        if (!word.empty())
            words.emplace_back(word);
    }
    return words;
}

} // namespace

std::string DebugConsole::Message::ToGUIString() const {
    switch (type) {
    case MessageType::WARNING:
        return "* " + text;
    case MessageType::ERROR:
        return "** " + text;
    case MessageType::SYSTEM:
        return "# " + text;
    case MessageType::INPUT:
        return ">>> " + text;
    case MessageType::OUTPUT: {
        // Each line of an answer gets its own mark, so "a\nb" becomes "= a\n= b\n". Unlike the
        // other types, this text ends in a line break.
        std::string lines;
        for (std::string_view line : Text::Split(Text::Trim(text, "\n"), '\n'))
            lines.append("= ").append(line).append("\n");
        return lines;
    }
    default:
        return text;
    }
}

std::string DebugConsole::Message::ToString() const {
    if (type == MessageType::WARNING)
        return "[WARNING] " + text;
    return type == MessageType::ERROR ? "[ERROR] " + text : ToGUIString();
}

void DebugConsole::History::Add(const std::string& line) {
    m_Lines.push_back(line);
    // Entering a line ends the browsing, so the next step back starts from this line.
    m_Back = 0;
}

std::string DebugConsole::History::Fetch(const std::string& current, bool isOlder) {
    // The text being typed is saved only as browsing begins; later calls pass a line of the
    // history as current.
    if (m_Back == 0)
        m_Current = current;
    if (m_Lines.empty() || (m_Back == 0 && !isOlder))
        return current;
    m_Back = isOlder ? m_Back + 1 : m_Back - 1;
    // With three lines, steps back take m_Back through 1, 2 and 3, which are indexes 2, 1 and 0. A
    // fourth step makes it 4, which turns to 0 and gives back the saved text.
    if (m_Back > m_Lines.size())
        m_Back = 0;
    return m_Back == 0 ? m_Current : m_Lines[m_Lines.size() - m_Back];
}

bool DebugConsole::IsInSharedBattle() {
    return RunningScene::Current().IsOnBattleScene() && CombatUtil::IsShared();
}

DebugConsole::DebugConsole() {
    Log(Text::Format(" DebugConsole version {0}", VERSION), MessageType::SYSTEM);
    for (const char* line : {" For those who make this game,", " by those who make it, too.",
                             " type '/?' for available commands.", " type 'pass' to upgrade to level 4",
                             " type '+' to add Item,e.g. + 10001 20",
                             " type '@' to send mail,e.g. @ 100001,100002 1 or @ all 1"})
        Log(line, MessageType::SYSTEM);
    Log("");
    RegisterConsoleCommands(*this);
}

void DebugConsole::Log(const std::string& text, MessageType type) {
    m_Messages.push_back({text, type});
    if (m_Messages.size() > MAX_LINES)
        m_Messages.pop_front();
    // Once the log is full, its size stays the same with each new line, and only this counter
    // tells that something came in.
    ++m_ChangeCount;
}

void DebugConsole::Clear() {
    m_Messages.clear();
    ++m_ChangeCount;
}

std::string DebugConsole::GetDisplayString() const {
    std::string text;
    for (const Message& message : m_Messages)
        text.append(message.ToString()).append("\n");
    return text;
}

void DebugConsole::Execute(std::string_view line) {
    line = Text::Trim(line);
    Log(std::string(line), MessageType::INPUT);
    // A blank line is logged, but neither remembered nor run. WordsOf therefore gets at least one
    // word.
    if (line.empty())
        return;
    m_History.Add(std::string(line));
    const Words words = WordsOf(line);
    const std::string keyword = Text::ToLower(words[0]);
    const Command* command = Find(keyword);
    if (!command)
        return Log(Text::Format("*** Unknown Command: {0} ***", keyword), MessageType::OUTPUT);
    try {
        // Registering can move the elements of m_Commands or replace this very function, so the
        // copy is what runs, and command must not be used after the call.
        const DebugCommand run = command->run; // it may register others
        Log(run(words), MessageType::OUTPUT);
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("console command {0}: {1}", keyword, error.what());
    }
}

DebugConsole::Command* DebugConsole::Find(std::string_view keyword) {
    // The pointer holds only until m_Commands next grows or loses an element.
    const auto found = std::ranges::find(m_Commands, Text::ToLower(keyword), &Command::keyword);
    return found == m_Commands.end() ? nullptr : &*found;
}

void DebugConsole::RegisterCommand(std::string_view keyword, DebugCommand command) {
    // A known keyword keeps its place in the list; only its function changes.
    if (Command* known = Find(keyword))
        known->run = std::move(command);
    else
        m_Commands.push_back({Text::ToLower(keyword), std::move(command)});
}

void DebugConsole::UnRegisterCommand(std::string_view keyword) {
    std::erase_if(m_Commands,
                  [name = Text::ToLower(keyword)](const Command& c) { return c.keyword == name; });
}

std::vector<std::string> DebugConsole::Keywords() const {
    std::vector<std::string> keywords;
    for (const Command& command : m_Commands)
        keywords.push_back(command.keyword);
    return keywords;
}

} // namespace client
