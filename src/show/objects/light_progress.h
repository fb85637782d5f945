#pragma once

#include "engine/scene/node.h"
#include "show/objects/obj_show_component.h"

#include <vector>

namespace client {

struct LightProgressState {
    Ref<Node> m_Root;
    int32_t m_LightOnEffectId = -1; // played when a light goes on
    int32_t m_LightCount = 0;
    std::vector<Ref<Node>> m_LightBase, m_LightLoop; // what stands there, and what burns on it
    int32_t m_LightOnIndex = -1;                     // the last one that burns
};

// A ring of lights around an object that go on one by one.
class LightProgress : public Pooled<LightProgressState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::LIGHT_PROGRESS;

    void Init(ObjBehaviour* objBehaviour) override;
    void InitProgress(int32_t baseEffectId, int32_t loopEffectId, int32_t onEffectId, int32_t count,
                      float radius, float percent);
    void UpdateProgress(float percent); // from 0 to 1

    static int32_t GetLightOnIndexByPercent(float percent, int32_t count);

protected:
    void OnRelease() override;

private:
    Node* CreateLight(int32_t effectId, float x, float z) const;
};

} // namespace client
