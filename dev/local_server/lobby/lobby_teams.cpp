// Going into battle with friends.

#include "core/clock.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

Teams& TeamsOf(const LobbySession& session) {
    return session.Home().teams;
}

// The team that the player leads.
Team* Led(LobbySession& session) {
    Team* team = TeamsOf(session).Of(session.Me().guid);
    return team && team->members[0].guid == session.Me().guid ? team : nullptr;
}

// Which may have ended, or got another leader, without his hearing.
void TellTeam(LobbySession& session) {
    if (Team* team = TeamsOf(session).Of(session.Me().guid))
        TeamsOf(session).Tell(*team);
    else
        session.Send(LuaMsg_Lobby2Client_TeamStateChange_Response()); // he is in none
}

void OnGetFriends(LobbySession& session, const LuaMsg_Client2Lobby_GetTeamFriendList_Request&) {
    LuaMsg_Client2Lobby_GetTeamFriendList_Response list;
    for (const uint64_t guid : session.Me().friends)
        if (const Player* player = session.Home().Players().Find(guid))
            list.FirendList.push_back({{},
                                       guid,
                                       player->name,
                                       player->level,
                                       session.Home().StateOf(guid),
                                       player->look.iconId,
                                       player->look.iconType,
                                       player->look.iconId,
                                       player->look.socialIconUrl,
                                       player->look.iconBgId});
    session.Send(list);
}

void OnCreate(LobbySession& session, const LuaMsg_Client2Lobby_CreateTeam_Request& request) {
    LuaMsg_Lobby2Client_CreateTeam_Response result;
    result.IsSuccess = Teams::SizeFor(request.BattleId) > 0;
    if (result.IsSuccess)
        result.TeamInfo =
            TeamsOf(session).Describe(TeamsOf(session).Create(session.Me().guid, request.BattleId));
    session.Send(result);
}

using Invitation = LuaMsg_Lobby2Client_ReceivedTeamInvite_Response;
using Code = Invitation::ResultCode;

bool IsFriend(const LobbySession& session, uint64_t guid) {
    return std::ranges::count(session.Me().friends, guid) > 0;
}

// Why somebody can't come along now; NONE when he can.
Code Hindrance(LobbySession& session, uint64_t guid) {
    constexpr int32_t AWAY = 0, IN_BATTLE = 3;
    const int32_t state = session.Home().StateOf(guid);
    return state == AWAY ? Code::OFFLINE : state == IN_BATTLE ? Code::BUSY : Code::NONE;
}

void TellInvitation(LobbySession& session, const Player& from, const Team& team) {
    const LuaMsg_InviteFriendInfo info{{}, session.Me().guid, from.guid, from.name, from.level,
                                       1,  from.look.iconId};
    session.Send(Invitation{{}, info, team.battleId, Code::NONE});
}

Code Invite(LobbySession& session, const LuaMsg_Client2Lobby_InviteFriend_Request& request) {
    const Player& me = session.Me();
    if (!IsFriend(session, request.FriendGuid) || Teams::SizeFor(request.battleType) == 0)
        return Code::INVALID;
    if (const Code hindrance = Hindrance(session, request.FriendGuid); hindrance != Code::NONE)
        return hindrance;
    Team* team = TeamsOf(session).Of(me.guid);
    if (!team) {
        team = &TeamsOf(session).Create(me.guid, request.battleType);
        TeamsOf(session).Tell(*team);
    }
    if (TeamsOf(session).Of(request.FriendGuid) == team)
        return Code::SAME_TEAM;
    if (team->members.size() >= Teams::SizeFor(team->battleId))
        return Code::TEAM_IS_FULL;
    const Team::Invitation invitation{me.guid, request.FriendGuid};
    if (std::ranges::count(team->invitations, invitation) > 0)
        return Code::SUCCESS; // he has yet to answer that one
    team->invitations.push_back(invitation);
    TellInvitation(*session.Home().Find(request.FriendGuid), me, *team);
    return Code::SUCCESS;
}

// Names whom the result is about.
void TellResult(LobbySession& session, uint64_t guid, int32_t battleId, Code result) {
    LuaMsg_InviteFriendInfo info;
    info.InvitedFriendGuid = guid;
    info.SendInviteGuid = session.Me().guid;
    session.Send(Invitation{{}, info, battleId, result});
}

void OnInvite(LobbySession& session, const LuaMsg_Client2Lobby_InviteFriend_Request& request) {
    TellResult(session, request.FriendGuid, request.battleType, Invite(session, request));
}

// Those that nobody has answered, to him and by him: a dead line may have swallowed them, or the answers.
void TellInvitations(LobbySession& session) {
    const uint64_t me = session.Me().guid;
    for (const Team& team : TeamsOf(session).All())
        for (const auto& [from, to] : team.invitations)
            if (to == me && IsFriend(session, from))
                TellInvitation(session, *session.Home().Players().Find(from), team);
            else if (from == me)
                TellResult(session, to, team.battleId, Code::SUCCESS);
}

// Who has invited hears the answer. Who comes too late, too, also when his own battle was quicker.
void OnAnswerInvitation(LobbySession& session, const LuaMsg_Client2Lobby_AccpetInvite_Request& request) {
    const uint64_t me = session.Me().guid;
    Team* team = TeamsOf(session).Of(request.SendInviteGuid);
    if (team && team == TeamsOf(session).Of(me)) // they have asked each other
        return TeamsOf(session).Tell(*team);
    LuaMsg_Lobby2Client_AccpetInvite_Response answer;
    answer.AccpetInviteGuid = me;
    const bool isWanted = team &&
                          std::erase(team->invitations, Team::Invitation{request.SendInviteGuid, me}) > 0 &&
                          IsFriend(session, request.SendInviteGuid);
    if (request.IsAccpet && (!isWanted || Hindrance(session, me) != Code::NONE))
        return session.Send(answer);
    if (!isWanted)
        return;
    const size_t size = Teams::SizeFor(team->battleId);
    answer.IsAccpet = request.IsAccpet;
    answer.TeamNoo = team->number;
    answer.TeamType = static_cast<int32_t>(size);
    answer.IsTeamFull = team->members.size() >= size;
    if (request.IsAccpet && answer.IsTeamFull)
        session.Send(answer);
    else if (request.IsAccpet)
        TeamsOf(session).Join(*team, me);
    if (LobbySession* theirs = session.Home().Find(request.SendInviteGuid))
        theirs->Send(answer);
}

// Only who leads changes his team.
void OnChange(LobbySession& session, const LuaMsg_Client2Lobby_TeamStateChange_Request& request) {
    constexpr int32_t REMOVE = 1, OTHER_BATTLE = 2;
    Team* team = Led(session);
    if (!team)
        return;
    const bool isMember = TeamsOf(session).Of(request.ChangePlayerGuid) == team;
    if (request.OperatingType == REMOVE && isMember && request.ChangePlayerGuid != session.Me().guid) {
        TeamsOf(session).Leave(request.ChangePlayerGuid);
        if (LobbySession* theirs = session.Home().Find(request.ChangePlayerGuid))
            theirs->Send(LuaMsg_Lobby2Client_DeleteTeam_Response());
    } else if (request.OperatingType == OTHER_BATTLE &&
               Teams::SizeFor(request.BattleId) >= team->members.size()) {
        TeamsOf(session).ChooseBattle(*team, request.BattleId);
    }
}

void OnLeave(LobbySession& session, const LuaMsg_Client2Lobby_LeaveTeam_Request&) {
    TeamsOf(session).Leave(session.Me().guid);
    session.Send(LuaMsg_Lobby2Client_LeaveTeam_Response());
}

// For the battle that he has read: the leader may have chosen another one meanwhile. Whose own still runs is
// led back there: he may have given up joining it.
void OnReady(LobbySession& session, const LuaMsg_Client2Lobby_TeamReady_Request& request) {
    const uint64_t me = session.Me().guid;
    session.Send(LuaMsg_Lobby2Client_TeamReady_Response{{}, request.Ready});
    const BattleRoom* room = session.Home().GetMatches().RunningBattle(me);
    const Team* team = TeamsOf(session).Of(me);
    const bool isMeant = team && (request.BattleId == 0 || request.BattleId == team->battleId);
    TeamsOf(session).SetReady(me, request.Ready && isMeant && !room);
    TellTeam(session);
    if (room && request.Ready)
        session.Home().GetMatches().Lead(session, *room);
}

// The lobby's screen asks as it opens, so whoever was in a battle is back.
void OnGetTeam(LobbySession& session, const LuaMsg_Client2Lobby_RequestTeamInfo&) {
    if (std::exchange(session.Me().isAtBattle, false))
        session.Home().TellFriends(session.Me());
    TellTeam(session);
    TellInvitations(session);
}

// Nobody is torn out of a battle, or out of what it has brought: the leader hears whom he has to wait for.
void StartMatch(LobbySession& session, Team& team) {
    Matches& matches = session.Home().GetMatches();
    if (const BattleRoom* room = matches.RunningBattle(session.Me().guid))
        return matches.Lead(session, *room);
    matches.Rooms().Leave(session.Me().guid); // of one that is over he need not wait for the result
    for (const Team::Member& member : team.members)
        if (const Code hindrance = Hindrance(session, member.guid); hindrance != Code::NONE)
            return TellResult(session, member.guid, team.battleId, hindrance);
    if (std::ranges::all_of(team.members, &Team::Member::isReady))
        TeamsOf(session).StartMatch(team);
}

void OnStartMatch(LobbySession& session, const LuaMsg_Client2Lobby_StartTeamMatch_Request&) {
    if (Team* team = Led(session))
        StartMatch(session, *team);
    TellTeam(session);
}

} // namespace

const std::vector<Answer> TEAM_ANSWERS = {
    Answer::To<&OnGetFriends>(), Answer::To<&OnCreate>(),
    Answer::To<&OnInvite>(),     Answer::To<&OnAnswerInvitation>(),
    Answer::To<&OnChange>(),     Answer::To<&OnLeave>(),
    Answer::To<&OnReady>(),      Answer::To<&OnGetTeam>(),
    Answer::To<&OnStartMatch>(),
};

} // namespace client
