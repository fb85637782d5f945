#pragma once

#include "ui/framework/ui_controller_base.h"

namespace client {

class UIInput;
class UILabel;
class UIScrollView;

// Shows the developers' console, and the button that opens it.
class ConsolePanel : public UIControllerBase<ConsolePanel> {
    CLIENT_COMPONENT(ConsolePanel, UIControllerBase<ConsolePanel>)
public:
    static void Offer(); // does nothing without the password

    Ref<Node> m_Box;
    Ref<UILabel> m_Log;
    Ref<UIScrollView> m_View;
    Ref<UIInput> m_Line;

    void Toggle();
    void Enter();
    void Update() override;

private:
    void ShowLog();
    int32_t m_ShownChange = -1;
};

} // namespace client
