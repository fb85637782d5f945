#pragma once

#include "core/singleton.h"
#include "core/time_util.h"
#include "lobby/achievement_manager.h"
#include "lobby/mission_manager.h"
#include "lobby/user_chat_data.h"

namespace client {

enum class FinanceType : int32_t { COIN = 0, MONEY = 1, TALENT = 2 };
enum class GetAwardState : int32_t { Unget = 0, Got = 1 };

// What signing out resets, as the server tells it. Names are those that scripts know.
struct UserProfile {
    uint64_t Guid = 0;
    int32_t Lv = 0;
    int32_t Exp = 0;
    int32_t Gold = 0;
    std::string Name;
    bool IsMale = false;
    int32_t Score = 0;
    int32_t Diamond = 0;
    int32_t CardFragment = 0;
    bool HasAvailableQuesiton = false;
    bool IsReadAllMails = false;
    bool IsFirstEnterLobbyScene = true;
    bool CanShowSeasonEnd = false;
    int32_t MathcedTime = 0;
    int32_t WeeklyDoubleExp = 0; // uses left
    int32_t IconType = 0;
    int32_t IconId = -1;
    int32_t IconBgId = -1;
    bool IsFinishedCombatGuide = false;
    bool IsShowActivity = false;
    bool IsFirstShowLoginAward = false;
    int32_t CurrentLoginAwardId = -1;
    std::string NoticeTitle, NoticeText, NoticeDate;
    int32_t AdRewardDiamond = 0; // for one advert
    int32_t SeeAdMaxCount = 0;   // a day
    int32_t TodaySeeAdCount = 0;
    bool CompleteFirstCharge = false;
    int32_t FirstChargeAwardState = 0;
};

// The signed-in player as the lobby knows him. One object lives as long as the process; each sign-in fills it
// anew. Main thread only.
class UserGameData : public UserProfile, public UserChatData {
public:
    static UserGameData& Instance() { return *Singleton<UserGameData>::GetInstance(); }

    void CleanUp();
    void InitGameData(const ClientLobbyCSharpMessage::Msg_Lobby2Client_RoleEnterResult& result);

    // These outlast signing out.
    int32_t BattleCount = 0;
    int32_t Coin = 0;                   // the scripts' own
    int32_t CurrentLoginAwardState = 0; // a GetAwardState

    BackpackItemManager& BackpackItemMgr() { return m_BackpackItemMgr; }
    MissionManager& MissionMgr() { return m_MissionMgr; }
    AchievementManager& AchievementMgr() { return m_AchievemenMgr; }

    void SetLoginAwardInfo(int32_t id, int32_t state);
    void SetGetLoginAwardStateSuccessfully();
    void SetNoticeMessage(const std::string& title, const std::string& text, const std::string& date);
    void AddSeeAdCount();
    void SetUseWeeklyDoubleExpSuccessfully();

    int32_t GetChargeCount(int32_t id) const; // 0 for one that was never bought
    void SetChargeCount(int32_t id, int32_t count) { m_ChargeCount[id] = count; }

    // A purse of the scripts; no server fills it.
    void SetFinance(FinanceType type, int32_t amount) { m_finance[type] = amount; }
    int32_t GetFinance(FinanceType type) const;
    bool IsEnough(FinanceType type, int32_t amount) const { return GetFinance(type) >= amount; }

    // Today, when the lobby's day begins. Throws FormatError before the server has told it.
    CalendarTime RefreshTime() const;

private:
    uint64_t OwnGuid() const override { return Guid; }

    std::map<int32_t, int32_t> m_ChargeCount;
    std::map<FinanceType, int32_t> m_finance;
    BackpackItemManager m_BackpackItemMgr;
    MissionManager m_MissionMgr;
    AchievementManager m_AchievemenMgr;
    std::string m_RefreshTime; // HHmm
};

} // namespace client
