/*
 * Rates and runs what a bot does apart from fighting: wandering, standing, fleeing, walking to the
 * safe area, the sunshine or an altar, and reviving as a ghost. A Rate gives zero where its
 * conditions fail. A walk hands its chosen place to WalkTo and keeps the returned one as
 * m_TargetPos; the ticks then end it through OnAIFinished, for instance on arrival, after standing
 * too long or when its reason is gone. The areas are read anew from CombatUtil each time rather
 * than stored.
 */
#include "battle/ai/activities/movement_sub_states.h"

#include "battle/ai/activities/activity_rate.h"
#include "battle/ai/activities/draws.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"
#include "core/text.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

namespace {

MyInt3 Direction(MyInt3 from, MyInt3 to) {
    return (to - from).Normalize();
}

// For the log.
std::string PlaceText(MyInt3 position) {
    const bool isSafe = ObjHelper::CheckInCurSafeArea(position, MyFactor::zero);
    return Text::Format("{0} in safe {1}", position, isSafe);
}

// Serves two checks: a rival within 12 can count as found, and a walk that ends more than 12 from
// the sought rival is out of date.
constexpr int32_t FIGHT_DISTANCE = 12;
constexpr float SEEKING = 200; // times as much as it wants to walk about

// The last bands seek each other, so that a fight ends the battle and nobody wins by standing still. The mist
// brings all together by itself.
const Obj_Tribe* FindSoughtRival(const Obj_Tribe& bot, const AITables& tables) {
    if (bot.IsGhost() || CombatUtil::IsHaveSafeArea())
        return nullptr;
    const Obj_Tribe* rival = ObjHelper::GetLastRival(bot, tables.Track.IsOnlySelectRealPlayer);
    const bool isFound = rival && rival->CanSeeMe(&bot) &&
                         Utils::GetHorizontalDistance(bot.Position(), rival->Position()) <= FIGHT_DISTANCE;
    // Null means either that there is no rival or that he is already found, and the caller can't
    // tell which. A rival 30 away is returned; one 10 away for whom CanSeeMe holds isn't.
    return isFound ? nullptr : rival;
}

} // namespace

MyFactor AIPlayerSubState_RandomMove::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    if (bot.IsGhost())
        return MyFactor(tables.RandomMove.GhostRandomMoveRate);
    // A safe area whose radius is down to zero leaves no place to wander in.
    if (!brain.IsFree() || bot.IsHealingFriend() ||
        (CombatUtil::IsHaveSafeArea() && !(CombatUtil::GetSafeAreaRadius() > 0)))
        return MyFactor::zero;
    if (FindSoughtRival(bot, tables))
        return MyFactor(tables.RandomMove.RandomMoveRate * SEEKING);
    return MyFactor(tables.RandomMove.RandomMoveRate);
}

int32_t AIPlayerSubState_RandomMove::Duration(const AITables& tables) {
    return tables.RandomMove.RandomMoveDuration;
}

void AIPlayerSubState_RandomMove::OnAIStateStart() {
    // Remembered for the ticks, which take a later null from FindSoughtRival as found only if the
    // walk began as a search.
    m_bIsSeeking = FindSoughtRival(Bot(), Tables()) != nullptr;
    m_TargetPos = WalkTo(GenerateMovePos(), MyAction<>::Of<&AIPlayerSubState_RandomMove::OnMoveOver>(this));
}

// A sought rival settles the choice at once. Otherwise a place in a ring around the bot is drawn,
// which the safe area and then the sunshine area may replace, so the sunshine area has the last
// word where both apply.
MyInt3 AIPlayerSubState_RandomMove::GenerateMovePos() const {
    const MyInt3 own = Bot().Position();
    if (const Obj_Tribe* rival = FindSoughtRival(Bot(), Tables()))
        return rival->Position();
    const MyFactor farthest(Tables().RandomMove.RandomMoveMaxDistance);
    MyInt3 position =
        CombatUtil::RandomCirclePos(own, MyFactor(Tables().RandomMove.RandomMoveMinDistance), farthest);
    if (CombatUtil::IsHaveSafeArea()) {
        const MyInt3 centre = CombatUtil::GetSafeAreaCenterPosition();
        const MyFactor radius = CombatUtil::GetSafeAreaRadius();
        const MyFactor endRadius = CombatUtil::GetEndCollapseSafeAreaRadius();
        // The left side is the bot's room to the edge. With a radius of 50, a bot 40 from the
        // centre has 10 left; a walk of up to 15 could leave the area, so a place inside is drawn
        // instead, in the end-collapse circle if that has a radius.
        if (radius - Utils::GetHorizontalDistance(centre, own) <= farthest)
            position = endRadius > 0
                           ? CombatUtil::RandomCirclePos(CombatUtil::GetEndCollapseSafeAreaCenterPosition(),
                                                         MyFactor::zero, endRadius)
                           : CombatUtil::RandomCirclePos(centre, MyFactor::zero, radius);
    }
    if (CombatUtil::IsHaveSunshineArea() && CombatUtil::GetSunshineAreaRadius() > 0) {
        const MyInt3 centre = CombatUtil::GetSunshineAreaCenterPosition();
        const MyFactor radius = CombatUtil::GetSunshineAreaRadius();
        // Outside the area the room is negative, so this also brings in a bot that isn't there
        // yet.
        if (radius - Utils::GetHorizontalDistance(centre, own) <= farthest)
            position = CombatUtil::RandomCirclePos(centre, MyFactor::zero, radius);
    }
    return position;
}

void AIPlayerSubState_RandomMove::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_Tribe* sought = FindSoughtRival(Bot(), Tables());
    const bool isFound = m_bIsSeeking && !sought;
    if (isFound)
        Bot().StopMove(); // nobody can strike at whom he stands on
    // The rival has left the place the walk leads to, so the activity ends and a new one can aim
    // at where he is now.
    const bool isGone =
        sought && Utils::GetHorizontalDistance(sought->Position(), m_TargetPos) > FIGHT_DISTANCE;
    if (m_StandTime > 0 || Bot().IsInPoison() || isGone || isFound)
        OnAIFinished();
}

MyFactor AIPlayerSubState_Stand::Rate(const AILogic_Tribe& brain) {
    const AITables& tables = brain.Tables();
    return MyFactor(tables.RandomMove.StandRate);
}

int32_t AIPlayerSubState_Stand::Duration(const AITables& tables) {
    return tables.RandomMove.StandDuration;
}

void AIPlayerSubState_Stand::OnAIStateStart() {
    // Remembered so that a stand begun before the status opens ends as soon as it does, instead of
    // lasting its whole duration.
    m_bWaitForStart = !CombatUtil::IsStatusOpen();
    Bot().StopMove();
}

void AIPlayerSubState_Stand::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const bool isOpenNow = m_bWaitForStart && CombatUtil::IsStatusOpen();
    if (isOpenNow)
        m_bWaitForStart = false;
    if (m_StandTime >= m_nDuration || isOpenNow)
        OnAIFinished();
}

MyFactor AIPlayerSubState_Escape::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAIEscape& row = tables.Escape;
    if (bot.IsGhost())
        return MyFactor(row.GhostEscapeRate);
    if (!brain.IsFree() || bot.IsHealingFriend())
        return MyFactor::zero;
    // Comes before the checks of enemy and health, so a bot that is about to be in poison flees
    // even when unhurt and with nobody near.
    if (bot.IsInPoisonAreaSoon())
        return MyFactor(row.EscapeRateInPoison);
    const Obj_Tribe* target = brain.AliveTargetTribe();
    // Health at exactly the threshold still lets the bot flee; above it there is no rate.
    if (!target || bot.ObjAttrLogic()->CurHpPercent() > MyFactor(row.EscapeHpPercent))
        return MyFactor::zero;
    return RateAt(brain.DistanceTo(*target), BANDS(row, EscapeTarget, EscapeRateTarget));
}

int32_t AIPlayerSubState_Escape::Duration(const AITables& tables) {
    return tables.Escape.EscapeDuration;
}

void AIPlayerSubState_Escape::OnAIStateStart() {
    const MyInt3 own = Bot().Position();
    const MyInt3 chosen = GenerateMovePos();
    // The place WalkTo returns can differ from the chosen one, and the ticks measure arrival
    // against the returned one. The log shows both.
    m_TargetPos = WalkTo(chosen);
    if (Brain().IsLogged())
        Log("escape cur pos {0} target {1} final target {2} angle {3}", PlaceText(own), chosen,
            PlaceText(m_TargetPos),
            MyInt3::Angle(Direction(own, m_TargetPos),
                          Direction(own, CombatUtil::GetEndCollapseSafeAreaCenterPosition())));
}

// Goes a drawn length in one direction. That is straight away from the enemy at first; a safe area
// replaces it by the way to its end-collapse centre, and a sunshine area then bends or replaces
// the result. With neither area the drawn angle goes unused.
MyInt3 AIPlayerSubState_Escape::GenerateMovePos() const {
    const Tab_TribeAIEscape& row = Tables().Escape;
    const MyInt3 own = Bot().Position();
    const MyFactor length = RandomBetween(MyFactor(row.EscapeMinLength), MyFactor(row.EscapeMaxLength));
    const MyFactor offset(row.EscapeOffsetAngle);
    const MyFactor angle = RandomBetween(-offset, offset);

    const Obj_Tribe* target = TargetTribe();
    MyInt3 direction = target ? Direction(target->Position(), own) : MyInt3::zero;
    if (direction == MyInt3::zero) // he may stand on the same spot
        direction = Utils::GetRandomMyInt3PosExpectOrigin();
    if (CombatUtil::IsHaveSafeArea())
        direction = Direction(own, CombatUtil::GetEndCollapseSafeAreaCenterPosition()).RotateY(angle, true);
    if (CombatUtil::IsHaveSunshineArea() && CombatUtil::GetSunshineAreaRadius() > 0)
        direction = AlongSunshine(direction).RotateY(angle, true);
    // Flattened before normalising, so the full length is covered on the ground and a difference
    // in height doesn't shorten it.
    direction.y = 0;
    return own + direction.Normalize() * length;
}

// Inside with room to spare it leans towards the middle; else it goes straight there.
MyInt3 AIPlayerSubState_Escape::AlongSunshine(MyInt3 direction) const {
    const MyInt3 own = Bot().Position();
    const MyInt3 centre = CombatUtil::GetSunshineAreaCenterPosition();
    const MyInt3 inwards = Direction(own, centre);
    // Room to the edge, negative outside. With a radius of 30 and a longest flight of 15, a bot 10
    // from the centre has 20 left and leans inwards; one 20 from it has 10 and goes straight in.
    const MyFactor room = CombatUtil::GetSunshineAreaRadius() - Utils::GetHorizontalDistance(centre, own);
    if (room <= 0 || room < MyFactor(Tables().Escape.EscapeMaxLength))
        return inwards;
    // The average of both directions. Opposite ones of equal length cancel out, and then the bot
    // turns aside instead: a draw below 50 turns it by -90 degrees, any other by 90.
    const MyInt3 halfway = (inwards + direction) / 2.0f;
    if (halfway != MyInt3::zero)
        return halfway;
    const int32_t side = Random().Range(0, 100);
    return direction.RotateY(side < 50 ? -90 : 90, true);
}

void AIPlayerSubState_Escape::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    if (m_StandTime >= Tables().Escape.EscapeMoveWaitTime || IsAt(m_TargetPos))
        OnAIFinished();
}

// Goes by the end-collapse circle, not the present one, so a bot that is still inside the present
// area may set out too.
MyFactor AIPlayerSubState_MoveToSafePlace::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAIMoveToSafe& row = tables.MoveToSafe;
    if (!brain.IsFree() || !CombatUtil::IsHaveSafeArea() || bot.IsHealingFriend() ||
        !(CombatUtil::GetEndCollapseSafeAreaRadius() > 0))
        return MyFactor::zero;
    // The way to the edge: 50 from the centre with a radius of 20 gives 30. Inside it is negative,
    // as 5 from the centre gives -15.
    const MyFactor outside =
        Utils::GetHorizontalDistance(bot.Position(), CombatUtil::GetEndCollapseSafeAreaCenterPosition()) -
        CombatUtil::GetEndCollapseSafeAreaRadius();
    return RateAt(outside,
                  {{row.MoveToSafeMinDistancfe, row.MoveToSafeRateMinDistance},
                   {row.MoveToSafeMaxDistance, row.MoveToSafeRateMaxDistance}},
                  row.MoveToSafeRateOverMaxDistance);
}

int32_t AIPlayerSubState_MoveToSafePlace::Duration(const AITables& tables) {
    return tables.MoveToSafe.MoveToSafeDuration;
}

void AIPlayerSubState_MoveToSafePlace::OnAIStateStart() {
    const MyInt3 centre = CombatUtil::GetEndCollapseSafeAreaCenterPosition();
    // The centre merely sets the direction, as the ticks end the walk once the bot is inside the
    // circle.
    m_TargetPos = WalkTo(centre);
    if (Brain().IsLogged())
        Log("move to safe cur pos {0} target {1} final target {2}", PlaceText(Bot().Position()), centre,
            PlaceText(m_TargetPos));
}

void AIPlayerSubState_MoveToSafePlace::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const MyFactor distance =
        Utils::GetHorizontalDistance(Bot().Position(), CombatUtil::GetEndCollapseSafeAreaCenterPosition());
    // The wait time is taken from the PickRes table, as it is for the walk to the sunshine area,
    // so changing it there affects both walks.
    if (Bot().IsDie() || m_StandTime >= Tables().PickRes.PickResMoveWaitTime ||
        distance < CombatUtil::GetEndCollapseSafeAreaRadius() || IsAt(m_TargetPos))
        OnAIFinished();
}

MyFactor AIPlayerSubState_MoveToSunshineArea::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAISunshine& row = tables.Sunshine;
    if (!CombatUtil::IsHaveSunshineArea() || ObjHelper::CheckInSunshineArea(bot.Position(), MyFactor::zero))
        return MyFactor::zero;
    // A ghost is judged before the checks below and gets a flat rate, whatever the distance,
    // provided HasSunRevive holds.
    if (bot.IsGhost())
        return CombatUtil::HasSunRevive() ? MyFactor(row.GhostMoveToSunshineRate) : MyFactor::zero;
    if (!brain.IsFree() || bot.IsHealingFriend() || !(CombatUtil::GetSunshineAreaRadius() > 0))
        return MyFactor::zero;
    const MyFactor outside =
        Utils::GetHorizontalDistance(bot.Position(), CombatUtil::GetSunshineAreaCenterPosition()) -
        CombatUtil::GetSunshineAreaRadius();
    return RateAt(outside,
                  {{row.SunshineMinDistance, row.MoveToSunshineMinDisRate},
                   {row.SunshineMaxDistance, row.MoveToSunshineMaxDisRate}},
                  row.OverMaxDisRate);
}

int32_t AIPlayerSubState_MoveToSunshineArea::Duration(const AITables& tables) {
    return tables.Sunshine.MoveToSunshineDuration;
}

void AIPlayerSubState_MoveToSunshineArea::TryMoveToSunshine() {
    m_TargetPos = WalkTo(CombatUtil::RandomCirclePos(CombatUtil::GetSunshineAreaCenterPosition(),
                                                     MyFactor::zero, CombatUtil::GetSunshineAreaRadius()));
}

void AIPlayerSubState_MoveToSunshineArea::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    if (m_StandTime >= Tables().PickRes.PickResMoveWaitTime || CombatUtil::GetSunshineAreaRadius() <= 0 ||
        ObjHelper::CheckInSunshineArea(Bot().Position(), MyFactor::zero))
        OnAIFinished();
    else if (!ObjHelper::CheckInSunshineArea(m_TargetPos, MyFactor::zero))
        TryMoveToSunshine();
}

MyFactor AIPlayerSubState_MoveToAltar::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAIOpenAltar& row = tables.OpenAltar;
    const Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(brain.CurTargetAltarObjId());
    if (!brain.IsFree() || bot.IsHealingFriend() || !brain.IsAltarBaseRequired() || !altar ||
        !brain.IsAltarSafe(*altar))
        return MyFactor::zero;
    return RateAt(brain.DistanceTo(*altar),
                  {{row.MoveToAltarMinDistance, row.MoveToAltarMinDisRate},
                   {row.MoveToAltarMaxDistance, row.MoveToAltarMaxDisRate}},
                  row.OutOfMaxDisRate);
}

int32_t AIPlayerSubState_MoveToAltar::Duration(const AITables& tables) {
    return tables.OpenAltar.MoveToAltarDuration;
}

void AIPlayerSubState_MoveToAltar::OnAIStateStart() {
    // The id is copied so that this walk keeps to its altar even if the brain turns to another one
    // meanwhile.
    m_nAltarObjId = Brain().CurTargetAltarObjId();
    const Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(m_nAltarObjId);
    MyInt3 position;
    if (altar)
        position = CombatUtil::RandomCirclePos(altar->Position(),
                                               MyFactor(Tables().OpenAltar.RandomAltarMinDistance),
                                               MyFactor(Tables().OpenAltar.RandomAltarMaxDistance));
    m_TargetPos = WalkTo(position);
    if (Brain().IsLogged())
        Log("move to altar {0} target pos {1} final pos {2}", altar ? std::to_string(m_nAltarObjId) : "null",
            PlaceText(position), PlaceText(m_TargetPos));
}

void AIPlayerSubState_MoveToAltar::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    // The areas are checked for the end of the walk, not for where the bot is now. Once that place
    // is outside the end-collapse circle, or outside the sunshine while there is one, the walk is
    // given up, as it is when the altar is gone.
    if (Bot().IsDie() || m_StandTime >= Tables().OpenAltar.MoveToAltarStandWaitTime ||
        !ObjManager::Instance().Find<Obj_Altar>(m_nAltarObjId) ||
        !ObjHelper::CheckInEndCollapseSafeArea(m_TargetPos, MyFactor::zero) ||
        (CombatUtil::IsHaveSunshineArea() && !ObjHelper::CheckInSunshineArea(m_TargetPos, MyFactor::zero)) ||
        IsAt(m_TargetPos))
        OnAIFinished();
}

MyFactor AIPlayerSubState_SunRevive::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    return bot.IsGhost() && bot.CanGhostRevive() ? MyFactor(tables.Sunshine.SunReviveRate) : MyFactor::zero;
}

int32_t AIPlayerSubState_SunRevive::Duration(const AITables& tables) {
    return tables.Sunshine.SunReviveDuration;
}

void AIPlayerSubState_SunRevive::OnAIStateStart() {
    const auto [least, most] =
        std::minmax(Tables().Sunshine.ReviveFinishMinTime, Tables().Sunshine.ReviveFinishMaxTime);
    // The revival is asked for at once by the event below; the drawn time just delays the end of
    // the activity.
    m_nFinishedWaitTime = Random().Range(least, most);
    const MyInt3 own = Bot().Position();
    CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = Bot().ObjID(),
                                                  .X = MyFactor(own.x, 1000),
                                                  .Z = MyFactor(own.z, 1000),
                                                  .IsCleanItems = true});
}

void AIPlayerSubState_SunRevive::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    // Counts down and may pass zero, hence the signed value. With 300 left and ticks of 100, the
    // third one ends it.
    m_nFinishedWaitTime -= static_cast<int32_t>(uDeltaTimeMS);
    if (m_nFinishedWaitTime < 1)
        OnAIFinished();
}

} // namespace client
