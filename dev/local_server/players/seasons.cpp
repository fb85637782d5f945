#include "local_server/players/seasons.h"

#include "config/rows/text_id.h"
#include "config/tables/tab_rank.h"
#include "config/tables/table_manager.h"
#include "local_server/players/calendar.h"
#include "local_server/players/letters.h"
#include "local_server/players/possessions.h"

#include <algorithm>
#include <cmath>

namespace client {

namespace {

// Of the points within each rank's section a part goes, so that nobody falls below who was behind him.
int32_t NextStart(int32_t score) {
    float start = 0;
    for (const auto& [id, rows] : TableManager::GetRank()) {
        const Tab_Rank& rank = *rows[0];
        const int32_t end = rank.HighSection > 0 ? std::min(score, rank.HighSection + 1) : score;
        start += static_cast<float>(std::max(end - rank.LowSection, 0)) * (1 - rank.SubtractionFactor);
    }
    return static_cast<int32_t>(std::lround(start));
}

const Tab_Rank* RankAt(int32_t score) {
    const Tab_Rank* reached = nullptr;
    for (const auto& [id, rows] : TableManager::GetRank())
        if (score >= rows[0]->LowSection)
            reached = rows[0];
    return reached;
}

void SendGifts(Player& player, const Tab_Rank& rank) {
    Items gifts;
    for (int32_t i = 0; i < rank.GetRewardCount(); ++i)
        if (const int32_t item = rank.GetRewardbyIndex(i); HasRoomFor(player, item)) // one frame is enough
            gifts.push_back(ItemOf(item, rank.GetRewardNumbyIndex(i)));
    SendMail(player, TextId::SEASON_OVER, rank.MailId, gifts);
}

} // namespace

int32_t CurrentSeason() {
    const CalendarTime now = Calendar::LocalTime();
    return now.year * 12 + now.month;
}

void RenewSeason(Player& player) {
    if (player.season > CurrentSeason() + 1) // the clock was ahead once, or is behind: it has none then
        player.season = 0;
    if (player.season == 0 || player.season >= CurrentSeason())
        return;
    if (const Tab_Rank* rank = RankAt(player.score))
        SendGifts(player, *rank);
    player.seasonEnd = {player.score, NextStart(player.score)};
    player.score = player.seasonEnd[1];
    player.seasonDeeds = {};
    player.season = 0;
}

} // namespace client
