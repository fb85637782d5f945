/*
 * Tests a dictionary that is walked in the order of insertion, ignores the removal of unknown keys
 * and refuses duplicates with a logged error.
 */
#include "core/ombrevin/linked_list_dictionary.h"

#include <gtest/gtest.h>

namespace client::Ombrevin {
namespace {

std::string Walk(LinkedListDictionary<int32_t, std::string>& dictionary) {
    std::string values;
    for (const std::string& value : dictionary)
        values += value + " ";
    return values;
}

TEST(LinkedListDictionary, KeepsTheOrderOfInsertion) {
    LinkedListDictionary<int32_t, std::string> dictionary;
    dictionary.AddLast(5, "five");
    dictionary.AddLast(3, "three");
    dictionary.AddLast(9, "nine");
    dictionary.Remove(3);
    dictionary.Remove(4);
    EXPECT_EQ(Walk(dictionary), "five nine ");
    // Reading a missing key gives an empty value and adds no entry: one would show as an extra
    // blank in the later walks.
    EXPECT_EQ(dictionary[3], "");

    std::vector<std::string> errors;
    LogSystem::OnOutput = [&](Log_Type, const std::string& msg) { errors.push_back(msg); };
    dictionary.AddLast(5, "again");
    // The hook refers to a local vector, so it is taken off before the assertion below, which may
    // leave the function early.
    LogSystem::OnOutput = nullptr;
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_TRUE(errors[0].ends_with("Add id:5")) << errors[0];
    EXPECT_EQ(dictionary[5], "five");

    dictionary.Remove(5);
    dictionary.AddLast(5, "again");
    EXPECT_EQ(Walk(dictionary), "nine again ");
    dictionary.Clear();
    EXPECT_FALSE(dictionary.Contains(9));
    EXPECT_EQ(Walk(dictionary), "");
}

} // namespace
} // namespace client::Ombrevin
