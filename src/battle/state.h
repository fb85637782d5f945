/*
 * Walks the members of state structs, reduces each to one 64-bit number and hands it with its name
 * to OnMember of a derived reader. Read pairs the comma-separated names with the tuple of members
 * by their order. NumberOf chooses by type how a value becomes a number, and folds nested states
 * and ranges together with Mix. NamesAll stops the build when it detects a member that the list
 * doesn't name.
 */
#pragma once

#include "core/math/my_int3.h"
#include "core/ordered_map.h"
#include "core/state_members.h"

#include <algorithm>
#include <string_view>
#include <tuple>
#include <vector>

namespace client {

// Receives the members of all state structs of an object, each as one number.
class StateReader {
public:
    virtual ~StateReader() = default;
    virtual void OnMember(std::string_view name, uint64_t value) = 0;

    template <typename State>
    void Read(const State& state) {
        static_assert(NamesAll<State>(), "a member is missing in STATE_MEMBERS");
        std::string_view names = State::MemberNames();
        // The comma fold runs from left to right, so each call of NextName takes the name that
        // belongs to its member.
        std::apply([&](const auto&... member) { (OnMember(NextName(names), NumberOf(member)), ...); },
                   state.Members());
    }

    // Depends on the order of what is mixed in. Mix(0, 0) is 0, so the callers add a count or a
    // one to tell zeros from nothing.
    static constexpr uint64_t Mix(uint64_t a, uint64_t b) {
        a = (a ^ b) * 0x9E3779B97F4A7C15u;
        return a ^ (a >> 32);
    }

private:
    // Stands in for a member's value where nothing is evaluated, so the conversion needs no body.
    struct Anything {
        template <typename T>
        operator T() const;
    };

    // Whether a plain struct has at least so many members.
    template <typename State, size_t... I>
    static constexpr bool HasRoomFor(std::index_sequence<I...>) {
        // Braces take fewer values than there are members, but not more: a struct of two ints
        // accepts two and refuses three.
        return requires { State{((void)I, Anything())...}; };
    }
    // What a class with these members, in this order, takes.
    template <typename... T>
    static constexpr size_t SizeWith(std::tuple<const T&...>*) {
        // Repeats the layout by hand. For uint8_t, int32_t, uint8_t the end goes 1, 8, 9 and is
        // then rounded up to 12, the largest alignment being 4.
        size_t end = 0;
        const auto round = [&end](size_t alignment) { end = (end + alignment - 1) / alignment * alignment; };
        ((round(alignof(T)), end += sizeof(T)), ...);
        round(std::max({size_t(1), alignof(T)...}));
        return end;
    }
    template <typename State>
    static constexpr bool NamesAll() {
        using Members = decltype(std::declval<State>().Members());
        // A state can opt out of the check by declaring this name.
        if constexpr (requires { State::HAS_UNNAMED_MEMBERS; })
            return true;
        else if constexpr (std::is_aggregate_v<State>)
            return !HasRoomFor<State>(std::make_index_sequence<std::tuple_size_v<Members> + 1>());
        else
            return sizeof(State) == SizeWith(static_cast<Members*>(nullptr));
    }

    static std::string_view NextName(std::string_view& names) {
        size_t end = names.find(',');
        std::string_view name = names.substr(0, end);
        // Without a comma `end` is the largest size_t, and the minimum then removes just what is
        // left. From "a, b" the first call takes "a," and the loop below the blank.
        names.remove_prefix(std::min(end, names.size() - 1) + 1);
        while (names.starts_with(' '))
            names.remove_prefix(1);
        return name;
    }

    template <typename T>
    static uint64_t NumberOf(const T& value) {
        // The order of the cases matters: objects are told apart by id before the general pointer
        // case, which merely tells null from the rest, as addresses change from run to run.
        if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
            return static_cast<uint64_t>(value);
        else if constexpr (requires { value->ObjID(); })
            return value ? static_cast<uint64_t>(value->ObjID()) : 0;
        else if constexpr (std::is_pointer_v<T>)
            return value != nullptr; // a table's row
        else if constexpr (requires { value.Members(); }) {
            static_assert(NamesAll<T>(), "a member is missing in STATE_MEMBERS");
            return std::apply([](const auto&... member) { return NumberOfAll(member...); }, value.Members());
        } else if constexpr (requires { value->Members(); })
            return value ? NumberOf(*value) : 0;
        else
            return NumberOfRange(value);
    }
    // Works on the terms as stored, so 1/2 and 2/4 give different numbers.
    static uint64_t NumberOf(MyFactor value) { return NumberOfAll(value.nom, value.den); }
    static uint64_t NumberOf(const MyInt3& value) { return NumberOfAll(value.x, value.y, value.z); }
    template <typename A, typename B>
    static uint64_t NumberOf(const std::pair<A, B>& value) {
        return NumberOfAll(value.first, value.second);
    }
    template <typename... T>
    static uint64_t NumberOfAll(const T&... values) {
        uint64_t result = sizeof...(T);
        ((result = Mix(result, NumberOf(values))), ...);
        return result;
    }
    template <typename T>
    static uint64_t NumberOfRange(const T& values) {
        uint64_t result = 0;
        // The added one makes zeros count: an empty range gives 0, a range with a single 0 gives
        // 1.
        for (const auto& value : values)
            result = Mix(result, NumberOf(value)) + 1;
        return result;
    }
};

} // namespace client
