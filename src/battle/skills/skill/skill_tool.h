#pragma once

#include "battle/battle_types.h"
#include "battle/skills/skill/operate_skill_data.h"
#include "battle/skills/skill/skill_target_data.h"
#include "core/define/team_type.h"

namespace client {

struct Tab_SkillTribeBase;
struct Tab_SkillTribeStage;

// How skills are aimed and whom they hit.
namespace SkillTool {

// The uses of skills. A missing row leaves the distances at zero.
OperateSkillData CreateOperateSkillData(const Obj_Tribe& objTribe, SkillIndex skillIndex, MyInt3 skillDir);
OperateSkillData CreateOperateSkillData(const Obj_Character& objChar, int32_t skillId, MyInt3 skillDir);
OperateSkillData CreateOperateSkillData(const Obj_Character& objChar, int32_t skillId, int32_t targetId,
                                        MyInt3 targetPos, MyInt3 originPos);
// Of a skill that another skill fires. It takes the other's direction, or flies from its own origin to where
// the other is aimed (`bChangeSkillDir`), or somewhere around that.
OperateSkillData CreateOperateSkillData(const Obj_Character& objChar,
                                        const OperateSkillData& baseOriginSkillData, MyInt3 baseOriginPos,
                                        int32_t subSkillId, MyInt3 subOriginPos,
                                        bool bCalculateRandomPosInCircle, bool bChangeSkillDir);
// A random one is scattered as far as the skill reaches.
MyInt3 CalculateAimTargetPos(const OperateSkillData& baseOriginSkillData, MyInt3 baseOriginPos,
                             bool bIsCalculateRandomPosInCircle);

// Kinds of targets, as bits.
inline constexpr int32_t TARGET_TRIBE = 1; // through its mercenaries
inline constexpr int32_t TARGET_NPC = 2;
inline constexpr int32_t TARGET_SUMMONED = 4;

// Everybody within the use's damage radius around the character. -1 lifts either limit.
void CalculateTarget(int32_t targetObjType, const OperateSkillData& osData, const Obj_Character& selfObj,
                     TargetType targetForceType, int32_t maxCalcTribeCount, int32_t maxCalcMerCount,
                     SkillTargetDic& targetDic);
bool IsTarget(const Obj_Mercenary* objMercenary, const Obj_Character& selfObj, TargetType skillTargetType);
bool IsTarget(const Obj_Npc* objNpc);
// A mercenary without a tribe dies of any skill that reaches it, unless its own tribe's team uses the skill.
void TryKillMerOutTeam(Obj_Mercenary& objMercenary, const Obj_Character& selfObj);

int32_t GetSkillAutoSelectTargetObjId(const Obj_Tribe& objTribe, int32_t skillId); // -1 for none

const Tab_SkillTribeStage* GetStage(int32_t skillId, int32_t stage); // none without a row

// Distances of a stage in world units, zero without a row.
MyFactor GetSkillMaxDamageDistance(const Tab_SkillTribeStage* tabSkillTribeStage);
MyFactor GetSkillMinDamageDistance(const Tab_SkillTribeStage* tabSkillTribeStage);
MyFactor GetSkillMaxOperateDistance(const Tab_SkillTribeStage* tabSkillTribeStage);
MyFactor GetSkillIndicatorAimDistance(const Tab_SkillTribeStage* tabSkillTribeStage);
MyFactor GetNormalAutoLockTargetAimDistance(const Tab_SkillTribeStage* tabSkillTribeStage);
MyFactor GetMaxAutoLockTargetAimDistace(const Tab_SkillTribeStage* tabSkillTribeStage);

// The farthest distance stays unwritten for a target that is too near.
bool CheckCanSkillCoverPos(const Tab_SkillTribeStage* tabSkillTribeStage, MyInt3 selfPos, MyInt3 targetPos,
                           MyFactor& minDistance, MyFactor& maxDistance, MyFactor& distance);
bool IsSkillAimForward(const Tab_SkillTribeBase* tabSkillTribeBase);

} // namespace SkillTool

} // namespace client
