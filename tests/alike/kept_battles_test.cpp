/*
 * Checks that the kept battles belong to the current version, then tries the rules for raising a
 * version on texts in memory. Only the first test reads the real files, and neither writes them.
 * The second follows two branches that start from the same state, and then their merge.
 */
#include "alike/kept_battles.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(KeptBattlesTest, BelongToTheVersionThatPlayersHave) {
    const KeptBattles kept = KeptBattles::Read();
    EXPECT_TRUE(kept.FitVersion()) << kept.VersionText() << " has other battles. Run: ./test --keep-battles";
}

TEST(KeptBattlesTest, NoVersionHasTwoKindsOfBattles) {
    // Works on a copy, so both branches below can start from the same "before".
    const auto keep = [](KeptBattles kept, const std::string& sections) {
        kept.Keep(sections);
        EXPECT_TRUE(kept.FitVersion());
        EXPECT_EQ(kept.File().substr(kept.File().find("\n\n") + 2), sections);
        return kept;
    };
    const KeptBattles before = keep({"", "1.0.0.7"}, "battle 1\na\n\nbattle 2\na\n\n");
    EXPECT_EQ(before.VersionText(), "1.0.1.0");
    EXPECT_EQ(before.Section("battle 2"), "a\n");
    EXPECT_EQ(before.Section("battle 3"), "");
    EXPECT_EQ(keep(before, "battle 1\na\n\nbattle 2\na\n\n").VersionText(), "1.0.1.0"); // kept twice

    const KeptBattles one = keep(before, "battle 1\nb\n\nbattle 2\na\n\n");
    const KeptBattles other = keep(before, "battle 1\na\n\nbattle 2\nb\n\n");
    EXPECT_EQ(one.VersionText(), "1.0.2.0");
    EXPECT_EQ(other.VersionText(), "1.0.2.0");
    const std::string both = "battle 1\nb\n\nbattle 2\nb\n\n";
    const auto firstLine = [](const KeptBattles& kept) {
        return kept.File().substr(0, kept.File().find('\n'));
    };
    EXPECT_NE(firstLine(one), firstLine(other)); // so a merge leaves both
    const std::string merged =
        "<<<<<<< one\n" + firstLine(one) + "\n=======\n" + firstLine(other) + "\n>>>>>>> other\n\n" + both;
    EXPECT_FALSE(KeptBattles(merged, "1.0.2.0").FitVersion());
    // The first line still has the sum of one branch's sections, not of both.
    EXPECT_FALSE(KeptBattles(firstLine(one) + "\n\n" + both, "1.0.2.0").FitVersion()); // settled by hand
    EXPECT_EQ(keep({merged, "1.0.2.0"}, both).VersionText(), "1.0.3.0");
    // Parts are compared as numbers, so 10 is newer than 2, and the newest is found among the
    // conflict marks.
    EXPECT_EQ(keep({merged, "<<<<<<< one\n1.0.2.0\n=======\n1.0.10.0\n>>>>>>> other\n"}, both).VersionText(),
              "1.0.11.0");
    EXPECT_FALSE(KeptBattles(one.File(), "1.0.1.0").FitVersion());

    // Each of the middle parts ends at 15: 256 + 0 + 15 + 1 = 272, which is 1.1.0.
    EXPECT_EQ(keep({"", "1.0.15.0"}, both).VersionText(), "1.1.0.0"); // as servers count
    EXPECT_EQ(keep({"", "1.15.15.3"}, both).VersionText(), "2.0.0.0");
}

} // namespace
} // namespace client
