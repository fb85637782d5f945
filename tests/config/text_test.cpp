/*
 * Checks the texts that TextHelper looks up, formats, filters and parses. The fixture selects
 * language 40 and fills StrDictionary before each test; language 10 takes its texts from the
 * column after it. The language is shared state, so TearDown sets it back to 0. Other tables are
 * written by the tests that need them, and WriteTable loads them at once, because an earlier test
 * may have left its own rows there.
 */
#include "config/text/text_helper.h"

#include "core/math/my_factor.h"
#include "files/asset_bundle_file.h"
#include "support/error_lines.h"
#include "support/table_named.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <set>

namespace client {
namespace {

using testing::ElementsAre;

template <typename V>
std::vector<std::pair<int32_t, V>> Entries(const OrderedMap<int32_t, V>& map) {
    std::vector<std::pair<int32_t, V>> entries;
    for (const auto& entry : map)
        entries.push_back(entry);
    return entries;
}

class TextHelperTest : public testing::Test {
protected:
    // The lines below the headings; the types are those of the columns after the key and the remark.
    static void WriteTable(const std::string& name, const std::string& types, const std::string& rows) {
        std::string path = FileHelper::SavePathRoot() + "/Tables/" + name + ".txt";
        ASSERT_TRUE(FileHelper::WriteFileBytes(path, "\nint\tstring\t" + types + "\n\n" + rows, true));
        TableNamed(name).Load();
    }
    void SetUp() override {
        TextHelper::SetCurLanguage(40);
        // After the key and an empty remark come the text for language 40 and the one for language
        // 10. Tests ask for ids 1 to 3 directly; the larger ids are looked up by the number and
        // time methods themselves.
        WriteTable("StrDictionary", "string\tstring",
                   "1\t\t甲#r乙\ta#rb\n2\t\t{0}+{1}\t{1}-{0}\n3\t\t{5}\t{\n2224\t\t{0}万\t{0}0k\n"
                   "6713\t\t{0}年{1}月{2}日\t{0}/{1}/{2}\n6714\t\tyyyy年M月d日 HH:mm\tyyyy-MM-dd HH:mm\n"
                   "40024\t\t不足一小时\tsoon\n40025\t\t{0}天{1}小时\t{0}d {1}h\n");
    }
    void TearDown() override { TextHelper::SetCurLanguage(0); }

    TempRoots m_Roots;
    ErrorLines m_Errors;
};

TEST_F(TextHelperTest, FindsTextsInTheLanguage) {
    EXPECT_EQ(TextHelper::SpriteSuffix(), "");
    EXPECT_EQ(TextHelper::GetStrDicByID(1), "甲\n乙");
    // The "#r" in the argument becomes a line break too, not only one in the table's text.
    EXPECT_EQ(TextHelper::GetStrDicByID(2, 5, "#r"), "5+\n");
    TextHelper::SetCurLanguage(10);
    EXPECT_EQ(TextHelper::SpriteSuffix(), "_en");
    EXPECT_EQ(TextHelper::GetStrDicByID(1), "a\nb");
    EXPECT_EQ(TextHelper::GetStrDicByID(2, ValueList{1, 2}), "2-1");
    // U+2068 and U+2069 isolate the right-to-left argument, so it can't reorder the text around it
    // on screen. "Oak" needs no such marks and gets none.
    EXPECT_EQ(TextHelper::GetStrDicByID(2, "Oak", "דוד"), "\u2068דוד\u2069-Oak"); // the text keeps its order
    EXPECT_THROW(TextHelper::GetStrDicByID(3, 1), FormatError);
    EXPECT_EQ(TextHelper::GetStrDicByID(99), "Invalid dicID 99 ERROR");
    EXPECT_EQ(TextHelper::GetStrDicByID(99, 1), "Invalid dicID 99 ERROR");
    EXPECT_EQ(TextHelper::GetLanguageString(nullptr), "");
    EXPECT_EQ(m_Errors.Take(), "load language string error!\n");
}

TEST_F(TextHelperTest, ReadsLaunchTipsOnce) {
    EXPECT_EQ(TextHelper::GetLaunchTipByID(0), std::nullopt);
    EXPECT_THAT(m_Errors.Take(), testing::EndsWith("update tip load error\n"));
    std::string bundle =
        AssetBundleFile::Pack({{"Prefab/Tips/LaunchTips.txt", "0\t甲\ta\n1\t乙\n2\t丙\tc\n"}});
    std::string path = FileHelper::GetInnerFileLoadPath("/Resources/prefab/tips/launchtips.bundle", true);
    ASSERT_TRUE(FileHelper::WriteFileBytes(path, bundle, true));
    EXPECT_EQ(TextHelper::InitLaunchTipsData()->Size(), 3u);
    EXPECT_EQ(m_Errors.Take(), "update tip error: row data format error\n"); // what follows the last line
    TextHelper::SetCurLanguage(10);
    EXPECT_EQ(TextHelper::GetLaunchTipByID(2), "c");
    EXPECT_EQ(TextHelper::GetLaunchTipByID(1), std::nullopt);
}

TEST_F(TextHelperTest, FindsAndMasksWords) {
    // Each character of a word found turns into one star, so "badbad" gives six. Case matters,
    // which leaves "Bad" alone, and the empty word of row 4 must match nothing.
    WriteTable("NameFilter", "string", "5\t\tbad\n3\t\t坏人\n4\t\t\n1\t\t***\n");
    // The two numbers switch a word on for type 0 and type 1. For type 0 both words are on, and
    // "one" wins because its row comes first in the file, although "two" comes first in the text.
    // For type 1 "one" is off, so "none of" finds nothing below.
    WriteTable("StrFilter", "string\tint\tint", "2\t\tone\t1\t0\n1\t\ttwo\t1\t1\n3\t\t\t1\t1\n");
    EXPECT_EQ(TextHelper::GetFilterString("a bad 坏人, Bad badbad"), "a *** **, Bad ******");
    EXPECT_EQ(TextHelper::GetStrFilter("two one", 0), "one");
    EXPECT_EQ(TextHelper::GetStrFilter("two one", 1), "two");
    for (auto [text, type] : {std::pair("one", 1), {"one", 2}, {"none of", 1}, {"", 0}})
        EXPECT_EQ(TextHelper::GetStrFilter(text, type), std::nullopt) << text << type;
}

TEST_F(TextHelperTest, RandomNamesDontRepeatSoon) {
    WriteTable("PlayerName", "string", "1\t\ta\n1\t\tb\n1\t\tc\n2\t\tx\n");
    EXPECT_EQ(TextHelper::GetName(1), "bx");
    // Index 9 is past the three first parts, so the last one is taken; the single second part
    // serves both calls.
    EXPECT_EQ(TextHelper::GetName(9), "cx");
    for (int time = 0; time < 20; ++time) {
        // A round has three names. If one or two of it were drawn before, the next five draws hold
        // the rest of it and then a full new round.
        std::set<std::string> names; // five draws hold a whole round of the three
        for (int i = 0; i < 5; ++i)
            names.insert(TextHelper::GetRandomName());
        EXPECT_THAT(names, ElementsAre("ax", "bx", "cx"));
    }
    // The function says whether a name is taken, so only "bx" is free here. When all are taken, a
    // name still comes back.
    EXPECT_EQ(TextHelper::GetFreeName([](const std::string& name) { return name != "bx"; }), "bx");
    EXPECT_NE(TextHelper::GetFreeName([](const std::string&) { return true; }), ""); // two share one
    WriteTable("PlayerName", "string", "1\t\ta\n2\t\tx\n3\t\tBold\n4\t\tFox\n");
    TextHelper::SetCurLanguage(10);
    EXPECT_EQ(TextHelper::GetRandomName(), "Bold Fox");
    TextHelper::SetCurLanguage(40);
    EXPECT_EQ(TextHelper::GetRandomName(), "ax");
}

TEST_F(TextHelperTest, ReadsOnePieceOfAText) {
    EXPECT_EQ(TextHelper::TryGetIntValueByParseStr("\"1,2,3\"", ',', 1), 2);
    EXPECT_EQ(TextHelper::TryGetStrValueByParseStr("\"a;b\"", ';', 1), "b");
    EXPECT_EQ(TextHelper::TryGetMyFactorValueByParseStr("0.5,1", ',', 0), MyFactor::half);
    EXPECT_EQ(m_Errors.Take(), "");
    EXPECT_EQ(TextHelper::TryGetIntValueByParseStr("1,2,3", ',', 3), -1);
    EXPECT_EQ(TextHelper::TryGetStrValueByParseStr("1", ',', -1), "");
    EXPECT_EQ(TextHelper::TryGetMyFactorValueByParseStr("x", ',', 0), MyFactor::zero);
    EXPECT_EQ(m_Errors.Take(),
              "TryGetValueByParseStr originStr: 1,2,3 error value index 3 is more than strValueArr.Length 3\n"
              "TryGetValueByParseStr originStr: 1 error value index -1 is less than 0\n"
              "TryParse originStr: x error value x is not right format\n");
}

TEST_F(TextHelperTest, FillsListsAndMaps) {
    std::vector<int32_t> list{7};
    // Values are added behind what the list holds. The piece "x" becomes the default 9, and so
    // does the one empty piece of the empty text.
    TextHelper::LoadIntArrayStr("\"1,x\"", ',', list, 9);
    TextHelper::LoadIntArrayStr("", ',', list, 9);
    EXPECT_THAT(list, ElementsAre(7, 1, 9, 9));
    EXPECT_EQ(m_Errors.Take(), "load str \"1,x\" faild change it to int array at index 1\n"
                               "load str  faild change it to int array at index 0\n");

    OrderedMap<int32_t, int32_t> map;
    map[8] = 8;
    // Unlike the lists, the map is emptied first, so key 8 is gone. A bad id, a bad value and a
    // repeated key are each logged and left out, and the first value of key 1 stays. The last
    // piece has no colon and is dropped without a log line.
    TextHelper::LoadIntDictStr("\"1:2,a:3,4:b,1:5,7\"", ',', ':', map);
    EXPECT_THAT(Entries(map), ElementsAre(testing::Pair(1, 2)));
    EXPECT_EQ(m_Errors.Take(), "load str \"1:2,a:3,4:b,1:5,7\" index 1 a:3 id error\n"
                               "load str \"1:2,a:3,4:b,1:5,7\" index 2 4:b value error\n"
                               "load str \"1:2,a:3,4:b,1:5,7\" index 3 add item error ,same key 1\n");
    OrderedMap<int32_t, std::string> texts;
    TextHelper::LoadStringDictStr("3:a,1:", ',', ':', texts);
    EXPECT_THAT(Entries(texts), ElementsAre(testing::Pair(3, "a"), testing::Pair(1, "")));
}

TEST_F(TextHelperTest, SplitsATableLine) {
    const std::vector<std::string> types{"INT", "String", "int", "int"};
    // Two tabs make three cells for four types. An empty integer cell becomes "--", an empty
    // string cell stays empty, and the cell that is absent altogether is a none value.
    EXPECT_THAT(*TextHelper::MySplit("\t\t", types, "\t"),
                ElementsAre(testing::Property(&Value::ToText, "--"), testing::Property(&Value::ToText, ""),
                            testing::Property(&Value::ToText, "--"),
                            testing::Property(&Value::IsNone, true)));
    EXPECT_EQ((*TextHelper::MySplit("1|2", types, "|"))[1].Get<std::string>(), "2");
    EXPECT_FALSE(TextHelper::MySplit("", types, "\t"));
    EXPECT_THROW(TextHelper::MySplit("1\t2\t3\t4\t", types, "\t"), ArgumentError);
}

TEST_F(TextHelperTest, MeasuresAndCutsByWidth) {
    EXPECT_EQ(TextHelper::GetStrCharNum("a中b"), 4);
    EXPECT_EQ(TextHelper::GetStrTextNum("a中"), 2);
    struct Case {
        const char *text, *cut;
    };
    // Counting a letter as 1 and 中 as 2, each result ends with the character that brings the width
    // to 3 or more: "abc" is 3, while "ab中" goes from 2 straight to 4.
    const Case cases[] = {
        {"abcd", "abc"}, {"abc", "abc"}, {"中中中", "中中"}, {"a中中", "a中"}, {"ab中", "ab中"}};
    for (const Case& c : cases)
        EXPECT_EQ(TextHelper::GetStrTextWithNum(c.text, 2), c.cut) << c.text;
}

TEST_F(TextHelperTest, ReadsColourCodes) {
    EXPECT_EQ(TextHelper::GetColorByString("[ff0000]"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(TextHelper::GetColorByString("00FF00"), (Color{0, 1, 0, 1}));
    EXPECT_EQ(TextHelper::GetColorByString("ff00"), (Color{0, 0, 0, 1}));
    EXPECT_THROW(TextHelper::GetColorByString("fg0000"), FormatError);
}

TEST_F(TextHelperTest, ShowsTimes) {
    // The date in the last case is shown in local time, so the zone has to be fixed; tzset makes
    // the C library read the variable again.
    setenv("TZ", "UTC", 1);
    tzset();
    struct Case {
        std::string text;
        const char* expected;
    };
    // Hours and minutes don't carry over into a larger unit: 360000 seconds are 100 hours and 3600
    // are 60 minutes. 90000 seconds are 25 hours, hence one day and one hour. In 9912251030 the
    // digits are read in pairs as year 99, month 12 and day 25; the rest isn't shown.
    const Case cases[] = {{TextHelper::GetFormatTimeHHMMSS(-5), "00:00:00"},
                          {TextHelper::GetFormatTimeHHMMSS(3661), "01:01:01"},
                          {TextHelper::GetFormatTimeHHMMSS(360000), "100:00:00"},
                          {TextHelper::GetFromatTimeMMSS(0), "00:00"},
                          {TextHelper::GetFromatTimeMMSS(3600), "60:00"},
                          {TextHelper::GetReleaseTimeLiftHour(3599), "不足一小时"},
                          {TextHelper::GetReleaseTimeLiftHour(3600), "0天1小时"},
                          {TextHelper::GetReleaseTimeLiftHour(90000), "1天1小时"},
                          {TextHelper::GetStrWord2Time(9912251030), "2099年12月25日"},
                          {TextHelper::GetStrAnsiDateTime(1520262240), "2018年3月5日 15:04"}};
    for (const Case& c : cases)
        EXPECT_EQ(c.text, c.expected);
    unsetenv("TZ");
    tzset();
}

TEST_F(TextHelperTest, ShowsNumbersAndSizes) {
    struct Case {
        std::string text;
        const char* expected;
    };
    // Large numbers are cut, not rounded: 1234567 is 123.4 times ten thousand and shows 123. For
    // sizes the unit is chosen before rounding, so 1048575, one byte short of a megabyte, shows as
    // 1,024.00KB. Megabytes are the largest unit here, even for five billion bytes.
    const Case cases[] = {{TextHelper::ConvertLargeNumToString(999999), "999999"},
                          {TextHelper::ConvertLargeNumToString(1234567), "123万"},
                          {TextHelper::ConvertLargeNumToString_10w(99999), "99999"},
                          {TextHelper::ConvertLargeNumToString_10w(100000), "10万"},
                          {TextHelper::GetFileSizeStr(-1), "-1B"},
                          {TextHelper::GetFileSizeStr(1023), "1023B"},
                          {TextHelper::GetFileSizeStr(1024), "1.00KB"},
                          {TextHelper::GetFileSizeStr(1048575), "1,024.00KB"},
                          {TextHelper::GetFileSizeStr(5000000000), "4,768.37MB"},
                          {TextHelper::GetDownloadSpeedStr(12.5f), "12.5B/s"},
                          {TextHelper::GetDownloadSpeedStr(1536), "1.50KB/s"},
                          {TextHelper::GetDownloadSpeedStr(1048576), "1.00MB/s"}};
    for (const Case& c : cases)
        EXPECT_EQ(c.text, c.expected);
}

TEST_F(TextHelperTest, FindsPictureSizes) {
    std::string small = "s", big = "b";
    // None of these ends in a slash followed by a number, so both outputs must keep their old
    // values.
    for (const char* other : {"", "46", "http://a/", "http://a/x"})
        TextHelper::GetSizeUrl(other, small, big, 132, 0);
    EXPECT_EQ(small + big, "sb");
    TextHelper::GetSizeUrl("http://a/46", small, big, 132, 0);
    EXPECT_EQ(small, "http://a/132");
    EXPECT_EQ(big, "http://a/0");
}

} // namespace
} // namespace client
