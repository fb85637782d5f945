#pragma once

#include <cstdint>

namespace client {

// The picture that the player sees, in pixels from its lower left corner. The window keeps it up to date; a
// headless client has one of the size it was told.
struct Screen {
    struct Area {
        float x = 0, y = 0, width = 0, height = 0;
        bool operator==(const Area&) const = default;
    };

    static int32_t Width();
    static int32_t Height();
    static float Dpi(); // 0 when it isn't known
    // Clear of notches and rounded corners; the whole screen unless the platform says otherwise.
    static Area SafeArea();

    static void SetSize(int32_t width, int32_t height);
    static void SetDpi(float dpi);
    static void SetSafeArea(const Area& area);
};

} // namespace client
