// What the poison, the sunshine and the resource areas do to a tribe.
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "config/settings/global_config.h"
#include "core/log_util.h"
#include "core/utils_lists.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

namespace {

// Turns time spent in poison, safe ground and sunshine into changes of two opposed stocks, and
// keeps track of the resource areas a tribe stands in. The stay and tick methods collect elapsed
// milliseconds, and CountIntervals cuts them into whole intervals. Poison and sunshine gains go
// into sums for the frame, while healing lowers the poison stock directly.
// OnPoisonSunshineValueChanged sets one amount against the other, then turns full stocks into
// damage or items. Resource areas use two lists that must agree: the buildings entered, and the
// distinct types among them.
bool HasBuildingOfType(const std::vector<int32_t>& buildingIds, int32_t type) {
    return std::any_of(buildingIds.begin(), buildingIds.end(), [type](int32_t id) {
        const Obj_ResourceBuilding* building = ObjManager::Instance().Find<Obj_ResourceBuilding>(id);
        return building && building->ResAreaType() == type;
    });
}

} // namespace

// Keeps the remainder in `time`, so uneven frames lose nothing: 300 ms stored plus 900 ms at an
// interval of 500 gives 2 and leaves 200. The interval must be at least 1, which the callers check
// first because it is a divisor.
int32_t Obj_Tribe::CountIntervals(int32_t& time, uint32_t uDeltaTimeMS, int32_t interval) {
    time += static_cast<int32_t>(uDeltaTimeMS);
    const int32_t count = time / interval;
    time -= count * interval;
    return count;
}

void Obj_Tribe::LogBadSunshineInterval(int32_t interval) {
    LogUtil::ErrorLog("增加阳光值间隔时间错误:{0} 请修改CopySceneEvent表中更新阳光值事件Param1配置，"
                      "该值不能为0或者小于0!",
                      interval);
}

// Drops the part of a poison interval already begun, so the next stay in poison starts from zero.
void Obj_Tribe::OnEnterSafeArea() {
    m_nInPoisonTime = 0;
    m_bIsInPoison = false;
    if (m_objImpactLogic)
        m_objImpactLogic->OnImpactOutPoison();
}

void Obj_Tribe::OnExitSafeArea() {
    m_nInSafeAreaTime = 0;
    m_bIsInPoison = true;
    if (m_objImpactLogic)
        m_objImpactLogic->OnImpactInPoison();
}

// Poison wears off.
void Obj_Tribe::OnStayInSafeArea(uint32_t uDeltaTimeMS) {
    if (IsDie())
        return;
    const int32_t interval = m_objAttrLogic.GetTotal(AttrType::POISONHEALDELTATIME);
    // While healing is held back the time still adds up, and the first call that passes this test
    // heals for all of it. With 5000 ms stored and an interval of 1000, a frame of 100 ms heals
    // five times and leaves 100.
    if (CombatUtil::HasScenePoison() || interval < 1 || m_nCurPoisonValue < 1) {
        m_nInSafeAreaTime += static_cast<int32_t>(uDeltaTimeMS); // which counts later
        return;
    }
    const int32_t count = CountIntervals(m_nInSafeAreaTime, uDeltaTimeMS, interval);
    if (count >= 1)
        m_nCurPoisonValue =
            std::max(0, m_nCurPoisonValue - m_objAttrLogic.GetTotal(AttrType::POISONHEALVALUE) * count);
}

// Adds to the sum for the frame and leaves the poison stock alone, so that sunshine can be set
// against it before any damage is worked out.
void Obj_Tribe::OnStayInPoisonArea(uint32_t uDeltaTimeMS) {
    if (IsDie())
        return;
    // Sent before the interval is checked, so listeners get the time even when the configured
    // interval is refused.
    CCEventDefine::CombatOnUpdatePoisionTime.Dispatch(m_Guid, uDeltaTimeMS);
    const int32_t interval = CombatUtil::GetAddPoisonDeltaTime();
    if (interval < 1) {
        LogUtil::ErrorLog("增加毒气值间隔时间错误:{0} 请修改CopySceneEvent表中更新毒圈伤害事件Param1配置，"
                          "该值不能为0或者小于0!",
                          interval);
        return;
    }
    const int32_t count = CountIntervals(m_nInPoisonTime, uDeltaTimeMS, interval);
    int32_t value = CombatUtil::GetAddPoisonValue();
    // The resisted part is rounded up in the tribe's favour: a resistance of 1/4 on a value of 10
    // takes off 3, not 2.5, and leaves 7 for each interval.
    const MyFactor resistance = GetAttrValue(AttrType::POISONRESIST).FactorValue();
    if (resistance > 0)
        value -= (resistance * value).ceilInt();
    m_nCurFrameAddPoisonValue += count * value;
}

// What the scene itself adds, by the size of the band.
void Obj_Tribe::TickScenePoison(uint32_t uDeltaTimeMS) {
    if (!CombatUtil::HasScenePoison() || m_bIsInSunshineArea || IsDie())
        return;
    const int32_t merCount = m_objAttrLogic.MerCount();
    // Set before the interval test, so it follows the size of the band even when the scene's own
    // interval is unusable.
    m_nMerCountPoisonSpeedMulti = GlobalConfig::GetScenePoisonMerSpeedMulti(merCount);
    const int32_t interval = CombatUtil::GetScenePoisonDeltaTime();
    if (interval < 1)
        return;
    m_nCurFrameAddPoisonValue +=
        CountIntervals(m_nInScenePoisonTime, uDeltaTimeMS, interval) * CombatUtil::GetScenePoisonValue();
    // A second timer runs beside the scene's own, with an interval and a value that depend on the
    // number of mercenaries. Its leftover time carries over when that number changes, and is
    // dropped when the new size has no interval.
    const int32_t merInterval = GlobalConfig::GetScenePoisonMerCountDeltaTime(merCount);
    if (merInterval < 1)
        m_nMerCountPoisonTime = 0;
    else
        m_nCurFrameAddPoisonValue += CountIntervals(m_nMerCountPoisonTime, uDeltaTimeMS, merInterval) *
                                     GlobalConfig::GetScenePoisonMerCountValue(merCount);
}

// The net amount first uses up the opposite stock, and only the rest is added. With 5 sunshine in
// stock, 30 poison and 10 sunshine make a net 20 poison: 5 are absorbed, sunshine falls to 0 and
// poison rises by 15.
void Obj_Tribe::OnPoisonSunshineValueChanged(int32_t poisonAddValue, int32_t sunshineAddValue) {
    const int32_t maxPoison = CombatUtil::GetPlayerPoisonMaxValue(m_Guid);
    const int32_t maxSunshine = CombatUtil::GetPlayerSunshineMaxValue(m_Guid);
    if (const int32_t poison = poisonAddValue - sunshineAddValue; poison > 0) {
        const int32_t absorbed = std::clamp(m_nCurSunshineValue, 0, poison);
        m_nCurSunshineValue -= absorbed;
        m_nCurPoisonValue += poison - absorbed;
    } else if (poison < 0) {
        const int32_t absorbed = std::clamp(m_nCurPoisonValue, 0, -poison);
        m_nCurPoisonValue -= absorbed;
        m_nCurSunshineValue += -poison - absorbed;
    }
    // A maximum of 0 or less switches the conversion off, which also keeps the division valid.
    if (maxPoison > 0 && m_nCurPoisonValue >= maxPoison)
        OnPoisonDamage(m_nCurPoisonValue / maxPoison, maxPoison);
    if (maxSunshine > 0 && m_nCurSunshineValue >= maxSunshine)
        OnSunshineAddItem(m_nCurSunshineValue / maxSunshine, maxSunshine);
    // Stored last, because OnPoisonDamage compares the previous maximum with the new one.
    m_nPoisonMaxValueCache = maxPoison;
}

// Each unit of damage costs a piece of meat in battles where poison spoils it, or else a mercenary's hit
// points.
void Obj_Tribe::OnPoisonDamage(int32_t damageCount, int32_t maxPoisonValue) {
    const bool isMeatDamaged = CombatUtil::IsPoisonDamageMeat();
    // With a maximum that has not shrunk, whole units are taken off and the rest stays: 250 poison
    // at a maximum of 100 gives 2 damage and leaves 50.
    if (m_nPoisonMaxValueCache <= maxPoisonValue) {
        m_nCurPoisonValue -= damageCount * maxPoisonValue;
    } else if (isMeatDamaged) { // the maximum shrank
        const int32_t paid = PayWithMeat(damageCount);
        m_nCurPoisonValue -= maxPoisonValue * paid;
        damageCount -= paid;
    } else {
        // A lower maximum must not cause a burst of damage. If it drops from 100 to 30 with 90
        // poison in stock, 3 units would be due, but the tribe takes 1 and its poison is cleared.
        m_nCurPoisonValue = 0;
        damageCount = 1;
    }
    if (isMeatDamaged && damageCount >= 1)
        damageCount -= PayWithMeat(damageCount);
    if (damageCount < 1)
        return;

    // Read before the hit points change, since the event below reports the count and level from
    // before the damage.
    const AttrValue merCount = GetAttrValue(AttrType::MERCOUNT);
    const int32_t level = m_nCurLv;
    const int32_t loss = damageCount * m_objAttrLogic.MerHp();
    m_bCanAddContineDieCount = false; // such a death breaks no streak
    m_objAttrLogic.UpdateHp(m_objAttrLogic.CurHp() - loss);
    CCEventDefine::CombatOnPoisionDamage.Dispatch(m_Guid, loss);
    if (!IsDie())
        m_bCanAddContineDieCount = true;
    CCEventDefine::CombatDamage.Dispatch({.ObjId = m_ObjID,
                                          .Damage = loss,
                                          .MerCountBefore = merCount.Value(),
                                          .MerCountAfter = IsDie() ? 0 : m_objAttrLogic.MerCount(),
                                          .MerCountMax = merCount.Max(),
                                          .Level = level,
                                          .Exp = m_CurExp,
                                          .IsCutCoin = true,
                                          .IsReserved = true});
}

// Returns how many units were paid, which may be fewer than asked: 2 pieces of meat against 5
// damage pay 2, and the caller charges the other 3 elsewhere.
int32_t Obj_Tribe::PayWithMeat(int32_t damageCount) {
    const int32_t meatId = CombatManager::Instance().MeatItemId();
    const int32_t paid = std::min(GetPlayerMeat(), damageCount);
    if (paid > 0)
        ChangeSceneItemResNum(meatId, -paid, ChangeSceneItemSource::Poison);
    return std::max(paid, 0);
}

int32_t Obj_Tribe::GetPlayerMeat() const {
    const CombatManager& combat = CombatManager::Instance();
    return combat.PlayerCombatDataContainer().GetPlayerSceneItemNum(m_Guid, combat.MeatItemId());
}

void Obj_Tribe::OnEnterSunshineArea() {
    m_nInSunshineTime = 0;
    m_nGhostInSunshineTime = 0;
    if (const int32_t effectId = GlobalConfig::SunshineTribeEffectId(); effectId != -1 && !m_bIsGhost)
        PlayEffect(effectId);
}

// Stops the effect without asking about ghosts, since a tribe may have become one after the effect
// began.
void Obj_Tribe::OnExitSunshineArea() {
    m_nInSunshineTime = 0;
    m_nGhostInSunshineTime = 0;
    if (const int32_t effectId = GlobalConfig::SunshineTribeEffectId(); effectId != -1)
        StopEffect(effectId, true);
}

void Obj_Tribe::OnStayInSunshineArea(uint32_t uDeltaTimeMS) {
    // A dead tribe gathers no sunshine, but a ghost has its own handling here.
    if (IsDie()) {
        if (m_bIsGhost)
            OnGhostInSunshineArea(uDeltaTimeMS);
        return;
    }
    const int32_t interval = CombatUtil::GetAddSunshineDeltaTime();
    if (interval < 1)
        return LogBadSunshineInterval(interval);
    m_nCurFrameAddSunshineValue +=
        CountIntervals(m_nInSunshineTime, uDeltaTimeMS, interval) * CombatUtil::GetAddSunshineValue();
}

// Trades each full measure for one item: 250 sunshine at a maximum of 100 gives 2 items and leaves
// 50. At the meat limit no item is given and the stock is cut to exactly one full measure, so the
// trade is tried again on a later change. A limit of -1 means none.
bool Obj_Tribe::OnSunshineAddItem(int32_t addCount, int32_t maxSunshineValue) {
    if (addCount < 1)
        return false;
    const int32_t itemId = CombatUtil::GetSunshineAddItemId();
    if (itemId == CombatManager::Instance().MeatItemId()) {
        const int32_t limit = m_objAttrLogic.MeatLimit();
        if (limit != -1 && GetPlayerMeat() >= limit) {
            m_nCurSunshineValue = maxSunshineValue; // it stays full
            return false;
        }
    }
    ChangeSceneItemResNum(itemId, addCount, ChangeSceneItemSource::Sunshine);
    m_nCurSunshineValue -= addCount * maxSunshineValue;
    return true;
}

void Obj_Tribe::OnEnterResArea(int32_t nObjId) {
    if (Utils::Contains(m_ResAreaIdList, nObjId)) {
        LogUtil::WarningLog("player {0} already in res area {1}", m_ObjID, nObjId);
        return;
    }
    const Obj_ResourceBuilding* building = ObjManager::Instance().Find<Obj_ResourceBuilding>(nObjId);
    if (!building)
        return;
    const int32_t type = building->ResAreaType();
    // A type is listed once, however many of its buildings the tribe stands in. If it is missing
    // although such a building is already listed, the two lists disagree, and that is logged
    // instead of patched over.
    if (!Utils::Contains(m_ResAreaTypeList, type)) {
        if (HasBuildingOfType(m_ResAreaIdList, type))
            LogUtil::WarningLog("player {0} add res area type {1} faild", m_ObjID, type);
        else
            m_ResAreaTypeList.push_back(type);
    }
    m_ResAreaIdList.push_back(nObjId);
    if (m_objImpactLogic)
        m_objImpactLogic->OnImpactInResArea(type);
}

void Obj_Tribe::OnExitResArea(int32_t nObjId) {
    if (!Utils::Contains(m_ResAreaIdList, nObjId)) {
        LogUtil::WarningLog("player {0} is not in res area {1}", m_ObjID, nObjId);
        return;
    }
    const Obj_ResourceBuilding* building = ObjManager::Instance().Find<Obj_ResourceBuilding>(nObjId);
    if (!building)
        return;
    const int32_t type = building->ResAreaType();
    // Must come before the search for others of the type, or the building being left would count
    // itself and its type would stay. With two buildings of one type, the type goes only when the
    // second is left.
    std::erase(m_ResAreaIdList, nObjId);
    if (!Utils::Contains(m_ResAreaTypeList, type))
        LogUtil::WarningLog("player {0} remove res area type {1} faild", m_ObjID, type);
    else if (!HasBuildingOfType(m_ResAreaIdList, type))
        std::erase(m_ResAreaTypeList, type);
    if (m_objImpactLogic)
        m_objImpactLogic->OnImpactOutResArea(type);
}

bool Obj_Tribe::IsInResArea(int32_t nObjId) const {
    return Utils::Contains(m_ResAreaIdList, nObjId);
}

// Answers from the list of types, so no building has to be looked up.
bool Obj_Tribe::IsInResAreaByType(int32_t nResAreaType) const {
    return Utils::Contains(m_ResAreaTypeList, nResAreaType);
}

} // namespace client
