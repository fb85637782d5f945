// What the impacts that run mean together for their owner.
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/settings/global_config.h"

namespace client {

namespace {

// This goes over the DEFAULT slot only, so a character's summoned objects in other slots keep
// their visibility.
void ShowSummonedOf(Obj_Character& owner, bool isVisible) {
    for (Obj_Summoned* summoned : owner.GetSummonedObjList(SummonSlotType::DEFAULT))
        summoned->SetVisible(isVisible);
}

} // namespace

// Counts an impact only while its stage is STAGE_ACTIVATE. HasAny skips that test, so there a flag
// also counts before and after that stage.
bool ImpactLogic::HasActive(ImpactFlag flag) const {
    return std::any_of(m_ImpactList.begin(), m_ImpactList.end(), [flag](const ImpactAction* impact) {
        return impact->Stage() == ImpactStage::STAGE_ACTIVATE && impact->Has(flag);
    });
}

bool ImpactLogic::HasAny(ImpactFlag flag) const {
    return std::any_of(m_ImpactList.begin(), m_ImpactList.end(),
                       [flag](const ImpactAction* impact) { return impact->Has(flag); });
}

// Works the state out afresh from the whole list, so a flag that one impact drops does not lift
// what another still holds. With two active impacts that have DISABLE_MOVE, clearing the flag on
// one leaves HasActive true and the owner stays put.
void ImpactLogic::Calculate(ImpactFlag flag) {
    Obj_Character* owner = m_ImpactObj.Get();
    if (!owner)
        return;
    Obj_Tribe* tribe = OwnerTribe();
    switch (flag) {
    case ImpactFlag::IMMUNE:
        return owner->SetIsImmune(HasActive(flag));
    case ImpactFlag::MAGNET:
        return CalculateMagnet();
    case ImpactFlag::DISABLE_MOVE:
        return HasActive(flag) ? owner->DisableMove(MoveCtrlType::TYPE_IMAPCT)
                               : owner->EnableMove(MoveCtrlType::TYPE_IMAPCT);
    case ImpactFlag::INVISIBLE:
        return owner->SetIsImpactEnableVisible(!HasActive(flag));
    case ImpactFlag::DISABLE_STOP_ANIM:
        return HasActive(flag) ? void() : owner->ResetMoveAnim();
    default:
        break;
    }
    // The flags handled above apply to any character. Those below need a tribe, and for other
    // owners they change nothing.
    if (!tribe)
        return;
    switch (flag) {
    case ImpactFlag::DISABLE_USE_SKILL:
    case ImpactFlag::DISABLE_USE_SKILL_EXCEPT_ATK:
        return CalculateCanSkill(*tribe);
    case ImpactFlag::DISABLE_CHANGE_TALENT_CARD:
        return HasActive(flag) ? tribe->DisableChangeTalentCard() : tribe->EnableChangeTalentCard();
    case ImpactFlag::DISABLE_CAMPSITE:
        return HasActive(flag) ? tribe->DisableCampsite() : tribe->EnableCampsite();
    case ImpactFlag::DISABLE_SUM_ACTIVE:
        return CalculateActiveSumObj(*tribe);
    default:
        return;
    }
}

// The range of a single impact only tells whether the common one applies. Tribes always have it.
void ImpactLogic::CalculateMagnet() {
    if (OwnerTribe())
        return;
    // The largest range is only compared with zero. Ranges of 0 and 3 give 3, so the owner gets
    // GlobalConfig::MagnetRange() and not 3. An active flag with all ranges zero still gives zero.
    MyFactor range = MyFactor::zero;
    if (HasActive(ImpactFlag::MAGNET))
        for (const ImpactAction* impact : m_ImpactList)
            range = std::max(range, impact->MagnetRange());
    m_ImpactObj->SetMagnetRange(range > 0 ? GlobalConfig::MagnetRange() : MyFactor::zero);
}

// The full ban wins and returns early. Otherwise skills are enabled first, which lifts an earlier
// ban, and only then is the narrower ban laid on top. In the other order, enabling would undo it.
void ImpactLogic::CalculateCanSkill(Obj_Tribe& tribe) {
    if (HasAny(ImpactFlag::DISABLE_USE_SKILL))
        return tribe.DisableUseSkill();
    tribe.EnableUseSkill();
    if (HasAny(ImpactFlag::DISABLE_USE_SKILL_EXCEPT_ATK))
        tribe.DisableUseSkillExceptAtk();
}

// Covers what the owner summoned and what its mercenaries summoned. Mercenary ids that no longer
// lead to an object are skipped.
void ImpactLogic::CalculateActiveSumObj(const Obj_Tribe& tribe) {
    const bool isVisible = !HasActive(ImpactFlag::DISABLE_SUM_ACTIVE);
    ShowSummonedOf(*m_ImpactObj, isVisible);
    for (int32_t id : tribe.MercenaryIDList())
        if (Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(id))
            ShowSummonedOf(*mercenary, isVisible);
}

} // namespace client
