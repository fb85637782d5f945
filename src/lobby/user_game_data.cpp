/*
 * Fills the signed-in player's record from the role-enter result and holds it until CleanUp.
 * InitGameData copies the plain values, starts the chat for the new Guid and hands items, missions
 * and achievements to their managers; small setters then change single values. Charge counts and
 * finance amounts read as 0 when absent, while RefreshTime throws on a time that it can't parse.
 */
#include "lobby/user_game_data.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "event/tell_scripts.h"

#include <algorithm>

namespace client {

void UserGameData::CleanUp() {
    // Assigns only the UserProfile part, so Guid is 0 again while BattleCount, Coin,
    // CurrentLoginAwardState and the whole chat part stay. BeginChat later decides whether the
    // friends' lines fit the next player.
    static_cast<UserProfile&>(*this) = {};
    m_ChargeCount.clear();
    m_finance.clear();
    m_BackpackItemMgr.CleanUp();
    m_MissionMgr.CleanUp();
    m_AchievemenMgr.CleanUp();
    m_RefreshTime.clear();
}

void UserGameData::InitGameData(const ClientLobbyCSharpMessage::Msg_Lobby2Client_RoleEnterResult& result) {
    constexpr int32_t ROLE_ENTER = 2; // where the items come from
    Lv = result.Level;
    Exp = result.Exp;
    Guid = result.Guid;
    BeginChat(Guid);
    Gold = result.Gold;
    Score = result.Score;
    Name = result.RoleName;
    IsMale = result.IsBoy;
    Diamond = result.Diamond;
    CardFragment = result.CardFragment;
    WeeklyDoubleExp = result.WeeklyDoubleExp;
    IsFinishedCombatGuide = result.IsCompleteNewPlayerGuide;
    IconType = result.IconType;
    IconId = result.IconId;
    IconBgId = result.IconBgId;
    BattleCount = result.BattleCount;
    IsReadAllMails = result.IsReadAllMails;
    HasAvailableQuesiton = result.HasAvailableQuestion;
    m_BackpackItemMgr.SetBackpackItems(result.BackpackItems, true, ROLE_ENTER);
    m_MissionMgr.SetMissionInfos(result);
    m_MissionMgr.SetActivityAwards(result.DailyActivityAwards, result.WeeklyActivityAwards);
    m_MissionMgr.SetCanGetAward(result.CanGetAward);
    // Without award info the id stays as it was, which is -1 after CleanUp.
    if (result.LoginAwadInfo)
        SetLoginAwardInfo(result.LoginAwadInfo->LoginAwadId, result.LoginAwadInfo->LoginAwadState);
    CanShowSeasonEnd = result.CanShowSeasonEnd;
    TodaySeeAdCount = result.TodaySeeAdCount;
    SeeAdMaxCount = result.SeeAdMaxCount;
    AdRewardDiamond = result.AdRewardDiamond;
    MathcedTime = result.MatchedTime;
    // Overwrites just the ids it lists; counts of other ids remain unless CleanUp has cleared
    // them.
    for (const auto& charge : result.ChargeCount)
        SetChargeCount(charge.Id, charge.Count);
    CompleteFirstCharge = result.CompleteFirstCharge;
    FirstChargeAwardState = result.FirstChargeAwardState;
    IsShowActivity = result.IsShowActivity;
    m_AchievemenMgr.SetCurrentAchievements(result);
    m_AchievemenMgr.SetCurrentStarBonus(result.StarBonusInfo);
    m_RefreshTime = result.RefreshTime;
}

void UserGameData::SetLoginAwardInfo(int32_t id, int32_t state) {
    LogUtil::DebugLog("SetLoginAwardId id {0}", id);
    CurrentLoginAwardId = id;
    CurrentLoginAwardState = state;
    TellScripts(CLEventDefine::UI_MainUIPanel_ShowLoginAwardPanel);
}

void UserGameData::SetGetLoginAwardStateSuccessfully() {
    CurrentLoginAwardState = static_cast<int32_t>(GetAwardState::Got);
}

void UserGameData::SetNoticeMessage(const std::string& title, const std::string& text,
                                    const std::string& date) {
    NoticeTitle = title;
    NoticeText = text;
    NoticeDate = date;
}

void UserGameData::AddSeeAdCount() {
    // With a maximum of 5, 4 becomes 5 and 5 stays 5.
    TodaySeeAdCount = std::min(TodaySeeAdCount + 1, SeeAdMaxCount);
}

void UserGameData::SetUseWeeklyDoubleExpSuccessfully() {
    // Takes one use off but stops at 0: 3 gives max(2, 0) = 2, and 0 gives max(-1, 0) = 0. A
    // negative value stays: -1 gives max(-2, -1) = -1.
    WeeklyDoubleExp = std::max(WeeklyDoubleExp - 1, std::min(WeeklyDoubleExp, 0));
}

int32_t UserGameData::GetChargeCount(int32_t id) const {
    const auto found = m_ChargeCount.find(id);
    return found == m_ChargeCount.end() ? 0 : found->second;
}

int32_t UserGameData::GetFinance(FinanceType type) const {
    const auto found = m_finance.find(type);
    return found == m_finance.end() ? 0 : found->second;
}

CalendarTime UserGameData::RefreshTime() const {
    // Digits are checked before the conversion, so "-530" is refused. "0530" becomes 530, then 530
    // / 100 = 5 hours and 530 % 100 = 30 minutes; "2460" fails at hour 24 and "1260" at minute 60.
    const bool isWhole = m_RefreshTime.size() == 4 &&
                         std::ranges::all_of(m_RefreshTime, [](char c) { return c >= '0' && c <= '9'; });
    const int32_t time = isWhole ? Text::ToInt32(m_RefreshTime) : -1;
    if (time < 0 || time / 100 > 23 || time % 100 > 59)
        throw FormatError("\"" + m_RefreshTime + "\" is no time of day");
    CalendarTime today = Clock::LocalTime();
    today.hour = time / 100;
    today.minute = time % 100;
    today.second = today.millisecond = 0;
    return today;
}

} // namespace client
