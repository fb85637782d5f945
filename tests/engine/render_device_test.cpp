/*
 * Draws single passes straight through GraphicsDevice, without cameras or nodes, and compares the
 * pixels that are read back. A test adds items to the fixture's list, calls Draw, and often
 * changes a texture, the light or the fog and draws again. Positions from -1 to 1 span the 320 by
 * 240 pixels of the window, with y counted upwards. Colours are compared as bytes, so that 0.5 is
 * expected as 128 and 0.25 as 64.
 */
#include "engine/platform/sdl.h"
#include "engine/render/gl.h"
#include "engine/render_fixture.h"
#include "support/error_lines.h"

namespace client {

// A square of that size around the middle, facing -z.
static MeshPtr Square(float size) {
    float h = size / 2;
    MeshData data;
    data.vertices = {{-h, -h, 0}, {-h, h, 0}, {h, h, 0}, {h, -h, 0}};
    data.normals.assign(4, {0, 0, -1});
    data.uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    data.subMeshes = {{0, 1, 2, 0, 2, 3}};
    return std::make_shared<Mesh>(data);
}

static MaterialPtr WithColor(const char* shader, Color color) {
    auto material = std::make_shared<Material>(Shader::Find(shader));
    material->SetColor("_Color", color);
    return material;
}

// What is drawn lies in the space of the screen itself, from -1 to 1.
class RenderDeviceTest : public RenderTest {
protected:
    CameraPass pass;
    std::vector<DrawItem> items;
    // A deque leaves its elements in place when it grows at the end, so the pointers in the items
    // stay valid. A vector could move them.
    std::deque<Matrix4> places;

    void SetUp() override {
        pass.viewport = {0, 0, 320, 240};
        // In bytes this is 51, 102, 153, which the tests expect wherever nothing is drawn.
        pass.background = {0.2f, 0.4f, 0.6f, 1};
        pass.skyLight = pass.groundLight = {1, 1, 1, 1};
    }
    void Add(const MeshPtr& mesh, const MaterialPtr& material, const Matrix4& place = {}) {
        // Mesh and material are kept as bare pointers, so the caller must hold both until the last
        // Draw.
        items.push_back({mesh.get(), 0, material.get(), &places.emplace_back(place), nullptr});
    }
    Image Draw() {
        Device().Draw(pass, items);
        return ReadScreen();
    }
};

TEST_F(RenderDeviceTest, DrawsAMeshWhereItLiesInItsColour) {
    MeshPtr square = Square(1);
    MaterialPtr material = WithColor("Unlit/Texture", {0.5f, 0.25f, 1, 1});
    // The square reaches from 0 to 1 on both axes, which is from pixel 160 across and 120 up. So
    // 157 lies just outside it and (163, 123) just inside.
    Add(square, material, Matrix4::From({0.5f, 0.5f, 0}, {}));
    Image image = Draw();
    ExpectColor(image, 10, 10, {51, 102, 153});
    ExpectColor(image, 240, 180, {128, 64, 255}); // the upper right quarter
    ExpectColor(image, 157, 180, {51, 102, 153});
    ExpectColor(image, 163, 123, {128, 64, 255});
}

TEST_F(RenderDeviceTest, DrawsCopiesAtOneGo) {
    MeshPtr square = Square(0.5f);
    MaterialPtr red = WithColor("Unlit/Texture", {1, 0, 0, 1}),
                green = WithColor("Unlit/Texture", {0, 1, 0, 1});
    Add(square, red, Matrix4::From({-0.5f, 0, 0}, {}));
    Add(square, red, Matrix4::From({0.5f, 0, 0}, {}));
    Add(square, red, Matrix4::From({0, 0.5f, 0}, {}, {-1, 1, 1})); // mirrored, and still facing the camera
    Add(square, green, Matrix4::From({0, -0.5f, 0}, {}));
    int32_t calls = Device().DrawCalls();
    Image image = Draw();
    // The two plain red squares share a call. The mirrored one takes its own, as mirroring
    // reverses the order of its corners, and the green one has another material.
    EXPECT_EQ(Device().DrawCalls() - calls, 3);
    ExpectColor(image, 80, 120, {255, 0, 0});
    ExpectColor(image, 240, 120, {255, 0, 0});
    ExpectColor(image, 160, 180, {255, 0, 0});
    ExpectColor(image, 160, 60, {0, 255, 0});
    // The squares lie between 0.25 and 0.75 away from the middle, so the middle itself stays free.
    ExpectColor(image, 160, 120, {51, 102, 153});
}

TEST_F(RenderDeviceTest, TexturesStandUprightAndCanChange) {
    Image picture(2, 2);
    std::ranges::copy(std::array<uint8_t, 4>{255, 0, 0, 255}, picture.Pixel(0, 0)); // lower left
    std::ranges::copy(std::array<uint8_t, 4>{0, 0, 255, 255}, picture.Pixel(1, 1));
    auto texture = std::make_shared<Texture2D>(picture, false);
    // Without smoothing each of the four pixels fills a quarter of the screen with one flat
    // colour.
    texture->isSmooth = false;
    MaterialPtr material = WithColor("Unlit/Texture", {1, 1, 1, 1});
    material->SetTexture("_MainTex", texture);
    MeshPtr square = Square(2);
    Add(square, material);
    Image image = Draw();
    ExpectColor(image, 80, 60, {255, 0, 0});
    ExpectColor(image, 240, 180, {0, 0, 255});
    // The lower right pixel was never set, and shows as black until it is edited below.
    ExpectColor(image, 240, 60, {0, 0, 0});

    // The material still holds the same texture object, so the device has to notice by itself that
    // the pixels have changed.
    std::ranges::copy(std::array<uint8_t, 4>{100, 150, 200, 255}, texture->Edit().Pixel(1, 0));
    image = Draw();
    ExpectColor(image, 240, 60, {100, 150, 200});
    material->SetTexture("_MainTex", nullptr); // as a character flashes white
    ExpectColor(Draw(), 240, 60, {255, 255, 255});
}

TEST_F(RenderDeviceTest, MixesWhatLiesBehind) {
    MeshPtr square = Square(1);
    MaterialPtr glass = WithColor("Unlit/Transparent", {1, 1, 1, 0.5f});
    Add(square, glass);
    // For red, half of 51 and half of 255 make 153. The stored sRGB values are mixed, not the
    // light they stand for, which would come out brighter.
    ExpectColor(Draw(), 160, 120, {153, 179, 204}); // halfway between background and white
}

TEST_F(RenderDeviceTest, LightFallsOnWhatFacesItAndFogHidesWhatIsFar) {
    // Leaves only the sun, so the brightness depends on the angle to it alone.
    pass.skyLight = pass.groundLight = {};
    // The direction points towards the light. It equals the normal of a square that isn't turned,
    // which therefore gets the full light.
    const LightSource sun{{0, 0, -1, 0}, {1, 1, 1, 1}};
    pass.lights = {&sun, 1};
    pass.forward = {0, 0, 1};
    MeshPtr square = Square(0.5f);
    MaterialPtr white = WithColor("Kestlow/Character", {1, 1, 1, 1});
    Add(square, white, Matrix4::From({-0.5f, 0, 0}, {}));
    Add(square, white, Matrix4::From({0.5f, 0, 0}, Quaternion::FromEuler({60, 0, 0})));
    Image image = Draw();
    ExpectColor(image, 80, 120, {255, 255, 255});
    // The cosine of 60 degrees is 0.5, and half the light is about 0.735 in sRGB, times 255 gives
    // 188.
    ExpectColor(image, 240, 120, {188, 188, 188}); // half the light, as the eye sees it

    // The fog thickens from depth -1 to 0, and the square lies at depth 0, so only the fog's
    // colour is left.
    pass.fog = {true, {1, 0, 0, 1}, -1, 0};
    ExpectColor(Draw(), 80, 120, {255, 0, 0});
}

// The driver without its list of extensions.
static void* LoadPlain(const char* name) {
    // A lambda that turns into a plain function pointer can't capture anything, so the real
    // function is kept in a static variable.
    static decltype(&::glGetString) s_GetString = nullptr;
    void* function = Sdl::Get().GL_GetProcAddress(name);
    if (name != std::string_view("glGetString"))
        return function;
    s_GetString = reinterpret_cast<decltype(s_GetString)>(function);
    return reinterpret_cast<void*>(
        +[](GLenum what) { return what == GL_EXTENSIONS ? nullptr : s_GetString(what); });
}

TEST_F(RenderDeviceTest, APictureOfAPictureKeepsItsColours) {
    // This device finds no extensions, so the same pictures are also checked on the path that does
    // without them.
    GraphicsDevice plain(&LoadPlain);
    auto enable = reinterpret_cast<decltype(&::glEnable)>(Sdl::Get().GL_GetProcAddress("glEnable"));
    for (GraphicsDevice* device : {&Device(), &plain}) {
        RenderTexture target(64, 64);
        // With an empty owner the pointer refers to the target on the stack but never deletes it.
        // It is valid only within this round.
        auto shown = std::shared_ptr<Texture>(std::shared_ptr<void>(), &target);
        MeshPtr square = Square(1), whole = Square(2);
        MaterialPtr material = WithColor("Unlit/Texture", {0.5f, 0.25f, 1, 1});
        MaterialPtr glass = WithColor("Unlit/Transparent", {1, 1, 1, 0.5f});
        // The items of the round before point to meshes and materials that ended with it.
        items.clear();
        Add(square, material, Matrix4::From({0.5f, 0.5f, 0}, {}));
        Add(square, glass, Matrix4::From({0.5f, -0.5f, 0}, {}));
        pass.target = &target;
        pass.viewport = {0, 0, 64, 64};
        if (device == &plain)
            enable(
                0x8DB9); // the device turns light into sRGB whenever it writes, which the other switched off
        device->Draw(pass, items);
        Image inner = device->ReadPixels({0, 0, 64, 64}, &target);
        // 48 of 64 pixels is three quarters of the way, as 240 of 320 is on the screen below.
        ExpectColor(inner, 48, 48, {128, 64, 255});
        ExpectColor(inner, 48, 16, {153, 179, 204}); // as on the screen

        items.clear();
        // White leaves the texture's colours as they are, so a difference could only come from
        // writing or reading the target.
        MaterialPtr mirror = WithColor("Unlit/Texture", {1, 1, 1, 1});
        mirror->SetTexture("_MainTex", shown);
        Add(whole, mirror);
        pass.target = nullptr;
        pass.viewport = {0, 0, 320, 240};
        device->Draw(pass, items);
        Image image = ReadScreen();
        ExpectColor(image, 240, 180, {128, 64, 255});
        ExpectColor(image, 240, 60, {153, 179, 204});
        ExpectColor(image, 80, 60, {51, 102, 153});
    }
}

TEST_F(RenderDeviceTest, BonesMoveTheirVertices) {
    MeshPtr square = Square(1);
    square->Edit().bindPoses.assign(2, Matrix4());
    // Corners 0 and 1 are the left edge and follow bone 0; corners 2 and 3 are the right edge and
    // follow bone 1.
    square->Edit().boneWeights = {{{0}, {1}}, {{0}, {1}}, {{1}, {1}}, {{1}, {1}}};
    std::vector<Matrix4> bones{Matrix4(), Matrix4::From({0.5f, 0, 0}, {})}; // the right edge moves on
    MaterialPtr material = WithColor("Unlit/Texture", {1, 0, 0, 1});
    Add(square, material);
    items[0].bones = &bones;
    Image image = Draw();
    // The right edge has moved from pixel 240 to 320, while the left one stays at 80, so that 70
    // is still background.
    ExpectColor(image, 300, 120, {255, 0, 0});
    ExpectColor(image, 70, 120, {51, 102, 153});
}

TEST_F(RenderDeviceTest, WhatCantBeDrawnIsLoggedOnce) {
    ErrorLines errors;
    auto broken =
        std::make_shared<Material>(std::make_shared<Shader>("Broken", "fragment\nvec4 Fragment() { oh }"));
    MeshPtr square = Square(1), torn = Square(1);
    torn->SetName("Torn");
    // The mesh has only the vertices 0 to 3.
    torn->Edit().subMeshes[0][0] = 77;
    Add(square, broken);
    Add(torn, broken);
    Draw();
    EXPECT_THAT(errors.Take(),
                testing::AllOf(testing::HasSubstr("Shader Broken: "),
                               testing::HasSubstr("Mesh Torn: a triangle names vertex 77 of 4")));
    // Magenta takes the place of a shader that doesn't compile.
    ExpectColor(Draw(), 160, 120, {255, 0, 255});
    // The first Take removed the lines of the first Draw, so a repeated message would show here.
    EXPECT_EQ(errors.Take(), "");
}

} // namespace client
