#pragma once

#include "core/singleton.h"
#include "engine/render/scene_cameras.h"

namespace client {

class AreaController;
class CameraController;
class SkillIndicatorController;

// What a scene's show consists of: the camera, the nodes that hold effects and aims, and the objects'
// visuals. The application calls Init once a scene was entered and Release before it is left.
class SceneShowManager final : public SceneCameras {
public:
    static SceneShowManager& Instance() { return *Singleton<SceneShowManager>::GetInstance(); }

    void Init();
    void Release();

    Camera* MainCamera() override { return m_MainCamera; }
    Node* MainCameraTransform() override { return m_MainCamera ? m_MainCamera->GetNode() : nullptr; }
    // None outside of battles.
    CameraController* GetCameraController() const;
    SkillIndicatorController* GetSkillIndicatorController() const;
    AreaController* SceneAreaController() const;

    // Whom of his team an eliminated player watches.
    void LookNextTeamMember() { LookAtTeamMember(1); }
    void LookPrevTeamMember() { LookAtTeamMember(-1); }
    void ResetFocusTeamMemberIndex() { m_FocusMemberIndex = -1; }

    // ---- the small stage that shows a model within a lobby panel (showcase.h). It has a camera of its own,
    // and is made when it is first asked for.
    void InitFakeObjRoot(); // hides it, too; not in battles
    void ShowFakeObj();
    void HideFakeObj();
    Node* FakeObjTrans(); // where the model is put; none in battles
    Node* FakeCamera() const;
    // Shows between two corners of the interface, and nothing stands there any more.
    void SetFakeObjRootPos(Node* topLeft, Node* bottomRight);
    void SetFakeCamera(int32_t cameraType); // a placement or a move, by the number that scripts know
    void ReleaseFakeObjRoot();

    Node* SceneEffectRoot() const { return m_SceneEffectRoot; }
    Node* SkillIndicatorRoot() const { return m_SkillIndicatorRoot; }
    Node* RecycleObjRoot() const { return m_RecycleObjRoot; }

    void SetSceneSoundEffect(bool isActive); // the sounds that belong to the scene itself

private:
    void InitCamera();
    void InitBattle();
    void ReleaseBattle();
    void CreateFakeObjRoot();
    static Vector4 SafeViewport(); // as wide as the screen's safe area
    void LookAtTeamMember(int32_t step);

    Ref<Camera> m_MainCamera;
    Ref<Node> m_FakeObjRoot;
    Ref<Node> m_RecycleObjRoot, m_SceneEffectRoot, m_SkillIndicatorRoot;
    Ref<CameraController> m_CameraController;
    Ref<SkillIndicatorController> m_SkillIndicatorController;
    Ref<AreaController> m_SceneAreaController;
    std::vector<Ref<Node>> m_SceneAudioSources;
    int32_t m_FocusMemberIndex = -1; // in the list of those who still play
};

} // namespace client
