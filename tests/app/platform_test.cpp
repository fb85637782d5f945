/*
 * Checks what the client makes of its platform: social logins, the maker's service, adverts,
 * analytics, accounts, language, network and push times. The fixture is itself a Platform, whose
 * overrides answer from fields that a test sets and note requests in one text. A test calls the
 * listener or a manager, lets frames pass, then reads and clears that text with Told and the
 * script events with Take. What isn't taken stays for the next check, so the order of these calls
 * matters.
 */
#include "app/hosts/client_host.h"
#include "app/platform/ads_manager.h"
#include "app/platform/linux_platform.h"
#include "app/platform/platform_helper.h"
#include "app/platform/platform_listener.h"
#include "app/platform/push_notification.h"
#include "app/platform/statistical_manager.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "engine/engine.h"
#include "engine/render/texture.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/node.h"
#include "engine/scene/node_tree.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_network_system.h"
#include "support/error_lines.h"
#include "support/fake_clock.h"
#include "support/script_events.h"
#include "support/temp_roots.h"

#include <ctime>
#include <gmock/gmock.h>

namespace client {
namespace {

using testing::HasSubstr;

SocialResult Result(std::initializer_list<std::pair<const char*, const char*>> values) {
    SocialResult result;
    for (const auto& [key, value] : values)
        result.Add(key, value);
    return result;
}

// The console option alone leaves the synchronous log off; the static flag turns it on under the
// same host. CleanUp proves the way back and also keeps the flag from reaching later tests.
TEST(ClientHostTest, TheLobbysWishLetsBattlesWriteTheirLog) {
    ClientOptions options;
    options.isLogOnConsole = true;
    const ClientHost host(options, nullptr);
    EXPECT_FALSE(LogUtil::IsSyncLogOn());
    ServerConfigData::IsServerEnableLog = true;
    EXPECT_TRUE(LogUtil::IsSyncLogOn());
    ServerConfigData::CleanUp();
    EXPECT_FALSE(LogUtil::IsSyncLogOn());
}

// A device with all services. What it is asked is kept in a text.
class PlatformTest : public testing::Test, protected Platform {
protected:
    // The listener hosts the coroutines, so it has to exist before a test starts anything that
    // waits. The members below are built before this body runs, so m_Scripts already hears the
    // first frame.
    PlatformTest() {
        NodeTree::Clear();
        m_Listener = Node::Create("listener")->AddComponent<PlatformListener>();
        CoroutineHelper::SetHost(m_Listener);
        // Every frame now counts as half a second, however long it really takes. Pass relies on
        // the same step.
        Clock::SetFixedDelta(0.5f);
        Engine::RunFrame();
        // Throws away what the first frame told the scripts, so that a test sees nothing but its
        // own events.
        m_Scripts.Take();
    }
    // The clock, the node tree and the account are shared by the whole process, so they are reset
    // here. m_Listener hangs in that tree and must not be used afterwards.
    ~PlatformTest() override {
        Clock::SetFixedDelta(0);
        NodeTree::Clear();
        UserAccountData::CleanUp();
    }

    bool HasSocialService() const override { return m_HasSocialService; }
    // As everybody is authorized already, a login goes straight on to GetUserInfo: the tests
    // expect "info", not "authorize".
    bool IsAuthorized(SocialPlatform) const override { return true; }
    SocialResult GetAuthInfo(SocialPlatform) const override { return m_AuthInfo; }
    void Authorize(SocialPlatform platform) override { Tell("authorize", int32_t(platform)); }
    void GetUserInfo(SocialPlatform platform) override { Tell("info", int32_t(platform)); }
    void CancelAuthorize(SocialPlatform platform) override { Tell("cancel", int32_t(platform)); }
    int32_t ShowShareMenu(const ShareContent&) override { return 7; }
    bool IsAdReady() const override { return m_IsAdReady; }
    void ShowAd(const std::string& placement) override { m_Told += placement + " "; }
    // Keeps the function's name but not its argument, and gives whatever the test has put into
    // m_Answer.
    std::string CallService(const std::string& function, const std::string&) override {
        m_Told += function + " ";
        return m_Answer;
    }
    // Writes one event as "name,key=value,key=value " in the order of the attributes. The closing
    // space parts it from the next event.
    void CountEvent(const std::string& name, const SocialResult& attributes) override {
        m_Told += name;
        for (const auto& [key, value] : attributes)
            m_Told += "," + key + "=" + value;
        m_Told += " ";
    }
    void Tell(const char* what, int32_t value) { m_Told += what + std::to_string(value) + " "; }
    // Leaves m_Told empty, so two calls in a row give the text and then "".
    std::string Told() { return std::exchange(m_Told, {}); }
    // Runs one frame for each half second begun: Pass(2) runs four, Pass(0.5f) one. The step has
    // to equal the fixed delta of the constructor, or the waits no longer last what they say.
    static void Pass(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.5f)
            Engine::RunFrame();
    }

    TempRoots m_Roots;
    ErrorLines m_Errors;
    ScriptEvents m_Scripts;
    PlatformListener* m_Listener;
    bool m_HasSocialService = true, m_IsAdReady = true;
    SocialResult m_AuthInfo;
    std::string m_Answer;

private:
    std::string m_Told;
};

TEST_F(PlatformTest, ASocialLoginBringsTheAccount) {
    // Each service spreads the account differently over the two answers, the authorization and the
    // user's info. WE_CHAT brings all in the first, GOOGLE_PLUS all in the second, QQ and FACEBOOK
    // a part in each. FACEBOOK has both ids, and "uid" 7 wins over "userID" 8. WE_CHAT's icon
    // address ends in the size: the small icon swaps /0 for /132, the big one keeps /0. The others
    // use one address for both.
    const struct {
        SocialPlatform platform;
        SocialResult user, result;
        const char *id, *name, *icon, *bigIcon;
    } cases[] = {
        {SocialPlatform::WE_CHAT,
         Result({{"userID", "5"}, {"nickname", "Oak"}, {"icon", "http://a/0"}}),
         {},
         "5",
         "Oak",
         "http://a/132",
         "http://a/0"},
        {SocialPlatform::QQ, Result({{"userID", "6"}}),
         Result({{"figureurl_qq_2", "q"}, {"nickname", "Fir"}}), "6", "Fir", "q", "q"},
        {SocialPlatform::FACEBOOK, Result({{"uid", "7"}, {"userID", "8"}, {"userName", "Elm"}}),
         Result({{"icon", "f"}}), "7", "Elm", "f", "f"},
        {SocialPlatform::GOOGLE_PLUS,
         {},
         Result({{"id", "9"}, {"DisplayName", "Ash"}, {"image", "g"}}),
         "9",
         "Ash",
         "g",
         "g"},
    };
    for (const auto& each : cases) {
        m_AuthInfo = each.user;
        m_Listener->Authorize(each.platform, false);
        EXPECT_EQ(Told(), "info" + std::to_string(int32_t(each.platform)) + " ");
        // The test plays the service here and hands over its answer; the scripts hear of the login
        // within the next four frames.
        m_Listener->GetUserInfoResultHandler(SocialState::SUCCESS, each.platform, each.result);
        Pass(2);
        EXPECT_EQ(m_Scripts.Take(), "UI_SDK_Login_Over(True) ");
        EXPECT_EQ(UserAccountData::SdkOID(), each.id);
        EXPECT_EQ(UserAccountData::SDKName(), each.name);
        EXPECT_EQ(UserAccountData::SocialIconUrl(), each.icon);
        EXPECT_EQ(UserAccountData::SocialBigIconUrl(), each.bigIcon);
        // Ends this login before the next row begins. The events it causes aren't checked, merely
        // cleared away below.
        m_Listener->CancelAuthorize();
        EXPECT_EQ(Told(), "cancel" + std::to_string(int32_t(each.platform)) + " ");
        m_Scripts.Take();
    }
    // The login was cancelled in the loop already, so a second cancel neither asks the platform
    // nor tells the scripts anything.
    m_Listener->CancelAuthorize();
    EXPECT_EQ(Told() + m_Scripts.Take(), "");
    // The 9 is the id from the last row, which outlasts the cancel.
    EXPECT_EQ(PlatformHelper::GetUniqueAccount(LoginType::QQ), "3_9");
}

TEST_F(PlatformTest, ASocialLoginAlwaysEnds) {
    m_Listener->Authorize(SocialPlatform::QQ, false);
    // No answer comes. After 14 seconds the login still waits, after 16 it has failed, so the
    // limit lies between the two.
    Pass(14);
    EXPECT_EQ(m_Scripts.Take(), "");
    Pass(2);
    EXPECT_EQ(m_Scripts.Take(), "UI_SDK_Login_Over(False) ");
    m_Listener->GetUserInfoResultHandler(SocialState::SUCCESS, SocialPlatform::QQ, Result({{"userID", "5"}}));
    Pass(2);
    EXPECT_EQ(m_Scripts.Take(), ""); // too late

    // Drops the requests of the QQ login, or the first round below would find them before "info22
    // ".
    Told();
    m_Listener->Authorize(SocialPlatform::WE_CHAT, false);
    // A success without an id makes the listener ask again. The first request comes from
    // Authorize, two more follow empty answers, and the third empty answer ends the login. Three
    // rounds take 6 seconds, well under the limit above, so it is the number of attempts that ends
    // it.
    for (int32_t i = 0; i < 3; ++i) {
        EXPECT_EQ(Told(), "info22 ");
        m_Listener->GetUserInfoResultHandler(SocialState::SUCCESS, SocialPlatform::WE_CHAT, {});
        Pass(2);
    }
    EXPECT_EQ(m_Scripts.Take(), "UI_SDK_Login_Over(False) ");

    // Without a social service nothing has to be waited for: the failed login and the failed share
    // are both told before the calls return, with no frame in between.
    m_HasSocialService = false;
    m_Listener->Authorize(SocialPlatform::QQ, true);
    EXPECT_EQ(m_Scripts.Take(), "UI_SDK_Login_Over(False) ");
    int32_t shared = -1;
    m_Listener->ShareScreenshot(1, 2, 3, [&shared](int32_t state) { shared = state; });
    EXPECT_EQ(shared, int32_t(SocialState::FAIL));
}

TEST_F(PlatformTest, TheMakersServiceCallsBack) {
    // The call comes as JSON whose "json" field is a text that holds JSON again, hence the escaped
    // quotes further down. A failed like tells the scripts PlayerLike too.
    m_Listener->OnAndroidCallBack(R"({"func": "onLikeFailed", "json": ""})");
    EXPECT_EQ(m_Scripts.Take(), "PlayerLike ");
    m_Listener->OnAndroidCallBack(
        R"({"func": "onUserLogin", "json": "{\"code\": 1, \"accessToken\": \"a\"}"})");
    EXPECT_EQ(m_Errors.Take(), "SDK Login failed.\n");
    // Code 0 is a success: the token becomes the account's ValidateInfo and the login type turns
    // to SDK. Code 1 above left an error line instead.
    m_Listener->OnAndroidCallBack(
        R"({"func": "onUserLogin", "json": "{\"code\": 0, \"accessToken\": \"b\"}"})");
    EXPECT_EQ(UserAccountData::ValidateInfo(), "b");
    EXPECT_EQ(LobbyNetworkSystem::Instance().GetLoginType(), LoginType::SDK);
    // Three ways to be incomplete: no JSON at all, no function named, and a login whose inner text
    // lacks its fields. Each has to throw rather than pass for a login.
    for (const char* text : {"", "{}", R"({"func": "onUserLogin", "json": "{}"})"})
        EXPECT_ANY_THROW(m_Listener->OnAndroidCallBack(text));

    using enum PlatformHelper::NetworkState;
    // The first row spells out std::pair and so fixes the type for the rows that are bare braces.
    // An answer without a state of its own, such as 7, becomes STATE_UNKNOWN.
    for (const auto& [answer, state] : {std::pair("-1", NOTCONNECT),
                                        {"1", STATE_WIFI},
                                        {"2", STATE_3G},
                                        {"3", STATE_2G},
                                        {"7", STATE_UNKNOWN}}) {
        m_Answer = answer;
        EXPECT_EQ(PlatformHelper::GetDeviceNetworkState(), state) << answer;
    }
}

TEST_F(PlatformTest, AdvertsAreRewardedOnce) {
    AdsManager& ads = AdsManager::Instance();
    // The game data is a singleton that the fixture doesn't reset, so the test sets both counts
    // itself: 4 of 5 leaves room for one more advert.
    UserGameData::Instance().SeeAdMaxCount = 5;
    UserGameData::Instance().TodaySeeAdCount = 4;
    ads.ShowAd();
    Pass(0.5f);
    EXPECT_EQ(Told(), "rewardedVideo ");
    EXPECT_EQ(m_Scripts.Take(), "UI_Update_Ad_Button ");
    EXPECT_EQ(UserGameData::Instance().TodaySeeAdCount, 5);
    // The last argument is the day's count and replaces the client's own: 5 becomes 3.
    ads.HandleGetAdReward(false, 30, 3);
    EXPECT_EQ(m_Scripts.Take(), "UI_Ads_Over(29142,0) ");
    EXPECT_EQ(UserGameData::Instance().TodaySeeAdCount, 3);
    // With 3 of 5 seen the limit can't be the reason; what ends this one is that no advert is
    // ready.
    m_IsAdReady = false;
    ads.ShowAd();
    Pass(0.5f);
    EXPECT_EQ(m_Scripts.Take(), "UI_Ads_Over(29143,0,True) ");
}

TEST_F(PlatformTest, AnalyticsGetTextsOnly) {
    StatisticalManager& statistics = StatisticalManager::Instance();
    statistics.GetNewTribe(7, true, 3, 500);
    EXPECT_EQ(Told(), "get_new_tribe,tribe_id=7,is_buy=True,price_type=3,price=500 ");
    // The duration is given in milliseconds and isn't cut down to whole seconds: 59999 shows as
    // 01:00, not 00:59.
    statistics.BattleOver(2, 3, 59999);
    statistics.BattleOver(1, 3, 0);
    EXPECT_EQ(Told(), "battle_over,rank=2,type=3,duration=01:00 battle_over,rank=1,type=3,duration=00:00 ");
    // Twelve items go in, with ids 10 to 120. They are numbered from one, so id 80 is item_8, and
    // the text ends at item_9: the ids 100, 110 and 120 don't follow.
    OrderedMap<int32_t, int32_t> box;
    for (int32_t i = 1; i <= 12; ++i)
        box.Add(i * 10, 1);
    statistics.OpenBox(box);
    EXPECT_THAT(Told(), testing::EndsWith("item_8=80,item_9=90 "));
}

TEST_F(PlatformTest, TheAccountStaysWhereverTheGameLies) {
    // Asks anew on every call, so that it sees the folders set in between.
    const auto account = [] { return PlatformHelper::GetUniqueAccount(LoginType::DIRECT); };
    const auto moveTo = [](const char* folder) {
        FileRoots roots = FileHelper::Roots();
        roots.dataPath = folder;
        FileHelper::SetRoots(roots);
    };
    // The preferences lie in this folder, so another folder means a player with another memory.
    const auto beAnotherPlayer = [](const std::string& folder) {
        FileRoots roots = FileHelper::Roots();
        roots.persistentDataPath = folder;
        FileHelper::SetRoots(roots);
    };
    moveTo("/games/first");
    const std::string newcomer = account();
    moveTo("/games/second");
    EXPECT_EQ(account(), newcomer);

    beAnotherPlayer(m_Roots.Folder() + "/former"); // who signed in with an older client
    FileHelper::WriteFileBytes(FileHelper::Roots().persistentDataPath + "/Preferences.txt",
                               "text\tkeyDeviceId\t0123\n");
    // The preferences hold a device id but no last account. The account is then put together from
    // the id, the data path and "/assets". It is remembered as well, for the move to /games/third
    // doesn't change it.
    EXPECT_EQ(account(), "0123/games/second/assets");
    moveTo("/games/third");
    EXPECT_EQ(account(), "0123/games/second/assets");

    beAnotherPlayer(m_Roots.Folder() + "/moved"); // and took the game elsewhere since
    FileHelper::WriteFileBytes(FileHelper::Roots().persistentDataPath + "/Preferences.txt",
                               "text\tkeyDeviceId\t45\ntext\tkeyLastAccount\t45/games/old/assets\n");
    // A remembered account wins over the folder of today: /games/old stays although the game lies
    // in /games/third.
    EXPECT_EQ(account(), "45/games/old/assets");
}

TEST(LinuxPlatformTest, AModemIsNoLocalNetwork) {
    TempRoots roots;
    // The folder stands in for the root of the file system, so the platform reads the route tables
    // written below and not those of the machine.
    const LinuxPlatform platform(nullptr, roots.Folder());
    // The IPv4 table begins with a line of headings, the IPv6 table has none. Thirty-two zeros are
    // the IPv6 address of the default route, as 00000000 is for IPv4.
    const std::string header = "Iface\tDestination\n", ipv6(32, '0');
    const auto goBy = [&](const std::string& route, const std::string& route6) {
        FileHelper::WriteFileBytes(roots.Folder() + "/proc/net/route", header + route);
        FileHelper::WriteFileBytes(roots.Folder() + "/proc/net/ipv6_route", route6);
        return platform.InternetReachability();
    };
    using enum Platform::Reachability;
    // The name of the interface behind the default route decides: rmnet0 is the carrier's, wlan0 a
    // local network.
    EXPECT_EQ(goBy("rmnet0\t00000000\n", ""), CARRIER);
    EXPECT_EQ(goBy("wlan0\t00000000\n", ""), LOCAL_NETWORK);
    // No IPv4 route at all, so the answer has to come from the IPv6 table, where the interface
    // stands last in the line.
    EXPECT_EQ(goBy("", ipv6 + " 00 " + ipv6 + " 00 " + ipv6 + " 0 0 0 0 wlan0\n"), LOCAL_NETWORK);
    // Nothing in the folder describes a battery, and the level is then 1.
    EXPECT_EQ(platform.BatteryLevel(), 1);
}

TEST(LinuxPlatformTest, KnowsWhatItsUserSpeaks) {
    const std::array names{"LC_ALL", "LC_MESSAGES", "LANG"};
    // Copies, because setenv may invalidate what getenv returned. An empty optional means the
    // variable wasn't set, which differs from set but empty.
    std::array<std::optional<std::string>, 3> before;
    for (size_t i = 0; i < names.size(); ++i)
        if (const char* value = std::getenv(names[i]))
            before[i] = value;
    TempRoots roots; // where nobody has chosen a language
    const LinuxPlatform platform(nullptr);
    ClientHost host({}, nullptr);
    constexpr int32_t CHINESE = 40, ENGLISH = 10;
    // The first variable that isn't empty decides, in the order of names. In the third row that is
    // C.UTF-8, which names no language, so zh_CN behind it doesn't count and the game falls back
    // to English.
    const struct {
        std::array<const char*, 3> values;
        const char* language; // empty: he hasn't said
        int32_t game;
    } cases[] = {{{"", "", "en_GB.UTF-8"}, "en_GB.UTF-8", ENGLISH},
                 {{"", "zh_CN", "en_GB"}, "zh_CN", CHINESE},
                 {{"C.UTF-8", "zh_CN", "en_GB"}, "", ENGLISH},
                 {{"", "", ""}, "", ENGLISH}};
    for (const auto& each : cases) {
        for (size_t i = 0; i < names.size(); ++i)
            setenv(names[i], each.values[i], 1);
        // CHINESE is passed for every row, yet the environment decides: three of the four rows end
        // in English.
        host.SetLanguage(CHINESE);
        EXPECT_EQ(platform.Language(), each.language);
        EXPECT_EQ(TextHelper::CurLanguage(), each.game) << each.language;
    }
    TextHelper::SetCurLanguage(0);
    // Puts back what was there, and removes what wasn't, so that later tests see the old
    // environment.
    for (size_t i = 0; i < names.size(); ++i)
        before[i] ? setenv(names[i], before[i]->c_str(), 1) : unsetenv(names[i]);
}

TEST(PushNotificationTest, FindsTheFirstTimeThatIsStillToCome) {
    FakeClock clock;
    // tm_year counts from 1900 and tm_mon from 0, so this is 23 December 2026, 22:00. With
    // tm_isdst at -1 mktime finds out about summer time itself.
    std::tm now{};
    now.tm_year = 126, now.tm_mon = 11, now.tm_mday = 23, now.tm_hour = 22, now.tm_isdst = -1; // a Wednesday
    clock.milliseconds = int64_t{mktime(&now)} * 1000;
    // The digits are read from the right: minutes, hours, then the day. Type 0 is a single date:
    // 12251830 is 25 December, 18:30, and 12231830 is over. Type 1 is daily: 2130 has passed
    // today, so it is the 24th. Type 2 is weekly with the weekday in front, 0 for Sunday: 32130
    // was this Wednesday, so the 30th, and 1000 is Sunday the 27th. Type 3 gives no time.
    const struct {
        int32_t date, repeatType, day, hour; // day 0: none
    } cases[] = {{12251830, 0, 25, 18}, {12231830, 0, 0, 0}, {2130, 1, 24, 21}, {2230, 1, 23, 22},
                 {32130, 2, 30, 21},    {32230, 2, 23, 22},  {1000, 2, 27, 10}, {1000, 3, 0, 0}};
    for (const auto& each : cases) {
        const auto first = PushNotification::FirstTime(each.date, each.repeatType);
        // FirstTime gives nothing when no time is left; day 0 stands for that, as no real date has
        // it.
        EXPECT_EQ(first ? first->day : 0, each.day) << each.date;
        EXPECT_EQ(first ? first->hour : 0, each.hour) << each.date;
    }
}

} // namespace
} // namespace client
