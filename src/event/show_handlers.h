#pragma once

#include "event/show_actions.h"

namespace client {

// What shows a kind of show action says so once, at its layer's start:
//
//     HandleShow<Show::UiShow, &UIManager::OnUiShow>(this);            // void OnUiShow(const Show::UiShow&)
//     HandleShow<Show::CloseCameraShake>([](const auto&) { ... });
//
// A method may also take the record, to learn which object it is about: void OnCreate(const Show::ObjCreate&,
// const ShowActionData&).
template <typename Action>
bool IsShowAction(const ShowActionData& data) {
    if constexpr (requires { Action::MOST; })
        return data.ObjectParamArr.size() <= Action::MOST;
    return true;
}

template <typename Action, auto Method, typename T>
void HandleShow(T* receiver) {
    constexpr auto call = [](T* target, const ShowActionData& data) {
        if (!IsShowAction<Action>(data))
            return;
        const Action action = ReadShow<Action>(data);
        if constexpr (std::is_invocable_v<decltype(Method), T*, const Action&, const ShowActionData&>)
            std::invoke(Method, target, action, data);
        else
            std::invoke(Method, target, action);
    };
    Singleton<ShowActionProcesser>::GetInstance()->RegisterAction(Action::KIND,
                                                                  ShowActionHandler::Of<call>(receiver));
}

template <typename Action, typename F>
void HandleShow(F function) {
    Singleton<ShowActionProcesser>::GetInstance()->RegisterAction(
        Action::KIND, ShowActionHandler([function](const ShowActionData& data) mutable {
            if (!IsShowAction<Action>(data))
                return;
            const Action action = ReadShow<Action>(data);
            if constexpr (std::is_invocable_v<F&, const Action&, const ShowActionData&>)
                function(action, data);
            else
                function(action);
        }));
}

} // namespace client
