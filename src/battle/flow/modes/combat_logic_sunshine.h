#pragma once

#include "battle/flow/modes/combat_logic_field.h"

namespace client {

struct Tab_CopyScenePoint;
struct Tab_Sunshine;

CLIENT_ENUM(SunshineActionType, SAT_NONE = 0, SAT_COLLAPSE = 1, SAT_MOVE = 2);

// A step of the sunshine: a delay, the action, and a wait. Times are milliseconds.
struct SunshineData {
    SunshineActionType ActionType = SunshineActionType::SAT_NONE;
    MyInt3 StartCenterPos, EndCenterPos;
    MyFactor StartRadius = MyFactor::zero, EndRadius = MyFactor::zero; // world units
    int32_t DelayTime = 0;
    int32_t ActionTime = 0;
    int32_t OverWaitTime = 0;

    STATE_MEMBERS(ActionType, StartCenterPos, EndCenterPos, StartRadius, EndRadius, DelayTime, ActionTime,
                  OverWaitTime)
};

struct SunshineState {
    int32_t m_nPlayerSunshineMaxValue = 0;
    int32_t m_nAddSunshineDeltaTime = 0; // inside of the area, as is the next
    int32_t m_nAddSunshineValue = 0;
    int32_t m_nSunshineAddItemId = 0;
    int32_t m_nAddSunReviveDeltaTime = 0; // what ghosts gain there, as are the next two
    int32_t m_nAddSunReviveValue = 0;
    int32_t m_nSunReviveMaxValue = 0;
    int32_t m_nGhostEliminateTime = 0;
    int32_t m_nGhostReviveImpactId = 0;
    MyFactor m_SunshineInitRange = MyFactor::zero;
    int32_t m_nSunshineFirstDelayTime = 0;

    uint32_t m_uSunshineTicktime = 0; // the area's own clock, which stops with the battle
    uint32_t m_uCurSunshineStartActionTime = 0;
    std::vector<SunshineData> m_SunshineDataList; // the plan
    int32_t m_nCurSunshineAreaIndex = -1;
    MyInt3 m_CurSunshineAreaCenter;
    MyFactor m_fCurSunshineAreaRadius = MyFactor::zero;
    SunshineActionType m_NextSunshineActionType = SunshineActionType::SAT_NONE; // or that which goes on
    bool m_bIsSunshineCollapsing = false;                                       // or about to, as is the next
    bool m_bIsSunshineMoving = false;
    bool m_bIsSunshineDelay = false;
    bool m_bIsSunshineWaiting = false; // after the action
    int32_t m_nSunshineCollapseRemainTime = 0;

    STATE_MEMBERS(m_nPlayerSunshineMaxValue, m_nAddSunshineDeltaTime, m_nAddSunshineValue,
                  m_nSunshineAddItemId, m_nAddSunReviveDeltaTime, m_nAddSunReviveValue, m_nSunReviveMaxValue,
                  m_nGhostEliminateTime, m_nGhostReviveImpactId, m_SunshineInitRange,
                  m_nSunshineFirstDelayTime, m_uSunshineTicktime, m_uCurSunshineStartActionTime,
                  m_SunshineDataList, m_nCurSunshineAreaIndex, m_CurSunshineAreaCenter,
                  m_fCurSunshineAreaRadius, m_NextSunshineActionType, m_bIsSunshineCollapsing,
                  m_bIsSunshineMoving, m_bIsSunshineDelay, m_bIsSunshineWaiting,
                  m_nSunshineCollapseRemainTime)
};

// A place in the sun that wanders and shrinks by a plan, drawn when it appears. In it the dead, who are
// ghosts, may come back to life; when it is gone, so are they.
class CombatLogic_SunShine final : public CombatLogic_Field, protected SunshineState {
public:
    CombatLogic_SunShine();
    void ReadState(StateReader& reader) const override;
    void OnCombatOpen() override;
    void OnSunshineTick(uint32_t uDeltaTimeMS) override;

    // The area moves between the map's points of that type.
    void CreateSunshineAreaAt(const Tab_CopyScenePoint* tabCopyScenePoint, int32_t pointType);

    bool IsHaveSunshineArea() const { return m_nCurSunshineAreaIndex >= 0 && !m_SunshineDataList.empty(); }
    MyInt3 CurSunshineAreaCenter() const { return m_CurSunshineAreaCenter; }
    MyFactor CurSunshineAreaRadius() const { return m_fCurSunshineAreaRadius; }
    bool IsSunshineCollapsing() const { return m_bIsSunshineCollapsing; }
    bool IsSunshineMoving() const { return m_bIsSunshineMoving; }
    bool IsSunshineDelay() const { return m_bIsSunshineDelay; }
    MyInt3 BeginSunshineCenterPos() const;
    MyInt3 EndSunshineCenterPos() const;
    MyFactor EndSunshineRadius() const;
    SunshineActionType NextSunshineActionType() const { return m_NextSunshineActionType; }
    int32_t GetSunshineNextActionRemainSecond() const;
    int32_t SunshineCollapseReamainSec() const; // to the end of the plan

    int32_t PlayerSunshineMaxValue() const { return m_nPlayerSunshineMaxValue; }
    int32_t AddSunshineDeltaTime() const { return m_nAddSunshineDeltaTime; }
    int32_t AddSunshineValue() const { return m_nAddSunshineValue; }
    void SetAddSunshine(int32_t deltaTime, int32_t value);
    int32_t SunshineAddItemId() const { return m_nSunshineAddItemId; }
    int32_t AddSunReviveDeltaTime() const { return m_nAddSunReviveDeltaTime; }
    int32_t AddSunReviveValue() const { return m_nAddSunReviveValue; }
    int32_t SunReviveMaxValue() const { return m_nSunReviveMaxValue; }
    int32_t GhostEliminateTime() const { return m_nGhostEliminateTime; }
    int32_t GhostReviveImpactId() const { return m_nGhostReviveImpactId; }

private:
    // The circle while the plan is drawn.
    struct Pencil {
        MyInt3 center;
        MyFactor radius;
        int32_t moves = 0;
    };
    void PlanRow(const Tab_Sunshine& row, const std::vector<MyInt3>& movePosList, Pencil& pencil);
    void AddStep(SunshineActionType type, MyInt3 endCenter, MyFactor endRadius, int32_t time,
                 int32_t overWaitTime, Pencil& pencil);
    static MyInt3 GetSunshineMovePos(MyInt3 center, MyFactor minRange, MyFactor maxRange,
                                     const std::vector<MyInt3>& posList);

    const SunshineData* StepAt(int32_t index) const; // none outside of the plan
    const SunshineData* EndStep() const;
    void StartSunshineAction(int32_t index);
    void TickAction(const SunshineData& step, int32_t time);
    void ShowSunshineArea() const;
    void OnSunshineCollapseToZero();
};

} // namespace client
