/*
 * Turns presses on two kinds of skill button into aiming: a press begins it if the skill can be
 * used, and a release ends it. The weapon's button also keeps a lock, which is worked out anew on
 * enabling and lifted by events, and which is asked only at the press. Its Update refreshes the
 * slot's colour and the charge bar each frame.
 */
#include "hud/controls/skill_bar_items.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "config/settings/global_config.h"
#include "event/event_define.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SkillNormalBarItem)
CLIENT_COMPONENT_FIELDS(SkillFillingBarItem, m_ResLockObj, m_MainWeaponActiveEffect, m_ChargeBar)

void SkillNormalBarItem::OnPressProcess(bool isPressed) {
    // The release is handled before the checks, so an aim also ends if the player has died or the
    // skill was blocked since the press.
    if (!isPressed) {
        EndAim();
        return;
    }
    if (LivingPlayer() == nullptr || !CheckCanActiveSkill(m_SkillIndex))
        return;
    if (IsOnSimpleTypeCtrl())
        AimAhead();
    else
        BeginAim(CameraMoveRate());
}

void SkillFillingBarItem::Listen() {
    SkillJoyStickBarBase::Listen();
    m_Listening.To<&SkillFillingBarItem::OnWeaponChange>(CCEventDefine::UI_BattleEvent_TalentSlotWeaponChange,
                                                         this);
    m_Listening.To<&SkillFillingBarItem::Unlock>(CCEventDefine::UI_ActiveMainWeapon, this);
}

// The lock is asked for anew here instead of being kept from before. The second weapon depends on
// the talents, and stays open if there are none to ask; other buttons depend on whether the battle
// is open.
void SkillFillingBarItem::OnEnable() {
    SkillJoyStickBarBase::OnEnable();
    if (m_SkillIndex == SkillIndex::SI_SUB_WEAPON) {
        const TalentLogic* talents = TalentLogic::OfPlayer();
        ShowLock(talents != nullptr && !talents->IsHaveUnLockSubWeaponTalent());
    } else {
        ShowLock(!CombatUtil::IsStatusOpen());
    }
}

void SkillFillingBarItem::OnDisable() {
    SkillJoyStickBarBase::OnDisable();
    // Puts the charge bar away if this button was showing it.
    ShowCharge(nullptr);
}

void SkillFillingBarItem::Update() {
    SkillJoyStickBarBase::Update();
    ShowSlot();
    const Obj_MainPlayer* player = IsAiming() ? LivingPlayer() : nullptr;
    const OwnSkillData* skill = player ? player->ObjSkillLogic()->GetSkillDataByIndex(m_SkillIndex) : nullptr;
    // Skills without further stages get no bar, which also keeps ShowCharge from dividing by zero.
    ShowCharge(skill && skill->GetCanFillingMaxStage() > 0 ? skill : nullptr);
}

// Altars' gifts go by the second weapon's colour, so its button has it.
void SkillFillingBarItem::ShowSlot() {
    const TalentLogic* talents = TalentLogic::OfPlayer();
    const TalentSlot slot = talents && m_SkillIndex == SkillIndex::SI_SUB_WEAPON
                                ? talents->CurEquipedTalentSlot()
                                : TalentSlot::INVALID;
    // The exchange stores the new slot and returns the old one, so the face is painted only on a
    // change. An invalid slot stops before it, and the last colour stays.
    if (slot > TalentSlot::INVALID && std::exchange(m_ShownSlot, slot) != slot)
        m_Face->Paint(GlobalConfig::GetTalentSlotColor(static_cast<int32_t>(slot)));
}

// The bar itself runs on when it is hidden, so that it begins anew.
void SkillFillingBarItem::ShowCharge(const OwnSkillData* skill) {
    // The bar may be shared. A button that is not charging must leave it alone, or its Update
    // would hide the bar that another button is showing.
    if (!m_ChargeBar || (skill == nullptr && !m_IsCharging))
        return;
    m_IsCharging = skill != nullptr;
    m_ChargeBar->bg->GetNode()->SetActive(m_IsCharging);
    m_ChargeBar->percent = 0;
    if (skill == nullptr)
        return;
    const int32_t last = skill->GetCanFillingMaxStage();
    // Stage 0 counts too: a last stage of 3 gives 4 marks. At stage 1 with progress 0.5 the bar
    // stands at (1 + 0.5) / 3 = 0.5, and it is full on reaching stage 3.
    m_ChargeBar->maxCount = m_ChargeBar->usableCount = last + 1;
    m_ChargeBar->percent =
        (static_cast<float>(skill->CurSkillStage()) + skill->GetCurSkillFillingProgress().single()) /
        static_cast<float>(last);
}

void SkillFillingBarItem::OnWeaponChange(TalentSlot, bool) {
    if (m_SkillIndex == SkillIndex::SI_SUB_WEAPON)
        ShowLock(false);
}

void SkillFillingBarItem::Unlock() {
    if (m_SkillIndex == SkillIndex::SI_MAIN_WEAPON)
        ShowLock(false);
}

void SkillFillingBarItem::ShowLock(bool isLocked) {
    m_IsLocked = isLocked;
    // The icon gives way only if there is a lock picture to replace it; without one the button
    // looks the same, but OnPressProcess still refuses.
    if (m_ResLockObj) {
        m_ResLockObj->SetActive(isLocked);
        m_Face->m_SkillIconSprite->GetNode()->SetActive(!isLocked);
    }
    if (m_MainWeaponActiveEffect)
        m_MainWeaponActiveEffect->SetActive(!isLocked);
}

void SkillFillingBarItem::OnPressProcess(bool isPressed) {
    if (!isPressed)
        EndAim();
    else if (!m_IsLocked && CheckCanActiveSkill(m_SkillIndex))
        BeginAim(CameraMoveRate());
}

} // namespace client
