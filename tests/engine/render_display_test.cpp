/*
 * Checks the displays that a frame can run on: one without graphics, and an SDL window with its
 * resolution, captures and input. The window tests share s_Window, so they put back the
 * resolution, display, nodes and input state that they change. Input is tested by pushing events
 * into SDL's own queue, from which ReadInput carries them to Input.
 */
#include "engine/input/input.h"
#include "engine/platform/sdl.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"

#include <dlfcn.h>
#include <set>
#include <sstream>

namespace client {

TEST(HeadlessDisplayTest, RunsFramesWithoutAnyGraphicsLibrary) {
    // The list of mapped files read below covers the whole process, so the libraries of a window
    // opened earlier would fail the test.
    if (Sdl::IsLoaded())
        GTEST_SKIP() << "a test before this one opened a window";
    HeadlessDisplay display;
    Engine::SetDisplay(&display);
    Node::Create("Eye")->AddComponent<Camera>();
    Input::OnKey(KeyCode::ESCAPE, true);
    Engine::RunFrame();
    EXPECT_TRUE(Input::GetKeyDown(KeyCode::ESCAPE));
    // The display is a local variable, so the engine must let go of it before the test ends.
    Engine::SetDisplay(nullptr);
    NodeTree::Clear();
    std::string loaded = ReadFile("/proc/self/maps");
    // Finding this library shows that the list does name what is loaded, so the absences below
    // mean something.
    EXPECT_THAT(loaded, testing::HasSubstr("libfreetype"));
    for (const char* library : {"libSDL2", "libGL", "libEGL", "libX11"})
        EXPECT_THAT(loaded, testing::Not(testing::HasSubstr(library)));
}

TEST(WindowErrorTest, SaysWhatTheDriverLacks) {
    // This style starts the test program anew for the child instead of only forking it.
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a process that has loaded no driver yet
    const auto open = [] {
        // Mesa takes its OpenGL ES version from this variable. It is set in the child alone, so
        // the other tests keep the real version.
        setenv("MESA_GLES_VERSION_OVERRIDE", "2.0", 1);
        try {
            const Window window({"test", 320, 240, false, true});
        } catch (const std::runtime_error& error) {
            std::fputs(error.what(), stderr);
            // Ends the process without destructors or a leak check. EXPECT_EXIT looks for the code
            // 0 and the message on stderr; if the window opened after all, the lambda would return
            // and the test would fail.
            std::_Exit(0); // the driver leaves memory behind
        }
    };
    EXPECT_EXIT(open(), testing::ExitedWithCode(0), "the graphics driver offers no OpenGL ES 3.0");
}

class WindowTest : public RenderTest {};

TEST_F(WindowTest, GivesAFrameAsItIsShown) {
    EXPECT_EQ(Screen::Width(), 320);
    EXPECT_EQ(Screen::SafeArea(), (Screen::Area{0, 0, 320, 240}));
    Engine::SetDisplay(s_Window.get());
    Node::Create("Eye")->AddComponent<Camera>()->m_Background = {1, 0, 0, 1};
    int32_t count = 0;
    // A capture serves a single frame, so the count stays at 1 after two of them.
    s_Window->Capture([&](const Image& picture) {
        ++count;
        ExpectColor(picture, 319, 239, {255, 0, 0});
    });
    Engine::RunFrame();
    Engine::RunFrame();
    EXPECT_EQ(count, 1);

    // A picture on a slope: its edge is neither the one colour nor the other.
    Node* edge = Node::Create("Edge");
    edge->SetPosition({0, 0, 2});
    edge->SetEuler({0, 0, 10});
    auto text = edge->AddComponent<MeshRenderer>();
    MeshData data;
    // The upper side of the triangle runs through the node's origin, and the tilt of 10 degrees
    // lets it cross row 120 slowly, over several pixels.
    data.vertices = {{-9, -9, 0}, {-9, 0, 0}, {9, 0, 0}};
    data.subMeshes = {{0, 1, 2}};
    text->m_Mesh = std::make_shared<Mesh>(data);
    text->SetSharedMaterials({std::make_shared<Material>(Shader::Find("Unlit/Texture"))});
    s_Window->Capture([&](const Image& picture) {
        // The background has green 0 and the triangle 255. More than 3 values in a row of pixels
        // mean that the edge is smoothed in steps.
        std::set<int32_t> greens;
        for (int32_t x = 0; x < 320; ++x)
            greens.insert(picture.Pixel(x, 120)[1]);
        EXPECT_GT(greens.size(), 3u);
        EXPECT_EQ(picture.width, 320);
    });
    Engine::RunFrame();
    EXPECT_EQ(Screen::Width(), 320);
    Engine::SetDisplay(nullptr);
    NodeTree::Clear();
}

TEST_F(WindowTest, DrawsFewerPixelsWhereToldTo) {
    s_Window->SetResolution(0.5f);
    EXPECT_EQ(Screen::Width(), 160);
    auto camera = Node::Create("Eye")->AddComponent<Camera>();
    camera->m_Background = {0.5f, 0.25f, 1, 1};
    // Of 160 by 120 pixels the upper right quarter begins at (80, 60), so (81, 61) lies just
    // inside it.
    camera->m_Viewport = {0.5f, 0.5f, 0.5f, 0.5f};
    s_Window->Capture([](const Image& picture) {
        EXPECT_EQ(picture.width, 160);
        ExpectColor(picture, 81, 61, {128, 64, 255});
    });
    s_Window->Draw();
    NodeTree::Clear();
    // The smaller picture is stretched over the whole window, where the same quarter begins at
    // (160, 120).
    Image screen = Device().ReadPixels({0, 0, 320, 240});
    ExpectColor(screen, 300, 230, {128, 64, 255});
    s_Window->SetResolution(1);
    EXPECT_EQ(Screen::Width(), 320);
}

// The system would end it once the disk is full.
TEST_F(WindowTest, WritesToNoMappedFile) {
    std::istringstream maps(ReadFile("/proc/self/maps"));
    // The mark rw-s stands for a writable mapping that is shared with its file. Writing to one
    // raises SIGBUS when the disk has no room for the page.
    for (std::string line; std::getline(maps, line);) {
        EXPECT_FALSE(line.find(" rw-s ") != line.npos && line.find("shader_cache") != line.npos) << line;
    }
}

TEST_F(WindowTest, TellsWhatThePlayerDoes) {
    void* library = dlopen("libSDL2-2.0.so.0", RTLD_NOW | RTLD_NOLOAD);
    auto happens = reinterpret_cast<decltype(&SDL_PushEvent)>(dlsym(library, "SDL_PushEvent"));
    ASSERT_NE(happens, nullptr);
    Input::Reset();
    SDL_Event finger{}, mouse{}, key{};
    finger.type = SDL_FINGERDOWN;
    finger.tfinger.x = finger.tfinger.y = 0.25f;
    mouse.type = SDL_MOUSEBUTTONDOWN;
    mouse.button.button = SDL_BUTTON_RIGHT;
    mouse.button.x = 10;
    mouse.button.y = 20;
    key.type = SDL_KEYDOWN;
    key.key.keysym.sym = SDLK_AC_BACK;
    for (SDL_Event* event : {&finger, &mouse, &key})
        happens(event);
    s_Window->SetResolution(0.5f); // positions count the pixels that are drawn
    s_Window->ReadInput();
    s_Window->SetResolution(1);
    ASSERT_EQ(Input::Touches().size(), 1u);
    // The picture is 160 by 120 here. A quarter of the width is 40, and a quarter of the height
    // from the top is 30, which counted from below is 90.
    EXPECT_EQ(Input::Touches()[0].position, (Vector2{40, 90}));
    // The mouse at (10, 20) comes to (5, 10) from the top, and 120 - 10 = 110 from below.
    EXPECT_EQ(Input::MousePosition(), (Vector2{5, 110}));
    EXPECT_TRUE(Input::GetMouseButtonDown(1));
    EXPECT_TRUE(Input::GetKeyDown(KeyCode::ESCAPE));
    Input::Reset();
}

TEST_F(WindowTest, HearsThatThePhonesKeyboardIsClosed) {
    Input::SetTyping(true);
    s_Window->ReadInput();
    // This goes past Input, so only the next ReadInput can notice that SDL and Input disagree.
    Sdl::Get().StopTextInput(); // as SDL does by itself then
    s_Window->ReadInput();
    EXPECT_FALSE(Input::IsTyping());
    // Typing has to be able to start again after it was ended from outside.
    Input::SetTyping(true);
    s_Window->ReadInput();
    EXPECT_TRUE(Sdl::Get().IsTextInputActive());
    Input::Reset();
    // Reset changes only Input, and one more read lets the window follow before the next test.
    s_Window->ReadInput();
}

TEST_F(WindowTest, KnowsLettersByTheirPlace) {
    void* library = dlopen("libSDL2-2.0.so.0", RTLD_NOW | RTLD_NOLOAD);
    auto happens = reinterpret_cast<decltype(&SDL_PushEvent)>(dlsym(library, "SDL_PushEvent"));
    ASSERT_NE(happens, nullptr);
    // Reads after each event, so that the state can be checked between a press and its release.
    const auto press = [&](uint32_t type, SDL_Scancode place, SDL_Keycode meaning) {
        SDL_Event key{};
        key.type = type;
        key.key.keysym.scancode = place;
        key.key.keysym.sym = meaning;
        happens(&key);
        s_Window->ReadInput();
    };
    Input::Reset();
    press(SDL_KEYDOWN, SDL_SCANCODE_W, 0x446); // Russian
    EXPECT_TRUE(Input::GetKey(Key('w')));
    // The release carries another letter than the press, and only the scancode ties them together.
    // Going by the letter would leave W held down.
    press(SDL_KEYUP, SDL_SCANCODE_W, SDLK_z); // French by now
    EXPECT_FALSE(Input::GetKey(Key('w')));
    // Unlike the letter above, this key goes by its meaning and not by its place.
    press(SDL_KEYDOWN, SDL_SCANCODE_CAPSLOCK, SDLK_ESCAPE); // as somebody has set it
    EXPECT_TRUE(Input::GetKey(KeyCode::ESCAPE));
    press(SDL_KEYDOWN, SDL_SCANCODE_KP_ENTER, SDLK_KP_ENTER);
    EXPECT_TRUE(Input::GetKey(KeyCode::RETURN));
    Input::Reset();
}

} // namespace client
