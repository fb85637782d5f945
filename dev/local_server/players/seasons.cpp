#include "local_server/players/seasons.h"

#include "config/rows/text_id.h"
#include "config/tables/tab_rank.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "local_server/players/letters.h"
#include "local_server/players/possessions.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace client {

int32_t CurrentSeason() {
    const CalendarTime now = Clock::LocalTime();
    return now.year * 12 + now.month;
}

void BeginSeason(Player& player, int32_t season) {
    if (std::exchange(player.season, season) == 0)
        for (int32_t level = 2; level <= player.level; ++level) // reached before levels brought anything
            GiveForLevel(player, level);
    if (player.seasonDeeds.PlayCount == 0)
        return;
    const Tab_Rank* reached = nullptr;
    float score = 0; // of the points in each rank's section a part goes
    for (const auto& [id, rows] : TableManager::GetRank()) {
        const Tab_Rank& row = *rows[0];
        if (player.score < row.LowSection)
            break;
        reached = &row;
        const int32_t end = row.HighSection > 0 ? std::min(player.score, row.HighSection + 1) : player.score;
        score += static_cast<float>(end - row.LowSection) * (1 - row.SubtractionFactor);
    }
    Items gifts;
    for (int32_t i = 0; reached && i < reached->GetRewardCount(); ++i)
        if (HasRoomFor(player, reached->GetRewardbyIndex(i)))
            gifts.push_back(ItemOf(reached->GetRewardbyIndex(i), reached->GetRewardNumbyIndex(i)));
    if (reached)
        SendMail(player, TextId::SEASON_OVER, reached->MailId, gifts);
    player.seasonEnd = {player.score, static_cast<int32_t>(std::lround(score))};
    player.score = player.seasonEnd[1];
    player.seasonDeeds = {};
}

} // namespace client
