/*
 * Moves a circle along a list of circles and keeps the poison settings that go with it.
 * AddSafeAreaData fills the list, then CreateFirstSafeArea takes its first entry. From there
 * StartSafeAreaCollapse notes the time, and OnSafeAreaTick brings the circle towards the next
 * entry and advances the index on arrival. The current circle also limits where players may
 * revive.
 */
#include "battle/flow/modes/combat_logic_poison.h"

#include "battle/flow/scene_points.h"
#include "battle/random_pick.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_type_poison.h"
#include "core/math/int_math.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

CombatLogic_Poison::CombatLogic_Poison() : CombatLogic_Field(BattleType::POISON) {
    const Tab_CopySceneTypePoison* row =
        m_TabCopyScene ? TableManager::GetCopySceneTypePoisonByID(m_TabCopyScene->CopySceneTypePoisonId, 0)
                       : nullptr;
    // Without a row the maximums stay 0 and the flag false.
    if (!row)
        return;
    m_nPlayerPoisonMaxValue = row->PoisonMaxValue;
    m_nPlayerMeatPoisonMaxValue = row->MeatPoisonMaxValue;
    m_bIsPoisonDamageMeat = row->IsPoisonDamageMeat;
}

void CombatLogic_Poison::ReadState(StateReader& reader) const {
    CombatLogic_Field::ReadState(reader);
    reader.Read<PoisonState>(*this);
}

void CombatLogic_Poison::OnCombatOpen() {
    CombatLogic_Field::OnCombatOpen();
    m_uSafeAreaTicktime = 0;
}

void CombatLogic_Poison::AddSafeAreaData(MyInt3 pos, MyFactor radius) {
    m_SafeAreaDataList.push_back({pos, radius});
}

void CombatLogic_Poison::CreateFirstSafeArea() {
    // The index must be set first, as BeginCollapseSafeArea and IsHaveSafeArea both read it. With
    // an empty list the radius becomes 0 and nothing is shown.
    m_nCurSafeAreaIndex = 0;
    const SafeAreaData first = BeginCollapseSafeArea();
    m_CurSafeAreaCenter = first.CenterPos;
    m_fCurSafeAreaRadius = first.Radius;
    if (!IsHaveSafeArea())
        return;
    ShowSafeArea();
    CCEventDefine::UI_ShowSafeAreaTip.Enqueue();
}

void CombatLogic_Poison::ShowSafeArea() const {
    QueueShow(Show::SceneRefreshUnsafeArea{m_CurSafeAreaCenter.vec3(), m_fCurSafeAreaRadius.single()});
}

// A time of 0 or less makes the area jump to its end on the next tick.
void CombatLogic_Poison::StartSafeAreaCollapse(int32_t time) {
    m_bIsSafeAreaCollapsing = true;
    m_uCurSafeAreaStartCollapseTime = m_uSafeAreaTicktime;
    m_uCurSafeAreaCollapseTotalTime = static_cast<uint32_t>(std::max(time, 0));
}

SafeAreaData CombatLogic_Poison::BeginCollapseSafeArea() const {
    if (m_nCurSafeAreaIndex < 0)
        return {};
    const auto index = static_cast<size_t>(m_nCurSafeAreaIndex);
    return index < m_SafeAreaDataList.size() ? m_SafeAreaDataList[index] : EndCollapseSafeArea();
}

// Past the last entry the last one stands in for the next, so a further collapse changes nothing.
// With fewer than two entries the end has radius 0.
SafeAreaData CombatLogic_Poison::EndCollapseSafeArea() const {
    if (m_SafeAreaDataList.size() < 2)
        return {};
    const auto next = static_cast<size_t>(m_nCurSafeAreaIndex + 1);
    const bool hasNext = m_nCurSafeAreaIndex >= 0 && next < m_SafeAreaDataList.size();
    return hasNext ? m_SafeAreaDataList[next] : m_SafeAreaDataList.back();
}

void CombatLogic_Poison::OnSafeAreaTick(uint32_t uDeltaTimeMS) {
    if (m_CurCombatStatus == CombatStatus::STATUS_OPEN)
        m_uSafeAreaTicktime += uDeltaTimeMS;
    if (!m_bIsSafeAreaCollapsing || !IsHaveSafeArea())
        return;
    const auto total = static_cast<int32_t>(m_uCurSafeAreaCollapseTotalTime);
    // Capped at total, so the circle can't shoot past its end. For a collapse of 10000 ms started
    // at 5000, a clock of 7500 gives 2500 of 10000, and a radius going from 40 to 20 is at 35.
    const auto elapsed =
        std::min(static_cast<int32_t>(m_uSafeAreaTicktime - m_uCurSafeAreaStartCollapseTime), total);
    const SafeAreaData begin = BeginCollapseSafeArea(), end = EndCollapseSafeArea();
    // A total of 0 can't be divided by, so the end is taken directly.
    if (total > 0) {
        m_fCurSafeAreaRadius = IntMath::Lerp(begin.Radius, end.Radius, MyFactor(elapsed, total));
        m_CurSafeAreaCenter = MyInt3::Lerp(begin.CenterPos, end.CenterPos, elapsed, total);
    } else {
        m_fCurSafeAreaRadius = end.Radius;
        m_CurSafeAreaCenter = end.CenterPos;
    }
    ShowSafeArea();
    if (elapsed < total)
        return;
    m_bIsSafeAreaCollapsing = false;
    // The end just reached is the start of the next collapse.
    ++m_nCurSafeAreaIndex;
}

void CombatLogic_Poison::SetAddPoison(int32_t deltaTime, int32_t value) {
    m_nAddPoisonDeltaTime = deltaTime;
    m_nAddPoisonValue = value;
}

// A deltaTime of -1 makes HasScenePoison false.
void CombatLogic_Poison::SetScenePoison(int32_t deltaTime, int32_t value) {
    m_nScenePoisonDeltaTime = deltaTime;
    m_nScenePoisonValue = value;
}

int32_t CombatLogic_Poison::GetRandomRevivePointId() {
    if (!IsHaveSafeArea())
        return CombatLogic_Field::GetRandomRevivePointId();
    std::vector<int32_t> ids;
    // A point on the edge doesn't count, as its distance must be below the radius.
    for (const Tab_CopyScenePoint* point : ScenePoints())
        if (Utils::GetHorizontalDistance(m_CurSafeAreaCenter, ScenePoints::PositionOf(*point)) <
            m_fCurSafeAreaRadius)
            ids.push_back(point->Id);
    // No index is drawn from an empty list; -1 tells that no point lies inside.
    return ids.empty() ? -1 : ids[DrawIndex(ids.size())];
}

} // namespace client
