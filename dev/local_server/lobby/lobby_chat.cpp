// Lines between friends and to everybody, and the notices that scroll by.

#include "config/text/text_helper.h"
#include "core/text.h"
#include "local_server/lobby/lobby.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;
using CommonMessage::Msg_FriendChatMsg;

namespace {

constexpr int32_t FRIEND_CHANNEL = 1;
constexpr size_t LONGEST = 200;
constexpr ptrdiff_t KEPT = 50; // lines of everybody, and of each friend of who is away

void Tell(LobbySession& session, const Msg_FriendChatMsg& line) {
    session.Send(Msg_Lobby2Client_ReceiveChatMsg{{}, true, {line}});
}

// A line may have arrived with a connection that broke before his client knew. Then that says it again, first
// of all.
bool IsSaidAgain(Player& me, uint64_t to, const std::string& words) {
    const auto line = std::ranges::find_if(me.saidLines, [&](const SaidLine& each) {
        return each.isOfLastConnection && each.to == to && each.words == words;
    });
    if (line == me.saidLines.end())
        return false;
    *line = {to, words}; // this connection may break, too
    return true;
}

bool SayToFriend(LobbySession& session, uint64_t to, const std::string& words) {
    const Player& me = session.Me();
    Player* other = session.Home().Players().Find(to);
    if (!other || std::ranges::count(me.friends, to) == 0)
        return false;
    const Msg_FriendChatMsg line{{}, me.guid, to, {words}};
    if (LobbySession* theirs = session.Home().Find(to)) {
        Tell(*theirs, line);
        if (std::ssize(other->toldLines) == KEPT)
            other->toldLines.erase(other->toldLines.begin());
        other->toldLines.push_back(line);
    } else if (std::ranges::count(other->unheardLines, me.guid, &Msg_FriendChatMsg::SenderGuid) < KEPT) {
        other->unheardLines.push_back(line);
    } else {
        return false; // he would never hear it
    }
    Tell(session, line);
    return true;
}

void SayToAll(LobbySession& session, const std::string& words) {
    const Player& me = session.Me();
    std::vector<Msg_UserChatInfo>& lines = session.Home().worldLines;
    const uint64_t id = lines.empty() ? 1 : lines.back().LatestChatId + 1;
    lines.push_back({{},
                     me.guid,
                     id,
                     words,
                     Msg_UserInfo{{},
                                  me.name,
                                  me.level,
                                  me.look.isBoy,
                                  me.score,
                                  me.look.iconType,
                                  me.look.iconId,
                                  me.look.socialIconUrl,
                                  me.look.iconBgId}});
    if (std::ssize(lines) > KEPT)
        lines.erase(lines.begin());
}

// Whoever the message names as its sender, it is who is signed in here.
void OnSay(LobbySession& session, const Msg_Client2Lobby_SendChatMsg& request) {
    const std::string words = TextHelper::GetFilterString(request.ChatInfo);
    Player& me = session.Me();
    const bool isForFriend = request.ChatChannel == FRIEND_CHANNEL;
    const uint64_t to = isForFriend ? request.ReceiverGuid : 0;
    if (IsSaidAgain(me, to, words)) {
        if (isForFriend)
            Tell(session, {{}, me.guid, to, {words}});
        return;
    }
    bool isSaid = !words.empty() && Text::Length(words) <= LONGEST && me.toSay.Take();
    if (isSaid && isForFriend)
        isSaid = SayToFriend(session, to, words);
    else if (isSaid)
        SayToAll(session, words);
    if (isSaid)
        me.saidLines.push_back({to, words});
    else
        session.Send(Msg_Lobby2Client_ReceiveChatMsg{{}, false, {}});
}

void OnGetWorldLines(LobbySession& session, const Msg_Client2Lobby_RequestWorldChatMsg& request) {
    using Type = Msg_Lobby2Client_ResponseWorldChatMsg::ResultType;
    Msg_Lobby2Client_ResponseWorldChatMsg answer;
    answer.Result = Type::SUCCESS;
    std::ranges::copy_if(
        session.Home().worldLines, std::back_inserter(answer.Msgs),
        [&](const Msg_UserChatInfo& line) { return line.LatestChatId > request.LatestChatId; });
    session.Send(answer);
}

// Nothing to tell. The client shows none of these.
void OnGetNotice(LobbySession& session, const Msg_Client2Lobby_RequestNoticeMessage&) {
    session.Send(Msg_Lobby2Client_RequestNoticeMessageResult{{}, "", "", ""});
}

} // namespace

const std::vector<Answer> CHAT_ANSWERS = {
    Answer::To<&OnSay>(),
    Answer::To<&OnGetWorldLines>(),
    Answer::To<&OnGetNotice>(),
};

} // namespace client
