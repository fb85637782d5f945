/*
 * Shows short news that rise from the middle, and the label of the current wave. Events end in
 * ShowCommonTextInfo, which takes a copy from the pool, starts its tweens and notes when it ends,
 * or in ShowTribeWaveNum. Update gives copies back once their time is up. Awake has to fill the
 * pool before it listens, as an event may ask for a copy at once.
 */
#include "hud/overhead/text_tips.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "engine/animation/tweener.h"
#include "event/event_define.h"

namespace client {

CLIENT_COMPONENT_FIELDS(TextTips, m_TextTipRes, m_WaveNumItem, m_WaveNumLabel)

static constexpr float TIP_TIME = 2; // seconds

void TextTips::Awake() {
    m_Pool = CopyPool(m_TextTipRes, m_TextTipRes->Parent());
    Listen();
    const CombatLogic_Base* battle = CombatManager::Instance().CombatLogic();
    ShowTribeWaveNum(battle ? battle->WaveText() : ""); // the panel may have loaded after it was told
}

void TextTips::Listen() {
    using Tips = TextTips;
    using Events = CCEventDefine;
    m_Listening.To<&Tips::OnOpenEmptyHeap>(Events::UI_OpenEmptyHeap, this);
    m_Listening.To<&Tips::OnShowCommmonTextTip>(Events::UI_ShowCommmonTextTip, this);
    m_Listening.To<&Tips::OnMainPlayerMainWeaponLevelUp>(Events::UI_MainPlayer_MainWeapon_LevelUp, this);
    m_Listening.To<&Tips::OnMainPlayerSubWeaponUnlock>(Events::UI_MainPlayer_SubWeapon_Unlock, this);
    m_Listening.To<&Tips::OnMainPlayerSubWeaponPick>(Events::UI_MainPlayer_SubWeapon_Pick, this);
    m_Listening.To<&Tips::OnMainPlayerSubWeaponPickAgain>(Events::UI_MainPlayer_SubWeapon_PickAgain, this);
    m_Listening.To<&Tips::ShowTribeWaveNum>(Events::UI_ShowTribeWaveNum, this);
}

// Where several come at once, the earlier ones move up.
void TextTips::ShowCommonTextInfo(const std::string& text) {
    // Each earlier one moves by its own height, before the new one joins the list and would be
    // moved too.
    for (const auto& [earlier, end] : m_Shown)
        Raise(*earlier, static_cast<float>(earlier->GetComponent<UILabel>()->Height()));
    Node* tip = m_Pool.Take();
    // A copy from the pool may still have the path it was raised to. One from 50 to 130 goes back
    // to 0 to 80.
    Raise(*tip, -tip->GetComponent<TweenPosition>()->m_From.y);
    tip->GetComponent<UILabel>()->SetText(text);
    Tweener::ReplayAll(*tip);
    m_Shown.emplace_back(tip, Clock::Time() + TIP_TIME);
}

void TextTips::Raise(Node& tip, float height) {
    auto& way = *tip.GetComponent<TweenPosition>();
    // Both ends move alike, so the length of the rise stays the same.
    way.m_From.y += height;
    way.m_To.y += height;
}

void TextTips::Update() {
    std::erase_if(m_Shown, [&](const auto& shown) {
        if (Clock::Time() < shown.second)
            return false;
        // Given back before its entry is erased, as the entry is what still leads to the copy.
        m_Pool.GiveBack(shown.first);
        return true;
    });
}

void TextTips::OnMainPlayerMainWeaponLevelUp(Events::WeaponLevelUp event) {
    ShowCommonTextInfo(TextHelper::GetStrDicByID(TextId::WEAPON_LEVEL, event.From, event.To));
}

void TextTips::OnMainPlayerSubWeaponUnlock(int32_t nameId) {
    if (CombatUtil::IsStatusOpen()) // before, the weapon's button has its name
        ShowCommonTextInfo(TextHelper::GetStrDicByID(TextId::UNLOCKED, TextHelper::GetStrDicByID(nameId)));
}

void TextTips::OnMainPlayerSubWeaponPick(int32_t nameId) {
    ShowCommonTextInfo(TextHelper::GetStrDicByID(TextId::PICKED_UP, TextHelper::GetStrDicByID(nameId)));
}

void TextTips::OnMainPlayerSubWeaponPickAgain(int32_t nameId, bool isInHand) {
    // In hand, the words name the weapon that is ready again; otherwise they only say that he has
    // it.
    ShowCommonTextInfo(isInHand
                           ? TextHelper::GetStrDicByID(TextId::READY_AGAIN, TextHelper::GetStrDicByID(nameId))
                           : TextHelper::GetStrDicByID(TextId::HAS_IT_ALREADY));
}

void TextTips::ShowTribeWaveNum(std::string text) {
    // An empty text hides the whole item, which is also how Awake leaves it without a battle.
    m_WaveNumItem->SetActive(!text.empty());
    m_WaveNumLabel->SetText(text);
}

} // namespace client
