#pragma once

#include "ui/framework/ui_controller_base.h"

namespace client {

class UIInput;
class UILabel;
class UIScrollView;

// Shows the developers' console, the button that opens it, and what developers want to see while they play.
// debug_switches.h has its other pages.
class ConsolePanel : public UIControllerBase<ConsolePanel> {
    CLIENT_COMPONENT(ConsolePanel, UIControllerBase<ConsolePanel>)
public:
    static void Offer(); // does nothing without the password

    // Over the game, also while the console is closed.
    static inline bool IsFpsShown = false, IsLogShown = false;

    Ref<Node> m_Box;
    Ref<UILabel> m_Title, m_Log, m_PlainLog;
    Ref<UIScrollView> m_View, m_PlainView;
    Ref<UIInput> m_Line;
    Ref<UILabel> m_Fps, m_LastLines; // over the game

    void Toggle();
    void Enter();
    void Copy(); // the whole log
    void Update() override;

private:
    void ReadLine();
    void ShowLog();
    void ShowOverGame();
    void CountFrame();

    int32_t m_ShownChange = -1, m_ShownLines = -1;
    std::string m_FrameRate;
    int32_t m_Frames = 0, m_AllFrames = 0;
    float m_Seconds = 0, m_AllSeconds = 0;
};

} // namespace client
