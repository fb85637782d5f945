/*
 * Shows the debug console, and over the game the frame rate and newest log lines while it is
 * closed. Each Update counts the frame, refreshes what lies over the game and follows the
 * console's open flag; the rest runs only while it is open. Commands and messages stay in
 * DebugConsole, whose change count tells when the labels must be built again.
 */
#include "tools/console_panel.h"

#include "core/clock.h"
#include "engine/input/input.h"
#include "engine/platform/clipboard.h"
#include "tools/debug_console.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_scroll_view.h"

#include <cstdio>

namespace client {

CLIENT_COMPONENT_FIELDS(ConsolePanel, m_Box, m_Title, m_Log, m_PlainLog, m_View, m_PlainView, m_Line, m_Fps,
                        m_LastLines)
CLIENT_COMPONENT_METHODS(ConsolePanel, Toggle, Enter, Copy)

namespace {

// Codes in what was logged would be taken for colours.
std::string WithoutCodes(std::string text) {
    // "[12] hit" becomes "(12) hit".
    for (char& letter : text)
        letter = letter == '[' ? '(' : letter == ']' ? ')' : letter;
    return text;
}

std::string Colored(const DebugConsole::Message& message) {
    // Indexed with the message's type, so the colours must keep the order of that enumeration.
    static constexpr const char* COLORS[] = {"ffffff", "ffeb04", "ff6050", "60ff60", "60ff60", "40ffff"};
    // Cleaned before the colour codes are put around it, or those would be replaced too.
    std::string line = WithoutCodes(message.ToGUIString());
    while (line.ends_with('\n'))
        line.pop_back();
    return Text::Format("[{0}]{1}[-]\n", COLORS[static_cast<int32_t>(message.type)], line);
}

void SetLines(UILabel& label, std::string text) {
    // The text has to end with a line break, or a letter is lost. pop_back on an empty string is
    // undefined.
    if (!text.empty())
        text.pop_back(); // the last line's end
    label.SetText(text);
    label.UpdateSize();
}

} // namespace

void ConsolePanel::Offer() {
    static const UIPathData s_Panel{"Prefab/Tools/ConsolePanel", UITYPE::TYPE_NEVERDESTROY};
    // May be called repeatedly: an existing panel or a missing password ends it.
    if (!DebugConsole::Instance().GMPassword().empty() && UIManager::Instance() && !Instance())
        UIManager::ShowUI(s_Panel, {}, {}, true, false);
}

void ConsolePanel::Toggle() {
    DebugConsole& console = DebugConsole::Instance();
    console.SetOpen(!console.IsOpen());
}

void ConsolePanel::Enter() {
    DebugConsole::Instance().Execute(m_Line->Value());
    m_Line->SetValue("");
}

void ConsolePanel::Copy() {
    CopyToClipboard(DebugConsole::Instance().GetDisplayString());
}

void ConsolePanel::Update() {
    // Comes first because the steps below show the rate it writes, and runs while closed so that
    // the average misses no frame.
    CountFrame();
    ShowOverGame();
    const DebugConsole& console = DebugConsole::Instance();
    if (m_Box->IsActiveSelf() != console.IsOpen())
        m_Box->SetActive(console.IsOpen());
    if (!console.IsOpen())
        return;
    ReadLine();
    m_Title->SetText(m_FrameRate);
    // Changes made while closed are drawn once, on opening.
    if (m_ShownChange != console.ChangeCount())
        ShowLog();
}

void ConsolePanel::ReadLine() {
    if (!m_Line->IsSelected())
        return;
    for (KeyCode key : {KeyCode::UP, KeyCode::DOWN}) {
        if (Input::GetKeyDown(key))
            m_Line->SetValue(DebugConsole::Instance().Entered().Fetch(m_Line->Value(), key == KeyCode::UP));
    }
}

// The newest lines stand at the lower edge.
void ConsolePanel::ShowLog() {
    const DebugConsole& console = DebugConsole::Instance();
    std::string text;
    for (const DebugConsole::Message& message : console.Messages())
        text += Colored(message);
    SetLines(*m_Log, text);
    m_View->Stop();
    SetLines(*m_PlainLog, WithoutCodes(console.GetDisplayString()));
    m_PlainView->Stop();
    m_ShownChange = console.ChangeCount();
}

void ConsolePanel::ShowOverGame() {
    constexpr size_t LINES = 8;
    const DebugConsole& console = DebugConsole::Instance();
    m_Fps->GetNode()->SetActive(IsFpsShown && !console.IsOpen()); // which shows both itself
    m_LastLines->GetNode()->SetActive(IsLogShown && !console.IsOpen());
    if (IsFpsShown)
        m_Fps->SetText(m_FrameRate);
    // exchange stores the new count and yields the old; equal counts mean nothing new. While the
    // log is hidden the count stays untouched, so changes are caught up later.
    if (!IsLogShown || std::exchange(m_ShownLines, console.ChangeCount()) == console.ChangeCount())
        return;
    const std::deque<DebugConsole::Message>& messages = console.Messages();
    std::string text;
    // Of 20 messages it starts at 12, of 5 at 0. Without min the unsigned subtraction would wrap.
    for (size_t i = messages.size() - std::min(messages.size(), LINES); i < messages.size(); ++i)
        text += Colored(messages[i]);
    SetLines(*m_LastLines, text);
}

void ConsolePanel::CountFrame() {
    constexpr float INTERVAL = 0.5f; // seconds
    m_Seconds += Clock::UnscaledDeltaTime();
    ++m_Frames;
    // Also keeps the division below from meeting zero seconds.
    if (m_Seconds < INTERVAL)
        return;
    m_AllSeconds += m_Seconds;
    m_AllFrames += m_Frames;
    char text[64];
    // 30 frames in 0.5 seconds give "fps:60.0". The average divides all frames by all seconds.
    std::snprintf(text, sizeof(text), "fps:%04.1f avgfps:%04.1f", double(m_Frames) / double(m_Seconds),
                  double(m_AllFrames) / double(m_AllSeconds));
    m_FrameRate = text;
    m_Seconds = 0;
    m_Frames = 0;
}

} // namespace client
