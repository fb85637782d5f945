/*
 * Pins the iteration order of a map in which removal leaves a vacant position and a new key fills
 * the one vacated last, or goes to the end when none is left. The order is checked by hand-made
 * cases, against a plain model over many random changes, during walks that alter the map, and
 * through copies and moves. Entries must also keep their addresses while the map grows.
 */
#include "core/ordered_map.h"

#include <gtest/gtest.h>

#include <map>
#include <optional>

namespace client {
namespace {

std::string Order(const OrderedMap<int, int>& map) {
    std::string order;
    for (const auto& [key, value] : map)
        order += std::to_string(key) + " ";
    return order;
}

TEST(OrderedMap, NewEntriesTakeTheLastVacatedPosition) {
    OrderedMap<int, int> map;
    for (int key : {5, 3, 9, 7})
        EXPECT_TRUE(map.Add(key, key));
    EXPECT_FALSE(map.Add(3, 0));
    EXPECT_EQ(Order(map), "5 3 9 7 ");
    map.Remove(5);
    map.Remove(9);
    map.Add(1, 1);
    map[2] = 2;
    map[4] = 4;
    // 5 left position 0 and then 9 left position 2, so 1 takes position 2, 2 takes position 0 and
    // 4 goes to the end.
    EXPECT_EQ(Order(map), "2 3 1 7 4 ");
    map.Clear();
    map.Add(8, 8);
    map.Add(6, 6);
    // Clear also forgets the vacant positions, and filling starts again from the front.
    EXPECT_EQ(Order(map), "8 6 ");
}

// Against the rule written out plainly: a row of positions and a stack of vacant ones.
TEST(OrderedMap, FollowsTheRuleThroughManyChanges) {
    OrderedMap<int, int> map;
    std::vector<std::optional<int>> positions;
    std::vector<size_t> vacant;
    uint32_t random = 1;
    for (int step = 0; step < 20000; ++step) {
        random = random * 1664525 + 1013904223;
        // The top ten bits give keys from -512 to 511, few enough for the same keys to return
        // often.
        int key = static_cast<int>(random >> 22) - 512;
        auto at = std::find(positions.begin(), positions.end(), std::optional(key));
        if (at != positions.end() && random % 3 == 0) {
            vacant.push_back(static_cast<size_t>(at - positions.begin()));
            at->reset();
            ASSERT_TRUE(map.Remove(key));
        } else {
            // This has to be settled before push_back, which makes the iterator unusable.
            bool isNew = at == positions.end();
            if (isNew && vacant.empty()) {
                positions.push_back(key);
            } else if (isNew) {
                positions[vacant.back()] = key;
                vacant.pop_back();
            }
            // A key already present keeps its position, and Add returns false.
            ASSERT_EQ(map.Add(key, step), isNew);
        }
    }
    std::vector<int> expected, actual;
    for (const auto& position : positions) {
        if (position)
            expected.push_back(*position);
    }
    for (const auto& [key, value] : map) {
        actual.push_back(key);
        EXPECT_EQ(*map.Find(key), value);
    }
    EXPECT_EQ(actual, expected);
    EXPECT_EQ(map.Size(), expected.size());
}

TEST(OrderedMap, EntriesMayComeAndGoUnderAWalk) {
    OrderedMap<int, int> map;
    for (int key = 0; key < 4; ++key)
        map.Add(key, 0);
    std::string seen;
    for (auto& [key, value] : map) {
        seen += std::to_string(key);
        // Removes the entry that the walk would come to next, so every second key is skipped.
        map.Remove(key + 1);
        if (key == 2) {
            // 100 takes the position of 3, still ahead of the walk, and 101 that of 1, already
            // behind it. The rest go to the end, so the walk goes on with 100 and 102.
            for (int more = 100; more < 200; ++more)
                map.Add(more, 0);
            // The reference must still hold after a hundred entries were added.
            value = 5;
        }
        if (key == 150)
            map.Clear();
    }
    EXPECT_EQ(seen.substr(0, 8), "02100102");
    EXPECT_EQ(seen.substr(seen.size() - 6), "148150");
}

TEST(OrderedMap, EntriesStayWhereTheyAre) {
    OrderedMap<int, std::string> map;
    std::string& first = map[0];
    for (int key = 1; key < 1000; ++key)
        map.Add(key, "");
    first = "still here";
    EXPECT_EQ(*map.Find(0), "still here");
}

TEST(OrderedMap, CopiesGoOnInTheSameOrderAndWhatWasMovedIsEmpty) {
    OrderedMap<int, int> map;
    for (int key = 0; key < 40; ++key)
        map.Add(key, key);
    map.Remove(7);
    OrderedMap<int, int> copy = map;
    map.Remove(3);
    OrderedMap<int, int> moved = std::move(map);
    EXPECT_TRUE(map.IsEmpty() && !map.Contains(1) && map.begin() == map.end());
    // The copy knows just the gap left by 7, so 100 goes there. The moved map has the later gap
    // left by 3 and fills that first. The map moved from is empty but usable.
    for (auto* each : {&copy, &moved, &map})
        each->Add(100, 0);
    EXPECT_EQ(Order(copy).substr(0, 22), "0 1 2 3 4 5 6 100 8 9 ");
    EXPECT_EQ(Order(moved).substr(0, 18), "0 1 2 100 4 5 6 8 ");
    EXPECT_EQ(Order(map), "100 ");
    map = std::move(copy);
    EXPECT_EQ(map.Size(), 40u);
    EXPECT_TRUE(copy.IsEmpty());
}

} // namespace
} // namespace client
