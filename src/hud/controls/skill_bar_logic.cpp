#include "hud/controls/skill_bar_logic.h"

#include "battle/flow/lockstep/lockstep_sender.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SkillBarLogic, m_SkillDisableIcon, m_CampsiteDisableIcon,
                        m_ChangeTalentCardDisableIcon, m_RightButtonRoot, m_CampsiteBtn, m_ChangeWeaponBtn,
                        m_CampsiteRoot, m_ReviveRoot, m_ReviveTipRoot)
CLIENT_COMPONENT_METHODS(SkillBarLogic, OnClickInteraction)
CLIENT_COMPONENT_FIELDS(GhostReviveBarItem, m_PercentSprite, m_ReviveIcon, m_ReviveLabel, m_EffectLabel)
CLIENT_COMPONENT_METHODS(GhostReviveBarItem, OnBtnClick)

void SkillBarLogic::HandleEvents(bool isHandled) {
    using Bar = SkillBarLogic;
    CCEventDefine::UI_MainPlayerRevive.SetHandled<&Bar::OnRevive>(this, isHandled);
    CCEventDefine::UI_MainPlayerDie.SetHandled<&Bar::OnDie>(this, isHandled);
    CCEventDefine::UI_CombatPreEnter.SetHandled<&Bar::OnPreEnter>(this, isHandled);
    CCEventDefine::UI_CombatOver.SetHandled<&Bar::OnOver>(this, isHandled);
    CCEventDefine::UI_Impact_SkillDisable.SetHandled<&Bar::OnSkillDisable>(this, isHandled);
    CCEventDefine::UI_Impact_CampsiteDisable.SetHandled<&Bar::OnCampsiteDisable>(this, isHandled);
    CCEventDefine::UI_Impact_ChangeTalentCardDisable.SetHandled<&Bar::OnChangeDisable>(this, isHandled);
    CCEventDefine::UI_BattleEvent_StartBuildingCampsite.SetHandled<&Bar::OnStartCampsite>(this, isHandled);
    CCEventDefine::UI_BattleEvent_EndCampsite.SetHandled<&Bar::OnEndCampsite>(this, isHandled);
    CCEventDefine::UI_UpdateGhostRevivePercent.SetHandled<&Bar::OnRevivePercent>(this, isHandled);
    CCEventDefine::UI_MainPlayerBecameGhost.SetHandled<&Bar::OnBecameGhost>(this, isHandled);
}

void SkillBarLogic::Awake() {
    HandleEvents(true);
    OnSkillDisable(false);
    OnCampsiteDisable(false);
    OnChangeDisable(false);
    OnRevive();
}

void SkillBarLogic::ShowButtons(bool isShown) {
    Utils::SetShown(m_RightButtonRoot, isShown);
    Utils::SetShown(m_CampsiteBtn, isShown);
    Utils::SetShown(m_ChangeWeaponBtn, isShown);
}

void SkillBarLogic::OnRevive() {
    ShowButtons(true);
    Utils::SetShown(m_CampsiteRoot, false);
    Utils::SetShown(m_ReviveRoot, false);
    Utils::SetShown(m_ReviveTipRoot, false);
}

void SkillBarLogic::OnDie() {
    ShowButtons(false);
    Utils::SetShown(m_CampsiteRoot, false);
}

void SkillBarLogic::OnBecameGhost() {
    Utils::SetShown(m_ReviveRoot, true);
    Utils::SetShown(m_ReviveTipRoot, true);
}

void SkillBarLogic::OnRevivePercent(float percent) {
    const bool couldRevive = std::exchange(m_CanRevive, percent >= 1);
    if (m_CanRevive && !couldRevive)
        Utils::SetShown(m_ReviveTipRoot, false);
}

void SkillBarLogic::OnStartCampsite(int32_t) {
    Utils::SetShown(m_RightButtonRoot, false);
    Utils::SetShown(m_CampsiteRoot, true);
}

void SkillBarLogic::OnEndCampsite() {
    Utils::SetShown(m_RightButtonRoot, true);
    Utils::SetShown(m_CampsiteRoot, false);
}

void SkillBarLogic::OnSkillDisable(bool isDisabled) {
    for (Node* icon : m_SkillDisableIcon)
        Utils::SetShown(icon, isDisabled);
}

void SkillBarLogic::OnCampsiteDisable(bool isDisabled) {
    Utils::SetShown(m_CampsiteDisableIcon, isDisabled);
}

void SkillBarLogic::OnChangeDisable(bool isDisabled) {
    Utils::SetShown(m_ChangeTalentCardDisableIcon, isDisabled);
}

void SkillBarLogic::OnClickInteraction() {
    LockstepSender::SendLockstepCmd(LockstepCmdType::PICK_PEDESTAL);
}

// ---- a ghost's button

void GhostReviveBarItem::OnEnable() {
    m_CanRevive = false;
    if (m_PercentSprite)
        m_PercentSprite->SetFillAmount(0);
    OnChangeCanRevive(false);
    CCEventDefine::UI_UpdateGhostRevivePercent.Register<&GhostReviveBarItem::OnRevivePercent>(this);
}

void GhostReviveBarItem::OnDisable() {
    CCEventDefine::UI_UpdateGhostRevivePercent.Remove<&GhostReviveBarItem::OnRevivePercent>(this);
}

void GhostReviveBarItem::OnRevivePercent(float percent) {
    if (m_PercentSprite)
        m_PercentSprite->SetFillAmount(percent);
    if (std::exchange(m_CanRevive, percent >= 1) != m_CanRevive)
        OnChangeCanRevive(m_CanRevive);
}

void GhostReviveBarItem::OnChangeCanRevive(bool canRevive) {
    constexpr Color WHITE{1, 1, 1, 1}, GREY{0.5f, 0.5f, 0.5f, 1}, BLACK{0, 0, 0, 1};
    m_ReviveIcon->SetColor(canRevive ? WHITE : BLACK);
    m_ReviveLabel->SetColor(canRevive ? GREY : WHITE);
    m_EffectLabel->GetNode()->SetActive(canRevive);
    for (Tweener* tween : GetNode()->GetComponentsBelow<Tweener>(true))
        canRevive ? tween->Replay() : tween->Rest();
}

void GhostReviveBarItem::OnBtnClick() {
    if (m_CanRevive)
        LockstepSender::SendLockstepCmd(LockstepCmdType::REVIVE);
}

} // namespace client
