/*
 * Gathers what a skill's unit touches and passes it on to the skill action in batches, within the
 * limits of the skill's table row. TriggerSkillCollision checks the time window and sorts a touch
 * by kind into lists and counts for the current smooth tick. ProcessSkillCollisionTrigger empties
 * these and makes the matching OnSkillByTrigger calls. The target dictionary and the totals
 * outlast a tick, which is how limits hold and repeated touches are dropped until Init resets
 * them. Init has to come first, since touches are ignored while there is no row.
 */
#include "battle/skills/skill/skill_action_trigger_control.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_tool.h"
#include "battle/world/collision_manager.h"
#include "config/tables/tab_model.h"
#include "config/tables/tab_model_collider.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/tab_skill_sum.h"
#include "config/tables/table_manager.h"
#include "core/math/utils_geometry.h"
#include "core/utils_lists.h"

#include <algorithm>

namespace client {

namespace {

constexpr MyFactor BAND_LENGTH{5, 1}; // world units ahead of the unit in which a band is hit together
constexpr MyFactor MODEL_SCALE(6.88f);

// Half the width in which a band is hit, from the unit's own shape.
MyFactor BandWidth(const Obj_Character& unit) {
    // The collider's first size is divided by the model scale: 13.76 gives a width of 2. Without a
    // model or a collider the width is zero.
    const Tab_Model* model = TableManager::GetModelByID(unit.LogicModelID(), 0);
    const Tab_ModelCollider* collider =
        model ? TableManager::GetModelColliderByID(model->GetModelColliderIDbyIndex(0), 0) : nullptr;
    return collider ? MyFactor(collider->GetSizeParambyIndex(0)) / MODEL_SCALE : MyFactor::zero;
}

} // namespace

void SkillActionTriggerControl::Init(const Tab_SkillSum* tabSkillSum) {
    static const SkillTriggerState s_New;
    // Copies a default-made state over the whole base part, so a field added to SkillTriggerState
    // with a default value is reset without a change here. The row is set afterwards so that the
    // copy cannot undo it.
    static_cast<SkillTriggerState&>(*this) = s_New;
    m_TabSkillSum = tabSkillSum;
}

// Empties the mercenary lists but keeps the entries, so tribes already met still take up room
// under MaxTriggerTribeCount while their mercenaries can count again. m_nTriggerMerCount stays
// too, so a band that has been hit as a whole is not hit again.
void SkillActionTriggerControl::ForgetMercenaries() {
    for (SkillTargetData& target : m_SkillTriggerTargetDic.Entries())
        target.MerObjIDList.clear();
}

bool SkillActionTriggerControl::IsTimeValid(uint32_t activatedTime) const {
    if (!m_TabSkillSum->IsOpenTriggerTimeLimit)
        return true;
    const int32_t start = m_TabSkillSum->TriggerValidStartTime, end = m_TabSkillSum->TriggerValidEndTime;
    // A negative limit leaves that side open, and both limits are inclusive: with start 200 and
    // end -1, 199 is refused and 200 or later accepted. The std::cmp functions matter because the
    // time is unsigned and the limits signed.
    return (start < 0 || std::cmp_greater_equal(activatedTime, start)) &&
           (end < 0 || std::cmp_less_equal(activatedTime, end));
}

void SkillActionTriggerControl::TriggerSkillCollision(int32_t nCollisionObjId, int32_t nCollisionTriggerType,
                                                      uint32_t activatedTime, const Obj_Character& selfObj) {
    if (!m_TabSkillSum || !IsTimeValid(activatedTime))
        return;
    // Compares the whole value and does not test a mask, so a type with several bits set matches
    // no branch and is dropped.
    if (nCollisionTriggerType == BitOf(CollisionTriggerType::NORMALSUM)) {
        if (ObjManager::Instance().Find<Obj_Summoned>(nCollisionObjId))
            Utils::AddOnce(m_TriggerSummonedIdListInSmoothTick, nCollisionObjId);
    } else if (nCollisionTriggerType == BitOf(CollisionTriggerType::MER)) {
        TouchMercenary(nCollisionObjId, selfObj);
    } else if (nCollisionTriggerType == BitOf(CollisionTriggerType::NPC)) {
        TouchNpc(nCollisionObjId, activatedTime, selfObj);
    } else if (nCollisionTriggerType == BitOf(CollisionTriggerType::WALL)) {
        // A wall counts once until the next Init, however many are touched.
        if (m_nTriggerWallCount == 0)
            m_nTriggerWallCount = m_nTriggerWallCountInSmoothTick = 1;
    } else if (nCollisionTriggerType == BitOf(CollisionTriggerType::PATH)) {
        // Without IsTriggerContinuous a path counts once, like a wall. With it, three touches
        // before the next processing add 3 and lead to three calls.
        if (m_nTriggerTerrainCount == 0 || m_TabSkillSum->IsTriggerContinuous) {
            ++m_nTriggerTerrainCount;
            ++m_nTriggerTerrainCountInSmoothTick;
        }
    }
}

void SkillActionTriggerControl::TouchMercenary(int32_t objId, const Obj_Character& selfObj) {
    const Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(objId);
    // Also stands in for a null check: the lines below use the mercenary directly and rely on a
    // missing one being refused here.
    if (!SkillTool::IsTarget(mercenary, selfObj, static_cast<TargetType>(m_TabSkillSum->TargetType)))
        return;
    // One without a tribe has no hit points that could be full.
    const Obj_Tribe* tribe = mercenary->OwnerPlayer();
    if (m_TabSkillSum->IgnoreFullTeam && tribe &&
        tribe->ObjAttrLogic()->CurHp() >= tribe->ObjAttrLogic()->TotalHpMaxCount())
        return;
    const auto type = static_cast<MerTriggerType>(m_TabSkillSum->MerTriggerType);
    // TYPE_ALL keeps just the first touch of a batch, because ProcessAllTriggerMerSkill finds the
    // rest of the band by itself. Other types record nothing.
    if (type == MerTriggerType::TYPE_NORMAL ||
        (type == MerTriggerType::TYPE_ALL && m_TriggerMercenaryIdListInSmoothTick.empty()))
        Utils::AddOnce(m_TriggerMercenaryIdListInSmoothTick, objId);
}

void SkillActionTriggerControl::TouchNpc(int32_t objId, uint32_t activatedTime,
                                         const Obj_Character& selfObj) {
    const Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(objId);
    if (!SkillTool::IsTarget(npc))
        return;
    const int32_t ignoreTime = m_TabSkillSum->CloseIgnoreTime;
    // Applies to an npc that asks for it and ends at the limit itself: with a time of 300, a touch
    // at 299 is ignored and one at 300 counts.
    if (ignoreTime > 0 && npc->IsSkillCloseIgnore() && std::cmp_less(activatedTime, ignoreTime))
        return;
    // The cast gives null for a unit that is not a summoned object, and the blood pack rule is
    // then skipped.
    const auto* unit = ObjCast<Obj_Summoned>(&selfObj);
    if (unit && unit->GetSumType() == SumType::BLOOD_PACK && !npc->Row()->CanEatBloodPack)
        return;
    Utils::AddOnce(m_TriggerNpcIdListInSmoothTick, objId);
}

void SkillActionTriggerControl::ProcessSkillCollisionTrigger(SkillAction& skillAction,
                                                             const Obj_Character& selfObj) {
    // What scripts do now may end the skill, or touch the lists.
    const Scratch<std::vector<int32_t>> mercenaries(m_TriggerMercenaryIdListInSmoothTick);
    const Scratch<std::vector<int32_t>> npcs(m_TriggerNpcIdListInSmoothTick);
    const Scratch<std::vector<int32_t>> summoned(m_TriggerSummonedIdListInSmoothTick);
    // Cleared before the first callback, so a touch reported during the callbacks is kept for the
    // next round and not lost.
    m_TriggerMercenaryIdListInSmoothTick.clear();
    m_TriggerNpcIdListInSmoothTick.clear();
    m_TriggerSummonedIdListInSmoothTick.clear();
    const int32_t walls = std::exchange(m_nTriggerWallCountInSmoothTick, 0);
    const int32_t terrains = std::exchange(m_nTriggerTerrainCountInSmoothTick, 0);

    // The emptiness test comes first, so the row is read only when a touch was recorded, which
    // itself needed a row.
    if (!mercenaries->empty() &&
        m_TabSkillSum->MerTriggerType == static_cast<int32_t>(MerTriggerType::TYPE_ALL))
        ProcessAllTriggerMerSkill(skillAction, selfObj, mercenaries->front());
    else
        ProcessNormalTriggerMerSkill(skillAction, *mercenaries);
    ProcessTriggerNpcSkill(skillAction, *npcs);
    // Validity is asked again before each call, since the one before may have ended the skill.
    for (int32_t i = 0; i < walls && skillAction.IsValid(); ++i)
        skillAction.OnSkillByTriggerWall();
    for (int32_t i = 0; i < terrains && skillAction.IsValid(); ++i)
        skillAction.OnSkillByTriggerTerrain();
    // The objects are looked up again, as one may have vanished since the touch or during the
    // callbacks above.
    for (int32_t id : summoned)
        if (const Obj_Summoned* unit = ObjManager::Instance().Find<Obj_Summoned>(id);
            unit && skillAction.IsValid())
            skillAction.OnSkillByTriggerObjSum(id, unit->BaseAttrID());
}

// Returns true only for a mercenary that is newly counted. A full tribe limit shuts out new
// tribes, while those already entered go on up to their own limit. Entries for npcs sit in the
// same dictionary and use up its size as well.
bool SkillActionTriggerControl::CountMercenary(const Obj_Mercenary& objMercenary) {
    SkillTargetData* tribe = m_SkillTriggerTargetDic.Find(objMercenary.OwnerTribeObjID());
    if (!tribe) {
        if (!HasRoom(m_SkillTriggerTargetDic.Size(), m_TabSkillSum->MaxTriggerTribeCount))
            return false;
        tribe = &m_SkillTriggerTargetDic.Add(objMercenary.OwnerTribeObjID());
    } else if (!HasRoom(tribe->MerObjIDList.size(), m_TabSkillSum->MaxTriggerMerCount)) {
        return false;
    }
    const size_t count = tribe->MerObjIDList.size();
    Utils::AddOnce(tribe->MerObjIDList, objMercenary.ObjID());
    // The list grows only if the id was not in it, so comparing sizes tells a new mercenary from a
    // repeated one.
    return tribe->MerObjIDList.size() > count;
}

void SkillActionTriggerControl::ProcessNormalTriggerMerSkill(SkillAction& skillAction,
                                                             const std::vector<int32_t>& touched) {
    for (int32_t id : touched) {
        const Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(id);
        // CountMercenary stays last in the condition because it records the mercenary, which must
        // not happen once the skill has ended.
        if (!mercenary || !skillAction.IsValid() || !CountMercenary(*mercenary))
            continue;
        ++m_nTriggerMerCount;
        skillAction.OnSkillByTriggerObjMer(id);
    }
}

// The first touch counts for the band: the one touched, then those ahead of the unit that are closest to it.
void SkillActionTriggerControl::ProcessAllTriggerMerSkill(SkillAction& skillAction,
                                                          const Obj_Character& selfObj, int32_t touchedId) {
    const Obj_Mercenary* touched = ObjManager::Instance().Find<Obj_Mercenary>(touchedId);
    const Obj_Tribe* tribe = touched ? touched->GetOwnerTribeObj() : nullptr;
    // The total is nonzero after the first band, so a later touch does nothing until Init.
    if (!tribe || m_nTriggerMerCount != 0)
        return;
    struct Near {
        MyFactor distance;
        size_t place; // in the band, which decides between equal distances
        int32_t id;
    };
    Scratch<std::vector<Near>> others;
    const MyFactor width = BandWidth(selfObj);
    for (int32_t id : tribe->MercenaryIDList()) {
        const Obj_Mercenary* other = ObjManager::Instance().Find<Obj_Mercenary>(id);
        // The touched mercenary is left out here because it goes in first below, even if it stands
        // outside the rectangle.
        if (other && id != touchedId &&
            Utils::CalculateIsTargetInRecangle(selfObj.Position(), selfObj.Forward(), other->Position(),
                                               width, BAND_LENGTH))
            others->push_back(
                {Utils::GetDistance(selfObj.Position(), other->Position()), others->size(), id});
    }
    if (!HasRoom(others->size(), m_TabSkillSum->MaxTriggerMerCount)) {
        // std::sort does not keep the order of equals, so place settles ties and the same band
        // yields the same choice on each run.
        std::sort(others->begin(), others->end(), [](const Near& a, const Near& b) {
            return a.distance == b.distance ? a.place < b.place : a.distance < b.distance;
        });
        // One place is kept for the touched mercenary: with a limit of 5 and 8 others in reach,
        // the 4 closest stay and 5 are hit. The lower bound of 0 keeps the size from going
        // negative.
        others->resize(static_cast<size_t>(std::max(m_TabSkillSum->MaxTriggerMerCount - 1, 0)));
    }
    Scratch<std::vector<int32_t>> hit;
    hit->push_back(touchedId);
    for (const Near& other : others)
        hit->push_back(other.id);
    // Raised before the callback, so a touch processed from within it finds the band already
    // counted. The band is not entered in m_SkillTriggerTargetDic.
    m_nTriggerMerCount += static_cast<int32_t>(hit->size());
    skillAction.OnSkillByTriggerObjMerList(*hit);
}

void SkillActionTriggerControl::ProcessTriggerNpcSkill(SkillAction& skillAction,
                                                       const std::vector<int32_t>& touched) {
    for (int32_t id : touched) {
        const Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(id);
        if (!npc || !skillAction.IsValid() || m_SkillTriggerTargetDic.Find(id))
            continue;
        // The npc's own id serves as the key, so it triggers once until Init. It is entered before
        // the callback, and no limit from the row is applied to npcs here.
        m_SkillTriggerTargetDic.Add(id).NpcObjIDList.push_back(id);
        skillAction.OnSkillByTriggerObjNpc(id, npc->BaseAttrID());
    }
}

} // namespace client
