#pragma once

#include "core/singleton.h"
#include "engine/render/scene_cameras.h"

namespace client {

// What a scene's show consists of: the camera, the nodes that hold effects and aims, and the objects'
// visuals. The application calls Init once a scene was entered, Update in each frame, and Release before the
// scene is left.
class SceneShowManager final : public SceneCameras {
public:
    static SceneShowManager& Instance() { return *Singleton<SceneShowManager>::GetInstance(); }

    void Init();
    void Release();

    Camera* MainCamera() override { return m_MainCamera; }
    Node* MainCameraTransform() override { return m_MainCamera ? m_MainCamera->GetNode() : nullptr; }
    Node* SceneEffectRoot() const { return m_SceneEffectRoot; }
    Node* SkillIndicatorRoot() const { return m_SkillIndicatorRoot; }
    Node* RecycleObjRoot() const { return m_RecycleObjRoot; }

    // What the camera looks at; near it everything is shown in full.
    Vector3 GetCameraFocusPos() const;
    // From the camera to the place, level and so long; none for a place as high as the camera.
    Vector3 GetCameraDirOffset(Vector3 pos, float r) const;

    void SetSceneSoundEffect(bool isActive); // the sounds that belong to the scene itself

private:
    void InitCamera();
    void InitBattle();
    void ReleaseBattle();

    Ref<Camera> m_MainCamera;
    Ref<Node> m_RecycleObjRoot, m_SceneEffectRoot, m_SkillIndicatorRoot;
    std::vector<Ref<Node>> m_SceneAudioSources;
};

} // namespace client
