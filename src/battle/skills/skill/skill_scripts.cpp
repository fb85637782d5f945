/*
 * Registers the skill classes with the script system, so that scripts can read, change and drive
 * skills. For each class a constant table lists the members under the names scripts use, and
 * Expose registers that table under a dotted class name. ExposeSkills is the single entry point:
 * it registers the shared data types and the base SkillAction first, then lets the four kinds of
 * action register themselves.
 */
#include "battle/skills/skill/skill_scripts.h"

#include "battle/objects/obj_character.h"
#include "battle/skills/skill/own_skill_data.h"
#include "battle/skills/skill/skill_action_mercenary.h"
#include "battle/skills/skill/skill_action_npc.h"
#include "battle/skills/skill/skill_action_summoned.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"
#include "script/expose.h"

namespace client {

namespace {

// Scripts reach the fields directly and can also construct one of these themselves, which the
// tables for OwnSkillData and SkillAction don't offer.
void ExposeOperateSkillData() {
    using C = OperateSkillData;
    static constexpr ScriptMember members[] = {
        SCRIPT_FIELD(C, SkillId),
        SCRIPT_FIELD(C, TargetId),
        SCRIPT_FIELD(C, SkillDir),
        SCRIPT_FIELD(C, SkillDistanceParam),
        SCRIPT_FIELD(C, OpSkillIndex),
        SCRIPT_FIELD(C, SkillDamageRadius),
        SCRIPT_FIELD(C, MaxOperateDistance),
        SCRIPT_METHOD(C, CleanUp),
        SCRIPT_CONSTRUCTOR(C),
    };
    // Scripts find the class by this string, so changing it breaks those that use it, and the
    // compiler won't notice.
    Expose<C>("Game.Logic.Skill.OperateSkillData", members);
}

void ExposeOwnSkillData() {
    using C = OwnSkillData;
    // A property names a getter and a setter, so scripts can write it; a getter alone makes the
    // value read-only, as with SkillId and CurSkillStage. Writing a cooldown or charge count this
    // way doesn't pass through SkillLogic_Tribe, so its checks, timer starts and UpdateSlot don't
    // happen.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, CleanUp),
        SCRIPT_METHOD(C, CleanUpFillingInfo),
        SCRIPT_METHOD(C, CopyFrom),
        SCRIPT_METHOD(C, InitWithSkillId),
        SCRIPT_METHOD(C, GetCurCDPercent),
        SCRIPT_METHOD(C, GetTabFillingCDTimeByStage),
        SCRIPT_METHOD(C, GetCanFillingMaxStage),
        SCRIPT_METHOD(C, GetCurSkillFillingProgress),
        SCRIPT_PROPERTY(C, CommunicationCardId, SetCommunicationCardId),
        SCRIPT_PROPERTY(C, CDTime, SetCDTime),
        SCRIPT_PROPERTY(C, CurTotalCDTime, SetCurTotalCDTime),
        SCRIPT_PROPERTY(C, IsGlobalCd, SetIsGlobalCd),
        SCRIPT_PROPERTY(C, TabCommonCDTime, SetTabCommonCDTime),
        SCRIPT_PROPERTY(C, CurCommonCDTime, SetCurCommonCDTime),
        SCRIPT_PROPERTY(C, MaxChargeCount, SetMaxChargeCount),
        SCRIPT_PROPERTY(C, CurChargeCount, SetCurChargeCount),
        SCRIPT_PROPERTY(C, CurTotalChargeCDTime, SetCurTotalChargeCDTime),
        SCRIPT_PROPERTY(C, ChargeCDTime, SetChargeCDTime),
        SCRIPT_PROPERTY(C, ExtraMaxChargeCount, SetExtraMaxChargeCount),
        SCRIPT_PROPERTY(C, CurFillingTime, SetCurFillingTime),
        SCRIPT_PROPERTY(C, IsSkillStageDirty, SetIsSkillStageDirty),
        SCRIPT_GETTER(C, SkillId),
        SCRIPT_GETTER(C, TalentCardId),
        SCRIPT_GETTER(C, TabRelaseCDTime),
        SCRIPT_GETTER(C, TabMaxChargeCount),
        SCRIPT_GETTER(C, TabChargeCDTime),
        SCRIPT_GETTER(C, CurSkillStage),
        SCRIPT_GETTER(C, NextSkillStage),
    };
    Expose<C>("Game.Logic.Skill.OwnSkillData", members);
}

// Whoever uses the skill must be there.
void InitFor(SkillAction& action, Obj_Character& sender, SkillIndex index, int32_t skillId) {
    // The character is taken by reference and passed on as a pointer, so the action's Init always
    // receives one from scripts.
    action.Init(&sender, index, skillId);
}

// Covers what all kinds of skill action share: the steps of a skill's life, the trigger callbacks
// and the queries about its state.
void ExposeSkillAction() {
    using C = SkillAction;
    // Init goes through InitFor and not directly to the method. OperateSkillData is bound by hand
    // because its getter is called GetOperateSkillData, while scripts see it as a property without
    // the prefix.
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, Init, &InitFor),
        SCRIPT_METHOD(C, OnCheckCanPrepare),
        SCRIPT_METHOD(C, OnCheckCanActivate),
        SCRIPT_METHOD(C, OnSkillStart),
        SCRIPT_METHOD(C, OnSkillPrepare),
        SCRIPT_METHOD(C, OnSkillActivate),
        SCRIPT_METHOD(C, OnSkillTick),
        SCRIPT_METHOD(C, OnSkillLateTick),
        SCRIPT_METHOD(C, OnSkillPrepareBreak),
        SCRIPT_METHOD(C, OnSkillActivateBreak),
        SCRIPT_METHOD(C, OnSkillUnactivate),
        SCRIPT_METHOD(C, OnPreShowBreak),
        SCRIPT_METHOD(C, OnSkillMoveTrailOver),
        SCRIPT_METHOD(C, OnSkillByTriggerTerrain),
        SCRIPT_METHOD(C, OnSkillByTriggerWall),
        SCRIPT_METHOD(C, OnSkillByTriggerObjMer),
        SCRIPT_METHOD(C, OnSkillByTriggerObjMerList),
        SCRIPT_METHOD(C, OnSkillByTriggerObjNpc),
        SCRIPT_METHOD(C, OnSkillByTriggerObjSum),
        SCRIPT_METHOD(C, OnSkillByImpactFadeOut),
        SCRIPT_METHOD(C, GetSkillIndex),
        SCRIPT_METHOD(C, GetSkillStage),
        SCRIPT_METHOD(C, IsSkillDodgeType),
        SCRIPT_METHOD(C, IsSkillAttackType),
        SCRIPT_METHOD(C, IsTauntType),
        SCRIPT_METHOD(C, IsResetSkillStage),
        SCRIPT_METHOD(C, IsSkillActivate),
        SCRIPT_METHOD(C, IsSkillPrepare),
        SCRIPT_METHOD(C, IsSkillUnactive),
        SCRIPT_METHOD(C, GetHaveActivatedTime),
        SCRIPT_METHOD(C, IsSkillActivateEnoughTime),
        SCRIPT_METHOD(C, SetSkillContinueTime),
        SCRIPT_METHOD(C, CleanUp),
        SCRIPT_PROPERTY(C, EventBreakSkill, SetEventBreakSkill),
        SCRIPT_GETTER(C, SkillId),
        ScriptBinder<&C::GetOperateSkillData, C>::Property("OperateSkillData"),
        SCRIPT_GETTER(C, ActivateSkillPos),
        SCRIPT_GETTER(C, CurSkillStatus),
        SCRIPT_GETTER(C, IsEnableRemove),
        SCRIPT_GETTER(C, TalentCardId),
    };
    // PooledObj is named as the base class, which ties this class to it on the script side too.
    Expose<C, PooledObj>("Game.Logic.Skill.SkillAction", members);
}

// Battle scripts have no other source of chance.
int32_t GetSkillRandomValue(int32_t min, int32_t max) {
    // Draws from the one shared SeedRandom, so scripts take their numbers from the same sequence
    // as any other user of that instance. An additional draw shifts the values that come after it.
    return Singleton<SeedRandom>::GetInstance()->Range(min, max);
}

void ExposeRandom() {
    // An empty local type that only gives the table a class to hang on; the function is a free one
    // and needs no object.
    struct C {};
    static constexpr ScriptMember members[] = {SCRIPT_CALL(C, "GetSkillRandomValue", &GetSkillRandomValue)};
    Expose<C>("Game.Lua.LuaDataUtil", members);
}

} // namespace

// The base class SkillAction is registered before the four kinds of action; keep a new kind after
// it as well.
void ExposeSkills() {
    ExposeRandom();
    ExposeOperateSkillData();
    ExposeOwnSkillData();
    ExposeSkillAction();
    SkillAction_Tribe::Expose();
    SkillAction_Summoned::Expose();
    SkillAction_Npc::Expose();
    SkillAction_Mercenary::Expose();
    // The list type has no table of its own here, so it is made known separately for the callback
    // that takes it.
    ScriptClasses::Know(ScriptClassFor<std::vector<int32_t>>()); // of OnSkillByTriggerObjMerList
}

} // namespace client
