#pragma once

#include "battle/state.h"
#include "core/game_component.h"
#include "core/singleton.h"
#include "event/time_event_pool.h"

namespace client {

// Runs the battle's logic of one turn in its fixed order, and brings the battle's managers up before a battle
// and down after it.
class SceneLogicManager final : public IGameLogicComponent {
public:
    static SceneLogicManager& Instance() { return *Singleton<SceneLogicManager>::GetInstance(); }

    void Init() override;
    void PreCreate();
    void PreStart();
    void Start();
    void Tick(uint32_t uDeltaTimeMS) override;
    void Stop();
    void Release() override;
    void ReadState(StateReader& reader) const; // what is ordered for later
    void EnableTick(bool isEnabled) { m_bIsEnableTick = isEnabled; }

    // Calls the action after `delay` milliseconds of battle time, then `repeat` - 1 times more (-1: without
    // end), each `interval` later. Without a delay it runs before this returns. Parameters left out are -1.
    template <typename... P>
    void PushEvent(uint32_t delay, int32_t repeat, int32_t interval, const TimeEventAction<int32_t>& action,
                   P... params) {
        if (m_timeEventPool)
            m_timeEventPool->PushEvent(DelayOf(delay), repeat, interval, action, params...);
    }
    static uint32_t DelayOf(uint32_t delay); // short ones count as none

private:
    TimeEventPool<int32_t>* m_timeEventPool = nullptr; // owned, while a battle is prepared or runs
    bool m_bIsEnableTick = true;
};

} // namespace client
