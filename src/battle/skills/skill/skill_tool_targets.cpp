// Whom skills hit.
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/skill/skill_tool.h"
#include "battle/world/obj_helper.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"

#include <algorithm>

namespace client::SkillTool {

namespace {

// The distance is measured once while gathering, so that sorting doesn't work it out again for
// each comparison.
struct NearMercenary {
    MyFactor distance;
    size_t position; // among those gathered, which decides between equal distances
    Obj_Mercenary* mercenary;
};

// Expects the nearest first, since room is given in that order. With room for 1 tribe and 2
// mercenaries, the sequence A1, B1, A2, A3 yields A with A1 and A2: B1 finds no room for a second
// tribe, and A3 none within A.
void AssignTribeTargetDic(const std::vector<NearMercenary>& mercenaries, const Obj_Character& selfObj,
                          int32_t maxCalcTribeCount, int32_t maxCalcMerCount, SkillTargetDic& targetDic) {
    for (const NearMercenary& near : mercenaries) {
        const int32_t id = near.mercenary->ObjID();
        // One without an owner has no tribe to be listed under. It takes no room in either limit
        // and is dealt with on the spot.
        if (!near.mercenary->OwnerPlayer()) {
            TryKillMerOutTeam(*near.mercenary, selfObj);
        } else if (SkillTargetData* tribe = targetDic.Find(near.mercenary->OwnerTribeObjID())) {
            if (HasRoom(tribe->MerObjIDList.size(), maxCalcMerCount))
                tribe->MerObjIDList.push_back(id);
        } else if (HasRoom(targetDic.Size(), maxCalcTribeCount)) {
            targetDic.Add(near.mercenary->OwnerTribeObjID()).MerObjIDList.push_back(id);
        }
    }
}

void CalculateTribes(const OperateSkillData& osData, const Obj_Character& selfObj, TargetType targetForceType,
                     int32_t maxCalcTribeCount, int32_t maxCalcMerCount, SkillTargetDic& targetDic) {
    Scratch<std::vector<Obj_Mercenary*>> inCircle;
    ObjHelper::GetTargetMerInCircle(selfObj.Position(), osData.SkillDamageRadius, *inCircle);
    Scratch<std::vector<NearMercenary>> mercenaries;
    for (Obj_Mercenary* mercenary : inCircle)
        if (ObjHelper::IsTargetType(&selfObj, targetForceType, mercenary))
            mercenaries->push_back({Utils::GetHorizontalDistance(mercenary->Position(), selfObj.Position()),
                                    mercenaries->size(), mercenary});
    // std::sort may reorder equal elements, so the position settles ties. Otherwise it would be
    // open which of two equally distant mercenaries gets the last room.
    std::sort(mercenaries.begin(), mercenaries.end(), [](const auto& a, const auto& b) {
        return a.distance == b.distance ? a.position < b.position : a.distance < b.distance;
    });
    AssignTribeTargetDic(*mercenaries, selfObj, maxCalcTribeCount, maxCalcMerCount, targetDic);
}

} // namespace

void CalculateTarget(int32_t targetObjType, const OperateSkillData& osData, const Obj_Character& selfObj,
                     TargetType targetForceType, int32_t maxCalcTribeCount, int32_t maxCalcMerCount,
                     SkillTargetDic& targetDic) {
    // The dictionary is the caller's and may still hold an earlier result.
    targetDic.Clear();
    // Everybody is looked for before the first one is hit.
    Scratch<std::vector<Obj_Npc*>> npcs;
    if (targetObjType & TARGET_NPC)
        ObjHelper::GetTargetNpcInCircle(selfObj.Position(), osData.SkillDamageRadius, false, *npcs);
    Scratch<std::vector<Obj_Summoned*>> summoned;
    if (targetObjType & TARGET_SUMMONED)
        ObjHelper::GetTargetSumInCircle(selfObj.Position(), osData.SkillDamageRadius, *summoned);
    // This can already turn mercenaries into corpses and send events, through TryKillMerOutTeam,
    // which is why the other two lists are filled above.
    if (targetObjType & TARGET_TRIBE)
        CalculateTribes(osData, selfObj, targetForceType, maxCalcTribeCount, maxCalcMerCount, targetDic);

    // NPCs are entered under their own ids and don't count towards the limits, nor are they
    // checked against `targetForceType`.
    for (const Obj_Npc* npc : npcs)
        if (npc->MaxHp() > 0 && !targetDic.Find(npc->ObjID()))
            targetDic.Add(npc->ObjID()).NpcObjIDList.push_back(npc->ObjID());
    // A summoned unit gets an entry with nothing added to its lists: the key alone names it.
    for (const Obj_Summoned* unit : summoned)
        if (ObjHelper::IsTargetType(&selfObj, targetForceType, unit) && !targetDic.Find(unit->ObjID()))
            targetDic.Add(unit->ObjID());
}

bool IsTarget(const Obj_Mercenary* objMercenary, const Obj_Character& selfObj, TargetType skillTargetType) {
    if (!objMercenary || !objMercenary->IsOnValidCalTargetState() ||
        !ObjHelper::IsTargetType(&selfObj, skillTargetType, objMercenary))
        return false;
    // A mercenary that a tribe has left behind is no target for that tribe's own team. If no such
    // tribe is found, the checks above are enough.
    const Obj_Tribe* left = ObjManager::Instance().Find<Obj_Tribe>(objMercenary->StayPutOwnerTribeId());
    return !left || left->GetTeamType() != selfObj.GetTeamType();
}

bool IsTarget(const Obj_Npc* objNpc) {
    return objNpc && !objNpc->IsDie() && objNpc->IsCanAttack();
}

void TryKillMerOutTeam(Obj_Mercenary& objMercenary, const Obj_Character& selfObj) {
    const Obj_Tribe* attacker = selfObj.GetOwnerTribeObj();
    const Obj_Tribe* left = ObjManager::Instance().Find<Obj_Tribe>(objMercenary.StayPutOwnerTribeId());
    // Both tribes must be known, because the comparison of their teams decides whether the
    // mercenary dies.
    if (!attacker || !left || objMercenary.IsImmune() || attacker->GetTeamType() == left->GetTeamType())
        return;
    // Taken before OnCorpse, so the event doesn't need the attacker's pointer afterwards. The
    // mercenary's tribe and position, however, are read after it.
    const int32_t attackerId = attacker->ObjID();
    objMercenary.OnCorpse();
    CCEventDefine::CombatKillMerOutTeam.Dispatch({.AttackerObjId = attackerId,
                                                  .TribeObjId = objMercenary.OwnerTribeObjID(),
                                                  .Position = objMercenary.Position(),
                                                  .Count = 1});
}

} // namespace client::SkillTool
