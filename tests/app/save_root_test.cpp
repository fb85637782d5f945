/*
 * Checks what a start finds among the saved files after an update was cut off, and how damaged
 * files are told from whole ones. New files are gathered in a second root whose name is that of
 * the real one with an ending; Begin, writing below Path and Commit follow in this order, and
 * Recover settles what a killed client left. A lock file next to the roots keeps clients apart:
 * one that owns it shuts the others out, while one that shares it can be joined. FileChecker
 * compares files with their digests away from the calling thread, and LastCheck remembers which of
 * them needn't be read again.
 */
#include "app/update/file_checker.h"
#include "app/update/last_check.h"
#include "app/update/staged_save_root.h"
#include "core/md5_crypto_service_provider.h"
#include "files/file_helper.h"
#include "files/file_lock.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"
#include "support/wait_until.h"

#include <gtest/gtest.h>
#include <optional>

namespace client {
namespace {

// Whenever a client is killed, the next start finds old files or new ones, and nothing beside them.
TEST(SaveRootTest, WhatWasCutOffIsFinishedOrUndone) {
    // Each row says which roots exist at the moment of the cut and which text the real root, the
    // one with the empty ending, must hold afterwards. What lies in .new may be half done and is
    // dropped, .next is complete and takes over, and .old and .gone are only cleared away.
    const struct {
        const char* when;
        std::vector<std::pair<const char*, const char*>> roots; // the ends of their names, and a file's text
        const char* found;
    } cases[] = {
        {"while the new files were put together", {{"", "old"}, {".new", "half"}}, "old"},
        {"while they were taken over", {{"", "old"}, {".next", "new"}}, "new"},
        {"before there was a root", {{".next", "new"}}, "new"},
        {"by an older client, whose former root was left", {{"", "new"}, {".old", "old"}}, "new"},
        {"while the files were thrown away", {{".gone", "old"}}, ""},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.when);
        const TempRoots roots;
        const std::string root = FileHelper::SavePathRoot();
        // A missing file gives an empty text, which is how the last row expects to find nothing.
        const auto textIn = [&](const std::string& end) {
            const std::string file = root + end + "/file";
            return std::filesystem::exists(file) ? FileHelper::GetFileText(file, false) : "";
        };
        for (const auto& [end, text] : each.roots)
            FileHelper::WriteFileBytes(root + end + "/file", text);
        {
            // The lock lives only in this block. Its end lets go of the file, without which the
            // second Recover would have to leave everything alone as well.
            FileLock other(root + ".lock");
            ASSERT_TRUE(other.TryOwn());
            StagedSaveRoot::Recover();
            for (const auto& [end, text] : each.roots)
                EXPECT_EQ(textIn(end), text) << "another client is still at it";
        }
        StagedSaveRoot::Recover();
        EXPECT_EQ(textIn(""), each.found);
        for (const char* end : {".new", ".next", ".old", ".gone"})
            EXPECT_FALSE(std::filesystem::exists(root + end)) << end;
    }
}

TEST(SaveRootTest, NewFilesTakeTheirPlacesWhateverIsThere) {
    const TempRoots roots;
    const std::string root = FileHelper::SavePathRoot();
    const auto write = [](const std::string& folder, std::initializer_list<const char*> files,
                          const char* text) {
        for (const char* file : files)
            FileHelper::WriteFileBytes(folder + file, text);
    };
    // /folder is a directory in the old files and a file in the new ones, and /file is the other
    // way round, so Commit has to clear away what stands in its place. /stays has no new version
    // and must survive.
    write(root, {"/stays", "/changes", "/folder/file", "/file"}, "old");
    StagedSaveRoot::Begin();
    write(StagedSaveRoot::Path(), {"/changes", "/folder", "/file/below/it"}, "new");
    StagedSaveRoot::Commit();
    EXPECT_EQ(FileHelper::GetFileText(root + "/stays", false), "old");
    for (const char* file : {"/changes", "/folder", "/file/below/it"})
        EXPECT_EQ(FileHelper::GetFileText(root + file, false), "new") << file;
}

// Who waits for an update that is killed must do it himself, or he would play from the older files.
TEST(SaveRootTest, OnlyWhoPlaysIsJoined) {
    const TempRoots roots;
    const std::string path = FileHelper::SavePathRoot() + ".lock";
    FileHelper::CheckTargetPath(path);
    // Optional, so that the other client can leave in the middle of the test.
    std::optional<FileLock> other(path);
    ASSERT_TRUE(other->TryOwn());
    EXPECT_FALSE(StagedSaveRoot::Join());
    // The same lock goes from owned to shared, as when an update is over and play begins; from
    // then on Join succeeds.
    ASSERT_TRUE(other->TryShare());
    EXPECT_TRUE(StagedSaveRoot::Join());
    other.reset();
    // Nobody is left to join, so the answer is no, but the call keeps the lock for itself. That is
    // why even sharing fails in the next line.
    EXPECT_FALSE(StagedSaveRoot::Join());
    EXPECT_FALSE(FileLock(path).TryShare()) << "it is the waiting one's now";
}

TEST(SaveRootTest, DamagedFilesAreFound) {
    const TempRoots roots;
    ErrorLines errors;
    MD5CryptoServiceProvider md5;
    md5.Add("whole", 5);
    const std::string digest = md5.CaculateMD5Value().ToString();
    // The checker is given pointers to these and returns the same pointers, so they must outlive
    // it.
    const Md5FileInfo whole{digest, 5, "Android/lua.bundle"}, damaged{digest, 5, "Android/ui.bundle"},
        missing{digest, 5, "Tables/Item.bytes"};
    FileHelper::WriteFileBytes(roots.Folder() + "/" + whole.path, "whole");
    // As long as the right text, 5 bytes, so the size gives nothing away and only the digest can.
    FileHelper::WriteFileBytes(roots.Folder() + "/" + damaged.path, "wohle");
    const FileChecker checker(roots.Folder(), {&whole, &damaged, &missing});
    // The result may be asked for only when the process is done, since the files are read
    // meanwhile.
    while (!checker.Process().IsDone())
        std::this_thread::yield();
    EXPECT_FALSE(checker.Process().IsSuccess());
    EXPECT_EQ(checker.Damaged(), (FileChecker::Files{&damaged, &missing}));
    EXPECT_NE(errors.Take(), "");
}

// Files that stay as they were need no reading, unless the last launch failed.
TEST(SaveRootTest, OnlyWhatMayHaveChangedIsReadAgain) {
    const TempRoots roots;
    ErrorLines errors;
    const std::string root = FileHelper::SavePathRoot();
    // No text has this digest, so the file is reported as damaged exactly when it was read.
    Md5FileInfo file{"not that of these bytes", 5, "Android/ui.bundle"};
    // Plays one launch: puts the file there with the given age, begins the check and waits for it.
    // Unless Keep follows, the launch counts as failed, and the next one reads everything.
    const auto isRead = [&](const std::string& text, std::chrono::hours age) {
        const std::string path = root + "/" + file.path;
        FileHelper::WriteFileBytes(path, text);
        std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() - age);
        LastCheck::Begin();
        const FileChecker checker(root, {&file});
        while (!checker.Process().IsDone())
            std::this_thread::yield();
        return !checker.Damaged().empty();
    };
    constexpr std::chrono::hours OLD(1), NEW(0);
    EXPECT_TRUE(isRead("whole", OLD)) << "at first";
    EXPECT_TRUE(isRead("whole", OLD)) << "after a launch that failed";
    LastCheck::Keep();
    EXPECT_FALSE(isRead("whole", OLD));
    LastCheck::Keep();
    EXPECT_TRUE(isRead("whole", NEW));
    LastCheck::Keep();
    // 4 bytes instead of the 5 that are listed, so the size is reason enough to read it, however
    // old it is.
    EXPECT_TRUE(isRead("half", OLD));
    for (const char* path : {"Android/lua.bundle", "Tables/Item.bytes", "Map/EmberValley.bytes"}) {
        LastCheck::Keep();
        file.path = path;
        EXPECT_TRUE(isRead("whole", OLD)) << "battles are computed from " << path;
    }

    // What was damaged without a trace shows once the client has started.
    file.path = "Android/ui.bundle";
    LastCheck::Keep();
    EXPECT_FALSE(isRead("whole", OLD));
    LastCheck::Keep();
    // Reads what the launch had skipped. When it meets the damage it removes the .checked file, so
    // the next launch reads again although Keep was called.
    LastCheck::ReadCovered();
    EXPECT_TRUE(
        WaitUntil([&] { return !std::filesystem::exists(root + ".checked"); }, std::this_thread::yield));
    EXPECT_TRUE(isRead("whole", OLD));
}

} // namespace
} // namespace client
