/*
 * Slides a panel in when a tip about a refuge is announced, and out when tips are closed or one of
 * another type comes. Awake brings the tweens to their beginning and only then starts listening;
 * from there Slide plays them all forwards or backwards.
 */
#include "hud/map/refuge_tip.h"

#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/utils_hex.h"
#include "engine/animation/tweener.h"
#include "event/event_define.h"

namespace client {

CLIENT_COMPONENT_FIELDS(RefugeTip, m_BattleTipPanel, m_BattleTipNameLabel, m_BattleTipDesc,
                        m_BattleTipRemarkLabel)

void RefugeTip::Awake() {
    for (Tweener* tween : m_BattleTipPanel->GetComponentsBelow<Tweener>(true)) {
        tween->Rest();
        // Puts the panel where its tweens begin, which is also where sliding out ends, so it
        // doesn't start out in view.
        tween->Sample(0, true);
    }
    Listen();
}

void RefugeTip::Listen() {
    m_Listening.To<&RefugeTip::ShowBattleTip>(CCEventDefine::UI_ShowBattleTip, this);
    m_Listening.To<&RefugeTip::CloseBattleTip>(CCEventDefine::UI_CloseBattleTip, this);
}

void RefugeTip::ShowBattleTip(Events::BattleTip tip) {
    if (tip.Type != BattleTipType::BTT_REFUGE) {
        // A tip of another type takes this one's place, so an older refuge text must not stay
        // beside it.
        CloseBattleTip();
        return;
    }
    // Missing counts become 0, which also selects the colours for a used-up refuge. With 2 of 3
    // left, the text gets both numbers and the colours for an available one.
    const int32_t left = tip.More1.value_or(0), most = tip.More2.value_or(0);
    m_BattleTipNameLabel->SetText(TextHelper::GetStrDicByID(tip.TextId));
    m_BattleTipDesc->SetText(TextHelper::GetStrDicByID(tip.Param));
    m_BattleTipRemarkLabel->SetText(TextHelper::GetStrDicByID(TextId::REVIVES_LEFT, left, most));
    m_BattleTipRemarkLabel->SetColor(Utils::GetColorForHex(
        left != 0 ? GlobalConfig::RefugeAvaliableTextColor() : GlobalConfig::RefugeLimitTextColor()));
    m_BattleTipRemarkLabel->SetEffect(UITextEffect::OUTLINE,
                                      Utils::GetColorForHex(left != 0 ? GlobalConfig::RefugeAvaliableOutline()
                                                                      : GlobalConfig::RefugeLimitOutline()));
    Slide(true);
}

void RefugeTip::CloseBattleTip() {
    Slide(false);
}

void RefugeTip::Slide(bool isIn) const {
    for (Tweener* tween : m_BattleTipPanel->GetComponentsBelow<Tweener>(true))
        tween->Play(isIn);
}

} // namespace client
