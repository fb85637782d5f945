/*
 * Checks that the window draws the same picture after its OpenGL context is lost. The test fills
 * six squares from different kinds of texture and mesh and keeps a picture of them. Then it twice
 * makes a new context, reports the reset through SDL's event queue and compares the next picture
 * with the kept one. A new context starts without the textures and buffers of the old one, so they
 * have to be loaded again.
 */
#include "engine/platform/sdl.h"
#include "engine/render/camera.h"
#include "engine/render/camera_effect.h"
#include "engine/render/font.h"
#include "engine/render/renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"

#include <cstring>
#include <dlfcn.h>
#include <set>

namespace client {

// What a phone does to a client in the background.
static void LoseContext(Window& window) {
    // RTLD_NOLOAD only finds a library that is already in the process, so the event lands in the
    // queue of the SDL that the window reads.
    void* library = dlopen("libSDL2-2.0.so.0", RTLD_NOW | RTLD_NOLOAD);
    const auto happens = reinterpret_cast<decltype(&SDL_PushEvent)>(dlsym(library, "SDL_PushEvent"));
    const auto place =
        reinterpret_cast<decltype(&SDL_GL_GetCurrentWindow)>(dlsym(library, "SDL_GL_GetCurrentWindow"));
    ASSERT_TRUE(happens && place);
    const DriverMemory driver;
    ASSERT_NE(Sdl::Get().GL_CreateContext(place()), nullptr); // and makes it the current one
    SDL_Event reset{};
    reset.type = SDL_RENDER_DEVICE_RESET;
    happens(&reset);
    // The window has to learn of the reset before anything is drawn again.
    window.ReadInput();
}

static std::shared_ptr<Texture2D> Chequered() {
    Image image(8, 8);
    // Row 0 begins with 60 and 255, row 1 with 255 and 60. All four bytes of a pixel are set, so
    // alpha varies too.
    for (int32_t i = 0; i < 64; ++i)
        std::memset(image.Pixel(i % 8, i / 8), (i + i / 8) % 2 ? 255 : 60, 4);
    return std::make_shared<Texture2D>(std::move(image));
}

// A square in the picture's row and column.
static void Show(int32_t place, const char* shader, const std::shared_ptr<Texture>& texture,
                 bool isFleeting = false, bool hasBones = false) {
    Node* node = Node::Create("Square " + std::to_string(place));
    // Makes three columns and two rows: place 4 lies at x = 0 and y = 0.5.
    node->SetPosition({float(place % 3) - 1, float(place / 3) - 0.5f, 2});
    MeshData data;
    data.vertices = {{-0.4f, -0.4f, 0}, {-0.4f, 0.4f, 0}, {0.4f, 0.4f, 0}, {0.4f, -0.4f, 0}};
    data.uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    data.subMeshes = {{0, 1, 2, 0, 2, 3}};
    if (hasBones) {
        // Every vertex hangs fully on bone 0, which is the square's own node with an identity bind
        // pose, so skinning leaves the square where it is.
        data.boneWeights.assign(4, {{0}, {1}});
        data.bindPoses.assign(1, Matrix4());
    }
    auto material = std::make_shared<Material>(Shader::Find(shader));
    material->SetTexture("_MainTex", texture);
    auto renderer = node->AddComponent<SkinnedMeshRenderer>();
    renderer->m_Mesh = std::make_shared<Mesh>(data);
    renderer->m_Mesh->isFleeting = isFleeting;
    if (hasBones)
        renderer->m_Bones = {node};
    renderer->SetSharedMaterials({material});
}

class LostContextTest : public RenderTest {};

TEST_F(LostContextTest, LoadsEverythingIntoTheNextOne) {
    auto eye = Node::Create("Eye")->AddComponent<Camera>();
    eye->m_IsOrthographic = true;
    eye->m_OrthographicSize = 1;
    eye->GetNode()->AddComponent<ColorCorrection>()->m_Saturation = 0.5f;
    auto mirror = Node::Create("Mirror")->AddComponent<Camera>();
    // The lower depth puts this camera before the eye, whose square 5 shows its target.
    mirror->m_Depth = -1;
    mirror->m_Background = {1, 0.5f, 0, 1};
    mirror->m_Target = std::make_shared<RenderTexture>(32, 32);
    mirror->m_CullingMask = 0;
    const auto edited = Chequered();
    const auto font = Font::Default();
    font->Picture(font->Find(U'名', 200));
    Show(0, "Unlit/Texture", Chequered());
    Show(1, "Unlit/Texture", edited);
    Show(2, "Text", font->Atlas());
    Show(3, "Unlit/Texture", Chequered(), true);
    Show(4, "Kestlow/Character", Chequered(), false, true);
    Show(5, "Unlit/Texture", mirror->m_Target);
    const auto draw = [] {
        s_Window->Draw();
        return ReadScreen();
    };
    draw();
    // 64 bytes are 16 pixels, the first two rows of eight.
    std::memset(edited->Edit().Pixel(0, 0), 130, 64); // its file knows nothing of it
    const Image before = draw();
    for (int32_t place = 0; place < 6; ++place) {
        std::set<int32_t> colours; // of the square and what is around it
        // Column 0 covers x from 0 to 99 and column 2 from 220 to 319; the rows cover y from 10 to
        // 109 and from 130 to 229. A square that wasn't drawn would leave a single colour.
        for (int32_t i = 0; i < 100 * 100; ++i)
            colours.insert(
                before.Pixel(110 + (place % 3 - 1) * 110 + i % 100, 10 + place / 3 * 120 + i / 100)[1]);
        EXPECT_GE(colours.size(), 2u) << place;
    }
    // The second loss shows that loading the data again doesn't use it up.
    for (const char* time : {"once", "twice"}) {
        LoseContext(*s_Window);
        EXPECT_EQ(draw().pixels, before.pixels) << time;
    }
    NodeTree::Clear();
}

} // namespace client
