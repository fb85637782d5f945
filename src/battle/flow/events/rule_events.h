#pragma once

#include "battle/flow/events/combat_event.h"

// How a battle begins, and what changes its rules.
namespace client {

struct CombatStartState {
    int32_t m_nCountDownTimeCache = 0; // milliseconds, as last shown

    STATE_MEMBERS(m_nCountDownTimeCache)
};

// Counts down to the battle's opening.
class CombatStartEvent final : public Pooled<CombatStartState, CombatEvent> {
public:
    void OnEventTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

protected:
    void OnEventActivate() override;
};

class EnableOperateEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

// Lets the mercenaries gather around their leaders.
class CombatBirthEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

class AIAddImpcatEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

class UpdateSceneItemLimitEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

class UpdateDropTagEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

// Presents the teams before the battle, and one of the strongest above all.
class SortPlayerRankEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

} // namespace client
