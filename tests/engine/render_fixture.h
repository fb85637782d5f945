#pragma once

#include "engine/platform/window.h"

#include <array>
#include <deque>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sstream>

namespace client {

// Reads shaders from the project's sources.
class SourceAssets : public AssetSource {
public:
    AssetPtr LoadAsset(std::string_view path) override {
        std::ifstream file(Root() / "data" / path, std::ios::binary);
        std::stringstream text;
        text << file.rdbuf();
        if (!file)
            return nullptr;
        std::string name(path.substr(path.find('/') + 1));
        return std::make_shared<Shader>(name.substr(0, name.rfind('.')), text.str());
    }
    bool LoadSceneText(std::string_view, std::string&) override { return false; }

private:
    static std::filesystem::path Root() {
        std::filesystem::path folder = std::filesystem::current_path();
        while (!std::filesystem::exists(folder / "data/Shader") && folder.has_relative_path())
            folder = folder.parent_path();
        return folder;
    }
};

// A window without a display, 320 by 240 pixels.
class RenderTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        s_Assets = std::make_unique<SourceAssets>();
        AssetSource::Set(s_Assets.get());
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
