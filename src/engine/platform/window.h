#pragma once

#include "engine/engine.h"
#include "engine/platform/screen.h"
#include "engine/render/graphics_device.h"

#include <functional>

struct SDL_Window;
union SDL_Event;

namespace client {

struct WindowOptions {
    std::string title;
    int32_t width = 1280, height = 720;
    bool isFullscreen = false;
    bool isOffscreen = false; // draws the same without a display, in software if need be
};

// The client's window and the graphics device that draws in it. There is one at a time.
class Window : public Display {
public:
    explicit Window(const WindowOptions& options); // throws std::runtime_error saying why there is none
    ~Window() override;

    GraphicsDevice& Device() { return *m_Device; }

    void ReadInput() override;
    void Draw() override; // what the scene's cameras see, while anybody can see the window
    // Gives the next frame as it is shown, for instance to save it with Image::EncodePng. While no display
    // shows it, it is drawn larger first, since such devices draw rough edges.
    void Capture(std::function<void(const Image& picture)> use) { m_Capture = std::move(use); }

    // Draws so large a part of the window's width and height, and stretches it to fill the window: weak
    // devices need fewer pixels.
    void SetResolution(float part);
    void KeepScreenAwake();

private:
    void Close();
    void CreateWindow(const WindowOptions& options);
    void TakeNewContext();
    void ReadSize();
    bool IsSeen() const;
    void Show(); // what was drawn
    void Handle(const SDL_Event& event);
    void HandleComposition(const char* text, int32_t start, int32_t length);
    void FollowTyping();
    Image DrawSmooth();

    SDL_Window* m_Window = nullptr;
    void* m_Context = nullptr;
    int32_t m_Width = 0, m_Height = 0; // in pixels
    float m_DrawnPart = 1;             // of both
    bool m_IsTyping = false, m_IsOffscreen;
    bool m_IsComposing = false; // as far as the input method knows
    Screen::Area m_TextPlace;   // in the window's points, from its upper left corner
    std::unique_ptr<GraphicsDevice> m_Device;
    std::shared_ptr<RenderTexture> m_Picture; // drawn into when the resolution isn't the window's
    std::function<void(const Image&)> m_Capture;
};

// Stands in for the window in a headless client: the scene's components are told what cameras see, but
// nothing is drawn, and no graphics library is loaded. Input comes from whoever reports it.
class HeadlessDisplay : public Display {
public:
    void ReadInput() override;
    void Draw() override;
};

} // namespace client
