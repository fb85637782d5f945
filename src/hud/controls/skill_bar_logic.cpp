/*
 * Switches the right thumb's controls between fighting, camping, death and being a ghost, and runs
 * the button with which a ghost revives. SkillBarLogic's handlers set the nodes directly as events
 * arrive, and Awake calls some of them to reach a known start. The ghost's button listens only
 * while it is enabled. Both classes hear the same revive percentage, and each keeps its own flag,
 * which is set from a value of 1 upwards.
 */
#include "hud/controls/skill_bar_logic.h"

#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "ui/toolkit/ui_button.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SkillBarLogic, m_SkillDisableIcon, m_CampsiteDisableIcon,
                        m_ChangeTalentCardDisableIcon, m_RightButtonRoot, m_CampsiteBtn, m_ChangeWeaponBtn,
                        m_CampsiteRoot, m_ReviveRoot, m_ReviveTipRoot)
CLIENT_COMPONENT_METHODS(SkillBarLogic, OnClickInteraction)
CLIENT_COMPONENT_FIELDS(GhostReviveBarItem, m_PercentSprite, m_ReviveIcon, m_ReviveLabel, m_EffectLabel,
                        m_WayLabel)
CLIENT_COMPONENT_METHODS(GhostReviveBarItem, OnBtnClick)

void SkillBarLogic::Listen() {
    using Bar = SkillBarLogic;
    // Bound from Awake and not tied to enabling: UI_CombatOver switches this node off, and
    // UI_CombatPreEnter has to reach it to switch it on again.
    m_Listening.To<&Bar::OnRevive>(CCEventDefine::UI_MainPlayerRevive, this);
    m_Listening.To<&Bar::OnDie>(CCEventDefine::UI_MainPlayerDie, this);
    m_Listening.To<&Bar::OnPreEnter>(CCEventDefine::UI_CombatPreEnter, this);
    m_Listening.To<&Bar::OnOver>(CCEventDefine::UI_CombatOver, this);
    m_Listening.To<&Bar::OnSkillDisable>(CCEventDefine::UI_Impact_SkillDisable, this);
    m_Listening.To<&Bar::OnCampsiteDisable>(CCEventDefine::UI_Impact_CampsiteDisable, this);
    m_Listening.To<&Bar::OnChangeDisable>(CCEventDefine::UI_Impact_ChangeTalentCardDisable, this);
    m_Listening.To<&Bar::OnStartCampsite>(CCEventDefine::UI_BattleEvent_StartBuildingCampsite, this);
    m_Listening.To<&Bar::OnEndCampsite>(CCEventDefine::UI_BattleEvent_EndCampsite, this);
    m_Listening.To<&Bar::OnRevivePercent>(CCEventDefine::UI_UpdateGhostRevivePercent, this);
    m_Listening.To<&Bar::OnBecameGhost>(CCEventDefine::UI_MainPlayerBecameGhost, this);
}

void SkillBarLogic::Awake() {
    Listen();
    // Called by hand so that the start does not depend on what the template left visible; no event
    // has to come first.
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

// Restores the whole living state, so it also undoes what death, a camp or the ghost's time left
// on the screen.
void SkillBarLogic::OnRevive() {
    ShowButtons(true);
    Utils::SetShown(m_CampsiteRoot, false);
    Utils::SetShown(m_ReviveRoot, false);
    Utils::SetShown(m_ReviveTipRoot, false);
}

// Death can come while the camp's controls are up, so they go as well. The revive controls appear
// only with OnBecameGhost, which is a separate event.
void SkillBarLogic::OnDie() {
    ShowButtons(false);
    Utils::SetShown(m_CampsiteRoot, false);
}

void SkillBarLogic::OnBecameGhost() {
    Utils::SetShown(m_ReviveRoot, true);
    Utils::SetShown(m_ReviveTipRoot, true);
}

void SkillBarLogic::OnRevivePercent(float percent) {
    // The exchange returns the previous state, so the tip is hidden once, on the step from below 1
    // to 1: 0.9 then 1 hides it, a further 1 does nothing. Falling below 1 clears the flag but
    // does not bring the tip back.
    const bool couldRevive = std::exchange(m_CanRevive, percent >= 1);
    if (m_CanRevive && !couldRevive)
        Utils::SetShown(m_ReviveTipRoot, false);
}

// The camp takes the place of the right root alone; the other two buttons are not switched here.
// The time passed in is not used.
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

// Only sends the command; nothing on the bar changes here.
void SkillBarLogic::OnClickInteraction() {
    LockstepSender::PickPedestal();
}

// ---- a ghost's button

void GhostReviveBarItem::OnEnable() {
    // An earlier time as a ghost may have left the flag set and the picture full. Flag, fill and
    // looks are all put back before listening begins, so the first percentage meets a button at
    // zero.
    m_CanRevive = false;
    if (m_PercentSprite)
        m_PercentSprite->SetFillAmount(0);
    OnChangeCanRevive(false);
    m_Listening.To<&GhostReviveBarItem::OnRevivePercent>(CCEventDefine::UI_UpdateGhostRevivePercent, this);
}

void GhostReviveBarItem::OnDisable() {
    // Pairs with the binding in OnEnable, which runs again at each enabling.
    m_Listening.End();
}

void GhostReviveBarItem::Update() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // No player counts as being out of the sun. The text is chosen each frame, since the player
    // may walk in or out at any time.
    const bool isThere = player != nullptr && player->IsInSunshineArea();
    m_WayLabel->SetText(TextHelper::GetStrDicByID(isThere ? TextId::STAY_IN_SUN : TextId::GO_INTO_SUN));
}

void GhostReviveBarItem::OnRevivePercent(float percent) {
    if (m_PercentSprite)
        m_PercentSprite->SetFillAmount(percent);
    if (std::exchange(m_CanRevive, percent >= 1) != m_CanRevive)
        OnChangeCanRevive(m_CanRevive);
}

// Sets everything that tells a ready button from a waiting one: whether it can be clicked, the
// colours, the effect's text and the animations. A ready button replays its tweens from below this
// node, a waiting one puts them to rest.
void GhostReviveBarItem::OnChangeCanRevive(bool canRevive) {
    GetNode()->EnsureComponent<UIButton>()->SetClickable(canRevive);
    constexpr Color WHITE{1, 1, 1, 1}, GREY{0.5f, 0.5f, 0.5f, 1}, BLACK{0, 0, 0, 1};
    m_ReviveIcon->SetColor(canRevive ? WHITE : BLACK);
    m_ReviveLabel->SetColor(canRevive ? GREY : WHITE);
    m_EffectLabel->GetNode()->SetActive(canRevive);
    for (Tweener* tween : GetNode()->GetComponentsBelow<Tweener>(true))
        canRevive ? tween->Replay() : tween->Rest();
}

void GhostReviveBarItem::OnBtnClick() {
    // The flag is asked again at the click, so the command does not rest on the button's clickable
    // state alone.
    if (m_CanRevive)
        LockstepSender::Revive();
}

} // namespace client
