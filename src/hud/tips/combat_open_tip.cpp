#include "hud/tips/combat_open_tip.h"

#include "hud/tips/message_tip_queue.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(CombatOpenTipManager, m_Label, m_EffectLabel, m_TipLabel)

namespace {

void ShowCount(UILabel* label, const std::string& text, bool isMoving) {
    if (!label)
        return;
    label->SetText(text);
    for (Component* component : label->GetNode()->Components()) {
        if (auto tween = dynamic_cast<Tweener*>(component); tween && isMoving)
            tween->Replay();
    }
}

} // namespace

void CombatOpenTipManager::ShowTip(const std::string& tip, float closeTime, bool specialEffect) {
    ShowCount(m_Label, tip, specialEffect);
    ShowCount(m_EffectLabel, tip, true);
    if (m_TipLabel)
        m_TipLabel->GetNode()->SetActive(closeTime <= 0);
    if (closeTime > 0)
        StartRoutine(CloseAfter(closeTime));
}

Routine CombatOpenTipManager::CloseAfter(float seconds) {
    co_await Seconds(seconds);
    UIManager::CloseUI(UIDefine::CombatOpenTip);
}

} // namespace client
