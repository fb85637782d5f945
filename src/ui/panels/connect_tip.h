#pragma once

#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// Says that the client waits for a server.
class ConnectTipLogic : public UIControllerBase<ConnectTipLogic> {
    CLIENT_COMPONENT(ConnectTipLogic, UIControllerBase<ConnectTipLogic>)
public:
    static void ShowTips(const std::string& text); // another text, when it shows already
    static void CloseTips();

    Ref<UILabel> m_TipsInfoLabel;

private:
    static void OnOpenTips(bool success, const Value& param);
};

} // namespace client
