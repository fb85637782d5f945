#pragma once

#include <cstdint>

namespace client {

class FramePacer;

// What a frame needs of the window. A headless run has none, and loads no graphics library.
class Display {
public:
    virtual ~Display() = default;
    virtual void ReadInput() = 0; // may pause or quit the engine
    virtual void Draw() = 0;
};

// The frame loop. Each frame, in this order: input, the clocks, scene changes, fixed steps, what is new
// starts, updates, delayed calls and waiting routines, clips and tweens, late updates, the end of destroyed
// nodes, drawing, and the routines that wait for the frame's end.
class Engine {
public:
    // It must outlive its use; none takes it away.
    static void SetDisplay(Display* display);

    static void Run(); // frames until Quit, then ends every node
    static void RunFrame();
    static void Quit();

    // In the background only input is read, and game time stands still. Every running component is told.
    static void SetPaused(bool isPaused);
    static bool IsPaused();

    static void SetTargetFrameRate(int32_t framesPerSecond); // 0: as many as there can be
    static int32_t TargetFrameRate();
    static FramePacer& Pacer();                // for the display to tell of itself
    static constexpr float FIXED_STEP = 0.02f; // seconds of game time
};

} // namespace client
