#pragma once

#include "battle/flow/combat_points.h"
#include "battle/flow/events/combat_event.h"

// What a map is furnished with.
namespace client {

// One on a random point of each sub type.
class CreateAltarEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};
class CreateRefugeEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

// One on each point.
class CreateResourceBuildingEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};
class CreatePedestalEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};
class CreateSceneBlockEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};
class CreateSceneItemEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

class RemoveSceneBlockEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
    void OnEventStop() override;
};

// On some points of a sub type.
class CreateEnergyPointEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;

private:
    ScenePointMap m_Points; // of the running activation
};

} // namespace client
