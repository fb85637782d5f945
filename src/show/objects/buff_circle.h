#pragma once

#include "engine/effects/ring_mesh.h"
#include "engine/scene/node.h"
#include "show/objects/obj_show_component.h"

#include <vector>

namespace client {

struct BuffCircleState {
    struct BuffEffectData {
        int32_t EffectId;
        Ref<Node> Template;
        float Scale, Height;
    };
    struct Icon {
        int32_t EffectId;
        Ref<Node> Object;
    };

    const ObjBehaviour* m_Owner = nullptr;
    std::vector<BuffEffectData> m_BuffDataList; // in the order in which they came
    std::vector<Icon> m_IconList;
    Ref<Node> m_IconRoot;
    Ref<RingMesh> m_CircleRingMesh;
    float m_LastRadius = 0;
};

// A ring around the feet of who carries buffs, with an icon for each. It turns slowly.
class BuffCircle : public Pooled<BuffCircleState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::BUFF_CIRCLE;

    void Init(ObjBehaviour* objBehaviour) override { m_Owner = objBehaviour; }
    void AddBuff(int32_t effectId);
    void RemoveBuff(int32_t effectId); // the last of that kind
    void Update() override;
    void SetVisible(bool isVisible) override;

protected:
    void OnRelease() override;

private:
    void InitTransform();
    Color GetTeamColor() const;
    void UpdateCircle();
};

} // namespace client
