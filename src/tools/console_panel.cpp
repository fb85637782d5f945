#include "tools/console_panel.h"

#include "engine/input/input.h"
#include "tools/debug_console.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_scroll_view.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ConsolePanel, m_Box, m_Log, m_View, m_Line)
CLIENT_COMPONENT_METHODS(ConsolePanel, Toggle, Enter)

namespace {

// Codes in what was logged would be taken for colours.
std::string WithoutCodes(std::string text) {
    for (char& letter : text)
        letter = letter == '[' ? '(' : letter == ']' ? ')' : letter;
    return text;
}

} // namespace

void ConsolePanel::Offer() {
    static const UIPathData s_Panel{"Prefab/Tools/ConsolePanel", UITYPE::TYPE_NEVERDESTROY};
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

void ConsolePanel::Update() {
    DebugConsole& console = DebugConsole::Instance();
    if (m_Box->IsActiveSelf() != console.IsOpen())
        m_Box->SetActive(console.IsOpen());
    if (!console.IsOpen())
        return;
    if (m_Line->IsSelected()) {
        for (KeyCode key : {KeyCode::UP, KeyCode::DOWN}) {
            if (Input::GetKeyDown(key))
                m_Line->SetValue(console.Entered().Fetch(m_Line->Value(), key == KeyCode::UP));
        }
    }
    if (m_ShownChange != console.ChangeCount())
        ShowLog();
}

// The newest lines stand at the lower edge.
void ConsolePanel::ShowLog() {
    static constexpr const char* COLORS[] = {"ffffff", "ffeb04", "ff6050", "60ff60", "60ff60", "40ffff"};
    const DebugConsole& console = DebugConsole::Instance();
    std::string text;
    for (const DebugConsole::Message& message : console.Messages()) {
        std::string line = WithoutCodes(message.ToGUIString());
        while (line.ends_with('\n'))
            line.pop_back();
        text += Text::Format("[{0}]{1}[-]\n", COLORS[static_cast<int32_t>(message.type)], line);
    }
    if (!text.empty())
        text.pop_back();
    m_Log->SetText(text);
    m_Log->UpdateSize();
    m_View->Stop();
    m_ShownChange = console.ChangeCount();
}

} // namespace client
