#pragma once

#include "battle/local_battle.h"
#include "engine/scene/component.h"

namespace client {

// Leads from the launch straight into a battle that needs no server. Without a player of his own in it, who
// watches follows the best tribe that still lives.
class BattleVisit : public Component {
    CLIENT_COMPONENT(BattleVisit, Component)

public:
    static void Begin(const LocalBattleInfo& battle);
    static bool IsOnItsWay(); // to a battle that hasn't begun

    void Start() override { StartRoutine(Visit()); }

private:
    Routine Visit();
    static void FollowTheBest();

    LocalBattleInfo m_Battle;
    bool m_HasBegun = false;
};

} // namespace client
