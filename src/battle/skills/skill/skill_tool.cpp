/*
 * Turns rows of the skill tables into the data of one use of a skill: its direction, distances,
 * radius and target. The overloads of CreateOperateSkillData take their reach from ReachOf, which
 * picks the table by the kind of character. The one for a fired skill starts from a copy of the
 * firing skill's data and asks CalculateAimTargetPos where that one was aimed. The distance
 * getters take a null row as zero and serve both the search for an automatic target and the check
 * whether a position is covered. Nothing is kept here between calls.
 */
#include "battle/skills/skill/skill_tool.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_skill_npc.h"
#include "config/tables/tab_skill_sum.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"
#include "core/math/int_math.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

namespace client::SkillTool {

namespace {

// The height goes before normalizing, so a slope can't shorten the horizontal part: (3, 4, 0) ends
// up pointing along x at full length.
MyInt3 Flat(MyInt3 direction) {
    return MyInt3(direction.x, 0, direction.z).Normalize();
}

// Half the width of the ring between the two ranges. With 2 and 6 it is 2, which around the middle
// distance of 4 from AimDistance covers exactly 2 to 6.
MyFactor DamageRadius(const Tab_SkillTribeStage& row) {
    return (MyFactor(row.MaxDamageRange) - MyFactor(row.MinDamageRange)) / 2;
}

// ReachOf fills this by position, so the order of the members matters. The defaults stand for a
// missing row.
struct Reach {
    MyFactor aim = MyFactor::zero;
    MyFactor radius = MyFactor::zero;
    bool isUnlimited = false; // it can be aimed at any target, however far
};

Reach ReachOf(const Obj_Character& objChar, int32_t skillId) {
    if (const auto* tribe = ObjCast<Obj_Tribe>(&objChar)) {
        // A tribe's distances depend on the stage its skill is in, so the id alone doesn't decide
        // the row.
        if (const Tab_SkillTribeStage* row = tribe->GetCurSkillStageById(skillId))
            return {GetSkillMaxOperateDistance(row), DamageRadius(*row)};
    } else if (ObjCast<Obj_Summoned>(&objChar)) {
        if (const Tab_SkillSum* row = TableManager::GetSkillSumByID(skillId, 0))
            return {MyFactor::zero, MyFactor(row->DamageRange), true};
    } else if (ObjCast<Obj_Npc>(&objChar)) {
        // The single value lands in `aim`: an NPC's range limits how far it aims, and its radius
        // stays zero.
        if (const Tab_SkillNpc* row = TableManager::GetSkillNpcByID(skillId, 0))
            return {MyFactor(row->DamageRange)};
    }
    return {};
}

// For uses with a direction but no target position. Both distances become the full aim distance.
// `isUnlimited` isn't looked at, so a summoned unit gets zero for both.
OperateSkillData DataAlong(const Obj_Character& objChar, int32_t skillId, MyInt3 direction) {
    OperateSkillData data;
    data.SkillId = skillId;
    // Without a direction the use goes straight ahead.
    data.SkillDir = direction == MyInt3::zero ? objChar.Forward() : direction;
    const Reach reach = ReachOf(objChar, skillId);
    data.MaxOperateDistance = data.SkillDistanceParam = reach.aim;
    data.SkillDamageRadius = reach.radius;
    return data;
}

// Whether the use is aimed at the edge of what it reaches, or at its middle.
bool IsMeasuredByMiddle(const Tab_SkillTribeStage& row) {
    return row.SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_CIRCLE_IN_CIRCLE) ||
           row.SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_SINGLE_CIRCLE);
}
// A range type in neither of the two groups gets an aim distance of zero.
bool IsMeasuredByEdge(const Tab_SkillTribeStage& row) {
    return row.SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_SECTOR_IN_CIRCLE) ||
           row.SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_RECTANGLE_IN_CIRCLE);
}

// `edge` picks the border of the ring for sectors and rectangles: the farther one for the operate
// distance, the nearer one for the indicator. Circles ignore it, so both getters agree on them.
// With ranges 2 and 6 a circle gives 4 twice, a sector gives 6 and 2.
MyFactor AimDistance(const Tab_SkillTribeStage* row, float Tab_SkillTribeStage::* edge) {
    if (row && IsMeasuredByMiddle(*row))
        return MyFactor((row->MinDamageRange + row->MaxDamageRange) * 0.5f);
    return row && IsMeasuredByEdge(*row) ? MyFactor(row->*edge) : MyFactor::zero;
}

} // namespace

// A tribe aims along the ground, so the direction is flattened, while the overload by skill id
// keeps its vertical part.
OperateSkillData CreateOperateSkillData(const Obj_Tribe& objTribe, SkillIndex skillIndex, MyInt3 skillDir) {
    const SkillLogic_Tribe* skills = objTribe.ObjSkillLogic();
    OperateSkillData data =
        DataAlong(objTribe, skills ? skills->GetSkillIdByIndex(skillIndex) : -1, Flat(skillDir));
    data.OpSkillIndex = skillIndex;
    return data;
}

OperateSkillData CreateOperateSkillData(const Obj_Character& objChar, int32_t skillId, MyInt3 skillDir) {
    return DataAlong(objChar, skillId, skillDir.Normalize());
}

OperateSkillData CreateOperateSkillData(const Obj_Character& objChar, int32_t skillId, int32_t targetId,
                                        MyInt3 targetPos, MyInt3 originPos) {
    OperateSkillData data;
    data.SkillId = skillId;
    data.TargetId = targetId;
    // Unlike DataAlong, this doesn't fall back on the character's forward when both positions are
    // the same.
    data.SkillDir = Flat(targetPos - originPos);
    const Reach reach = ReachOf(objChar, skillId);
    const MyFactor distance = Utils::GetHorizontalDistance(targetPos, originPos);
    // Without a limit the distance itself becomes the limit, and the minimum below leaves it
    // alone. Otherwise a target 8 away with an aim distance of 5 gives a use of 5 towards it, and
    // one 3 away a use of 3.
    data.MaxOperateDistance = reach.isUnlimited ? distance : reach.aim;
    data.SkillDistanceParam = IntMath::Min(data.MaxOperateDistance, distance);
    data.SkillDamageRadius = reach.radius;
    return data;
}

OperateSkillData CreateOperateSkillData(const Obj_Character& objChar,
                                        const OperateSkillData& baseOriginSkillData, MyInt3 baseOriginPos,
                                        int32_t subSkillId, MyInt3 subOriginPos,
                                        bool bCalculateRandomPosInCircle, bool bChangeSkillDir) {
    // What isn't overwritten carries over: without `bChangeSkillDir` that includes the target, the
    // direction and the distance.
    OperateSkillData data = baseOriginSkillData;
    data.SkillId = subSkillId;
    data.MaxOperateDistance = MyFactor::zero;
    data.SkillDamageRadius = ReachOf(objChar, subSkillId).radius;
    if (bChangeSkillDir) {
        // Reads the firing skill's data and not the copy, whose operate distance has just been set
        // to zero and would leave nothing to scatter over.
        const MyInt3 aim =
            CalculateAimTargetPos(baseOriginSkillData, baseOriginPos, bCalculateRandomPosInCircle);
        // The skill now flies to a place, so the copied target must not stay.
        data.TargetId = -1;
        data.SkillDir = Flat(aim - subOriginPos);
        data.SkillDistanceParam = Utils::GetHorizontalDistance(aim, subOriginPos);
    }
    return data;
}

MyInt3 CalculateAimTargetPos(const OperateSkillData& baseOriginSkillData, MyInt3 baseOriginPos,
                             bool bIsCalculateRandomPosInCircle) {
    const MyInt3 aim = baseOriginPos + baseOriginSkillData.SkillDir * baseOriginSkillData.SkillDistanceParam;
    if (!bIsCalculateRandomPosInCircle)
        return aim;
    const MyInt2 direction = Utils::GetRandomMyInt2PosExpectOrigin();
    const MyFactor share = Singleton<SeedRandom>::GetInstance()->Range(MyFactor::zero, MyFactor::one);
    // The share scales the offset linearly, so scattered points crowd towards the aim. An operate
    // distance of zero, as fired skills have, leaves the aim where it is.
    const MyInt2 offset = direction * share * baseOriginSkillData.MaxOperateDistance;
    return aim + MyInt3(offset.x, 0, offset.y);
}

int32_t GetSkillAutoSelectTargetObjId(const Obj_Tribe& objTribe, int32_t skillId) {
    const Tab_SkillTribeStage* stage = objTribe.GetCurSkillStageById(skillId);
    const Tab_SkillTribeBase* row = TableManager::GetSkillTribeBaseByID(skillId, 0);
    if (!stage || !row)
        return -1;
    const auto type = static_cast<TargetType>(row->TargetType);
    if (type != TargetType::ENEMY && type != TargetType::FRIEND)
        return -1;
    const MyFactor normal = GetNormalAutoLockTargetAimDistance(stage);
    const MyFactor max = GetMaxAutoLockTargetAimDistace(stage);
    const MyFactor angle = GlobalConfig::TribeAutoAttackAngle();
    // Tribes come first: an NPC isn't considered while a tribe qualifies, even if the NPC is
    // nearer.
    if (const Obj_Tribe* target = ObjHelper::GetClosetAimTribe(type, &objTribe, normal, max, angle))
        return target->ObjID();
    // NPCs are a fallback for skills against enemies, and just for those whose row allows it.
    if (type == TargetType::FRIEND || !row->IsSimpleTypeLockNpc)
        return -1;
    const Obj_Npc* npc =
        ObjHelper::GetClosetAimEnemyNpc(objTribe.Position(), objTribe.Forward(), normal, max, angle, true);
    return npc ? npc->ObjID() : -1;
}

const Tab_SkillTribeStage* GetStage(int32_t skillId, int32_t stage) {
    // The base row lists the ids of its stage rows, so `stage` is a position in that list and not
    // an id.
    const Tab_SkillTribeBase* row = TableManager::GetSkillTribeBaseByID(skillId, 0);
    return row ? TableManager::GetSkillTribeStageByID(row->GetSkillExStagebyIndex(stage), 0) : nullptr;
}

MyFactor GetSkillMaxDamageDistance(const Tab_SkillTribeStage* tabSkillTribeStage) {
    return tabSkillTribeStage ? MyFactor(tabSkillTribeStage->MaxDamageRange) : MyFactor::zero;
}

MyFactor GetSkillMinDamageDistance(const Tab_SkillTribeStage* tabSkillTribeStage) {
    return tabSkillTribeStage ? MyFactor(tabSkillTribeStage->MinDamageRange) : MyFactor::zero;
}

MyFactor GetSkillMaxOperateDistance(const Tab_SkillTribeStage* tabSkillTribeStage) {
    return AimDistance(tabSkillTribeStage, &Tab_SkillTribeStage::MaxDamageRange);
}

MyFactor GetSkillIndicatorAimDistance(const Tab_SkillTribeStage* tabSkillTribeStage) {
    return AimDistance(tabSkillTribeStage, &Tab_SkillTribeStage::MinDamageRange);
}

MyFactor GetNormalAutoLockTargetAimDistance(const Tab_SkillTribeStage* tabSkillTribeStage) {
    return tabSkillTribeStage ? MyFactor(tabSkillTribeStage->NormalAutoAimDistance) : MyFactor::zero;
}

MyFactor GetMaxAutoLockTargetAimDistace(const Tab_SkillTribeStage* tabSkillTribeStage) {
    return tabSkillTribeStage ? MyFactor(tabSkillTribeStage->MaxAutoAimDistance) : MyFactor::zero;
}

// Both ends count as covered: with ranges 2 and 6, distances of 2 and 6 pass. A null row makes
// both ranges zero, so just a distance of zero passes.
bool CheckCanSkillCoverPos(const Tab_SkillTribeStage* tabSkillTribeStage, MyInt3 selfPos, MyInt3 targetPos,
                           MyFactor& minDistance, MyFactor& maxDistance, MyFactor& distance) {
    minDistance = GetSkillMinDamageDistance(tabSkillTribeStage);
    distance = Utils::GetHorizontalDistance(selfPos, targetPos);
    if (minDistance > 0 && distance < minDistance)
        return false;
    maxDistance = GetSkillMaxDamageDistance(tabSkillTribeStage);
    return distance <= maxDistance;
}

// A missing row counts as aiming forward.
bool IsSkillAimForward(const Tab_SkillTribeBase* tabSkillTribeBase) {
    return !tabSkillTribeBase || tabSkillTribeBase->AimForward;
}

} // namespace client::SkillTool
