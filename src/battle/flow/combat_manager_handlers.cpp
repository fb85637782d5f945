// What follows when battle objects are hit, die and come back.
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/drop_manager.h"
#include "battle/flow/events/combat_event_pool.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/flow/npc_drops.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/impact/impact_info.h"
#include "config/rows/scene_item_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_type_coin.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "event/event_define.h"

namespace client {

namespace {

// Null when no such tribe is found, so callers test the result before use.
Obj_Tribe* FindTribe(int32_t objId) {
    return ObjManager::Instance().Find<Obj_Tribe>(objId);
}

// Whoever attacks out of the grass is seen by those he hits.
void ShowHiddenAttacker(Obj_Tribe& attacker, const Obj_Tribe& victim) {
    if (!attacker.IsHideInGrass())
        return;
    // In a melee only the victim gets to see him, otherwise the victim's whole team does, for the
    // same time.
    if (CombatManager::Instance().IsMeleeCombat())
        attacker.AddViewTime(victim.ObjID(), GlobalConfig::GrassAttackViewTime());
    else
        attacker.AddTeamViewTime(victim.GetTeamType(), GlobalConfig::GrassAttackViewTime());
}

// Some impacts go over to the killer, with the time that was left of them.
void TransferImpacts(const OrderedMap<int32_t, int32_t>& impacts, Obj_Tribe& killer) {
    for (const auto& [impactId, remainTime] : impacts) {
        const Tab_Impact* row = TableManager::GetImpactByID(impactId, 0);
        // A TransferId of -1 marks an impact that ends with its bearer.
        if (!row || row->TransferId == -1)
            continue;
        // The time left is raised to the minimum in the new impact's row, not the old one's: with
        // a minimum of 1000, 300 left becomes 1000 and 2500 stays.
        if (const Tab_Impact* transferred = TableManager::GetImpactByID(row->TransferId, 0))
            killer.ReceiveImpact(ImpactInfo::Create(transferred->ImpactID, nullptr, -1, -1,
                                                    std::max(transferred->TransferMinTime, remainTime), true),
                                 true);
    }
}

int32_t PartOf(int32_t count, float percent) {
    // Cuts the fraction off: half of 7 is 3.
    return PortableMath::TruncateToInt(static_cast<double>(static_cast<float>(count) * percent));
}

// Example with a percent of 0.5: 6 kills and 2 deaths in a row give 2, level 5 against 3 gives 2
// more, a base of 10 and half of 40 coins make 34. The extra goes below zero for a victim on a
// losing run or a killer of higher level.
int32_t CoinsOfDeath(const Obj_Tribe& victim, const Obj_Tribe* killer, const Tab_CopySceneTypeCoin& row) {
    int32_t extra = 0;
    // Without a killer there is nobody to compare levels with, and the streak does not count
    // either.
    if (killer)
        extra = (victim.ContineKillCount() - victim.ContineDieCount()) * MyFactor(row.DeadDropPercent) +
                victim.CurLv() - killer->CurLv();
    return extra + row.DropBaseCount + PartOf(victim.CurCoinNum(), row.DeadDropPercent);
}

int32_t CoinsLost(const Obj_Tribe& victim, const Obj_Tribe* attacker, int32_t lostMerCount, bool isDead,
                  const Tab_CopySceneTypeCoin& row) {
    const int32_t count = lostMerCount * row.MerDropBaseCount;
    // Only a death is held between the row's minimum and maximum. A blow that is survived costs
    // exactly the base count for each companion lost.
    return isDead ? static_cast<int32_t>(IntMath::Clamp(count + CoinsOfDeath(victim, attacker, row),
                                                        row.DeadDropMinCount, row.DeadDropMaxCount))
                  : count;
}

// Counted over the whole band, since most blows take one companion, of whom half a shell would be none.
int32_t ShareOfAttacker(const Events::TribeDamage& damage, int32_t count, const Tab_CopySceneTypeCoin& row) {
    // At death the share is taken from the full sum, which includes the coins of the death itself.
    if (damage.MerCountAfter == 0)
        return PartOf(count, row.KillAbsorbPercent);
    // The difference of two rounded totals keeps halves from getting lost. With a base of 1 and a
    // percent of 0.5, going from 5 to 4 gives 2 - 2 = 0 and from 4 to 3 gives 2 - 1 = 1, so two
    // blows together yield 1 where rounding each alone would yield 0.
    return PartOf(damage.MerCountBefore * row.MerDropBaseCount, row.KillAbsorbPercent) -
           PartOf(damage.MerCountAfter * row.MerDropBaseCount, row.KillAbsorbPercent);
}

// The attacker's share flies to him, the rest lies around the victim.
void DropCoins(const Obj_Tribe& victim, const Obj_Tribe* attacker, int32_t count, int32_t absorbed) {
    // Of 10 coins with a share of 3, 3 fly and 7 stay on the ground. Without an attacker all 10
    // lie there.
    if (attacker) {
        if (absorbed >= 1)
            CombatUtil::CreateMixCoin(victim, absorbed, MixCoins::FromSettings(), SummonSlotType::DEFAULT,
                                      attacker->ObjID());
        count -= absorbed;
    }
    if (count >= 1)
        CombatUtil::CreateMixCoin(victim, count, MixCoins::FromSettings());
}

} // namespace

// Connects the handlers for the length of one battle; StopCombat ends them all together.
void CombatManager::Listen() {
    using Define = CCEventDefine;
    m_Listening.To<&CombatManager::OnResetRefreshEventDataCD>(Define::CombatResetRefreshEventDataCD, this);
    m_Listening.To<&CombatManager::OnReleaseResHeapPoint>(Define::CombatReleaseResHeapPoint, this);
    m_Listening.To<&CombatManager::OnCutHp>(Define::CombatCutHp, this);
    m_Listening.To<&CombatManager::OnAddHp>(Define::CombatAddHp, this);
    m_Listening.To<&CombatManager::OnCombatDamage>(Define::CombatDamage, this);
    m_Listening.To<&CombatManager::OnDamageReward>(Define::CombatKillMerOutTeam, this);
    m_Listening.To<&CombatManager::OnReviveTribeObj>(Define::CombatReviveTribeObj, this);
    m_Listening.To<&CombatManager::OnTribeDie>(Define::CombatTribeDie, this);
}

void CombatManager::OnResetRefreshEventDataCD(int32_t objId, std::optional<int32_t> time) {
    // A missing time is passed on as -1.
    if (m_CombatEventPool)
        m_CombatEventPool->TriggerResetRefreshEventDataCD(objId, time.value_or(-1));
}

void CombatManager::OnReleaseResHeapPoint(const Events::HeapPoint& heap) {
    ReleaseHeapPoint(heap.PointId, heap.HeapObjId);
}

void CombatManager::OnCutHp(const Events::NpcDamage& damage) {
    // Booked before the npc is looked up, so the damage counts even if the npc is already gone.
    m_PlayerCombatDataContainer->OnDamage(damage.AttackerObjId, damage.NpcObjId, damage.Damage);
    Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(damage.NpcObjId);
    if (!npc)
        return;
    // Read before the cut, so that DropFromNpc can compare the health before and after the blow.
    const int32_t lastHp = npc->CurHp();
    npc->CutHp(damage.Damage, damage.AttackerObjId);
    DropFromNpc(*npc, lastHp, FindTribe(damage.AttackerObjId));
}

void CombatManager::OnAddHp(const Events::NpcHealing& healing) {
    // Healing for an npc that is gone is dropped.
    if (Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(healing.NpcObjId))
        npc->AddHp(healing.Hp);
}

// Books the blow first, then settles what it means for the attacker, and last the coins. The books
// are written even when the victim can no longer be found, while all the rest needs him.
void CombatManager::OnCombatDamage(const Events::TribeDamage& damage) {
    m_PlayerCombatDataContainer->OnDamage(damage.AttackerObjId, damage.ObjId, damage.Damage);
    Obj_Tribe* attacker = FindTribe(damage.AttackerObjId);
    Obj_Tribe* victim = FindTribe(damage.ObjId);
    if (!victim)
        return;
    const int32_t lost = damage.MerCountBefore - damage.MerCountAfter;
    // A tribe is dead when no mercenary is left, whatever the size of the damage.
    const bool isDead = damage.MerCountAfter == 0;
    if (attacker) {
        // Harming oneself does not count as an attack here and earns no reward below.
        if (attacker != victim)
            attacker->KeepHarmTime();
        ShowHiddenAttacker(*attacker, *victim);
        if (isDead && damage.TransferImpacts)
            TransferImpacts(*damage.TransferImpacts, *attacker);
        // A survived blow from 8 to 6 mercenaries pays for 2. The blow that kills pays nothing at
        // this point.
        if (damage.MerCountAfter >= 1 && lost >= 1 && attacker != victim)
            OnDamageReward({.AttackerObjId = damage.AttackerObjId,
                            .TribeObjId = damage.ObjId,
                            .Position = victim->Position(),
                            .Count = lost});
    }
    const Tab_CopyScene* battle = TableManager::GetCopySceneByID(m_CurBattleCopySceneId, 0);
    const Tab_CopySceneTypeCoin* row =
        battle ? TableManager::GetCopySceneTypeCoinByID(battle->CopySceneTypeCoinId, 0) : nullptr;
    // Coins fall only in battles whose row points to a coin row, and only when the blow took at
    // least one mercenary.
    if (lost < 1 || !row)
        return;
    // Worked out before the purse is touched, since the sum at death depends on the coins the
    // victim still holds.
    const int32_t coins = CoinsLost(*victim, attacker, lost, isDead, *row);
    if (damage.IsDropCoin)
        DropCoins(*victim, attacker, coins, ShareOfAttacker(damage, coins, *row));
    // The victim cannot lose more than he has: if 30 fall and he holds 20, he pays 20 and the
    // ground still gets 30.
    const int32_t owned = std::min(coins, victim->CurCoinNum()); // of what falls out of him
    // Taking coins away needs a death and its own flag, apart from the one for dropping. The
    // negative number makes the pick-up a loss.
    if (isDead && damage.IsCutCoin && owned > 0)
        victim->PickSceneItem(SceneItemId::SHELL_MONEY, -owned, ChangeSceneItemSource::Impact);
}

// A reward for each mercenary that was hit out of a tribe.
void CombatManager::OnDamageReward(const Events::MerOutOfTeam& loss) {
    const Obj_Tribe* attacker = FindTribe(loss.AttackerObjId);
    if (!attacker)
        return;
    const Obj_Tribe* defender = FindTribe(loss.TribeObjId);
    Scratch<DropResultList> results;
    for (int32_t i = 0; i < loss.Count; ++i) {
        // Each mercenary gets a roll of his own; without clearing, results of the round before
        // could be paid again.
        results->clear();
        DropManager::Instance().GetDropResultByDropListId(GlobalConfig::TribeBeHitDropListId(), *results);
        // Added to every scene item that is rolled, so 2 pieces with a bonus of 1 become 3, and
        // three mercenaries with one item each bring the bonus three times.
        const int32_t bonus = attacker->ObjAttrLogic()->GetTotal(AttrType::PLUNDERGAINCOUNT);
        for (const DropResult& result : results) {
            if (!result.IsSceneItem())
                continue;
            // The gain is reported only once the resource exists, and only the bonus is reported,
            // not the whole number.
            if (CombatUtil::CreateKillResource(result.resultId, result.resultNum + bonus, attacker, defender,
                                               loss.Position))
                CCEventDefine::CombatAddPlunderGainCount.Dispatch(attacker->Guid(), bonus);
            else
                LogUtil::ErrorLog("create resource {0} fail", result.resultId);
        }
    }
}

void CombatManager::OnReviveTribeObj(const Events::Revival& revival) {
    // No revival is passed on once the battle has ended.
    if (!m_CombatEventPool || CombatUtil::IsStatusEnd())
        return;
    // Both coordinates are needed. With only one given, the tribe counts as having no position:
    // zeros are passed on and the wish to reset the mercenary maximum is dropped.
    const bool hasPosition = revival.X && revival.Z;
    m_CombatEventPool->TriggerReviveTribeObj(revival.ObjId, hasPosition ? *revival.X : MyFactor::zero,
                                             hasPosition ? *revival.Z : MyFactor::zero,
                                             hasPosition && revival.IsResetMerMaxCount);
}

void CombatManager::OnTribeDie(int32_t objId, bool isForceEliminate) {
    Obj_Tribe* tribe = FindTribe(objId);
    // A tribe that revives by itself is not out, so the rules do not hear of its death. Nor do
    // they once the battle has ended, so a late death cannot change the outcome through here.
    if (tribe && !tribe->IsAutoRevive() && m_CombatLogic && !m_CombatLogic->IsStatusEnd())
        m_CombatLogic->OnCombatTribeDie(*tribe, isForceEliminate);
}

} // namespace client
