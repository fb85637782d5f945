// How summoned units fly and aim, and what they summon themselves.
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/skill/skill_action_summoned.h"
#include "battle/skills/skill/skill_tool.h"
#include "battle/world/obj_helper.h"
#include "battle/world/path_finding_helper.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

namespace client {

namespace {

// The angle handed to GetClosetTribe: a whole circle, so the unit's facing rules out no tribe.
constexpr MyFactor FULL_TURN = MyFactor::one * 360;

} // namespace

void SkillAction_Summoned::Lift() {
    // TargetId is whatever the last step left in m_OperateSkillData. StartMoveTrail overwrites it,
    // so Lift can get another target before that call than after it.
    Unit().OnBeReadySummoned(m_OperateSkillData.TargetId);
}

// Settles the target, then flies. With bIsNeedCalculateTarget the entries are tried in order: a
// mercenary replaces the id passed in, an NPC is taken only while the id is negative, and the
// first positive id ends the search. From -1, an entry with no mercenary but NPC 57 gives 57. From
// 40, an entry with mercenary 12 gives 12, and one without a mercenary keeps 40. With no entries
// the id stays as passed.
void SkillAction_Summoned::StartMoveTrail(int32_t nMoveTrailId, bool bIsNeedCalculateTarget,
                                          bool bIsNeedColliderAlongTerrain, int32_t nTargetObjId) {
    if (bIsNeedCalculateTarget) {
        CalculateTargets(SkillTool::TARGET_TRIBE | SkillTool::TARGET_NPC);
        for (const SkillTargetData& target : m_SkillCalTargetDic) {
            if (!target.MerObjIDList.empty())
                nTargetObjId = target.MerObjIDList.front();
            if (nTargetObjId < 0 && !target.NpcObjIDList.empty())
                nTargetObjId = target.NpcObjIDList.front();
            if (nTargetObjId > 0)
                break;
        }
    }
    m_OperateSkillData.TargetId = nTargetObjId;
    Unit().StartMoveTrail(nMoveTrailId, m_OperateSkillData, bIsNeedColliderAlongTerrain, MoveOverDelegate());
}

void SkillAction_Summoned::StartMoveTrailToOwner(int32_t nMoveTrailId, bool bIsNeedColliderAlongTerrain) {
    // Works on a copy, so flying home leaves the skill's own target in place for later actions.
    OperateSkillData data = m_OperateSkillData;
    data.TargetId = Unit().OwnerTribeObjID();
    Unit().StartMoveTrail(nMoveTrailId, data, bIsNeedColliderAlongTerrain, MoveOverDelegate());
}

// For a friend, the one with the lowest health share is asked for, and ignoreCanNotAimByAI plays
// no part. For an enemy, a tribe wins even over a nearer NPC, as NPCs are looked up only when no
// tribe was found. The result can be null.
Obj_Character* SkillAction_Summoned::FindTarget(bool bEnemy, MyFactor findRange, bool ignoreCanNotAimByAI) {
    const MyInt3 position = Unit().Position();
    if (!bEnemy)
        return ObjHelper::GetMinHPPercentFriendTribe(&Unit(), findRange, false);
    if (Obj_Tribe* tribe = ObjHelper::GetClosetTribe(TargetType::ENEMY, &Unit(), position, findRange,
                                                     Unit().Forward(), FULL_TURN, false))
        return tribe;
    Scratch<std::vector<Obj_Npc*>> npcs;
    ObjHelper::GetTargetNpcInCircle(position, findRange, ignoreCanNotAimByAI, *npcs);
    Obj_Npc* closest = nullptr;
    MyFactor least = MyFactor::zero;
    for (Obj_Npc* npc : npcs) {
        const MyFactor distance = Utils::GetHorizontalDistance(npc->Position(), position);
        // The first living NPC is accepted at whatever distance because closest is still null, so
        // the starting zero in least is not compared. After that only a strictly smaller distance
        // wins: with 5, 3 and 3 the second is kept.
        if (npc->IsDie() || (closest && distance >= least))
            continue;
        closest = npc;
        least = distance;
    }
    return closest;
}

void SkillAction_Summoned::FindTargetToAssignSkillDir(bool bEnemy, MyFactor findRange,
                                                      bool ignoreCanNotAimByAI) {
    const Obj_Character* target = FindTarget(bEnemy, findRange, ignoreCanNotAimByAI);
    if (!target) {
        // A distance of -1 marks that nobody was found, as a real one cannot be negative. SkillDir
        // keeps its former value, so check the distance before relying on the direction.
        m_OperateSkillData.SkillDistanceParam = MyFactor::one * -1;
        return;
    }
    MyInt3 toTarget = target->Position() - Unit().Position();
    m_OperateSkillData.SkillDistanceParam = toTarget.factorMagnitude();
    m_OperateSkillData.SkillDir = toTarget.Normalize();
}

void SkillAction_Summoned::FaceToRandomDir() {
    Unit().FaceToDir(Utils::GetRandomMyInt3PosExpectOrigin(), false);
}

void SkillAction_Summoned::SetRandomDirAndDistance(MyFactor fMinDistance, MyFactor fMaxDistance) {
    m_OperateSkillData.SkillDir = Utils::GetRandomMyInt3PosExpectOrigin();
    SetRandomDistance(fMinDistance, fMaxDistance);
}

void SkillAction_Summoned::SetRandomDistance(MyFactor fMinDistance, MyFactor fMaxDistance) {
    m_OperateSkillData.SkillDistanceParam =
        Singleton<SeedRandom>::GetInstance()->Range(fMinDistance, fMaxDistance);
}

void SkillAction_Summoned::SetPosAndScaleWithTribeObj(int32_t nMerObjID, MyFactor /*fNormalScale*/) {
    const Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(nMerObjID);
    if (mercenary && mercenary->OwnerPlayer())
        Unit().MoveTo(mercenary->ObjID(), mercenary->GetObjType(), nullptr);
}

void SkillAction_Summoned::ChangeSkillDir(MyFactor angle) {
    // Turns from the present SkillDir, so calls add up: 30 and then 30 again ends about where a
    // single 60 would.
    m_OperateSkillData.SkillDir = m_OperateSkillData.SkillDir.RotateY(angle, true);
}

void SkillAction_Summoned::SetOnGround() {
    Unit().SetPosition(PathFindingHelper::GetGroundPosition(Unit().Position()));
}

void SkillAction_Summoned::OnBindTransToTargetObjPoint(int32_t nTargetObjId, int32_t nTargetModelPointId,
                                                       float fPosX, float fPosY, float fPosZ, float fRotX,
                                                       float fRotY, float fRotZ, float fScale) {
    Unit().BindTransToTargetObj(nTargetObjId, nTargetModelPointId, {fPosX, fPosY, fPosZ},
                                {fRotX, fRotY, fRotZ}, fScale);
}

void SkillAction_Summoned::ScriptAdsorbSummonObj(int32_t nMoveTrailId) {
    CalculateTargets(SkillTool::TARGET_SUMMONED);
    const Scratch<SkillTargetDic> targets(m_SkillCalTargetDic); // a trail can end at once
    // The objects fly to this unit and report their end to this skill, so three objects can bring
    // three reports. Ids that lead to no summoned object are passed over.
    for (const SkillTargetData& target : targets)
        if (Obj_Summoned* summoned = ObjManager::Instance().Find<Obj_Summoned>(target.CharacterId))
            summoned->StartMoveTrailToTarget(nMoveTrailId, Unit().ObjID(), MoveOverDelegate());
}

int32_t SkillAction_Summoned::CreateSummonObj(int32_t nSummonBaseAttrId) {
    const Obj_Summoned& unit = Unit();
    // The new object is bound to this unit, yet carries the tribe that owns the unit. It gets the
    // slot m_nSumSlotType, which DisappearSummonObj and UnSummonSummonedObj use to pick what they
    // remove.
    return CombatUtil::CreateBindSummoned(nSummonBaseAttrId,
                                          {.ObjId = unit.ObjID(),
                                           .TribeObjId = unit.OwnerTribeObjID(),
                                           .TribeGuid = unit.OwnerTribeGuid(),
                                           .ForceType = m_nForceType,
                                           .TeamType = m_nTeamType},
                                          ObjPlace::At(unit.Position(), unit.Forward()), m_nSumSlotType);
}

void SkillAction_Summoned::CreateSummonObjInRange(int32_t nSummonBaseAttrId, int32_t nCount,
                                                  MyFactor fMinRange, MyFactor fMaxRange) {
    CreateSummonedObjsInRange(nSummonBaseAttrId, nCount, fMinRange, fMaxRange, -1);
}

void SkillAction_Summoned::CreateSummonObjWithArrange(int32_t nSummonBaseAttrId, int32_t count,
                                                      int32_t interval) {
    Scratch<std::vector<int32_t>> ids;
    // The objects all start on the unit's own spot; they are arranged only once the whole list of
    // ids is known. A count of zero or less creates none.
    for (int32_t i = 0; i < count; ++i)
        ids->push_back(CreateSummonObj(nSummonBaseAttrId));
    Obj_Summoned::ArrageSummondsShape(MyFactor(static_cast<float>(interval)), *ids);
}

void SkillAction_Summoned::DisappearSummonObj() {
    // The loop runs over a copy, so a Release that changes the unit's own list cannot upset it.
    // The slot is emptied only afterwards.
    const Scratch<std::vector<Obj_Summoned*>> list(Unit().GetSummonedObjList(m_nSumSlotType));
    for (Obj_Summoned* summoned : list)
        summoned->Release();
    Unit().RemoveSummonedObjBySlotType(m_nSumSlotType);
}

void SkillAction_Summoned::CreateResHeapObj(int32_t nHeapResBaseId) {
    const Obj_Summoned& unit = Unit();
    CombatUtil::CreateSceneResHeap(nHeapResBaseId, ObjPlace::OnGround(unit.Position(), unit.Forward()),
                                   ObjOwner::Of(unit));
}

void SkillAction_Summoned::CreateGrassObj(int32_t nGrassBaseId) {
    // Positions count in thousandths: an x of 2500 is passed as 2.5. Height is not passed on.
    CombatUtil::CreateGrass(nGrassBaseId, MyFactor(Unit().Position().x, 1000),
                            MyFactor(Unit().Position().z, 1000));
}

void SkillAction_Summoned::ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId) {
    LaunchSummonedObjs(true, bCalculateRandomPosInCircle, bCalculateTargetId, true);
}

void SkillAction_Summoned::UnSummonSummonedObj() {
    Unit().RemoveSummonedObj(false, UnsummonType::UT_LUA, m_nSumSlotType, false);
}

void SkillAction_Summoned::BreakChildSumBind() {
    // Takes the DEFAULT slot whatever slot this skill uses, unlike UnSummonSummonedObj, and gives
    // a broken skill as the reason.
    Unit().RemoveSummonedObj(false, UnsummonType::UT_BREAK_SKILL_ACTIVATE, SummonSlotType::DEFAULT, false);
}

} // namespace client
