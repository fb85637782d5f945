#pragma once

#include "event/event.h"

#include <utility>
#include <vector>

namespace client {

// Hears events until it ends, at the latest with the object that holds it:
//
//     m_Listening.To<&HeroPanel::OnDie>(CCEventDefine::UI_MainPlayerDie, this);
//
// A component that hears them only while it shows begins in OnEnable, and calls End in OnDisable.
class Listening {
public:
    Listening() { Singleton<GameEventManager>::CreateInstance(); } // which therefore outlives it
    ~Listening() { End(); }
    Listening(const Listening&) = delete;
    Listening& operator=(const Listening&) = delete;

    template <auto Method, typename Signature, typename T>
    void To(const Event<Signature>& event, T* receiver) {
        To(event.Name(), Event<Signature>::template HandlerOf<Method>(receiver));
    }
    // What comes without a type.
    void To(std::string_view eventName, const EventHandler& handler) {
        Singleton<GameEventManager>::GetInstance()->RegisterEventHandler(eventName, handler);
        m_Heard.emplace_back(eventName, handler);
    }
    void End() {
        for (const auto& [eventName, handler] : std::exchange(m_Heard, {}))
            Singleton<GameEventManager>::GetInstance()->RemoveEventHandler(eventName, handler);
    }

private:
    std::vector<std::pair<std::string, EventHandler>> m_Heard;
};

} // namespace client
