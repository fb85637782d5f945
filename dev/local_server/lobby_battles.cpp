// The way into a battle and out of it.

#include "local_server/lobby.h"
#include "protocol/lobby_messages.h"

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

// Whether the player has a battle to come back to.
void OnRequestRoomInfo(LobbySession& session, const Msg_Client2Lobby_RequestRoomInfo&) {
    session.Send(Msg_Lobby2Client_ResponseRoomInfo());
}

void OnRequestQuitBattle(LobbySession& session, const Msg_Client2Lobby_RequestQuitBattle&) {
    session.Send(Msg_Lobby2Client_RequestQuitBattleResult());
}

} // namespace

const std::vector<Answer> BATTLE_ANSWERS = {
    Answer::To<&OnRequestRoomInfo>(),
    Answer::To<&OnRequestQuitBattle>(),
};

} // namespace client
