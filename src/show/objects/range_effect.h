#pragma once

#include "engine/render/material.h"
#include "engine/scene/node.h"
#include "show/objects/obj_show_component.h"

#include <vector>

namespace client {

struct RangeEffectState {
    Ref<Node> m_Root;
    Ref<Node> m_EffectObj;
    std::vector<MaterialPtr> m_MaterialList;
};

// Shows on the ground how near one must come to an altar, a heap or a grave.
class RangeEffect : public Pooled<RangeEffectState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::RANGE_EFFECT;

    void Init(ObjBehaviour* objBehaviour) override;
    // The first effect stays, whatever a later call names.
    void InitScale(int32_t effectId, float scale, const Color& color);
    void ChangeColor(const Color& color);
    void SetVisible(bool isVisible) override;

protected:
    void OnRelease() override;

private:
    void InitEffect(int32_t effectId);
};

} // namespace client
