// Going into battle with friends.

#include "core/clock.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"

#include <algorithm>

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

void OnGetFriends(LobbySession& session, const LuaMsg_Client2Lobby_GetTeamFriendList_Request&) {
    LuaMsg_Client2Lobby_GetTeamFriendList_Response list;
    for (const uint64_t guid : session.Me().friends)
        if (const Player* player = session.Home().Players().Find(guid))
            list.FirendList.push_back({{},
                                       guid,
                                       player->name,
                                       player->level,
                                       session.Home().StateOf(guid),
                                       player->iconId,
                                       player->iconType,
                                       player->iconId,
                                       player->socialIconUrl,
                                       player->iconBgId});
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

Invitation::ResultCode Invite(LobbySession& session,
                              const LuaMsg_Client2Lobby_InviteFriend_Request& request) {
    using Code = Invitation::ResultCode;
    constexpr int32_t IN_BATTLE = 3;
    const Player& me = session.Me();
    if (std::ranges::count(me.friends, request.FriendGuid) == 0 || Teams::SizeFor(request.battleType) == 0)
        return Code::INVALID;
    LobbySession* theirs = session.Home().Find(request.FriendGuid);
    if (!theirs)
        return Code::OFFLINE;
    Team* team = TeamsOf(session).Of(me.guid);
    if (!team) {
        team = &TeamsOf(session).Create(me.guid, request.battleType);
        TeamsOf(session).Tell(*team);
    }
    if (TeamsOf(session).Of(request.FriendGuid) == team)
        return Code::SAME_TEAM;
    if (team->members.size() >= Teams::SizeFor(team->battleId))
        return Code::TEAM_IS_FULL;
    if (session.Home().StateOf(request.FriendGuid) == IN_BATTLE)
        return Code::BUSY;
    team->invited.insert(request.FriendGuid);
    const LuaMsg_InviteFriendInfo info{{}, request.FriendGuid, me.guid, me.name, me.level, 1, me.iconId};
    theirs->Send(Invitation{{}, info, team->battleId, Code::NONE});
    return Code::SUCCESS;
}

void OnInvite(LobbySession& session, const LuaMsg_Client2Lobby_InviteFriend_Request& request) {
    session.Send(Invitation{{}, std::nullopt, request.battleType, Invite(session, request)});
}

// Who has invited hears the answer. Who comes too late, too.
void OnAnswerInvitation(LobbySession& session, const LuaMsg_Client2Lobby_AccpetInvite_Request& request) {
    const uint64_t me = session.Me().guid;
    Team* team = TeamsOf(session).Of(request.SendInviteGuid);
    LuaMsg_Lobby2Client_AccpetInvite_Response answer;
    answer.AccpetInviteGuid = me;
    answer.IsAccpet = request.IsAccpet;
    if (!team || !team->invited.contains(me)) {
        answer.IsAccpet = false;
        return session.Send(answer);
    }
    const size_t size = Teams::SizeFor(team->battleId);
    answer.TeamNoo = team->number;
    answer.TeamType = static_cast<int32_t>(size);
    answer.IsTeamFull = team->members.size() >= size;
    if (request.IsAccpet && answer.IsTeamFull)
        session.Send(answer);
    else if (request.IsAccpet)
        TeamsOf(session).Join(*team, me);
    else
        team->invited.erase(me);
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
        team->battleId = request.BattleId;
        TeamsOf(session).Tell(*team);
    }
}

void OnLeave(LobbySession& session, const LuaMsg_Client2Lobby_LeaveTeam_Request&) {
    TeamsOf(session).Leave(session.Me().guid);
    session.Send(LuaMsg_Lobby2Client_LeaveTeam_Response());
}

void OnReady(LobbySession& session, const LuaMsg_Client2Lobby_TeamReady_Request& request) {
    session.Send(LuaMsg_Lobby2Client_TeamReady_Response{{}, request.Ready});
    if (Team* team = TeamsOf(session).Of(session.Me().guid)) {
        for (Team::Member& member : team->members)
            if (member.guid == session.Me().guid)
                member.isReady = request.Ready || &member == &team->members[0];
        TeamsOf(session).Tell(*team);
    }
}

void OnGetTeam(LobbySession& session, const LuaMsg_Client2Lobby_RequestTeamInfo&) {
    LuaMsg_Lobby2Client_TeamStateChange_Response state;
    if (const Team* team = TeamsOf(session).Of(session.Me().guid)) {
        state.TeamInfo = TeamsOf(session).Describe(*team);
        state.Matching = team->matchStart != 0;
        state.StartMatchTime = team->matchStart;
    }
    session.Send(state);
}

void OnStartMatch(LobbySession& session, const LuaMsg_Client2Lobby_StartTeamMatch_Request& request) {
    Team* team = Led(session);
    if (!team || !std::ranges::all_of(team->members, &Team::Member::isReady))
        return;
    for (const Team::Member& member : team->members)
        if (!session.Home().GetMatches().Join(member.guid, team->battleId, request.VersionId))
            return;
    team->matchStart = Clock::UnixMilliseconds() / 1000;
    for (const Team::Member& member : team->members)
        if (LobbySession* theirs = session.Home().Find(member.guid))
            theirs->Send(LuaMsg_Lobby2Client_StartTeamMatch_Response{
                {}, team->number, session.Me().guid, team->matchStart});
    TeamsOf(session).Tell(*team);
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
