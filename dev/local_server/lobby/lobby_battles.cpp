// The way into a battle and out of it.

#include "config/text/text_helper.h"
#include "core/clock.h"
#include "core/text.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

Matches& MatchesOf(const LobbySession& session) {
    return session.Home().GetMatches();
}

// Nobody leaves his friends behind: who calls as one of them joins him hasn't heard it yet. Whom he has
// invited comes along, if it's that battle.
void OnRequestMatch(LobbySession& session, const LuaMsg_Client2Lobby_RequestMatch& wish) {
    using Code = LuaMsg_Lobby2Client_RequestMatchResult::ResultCode;
    if (const BattleRoom* room = MatchesOf(session).RunningBattle(session.Me().guid))
        return MatchesOf(session).Lead(session, *room);
    Team* team = session.Home().teams.Of(session.Me().guid);
    if (team && team->members.size() > 1)
        return session.Send(LuaMsg_Lobby2Client_CancelMatchResult());
    const bool isDone = MatchesOf(session).Join(session.Me().guid, wish.BattleId);
    if (team)
        team->matchStart = wish.BattleId == team->battleId ? Clock::UnixMilliseconds() / 1000 : 0;
    session.Send(
        LuaMsg_Lobby2Client_RequestMatchResult{{}, wish.BattleId, isDone ? Code::SUCCESS : Code::EXCEPTION});
    session.Home().TellFriends(session.Me());
}

// Who does so as the tribes are found has left the battle. Who stays at the camp isn't ready any more.
void OnCancelMatch(LobbySession& session, const LuaMsg_Client2Lobby_RequestCancelMatch&) {
    const uint64_t guid = session.Me().guid;
    if (Team* team = session.Home().teams.Of(guid); team && team->matchStart) {
        session.Home().teams.SetReady(guid, false);
        session.Home().teams.EndMatch(*team); // which tells all of them
    } else {
        MatchesOf(session).Cancel(guid);
        if (std::exchange(session.Me().isAtBattle, false))
            MatchesOf(session).Rooms().Leave(guid);
        session.Send(LuaMsg_Lobby2Client_CancelMatchResult());
    }
    session.Home().TellFriends(session.Me());
}

void OnGetMatchUserCount(LobbySession& session, const LuaMsg_Client2Lobby_GetCurMatchUserCount&) {
    session.Send(LuaMsg_Lobby2Client_GetCurMatchUserCountResult{
        {}, MatchesOf(session).WaitingCount(session.Me().guid)});
}

// Who asks from within a battle that he can't reach may yet see its end.
void OnRequestRoomInfo(LobbySession& session, const Msg_Client2Lobby_RequestRoomInfo&) {
    Msg_Lobby2Client_ResponseRoomInfo answer;
    const uint64_t guid = session.Me().guid;
    if (const BattleRoom* room = session.Me().isAtBattle ? MatchesOf(session).Rooms().Of(guid)
                                                         : MatchesOf(session).RunningBattle(guid)) {
        session.Me().isAtBattle = answer.HasRoom = true;
        answer.Ip = session.OwnAddress();
        answer.Port = MatchesOf(session).Rooms().Port();
        answer.AuthKey = room->Find(guid)->AuthKey;
        answer.BattleId = room->GetInfo().battleId;
        MatchesOf(session).Cancel(guid);
    } else {
        MatchesOf(session).Rooms().Leave(guid); // who is back after its end is paid at once
    }
    session.Send(answer);
    if (!answer.HasRoom)
        MatchesOf(session).TellDifferent(session);
}

// In the place of a rank he tells of waves, in that of his name whom he has beaten.
void OnDeeds(LobbySession& session, const LuaMsg_PlayerCombatSettlementData& deeds) {
    constexpr size_t LONGEST = 60;
    if (!MatchesOf(session).Rooms().Of(session.Me().guid))
        return; // told again, and settled already
    session.Me().beaten = TextHelper::GetFilterString(Text::Cut(deeds.UserName, 0, LONGEST));
    MatchesOf(session).NoteDeeds(session.Me().guid,
                                 {deeds.EliminateTribeNum, deeds.EliminateMerNum, deeds.Rank});
}

// He is on his way to the lobby when he hears what it has brought.
void OnRequestQuitBattle(LobbySession& session, const Msg_Client2Lobby_RequestQuitBattle&) {
    session.Send(Msg_Lobby2Client_RequestQuitBattleResult());
    MatchesOf(session).Rooms().Leave(session.Me().guid);
    if (!session.hasSettlement) // he left over another line, or at the server before this one
        Matches::TellSettlement(session);
}

using ResultType = Msg_Lobby2Client_ResponseCombatResult::ResultType;

void SendResult(LobbySession& session, ResultType type) {
    session.Send(Msg_Lobby2Client_ResponseCombatResult{{}, type, session.Me().battleCount});
}

// Of a battle that only the client has seen. He sends the records of his team.
void OnRequestSettlement(LobbySession& session, const Msg_Client2Lobby_RequestBattleSettlement& request) {
    Matches::Records records = request.PlayerCombatInfos;
    const uint64_t guid = session.Me().guid;
    const auto own = std::ranges::find(records, guid, &CommonMessage::Msg_PlayerCombatData::UserGuid);
    if (own == records.end())
        return SendResult(session, ResultType::EXCEPTION);
    std::rotate(records.begin(), own, own + 1);
    MatchesOf(session).Settle(guid, records, 0);
    SendResult(session, session.hasSettlement ? ResultType::SUCESS : ResultType::EXCEPTION);
}

// Of the online battle that he is in, or has just left.
void OnRequestResult(LobbySession& session, const Msg_Client2Lobby_RequestCombatResult&) {
    Matches& matches = MatchesOf(session);
    const uint64_t guid = session.Me().guid;
    if (const BattleRoom* room = matches.Rooms().Of(guid)) {
        if (room->Results().ResultOf(guid).empty())
            return SendResult(session, ResultType::UNDONE);
        matches.Rooms().Leave(guid);
    } else {
        Matches::TellSettlement(session);
    }
    SendResult(session, session.hasSettlement ? ResultType::SUCESS : ResultType::EXCEPTION);
}

// Once more, of the last battle.
void OnRequestLastSettlement(LobbySession& session, const LuaMsg_Client2Lobby_RequestBattleSettlement&) {
    Matches::TellSettlement(session);
}

} // namespace

const std::vector<Answer> BATTLE_ANSWERS = {
    Answer::To<&OnRequestLastSettlement>(),
    Answer::To<&OnRequestMatch>(),
    Answer::To<&OnCancelMatch>(),
    Answer::To<&OnGetMatchUserCount>(),
    Answer::To<&OnRequestRoomInfo>(),
    Answer::To<&OnRequestQuitBattle>(),
    Answer::To<&OnRequestSettlement>(),
    Answer::To<&OnRequestResult>(),
    Answer::To<&OnDeeds>(),
};

} // namespace client
