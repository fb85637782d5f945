/*
 * Shows a model on a small stage with its own camera, whose picture is cut to a rectangle of the
 * interface. The manager builds the stage when it is first asked for, outside battle scenes, and
 * leaves it hidden until ShowFakeObj. SetFakeObjRootPos takes the two corner nodes, sets the
 * viewport and empties the mount for the next model. From then on the mount turns the model frame
 * by frame, and drags reach it through FakeObjTrans.
 */
#include "show/scene/showcase.h"

#include "config/running_scene.h"
#include "config/settings/global_config.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "engine/animation/animation_player.h"
#include "engine/assets/resource_manager.h"
#include "engine/platform/screen.h"
#include "engine/scene/template.h"
#include "engine/scene/utils_nodes.h"
#include "show/scene/scene_show_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(CameraFakeObject, m_TopLeft, m_BottomRight)
CLIENT_COMPONENT_FIELDS(ShowcaseMount, m_TurnSpeed, m_RestTime)
CLIENT_COMPONENT_FIELDS(ShowcaseHandle, m_DegreesPerPixel)

namespace {

constexpr const char* STAGE = "Prefab/Logic/FakeObjRootNew";
constexpr Vector3 CAMERA_PLACE{0, 1.4f, -10.3f}, CAMERA_ANGLES{1, 0, 0};
// By the number that scripts choose; none for the placement above.
constexpr const char* CAMERA_MOVES[] = {nullptr,       nullptr,
                                        nullptr,       "Move2",
                                        "Move4",       "Move1",
                                        "Move2-1",     "Move4-1",
                                        "Move4",       "Move4-1",
                                        "Move_Matchs", "Move_CancelMatchs",
                                        "Move_Matchs", "Move_CancelMatchs"};

} // namespace

// ---- parts

void CameraFakeObject::Init() {
    auto shown = GetNode()->GetComponentBelow<Camera>(true);
    const Camera* interface = UITouchCamera::CurrentCamera();
    if (!shown || !interface || !m_TopLeft || !m_BottomRight)
        return;
    const Vector3 from = interface->WorldToScreen(m_TopLeft->Position());
    const Vector3 to = interface->WorldToScreen(m_BottomRight->Position());
    const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    // The lower edge comes from the bottom right corner, as screen heights count upwards here. On
    // a screen of 1000 by 500, corners at (100, 400) and (600, 100) give {0.1, 0.2, 0.5, 0.6}.
    // Corners that have crossed give a size of 0 instead of a negative one.
    shown->m_Viewport = {from.x / width, to.y / height, std::max(to.x - from.x, 0.0f) / width,
                         std::max(from.y - to.y, 0.0f) / height};
}

void ShowcaseMount::TurnBy(float degrees) {
    // The remainder keeps its sign, so -350 and another -20 make -10, the same direction as -370.
    m_Turn = std::fmod(m_Turn + degrees, 360.0f);
    m_Rest = m_RestTime;
}

void ShowcaseMount::Reset() {
    m_Turn = 0;
    m_Rest = m_RestTime;
}

void ShowcaseMount::LateUpdate() {
    // The rest runs out first, and the turn goes on from where the finger left it. At the default
    // speed a full round takes 15 seconds.
    if (m_Rest > 0)
        m_Rest -= Clock::DeltaTime();
    else
        m_Turn = std::fmod(m_Turn + m_TurnSpeed * Clock::DeltaTime(), 360.0f);
    GetNode()->SetLocalEuler({0, 180 + m_Turn, 0}); // models look along +z
    // Looked at in every frame, since a model may be put here at any time; one whose layer fits
    // already is left alone.
    for (Node* model : GetNode()->Children()) {
        if (model->Layer() != GetNode()->Layer())
            Utils::SetTransformLayer(*model, GetNode()->Layer());
    }
}

void ShowcaseHandle::OnDrag(Vector2 delta) {
    const Node* mount = SceneShowManager::Instance().FakeObjTrans();
    // A finger moving 100 pixels to the right gives -50 degrees at the default rate.
    if (auto turned = mount ? mount->GetComponent<ShowcaseMount>() : nullptr)
        turned->TurnBy(-delta.x * m_DegreesPerPixel);
}

// ---- the stage

void SceneShowManager::InitFakeObjRoot() {
    // No stage is made on a battle scene, so FakeObjTrans can return null there and its callers
    // must check.
    if (RunningScene::Current().IsOnBattleScene())
        return;
    if (!m_FakeObjRoot)
        CreateFakeObjRoot();
    HideFakeObj();
}

void SceneShowManager::CreateFakeObjRoot() {
    m_FakeObjRoot = ResourceManager::InstantiateResource(STAGE, true);
    if (!m_FakeObjRoot)
        return;
    m_FakeObjRoot->SetName("FakeObjRoot");
    m_FakeObjRoot->SetPosition({});
    // An empty path means a stage without a background.
    const std::string& ground = GlobalConfig::FakeShowBgRootPath();
    const std::shared_ptr<Template> background =
        ground.empty()
            ? nullptr
            : Template::From(ResourceManager::LoadResource(ground, AssetClass::ANY, AssetType::UIMODEL));
    if (background) {
        Node* copy = ResourceManager::InstantiateResource(background->Root(), true, true, true);
        Utils::BindObjToParent(copy, m_FakeObjRoot, {}, {}, ONES);
    }
    // Has to follow the binding of the background, so that this too gets the root's layer.
    Utils::SetTransformLayer(*m_FakeObjRoot, m_FakeObjRoot->Layer());
    if (Node* camera = FakeCamera(); camera && camera->GetComponent<Camera>())
        camera->GetComponent<Camera>()->m_Viewport = SafeViewport();
}

void SceneShowManager::ReleaseFakeObjRoot() {
    if (m_FakeObjRoot)
        ResourceManager::DestroyResourceWithoutRecycle(m_FakeObjRoot, false);
    // With the pointer cleared, the next call of FakeObjTrans builds a new stage.
    m_FakeObjRoot = nullptr;
}

void SceneShowManager::ShowFakeObj() {
    if (m_FakeObjRoot)
        m_FakeObjRoot->SetActive(true);
}

void SceneShowManager::HideFakeObj() {
    if (m_FakeObjRoot)
        m_FakeObjRoot->SetActive(false);
}

Node* SceneShowManager::FakeObjTrans() {
    // A stage made here is still hidden; asking for the mount doesn't show it.
    if (!m_FakeObjRoot)
        InitFakeObjRoot();
    return m_FakeObjRoot ? m_FakeObjRoot->Find("TransformOff") : nullptr;
}

Node* SceneShowManager::FakeCamera() const {
    return m_FakeObjRoot ? m_FakeObjRoot->Find("Camera") : nullptr;
}

void SceneShowManager::SetFakeObjRootPos(Node* topLeft, Node* bottomRight) {
    // Comes before the root is read, because this call may be what creates it.
    Node* mount = FakeObjTrans();
    auto view = m_FakeObjRoot ? m_FakeObjRoot->GetComponent<CameraFakeObject>() : nullptr;
    if (!view)
        return;
    view->m_TopLeft = topLeft;
    view->m_BottomRight = bottomRight;
    // Sets the viewport at once, without waiting for the component's next LateUpdate.
    view->Init();
    if (!mount)
        return;
    // The former model goes, and the next one starts facing the camera, with its rest before it.
    Utils::CleanChildObj(mount);
    if (auto turned = mount->GetComponent<ShowcaseMount>())
        turned->Reset();
}

void SceneShowManager::SetFakeCamera(int32_t cameraType) {
    Node* camera = FakeCamera();
    if (!camera)
        return LogUtil::ErrorLog("Can't Find UI Camera");
    // A number outside the list leaves the camera as it is.
    if (cameraType < 0 || cameraType >= int32_t(std::size(CAMERA_MOVES)))
        return;
    auto player = camera->GetComponent<AnimationPlayer>();
    const char* move = CAMERA_MOVES[cameraType];
    // Number 3 plays "Move2", while 0 to 2 have no move and go on to the fixed placement below.
    if (player && move) {
        player->Play(move);
        return;
    }
    // A move still playing would write over the placement, so it is stopped first.
    if (player)
        player->Stop();
    if (!move) {
        camera->SetLocalPosition(CAMERA_PLACE);
        camera->SetLocalEuler(CAMERA_ANGLES);
    }
}

} // namespace client
