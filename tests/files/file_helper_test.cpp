/*
 * Checks file access below temporary roots: choosing between saved and packaged files, reading and
 * writing containers, replacing files whole, keeping a former copy, and copying or deleting trees.
 * Most failures show up as a return value together with a logged error, so the tests take the log
 * after provoking one and expect it to be empty otherwise. The last two tests need no files and
 * cover the scrambling of bytes and the check that a path stays inside its root.
 */
#include "files/file_helper.h"

#include "core/errors.h"
#include "files/byte_reader.h"
#include "files/data_container.h"
#include "files/security_helper.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <thread>

namespace client {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

class FileHelperTest : public testing::Test {
protected:
    std::string Path(const std::string& name) { return m_Roots.Folder() + "/" + name; }
    std::string TakeErrors() { return m_Errors.Take(); }

    TempRoots m_Roots;
    ErrorLines m_Errors;
};

// While only the packaged file exists, both values of isCanWwwRead lead to it and the save path is
// empty. Once a saved file is there, the same request finds that one.
TEST_F(FileHelperTest, SavedFilesWinOverPackagedOnes) {
    const std::string table = "/Tables/Rank.txt";
    ASSERT_TRUE(FileHelper::WriteFileBytes(FileHelper::GetInnerFileLoadPath(table, true), "packaged", true));
    for (bool isCanWwwRead : {true, false}) {
        std::string path = FileHelper::GetFileLoadPath(table, isCanWwwRead, true);
        EXPECT_TRUE(path.ends_with("/Tables/Rank.bytes")) << path;
        EXPECT_EQ(FileHelper::GetFileText(path, true), "packaged");
    }
    EXPECT_EQ(FileHelper::GetSaveFileLoadPath("/Tables/Rank.bytes"), "");
    ASSERT_TRUE(FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + table, "saved", true));
    EXPECT_EQ(FileHelper::GetFileText(FileHelper::GetFileLoadPath(table, false, true), true), "saved");
    EXPECT_TRUE(FileHelper::GetFileLoadPath("/Tables/Rank.TXT").ends_with(".TXT"));
    EXPECT_EQ(TakeErrors(), "");
}

// A container starts with the number of its texts and their lengths, then come the texts, then the
// content. With three texts the header takes 16 bytes, the first two texts 11 and the marker 21,
// so the content begins at 16 + 32. The cases below cut and patch by these offsets.
TEST_F(FileHelperTest, ReadsOnlyContainersOfItsOwn) {
    // Steps of 7 pass through all 256 byte values, zero included, so content is treated as bytes
    // and not as a text that ends early.
    std::string content(1000, '\0');
    for (size_t i = 0; i < content.size(); ++i)
        content[i] = static_cast<char>(i * 7);
    const std::string good = DataContainer::Pack(content);
    EXPECT_THAT(good, testing::Not(HasSubstr(content.substr(0, 8))));

    // One more header: then the marker stands plain and the last text is the scrambled one.
    std::string four;
    std::string last = "note";
    // Scrambles the text in place.
    SecurityHelper::SimpleEncryptBytes(last);
    AppendInt32(four, 4);
    // 10 and 1 are the two texts that the 11 copied bytes hold, 21 is the marker and 4 is "note".
    for (int length : {10, 1, 21, 4})
        AppendInt32(four, length);
    std::string marker = good.substr(16 + 11, 21);
    four += good.substr(16, 11) + SecurityHelper::SimpleDecryptBytes(marker) + last + good.substr(16 + 32);

    std::string misspelled = good, otherMarker = good, tooLong = good, two = good;
    misspelled[16] = 'b';
    otherMarker[16 + 11] ^= 1;
    // Integers are stored with the low byte first, so byte 7 is the high byte of the first length:
    // 10 becomes 16777226, far past the end of the file.
    tooLong[7] = 1;
    // Byte 0 is the low byte of the count, which turns three texts into two.
    two[0] = 2;
    struct Case {
        std::string bytes;
        // No value means that the file was refused, unlike an empty content, which is valid.
        std::optional<std::string> content;
        std::string error;
    };
    // A well-formed file with other texts is refused without a word, while lengths that don't fit
    // the file are logged. The cut at 14 falls inside the third length, and the four bytes alone
    // announce 2147483647 texts.
    const Case cases[] = {
        {good, content, ""},
        {DataContainer::Pack(""), "", ""},
        {four, content, ""},
        {misspelled, std::nullopt, ""},
        {otherMarker, std::nullopt, ""},
        {two, std::nullopt, ""},
        {tooLong, std::nullopt, "DecryptFile " + Path("file") + " failed for reason: a length"},
        {good.substr(0, 14), std::nullopt, " failed for reason: "},
        {"\xff\xff\xff\x7f", std::nullopt, " failed for reason: "},
        {"", std::nullopt, " failed for reason: "}};
    for (const Case& c : cases) {
        FileHelper::WriteFileBytes(Path("file"), c.bytes);
        EXPECT_EQ(FileHelper::ReadFileBytes(Path("file"), true), c.content);
        // An empty error needs Eq, because every text contains the empty one and HasSubstr would
        // accept any log.
        EXPECT_THAT(TakeErrors(),
                    c.error.empty() ? testing::Eq("") : testing::Matcher<std::string>(HasSubstr(c.error)));
    }
    EXPECT_EQ(FileHelper::ReadFileBytes(Path("missing"), false), std::nullopt);
    EXPECT_THAT(TakeErrors(), HasSubstr("missing"));
    EXPECT_EQ(FileHelper::ReadFileBytes(m_Roots.Folder(), false), std::nullopt);
    EXPECT_THAT(TakeErrors(), HasSubstr(m_Roots.Folder()));
}

// WriteFileText appends a line to what is there, WriteFileBytes replaces the whole file. Both
// create missing folders.
TEST_F(FileHelperTest, WritesWholeFilesOrNone) {
    std::string path = Path("new/folder/file.log");
    EXPECT_TRUE(FileHelper::WriteFileText(path, "one"));
    EXPECT_TRUE(FileHelper::WriteFileText(path, "two"));
    EXPECT_EQ(FileHelper::GetFileText(path, false), "one\ntwo\n");
    // The space and the line break around the number must not disturb GetFileInt.
    EXPECT_TRUE(FileHelper::WriteFileBytes(path, " 12\n"));
    int32_t number = 0;
    EXPECT_TRUE(FileHelper::GetFileInt(path, number, false));
    EXPECT_EQ(number, 12);
    // One entry means that no temporary file stays beside the written one.
    EXPECT_EQ(std::distance(fs::directory_iterator(Path("new/folder")), {}), 1);

    EXPECT_EQ(FileHelper::GetMD5Hash(path), "683824B0FDCD40B3A34B9ACD3BFE3981");
    EXPECT_EQ(FileHelper::GetMD5Hash(Path("missing")), "");
    EXPECT_THAT(TakeErrors(), HasSubstr("read md5 file error :" + Path("missing") + " e: "));

    EXPECT_FALSE(FileHelper::WriteFileBytes(path + "/below", "x")); // a file stands where a folder must
    // A folder can't be replaced by a file either.
    EXPECT_FALSE(FileHelper::WriteFileBytes(Path("new/folder"), "x"));
    EXPECT_EQ(std::distance(fs::directory_iterator(Path("new")), {}), 1); // and leaves nothing behind
    EXPECT_NE(TakeErrors(), "");
    EXPECT_FALSE(FileHelper::GetFileInt(path + "x", number, false));
    EXPECT_THAT(TakeErrors(), HasSubstr("parse int error path:" + path + "x"));
}

// As a server does with its players, while one of another version begins.
TEST_F(FileHelperTest, AFileIsReadWholeWhileItIsReplaced) {
    // The two contents differ in length and letter, so a mixture or a cut matches neither. The
    // file is written once before the thread starts, so that the first read finds it.
    const std::string path = Path("players"), shorter(5000, 'a'), longer(50000, 'b');
    FileHelper::WriteFileBytes(path, shorter);
    std::atomic<bool> isOver = false;
    std::thread writer([&] {
        for (int32_t i = 0; !isOver; ++i)
            FileHelper::WriteFileBytes(path, i % 2 == 0 ? longer : shorter);
    });
    for (int32_t i = 0; i < 5000; ++i) {
        const std::string bytes = FileHelper::GetFileText(path, false);
        // EXPECT and not ASSERT: leaving the test early would destroy a thread that hasn't been
        // joined, which ends the program.
        EXPECT_TRUE(bytes == shorter || bytes == longer) << bytes.size();
    }
    isOver = true;
    writer.join();
}

// WriteLasting takes the rights of group and others away even when the content is unchanged, and
// moves on the former copy only when there is something worth keeping.
TEST_F(FileHelperTest, WhatMustLastIsItsOwnersAndKeepsTheOneBefore) {
    const std::string path = Path("players");
    FileHelper::WriteFileBytes(path, "one"); // as everybody may read it
    const auto others = fs::perms::group_all | fs::perms::others_all;
    const auto former = [&] { return FileHelper::GetFileText(path + FileHelper::FORMER, false); };
    EXPECT_TRUE(FileHelper::WriteLasting(path, "one"));
    EXPECT_EQ(fs::status(path).permissions() & others, fs::perms::none);
    EXPECT_FALSE(fs::exists(path + FileHelper::FORMER)); // nothing to write
    EXPECT_TRUE(FileHelper::WriteLasting(path, "two"));
    EXPECT_EQ(fs::status(path).permissions() & others, fs::perms::none);
    EXPECT_EQ(former(), "one");
    // An empty file must not push the good former copy out, so "one" stays there and not "".
    FileHelper::WriteFileBytes(path, ""); // a wreck
    EXPECT_TRUE(FileHelper::WriteLasting(path, "three"));
    EXPECT_EQ(former(), "one");
    EXPECT_EQ(FileHelper::GetFileText(path, false), "three");
    EXPECT_FALSE(FileHelper::WriteLasting(path + "/below", "x"));
    EXPECT_NE(TakeErrors(), "");
}

TEST_F(FileHelperTest, DeletesAndCopiesTrees) {
    // Each file holds its own path, so a copy shows where it came from.
    for (const char* name :
         {"a/t.txt", "a/t.txt.meta", "a/in/v.vc", "a/in/.svn/x", "a/z/deep/y.dat", "outside/kept"})
        FileHelper::WriteFileBytes(Path(name), name);
    // The link leads out of the tree: deleting must remove the link and leave its target alone.
    fs::create_directory_symlink(Path("outside"), Path("a/z/link"));

    FileHelper::CopyPathFolder(Path("a"), Path("copy"), Path("a"), true);
    // The sources are plain. Reading with true finds containers in the copies of t.txt and y.dat,
    // while v.vc is copied as it is.
    EXPECT_EQ(FileHelper::GetFileText(Path("copy/t.txt"), true), "a/t.txt");
    EXPECT_EQ(FileHelper::GetFileText(Path("copy/in/v.vc"), false), "a/in/v.vc");
    EXPECT_EQ(FileHelper::GetFileText(Path("copy/z/deep/y.dat"), true), "a/z/deep/y.dat");
    // The six are t.txt, in, in/v.vc, z, z/deep and z/deep/y.dat. The .meta file, the .svn folder
    // and the link are left out.
    EXPECT_EQ(std::distance(fs::recursive_directory_iterator(Path("copy")), {}), 6);
    EXPECT_THROW(FileHelper::CopyPathFolder(Path("none"), Path("copy"), Path("none"), true),
                 fs::filesystem_error);

    FileHelper::DeleteFolder(Path("a/in"), true);
    EXPECT_TRUE(fs::exists(Path("a/in/.svn/x")));
    EXPECT_FALSE(fs::exists(Path("a/in/v.vc")));
    // With false the files and the link go but the folders stay.
    FileHelper::DeleteFolder(Path("a/z"), false);
    EXPECT_TRUE(fs::is_empty(Path("a/z/deep")));
    EXPECT_FALSE(fs::exists(Path("a/z/link")));
    // After both calls nothing of the tree is left, the .svn folder spared above included, and
    // nothing is logged.
    FileHelper::DeleteFolder(Path("a"), true);
    FileHelper::DeleteFolder(Path("a"), true);
    EXPECT_FALSE(fs::exists(Path("a")));
    EXPECT_TRUE(fs::exists(Path("outside/kept")));
    EXPECT_EQ(TakeErrors(), "");
}

// Files written by earlier versions must stay readable.
TEST(SecurityHelper, ScramblesEachLengthAsEver) {
    // The result depends on the length: 'a' becomes B1 in a text of three bytes and B6 in one of
    // seventeen.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""}, {"abc", "\xB1\xB2\xB3"}, {std::string(17, 'a'), std::string(17, '\xB6')}};
    for (const auto& [plain, scrambled] : cases) {
        std::string bytes = plain;
        EXPECT_EQ(SecurityHelper::SimpleEncryptBytes(bytes), scrambled);
        EXPECT_EQ(SecurityHelper::SimpleDecryptBytes(bytes), plain);
    }
}

// "..b" is an ordinary name and passes. Refused are an empty path, a path from the root and one
// that climbs above it, with a backslash counting as a separator too.
TEST(PathInside, RefusesToLeaveTheRoot) {
    EXPECT_EQ(FileHelper::PathInside("/root", "a/..b/c.txt"), "/root/a/..b/c.txt");
    for (const char* path : {"", "/etc/passwd", "..", "a/../../b", "a\\..\\..\\b", "\\b"})
        EXPECT_THROW(FileHelper::PathInside("/root", path), FormatError) << path;
}

} // namespace
} // namespace client
