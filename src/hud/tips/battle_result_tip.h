#pragma once

#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// Says that the player has won, or that he is out and by whom, until it is closed.
class BattleResultTipManager : public UIControllerBase<BattleResultTipManager> {
    CLIENT_COMPONENT(BattleResultTipManager, UIControllerBase<BattleResultTipManager>)
public:
    Ref<UILabel> m_Label;
    Ref<UILabel> m_Reason;

    void RequestShowMessage(bool showSuccess, bool canRevive);
};

} // namespace client
