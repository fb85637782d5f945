#pragma once

#include "battle/flow/events/combat_event.h"

// The safe area, the poison and the sunshine. In other kinds of battle these do nothing.
namespace client {

// Chooses all safe areas, each within the one before it.
class InitSafeAreaEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;

private:
    bool ReadRadii(std::vector<MyFactor>& radii) const;
    static MyInt3 RandomPos(const std::vector<MyInt3>& points, MyInt3 center, MyFactor maxDistance);
};

class CreateSafeAreaEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

class SafeAreaCollapseEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

// Only its tips and music.
class OpenSafeWayEvent final : public CombatEvent {};

class UpdatePoisonDamage final : public CombatEvent {
protected:
    void OnEventActivate() override;
};
class UpdateScenePoisonDamage final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

class CreateSunshineAreaEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};
class UpdateSunshineValueEvent final : public CombatEvent {
protected:
    void OnEventActivate() override;
};

} // namespace client
