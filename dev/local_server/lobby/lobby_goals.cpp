// Taking the awards for missions, activity, achievements, stars, levels, and for coming each day.

#include "config/tables/tab_acticity_award_config.h"
#include "config/tables/tab_badge_award_list.h"
#include "config/tables/tab_login_award.h"
#include "config/tables/tab_star_bonus.h"
#include "config/tables/table_manager.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/goals.h"
#include "local_server/players/possessions.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

// Hands out awards, once the server's own record says that they are due. A request names a
// mission, award or level, and its state is looked up in the player's goals or worked out by
// Goals, not taken from the message. What was claimed is then marked as taken, and in most cases
// Reward gives the items. Marking comes before Reward, so an award is already used up when its
// items are given. The answer is sent last and tells the state after the change.
constexpr int32_t MISSION_COMPLETE = 3, CAN_GET = 2, GOT = 1; // states

void OnReplaceMission(LobbySession& session, const Msg_Client2Lobby_RequestRefeshDailyMission& request) {
    Msg_Lobby2Client_ResponseRefeshDailyMission result;
    result.RefeshResult = Goals::ReplaceDaily(session, request.MissionId);
    result.CanRefresh = session.Me().goals.canReplaceMission;
    result.DeleteId = request.MissionId;
    // The last mission of the list is sent even if the replacement was refused; RefeshResult tells
    // the two cases apart.
    result.NewMission = session.Me().goals.missions.back();
    session.Send(result);
}

void OnGetMissionAward(LobbySession& session, const Msg_Client2Lobby_RequestGetMissionAward& request) {
    const Msg_MissionInfo* mission = Goals::Find(session.Me(), request.MissionId);
    const bool isGranted = mission && mission->State == MISSION_COMPLETE;
    if (isGranted) {
        // A copy from before the change. Goals::Tell is given it beside the session, so it must be
        // made before FinishMission.
        const Player before = session.Me();
        // Gathered before FinishMission changes the goals, because mission may not be good to read
        // after that.
        Items awards;
        for (const Msg_MissionAward& award : mission->Award)
            awards.push_back(ItemOf(award.ItemId, award.ItemCount));
        Goals::FinishMission(session.Me(), request.MissionId);
        Goals::Tell(session, before);
        Reward(session, awards);
    }
    session.Send(Msg_Lobby2Client_ResponseGetMissionAward{{}, isGranted, request.MissionId});
}

void OnGetActivityAward(LobbySession& session, const Msg_Client2Lobby_RequestGetActivityAward& request) {
    Player& player = session.Me();
    // True if the award is among the daily or the weekly ones and can be taken now. An id that is
    // unknown, not yet reached or already taken fails here.
    const auto isOpen = [&](bool isWeekly) {
        return std::ranges::any_of(Goals::ActivityAwards(player, isWeekly),
                                   [&](const Msg_ActivityAward& award) {
                                       return award.Id == request.ActivityAwardId && award.State == CAN_GET;
                                   });
    };
    Msg_Lobby2Client_ResponseGetActivityAward result;
    result.GetResult = isOpen(false) || isOpen(true);
    if (result.GetResult) {
        const Tab_ActicityAwardConfig* row =
            TableManager::GetActicityAwardConfigByID(request.ActivityAwardId, 0);
        // This note is what the answer below is read from, and it keeps the award from being shown
        // as untaken.
        player.goals.takenActivityAwards.push_back(request.ActivityAwardId);
        Reward(session, {ItemOf(row->ItemId, row->ItemCount)});
    }
    // Asked after the award is noted, so that it goes by the changed goals.
    result.CanGetAward = Goals::CanGetAward(player);
    result.ActivityAwardId = request.ActivityAwardId;
    // Also true for an award taken earlier. A second request thus gets a GetResult of false but
    // the state GOT, while one that was never taken gets 0.
    const bool isTaken = std::ranges::count(player.goals.takenActivityAwards, request.ActivityAwardId) > 0;
    result.ActivityAwardState = isTaken ? GOT : 0;
    session.Send(result);
}

void OnGetLoginAward(LobbySession& session, const Msg_Client2Lobby_RequestGetLoginAward&) {
    Player& player = session.Me();
    const Tab_LoginAward* row = TableManager::GetLoginAwardByID(player.goals.loginAward, 0);
    // The flag allows one award until it is cleared elsewhere; a loginAward without a row grants
    // nothing.
    const bool isGranted = row && !player.goals.hasLoginAward;
    if (isGranted) {
        player.goals.hasLoginAward = true;
        Reward(session, {ItemOf(row->ItemId, row->ItemCount)});
    }
    // Tells whether this is the last row of the table, granted just now or not. The list of keys
    // is read only if a row was found.
    const bool isLast = row && TableManager::GetLoginAwardKeysList().back() == player.goals.loginAward;
    session.Send(Msg_Lobby2Client_ResponseGetLoginAward{{}, isGranted, isLast});
}

void OnGetAchievementAward(LobbySession& session, const Msg_Client2Lobby_RequestGetAchivementAward& request) {
    using Type = Msg_Lobby2Client_ResponseGetAchivementAward::ResultType;
    // One copy serves twice: the state is checked in it, and Goals::Tell gets it as the player
    // before the change.
    const Player before = session.Me();
    const bool isGranted =
        std::ranges::any_of(before.goals.achievements, [&](const Msg_Achievement& achievement) {
            return achievement.Id == request.Id && achievement.State == CAN_GET;
        });
    if (isGranted) {
        Goals::FinishAchievement(session.Me(), request.Id);
        Goals::Tell(session, before);
    }
    session.Send(Msg_Lobby2Client_ResponseGetAchivementAward{{}, isGranted ? Type::SUCCESS : Type::FAILED});
}

void OnGetStarBonus(LobbySession& session, const Msg_Client2Lobby_RequestGetStarBonus& request) {
    using Type = Msg_Lobby2Client_ResponseGetStarBonus::ResultType;
    Player& player = session.Me();
    // A copy of its own, so bonus stays valid while the player's goals change below.
    const std::vector<Msg_StarBonus> bonuses = Goals::Stars(player).StarBonus;
    const auto bonus = std::ranges::find(bonuses, request.StarBonusId, &Msg_StarBonus::Id);
    const bool isGranted = bonus != bonuses.end() && bonus->State == CAN_GET;
    if (isGranted) {
        const Tab_StarBonus* row = TableManager::GetStarBonusByID(request.StarBonusId, 0);
        player.goals.takenStarBonuses.push_back(request.StarBonusId);
        Items items;
        // A row may have unused places, whose item id isn't positive.
        for (int32_t i = 0; i < row->GetBonusCount(); ++i)
            if (row->GetBonusbyIndex(i) > 0)
                items.push_back(ItemOf(row->GetBonusbyIndex(i), row->GetBonusNumbyIndex(i)));
        Reward(session, items);
    }
    // Stars is worked out again, so that the client gets the bonuses as they stand after this one
    // is taken.
    session.Send(Msg_Lobby2Client_ResponseGetStarBonus{
        {}, isGranted ? Type::SUCCESS : Type::FAILED, Goals::Stars(player)});
}

// Those that he has reached and not been awarded for.
void OnGetAwardedLevels(LobbySession& session, const LuaMsg_Client2Lobby_RequestGetAwardBadgeLevels&) {
    const Player& player = session.Me();
    LuaMsg_Lobby2Client_ResponseGetAwardBadgeLevels levels;
    // With awardedLevel 3 and level 6, it looks at 4, 5 and 6 and names those that have a row.
    for (int32_t level = player.awardedLevel + 1; level <= player.level; ++level)
        if (TableManager::GetBadgeAwardListByID(level, 0))
            levels.BadgeLevels.push_back(level);
    session.Send(levels);
}

// With those before it.
void OnGetLevelAward(LobbySession& session, const LuaMsg_Client2Lobby_RequestGetBadgeAward& request) {
    using Code = LuaMsg_Lobby2Client_ResponseGetBadgeAward::ResultCode;
    Player& player = session.Me();
    Items awards;
    // The smaller of the two levels is the limit, so he can't claim beyond what he has reached:
    // from 3, asking for 9 at level 6, he gets 4, 5 and 6. The increment sits in the lookup, so
    // awardedLevel moves on even where there is no row or no room for the item. That ends the
    // loop, and such a level isn't looked at again.
    while (player.awardedLevel < std::min(request.Level, player.level))
        if (const Tab_BadgeAwardList* row = TableManager::GetBadgeAwardListByID(++player.awardedLevel, 0);
            row && HasRoomFor(player, row->ItemId))
            Add(awards, row->ItemId, row->Count);
    Reward(session, awards);
    // Success means that at least one award was gathered on the way.
    session.Send(LuaMsg_Lobby2Client_ResponseGetBadgeAward{{}, awards.empty() ? Code::FAIL : Code::SUCCESS});
}

} // namespace

// The handlers can't be named outside this file, so a new one must be listed here to be found.
const std::vector<Answer> GOAL_ANSWERS = {
    Answer::To<&OnReplaceMission>(),      Answer::To<&OnGetMissionAward>(),
    Answer::To<&OnGetActivityAward>(),    Answer::To<&OnGetLoginAward>(),
    Answer::To<&OnGetAchievementAward>(), Answer::To<&OnGetStarBonus>(),
    Answer::To<&OnGetAwardedLevels>(),    Answer::To<&OnGetLevelAward>(),
};

} // namespace client
