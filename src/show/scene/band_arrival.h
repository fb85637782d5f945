#pragma once

#include "engine/scene/node.h"

namespace client {

class Obj_MainPlayer;

// The battle's first seconds: a fire burns where the player's band will gather. Its people come out of dust
// and feathers as soon as they may act, and cheer until the battle opens. It stands in the scene.
class BandArrival : public Component {
    CLIENT_COMPONENT(BandArrival, Component)
public:
    Ref<Node> m_Fire, m_Burst, m_Smoke; // one after the other

    void Update() override;

private:
    enum class Phase : uint8_t { NOBODY, FIRE, BAND, SMOKE };

    static void LetCheer(const Obj_MainPlayer& player, bool isCheering);

    Phase m_Phase = Phase::NOBODY;
    float m_Time = 0; // seconds since the battle opened
};

} // namespace client
