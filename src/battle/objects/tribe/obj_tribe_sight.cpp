// Hiding in grass, and sensing others.
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/world/obj_helper.h"
#include "config/settings/global_config.h"
#include "core/log_util.h"
#include "core/utils_lists.h"

#include <algorithm>
#include <utility>

namespace client {

namespace {

// Decides who can see a tribe hidden in grass and which tribes it senses. TickGrass finds the
// grass it stands in, ages the view times in m_WhoCanSeeMe and then refreshes the looks for the
// main player. CanSeeMe weighs those times together with team and shared grass.
// TickApperceiveEnemy rebuilds the sensed list from circles around the tribe, its mercenaries that
// have left and its summoned objects, drops the tribes that CanSeeMe hides, and adds those it
// traces.
template <typename Function>
void ForEachTribe(const Function& function) {
    if (const ObjDic* tribes = ObjManager::Instance().GetObjDicByType(ObjType::OBJ_TRIBE))
        for (const auto& [objId, obj] : *tribes)
            if (obj->IsValid())
                function(static_cast<Obj_Tribe&>(*obj));
}

bool IsMeleeCombat() {
    return CombatManager::Instance().IsMeleeCombat();
}

} // namespace

void Obj_Tribe::TickGrass(uint32_t uDeltaTimeMS) {
    // Gathered on each call, because the check below passes only now and then and a move in
    // between would otherwise be lost.
    m_bIsPosForwardDirtyForGrass |= m_bIsPosForwardDirty;
    if (!m_GrassTTA.CheckCanTickAfterAccu(uDeltaTimeMS))
        return;
    const int32_t lastGrassId = m_nGrassId;
    if (m_bIsPosForwardDirtyForGrass || CheckIsGrassChanged())
        m_nGrassId = CheckInGrass();
    // Comes before MainPlayerCanSeeMe, which reads the view times changed here.
    OnGrassChecked(lastGrassId);

    const bool canSee = MainPlayerCanSeeMe();
    m_bMainPlayerCurCanSee = canSee;
    m_bIsCurHide = CheckIsHide();
    if (m_bIsCurHide != m_bIsLastHide || canSee != m_bMainPlayerLastCanSee || m_bIsImmune != m_bLastImmune)
        UpdateMaterial();
    m_bIsLastHide = m_bIsCurHide;
    m_bMainPlayerLastCanSee = canSee;
    m_bIsPosForwardDirtyForGrass = false;
}

// Passing straight from one patch of grass to another counts as staying: times run on and nobody
// is added. Being outside both times does nothing.
void Obj_Tribe::OnGrassChecked(int32_t lastGrassId) {
    const bool wasInGrass = lastGrassId != -1;
    m_isInGrass = m_nGrassId != -1;
    if (wasInGrass && m_isInGrass) {
        const int32_t period = static_cast<int32_t>(m_GrassTTA.InternalTickDelta());
        // With a period of 200, a view time of 500 goes to 300, 100 and -100 and is then removed.
        // The key is copied, since objId refers into the entry being removed.
        for (auto& [objId, data] : m_WhoCanSeeMe)
            if ((data.viewTime -= period) < 1)
                m_WhoCanSeeMe.Remove(int32_t(objId));
    } else if (wasInGrass != m_isInGrass) {
        m_WhoCanSeeMe.Clear();
        m_bIsHideInGrass = m_isInGrass;
        if (m_isInGrass) // all others still see it for a moment
            ForEachTribe([&](const Obj_Tribe& tribe) {
                if (&tribe != this)
                    AddViewTime(tribe.ObjID(), GlobalConfig::GrassIntoViewTime());
            });
        if (m_objImpactLogic && m_isInGrass)
            m_objImpactLogic->InImpactInGrass();
        else if (m_objImpactLogic)
            m_objImpactLogic->OutImpactInGrass();
    }
}

void Obj_Tribe::AddViewTime(int32_t nObjId, int32_t nViewTime) {
    if (nObjId == m_ObjID) {
        LogUtil::ErrorLog("can not add self to view time obj id {0}", nObjId);
        return;
    }
    // A longer time that is still running wins: 800 left and 500 new stays 800.
    GrassViewData& data = m_WhoCanSeeMe[nObjId];
    data = {nObjId, std::max(nViewTime, data.viewTime)};
}

void Obj_Tribe::AddTeamViewTime(TeamType teamType, int32_t nViewTime) {
    ForEachTribe([&](const Obj_Tribe& tribe) {
        if (tribe.GetTeamType() == teamType && &tribe != this)
            AddViewTime(tribe.ObjID(), nViewTime);
    });
}

// The order matters: the tribe itself and, outside melee, its teammates see through all hiding.
// After them, m_bIsImpactEnableVisible at false hides it from everyone else, even from viewers
// with time left or in the same grass. A null or non-tribe viewer sees nothing.
bool Obj_Tribe::CanSeeMe(const Obj* selfObj) const {
    const auto* viewer = dynamic_cast<const Obj_Tribe*>(selfObj);
    if (!viewer)
        return false;
    if (!CheckIsHide() || viewer == this)
        return true;
    if (!IsMeleeCombat() && viewer->GetTeamType() == m_TeamType)
        return true;
    if (!m_bIsImpactEnableVisible)
        return false;
    return m_WhoCanSeeMe.Contains(viewer->ObjID()) || viewer->IsTargetInSameGrassEveryTeamMember(*this);
}

// In battles of teams one member in the target's grass sees it for all.
bool Obj_Tribe::IsTargetInSameGrassEveryTeamMember(const Obj_Tribe& target) const {
    if (m_nGrassId == target.m_nGrassId)
        return true;
    bool isSeen = false;
    if (!IsMeleeCombat())
        ForEachTribe([&](const Obj_Tribe& tribe) {
            isSeen |= tribe.m_TeamType == m_TeamType && tribe.m_nGrassId == target.m_nGrassId;
        });
    return isSeen;
}

bool Obj_Tribe::MainPlayerCanSeeMe() const {
    return CanSeeMe(ObjManager::Instance().MainPlayer());
}

int32_t Obj_Tribe::GetApperceiveRange() const {
    return m_objAttrLogic.GetTotal(AttrType::APPERCEIVERANGE);
}

bool Obj_Tribe::IsSensingAll() const {
    constexpr int32_t ALL = 100000; // farther than any battlefield is wide
    return GetApperceiveRange() >= ALL;
}

void Obj_Tribe::TickApperceiveEnemy(uint32_t uDeltaTimeMS) {
    if (!m_ApperceiveTTA.CheckCanTickAfterAccu(uDeltaTimeMS))
        return;
    m_ApperceiveEnemyList.clear();
    m_CacheTribeDict.Clear();
    const int32_t range = GetApperceiveRange();
    // Both results were cleared above, so a tribe that can sense nothing ends with an empty list
    // and not with the last one.
    if (range <= 0 && m_LeaveMercenaryIDList.empty() && m_ApperceiveSummondIdList.empty() &&
        m_ApperceiveTribeIdList.empty())
        return;
    const ObjManager& objects = ObjManager::Instance();
    ApperceiveAround(m_Position, range);
    for (int32_t objId : m_LeaveMercenaryIDList) {
        const Obj_Mercenary* mercenary = objects.Find<Obj_Mercenary>(objId);
        if (mercenary && !mercenary->IsDie() && mercenary->ApperceiveRange() > 0)
            ApperceiveAround(mercenary->Position(), mercenary->ApperceiveRange());
    }
    // The test also does the work: summoned objects that still sense add their circle, the others
    // leave the list.
    std::erase_if(m_ApperceiveSummondIdList, [&](int32_t objId) {
        const Obj_Summoned* summoned = objects.Find<Obj_Summoned>(objId);
        if (!summoned || summoned->ApperceiveRange() <= 0)
            return true;
        ApperceiveAround(summoned->Position(), summoned->ApperceiveRange());
        return false;
    });
    // Has to come before the traced tribes are added, so that grass doesn't hide those.
    for (const auto& [objId, tribe] : m_CacheTribeDict)
        if (!tribe->CanSeeMe(this) && !IsSensingAll()) // hidden in grass
            m_CacheTribeDict.Remove(int32_t(objId));
    std::erase_if(m_ApperceiveTribeIdList, [&](int32_t objId) {
        Obj_Tribe* tribe = objects.Find<Obj_Tribe>(objId);
        // Kept though not found, so it counts again if the id can be found later.
        if (!tribe)
            return false;
        // SetTracedBy takes the tracer only off the target's list; the tracer's own list catches
        // up here.
        if (tribe->IsDie() || !Utils::Contains(tribe->m_TraceMeTribeIdList, m_ObjID))
            return true;
        m_CacheTribeDict.Add(objId, tribe);
        return false;
    });
    for (const auto& [objId, tribe] : m_CacheTribeDict)
        m_ApperceiveEnemyList.push_back(objId);
}

void Obj_Tribe::ApperceiveAround(MyInt3 position, int32_t range) {
    // The range is in hundredths: 450 makes a radius of 4.5.
    ObjHelper::GetTargetTribeInCircle(position, MyFactor(range, 100), true, m_ObjID, true, m_CacheTribeDict);
}

bool Obj_Tribe::CanApperceiveTribe(const Obj_Tribe* tribe, bool bCheckTeamMember) const {
    if (!tribe)
        return false;
    if (Utils::Contains(m_ApperceiveEnemyList, tribe->ObjID()))
        return true;
    bool isSensed = false;
    // Members are asked with false, so each looks only at its own list and the calls don't go
    // round in circles.
    if (bCheckTeamMember && !CombatUtil::IsCurrentModePK())
        ForEachTribe([&](const Obj_Tribe& member) {
            isSensed |=
                &member != this && member.m_TeamType == m_TeamType && member.CanApperceiveTribe(tribe, false);
        });
    return isSensed;
}

// This tribe is the target, and the argument is the one that traces it. Both lists are checked
// first, so tracing twice leaves one entry in each.
void Obj_Tribe::SetTracedBy(Obj_Tribe& tribe, bool isTraced) {
    if (!isTraced) {
        std::erase(m_TraceMeTribeIdList, tribe.m_ObjID);
        return;
    }
    if (!Utils::Contains(m_TraceMeTribeIdList, tribe.m_ObjID))
        m_TraceMeTribeIdList.push_back(tribe.m_ObjID);
    if (!Utils::Contains(tribe.m_ApperceiveTribeIdList, m_ObjID))
        tribe.m_ApperceiveTribeIdList.push_back(m_ObjID);
}

} // namespace client
