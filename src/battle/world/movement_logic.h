#pragma once

#include "battle/battle_types.h"
#include "battle/objects/tick_time_accumulator.h"
#include "core/define/obj_type.h"
#include "core/my_action.h"
#include "core/pooled_obj.h"
#include "navigation/nav_mesh.h"

#include <string>

namespace client {

CLIENT_ENUM(MoveTypeEnum, NONE = 0, POSITION = 1, DIRECTION = 2);

struct MovementState {
    Ref<Obj_Character> m_OwnerObj;
    MoveTypeEnum m_MoveType = MoveTypeEnum::NONE;
    bool m_bIsBeginMove = false; // a walk is under way
    MyInt3 m_MoveDirection;      // steered; 1000 long, as are the next two
    MyInt3 m_lastControlDir;
    MyInt3 m_LastMoveDirection = MyInt3::forward; // of the last steered step that succeeded
    MyInt3 m_curSimpleMoveDir;                    // of the last step
    int32_t m_curGraphNode = -1;                  // of the navigation mesh, below the owner

    // The way to a point or behind an object.
    MyInt3 m_moveTargetPos;
    int32_t m_TraceMoveTargetObjId = -1;
    ObjType m_TraceMoveTargetObjType = ObjType::INVALID;
    bool m_bIsSeekMoveFinished = true; // the path is used up, or there was none
    bool m_bIsNeedRecalcSeekPath = false;
    int32_t m_curWaypointCount = -1;
    MyInt3 m_PathPosition; // where the path has led the owner

    // The straight move that goes before everything else.
    bool m_bIsOnTweenMove = false;
    bool m_isTweenMoveWithCast = false; // walls stop it
    MyInt3 m_curTweenMoveDir;
    uint32_t m_AccumulatorTweenMoveTime = 0; // milliseconds, as is the next
    uint32_t m_TotalTweenMoveTime = 0;

    STATE_MEMBERS(m_OwnerObj, m_MoveType, m_bIsBeginMove, m_MoveDirection, m_lastControlDir,
                  m_LastMoveDirection, m_curSimpleMoveDir, m_curGraphNode, m_moveTargetPos,
                  m_TraceMoveTargetObjId, m_TraceMoveTargetObjType, m_bIsSeekMoveFinished,
                  m_bIsNeedRecalcSeekPath, m_curWaypointCount, m_PathPosition, m_bIsOnTweenMove,
                  m_isTweenMoveWithCast, m_curTweenMoveDir, m_AccumulatorTweenMoveTime, m_TotalTweenMoveTime)
};

// The line of marks that the tutorial draws from a target to the player.
struct GuideLineView {
    bool m_IsOnGuide = false;
    MyInt3 m_LastGuideSelfPos;
    MyInt3 m_LastGuideTargetPos;
    Ref<const Obj> m_GuideTargetObj;
    int32_t m_GuideEffectLineId = -1;
    std::string m_GuideFinishEvent; // raised while the player is near the target
    MyFactor m_GuideMaxDistanceToTargetInRange = MyFactor::zero;
    TickTimeAccumulator m_GuideLineTTA;
};

struct MovementView : GuideLineView {
    MyAction<> m_MoveOverAction;
    MyAction<> m_TweenMoverOverDelagate;
};

// Moves one character, by its own speed: along a path to a point or behind an object, or in a steered
// direction, where it slides along what is in the way. A tween move, straight and timed, goes before both.
class MovementLogic final : public Pooled<MovementView, Pooled<MovementState>> {
public:
    void Init(Obj_Character* owner);
    void Tick(uint32_t uDeltaTimeMS);
    void ReadState(StateReader& reader) const;

    // Ignored while the owner may not move or a tween move runs. The action runs when the walk ends, or at
    // once when the target is reached already.
    void MoveTo(MyInt3 targetPos, const MyAction<>& myAction);
    void MoveTo(int32_t targetObjId, ObjType objType, const MyAction<>& myAction);
    void MoveToDirection(MyInt3 direction);
    bool StopMove(); // false when no walk was under way; a tween move then goes on

    // The speed is in world units a second; without any the callback runs at once. The second form minds
    // walls only if the last one did.
    void TweenMove(MyInt3 targetPos, MyFactor fSpeed, const MyAction<>& tweenMoverOverDelegate,
                   bool isTweenMoveWithCast);
    void TweenMove(MyInt3 targetPos, int32_t nSpeed, const MyAction<>& tweenMoverOverDelegate);
    void OnTweenMoveOver();

    // One step of that length, slid along what is in the way. False when the owner is stuck.
    bool DirectionMoveWithRayCast(MyInt3 direction, MyFactor distance, bool isFacing);
    void ForceMoveToPos(MyInt3 pos);

    // A point, or an object's place at each time.
    void ShowGuideLineToTarget(MyInt3 targetPos, int32_t lineEffectId, std::string_view strFinishEvent,
                               MyFactor guideMaxDistanceToTargetInRange);
    void ShowGuideLineToTarget(const Obj& targetObj, int32_t lineEffectId, std::string_view strFinishEvent,
                               MyFactor guideMaxDistanceToTargetInRange);
    void CloseGuideLine(int32_t lineEffectId);

    MyInt3 TargetPos() const { return m_moveTargetPos; }
    MyInt3 MoveDirection() const { return m_MoveDirection; }
    MyInt3 GetCurMoveDir() const { return m_curSimpleMoveDir; }
    bool IsOnTweenMove() const { return m_bIsOnTweenMove; }
    const std::vector<NavPath::Node>& NodePathList() const { return m_Path.nodes; }
    int32_t CurWayPoint() const { return m_curWaypointCount; }
    int32_t CurGraphNode() const { return m_curGraphNode; }

protected:
    void OnRelease() override;

private:
    bool IsTribe() const;
    bool CanBegin() const;
    bool IsFarFrom(MyInt3 position) const;
    MyFactor StepLength(uint32_t milliseconds) const;

    void TickSeekPath();
    void FindSeekPath();
    void ForgetPath();
    MyInt3 WayPoint(int32_t index) const;
    void TickPathMove(uint32_t uDeltaTimeMS);

    void TickTweenMove(uint32_t uDeltaTimeMS);
    void StartTweenMove(MyInt3 targetPos, MyFactor fSpeed, const MyAction<>& tweenMoverOverDelegate);
    void SimpleMove(MyInt3 offset, bool isChecked, bool isFacing);
    void StandStill();

    void StartGuideLine(MyInt3 targetPos, const Obj* targetObj, int32_t lineEffectId,
                        std::string_view strFinishEvent, MyFactor guideMaxDistanceToTargetInRange);
    void TickGuideLine(uint32_t uDeltaTimeMS);
    void FindGuidePath(MyInt3 targetPos);
    void OnShowGuidePathLine(const std::vector<MyInt3>& points) const;

    NavPath m_Path; // empty without one
};

} // namespace client
