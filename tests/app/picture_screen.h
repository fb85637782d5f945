/*
 * Runs the engine on a headless display and turns chosen moments into PNG files. Ordinary frames
 * go to the headless display; Keep puts the window in its place, runs frames, captures and
 * switches back. Without RENDER_PICTURES there is no window, and Keep returns at once.
 */
#pragma once

#include "core/game_setting.h"
#include "core/text.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "engine/render/utils_render.h"

#include <cstdlib>
#include <fstream>
#include <optional>

namespace client {

// The application's screen, which draws only the pictures that are kept: RENDER_PICTURES=folder, and
// SCREEN=800x480 for another size.
class PictureScreen {
public:
    PictureScreen() {
        int32_t width = 1280, height = 720;
        // A value that matches in part leaves the other default: "800" gives 800x720.
        if (const char* screen = std::getenv("SCREEN"))
            std::sscanf(screen, "%dx%d", &width, &height);
        if (std::getenv("RENDER_PICTURES"))
            m_Window.emplace(WindowOptions{"", width, height, false, true});
        Screen::SetSize(width, height);
        Engine::SetDisplay(&m_Headless);
    }
    // Engine was given a plain pointer to a member, so it is cleared before the members are
    // destroyed.
    ~PictureScreen() { Engine::SetDisplay(nullptr); }

    void Keep(const std::string& name) {
        if (!m_Window)
            return;
        Engine::SetDisplay(&*m_Window);
        for (int32_t i = 0; i < 2; ++i)
            Engine::RunFrame();
        m_Window->Capture([&](const Image& picture) {
            const std::string file =
                Text::Format("{0}/{1}_{2}.png", std::getenv("RENDER_PICTURES"), name, Screen::Width());
            std::ofstream(file, std::ios::binary) << picture.EncodePng();
        });
        Engine::RunFrame();
        Engine::SetDisplay(&m_Headless);
    }

private:
    std::optional<Window> m_Window;
    HeadlessDisplay m_Headless;
};

} // namespace client
