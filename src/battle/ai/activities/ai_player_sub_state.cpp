/*
 * Common ground of a bot's activities: Init begins one and copies the brain's targets, each tick
 * counts how long it has lasted and how long the bot has stood still, and OnAIFinished ends it.
 * Subclasses supply OnAIStateStart and may extend the tick; one that turns on
 * AutoStartRandomAimSkill also gets a skill aimed now and then. Attacks and friends' deaths come
 * in as external events and can end the activity early. Bot and tables are reached through the
 * brain, so Init must come first.
 */
#include "battle/ai/activities/ai_player_sub_state.h"

#include "battle/ai/ai_logic_tribe.h"
#include "battle/ai/ai_tables.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/movement_logic.h"
#include "battle/world/path_finding_helper.h"
#include "core/math/utils_geometry.h"

namespace client {

namespace {

constexpr int32_t HEAL_WALK_TIME = 1000;

} // namespace

void AIPlayerSubState::Init(AILogic_Tribe& brain, int32_t duration) {
    m_OwnAI = &brain;
    m_nTargetTribeObjId = brain.TargetTribeObjId();
    m_nTargetNpcObjId = brain.TargetNpcObjId();
    m_nDuration = duration;
    m_uAccumulatorTickTime = 0;
    m_bIsFinished = false;
    m_bIsCheckMoveToHealTarget = false;
    m_nCheckMoveToHealTargetTime = 0;
    CleanUpPosCacheAndTime();
    // Last, so that a subclass starts from fresh values and may set its own over them.
    OnAIStateStart();
}

void AIPlayerSubState::ReadState(StateReader& reader) const {
    reader.Read<SubStateState>(*this);
}

void AIPlayerSubState::CleanUpPosCacheAndTime() {
    m_PosCache = MyInt3::zero;
    m_StandTime = 0;
}

void AIPlayerSubState::OnAIStateTick(uint32_t uDeltaTimeMS) {
    const auto elapsed = static_cast<int32_t>(uDeltaTimeMS);
    m_uAccumulatorTickTime += uDeltaTimeMS;
    // Compared before the cache is renewed. A bot that keeps still away from the origin for three
    // ticks of 100 ms after Init gets 0, 100 and 200, since the first tick compares with zero.
    m_StandTime = Bot().Position() == m_PosCache ? m_StandTime + elapsed : 0;
    m_PosCache = Bot().Position();
    if (!AutoStartRandomAimSkill())
        return;
    m_nCheckAutoAimTime += elapsed;
    if (m_nCheckAutoAimTime >= Tables().Rule.AutoAimSkillDeltaTime) {
        m_nCheckAutoAimTime = 0;
        RandomAimSkill();
    }
}

void AIPlayerSubState::RandomAimSkill() {
    Obj_Tribe& bot = Bot();
    const SkillLogic_Tribe* skills = bot.ObjSkillLogic();
    // TryPutWeaponAway stands last because it acts: it may cancel an aim, and isn't reached unless
    // the bot could aim at all.
    if (!bot.IsReviveOver() || bot.IsOnCampsite() || !bot.IsEnableMove() || !bot.IsEnableUseSkill() ||
        bot.IsDisableUseSkillExceptAtk() || !skills || !skills->IsAlreadyPrepareSkill() ||
        skills->IsOnDodgeIndex() || TryPutWeaponAway())
        return;
    const SkillIndex skillIndex = Brain().TryRandomSkillIndex();
    if (skillIndex != SkillIndex::MAX)
        bot.AimSkillTargetStart(skillIndex, MyInt3::zero);
}

bool AIPlayerSubState::TryPutWeaponAway() {
    constexpr int32_t NEAR = 20; // world units
    const Obj_Tribe* target = Brain().AliveTargetTribe();
    if (target && Brain().DistanceTo(*target) <= NEAR)
        return false;
    const SkillLogic_Tribe* skills = Bot().ObjSkillLogic();
    const SkillIndex drawn = skills ? skills->GetCurPrepareSkillIndex() : SkillIndex::MAX;
    if (drawn != SkillIndex::MAX)
        Bot().AimSkillTargetCancel(drawn, MyInt3::zero);
    // Also true when nothing was drawn: without an enemy within 20 units no new aim is to start.
    return true;
}

void AIPlayerSubState::OnAIFinished() {
    // Set before the brain is told: should it begin this same object again, a later flag would
    // mark the new activity as finished.
    m_bIsFinished = true;
    Brain().OnAIFinished();
}

void AIPlayerSubState::OnExternalEvent(AIExternalEventType type, int32_t attackerObjId) {
    if (type == AIExternalEventType::AIEET_BE_ATTACK) {
        OnBeAttack(attackerObjId);
    } else if (type == AIExternalEventType::AIEET_FRIEND_DIE && !Bot().IsGhost()) {
        // A grave that is known already isn't sought again, but it, too, ends the activity.
        if (Brain().TargetGraveObjId() == -1)
            Brain().TryFindDeadFriend();
        if (Brain().TargetGraveObjId() != -1)
            OnAIFinished();
    }
}

void AIPlayerSubState::OnBeAttack(int32_t attackerObjId) {
    const Obj_Tribe* attacker = ObjManager::Instance().Find<Obj_Tribe>(attackerObjId);
    // TryChangeTarget comes last because it already changes the brain's target.
    if (attacker && !(attacker->IsAI() && Brain().IsAfterPlayersAlone()) &&
        Brain().TryChangeTarget(attackerObjId))
        OnAIFinished();
}

void AIPlayerSubState::TickMoveToHeal(uint32_t uDeltaTimeMS) {
    if (m_bIsFinished || !Bot().IsHealingFriend())
        return;
    if (m_bIsCheckMoveToHealTarget) {
        m_nCheckMoveToHealTargetTime += static_cast<int32_t>(uDeltaTimeMS);
        m_bIsCheckMoveToHealTarget = m_nCheckMoveToHealTargetTime < HEAL_WALK_TIME;
    } else if (Bot().IsLeftHealRadius()) {
        Bot().MoveToHealTarget();
        m_bIsCheckMoveToHealTarget = true;
    }
}

const AITables& AIPlayerSubState::Tables() const {
    return m_OwnAI->Tables();
}

int32_t AIPlayerSubState::BotObjId() const {
    return Bot().ObjID();
}

Obj_Tribe& AIPlayerSubState::Bot() const {
    return m_OwnAI->OwnObjPlayer();
}

Obj_Tribe* AIPlayerSubState::TargetTribe() const {
    return ObjManager::Instance().Find<Obj_Tribe>(m_nTargetTribeObjId);
}

Obj_Npc* AIPlayerSubState::TargetNpc() const {
    return ObjManager::Instance().Find<Obj_Npc>(m_nTargetNpcObjId);
}

MyInt3 AIPlayerSubState::WalkTo(MyInt3 position, const MyAction<>& onOver) {
    const MovementLogic* movement = Bot().ObjMovementLogic();
    // The way may end short of the wish, so arrival is to be tested with the returned position:
    // IsAt(position) might never come true.
    const MyInt3 target = PathFindingHelper::GetMaxPathPos(movement ? movement->CurGraphNode() : -1,
                                                           Bot().Position(), position);
    Bot().MoveTo(target, onOver);
    return target;
}

bool AIPlayerSubState::IsAt(MyInt3 position) const {
    // Height doesn't count, and a distance of just the radius is still there.
    return Utils::GetHorizontalDistance(Bot().Position(), position) <= Bot().Radius();
}

} // namespace client
