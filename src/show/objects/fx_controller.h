#pragma once

#include "core/pooled_obj.h"
#include "engine/scene/node.h"

namespace client {

class AnimationPlayer;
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
    void SetVisible(bool isVisible); // its own part in it

    // Another one for each time that it was played, 0 while it is not.
    int32_t PlayNumber() const { return m_Settings.PlayNumber; }

    void Awake() override;
    void Update() override;
    void LateUpdate() override;

    void Alloc() override {} // also when a parent is shown again: it goes on then
    void Release() override; // gives the effect back to the pool

private:
    struct Settings {
        int32_t EffectId = -1, PlayNumber = 0;
        float RemainDuration = 0, RemainDelay = 0; // seconds; no duration means no end
        bool IsInScene = false, IsAlongTerrain = false, IsFollowOwner = true, IsLine = false;
        bool IsVisible = false; // false for a moment that began hidden: it isn't made up for
        bool CanSeeMe = true;   // its owner shows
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
    std::vector<Ref<AnimationPlayer>> m_Players; // that play at once
    Ref<ParticleSystemOptimizer> m_Optimizer;
    Ref<LineRenderer> m_Line;
};

// An effect for as long as it plays. Later its node serves others, and this holds none.
class PlayedEffect {
public:
    PlayedEffect() = default;
    explicit PlayedEffect(FXController* controller)
        : m_Controller(controller), m_Number(controller ? controller->PlayNumber() : 0) {}
    explicit PlayedEffect(const Node* effect)
        : PlayedEffect(effect ? effect->GetComponent<FXController>() : nullptr) {}

    FXController* Get() const {
        FXController* controller = m_Controller;
        return controller && m_Number != 0 && controller->PlayNumber() == m_Number ? controller : nullptr;
    }
    Node* GetNode() const {
        const FXController* controller = Get();
        return controller ? controller->GetNode() : nullptr;
    }

private:
    Ref<FXController> m_Controller;
    int32_t m_Number = 0;
};

} // namespace client
