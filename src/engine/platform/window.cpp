#include "engine/platform/window.h"

#include "core/clock.h"
#include "engine/frame_pacer.h"
#include "engine/input/input.h"
#include "engine/platform/sdl.h"
#include "engine/render/camera_effect.h"
#include "engine/render/scene_renderer.h"

#include <algorithm>
#include <cinttypes>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <pwd.h>
#include <stdexcept>
#include <sys/mman.h>
#include <unistd.h>

namespace client {

// The driver maps the file in which it notes what shaders it has kept, and the system ends whoever writes
// there once the disk is full. To be called before the driver loads.
static void SpareFullDisk() {
    constexpr uintmax_t ENOUGH = 64 << 20; // bytes
    std::filesystem::path folder;
    const passwd* user = getpwuid(getuid());
    if (const char* chosen = std::getenv("MESA_SHADER_CACHE_DIR"))
        folder = chosen;
    else if (const char* caches = std::getenv("XDG_CACHE_HOME"))
        folder = caches;
    else if (user)
        folder = std::filesystem::path(user->pw_dir) / ".cache";
    std::error_code error;
    while (!std::filesystem::exists(folder, error) && folder.has_relative_path())
        folder = folder.parent_path(); // where it will be made
    if (const auto space = std::filesystem::space(folder, error); !error && space.available < ENOUGH)
        setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);
}

// The disk may fill later, too: from here on the driver notes them in memory, and at the next start misses
// only the latest.
static void SpareFillingDisk() {
    std::ifstream maps("/proc/self/maps");
    for (std::string line; std::getline(maps, line);) {
        const size_t path = line.find('/');
        uintptr_t begin = 0, end = 0;
        if (path == line.npos || line.find("mesa_shader_cache", path) == line.npos ||
            line.find(" rw-s ") > path ||
            std::sscanf(line.c_str(), "%" SCNxPTR "-%" SCNxPTR, &begin, &end) != 2)
            continue;
        const size_t size = end - begin;
        void* notes = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
        if (notes == MAP_FAILED)
            continue;
        std::ifstream(line.substr(path), std::ios::binary)
            .read(static_cast<char*>(notes), std::streamsize(size));
        mremap(notes, size, size, MREMAP_MAYMOVE | MREMAP_FIXED, reinterpret_cast<void*>(begin));
    }
}

Window::Window(const WindowOptions& options) : m_IsOffscreen(options.isOffscreen) {
    SpareFullDisk();
    const Sdl& sdl = Sdl::Get();
    if (options.isOffscreen)
        sdl.SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // Each finger is told once, as a touch or as the mouse.
    sdl.SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    sdl.SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    sdl.SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1"); // else the system closes the game with it
    sdl.SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    sdl.SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1"); // else it comes in pieces, and without its caret
    try {
        if (sdl.InitSubSystem(SDL_INIT_VIDEO) != 0)
            throw std::runtime_error(std::string("No window can be opened: ") + sdl.GetError());
        // Which the library takes by itself where nothing else is to be had: nobody would see the client run.
        if (!options.isOffscreen && sdl.GetCurrentVideoDriver() == std::string_view("offscreen"))
            throw std::runtime_error("No window can be opened: there is no display");
        CreateWindow(options);
        SpareFillingDisk();
        ReadSize();
        m_Device = std::make_unique<GraphicsDevice>(sdl.GL_GetProcAddress);
        sdl.StopTextInput(); // until somebody asks for it
    } catch (...) {
        Close();
        throw;
    }
}

Window::~Window() {
    Close();
}

void Window::Close() {
    const Sdl& sdl = Sdl::Get();
    ScreenPasses::Clear();
    m_Device.reset();
    if (m_Context)
        sdl.GL_DeleteContext(m_Context);
    if (m_Window)
        sdl.DestroyWindow(m_Window);
    sdl.QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::CreateWindow(const WindowOptions& options) {
    const Sdl& sdl = Sdl::Get();
    sdl.GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    sdl.GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    sdl.GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    sdl.GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    sdl.GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                     (options.isFullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    SDL_Rect area{0, 0, options.width, options.height};
    if (options.isFullscreen) // from the start: not every desktop enlarges the window later
        sdl.GetDisplayBounds(0, &area);
    std::string error;
    for (int samples : {4, 0}) { // smooth edges where the device can
        sdl.GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples != 0);
        sdl.GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
        m_Window = sdl.CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                    area.w, area.h, flags);
        m_Context = m_Window ? sdl.GL_CreateContext(m_Window) : nullptr;
        if (m_Context) {
            sdl.GL_SetSwapInterval(1);
            return;
        }
        error = sdl.GetError();
        if (m_Window)
            sdl.DestroyWindow(std::exchange(m_Window, nullptr));
    }
    // SDL opens some windows before it asks the driver, and others after.
    SDL_Window* plain = sdl.CreateWindow("", 0, 0, 1, 1, SDL_WINDOW_HIDDEN);
    if (plain) {
        sdl.DestroyWindow(plain);
        error = "the graphics driver offers no OpenGL ES 3.0. " + error;
    }
    throw std::runtime_error("No window can be opened: " + error);
}

// A phone may take the graphics context away while the client rests. SDL has made another by now.
void Window::TakeNewContext() {
    const Sdl& sdl = Sdl::Get();
    void* context = sdl.GL_GetCurrentContext();
    if (!context)
        throw std::runtime_error(std::string("The graphics device is gone: ") + sdl.GetError());
    if (context != m_Context)
        sdl.GL_DeleteContext(std::exchange(m_Context, context));
    sdl.GL_SetSwapInterval(1);
    m_Device->Restore();
}

void Window::ReadSize() {
    const Sdl& sdl = Sdl::Get();
    sdl.GL_GetDrawableSize(m_Window, &m_Width, &m_Height);
    const auto drawn = [this](int32_t size) { return std::max(int32_t(float(size) * m_DrawnPart), 1); };
    const int32_t width = drawn(m_Width), height = drawn(m_Height);
    if (m_DrawnPart == 1)
        m_Picture = nullptr;
    else if (!m_Picture || m_Picture->Width() != width || m_Picture->Height() != height)
        m_Picture = std::make_shared<RenderTexture>(width, height);
    if (width != Screen::Width() || height != Screen::Height())
        Screen::SetSize(width, height);
    const int display = sdl.GetWindowDisplayIndex(m_Window);
    SDL_DisplayMode mode{};
    Engine::Pacer().SetRefreshRate(sdl.GetCurrentDisplayMode(display, &mode) == 0 ? mode.refresh_rate : 0);
    float dpi = 0;
    if (sdl.GetDisplayDPI(display, nullptr, &dpi, nullptr) == 0)
        Screen::SetDpi(dpi * float(width) / float(m_Width));
}

void Window::SetResolution(float part) {
    m_DrawnPart = part;
    ReadSize();
}

void Window::FollowTyping() {
    const Sdl& sdl = Sdl::Get();
    if (m_IsTyping && !sdl.IsTextInputActive()) { // the player has closed his phone's keyboard
        m_IsTyping = m_IsComposing = false;
        Input::SetTyping(false);
    }
    const bool isForgotten = m_IsComposing && !Input::IsComposing();
    if (m_IsTyping && (!Input::IsTyping() || isForgotten)) {
        sdl.StopTextInput();
        m_IsTyping = m_IsComposing = false;
    }
    if (!Input::IsTyping())
        return;
    int width = 1, height = 1;
    sdl.GetWindowSize(m_Window, &width, &height);
    const float across = float(width) / float(Screen::Width()),
                down = float(height) / float(Screen::Height());
    const Screen::Area& text = Input::TextPlace();
    const Screen::Area place{text.x * across, float(height) - (text.y + text.height) * down,
                             text.width * across, text.height * down};
    if (std::exchange(m_TextPlace, place) != place) {
        const SDL_Rect area{int(place.x), int(place.y), int(std::ceil(place.width)),
                            int(std::ceil(place.height))};
        sdl.SetTextInputRect(&area);
    }
    if (!std::exchange(m_IsTyping, true))
        sdl.StartTextInput(); // a phone moves the picture up, so that its keyboard doesn't cover that place
}

// No frame runs while the application is paused: what happens meanwhile, such as the end of all touches,
// waits for the next one.
static void UpdateInput() {
    if (!Engine::IsPaused())
        Input::Update();
}

void Window::ReadInput() {
    FollowTyping();
    for (SDL_Event event; Sdl::Get().PollEvent(&event);)
        Handle(event);
    UpdateInput();
}

Image Window::DrawSmooth() {
    int32_t width = Screen::Width(), height = Screen::Height();
    Screen::Area safeArea = Screen::SafeArea();
    auto large = std::make_shared<RenderTexture>(width * 2, height * 2);
    Screen::SetSize(width * 2, height * 2);
    SceneRenderer::DrawFrame(m_Device.get(), large.get());
    Image picture = m_Device->ReadPixels({0, 0, width * 2, height * 2}, large.get());
    Screen::SetSize(width, height);
    Screen::SetSafeArea(safeArea);
    return picture.Halved();
}

// Minimised ones don't show, nor do those of another workspace.
bool Window::IsSeen() const {
    return m_IsOffscreen ||
           (Sdl::Get().GetWindowFlags(m_Window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) == 0;
}

void Window::Draw() {
    const bool isSeen = IsSeen();
    if (!isSeen && !m_Capture && !SceneRenderer::IsPreparing())
        return SceneRenderer::DrawFrame(nullptr);
    SceneRenderer::DrawFrame(m_Device.get(), m_Picture.get());
    if (m_Capture)
        std::exchange(m_Capture, nullptr)(
            m_IsOffscreen || !isSeen // what is hidden may have no pixels
                ? DrawSmooth()
                : m_Device->ReadPixels({0, 0, Screen::Width(), Screen::Height()}, m_Picture.get()));
    if (m_Picture)
        ScreenPasses(*m_Device).Show(m_Picture, nullptr, {0, 0, m_Width, m_Height});
    Show();
}

void Window::Show() {
    FramePacer& pacer = Engine::Pacer();
    const int64_t drawn = Clock::MonotonicNanoseconds(), due = pacer.ShowTime(drawn);
    if (due > drawn) {
        m_Device->Flush();
        Clock::SleepUntil(due);
    }
    const int64_t start = Clock::MonotonicNanoseconds();
    Sdl::Get().GL_SwapWindow(m_Window);
    pacer.OnShown(Clock::MonotonicNanoseconds() - start);
}

void Window::KeepScreenAwake() {
    Sdl::Get().DisableScreenSaver();
}

// ---- events

// Letters by their place: W, A, S and D lie together on every keyboard then, and a key that is held stays the
// same when its language changes. All others are what the player's keyboard makes of them.
static KeyCode KeyOf(const SDL_Keysym& pressed) {
    if (pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z)
        return KeyCode('a' + pressed.scancode - SDL_SCANCODE_A);
    const SDL_Keycode key = pressed.sym;
    switch (key) {
    case SDLK_KP_ENTER:
        return KeyCode::RETURN;
    case SDLK_AC_BACK:
        return KeyCode::ESCAPE;
    case SDLK_UP:
        return KeyCode::UP;
    case SDLK_DOWN:
        return KeyCode::DOWN;
    case SDLK_RIGHT:
        return KeyCode::RIGHT;
    case SDLK_LEFT:
        return KeyCode::LEFT;
    case SDLK_INSERT:
        return KeyCode::INSERT;
    case SDLK_HOME:
        return KeyCode::HOME;
    case SDLK_END:
        return KeyCode::END;
    case SDLK_PAGEUP:
        return KeyCode::PAGE_UP;
    case SDLK_PAGEDOWN:
        return KeyCode::PAGE_DOWN;
    case SDLK_RSHIFT:
        return KeyCode::RIGHT_SHIFT;
    case SDLK_LSHIFT:
        return KeyCode::LEFT_SHIFT;
    case SDLK_RCTRL:
        return KeyCode::RIGHT_CONTROL;
    case SDLK_LCTRL:
        return KeyCode::LEFT_CONTROL;
    case SDLK_RALT:
        return KeyCode::RIGHT_ALT;
    case SDLK_LALT:
        return KeyCode::LEFT_ALT;
    default:
        if (key >= SDLK_F1 && key <= SDLK_F12)
            return KeyCode(int32_t(KeyCode::F1) + key - SDLK_F1);
        return KeyCode(key); // the character it writes
    }
}

// Left, right, middle, then those at its sides.
static int32_t ButtonOf(uint8_t button) {
    return button == SDL_BUTTON_RIGHT ? 1 : button == SDL_BUTTON_MIDDLE ? 2 : button - 1;
}

// The caret stands behind the part that is being chosen, or at the end when the method doesn't say.
void Window::HandleComposition(const char* text, int32_t start, int32_t length) {
    m_IsComposing = *text != 0;
    Input::OnComposition(text, start < 0 ? INT32_MAX : start + std::max(length, 0));
}

void Window::Handle(const SDL_Event& event) {
    auto touch = [](TouchPhase phase, const SDL_TouchFingerEvent& finger) {
        Input::OnTouch(finger.fingerId, phase,
                       {finger.x * Screen::Width(), (1 - finger.y) * Screen::Height()});
    };
    auto mouseMove = [this](int x, int y) {
        int width = 1, height = 1; // the mouse counts the window's points, which may hold several pixels
        Sdl::Get().GetWindowSize(m_Window, &width, &height);
        Input::OnMouseMove(
            {float(x) * Screen::Width() / width, float(height - y) * Screen::Height() / height});
    };
    switch (event.type) {
    case SDL_FINGERDOWN:
        return touch(TouchPhase::BEGAN, event.tfinger);
    case SDL_FINGERMOTION:
        return touch(TouchPhase::MOVED, event.tfinger);
    case SDL_FINGERUP:
        return touch(TouchPhase::ENDED, event.tfinger);
    case SDL_MOUSEMOTION:
        return mouseMove(event.motion.x, event.motion.y);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        mouseMove(event.button.x, event.button.y);
        return Input::OnMouseButton(ButtonOf(event.button.button), event.type == SDL_MOUSEBUTTONDOWN);
    case SDL_MOUSEWHEEL:
        return Input::OnScroll(event.wheel.preciseY);
    case SDL_TEXTINPUT:
        m_IsComposing = false;
        return Input::OnText(event.text.text);
    case SDL_TEXTEDITING:
        return HandleComposition(event.edit.text, event.edit.start, event.edit.length);
    case SDL_TEXTEDITING_EXT:
        HandleComposition(event.editExt.text, event.editExt.start, event.editExt.length);
        return Sdl::Get().free(event.editExt.text);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return Input::OnKey(KeyOf(event.key.keysym), event.type == SDL_KEYDOWN);
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED ||
            event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED)
            ReadSize();
        else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            Input::Release();
        return;
    case SDL_APP_WILLENTERBACKGROUND:
    case SDL_APP_DIDENTERFOREGROUND:
        Input::Release();
        return Engine::SetPaused(event.type == SDL_APP_WILLENTERBACKGROUND);
    case SDL_RENDER_DEVICE_RESET:
        return TakeNewContext();
    case SDL_QUIT:
    case SDL_APP_TERMINATING:
        return Engine::Quit();
    }
}

// ---- without a window

void HeadlessDisplay::ReadInput() {
    UpdateInput();
}
void HeadlessDisplay::Draw() {
    SceneRenderer::DrawFrame(nullptr);
}

} // namespace client
