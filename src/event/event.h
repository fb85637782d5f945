#pragma once

#include "event/async_show_center.h"
#include "event/game_event_dispatch.h"
#include "event/game_event_manager.h"

#include <optional>
#include <tuple>

namespace client {

// An event that code raises and handles, with its arguments:
//
//     static constexpr Event<void(uint64_t guid, int32_t damage)>
//     CombatOnPoisionDamage{"CombatOnPoisionDamage"};
//
//     CCEventDefine::CombatOnPoisionDamage.Dispatch(guid, damage);
//     m_Listening.To<&CombatManager::OnPoisionDamage>(CCEventDefine::CombatOnPoisionDamage, this);  //
//     listening.h
//
// Where they could be mistaken for one another, the one argument is a record whose members the sender names
// (event_records.h):
//
//     CCEventDefine::UI_BodyTip.Enqueue({.ObjId = defender, .TextId = text});
//
// The handler takes what the event names, a record also member by member; what scripts send is converted to
// that when it arrives, or refused there. Arguments that a sender may leave out come last, as std::optional.
template <typename Signature>
class Event;

template <typename T>
concept EventRecord = requires(T& record) { record.Members(); };

template <typename... A>
class Event<void(A...)> {
public:
    constexpr explicit Event(std::string_view name) : m_Name(name) {}
    constexpr std::string_view Name() const { return m_Name; }
    constexpr operator std::string_view() const { return m_Name; }

    // All handlers run before this returns.
    void Dispatch(const A&... args) const {
        WithValues([this](Args values) { GameEventDispatch::DispatchEventToC(m_Name, values); }, args...);
    }
    // They run when the frame's turns are done: for what is only shown.
    void Enqueue(const A&... args) const {
        WithValues([this](Args values) { ShowCenter().EnqueueC2CEventAction(m_Name, values); }, args...);
    }

    template <auto Method, typename T>
    static EventHandler HandlerOf(T* receiver) {
        return EventHandler::Of<&Unpack<Method, T>>(receiver);
    }

private:
    static AsyncShowCenter& ShowCenter() { return *Singleton<AsyncShowCenter>::GetInstance(); }

    template <typename T>
    struct IsOptional : std::false_type {};
    template <typename T>
    struct IsOptional<std::optional<T>> : std::true_type {};

    // One record goes as its members, anything else as it is.
    template <typename Receiver, typename... T>
    static void WithValues(const Receiver& receive, const T&... args) {
        if constexpr (sizeof...(T) == 0) {
            receive(Args());
        } else if constexpr ((EventRecord<const T> && ...)) {
            std::apply([&](const auto&... member) { WithValues(receive, member...); }, (args.Members(), ...));
        } else {
            const Value values[] = {ValueOf(args)...};
            receive(Args(values));
        }
    }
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
    // Members at the end that the sender left out keep their defaults.
    template <typename Record>
    static Record ReadRecord(Args args) {
        Record record;
        size_t position = 0;
        const auto take = [&](auto& member) {
            if (position < args.size())
                member = Read<std::remove_reference_t<decltype(member)>>(args, position);
            ++position;
        };
        std::apply([&](auto&... member) { (take(member), ...); }, record.Members());
        return record;
    }

    template <auto Method, typename T>
    static void Unpack(T* receiver, Args args) {
        if constexpr (sizeof...(A) == 1 && (EventRecord<A> && ...)) {
            const auto record = (ReadRecord<A>(args), ...);
            if constexpr (std::is_invocable_v<decltype(Method), T*, decltype(record)>)
                std::invoke(Method, receiver, record);
            else
                std::apply([&](const auto&... member) { std::invoke(Method, receiver, member...); },
                           record.Members());
        } else {
            [&]<size_t... I>(std::index_sequence<I...>) {
                // In braces, so that the first misfit is the one that is reported.
                std::tuple<A...> read{Read<A>(args, I)...};
                std::invoke(Method, receiver, std::get<I>(read)...);
            }(std::index_sequence_for<A...>());
        }
    }

    std::string_view m_Name;
};

} // namespace client
