// The commands of the developers' console, for tests and for trying things out. Only who knows the password
// that the server was started with is heard.

#include "config/rows/text_id.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/letters.h"
#include "local_server/players/possessions.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

template <AMessage M>
bool IsMaster(const LobbySession& session, const M& command) {
    const std::string& password = session.Home().mastersPassword;
    return !password.empty() && command.PassWord == password;
}

void OnAddItems(LobbySession& session, const Msg_GM_Client2Lobby_AddBackpackItems& command) {
    Items items = command.BackpackItems;
    std::erase_if(items, [](const Msg_BackpackItem& item) { return item.ItemCount <= 0; });
    if (IsMaster(session, command))
        Reward(session, items);
}

// To all players when nobody is named. The mail's number goes with it as a gift of so many shells.
void OnSendMail(LobbySession& session, const Msg_GM_Client2Lobby_SendUserMail& command) {
    if (!IsMaster(session, command))
        return;
    for (const auto& player : session.Home().Players().All()) {
        if (!command.Users.empty() && std::ranges::count(command.Users, player->guid) == 0)
            continue;
        SendMail(*player, TextId::WELCOME, TextId::WELCOME_GIFT,
                 {ItemOf(SHELLS, std::max(command.MailId, 1))});
        if (LobbySession* theirs = session.Home().Find(player->guid))
            theirs->Send(ClientLobbyLuaMessage::LuaMsg_Lobby2Client_ResponseIsReadAllMails{{}, false});
    }
}

void OnScrollNotice(LobbySession& session, const Msg_GM_Client2Lobby_SendScrollNoticeMsg& command) {
    if (!IsMaster(session, command))
        return;
    for (LobbySession* each : session.Home().Sessions())
        if (each->HasEntered())
            each->Send(Msg_Lobby2Client_ResponseScrollNotice{{}, command.NoticeMsg, command.LoopTimes});
}

void OnRemoveIconFrame(LobbySession& session, const Msg_GM_Client2Lobby_RemoveIconFrame& command) {
    constexpr int32_t PLAIN = 1;
    Player& player = session.Me();
    if (!IsMaster(session, command) || std::ranges::count(command.IconFrameIds, player.look.iconBgId) == 0)
        return;
    player.look.iconBgId = PLAIN;
    session.Send(Msg_Lobby2Client_IconFrameRemoved{{}, PLAIN});
}

// There are no challenge battles to load anew.
void OnReloadChallenges(LobbySession&, const Msg_GM_Client2Lobby_ReLoadChallengeBattle&) {}

} // namespace

const std::vector<Answer> MASTER_ANSWERS = {
    Answer::To<&OnAddItems>(),        Answer::To<&OnSendMail>(),         Answer::To<&OnScrollNotice>(),
    Answer::To<&OnRemoveIconFrame>(), Answer::To<&OnReloadChallenges>(),
};

} // namespace client
