/*
 * Lights the lamp of the given state, puts the other lamps out and plays the state's clip. PS_NONE
 * matches no look, so it puts out all three and starts no clip.
 */
#include "show/effects/pedestal_controller.h"

namespace client {

CLIENT_COMPONENT_FIELDS(PedestalController, m_BlueLightObj, m_RedLightObj, m_GreenLightObj, m_AnimationPlayer,
                        m_BlueAnim, m_RedAnim, m_GreenAnim)

void PedestalController::ChangeState(PedestalStatus status, float duration) {
    struct Look {
        PedestalStatus Status;
        const Ref<Node>& Light;
        const AnimationClipPtr& Clip;
    };
    m_CurStatus = status;
    for (const Look& look : {Look{PedestalStatus::PS_BLUE, m_BlueLightObj, m_BlueAnim},
                             Look{PedestalStatus::PS_RED, m_RedLightObj, m_RedAnim},
                             Look{PedestalStatus::PS_GREEN, m_GreenLightObj, m_GreenAnim}}) {
        if (look.Light)
            look.Light->SetActive(look.Status == status);
        if (look.Status != status || !look.Clip || !m_AnimationPlayer)
            continue;
        // A clip of 2 seconds and a duration of 4 give a speed of 0.5. A duration of 0 or less
        // plays it at speed 1.
        if (AnimationState* state = m_AnimationPlayer->State(look.Clip->Name()))
            state->m_Speed = duration > 0 ? state->Length() / duration : 1;
        m_AnimationPlayer->Play(look.Clip->Name());
    }
}

} // namespace client
