/*
 * Renders a scene's text into one PNG for each time asked for. Draw sets up window, assets and a
 * clock of fixed steps, instantiates the scene once and runs frames up to each time in turn. The
 * clock only goes forward, so times should ascend: one that has already passed is drawn at the
 * next frame instead.
 */
#include "app/client_data.h"
#include "core/clock.h"
#include "core/errors.h"
#include "core/text.h"
#include "engine/assets/bundled_assets.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "engine/scene/template.h"

#include <cinttypes>
#include <cstdio>
#include <fstream>
#include <sstream>

using namespace client;

namespace {

constexpr const char* USAGE = R"(draw_scene FILE.scene PICTURE.png [--size WIDTHxHEIGHT] [SECONDS...]
  Draws a scene's text, which needs not be part of data/, with the assets of the last build, without a display.
  With several times it writes PICTURE-1.png, PICTURE-2.png and so on: so one sees how an effect goes.
)";
constexpr float DELTA = 1.0f / 60;

std::string Read(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream text;
    text << stream.rdbuf();
    // Asks the file's stream, not the text's: an empty file only fails the latter and comes back
    // as an empty string.
    if (!stream)
        throw std::runtime_error("can't read " + file);
    return text.str();
}

struct Size {
    int32_t width = 1280, height = 720;
};

void Draw(const std::string& scene, std::string picture, Size size, std::vector<float> times) {
    ClientData::SetRoots({});
    Window window(WindowOptions{"", size.width, size.height, false, true});
    BundledAssets assets;
    Engine::SetDisplay(&window);
    Clock::SetFixedDelta(DELTA);
    const auto tree = Template::Parse(Read(scene), scene);
    tree->Instantiate();
    // The ending is cut off so that a number can go before it: a.png becomes a-1.png and a-2.png.
    if (picture.ends_with(".png"))
        picture.resize(picture.size() - 4);
    for (size_t i = 0; i < times.size(); ++i) {
        // Stops a frame early, because the RunFrame after Capture brings the clock to the wanted
        // time.
        while (Clock::Time() + DELTA < times[i])
            Engine::RunFrame();
        const std::string file = picture + (times.size() > 1 ? "-" + std::to_string(i + 1) : "") + ".png";
        // The callback holds file by reference, so it has to be called before this pass of the
        // loop ends.
        window.Capture(
            [&](const Image& image) { std::ofstream(file, std::ios::binary) << image.EncodePng(); });
        Engine::RunFrame();
    }
}

} // namespace

int main(int argc, char** argv) {
    try {
        if (argc < 3) {
            std::fputs(USAGE, stderr);
            return 1;
        }
        std::vector<float> times;
        Size size;
        for (int i = 3; i < argc; ++i) {
            // Whatever isn't --size is read as seconds, and stof throws if it is no number.
            if (std::string_view(argv[i]) != "--size")
                times.push_back(std::stof(argv[i]));
            else if (i + 1 == argc ||
                     std::sscanf(argv[++i], "%" SCNd32 "x%" SCNd32, &size.width, &size.height) != 2)
                throw ArgumentError("--size is written as 640x640");
        }
        Draw(argv[1], argv[2], size, times.empty() ? std::vector<float>{1} : times);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
