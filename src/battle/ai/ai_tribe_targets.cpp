// What a bot has an eye on.
#include "battle/ai/ai_logic_tribe.h"
#include "battle/ai/ai_tables.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "config/settings/global_config.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

#include <algorithm>

namespace client {

// The cast holds only for types derived from Obj_Character, so pass no other type here. A target
// that is gone, dead or beyond range gives false; one at exactly range still counts.
bool AILogic_Tribe::CheckTargetIsAlive(int32_t objId, ObjType type, MyFactor range) const {
    const Obj* target = ObjManager::Instance().FindObjInScene(objId, type);
    return target && !static_cast<const Obj_Character*>(target)->IsDie() && DistanceTo(*target) <= range;
}

// The present target is kept while it lives, stays within CombatRange and has been locked for less
// than ChangeTargetTribeTime. When the search finds nobody, the old target id stays as it was.
void AILogic_Tribe::TryChangeTargetTribe() {
    const Tab_TribeAITrackTargetTribe& row = m_Tables->Track;
    if (m_OwnObjPlayer->IsDie() ||
        (CheckTargetIsAlive(m_nTargetTribeObjId, ObjType::OBJ_TRIBE, MyFactor(row.CombatRange, 1)) &&
         m_nLockEnemyTickTime < row.ChangeTargetTribeTime))
        return;
    const Obj_Tribe* enemy = GetRandomEnemyTribe();
    if (enemy && !enemy->IsDie())
        TryChangeTarget(enemy->ObjID());
}

// The table's switch is tested first, so the helper is asked only for bots that have it on.
// GetRandomEnemyTribe hands the answer to whichever strategy it picks.
bool AILogic_Tribe::IsAfterPlayersAlone() const {
    return m_Tables->Track.IsOnlySelectRealPlayer && ObjHelper::IsPlayerLeftAgainst(*m_OwnObjPlayer);
}

// Picks a strategy by weight, then lets that strategy pick the tribe. Null comes back when the
// weights add up to nothing or when the strategy finds no one.
Obj_Tribe* AILogic_Tribe::GetRandomEnemyTribe() const {
    const Tab_TribeAITrackTargetTribe& row = m_Tables->Track;
    int32_t sum = 0;
    for (int32_t i = 0; i < row.GetSelectTargetWeightCount(); ++i)
        sum += row.GetSelectTargetWeightbyIndex(i);
    // Drawn before the sum is checked, so the shared SeedRandom is called whatever the table
    // holds. Moving the call below the check would change the number of calls, and with it the
    // battle's later draws.
    const int32_t draw = Singleton<SeedRandom>::GetInstance()->Range(0, std::max(sum, 0));
    if (sum <= 0)
        return nullptr;
    // The weakest, the closest or the richest.
    constexpr Obj_Tribe* (*STRATEGIES[])(const Obj_Tribe*, MyFactor, bool) = {
        &ObjHelper::GetMinMerEnemyTribe, &ObjHelper::GetClosetDisatanceEnemyTribe,
        &ObjHelper::GetMaxCoinEnemyTribe};
    // With weights 50, 30 and 20, a draw of 60 passes over the first running total of 50 and stops
    // at 80, which is the second strategy.
    int32_t reached = 0;
    for (int32_t i = 0; i < row.GetSelectTargetWeightCount(); ++i) {
        reached += row.GetSelectTargetWeightbyIndex(i);
        // Weight i belongs to STRATEGIES[i], so the table must not hold more weights than there
        // are strategies.
        if (reached >= draw)
            return STRATEGIES[i](m_OwnObjPlayer, MyFactor(row.CombatRange, 1), IsAfterPlayersAlone());
    }
    return nullptr;
}

// Unlike the tribe target, this one is reset to -1 when the search finds nothing.
void AILogic_Tribe::TryChangeTargetNpc() {
    const Tab_TribeAIAttackNPC& row = m_Tables->AttackNpc;
    const MyFactor range(row.FindNpcRange);
    if (m_OwnObjPlayer->IsDie())
        return;
    const Obj_Npc* current = ObjManager::Instance().Find<Obj_Npc>(m_nTargetNpcObjId);
    // An npc that the poison will soon reach is given up even while it is alive and in range.
    if (current && !current->IsInPoisonAreaSoon() &&
        CheckTargetIsAlive(m_nTargetNpcObjId, ObjType::OBJ_NPC, range))
        return;
    // With a minimum of 5, a bot with 4 living mercenaries is too weak and one with 5 is not.
    const bool isTooWeak = m_OwnObjPlayer->GetAliveMercenryCount() < row.CanAttackMonsterMerCount;
    const Obj_Npc* npc = ObjHelper::GetClosetDisatanceEnemyNpc(m_OwnObjPlayer, range, true, isTooWeak);
    m_nTargetNpcObjId = npc ? npc->ObjID() : -1;
}

// A grave of the bot's own team is kept for as long as it can be found, even if a weaker one turns
// up later. Only without such a grave are all graves walked for the one with the least life.
void AILogic_Tribe::TryFindDeadFriend() {
    if (m_OwnObjPlayer->IsDie())
        return;
    if (CombatUtil::IsCurrentModePK()) {
        m_nTargetGraveObjId = -1;
        return;
    }
    const TeamType team = m_OwnObjPlayer->GetTeamType();
    const Obj_Grave* current = ObjManager::Instance().Find<Obj_Grave>(m_nTargetGraveObjId);
    if (current && current->GetTeamType() == team)
        return;
    const Obj_Grave* weakest = nullptr;
    for (const auto& [objId, obj] : *ObjManager::Instance().GetObjDicByType(ObjType::OBJ_GRAVE)) {
        const auto* grave = static_cast<const Obj_Grave*>(obj);
        // The bot's own grave is left out. The comparison is strict, so among lives of 40, 25 and
        // 25 the first grave with 25 wins.
        if (grave->IsValid() && grave->GetTeamType() == team &&
            grave->OwnerObjID() != m_OwnObjPlayer->ObjID() &&
            (!weakest || grave->CurLife() < weakest->CurLife()))
            weakest = grave;
    }
    m_nTargetGraveObjId = weakest ? weakest->ObjID() : -1;
}

void AILogic_Tribe::TryChangeTargetRes() {
    if (m_OwnObjPlayer->IsDie())
        return;
    const Obj_SceneItem* current = ObjManager::Instance().Find<Obj_SceneItem>(m_nCurTargetResObjId);
    if (current && current->MagnetObjId() != -1 &&
        DistanceTo(*current) <= MyFactor(m_Tables->PickRes.MaxLockResRadius))
        return;
    // The search uses FindResRadius, while the check above holds on to an item by
    // MaxLockResRadius; the two can be tuned apart.
    const Obj_SceneItem* item =
        ObjHelper::GetRandomRes(m_OwnObjPlayer->Position(), MyFactor(m_Tables->PickRes.FindResRadius),
                                CombatUtil::IsHaveSafeArea(), CombatUtil::IsHaveSunshineArea(), nullptr);
    // Finding nothing leaves the former id in place, so whoever uses it has to look the object up
    // again and expect null.
    if (item)
        m_nCurTargetResObjId = item->ObjID();
}

// The present heap isn't examined, so each call of a living bot searches anew and may replace a
// heap that is still there. Only an empty search keeps the former id.
void AILogic_Tribe::TryChangeTargetHeap() {
    if (m_OwnObjPlayer->IsDie())
        return;
    const Obj_ResourceHeap* heap =
        ObjHelper::GetRandomResHeap(m_OwnObjPlayer->Position(), MyFactor(m_Tables->OpenHeap.FindHeapRange),
                                    CombatUtil::IsHaveSafeArea(), CombatUtil::IsHaveSunshineArea());
    if (heap)
        m_nCurTargetHeapObjId = heap->ObjID();
}

// Keeps the altar while it is good, else searches and moves the bot's care from the old altar to
// the new one. Both ways end in CheckTargetAltar, because what the bot can afford changes even
// while its target doesn't.
void AILogic_Tribe::TryChangeTargetAltar() {
    if (m_OwnObjPlayer->IsDie())
        return;
    const int32_t maxMerCount = m_OwnObjPlayer->GetMaxMercenryCount();
    Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(m_nCurTargetAltarObjId);
    if (IsAltarStillGood(altar, maxMerCount)) {
        CheckTargetAltar(altar);
        return;
    }
    // Stored even if the search fails. IsAltarStillGood compares against it, so a maximum that
    // goes from 5 to 6 forces a new search.
    m_nLastFindAltarMaxMerCount = maxMerCount;
    Obj_Altar* found = FindAltar(maxMerCount);
    // Finding the same altar again changes nothing, which keeps each AddCare matched by one
    // CancelCare. The old altar is null when its object no longer exists, and then there is
    // nothing to cancel.
    if (found != altar) {
        if (altar)
            altar->CancelCare(*m_OwnObjPlayer);
        if (found)
            found->AddCare(*m_OwnObjPlayer);
    }
    m_nCurTargetAltarObjId = found ? found->ObjID() : -1;
    CheckTargetAltar(found);
}

// Cooldown, already having it and being over the limit count against an altar only where
// GlobalConfig says so; a changed mercenary maximum or an unsafe place always does.
bool AILogic_Tribe::IsAltarStillGood(const Obj_Altar* altar, int32_t maxMerCount) const {
    if (!altar || maxMerCount != m_nLastFindAltarMaxMerCount ||
        (GlobalConfig::IgnoreCDAltar() && altar->IsInCD()) || !IsAltarSafe(*altar))
        return false;
    bool isHave = false, isOverLimit = false;
    // The return value is left aside on purpose of the two flags: an altar that can't be opened
    // for some other reason remains a target.
    altar->CheckCanOpen(m_OwnObjPlayer, isHave, isOverLimit);
    return !(GlobalConfig::IgnoreHaveAltar() && isHave) && !(GlobalConfig::IgnoreLimitAltar() && isOverLimit);
}

Obj_Altar* AILogic_Tribe::FindAltar(int32_t maxMerCount) {
    bool hasBase = false, hasColor = false;
    // The list is a member, so what the last search left in it is dropped before the helper gets
    // it.
    m_AltarListCache.clear();
    Obj_Altar* closest = ObjHelper::GetClosetAltar(
        m_OwnObjPlayer, m_OwnObjPlayer->Position(), MyFactor::zero, CombatUtil::IsHaveSafeArea(),
        MyFactor::zero, CombatUtil::IsHaveSunshineArea(), GlobalConfig::IgnoreCDAltar(),
        GlobalConfig::IgnoreHaveAltar(), GlobalConfig::IgnoreLimitAltar(), false, &m_AltarListCache, hasBase,
        hasColor);
    // With fewer than two candidates there is no colour to choose, and no random number is drawn.
    if (m_AltarListCache.size() < 2)
        return closest;
    const int32_t color = ChooseAltarColor(hasBase, hasColor, maxMerCount);
    return ObjHelper::GetColorAltar(m_OwnObjPlayer, color, &m_AltarListCache, closest);
}

// That of its weapon, or 0 for an altar without a colour.
int32_t AILogic_Tribe::ChooseAltarColor(bool hasBase, bool hasColor, int32_t maxMerCount) const {
    const TalentLogic* talents = m_OwnObjPlayer->ObjTalentLogic();
    const int32_t ownColor = talents ? static_cast<int32_t>(talents->CurEquipedTalentSlot()) : 0;
    // With only one kind on offer there is no draw: coloured altars alone give the bot's own
    // colour, anything else gives 0.
    if (!hasBase || !hasColor)
        return hasColor ? ownColor : 0;
    MyFactor baseWeight = MyFactor::zero, colorWeight = MyFactor::zero;
    // Both tables count from 0, so a maximum of 5 mercenaries asks for entry 4.
    Utils::TryGetValueInArrayOverLast(m_Tables->BaseAltarMerRate, maxMerCount - 1, baseWeight);
    Utils::TryGetValueInArrayOverLast(m_Tables->ColorAltarMerRate, maxMerCount - 1, colorWeight);
    if (!(colorWeight > 0))
        return 0;
    const MyFactor draw =
        Singleton<SeedRandom>::GetInstance()->Range(MyFactor::zero, baseWeight + colorWeight);
    // With a base weight of 30 and a colour weight of 70, a draw of 30 still gives 0 and a draw of
    // 45 gives the bot's own colour.
    return draw > baseWeight ? ownColor : 0;
}

// Refreshes two flags from what the bot holds now; a null altar is allowed and simply can't be
// opened.
void AILogic_Tribe::CheckTargetAltar(const Obj_Altar* altar) {
    // One kind of item alone never makes a bot rich enough.
    m_bIsAltarBaseRequired =
        m_Tables->OpenAltarRequire.Size() >= 2 &&
        std::any_of(m_Tables->OpenAltarRequire.begin(), m_Tables->OpenAltarRequire.end(),
                    [&](const auto& need) {
                        // One sufficient kind is enough: with needs of 10 and 20, holding 12 of
                        // the first and none of the second sets the flag.
                        return m_OwnObjPlayer->GetSceneItemResNumById(need.first) >= need.second;
                    });
    bool isHave = false, isOverLimit = false;
    // Here the return value counts and the two flags are ignored, the reverse of IsAltarStillGood.
    m_bCanOpenTargetAltar = altar && altar->CheckCanOpen(m_OwnObjPlayer, isHave, isOverLimit);
}

} // namespace client
