/*
 * Drives a mercenary through its states: birth, joining the tribe's formation, marching in it,
 * camping, staying behind and the death show. ChangeState records the state and the starting
 * position, then EnterState applies the state's row of ENTRIES and its special steps. Tick first
 * refreshes the place the mercenary should hold, then runs the handlers in a fixed order, and each
 * returns at once unless its state is on. A change made by one handler can therefore be acted on
 * by a later one in the same tick. Movement is tuned to run somewhat faster than the tribe so that
 * gaps close.
 */
#include "battle/ai/ai_logic_mercenary.h"

#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/rows/animation_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_campsite_config.h"
#include "config/tables/tab_death_show.h"
#include "config/tables/tab_obj_mer_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

#include <algorithm>

namespace client {

namespace {

using State = AIMercenaryState;

constexpr int32_t BIRTH_TIME = 100; // milliseconds
constexpr int32_t BIRTH_IDLE_TIME = 2000;
// Milliseconds left in the death show when its closing effect starts.
constexpr int32_t EFFECT_BEFORE_END = 100;

// How a mercenary carries itself on entering a state.
struct Entry {
    // KEEP has a meaning only for animationByAI. EnterState compares rotation with ON alone, so
    // KEEP there would act as OFF.
    enum Switch : int8_t { KEEP = -1, OFF = 0, ON = 1 };
    // Without an owner, ChangeState skips EnterState for such a row. States whose entry steps use
    // the tribe need this set.
    bool needsOwner;
    Switch animationByAI;
    Switch rotation;
    bool dropsSummoned;
    int32_t speed; // 0 keeps it
};
// Rows are found by the number of the state, so their order must follow AIMercenaryState, and a
// new state needs its row at the same place.
constexpr Entry ENTRIES[] = {
    {true, Entry::OFF, Entry::ON, true, 0},   // State_ReadyAbsorbed
    {true, Entry::OFF, Entry::OFF, false, 0}, // State_AdjustAbsorbed
    {true, Entry::OFF, Entry::OFF, false, 1}, // State_Absorbed
    {true, Entry::OFF, Entry::OFF, false, 1}, // State_Absorbed_Nor_Skill
    {true, Entry::OFF, Entry::ON, true, 1},   // State_Absorbed_Fly_Skill
    {true, Entry::OFF, Entry::ON, false, 1},  // State_Out_Team_Skill
    {false, Entry::ON, Entry::OFF, true, 1},  // State_Fly
    {false, Entry::OFF, Entry::ON, true, 1},  // State_Dizzy
    {false, Entry::KEEP, Entry::ON, true, 1}, // State_Campsite
    {false, Entry::ON, Entry::ON, true, 1},   // State_TribeBirth
    {false, Entry::ON, Entry::ON, true, 1},   // State_TribeBrithIdle
    {false, Entry::ON, Entry::ON, true, 8},   // State_StayPut
};

} // namespace

void AILogic_Mercenary::Init(Obj_Character* owner) {
    m_ObjMercenary = static_cast<Obj_Mercenary*>(owner);
    ChangeState(State::State_ReadyAbsorbed);
    const Obj_Tribe* tribe = m_ObjMercenary->OwnerPlayer();
    // Without an owner at this moment the row stays null, and TickCampsite then does nothing.
    m_tabCampsite = tribe ? TableManager::GetCampsiteConfigByID(tribe->CampsiteConfigId(), 0) : nullptr;
}

void AILogic_Mercenary::ReadState(StateReader& reader) const {
    reader.Read<MercenaryAIState>(*this);
}

void AILogic_Mercenary::Tick(uint32_t uDeltaTimeMS) {
    // The handlers steer by this position and distance, so both are refreshed before them. In the
    // absorbed states the distance keeps its last value.
    m_TargetPos = m_ObjMercenary->GetAbsorbedTargetPos();
    if (!IsOnAbsorbedState())
        m_fDistanceToTarget = Utils::GetHorizontalDistance(m_ObjMercenary->Position(), m_TargetPos);

    Obj_Tribe* tribe = m_ObjMercenary->OwnerPlayer();
    // A mercenary left behind is spared because TickStayPut times its end. The owner is read again
    // after OnCorpse, which may have changed it, so that the handlers don't work with an old
    // pointer.
    if ((!tribe || tribe->IsDie()) && m_curAIMercenaryState != State::State_StayPut) {
        m_ObjMercenary->OnCorpse();
        tribe = m_ObjMercenary->OwnerPlayer();
    }

    TickBirth(uDeltaTimeMS);
    TickReadyAbsorbed(tribe, uDeltaTimeMS);
    TickAdjustAbsorbed(tribe, uDeltaTimeMS);
    TickAbsorbed(tribe);
    TickCampsite(tribe, uDeltaTimeMS);
    TickFly(uDeltaTimeMS);
    // TickFly may have released this object through OnDie, so nothing after it may touch the state
    // without this test.
    if (IsValid())
        TickStayPut(uDeltaTimeMS);
}

bool AILogic_Mercenary::IsWithTribeSameForward() const {
    const Obj_Tribe* tribe = m_ObjMercenary->OwnerPlayer();
    // A mercenary without an owner counts as aligned. Otherwise 4 degrees passes and 5 does not.
    return !tribe || Utils::CalculateHorizontalAbsDegAngle(m_ObjMercenary->Forward(), tribe->Forward()) < 5;
}

MyFactor AILogic_Mercenary::SpeedOf(const Obj_Tribe& tribe) {
    return std::max(tribe.GetAttrMoveSpeed(), tribe.GetObjMoveSpeed());
}

MyFactor AILogic_Mercenary::ReachOf(const Obj_Tribe& tribe, uint32_t uDeltaTimeMS, int32_t divisor) {
    return SpeedOf(tribe) * GlobalConfig::MerSpeedOfAdd() * uDeltaTimeMS / divisor;
}

void AILogic_Mercenary::MoveTowardsPlace(const Obj_Tribe& tribe) {
    // With speed 5 and a share of 0.5 it runs at 7.5, so it catches up even while the tribe keeps
    // moving.
    m_ObjMercenary->TweenMove(m_TargetPos, SpeedOf(tribe) * (GlobalConfig::MerSpeedOfAdd() + 1), {}, false);
}

void AILogic_Mercenary::StartMoving() {
    // Handlers call this on tick after tick; without the guard the move animation would be reset
    // each time.
    if (m_ObjMercenary->IsMoving())
        return;
    m_ObjMercenary->SetIsMoving(true);
    m_ObjMercenary->ResetMoveAnim();
    m_ObjMercenary->SetAttrMoveSpeed(GlobalConfig::MerSpeedOfAdd() + 1);
}

void AILogic_Mercenary::TickBirth(uint32_t uDeltaTimeMS) {
    if (!IsOnBirthState())
        return;
    // The tribe may move meanwhile, so the mercenary is put back on its place each tick.
    m_ObjMercenary->SetPosition(m_TargetPos);
    m_uAccumulatorTickTime += uDeltaTimeMS;
    const bool isIdle = m_curAIMercenaryState == State::State_TribeBrithIdle;
    if (m_uAccumulatorTickTime < static_cast<uint32_t>(isIdle ? BIRTH_IDLE_TIME : BIRTH_TIME))
        return;
    m_uAccumulatorTickTime = 0;
    // Idle comes first for 2000 milliseconds, then birth for 100, then the walk into the team. The
    // timer must be cleared before each change because entering these states doesn't clear it.
    ChangeState(isIdle ? State::State_TribeBirth : State::State_ReadyAbsorbed);
}

void AILogic_Mercenary::TickReadyAbsorbed(Obj_Tribe* tribe, uint32_t uDeltaTimeMS) {
    if (m_curAIMercenaryState != State::State_ReadyAbsorbed || !tribe || tribe->IsDie())
        return;
    // The reach scales with speed and tick length, so a fast tribe or a long tick doesn't make the
    // mercenary overshoot its place again and again.
    if (m_fDistanceToTarget <= ReachOf(*tribe, uDeltaTimeMS, 200)) {
        m_ObjMercenary->AddSelfToTeam(false);
        ChangeState(State::State_AdjustAbsorbed);
        return;
    }
    MoveTowardsPlace(*tribe);
    m_ObjMercenary->FaceTo(m_TargetPos);
    StartMoving();
}

void AILogic_Mercenary::TickAdjustAbsorbed(Obj_Tribe* tribe, uint32_t uDeltaTimeMS) {
    if (m_curAIMercenaryState != State::State_AdjustAbsorbed || !tribe)
        return;
    if (m_fDistanceToTarget <= ReachOf(*tribe, uDeltaTimeMS, 400)) {
        ChangeState(State::State_Absorbed);
    } else if (m_fDistanceToTarget > ReachOf(*tribe, uDeltaTimeMS, 200)) {
        ChangeState(State::State_ReadyAbsorbed);
    } else {
        m_ObjMercenary->FaceToDir(tribe->Forward(), false);
        MoveTowardsPlace(*tribe);
        StartMoving();
    }
}

// In formation nothing is steered: position, facing, moving and summoned state are copied from the
// tribe every tick.
void AILogic_Mercenary::TickAbsorbed(Obj_Tribe* tribe) {
    if (!IsBetween(State::State_Absorbed, State::State_Absorbed_Nor_Skill) || !tribe)
        return;
    m_ObjMercenary->SetIsOnSummoned(tribe->IsOnSummoned());
    m_ObjMercenary->SetPosition(m_TargetPos);
    m_ObjMercenary->FaceToDir(tribe->Forward(), false);
    m_ObjMercenary->SetIsMoving(tribe->IsMoving());
    // TickCampsite comes later in Tick, so camping begins within this same tick.
    if (tribe->IsOnCampsite())
        ChangeState(State::State_Campsite);
}

void AILogic_Mercenary::TickCampsite(Obj_Tribe* tribe, uint32_t uDeltaTimeMS) {
    if (!IsOnCampsiteState() || !tribe || !m_tabCampsite)
        return;
    Obj_Mercenary& mercenary = *m_ObjMercenary;
    // Gives the speed that covers the way from m_MerOriginPos to the place in the given time: a
    // distance of 3 in 1500 milliseconds needs 2 per second.
    const auto wayIn = [&](int32_t milliseconds) {
        return (m_MerOriginPos - m_TargetPos).factorMagnitude() * 1000 / milliseconds;
    };
    if (tribe->IsCampsiteDestroy()) {
        // At least 1 millisecond is used because wayIn divides by it. The factor 3 / 2 brings the
        // mercenary home in two thirds of the time: 1000 milliseconds out of 1500.
        mercenary.TweenMove(m_TargetPos, wayIn(std::max(m_tabCampsite->DestroyTime, 1)) * 3 / 2, {}, false);
        if (!mercenary.IsMoving()) {
            if (!tribe->IsOnTauntSkill())
                mercenary.SetAnimAICtrl(false);
            mercenary.SetIsMoving(true);
            if (!tribe->IsOnTauntSkill())
                mercenary.ResetMoveAnim();
            mercenary.SetAttrMoveSpeed(GlobalConfig::MerSpeedOfAdd() + 1);
        }
    } else if (!tribe->IsOnCampsite()) {
        return;
    } else if (m_nCampsiteTimer < m_tabCampsite->BuildingTime) {
        m_nCampsiteTimer += static_cast<int32_t>(uDeltaTimeMS);
        mercenary.TweenMove(m_TargetPos, wayIn(m_tabCampsite->BuildingTime), {}, false);
        mercenary.SetAnimAICtrl(false);
        StartMoving();
    } else {
        // Following the current position here means that when the camp is taken down, wayIn
        // measures from where the mercenary sat.
        m_MerOriginPos = mercenary.Position();
        if (m_fDistanceToTarget > MyFactor::half) {
            MoveTowardsPlace(*tribe);
            if (!mercenary.IsMoving())
                mercenary.SetAnimAICtrl(false);
            StartMoving();
            return;
        }
        if (!mercenary.IsMoving())
            return; // it sits
        // Clearing the moving flag makes this branch run once per stop, so the idle animation
        // isn't restarted while it sits.
        mercenary.SetIsMoving(false);
        mercenary.SetAnimAICtrl(true);
        mercenary.PlayAnimation(m_tabCampsite->IdleAnimId);
        mercenary.FaceTo(tribe->Position());
    }
}

void AILogic_Mercenary::TickFly(uint32_t uDeltaTimeMS) {
    if (!IsOnFlyState())
        return;
    m_uAccumulatorTickTime += uDeltaTimeMS;
    const auto time = static_cast<int32_t>(m_uAccumulatorTickTime);
    // A show of 1000 milliseconds plays its effect from 900 on; one shorter than 100 plays it on
    // the first tick. The flag keeps it to a single time.
    if (!m_bIsPlayedEffect && time >= m_nDisappearTime - EFFECT_BEFORE_END) {
        m_bIsPlayedEffect = true;
        m_ObjMercenary->PlayEffect(m_nDisappearEffectId);
    }
    if (time < m_nDisappearTime)
        return;
    // This has to precede OnDie, after which no member may be used.
    m_uAccumulatorTickTime = 0;
    m_ObjMercenary->OnDie(); // releases this, too
}

void AILogic_Mercenary::TickStayPut(uint32_t uDeltaTimeMS) {
    if (m_curAIMercenaryState != State::State_StayPut)
        return;
    // One timer serves three separate limits, which the config may set in any order. OnCorpse
    // stays last because the other steps belong to a mercenary that is still left behind.
    m_StayPutTimer += static_cast<int32_t>(uDeltaTimeMS);
    if (m_StayPutTimer > GlobalConfig::LeaveMerCanReturnTime())
        m_ObjMercenary->SetCanReturnToTribe(true);
    if (m_StayPutTimer > GlobalConfig::MerStayPutImmuneDuration() && m_ObjMercenary->IsImmune()) {
        m_ObjMercenary->SetIsImmune(false);
        m_ObjMercenary->SetNeedCheckImmune(true);
    }
    if (m_StayPutTimer > GlobalConfig::MerStayPutDuration())
        m_ObjMercenary->OnCorpse();
}

void AILogic_Mercenary::ChangeState(AIMercenaryState toState) {
    // A dead mercenary accepts no state but the death show, so late requests can't bring it back
    // into the team.
    if (m_ObjMercenary->IsDie() && toState != State::State_Fly)
        return;
    m_curAIMercenaryState = toState;
    // Taken before EnterState, which may move the mercenary. The camp's building speed is measured
    // from here.
    m_MerOriginPos = m_ObjMercenary->Position();
    Obj_Tribe* tribe = m_ObjMercenary->OwnerPlayer();
    if (tribe || !ENTRIES[static_cast<size_t>(toState)].needsOwner)
        EnterState(tribe);
}

void AILogic_Mercenary::EnterState(Obj_Tribe* tribe) {
    Obj_Mercenary& mercenary = *m_ObjMercenary;
    const State state = m_curAIMercenaryState;
    const Entry& entry = ENTRIES[static_cast<size_t>(state)];
    const bool isPlaced = IsOnBirthState() || state == State::State_StayPut;
    // The place is asked for afresh because m_TargetPos is only as recent as the last tick, and
    // Init enters a state before any tick.
    if (isPlaced)
        mercenary.SetPosition(mercenary.GetAbsorbedTargetPos());
    // The tribe can be used without a test here because the row of State_Absorbed needs an owner.
    // A running taunt keeps its animation.
    const bool isTaunting = state == State::State_Absorbed && tribe->IsOnTauntSkill();
    if (entry.animationByAI != Entry::KEEP && !isTaunting)
        mercenary.SetAnimAICtrl(entry.animationByAI == Entry::ON);
    mercenary.SetEnableMovingRotation(entry.rotation == Entry::ON);
    if (entry.dropsSummoned)
        mercenary.SetIsOnSummoned(false);
    // The two joining states have 0, so the higher speed set by StartMoving survives switching
    // between them.
    if (entry.speed > 0)
        mercenary.SetAttrMoveSpeed(MyFactor(entry.speed, 1));

    switch (state) {
    case State::State_Absorbed:
        mercenary.FollowTeamMovingStatus();
        break;
    case State::State_Out_Team_Skill:
        mercenary.SetIsInTeamShapePos(false);
        break;
    case State::State_Fly:
        mercenary.SetMaterialWhiteTexture(0.15f);
        StartDeathShow();
        break;
    case State::State_Campsite:
        m_nCampsiteTimer = 0;
        // Counting as moving from the start lets TickCampsite seat a mercenary that is already
        // near its place once the camp is built.
        mercenary.SetIsMoving(true);
        break;
    case State::State_TribeBirth:
        mercenary.PlayAnimation(AnimationId::CHEER);
        break;
    case State::State_TribeBrithIdle:
        mercenary.PlayAnimation(AnimationId::WAIT);
        break;
    case State::State_StayPut:
        mercenary.PlayAnimation(AnimationId::LEFT_BEHIND);
        mercenary.SetCanReturnToTribe(false);
        mercenary.SetIsImmune(true);
        // Immunity and the ban on returning last until this timer passes their limits in
        // TickStayPut.
        m_StayPutTimer = 0;
        break;
    default:
        break;
    }
}

void AILogic_Mercenary::StartDeathShow() {
    const Tab_ObjMerBaseAttr* row = TableManager::GetObjMerBaseAttrByID(m_ObjMercenary->BaseAttrID(), 0);
    const Tab_DeathShow* show = row ? TableManager::GetDeathShowByID(row->DeathShowId, 0) : nullptr;
    // Without a row the time and effect stay as they were, and TickFly goes on with those.
    if (!show)
        return;
    m_uAccumulatorTickTime = 0;
    m_nDisappearTime = show->DisappearTime;

    // One of those that the tables know; nothing is drawn when there is none.
    const auto choose = [&](int32_t count, auto idOf, auto isThere, int32_t otherwise) {
        // The list is a member shared by the three draws below, so it must be emptied first. An id
        // listed twice in the row takes two places and is likelier to be drawn.
        m_RandomIdList.clear();
        for (int32_t i = 0; i < count; ++i)
            if (isThere(idOf(i)))
                m_RandomIdList.push_back(idOf(i));
        if (m_RandomIdList.empty())
            return otherwise;
        // The upper bound is left out of the range: three ids give an index from 0 to 2.
        const int32_t index =
            Singleton<SeedRandom>::GetInstance()->Range(0, static_cast<int32_t>(m_RandomIdList.size()));
        return m_RandomIdList[static_cast<size_t>(index)];
    };
    const int32_t trailId = choose(
        show->GetRandomMoveTrailIdCount(), [&](int32_t i) { return show->GetRandomMoveTrailIdbyIndex(i); },
        [](int32_t id) { return TableManager::GetMoveTrailByID(id, 0) != nullptr; }, -1);
    if (trailId != -1)
        m_ObjMercenary->StartMoveTrailAlongRandomDir(trailId, MyFactor(show->MinMoveRange, 1),
                                                     MyFactor(show->MaxMoveRange, 1));
    // With no usable animation in the row the mercenary still falls, whereas a missing trail just
    // leaves it where it is.
    const int32_t animId = choose(
        show->GetRandomAnimIdCount(), [&](int32_t i) { return show->GetRandomAnimIdbyIndex(i); },
        [](int32_t id) { return TableManager::GetAnimationByID(id, 0) != nullptr; }, AnimationId::FALL);
    m_ObjMercenary->PlayAnimation(animId);
    // Kept for TickFly, which plays it near the end. When the row offers no known effect, the
    // previous id stays.
    m_nDisappearEffectId = choose(
        show->GetRandomEffectIdCount(), [&](int32_t i) { return show->GetRandomEffectIdbyIndex(i); },
        [](int32_t id) { return TableManager::GetEffectByID(id, 0) != nullptr; }, m_nDisappearEffectId);
}

} // namespace client
