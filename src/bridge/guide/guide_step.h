#pragma once

#include "bridge/guide/guide_manager.h"
#include "script/expose.h"

#include <span>
#include <utility>

// What a guide's script can have done, now or later. A step is a function that takes the guide and the
// script's arguments:
//
//     void PlaySound(GuideAction&, int32_t soundId);
//     GUIDE_STEP(PlaySound)      // for scripts guide:ScriptPlaySound(delay in milliseconds, soundId)
#define GUIDE_STEP(Name) GUIDE_STEP_AS("Script" #Name, &Name)
#define GUIDE_STEP_AS(Name, ...)                                                                             \
    ::client::ScriptBinder<&::client::GuideStep<__VA_ARGS__>::Schedule, ::client::GuideAction>::Extension(   \
        Name)

namespace client {

template <auto BODY, typename Signature = decltype(BODY)>
struct GuideStep;

template <auto BODY, typename... A>
struct GuideStep<BODY, void (*)(GuideAction&, A...)> {
    static void Schedule(GuideAction&, uint32_t nDelayTime, std::decay_t<A>... arguments) {
        Singleton<GuideManager>::GetInstance()->PushTimeEvent(
            nDelayTime, GuideManager::StepAction::Of<&Run>(), Value(std::move(arguments))...);
    }

private:
    using Params = std::span<const Value, TIME_EVENT_PARAMS>;

    // By then another guide may have taken the place of the one that asked: the step is done for that one.
    static void Run(Params params) {
        if (GuideAction* action = Singleton<GuideManager>::GetInstance()->CurGuideAction())
            Call(*action, params, std::index_sequence_for<A...>());
    }
    template <size_t... I>
    static void Call(GuideAction& action, [[maybe_unused]] Params params, std::index_sequence<I...>) {
        BODY(action, params[I].template To<std::decay_t<A>>()...);
    }
};

// By what they act on.
std::span<const ScriptMember> GuideBattleSteps();
std::span<const ScriptMember> GuidePanelSteps();
std::span<const ScriptMember> GuideTargetSteps();

} // namespace client
