/*
 * Checks that enums made with CLIENT_ENUM list their members with names and values in order of
 * declaration, and that the real ones keep their numbers.
 */
#include "core/define/attr_type.h"
#include "core/define/obj_type.h"

#include <gtest/gtest.h>

namespace client {
namespace {

CLIENT_ENUM(Sample, FIRST = -2, SECOND, LAST = 40, );

TEST(EnumMembers, ReadsMembersByName) {
    std::span<const EnumMember> members = EnumMembers<Sample>();
    ASSERT_EQ(members.size(), 3u);
    EXPECT_TRUE(members[0].name == "FIRST" && members[0].value == -2);
    EXPECT_TRUE(members[1].name == "SECOND" && members[1].value == -1);
    EXPECT_TRUE(members[2].name == "LAST" && members[2].value == 40);
}

// The numbers lie in tables and messages that the code can't see.
TEST(EnumMembers, KeepsGapsAndMarkers) {
    // Starting at -1 lets a first member of 0 pass as no gap. Each number noted is the first after
    // a jump, so inserting or removing a member changes the text.
    int32_t previous = -1;
    std::string gaps;
    for (const EnumMember& member : EnumMembers<AttrType>()) {
        if (member.value != previous + 1)
            gaps += std::to_string(member.value) + " ";
        previous = member.value;
    }
    EXPECT_EQ(gaps, "30 46 50 100 ");
    EXPECT_EQ(static_cast<int32_t>(ObjType::INVALID), -1);
    EXPECT_EQ(static_cast<int32_t>(ObjType::MAX), 20);
}

} // namespace
} // namespace client
