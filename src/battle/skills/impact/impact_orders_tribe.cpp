// Scripts: the owner's hit points, attributes, mercenaries, resources, skills and weapons.
#include "battle/flow/combat_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_orders.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/tables/tab_obj_mer_base_attr.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"
#include "event/event_define.h"

namespace client {

namespace {

using C = ImpactAction;

// Reads the owner tribe, or the default.
template <auto Getter>
auto Ask(C& impact) {
    using R = std::remove_cvref_t<decltype(std::invoke(Getter, *impact.OwnerTribe()))>;
    // R() is false for a bool and 0 for a number, so a script gets an answer without an owner
    // tribe. std::invoke lets Getter be a member function of the tribe or a free function that
    // takes it.
    return impact.OwnerTribe() ? std::invoke(Getter, *impact.OwnerTribe()) : R();
}

// Seconds since it opened.
int32_t GetBattleTime(C&) {
    // Milliseconds cut to whole seconds: 1999 gives 1. The impact isn't used, but the parameter
    // keeps the shape of the other script functions.
    return static_cast<int32_t>(CombatManager::Instance().GetOpenAccmulatorTickTime() / 1000);
}

bool IsFullBlood(const Obj_Tribe& tribe) {
    return tribe.ObjAttrLogic()->IsFullBlood();
}

// Without an owner tribe the answer is 0, which a script can't tell from an attribute that is
// really 0.
float GetTribeAttrValue(C& impact, AttrType attrId) {
    return impact.OwnerTribe() ? impact.OwnerTribe()->GetAttrValue(attrId).FactorValue().single() : 0.0f;
}

bool IsAmongLast(const Obj_Tribe& tribe) {
    return ObjHelper::GetLastRival(tribe, false) != nullptr;
}

bool IsInResAreaByType(C& impact, int32_t nResAreaType) {
    return impact.OwnerTribe() && impact.OwnerTribe()->IsInResAreaByType(nResAreaType);
}

// One of the kinds that the tribe began with; -1 when it is full or has nobody left.
int32_t GetRandomMercenaryId(C& impact) {
    Obj_Tribe* tribe = impact.AliveOwnerTribe();
    if (!tribe)
        return -1;
    // The list is refreshed before the counts are read, so that the checks below don't rest on an
    // older list.
    tribe->RefreshMercenaryList();
    const AttrValue count = tribe->GetAttrValue(AttrType::MERCOUNT);
    const Tab_ObjTribeBaseAttr* row = tribe->ObjTribeBaseAttr();
    if (count.Value() == count.Max() || tribe->GetValidCalTargetMercenaryCount() == 0 || !row)
        return -1;
    std::vector<int32_t> kinds;
    // A kind counts if the tribe's row gives it at least one mercenary and it has a row of its
    // own. It goes in once for each entry, whatever its number, so an entry of 10 is drawn as
    // often as an entry of 1.
    for (int32_t i = 0; i < row->GetMerDataIDCount(); ++i) {
        const int32_t id = row->GetMerDataIDbyIndex(i);
        if (row->GetMerCountbyIndex(i) > 0 && TableManager::GetObjMerBaseAttrByID(id, 0))
            kinds.push_back(id);
    }
    // With no kinds there would be no valid index to draw. The early returns also leave the shared
    // random sequence where it was.
    if (kinds.empty())
        return -1;
    // The upper bound has to be exclusive: three kinds need an index from 0 to 2.
    const int32_t drawn = Singleton<SeedRandom>::GetInstance()->Range(0, static_cast<int32_t>(kinds.size()));
    return kinds[static_cast<size_t>(drawn)];
}

// Hit points, counted as healing by the tribe that applied the impact.
void Heal(C& impact, Obj_Tribe& tribe, int32_t hp) {
    // Healing is reported in mercenaries, not in hit points: 7 alive before and 9 after count as
    // 2. Hit points that bring nobody back are added but not reported.
    const int32_t before = tribe.GetAliveMercenryCount();
    // UpdateHp takes the new total, not the difference.
    tribe.ObjAttrLogic()->UpdateHp(tribe.GetAttrValue(AttrType::HP).Value() + hp);
    const int32_t gained = tribe.GetAliveMercenryCount() - before;
    // hp may be negative, as AddHp passes it on unchanged. A loss of mercenaries is announced for
    // the main player only and never gets as far as the healing events.
    if (gained < 0 && tribe.IsMainPlayer())
        CCEventDefine::UI_MainPlayerWearsDown.Enqueue();
    const Obj_Tribe* healer = impact.GetExertOwnerTribeObj();
    if (gained < 1 || !healer)
        return;
    CCEventDefine::CombatAddHealSelfCount.Dispatch({.HealerGuid = healer->Guid(),
                                                    .HealedGuid = tribe.Guid(),
                                                    .Number = gained,
                                                    .ImpactId = impact.GetImpactInfoId()});
    // An impact from a talent card reports the same gain a second time, under the card, in
    // addition to the event above.
    const int32_t cardId = impact.GetImpactInfo().TalentCardId;
    if (cardId > 0)
        CCEventDefine::CombatAddSkillHealSelfCount.Dispatch({.HealerGuid = healer->Guid(),
                                                             .HealedGuid = tribe.Guid(),
                                                             .TalentCardId = cardId,
                                                             .Number = gained});
}

// The result tells whether the tribe lacked hit points before the call, not whether anybody was
// gained. A full tribe still goes through Heal.
bool AddHp(C& impact, int32_t hp) {
    Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe)
        return false;
    // Must be read before Heal, which may fill the tribe up.
    const bool wasFull = tribe->ObjAttrLogic()->IsFullBlood();
    // The bonus goes only on real healing: with a bonus of 2, an hp of 5 becomes 7, while -5 stays
    // -5.
    const int32_t extra = hp >= 1 ? tribe->GetAttrValue(AttrType::ADDEXTRAHP).Value() : 0;
    Heal(impact, *tribe, hp + extra);
    return !wasFull;
}

// Unlike AddHp, this leaves a full tribe untouched and returns false for it.
bool AddPercentHp(C& impact, int32_t percent) {
    // An npc is healed through an event, apart from the tribe's path below. The division drops the
    // rest: 15 percent of 250 is 3750 / 100 = 37.
    if (const auto* npc = ObjCast<Obj_Npc>(impact.Owner()))
        CCEventDefine::CombatAddHp.Dispatch({.NpcObjId = npc->ObjID(), .Hp = percent * npc->MaxHp() / 100});
    Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe || tribe->ObjAttrLogic()->IsFullBlood())
        return false;
    // Here the percent is of a hundred, not of a thousand as in AmountOf: 30 of a maximum of 40
    // gives 12. The product is formed before the division and has to fit into 32 bits.
    const int32_t amount = percent * tribe->GetAttrValue(AttrType::HP).Max() / 100;
    Heal(impact, *tribe, amount + tribe->GetAttrValue(AttrType::ADDEXTRAHP).Value());
    return true;
}

// The first and the last parameter have no effect.
void AddOwnMercenary(C& impact, int32_t /*tabBaseAttrId*/, int32_t num, bool /*isAddTeam*/) {
    // A living npc gets a single hit point, whatever num is.
    if (const auto* npc = ObjCast<Obj_Npc>(impact.Owner()); npc && !npc->IsDie())
        CCEventDefine::CombatAddHp.Dispatch({.NpcObjId = npc->ObjID(), .Hp = 1});
    Obj_Tribe* tribe = impact.AliveOwnerTribe();
    if (!tribe)
        return;
    // The event goes out once for each mercenary with a count of 1, so its listeners see num
    // single additions. For a num of 0 or less none is sent, but AddMerHPOnly is still called.
    for (int32_t i = 0; i < num; ++i)
        CCEventDefine::CombatAddSupplementNum.Dispatch(tribe->Guid(), 1);
    tribe->ObjAttrLogic()->AddMerHPOnly(num, false);
}

// A percent value is in thousandths: 250 becomes 0.25. Otherwise it is taken as it is, and 250
// stays 250.
MyFactor AmountOf(int32_t value, bool isPercent) {
    return isPercent ? MyFactor(static_cast<float>(value) * 0.001f) : MyFactor(static_cast<float>(value));
}

// Adds to the share that buffs have in the attribute. To take it back, call it again with the
// negated value and the same isPercent.
void ChangeTribeAttrib(C& impact, AttrType attrId, int32_t value, bool isPercent) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->AddAttrValue(attrId, AmountOf(value, isPercent), AttrDataType::BUFF, true);
}

// Sets the buff share instead of adding to it, so a second call with the negated value doesn't
// restore what was there before.
void ReSetTribeAttr(C& impact, AttrType attrId, int32_t value, bool isPercent) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->SetAttrValue(attrId, AmountOf(value, isPercent), AttrDataType::BUFF, true);
}

// The sign goes in before the conversion, so that a Sub undoes its Add exactly.
template <int32_t SIGN>
void ChangeAttackPercent(C& impact, int32_t percent) {
    // With 150, the Add script passes 0.15 and the Sub script -0.15, for melee and ranged attack
    // alike. A Sub needs the same number as its Add to cancel it.
    ChangeTribeAttrib(impact, AttrType::MELEEATTACKPERCENT, SIGN * percent, true);
    ChangeTribeAttrib(impact, AttrType::REMOTELYATTACKPERCENT, SIGN * percent, true);
}

// Works as ChangeAttackPercent does, on the two defense attributes.
template <int32_t SIGN>
void ChangeDefensePercent(C& impact, int32_t percent) {
    ChangeTribeAttrib(impact, AttrType::MELEEDEFENSEPERCENT, SIGN * percent, true);
    ChangeTribeAttrib(impact, AttrType::REMOTELYDEFENSEPERCENT, SIGN * percent, true);
}

// Changes two attributes at once: percent is in thousandths, constant goes to the base speed
// unscaled. With 200 and 50, the Add script passes 0.2 and 50. The Sub script needs both numbers
// again to undo it.
template <int32_t SIGN>
void ChangeSpeedPercent(C& impact, int32_t percent, int32_t constant) {
    ChangeTribeAttrib(impact, AttrType::SPEEDCORRECT, SIGN * percent, true);
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->AddAttrValue(AttrType::SPEEDBASE, SIGN * constant, AttrDataType::BUFF, true);
}

void AddTribeMeatLimit(C& impact, int32_t value) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->AddMeatLimit(value, AttrDataType::BUFF);
}

// Takes back what AddTribeMeatLimit gave, if called with the same value; both work on the buff
// share.
void CutTribeMeatLimit(C& impact, int32_t value) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->CutMeatLimit(value, AttrDataType::BUFF);
}

// Of a gift, as many as there is room for.
void AddRedMerCount(C& impact, int32_t num) {
    Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe)
        return;
    const AttrValue count = tribe->GetAttrValue(AttrType::REDMERCOUNT);
    // A maximum of -1 means no limit. Otherwise the gift is cut to the free room: with 3 of 5 and
    // a num of 4, only 2 are added.
    tribe->ChangeCurRedMer(count.Max() == -1 ? num : std::min(num, count.Max() - count.Value()), true);
}

// No limit is applied here, unlike for the red ones.
void AddYellowMerCount(C& impact, int32_t num) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->ChangeCurYellowMer(num, true);
}

void AddResNum(C& impact, int32_t resId, int32_t num) {
    if (Obj_Tribe* tribe = impact.AliveOwnerTribe())
        tribe->ChangeSceneItemResNum(resId, num, ChangeSceneItemSource::Impact);
}

// All or nothing: with 3 in stock and a num of 5, nothing is taken and the result is false. A
// script can therefore use it as a payment and go on only when it returns true.
bool SubResNum(C& impact, int32_t resId, int32_t num) {
    Obj_Tribe* tribe = impact.AliveOwnerTribe();
    if (!tribe || tribe->GetSceneItemResNumById(resId) < num)
        return false;
    tribe->ChangeSceneItemResNum(resId, -num, ChangeSceneItemSource::Impact);
    return true;
}

void CreateSummonObj(C& impact, int32_t nSummonBaseAttrId, int32_t nCount) {
    const Obj_Character* owner = impact.Owner();
    // The tribe is found through the owner, so the owner may be another character that belongs to
    // a tribe. The tribe only has to be alive; the summons are bound to the owner itself.
    const Obj_Tribe* tribe = owner ? owner->GetOwnerTribeObj() : nullptr;
    if (!tribe || tribe->IsDie())
        return;
    for (int32_t i = 0; i < nCount; ++i)
        CombatUtil::CreateBindSummoned(nSummonBaseAttrId, ObjOwner::Of(*owner), SummonSlotType::IMPACT);
}

// Removes by the slot that CreateSummonObj fills. Neither an impact nor a base id is passed, so
// the call can't pick out the summons of one impact.
void DestroySummonObj(C& impact) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->RemoveSummonedObj(true, UnsummonType::UT_BE_CONTROL, SummonSlotType::IMPACT, true);
}

// Null without an owner tribe, so callers have to check the result before they use it.
SkillLogic_Tribe* SkillsOf(const C& impact) {
    return impact.OwnerTribe() ? impact.OwnerTribe()->ObjSkillLogic() : nullptr;
}

// False may mean that there are no skills to change or that the change was refused.
bool ChangeSkillMaxChargeCount(C& impact, int32_t index, int32_t count) {
    return SkillsOf(impact) && SkillsOf(impact)->ChangeMaxChargeCount(index, count);
}

bool ChangeSkillChargeCount(C& impact, int32_t index, int32_t count) {
    return SkillsOf(impact) && SkillsOf(impact)->ChangeChargeCount(index, count);
}

void ClearSkillCDTime(C& impact, int32_t index) {
    if (SkillLogic_Tribe* skills = SkillsOf(impact))
        skills->ClearCDTime(index);
}

void ChangeSkillDir(C& impact, MyInt3 position) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->SwitchSkillDir(true, position);
}

// The zero vector only fills the parameter; the false is what ends the switched direction.
void CancelChangeSkillDir(C& impact) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->SwitchSkillDir(false, MyInt3::zero);
}

// Like SkillsOf, null without an owner tribe.
TalentLogic* TalentsOf(const C& impact) {
    return impact.OwnerTribe() ? impact.OwnerTribe()->ObjTalentLogic() : nullptr;
}

// Whether the attempt succeeded isn't passed on to the script.
void MainWeaponLevelUp(C& impact, int32_t newTalentLv) {
    if (TalentLogic* talents = TalentsOf(impact))
        talents->TryMakeMainWeaponTalentLevelUp(newTalentLv);
}

void UnlockSubWeaponTalent(C& impact) {
    if (TalentLogic* talents = TalentsOf(impact))
        talents->TryRandomUnlockSubWeaponTalent();
}

// True only if the tribe was on a campsite, so a script can tell whether it interrupted one.
bool TryEndCampsite(C& impact) {
    Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe || !tribe->IsOnCampsite())
        return false;
    tribe->EndCampsite(false, true);
    return true;
}

// The tracer is the tribe that applied the impact, the traced one is the owner. Both must be
// there, for setting the mark as well as for clearing it.
void TracedByOtherTribe(C& impact, bool isTraced) {
    Obj_Tribe* tracer = impact.GetExertOwnerTribeObj();
    if (impact.OwnerTribe() && tracer)
        impact.OwnerTribe()->SetTracedBy(*tracer, isTraced);
}

} // namespace

// Gathers the functions above under their script names. Plain questions to the tribe go through
// Ask, which covers a missing tribe, and each Add and Sub pair of percents is one template with
// opposite signs. The array is static, so the span outlives the call.
std::span<const ScriptMember> ImpactOrders::Tribe() {
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, ScriptGetBattleTime, &GetBattleTime),
        SCRIPT_EXTENSION(C, ScriptGetTribeAttrValue, &GetTribeAttrValue),
        SCRIPT_EXTENSION(C, ScriptIsFullBlood, &Ask<&IsFullBlood>),
        SCRIPT_EXTENSION(C, ScriptGetCurMerCount, &Ask<&Obj_Tribe::GetCurHpMerCount>),
        SCRIPT_EXTENSION(C, ScriptGetPeacefulSeconds, &Ask<&Obj_Tribe::PeacefulSeconds>),
        SCRIPT_EXTENSION(C, ScriptIsAmongLast, &Ask<&IsAmongLast>),
        SCRIPT_EXTENSION(C, ScriptIsOwnerImmune, &Ask<&Obj_Tribe::IsImmune>),
        SCRIPT_EXTENSION(C, ScriptIsInGrass, &Ask<&Obj_Tribe::IsInGrass>),
        SCRIPT_EXTENSION(C, ScriptIsInPoison, &Ask<&Obj_Tribe::IsInPoison>),
        SCRIPT_EXTENSION(C, ScriptIsInResAreaByType, &IsInResAreaByType),
        SCRIPT_EXTENSION(C, ScriptGetRandomMercenaryId, &GetRandomMercenaryId),
        SCRIPT_EXTENSION(C, ScriptAddHp, &AddHp),
        SCRIPT_EXTENSION(C, ScriptAddPercentHp, &AddPercentHp),
        SCRIPT_EXTENSION(C, ScriptAddOwnMercenary, &AddOwnMercenary),
        SCRIPT_EXTENSION(C, ScriptChangeTribeAttrib, &ChangeTribeAttrib),
        SCRIPT_EXTENSION(C, ScriptReSetTribeAttr, &ReSetTribeAttr),
        SCRIPT_EXTENSION(C, ScriptAddAttackPercent, &ChangeAttackPercent<1>),
        SCRIPT_EXTENSION(C, ScriptSubAttackPercent, &ChangeAttackPercent<-1>),
        SCRIPT_EXTENSION(C, ScriptAddDefensePercent, &ChangeDefensePercent<1>),
        SCRIPT_EXTENSION(C, ScriptSubDefensePercent, &ChangeDefensePercent<-1>),
        SCRIPT_EXTENSION(C, ScriptAddSpeedPercent, &ChangeSpeedPercent<1>),
        SCRIPT_EXTENSION(C, ScriptSubSpeedPercent, &ChangeSpeedPercent<-1>),
        SCRIPT_EXTENSION(C, ScriptAddTribeMeatLimit, &AddTribeMeatLimit),
        SCRIPT_EXTENSION(C, ScriptCutTribeMeatLimit, &CutTribeMeatLimit),
        SCRIPT_EXTENSION(C, ScriptAddRedMerCount, &AddRedMerCount),
        SCRIPT_EXTENSION(C, ScriptAddYellowMerCount, &AddYellowMerCount),
        SCRIPT_EXTENSION(C, ScriptAddResNum, &AddResNum),
        SCRIPT_EXTENSION(C, ScriptSubResNum, &SubResNum),
        SCRIPT_EXTENSION(C, ScriptCreateSummonObj, &CreateSummonObj),
        SCRIPT_EXTENSION(C, ScriptDestroySummonObj, &DestroySummonObj),
        SCRIPT_EXTENSION(C, ScriptChangeSkillMaxChargeCount, &ChangeSkillMaxChargeCount),
        SCRIPT_EXTENSION(C, ScriptChangeSkillChargeCount, &ChangeSkillChargeCount),
        SCRIPT_EXTENSION(C, ScriptClearSkillCDTime, &ClearSkillCDTime),
        SCRIPT_EXTENSION(C, ScriptChangeSkillDir, &ChangeSkillDir),
        SCRIPT_EXTENSION(C, ScriptCancelChangeSkillDir, &CancelChangeSkillDir),
        SCRIPT_EXTENSION(C, ScriptMainWeaponLevelUp, &MainWeaponLevelUp),
        SCRIPT_EXTENSION(C, ScriptUnlockSubWeaponTalent, &UnlockSubWeaponTalent),
        SCRIPT_EXTENSION(C, ScriptTryEndCampsite, &TryEndCampsite),
        SCRIPT_EXTENSION(C, ScriptTracedByOtherTribe, &TracedByOtherTribe),
    };
    return members;
}

} // namespace client
