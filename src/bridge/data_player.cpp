/*
 * Turns the player's data into functions that scripts call under "Game.Lua.LuaDataUtil". Plain
 * fields of the shared UserGameData instance are bound by member pointer, through the templates
 * AsText and Told here or through OfPlayer. Free functions stand where a call has to do more than
 * touch one field: tell the statistics, send a message to the lobby, or work out a time.
 * ExposePlayerData gathers all of it in one table and registers that, and nothing else here is
 * reachable from outside.
 */
#include "bridge/bridge.h"
#include "bridge/signed_in_player.h"
#include "core/errors.h"
#include "core/text.h"
#include "lobby/statistics_host.h"
#include "lobby/user_account_data.h"
#include "net/lobby/lobby_msg_sender.h"

#include <algorithm>
#include <chrono>

// What lobby scripts read and change of the player's profile and purse.
namespace client {

namespace {

using U = UserGameData;
using Account = UserAccountData;

// Scripts show these numbers as they are.
template <auto Member>
std::string AsText() {
    // The member pointer is a template argument, so each field gets a plain function of its own
    // whose address can stand in the constexpr table below. A level of 12 reaches the script as
    // "12".
    return std::to_string(U::Instance().*Member);
}

// None for what no server has told.
template <auto Member>
std::optional<std::string> Told() {
    // An empty field counts as untold, so the script gets no value instead of an empty string. The
    // optional holds a copy of the text, so nothing refers to the shared instance after the
    // return.
    const std::string& text = U::Instance().*Member;
    return text.empty() ? std::nullopt : std::optional(text);
}

// The statistics keep the level too, so this is more than a field setter such as the one for Exp.
// Set both, or the two disagree.
void SetPlayerLevel(int32_t lv) {
    U::Instance().Lv = lv;
    StatisticsHost::Instance().SetUserLevel(lv);
}

// The three amounts are new totals, not differences, and replace the whole purse.
void RefreshCurrencyData(int32_t diamond, int32_t gold, int32_t fragment, int32_t source) {
    static constexpr int32_t UNCOUNTED_SOURCE = 3;
    U& player = U::Instance();
    // Taken before the old amount is overwritten. With 100 diamonds held and 130 passed in, the
    // gain is 30.
    const int32_t gain = diamond - player.Diamond;
    player.Diamond = diamond;
    player.Gold = gold;
    player.CardFragment = fragment;
    // Spending gives a negative gain and an unchanged purse gives 0; neither is a bonus. Source 3
    // still updates the purse but is kept out of the statistics.
    if (source != UNCOUNTED_SOURCE && gain > 0)
        StatisticsHost::Instance().Bonus(gain, source);
}

BackpackItemPtr GetPlayerDoubleExpItem() {
    return U::Instance().BackpackItemMgr().GetDoubleExpItem();
}

// One of the client's own icons, from now on. The lobby doesn't answer.
void SetPlayerIcon(int32_t iconId) {
    constexpr int32_t OWN_ICON = 1;
    // Type and id change together, and here at once: as no answer comes, nothing later would bring
    // the new icon into this state.
    U::Instance().IconType = OWN_ICON;
    U::Instance().IconId = iconId;
    LobbyMsgSender::SetPlayerIcon(OWN_ICON, iconId, Account::SocialIconUrl(), Account::SocialBigIconUrl());
}

std::string AccountName() {
    return Account::UserName();
}

// Turns a static value into a function, the form that SCRIPT_CALL takes in the table below.
int32_t GetPlayerDoubleExpId() {
    return BackpackItemManager::DoubleExpId;
}

using Seconds = std::chrono::sys_seconds;
// Puts a day and a time of day on one time line without regard to time zones. GetActivityLeftTime
// sends both its moments through here and uses just their difference, so the local offset drops
// out.
Seconds OnCalendar(std::chrono::year_month_day day, const CalendarTime& time) {
    return std::chrono::sys_days(day) + std::chrono::hours(time.hour) + std::chrono::minutes(time.minute) +
           std::chrono::seconds(time.second);
}

// An activity ends when the lobby's day begins on its last date, "yyyyMMdd".
int32_t GetActivityLeftTime(const std::string& endTime) {
    // Tested first, because the check for eight digits would throw on it.
    if (endTime == "0")
        return 0;
    using namespace std::chrono;
    // Signs, spaces and other lengths are refused here, so the number is at most 99999999 and fits
    // an int32_t.
    const bool isNumber =
        endTime.size() == 8 && std::ranges::all_of(endTime, [](char c) { return c >= '0' && c <= '9'; });
    // "20240315" becomes 20240315, which splits into the year 2024, the month 315 / 100 = 3 and
    // the day 15.
    const int32_t date = isNumber ? Text::ToInt32(endTime) : 0;
    const year_month_day last{year(date / 10000), month(static_cast<unsigned>(date / 100 % 100)),
                              day(static_cast<unsigned>(date % 100))};
    // Eight digits may still name no day: 20240230 passes the first test and fails ok().
    if (!isNumber || !last.ok())
        throw FormatError("\"" + endTime + "\" is no date");
    const CalendarTime now = Clock::LocalTime();
    const year_month_day today{year(now.year), month(static_cast<unsigned>(now.month)),
                               day(static_cast<unsigned>(now.day))};
    // With a refresh time of 05:00:00 and a last date of the 15th, 23:00:00.250 on the 14th leaves
    // six hours less 250 milliseconds, 21599750 in all.
    const milliseconds left = OnCalendar(last, U::Instance().RefreshTime()) - OnCalendar(today, now) -
                              milliseconds(now.millisecond);
    // Drops the part of a second, so 21599750 gives 21599. Past the end the result is negative,
    // and a script has to expect that.
    return static_cast<int32_t>(left.count() / 1000);
}

} // namespace

void ExposePlayerData() {
    // An empty type that merely stands for the script's table, as these functions belong to no one
    // class.
    struct C {};
    // The strings are the names that scripts call, so a renamed C++ member must keep its string.
    // GetPlayerLevel gives text while SetPlayerLevel takes a number. The GetActivity texts come
    // from UserGameData and the GetNotice texts from the account, though the fields of both are
    // called notices.
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(C, "GetPlayerGuid", &AsText<&U::Guid>),
        SCRIPT_CALL(C, "GetPlayerLevel", &AsText<&U::Lv>),
        SCRIPT_CALL(C, "SetPlayerLevel", &SetPlayerLevel),
        SCRIPT_CALL(C, "GetPlayerExp", &AsText<&U::Exp>),
        OfPlayer<&U::Exp>::SetFunction("SetPlayerExp"),
        SCRIPT_CALL(C, "GetPlayerGold", &AsText<&U::Gold>),
        OfPlayer<&U::Gold>::SetFunction("SetPlayerGold"),
        OfPlayer<&U::Score>::GetFunction("GetPlayerScore"),
        OfPlayer<&U::Score>::SetFunction("SetPlayerScore"),
        OfPlayer<&U::IsMale>::GetFunction("IsMalePlayer"),
        SCRIPT_CALL(C, "GetPlayerDiamond", &AsText<&U::Diamond>),
        SCRIPT_CALL(C, "GetPlayerCardFragment", &AsText<&U::CardFragment>),
        SCRIPT_CALL(C, "RefreshCurrencyData", &RefreshCurrencyData),
        SCRIPT_CALL(C, "SendMsgSetPlayerIcon", &SetPlayerIcon),

        SCRIPT_CALL(C, "GetUserAccountDataNickName", &AccountName),
        SCRIPT_CALL(C, "SetUseNickName", &Account::SetAccountName),
        SCRIPT_CALL(C, "GetUserAccountDataGender", &Account::UserIsBoy),
        SCRIPT_CALL(C, "GetActivityTitle", &Told<&U::NoticeTitle>),
        SCRIPT_CALL(C, "GetActivityText", &Told<&U::NoticeText>),
        SCRIPT_CALL(C, "GetActivityDate", &Told<&U::NoticeDate>),
        SCRIPT_CALL(C, "GetNoticeTitle", &Account::NoticeTitle),
        SCRIPT_CALL(C, "GetNoticeText", &Account::NoticeText),
        SCRIPT_CALL(C, "GetNoticeDate", &Account::NoticeDate),

        OfPlayer<&U::IsReadAllMails>::GetFunction("IsReadAllMails"),
        OfPlayer<&U::HasAvailableQuesiton>::GetFunction("HasAvailableQuestion"),
        OfPlayer<&U::HasAvailableQuesiton>::SetFunction("SetHasAvailableQuestion"),
        OfPlayer<&U::CanShowSeasonEnd>::GetFunction("CanSettleSeasonEnd"),
        OfPlayer<&U::CanShowSeasonEnd>::SetFunction("SetCanSettleSeasonEnd"),
        OfPlayer<&U::MathcedTime>::GetFunction("GetMatchedTime"),
        OfPlayer<&U::MathcedTime>::SetFunction("SetMatchedTime"),

        OfPlayer<&U::WeeklyDoubleExp>::GetFunction("GetPlayerWeeklyDoubleExp"),
        SCRIPT_CALL(C, "GetPlayerWeeklyDoubleExpId", &BackpackItemManager::GetWeeklyDoubleExpId),
        SCRIPT_CALL(C, "GetPlayerDoubleExpId", &GetPlayerDoubleExpId),
        SCRIPT_CALL(C, "GetPlayerDoubleExpItem", &GetPlayerDoubleExpItem),

        OfPlayer<&U::CurrentLoginAwardId>::GetFunction("GetCurrentLoginAwardId"),
        OfPlayer<&U::CurrentLoginAwardState>::GetFunction("GetCurrentLoginAwardState"),
        SCRIPT_CALL(C, "SendMsgGetLoginAward", &LobbyMsgSender::SendRequestGetLoginAward),
        OfPlayer<&U::IsFirstShowLoginAward>::GetFunction("IsFirstShowLoginAward"),
        OfPlayer<&U::IsFirstShowLoginAward>::SetFunction("SetIsFirstShowLoginAward"),
        OfPlayer<&U::FirstChargeAwardState>::GetFunction("GetFirstChargeAwardState"),
        OfPlayer<&U::FirstChargeAwardState>::SetFunction("SetFirstChargeAwardState"),
        OfPlayer<&U::CompleteFirstCharge>::GetFunction("IsCompleteFirstCharge"),
        SCRIPT_CALL(C, "GetActivityLeftTime", &GetActivityLeftTime),
    };
    Expose<C>("Game.Lua.LuaDataUtil", members);
}

} // namespace client
