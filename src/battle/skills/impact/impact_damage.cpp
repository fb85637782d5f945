// How an impact hurts its owner. A tribe has one pool of hit points, and loses its mercenaries with them.
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_action.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"
#include "event/event_define.h"

namespace client {

namespace {

int32_t ValueOf(const Obj_Tribe& tribe, AttrType attr) {
    return tribe.GetAttrValue(attr).Value();
}

// Of a percentage, 1 for 1000.
MyFactor FactorOf(const Obj_Tribe& tribe, AttrType attr) {
    return tribe.GetAttrValue(attr).FactorValue();
}

// The attribute's number as it stands, not as a percentage: 500 stays 500 here, while FactorOf
// makes 0.5 of it.
MyFactor PlainFactorOf(const Obj_Tribe& tribe, AttrType attr) {
    return MyFactor(static_cast<float>(ValueOf(tribe, attr)));
}

MyFactor RemotelyAttackOf(const Obj_Tribe& tribe) {
    return PlainFactorOf(tribe, AttrType::REMOTELYATTACK) *
           (FactorOf(tribe, AttrType::REMOTELYATTACKPERCENT) + 1);
}

MyFactor RemotelyDefenseOf(const Obj_Tribe& tribe) {
    return PlainFactorOf(tribe, AttrType::REMOTELYDEFENSE) *
           (FactorOf(tribe, AttrType::REMOTELYDEFENSEPERCENT) + 1);
}

// The whole part; nothing where there is no defence to divide by.
int32_t Quotient(MyFactor attack, MyFactor defense) {
    // A zero defence gives 0 instead of a division by zero. HandleNpcDamage lifts that to 1, while
    // the formulas against a tribe pass the 0 on.
    return defense.IsZero() ? 0 : (attack / defense).floorInt();
}

// What the shield takes comes off the damage and is returned.
int32_t TakeShield(Obj_Tribe& defender, int32_t& damage) {
    const int32_t shield = ValueOf(defender, AttrType::PERMANENTSHIELD);
    if (shield < 1)
        return 0;
    // The percentage takes its share first, then the shield's points take from the rest. With
    // damage 100, a share of 0.25 and a shield of 50, rest is 75, the damage left is 25 and 50 is
    // returned. Without a shield the percentage does not count either.
    const float share = FactorOf(defender, AttrType::SHIELDDEFPERCENT).single();
    const int32_t rest = damage - static_cast<int32_t>(static_cast<float>(damage) * share);
    defender.ObjAttrLogic()->UpdatePermanentShield(-rest);
    damage = std::max(0, rest - shield);
    return std::min(shield, rest);
}

// Rounded down: a share of 0.25 of 90 gives 22 hit points. It goes by the damage as counted, even
// where the defender had fewer hit points left.
void StealLife(Obj_Tribe& attacker, int32_t damage) {
    const MyFactor share = FactorOf(attacker, AttrType::REBATEHP);
    if (share > 0)
        attacker.ObjAttrLogic()->UpdateHp(ValueOf(attacker, AttrType::HP) + (share * damage).floorInt(),
                                          {.IsByOtherPlayer = true});
}

bool DrawCritical(const Obj_Tribe& attacker) {
    // Draws even when the chance is zero, because the generator is shared and each draw moves it
    // on. Leaving one out would shift the draws that follow.
    const MyFactor draw = Singleton<SeedRandom>::GetInstance()->Range(MyFactor::zero, MyFactor::one);
    return draw < FactorOf(attacker, AttrType::CIRTPRECENT);
}

// What is told of a tribe's loss, as it was before.
struct DamageReport {
    explicit DamageReport(const Obj_Tribe& tribe)
        : ObjId(tribe.ObjID()), Lv(tribe.CurLv()), Exp(tribe.CurExp()),
          MerCount(ValueOf(tribe, AttrType::MERCOUNT)), MerMax(tribe.GetAttrValue(AttrType::MERCOUNT).Max()) {
        // Copied, because ImpactLogic hands out one list that it fills anew on each call and
        // clears on release.
        if (ImpactLogic* impacts = tribe.ObjImpactLogic())
            if (const auto& list = impacts->GetTransferImpactList(); !list.IsEmpty())
                TransferImpacts = list;
    }
    void Send(int32_t attackerId, int32_t damage, int32_t merCountAfter) const {
        CCEventDefine::CombatDamage.Dispatch({.AttackerObjId = attackerId,
                                              .ObjId = ObjId,
                                              .Damage = damage,
                                              .MerCountBefore = MerCount,
                                              .MerCountAfter = merCountAfter,
                                              .MerCountMax = MerMax,
                                              .Level = Lv,
                                              .Exp = Exp,
                                              .IsDropCoin = true,
                                              .IsCutCoin = true,
                                              .IsReserved = true,
                                              .TransferImpacts = &TransferImpacts});
    }

    int32_t ObjId, Lv;
    MyFactor Exp;
    int32_t MerCount, MerMax;
    OrderedMap<int32_t, int32_t> TransferImpacts;
};

} // namespace

// Tells the owner that it was hit, then goes by its kind: an NPC is dealt with by itself, any
// other owner through its tribe. The hit is told before immunity is asked, so an immune owner
// hears of it too.
void ImpactAction::HandleNormalDamage(MyFactor rate) {
    Obj_Character* owner = Owner();
    if (!owner)
        return;
    owner->OnBeHit();
    if (!owner->IsImmune()) {
        if (ObjCast<Obj_Npc>(owner))
            HandleNpcDamage(rate);
        else if (OwnerTribe())
            HandleTribeDamage(rate);
        return;
    }
    const Obj_Tribe* tribe = OwnerTribe();
    const SkillAction* skill =
        tribe && tribe->ObjSkillLogic() ? tribe->ObjSkillLogic()->GetPrepareSkillAction() : nullptr;
    const Tab_TalentCard* card = skill ? TableManager::GetTalentCardByID(skill->TalentCardId(), 0) : nullptr;
    if (card && card->TalentSlot == static_cast<int32_t>(TalentSlot::TS_SUBWEAPON_BLUE))
        CCEventDefine::CombatAddBlueWeaponDefendCount.Dispatch(
            {.Guid = tribe->Guid(), .Id = card->Id, .Number = 1});
    CCEventDefine::ImpactImmune.Dispatch(owner->ObjID());
}

// The handler of the event changes the NPC's hit points.
void ImpactAction::HandleNpcDamage(MyFactor rate) {
    const auto* npc = ObjCast<Obj_Npc>(Owner());
    Obj_Tribe* attacker = AliveExertOwnerTribe();
    if (!npc || npc->IsDie() || !attacker)
        return;
    // A melee hit takes 1 from an NPC, whatever the attack. Other hits divide by the NPC's defence
    // and take at least 1, also where the row is missing and the defence counts as 0.
    int32_t damage = 1;
    if (!IsMelee()) {
        const Tab_ObjNpcBaseAttr* row = TableManager::GetObjNpcBaseAttrByID(npc->BaseAttrID(), 0);
        const MyFactor defense(static_cast<float>(row ? row->RemotelyDefence : 0));
        damage =
            std::max(1, Quotient((rate * m_ImpactInfo.BaseDamage) * RemotelyAttackOf(*attacker), defense));
    }
    const bool isCrit = DrawCritical(*attacker);
    if (isCrit)
        damage = (FactorOf(*attacker, AttrType::CRITDAMAGERATE) * damage).floorInt();
    // Only a critical rate below 1 can lead here, as the damage was at least 1 before: 0.5 of 1
    // rounds down to 0.
    if (damage < 1)
        return;
    CCEventDefine::CombatCutHp.Dispatch(
        {.NpcObjId = npc->ObjID(), .Damage = damage, .AttackerObjId = attacker->ObjID(), .IsCrit = isCrit});
    StealLife(*attacker, damage);
}

void ImpactAction::HandleTribeDamage(MyFactor rate) {
    Obj_Tribe* defender = AliveOwnerTribe();
    if (!defender)
        return;
    if (Obj_Tribe* attacker = AliveExertOwnerTribe())
        HandleTribeDamageTribe(*attacker, *defender, rate);
    else if (const Obj_Npc* npc = GetExertOwnerNpcObj(); npc && !npc->IsDie())
        HandleNpcDamageTribe(*npc, *defender);
}

void ImpactAction::HandleTribeDamageTribe(Obj_Tribe& attacker, Obj_Tribe& defender, MyFactor rate) {
    // The question may use up a charge, so it is asked once per hit. It comes before the spike,
    // and so a charge also stops an execution.
    if (IsNoHurt(defender)) {
        CombatUtil::ShowBodyTip(GlobalConfig::ImmuneBodyTipType(), &attacker, &defender, TextId::IMMUNE);
        return;
    }
    // SPIKE kills outright once it reaches the hit points left: 300 ends a tribe that has 250, but
    // not one that has 400. This way out skips the shield, the damage report and the stealing of
    // life.
    const int32_t spike = ValueOf(attacker, AttrType::SPIKE);
    if (spike >= 1 && spike >= ValueOf(defender, AttrType::HP)) {
        HandleForDie(defender, false);
        CombatUtil::ShowBodyTip(GlobalConfig::SpikeBodyTipType(), &attacker, &defender, TextId::EXECUTED);
        return;
    }
    int32_t damage = IsMelee() ? CalculationMeleeDamage(attacker, defender)
                               : CalculationRemotelyDamage(attacker, defender, rate);
    // A piercing hit skips ModifyDamage as a whole: no deepening and no resistance, but no
    // critical hit either, and nothing is drawn for it.
    if (ValueOf(attacker, AttrType::PUNCTUREHURT) > 0)
        CombatUtil::ShowBodyTip(GlobalConfig::PunctureHurtBodyTipType(), &attacker, &defender,
                                TextId::PIERCED);
    else
        damage = ModifyDamage(attacker, defender, damage);

    const int32_t shieldDamage = TakeShield(defender, damage);
    // Taken off after the shield, so it lessens only what the shield let through: of 250 with an
    // HPMAX of 100, 150 remains.
    if (ValueOf(defender, AttrType::HURTREDUCEMER) >= 1)
        damage = std::max(0, damage - ValueOf(defender, AttrType::HPMAX));
    UpdateDamageForHp(defender, damage, shieldDamage, false, false);
    // The call above may have released this impact, so only arguments and locals are used from
    // here on. The attacker may have gone as well, hence the question.
    if (attacker.IsValid())
        StealLife(attacker, damage);
}

// Deepening, the critical hit, resistance and redoubling, in this order.
int32_t ImpactAction::ModifyDamage(const Obj_Tribe& attacker, const Obj_Tribe& defender,
                                   int32_t damage) const {
    const MyFactor selfDeep = FactorOf(defender, AttrType::SELFHURTDEEP);
    const int32_t addSelf = ValueOf(defender, AttrType::ADDSELFHURT);
    const int32_t add = ValueOf(attacker, AttrType::ADDHURT);
    const MyFactor deepened = FactorOf(attacker, AttrType::HURTDEEPENED);
    if (add > 0 || deepened > 0)
        CombatUtil::ShowBodyTip(GlobalConfig::HurtDeepBodyTipType(), &attacker, &defender,
                                TextId::DEEP_WOUND);
    // With damage 100, ADDHURT 10, ADDSELFHURT 5 and two deepenings of 0.25, this gives 15 + 1.5 *
    // 100 = 165. The deepenings add up instead of multiplying, and the flat amounts are not
    // deepened.
    if (deepened > 0 || addSelf != 0 || add != 0 || selfDeep > 0) {
        damage = add + addSelf + ((deepened + 1 + selfDeep) * damage).floorInt();
        // A deepened hit is worth at least HPMAX at this point: 165 becomes 200 where HPMAX is
        // 200. Resistance may still lower it below.
        damage = std::max(damage, ValueOf(defender, AttrType::HPMAX));
    }
    if (DrawCritical(attacker))
        damage = (FactorOf(attacker, AttrType::CRITDAMAGERATE) * damage).floorInt();

    const MyFactor against = FactorOf(defender, AttrType::HURTAGAINST);
    if (against > 0)
        CombatUtil::ShowBodyTip(GlobalConfig::HurtAgainstBodyTipType(), &attacker, &defender,
                                TextId::RESISTED);
    // A resistance of 0.25 leaves 75 of 100. A DamageRedoubleRate of 1 then makes 150 of it, and 0
    // leaves it at 75.
    damage = ((MyFactor::one - against) * damage).floorInt();
    return damage * (m_ImpactInfo.DamageRedoubleRate + 1);
}

int32_t ImpactAction::CalculationMeleeDamage(const Obj_Tribe& owner, const Obj_Tribe& sub) const {
    const MyFactor attack =
        PlainFactorOf(owner, AttrType::MELEEATTACK) * (FactorOf(owner, AttrType::MELEEATTACKPERCENT) + 1);
    const MyFactor defense =
        (FactorOf(sub, AttrType::MELEEDEFENSEPERCENT) + 1) * PlainFactorOf(sub, AttrType::MELEEDEFENSE);
    return Quotient(m_ImpactInfo.BaseDamage * attack, defense);
}

int32_t ImpactAction::CalculationRemotelyDamage(const Obj_Tribe& owner, const Obj_Tribe& sub,
                                                MyFactor rate) const {
    return Quotient((rate * m_ImpactInfo.BaseDamage) * RemotelyAttackOf(owner), RemotelyDefenseOf(sub));
}

void ImpactAction::HandleNpcDamageTribe(const Obj_Npc& attacker, Obj_Tribe& defender) {
    if (defender.IsOnCampsite())
        defender.EndCampsite(false, true);
    if (IsNoHurt(defender))
        return;
    const Tab_ObjNpcBaseAttr* row = TableManager::GetObjNpcBaseAttrByID(attacker.BaseAttrID(), 0);
    const int32_t attack = row ? row->RemotelyAttack : 0;
    int32_t damage = Quotient(m_ImpactInfo.BaseDamage * attack, RemotelyDefenseOf(defender));
    // An NPC's hit knows no deepening, critical hit or rate; resistance and then the shield lessen
    // it. Without a row the attack is 0, and so is the damage.
    damage = ((MyFactor::one - FactorOf(defender, AttrType::HURTAGAINST)) * damage).floorInt();
    const int32_t shieldDamage = TakeShield(defender, damage);

    const DamageReport report(defender);
    defender.SetCanAddContineDieCount(true);
    const AttrValue hp = defender.GetAttrValue(AttrType::HP);
    // Kept in a local, like all else that is needed later: nothing of this impact is read once
    // UpdateHp has run, so this way does without DealingDamage.
    const int32_t attackerId = attacker.ObjID();
    const bool isAlive = hp.Value() - damage > hp.Min();
    if (!isAlive)
        defender.SetKillerObjId(attackerId);
    const std::vector<int32_t> mercenaries = defender.MercenaryIDList(); // changes on the way
    defender.ObjAttrLogic()->UpdateHp(
        isAlive ? hp.Value() - damage : hp.Min(),
        {.ShieldDamage = shieldDamage, .IsByOtherPlayer = true, .MerList = mercenaries});
    report.Send(attackerId, damage, isAlive ? ValueOf(defender, AttrType::MERCOUNT) : 0);
}

// Keeps the impact from being released while it still deals damage. A loss can end the owner,
// whose ImpactLogic then calls ReleaseAfterDamage in the middle of the work. The depth is a count
// because damage may nest; only the outermost guard carries out the release that was put off.
class ImpactAction::DealingDamage {
public:
    explicit DealingDamage(ImpactAction& impact) : m_Impact(impact) { ++m_Impact.m_DamageDepth; }
    ~DealingDamage() {
        if (--m_Impact.m_DamageDepth == 0 && m_Impact.m_IsOwnerGone)
            m_Impact.Release();
    }
    DealingDamage(const DealingDamage&) = delete;
    DealingDamage& operator=(const DealingDamage&) = delete;

private:
    ImpactAction& m_Impact;
};

void ImpactAction::ReleaseAfterDamage() {
    if (m_DamageDepth > 0)
        m_IsOwnerGone = true;
    else
        Release();
}

void ImpactAction::UpdateDamageForHp(Obj_Tribe& sub, int32_t damage, int32_t shieldDamage,
                                     bool isEnchantedDamage, bool isLeave) {
    // Has to stay the first local, so that it is destroyed last and the release waits until the
    // rest is done.
    const DealingDamage dealing(*this);
    const DamageReport report(sub);
    const int32_t attackerId = m_ImpactInfo.ExertObjOwnerTribeId;
    sub.SetCanAddContineDieCount(true);
    const AttrValue hp = sub.GetAttrValue(AttrType::HP);
    int32_t left = hp.Value() - damage;
    const AttrValue notDie = sub.GetAttrValue(AttrType::NOTDIE);
    // With 250 hit points and a damage of 300, left is -50. NOTDIE then sets it to HPMAX, and the
    // tribe takes the branch of the living as long as that is above the minimum.
    if (left <= hp.Min() && notDie.IsValid() && notDie.FactorValue() > 0)
        left = ValueOf(sub, AttrType::HPMAX); // one mercenary stays

    int32_t after = 0;
    // A tribe that dies counts as one kill, however many mercenaries it had. One that lives counts
    // each mercenary lost: from 5 down to 3, OnImpactKillMercenary is called twice.
    int32_t killed = 1;
    if (left > hp.Min()) {
        sub.ObjAttrLogic()->UpdateHp(left, {.ShieldDamage = shieldDamage,
                                            .IsByOtherPlayer = true,
                                            .MerList = m_ImpactInfo.MercenryIdList(),
                                            .IsByEnchanted = isEnchantedDamage,
                                            .KillerTribeObjId = attackerId,
                                            .IsLeave = isLeave});
        after = ValueOf(sub, AttrType::MERCOUNT);
        killed = report.MerCount - after;
    } else {
        HandleForDie(sub, isEnchantedDamage);
    }
    for (int32_t i = 0; i < killed; ++i)
        OnImpactKillMercenary();
    const int32_t lost = report.MerCount - after;
    report.Send(attackerId, damage, after);
    OnCurImpactGetDamageByEnemy(lost);
    // Looked up only now, as the attacker may have gone during the loss. Its impacts hear of the
    // loss only if the owner of this impact belongs to another tribe.
    const Obj_Tribe* attacker = GetExertOwnerTribeObj();
    if (attacker && attacker->ObjImpactLogic() && Owner() && Owner()->OwnerTribeObjID() != attacker->ObjID())
        attacker->ObjImpactLogic()->OnImpactDamage(lost);
}

void ImpactAction::HandleForDie(Obj_Tribe& sub, bool isEnchantedDamage) {
    const int32_t killerId = m_ImpactInfo.ExertObjOwnerTribeId;
    // The killer is noted before the hit points fall, so that whatever UpdateHp sets off already
    // finds it.
    sub.SetKillerObjId(killerId);
    sub.SetKillerNameId(m_ImpactInfo.ExertObjNameId);
    sub.SetKillerTechCardId(m_ImpactInfo.TalentCardId);
    sub.ObjAttrLogic()->UpdateHp(sub.GetAttrValue(AttrType::HP).Min(),
                                 {.IsByOtherPlayer = true,
                                  .MerList = m_ImpactInfo.MercenryIdList(),
                                  .IsByEnchanted = isEnchantedDamage,
                                  .KillerTribeObjId = killerId});
}

// Whether the tribe is spared. Each of the first two kinds wears out with the hits it stops.
bool ImpactAction::IsNoHurt(Obj_Tribe& sub) {
    // Charges against this kind of hit go first, and a hit uses up a single one: with one of each,
    // the first hit takes the special charge and the next takes NOTHURT.
    for (AttrType charges :
         {IsMelee() ? AttrType::NOTMELEEHURT : AttrType::NOTREMOTELYHURT, AttrType::NOTHURT}) {
        if (ValueOf(sub, charges) >= 1) {
            sub.AddAttrValue(charges, -1, AttrDataType::TOTAL, true);
            return true;
        }
    }
    const int32_t ignored = ValueOf(sub, AttrType::IGNOREDAMAGE);
    // Measured against the base damage, before attack and defence, and rounded up: 2.3 counts as
    // 3, so IGNOREDAMAGE 3 spares the tribe and 2 does not. Nothing wears out here.
    return ignored >= 1 && ignored >= m_ImpactInfo.BaseDamage.ceilInt();
}

// Moves a given number of hit points from the owner's tribe to the tribe that applied the impact.
// Shield, resistance and critical hits have no part in it.
void ImpactAction::HandleEnchantDamage(int32_t damageHp) {
    Obj_Tribe* tribe = OwnerTribe();
    // Fetched before the damage, because UpdateDamageForHp may release this impact; after it only
    // locals are used.
    Obj_Tribe* exertTribe = GetExertOwnerTribeObj();
    if (tribe && IsNoHurt(*tribe)) {
        if (exertTribe)
            CombatUtil::ShowBodyTip(GlobalConfig::ImmuneBodyTipType(), exertTribe, tribe, TextId::IMMUNE);
        return;
    }
    if (Owner() && Owner()->IsImmune()) {
        CCEventDefine::ImpactImmune.Dispatch(Owner()->ObjID());
        return;
    }
    if (!tribe || tribe->IsDie())
        return;
    UpdateDamageForHp(*tribe, damageHp, 0, true, false);
    if (!exertTribe || !exertTribe->IsValid() || exertTribe->IsDie())
        return;
    const AttrValue hp = exertTribe->GetAttrValue(AttrType::HP);
    exertTribe->ObjAttrLogic()->UpdateHp(hp.Value() + damageHp, {.IsByEnchanted = true});
    // These are the values from before the gain, so a tribe that was already full sends no
    // message. The gain is told in units of HPMAX, rounded up.
    if (hp.Value() != hp.Max()) {
        const MyFactor gained(damageHp, ValueOf(*exertTribe, AttrType::HPMAX));
        CCEventDefine::CombatAddEnchantMember.Dispatch(exertTribe->Guid(), gained.ceilInt());
    }
}

// Takes the number as given, without asking for immunity or charges, and marks the loss as a
// leaving for UpdateHp.
void ImpactAction::HandleLeaveMerDamage(int32_t damageHp) {
    if (Obj_Tribe* tribe = AliveOwnerTribe())
        UpdateDamageForHp(*tribe, damageHp, 0, false, true);
}

} // namespace client
