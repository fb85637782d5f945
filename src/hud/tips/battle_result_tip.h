#pragma once

#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// Says that the player has won, or that he is out, with which place and by whom, until it is closed.
class BattleResultTipManager : public UIControllerBase<BattleResultTipManager> {
    CLIENT_COMPONENT(BattleResultTipManager, UIControllerBase<BattleResultTipManager>)
public:
    Ref<UILabel> m_Label;   // over his fire: nothing else shows then
    Ref<UIWidget> m_Fallen; // the ground of these words
    Ref<UILabel> m_FallenLabel, m_Place, m_Reason;

    void RequestShowMessage(bool showSuccess, bool canRevive);
    void Update() override;
    void LateUpdate() override;

private:
    void ShowFall(bool canRevive);

    bool m_IsWon = false;
    float m_Above = 0; // the lower edge
};

} // namespace client
