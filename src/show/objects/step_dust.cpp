#include "show/objects/step_dust.h"

#include "engine/effects/particle_system.h"
#include "show/objects/obj_behaviour.h"

namespace client {

CLIENT_COMPONENT_FIELDS(StepDust, m_ParticleSystem)

void StepDust::Update() {
    const auto* shown = GetNode()->GetComponentAbove<ObjBehaviour>();
    const Obj* tribe = shown ? shown->OwnerObj() : nullptr;
    const bool isRunning = tribe && tribe->IsMoving() && shown->IsVisible();
    // It also plays when it comes into view.
    if (!m_ParticleSystem || m_ParticleSystem->IsPlaying() == isRunning)
        return;
    if (!isRunning) {
        m_ParticleSystem->Stop(); // what there is settles
        return;
    }
    m_ParticleSystem->m_Radius = tribe->Radius().single() * 0.8f;
    m_ParticleSystem->Play();
}

} // namespace client
