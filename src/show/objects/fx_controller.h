#pragma once

#include "core/pooled_obj.h"
#include "engine/scene/node.h"

namespace client {

class EffectComponent;
class ObjBehaviour;
class LineRenderer;
class ParticleSystemOptimizer;
struct Tab_Effect;

// Stands on each effect: waits out its delay, ends it in time, and keeps it where it belongs.
class FXController : public Component, public PooledBehaviour {
    CLIENT_COMPONENT(FXController, Component)
public:
    void Play(const Tab_Effect& row, EffectComponent* effectComponent, bool isVisible,
              const ObjBehaviour* source, const ObjBehaviour* target);
    void Stop(); // with all of its kind at the same object
    void ShowWithOwner(bool isVisible);
    void SetVisible(bool isVisible); // its own part in it, which is lost when its node was hidden

    void Awake() override;
    void OnEnable() override { Alloc(); }
    void Update() override;
    void LateUpdate() override;

    void Alloc() override { m_Settings = {}; }
    void Release() override; // gives the effect back to the pool

private:
    struct Settings {
        int32_t EffectId = -1;
        float RemainDuration = 0, RemainDelay = 0; // seconds; no duration means no end
        bool IsInScene = false, IsAlongTerrain = false, IsFollowOwner = true, IsLine = false;
        bool IsVisible = false; // one that began hidden is never shown
        bool CanSeeMe = true;
        Vector3 StartPos;
        Quaternion StartRotation;
        Ref<EffectComponent> Component;
        Ref<Node> LineSource, LineTarget;
    };

    void DoPlay();
    void ShowParts(bool isShown);
    void UpdateLine();

    Settings m_Settings;
    std::vector<Ref<Node>> m_Parts;
    Ref<ParticleSystemOptimizer> m_Optimizer;
    Ref<LineRenderer> m_Line;
};

} // namespace client
