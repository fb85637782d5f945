#pragma once

#include "battle/local_battle.h"
#include "engine/scene/component.h"

namespace client {

// Leads from the launch straight into a battle that needs no server. Who only watches
// follows one tribe as long as it lives, then the best.
class BattleVisit : public Component {
    CLIENT_COMPONENT(BattleVisit, Component)

public:
    // `rank`: whom to follow at first; 0 for always the best.
    static void Begin(const LocalBattleInfo& battle, int32_t rank);
    static bool IsOnItsWay(); // to a battle that hasn't begun

    void Start() override { StartRoutine(Visit()); }

private:
    Routine Visit();
    void Follow();

    LocalBattleInfo m_Battle;
    int32_t m_Rank = 0;
    int32_t m_Missed = 0; // looks since the player fell for whom a bot plays
    bool m_HasBegun = false;
};

} // namespace client
