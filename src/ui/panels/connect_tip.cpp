/*
 * Opens and closes the waiting tip by name; the text travels as the open request's parameter and
 * reaches the label in OnOpenTips.
 */
#include "ui/panels/connect_tip.h"

#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ConnectTipLogic, m_TipsInfoLabel)

void ConnectTipLogic::ShowTips(const std::string& text) {
    ShowNow(
        Show::UiShow{UIDefine::ConnectTips.name, Show::UiShow::OnOpenUIDelegate::Of<&OnOpenTips>(), text});
}

void ConnectTipLogic::CloseTips() {
    ShowNow(Show::UiClose{UIDefine::ConnectTips.name});
}

void ConnectTipLogic::OnOpenTips(bool success, const Value& param) {
    // A failed open, a parameter of another type or a missing instance changes nothing.
    if (success && param.Is<std::string>() && Instance())
        Instance()->m_TipsInfoLabel->SetText(param.Get<std::string>());
}

} // namespace client
