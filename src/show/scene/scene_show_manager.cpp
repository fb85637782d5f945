#include "show/scene/scene_show_manager.h"

#include "config/running_scene.h"
#include "engine/platform/screen.h"
#include "lobby/user_preference_data.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/scene/shadow_manager.h"

namespace client {

namespace {

void CreateRoot(Ref<Node>& root, const char* name) {
    if (!root)
        root = Node::Create(name);
}

} // namespace

void SceneShowManager::Init() {
    InitCamera();
    if (RunningScene::Current().IsOnBattleScene())
        InitBattle();
}

void SceneShowManager::InitCamera() {
    SceneCameras::SetHost(this);
    m_MainCamera = Camera::Main();
    if (!m_MainCamera)
        return;
    const Screen::Area safe = Screen::SafeArea();
    const auto width = static_cast<float>(Screen::Width());
    m_MainCamera->m_Viewport = {static_cast<float>(safe.x) / width, 0, static_cast<float>(safe.width) / width,
                                1};
}

void SceneShowManager::InitBattle() {
    CreateRoot(m_SceneEffectRoot, "SceneEffectRoot");
    ShadowManager::Instance().Init();
    ObjBehaviourManager::Instance().Init();
    CreateRoot(m_RecycleObjRoot, "RecycleObjRoot");
    const std::vector<Node*> sounds = Node::FindAllTagged("SceneSoundEffect");
    m_SceneAudioSources.assign(sounds.begin(), sounds.end());
    if (!UserPreferenceData::IsOpenSoundEffect())
        SetSceneSoundEffect(false);
    CreateRoot(m_SkillIndicatorRoot, "SkillIndicatorRoot");
}

void SceneShowManager::Release() {
    m_MainCamera = nullptr;
    if (RunningScene::Current().IsOnBattleScene())
        ReleaseBattle();
}

// The nodes themselves go with their scene.
void SceneShowManager::ReleaseBattle() {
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

Vector3 SceneShowManager::GetCameraFocusPos() const {
    if (!m_MainCamera)
        return {};
    const Node* camera = m_MainCamera->GetNode();
    const Vector3 position = camera->Position(), forward = camera->Forward();
    return forward.y < 0 ? position - forward * (position.y / forward.y) : position;
}

Vector3 SceneShowManager::GetCameraDirOffset(Vector3 pos, float r) const {
    if (!m_MainCamera)
        return AXIS_Z;
    const Vector3 way = pos - m_MainCamera->GetNode()->Position();
    if (std::abs(way.y) <= 1)
        return {};
    return Normalized(Vector3{way.x, 0, way.z}) * r;
}

} // namespace client
