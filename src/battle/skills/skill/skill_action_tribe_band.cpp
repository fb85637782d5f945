// What a tribe's skills do with its mercenaries.
#include "battle/ai/ai_logic_mercenary.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/mercenary_walk.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_logic_mercenary.h"
#include "battle/skills/skill/skill_tool.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

namespace client {

// The base call turns the skill's owner whatever the flag says. With bIsAll the following
// mercenaries turn too, and since they get a direction and not a point, they stand parallel to one
// another.
void SkillAction_Tribe::FaceToSkillDir(bool bIsAll) {
    SkillAction::FaceToSkillDir();
    if (!bIsAll)
        return;
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->FaceToDir(m_OperateSkillData.SkillDir, false);
}

// Uses the tribe's present Forward and not SkillDir, and leaves the tribe itself unturned, so the
// result depends on which way the tribe already looks when this runs.
void SkillAction_Tribe::MersFaceToTribeForward() {
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->FaceToDir(Tribe().Forward(), false);
}

void SkillAction_Tribe::MersFaceToOneTargetPos() {
    SkillAction::FaceToSkillDir();
    // The same offset is added to each mercenary's own position, so they look along parallel lines
    // and do not converge. With an offset of (5, 0, 0), one at (2, 0, 3) looks at (7, 0, 3) and
    // one at (2, 0, 9) at (7, 0, 9).
    const MyInt3 ahead = m_OperateSkillData.SkillDir * m_OperateSkillData.SkillDistanceParam;
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->FaceTo(mercenary->Position() + ahead);
}

// Away from a point behind the tribe.
void SkillAction_Tribe::MersFaceBackToOneTargetPos(MyFactor fBackDistance) {
    SkillAction::FaceToSkillDir();
    // Forward is read after the base turn. With the tribe at (0, 0, 0), Forward (0, 0, 1) and a
    // distance of 4, the point is (0, 0, -4), so a mercenary at (3, 0, 0) faces (3, 0, 4). The
    // band fans out, and a larger distance brings it closer to parallel.
    const MyInt3 backPoint = Tribe().Position() - Tribe().Forward() * fBackDistance;
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->FaceToDir(mercenary->Position() - backPoint, false);
}

// Each ends up facing its last draw, but every draw counts.
void SkillAction_Tribe::MersFaceToRandomTargetID() {
    SkillAction::FaceToSkillDir();
    CalculateTargets(SkillTool::TARGET_TRIBE | SkillTool::TARGET_NPC);
    // The lists read here hold mercenary ids, so an entry without them costs no draws. An entry
    // with 3 ids and 4 followers takes 3 * 4 = 12 draws from the shared generator. Leaving out the
    // outer count loop would change what later users of the generator get.
    for (const SkillTargetData& target : m_SkillCalTargetDic) {
        const auto count = static_cast<int32_t>(target.MerObjIDList.size());
        for (int32_t i = 0; i < count; ++i) {
            for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe())) {
                const int32_t drawn = Singleton<SeedRandom>::GetInstance()->Range(0, count);
                const int32_t enemyId = target.MerObjIDList[static_cast<size_t>(drawn)];
                // The draw has been spent by now, so an id that no longer resolves merely leaves
                // the mercenary facing as before.
                if (const Obj* enemy = ObjManager::Instance().Find<Obj_Mercenary>(enemyId))
                    mercenary->FaceTo(enemy->Position());
            }
        }
    }
}

void SkillAction_Tribe::MersFaceToCloseTargetID() {
    SkillAction::FaceToSkillDir();
    CalculateTargets(SkillTool::TARGET_TRIBE | SkillTool::TARGET_NPC);
    if (m_SkillCalTargetDic.IsEmpty())
        return;
    // Starts as the tribe's aim position, which is what the mercenaries face when none of the ids
    // in the targets resolves to an object.
    MyInt3 closest = SkillTool::CalculateAimTargetPos(m_OperateSkillData, Tribe().Position(), false);
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe())) {
        // A negative best means that nothing has been measured yet, so the first enemy found is
        // taken at any distance. The strict comparison then keeps the earlier of two equals:
        // distances 7, 4, 4 end with the first 4.
        MyFactor best = MyFactor::one * -1;
        for (const SkillTargetData& target : m_SkillCalTargetDic) {
            for (int32_t id : target.MerObjIDList) {
                const Obj* enemy = ObjManager::Instance().Find<Obj_Mercenary>(id);
                if (!enemy)
                    continue;
                const MyFactor distance =
                    Utils::GetHorizontalDistance(mercenary->Position(), enemy->Position());
                if (best < 0 || distance < best) {
                    best = distance;
                    closest = enemy->Position();
                }
            }
        }
        mercenary->FaceTo(closest);
    }
}

void SkillAction_Tribe::MersFaceToRandomTargetPos() {
    SkillAction::FaceToSkillDir();
    // The aim position is computed inside the loop, once for each mercenary, so they need not
    // share one point. Computing it once before the loop would also change how often the
    // calculation runs.
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->FaceTo(SkillTool::CalculateAimTargetPos(m_OperateSkillData, Tribe().Position(), true));
}

void SkillAction_Tribe::MersFaceToCenterPos() {
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->FaceTo(Tribe().Position());
}

void SkillAction_Tribe::MersFaceWithAI() {
    // No direction is given here: the mercenary's own AI is triggered and decides what follows.
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->GetAIMercenary()->TriggerAbsorbedAI();
}

void SkillAction_Tribe::MersMoveShapeLine(MyFactor fUnitDistance) {
    Tribe().ChangeMersPositionByOtherShape(TribeShapeType::LINE, fUnitDistance);
}

void SkillAction_Tribe::MersChangeToShapeNormal() {
    Tribe().ChangeMersPositionByNormalShape();
}

// A mercenary uses a skill of its own where the tribe aims this one.
OperateSkillData SkillAction_Tribe::DataFor(const Obj_Mercenary& mercenary, int32_t skillId,
                                            bool bIsCalculateRandomTargetPos, bool bChangeSkillDir) const {
    // Both positions go in, the tribe's and the mercenary's own, next to the data of the tribe's
    // skill. PrepareMercenarySkill and ActivateAllMercenarySkill pass false for both flags, while
    // UseOneRandomMercenarySkill forwards its caller's choice and passes true for the direction.
    return SkillTool::CreateOperateSkillData(mercenary, m_OperateSkillData, Tribe().Position(), skillId,
                                             mercenary.Position(), bIsCalculateRandomTargetPos,
                                             bChangeSkillDir);
}

void SkillAction_Tribe::PrepareMercenarySkill(int32_t nMerSkillIndex, int32_t nCount) {
    // Walks a copy of the ids, so the loop does not depend on the tribe's list staying unchanged
    // while skills are prepared.
    const Scratch<std::vector<int32_t>> ids(Tribe().MercenaryIDList());
    // nCount limits the places looked at, not the skills prepared. With nCount 3 and the second
    // mercenary not under tribe control, two are prepared and the fourth is not tried. Zero or
    // less prepares none.
    for (int32_t i = 0; i < nCount && i < static_cast<int32_t>(ids->size()); ++i) {
        const Obj_Mercenary* mercenary =
            ObjManager::Instance().Find<Obj_Mercenary>((*ids)[static_cast<size_t>(i)]);
        if (!mercenary || !mercenary->IsOnValidTribeCtrledState())
            continue;
        if (SkillLogic_Mercenary* skills = mercenary->ObjSkillLogic())
            skills->PrepareSkill(
                DataFor(*mercenary, skills->GetSkillIdByIndex(nMerSkillIndex), false, false));
    }
}

void SkillAction_Tribe::ActivateAllMercenarySkill() {
    for (const Obj_Mercenary* mercenary : MercenaryWalk(Tribe(), &Obj_Mercenary::IsOnValidSkillState)) {
        SkillLogic_Mercenary* skills = mercenary->ObjSkillLogic();
        // Relies on an earlier preparation, such as PrepareMercenarySkill: the skill id comes from
        // the prepared action, and a mercenary without one is passed over.
        if (const SkillAction* prepared = skills ? skills->GetPrepareSkillAction() : nullptr)
            skills->UseSkill(DataFor(*mercenary, prepared->SkillId(), false, false));
    }
}

void SkillAction_Tribe::UseOneRandomMercenarySkill(bool bIsCalculateRandomTargetPos, int32_t nMerSkillIndex) {
    int32_t drawn = Singleton<SeedRandom>::GetInstance()->Range(0, Tribe().GetValidCalTargetMercenaryCount());
    for (const Obj_Mercenary* mercenary : FollowingMercenaries(Tribe())) {
        // Counts the draw down along the walk: a draw of 2 passes over two mercenaries and uses
        // the third. If the walk ends before the draw is used up, no skill is used.
        if (drawn-- > 0)
            continue;
        SkillLogic_Mercenary* skills = mercenary->ObjSkillLogic();
        const int32_t skillId = skills ? skills->GetSkillIdByIndex(nMerSkillIndex) : -1;
        // Its draws count also for a mercenary that has no skill.
        const OperateSkillData data = DataFor(*mercenary, skillId, bIsCalculateRandomTargetPos, true);
        if (skills)
            skills->UseSkill(data);
        return;
    }
}

// Throws the last mercenary, for the hit points of one.
void SkillAction_Tribe::CastOneMercenary(int32_t trailId, int32_t animId) {
    Obj_Tribe& tribe = Tribe();
    const int32_t hp = tribe.GetAttrValue(AttrType::HP, AttrDataType::TOTAL).Value();
    const int32_t merHp = tribe.ObjAttrLogic()->MerHp();
    // The tribe must keep at least one hit point after paying. With merHp 100, a tribe of 100 is
    // refused, while one of 250 goes on and ends at 150.
    if (hp - merHp < 1)
        return;
    Obj_Mercenary* mercenary = nullptr;
    // The walk goes to its end and a dead mercenary leaves the earlier pick in place, so the last
    // living one remains. If none lives, the method returns before any hit points are paid.
    for (Obj_Mercenary* each : MercenaryWalk(tribe))
        mercenary = each->IsDie() ? mercenary : each;
    if (!mercenary)
        return;
    mercenary->StayPut();
    mercenary->FaceToDir(m_OperateSkillData.SkillDir, false);
    mercenary->StartMoveTrail(trailId, m_OperateSkillData, true, MoveOverDelegate());
    mercenary->PlayAnimation(animId);
    // The count is taken from the id list as it stands after the throw has started, and is written
    // before the hit points change.
    tribe.SetAttrValue(AttrType::MERCOUNT, static_cast<int32_t>(tribe.MercenaryIDList().size()),
                       AttrDataType::TOTAL, true);
    HpChange change;
    change.KillerTribeObjId = tribe.ObjID();
    change.IsLeave = true;
    // Subtracts from the value read at the start, so a change of hit points made by the calls in
    // between would be overwritten. The tribe itself is named as the killer.
    tribe.ObjAttrLogic()->UpdateHp(hp - merHp, change);
}

} // namespace client
