#pragma once

#include "engine/platform/window.h"
#include "engine/source_assets.h"

#include <array>
#include <deque>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {

// Present in a build that checks for leaks.
extern "C" void __lsan_disable() __attribute__((weak));
extern "C" void __lsan_enable() __attribute__((weak));

struct DriverMemory {
    DriverMemory() {
        if (__lsan_disable)
            __lsan_disable();
    }
    ~DriverMemory() {
        if (__lsan_enable)
            __lsan_enable();
    }
};

// A window without a display, 320 by 240 pixels.
class RenderTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        s_Assets = std::make_unique<SourceAssets>();
        AssetSource::Set(s_Assets.get());
        // The graphics driver keeps some memory to its end, which the leak check would hold against the
        // client.
        DriverMemory driver;
        s_Window = std::make_unique<Window>(WindowOptions{"test", 320, 240, false, true});
    }
    static void TearDownTestSuite() {
        s_Window.reset();
        AssetSource::Set(nullptr);
        s_Assets.reset();
    }

    static GraphicsDevice& Device() { return s_Window->Device(); }

    // RENDER_PICTURES=folder keeps what the tests drew, to be looked at.
    static Image ReadScreen() {
        Image image = Device().ReadPixels({0, 0, Screen::Width(), Screen::Height()});
        Keep(image, testing::UnitTest::GetInstance()->current_test_info()->name());
        return image;
    }
    static void Keep(const Image& image, const std::string& name) {
        if (const char* folder = std::getenv("RENDER_PICTURES"))
            std::ofstream(std::filesystem::path(folder) / (name + ".png"), std::ios::binary)
                << image.EncodePng();
    }

    static inline std::unique_ptr<SourceAssets> s_Assets;
    static inline std::unique_ptr<Window> s_Window;
};

// Within a rounding step or two.
inline void ExpectColor(const Image& image, int32_t x, int32_t y, std::array<int, 3> color) {
    const uint8_t* pixel = image.Pixel(x, y);
    for (int i = 0; i < 3; ++i)
        EXPECT_NEAR(pixel[i], color[i], 2) << "channel " << i << " of pixel " << x << ", " << y;
}

} // namespace client
