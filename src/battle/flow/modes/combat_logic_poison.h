#pragma once

#include "battle/flow/modes/combat_logic_field.h"

namespace client {

struct SafeAreaData {
    MyInt3 CenterPos;
    MyFactor Radius = MyFactor::zero; // world units

    STATE_MEMBERS(CenterPos, Radius)
};

// Times are milliseconds; the safe area has a clock of its own, which stops with the battle.
struct PoisonState {
    uint32_t m_uSafeAreaTicktime = 0;
    std::vector<SafeAreaData> m_SafeAreaDataList; // the largest first; each collapses to the next
    int32_t m_nCurSafeAreaIndex = -1;
    uint32_t m_uCurSafeAreaStartCollapseTime = 0;
    uint32_t m_uCurSafeAreaCollapseTotalTime = 0;
    MyInt3 m_CurSafeAreaCenter;
    MyFactor m_fCurSafeAreaRadius = MyFactor::zero;
    bool m_bIsSafeAreaCollapsing = false;
    int32_t m_nPlayerPoisonMaxValue = 0;
    int32_t m_nPlayerMeatPoisonMaxValue = 0;
    bool m_bIsPoisonDamageMeat = false;
    int32_t m_nAddPoisonDeltaTime = 0; // outside of the safe area, as is the next
    int32_t m_nAddPoisonValue = 0;
    int32_t m_nScenePoisonDeltaTime = 0; // everywhere, as is the next; -1 for none
    int32_t m_nScenePoisonValue = 0;

    STATE_MEMBERS(m_uSafeAreaTicktime, m_SafeAreaDataList, m_nCurSafeAreaIndex,
                  m_uCurSafeAreaStartCollapseTime, m_uCurSafeAreaCollapseTotalTime, m_CurSafeAreaCenter,
                  m_fCurSafeAreaRadius, m_bIsSafeAreaCollapsing, m_nPlayerPoisonMaxValue,
                  m_nPlayerMeatPoisonMaxValue, m_bIsPoisonDamageMeat, m_nAddPoisonDeltaTime,
                  m_nAddPoisonValue, m_nScenePoisonDeltaTime, m_nScenePoisonValue)
};

// Poison everywhere but in the safe area, which shrinks and wanders. The battle's events say when.
class CombatLogic_Poison final : public CombatLogic_Field, protected PoisonState {
public:
    CombatLogic_Poison();
    void ReadState(StateReader& reader) const override;
    void OnCombatOpen() override;
    void OnSafeAreaTick(uint32_t uDeltaTimeMS) override;
    int32_t GetRandomRevivePointId() override; // in the safe area

    void AddSafeAreaData(MyInt3 pos, MyFactor radius);
    void CreateFirstSafeArea();
    void StartSafeAreaCollapse(int32_t time);

    bool IsHaveSafeArea() const { return m_nCurSafeAreaIndex >= 0 && !m_SafeAreaDataList.empty(); }
    MyInt3 CurSafeAreaCenter() const { return m_CurSafeAreaCenter; }
    MyFactor CurSafeAreaRadius() const { return m_fCurSafeAreaRadius; }
    bool IsSafeAreaCollapsing() const { return m_bIsSafeAreaCollapsing; }
    SafeAreaData BeginCollapseSafeArea() const; // the circle that a collapse starts from
    SafeAreaData EndCollapseSafeArea() const;   // and what it ends at
    void ShowSafeArea() const;

    int32_t PlayerPoisonMaxValue() const { return m_nPlayerPoisonMaxValue; }
    int32_t PlayerMeatPoisonMaxValue() const { return m_nPlayerMeatPoisonMaxValue; }
    bool IsPoisonDamageMeat() const { return m_bIsPoisonDamageMeat; }
    int32_t AddPoisonDeltaTime() const { return m_nAddPoisonDeltaTime; }
    int32_t AddPoisonValue() const { return m_nAddPoisonValue; }
    void SetAddPoison(int32_t deltaTime, int32_t value);
    bool HasScenePoison() const { return m_nScenePoisonDeltaTime != -1; }
    int32_t ScenePoisonDeltaTime() const { return m_nScenePoisonDeltaTime; }
    int32_t ScenePoisonValue() const { return m_nScenePoisonValue; }
    void SetScenePoison(int32_t deltaTime, int32_t value);
};

} // namespace client
