#pragma once

#include "show/effects/pedestal_controller.h"
#include "show/objects/obj_show_component.h"

namespace client {

struct PedestalLightState {
    Ref<PedestalController> m_PedestalController; // of the model
};

// Tells by its colour whether a pedestal can be used.
class PedestalLight : public Pooled<PedestalLightState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::PEDESTAL_LIGHT;

    void Init(ObjBehaviour* objBehaviour) override;
    void StartPlayPercent(float duration); // seconds until it is ready
    void SetPedestalCanPick(bool canPick);
};

} // namespace client
