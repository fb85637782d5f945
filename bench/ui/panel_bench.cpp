/*
 * Builds a scene of 250 pictures and 250 labels under one panel and times whole engine frames,
 * changing as many label texts in each as the benchmark's argument says. CornersInAnArray is the
 * yardstick: as many corners, written straight into memory.
 */
#include "engine/counted_frames.h"
#include "engine/render/camera.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_root.h"

#include <benchmark/benchmark.h>

using namespace client;

// A frame of a panel with 500 widgets on the processor, without what the graphics driver does with it: while
// nothing changes, and while ten labels do. Against writing the same corners into a plain array.

static constexpr int32_t WIDGETS = 500;

static void Panel(benchmark::State& state) {
    CountedFrames frames;
    Node* root = Node::Create("Interface");
    root->AddComponent<UIRoot>();
    Node* eye = Node::Create("Camera", root);
    eye->SetLocalPosition({0, 0, -10});
    auto camera = eye->AddComponent<Camera>();
    camera->m_IsOrthographic = true;
    camera->m_OrthographicSize = 375;
    Node* panel = Node::Create("Panel", root);
    panel->AddComponent<UIPanel>();
    auto texture = std::make_shared<Texture2D>(Image(4, 4));
    std::vector<UILabel*> labels;
    for (int32_t i = 0; i < WIDGETS; ++i) {
        Node* node = Node::Create("Widget", panel);
        // 25 columns and 20 rows around the middle: x runs from -480 to 480, y from -290 to 280.
        node->SetLocalPosition({float(i % 25) * 40 - 480, float(i / 25) * 30 - 290, 0});
        if (i % 2 == 0) {
            node->AddComponent<UITexture>()->SetMainTexture(texture);
        } else {
            labels.push_back(node->AddComponent<UILabel>());
            labels.back()->SetText("12345");
            labels.back()->SetDepth(1);
        }
    }
    // The first frame, in which everything is new, passes before the timing starts.
    Engine::RunFrame();
    int32_t frame = 0;
    for (auto _ : state) {
        ++frame;
        // The text differs from one frame to the next, so it is a real change, yet it keeps five
        // digits: 10001 up to 19999, then 10000. The argument may not exceed the 250 labels.
        for (int64_t i = 0; i < state.range(0); ++i)
            labels[size_t(i)]->SetText(std::to_string(10000 + frame % 10000));
        Engine::RunFrame();
    }
    if (CountingDriver::s_Draws == 0)
        state.SkipWithError("nothing was drawn");
}
BENCHMARK(Panel)->Arg(0)->Arg(10)->Unit(benchmark::kMicrosecond);

// Of all widgets, each label with five letters.
static void CornersInAnArray(benchmark::State& state) {
    struct Corner {
        Vector3 position;
        Vector2 uv;
        uint32_t color;
    };
    // A picture has 4 corners and a label of five letters 20, so each of the 250 pairs needs 4 *
    // 6, which makes 6000.
    std::vector<Corner> corners(size_t(WIDGETS) / 2 * 4 * 6);
    float x = 0;
    for (auto _ : state) {
        x += 1;
        for (size_t i = 0; i < corners.size(); ++i)
            corners[i] = {{x + float(i), float(i & 1), 0}, {float(i & 1), float(i & 2)}, ~0u};
        benchmark::DoNotOptimize(corners.data());
    }
}
BENCHMARK(CornersInAnArray)->Unit(benchmark::kMicrosecond);
