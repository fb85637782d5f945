#pragma once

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
class Window {
public:
    explicit Window(const WindowOptions& options); // throws std::runtime_error saying why there is none
    ~Window();

    GraphicsDevice& Device() { return *m_Device; }

    // Hands on what happened since the last call, to Input, Screen and the functions below.
    void PollEvents();
    std::function<void(bool isPaused)> onPause; // the player went to another application, or came back
    std::function<void()> onQuit;

    void Present(); // shows what was drawn
    // In pixels, for the whole screen or the window; a device with a single size keeps that.
    void SetSize(int32_t width, int32_t height, bool isFullscreen);
    void KeepScreenAwake();

private:
    void Close();
    void CreateWindow(const WindowOptions& options);
    void ReadSize();
    void Handle(const SDL_Event& event);

    SDL_Window* m_Window = nullptr;
    void* m_Context = nullptr;
    std::unique_ptr<GraphicsDevice> m_Device;
};

} // namespace client
