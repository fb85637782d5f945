/*
 * Puts the text of a countdown on two label layers, replays their tweens and closes the panel once
 * a count brings a closing time. While the team display is active, the panel closes instead.
 */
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
    // Only tweens on the label's own node are replayed, not those on its children.
    for (Component* component : label->GetNode()->Components()) {
        if (auto tween = dynamic_cast<Tweener*>(component); tween && isMoving)
            tween->Replay();
    }
}

} // namespace

void CombatOpenTipManager::ShowTip(const Events::CombatOpen& count) {
    const Node* teams = UIManager::Instance()->GetUIObjByPath("ShowPlayerRankRoot");
    if (teams && teams->IsActive()) // they are being shown in its place
        return UIManager::CloseUI(UIDefine::CombatOpenTip);
    // The main layer moves for special counts alone, the effect layer at each count.
    ShowCount(m_Label, count.Text, count.IsSpecial);
    ShowCount(m_EffectLabel, count.Text, true);
    if (m_TipLabel)
        m_TipLabel->GetNode()->SetActive(count.CloseTime <= 0);
    // With a CloseTime of 0 or less the count goes on: m_TipLabel stays visible and no closing is
    // started.
    if (count.CloseTime > 0)
        StartRoutine(CloseAfter(count.CloseTime));
}

Routine CombatOpenTipManager::CloseAfter(float seconds) {
    co_await Seconds(seconds);
    UIManager::CloseUI(UIDefine::CombatOpenTip);
}

} // namespace client
