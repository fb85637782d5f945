/*
 * Builds a small binary index in the package, extracts it and looks at the files that appear below
 * the save root. The index lists output files, each put together from byte ranges of packaged
 * files. Its paths and ranges have to be checked as a whole before the first write, and the
 * outcome is reported through an AsyncProcessInfo. A step runner can be set to do the work in
 * portions; it's static, so the fixture resets it.
 */
#include "files/packed_extraction.h"

#include "files/byte_reader.h"
#include "files/file_helper.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

// Takes size bytes from offset start of a packaged file.
struct Piece {
    std::string source;
    int32_t start, size;
};
// The pieces are joined in the order given; output is relative to the save root.
struct Pack {
    std::string output;
    std::vector<Piece> pieces;
};

class PackedExtractionTest : public testing::Test {
protected:
    void SetUp() override {
        // Each digit equals its offset, so the expected texts can be read off the pieces.
        Package("a", "0123456789");
        Package("in/b", std::string(5000, 'b'));
    }
    // The runner may refer to locals of a test that has ended.
    void TearDown() override { FileHelper::SetStepRunner(nullptr); }

    static void Package(const std::string& name, const std::string& bytes) {
        FileHelper::WriteFileBytes(FileHelper::GetInnerFileLoadPath("/" + name, true), bytes);
    }

    // Writes the index and extracts it.
    std::shared_ptr<AsyncProcessInfo> Extract(const std::vector<Pack>& packs, size_t cutOff = 0) {
        // The layout is the number of packs, then for each pack a number, the output path, the
        // number of pieces, and source, start and size of each piece. The reader must follow
        // exactly this order.
        std::string index;
        AppendInt32(index, static_cast<int64_t>(packs.size()));
        for (const Pack& pack : packs) {
            AppendInt32(index, 77);
            AppendText(index, pack.output);
            AppendInt32(index, static_cast<int64_t>(pack.pieces.size()));
            for (const Piece& piece : pack.pieces) {
                AppendText(index, piece.source);
                AppendInt32(index, piece.start);
                AppendInt32(index, piece.size);
            }
        }
        // cutOff drops bytes from the end, so that 1 leaves the last size incomplete.
        Package("EncryptedMap.db", index.substr(0, index.size() - cutOff));
        auto process = std::make_shared<AsyncProcessInfo>();
        FileHelper::ExtractPackedFile(FileHelper::GetInnerFileLoadPath("/EncryptedMap.db", true),
                                      FileHelper::SavePathRoot(), process);
        return process;
    }

    static std::string Saved(const std::string& name) {
        return FileHelper::GetFileText(FileHelper::SavePathRoot() + "/" + name, false);
    }

    TempRoots m_Roots;
    ErrorLines m_Errors;
};

TEST_F(PackedExtractionTest, AssemblesFilesFromPieces) {
    int32_t steps = 0; // one for each packaged file that comes next, however long its pieces take
    FileHelper::SetStepRunner([&](const FileHelper::Step& step) {
        // A step gets the time it may use and returns whether work remains.
        while (step(std::chrono::minutes(1)))
            ++steps;
    });
    auto process = Extract({{"x/one", {{"a", 8, 2}, {"in/b", 0, 3000}, {"a", 0, 3}}},
                            {"two", {{"a", 3, 1}, {"a", 3, 1}}},
                            {"none", {}}});
    EXPECT_TRUE(process->IsDone() && process->IsSuccess());
    EXPECT_EQ(process->Progress(), 1);
    // The sources in order are a, in/b, a, a, a. That makes three runs of the same file, the last
    // one spanning two outputs.
    EXPECT_EQ(steps, 3);
    // Offset 8 with 2 bytes gives "89", offset 0 with 3 bytes gives "012".
    EXPECT_EQ(Saved("x/one"), "89" + std::string(3000, 'b') + "012");
    EXPECT_EQ(Saved("two"), "33");
    EXPECT_EQ(m_Errors.Take(), "");
    // An output without pieces creates no file.
    EXPECT_FALSE(std::filesystem::exists(FileHelper::SavePathRoot() + "/none"));
}

// A good pack comes first in the broken cases, so an extraction that wrote before checking
// everything would leave a save root behind.
TEST_F(PackedExtractionTest, RefusesABrokenIndexBeforeItWrites) {
    const Pack good{"good", {{"a", 0, 1}}};
    struct Case {
        std::vector<Pack> packs;
        std::string error;
        size_t cutOff = 0;
    };
    // The file a has 10 bytes, so 6 from offset 5 end at 11, one too many. In "huge" the sum of
    // start and size doesn't fit into 32 bits, and a check that wrapped around would let it
    // through. An empty index is a failure as well.
    const Case cases[] = {{{}, ""},
                          {{good, {"../../escaped", {{"a", 0, 1}}}}, "leads out of"},
                          {{good, {"stolen", {{"../../user/secret", 0, 1}}}}, "leads out of"},
                          {{good, {"long", {{"a", 5, 6}}}}, "6 bytes from 5 on lie outside"},
                          {{good, {"before", {{"a", -1, 1}}}}, "lie outside"},
                          {{good, {"huge", {{"a", 2147483647, 2147483647}}}}, "lie outside"},
                          {{good, {"missing", {{"c", 0, 1}}}}, "assets/c"},
                          {{good}, "leads past the end", 1}};
    for (const Case& c : cases) {
        auto process = Extract(c.packs, c.cutOff);
        EXPECT_TRUE(process->IsDone() && !process->IsSuccess()) << c.error;
        EXPECT_THAT(m_Errors.Take(), testing::HasSubstr(c.error));
        EXPECT_FALSE(std::filesystem::exists(FileHelper::SavePathRoot())) << c.error;
    }
}

// A file stands where the first output needs a folder. The extraction stops there, so the second
// output is never written.
TEST_F(PackedExtractionTest, AFailedWriteFailsTheWhole) {
    FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + "/file", "");
    auto process = Extract({{"file/below", {{"a", 0, 1}}}, {"later", {{"in/b", 0, 1}}}});
    EXPECT_TRUE(process->IsDone() && !process->IsSuccess());
    EXPECT_THAT(m_Errors.Take(), testing::HasSubstr("Extract file error for reason "));
    EXPECT_FALSE(std::filesystem::exists(FileHelper::SavePathRoot() + "/later"));

    auto single = std::make_shared<AsyncProcessInfo>();
    std::string source = FileHelper::GetInnerFileLoadPath("/a", true);
    FileHelper::ExtractSingleFile(source, FileHelper::SavePathRoot() + "/copy", single);
    // ExtractSingleFile leaves the process open after a success, so the same one serves the next
    // file; a failure ends it.
    EXPECT_FALSE(single->IsDone());
    EXPECT_EQ(Saved("copy"), "0123456789");
    FileHelper::ExtractSingleFile(source, FileHelper::SavePathRoot() + "/file/below", single);
    EXPECT_TRUE(single->IsDone() && !single->IsSuccess());
}

} // namespace
} // namespace client
