// Friends, and who would like to be one.

#include "core/text.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/letters.h"
#include "local_server/players/player_names.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

// Keeps friendships and the requests that lead to them. A request waits in the friendRequests of
// the player who was asked, until he decides or the asker is accepted by asking in turn. Decide is
// the one place where a friendship begins, and it writes both players' lists, as OnUnfriend clears
// both, so the two should stay in step. Players are changed whether or not they are connected,
// while Home().Find gives the session, if there is one, through which the other side hears of it.
bool Has(const std::vector<uint64_t>& guids, uint64_t guid) {
    return std::ranges::count(guids, guid) > 0;
}

// Built afresh from the player at each call, so name, level and state are those of now.
// FriendExtraInfo and Time are left for the caller, as they belong to a request and not to a
// player.
LuaMsg_FriendInfo Describe(Lobby& lobby, const Player& player) {
    LuaMsg_FriendInfo info;
    info.FriendGuid = player.guid;
    info.FriendName = player.name;
    info.FriendLevel = player.level;
    info.FriendIsBoy = player.look.isBoy;
    info.FriendState = lobby.StateOf(player.guid);
    info.FriendScore = player.score;
    info.IconType = player.look.iconType;
    info.IconId = player.look.iconId;
    info.SocialIconUrl = player.look.socialIconUrl;
    info.IconBgId = player.look.iconBgId;
    return info;
}

void OnGetFriends(LobbySession& session, const LuaMsg_Client2Lobby_RequestFriendList&) {
    LuaMsg_Lobby2Client_ResponseFriendList list;
    // A guid for which no player is found is left out of the answer but stays in his list.
    for (const uint64_t guid : session.Me().friends)
        if (const Player* player = session.Home().Players().Find(guid))
            list.Friends.push_back(Describe(session.Home(), *player));
    list.IsHaveFriendRequest = !session.Me().friendRequests.empty();
    session.Send(list);
}

void OnGetRequests(LobbySession& session, const LuaMsg_Client2Lobby_RequestFriendRequestList&) {
    LuaMsg_Lobby2Client_ResponseFriendRequestList list;
    // The stored request supplies just the guid, the words and the time. The rest comes from the
    // asker as he is now.
    for (const LuaMsg_FriendInfo& request : session.Me().friendRequests)
        if (const Player* player = session.Home().Players().Find(request.FriendGuid)) {
            list.Friends.push_back(Describe(session.Home(), *player));
            list.Friends.back().FriendExtraInfo = request.FriendExtraInfo;
            list.Friends.back().Time = request.Time;
        }
    session.Send(list);
}

void OnHasRequests(LobbySession& session, const LuaMsg_Client2Lobby_RequestIsHaveFriendRequest&) {
    session.Send(LuaMsg_Lobby2Client_ResponseIsHaveFriendRequest{{}, !session.Me().friendRequests.empty()});
}

// By a part of the name, however it is written. Without one it proposes those who are here.
void OnSearch(LobbySession& session, const LuaMsg_Client2Lobby_RequestSearchfriend& request) {
    constexpr size_t MOST = 20;
    // Both names go through SoughtName, so that they are compared in the same form.
    const std::string wanted = SoughtName(request.FriendName);
    const Player& me = session.Me();
    LuaMsg_Lobby2Client_ResponseSearchfriend found;
    // Two passes, so those who are here come first. MOST counts over both: with 15 found here, at
    // most 5 who are away can follow.
    for (const bool isHere : {true, false})
        for (const auto& player : session.Home().Players().All())
            if (player.get() != &me && (session.Home().Find(player->guid) != nullptr) == isHere &&
                SoughtName(player->name).find(wanted) != std::string::npos &&
                !Has(me.friends, player->guid) && found.SearchFriends.size() < MOST)
                found.SearchFriends.push_back(Describe(session.Home(), *player));
    session.Send(found);
}

// Only who has asked can become a friend this way.
void Decide(LobbySession& session, uint64_t guid, bool isWelcome) {
    Player& me = session.Me();
    // The request goes whatever he decides. The count then tells whether there was one at all.
    const size_t count = std::erase_if(
        me.friendRequests, [&](const LuaMsg_FriendInfo& each) { return each.FriendGuid == guid; });
    Player* other = session.Home().Players().Find(guid);
    // Without the test of count, a client could make anybody his friend by agreeing to a request
    // that was never made.
    if (count == 0 || !isWelcome || !other || Has(me.friends, guid))
        return;
    // Both lists must change together, since each player's own is what his client is shown.
    me.friends.push_back(guid);
    other->friends.push_back(me.guid);
    // If he had asked the other as well, that request is settled now and mustn't stay behind.
    std::erase_if(other->friendRequests,
                  [&](const LuaMsg_FriendInfo& each) { return each.FriendGuid == me.guid; });
    if (LobbySession* theirs = session.Home().Find(guid))
        theirs->Send(LuaMsg_Lobby2Client_ResponseAgreeToAddFriend()); // his list has changed
}

void OnAdd(LobbySession& session, const LuaMsg_Client2Lobby_RequestAddfriend& request) {
    using Code = LuaMsg_Lobby2Client_ResponseAddfriend::ResultCode;
    const Player& me = session.Me();
    Player* other = session.Home().Players().Find(request.FriendGuid);
    // Himself is tested first, to get a code of his own. A guid without a player is answered like
    // one who is a friend already. Past this point other isn't null.
    if (other == &me || Has(me.friends, request.FriendGuid) || !other)
        return session.Send(
            LuaMsg_Lobby2Client_ResponseAddfriend{{}, other == &me ? Code::IS_MYSELF : Code::FRIEND});
    // The other is waiting for an answer already, so asking him counts as agreeing. Decide needs
    // that request in the list, which has just been proved.
    if (std::ranges::count(me.friendRequests, other->guid, &LuaMsg_FriendInfo::FriendGuid) > 0) {
        Decide(session, other->guid, true); // both have asked
        session.Send(LuaMsg_Lobby2Client_ResponseAgreeToAddFriend());
        return session.Send(LuaMsg_Lobby2Client_ResponseAddfriend{{}, Code::FRIEND});
    }
    // Asking again replaces the old request, with new words and a new time, and isNew keeps the
    // other from being notified twice.
    const bool isNew = std::erase_if(other->friendRequests, [&](const LuaMsg_FriendInfo& each) {
                           return each.FriendGuid == me.guid;
                       }) == 0;
    constexpr size_t MOST = 100, LONGEST = 100;
    // The oldest makes room, as new ones are added at the end. His own earlier request is already
    // gone here: with 100 waiting, his among them, 99 are left and nobody else's is dropped.
    if (other->friendRequests.size() >= MOST)
        other->friendRequests.erase(other->friendRequests.begin());
    LuaMsg_FriendInfo& asked = other->friendRequests.emplace_back();
    asked.FriendGuid = me.guid;
    asked.FriendExtraInfo = Text::Cut(request.VerificationInfo, 0, LONGEST);
    asked.Time = TimeText();
    // Who isn't connected gets no notice; the request waits in his list until he asks for it.
    if (LobbySession* theirs = session.Home().Find(other->guid); theirs && isNew)
        theirs->Send(LuaMsg_Lobby2Client_ResponseIsHaveFriendRequest{{}, true});
    session.Send(LuaMsg_Lobby2Client_ResponseAddfriend{{}, Code::SUCCESS});
}

void OnAgree(LobbySession& session, const LuaMsg_Client2Lobby_RequestAgreeToAddFriend& request) {
    Decide(session, request.FriendGuid, true);
    session.Send(LuaMsg_Lobby2Client_ResponseAgreeToAddFriend());
}

void OnRefuse(LobbySession& session, const LuaMsg_Client2Lobby_RequestRefuseToAddFriend& request) {
    Decide(session, request.FriendGuid, false);
    session.Send(LuaMsg_Lobby2Client_ResponseRefuseToAddFriend());
}

void OnAgreeAll(LobbySession& session, const LuaMsg_Client2Lobby_RequestAgreeAllFriendRequest& request) {
    // Goes through the guids of the message, not through friendRequests, from which Decide erases.
    // Guids that haven't asked change nothing.
    for (const uint64_t guid : request.RequestGuids)
        Decide(session, guid, true);
    session.Send(LuaMsg_Lobby2Client_ResponseAgreeAllFriendRequest());
}

void OnRefuseAll(LobbySession& session, const LuaMsg_Client2Lobby_RequestRefuseAllFriendRequest& request) {
    // Refusing just removes the requests, and the askers aren't told.
    for (const uint64_t guid : request.RequestGuids)
        Decide(session, guid, false);
    session.Send(LuaMsg_Lobby2Client_ResponseRefuseAllFriendRequest());
}

void OnUnfriend(LobbySession& session, const LuaMsg_Client2Lobby_RequestUnfriend& request) {
    // Whether he was a friend decides if the other is told below. The one who asked gets his
    // answer either way.
    const bool wasFriend = std::erase(session.Me().friends, request.FriendGuid) > 0;
    if (Player* other = session.Home().Players().Find(request.FriendGuid))
        std::erase(other->friends, session.Me().guid);
    if (LobbySession* theirs = session.Home().Find(request.FriendGuid); theirs && wasFriend)
        theirs->Send(LuaMsg_Lobby2Client_ResponseUnfriend());
    session.Send(LuaMsg_Lobby2Client_ResponseUnfriend());
}

} // namespace

// A handler takes part by being listed here; the order follows that of the functions above.
const std::vector<Answer> FRIEND_ANSWERS = {
    Answer::To<&OnGetFriends>(), Answer::To<&OnGetRequests>(), Answer::To<&OnHasRequests>(),
    Answer::To<&OnSearch>(),     Answer::To<&OnAdd>(),         Answer::To<&OnAgree>(),
    Answer::To<&OnRefuse>(),     Answer::To<&OnAgreeAll>(),    Answer::To<&OnRefuseAll>(),
    Answer::To<&OnUnfriend>(),
};

} // namespace client
