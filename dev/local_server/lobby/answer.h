#pragma once

#include "protocol/any_message.h"

#include <vector>

namespace client {

class LobbySession;

inline constexpr int32_t DONE = 0, REFUSED = 1; // the result in most answers

// What the lobby does about one message. To add an answer, write a function in the file of its subject and
// name it in the list at that file's end; native messages and those of the scripts go alike:
//
//   void OnRename(LobbySession& session, const LuaMsg_Client2Lobby_RequestRename& request) {
//       session.Me().name = request.NewName;
//       session.Send(LuaMsg_Lobby2Client_ResponseRename());
//   }
//   ...
//   const std::vector<Answer> PROFILE_ANSWERS = {Answer::To<&OnRename>(), ...};
//
// A file's list is declared below and gathered in lobby.cpp. What a function changes in the players is saved
// before the client hears its answer. What the server must remember goes into player.h.
struct Answer {
    const MessageInfo* question;
    void (*run)(LobbySession& session, const AnyMessage& message);
    bool isForStrangers = false; // also before the client has entered with a role

    template <auto Function>
    static Answer To() {
        return Make<Function>(Function);
    }
    template <auto Function>
    static Answer ToStrangers() {
        Answer answer = Make<Function>(Function);
        answer.isForStrangers = true;
        return answer;
    }

private:
    template <auto Function, AMessage M>
    static Answer Make(void (*)(LobbySession&, const M&)) {
        return {&M::s_Info, [](LobbySession& session, const AnyMessage& message) {
                    Function(session, *message.As<M>());
                }};
    }
};

extern const std::vector<Answer> LOGIN_ANSWERS, BATTLE_ANSWERS, PROFILE_ANSWERS, TRIBE_ANSWERS, CARD_ANSWERS,
    BAG_ANSWERS, BOX_ANSWERS, GOAL_ANSWERS, MAIL_ANSWERS, FRIEND_ANSWERS, CHAT_ANSWERS, RANK_ANSWERS,
    TEAM_ANSWERS, MASTER_ANSWERS, ABSENT_ANSWERS;

} // namespace client
