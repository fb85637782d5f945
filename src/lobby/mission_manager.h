#pragma once

#include "lobby/backpack_item_manager.h"

#include <memory>

namespace client {

// Scripts keep missions and awards, so these are shared.
struct MissionInfo {
    int32_t Id = 0;
    int32_t State = 0; // a MissionState
    int32_t Progress = 0;
    int32_t Type = 0; // a MissionType
    std::string Text;
    int32_t Target = 0;
    int32_t NeedLevel = 0; // the player's lowest level at which it shows
    std::string IconType;
    std::vector<BackpackItem> MissionAwards;
};
using MissionInfoPtr = std::shared_ptr<MissionInfo>;

struct ActivityAward {
    int32_t Id = 0;
    int32_t State = 0; // an ActivityAwardState
};
using ActivityAwardPtr = std::shared_ptr<ActivityAward>;

// The player's missions, and the points of the day and the week with their awards.
class MissionManager {
public:
    enum class MissionState : int32_t { Unstarted = 1, Incomplete = 2, Complete = 3, GotAward = 4 };
    enum class MissionType : int32_t { Main = 1, LimitTime = 2, Daily = 3, Activity = 4 };
    enum class ActivityAwardState : int32_t { Default = 0, Got = 1, CanGet = 2 };
    using ActivityAwards = std::vector<ClientLobbyCSharpMessage::Msg_ActivityAward>;
    using ModifiedType = ClientLobbyCSharpMessage::Msg_Lobby2Client_UpdateMission::ModifiedType;

    void CleanUp() { *this = {}; }

    void SetMissionInfos(const ClientLobbyCSharpMessage::Msg_Lobby2Client_RoleEnterResult& result);
    void SetActivityAwards(const ActivityAwards& daily, const ActivityAwards& weekly);
    void UpdateActivityAwardState(int32_t awardId, int32_t state);
    void SetRefreshNewMissionInfo(
        const ClientLobbyCSharpMessage::Msg_Lobby2Client_ResponseRefeshDailyMission& result);
    // What a server leaves out of a message stays as it is. Servers announce new missions in the role's data,
    // not by ModifiedType::ADD, which adds none.
    void UpdateMission(int32_t dailyActivity, int32_t weeklyActivity, int32_t targetActivity,
                       const std::optional<ClientLobbyCSharpMessage::Msg_MissionInfo>& mission,
                       ModifiedType type);
    MissionInfoPtr UpdateMissionInfo(int32_t missionId, int32_t state, int32_t progress);
    void UpdateMissionData(const ClientLobbyCSharpMessage::Msg_Lobby2Client_UpdateMissionData& data);

    MissionInfoPtr GetMissionInfo(int32_t missionId) const; // none when absent
    // Finished ones first, those whose award was taken last; without activity missions.
    std::vector<MissionInfoPtr> CurrentShowMissions(int32_t playerLevel) const;
    const MissionInfoPtr& NewMissionInfo() const { return m_NewMissionInfo; } // of the last refresh
    const std::vector<ActivityAwardPtr>& DailyActivityAwards() const { return m_DailyActivityAwards; }
    const std::vector<ActivityAwardPtr>& WeeklyActivityAwards() const { return m_WeeklyActivityAwards; }
    int32_t CurrentDailyActivity() const { return m_CurrentDailyActivity; }
    int32_t CurrentWeeklyActivity() const { return m_CurrentWeeklyActivity; }
    int32_t ActivityMax() const { return m_ActivityMax; }

    bool GetActivityAward() const { return m_GetActivityAward; }
    void SetGetActivityAward(bool isGot) { m_GetActivityAward = isGot; }
    bool CanRefresh() const { return m_CanRefresh; }
    void SetCanRefresh(bool canRefresh) { m_CanRefresh = canRefresh; }
    bool CanGetAward() const { return m_CanGetAward; }
    void SetCanGetAward(bool canGet) { m_CanGetAward = canGet; }
    bool CanGetActMissionAward() const; // an activity mission is finished

private:
    void SetActivity(int32_t daily, int32_t weekly, int32_t target);
    void Remove(int32_t missionId);

    MissionInfoPtr m_NewMissionInfo;
    bool m_GetActivityAward = false;
    int32_t m_CurrentDailyActivity = 0;
    int32_t m_CurrentWeeklyActivity = 0;
    int32_t m_ActivityMax = 0;
    bool m_CanRefresh = true;
    bool m_CanGetAward = false;
    std::vector<MissionInfoPtr> m_CurrentMissions;
    std::vector<ActivityAwardPtr> m_DailyActivityAwards;
    std::vector<ActivityAwardPtr> m_WeeklyActivityAwards;
};

} // namespace client
