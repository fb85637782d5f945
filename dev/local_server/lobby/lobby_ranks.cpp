// Who is how good.

#include "local_server/lobby/lobby.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

LuaMsg_RankInfo Describe(const Player& player, int32_t place, bool isMyself) {
    LuaMsg_RankInfo info;
    info.Guid = player.guid;
    info.IsMyself = isMyself;
    info.Rank = place;
    info.RankChange = player.placeChange;
    info.Score = player.score;
    info.MaxScore = std::max(player.maxScore, player.score);
    if (player.deeds.PlayCount > 0)
        info.ACE = static_cast<float>(player.winCount) / static_cast<float>(player.deeds.PlayCount);
    info.KDA =
        static_cast<float>(player.deeds.KillCount) / static_cast<float>(std::max(player.deeds.DeadCount, 1));
    info.Name = player.name;
    info.IsMale = player.isBoy;
    info.Level = player.level;
    info.SelfIntro = player.introduction;
    info.IconType = player.iconType;
    info.IconId = player.iconId;
    info.SocialIconUrl = player.socialIconUrl;
    info.IconBgId = player.iconBgId;
    return info;
}

// By their scores, whatever kind of list is asked for.
void OnGetRanks(LobbySession& session, const LuaMsg_Client2Lobby_RequestRankList& request) {
    constexpr int32_t FRIENDS = 1;
    constexpr size_t MOST = 50;
    const Player& me = session.Me();
    std::vector<const Player*> players;
    for (const auto& player : session.Home().Players().All())
        if (request.RankPlayerType != FRIENDS || player.get() == &me ||
            std::ranges::count(me.friends, player->guid) > 0)
            players.push_back(player.get());
    std::ranges::stable_sort(players, std::greater(), &Player::score);
    LuaMsg_Lobby2Client_ResponseRankList list;
    for (size_t i = 0; i < players.size(); ++i) {
        LuaMsg_RankInfo row = Describe(*players[i], static_cast<int32_t>(i) + 1, players[i] == &me);
        if (row.IsMyself)
            list.MyRankInfo = row;
        if (i < MOST)
            list.RankList.push_back(std::move(row));
    }
    list.RankPlayerNum = static_cast<int32_t>(players.size());
    session.Send(list);
}

// He hears it once.
void OnSeasonEnd(LobbySession& session, const LuaMsg_Client2Lobby_RequestSettleSeasonData&) {
    session.Send(LuaMsg_Lobby2Client_ResponseSettleSeasonData{{}, std::exchange(session.Me().seasonEnd, {})});
}

} // namespace

const std::vector<Answer> RANK_ANSWERS = {Answer::To<&OnGetRanks>(), Answer::To<&OnSeasonEnd>()};

} // namespace client
