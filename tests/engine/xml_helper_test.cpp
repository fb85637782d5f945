/*
 * Writes file lists as XML and reads them back, and feeds the reader lists written by hand. Each
 * test works on one file in a temporary folder. Reading adds to m_Files, so the tests clear it
 * between lists, and Sizes turns its order into a short text to compare.
 */
#include "engine/assets/xml_helper.h"
#include "files/file_helper.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>

namespace client {
namespace {

class XmlHelperTest : public testing::Test {
protected:
    bool Read(const std::string& text) {
        FileHelper::WriteFileBytes(m_Path, text);
        return XmlHelper::ReadVersionFileToDic(m_Path, m_Files);
    }
    // The sizes, in the list's order.
    std::string Sizes() const {
        std::string sizes;
        for (const auto& [path, file] : m_Files)
            sizes += std::to_string(file.size) + " ";
        return sizes;
    }

    TempRoots m_Roots;
    ErrorLines m_Errors;
    // Uses m_Roots, which therefore has to be declared before it.
    std::string m_Path = m_Roots.Folder() + "/in/ResData.info";
    Md5FileInfos m_Files;
};

TEST_F(XmlHelperTest, SmallAndLargeFilesTakeTurns) {
    // Four of the smallest are followed by the largest one left: 10 files give 1 2 3 4, 10, 5 6 7
    // 8, 9.
    for (const auto& [count, order] :
         {std::pair(1, "1 "), {5, "1 2 3 4 5 "}, {7, "1 2 3 4 7 5 6 "}, {10, "1 2 3 4 10 5 6 7 8 9 "}}) {
        Md5FileInfos files;
        // Added from the largest down, so the order found can't simply be that of adding. The & in
        // the paths has to be escaped and read back.
        for (int32_t i = count; i > 0; --i)
            files.Add("a & b/" + std::to_string(i), {"0AF", i, "a & b/" + std::to_string(i)});
        EXPECT_TRUE(XmlHelper::GenerateResFileList(m_Path, files));
        m_Files.Clear();
        EXPECT_TRUE(XmlHelper::ReadVersionFileToDic(m_Path, m_Files));
        EXPECT_EQ(Sizes(), order);
        EXPECT_EQ(m_Files.Find("a & b/1")->md5, "0AF");
    }
    // The paths are still in m_Files from the last round, and a path that is already there makes
    // reading fail.
    EXPECT_FALSE(XmlHelper::ReadVersionFileToDic(m_Path, m_Files)); // each path once
}

TEST_F(XmlHelperTest, ReadsWhatIsThere) {
    // Of all this one entry counts: its size is no number and becomes 0, the entry without a path
    // is skipped, and so is the second list.
    EXPECT_TRUE(Read("<?xml version='1.0'?><!-- a --><Other/><FileList><x><path>p</path><size>many</size></x>"
                     "<x><md5>1</md5></x></FileList><FileList><x><path>q</path></x></FileList>"));
    EXPECT_EQ(Sizes(), "0 ");
    m_Files.Clear();
    EXPECT_TRUE(Read("<FileList></FileList>"));
    EXPECT_EQ(m_Errors.Take(), "");
    // No list, an unclosed one, and paths that lead out of the folder are refused, while the empty
    // list above is fine.
    for (const char* text : {"", "<Other/>", "<FileList>", "<FileList><x><path>../p</path></x></FileList>",
                             "<FileList><x><path>/etc/p</path></x></FileList>"})
        EXPECT_FALSE(Read(text)) << text;
}

} // namespace
} // namespace client
