// Who is how good.

#include "local_server/lobby/lobby.h"
#include "local_server/players/letters.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

// The score with which he began this day.
int32_t MorningScore(const Player& player) {
    constexpr size_t DATE = 10; // letters of a time
    const std::string today = TimeText().substr(0, DATE);
    const auto& battles = player.battles;
    int32_t score = player.score;
    // Relies on the records being newest first: it walks back through today's battles and stops at
    // the first older one. With 130 points now and today's records 130 (+20) and 110 (+10), the
    // result is 100. Without a battle today it is the present score.
    for (size_t i = 0; i < battles.BattleRecordTime.size() && battles.BattleRecordTime[i].starts_with(today);
         ++i)
        score = battles.BattleRecordScore[i] - battles.BattleRecordChangeScore[i];
    return score;
}

// Of those whose scores are told, in the order in which the list has them: who has as many points as another
// one keeps his place before or behind him.
std::vector<int32_t> Places(const std::vector<int32_t>& scores) {
    std::vector<size_t> order(scores.size());
    std::iota(order.begin(), order.end(), 0);
    // Indices are sorted, not scores, so that each place can be written back to its owner. Scores
    // 30, 50, 30 give the order 1, 0, 2 and so the places 2, 1, 3.
    std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return scores[i]; });
    std::vector<int32_t> places(scores.size());
    for (size_t i = 0; i < order.size(); ++i)
        places[order[i]] = static_cast<int32_t>(i) + 1;
    return places;
}

LuaMsg_RankInfo Describe(const Player& player, int32_t place, int32_t formerPlace, bool isMyself) {
    LuaMsg_RankInfo info;
    info.Guid = player.guid;
    info.IsMyself = isMyself;
    info.Rank = place;
    // Positive when he has climbed: from place 5 to place 2 is 3.
    info.RankChange = formerPlace - place;
    info.Score = player.score;
    info.MaxScore = std::max(player.maxScore, player.score);
    // Without a battle the value keeps its default, as there is nothing to divide by.
    if (player.deeds.PlayCount > 0)
        info.ACE = static_cast<float>(player.winCount) / static_cast<float>(player.deeds.PlayCount);
    // At least one death is counted, so 7 kills without any give 7.
    info.KDA =
        static_cast<float>(player.deeds.KillCount) / static_cast<float>(std::max(player.deeds.DeadCount, 1));
    info.Name = player.name;
    info.IsMale = player.look.isBoy;
    info.Level = player.level;
    info.SelfIntro = player.introduction;
    info.IconType = player.look.iconType;
    info.IconId = player.look.iconId;
    info.SocialIconUrl = player.look.socialIconUrl;
    info.IconBgId = player.look.iconBgId;
    return info;
}

// By their scores, whatever kind of list is asked for.
void OnGetRanks(LobbySession& session, const LuaMsg_Client2Lobby_RequestRankList& request) {
    constexpr int32_t FRIENDS = 1;
    constexpr int32_t MOST = 50;
    const Player& me = session.Me();
    std::vector<const Player*> players;
    // He himself is always among them, even in a list of friends, so MyRankInfo gets filled.
    for (const auto& player : session.Home().Players().All())
        if (request.RankPlayerType != FRIENDS || player.get() == &me ||
            std::ranges::count(me.friends, player->guid) > 0)
            players.push_back(player.get());
    std::vector<int32_t> scores, morningScores;
    for (const Player* player : players) {
        scores.push_back(player->score);
        morningScores.push_back(MorningScore(*player));
    }
    // Both are counted among the chosen players only, so a list of friends starts at 1 and changes
    // are measured within the same circle.
    const std::vector<int32_t> places = Places(scores), formerPlaces = Places(morningScores);
    LuaMsg_Lobby2Client_ResponseRankList list;
    for (size_t i = 0; i < players.size(); ++i) {
        const bool isMe = players[i] == &me;
        if (!isMe && places[i] > MOST)
            continue;
        LuaMsg_RankInfo row = Describe(*players[i], places[i], formerPlaces[i], isMe);
        // The copy must come before the row is moved away. At place 73 he gets his own row here
        // but doesn't appear in the list.
        if (isMe)
            list.MyRankInfo = row;
        if (places[i] <= MOST)
            list.RankList.push_back(std::move(row));
    }
    // The rows were gathered in the order of the store. No two places are equal, so the order is
    // definite.
    std::ranges::sort(list.RankList, {}, &LuaMsg_RankInfo::Rank);
    list.RankPlayerNum = static_cast<int32_t>(players.size());
    session.Send(list);
}

// He hears it once.
void OnSeasonEnd(LobbySession& session, const LuaMsg_Client2Lobby_RequestSettleSeasonData&) {
    Player& me = session.Me();
    // A copy is kept before the exchange below empties it, so that TellNewsAgain can restore it if
    // the connection breaks before two pings. When there is nothing to tell, an earlier copy isn't
    // overwritten.
    if (!me.seasonEnd.empty())
        me.toldNews = {me.seasonEnd, me.toldNews.newTimeBox};
    session.Send(LuaMsg_Lobby2Client_ResponseSettleSeasonData{{}, std::exchange(me.seasonEnd, {})});
}

} // namespace

const std::vector<Answer> RANK_ANSWERS = {Answer::To<&OnGetRanks>(), Answer::To<&OnSeasonEnd>()};

} // namespace client
