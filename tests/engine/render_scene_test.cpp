/*
 * Builds small scenes of coloured boxes, draws them through SceneRenderer and compares single
 * pixels of the screen with the colours expected there. The fixture sets up a main camera above
 * and in front of the origin, Add() puts boxes into the node tree, and Draw() renders the tree and
 * reads the picture back. Other cases draw without a device and use a logging component to hear
 * what the renderer tells about being seen. All share one node tree, which is emptied after each
 * test.
 */
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/scene_renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"

namespace client {

// One face, at z = -1, is turned six times to make a cube of edge 1. Faces share no vertices,
// since each needs its own normal: 24 vertices and 36 indices.
static MeshPtr Box() {
    MeshData data;
    data.subMeshes.resize(1);
    for (Vector3 euler : {Vector3{0, 0, 0}, {0, 90, 0}, {0, 180, 0}, {0, 270, 0}, {90, 0, 0}, {-90, 0, 0}}) {
        Quaternion turn = Quaternion::FromEuler(euler);
        auto first = uint32_t(data.vertices.size());
        for (Vector3 corner : {Vector3{-1, -1, -1}, {-1, 1, -1}, {1, 1, -1}, {1, -1, -1}}) {
            data.vertices.push_back(turn * corner * 0.5f);
            data.normals.push_back(turn * Vector3{0, 0, -1});
        }
        // Indices count through the whole mesh, so the face's first vertex is added: the second
        // face gets 4, 5, 6 and 4, 6, 7.
        for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
            data.subMeshes[0].push_back(first + corner);
    }
    return std::make_shared<Mesh>(data);
}

class RenderSceneTest : public RenderTest {
protected:
    Camera* camera = nullptr;
    MeshPtr box = Box();

    void SetUp() override {
        Node* eye = Node::Create("Eye");
        eye->SetTag("MainCamera");
        camera = eye->AddComponent<Camera>();
        camera->m_Background = {0, 0, 0, 1};
        eye->SetPosition({0, 2, -6});
        eye->LookAt({0, 0, 0});
    }
    void TearDown() override { NodeTree::Clear(); }

    MeshRenderer* Add(const char* shader, Color color, Vector3 position, Vector3 scale = ONES) {
        auto material = std::make_shared<Material>(Shader::Find(shader));
        material->SetColor("_Color", color);
        Node* node = Node::Create("Box");
        node->SetPosition(position);
        node->SetLocalScale(scale);
        auto renderer = node->AddComponent<MeshRenderer>();
        renderer->m_Mesh = box;
        renderer->SetSharedMaterials({material});
        return renderer;
    }

    static Image Draw() {
        SceneRenderer::DrawFrame(&Device());
        return ReadScreen();
    }
};

TEST_F(RenderSceneTest, ShowsThingsWhereTheCameraSaysTheyAre) {
    EXPECT_EQ(Camera::Main(), camera);
    Vector3 place{2, 0.5f, 3};
    Add("Unlit/Texture", {1, 0, 0, 1}, place, {0.2f, 0.2f, 0.2f});
    Image image = Draw();
    Vector3 point = camera->WorldToScreen(place);
    EXPECT_GT(point.x, 200);
    ExpectColor(image, int32_t(point.x), int32_t(point.y), {255, 0, 0});
    ExpectColor(image, int32_t(point.x) + 12, int32_t(point.y), {0, 0, 0});

    for (bool isOrthographic : {false, true}) {
        camera->m_IsOrthographic = isOrthographic;
        // The screen point goes back whole: its z holds the distance, which x and y alone cannot
        // give.
        Vector3 back = camera->ScreenToWorld(camera->WorldToScreen(place));
        EXPECT_LT(Distance(back, place), 1e-4f);
        Vector3 screen = camera->WorldToScreen(place);
        Ray ray = camera->ScreenToRay({screen.x, screen.y});
        // For a direction of length one, the length of this product is the distance between the
        // place and the ray's line.
        EXPECT_LT(Length(Cross(place - ray.origin, ray.direction)), 1e-3f);
    }
}

TEST_F(RenderSceneTest, DrawsTheFarthestGlassFirstUnlessTheOrderSaysOtherwise) {
    // With an alpha of 1, whichever pane is drawn last shows. The middle pixel looks along y = -z
    // / 3 and meets the near pane at y = 1/3, within its half height of 0.5. The near one is made
    // first, so mere order of creation would leave green on top.
    MeshRenderer* near = Add("Unlit/Transparent", {1, 0, 0, 1}, {0, 0, -1}, {1, 1, 0.01f});
    MeshRenderer* far = Add("Unlit/Transparent", {0, 1, 0, 1}, {0, 0, 0}, {3, 3, 0.01f});
    Add("Unlit/Texture", {0, 0, 1, 1}, {0, 0, 1}, {9, 9, 0.01f});
    ExpectColor(Draw(), 160, 120, {255, 0, 0});
    far->SetSortingOrder(1);
    ExpectColor(Draw(), 160, 120, {0, 255, 0});
    near->SetSortingOrder(2);
    ExpectColor(Draw(), 160, 120, {255, 0, 0});
    near->SetSortingOrder(1);
    // With equal sorting orders the distance would decide for red again; the higher queue of the
    // far pane outweighs it.
    far->Materials()[0]->SetRenderQueue(3001);
    ExpectColor(Draw(), 160, 120, {0, 255, 0});
}

TEST_F(RenderSceneTest, OwnMaterialsChangeOneRendererAlone) {
    MeshRenderer* left = Add("Unlit/Texture", {1, 0, 0, 1}, {-1, 0, 0});
    MeshRenderer* right = Add("Unlit/Texture", {0, 0, 0, 1}, {1, 0, 0});
    right->SetSharedMaterials(left->SharedMaterials());
    // Until here both hold the same material. Materials() gives the right one a copy of its own,
    // which then also stands among its shared ones.
    right->Materials()[0]->SetColor("_Color", {0, 1, 0, 1});
    EXPECT_EQ(right->Materials()[0], right->SharedMaterials()[0]);
    Vector3 leftPoint = camera->WorldToScreen({-1, 0, 0}), rightPoint = camera->WorldToScreen({1, 0, 0});
    Image image = Draw();
    ExpectColor(image, int32_t(leftPoint.x), int32_t(leftPoint.y), {255, 0, 0});
    ExpectColor(image, int32_t(rightPoint.x), int32_t(rightPoint.y), {0, 255, 0});
}

// Logs what the renderer tells it. The log is static and emptied by Frame(), so each result holds
// the calls of one frame.
class Witness : public Component {
    CLIENT_COMPONENT(Witness, Component)
public:
    void OnSeen() override { s_Log += "seen "; }
    void OnUnseen() override { s_Log += "unseen "; }
    void OnWillDraw() override {
        s_Log += "draw ";
        if (m_Victim)
            m_Victim->DestroyNow();
    }
    Ref<Node> m_Victim;
    static std::string Frame() { // as a headless client runs it
        s_Log.clear();
        SceneRenderer::DrawFrame(nullptr);
        return s_Log;
    }

private:
    static inline std::string s_Log;
};
CLIENT_COMPONENT_FIELDS(Witness, m_Victim)

TEST_F(RenderSceneTest, TellsComponentsWhatIsSeenWithoutAnyDevice) {
    Node* node = Add("Unlit/Texture", {}, {0, 0, 0})->GetNode();
    node->AddComponent<Witness>();
    EXPECT_EQ(Witness::Frame(), "seen draw ");
    EXPECT_EQ(Witness::Frame(), "draw ");
    node->SetPosition({0, 0, -20}); // behind the camera
    EXPECT_EQ(Witness::Frame(), "unseen ");
    node->SetPosition({0, 0, 0});
    EXPECT_EQ(Witness::Frame(), "seen draw ");
    node->SetActive(false);
    EXPECT_EQ(Witness::Frame(), "unseen ");
    node->SetActive(true);
    node->SetLayer(5);
    camera->m_CullingMask = ~(1u << 5);
    EXPECT_EQ(Witness::Frame(), "");
    camera->m_CullingMask = 1u << 5;
    node->GetComponent<Witness>()->m_Victim = Add("Unlit/Texture", {}, {1, 0, 0})->GetNode();
    node->GetComponent<Witness>()->m_Victim->SetLayer(5);
    // The victim is in view too and ends while the frame is being drawn; the witness must get its
    // calls as usual.
    EXPECT_EQ(Witness::Frame(), "seen draw ");
}

TEST_F(RenderSceneTest, ACharacterIsSeenWhileItWalksIn) {
    Node* node = Node::Create("Hero");
    node->SetPosition({0, 0, -20}); // behind the camera
    node->AddComponent<Witness>();
    auto renderer = node->AddComponent<SkinnedMeshRenderer>();
    MeshData data = box->Data();
    data.bindPoses.resize(1);
    data.boneWeights.assign(data.vertices.size(), {{0}, {1}});
    renderer->m_Mesh = std::make_shared<Mesh>(data);
    renderer->m_Bones = {Node::Create("Hip", node)};
    EXPECT_EQ(Witness::Frame() + Witness::Frame(), "");
    node->SetPosition({0, 0, 0});
    EXPECT_EQ(Witness::Frame(), "seen draw ");
    node->SetPosition({NAN, 0, 0}); // is nowhere
    // Comparisons with NaN are false, so a check that merely asks whether something lies outside
    // would keep it in view.
    EXPECT_EQ(Witness::Frame(), "unseen ");
}

TEST_F(RenderSceneTest, ShadowsFallOnTheGroundAndDoNotAddUp) {
    camera->GetNode()->SetPosition({0, 9, 0});
    camera->GetNode()->SetEuler({90, 0, 0});
    // Half a unit down with a height of 1, its top lies at y = 0, where the shadows are measured.
    Add("Lit/Texture", {1, 1, 1, 1}, {0, -0.5f, 0}, {20, 1, 20});
    auto sun = Node::Create("Sun")->AddComponent<Light>();
    // Light falls at 45 degrees towards +z, so what hangs at height 2 has its shadow around z = 2.
    sun->GetNode()->SetEuler({45, 0, 0});
    sun->m_Intensity = 0.5f;
    // Being 0.6 wide, they cover x from -0.3 to 0.3 and from 0.1 to 0.7: -0.2 lies in one shadow,
    // 0.2 in both.
    for (float x : {0.0f, 0.4f})
        Add("Kestlow/Character", {1, 0, 0, 1}, {x, 2, 0}, {0.6f, 0.6f, 0.6f});
    Image image = Draw();
    // The image is captured by reference, so calls after the next Draw() read the new picture.
    auto brightnessAt = [&](Vector3 place) {
        Vector3 point = camera->WorldToScreen(place);
        return image.Pixel(int32_t(point.x), int32_t(point.y))[1];
    };
    int32_t ground = brightnessAt({0, 0, -3}), single = brightnessAt({-0.2f, 0, 2}),
            both = brightnessAt({0.2f, 0, 2});
    EXPECT_LT(single, ground - 50);
    EXPECT_EQ(both, single);

    // A fire throws them away from itself, instead of the sun.
    auto fire = Node::Create("Fire")->AddComponent<Light>();
    fire->GetNode()->SetPosition({-2, 3, 0});
    fire->m_Type = LightType::POINT;
    fire->m_ShadowHeight = 1;
    // It adds no light, so the brightness of the ground measured before still holds.
    fire->m_Intensity = 0;
    image = Draw();
    EXPECT_EQ(brightnessAt({-0.2f, 0, 2}), ground);
    // The line from the fire to this place passes x = -0.3 at a height of about 1.8, within the
    // 1.7 to 2.3 of the first box.
    EXPECT_LT(brightnessAt({2.2f, 0, 0}), ground - 40);
}

TEST_F(RenderSceneTest, FormerFramesDoNotShowWhereNoCameraDraws) {
    camera->m_Background = {1, 0, 0, 1};
    Draw();
    camera->m_ClearMode = ClearMode::DEPTH; // as that of an interface without a scene
    ExpectColor(Draw(), 100, 100, {0, 0, 0});
    camera->m_ClearMode = ClearMode::COLOR;
    camera->m_Viewport = {0.5f, 0, 0.5f, 1};
    Image image = Draw();
    ExpectColor(image, 100, 100, {0, 0, 0});
    ExpectColor(image, 200, 100, {255, 0, 0});
    camera->SetEnabled(false);
    ExpectColor(Draw(), 200, 100, {0, 0, 0});
}

TEST_F(RenderSceneTest, SeveralCamerasShareTheScreen) {
    Add("Unlit/Texture", {1, 0, 0, 1}, {0, 0, 0}, {9, 9, 0.01f});
    auto second = Node::Create("Map")->AddComponent<Camera>();
    second->GetNode()->SetPosition({0, 0, 6});
    second->GetNode()->LookAt({0, 0, 0}); // from behind
    second->m_IsOrthographic = true;
    second->m_OrthographicSize = 9;
    // A corner of 80 by 60 pixels from (240, 180). The size of 9 is half the height, so 18 units
    // take 60 pixels and the pane of 9 units takes 30: it covers columns 265 to 295 and rows 195
    // to 225, which leaves (245, 185) blue.
    second->m_Viewport = {0.75f, 0.75f, 0.25f, 0.25f};
    second->m_Depth = 1;
    second->m_Background = {0, 0, 1, 1};
    Image image = Draw();
    ExpectColor(image, 100, 100, {255, 0, 0});
    ExpectColor(image, 245, 185, {0, 0, 255});
    ExpectColor(image, 280, 210, {255, 0, 0});
}

} // namespace client
