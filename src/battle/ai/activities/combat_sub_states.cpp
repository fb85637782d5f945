/*
 * Rates and runs what a bot does in a fight: circling an enemy tribe with a weapon aimed, going
 * for an NPC, firing at once and dodging. A Rate gives zero where its conditions fail; the start
 * then aims, moves or fires, and the ticks go on until OnAIFinished ends the activity. Tracking
 * aims but doesn't fire, while the weapon activities take up a skill that is already prepared.
 * Random choices come from one shared seeded source, so an added, dropped or reordered draw
 * changes the draws after it.
 */
#include "battle/ai/activities/combat_sub_states.h"

#include "battle/ai/activities/activity_rate.h"
#include "battle/ai/activities/draws.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

#include <algorithm>

namespace client {

namespace {

// Taken off the drawn length of a manoeuvre, so the next one is ordered before this one has run
// out: with a length of 1500, once 1400 has passed.
constexpr uint32_t REPLAN_AHEAD = 100; // milliseconds before a manoeuvre ends
constexpr uint32_t DODGE_TIME = 200;

// The height is dropped before normalising, so the result has its full length on the ground.
// Places that differ in height alone give zero.
MyInt3 Flat(MyInt3 direction) {
    direction.y = 0;
    return direction.Normalize();
}

// The table's angle may carry either sign: -15 and 15 both draw from -15 to 15, which keeps the
// bounds in order.
MyFactor RandomAngle(float most) {
    const MyFactor angle = MyFactor(std::max(most, -most));
    return Random().Range(-angle, angle);
}

// Aims roughly at the place, or ahead when that is its own, and lets go at once what isn't carried on.
void FireAt(Obj_Tribe& bot, MyInt3 targetPos, MyFactor angle, SkillIndex skillIndex, SummonSlotType slot) {
    MyInt3 direction = Flat(targetPos - bot.Position());
    if (direction == MyInt3::zero)
        direction = bot.Forward();
    bot.UseSkill(skillIndex, direction.RotateY(angle, true));
    // Read after UseSkill, because what the bot carries in the slot may come from that use. The
    // skill runs on only if something is carried there and its SkillOverRelease is false.
    const Obj_Summoned* carried = bot.GetLiftSummoned(slot);
    if (!carried || carried->SkillOverRelease())
        bot.TryBreakCurActivateSkill(SkillBreakType::TYPE_SKILL, -1);
}

// How far the bot gets in that time; one that can't move still tries.
MyFactor WayIn(const Obj_Tribe& bot, MyFactor seconds, int32_t otherwise) {
    // At speed 4, 1.5 seconds make 6. A speed of zero would make no way at all, so the fallback
    // stands in: 2 seconds with a fallback of 5 make 10.
    const MyFactor way = bot.GetAttrMoveSpeed() * seconds;
    return way > 0 ? way : seconds * otherwise;
}

} // namespace

// Zero while tracking is the current activity, so it isn't chosen to follow itself. Otherwise the
// rate for the distance is scaled by the multiplier for the bot's maximum mercenary count.
MyFactor AIPlayerSubState_TrackTargetTribe::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Obj_Tribe* target = brain.AliveTargetTribe();
    if (brain.CurAIType() == AIPlayerSubStateType::APSST_TRACK_TARGET_TRIBE || !brain.CanFight() || !target)
        return MyFactor::zero;
    const MyFactor distance = brain.DistanceTo(*target);
    // A target at exactly the combat range is too far to start on, while TickTrackTarget gives up
    // only beyond it. At a range of 30, a distance of 30 doesn't end a running pursuit.
    if (!(distance < tables.Track.CombatRange))
        return MyFactor::zero;
    return RateAt(distance, BANDS(tables.Track, TrackTarget, TrackRateTarget)) *
           MultiplierAt(tables.TrackMerCountModifyList, bot.GetMaxMercenryCount());
}

int32_t AIPlayerSubState_TrackTargetTribe::Duration(const AITables&) {
    return 0;
}

void AIPlayerSubState_TrackTargetTribe::ReadState(StateReader& reader) const {
    AIPlayerSubState::ReadState(reader);
    reader.Read<TrackTargetState>(*this);
}

void AIPlayerSubState_TrackTargetTribe::OnAIStateStart() {
    // Puts back the defaults, so nothing of an earlier run is carried over. As m_bIsNeedReRound is
    // true by default, the first manoeuvre needs no other trigger.
    static_cast<TrackTargetState&>(*this) = TrackTargetState();
    m_RandomFillingProgress = DrawFillingProgress();
    const Obj_Tribe* target = TargetTribe();
    if (!target)
        return;
    const Tab_TribeAITrackTargetTribe& row = Tables().Track;
    const bool isNear = Utils::GetHorizontalDistance(Bot().Position(), target->Position()) <
                        MyFactor(row.TrackTargetMiddleDistance);
    // A taunt takes the place of the first tracking step, and OnAIStateTick holds tracking back
    // until it is over. Otherwise that step runs at once, with no time passed, instead of waiting
    // for a tick.
    if (isNear && row.IsTaunting && Bot().CanUseTauntSkill())
        Bot().UseTauntSkill();
    else
        TickTrackTarget(0, *target);
}

// Picks a progress by weight: the draw lies between zero and the sum, and the first entry whose
// running total reaches it wins. With weights 30 and 70, a draw of 30 takes the first and 31 the
// second. Without entries it is zero, so no filling is demanded.
MyFactor AIPlayerSubState_TrackTargetTribe::DrawFillingProgress() const {
    const Tab_TribeAITrackTargetTribe& row = Tables().Track;
    int32_t sum = 0;
    for (int32_t i = 0; i < row.GetFillingWeightCount(); ++i)
        sum += row.GetFillingWeightbyIndex(i);
    const int32_t draw = RandomBetween(0, sum);
    int32_t reached = 0;
    for (int32_t i = 0; i < row.GetFillingWeightCount(); ++i) {
        reached += row.GetFillingWeightbyIndex(i);
        if (reached >= draw)
            return MyFactor(row.GetFillingProgressbyIndex(i));
    }
    return MyFactor::zero;
}

void AIPlayerSubState_TrackTargetTribe::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_Tribe* target = TargetTribe();
    if (Bot().IsDie() || !target || target->IsDie()) {
        OnAIFinished();
        return;
    }
    if (Bot().IsOnTauntSkill())
        return;
    TickMoveToHeal(uDeltaTimeMS);
    TickTrackTarget(uDeltaTimeMS, *target);
}

// One step of the pursuit. It ends when the prepared skill covers the target and is filled to the
// drawn progress, or when the target is beyond the combat range. Until then one manoeuvre follows
// another.
void AIPlayerSubState_TrackTargetTribe::TickTrackTarget(uint32_t uDeltaTimeMS, const Obj_Tribe& target) {
    if (CheckPrepareSkillIndex()) {
        const bool isCovered = Bot().CheckCanSkillCoverPos(
            m_SkillIndex, target.Position(), m_SkilCoverMinDistance, m_SkilCoverMaxDistance, m_OffsetDistace);
        if (isCovered && Bot().GetSkillTotalFillingProgressByIndex(m_SkillIndex) >= m_RandomFillingProgress) {
            OnAIFinished();
            return;
        }
    } else {
        // The range check and the planning below need a fresh distance even without a skill. The
        // reach bounds keep their last values; at the start they are zero, so the bot closes in.
        m_OffsetDistace = Utils::GetHorizontalDistance(Bot().Position(), target.Position());
    }
    if (m_OffsetDistace > Tables().Track.CombatRange) {
        OnAIFinished();
        return;
    }
    if (m_bIsRoundMove) {
        m_CurRoundTime += uDeltaTimeMS;
        m_bIsNeedReRound |= m_CurRoundTime > m_ToRoundTime - REPLAN_AHEAD;
    }
    if (m_bIsNeedReRound) {
        const bool isTooNear = m_OffsetDistace < m_SkilCoverMinDistance;
        // Inside the farthest reach it backs off, beyond it it closes in. With a reach of 2 to 8,
        // a distance of 5 leads away and one of 12 towards the target.
        StartRoundMove(isTooNear || m_OffsetDistace < m_SkilCoverMaxDistance, target);
    }
}

bool AIPlayerSubState_TrackTargetTribe::CheckPrepareSkillIndex() {
    if (TryPutWeaponAway())
        return false;
    const SkillLogic_Tribe* skills = Bot().ObjSkillLogic();
    // A prepared skill is kept rather than drawn anew, so its aim and filling go on.
    // SkillIndex::MAX stands for no skill.
    if (skills && skills->IsAlreadyPrepareSkill()) {
        m_SkillIndex = skills->GetCurPrepareSkillIndex();
        return m_SkillIndex != SkillIndex::MAX;
    }
    m_SkillIndex = Brain().TryRandomSkillIndex();
    if (m_SkillIndex == SkillIndex::MAX)
        return false;
    Bot().AimSkillTargetStart(m_SkillIndex, MyInt3::zero);
    return true;
}

// Plans one manoeuvre: a drawn time, a direction and the place the bot can reach in that time.
// Leaving goes straight away from the target; approaching turns by up to 90 degrees to either
// side.
void AIPlayerSubState_TrackTargetTribe::StartRoundMove(bool leaveTarget, const Obj_Tribe& target) {
    m_bIsNeedReRound = false;
    m_ToRoundTime = static_cast<uint32_t>(
        RandomBetween(Tables().Track.RoundMoveMinTime, Tables().Track.RoundMoveMaxTime));
    MyInt3 direction =
        leaveTarget ? Bot().Position() - target.Position() : target.Position() - Bot().Position();
    direction.Normalize();
    if (!leaveTarget) {
        const int32_t angle = Random().Range(-90, 90);
        direction = direction.RotateY(angle, true);
    }
    if (direction == MyInt3::zero)
        direction = Utils::GetRandomMyInt3PosExpectOrigin().Normalize();
    const MyFactor seconds(static_cast<float>(m_ToRoundTime) * 0.001f);
    m_CurRoundTime = 0;
    m_bIsRoundMove = true;
    m_TargetPos = Bot().Position() + direction.Normalize() * WayIn(Bot(), seconds, 1);
    Bot().MoveTo(m_TargetPos, {});
}

MyFactor AIPlayerSubState_AttackNpc::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAIAttackNPC& row = tables.AttackNpc;
    const Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(brain.TargetNpcObjId());
    if (!brain.CanFight() || !npc || npc->IsDie() ||
        (!bot.CheckCanActivateSkill(SkillIndex::SI_MAIN_WEAPON, false) &&
         !bot.CheckCanActivateSkill(SkillIndex::SI_SUB_WEAPON, false)))
        return MyFactor::zero;
    // Unlike everywhere else the widest distance counts first.
    MyFactor rate =
        RateAt(brain.DistanceTo(*npc), {{row.AttackNpcMaxDistance, row.AttackNpcRateMaxDistance},
                                        {row.AttackNpcMiddleDistance, row.AttackNpcRateMiddleDistance},
                                        {row.AttackNpcMinDistance, row.AttackNpcRateMinDistance}});
    rate *= MultiplierAt(tables.AttackNpcMerCountModifyList, bot.GetMaxMercenryCount());
    return brain.IsAltarBaseRequired() ? rate
                                       : rate * MyFactor(tables.OpenAltar.BaseRequireFailAttackNPCRate);
}

int32_t AIPlayerSubState_AttackNpc::Duration(const AITables& tables) {
    return tables.AttackNpc.AttackNpcDuration;
}

void AIPlayerSubState_AttackNpc::ReadState(StateReader& reader) const {
    AIPlayerSubState::ReadState(reader);
    reader.Read<AttackNpcState>(*this);
}

// Takes over a prepared skill, or draws one and aims it, then sets off. Without a skill the walk
// still starts, but the first tick ends the activity.
void AIPlayerSubState_AttackNpc::OnAIStateStart() {
    m_nStandRetryCount = 0;
    m_bIsActivateSkill = false;
    const SkillLogic_Tribe* skills = Bot().ObjSkillLogic();
    const bool isPreparing = skills && skills->IsAlreadyPrepareSkill();
    m_SkillIndex = isPreparing ? skills->GetCurPrepareSkillIndex() : Brain().TryRandomSkillIndex();
    if (m_SkillIndex == SkillIndex::MAX)
        LogUtil::ErrorLog("player {0} use skill error already prepare skill {1}", Bot().ObjID(), isPreparing);
    else if (!isPreparing)
        Bot().AimSkillTargetStart(m_SkillIndex, MyInt3::zero);
    if (const Obj_Npc* npc = TargetNpc())
        WalkToNpc(*npc);
    // Remembers whether the bot was free to move when the walk was ordered. If it wasn't,
    // OnAIStateTick orders the walk again once it is.
    m_bStartMove = Bot().IsEnableMove() && !Bot().IsOnTweenMove();
}

void AIPlayerSubState_AttackNpc::WalkToNpc(const Obj_Npc& npc) {
    Bot().MoveTo(npc.ObjID(), npc.GetObjType(), {});
}

void AIPlayerSubState_AttackNpc::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_Npc* npc = TargetNpc();
    if (Bot().IsDie() || m_SkillIndex == SkillIndex::MAX || !npc || npc->IsDie() ||
        !Bot().IsEnableUseSkill() || Bot().IsDisableUseSkillExceptAtk()) {
        OnAIFinished();
        return;
    }
    // A bot that stands for this long isn't getting nearer, so the walk is ordered again and
    // counted against the table's limit.
    if (m_StandTime >= Tables().AttackNpc.AttackNpcStandWaitTime) {
        WalkToNpc(*npc);
        ++m_nStandRetryCount;
    }
    if (m_nStandRetryCount >= Tables().AttackNpc.AttackNpcStandRetryCount)
        OnAIFinished();
    if (!m_bStartMove && Bot().IsEnableMove() && !Bot().IsOnTweenMove()) {
        m_bStartMove = true;
        WalkToNpc(*npc);
    }
    // Right on top of the NPC there is no direction to aim in, so the bot first moves off at
    // random. The flag keeps a manoeuvre under way from being restarted on every tick.
    if (!m_bIsRandomMoving && Utils::GetHorizontalDistance(Bot().Position(), npc->Position()) <= 0) {
        StartRoundMove(false, *npc);
        return;
    }
    if (m_bIsActivateSkill)
        TickWander();
    else
        TickAttack(*npc, uDeltaTimeMS);
    TickMoveToHeal(uDeltaTimeMS);
}

// TickAttack sets the accumulator to zero after a shot, so this time measures the wandering alone.
// Until it is up, each tick draws a new place.
void AIPlayerSubState_AttackNpc::TickWander() {
    if (static_cast<int64_t>(m_uAccumulatorTickTime) > Tables().AttackNpc.AttackNpcFinishRandomMoveTime) {
        OnAIFinished();
        return;
    }
    const MyInt3 direction = Utils::GetRandomMyInt3PosExpectOrigin();
    Bot().MoveTo(Bot().Position() + direction * Bot().GetAttrMoveSpeed() / 2.0f, {});
}

void AIPlayerSubState_AttackNpc::TickAttack(const Obj_Npc& npc, uint32_t uDeltaTimeMS) {
    if (m_bIsRandomMoving)
        m_nRandomMoveTime += static_cast<int32_t>(uDeltaTimeMS);
    const SkillLogic_Tribe* skills = Bot().ObjSkillLogic();
    if ((!skills || !skills->IsAlreadyPrepareSkill()) &&
        !Bot().AimSkillTargetStart(m_SkillIndex, MyInt3::zero)) {
        OnAIFinished();
        return;
    }
    MyFactor least = MyFactor::zero, most = MyFactor::zero, distance = MyFactor::zero;
    if (Bot().CheckCanSkillCoverPos(m_SkillIndex, npc.Position(), least, most, distance)) {
        m_bIsActivateSkill = true;
        // Drawn before the table row is looked up, so the number of draws is the same with or
        // without one.
        const MyFactor angle = RandomAngle(Tables().UseSkill.AimOffsetAngle);
        if (TableManager::GetSkillTribeBaseByID(Bot().ObjSkillLogic()->GetSkillIdByIndex(m_SkillIndex), 0)) {
            FireAt(Bot(), npc.Position(), angle, m_SkillIndex, SummonSlotType::SKILL_MAIN_WEAPON);
            m_uAccumulatorTickTime = 0;
        }
        return;
    }
    // With a least distance of 3, a distance of 2 sends the bot away. Each tick that still finds
    // it too near plans afresh and restarts the manoeuvre's time.
    if (least > 0 && distance < least)
        StartRoundMove(true, npc);
    if (m_bIsRandomMoving && m_nRandomMoveTime >= m_nRandomMoveMaxTime) {
        WalkToNpc(npc);
        m_bIsRandomMoving = false;
    }
}

void AIPlayerSubState_AttackNpc::StartRoundMove(bool leaveTarget, const Obj_Npc& npc) {
    m_bIsRandomMoving = true;
    m_nRandomMoveTime = 0;
    m_nRandomMoveMaxTime = RandomBetween(Tables().AttackNpc.AttackNpcRandomMoveMinTime,
                                         Tables().AttackNpc.AttackNpcRandomMoveMaxTime);
    // Drawn even when the way straight from the NPC replaces it, so both cases use the same number
    // of draws.
    MyInt3 direction = Utils::GetRandomMyInt3PosExpectOrigin();
    const MyInt3 away = Flat(Bot().Position() - npc.Position());
    if (leaveTarget && away != MyInt3::zero) // from right on top of it, anywhere is away
        direction = away;
    const MyFactor way = WayIn(Bot(), MyFactor(m_nRandomMoveMaxTime, 1000), 5);
    Bot().MoveTo(Bot().Position() + direction.Normalize() * way, {});
}

// Shared by both weapons. It is zero while the other one is prepared, so that aim isn't given up
// for this one. A target the weapon reaches gets the rate of the nearest band whatever its
// distance; otherwise the distance decides.
MyFactor AIPlayerSubState_UseWeaponSkill::Rate(const AILogic_Tribe& brain, SkillIndex weapon,
                                               SkillIndex otherWeapon) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Obj_Tribe* target = brain.AliveTargetTribe();
    const SkillLogic_Tribe* skills = bot.ObjSkillLogic();
    if (!brain.CanFight() || !target || !skills || skills->IsAlreadyPrepareSkill(otherWeapon) ||
        !bot.CheckCanActivateSkill(weapon, false))
        return MyFactor::zero;
    const Tab_TribeAIUseSkill& row = tables.UseSkill;
    MyFactor least = MyFactor::zero, most = MyFactor::zero, distance = MyFactor::zero;
    const bool isReached = bot.CheckCanSkillCoverPos(weapon, target->Position(), least, most, distance);
    const MyFactor rate =
        isReached ? MyFactor(row.UseSkillRateTargetMinDistance)
                  : RateAt(brain.DistanceTo(*target), BANDS(row, UseSkillTarget, UseSkillRateTarget));
    return rate * MultiplierAt(tables.UseSkillMerCountModifyList, bot.GetMaxMercenryCount());
}

// The whole activity happens here: it aims if need be, fires if there is a target, and finishes
// either way.
void AIPlayerSubState_UseWeaponSkill::OnAIStateStart() {
    const SkillLogic_Tribe* skills = Bot().ObjSkillLogic();
    if (!skills || !skills->IsAlreadyPrepareSkill(m_SkillIndex))
        Bot().AimSkillTargetStart(m_SkillIndex, MyInt3::zero);
    const MyFactor angle = RandomAngle(Tables().UseSkill.AimOffsetAngle);
    if (const Obj_Tribe* target = TargetTribe())
        FireAt(Bot(), target->Position(), angle, m_SkillIndex, m_Slot);
    OnAIFinished();
}

void AIPlayerSubState_UseWeaponSkill::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    if (m_StandTime > 0)
        OnAIFinished();
}

// The first reason that applies sets the rate: poison, which counts even without a target, then a
// target's skill that covers the bot, then the distance.
MyFactor AIPlayerSubState_UseDodgeSkill::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAIDodge& row = tables.Dodge;
    if (!bot.IsReviveOver() || bot.IsOnCampsite() ||
        !bot.CheckCanActivateSkill(SkillIndex::SI_DODGE, false) || !bot.IsEnableUseSkill() ||
        bot.IsDisableUseSkillExceptAtk() || bot.IsHealingFriend())
        return MyFactor::zero;
    if (bot.IsInPoisonArea())
        return MyFactor(row.DodgeRateInPoison);
    const Obj_Tribe* target = brain.AliveTargetTribe();
    if (!target)
        return MyFactor::zero;
    MyFactor least = MyFactor::zero, most = MyFactor::zero, distance = MyFactor::zero;
    // Asked the other way round than for an attack: whether the target's skill covers the bot's
    // own place.
    if (target->CheckCanSkillCoverPos(true, bot.Position(), least, most, distance))
        return MyFactor(row.DodgeRateOnTargetAimSkill);
    if (target->CheckCanSkillCoverPos(false, bot.Position(), least, most, distance))
        return MyFactor(row.DodgeRateOnTargetUseSkill);
    return RateAt(brain.DistanceTo(*target), BANDS(row, DodgeTarget, DodgeRateTarget));
}

int32_t AIPlayerSubState_UseDodgeSkill::Duration(const AITables& tables) {
    return tables.Dodge.DodgeDuration;
}

void AIPlayerSubState_UseDodgeSkill::OnAIStateStart() {
    const SkillLogic_Tribe* skills = Bot().ObjSkillLogic();
    const Tab_SkillTribeBase* row =
        skills ? TableManager::GetSkillTribeBaseByID(skills->GetDodgeSkillId(), 0) : nullptr;
    if (!row) {
        OnAIFinished();
        return;
    }
    Bot().AimSkillTargetStart(static_cast<SkillIndex>(row->SkillType), Bot().Forward());
    Random().Range(0, 100); // once a delay; it still counts among the draws
    ActivateSkill();
}

// Without a target the dodge starts out ahead with a length of 10. With one it leads away from
// him, by as much as the two are apart: 6 units between them give a length of 6.
void AIPlayerSubState_UseDodgeSkill::ActivateSkill() {
    constexpr int32_t PROBE = 20; // world units, as is the next
    constexpr int32_t DODGE_LENGTH = 10;
    const MyFactor angle = RandomAngle(Tables().Dodge.DodgeOffsetAngle);
    const MyInt3 own = Bot().Position();
    const Obj_Tribe* target = TargetTribe();
    MyInt3 direction = Bot().Forward();
    MyFactor length(DODGE_LENGTH, 1);
    if (target) {
        direction = (own - target->Position()).Normalize();
        length = Utils::GetDistance(target->Position(), own);
    }
    // With a safe area, the way leads to its centre if there is no target or if the place PROBE
    // units along would be outside. The probe doesn't depend on the dodge's own length.
    if (CombatUtil::IsHaveSafeArea() &&
        (!target || !ObjHelper::CheckInCurSafeArea(own + direction * PROBE, Bot().Radius())))
        direction = (CombatUtil::GetSafeAreaCenterPosition() - own).Normalize().RotateY(angle, true);
    Bot().UseSkill(SkillIndex::SI_DODGE, Flat(direction).RotateY(angle, true) * length);
    // OnAIStateTick measures DODGE_TIME from here, so the dodge gets that time from its launch.
    m_uAccumulatorTickTime = 0;
}

void AIPlayerSubState_UseDodgeSkill::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    if (m_uAccumulatorTickTime > DODGE_TIME)
        OnAIFinished();
}

MyFactor AIPlayerSubState_UseMainWeaponSkill::Rate(const AILogic_Tribe& brain) {
    return AIPlayerSubState_UseWeaponSkill::Rate(brain, SkillIndex::SI_MAIN_WEAPON,
                                                 SkillIndex::SI_SUB_WEAPON);
}

// Both weapons take UseSkillDuration, so a change in the table affects the two together.
int32_t AIPlayerSubState_UseMainWeaponSkill::Duration(const AITables& tables) {
    return tables.UseSkill.UseSkillDuration;
}

MyFactor AIPlayerSubState_UseSubWeaponSkill::Rate(const AILogic_Tribe& brain) {
    return AIPlayerSubState_UseWeaponSkill::Rate(brain, SkillIndex::SI_SUB_WEAPON,
                                                 SkillIndex::SI_MAIN_WEAPON);
}

int32_t AIPlayerSubState_UseSubWeaponSkill::Duration(const AITables& tables) {
    return tables.UseSkill.UseSkillDuration;
}

} // namespace client
