// What a tribe's skills do with its summoned objects.
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/mercenary_walk.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_obj_sum_base_attr.h"

namespace client {

void SkillAction_Tribe::CreateSummonObj(int32_t nSummonBaseAttrId, int32_t nCount, bool bIsAllMerSummon,
                                        bool bIsArrange, float interval) {
    // The preview object of the same id goes first, so that it does not stand next to the real
    // one.
    Tribe().DestroyPreShowObjBehaviour(nSummonBaseAttrId);
    // The ids come from whoever summons, a mercenary or the tribe, while force and team are always
    // read from the tribe.
    const auto create = [&](const Obj_Character& owner) {
        return CombatUtil::CreateBindSummoned(nSummonBaseAttrId,
                                              {.ObjId = owner.ObjID(),
                                               .TribeObjId = owner.OwnerTribeObjID(),
                                               .TribeGuid = owner.OwnerTribeGuid(),
                                               .ForceType = Tribe().GetForceType(),
                                               .TeamType = Tribe().GetTeamType()},
                                              m_nSumSlotType);
    };
    // nCount applies to each summoner: a count of 3 with 5 following mercenaries creates 15
    // objects, but 3 when the tribe summons. Ids are collected only in the tribe's case, because
    // only that one can be arranged.
    if (bIsAllMerSummon) {
        for (const Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
            for (int32_t i = 0; i < nCount; ++i)
                create(*mercenary);
    } else {
        Scratch<std::vector<int32_t>> ids;
        for (int32_t i = 0; i < nCount; ++i)
            ids->push_back(create(Tribe()));
        if (bIsArrange)
            Tribe().ArrageSummondsShape(MyFactor(interval), *ids);
    }
    // Comes after all objects exist and have been arranged, so the preparation works on the full
    // set.
    PrepareSummonedObjs();
}

void SkillAction_Tribe::ResetSummonObjPostion() {
    for (Obj_Summoned* summoned : Tribe().GetSummonedObjList(m_nSumSlotType))
        summoned->SetPosition(Tribe().Position());
}

void SkillAction_Tribe::PickupSummonObj() {
    // Needs m_nFindSumObjId to be set beforehand, which scripts can do through the FindSumObjId
    // property. If that object is gone, or has no table row to name a skill, nothing happens.
    Obj_Summoned* summoned = ObjManager::Instance().Find<Obj_Summoned>(m_nFindSumObjId);
    // The skill is the summoned object's own, from its row, but the tribe is the one using it,
    // with its own position and that of the object.
    if (summoned && summoned->Row())
        summoned->StartSkillPrepare(SkillTool::CreateOperateSkillData(
            Tribe(), summoned->Row()->SkillID, Tribe().ObjID(), Tribe().Position(), summoned->Position()));
}

void SkillAction_Tribe::LuaDiscardSummonObj() {
    UnSummonAllSummonedObj(UnsummonType::UT_LUA, false);
}

void SkillAction_Tribe::ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId,
                                               bool bIsDelSummonedIdList) {
    // The preview ends before the launch, while the state it was showing is still in place.
    if (bIsDelSummonedIdList)
        OnPreShowBreak();
    LaunchSummonedObjs(bIsDelSummonedIdList, bCalculateRandomPosInCircle, bCalculateTargetId, false);
}

} // namespace client
