/*
 * Checks how settings get from an ini file through IniHelper into GlobalConfig, and what its
 * queries answer for odd values. Tests of the file format load their own text with Load; tests of
 * queries first call LoadLeast, then change single values with Set. Both the ini data and the
 * settings are static, so what one call loads stays in force until the next. Errors are logged
 * rather than returned, and Take hands out and clears what has gathered, so its place between the
 * calls matters.
 */
#include "config/settings/global_config.h"

#include "config/settings/ini_helper.h"
#include "config/settings/utils_settings.h"
#include "core/field.h"
#include "support/error_lines.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

const std::string PATH = GlobalConfig::GLOBALCONFIG_PATH;

class SettingsTest : public testing::Test {
protected:
    // A failed assertion in here leaves only this helper, and the test itself runs on.
    void Write(const std::string& text) {
        ASSERT_TRUE(FileHelper::WriteFileBytes(FileHelper::SavePathRoot() + PATH, text, true));
    }
    bool Load(const std::string& text) {
        Write(text);
        return IniHelper::InitFile(PATH, false);
    }
    // Loads a file with only what must not be missing, which is one number for each list of them.
    void LoadLeast() {
        // Lists and HexInt settings get a 1, because loading fails without them; for the others
        // only the section heading is written. A HexInt K in section S yields \"[S]\" and \"K=1\".
        // Headings repeat for each setting, which is fine, as equal sections are merged.
        auto line = [](std::string_view type, std::string key) {
            bool isNeeded = type.ends_with("Arr") || type == "IntList" || type == "HexInt";
            return isNeeded ? key + "=1\n" : "";
        };
        std::string text;
#define SETTING(section, type, key, ...) text += "[" #section "]\n" + line(#type, #key);
#include "config/settings/setting_list.inc"
        Write(text);
        ASSERT_TRUE(GlobalConfig::Init());
        // Clears the log, so that a test sees only the errors it causes itself.
        m_Errors.Take();
    }
    // Sets a value and reads all settings anew.
    static void Set(const std::string& section, const std::string& key, const std::string& value) {
        // This changes the value in memory only; without InitConfig the typed settings would keep
        // their old state.
        GlobalConfig::AddOrUpdate(section, key, value);
        GlobalConfig::InitConfig();
    }

    TempRoots m_Roots;
    ErrorLines m_Errors;
};

TEST_F(SettingsTest, ReadsSectionsKeysAndComments) {
    // COMMON ends up with two keys, URL and X. Lines without a key, a value or an equals sign, or
    // with two of those signs, are dropped without an error. The second [COMMON] adds to the
    // first, and its url replaces the earlier one with a message.
    ASSERT_TRUE(Load("# first\r\n[Common]\r\n\r\nUrl = http://a/#b \r\n  # a\n=1\na=\nab\na=b=c\nx=y\n"
                     "[ Odd ]\nk=1\n[COMMON]\nurl=2\n"));
    EXPECT_EQ(m_Errors.Take(), "the Key[URL] is appear repeat\n");
    EXPECT_EQ(IniHelper::GetString("common", "urL", ""), "2");
    EXPECT_EQ(IniHelper::GetString("Common", "x", ""), "y");
    EXPECT_EQ(IniHelper::GetSectionInfo("COMMON")->Size(), 2u);
    EXPECT_EQ(IniHelper::GetInt("Odd", "k", 7), 7);
    // The blanks inside the brackets belong to the section's name, so \"Odd\" without them finds
    // nothing and gets the default.
    EXPECT_EQ(IniHelper::GetInt(" odd ", "k", 7), 1);

    // A # starts a remark only at the start of a line. Loading also discards all sections of the
    // file before.
    ASSERT_TRUE(Load("[S]\nurl=a # b"));
    EXPECT_EQ(IniHelper::GetString("S", "URL", ""), "a # b");
    EXPECT_EQ(IniHelper::GetSectionInfo("COMMON"), nullptr);
}

TEST_F(SettingsTest, AFileMustStartWithASection) {
    // Even a blank first line is refused, though a section follows it.
    EXPECT_FALSE(Load("\n[S]\na=1"));
    EXPECT_EQ(m_Errors.Take(), "the ini file's format is error，lost [Section]'s information\n");
    EXPECT_FALSE(Load(""));
    EXPECT_THAT(m_Errors.Take(), HasSubstr("the ini file's text is empty：" + m_Roots.Folder()));
}

TEST_F(SettingsTest, TypedQueriesTellAbsentFromMalformed) {
    // An absent key gives the default, but a malformed value throws instead of falling back to it.
    // 2147483648 is one more than an int32_t holds.
    ASSERT_TRUE(Load("[S]\nint= 12\nword=12ab\nlarge=2147483648\nyes=tRUE\none=1\nhalf=0.5"));
    EXPECT_EQ(IniHelper::GetInt("S", "int", 0), 12);
    EXPECT_EQ(IniHelper::GetInt("S", "absent", 3), 3);
    EXPECT_THROW(IniHelper::GetInt("S", "word", 0), FormatError);
    EXPECT_THROW(IniHelper::GetInt("S", "large", 0), OverflowError);
    EXPECT_TRUE(IniHelper::GetBool("S", "yes", false));
    EXPECT_THROW(IniHelper::GetBool("S", "one", false), FormatError);
    EXPECT_EQ(IniHelper::GetFactor("S", "half", MyFactor::zero).ToString(), MyFactor(500, 1000).ToString());
    EXPECT_EQ(IniHelper::GetFactor("S", "absent", MyFactor::one), MyFactor::one);
}

TEST_F(SettingsTest, SavesWhatLoadingReads) {
    std::string packaged = FileHelper::GetInnerFileLoadPath(PATH, true);
    // Nothing is in the save folder yet, so loading falls back to the packaged file. Saving writes
    // to the save folder, which is preferred from then on.
    ASSERT_TRUE(FileHelper::WriteFileBytes(packaged, "# note\n[Second]\nB = 2\n\n[First]\na=1\nB=3", true));
    ASSERT_TRUE(IniHelper::InitFile(PATH, false));
    IniHelper::AddOrUpdate("first", "a", "x");
    IniHelper::AddOrUpdate("third", "empty", "");
    IniHelper::SaveIni();
    EXPECT_EQ(m_Errors.Take(), "");
    std::string saved = FileHelper::GetFileLoadPath(PATH);
    EXPECT_THAT(saved, HasSubstr(FileHelper::SavePathRoot()));
    // Sections keep their order, names come out in capitals, and remarks and blank lines are gone.
    const std::string text = "[SECOND]\nB=2\n[FIRST]\nA=x\nB=3\n[THIRD]\nEMPTY=\n";
    EXPECT_EQ(FileHelper::GetFileText(saved, true), text);
    ASSERT_TRUE(IniHelper::InitFile(PATH, false));
    EXPECT_EQ(IniHelper::GetString("First", "A", ""), "x");

    // What loading would lose or misread is refused, and the file keeps its last state.
    for (const char* bad : {"a=b", "a\n[SECOND]", " a"}) {
        IniHelper::AddOrUpdate("first", "url", bad);
        IniHelper::SaveIni();
        EXPECT_THAT(m_Errors.Take(), HasSubstr("SaveIni Exception: ")) << bad;
        EXPECT_EQ(FileHelper::GetFileText(saved, true), text) << bad;
    }

    std::filesystem::remove_all(FileHelper::SavePathRoot());
    FileRoots roots = FileHelper::Roots();
    // With this set, the packaged settings can be loaded but not saved, and the attempt must not
    // even create the save folder again.
    roots.isPackageAlone = true;
    FileHelper::SetRoots(roots);
    ASSERT_TRUE(IniHelper::InitFile(PATH, false));
    IniHelper::SaveIni();
    EXPECT_THAT(m_Errors.Take(), HasSubstr("SaveIni Exception: the package's settings stay")) << "never read";
    EXPECT_FALSE(std::filesystem::exists(FileHelper::SavePathRoot()));
}

TEST_F(SettingsTest, ABadValueEndsTheLoadThere) {
    LoadLeast();
    EXPECT_FALSE(GlobalConfig::IsReconnectEnterCombat());
    // Settings are read in an order of their own, not the file's. PoisonFirstCd stands above the
    // bad line but is read after it, so it keeps its 0, while IsOpenSyncLog has already changed.
    // The bad list isn't taken over in part: the 1 is the one from LoadLeast.
    Write("[common]\nisopensynclog=true\nPoisonFirstCd=5\nTeamBlueColor=1,0.5,x\n");
    EXPECT_FALSE(GlobalConfig::Init());
    EXPECT_THAT(m_Errors.Take(),
                HasSubstr("Global Config Init Failed, Exception:[COMMON] TeamBlueColor: \"x\""));
    EXPECT_TRUE(GlobalConfig::IsOpenSyncLog());
    EXPECT_THAT(GlobalConfig::TeamBlueColor(), ElementsAre(1.0f));
    EXPECT_EQ(GlobalConfig::PoisonFirstCd(), 0);
}

TEST_F(SettingsTest, FramesReadTheOldSettingsWhileOthersLoad) {
    LoadLeast();
    Write("[COMMON]\nIsOpenSyncLog=true\n");
    // Load fills this copy and leaves the settings in force alone until Use puts the copy in their
    // place.
    GlobalSettings next = GlobalConfig::Values();
    GlobalConfig::Load(next);
    EXPECT_FALSE(GlobalConfig::IsOpenSyncLog());
    GlobalConfig::Use(next);
    EXPECT_TRUE(GlobalConfig::IsOpenSyncLog());
}

TEST_F(SettingsTest, PropertiesGoByTheirNames) {
    // True is only the value before loading; a file without the key makes it false.
    EXPECT_TRUE(GlobalSettings().IsReconnectEnterCombat);
    LoadLeast();
    Set("COIN", "SmallCoinValue", "5");
    Set("OPTIMIZE", "TransformOptimizeDistance", "30");
    EXPECT_EQ(GlobalConfig::SmallValue(), 5);
    EXPECT_EQ(GlobalConfig::SqrtTransformOptimizeDistance(), 900);
    std::map<std::string_view, Field> properties;
    // A name that occurs twice would be put in only once, and the sizes below would differ.
    for (const Field& field : GlobalConfig::Properties())
        properties.emplace(field.name, field);
    EXPECT_EQ(properties.size(), GlobalConfig::Properties().size());
    EXPECT_EQ(properties.at("SmallValue").Read(&GlobalConfig::Values()).Get<int32_t>(), 5);
    // Properties go by the name of the accessor, not the key in the file, and the password isn't
    // among them.
    EXPECT_EQ(properties.count("SmallCoinValue") + properties.count("TestPassword"), 0u);
    EXPECT_EQ(properties.count("SqrtEffectOptimizeDistance"), 1u);
}

TEST_F(SettingsTest, CountsReadTheNearestEndOfTheirList) {
    LoadLeast();
    Set("COMMON", "PlayerDeadResHeapId", "11, 12,13");
    Set("COMMON", "FillingSoundId", "4,5");
    Set("COMMON", "NpcLockPriority", "3,1,3");
    // Ages count from 1 and are held within the list: 2 gives the second id, 9 the last. INT32_MIN
    // is there because subtracting 1 before limiting the age would overflow.
    for (auto [age, id] : {std::pair(INT32_MIN, 11), {0, 11}, {1, 11}, {2, 12}, {9, 13}})
        EXPECT_EQ(GlobalConfig::GetPlayerDeadResHeapIdByAge(age), id) << age;
    // Unlike the ages, an index outside this list gives -1.
    for (auto [index, id] : {std::pair(-1, -1), {0, 4}, {1, 5}, {2, -1}})
        EXPECT_EQ(GlobalConfig::FillingSoundId(index), id) << index;
    // This looks up the place of a value, and the first of two equal ones counts.
    EXPECT_EQ(GlobalConfig::GetNpcLockPriority(3), 0);
    EXPECT_EQ(GlobalConfig::GetNpcLockPriority(2), -1);
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(SettingsTest, LooksUpColoursAndNames) {
    LoadLeast();
    Set("TRIBE", "TeamColorHpBarOrder", "myself,friend,enemy");
    // The x causes no error on loading, only when index 1 is asked for. Index 2, beyond the end,
    // gives -1 silently.
    Set("TRIBE", "TeamColorModelOrder", "4,x");
    Set("TALENT", "TalentSlotColor", "1:FF0000,2:00FF00");
    EXPECT_EQ(GlobalConfig::TeamColorHpBarOrder(2), "enemy");
    EXPECT_EQ(GlobalConfig::TeamColorHpBarOrder(3), "myself");
    EXPECT_EQ(GlobalConfig::TeamColorModelOrder(0), 4);
    EXPECT_EQ(GlobalConfig::TeamColorModelOrder(2), -1);
    EXPECT_EQ(GlobalConfig::GetTalentSlotColor(2), (Color{0, 1, 0, 1}));
    EXPECT_EQ(m_Errors.Take(), "");
    EXPECT_EQ(GlobalConfig::TeamColorModelOrder(1), -1);
    EXPECT_THAT(m_Errors.Take(), HasSubstr("TeamColorModelOrder of GlobalConfig had error in index=1. "));
    EXPECT_EQ(GlobalConfig::GetTalentSlotColor(3), (Color{1, 1, 1, 1}));
    EXPECT_EQ(m_Errors.Take(), "Get talent slot color faild by slot 3\n");
}

TEST_F(SettingsTest, MapsOfListsDropBadEntries) {
    LoadLeast();
    // Entries count from 0. Number 2 has a bad key, 3 is dropped whole for its y, and 5 repeats
    // 1001, where the first list stays. Number 4, the lone 7, vanishes without a message.
    Set("GUIDE", "GuideMainPlayerClothesIds", "\"1001:1,2;1002:3;x:1;1003:4,y;7;1001:9\"");
    EXPECT_EQ(m_Errors.Take(),
              "load str \"1001:1,2;1002:3;x:1;1003:4,y;7;1001:9\" index 2 x:1 id error\n"
              "load str \"1001:1,2;1002:3;x:1;1003:4,y;7;1001:9\" index 3 1003:4,y value error k 1 y\n"
              "load str \"1001:1,2;1002:3;x:1;1003:4,y;7;1001:9\" index 5 add item error ,same key 1001\n");
    EXPECT_THAT(*GlobalConfig::GetGuideMainPlayerClothesIds(1001), ElementsAre(1, 2));
    EXPECT_THAT(*GlobalConfig::GetGuideMainPlayerClothesIds(1002), ElementsAre(3));
    EXPECT_EQ(GlobalConfig::GetGuideMainPlayerClothesIds(1003), std::nullopt);
}

TEST_F(SettingsTest, ChecksTestAccounts) {
    LoadLeast();
    EXPECT_FALSE(GlobalConfig::CheckAccountPassword("", ""));
    Set("UI", "TestAccount", "ann,bob,cid");
    // Passwords belong to accounts by position, so bob has 2, and cid, with no third password,
    // can't log in at all.
    Set("UI", "TestPassword", "1,2");
    EXPECT_TRUE(GlobalConfig::CheckAccountPassword("bob", "2"));
    for (auto [account, password] : {std::pair("bob", "1"), {"Bob", "2"}, {"cid", "2"}, {"ann", ""}})
        EXPECT_FALSE(GlobalConfig::CheckAccountPassword(account, password)) << account;
}

TEST_F(SettingsTest, TheSunTipOpensWhenTheCountdownPassesAMoment) {
    LoadLeast();
    struct Case {
        const char* times;
        int32_t last, current;
        bool isOpen;
    };
    // A moment t opens the tip when last > t >= current. From 10 to 4 passes 5, but from 5 to 4
    // doesn't, as 5 was reached before. A lone -1 means no moments, whereas next to others it
    // counts as one.
    const Case cases[] = {{"5", 10, 10, false}, {"5", 10, 5, true}, {"5", 10, 4, true},
                          {"5", 5, 4, false},   {"5", 4, 3, false}, {"-1", 0, -1, false},
                          {"5,-1", 0, -1, true}};
    for (const Case& c : cases) {
        Set("UI", "SunTipAutoOpenTimeList", c.times);
        EXPECT_EQ(GlobalConfig::CanOpenSunTip(c.last, c.current), c.isOpen) << c.times << " " << c.last;
    }
}

TEST_F(SettingsTest, FindsTheBadgeOfALevel) {
    LoadLeast();
    // Levels are the bounds between icons, so there is one more of them than icons: a is for 1 to
    // 9, b for 10 to 19, and 20 is already outside.
    Set("UI", "BadgeLevel", "1,10,20");
    Set("UI", "BadgeLevelIcon", "a,b");
    EXPECT_EQ(GlobalConfig::GetBadgeLevelIcon(15), "b");
    EXPECT_EQ(m_Errors.Take(), "");
    for (int32_t level : {0, 20}) {
        EXPECT_EQ(GlobalConfig::GetBadgeLevelIcon(level), "");
        EXPECT_EQ(m_Errors.Take(), "get badge level icon error by level " + std::to_string(level) + "\n");
    }
}

TEST_F(SettingsTest, HungerBlendsThreeColours) {
    LoadLeast();
    Set("UI", "HungerMinPercent", "0.2");
    Set("UI", "HungerMaxPercent", "0.8");
    // The colours are static and shared with other tests, so they are put back at the end. The
    // checks between are EXPECTs, which don't leave the test early.
    const auto old = std::exchange(Utils::s_HungerColors, {{1, 0, 0, 1}, {0, 1, 0, 0}, {0, 0, 1, 1}});
    auto expect = [](float percent, Color color) {
        Color actual = Utils::GetHungerColor(percent);
        EXPECT_NEAR(actual.r, color.r, 1e-6f) << percent;
        EXPECT_NEAR(actual.g, color.g, 1e-6f) << percent;
        EXPECT_NEAR(actual.b, color.b, 1e-6f) << percent;
        EXPECT_NEAR(actual.a, color.a, 1e-6f) << percent;
    };
    expect(NAN, {1, 0, 0, 1});
    expect(0.2f, {1, 0, 0, 1});
    // The blend has two halves that meet at 0.5: (0.35 - 0.2) / (0.5 - 0.2) is 0.5, midway between
    // the first two colours, alpha included.
    expect(0.35f, {0.5f, 0.5f, 0, 0.5f});
    expect(0.5f, {0, 1, 0, 0});
    expect(0.65f, {0, 0.5f, 0.5f, 0.5f});
    expect(0.8f, {0, 0, 1, 1});
    Set("UI", "HungerMinPercent", "0.6"); // leaves only the upper half of the blend
    expect(0.55f, {1, 0, 0, 1});
    // The middle colour stays at 0.5 and doesn't move to 0.7, halfway between the new ends: (0.65
    // - 0.5) / (0.8 - 0.5) is still 0.5.
    expect(0.65f, {0, 0.5f, 0.5f, 0.5f});
    Utils::s_HungerColors = old;
}

} // namespace
} // namespace client
