// What the game's real servers offer and this one doesn't: the quiz, adverts, levels for money, challenges
// and activities. The client hears so, in place of waiting.

#include "local_server/lobby/lobby.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

// An answer without content says "no", or "none".
template <AMessage Reply, AMessage Question>
void SayNo(LobbySession& session, const Question&) {
    session.Send(Reply());
}

void OnGetAdReward(LobbySession& session, const Msg_Client2Lobby_GetAdReward&) {
    session.Send(
        Msg_Lobby2Client_GetAdRewardResult{{}, Msg_Lobby2Client_GetAdRewardResult::ResultType::FAILED, 0, 0});
}

// Nobody waits for an answer to these.
template <AMessage Message>
void Ignore(LobbySession&, const Message&) {}

template <AMessage Question, AMessage Reply>
Answer No() {
    return Answer::To<&SayNo<Reply, Question>>();
}

} // namespace

const std::vector<Answer> ABSENT_ANSWERS = {
    No<LuaMsg_Client2Lobby_GetNextQuestion, LuaMsg_Lobby2Client_GetNextQuestionResult>(),
    No<LuaMsg_Client2Lobby_AnswerQuestion, LuaMsg_Lobby2Client_AnswerQuestionResult>(),
    No<LuaMsg_Client2Lobby_RequestAdShow, LuaMsg_Lobby2Client_ResponseAdShow>(),
    No<LuaMsg_Client2Lobby_RequestBuyLevel, LuaMsg_Lobby2Client_ResponseBuyLevel>(),
    No<LuaMsg_Client2Lobby_RequestGetFirstChargeAward, LuaMsg_Lobby2Client_ResponseGetFirstChargeAward>(),
    No<LuaMsg_Client2Lobby_RequestChallengeMode, LuaMsg_Lobby2Client_ResponseChallengeMode>(),
    No<LuaMsg_Client2Lobby_RequestGetChallengeBattleAward,
       LuaMsg_Lobby2Client_ResponseGetChallengeBattleAward>(),
    No<LuaMsg_Client2Lobby_RequestGetUserActivity, LuaMsg_Lobby2Client_ResponseGetUserActivity>(),
    Answer::To<&OnGetAdReward>(),
    Answer::To<&Ignore<LuaMsg_Client2Lobby_SetTalentPageColRequest>>(),
    Answer::To<&Ignore<Msg_Client2Lobby_ShareSuccess>>(),
};

} // namespace client
