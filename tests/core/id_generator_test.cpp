/*
 * Checks that CleanUp puts each counter back to its start, so that two battles in a row hand out
 * the same ids.
 */
#include "core/id_generator.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(IDGenerator, StartsOverAfterABattle) {
    for (int battle = 0; battle < 2; ++battle) {
        // Needed in the first round too, since the counters are static and may have moved.
        IDGenerator::CleanUp();
        EXPECT_EQ(IDGenerator::GenerateObjID(), 65);
        EXPECT_EQ(IDGenerator::GenerateObjID(), 66);
        EXPECT_EQ(IDGenerator::GeneratePreShowObjID(), -1);
        EXPECT_EQ(IDGenerator::GeneratePreShowObjID(), -2);
        EXPECT_EQ(IDGenerator::GenerateGuid(), 2u);
        EXPECT_EQ(IDGenerator::GenerateObstacleID(), 1);
        EXPECT_EQ(IDGenerator::GenerateSortingOrder(), 1);
    }
}

} // namespace
} // namespace client
