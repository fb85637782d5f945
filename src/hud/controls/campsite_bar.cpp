/*
 * Runs two controls for the main player's camp: one makes and breaks it, the other buys what it
 * offers. Neither changes the battle itself: they send commands through LockstepSender and read
 * the player's state to decide what to show. The first shows the wish at once and lets Update
 * correct it later; the second starts a timer on a click and sends the purchase when it runs out.
 * Both start listening to events in OnEnable and end it in OnDisable.
 */
#include "hud/controls/campsite_bar.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/sound_id.h"
#include "config/rows/text_id.h"
#include "config/tables/tab_campsite_res_consume.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "event/event_define.h"
#include "net/room/room_network_system.h"
#include "sound/sound_manager.h"

#include <utility>

namespace client {

CLIENT_COMPONENT_FIELDS(SkillCampsiteBarItem, m_CampsiteStartBtn, m_CampsiteCancelBtn, m_HpRedBg, m_TipLabel,
                        m_CdOverEffect)
CLIENT_COMPONENT_METHODS(SkillCampsiteBarItem, OnCampsiteStartBtnClick, OnCampsiteEndBtnClick)
CLIENT_COMPONENT_FIELDS(CampsiteResBtn, m_Type, CDSprite, ResLabel, m_MaxTip, CDEndParticle, m_Look)

namespace {

bool CanCamp() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player != nullptr && player->IsEnableCampsite();
}

// One that is being struck is none any more.
bool HasCamp() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player != nullptr && player->IsOnCampsite() && !player->IsCampsiteDestroy();
}

} // namespace

// ---- making camp

void SkillCampsiteBarItem::Listen() {
    using Bar = SkillCampsiteBarItem;
    m_Listening.To<&Bar::RefreshHint>(CCEventDefine::UI_MainPlayerMerCountChange, this);
    m_Listening.To<&Bar::RefreshHint>(CCEventDefine::UI_MainPlayerMaxMerCountChange, this);
    m_Listening.To<&Bar::RefreshHint>(CCEventDefine::UI_BattleEvent_ResourceChange, this);
    m_Listening.To<&Bar::PlayEffect>(CCEventDefine::UI_CampPlayEffect, this);
}

void SkillCampsiteBarItem::OnEnable() {
    Listen();
    // Events that came while this was disabled went unheard, so the state is taken from the
    // player.
    ShowCamp(HasCamp());
    if (m_CdOverEffect)
        m_CdOverEffect->SetActive(false);
}

// Exactly one of the two buttons is active afterwards. No field keeps what is shown: Update reads
// it from the cancel button.
void SkillCampsiteBarItem::ShowCamp(bool isCamping) {
    m_CampsiteStartBtn->SetActive(!isCamping);
    m_CampsiteCancelBtn->SetActive(isCamping);
    if (m_TipLabel)
        m_TipLabel->SetText(TextHelper::GetStrDicByID(isCamping ? TextId::CAMPING : TextId::MAKE_CAMP));
    // Must follow the switch of buttons, as the hint depends on whether the start button is
    // active.
    RefreshHint();
}

void SkillCampsiteBarItem::OnCampsiteStartBtnClick() {
    if (!CanCamp())
        return;
    LockstepSender::BeginCampsite();
    ShowCamp(true);
    // Starts the wait in Update; without it the next frame would find no camp yet and switch
    // straight back.
    m_PressTime = Clock::Time();
}

// What he asked for shows until the battle must have heard it, and then what there is. It may refuse a camp
// in silence, or its end: of two quick taps it may hear one.
void SkillCampsiteBarItem::Update() {
    constexpr float PATIENCE = 1; // seconds, beside the way there and back
    for (Node* button : {m_CampsiteStartBtn.Get(), m_CampsiteCancelBtn.Get()})
        button->EnsureComponent<UIButton>()->SetClickable(CanCamp());
    // From milliseconds to seconds: a round trip of 200 makes 0.2, so a press at 10.0 is left
    // alone until 11.2.
    const float way = static_cast<float>(RoomNetworkSystem::Instance().AverageRoundtripTime()) * 0.001f;
    if (m_PressTime != 0 && Clock::Time() - m_PressTime < PATIENCE + way)
        return;
    // Clears the press and tells whether there was one. Only then does a mismatch sound like a
    // refusal; a camp lost without a press just switches the buttons.
    const bool isAnswer = std::exchange(m_PressTime, 0.0f) != 0;
    if (HasCamp() == m_CampsiteCancelBtn->IsActiveSelf())
        return;
    ShowCamp(HasCamp());
    if (isAnswer)
        SoundManager::Instance().PlaySoundEffect(SoundId::REFUSED);
}

void SkillCampsiteBarItem::OnCampsiteEndBtnClick() {
    if (!CanCamp())
        return;
    LockstepSender::EndCampsite();
    ShowCamp(false);
    m_PressTime = Clock::Time();
}

void SkillCampsiteBarItem::RefreshHint() {
    if (!m_HpRedBg)
        return;
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // With a MERCOUNTMAX of 10 and a REDMERCOUNT of 2, 11 alive still call for the hint and 12
    // don't.
    const bool isUseful =
        player != nullptr && m_CampsiteStartBtn->IsActive() &&
        player->GetAliveMercenryCount() < player->GetAttrValue(AttrType::MERCOUNTMAX).Value() +
                                              player->GetAttrValue(AttrType::REDMERCOUNT).Value() &&
        player->GetSceneItemResNumById(CombatManager::Instance().MeatItemId()) >= 1;
    // Events come often; without this check each would replay an animation that is already
    // running.
    if (isUseful == m_HpRedBg->IsEnabled())
        return;
    isUseful ? m_HpRedBg->Replay() : m_HpRedBg->Rest();
}

void SkillCampsiteBarItem::PlayEffect() {
    if (!m_CdOverEffect)
        return;
    // Switched off first, so that an effect still active from the last time is enabled anew.
    m_CdOverEffect->SetActive(false);
    m_CdOverEffect->SetActive(true);
}

// ---- what a camp offers

void CampsiteResBtn::Listen() {
    using Btn = CampsiteResBtn;
    // This event and the last one below pass a number, which OnMerMaxCountChange drops before it
    // refreshes.
    m_Listening.To<&Btn::OnMerMaxCountChange>(CCEventDefine::UI_BattleEvent_StartBuildingCampsite, this);
    // When the camp ends, a purchase still under way is dropped unsent.
    m_Listening.To<&Btn::StopBuying>(CCEventDefine::UI_BattleEvent_EndCampsite, this);
    m_Listening.To<&Btn::Refresh>(CCEventDefine::UI_BattleEvent_ResourceChange, this);
    m_Listening.To<&Btn::Refresh>(CCEventDefine::UI_MainPlayerMerCountChange, this);
    m_Listening.To<&Btn::Refresh>(CCEventDefine::UI_MainPlayerMeatLimitChange, this);
    m_Listening.To<&Btn::OnMerMaxCountChange>(CCEventDefine::UI_TribeMerMaxCountChange, this);
}

void CampsiteResBtn::OnEnable() {
    Listen();
    // Being disabled in the middle of a purchase leaves the timer where it was; it must not go on
    // from there.
    StopBuying();
    Refresh();
}

bool CampsiteResBtn::IsMax() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr)
        return false;
    if (m_Type == CampsiteResBtnType::ADD_HP)
        return player->ObjAttrLogic()->IsFullBlood();
    const AttrValue value = player->GetAttrValue(
        m_Type == CampsiteResBtnType::ADD_HPMAX ? AttrType::REDMERCOUNT : AttrType::MEATLIMIT);
    // A Max of -1 stands for no limit; otherwise 5 of 5 counts as full.
    return value.Max() != -1 && value.Value() >= value.Max();
}

// Without a player or an offer this is true, so whoever wants to buy must check m_TabRes as well.
bool CampsiteResBtn::IsResEnough() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player == nullptr || m_TabRes == nullptr ||
           player->GetSceneItemResNumById(m_TabRes->ResId) >= m_TabRes->ConsumeCount;
}

void CampsiteResBtn::Refresh() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr)
        return;
    // Has to come before IsResEnough, which judges by the offer found here.
    m_TabRes = CampsiteLogic::OfferTo(*player, m_Type);
    const bool isMax = IsMax(), isEnough = IsResEnough();
    if (m_TabRes != nullptr) {
        const std::string price = std::to_string(m_TabRes->ConsumeCount);
        // A price of 3 that can't be paid becomes "[ff8a73]3[-]", which colours it in the label.
        ResLabel->SetText(isEnough ? price : "[ff8a73]" + price + "[-]");
    }
    if (m_MaxTip) {
        m_MaxTip->SetActive(isMax);
        ResLabel->GetNode()->Parent()->SetActive(!isMax);
    }
    if (m_Look)
        m_Look->SetAlpha(isMax || !isEnough ? 0.7f : 1);
    // Meat spent elsewhere while the timer runs ends the purchase before it is sent.
    if (!isEnough)
        StopBuying();
}

void CampsiteResBtn::StopBuying() {
    // Not 0, since that is a timer that has just started.
    m_Timer = -1;
    CDSprite->SetFillAmount(0);
}

void CampsiteResBtn::OnClick() {
    // Further clicks during a purchase are ignored without a sound, so they neither restart nor
    // double it.
    if (m_Timer >= 0)
        return;
    const bool canBuy = m_TabRes != nullptr && IsResEnough() && !IsMax();
    if (canBuy)
        m_Timer = 0;
    SoundManager::Instance().PlaySoundEffect(canBuy ? SoundId::PRESS : SoundId::REFUSED);
}

void CampsiteResBtn::Update() {
    if (m_Timer < 0)
        return;
    m_Timer += Clock::DeltaTime();
    const float time = static_cast<float>(m_TabRes->Time) * 0.001f;
    // With a Time of 1500 the purchase takes 1.5 seconds, and after 0.6 the sprite is filled to
    // 0.4. A Time of 0 never gets to the division, as the timer isn't below it.
    if (m_Timer < time) {
        CDSprite->SetFillAmount(m_Timer / time);
        return;
    }
    // Sent once for each purchase: StopBuying puts the timer below 0, so the next frame returns at
    // the top.
    LockstepSender::Buy(m_Type, m_TabRes->Id);
    StopBuying();
    if (CDEndParticle) {
        CDEndParticle->SetActive(false);
        CDEndParticle->SetActive(true);
    }
}

} // namespace client
