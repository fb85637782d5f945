/*
 * Keeps the player's missions, the activity points of day and week, and the awards for these
 * points. The result of entering fills the mission list anew; later messages add, change or remove
 * single missions by id. Missions and awards are shared objects, so a change in place reaches
 * everyone who holds one. For display, CurrentShowMissions picks and sorts a separate list and
 * leaves the stored order alone.
 */
#include "lobby/mission_manager.h"

#include <algorithm>
#include <tuple>

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

constexpr bool Is(int32_t state, MissionManager::MissionState expected) {
    return state == static_cast<int32_t>(expected);
}
constexpr bool IsActivity(const MissionInfo& mission) {
    return mission.Type == static_cast<int32_t>(MissionManager::MissionType::Activity);
}

MissionInfoPtr CreatMission(const Msg_MissionInfo& record) {
    // Filled by position, so the order must follow the fields of MissionInfo; the awards start
    // empty and are added below.
    auto mission = std::make_shared<MissionInfo>(MissionInfo{record.MissionId,
                                                             record.State,
                                                             record.Process,
                                                             record.MissionType,
                                                             record.MissionText,
                                                             record.Target,
                                                             record.NeedLevel,
                                                             record.IconType,
                                                             {}});
    // The 0 marks the award's item as not looked at.
    for (const Msg_MissionAward& award : record.Award)
        mission->MissionAwards.emplace_back(award.ItemId, award.ItemCount, 0);
    return mission;
}

std::vector<ActivityAwardPtr> CreateAwards(const MissionManager::ActivityAwards& records) {
    std::vector<ActivityAwardPtr> awards;
    for (const Msg_ActivityAward& record : records)
        awards.push_back(std::make_shared<ActivityAward>(ActivityAward{record.Id, record.State}));
    return awards;
}

} // namespace

void MissionManager::SetActivity(int32_t daily, int32_t weekly, int32_t target) {
    m_CurrentDailyActivity = daily;
    m_CurrentWeeklyActivity = weekly;
    m_ActivityMax = target;
}

void MissionManager::SetMissionInfos(const Msg_Lobby2Client_RoleEnterResult& result) {
    SetActivity(result.CurrentDailyActivity, result.CurrentWeeklyActivity, result.TargetActivity);
    m_GetActivityAward = result.GetActivityAward;
    m_CanRefresh = result.CanRefresh;
    // The missions are created anew, so a pointer kept from before gets no further changes.
    m_CurrentMissions.clear();
    for (const Msg_MissionInfo& mission : result.Missions)
        m_CurrentMissions.push_back(CreatMission(mission));
}

void MissionManager::SetActivityAwards(const ActivityAwards& daily, const ActivityAwards& weekly) {
    m_DailyActivityAwards = CreateAwards(daily);
    m_WeeklyActivityAwards = CreateAwards(weekly);
}

void MissionManager::UpdateActivityAwardState(int32_t awardId, int32_t state) {
    // Stops at the first match, weekly awards first; an id that is in both lists changes only the
    // weekly one. An unknown id changes nothing.
    for (auto* awards : {&m_WeeklyActivityAwards, &m_DailyActivityAwards})
        for (const ActivityAwardPtr& award : *awards)
            if (award->Id == awardId) {
                award->State = state;
                return;
            }
}

void MissionManager::Remove(int32_t missionId) {
    // The search goes by pointer and can't miss, since GetMissionInfo has just found the mission
    // in this list; erase would not allow the end. Whoever else holds the mission keeps it alive.
    if (const MissionInfoPtr mission = GetMissionInfo(missionId))
        m_CurrentMissions.erase(std::ranges::find(m_CurrentMissions, mission));
}

void MissionManager::SetRefreshNewMissionInfo(const Msg_Lobby2Client_ResponseRefeshDailyMission& result) {
    // The old mission goes even when no new one comes; m_NewMissionInfo then still names that of
    // an earlier refresh.
    Remove(result.DeleteId);
    if (!result.NewMission)
        return;
    m_NewMissionInfo = CreatMission(*result.NewMission);
    // The list and m_NewMissionInfo share one object, so later progress shows in both.
    m_CurrentMissions.push_back(m_NewMissionInfo);
}

void MissionManager::UpdateMission(int32_t dailyActivity, int32_t weeklyActivity, int32_t targetActivity,
                                   const std::optional<Msg_MissionInfo>& mission, ModifiedType type) {
    // Set before the check, so a message without a mission still brings the new points.
    SetActivity(dailyActivity, weeklyActivity, targetActivity);
    if (!mission)
        return;
    // An update first tries the mission in place; a null result means that the id is unknown, and
    // the mission is then added from the full record.
    if (type == ModifiedType::DELETE)
        Remove(mission->MissionId);
    else if (type == ModifiedType::UPDATE &&
             !UpdateMissionInfo(mission->MissionId, mission->State, mission->Process))
        m_CurrentMissions.push_back(CreatMission(*mission));
}

MissionInfoPtr MissionManager::UpdateMissionInfo(int32_t missionId, int32_t state, int32_t progress) {
    const MissionInfoPtr mission = GetMissionInfo(missionId);
    // Only state and progress change; text, target and awards stay as they were created.
    if (mission) {
        mission->State = state;
        mission->Progress = progress;
    }
    return mission;
}

void MissionManager::UpdateMissionData(const Msg_Lobby2Client_UpdateMissionData& data) {
    SetActivity(data.CurrentDailyActivity, data.CurrentWeeklyActivity, data.TargetActivity);
    m_CanRefresh = data.CanRefresh;
    m_CanGetAward = data.CanGetAward;
    // Not part of the message: each such update clears the mark until SetGetActivityAward or the
    // next SetMissionInfos sets it.
    m_GetActivityAward = false;
}

MissionInfoPtr MissionManager::GetMissionInfo(int32_t missionId) const {
    const auto found = std::ranges::find(m_CurrentMissions, missionId, [](const auto& m) { return m->Id; });
    return found == m_CurrentMissions.end() ? nullptr : *found;
}

std::vector<MissionInfoPtr> MissionManager::CurrentShowMissions(int32_t playerLevel) const {
    std::vector<MissionInfoPtr> shown;
    // The level itself is enough: a mission that needs level 10 shows at 10, not at 9.
    for (const MissionInfoPtr& mission : m_CurrentMissions)
        if (mission->NeedLevel <= playerLevel && !IsActivity(*mission))
            shown.push_back(mission);
    // False sorts before true: with 1 GotAward, 4 Incomplete and 6 Complete the order becomes 6,
    // 4, 1.
    std::ranges::stable_sort(shown, {}, [](const MissionInfoPtr& mission) {
        return std::tuple(Is(mission->State, MissionState::GotAward),
                          !Is(mission->State, MissionState::Complete), mission->Id);
    });
    return shown;
}

bool MissionManager::CanGetActMissionAward() const {
    // Searches the whole list, since CurrentShowMissions leaves activity missions out; the
    // player's level plays no part here.
    return std::ranges::any_of(m_CurrentMissions, [](const MissionInfoPtr& mission) {
        return IsActivity(*mission) && Is(mission->State, MissionState::Complete);
    });
}

} // namespace client
