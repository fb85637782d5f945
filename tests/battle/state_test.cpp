/*
 * Checks that a StateReader gives each listed member a number that depends on its whole content
 * and on nothing else. Bag has members of different kinds, Numbers collects what is read from it
 * by name, and the tests compare bags that differ in one place.
 */
#include "battle/state.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace client {
namespace {

struct Bag {
    int32_t m_Coins = 3;
    std::vector<int32_t> m_Picked;
    OrderedMap<int32_t, MyFactor> m_Rates;
    MyInt3 m_Place;
    STATE_MEMBERS(m_Coins, m_Picked, m_Rates, m_Place)
};

struct Numbers : StateReader {
    // Read calls OnMember, which is virtual. It reaches the version below because the base and
    // byName are complete before this body runs.
    explicit Numbers(const Bag& bag) { Read(bag); }
    void OnMember(std::string_view name, uint64_t value) override { byName[std::string(name)] = value; }
    std::map<std::string, uint64_t> byName;
};

TEST(StateReader, EveryMemberHasItsNumberAndChangesItAlone) {
    // Two of these add nothing but zeros, so a plain sum of the values would miss them: an element
    // more must count too.
    const std::pair<const char*, void (*)(Bag&)> changes[] = {
        {"m_Coins", [](Bag& bag) { bag.m_Coins = 4; }},
        {"m_Picked", [](Bag& bag) { bag.m_Picked = {0}; }},
        {"m_Rates", [](Bag& bag) { bag.m_Rates[0] = MyFactor::zero; }},
        {"m_Place", [](Bag& bag) { bag.m_Place = {0, 0, -1}; }},
    };
    const auto before = Numbers(Bag()).byName;
    EXPECT_EQ(before.size(), 4u);
    EXPECT_EQ(before.at("m_Coins"), 3u);
    for (const auto& [name, change] : changes) {
        Bag bag;
        change(bag);
        // The temporary lives as long as the loop, since the loop binds to a member of it.
        for (const auto& [member, number] : Numbers(bag).byName)
            EXPECT_EQ(number != before.at(member), member == name) << member << " after a change of " << name;
    }
}

TEST(StateReader, OrderCounts) {
    Bag one, other;
    one.m_Picked = {1, 2};
    other.m_Picked = {2, 1};
    EXPECT_NE(Numbers(one).byName["m_Picked"], Numbers(other).byName["m_Picked"]);
}

} // namespace
} // namespace client
