/*
 * Turns an enumeration's member list into a table of names and numbers while compiling.
 * CLIENT_ENUM keeps the list as text beside the enumeration; the parser walks that text twice,
 * first to size the array, then to fill it, and the accessors at the end read the finished array.
 * The text is found through the enumeration's own namespace, so the macro belongs at namespace
 * scope.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string_view>

namespace client {

struct EnumMember {
    std::string_view name;
    int32_t value;
};

// CLIENT_ENUM(TeamColor, ONE = 0, TWO) declares a scoped 32-bit enumeration whose members can also be read by
// name, as scripts do. Values are decimal numbers, or left out for the next one.
#define CLIENT_ENUM(Name, ...)                                                                               \
    enum class Name : int32_t { __VA_ARGS__ };                                                               \
    [[maybe_unused]] constexpr std::string_view EnumTextOf(Name) {                                           \
        return #__VA_ARGS__;                                                                                 \
    }                                                                                                        \
    static_assert(true)

namespace detail {

// Counts the pieces between commas. A comma with only blanks after it ends the count, so a
// trailing comma adds no member.
constexpr size_t CountEnumMembers(std::string_view text) {
    size_t count = 0;
    while (!text.empty()) {
        ++count;
        size_t comma = text.find(',');
        text = comma == text.npos ? "" : text.substr(comma + 1);
        if (text.find_first_not_of(' ') == text.npos)
            break;
    }
    return count;
}

// Runs while compiling, where reaching the throw stops the build: a hexadecimal number or another
// member's name as a value is refused there.
constexpr int32_t ParseEnumValue(std::string_view text) {
    bool isNegative = text.starts_with('-');
    int32_t value = 0;
    for (char c : text.substr(isNegative)) {
        if (c < '0' || c > '9')
            throw std::invalid_argument("not a plain number");
        value = value * 10 + (c - '0');
    }
    return isNegative ? -value : value;
}

template <typename E>
constexpr auto ParseEnum() {
    constexpr size_t COUNT = CountEnumMembers(EnumTextOf(E()));
    std::array<EnumMember, COUNT> members{};
    std::string_view text = EnumTextOf(E());
    int32_t value = 0;
    for (EnumMember& member : members) {
        std::string_view item = text.substr(0, text.find(','));
        // Takes the comma along with the item. The last item has none, and removing more than is
        // left would be undefined.
        text.remove_prefix(item.size() < text.size() ? item.size() + 1 : item.size());
        item.remove_prefix(item.find_first_not_of(' '));
        // Stringizing keeps spacing as single blanks, so a value is recognised only if the source
        // has a blank on both sides of the equals sign.
        if (size_t equals = item.find(" = "); equals != item.npos) {
            std::string_view number = item.substr(equals + 3);
            value = ParseEnumValue(number.substr(0, number.find(' ')));
        }
        // Leaves the next number ready: in "INVALID = -1, ONE" the first member stores -1, and
        // ONE, having no number, gets 0.
        member = {item.substr(0, item.find(' ')), value++};
    }
    return members;
}

// One array for each enumeration, with static storage, so spans and names taken from it stay
// valid.
template <typename E>
inline constexpr auto ENUM_MEMBERS = ParseEnum<E>();

} // namespace detail

// In the order of their declaration.
template <typename E>
constexpr std::span<const EnumMember> EnumMembers() {
    return detail::ENUM_MEMBERS<E>;
}

// Empty for a number that no member has.
template <typename E>
constexpr std::string_view EnumName(E value) {
    // Where two members share a number, the one declared first gives the name.
    for (const EnumMember& member : EnumMembers<E>()) {
        if (member.value == static_cast<int32_t>(value))
            return member.name;
    }
    return {};
}

} // namespace client
