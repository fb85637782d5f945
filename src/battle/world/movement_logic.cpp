/*
 * Moves one owner a step per Tick, along a path, in a steered direction or as a timed tween. The
 * move commands mostly record a goal, a mode and a callback; Tick then seeks a path if one is
 * needed and turns the elapsed time into a single step. Walks and tweens both read the owner's
 * speed attribute, and their steps go through SimpleMove, which sets the position. Init has to
 * come first, because without an owner Tick and the commands do nothing. The callbacks that end a
 * walk or a tween run last, after the state is reset, so that they can give the next command.
 */
#include "battle/world/movement_logic.h"

#include "battle/objects/obj_character.h"
#include "battle/objects/obj_manager.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obstacle_manager.h"
#include "battle/world/path_finding_helper.h"
#include "core/math/int_math.h"
#include "core/math/utils_geometry.h"

namespace client {

namespace {

constexpr MyFactor ARRIVED{1, 2}; // world units, as is the next
constexpr MyFactor SHORTEST_WALK{100, 1000};
constexpr int32_t SLIDES = 10;              // in one step
constexpr uint32_t GUIDE_LINE_PERIOD = 500; // milliseconds

// Angles here are in radians: this is 10 degrees, and the next is 90.
const MyFactor SMALL_TURN = MyFactor::pi / 18;
const MyFactor QUARTER_TURN = MyFactor::pi / 2;

// A copy, since what runs may replace the original.
void Run(MyAction<> action) {
    action();
}

} // namespace

void MovementLogic::Init(Obj_Character* owner) {
    // Set before IsTribe is asked, which reads the owner and answers false for null.
    m_OwnerObj = owner;
    m_GuideLineTTA.Init(0, GUIDE_LINE_PERIOD);
    m_bIsSeekMoveFinished = true;
    if (IsTribe())
        m_curGraphNode = ObstacleManager::Instance().Mesh().GetNearest(owner->Position());
}

void MovementLogic::OnRelease() {
    // The path is a member of this class and not of the pooled state structs, so it is emptied
    // here.
    ForgetPath();
    Pooled::OnRelease();
}

void MovementLogic::ReadState(StateReader& reader) const {
    // Reads just the members that MovementState lists; callbacks, guide line and path are not
    // among them.
    reader.Read<MovementState>(*this);
}

bool MovementLogic::IsTribe() const {
    return m_OwnerObj && ObjHelper::IsObjTribeType(m_OwnerObj->GetObjType());
}

bool MovementLogic::CanBegin() const {
    return m_OwnerObj && !m_bIsOnTweenMove && m_OwnerObj->IsEnableMove();
}

bool MovementLogic::IsFarFrom(MyInt3 position) const {
    // Height is ignored, and exactly half a unit away still counts as arrived. Needs an owner.
    return Utils::GetHorizontalDistance(position, m_OwnerObj->Position()) > ARRIVED;
}

MyFactor MovementLogic::StepLength(uint32_t milliseconds) const {
    // A speed of 5 over 40 ms gives 1/5 of a unit; times a direction 1000 long, that is an offset
    // of 200. During a tween the attribute holds the tween's speed, so the same formula serves
    // both.
    return m_OwnerObj->GetAttrMoveSpeed() * milliseconds / 1000;
}

void MovementLogic::Tick(uint32_t uDeltaTimeMS) {
    if (!m_OwnerObj)
        return;
    // Comes before the step, so a path found now is walked in the same tick. It can also end the
    // walk and run its callback, which may start a tween; that is why the flags are asked again
    // below.
    if (!m_bIsOnTweenMove && m_MoveType == MoveTypeEnum::POSITION)
        TickSeekPath();
    if (m_bIsOnTweenMove) {
        TickTweenMove(uDeltaTimeMS);
    } else if (m_bIsBeginMove && m_MoveType == MoveTypeEnum::POSITION) {
        TickPathMove(uDeltaTimeMS);
    } else if (m_bIsBeginMove && m_MoveType == MoveTypeEnum::DIRECTION) {
        DirectionMoveWithRayCast(m_MoveDirection, StepLength(uDeltaTimeMS), false);
        m_OwnerObj->SetIsMoving(true);
    }
    if (IsValid() && m_IsOnGuide)
        TickGuideLine(uDeltaTimeMS);
}

// A new path is looked for when the last one is used up before the target, when something else has moved the
// owner off it, or when a command asked for it.
void MovementLogic::TickSeekPath() {
    // Stays false when the followed object is no longer found: the current path is then walked to
    // its end and no new one is sought.
    bool isFar = false;
    if (m_TraceMoveTargetObjId == -1) {
        isFar = IsFarFrom(m_moveTargetPos);
    } else if (const Obj* target =
                   ObjManager::Instance().FindObjInScene(m_TraceMoveTargetObjId, m_TraceMoveTargetObjType)) {
        isFar = IsFarFrom(target->Position());
        // The goal follows the object at each tick, but a path already found is kept until one of
        // the reasons below calls for another.
        if (isFar)
            m_moveTargetPos = PathFindingHelper::GetGroundPosition(target->Position());
    }
    if (isFar) {
        // An exact comparison works because each path step stores the position it has led to.
        const bool isOffPath = m_OwnerObj->Position() != m_PathPosition; // after a roll or a knock
        m_bIsNeedRecalcSeekPath |= m_bIsSeekMoveFinished || isOffPath;
        if (m_bIsNeedRecalcSeekPath && m_bIsBeginMove)
            FindSeekPath();
    } else if (m_bIsSeekMoveFinished && !m_bIsNeedRecalcSeekPath && m_bIsBeginMove) {
        StopMove();
    }
}

void MovementLogic::FindSeekPath() {
    m_bIsNeedRecalcSeekPath = false;
    m_curWaypointCount = 0;
    m_PathPosition = m_OwnerObj->Position();
    // A failed search counts as a used-up path, so it is tried again at the next tick while the
    // target is still far.
    m_bIsSeekMoveFinished =
        !ObstacleManager::Instance().Mesh().FindPath(m_OwnerObj->Position(), m_moveTargetPos, m_Path);
    if (m_bIsSeekMoveFinished)
        ForgetPath();
    else if (!IsFarFrom(m_Path.points.back())) // no way leads nearer to a target that is in a wall
        StopMove();
}

void MovementLogic::ForgetPath() {
    m_Path.nodes.clear();
    m_Path.points.clear();
}

// Where the way leads from the node.
MyInt3 MovementLogic::WayPoint(int32_t index) const {
    // With three nodes, index 0 leads to nodes[1] and index 2, which has no successor, to the last
    // point. The points must not be empty.
    const auto next = static_cast<size_t>(index) + 1;
    return next < m_Path.nodes.size() ? m_Path.nodes[next].position : m_Path.points.back();
}

void MovementLogic::TickPathMove(uint32_t uDeltaTimeMS) {
    const auto count = static_cast<int32_t>(m_Path.nodes.size());
    // Also catches the initial -1 and an emptied path. The owner only stands still here;
    // TickSeekPath decides at a later tick whether to search again or to end the walk.
    if (m_curWaypointCount < 0 || m_curWaypointCount >= count) {
        m_bIsSeekMoveFinished = true;
        StandStill();
        return;
    }
    const MyInt3 position = m_OwnerObj->Position();
    const MyFactor length = StepLength(uDeltaTimeMS);
    MyInt3 target = WayPoint(m_curWaypointCount);
    // Ends one behind the point that is aimed at: the next turn heads for the one after it.
    while (m_curWaypointCount < count && Utils::GetHorizontalDistance(target, position) < length) {
        // The first pass reads the same point again. With three nodes, a count of 0 and only
        // nodes[1] within reach, the second pass takes nodes[2] and leaves the count at 2.
        target = WayPoint(m_curWaypointCount);
        m_curGraphNode = m_Path.nodes[m_curWaypointCount++].node;
    }
    MyInt3 way(target.x - position.x, 0, target.z - position.z);
    // Measured before Normalize, which changes the vector in place.
    const MyFactor distance = way.factorMagnitude();
    // The smaller of the two keeps the step from overshooting the point.
    const MyInt3 step = way.Normalize() * IntMath::Min(distance, length);
    // Must come before the step, since SimpleMove turns only an owner that is moving.
    m_OwnerObj->SetIsMoving(step != MyInt3::zero);
    SimpleMove(step, false, true);
    // Read back from the owner, because SimpleMove may have changed the height.
    m_PathPosition = m_OwnerObj->Position();
}

bool MovementLogic::DirectionMoveWithRayCast(MyInt3 direction, MyFactor distance, bool isFacing) {
    if (!m_OwnerObj)
        return false;
    const MyInt3 position = m_OwnerObj->Position();
    const MyInt3 asked = direction;
    const NavMesh& mesh = ObstacleManager::Instance().Mesh();
    // Each pass starts from the same position with the full distance, so failed tries leave the
    // owner where it was.
    for (int32_t i = 0; i < SLIDES; ++i) {
        // The ray reaches one radius beyond the step to keep the body out of the wall: radius 1/2
        // and step 1/5 make a ray of 7/10.
        const MyInt3 end = position + direction * m_OwnerObj->Radius() + direction * distance;
        NavHit hit;
        if (!mesh.Linecast(position, end, m_curGraphNode, hit)) {
            SimpleMove(direction * distance, true, isFacing);
            m_LastMoveDirection = direction;
            return true;
        }
        // Along the edge, the way the owner was going. After a sharp turn of the stick, the way it points.
        const bool isTurned = MyInt3::AngleInt(m_lastControlDir, direction) > SMALL_TURN &&
                              MyInt3::AngleInt(m_LastMoveDirection, direction) > QUARTER_TURN;
        const MyInt3 wanted = isTurned ? direction : m_LastMoveDirection;
        // An edge has two directions, and the one within 90 degrees of the wanted way is taken.
        // For wanted (1000, 0, 0) and tangent (-800, 0, 600) the angle is about 143 degrees, so it
        // becomes (800, 0, -600).
        direction = MyInt3::AngleInt(hit.tangent, wanted) <= QUARTER_TURN ? hit.tangent : -hit.tangent;
        direction.Normalize();
    }
    m_LastMoveDirection = asked; // in a corner the way it came decides nothing: next turn the stick does
    return false;
}

void MovementLogic::SimpleMove(MyInt3 offset, bool isChecked, bool isFacing) {
    // Added before the next line normalizes the offset in place, which loses its length.
    MyInt3 position = m_OwnerObj->Position() + offset;
    m_curSimpleMoveDir = offset.Normalize();
    if (isFacing && m_OwnerObj->IsMoving())
        m_OwnerObj->FaceToDir(m_curSimpleMoveDir, true);
    const NavMesh& mesh = ObstacleManager::Instance().Mesh();
    if (!mesh.IsEmpty()) {
        if (isChecked && IsTribe()) {
            const int32_t node = mesh.GetNearest(position);
            // The owner stays put, though its step direction and facing have already changed.
            if (!mesh.IsWalkable(node))
                return;
            m_curGraphNode = node;
        }
        if (m_OwnerObj->GetObjType() != ObjType::OBJ_SUMMONED) // which may fly
            position.y = mesh.GroundHeight(position);
    }
    m_OwnerObj->SetPosition(position);
}

void MovementLogic::StandStill() {
    m_curSimpleMoveDir = MyInt3::zero;
    m_OwnerObj->SetIsMoving(false);
}

void MovementLogic::MoveTo(MyInt3 targetPos, const MyAction<>& myAction) {
    if (!CanBegin())
        return;
    m_MoveType = MoveTypeEnum::POSITION;
    const MyInt3 ground = PathFindingHelper::GetGroundPosition(targetPos);
    if (Utils::GetHorizontalDistance(ground, m_OwnerObj->Position()) <= SHORTEST_WALK) {
        // Cleared before the new action runs, which may itself start a walk and store another one
        // here. The old action is dropped without being run.
        m_MoveOverAction = nullptr;
        Run(myAction);
        return;
    }
    m_moveTargetPos = ground;
    m_TraceMoveTargetObjId = -1;
    // Nothing moves yet: the flag makes the next tick look for the path.
    m_bIsBeginMove = m_bIsNeedRecalcSeekPath = true;
    m_MoveOverAction = myAction;
}

void MovementLogic::MoveTo(int32_t targetObjId, ObjType objType, const MyAction<>& myAction) {
    if (!CanBegin() || !ObjManager::Instance().FindObjInScene(targetObjId, objType))
        return;
    m_MoveType = MoveTypeEnum::POSITION;
    // The target position is not set here; TickSeekPath fills it in once it finds the object far
    // away.
    m_TraceMoveTargetObjId = targetObjId;
    m_TraceMoveTargetObjType = objType;
    m_bIsBeginMove = m_bIsNeedRecalcSeekPath = true;
    m_MoveOverAction = myAction;
}

void MovementLogic::MoveToDirection(MyInt3 direction) {
    if (!CanBegin())
        return;
    m_TraceMoveTargetObjId = -1;
    m_MoveType = MoveTypeEnum::DIRECTION;
    // Saved before it is overwritten, so that a slide can tell a sharp turn from a small one.
    m_lastControlDir = m_MoveDirection;
    m_MoveDirection = direction.Normalize();
    m_OwnerObj->FaceToDir(m_MoveDirection, true);
    m_bIsBeginMove = true;
}

bool MovementLogic::StopMove() {
    m_MoveType = MoveTypeEnum::NONE;
    if (!m_OwnerObj || !m_bIsBeginMove)
        return false;
    StandStill();
    m_bIsBeginMove = false;
    m_bIsSeekMoveFinished = true;
    m_TraceMoveTargetObjId = -1;
    // A tween that is cut off here gives its speed back, but its callback is not run.
    if (std::exchange(m_bIsOnTweenMove, false))
        m_OwnerObj->ResetSpeed();
    ForgetPath();
    // Emptied before it runs and run last, so a walk started by the action keeps its own state and
    // callback.
    Run(std::exchange(m_MoveOverAction, nullptr));
    return true;
}

void MovementLogic::TweenMove(MyInt3 targetPos, MyFactor fSpeed, const MyAction<>& tweenMoverOverDelegate,
                              bool isTweenMoveWithCast) {
    if (!m_OwnerObj)
        return;
    // Without speed no new tween starts, so the flag of one that is still running must stay.
    if (fSpeed > 0)
        m_isTweenMoveWithCast = isTweenMoveWithCast;
    StartTweenMove(targetPos, fSpeed, tweenMoverOverDelegate);
}

void MovementLogic::TweenMove(MyInt3 targetPos, int32_t nSpeed, const MyAction<>& tweenMoverOverDelegate) {
    if (m_OwnerObj)
        StartTweenMove(targetPos, MyFactor(nSpeed, 1), tweenMoverOverDelegate);
}

void MovementLogic::StartTweenMove(MyInt3 targetPos, MyFactor fSpeed,
                                   const MyAction<>& tweenMoverOverDelegate) {
    // Also keeps the division below from meeting zero. A tween already under way goes on.
    if (fSpeed <= 0) {
        Run(tweenMoverOverDelegate);
        return;
    }
    const MyInt3 position = m_OwnerObj->Position();
    m_bIsOnTweenMove = true;
    // Rounded down: 1 unit at speed 3 takes 333 ms. The distance includes height, as the direction
    // does.
    m_TotalTweenMoveTime =
        static_cast<uint32_t>((Utils::GetDistance(targetPos, position) * 1000 / fSpeed).floorInt());
    m_curTweenMoveDir = (targetPos - position).Normalize();
    m_TweenMoverOverDelagate = tweenMoverOverDelegate;
    m_AccumulatorTweenMoveTime = 0;
    m_OwnerObj->SetAttrMoveSpeed(fSpeed);
}

void MovementLogic::TickTweenMove(uint32_t uDeltaTimeMS) {
    const uint32_t left = m_TotalTweenMoveTime - m_AccumulatorTweenMoveTime;
    m_AccumulatorTweenMoveTime += uDeltaTimeMS;
    // Only the time left counts in the last tick: with 375 ms in total, 360 gone and a tick of 40,
    // the step covers 15.
    const MyFactor length = StepLength(std::min(left, uDeltaTimeMS));
    if (m_isTweenMoveWithCast)
        DirectionMoveWithRayCast(m_curTweenMoveDir, length, false);
    else
        SimpleMove(m_curTweenMoveDir * length, true, true);
    if (left <= uDeltaTimeMS)
        OnTweenMoveOver();
}

void MovementLogic::OnTweenMoveOver() {
    if (!m_OwnerObj)
        return;
    m_curSimpleMoveDir = MyInt3::zero;
    // Cleared before the callback, because CanBegin refuses walks while a tween runs.
    m_bIsOnTweenMove = false;
    ForgetPath();
    m_OwnerObj->ResetSpeed();
    Run(m_TweenMoverOverDelagate);
}

void MovementLogic::ForceMoveToPos(MyInt3 pos) {
    if (!m_OwnerObj)
        return;
    // Neither walls nor ground are minded. A path walk notices the jump by its stored position and
    // searches anew if the target is far.
    m_OwnerObj->SetPosition(pos);
    m_curGraphNode = ObstacleManager::Instance().Mesh().GetNearest(pos);
}

} // namespace client
