#pragma once

#include "app/client_options.h"
#include "app/hosts/running_client.h"
#include "app/procedure/procedure_state_launch.h"
#include "core/clock.h"
#include "engine/platform/window.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/scene_loader.h"

#include <cstring>
#include <fstream>
#include <functional>

namespace client {

// Pictures side by side, in rows.
class Strip {
public:
    // Of each picture it takes so many pixels, from there on.
    Strip(int32_t count, int32_t columns, int32_t width, int32_t height, int32_t left = 0, int32_t top = 0)
        : m_Most(count), m_Columns(std::min(columns, count)), m_Width(width), m_Height(height), m_Left(left),
          m_Top(top), m_Image(m_Columns * (width + GAP) - GAP, Rows() * (height + GAP) - GAP) {}

    void Add(const Image& picture) {
        const int32_t x = m_Count % m_Columns * (m_Width + GAP), // the lowest row is an image's first
            y = (Rows() - 1 - m_Count / m_Columns) * (m_Height + GAP);
        for (int32_t row = 0; row < m_Height; ++row)
            std::memcpy(m_Image.Pixel(x, y + row), picture.Pixel(m_Left, m_Top + row),
                        static_cast<size_t>(m_Width) * 4);
        ++m_Count;
    }
    int32_t Count() const { return m_Count; }
    bool IsFull() const { return m_Count == m_Most; }
    void Save(const std::string& file) const {
        std::ofstream stream(file, std::ios::binary);
        stream << m_Image.EncodePng();
        if (!stream.flush())
            throw std::runtime_error("can't write " + file);
    }

private:
    static constexpr int32_t GAP = 4;

    int32_t Rows() const { return (m_Most + m_Columns - 1) / m_Columns; }

    int32_t m_Most, m_Columns, m_Width, m_Height, m_Left, m_Top;
    Image m_Image;
    int32_t m_Count = 0;
};

// A client without a display that has been launched. It draws only the frames that are wanted.
class DrawnClient {
public:
    DrawnClient(int32_t width, int32_t height, float delta) // pixels, and the seconds of a frame
        : m_Window(WindowOptions{"", width, height, false, true}), m_Client(Options(), &m_Window),
          m_Delta(delta) {
        Engine::SetDisplay(&m_Undrawn);
        Clock::SetFixedDelta(delta);
        SceneLoader::Load("Lobby");
        Until([] { return ProcedureState_Launch::IsSuccess(); }, "the launch's end");
    }
    ~DrawnClient() {
        Engine::SetDisplay(nullptr);
        ProcedureState_Launch::Stop();
        NodeTree::Clear();
    }

    std::function<void()> m_BeforeFrame = [] {};

    template <typename F>
    void Until(F isTrue, const char* what) {
        constexpr int64_t PATIENCE = 120'000'000'000; // nanoseconds
        const int64_t start = Clock::MonotonicNanoseconds();
        for (; !isTrue(); RunFrame())
            if (Clock::MonotonicNanoseconds() - start > PATIENCE)
                throw std::runtime_error(std::string(what) + " doesn't come");
    }
    void Wait(float seconds) {
        const float end = Clock::Time() + seconds - m_Delta / 2;
        Until([end] { return Clock::Time() >= end; }, "the time");
    }

    // Fills the strip with a picture after so many milliseconds, and one more after each step. `onFrame` gets
    // the milliseconds since the beginning.
    template <typename F>
    void Record(Strip& strip, int32_t after, int32_t step, F onFrame) {
        const float start = Clock::Time();
        while (!strip.IsFull()) {
            const auto time = static_cast<int32_t>((Clock::Time() - start) * 1000 + 1);
            onFrame(time);
            const bool isDue = time >= after + strip.Count() * step;
            Engine::SetDisplay(isDue ? static_cast<Display*>(&m_Window) : &m_Undrawn);
            if (isDue)
                m_Window.Capture([&](const Image& picture) { strip.Add(picture); });
            RunFrame();
        }
    }

private:
    static ClientOptions Options() {
        ClientOptions options;
        options.isHeadless = true;
        return options;
    }
    void RunFrame() {
        m_BeforeFrame();
        Engine::RunFrame();
    }

    Window m_Window;
    HeadlessDisplay m_Undrawn;
    const RunningClient m_Client;
    float m_Delta;
};

} // namespace client
