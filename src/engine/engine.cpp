/*
 * Drives the game frame by frame on one state that its functions share. Run repeats RunFrame and
 * sleeps between frames, at the pacer's beat or slower while paused, until Quit sets a flag; then
 * it ends the nodes and clears the loader.
 */
#include "engine/engine.h"

#include "core/clock.h"
#include "engine/animation/value_tween.h"
#include "engine/engine_log.h"
#include "engine/frame_pacer.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/routine_runner.h"
#include "engine/scene/scene_loader.h"
#include "engine/sound/sound_device.h"

namespace client {

namespace {

constexpr int64_t PAUSED_FRAME = 50'000'000; // nanoseconds

struct State {
    Display* display = nullptr;
    bool isQuitting = false;
    bool isPaused = false;
    FramePacer pacer;
    double fixedTime = 0; // game time not yet covered by fixed steps
} s_Engine;

} // namespace

void Engine::SetDisplay(Display* display) {
    s_Engine.display = display;
}

void Engine::RunFrame() {
    EngineLog::Dispatch();
    if (s_Engine.display)
        s_Engine.display->ReadInput();
    // Checked after the input, which may just have paused or quit; log and input go on during a
    // pause, so that it can end.
    if (s_Engine.isPaused || s_Engine.isQuitting)
        return;
    Clock::StartFrame();
    SceneLoader::Update();

    s_Engine.fixedTime += Clock::DeltaTime();
    // A frame of 0.05 seconds runs two steps of 0.02 and leaves 0.01 for the next frame; a short
    // frame may run none.
    for (; s_Engine.fixedTime >= FIXED_STEP; s_Engine.fixedTime -= FIXED_STEP) {
        NodeTree::FixedUpdate();
        RoutineRunner::RunFixedStep();
    }
    NodeTree::Update();
    RoutineRunner::RunFrame();
    NodeTree::Animate();
    ValueTween::Step();
    NodeTree::LateUpdate();
    // Before drawing, so that destroyed nodes no longer show; the second call takes those
    // destroyed while drawing or by the frame's last routines.
    NodeTree::DestroyPending();
    if (s_Engine.display)
        s_Engine.display->Draw();
    RoutineRunner::RunFrameEnd();
    NodeTree::DestroyPending();
}

void Engine::Run() {
    s_Engine.isQuitting = false;
    while (!s_Engine.isQuitting) {
        RunFrame();
        const int64_t now = Clock::MonotonicNanoseconds();
        Clock::SleepUntil(s_Engine.isPaused ? now + PAUSED_FRAME : s_Engine.pacer.NextStart(now));
    }
    NodeTree::Quit();
    NodeTree::Clear();
    SceneLoader::Clear();
}

void Engine::Quit() {
    // Only a flag: a frame under way runs to its end.
    s_Engine.isQuitting = true;
}

void Engine::SetPaused(bool isPaused) {
    // Nodes and sound are told only of a change, not when the same state is set again.
    if (std::exchange(s_Engine.isPaused, isPaused) == isPaused)
        return;
    NodeTree::Pause(isPaused);
    SoundDevice::SetPaused(isPaused);
}
bool Engine::IsPaused() {
    return s_Engine.isPaused;
}

void Engine::SetTargetFrameRate(int32_t framesPerSecond) {
    s_Engine.pacer.SetTarget(framesPerSecond);
}
int32_t Engine::TargetFrameRate() {
    return s_Engine.pacer.Target();
}

FramePacer& Engine::Pacer() {
    return s_Engine.pacer;
}

} // namespace client
