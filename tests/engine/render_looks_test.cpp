/*
 * Draws small scenes with the real renderer and checks single pixels of what comes out. Each test
 * begins with a camera at z -10 and a sun, adds balls or a wall, changes their materials or the
 * camera, then calls Draw(), which renders a frame and reads the screen back. The window and its
 * assets last for the whole suite, while the nodes are made anew for each test and cleared after
 * it. The background of 0.2, 0.4, 0.6 reads as 51, 102, 153, which is how a test tells that
 * nothing covers a pixel.
 */
#include "engine/render/camera.h"
#include "engine/render/camera_effect.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"
#include "support/error_lines.h"

namespace client {

namespace {

class LooksTest : public RenderTest {
protected:
    void SetUp() override {
        Node* eye = Node::Create("Eye");
        m_Camera = eye->AddComponent<Camera>();
        m_Camera->m_Background = {0.2f, 0.4f, 0.6f, 1};
        eye->SetPosition({0, 0, -10});
        Node::Create("Sun")->AddComponent<Light>()->GetNode()->SetEuler({40, 30, 0});
    }
    // Takes the camera along, so m_Camera is good only until here; SetUp makes the next one.
    void TearDown() override { NodeTree::Clear(); }

    // A ball of radius 1 about its origin, so each normal is also its vertex. There are 17 rings
    // of 33 points: the last column repeats the first one's places, and the end rings shrink to
    // the poles.
    static MeshPtr Ball() {
        MeshData data;
        data.subMeshes.resize(1);
        constexpr uint32_t ROWS = 16, COLUMNS = 32;
        for (uint32_t y = 0; y <= ROWS; ++y) {
            for (uint32_t x = 0; x <= COLUMNS; ++x) {
                Quaternion turn = Quaternion::FromEuler({180.0f * y / ROWS - 90, 360.0f * x / COLUMNS, 0});
                data.normals.push_back(turn * AXIS_Z);
                data.vertices.push_back(data.normals.back());
                // The point one ring on lies 33 further. The first square has i = 0 and above =
                // 33, which gives the triangles 0, 33, 34 and 0, 34, 1. The last row and column
                // start no square, as they have no neighbour beyond.
                uint32_t i = y * (COLUMNS + 1) + x, above = i + COLUMNS + 1;
                if (x < COLUMNS && y < ROWS) {
                    for (uint32_t corner : {i, above, above + 1, i, above + 1, i + 1})
                        data.subMeshes[0].push_back(corner);
                }
            }
        }
        return std::make_shared<Mesh>(std::move(data));
    }
    // Hands back the very material the renderer holds, so a test can still set its values before
    // it draws.
    static MaterialPtr Add(const MeshPtr& mesh, const char* shader, Vector3 place) {
        auto renderer = Node::Create("Thing")->AddComponent<MeshRenderer>();
        renderer->GetNode()->SetPosition(place);
        renderer->m_Mesh = mesh;
        renderer->SetSharedMaterials({std::make_shared<Material>(Shader::Find(shader))});
        return renderer->SharedMaterials()[0];
    }
    Image Draw() {
        SceneRenderer::DrawFrame(&Device());
        return ReadScreen();
    }

    Camera* m_Camera = nullptr;
    ErrorLines m_Errors;
};

TEST_F(LooksTest, EveryLookOfACharacterShows) {
    constexpr const char* SHADERS[] = {"Kestlow/Character",
                                       "Kestlow/Character_Outline",
                                       "Kestlow/Character_InGrass",
                                       "Kestlow/Character_InGrassWithOutline",
                                       "Kestlow/Character_Invincible",
                                       "Kestlow/Character_Transparent",
                                       "Kestlow/ForegroundCulling"};
    MeshPtr ball = Ball();
    std::vector<MaterialPtr> materials;
    for (int32_t i = 0; i < 7; ++i) {
        // Four balls in the upper row at x -4.2, -1.4, 1.4 and 4.2, three in the lower. They are 2
        // wide and 2.8 apart, so none hides another.
        materials.push_back(Add(ball, SHADERS[i], {float(i % 4) * 2.8f - 4.2f, i < 4 ? 1.5f : -1.5f, 0}));
        materials[size_t(i)]->SetColor("_Color", {0.9f, 0.5f, 0.3f, 1});
    }
    materials[1]->SetColor("_OutlineColor", {1, 0, 0, 1});
    materials[1]->SetFloat("_Outline", 0.01f);
    materials[3]->SetColor("_OutlineColor", {0, 1, 0, 1});
    for (size_t i : {2, 3}) {
        materials[i]->SetColor("_Color", {0.9f, 0.5f, 0.3f, 0.7f});
        materials[i]->SetFloat("_Brightness", 1.6f);
    }
    materials[4]->SetColor("_Color", {1, 0.97f, 0, 1});
    materials[5]->SetColor("_Color", {1, 0.92f, 0.02f, 0});
    materials[6]->SetFloat("_Alpha", 0);
    Image image = Draw();
    EXPECT_EQ(m_Errors.Take(), "");
    auto at = [&](int32_t i) {
        // The same places as above; the two formulas have to stay alike, or the wrong ball is
        // read.
        Vector3 place{float(i % 4) * 2.8f - 4.2f, i < 4 ? 1.5f : -1.5f, 0};
        Vector3 point = m_Camera->WorldToScreen(place);
        return image.Pixel(int32_t(point.x), int32_t(point.y));
    };
    // The background has less red than blue, 51 against 153, so a ball that isn't drawn fails.
    for (int32_t i = 0; i < 5; ++i)
        EXPECT_GT(at(i)[0], at(i)[2]) << SHADERS[i]; // reddish before the blue
    EXPECT_NEAR(at(5)[2], 153, 2);                   // faded out altogether
    EXPECT_NEAR(at(6)[2], 153, 2);
    int32_t red = 0;
    for (size_t i = 0; i < image.pixels.size(); i += 4)
        red += image.pixels[i] > 240 && image.pixels[i + 1] < 20;
    EXPECT_GT(red, 50); // the line around the second one
}

TEST_F(LooksTest, CameraEffectsWorkOnTheWholePicture) {
    Add(Ball(), "Unlit/Texture", {0, 0, 0})->SetColor("_Color", {1, 0, 0, 1});
    // Taken before the camera has any effect, to find the ball's edge further down.
    Image plain = Draw();
    auto grey = m_Camera->GetNode()->AddComponent<ColorCorrection>();
    ExpectColor(Draw(), 160, 120, {255, 0, 0}); // through a texture, and unchanged
    ExpectColor(Draw(), 10, 10, {51, 102, 153});
    grey->m_Saturation = 0;
    // Red holds about 0.21 of white's light, which sRGB stores as about 0.5, hence 127. Weighing
    // the stored numbers instead would give far less, 0.21 * 255 = 54.
    ExpectColor(Draw(), 160, 120, {127, 127, 127}); // as light as red is
    // Off again, so that the blur works on the red picture.
    grey->SetEnabled(false);

    auto blur = m_Camera->GetNode()->AddComponent<CameraEffect>();
    // Three passes of one shader run in turn, each at half size and with a material of its own.
    for (auto [pass, scale] : {std::pair(0, 0.5f), std::pair(1, 0.5f), std::pair(2, 0.5f)}) {
        blur->m_Passes.push_back({std::make_shared<Material>(Shader::Find("Screen/Blur")), pass, scale});
        blur->m_Passes.back().m_Material->SetVector("_Parameter", {6, -6, 0, 0});
    }
    Image soft = Draw();
    ExpectColor(soft, 160, 120, {255, 0, 0});
    ExpectColor(soft, 10, 10, {51, 102, 153});
    // Walks right from the ball's middle to the first pixel that isn't full red. It ends before
    // the picture does, because the background's red is 51.
    int32_t edge = 160;
    while (plain.Pixel(edge, 120)[0] > 250)
        ++edge;
    EXPECT_LT(soft.Pixel(edge - 2, 120)[0], 252); // its rim runs into what lies around
    EXPECT_GT(soft.Pixel(edge + 3, 120)[0], 60);
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(LooksTest, AWorldDrawnSmallerFillsThePictureAndHasSofterEdges) {
    Add(Ball(), "Unlit/Texture", {0, 0, 0})->SetColor("_Color", {1, 0, 0, 1});
    // Counts the pixels whose red lies between the background's 51 and the ball's 255, which are
    // those on the ball's rim.
    const auto countMixed = [](const Image& image) {
        int32_t count = 0;
        for (size_t i = 0; i < image.pixels.size(); i += 4)
            count += image.pixels[i] > 60 && image.pixels[i] < 250;
        return count;
    };
    const int32_t sharp = countMixed(Draw());
    SceneRenderer::SetWorldPart(0.5f);
    const Image soft = Draw();
    // The setting belongs to no scene and outlasts TearDown, so it goes back before anything is
    // checked.
    SceneRenderer::SetWorldPart(1);
    ExpectColor(soft, 160, 120, {255, 0, 0});
    // Lies outside the 160 by 120 pixels of the smaller picture, so it shows that the world was
    // stretched over the window.
    ExpectColor(soft, 310, 230, {51, 102, 153});
    // Stretched to double size, a mixed pixel of the rim covers several, so their number grows by
    // more than half.
    EXPECT_GT(countMixed(soft), sharp * 3 / 2);
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(LooksTest, DaylightEndsAtItsCircleAndThePicturesCornersSink) {
    MeshData wall;
    // A wall of 40 by 40 that faces the camera and reaches past the picture, so every pixel read
    // is lit wall.
    wall.vertices = {{-20, -20, 0}, {-20, 20, 0}, {20, 20, 0}, {20, -20, 0}};
    wall.normals.assign(4, {0, 0, -1});
    wall.subMeshes = {{0, 1, 2, 0, 2, 3}};
    Add(std::make_shared<Mesh>(wall), "Lit/Texture", {});
    // As int32_t, the values print as numbers when a check fails; a uint8_t would print as a
    // character.
    const auto light = [](const Image& image, int32_t x, int32_t y) { return int32_t(image.Pixel(x, y)[0]); };
    const Image plain = Draw();
    auto* circle = Node::Create("Sun's")->AddComponent<DaylightCircle>();
    circle->m_Radius = 3; // of the world's x and z
    circle->m_Beyond = {0.5f, 0.5f, 0.5f, 1};
    const Image lit = Draw();
    EXPECT_EQ(light(lit, 160, 120), light(plain, 160, 120));
    EXPECT_LT(light(lit, 20, 120), light(plain, 20, 120) * 3 / 4);
    // Mask 1 lets through layer 0 alone, so the camera keeps the wall but loses the circle on
    // layer 3.
    circle->GetNode()->SetLayer(3);
    m_Camera->m_CullingMask = 1;
    m_Camera->m_Corners = {0, 0, 0, 0.5f};
    const Image framed = Draw();
    // Near the middle neither the circle nor the dark corners may change the light.
    EXPECT_EQ(light(framed, 200, 120), light(plain, 200, 120)) << "another camera's circle";
    EXPECT_LT(light(framed, 2, 2), light(plain, 2, 2) * 4 / 5);
}

TEST_F(LooksTest, ShadersReadHowFarAwayThingsAre) {
    Add(Ball(), "Kestlow/Character", {0, 0, 0});
    Add(Ball(), "Kestlow/Character_Transparent", {3, 0, 0});
    // Both distances enter the number expected for the middle ball below.
    m_Camera->m_NearDistance = 1;
    m_Camera->m_FarDistance = 100;
    m_Camera->m_HasDepthTexture = true;
    auto effect = m_Camera->GetNode()->AddComponent<CameraEffect>();
    // Shows the depth itself as grey, in place of the picture.
    effect->m_Passes = {{std::make_shared<Material>(std::make_shared<Shader>("Depth", R"(
texture _MainTex black
texture _CameraDepthTexture black
depth off
fog off
fragment
vec4 Fragment() { return vec4(texture(_CameraDepthTexture, uv).rrr, 1); }
)"))}};
    Image image = Draw();
    auto at = [&](float x) {
        Vector3 point = m_Camera->WorldToScreen({x, 0, 0});
        return int32_t(image.Pixel(int32_t(point.x), int32_t(point.y))[0]);
    };
    // No ball stands at -3, so the depth there is the far end, 1, or 255 as a colour.
    EXPECT_EQ(at(-3), 255);
    EXPECT_EQ(at(3), 255); // what lets through what lies behind it doesn't count
    // 9 units away: (1 - 1 / 9) / (1 - 1 / 100), shown as the eye sees light.
    EXPECT_NEAR(at(0), 243, 2);
}

} // namespace
} // namespace client
