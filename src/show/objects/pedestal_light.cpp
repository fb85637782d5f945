/*
 * Passes a pedestal's state on to the PedestalController of its model. Init looks that up once, so
 * the model must be set up before this part, as ShowPart's order has it; without a controller both
 * calls do nothing.
 */
#include "show/objects/pedestal_light.h"

#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour.h"

namespace client {

void PedestalLight::Init(ObjBehaviour* objBehaviour) {
    const ModelComponent* shown = objBehaviour->Get<ModelComponent>();
    if (const Node* model = shown ? shown->ModelTransform() : nullptr)
        m_PedestalController = model->GetComponent<PedestalController>();
}

void PedestalLight::StartPlayPercent(float duration) {
    if (m_PedestalController)
        m_PedestalController->ChangeState(PedestalStatus::PS_BLUE, duration);
}

void PedestalLight::SetPedestalCanPick(bool canPick) {
    if (m_PedestalController)
        m_PedestalController->ChangeState(canPick ? PedestalStatus::PS_GREEN : PedestalStatus::PS_RED, -1);
}

} // namespace client
