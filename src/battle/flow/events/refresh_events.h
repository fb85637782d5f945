#pragma once

#include "battle/flow/combat_points.h"
#include "battle/flow/events/combat_event.h"

// What comes onto the map and grows back. refresh_tribe_event.h has the players' tribes.
namespace client {

class RefreshNpcEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

// Scatters items around points.
class RefreshSceneItemEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;

private:
    void PlaceAround(int32_t pointId, bool isMeatDue);
    void Place(int32_t itemId, MyInt3 center) const;

    ScenePointMap m_Points, m_AllPoints;      // of the running activation, as is the next
    OrderedMap<int32_t, int32_t> m_ItemCount; // placed so far
};

struct RefreshResourceHeapState {
    OrderedMap<int32_t, int32_t> m_NextRefreshPointList; // heaps by point, chosen for the next activation
    bool m_bCanRefreshPoint = true;                      // they are still to be chosen

    STATE_MEMBERS(m_NextRefreshPointList, m_bCanRefreshPoint)
};

// Chooses and announces heaps some time before they come.
class RefreshResourceHeap final : public Pooled<RefreshResourceHeapState, CombatEvent> {
public:
    void OnEventTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

protected:
    void OnEventActivate() override;

private:
    bool IsOverWithin(int32_t countDown) const;
};

class CreateTalentCardItemEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

} // namespace client
