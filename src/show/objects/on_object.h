#pragma once

#include "event/show_handlers.h"
#include "show/objects/obj_behaviour_manager.h"

namespace client {

namespace detail {

template <typename>
struct ShowMethod;
template <typename C, typename R, typename... A>
struct ShowMethod<R (C::*)(A...)> {
    using Target = C;
    static constexpr size_t COUNT = sizeof...(A);
};
template <typename>
struct ShowFunction;
template <typename F, typename C, typename A>
struct ShowFunction<void (F::*)(C&, const A&) const> {
    using Target = C;
    using Action = A;
};

template <typename T>
T* PartOf(ObjBehaviour* behaviour) {
    if constexpr (std::is_same_v<T, ObjBehaviour>)
        return behaviour;
    else
        return behaviour->Get<T>();
}

template <auto Method, typename Values>
void CallPart(ObjBehaviour* behaviour, const Values& values) {
    using Info = ShowMethod<decltype(Method)>;
    if (auto* part = PartOf<typename Info::Target>(behaviour)) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            (part->*Method)(std::get<I>(values)...);
        }(std::make_index_sequence<Info::COUNT>());
    }
}

} // namespace detail

// What a kind of show action does to the visual of its object, one line for each kind. The action's members,
// as many as the method wants, go to a method of the visual or of one of its parts. Several are called in
// turn.
//
//     OnObject<Show::PauseAnim, &AnimComponent::PauseAnim>();
//     OnObject<Show::CloseRingMesh, &ModelComponent::CloseRingMesh, &EffectComponent::CloseRingMesh>();
//
// Nothing happens to an object without a visual, or to a visual without that part.
template <typename Action, auto... Methods>
    requires(sizeof...(Methods) > 0)
void OnObject() {
    HandleShow<Action>([](const Action& action, const ShowActionData& data) {
        if (ObjBehaviour* behaviour = ObjBehaviourManager::Instance().GetLogicObjBehaviour(data.ObjId)) {
            Action read = action;
            const auto values = read.Members();
            (detail::CallPart<Methods>(behaviour, values), ...);
        }
    });
}

// The same where a call doesn't say it:
//
//     OnObject([](AnimComponent& anim, const Show::PlayAnim& play) { anim.PlayAnimation(play.AnimationId,
//     true); });
template <typename F>
void OnObject(F function) {
    using Info = detail::ShowFunction<decltype(&F::operator())>;
    HandleShow<typename Info::Action>([function](const auto& action, const ShowActionData& data) {
        ObjBehaviour* behaviour = ObjBehaviourManager::Instance().GetLogicObjBehaviour(data.ObjId);
        if (auto* part = behaviour ? detail::PartOf<typename Info::Target>(behaviour) : nullptr)
            function(*part, action);
    });
}

} // namespace client
