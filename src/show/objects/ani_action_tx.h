#pragma once

#include "engine/animation/animation_player.h"

namespace client {

// How a lobby's model moves: it shows what it can, then stands and waits. Scripts and the model's clips call
// it.
class AniActionTx : public Component {
    CLIENT_COMPONENT(AniActionTx, Component)
public:
    Ref<Node> AniObj; // what the clips switch on and off
    Ref<AnimationPlayer> ObjAni;
    float AniTime = 4.5f;    // seconds of the show
    float MatchTime = 0.25f; // for scripts

    void EventTx1(int32_t id);
    void EventTx2(int32_t id);
    void ChangeAniState(); // shows from the beginning
    void AniShowIdle();
    void ChangeMatchAniState(); // waits for a battle

private:
    Routine ShowThenIdle();
};

} // namespace client
