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
constexpr ptrdiff_t KEPT = 50; // lines of everybody, and of each friend that somebody hasn't heard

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
    if (std::ranges::count(other->unheardLines, me.guid, &Msg_FriendChatMsg::SenderGuid) >= KEPT)
        return false; // he would never hear it
    other->unheardLines.push_back({{}, me.guid, to, {words}});
    if (LobbySession* theirs = session.Home().Find(to))
        Tell(*theirs, other->unheardLines.back());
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

// Whether anybody will hear it.
bool Say(LobbySession& session, bool isForFriend, uint64_t to, const std::string& words) {
    Player& me = session.Me();
    if (words.empty() || Text::Length(words) > LONGEST || !me.toSay.Take())
        return false;
    if (!isForFriend)
        SayToAll(session, words);
    else if (!SayToFriend(session, to, words))
        return false;
    me.saidLines.push_back({to, words});
    return true;
}

void TellWorldLines(LobbySession& session, uint64_t last) {
    using Type = Msg_Lobby2Client_ResponseWorldChatMsg::ResultType;
    const std::vector<Msg_UserChatInfo>& lines = session.Home().worldLines;
    Msg_Lobby2Client_ResponseWorldChatMsg answer;
    answer.Result = Type::SUCCESS;
    std::ranges::copy_if(lines, std::back_inserter(answer.Msgs),
                         [&](const Msg_UserChatInfo& line) { return line.LatestChatId > last; });
    session.toldWorldLine = lines.empty() ? 0 : lines.back().LatestChatId;
    session.Send(answer);
}

// Whoever the message names as its sender, it is who is signed in here.
void OnSay(LobbySession& session, const Msg_Client2Lobby_SendChatMsg& request) {
    const std::string words = TextHelper::GetFilterString(request.ChatInfo);
    const uint64_t guid = session.Me().guid;
    const bool isForFriend = request.ChatChannel == FRIEND_CHANNEL;
    const uint64_t to = isForFriend ? request.ReceiverGuid : 0;
    const bool isSaid = IsSaidAgain(session.Me(), to, words) || Say(session, isForFriend, to, words);
    // Each line is answered in its turn, so that his client knows which one is refused.
    if (!isSaid)
        session.Send(Msg_Lobby2Client_ReceiveChatMsg{{}, false, {}});
    else if (isForFriend)
        Tell(session, {{}, guid, to, {words}});
    else
        TellWorldLines(session, session.toldWorldLine);
}

void OnGetWorldLines(LobbySession& session, const Msg_Client2Lobby_RequestWorldChatMsg& request) {
    TellWorldLines(session, request.LatestChatId);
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
