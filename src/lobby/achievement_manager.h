#pragma once

#include "protocol/lobby_messages.h"

#include <memory>
#include <string>
#include <vector>

namespace client {

struct AchievementInfo {
    int32_t Id = 0;
    int32_t State = 0; // an AchievementState
    int32_t Progress = 0;
    int32_t Type = 0; // no server tells it
    std::string Text;
    std::string Title;
    int32_t Target = 0;
    int32_t Level = 0;
    int32_t FullLevel = 0;
    std::string IconType;
    bool IsScoreLevel = false; // it follows the score's level
};
using AchievementInfoPtr = std::shared_ptr<AchievementInfo>;

struct StarBonusInfo {
    int32_t Id = 0;
    int32_t State = 0; // as an achievement's
};

// The player's achievements, and what their stars give.
class AchievementManager {
public:
    enum class AchievementState : int32_t { Unget = 1, CanGet = 2, Completed = 3 };

    void CleanUp() { *this = {}; }

    void SetCurrentAchievements(const ClientLobbyCSharpMessage::Msg_Lobby2Client_RoleEnterResult& result);
    void
    UpdateAchievementInfo(const ClientLobbyCSharpMessage::Msg_Lobby2Client_UpdateAchievementInfo& update);
    void SetCurrentStarBonus(const std::optional<ClientLobbyCSharpMessage::Msg_StarBonusInfo>& record);

    // Claimable ones first, completed ones last.
    const std::vector<AchievementInfoPtr>& Achievements() const { return m_Achievements; }
    const std::vector<StarBonusInfo>& StarBonusInfos() const { return m_StarBonusInfos; }
    int32_t Stars() const { return m_Stars; }
    int32_t FullStar() const { return m_FullStar; } // of the last bonus
    bool CanGetAward() const { return m_CanGetAward; }

private:
    void UpdateCanGetAward();
    void SortAchievements();

    bool m_CanGetAward = false;
    int32_t m_Stars = 0;
    int32_t m_FullStar = 0;
    std::vector<StarBonusInfo> m_StarBonusInfos;
    std::vector<AchievementInfoPtr> m_Achievements;
};

} // namespace client
