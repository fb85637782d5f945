/*
 * Sets up and lets go of what a scene's show needs, and moves the camera among the player's team.
 * Init sees to the camera first and then, in battle scenes only, to the roots, controllers and
 * managers. Release drops the references again. It asks RunningScene which kind of scene to clear,
 * so it must run while that still names the scene being left.
 */
#include "show/scene/scene_show_manager.h"

#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/running_scene.h"
#include "engine/platform/screen.h"
#include "event/event_define.h"
#include "lobby/user_preference_data.h"
#include "show/camera/camera_controller.h"
#include "show/effects/area_controller.h"
#include "show/indicators/skill_indicator_controller.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/scene/shadow_manager.h"
#include "show/shown_scene.h"

namespace client {

namespace {

void CreateRoot(Ref<Node>& root, const char* name) {
    if (!root)
        root = Node::Create(name);
}

} // namespace

CameraController* SceneShowManager::GetCameraController() const {
    return m_CameraController;
}

SkillIndicatorController* SceneShowManager::GetSkillIndicatorController() const {
    return m_SkillIndicatorController;
}

AreaController* SceneShowManager::SceneAreaController() const {
    return m_SceneAreaController;
}

void SceneShowManager::Init() {
    InitCamera();
    if (RunningScene::Current().IsOnBattleScene())
        InitBattle();
}

void SceneShowManager::InitCamera() {
    // Comes before the search for the camera, so the host is set even in a scene without a main
    // camera, where MainCamera gives null.
    SceneCameras::SetHost(this);
    m_MainCamera = Camera::Main();
    if (!m_MainCamera)
        return;
    m_MainCamera->m_Viewport = SafeViewport();
    m_CameraController = m_MainCamera->GetNode()->GetComponentAbove<CameraController>(); // entered once more
    // Outside of loading scenes, a camera without a controller is hung below a new root that
    // carries one. On a later entry that controller is found above the camera, and no second root
    // is made.
    if (!RunningScene::Current().IsOnLoadingScene() && !m_CameraController) {
        Node* root = Node::Create("CameraRoot");
        m_MainCamera->GetNode()->SetParent(root);
        m_CameraController = root->AddComponent<CameraController>();
        m_CameraController->Init(m_MainCamera);
    }
    ResetFocusTeamMemberIndex();
}

// On a screen 2000 wide, with a safe area that starts at 100 and is 1800 wide, the result is
// {0.05, 0, 0.9, 1}: shares of the width, at full height.
Vector4 SceneShowManager::SafeViewport() {
    const Screen::Area safe = Screen::SafeArea();
    const auto width = static_cast<float>(Screen::Width());
    return {static_cast<float>(safe.x) / width, 0, static_cast<float>(safe.width) / width, 1};
}

// Each root has to exist before the controller that is added to it. What is still there is kept,
// not made twice.
void SceneShowManager::InitBattle() {
    CreateRoot(m_SceneEffectRoot, "SceneEffectRoot");
    ShownScene::Current().EffectRoot = m_SceneEffectRoot;
    ShadowManager::Instance().Init();
    ObjBehaviourManager::Instance().Init();
    CreateRoot(m_RecycleObjRoot, "RecycleObjRoot");
    const std::vector<Node*> sounds = Node::FindAllTagged("SceneSoundEffect");
    m_SceneAudioSources.assign(sounds.begin(), sounds.end());
    // Has to follow the filling of the list, which SetSceneSoundEffect walks.
    if (!UserPreferenceData::IsOpenSoundEffect())
        SetSceneSoundEffect(false);
    CreateRoot(m_SkillIndicatorRoot, "SkillIndicatorRoot");
    if (!m_SkillIndicatorController)
        m_SkillIndicatorController = m_SkillIndicatorRoot->AddComponent<SkillIndicatorController>();
    if (!m_SceneAreaController) {
        m_SceneAreaController = m_SceneEffectRoot->AddComponent<AreaController>();
        m_SceneAreaController->Init();
    }
}

void SceneShowManager::Release() {
    m_MainCamera = nullptr;
    m_CameraController = nullptr;
    if (RunningScene::Current().IsOnBattleScene())
        ReleaseBattle();
    else
        ReleaseFakeObjRoot();
}

// The nodes themselves go with their scene.
void SceneShowManager::ReleaseBattle() {
    // With these references empty, the next InitBattle makes new roots and controllers.
    m_SkillIndicatorController = nullptr;
    m_SceneAreaController = nullptr;
    m_SceneEffectRoot = m_SkillIndicatorRoot = m_RecycleObjRoot = nullptr;
    ShadowManager::Instance().Release();
    m_SceneAudioSources.clear();
    ObjBehaviourManager::Instance().Release();
}

void SceneShowManager::SetSceneSoundEffect(bool isActive) {
    for (const Ref<Node>& sound : m_SceneAudioSources) {
        if (sound)
            sound->SetActive(isActive);
    }
}

void SceneShowManager::LookAtTeamMember(int32_t step) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (!m_CameraController || player == nullptr)
        return;
    const std::vector<int32_t> members =
        CombatManager::Instance().PlayerCombatDataContainer().GetTeamUneliminatedPlayerObjIdList(
            player->GetTeamType());
    const auto count = static_cast<int32_t>(members.size());
    if (count == 0)
        return;
    const Obj_Tribe* watched = m_CameraController->FocusPlayer();
    // The only one left is watched already: nothing changes, and CloseBattleResultTip is not sent
    // either.
    if (count == 1 && watched != nullptr && watched->ObjID() == members[0])
        return;
    // The first look starts at 0 in either direction. Later, adding count keeps the sum from going
    // negative, since % would keep the sign: among four, from 0 by -1, (0 - 1 + 4) % 4 gives 3.
    // The modulo also brings the index back into range when the list has shrunk.
    const int32_t index =
        count == 1 || m_FocusMemberIndex == -1 ? 0 : (m_FocusMemberIndex + step + count) % count;
    // The index is stored only if the tribe was found; otherwise the next step starts from the old
    // one.
    if (Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(members[static_cast<size_t>(index)])) {
        m_CameraController->SetFocusPlayer(tribe);
        m_FocusMemberIndex = index;
    }
    CCEventDefine::CloseBattleResultTip.Dispatch();
}

} // namespace client
