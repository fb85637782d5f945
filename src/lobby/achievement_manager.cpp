/*
 * Keeps the player's achievements and star bonuses as the lobby reports them, and one flag that
 * tells whether any of them can be claimed. The result of entering replaces all achievements,
 * while an update rewrites a single one; both sort the list again. Star bonuses arrive on their
 * own but count for the same flag.
 */
#include "lobby/achievement_manager.h"

#include "event/event_define.h"
#include "event/tell_scripts.h"

#include <algorithm>
#include <tuple>

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

constexpr bool Is(int32_t state, AchievementManager::AchievementState expected) {
    return state == static_cast<int32_t>(expected);
}

// Filled by position, so the order must follow the fields of AchievementInfo; the 0 stands in the
// place of Type.
AchievementInfo CreatAchievementInfo(const Msg_Achievement& record) {
    return {record.Id,        record.State,    record.Progress,    0,
            record.Text,      record.Title,    record.Target,      record.Level,
            record.FullLevel, record.IconType, record.IsScoreLevel};
}

} // namespace

void AchievementManager::SetCurrentAchievements(const Msg_Lobby2Client_RoleEnterResult& result) {
    m_Achievements.clear();
    for (const Msg_Achievement& record : result.Achievements) {
        m_Achievements.push_back(std::make_shared<AchievementInfo>(CreatAchievementInfo(record)));
        // This only raises the flag; lowering it is left to UpdateCanGetAward, which looks at the
        // star bonuses too.
        m_CanGetAward |= Is(record.State, AchievementState::CanGet);
    }
    SortAchievements();
}

void AchievementManager::UpdateAchievementInfo(const Msg_Lobby2Client_UpdateAchievementInfo& update) {
    if (!update.AchievementInfo)
        return;
    const Msg_Achievement& record = *update.AchievementInfo;
    const auto found =
        std::ranges::find(m_Achievements, record.Id, [](const auto& info) { return info->Id; });
    if (found == m_Achievements.end())
        return;
    **found = CreatAchievementInfo(record);
    // The object was rewritten in place, so holders of its pointer see the change, but its new
    // state may belong elsewhere in the list.
    SortAchievements();
    TellScripts(CLEventDefine::UI_MissionPanel_UpdateAchievementInfo);
    if (Is(record.State, AchievementState::CanGet))
        m_CanGetAward = true;
    else
        UpdateCanGetAward();
}

void AchievementManager::SetCurrentStarBonus(const std::optional<Msg_StarBonusInfo>& record) {
    if (record) {
        m_StarBonusInfos.clear();
        for (const Msg_StarBonus& bonus : record->StarBonus)
            m_StarBonusInfos.push_back({bonus.Id, bonus.State});
        m_Stars = record->Stars;
        m_FullStar = record->FullStar;
    }
    // Runs without a record too; the old bonuses then stay and are counted again.
    UpdateCanGetAward();
}

void AchievementManager::UpdateCanGetAward() {
    const auto canGet = [](int32_t state) { return Is(state, AchievementState::CanGet); };
    m_CanGetAward =
        std::ranges::any_of(m_Achievements, canGet, [](const auto& info) { return info->State; }) ||
        std::ranges::any_of(m_StarBonusInfos, canGet, &StarBonusInfo::State);
    TellScripts(CLEventDefine::UI_MainUIPanel_SetMissionRedPoint);
}

void AchievementManager::SortAchievements() {
    // False sorts before true: with 5 Unget, 7 CanGet and 2 Completed the order becomes 7, 5, 2.
    std::ranges::stable_sort(m_Achievements, {}, [](const AchievementInfoPtr& info) {
        return std::tuple(Is(info->State, AchievementState::Completed),
                          !Is(info->State, AchievementState::CanGet), info->Id);
    });
}

} // namespace client
