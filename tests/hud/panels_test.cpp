/*
 * Opens the panels and tips of the game one after the other, filled with long texts, and asks the
 * screen for faults in each. CASES says how to open one and how many frames it needs; the test
 * runs the whole table in two languages at each screen size, keeps a picture and clears up before
 * the next case. The news panels have tests of their own for where their texts come from.
 */
#include "support/panel_screen.h"

#include "config/rows/text_id.h"
#include "config/tables/tab_talent_card.h"
#include "event/event_define.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "ui/framework/ui_tools.h"
#include "ui/framework/utils_player_icon.h"
#include "ui/panels/common_tip.h"
#include "ui/panels/connect_tip.h"
#include "ui/panels/launch_panel.h"
#include "ui/panels/message_box.h"
#include "ui/panels/news_panels.h"
#include "ui/toolkit/ui_panel.h"

namespace client {
namespace {

// The frames give the panel time to load and finish its opening before it is judged; tips that
// come in more slowly ask for more than the 15.
struct Case {
    const char* name;
    std::function<void()> open; // with the longest texts that it may get
    int32_t frames = 15;
};

using Tips = CCEventDefine;

// Finds the talent card whose name is longest in the language now set, so it is asked anew in each
// case. The exchange stores the greater length and hands back the old one: for sizes 4, 9, 9 it
// picks the second card, as an equal length doesn't replace it. The size counts bytes, not
// letters. With an empty table the result is -1.
int32_t LongestCard() {
    int32_t longest = -1;
    size_t length = 0;
    for (const auto& [id, rows] : TableManager::GetTalentCard()) {
        const size_t size = TextHelper::GetStrDicByID(rows[0]->Name).size();
        if (std::exchange(length, std::max(length, size)) < size)
            longest = id;
    }
    return longest;
}

// Three at once, as many as the feed shows together, so the lines are judged at their fullest.
void ShowKills() {
    for (int32_t i = 0; i < 3; ++i)
        Tips::ShowBattleKillTip.Dispatch(
            {.Type = BattleKillTipType::NpcKill, .KillerObjId = 27683, .IsEliminated = true});
}
void ShowGains() {
    for (int32_t i = 0; i < 3; ++i)
        Tips::ShowBattleEventTip.Dispatch(
            {.Text = TextHelper::GetStrDicByID(31502, 25), .Icon = GlobalConfig::TipRedMerIcon()});
}
// Those that one may see together in a battle, and while one lies there.
void ShowNewsOfBattle() {
    ShowKills();
    Tips::ShowBattleNoticeTip.Dispatch(3, {});
    Tips::ShowBattleStageTip.Dispatch(
        {.Type = BattleStageTipType::EFFECT, .Duration = 5, .Text = TextHelper::GetStrDicByID(1031, 10)});
}
void ShowBattle() {
    ShowNewsOfBattle();
    ShowGains();
}
// Leaves the gains out and adds the result instead, the way the screen looks to a player who is
// down.
void ShowFallen() {
    ShowNewsOfBattle();
    Tips::ShowBattleResultTip.Dispatch(false, true);
}

// The text and the time are given for both types, so one helper serves the slider and the timer.
void ShowStage(BattleStageTipType type) {
    Tips::ShowBattleStageTip.Dispatch(
        {.Type = type, .Duration = 4, .Text = TextHelper::GetStrDicByID(56313), .Time = "0:59"});
}

void ShowNews() {
    std::string text;
    // The ids are gone through twice to make a text long enough to need scrolling.
    for (int32_t id : {29333, 1004, 1043, 56313, 56315, 29333, 1004, 1043, 56313, 56315})
        text += TextHelper::GetStrDicByID(id) + "\n";
    UserGameData::Instance().SetNoticeMessage(TextHelper::GetStrDicByID(1043), text, "2026-12-23");
    UIManager::ShowUI(UIDefine::NoticeMessagePanel, {}, {}, true, false);
}
// Takes the first three items of the table, whatever they are, with a count of five digits to try
// the width of the number. The gains have to be set before the panel opens and reads them.
void ShowGained() {
    ClientLobbyCSharpMessage::Msg_BackpackItemUnit unit;
    for (const auto& [id, rows] : TableManager::GetItem()) {
        if (unit.BackpackItems.size() < 3) {
            unit.BackpackItems.emplace_back().ItemId = id;
            unit.BackpackItems.back().ItemCount = 12000;
        }
    }
    UserGameData::Instance().BackpackItemMgr().SetGainedItems({unit});
    UIManager::ShowUI(UIDefine::GainItemMessageBoxPanel, {}, {}, true, false);
}
// Beside a head at the screen's edge.
void ShowCard() {
    static const UIPathData s_Tip{"Prefab/Common/CommonTip", UITYPE::TYPE_POP_COVER};
    UIManager::ShowUI(s_Tip, {}, {}, true, false);
    // The tip's panel must exist by now, for its parent is used at once. The head becomes its
    // sibling and has a panel of its own to be drawn by.
    Node* head = Node::Create("Head", UIManager::Instance()->GetUIObjByPath(s_Tip.name)->Parent());
    head->SetLayer(5);
    head->AddComponent<UIPanel>();
    // Far to the right and low down, so the card has little room beside the head and must find its
    // place within the screen.
    head->SetLocalPosition({500, -300, 0});
    auto sprite = head->AddComponent<UISprite>();
    Utils::ReplacePlayerIconFromUISprite(sprite, 1, 13, "", 2, true, false);
    CommonTipLogic::Instance()->ShowCardTips(head, LongestCard());
}

// Those that scripts fill.
void ShowByPath(const char* path) {
    UIManager::ShowUI(UIPathData(path, UITYPE::TYPE_MESSAGE), {}, {}, true, false);
}
// Stands in for the script that would fill the panel. The parts are looked up by path and used
// unchecked, so a part renamed in the prefab stops the test here.
void ShowResult() {
    ShowByPath("Prefab/BattlePop/BattleResultPanel");
    const auto set = [](const std::string& part, const std::string& text) {
        UITools::FindSubPathObj("BattleResultPanel", part)->GetComponent<UILabel>()->SetText(text);
    };
    set("Head/Words/Place", TextHelper::GetStrDicByID(51021, 30));
    set("Head/Words/Valley", TextHelper::GetStrDicByID(51022, 30, "12:34"));
    set("Box/Deeds/Beaten", TextHelper::GetStrDicByID(51024));
    // The four texts have ids in a row, 51032 to 51035.
    for (int32_t i = 1; i <= 4; ++i) {
        set("Box/Deeds/Deed" + std::to_string(i) + "/Number", "128");
        set("Box/Deeds/Deed" + std::to_string(i) + "/Text", TextHelper::GetStrDicByID(51031 + i));
    }
    set("Box/Deeds/Row5/Name", TextHelper::GetStrDicByID(51025, 25));
}
// Switches on the parts of a lesson together, so that overlaps between them are found too.
void ShowLesson() {
    ShowByPath("Prefab/Guide/GuidePanel");
    for (const char* part : {"Top/Steps", "Skip", "Low/Words", "Bubble"})
        UITools::EnableShow("GuidePanel", part, true);
    const auto set = [](const char* part, int32_t text) {
        UITools::FindSubPathObj("GuidePanel", part)
            ->GetComponent<UILabel>()
            ->SetText(TextHelper::GetStrDicByID(text));
    };
    set("Low/Words/Text", 51916);
    set("Bubble/Face/Text", 51931);
}

// The launch panel lasts only as long as the launch.
void ShowLaunch(std::string_view event, const ValueList& args) {
    UserAccountData::IsLaunch = false;
    if (!UIManager::Instance()->GetNode()->GetComponentBelow<LaunchPanel>())
        UIManager::ShowLaunchPanel();
    GameEventDispatch::DispatchEventToC(event, args);
}
// An id that isn't in the launch table gives an empty text rather than an error. Arguments that
// the text has no place for may be passed or left out.
std::string LaunchText(int32_t id, const std::string& a = "", const std::string& b = "",
                       const std::string& c = "") {
    return Text::Format(TextHelper::GetLaunchTipByID(id).value_or(""), a, b, c);
}

const Case CASES[] = {
    {"Launch",
     [] {
         // Sizes with two decimals and a speed, to fill the line under the progress bar with as
         // many letters as it may have to hold.
         ShowLaunch(CCEventDefine::UI_LaunchProgressUpdate,
                    {0.41f, LaunchText(2, "186.42MB", "212.35MB", "13.21MB/s")});
     }},
    {"LaunchQuestion",
     [] { ShowLaunch(CCEventDefine::UI_LaunchResUpdateAskIsDownload, {LaunchText(1, "212.35MB")}); }},
    {"LaunchFailed", [] { ShowLaunch(CCEventDefine::UI_LaunchFailed, {LaunchText(12)}); }},
    {"News", &ShowNews},
    {"Gained", &ShowGained},
    {"Card", &ShowCard, 20},
    {"MessageBox", [] { CMessageBoxLogic::OpenOKCancelBox(29333, 1000, {}, {}); }},
    {"MessageBoxOK", [] { CMessageBoxLogic::OpenOKBox(1004, 1000, {}); }},
    {"ConnectTips", [] { ConnectTipLogic::ShowTips(TextHelper::GetStrDicByID(1041, 10, 10)); }},
    {"ConnectTipsInBattle",
     [] {
         // Kills and the connection tip are shown together to see whether they lie over each
         // other.
         ShowKills();
         ConnectTipLogic::ShowTips(TextHelper::GetStrDicByID(1041, 10, 10));
     },
     20},
    {"Battle", &ShowBattle, 20},
    {"Fallen", &ShowFallen, 20},
    {"CombatOpen", [] { Tips::ShowCombatOpenTip.Dispatch({.Text = "3", .IsSpecial = true}); }, 20},
    {"StageSlider", [] { ShowStage(BattleStageTipType::SLIDERWORD); }},
    {"StageTimer", [] { ShowStage(BattleStageTipType::TIMER); }},
    {"PlayerOperation", [] { Tips::ShowPlayerOperationTip.Dispatch(3, {}); }},
    {"TalentUnlock", [] { Tips::ShowTalentUnlockTip.Dispatch(1, {LongestCard()}); }, 25},
    {"TalentQuickChange", [] { Tips::ShowTalentQuickChangeTip.Dispatch(LongestCard()); }, 25},
    {"Result", &ShowResult},
    {"Lesson", &ShowLesson},
    {"Settings", [] { ShowByPath("Prefab/Lobby/SettingsPanel"); }},
    {"Language", [] { ShowByPath("Prefab/Lobby/LanguagePanel"); }},
    {"Loading", [] { UIManager::ShowUI(UIDefine::LoadingPanelRoot, {}, {}, true, false); }},
};

// The tips that are opened before each case. An event finds its panel ready then and shows in the
// frames of that case.
const UIPathData* const TIPS[] = {
    &UIDefine::BattleEventTip,  &UIDefine::BattleStageTip,       &UIDefine::BattleKillTip,
    &UIDefine::CombatOpenTip,   &UIDefine::BattleNoticeTip,      &UIDefine::PlayerOperationTip,
    &UIDefine::TalentUnLockTip, &UIDefine::TalentQuickChangeTip, &UIDefine::BattleResultTip};

struct Size {
    int32_t width, height;
};

class PanelsTest : public testing::TestWithParam<Size> {};

// The errors are caught from before the screen is built until the last case is done, and are
// looked at once at the end. Faults are checked for each case, with its name in the trace.
TEST_P(PanelsTest, TextsCanBeReadAndNothingLeavesTheScreen) {
    ErrorLines errors;
    PanelScreen screen(GetParam().width, GetParam().height);
    for (int32_t language : {40, 10}) { // Chinese, English
        TextHelper::SetCurLanguage(language);
        for (const Case& c : CASES) {
            SCOPED_TRACE(c.name);
            // Has to be done for each case again, since leaving the scene at the end of the last
            // one cleared the panels.
            for (const UIPathData* panel : TIPS) // else they come when they have loaded
                UIManager::ShowUI(*panel, {}, {}, false, false);
            c.open();
            screen.Run(c.frames);
            EXPECT_EQ(screen.Faults(), ""); // first: a picture takes a frame
            // The language is part of the picture's name, or the English one would overwrite the
            // Chinese.
            screen.Keep(std::string(c.name) + (language == 10 ? "_en" : ""));
            // Puts back what a case may have changed: the launch flag, the loading panel and the
            // panels of the scene. The two frames let what was closed really go before the next
            // case opens.
            UserAccountData::IsLaunch = true;
            UIManager::CloseLoadingPanel();
            UIManager::Instance()->OnSceneExit();
            screen.Run(2);
        }
    }
    // The language is shared by the whole program, so later tests would run in English without
    // this.
    TextHelper::SetCurLanguage(40);
    EXPECT_EQ(errors.Take(), "");
}

// Two sources are filled with different titles: the launch news read NoticeInfo, the two lobby
// panels read the notice of UserGameData. A panel that read the wrong one would show the other
// title. Close must then take the panel away within two frames.
TEST(NewsPanelsTest, EachHasItsOwnNews) {
    PanelScreen screen(1280, 720);
    UserAccountData::NoticeInfo = {"Launch", "text", "date"};
    UserGameData::Instance().SetNoticeMessage("Lobby", "text", "date");
    for (const auto& [name, title] :
         {std::pair("LaunchNewsPanel", "Launch"), {"LNoticePanel", "Lobby"}, {"LActivityPanel", "Lobby"}}) {
        ShowByPath(("Prefab/Message/" + std::string(name)).c_str());
        screen.Run(2);
        // Looked up again on each call, as the pointer is no longer good after the panel has
        // closed.
        const auto find = [&] { return UIManager::Instance()->GetUIObjByPath(name); };
        ASSERT_TRUE(find()) << name;
        EXPECT_EQ(find()->Find("Box/Title")->GetComponent<UILabel>()->GetText(), title);
        find()->GetComponent<NewsPanel>()->Close();
        screen.Run(2);
        EXPECT_FALSE(find()) << name;
    }
}

// In the player's own language, which no server knows.
TEST(NewsPanelsTest, AServerNamesATextAndWhatStandsInIt) {
    // Title and text arrive as numbers and are looked up in the dictionary. In the text the first
    // line is the id and the next is what goes into it, so the names "Ash, Fir" end up inside the
    // translated sentence.
    PanelScreen screen(1280, 720);
    UserGameData::Instance().SetNoticeMessage(std::to_string(TextId::GAMES_DIFFER),
                                              std::to_string(TextId::GAMES_DIFFER_TEXT) + "\nAsh, Fir",
                                              "date");
    ShowByPath("Prefab/Message/LNoticePanel");
    screen.Run(2);
    Node* panel = UIManager::Instance()->GetUIObjByPath("LNoticePanel");
    ASSERT_TRUE(panel);
    EXPECT_EQ(panel->Find("Box/Title")->GetComponent<UILabel>()->GetText(),
              TextHelper::GetStrDicByID(TextId::GAMES_DIFFER));
    EXPECT_EQ(panel->Find("Box/List/Words")->GetComponent<UILabel>()->GetText(),
              TextHelper::GetStrDicByID(TextId::GAMES_DIFFER_TEXT, "Ash, Fir"));
}

// From 4:3 to 20:9, and from the smallest screen to a wide one, since anchors and scaling go wrong
// at the extremes first.
INSTANTIATE_TEST_SUITE_P(Sizes, PanelsTest,
                         testing::Values(Size{800, 480}, Size{1024, 768}, Size{1280, 720}, Size{2400, 1080}));

} // namespace
} // namespace client
