#pragma once

#include "core/pooled_obj.h"
#include "engine/render/material.h"
#include "engine/scene/node.h"
#include "show/effects/ring_list.h"

#include <vector>

namespace client {

class EffectComponent;
class ObjBehaviour;

struct TribeRingsState {
    enum class FadeState { NONE, FADE_IN, FADE_OUT };

    EffectComponent* m_Effects = nullptr;
    const ObjBehaviour* m_Owner = nullptr;
    RingList m_RingMeshList;
    float m_MinRadius = 0, m_MaxRadius = 0; // as the tribe last asked for them
    Ref<Node> m_ArrowObj;
    std::vector<MaterialPtr> m_ArrowMaterialList;
    FadeState m_ArrowFadeState = FadeState::NONE;
    float m_ArrowFadeRunTime = 0; // seconds
    float m_RingLight = -1;       // as last set
};

// The rings at the feet of a tribe's leader, which tell whose he is and how far he reaches, and the arrow
// before them that tells his way.
class TribeRings : public Pooled<TribeRingsState> {
public:
    void Init(EffectComponent* effects, const ObjBehaviour* owner);
    void InitRingMesh(); // the ring effect is there
    void Forget();       // it has gone back to the pool, where others find it
    void Update();

    void ShowRingMesh(); // as far as the tribe is shown
    void CloseRingMesh();
    void UpdateRingMeshScale(float minRadius, float maxRadius);
    void ShockRingMesh() { m_RingMeshList.Shock(); }
    void UnShockRingMesh() { m_RingMeshList.UnShock(); }
    void SetArrowFadeIn() { BeginFade(FadeState::FADE_IN); }
    void SetArrowFadeOut() { BeginFade(FadeState::FADE_OUT); }

private:
    void InitArrow();
    void OnLoadArrow(Node* arrow);
    void BeginFade(FadeState state);
    void SetActive(bool isActive);
    void SetArrowAlpha(float alpha);
    void LightRing(RingMesh& ring);
};

} // namespace client
