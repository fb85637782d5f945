/*
 * Times raising an event with one handler that matters, against a plain hash map of functions, and
 * then a frame of queued show actions. Both event benchmarks register the same four other names
 * and pass the value 5 to the same Panel method, so they differ in the way to the handler alone.
 * The show actions are registered with a singleton processer first, then queued and run through an
 * AsyncShowCenter. Handlers add to one shared sum, which gives their work an effect.
 */
#include "core/allocation_count.h"
#include "core/profiler_helper.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "event/game_event_manager.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <unordered_map>

namespace client {
namespace {

int64_t s_Sum = 0;

struct Panel : Referable {
    // Reads the first argument as an int32_t, so whoever raises the event has to pass one there.
    void OnHp(Args args) { s_Sum += args[0].Get<int32_t>(); }
};

// Fill the table, so that the name is looked up among five and not found alone.
constexpr std::string_view OTHERS[] = {CCEventDefine::CombatTribeDie, CCEventDefine::CombatAddHp,
                                       CCEventDefine::UI_BodyTip, CCEventDefine::UI_MainPlayerBorn};

// The peer: what one would write without an event bus.
void HashLookUpAndFunction(benchmark::State& state) {
    Panel panel;
    std::unordered_map<std::string, std::function<void(Args)>> handlers;
    for (std::string_view name : OTHERS)
        handlers[std::string(name)] = [](Args) {};
    // Built once before the loop, so making the key isn't part of the time.
    const std::string name(CCEventDefine::CombatCutHp);
    // Holds a reference to panel, which is declared before the map and so outlives it.
    handlers[name] = [&panel](Args args) { panel.OnHp(args); };
    for (auto _ : state) {
        // Args gets the address of this value, so it has to live until the handler returns.
        const Value value(5);
        auto handler = handlers.find(name);
        if (handler != handlers.end())
            handler->second(Args(&value, 1));
    }
    benchmark::DoNotOptimize(s_Sum);
}
BENCHMARK(HashLookUpAndFunction);

void RaiseEvent(benchmark::State& state) {
    Panel panel;
    GameEventManager* events = Singleton<GameEventManager>::GetInstance();
    for (std::string_view name : OTHERS)
        events->RegisterEventHandler(name, [](Args) {});
    events->RegisterEventHandler(CCEventDefine::CombatCutHp, EventHandler::Of<&Panel::OnHp>(&panel));
    for (auto _ : state)
        GameEventDispatch::DispatchEventToC(CCEventDefine::CombatCutHp, 5);
    benchmark::DoNotOptimize(s_Sum);
    // The manager is a singleton and outlasts this function, while its handler is bound to the
    // local panel; hence the release before returning.
    events->Release();
}
BENCHMARK(RaiseEvent);

// A frame's worth of records, queued and run.
void QueueAndRunShowActions(benchmark::State& state) {
    auto* processer = Singleton<ShowActionProcesser>::GetInstance();
    processer->RegisterAction(ShowActionType::OBJ_PLAY_ANIM,
                              [](const ShowActionData& data) { s_Sum += data.IntParam1; });
    // Takes the second of the two floats queued below: 1.5 is cut to 1 before it is added.
    processer->RegisterAction(ShowActionType::CAMERA_BEGIN_FADEIN, [](const ShowActionData& data) {
        s_Sum += static_cast<int64_t>(data.ObjectParamArr[1].Get<float>());
    });
    AsyncShowCenter center;
    center.Init();
    constexpr int COUNT = 100;
    auto frame = [&] {
        // Two records go in per step, so 50 steps make the 100 that COUNT promises.
        for (int i = 0; i < COUNT; i += 2) {
            center.EnqueueActionWithValues(ShowActionType::OBJ_PLAY_ANIM, i, ObjType{1}, 7, 1);
            center.EnqueueAction(ShowActionType::CAMERA_BEGIN_FADEIN, {0.5f, 1.5f});
        }
        ProfilerHelper::StartWatch();
        center.Update();
    };
    for (int i = 0; i < 200; ++i) // until every record has its buffer
        frame();
    size_t allocations = 0;
    for (auto _ : state) {
        // Measures around the frame alone, which leaves out what the benchmark itself allocates.
        const size_t before = AllocationCount();
        frame();
        allocations += AllocationCount() - before;
    }
    state.SetItemsProcessed(state.iterations() * COUNT);
    // A sum over all iterations, not a mean: 2 allocations in each of 1,000 frames would show as
    // 2,000.
    state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK(QueueAndRunShowActions);

} // namespace
} // namespace client
