// The way into a battle and out of it.

#include "local_server/goals.h"
#include "local_server/lobby.h"
#include "local_server/matches.h"
#include "local_server/possessions.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

// The session knows only its lobby; queues, rooms and settlements are reached through that, so the
// handlers here share one Matches.
Matches& MatchesOf(const LobbySession& session) {
    return session.Home().GetMatches();
}

// Success means only that he now waits in a queue. Join refuses a battle that has no row for
// online play. The way into the room comes later, from Matches::Begin.
void OnRequestMatch(LobbySession& session, const LuaMsg_Client2Lobby_RequestMatch& wish) {
    using Code = LuaMsg_Lobby2Client_RequestMatchResult::ResultCode;
    const bool isDone = MatchesOf(session).Join(session.Me().guid, wish.BattleId, wish.VersionId);
    session.Send(
        LuaMsg_Lobby2Client_RequestMatchResult{{}, wish.BattleId, isDone ? Code::SUCCESS : Code::EXCEPTION});
}

void OnCancelMatch(LobbySession& session, const LuaMsg_Client2Lobby_RequestCancelMatch&) {
    MatchesOf(session).Cancel(session.Me().guid);
    // A player without a team, or whose team isn't starting a match, just leaves the queue. The
    // result is sent in every case, also when he waited nowhere.
    if (Team* team = session.Home().teams.Of(session.Me().guid); team && team->matchStart)
        session.Home().teams.EndMatch(*team);
    session.Send(LuaMsg_Lobby2Client_CancelMatchResult());
}

void OnGetMatchUserCount(LobbySession& session, const LuaMsg_Client2Lobby_GetCurMatchUserCount&) {
    session.Send(LuaMsg_Lobby2Client_GetCurMatchUserCountResult{{}, MatchesOf(session).WaitingCount()});
}

// Whether the player has a battle to come back to.
void OnRequestRoomInfo(LobbySession& session, const Msg_Client2Lobby_RequestRoomInfo&) {
    Msg_Lobby2Client_ResponseRoomInfo answer;
    BattleRooms& rooms = MatchesOf(session).Rooms();
    const uint64_t guid = session.Me().guid;
    // A room counts only while it has no result for him. Once ResultOf has records the battle is
    // over for him, and OnRequestResult is the way to fetch them.
    if (const BattleRoom* room = rooms.Of(guid); room && room->ResultOf(guid).empty()) {
        answer.HasRoom = true;
        answer.Ip = session.OwnAddress();
        answer.Port = rooms.Port();
        // Needs no check, as Of(guid) has just named this as the room that he is in.
        answer.AuthKey = room->Find(guid)->AuthKey;
        answer.BattleId = room->GetInfo().battleId;
    }
    session.Send(answer);
}

void OnRequestQuitBattle(LobbySession& session, const Msg_Client2Lobby_RequestQuitBattle&) {
    MatchesOf(session).Rooms().Leave(session.Me().guid);
    session.Send(Msg_Lobby2Client_RequestQuitBattleResult());
}

using ResultType = Msg_Lobby2Client_ResponseCombatResult::ResultType;

// Null stands for no settlement: then only the EXCEPTION goes out, still with his count of
// battles. Otherwise the settlement is sent before the SUCESS that reports it.
void SendSettlement(LobbySession& session, const Matches::Settlement* settlement) {
    const Player& player = session.Me();
    if (settlement) {
        TellPossessions(session, {SUPPLY_BOX});
        session.Send(*settlement);
    }
    session.Send(Msg_Lobby2Client_ResponseCombatResult{
        {}, settlement ? ResultType::SUCESS : ResultType::EXCEPTION, player.battleCount});
}

void Settle(LobbySession& session, const Matches::Records& records, int32_t battleId) {
    // A copy and not a reference: Settle may change the player, and Goals::Tell sends only what
    // differs from this state. A reference would compare him with himself, and nothing would be
    // told.
    const Player before = session.Me();
    const Matches::Settlement& settlement = MatchesOf(session).Settle(session.Me(), records, battleId);
    SendSettlement(session, &settlement);
    Goals::Tell(session, before);
}

// Of a battle that only the client has seen. He sends the records of his team.
void OnRequestSettlement(LobbySession& session, const Msg_Client2Lobby_RequestBattleSettlement& request) {
    // A copy, since the order is changed below and the request is const.
    Matches::Records records = request.PlayerCombatInfos;
    const auto own =
        std::ranges::find(records, session.Me().guid, &CommonMessage::Msg_PlayerCombatData::UserGuid);
    // Records without his own guid settle nothing and are answered with EXCEPTION.
    if (own == records.end())
        return SendSettlement(session, nullptr);
    // Matches::Settle takes the first record for the player's own. The others keep their order: A,
    // B, own, D becomes own, A, B, D.
    std::rotate(records.begin(), own, own + 1);
    Settle(session, records, 0);
}

// Of the online battle that he is in, or has just left.
void OnRequestResult(LobbySession& session, const Msg_Client2Lobby_RequestCombatResult&) {
    Matches& matches = MatchesOf(session);
    Player& player = session.Me();
    const BattleRoom* room = matches.Rooms().Of(player.guid);
    // He has left the room already, so the settlement kept for him is sent again, or EXCEPTION
    // where there is none.
    if (!room)
        return SendSettlement(session, matches.LastSettlement(player.guid));
    // Copied, as the battle's id is below, because nothing may be read from the room after Leave.
    const Matches::Records records = room->ResultOf(player.guid);
    // Undecided for him as yet: he stays in the room and can ask again.
    if (records.empty())
        return session.Send(
            Msg_Lobby2Client_ResponseCombatResult{{}, ResultType::UNDONE, player.battleCount});
    const int32_t battleId = room->GetInfo().battleId;
    matches.Rooms().Leave(player.guid);
    Settle(session, records, battleId);
    session.Home().TellFriends(player);
}

// Once more, of the last battle.
void OnRequestLastSettlement(LobbySession& session, const LuaMsg_Client2Lobby_RequestBattleSettlement&) {
    // Without a settlement nothing is sent at all, unlike in SendSettlement.
    if (const Matches::Settlement* settlement = MatchesOf(session).LastSettlement(session.Me().guid))
        session.Send(*settlement);
}

} // namespace

// The handlers are in an unnamed namespace and get out only by this list, so a new one has to be
// added here.
const std::vector<Answer> BATTLE_ANSWERS = {
    Answer::To<&OnRequestLastSettlement>(), Answer::To<&OnRequestMatch>(),
    Answer::To<&OnCancelMatch>(),           Answer::To<&OnGetMatchUserCount>(),
    Answer::To<&OnRequestRoomInfo>(),       Answer::To<&OnRequestQuitBattle>(),
    Answer::To<&OnRequestSettlement>(),     Answer::To<&OnRequestResult>(),
};

} // namespace client
