#pragma once

#include "core/math/my_int3.h"
#include "core/ordered_map.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <tuple>
#include <vector>

namespace client {

// What a battle object or manager keeps from turn to turn lies in plain structs with default values. Those
// that every client must compute alike name their members once, and whoever compares or prints a battle reads
// that list:
//
//     struct CoinState {
//         int32_t m_CurCoinNum = 0;
//         std::vector<int32_t> m_PickedList;
//         STATE_MEMBERS(m_CurCoinNum, m_PickedList)
//     };
#define STATE_MEMBERS(...)                                                                                   \
    auto Members() const {                                                                                   \
        return std::tie(__VA_ARGS__);                                                                        \
    }                                                                                                        \
    static constexpr std::string_view MemberNames() {                                                        \
        return #__VA_ARGS__;                                                                                 \
    }

// Receives the members of all state structs of an object, each as one number.
class StateReader {
public:
    virtual ~StateReader() = default;
    virtual void OnMember(std::string_view name, uint64_t value) = 0;

    template <typename State>
    void Read(const State& state) {
        static_assert(NamesAll<State>(), "a member is missing in STATE_MEMBERS");
        std::string_view names = State::MemberNames();
        std::apply([&](const auto&... member) { (OnMember(NextName(names), NumberOf(member)), ...); },
                   state.Members());
    }

    static constexpr uint64_t Mix(uint64_t a, uint64_t b) {
        a = (a ^ b) * 0x9E3779B97F4A7C15u;
        return a ^ (a >> 32);
    }

private:
    struct Anything {
        template <typename T>
        operator T() const;
    };

    // Whether the struct has no more members than it names.
    template <typename State, size_t... I>
    static constexpr bool HasRoomFor(std::index_sequence<I...>) {
        return requires {
            State{((void)I, Anything())...};
        };
    }
    template <typename State>
    static constexpr bool NamesAll() {
        constexpr size_t count = std::tuple_size_v<decltype(std::declval<State>().Members())>;
        return !HasRoomFor<State>(std::make_index_sequence<count + 1>());
    }

    static std::string_view NextName(std::string_view& names) {
        size_t end = names.find(',');
        std::string_view name = names.substr(0, end);
        names.remove_prefix(std::min(end, names.size() - 1) + 1);
        while (names.starts_with(' '))
            names.remove_prefix(1);
        return name;
    }

    template <typename T>
    static uint64_t NumberOf(const T& value) {
        if constexpr (std::is_enum_v<T> || std::is_integral_v<T>)
            return static_cast<uint64_t>(value);
        else if constexpr (requires { value->ObjID(); })
            return value ? static_cast<uint64_t>(value->ObjID()) : 0;
        else if constexpr (std::is_pointer_v<T>)
            return value != nullptr; // a table's row
        else if constexpr (requires { value->Members(); })
            return value ? NumberOf(*value) : 0;
        else if constexpr (requires { value.Members(); })
            return std::apply([](const auto&... member) { return NumberOfAll(member...); }, value.Members());
        else
            return NumberOfRange(value);
    }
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
        for (const auto& value : values)
            result = Mix(result, NumberOf(value)) + 1;
        return result;
    }
};

} // namespace client
