#pragma once

#include "event/async_show_center.h"
#include "event/game_event_dispatch.h"
#include "event/game_event_manager.h"

#include <optional>
#include <tuple>

namespace client {

// An event that code raises and handles, with the types of its arguments:
//
//     static constexpr Event<uint64_t, int32_t> CombatOnPoisionDamage{"CombatOnPoisionDamage"};
//
//     CCEventDefine::CombatOnPoisionDamage.Dispatch(guid, damage);
//     CCEventDefine::CombatOnPoisionDamage.Register<&CombatManager::OnPoisionDamage>(this);
//
// The handler takes what the event names; what scripts send is converted to that when it arrives, or refused
// there. Arguments that a sender may leave out come last, as std::optional.
template <typename... A>
class Event {
public:
    constexpr explicit Event(std::string_view name) : m_Name(name) {}
    constexpr std::string_view Name() const { return m_Name; }
    constexpr operator std::string_view() const { return m_Name; }

    // All handlers run before this returns.
    void Dispatch(const std::type_identity_t<A>&... args) const {
        if constexpr (sizeof...(A) == 0) {
            GameEventDispatch::DispatchEventToC(m_Name, Args());
        } else {
            const Value values[] = {ValueOf(args)...};
            GameEventDispatch::DispatchEventToC(m_Name, Args(values));
        }
    }
    // They run when the frame's turns are done: for what is only shown.
    void Enqueue(const std::type_identity_t<A>&... args) const {
        if constexpr (sizeof...(A) == 0) {
            Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2CEventAction(m_Name, Args());
        } else {
            const Value values[] = {ValueOf(args)...};
            Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2CEventAction(m_Name, Args(values));
        }
    }

    template <auto Method, typename T>
    void Register(T* receiver) const {
        Singleton<GameEventManager>::GetInstance()->RegisterEventHandler(m_Name, HandlerOf<Method>(receiver));
    }
    template <auto Method, typename T>
    void Remove(T* receiver) const {
        Singleton<GameEventManager>::GetInstance()->RemoveEventHandler(m_Name, HandlerOf<Method>(receiver));
    }
    // Either of these, so that one list of handlers serves for both.
    template <auto Method, typename T>
    void SetHandled(T* receiver, bool isHandled) const {
        isHandled ? Register<Method>(receiver) : Remove<Method>(receiver);
    }

private:
    template <typename T>
    struct IsOptional : std::false_type {};
    template <typename T>
    struct IsOptional<std::optional<T>> : std::true_type {};

    template <typename T>
    static Value ValueOf(const T& value) {
        if constexpr (IsOptional<T>::value)
            return value ? Value(*value) : Value();
        else
            return Value(value);
    }

    template <typename T>
    static T Read(Args args, size_t position) {
        if constexpr (IsOptional<T>::value) {
            if (position >= args.size() || args[position].IsNone())
                return std::nullopt;
            return args.Get<typename T::value_type>(position);
        } else {
            return args.Get<T>(position);
        }
    }

    template <auto Method, typename T>
    static void Unpack(T* receiver, Args args) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            // In braces, so that the first misfit is the one that is reported.
            std::tuple<A...> read{Read<A>(args, I)...};
            std::invoke(Method, receiver, std::get<I>(read)...);
        }
        (std::index_sequence_for<A...>());
    }
    template <auto Method, typename T>
    static EventHandler HandlerOf(T* receiver) {
        static_assert(std::is_invocable_v<decltype(Method), T*, A...>, "the handler takes other arguments");
        return EventHandler::Of<&Unpack<Method, T>>(receiver);
    }

    std::string_view m_Name;
};

// One that nobody raises yet: who begins to, writes its arguments into event_define.h first.
template <>
class Event<Args> {
public:
    constexpr explicit Event(std::string_view name) : m_Name(name) {}
    constexpr std::string_view Name() const { return m_Name; }
    constexpr operator std::string_view() const { return m_Name; }

private:
    std::string_view m_Name;
};

} // namespace client
