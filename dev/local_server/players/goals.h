#pragma once

#include "local_server/players/player.h"

namespace client {

class LobbySession;

// What a battle can bring nearer.
enum class Deed { BATTLES, TRIBES, VICTORIES, TOP_FIVE, WARRIORS };

// Missions and achievements: what they are, and what becomes of a player's when time goes by or he has
// fought. All but the claims change the player only; TellGoals tells his client the difference.
class Goals {
public:
    static void Renew(Player& player); // for today, if it isn't done yet
    static void Count(Player& player, Deed deed, int32_t times);

    static bool ReplaceDaily(LobbySession& session, int32_t missionId);
    static const ClientLobbyCSharpMessage::Msg_MissionInfo* Find(const Player& player, int32_t missionId);
    static void FinishMission(Player& player, int32_t missionId);         // its award is taken
    static void FinishAchievement(Player& player, int32_t achievementId); // of this level

    static bool CanGetAward(const Player& player);
    static int32_t TargetActivity();
    static std::vector<ClientLobbyCSharpMessage::Msg_ActivityAward> ActivityAwards(const Player& player,
                                                                                   bool isWeekly);
    static ClientLobbyCSharpMessage::Msg_StarBonusInfo Stars(const Player& player);

    static void TellActivity(LobbySession& session);
    // Tells what differs from `before`.
    static void Tell(LobbySession& session, const Player& before);
};

} // namespace client
