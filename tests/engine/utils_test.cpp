/*
 * Tests the helpers for nodes, layers, camera offsets, texture conversion and material data, each
 * with ordinary input and with null or unknown input. Most of them work on m_Parent, a node made
 * anew for each test, which serves as parent, as camera or as the object shown. Expected positions
 * are in world space unless a check asks for a local value, so the parent's place and scale enter
 * into them.
 */
#include "engine/render/scene_cameras.h"
#include "engine/render/utils_render.h"
#include "engine/scene/layers.h"
#include "engine/scene/utils_nodes.h"
#include "engine/scene_fixture.h"

namespace client::Utils {

namespace {

class UtilsTest : public SceneTest {
protected:
    Node* m_Parent = Node::Create("parent");
};

TEST_F(UtilsTest, MakesBindsAndRemovesNodes) {
    m_Parent->SetPosition({1, 2, 3});
    m_Parent->SetLocalScale({2, 2, 2});
    Node* made = CreateObjToParent(m_Parent, "made");
    EXPECT_EQ(m_Parent->Find("made"), made);
    ExpectNear(made->Position(), {1, 2, 3});
    // The local scale is 1 although the parent's is 2, so the new node takes on the parent's size.
    EXPECT_EQ(made->LocalScale(), ONES);

    Node* other = Node::Create("other");
    // Without a parent nothing is changed at all, or the scale would now be 0.
    BindObjToParent(other, nullptr, {}, {}, {});
    EXPECT_EQ(other->LocalScale(), ONES);
    BindObjToParent(other, m_Parent, {0, 0, 1}, {0, 90, 0}, {1, 2, 1});
    // One unit ahead in a parent scaled by 2 is two in the world: 3 + 2 = 5.
    ExpectNear(other->Position(), {1, 2, 5});
    ExpectNear(other->Forward(), {1, 0, 0});
    EXPECT_EQ(other->LocalScale(), (Vector3{1, 2, 1}));
    UnBindParentObj(other);
    EXPECT_EQ(other->Parent(), nullptr);
    // Leaving the parent keeps the place in the world.
    ExpectNear(other->Position(), {1, 2, 5});

    CreateObjToParent(m_Parent, "second");
    CleanChildObj(m_Parent);
    CleanChildObj(nullptr);
    UnBindParentObj(nullptr);
    // The children are counted after a frame, as they need not be gone at once.
    Frames();
    EXPECT_EQ(m_Parent->ChildCount(), 0);
}

TEST_F(UtilsTest, LayersReachEverythingAndActivationOnlyTheChildren) {
    Node* child = Node::Create("child", m_Parent);
    Node* grandchild = Node::Create("grandchild", child);
    SetTransformLayer(*m_Parent, "UI");
    // Three nodes on layer 5.
    EXPECT_EQ(m_Parent->Layer() + child->Layer() + grandchild->Layer(), 15);
    SetTransformLayer(*m_Parent, "None");
    // COUNT is 32, one past the last layer. Like an unknown name it is reported and changes
    // nothing.
    SetTransformLayer(*m_Parent, Layers::COUNT);
    EXPECT_EQ(m_Errors.Take(), "there is no layer None\nthere is no layer 32\n");
    EXPECT_EQ(m_Parent->Layer(), 5);

    SetTransformActive(m_Parent, false);
    SetTransformActive(nullptr, false);
    // Just the direct children are switched. The grandchild keeps its own flag and is hidden
    // through its parent.
    EXPECT_TRUE(m_Parent->IsActiveSelf() && !child->IsActiveSelf() && grandchild->IsActiveSelf());
}

TEST_F(UtilsTest, OffsetsFollowTheCameraOnTheGround) {
    // Registers itself as the host for as long as it lives, so no pointer to it stays behind after
    // the test.
    struct Cameras : SceneCameras {
        explicit Cameras(Node* node) : m_Node(node) { SetHost(this); }
        ~Cameras() override { SetHost(nullptr); }
        Camera* MainCamera() override { return nullptr; }
        Node* MainCameraTransform() override { return m_Node; }
        Node* m_Node;
    };
    EXPECT_EQ(GetSceneOffsetPosByUI(1, 1), Vector3());
    Cameras cameras(nullptr);
    EXPECT_EQ(GetSceneOffsetPosByUI(1, 1), Vector3());
    cameras.m_Node = m_Parent;
    m_Parent->SetEuler({50, 0, 0});
    // The camera's tilt of 50 degrees doesn't shorten the way: 3 ahead stay 3 on the ground.
    ExpectNear(GetSceneOffsetPosByUI(2, 3), {2, 0, 3});
    m_Parent->SetEuler({50, 90, 0});
    // Turned by 90 degrees, ahead is +x and right is -z, so 2 right and 3 ahead become 3 and -2.
    ExpectNear(GetSceneOffsetPosByUI(2, 3), {3, 0, -2});
    m_Parent->SetEuler({90, 0, 0});
    // Looking straight down there is no direction ahead on the ground, and the part to the right
    // is dropped as well.
    EXPECT_EQ(GetSceneOffsetPosByUI(2, 3), Vector3());
}

TEST_F(UtilsTest, ConvertsAllFourChannels) {
    Image image(1, 2);
    image.pixels = {0, 188, 255, 128, 10, 20, 30, 40};
    auto source = std::make_shared<Texture2D>(image, true, PixelFormat::DATA);
    auto linear = ConvertTextureGammaToLinear(source);
    // The sRGB curve with rounding, for the fourth channel too: its 128 becomes 55 just as a
    // colour's would.
    const std::vector<uint8_t> expected = {0, 128, 255, 55, 1, 2, 3, 5};
    EXPECT_EQ(linear->Pixels().pixels, expected);
    EXPECT_EQ(linear->Height(), 2);
    EXPECT_TRUE(linear->Format() == PixelFormat::DATA && !linear->HasMipmaps());
    EXPECT_EQ(source->Pixels().pixels, image.pixels);
    auto back = ConvertTextureLinearToGamma(linear)->Pixels().pixels;
    // Bright values survive the way there and back. Dark ones lose too much to rounding: 10
    // becomes 1 and would return as 13.
    EXPECT_EQ(back[1], 188);
    EXPECT_EQ(back[3], 128);
    EXPECT_EQ(ConvertTextureLinearToGamma(nullptr), nullptr);
}

TEST_F(UtilsTest, TakesDownWhatTheMaterialHas) {
    auto material = std::make_shared<Material>(
        std::make_shared<Shader>("Test", "texture _MainTex white\ncolor _Color 1 0.5 0 1\nfloat _Contrast 2\n"
                                         "fragment\nvec4 Fragment() { return vec4(1); }"));
    auto texture = std::make_shared<Texture2D>(Image(1, 1));
    material->SetTexture("_MainTex", texture);
    material->SetColor("_CampColor", {1, 1, 1, 1}); // for another shader
    m_Parent->SetActive(false);
    MaterialData data = InitMaterialInfo(m_Parent, material);
    EXPECT_TRUE(data.Transform == m_Parent && data.Material == material && !data.IsShow);
    EXPECT_EQ(data.Shader, material->GetShader());
    EXPECT_EQ(data.Texture, texture);
    EXPECT_EQ(data.Color, (Color{1, 0.5f, 0, 1}));
    // The material holds this colour, but its shader has no such property, so the default stays.
    EXPECT_EQ(data.CampColor, Color());
    // Never set on the material, so it comes from the shader's own default.
    EXPECT_EQ(data.Contrast, 2);
    EXPECT_EQ(data.Brightness, 0);

    data = InitMaterialInfo(nullptr, material);
    // Without a node the material is noted, but nothing is read from it.
    EXPECT_TRUE(data.Material == material && !data.Shader && !data.IsShow);
    EXPECT_TRUE(InitMaterialInfo(Node::Create("shown"), nullptr).IsShow);
}

} // namespace

} // namespace client::Utils
