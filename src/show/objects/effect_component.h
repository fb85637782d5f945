#pragma once

#include "core/my_action.h"
#include "engine/scene/node.h"
#include "show/objects/fx_controller.h"
#include "show/objects/obj_show_component.h"

#include <deque>
#include <unordered_map>
#include <vector>

namespace client {

class TribeRings;
struct Tab_Effect;

// Gets the effect's node, or none where it can't be played.
using PlayEffectDelegate = MyAction<Node*>;

struct EffectComponentState {
    struct Playing {
        int32_t EffectId;
        bool IsInScene; // apart from the object, which it may outlive
        PlayedEffect Effect;
    };
    struct DelayEffectData {
        int32_t EffectId;
        float Duration; // seconds until the next one may follow
    };

    ObjBehaviour* m_Owner = nullptr; // none for the camera's
    Ref<Node> m_EffectObj;
    Ref<Node> m_CommonEffectTransform;
    Ref<Node> m_SceneEffectGameObj;
    std::vector<Playing> m_Playing;                      // oldest first
    std::unordered_map<int32_t, int32_t> m_EffectCounts; // loads since this life began
    std::unordered_map<int32_t, Ref<Node>> m_BindPoints; // found so far, by their rows
    std::deque<DelayEffectData> m_DelayEffects;
    float m_DelayCountDown = 0; // seconds until the next delayed one
    bool m_IsCameraEffect = false;
    bool m_IsVisible = true;
    TribeRings* m_Rings = nullptr; // of a tribe's leader
};

// Plays the effects of one object, or of the camera: at a point of its model, or left behind in the scene.
class EffectComponent : public Pooled<EffectComponentState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::EFFECT;

    void Init(ObjBehaviour* objBehaviour) override;
    void InitOnCamera(Node* camera);
    void Update() override;
    void SetVisible(bool isVisible) override; // what was left in the scene stays as it is

    // An effect line goes from the source to the target.
    void PlayEffect(int32_t effectId, const PlayEffectDelegate& onPlay = {},
                    const ObjBehaviour* source = nullptr, const ObjBehaviour* target = nullptr);
    void PlayEffect(int32_t effectId, const Vector3& position, const Vector3& rotation,
                    const PlayEffectDelegate& onPlay = {});
    void StopEffect(int32_t effectId, bool stopsAll); // else the oldest of that kind
    void StopAllEffect(bool stopsSceneEffects);
    // Plays it once those before it had their time, in milliseconds.
    void PushDelayEffect(int32_t effectId, int32_t duration);

    Node* CommonEffectTransform() const { return m_CommonEffectTransform; }
    TribeRings* Rings() const { return m_Rings; }
    bool IsVisible() const { return m_IsVisible; }
    bool IsPlaying(int32_t effectId) const;
    int32_t GetEffectCountById(int32_t effectId) const;

protected:
    void OnRelease() override;

private:
    struct Place {
        Vector3 Position, Rotation; // in the world
    };
    bool CheckCanPlayEffect(const Tab_Effect* row, int32_t effectId, const PlayEffectDelegate& onPlay);
    Node* GetBindParentTrans(int32_t modelPointId);
    Node* GetSceneEffectObjTrans();
    void LoadEffect(const Tab_Effect& row, const Place* place, const PlayEffectDelegate& onPlay,
                    const ObjBehaviour* source, const ObjBehaviour* target);
    void PutInPlace(const Tab_Effect& row, Node* effect, Node* parent, const Place* place) const;
    void UpdateDelayEffect();
    bool IsNear() const;
};

} // namespace client
