#pragma once

#include "engine/scene/node.h"
#include "show/objects/obj_show_component.h"

#include <vector>

namespace client {

struct ApperceiveControllerState {
    const ObjBehaviour* m_Owner = nullptr;
    std::vector<Ref<Node>> m_ArrowList; // one for each enemy, used again
};

// Arrows around a tribe that point at the enemies it senses.
class ApperceiveController : public Pooled<ApperceiveControllerState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::APPERCEIVE;

    void Init(ObjBehaviour* objBehaviour) override;
    void Update() override;

protected:
    void OnRelease() override;

private:
    void AddCache(int32_t count);
};

} // namespace client
