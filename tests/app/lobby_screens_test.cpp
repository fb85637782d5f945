/*
 * Opens the lobby's Lua screens before a sample server, itself a script, and checks what they show
 * and what they ask of it. One test walks through a table of screens in two languages and several
 * sizes, keeps a picture of each and looks for faults; the others lay a finger on nodes, type, or
 * let the server speak, and then step frames by hand. They share singletons such as the Lua
 * manager, the player's data, the language and the open panels, so each test has to release the
 * scripts and clean up the data at its end. The script source must be set before the scripts are
 * loaded, and the error lines are read after the screen is gone.
 */
#include "box_owner.h"

#include "app/client_data.h"
#include "app/lobby/sign_in_panels.h"
#include "app/platform/statistical_manager.h"
#include "config/rows/text_id.h"
#include "config/running_scene.h"
#include "engine/input/input.h"
#include "event/event_define.h"
#include "lobby/user_game_data.h"
#include "script/lua_manager.h"
#include "show/show_layer.h"
#include "support/panel_screen.h"
#include "support/source_data.h"
#include "support/wait_until.h"
#include "ui/framework/ui_tools.h"
#include "ui/panels/message_box.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_event_listener.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_scroll_view.h"
#include "ui/toolkit/ui_touch_camera.h"
#include "ui/widgets/spine_change_skin.h"

#include <algorithm>
#include <functional>
#include <regex>

namespace client {
namespace {

using namespace ClientLobbyCSharpMessage;

// The scripts as they stand in the project, and the sample server of the tests.
struct Scripts : ScriptSource {
    // Keyed by the path below the Lua folder, with its ending. The map sorts the names, so Files()
    // gives them in the same order whatever order the directory is read in.
    std::map<std::string, std::filesystem::path> files;

    Scripts() {
        const std::filesystem::path folder = SourceData() / "Lua";
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(folder)] = entry.path();
        // The server lies among the tests but is entered as if it stood at the top of the Lua
        // folder. It is loaded with the other scripts, and the tests call it as "SampleLobby".
        // Entered last, it would take the place of a project script of that name.
        files["SampleLobby.lua"] = SourceData().parent_path() / "tests/app/sample_lobby.lua";
    }
    std::vector<std::string> Files() override {
        std::vector<std::string> names;
        for (const auto& [name, path] : files)
            names.push_back(name);
        return names;
    }
    // Throws std::out_of_range for a name that Files() has not listed, instead of returning an
    // empty optional.
    std::optional<std::string> Read(const std::string& path) override { return ReadFile(files.at(path)); }
};

Msg_MissionInfo Mission(int32_t id, int32_t state, int32_t text, const char* icon) {
    Msg_MissionInfo mission;
    mission.MissionId = id;
    mission.MissionType = 3;
    mission.State = state;
    // The text travels as the digits of its number: 51305 becomes "51305".
    mission.MissionText = std::to_string(text);
    mission.IconType = icon;
    mission.Process = 128;
    mission.Target = 200;
    // Two awards for each mission, both with the same count. emplace_back() returns the new award,
    // and back() reaches the same one on the next line.
    for (int32_t item : {10001, 10002}) {
        mission.Award.emplace_back().ItemId = item;
        mission.Award.back().ItemCount = 1200;
    }
    return mission;
}

Msg_Achievement Deed(int32_t id, int32_t state, const char* icon) {
    Msg_Achievement deed;
    deed.Id = id;
    deed.State = state;
    // id % 5 + 1 stays within 1 to 5, so six deeds make do with five titles and five texts. Deed 4
    // has title 51315, deed 5 has 51311, and deeds 1 and 6 share 51312.
    deed.Title = std::to_string(51310 + id % 5 + 1);
    deed.Text = std::to_string(51300 + id % 5 + 1);
    deed.IconType = icon;
    deed.Progress = 128;
    deed.Target = 200;
    return deed;
}

// A player of whom everything can be seen.
Msg_Lobby2Client_RoleEnterResult Player() {
    Msg_Lobby2Client_RoleEnterResult player;
    // Talk() signs some of its lines with the same number, so that the chat holds lines of the
    // player himself.
    player.Guid = 77;
    player.RoleName = "追月亮的大狐狸和小水獭们";
    player.Level = 30;
    player.Score = 2050;
    // AHeldFingerTellsWhatAnAwardIs expects this very figure in the tip, so change both together.
    player.Gold = 1234567;
    player.Diamond = 98765;
    player.IconType = 1;
    player.IconId = 10;
    player.IconBgId = 2;
    player.CanRefresh = true;
    player.CurrentDailyActivity = 45;
    player.CurrentWeeklyActivity = 220;
    player.Missions = {Mission(1, 3, 51305, "Heart"), Mission(2, 2, 51304, "Medal"),
                       Mission(3, 2, 51301, "Crossed"), Mission(4, 2, 51302, "Skull"),
                       Mission(5, 4, 51303, "Crown")};
    player.Missions.back().MissionType = 1; // doesn't count for today
    player.DailyActivityAwards = {{{}, 1, 1}, {{}, 2, 2}, {{}, 3, 0}};
    player.WeeklyActivityAwards = {{{}, 11, 1}, {{}, 12, 2}, {{}, 13, 0}};
    player.LoginAwadInfo = Msg_LoginAward();
    player.LoginAwadInfo->LoginAwadId = 3;
    player.Achievements = {Deed(1, 2, "Crossed"), Deed(2, 1, "Skull"),  Deed(3, 3, "Crown"),
                           Deed(4, 1, "Medal"),   Deed(5, 1, "People"), Deed(6, 1, "Heart")};
    for (int32_t item : {30001, 30002, 40001, 40002}) {
        player.BackpackItems.emplace_back().ItemId = item;
        player.BackpackItems.back().ItemCount = 1234;
    }
    player.StarBonusInfo = Msg_StarBonusInfo();
    player.StarBonusInfo->Stars = 7;
    player.StarBonusInfo->StarBonus = {{{}, 1, 3}, {{}, 2, 2}, {{}, 3, 1}, {{}, 4, 1}};
    return player;
}

// What a supply box can hold.
void FillBox() {
    // The callers fill this after InitGameData(), and LobbyCountsTest expects exactly these five
    // cards afterwards. The odd numbers 20001, 20011 and 20015 get 2, the even ones 20014 and
    // 20016 get 1, so both values occur.
    BackpackItemManager::Records cards;
    for (int32_t card : {20001, 20011, 20014, 20015, 20016}) {
        cards.emplace_back().ItemId = card;
        cards.back().ItemBeLookOverd = card % 2 ? 2 : 1;
    }
    UserGameData::Instance().BackpackItemMgr().SetUpdateProfCardsMsg(cards);
}

// Nobody writes in colours, or without what he has written.
constexpr const char* AS_WRITTEN = "[ff0000]Out! [-]Oak";

// As many lines as the chat keeps, the first of them by its number.
void Talk(size_t first = 1) {
    std::vector<Msg_UserChatInfo> lines(50);
    for (size_t i = 0; i < lines.size(); ++i) {
        // The lines at 0, 3, 6 and so on are the player's own, for 77 is his Guid; the others come
        // from 5.
        lines[i].Guid = i % 3 ? 5 : 77;
        lines[i].LatestChatId = first + i;
        // Short lines at even places, long ones at odd places, each ending in its own number so
        // that a test can look for it. With first = 1 the line before the last is "走吧！49"; with
        // first = 38 it is "走吧！86".
        lines[i].ChatTxt =
            (i % 2 ? "Who wants to fight together? We are two and look for a third one! " : "走吧！") +
            std::to_string(first + i);
        lines[i].User = Msg_UserInfo();
        lines[i].User->Name = "追月亮的大狐狸和小水獭们";
        lines[i].User->IconType = 1;
        lines[i].User->IconId = 11;
    }
    // This replaces the numbered text of the last line, so no test can look for number 50 in the
    // first talk or 87 in the one from 38. LastLineOfChat() is compared with it.
    lines.back().ChatTxt = AS_WRITTEN;
    UserGameData::Instance().SetWorldMsg(Msg_Lobby2Client_ResponseWorldChatMsg::ResultType::SUCCESS, lines);
}

struct Case {
    const char *script, *panel, *click; // what is pressed once it is open; none
};
// Script and panel are named apart because several scripts may open one panel: both "Profile" and
// "Friend" lead to ProfileScreen. The script and the last part of the click together name the
// picture, so no two rows may agree in both.
const Case CASES[] = {
    {"Lobby", "LobbyPanel", ""},
    {"Lobby", "LobbyPanel", "Content/Mode"},
    {"Register", "RegisterPanel", ""},
    {"Profile", "ProfileScreen", ""},
    {"Profile", "ProfileScreen", "Tabs/Battles"},
    {"Profile", "ProfileScreen", "Tabs/Heads"},
    {"Profile", "ProfileScreen", "Tabs/Frames"},
    {"Profile", "ProfileScreen", "Tabs/Tags"},
    {"Friend", "ProfileScreen", ""},
    {"Tribes", "TribesScreen", ""},
    {"Tribes", "TribesScreen", "List:4"},
    {"Tribes", "TribesScreen", "Details/Tabs/Looks"},
    {"Cards", "CardsScreen", ""},
    {"Cards", "CardsScreen", "List/Cards:2"}, // has the longest figures
    {"Cards", "CardsScreen", "List/Cards:9"},
    {"Backpack", "BackpackScreen", ""},
    {"Backpack", "BackpackScreen", "Tabs/Tied"},
    {"Backpack", "BackpackScreen", "Tabs/Shop"},
    {"Words", "WordsScreen", "Wheel/Left"},
    {"BoxOpening", "BoxOpening", ""},
    {"Missions", "MissionsScreen", ""},
    {"Missions", "MissionsScreen", "Tabs/Deeds"},
    {"Mail", "MailScreen", "List/Rows:1"},
    {"Mail", "MailScreen", "List/Rows:3"},
    {"Friends", "FriendsScreen", ""},
    {"Friends", "FriendsScreen", "List/Rows:1"}, // his profile
    {"Friends", "FriendsScreen", "Tabs/Requests"},
    {"Friends", "FriendsScreen", "Tabs/Find"},
    {"Chat", "ChatScreen", ""},
    {"Match", "MatchPanel", ""},
    {"Team", "TeamScreen", ""},
    {"Season", "SeasonPanel", ""},
    {"Levels", "LevelPanel", ""},
    {"Settings", "SettingsPanel", ""},
    {"BattleResult", "BattleResultPanel", ""},
    {"Ranks", "RanksScreen", ""},
    {"Ranks", "RanksScreen", "Tabs/Ranks"},
};

// "A/B", or "A/B:2" for its child of that number, or "A/B:2/C" for a part of that.
void Click(const Case& c) {
    const std::string path = c.click;
    // "Members/Rows:2/Dismiss" is cut at the colon: "Members/Rows" is looked up from the panel,
    // std::stoi reads 2 and stops at the slash, and "Dismiss" is looked up below that child.
    // Without a colon, substr() takes the whole path.
    const size_t colon = path.find(':');
    Node* node = UITools::FindSubPathObj(c.panel, path.substr(0, colon));
    // Ends Click() alone. The calling test goes on, with the failure noted.
    ASSERT_TRUE(node) << path;
    if (colon != path.npos) {
        node = node->Child(std::stoi(path.substr(colon + 1)));
        if (const size_t part = path.find('/', colon); part != path.npos)
            node = node->Find(path.substr(part + 1));
    }
    // Calls the listener directly, with no finger, place or camera. Use Tap() of LobbyTouchTest
    // where it matters whether a touch reaches the node.
    UIEventListener::Get(node)->OnClick();
}

// The last active row counts, since inactive ones may follow it or stand between. The result is
// empty if none is active.
std::string LastLineOfChat() {
    const Node* row = nullptr;
    for (const Node* child : UITools::FindSubPathObj("ChatScreen", "Talk/Lines/Rows")->Children())
        row = child->IsActive() ? child : row;
    return row ? row->Find("Text")->GetComponent<UILabel>()->ProcessedText() : "";
}

// The scripts are updated before the screen in each frame. Tests should step through this or
// Run(), for PanelScreen::Run() alone doesn't call the scripts' Update().
void RunFrames(PanelScreen& screen, int32_t frames) {
    for (int32_t i = 0; i < frames; ++i) {
        Singleton<LuaManager>::GetInstance()->Update();
        screen.Run(1);
    }
}

// Runs one frame between two looks, since a panel may take a number of frames to load, and two
// more once it is there. A panel that is already open ends the waiting at once, so this cannot
// tell a new panel from an old one of the same path.
void Await(const char* panel, PanelScreen& screen) {
    WaitUntil([&] { return UIManager::Instance()->GetUIObjByPath(panel) != nullptr; },
              [&] { RunFrames(screen, 1); });
    RunFrames(screen, 2);
}

struct Size {
    int32_t width, height;
};
class LobbyScreensTest : public testing::TestWithParam<Size> {};

TEST_P(LobbyScreensTest, ShowWhatTheServerTellsWithinTheScreen) {
    ClientData::PrepareScripts();
    ShowLayer::Start(); // knows the models of clothes
    LuaManager& scripts = *Singleton<LuaManager>::GetInstance();
    // The manager gets a function that makes a source, not the source itself. It must have it
    // before LoadFile().
    scripts.SetSource([] { return std::make_shared<Scripts>(); });
    // Stands outside the block, so that errors written while the screen is torn down are still
    // counted by the last line of the test.
    ErrorLines errors;
    {
        PanelScreen screen(GetParam().width, GetParam().height);
        ASSERT_TRUE(scripts.LoadFile());
        UserGameData::Instance().InitGameData(Player());
        Talk();
        FillBox();
        for (int32_t language : {40, 10}) { // Chinese, English
            TextHelper::SetCurLanguage(language);
            for (const Case& c : CASES) {
                // Without a slash rfind() gives npos, and npos + 1 is 0, so the whole click is
                // taken: "List:4" makes "TribesList:4". "Details/Tabs/Looks" makes "TribesLooks",
                // and an empty click leaves the script's name alone.
                const std::string name =
                    std::string(c.script) + std::string(c.click).substr(std::string(c.click).rfind('/') + 1);
                SCOPED_TRACE(name);
                const Value script[] = {Value(std::string(c.script))};
                scripts.DispatchEventToLWithLuaTabName("SampleLobby", "Open", script);
                Await(c.panel, screen);
                // A second panel comes with this one. It is waited for so that the faults and the
                // picture include it.
                if (name == "Match")
                    Await("DoubleExpRoot", screen);
                if (*c.click)
                    Click(c);
                RunFrames(screen, 10);
                EXPECT_EQ(screen.Faults(), ""); // first: a picture takes a frame
                screen.Keep(name + (language == 10 ? "_en" : ""));
                // Bites on the chat alone; for other screens the text is compared with itself. The
                // chat's last line must come out with its colour marks as plain letters and with
                // no word missing.
                EXPECT_EQ(name == "Chat" ? LastLineOfChat() : AS_WRITTEN, AS_WRITTEN);
                // Takes the panels away before the next case. Otherwise Await() would be content
                // with the ProfileScreen of the case before, which still shows another tab.
                UIManager::Instance()->OnSceneExit();
                RunFrames(screen, 2);
            }
        }
        // The language is shared by all tests of the program, so it goes back to what the loop
        // began with.
        TextHelper::SetCurLanguage(40);
        scripts.Release();
        UserGameData::Instance().CleanUp();
    }
    EXPECT_EQ(errors.Take(), "");
}

// The lobby's screens, on which a test lays its finger.
class LobbyTouchTest : public testing::Test {
protected:
    // The errors are taken down from before the screen is made, and the screen stands before the
    // scripts are loaded. English is set because the tests compare texts such as "Carry" and
    // "Shells".
    LobbyTouchTest() {
        ClientData::PrepareScripts();
        ShowLayer::Start();
        m_Scripts.SetSource([] { return std::make_shared<Scripts>(); });
        m_Errors.emplace();
        m_Screen.emplace(1280, 720);
        // Google Test allows no ASSERT in a constructor, so a failed load is noted here and the
        // test's body still runs.
        EXPECT_TRUE(m_Scripts.LoadFile());
        UserGameData::Instance().InitGameData(Player());
        TextHelper::SetCurLanguage(10);
    }
    // The scripts are released while the screen still exists, and the errors are read after it is
    // gone, so whatever the closing writes makes the test fail too. A test that provokes an error
    // must therefore take it itself, as FiguresWearWhatTheServerTells does.
    ~LobbyTouchTest() override {
        TextHelper::SetCurLanguage(40);
        m_Scripts.Release();
        UserGameData::Instance().CleanUp();
        m_Screen.reset();
        EXPECT_EQ(m_Errors->Take(), "");
    }

    // Calls a function of the sample server by its name. It gets one string, so several values are
    // written into it with spaces between, as in "11 1 0"; "" stands for no argument.
    void Call(const char* function, const char* argument) {
        const Value arguments[] = {Value(std::string(argument))};
        m_Scripts.DispatchEventToLWithLuaTabName("SampleLobby", function, arguments);
    }
    void Run(int32_t frames) { RunFrames(*m_Screen, frames); }
    // The script that is opened and the panel that is waited for may differ on purpose:
    // Open("Levels", "SeasonPanel") expects the old panel to stay in front.
    void Open(const char* script, const char* panel) {
        Call("Open", script);
        Await(panel, *m_Screen);
        Run(10);
    }
    // Finds the node's place on the screen through the current camera. The offset is added after
    // that, so it counts in screen units and not in those of the UI. Two frames follow, so that
    // the touch is handled before the next one arrives.
    void Touch(const Node* node, TouchPhase phase, Vector2 away = {}) {
        const Vector3 place = UITouchCamera::CurrentCamera()->WorldToScreen(node->Position());
        Input::OnTouch(1, phase, Vector2{place.x, place.y} + away);
        Run(2);
    }
    // Takes four frames, two for each phase. Two taps in a row therefore lie close enough to be
    // taken for a double tap; where they are to count as two, tests run some frames between them.
    void Tap(const Node* node) {
        Touch(node, TouchPhase::BEGAN);
        Touch(node, TouchPhase::ENDED);
    }

    LuaManager& m_Scripts = *Singleton<LuaManager>::GetInstance();
    // Optional, so that the constructor can choose when each begins, and the destructor can end
    // the screen while the errors are still being taken down.
    std::optional<ErrorLines> m_Errors;
    std::optional<PanelScreen> m_Screen;
};

TEST_F(LobbyTouchTest, NobodyBuysTwiceWhileTheLobbyIsSlow) {
    Open("Backpack", "BackpackScreen");
    Tap(UITools::FindSubPathObj("BackpackScreen", "Tabs/Shop"));
    const Node* buy = UITools::FindSubPathObj("BackpackScreen", "Details/Do");
    const auto isFree = [&] { return buy->GetComponent<UIButton>()->IsClickable(); };
    // From here on the server keeps its answers until AnswerOnce or AnswerAll is called, which
    // lets a test look at the time between a question and its answer.
    Call("HoldAnswers", "");
    Tap(buy);
    Tap(buy);
    Run(20);
    EXPECT_FALSE(isFree());
    EXPECT_TRUE(buy->Find("Turning")->IsActive());
    m_Screen->Keep("Waiting");
    Tap(UITools::FindSubPathObj("BackpackScreen", "Tabs/Bag")); // the tabs still live
    EXPECT_FALSE(isFree());
    Tap(UITools::FindSubPathObj("BackpackScreen", "Tabs/Shop"));
    // Going to another tab and back must not have freed the button. After three taps in all, one
    // answer has to be enough to free it and to stop the turning.
    Tap(buy);
    Call("AnswerOnce", "LuaMsg_Client2Lobby_BuySupplyBox_Request");
    Run(2);
    EXPECT_TRUE(isFree());
    EXPECT_FALSE(buy->Find("Turning")->IsActive());
}

TEST_F(LobbyTouchTest, WhoTapsOnPaysOnceWhenTheAnswerGetsLost) {
    Open("Backpack", "BackpackScreen");
    Tap(UITools::FindSubPathObj("BackpackScreen", "Tabs/Shop"));
    const Node* buy = UITools::FindSubPathObj("BackpackScreen", "Details/Do");
    Call("HoldAnswers", "");
    Tap(buy);
    // The same question is expected asked here and not asked a few lines below. Both can hold only
    // because each check looks at what has come since the one before.
    Call("ExpectAsked", "BuySupplyBox_Request");
    Call("ShakeHands", "");
    Run(60); // a slow line
    // Of the four taps on this button only the first and the last may send anything. This one
    // falls after the greeting of a new connection but before the sign-in, the next one right
    // after the sign-in.
    Tap(buy);
    Call("ExpectNotAsked", "BuySupplyBox_Request");
    Call("SignIn", "");
    Tap(buy);
    Call("ExpectNotAsked", "BuySupplyBox_Request");
    Run(60); // he has read it
    Tap(buy);
    Call("ExpectAsked", "BuySupplyBox_Request");
}

// What the last connection was asked will never be answered.
TEST_F(LobbyTouchTest, OpenScreensAskAgainOverANewConnection) {
    const struct {
        const char *script, *panel, *question;
    } cases[] = {
        {"Profile", "ProfileScreen", "GetPlayerInfo_Request"},
        {"Ranks", "RanksScreen", "RequestRankList"},
        {"Tribes", "TribesScreen", "GetOwnTribeList_Request"},
        {"Cards", "CardsScreen", "GetCardGroup_Request"},
        {"Words", "WordsScreen", "GetCommunicationList_Request"},
        {"Mail", "MailScreen", "RequestUserMailList"},
        {"Friends", "FriendsScreen", "RequestFriendList"},
        {"Team", "TeamScreen", "GetTeamFriendList_Request"},
        {"Backpack", "BackpackScreen", "GetTimeBoxInfo_Request"},
    };
    Open("Lobby", "LobbyPanel");
    for (const auto& each : cases) {
        SCOPED_TRACE(each.script);
        // First the connection is renewed while the panel is still on its way, then when it is
        // open. Each pass expects the question twice: once for the opening, and once more after
        // SignIn.
        for (const bool isLoading : {true, false}) {
            Call("Open", each.script);
            if (!isLoading)
                Await(each.panel, *m_Screen);
            Call("ExpectAsked", each.question);
            Call("SignIn", "");
            Run(2);
            Call("ExpectAsked", each.question);
        }
        // Closes the screen so that the next one opens over the lobby, and not over this one.
        Tap(UITools::FindSubPathObj(each.panel, "Back"));
    }
}

TEST_F(LobbyTouchTest, AChoiceShowsOnceTheServerHasAgreed) {
    Open("Cards", "CardsScreen");
    Tap(UITools::FindSubPathObj("CardsScreen", "List/Cards")->Child(1)); // one that he doesn't carry
    const Node* carry = UITools::FindSubPathObj("CardsScreen", "Details/Carry");
    const auto text = [&] { return carry->Find("Text")->GetComponent<UILabel>()->GetText(); };
    EXPECT_EQ(text(), "Carry");
    Call("HoldAnswers", "");
    Tap(carry);
    Run(20);
    // Twenty frames after the tap the label must still say what holds on the server. Only the
    // turning sign tells that something is under way; the answer alone changes the text to
    // "Carried".
    EXPECT_EQ(text(), "Carry");
    EXPECT_TRUE(carry->Find("Turning")->IsActive());
    Call("AnswerOnce", "LuaMsg_Client2Lobby_SetCardGroupInfo_Request");
    Run(2);
    EXPECT_EQ(text(), "Carried");
    EXPECT_FALSE(carry->Find("Turning")->IsActive());
}

TEST_F(LobbyTouchTest, HeReadsHisNewNameAsOthersDo) {
    Open("Profile", "ProfileScreen");
    auto* name = UITools::FindSubPathObj("ProfileScreen", "Who/Rename")->GetComponent<UIInput>();
    // Spaces at both ends are dropped and each run of them inside becomes one, so " Ash   Tree "
    // has to end as "Ash Tree", both in the field and in the account's data.
    name->SetValue(" Ash   Tree ");
    name->m_OnSubmit();
    Call("Say", "ResponseRename");
    EXPECT_EQ(name->Value(), "Ash Tree");
    EXPECT_EQ(UserAccountData::UserName(), "Ash Tree");

    name->SetValue("Taken");
    name->m_OnSubmit();
    // The tap puts him back into the field, so the refusal finds him writing and must leave his
    // text alone. Only when he touches something else does the refused name have to go.
    Tap(name->GetNode()); // before he is refused
    Call("Refuse", "ResponseRename");
    Run(2);
    EXPECT_EQ(name->Value(), "Taken"); // he may be about to change it
    Tap(UITools::FindSubPathObj("ProfileScreen", "Deeds/Chart"));
    EXPECT_NE(name->Value(), "Taken");
}

// Most people never press the return key of a phone's keyboard.
TEST_F(LobbyTouchTest, WhatHeWroteIsToldHoweverHeLeftTheField) {
    // Looks the node up at each call. The screen may be closed and opened again between two ways,
    // so a pointer kept from an earlier one might no longer hold.
    const auto part = [](const char* path) { return UITools::FindSubPathObj("ProfileScreen", path); };
    // std::function gives lambdas of different types one type. The string names the way in the
    // trace, as the failing line would be the same for all of them.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"return", [] { Input::OnKey(KeyCode::RETURN, true); }},
        {"a touch elsewhere", [&] { Tap(part("Deeds/Chart")); }},
        {"another page", [&] { Tap(part("Tabs/Battles")); }},
        {"the other field", [&] { Tap(part("Who/Rename")); }},
        {"the keyboard is closed", [] { Input::SetTyping(false); }},
        {"the phone's back key", [] { Input::OnKey(KeyCode::ESCAPE, true); }},
        {"the phone rings", [] { Engine::SetPaused(true); }},
        {"back to the camp", [&] { Tap(part("Back")); }},
        {"a battle", [] { UIManager::Instance()->OnSceneExit(); }},
    };
    for (const auto& [name, leave] : ways) {
        SCOPED_TRACE(name);
        Open("Profile", "ProfileScreen");
        auto* field = part("Who/Introduce")->GetComponent<UIInput>();
        Tap(field->GetNode());
        // Puts the cursor behind what the field already holds, so that the letters are added at
        // the end, as EndsWith expects.
        Input::OnKey(KeyCode::END, true);
        Input::OnText("Hm");
        Run(2);
        // A new sign-in in the midst of writing must neither empty the field nor end the typing:
        // "Hm" before it and "!" after it have to join into "Hm!".
        Call("SignIn", ""); // his line was lost meanwhile
        Run(2);
        Input::OnText("!");
        Run(2);
        // Read before he leaves, because some ways close the screen and the field with it.
        const std::string written = field->Value();
        EXPECT_THAT(written, testing::EndsWith("Hm!"));
        Call("ExpectNotAsked", "ChangeSlefIntroduction_Request");
        leave();
        // Done after every way, so that a pause or an input begun by one of them doesn't last into
        // the next.
        Engine::SetPaused(false);
        Input::Release();
        Run(2);
        Call("ExpectAsked", ("ChangeSlefIntroduction_Request ChangeIntro " + written).c_str());
    }
}

TEST_F(LobbyTouchTest, WhatIsWrittenForAFriendWaitsForHimAlone) {
    // The text is what the field must hold when the friend is first chosen: nothing in the first
    // round, and in the second what was left there before the screen was closed.
    for (const char* text : {"", "Secret"}) { // also when he comes back to it
        Open("Chat", "ChatScreen");
        const Node* people = UITools::FindSubPathObj("ChatScreen", "List/Rows");
        auto* field = UITools::FindSubPathObj("ChatScreen", "Talk/Words")->GetComponent<UIInput>();
        Tap(people->Child(2));
        EXPECT_EQ(field->Value(), text);
        Tap(field->GetNode());
        // Written in the first round only. In the second, "Secret" must come from what was kept,
        // or the checks below fail.
        if (!*text)
            Input::OnText("Secret");
        Run(2);
        Tap(people->Child(1)); // everybody
        EXPECT_EQ(field->Value(), "");
        Tap(people->Child(2));
        EXPECT_EQ(field->Value(), "Secret");
        Tap(UITools::FindSubPathObj("ChatScreen", "Back"));
        Run(20);
    }
}

TEST_F(LobbyTouchTest, OfChoicesWhileTheLobbyIsSlowTheLastOneHolds) {
    Open("Cards", "CardsScreen");
    const Node* cards = UITools::FindSubPathObj("CardsScreen", "List/Cards");
    const auto isCarried = [&](size_t weapon) { return cards->Child(weapon)->Find("Carried")->IsActive(); };
    Call("HoldAnswers", "");
    // None of the three is answered before all have been chosen. Then 5 stays, 1 is pushed out by
    // 3, and 3 stays, just as if each had been answered in its turn.
    for (const size_t weapon : {5, 1, 3}) { // the last two exclude each other
        EXPECT_FALSE(isCarried(weapon));
        Tap(cards->Child(weapon));
        Tap(UITools::FindSubPathObj("CardsScreen", "Details/Carry"));
        Run(20);
    }
    Call("AnswerAll", "");
    Run(2);
    EXPECT_TRUE(isCarried(5));
    EXPECT_FALSE(isCarried(1));
    EXPECT_TRUE(isCarried(3));
}

// Not what is lit by the time that the server hears of it.
TEST_F(LobbyTouchTest, AChoiceIsWhatWasTouched) {
    Open("Words", "WordsScreen");
    const Node* wheel = UITools::FindSubPathObj("WordsScreen", "Wheel");
    const Node* words = UITools::FindSubPathObj("WordsScreen", "List/Words");
    Call("HoldAnswers", "");
    // Goes up by one with each place, so word 5 is for "Up" and word 6 for "Left".
    size_t word = 5;
    for (const char* place : {"Up", "Left"}) {
        Tap(wheel->Find(place));
        Tap(words->Child(word++));
        Run(20);
    }
    // Moves the light on while both questions still wait. The place that is asked for must be the
    // one that was lit when the word was touched.
    Tap(wheel->Find("Right"));
    Call("AnswerAll", "");
    Call("ExpectAsked", "SetCommunicationList_Request CardIndex 2");
}

// When a line has rested, both words come at once.
TEST_F(LobbyTouchTest, WhatEndsWhileItsScreenIsLoadedNeverOpens) {
    Open("Lobby", "LobbyPanel");
    Call("Open", "Team");
    Call("Say", "DeleteTeam_Response");
    // Thirty frames leave a panel time to finish loading, so that its absence means it was dropped
    // and is not merely late.
    Run(30);
    EXPECT_EQ(UIManager::Instance()->GetUIObjByPath("TeamScreen"), nullptr);
    Call("Say", "StartTeamMatch_Response");
    Call("Say", "CancelMatchResult");
    Run(30);
    EXPECT_EQ(UIManager::Instance()->GetUIObjByPath("MatchPanel"), nullptr);
    // The counterpart: the same start followed by a result does bring the panel. Without it the
    // checks above would also pass if no match could open anything.
    Call("Say", "StartTeamMatch_Response");
    Call("Say", "MatchResult");
    Await("MatchPanel", *m_Screen);
    EXPECT_TRUE(UITools::FindSubPathObj("MatchPanel", "Found")->IsActive());
}

TEST_F(LobbyTouchTest, AGuideThatIsOverBeforeItsPanelComesShowsNothing) {
    Call("BreakOffGuide", "");
    Run(30);
    EXPECT_EQ(UIManager::Instance()->GetUIObjByPath("GuidePanel"), nullptr);
    // One guide is broken off and another begun before the panel has come. The panel now has a
    // reason to open, but it may show only what belongs to the second: the mask, not the bars.
    Call("BreakOffGuide", "");
    Call("Guide", "");
    Await("GuidePanel", *m_Screen);
    EXPECT_FALSE(UITools::FindSubPathObj("GuidePanel", "Bars")->IsActive());
    EXPECT_TRUE(UITools::FindSubPathObj("GuidePanel", "Mask")->IsActive());
}

TEST_F(LobbyTouchTest, EachButtonAsksForWhatItSays) {
    // The tab is clicked first and brings up the card, item or page that the button then acts on.
    // What is asked is named by the message with one of its fields and the value, so the right
    // message about the wrong thing fails too.
    const struct {
        Case button;
        const char *tab, *asked;
        bool isConfirmed = false; // by the player, before anything is asked
    } cases[] = {
        {{"Cards", "CardsScreen", "Details/Carry"}, "", "SetCardGroupInfo_Request GroupIndex 0"},
        {{"Cards", "CardsScreen", "Details/AddCopies"}, "List/Cards:2", "SynthesisCard_Request CardId 2"},
        {{"Cards", "CardsScreen", "Details/Rise"}, "List/Cards:4", "LevelUpCard_Request CardId 11"},
        {{"Team", "TeamScreen", "Members/Rows:2/Dismiss"}, "", "TeamStateChange_Request ChangePlayerGuid 2"},
        {{"Backpack", "BackpackScreen", "Details/Do"}, "Tabs/Shop", "BuySupplyBox_Request ShopItemId 1"},
        {{"Backpack", "BackpackScreen", "Details/Do"},
         "List/Items:2", // for crystals
         "BuySupplyBox_Request ShopItemId 2",
         true},
        {{"Backpack", "BackpackScreen", "Details/Do"},
         "Tabs/Tied",
         "SetTimeBoxInfo_Request State 2", // cuts the knots, for crystals
         true},
        {{"Backpack", "BackpackScreen", "Details/Sell"}, "Tabs/Bag", "RequestSellItem ItemCount 1", true},
    };
    UserGameData::Instance().CardFragment = 100;
    for (const auto& each : cases) {
        SCOPED_TRACE(each.asked);
        // Rows with the same panel share one open screen, so the tab and the choice of one row
        // last into the next. Mind this when you reorder them.
        if (!UIManager::Instance()->GetUIObjByPath(each.button.panel))
            Open(each.button.script, each.button.panel);
        if (*each.tab)
            Click({each.button.script, each.button.panel, each.tab});
        Run(20); // or it would be a double tap
        Click(each.button);
        Run(2);
        // Cuts both ways: a button marked true must ask the player first, and the others must not
        // trouble him with a question.
        EXPECT_EQ(CMessageBoxLogic::IsShown(), each.isConfirmed);
        if (CMessageBoxLogic::IsShown()) {
            // While the box is open nothing may have been sent. Only the OK button lets the
            // question go out.
            Call("ExpectNotAsked", each.asked);
            CMessageBoxLogic::Instance()->OnOkBtnClick();
            Run(2);
        }
        Call("ExpectAsked", each.asked);
    }
}

TEST_F(LobbyTouchTest, WhoImprovesACardTwiceSpendsNoShards) {
    UserGameData::Instance().CardFragment = 100;
    Open("Cards", "CardsScreen");
    Click({"Cards", "CardsScreen", "List/Cards:4"}); // it has copies for one level, and no more
    Call("LeaveCard", "11 1 0");
    const Node* improve = UITools::FindSubPathObj("CardsScreen", "Details/Rise");
    Run(20);
    Tap(improve);
    Call("ExpectAsked", "LevelUpCard_Request CardId 11");
    Run(20); // no double tap any more
    // The copies are used up by now. The button must not turn into one that makes the missing
    // copies under the same finger; that takes the other button, which then asks for 25.
    Tap(improve);
    Call("ExpectNotAsked", "SynthesisCard_Request");
    Tap(UITools::FindSubPathObj("CardsScreen", "Details/AddCopies"));
    Call("ExpectAsked", "SynthesisCard_Request SynNum 25");
}

TEST_F(LobbyTouchTest, WhatIsTooDearSaysWhatLacks) {
    // Replaces the gold that Player() gave, before the screen opens. The chosen tribe costs 2000
    // shells, so 2000 - 10 leaves the 1990 of the message.
    UserGameData::Instance().Gold = 10;
    Open("Tribes", "TribesScreen");
    Click({"Tribes", "TribesScreen", "List:3"});
    Run(2);
    Tap(UITools::FindSubPathObj("TribesScreen", "Details/Do"));
    Await("Toast", *m_Screen);
    const auto* words = UITools::FindSubPathObj("Toast", "Pill/Text")->GetComponent<UILabel>();
    EXPECT_THAT(words->GetText(), testing::HasSubstr("1990 more shells"));
    m_Screen->Keep("TooDear");
}

TEST_F(LobbyTouchTest, WhoUntiesABoxSpendsNothing) {
    Call("TieBoxes", "");
    Open("Backpack", "BackpackScreen");
    Tap(UITools::FindSubPathObj("BackpackScreen", "Tabs/Tied"));
    Run(20);
    Tap(UITools::FindSubPathObj("BackpackScreen", "Details/Do"));
    // State 1 is the way that costs nothing. The row for the same button in
    // EachButtonAsksForWhatItSays expects State 2, which is paid for with crystals.
    Call("ExpectAsked", "SetTimeBoxInfo_Request State 1");
}

TEST_F(LobbyTouchTest, WhoRefusesAnInvitationStaysWhereHeIs) {
    // Shared by all tests, so it is set back at the end.
    UserAccountData::SetIsLogin(true);
    Open("Lobby", "LobbyPanel");
    Call("Invite", "");
    Await("CMessageBoxPanel", *m_Screen);
    ASSERT_TRUE(CMessageBoxLogic::IsShown());
    CMessageBoxLogic::Instance()->OnCancelBtnClick();
    Run(2);
    Call("ExpectAsked", "AccpetInvite_Request IsAccpet false");
    UserAccountData::SetIsLogin(false);
}

TEST_F(LobbyTouchTest, OnlyWhatTheLobbyHasHeardOfIsConfirmed) {
    constexpr size_t DOUBLE_EXPERIENCE = 4; // in the bag
    Open("Backpack", "BackpackScreen");
    Tap(UITools::FindSubPathObj("BackpackScreen", "Tabs/Bag"));
    Tap(UITools::FindSubPathObj("BackpackScreen", "List/Items")->Child(DOUBLE_EXPERIENCE));
    // The lost case comes first, so that no toast of a confirmed use can still be there when its
    // absence is checked.
    for (const bool isLost : {true, false}) {
        Tap(UITools::FindSubPathObj("BackpackScreen", "Details/Do"));
        if (isLost) {
            // Stands for the greeting of a new connection. The list of items that follows it then
            // comes with that connection and says nothing about the tap before it, so no toast may
            // appear.
            const Value greeting[] = {Value(ClientLobbyCSharpMessage::Msg_ShakeHandsRet::s_Info.id)};
            m_Scripts.DispatchEventToL(CLEventDefine::UI_WaitingPanel_InMessages, greeting);
        }
        const Value shells[] = {Value(0)};
        m_Scripts.DispatchEventToL(CLEventDefine::UI_BackpackPanel_UpdateItemDataList, shells);
        // A toast that is still loading counts as well as one that is open; looking only for the
        // open one would miss a wrong toast that is merely late.
        EXPECT_EQ(UIManager::IsOpening("Toast") || UIManager::Instance()->GetUIObjByPath("Toast"), !isLost);
        if (isLost)
            Call("SignIn", "");
        Run(100); // he has read of it
    }
}

TEST_F(LobbyTouchTest, ABoxShowsItsCardsBeforeASecondTapOpensTheNext) {
    Call("Open", "BoxOpening");
    // Looked up without Await(), which would run frames and so hide a box that comes late. The
    // frames after it let the opening play, and the destructor looks for errors in it.
    EXPECT_TRUE(UITools::FindSubPathObj("BoxOpening", "Box")); // no frame later
    Run(10);
}

// After a battle there is no button that could turn.
TEST_F(LobbyTouchTest, ASlowLobbyIsWaitedForAfterABattle) {
    Open("Lobby", "LobbyPanel");
    UserAccountData::SetIsLogin(true);
    // The same pair of numbers is sent at the beginning and at the end, and only the flag differs,
    // so that the end belongs to that beginning.
    const auto tell = [this](bool isOver) {
        const Value pair[] = {Value(40), Value(1), Value(isOver)};
        m_Scripts.DispatchEventToL(CLEventDefine::UI_WaitingPanel_MessagesPair, pair);
    };
    const auto isShown = [] { return UIManager::Instance()->GetUIObjByPath("WaitingPanel") != nullptr; };
    tell(false);
    // A short wait must stay unseen: nothing shows after 100 frames. The panel may begin to load
    // only after that, and Await() covers the time it takes.
    Run(100);
    EXPECT_FALSE(isShown());
    Run(40);
    Await("WaitingPanel", *m_Screen);
    EXPECT_TRUE(isShown());
    EXPECT_EQ(m_Screen->Faults(), "");
    m_Screen->Keep("WaitingPanel");
    tell(true);
    Run(2);
    EXPECT_FALSE(isShown());
    UserAccountData::SetIsLogin(false);
}

TEST_F(LobbyTouchTest, WhoLooksForFriendsAgainFindsWhoHasComeSince) {
    Open("Friends", "FriendsScreen");
    Tap(UITools::FindSubPathObj("FriendsScreen", "Tabs/Find"));
    Tap(UITools::FindSubPathObj("FriendsScreen", "Tabs/Friends"));
    Call("HoldAnswers", "");
    // The list from the first visit must not simply be shown again. Answers have been held since
    // before this tap, so what is answered below is a question of this second visit.
    Tap(UITools::FindSubPathObj("FriendsScreen", "Tabs/Find"));
    Call("AnswerOnce", "LuaMsg_Client2Lobby_RequestSearchfriend");
}

TEST_F(LobbyTouchTest, WhoWasAskedToBeAFriendIsNotAskedTwice) {
    Open("Friends", "FriendsScreen");
    Tap(UITools::FindSubPathObj("FriendsScreen", "Tabs/Find"));
    Run(2);
    // The row at 0 is the one that the others are copied from, so the first person found stands at
    // 1.
    const Node* add = UITools::FindSubPathObj("FriendsScreen", "List/Rows")->Children().at(1)->Find("Second");
    EXPECT_TRUE(add->IsActive());
    Tap(add);
    EXPECT_FALSE(add->IsActive());
}

// Whoever of the two has said so.
TEST_F(LobbyTouchTest, WhoWasFoundIsAFriendAsSoonAsBothWantIt) {
    Open("Friends", "FriendsScreen");
    Tap(UITools::FindSubPathObj("FriendsScreen", "Tabs/Find"));
    Run(2);
    const Node* button =
        UITools::FindSubPathObj("FriendsScreen", "List/Rows")->Children().at(1)->Find("Second");
    const auto text = [&] { return button->Find("Text")->GetComponent<UILabel>()->GetText(); };
    // Read from the screen before anything is done, so that the text after the friendship has
    // ended can be compared with the one it began with.
    const std::string add = text();
    // The second round shows that the end of a friendship brings the row back to where it started,
    // so that the same button works once more.
    for (int32_t round = 0; round < 2; ++round) {
        Tap(button);
        EXPECT_FALSE(button->IsActive());
        Call("ChangeFriends", "more");
        Run(2);
        EXPECT_TRUE(button->IsActive());
        EXPECT_EQ(text(), TextHelper::GetStrDicByID(TextId::REMOVE));
        Call("ChangeFriends", "less");
        Run(2);
        EXPECT_TRUE(button->IsActive());
        EXPECT_EQ(text(), add);
    }
}

// Whose connection was lost is told it again.
TEST_F(LobbyTouchTest, AResultThatComesAgainStaysAsItIs) {
    Open("BattleResult", "BattleResultPanel");
    const Node* rows = UITools::FindSubPathObj("BattleResultPanel", "Box/Mates/Rows");
    const Node* befriend = rows->Children().at(1)->Find("Befriend");
    ASSERT_TRUE(befriend->IsActive());
    Tap(befriend);
    EXPECT_FALSE(befriend->IsActive());
    // The panel is still open, so this waits for no new one. The second result must be shown in
    // the same rows, and the button used before must not come back.
    Open("BattleResult", "BattleResultPanel");
    EXPECT_FALSE(befriend->IsActive());
}

TEST_F(LobbyTouchTest, WhoCallsForTribesCallsAgainAfterALostConnection) {
    Open("Lobby", "LobbyPanel");
    Call("Call", "");
    Await("MatchPanel", *m_Screen);
    Run(10);
    // Nothing is compared here. An error that the scripts write on the way is found by the
    // destructor.
    Call("Reconnect", "");
}

// A friend may call for both, whatever the player looks at.
TEST_F(LobbyTouchTest, WhileTribesAreCalledNoOtherScreenIsOpen) {
    Open("Lobby", "LobbyPanel");
    Open("Friends", "FriendsScreen");
    Open("Ranks", "RanksScreen");
    Call("Call", "");
    Await("MatchPanel", *m_Screen);
    Run(10);
    // Both screens that were opened above the lobby must be gone, the one in front as well as the
    // one beneath it.
    for (const char* screen : {"FriendsScreen", "RanksScreen"})
        EXPECT_EQ(UIManager::Instance()->GetUIObjByPath(screen), nullptr) << screen;
}

// Its buttons lie where his finger was on the way to.
TEST_F(LobbyTouchTest, NothingTakesThePlaceOfACall) {
    Open("Lobby", "LobbyPanel");
    // First the other screens are asked for while the call's panel is still loading, then with the
    // panel open. It isn't closed in between, so the second pass begins with the panel of the
    // first.
    for (const bool isLoading : {true, false}) {
        Call("Call", "");
        if (!isLoading)
            Await("MatchPanel", *m_Screen);
        Call("Open", "Friends");
        Call("Open", "Settings");
        Await("MatchPanel", *m_Screen);
        Run(10);
        for (const char* screen : {"FriendsScreen", "SettingsPanel"})
            EXPECT_EQ(UIManager::Instance()->GetUIObjByPath(screen), nullptr) << screen << isLoading;
    }
}

TEST_F(LobbyTouchTest, ADoubleTapClosesOneScreen) {
    RunningScene::Current().SceneId = RunningScene::LOBBY; // in battles thumbs are quicker
    Open("Lobby", "LobbyPanel");
    const Node* player = UITools::FindSubPathObj("LobbyPanel", "Content/Player");
    Open("Friends", "FriendsScreen");
    Tap(UITools::FindSubPathObj("FriendsScreen", "Back"));
    EXPECT_EQ(UIManager::Instance()->GetUIObjByPath("FriendsScreen"), nullptr);
    // Begins two frames after the finger left "Back", like the second half of a double tap, and
    // now hits the button that the closed screen had covered. It must be ignored, while the same
    // tap fifteen frames later has to work.
    Tap(player);
    Run(15);
    // Both questions are needed, since a panel that is loading can't be found by its path yet.
    EXPECT_FALSE(UIManager::IsOpening("ProfileScreen"));
    EXPECT_EQ(UIManager::Instance()->GetUIObjByPath("ProfileScreen"), nullptr);
    Tap(player);
    Await("ProfileScreen", *m_Screen);
    EXPECT_NE(UIManager::Instance()->GetUIObjByPath("ProfileScreen"), nullptr);
}

TEST_F(LobbyTouchTest, WhoCallsAnewSeesOneClock) {
    Open("Lobby", "LobbyPanel");
    Call("Call", "");
    Await("MatchPanel", *m_Screen);
    // Lets the first clock get ahead. If it went on beside the second, the two would write
    // different times into the label by turns.
    Run(40);
    Tap(UITools::FindSubPathObj("MatchPanel", "Back"));
    Call("ExpectAsked", "RequestCancelMatch");
    Call("Call", "");
    Await("MatchPanel", *m_Screen);
    const UILabel* clock =
        UITools::FindSubPathObj("MatchPanel", "Calling/Waiting/Time")->GetComponent<UILabel>();
    std::vector<std::string> times;
    for (int32_t i = 0; i < 80; ++i) {
        Run(1);
        times.push_back(clock->GetText());
    }
    // Shows that the clock moves at all, for a list of equal times would count as sorted. The
    // times are compared as text, which agrees with their order as long as the number of digits
    // stays the same.
    EXPECT_LT(times.front(), times.back());
    EXPECT_TRUE(std::ranges::is_sorted(times));
}

TEST_F(LobbyTouchTest, ABattleTellsWhomOneHasBeaten) {
    Open("Profile", "ProfileScreen");
    Tap(UITools::FindSubPathObj("ProfileScreen", "Tabs/Battles"));
    const Node* battles = UITools::FindSubPathObj("ProfileScreen", "Battles/List/Rows");
    const auto names = [&](size_t i) {
        return battles->Child(i)->Find("Names")->GetComponent<UILabel>()->GetText();
    };
    EXPECT_THAT(names(1), testing::EndsWith(" +11")); // the others have no room
    // A name beaten twice is written once with its number, so two names stand for three players.
    EXPECT_EQ(names(3), "Oak x2, Ash");               // all three of them
}

TEST_F(LobbyTouchTest, ALetterIsOpenAfterTheLastOneWasCleared) {
    Open("Mail", "MailScreen");
    Call("ClearLetter", "");
    // No frame runs after the call, so the letter must be there as soon as it returns.
    EXPECT_TRUE(UITools::FindSubPathObj("MailScreen", "Letter")->IsActive());
}

TEST_F(LobbyTouchTest, AScreenCoversAWindowThatGrows) {
    Open("Ranks", "RanksScreen");
    const auto* ground = UITools::FindSubPathObj("RanksScreen", "Ground")->GetComponent<UIWidget>();
    const int32_t width = ground->Width();
    Screen::SetSize(2560, 720);
    Run(2);
    // The height stays and the width doubles, so the ground must double too. The 2 leaves room for
    // rounding: from 1280 it would have to reach at least 2558.
    EXPECT_GE(ground->Width(), 2 * width - 2);
}

TEST_F(LobbyTouchTest, ClosedScreensHearNothing) {
    Open("Lobby", "LobbyPanel");
    // Several rounds, because a listener left behind shows only in comparison with an earlier
    // round.
    for (int32_t i = 0; i < 3; ++i) {
        Open("Friends", "FriendsScreen");
        Tap(UITools::FindSubPathObj("FriendsScreen", "Back"));
        Run(2);
        Call("ExpectSameListeners", "");
    }
}

// One that is loading, and one that he reads.
TEST_F(LobbyTouchTest, WhatABattleTakesAwayIsReadAfterIt) {
    const auto isShown = [] { return UIManager::Instance()->GetUIObjByPath("SeasonPanel") != nullptr; };
    Call("Open", "Season");
    // In the first round the scene ends while the panel is still loading, in the second while it
    // is open. Either way it must be gone during the battle and come back by itself afterwards.
    for (int32_t i = 0; i < 2; ++i) {
        Call("SetAtFire", "no");
        UIManager::Instance()->OnSceneExit();
        Run(10);
        EXPECT_FALSE(isShown());
        Call("SetAtFire", "yes");
        Await("SeasonPanel", *m_Screen);
        EXPECT_TRUE(isShown());
    }
    // Waits for the panel that is already open, because the second one has to queue behind it and
    // may come only when "Back" is pressed.
    Open("Levels", "SeasonPanel"); // waits
    EXPECT_EQ(UIManager::Instance()->GetUIObjByPath("LevelPanel"), nullptr);
    Tap(UITools::FindSubPathObj("SeasonPanel", "Back"));
    Await("LevelPanel", *m_Screen);
    EXPECT_FALSE(isShown());
}

TEST_F(LobbyTouchTest, AnotherPageBeginsAtItsTop) {
    Open("Friends", "FriendsScreen");
    const Node* list = UITools::FindSubPathObj("FriendsScreen", "List");
    const Node* first = list->Find("Rows")->Child(1); // after the one that is copied
    const auto isSeen = [&] { return list->GetComponent<UIPanel>()->IsVisible(first->Position()); };
    // Each pass checks that the page begins at its top, scrolls it away and goes to the other tab.
    // The next pass, or the check after the loop, then sees whether the change of page brought the
    // list back.
    for (const char* page : {"Tabs/Requests", "Tabs/Friends"}) {
        EXPECT_TRUE(isSeen());
        list->GetComponent<UIScrollView>()->MoveRelative({0, 500});
        EXPECT_FALSE(isSeen());
        Tap(UITools::FindSubPathObj("FriendsScreen", page));
    }
    EXPECT_TRUE(isSeen());
}

TEST_F(LobbyTouchTest, ATalkStaysWhereOneReadsItUntilOneIsBackAtItsEnd) {
    Talk();
    Open("Chat", "ChatScreen");
    const Node* talk = UITools::FindSubPathObj("ChatScreen", "Talk/Lines");
    // Joins the text and the height, in hundredths, of each line in view. Comparing two of these
    // strings catches a line that has moved as well as one that has changed.
    const auto seen = [&] {
        std::string lines;
        for (const Node* row : talk->Find("Rows")->Children())
            if (row->IsActive() && talk->GetComponent<UIPanel>()->IsVisible(row->Position()))
                lines += row->Find("Text")->GetComponent<UILabel>()->GetText() +
                         std::to_string(std::lround(row->Position().y * 100)) + "\n";
        return lines;
    };
    talk->GetComponent<UIScrollView>()->MoveRelative({0, -700});
    const std::string read = seen();
    Talk(38);
    Run(5); // the screen has heard of it
    EXPECT_EQ(seen(), read);
    talk->GetComponent<UIScrollView>()->MoveRelative({0, 700});
    // Comes from the first talk. In the second, number 49 stands at an odd place and has the long
    // text, so this proves that the old lines stood until he came back to their end.
    EXPECT_THAT(seen(), testing::HasSubstr("走吧！49"));
    // Bounded by real time and not by a number of frames. If the new lines never come, the loop
    // ends after 30 seconds and the check below reports it.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (seen().find("走吧！86") == std::string::npos && std::chrono::steady_clock::now() < end)
        Run(1);
    EXPECT_THAT(seen(), testing::HasSubstr("走吧！86"));
}

TEST_F(LobbyTouchTest, TheListOfBattlesClosesAndIsRemembered) {
    // Looks the node up anew each time, since the lobby is closed and opened again on the way.
    const auto part = [](const char* path) { return UITools::FindSubPathObj("LobbyPanel", path); };
    const auto chosen = [&] { return part("Content/Mode/Text")->GetComponent<UILabel>()->GetText(); };
    Open("Lobby", "LobbyPanel");
    Tap(part("Content/Mode"));
    Run(10); // a double tap counts once
    EXPECT_TRUE(part("Content/Modes")->IsActive());
    Touch(part("Content/Purse"), TouchPhase::BEGAN, {0, -100}); // where nothing is
    Touch(part("Content/Purse"), TouchPhase::ENDED, {0, -100});
    EXPECT_FALSE(part("Content/Modes")->IsActive());
    Run(10);
    Tap(part("Content/Mode"));
    Run(10);
    Tap(part("Content/Modes/List")->Child(3));
    EXPECT_FALSE(part("Content/Modes")->IsActive());
    const std::string mode = chosen();
    EXPECT_EQ(mode, "The setting sun");
    UIManager::Instance()->OnSceneExit();
    m_Scripts.Release(); // the client is started anew
    // The scripts begin from nothing here, so a mode kept only in one of their variables would be
    // lost and the last check would fail.
    EXPECT_TRUE(m_Scripts.LoadFile());
    Open("Lobby", "LobbyPanel");
    EXPECT_EQ(chosen(), mode);
}

TEST_F(LobbyTouchTest, WhoIsTouchedIsChosen) {
    Open("Register", "RegisterPanel");
    const auto isWoman = [] { return UITools::FindSubPathObj("RegisterPanel", "Woman/Chosen")->IsActive(); };
    // Both halves are touched, so whoever is chosen at first, one of the two taps has to change
    // it.
    Tap(UITools::FindSubPathObj("RegisterPanel", "RightHalf"));
    EXPECT_TRUE(isWoman());
    Tap(UITools::FindSubPathObj("RegisterPanel", "LeftHalf"));
    EXPECT_FALSE(isWoman());
}

// The server offers names anew over each new line.
TEST_F(LobbyTouchTest, WhoHasClearedHisNameIsOfferedNoOther) {
    const Value names[] = {Value("Free Fox"), Value("Late Fox")};
    // Offered before the panel exists, so the names are kept outside it. The last of the two is
    // the one that fills the field.
    RegisterPanel::OfferNames(Args(names));
    Open("Register", "RegisterPanel");
    auto* name = UITools::FindSubPathObj("RegisterPanel", "Name")->GetComponent<UIInput>();
    EXPECT_EQ(name->Value(), "Late Fox");
    name->SetValue("");
    RegisterPanel::OfferNames(Args(names));
    EXPECT_EQ(name->Value(), "");
    // The offer outlives the screen, so an empty one takes it back before the next test.
    RegisterPanel::OfferNames({});
}

TEST_F(LobbyTouchTest, AHeldFingerTellsWhatAnAwardIs) {
    Open("Lobby", "LobbyPanel");
    Await("CommonTip", *m_Screen);
    Open("Missions", "MissionsScreen");
    const Node* row = UITools::FindSubPathObj("MissionsScreen", "Steps/Rows")->Child(2);
    const Node* icon = row->Find("Step/Award/Icon");
    const Node* tip = UIManager::Instance()->GetUIObjByPath("CommonTip")->Find("Body");
    // A tap is down for two frames only and must not bring the tip, even some time later. Holding
    // the finger for some twenty frames does.
    Tap(icon);
    Run(20);
    EXPECT_FALSE(tip->IsActive());
    Touch(icon, TouchPhase::BEGAN);
    Run(20);
    EXPECT_TRUE(tip->IsActive());
    EXPECT_EQ(tip->Find("Name")->GetComponent<UILabel>()->GetText(), "Shells");
    EXPECT_EQ(tip->Find("Icon/Count")->GetComponent<UILabel>()->GetText(), "You have 1234567");
    EXPECT_EQ(m_Screen->Faults(), "");
    m_Screen->Keep("HeldFinger");
    Touch(icon, TouchPhase::MOVED, {0, 60}); // as if it scrolled a list
    EXPECT_FALSE(tip->IsActive());
    // Lifts the finger, so that no touch is left over when the fixture is taken down.
    Touch(icon, TouchPhase::ENDED);
}

// Members stand there in what they wear, and a figure goes back to its own clothes.
TEST_F(LobbyTouchTest, FiguresWearWhatTheServerTells) {
    Open("Team", "TeamScreen");
    const Node* rows = UITools::FindSubPathObj("TeamScreen", "Members/Rows");
    const auto head = [&](int32_t i) {
        return rows->Child(i)
            ->Find("Figure/Hip/Chest/Head/Slot")
            ->GetComponent<UITexture>()
            ->MainTexture()
            ->Name();
    };
    EXPECT_EQ(head(0), "Head"); // the one that is copied
    EXPECT_EQ(head(1), "RiverHead");
    EXPECT_EQ(head(2), "ShellHead");
    EXPECT_EQ(head(3), "TurtleHead");
    auto* skin = rows->Child(2)->Find("Figure")->GetComponent<SpineChangeSkin>();
    // Asks for two sets with no frame between them. Nothing changes until the next frame, so the
    // old head is still there below; then the first set must show, since the second has no picture
    // to replace it with.
    skin->GetInfo(11);
    skin->GetInfo(1); // has no pictures
    EXPECT_EQ(head(2), "ShellHead");
    Run(1);
    EXPECT_EQ(head(2), "WolfHead");
    skin->GetInfo(12);
    // Comes before the frame in which 12 would have been put on, so it must also drop what is
    // still waiting and leave the figure's own head.
    skin->Reset();
    Run(1);
    EXPECT_EQ(head(2), "Head");
    skin->GetInfo(11);
    Run(1);
    EXPECT_EQ(head(2), "WolfHead");
    for (const auto& [id, rows] : TableManager::GetItemShow())
        skin->GetInfo(id);
    Run(1);
    // Takes the lines away as well as reading them, so that the next check sees only the error
    // about -5, and the destructor finds none left.
    EXPECT_EQ(m_Errors->Take(), ""); // all pictures are there
    skin->GetInfo(-5);
    Run(1);
    EXPECT_THAT(m_Errors->Take(), testing::HasSubstr("tabItemShow is null, id -5"));
}

TEST_F(LobbyTouchTest, TheBagStatesWhatBoxesGive) {
    constexpr int32_t BOXES = 5000;
    const struct {
        const char* tab;
        size_t place;
        int32_t box;
    } boxes[] = {{"Tabs/Bag", 1, 30001}, {"Tabs/Bag", 2, 30002}, {"Tabs/Tied", 2, 30012}};
    const auto part = [](const char* path) { return UITools::FindSubPathObj("BackpackScreen", path); };
    for (const auto stage : {BoxOwner::NEWCOMER, BoxOwner::HAS_MASTERED_SOME, BoxOwner::HAS_ALL}) {
        const BoxOwner owner(stage);
        // The server must know what the player owns before the screen opens, for the odds depend
        // on what he still lacks.
        Call("OwnCards", owner.Cards().c_str());
        Call("KnowWords", owner.Words().c_str());
        Open("Backpack", "BackpackScreen");
        for (const auto& [tab, place, box] : boxes) {
            Tap(part(tab));
            Tap(part("List/Items")->Child(place));
            const std::string text = part("Details/Words")->GetComponent<UILabel>()->GetText();
            SCOPED_TRACE(text);
            m_Screen->Keep("Odds" + std::to_string(stage) + std::to_string(box));
            // Holds, for each kind, the percentage that came out of 5000 boxes. The percentages
            // that the text states are then subtracted, so each difference should end near 0.
            std::map<std::string, double> wrong = owner.Open(box, BOXES);
            // This sentence states no number, so it is counted as 100 percent of shards.
            if (text.ends_with("Only shards are left."))
                wrong["shards"] -= 100;
            // Finds pairs such as "25% shards". The second group has to end in a letter, so that a
            // space behind the name doesn't become part of the key.
            const std::regex odds("(\\d+)% ([a-z ]+[a-z])");
            // operator[] begins a kind that never came out at 0, so stating it leaves a negative
            // difference; a kind that came out but isn't stated keeps its positive one. Both then
            // show in the check below.
            for (std::sregex_iterator found(text.begin(), text.end(), odds), end; found != end; ++found)
                wrong[(*found)[2]] -= std::stod((*found)[1]);
            for (const auto& [part, difference] : wrong)
                EXPECT_NEAR(difference, 0, 2) << part;
        }
        Tap(part("Tabs/Shop"));
        EXPECT_EQ(part("Details/Do")->GetComponent<UIButton>()->IsClickable(), stage != BoxOwner::HAS_ALL);
        UIManager::Instance()->OnSceneExit();
        Run(2);
    }
}

// Analytics that take down what they are told, and fail.
struct Counting : Platform {
    std::string told;
    void CountEvent(const std::string& name, const SocialResult&) override {
        // Written down before the throw, so that the count is known although the service fails.
        told += name + " ";
        throw std::runtime_error("nobody there");
    }
};

TEST(LobbyCountsTest, WhatPlayersBuyAndImproveIsCountedWhateverTheServiceDoes) {
    ClientData::PrepareScripts();
    ShowLayer::Start();
    LuaManager& scripts = *Singleton<LuaManager>::GetInstance();
    scripts.SetSource([] { return std::make_shared<Scripts>(); });
    ErrorLines errors;
    // Handed to nobody: that it exists has to be enough for the game to find it.
    Counting service;
    {
        PanelScreen screen(1280, 720);
        ASSERT_TRUE(scripts.LoadFile());
        UserGameData::Instance().InitGameData(Player());
        FillBox();
        EXPECT_EQ(UserGameData::Instance().BackpackItemMgr().ProfCards().size(), 5u);
        // Forgets what may have been counted during the preparation.
        service.told.clear();
        const Value backpack[] = {Value(std::string("Backpack"))};
        scripts.DispatchEventToLWithLuaTabName("SampleLobby", "Open", backpack);
        for (const char* button : {"Tabs/Shop", "Details/Do"}) {
            Await("BackpackScreen", screen);
            ASSERT_TRUE(UITools::FindSubPathObj("BackpackScreen", button)) << button;
            Click({"Backpack", "BackpackScreen", button});
            screen.Run(3);
        }
        // std::exchange reads the string and empties it, so the check after "Buy" sees only the
        // events of that call. Exactly one purchase may be counted here.
        EXPECT_EQ(std::exchange(service.told, {}), "buy_box ");
        scripts.DispatchEventToLWithLuaTabName("SampleLobby", "Buy", {});
        // The whole string is compared, so the order and the number of the events count too.
        EXPECT_EQ(service.told, "level_up_card make_card get_new_tribe ");
        scripts.Release();
        UserGameData::Instance().CleanUp();
    }
    // The service has thrown at each event, yet none of that may have reached the error lines.
    EXPECT_EQ(errors.Take(), "");
}

// From the narrow 4:3 of 1024 by 768 to the wide 20:9 of 2400 by 1080, so that layouts are tried
// at both ends. Each size runs through the whole table in both languages.
INSTANTIATE_TEST_SUITE_P(Sizes, LobbyScreensTest,
                         testing::Values(Size{800, 480}, Size{1024, 768}, Size{1280, 720}, Size{2400, 1080}));

} // namespace
} // namespace client
