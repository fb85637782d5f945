/*
 * Checks how the version inside the package is weighed against the one in the save folder, and
 * which saved files a start keeps. The first two tests write VersionConfig.vc files below
 * temporary roots and then ask VersionConfig, so TempRoots has to come before the first call of
 * FileHelper. The last test needs no files: it only turns strings into numbers.
 */
#include "app/client_data.h"
#include "app/update/update_helper.h"
#include "config/version_config.h"
#include "core/errors.h"
#include "engine/assets/xml_helper.h"
#include "files/file_helper.h"
#include "files/file_lock.h"
#include "support/temp_roots.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(VersionConfigTest, ComparesThePackageWithWhatWasSaved) {
    TempRoots roots;
    const struct {
        const char *inner, *saved;
        bool isGreater, isLess, isGreaterWithRes, isLessWithRes;
    } cases[] = {
        {"1.2.0.7", "1.1.9.9", true, false, true, false},
        {"1.1.5.0", "1.2.0.0", false, true, false, true},
        {"1.2.3.0", "1.2.3.9", false, false, false, true},
        {"1.10.0.0", "1.9.0.0\n", true, false, true, false},
        {"1.2.3.0", "", true, false, true, false}, // what can't be read is taken anew, and asks for no new
                                                   // application
        {"1.2.3.0", "1.2.3", true, false, true, false},
        {"1.2.3.0", "1.2.x.0", true, false, true, false},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(std::string(each.inner) + " and " + each.saved);
        FileHelper::WriteFileBytes(FileHelper::StreamingAssetsPath() + "/VersionConfig.vc", each.inner);
        FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + "/VersionConfig.vc", each.saved);
        // It follows both writes, so that the four answers are about this case's files and not the
        // last one's.
        VersionConfig::Init();
        EXPECT_EQ(VersionConfig::IsInnerVersionGreaterThanSave(false), each.isGreater);
        EXPECT_EQ(VersionConfig::IsInnerVersionLessThanSave(false), each.isLess);
        EXPECT_EQ(VersionConfig::IsInnerVersionGreaterThanSave(true), each.isGreaterWithRes);
        EXPECT_EQ(VersionConfig::IsInnerVersionLessThanSave(true), each.isLessWithRes);
    }
}

TEST(VersionConfigTest, WithoutAServiceTheNewerFilesCount) {
    TempRoots roots;
    const std::string folder = roots.Folder() + "/player";
    // Plays one start upon a saved version and tells whether the save folder outlives it. The list
    // gets the file's true hash, or "another" if it shall seem damaged.
    const auto startWith = [&](const std::string& version, bool isOld, bool isDamaged = false) {
        FileHelper::SetRoots({"", folder, ""});
        const std::string file = FileHelper::SavePathRoot() + "/VersionConfig.vc";
        FileHelper::WriteFileBytes(file, version);
        Md5FileInfos files;
        files.Add("VersionConfig.vc",
                  {isDamaged ? "another" : FileHelper::GetMD5Hash(file), 8, "VersionConfig.vc"});
        const std::string listPath = FileHelper::SavePathRoot() + UpdateHelper::LIST_PATH;
        XmlHelper::GenerateResFileList(listPath, files);
        // Set after the list is written, as writing would make it new again. 100000 hours are more
        // than eleven years.
        std::filesystem::last_write_time(listPath, std::filesystem::file_time_type::clock::now() +
                                                       std::chrono::hours(isOld ? -100000 : 0));
        ClientData::SetRoots(folder);
        ClientData::LetSavedIn();
        return std::filesystem::exists(FileHelper::SavePathRoot());
    };
    EXPECT_FALSE(startWith("0.9.0.0", false));
    const std::string packaged = VersionConfig::GetInnerVersionString();
    const auto played = [] { return VersionConfig::GetGameVersionString(true); };
    // The newer version keeps its folder even with an old list, but what is played is the packaged
    // one.
    EXPECT_TRUE(startWith("99.0.0.0", true));
    EXPECT_EQ(played(), packaged) << "a newer program's files stay its own";
    {
        // The same saved version lost its folder at the first start. Now a shared lock beside the
        // folder keeps it, until this block ends and lets go before the next start.
        FileLock olderClient(FileHelper::SavePathRoot() + ".lock");
        ASSERT_TRUE(olderClient.TryShare());
        EXPECT_TRUE(startWith("0.9.0.0", false));
        EXPECT_EQ(played(), packaged) << "so do those that an older one plays from";
    }
    // A wrong hash costs even the newer version its folder.
    EXPECT_FALSE(startWith("99.0.0.0", true, true));
    // Between equal versions the age of the list decides: the fresh one stays, the old one goes.
    EXPECT_TRUE(startWith(packaged, false));
    EXPECT_FALSE(startWith(packaged, true));
}

TEST(VersionConfigTest, ServersGetItAsANumber) {
    // The parts are added up at 16, 12, 8 and 4 bits. A part above 15 runs into its neighbour: 20
    // at 8 bits is 0x1400, so 2.0.20 and 2.1.4 give the same 0x21400. Fewer than three parts give
    // 0, while a part that is no number throws.
    for (const auto& [version, number] :
         std::initializer_list<std::pair<const char*, uint32_t>>{{"1.2.3", 0x12300},
                                                                 {"1.2.3.4", 0x12340},
                                                                 {"2.0.20", 0x21400},
                                                                 {"2.1.4", 0x21400},
                                                                 {"1.2", 0},
                                                                 {"", 0}})
        EXPECT_EQ(VersionConfig::ConvertVersionToNum(version), number) << version;
    EXPECT_THROW(VersionConfig::ConvertVersionToNum("1.2.x"), FormatError);
}

} // namespace
} // namespace client
