#include "app/update/file_checker.h"
#include "app/update/staged_save_root.h"
#include "core/md5_crypto_service_provider.h"
#include "files/file_helper.h"
#include "files/file_lock.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"

#include <gtest/gtest.h>

namespace client {
namespace {

// Whenever a client is killed, the next start finds old files or new ones, and nothing beside them.
TEST(SaveRootTest, WhatWasCutOffIsFinishedOrUndone) {
    const struct {
        const char* when;
        std::vector<std::pair<const char*, const char*>> roots; // the ends of their names, and a file's text
        const char* found;
    } cases[] = {
        {"while the new root was put together", {{"", "old"}, {".new", "half"}}, "old"},
        {"between both exchanges", {{".old", "old"}, {".new", "new"}}, "old"},
        {"before the former root was gone", {{"", "new"}, {".old", "old"}}, "new"},
        {"while the files were thrown away", {{".gone", "old"}}, ""},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.when);
        const TempRoots roots;
        const std::string root = FileHelper::SavePathRoot();
        const auto textIn = [&](const std::string& end) {
            const std::string file = root + end + "/file";
            return std::filesystem::exists(file) ? FileHelper::GetFileText(file, false) : "";
        };
        for (const auto& [end, text] : each.roots)
            FileHelper::WriteFileBytes(root + end + "/file", text);
        {
            FileLock other(root + ".lock");
            ASSERT_TRUE(other.TryOwn());
            StagedSaveRoot::Recover();
            for (const auto& [end, text] : each.roots)
                EXPECT_EQ(textIn(end), text) << "another client is still at it";
        }
        StagedSaveRoot::Recover();
        EXPECT_EQ(textIn(""), each.found);
        for (const char* end : {".new", ".old", ".gone"})
            EXPECT_FALSE(std::filesystem::exists(root + end)) << end;
    }
}

TEST(SaveRootTest, DamagedScriptsAreNoticed) {
    const struct {
        const char *path, *text; // none: it is missing
        bool isFine;
    } cases[] = {
        {"Android/lua.bundle", "whole", true},  {"Android/lua.bundle", "damaged", false},
        {"Android/ui.bundle", "damaged", true}, // is only looked for
        {"Android/ui.bundle", nullptr, false},  {"Tables/Item.bytes", "damaged", false},
    };
    MD5CryptoServiceProvider md5;
    md5.Add("whole", 5);
    const std::string digest = md5.CaculateMD5Value().ToString();
    for (const auto& each : cases) {
        SCOPED_TRACE(std::string(each.path) + (each.text ? std::string(" ") + each.text : " is missing"));
        const TempRoots roots;
        ErrorLines errors;
        if (each.text)
            FileHelper::WriteFileBytes(roots.Folder() + "/" + each.path, each.text);
        Md5FileInfos files;
        files.Add(each.path, {digest, 5, each.path});
        const FileChecker checker(roots.Folder(), files);
        while (!checker.Process().IsDone())
            std::this_thread::yield();
        EXPECT_EQ(checker.Process().IsSuccess(), each.isFine);
        EXPECT_EQ(errors.Take().empty(), each.isFine);
    }
}

} // namespace
} // namespace client
