// Scripts: impacts on others, and damage.
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/impact/impact_orders.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_summoned.h"
#include "battle/world/obj_helper.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"

namespace client {

namespace {

using C = ImpactAction;

// Hands over the impact's owner as the second argument. The two -1 stand where ExertTribeAddImpact
// passes a skill id and a talent card id, as these impacts come from neither.
ImpactInfo FromOwner(const C& impact, int32_t impactId) {
    return ImpactInfo::Create(impactId, impact.Owner(), -1, -1, 0, true);
}

// Puts an impact on the owner itself, with no character given as its source. The row's
// ContinueTime goes along only when the row allows time to be added: 5000 with CanAddTime gives
// 5000, without it 0. A missing row also gives 0.
void AddImpact(C& impact, int32_t impactId) {
    const Tab_Impact* row = TableManager::GetImpactByID(impactId, 0);
    const int32_t remainTime = row && row->CanAddTime ? row->ContinueTime : 0;
    if (impact.Owner())
        impact.Owner()->ReceiveImpact(ImpactInfo::Create(impactId, nullptr, -1, -1, remainTime, true), true);
}

void RemoveImpact(C& impact, int32_t impactId) {
    if (impact.Owner())
        impact.Owner()->StopImpactById(impactId);
}

void RemoveCurrentImpact(C& impact) {
    RemoveImpact(impact, impact.GetImpactInfoId());
}

// Answers the tribe that exerted this impact, and keeps its skill and talent card ids. This
// impact's own CanReflectDamage decides whether anything is sent; the parameter only marks the new
// impact. Passing false therefore ends the exchange, as the new impact cannot send one back this
// way. Without such an end two tribes could answer each other without limit.
void ExertTribeAddImpact(C& impact, int32_t impactId, bool canReflectDamage) {
    const ImpactInfo& own = impact.GetImpactInfo();
    Obj_Tribe* tribe = impact.AliveExertOwnerTribe();
    if (tribe && own.CanReflectDamage)
        tribe->ReceiveImpact(
            ImpactInfo::Create(impactId, impact.Owner(), own.SkillId, own.TalentCardId, 0, canReflectDamage),
            true);
}

// The id comes from the script, so it may lead to no tribe, and then nothing happens.
void AddImpactByTribeId(C& impact, int32_t tribeId, int32_t impactId) {
    if (Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(tribeId))
        tribe->ReceiveImpact(FromOwner(impact, impactId), true);
}

// A tribe has one chance for each of its mercenaries in the circle, until it has the impact.
template <TargetType TYPE>
void AddImpactInCircle(C& impact, int32_t impactId, float radius) {
    const Obj_Character* owner = impact.Owner();
    if (!owner)
        return;
    const Scratch<std::vector<Obj_Mercenary*>> mercenaries;
    ObjHelper::GetTargetMerInCircle(owner->Position(), MyFactor(radius), *mercenaries);
    // The circle is searched without regard to sides. Friend or enemy is then judged from the
    // owner's point of view.
    std::erase_if(*mercenaries,
                  [owner](const Obj_Mercenary* each) { return !ObjHelper::IsTargetType(owner, TYPE, each); });
    const ImpactInfo info = FromOwner(impact, impactId);
    for (const Obj_Mercenary* mercenary : mercenaries) {
        Obj_Tribe* tribe =
            mercenary->IsValid() && mercenary->GetOwnerObj() ? mercenary->GetOwnerTribeObj() : nullptr;
        // Asked again for each mercenary, as the tribe may have taken the impact a moment ago.
        // With three in the circle, a tribe that takes it at once gets one offer, and one that
        // refuses each time gets three.
        if (tribe && !tribe->HasImpact(impactId, false))
            tribe->ReceiveImpact(info, true);
    }
}

// Gives null unless the impact was exerted by a summoned object that has skill logic. The action
// is then sought by the skill id stored in the impact.
SkillAction* GetSummonedSkillAction(C& impact) {
    const auto* summoned = ObjCast<Obj_Summoned>(impact.GetExertObj());
    return summoned && summoned->ObjSkillLogic()
               ? summoned->ObjSkillLogic()->GetSkillActionById(impact.GetImpactInfo().SkillId)
               : nullptr;
}

void OnDamage(C& impact, float rate) {
    impact.HandleNormalDamage(MyFactor(rate));
}

// Never the last ones.
void LeaveMer(C& impact, int32_t damage) {
    const Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe)
        return;
    const AttrValue hp = tribe->GetAttrValue(AttrType::HP);
    // All or nothing: the damage is never cut down to fit. With 300 HP and a minimum of 0, damage
    // of 299 leaves 1 and goes through, while 300 would reach the minimum and does nothing.
    if (hp.Value() - damage > hp.Min())
        impact.HandleLeaveMerDamage(damage);
}

// The amount is fixed here, so scripts cannot choose it as they can with ExertTribeAddHp. Both act
// on the tribe that exerted the impact, and only while it lives.
void ExertTribeSubHp(C& impact) {
    constexpr int32_t DAMAGE = 100;
    if (Obj_Tribe* tribe = impact.AliveExertOwnerTribe())
        impact.UpdateDamageForHp(*tribe, DAMAGE, 0, false, false);
}

void ExertTribeAddHp(C& impact, int32_t hp) {
    if (Obj_Tribe* tribe = impact.AliveExertOwnerTribe())
        tribe->ObjAttrLogic()->AddHp(hp);
}

// Without a table row the script gets 0, which it cannot tell from a parameter that is really 0.
float GetParamValue(C& impact, int32_t index) {
    return impact.Row() ? impact.Row()->GetParamValuebyIndex(index) : 0.0f;
}

// Gives -1 when the owner is not a tribe, so a script has to test for that before it uses the id.
int32_t GetImpactOwnerObjId(C& impact) {
    return impact.OwnerTribe() ? impact.OwnerTribe()->ObjID() : -1;
}

} // namespace

std::span<const ScriptMember> ImpactOrders::Impacts() {
    // The names are what scripts call, so their spelling must stay even where it is odd, as in
    // ScriptAddImapct. The two circle orders share one template and differ only in the target
    // type.
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, ScriptGetParamValue, &GetParamValue),
        SCRIPT_EXTENSION(C, ScriptGetImpactOwnerObjId, &GetImpactOwnerObjId),
        SCRIPT_EXTENSION(C, ScriptGetSummonedSkillAction, &GetSummonedSkillAction),
        SCRIPT_EXTENSION(C, ScriptAddImapct, &AddImpact),
        SCRIPT_EXTENSION(C, ScriptRemoveImpact, &RemoveImpact),
        SCRIPT_EXTENSION(C, ScriptRemoveCurrentImpact, &RemoveCurrentImpact),
        SCRIPT_EXTENSION(C, ScriptExertTribeAddImpact, &ExertTribeAddImpact),
        SCRIPT_EXTENSION(C, ScriptAddImpactByTribeId, &AddImpactByTribeId),
        SCRIPT_EXTENSION(C, ScriptAddImpactToFriendsInCircleRange, &AddImpactInCircle<TargetType::FRIEND>),
        SCRIPT_EXTENSION(C, ScriptAddImpactToEnemyInCircleRange, &AddImpactInCircle<TargetType::ENEMY>),
        SCRIPT_EXTENSION(C, ScriptOnDamage, &OnDamage),
        ScriptBinder<&C::HandleEnchantDamage, C>::Method("ScriptOnEnchant"),
        SCRIPT_EXTENSION(C, ScriptLeaveMer, &LeaveMer),
        SCRIPT_EXTENSION(C, ExertTribeSubHp, &ExertTribeSubHp),
        SCRIPT_EXTENSION(C, ScriptExertTribeAddHp, &ExertTribeAddHp),
    };
    return members;
}

} // namespace client
