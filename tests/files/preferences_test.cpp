/*
 * Checks that player preferences survive restarts, damaged files, a lost folder and a second
 * client writing the same file. Values change in memory first and reach Preferences.txt with Save,
 * as lines of type, key and value divided by tabs. Preferences is static and follows the roots of
 * FileHelper, so the tests switch roots to make it forget its memory and read the file again.
 */
#include "files/preferences.h"

#include "support/error_lines.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

// Other roots and back: what follows sees only what was saved.
void Restart() {
    FileRoots roots = FileHelper::Roots();
    FileHelper::SetRoots({"", roots.persistentDataPath + "/other", ""});
    // Some access is needed while the other roots are set, or Preferences wouldn't notice that
    // they had changed.
    Preferences::HasKey("");
    FileHelper::SetRoots(roots);
}

// Without any fixture of a test.
TEST(Preferences, OfTheTestsAreNotThePlayers) {
    // Keeps a test that sets no roots of its own away from real preferences.
    EXPECT_THAT(FileHelper::Roots().persistentDataPath,
                testing::StartsWith(std::filesystem::temp_directory_path() / "client_player_"));
}

TEST(Preferences, KeepsWhatWasSaved) {
    TempRoots roots;
    ErrorLines errors;
    // Tab and line break divide the file, and a backslash followed by n looks like an escaped
    // break, so all of them must survive as key and as value.
    const std::string odd = "tab\t, line\n, \\n and 名";
    Preferences::SetInt("number", -5);
    Preferences::SetFloat("share", 0.1f);
    Preferences::SetString(odd, odd);
    Preferences::SetInt("gone", 1);
    Preferences::DeleteKey("gone");
    EXPECT_TRUE(Preferences::Save());
    // Set after Save, so the restart loses it.
    Preferences::SetInt("unsaved", 1);

    Restart();
    EXPECT_EQ(Preferences::GetInt("number"), -5);
    EXPECT_TRUE(Preferences::IsKept("number"));
    EXPECT_FALSE(Preferences::IsKept("gone"));
    // Compared exactly: the text in the file must carry enough digits to give the same float back.
    EXPECT_EQ(Preferences::GetFloat("share"), 0.1f);
    EXPECT_EQ(Preferences::GetString(odd), odd);
    EXPECT_EQ(Preferences::GetFloat("number", 2), 2); // another type
    EXPECT_FALSE(Preferences::HasKey("gone"));
    EXPECT_FALSE(Preferences::HasKey("unsaved"));
    EXPECT_EQ(errors.Take(), "");
}

// The bad number, the unknown type and the line without tabs are skipped one by one, and d behind
// them is still read.
TEST(Preferences, ABrokenLineCostsOnlyItself) {
    TempRoots roots;
    ErrorLines errors;
    FileHelper::WriteFileBytes(FileHelper::Roots().persistentDataPath + "/Preferences.txt",
                               "int\ta\t1\nint\tb\tx\nwhat\tc\t1\nint\td\t4\nhalf");
    EXPECT_EQ(Preferences::GetInt("a"), 1);
    EXPECT_EQ(Preferences::GetInt("d"), 4);
    EXPECT_FALSE(Preferences::HasKey("b"));
    EXPECT_THAT(errors.Take(), testing::HasSubstr("Preferences.txt, line 2: "));
}

TEST(Preferences, SurviveAWreckedFileAndAnotherClient) {
    TempRoots roots;
    const std::string file = FileHelper::Roots().persistentDataPath + "/Preferences.txt";
    Preferences::SetString("account", "A1");
    Preferences::Save();
    Preferences::SetInt("sound", 1);
    Preferences::Save();
    const std::string whole = FileHelper::GetFileText(file, false);
    // The file is cut to nothing, in the middle of "A1" and behind its first line. The last cut
    // leaves only whole lines, so the damage can't be told from a broken line.
    for (size_t length : {size_t{0}, whole.find("A1") + 1, whole.find('\n') + 1}) {
        SCOPED_TRACE(length);
        FileHelper::WriteFileBytes(file, whole.substr(0, length));
        Restart();
        EXPECT_EQ(Preferences::GetString("account"), "A1");
        // Saving after the damage must not make the loss permanent, hence the second restart and
        // check.
        Preferences::SetInt("length", static_cast<int32_t>(length));
        Preferences::Save();
        Restart();
        EXPECT_EQ(Preferences::GetString("account"), "A1");
    }

    FileHelper::WriteFileBytes(file, "text\taccount\tA1\ntext\ttheirs\tB2\nint\ttheir sound\t5\n"
                                     "text\t\t\n"); // by another client
    // The file has changed since it was last read. KeepFirst must find the value of the other
    // client there and return it instead of storing "C3".
    EXPECT_EQ(Preferences::KeepFirst("theirs", "C3"), "B2");
    Preferences::SetInt("mine", 3);
    // Saving adds mine to what the other client wrote and doesn't replace the file with this
    // client's memory alone.
    Preferences::Save();
    Restart();
    EXPECT_EQ(Preferences::GetString("theirs"), "B2");
    EXPECT_EQ(Preferences::GetInt("their sound"), 5);
    EXPECT_EQ(Preferences::GetInt("mine"), 3);
}

// With the folder gone, Save must write all values it knows, not just the changed sound.
TEST(Preferences, SurviveTheirFoldersEnd) {
    TempRoots roots;
    const std::string folder = roots.Folder() + "/player";
    FileHelper::SetRoots({"", folder, ""});
    Preferences::SetString("account", "A1");
    Preferences::Save();
    std::filesystem::remove_all(folder);
    Preferences::SetInt("sound", 1);
    Preferences::Save();
    Restart();
    EXPECT_EQ(Preferences::GetString("account"), "A1");
    EXPECT_EQ(Preferences::GetInt("sound"), 1);

    std::filesystem::remove_all(folder);
    // The value in memory counts as the first, so "B2" is refused, and the file comes back with
    // sound in it.
    EXPECT_EQ(Preferences::KeepFirst("account", "B2"), "A1");
    Restart();
    EXPECT_EQ(Preferences::GetInt("sound"), 1);
}

TEST(Preferences, WhatFailedIsSavedOnceItCanBe) {
    TempRoots roots;
    ErrorLines errors;
    const std::string folder = roots.Folder() + "/player";
    // A file blocks the place of the folder, so saving fails for a reason other than a full disk.
    FileHelper::WriteFileBytes(folder, "in its place");
    FileHelper::SetRoots({"", folder, ""});
    Preferences::SetString("account", "A1");
    EXPECT_FALSE(Preferences::Save());
    EXPECT_FALSE(Preferences::IsDiskFull());
    EXPECT_THAT(errors.Take(), testing::HasSubstr("can't write " + folder));
    Preferences::TryAgain(0);
    EXPECT_EQ(errors.Take(), "") << "said once";

    std::filesystem::remove(folder);
    // With 1000 no new attempt is made so soon after the last one; with 0 it's made at once and
    // saves what was waiting.
    Preferences::TryAgain(1000);
    EXPECT_FALSE(std::filesystem::exists(folder));
    Preferences::TryAgain(0);
    Restart();
    EXPECT_EQ(Preferences::GetString("account"), "A1");
}

TEST(Preferences, AreEmptyWhereTheFolderCannotBeReached) {
    TempRoots roots;
    ErrorLines errors;
    std::string folder = roots.Folder() + "/circle";
    // A link to itself can't be resolved, so reading and writing both fail. Defaults still work,
    // and a value that was set isn't reported as kept.
    std::filesystem::create_symlink(folder, folder);
    FileHelper::SetRoots({"", folder, ""});
    EXPECT_EQ(Preferences::GetInt("any", 3), 3);
    Preferences::SetInt("any", 4);
    EXPECT_FALSE(Preferences::IsKept("any"));
    EXPECT_NE(errors.Take(), "");
}

} // namespace
} // namespace client
