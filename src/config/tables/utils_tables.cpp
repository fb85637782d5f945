/*
 * Works out ranks, team places and head icons from single table rows.
 */
#include "config/tables/utils_tables.h"

#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_player_icon.h"
#include "config/tables/tab_rank.h"
#include "config/tables/table_manager.h"

namespace client::Utils {

int32_t GetRankByScore(int32_t score) {
    // Both bounds belong to the section, so where two sections share a score, the row that comes
    // first in the table wins.
    for (auto [id, rows] : TableManager::GetRank()) {
        const Tab_Rank& rank = *rows[0];
        // A bound below 1 leaves its side open.
        if ((rank.LowSection < 1 || score >= rank.LowSection) &&
            (rank.HighSection < 1 || score <= rank.HighSection))
            return rank.Id;
    }
    return -1;
}

// The modes of teams are numbered by how many there are.
int32_t GetTeamPlaces(const Tab_CopyScene& battle) {
    // Mode 2 with 3 players per team gives 6 places.
    return battle.PlayerNumPerTeam > 1 ? battle.BattleMode * battle.PlayerNumPerTeam : 0;
}

void GetIconData(int32_t iconType, int32_t iconId, const std::string& socialIconUrl, bool squareMode,
                 bool& isLocal, std::string& url) {
    url = socialIconUrl;
    if (iconType >= 0 && iconType <= 2)
        isLocal = iconType != 2;
    if (!isLocal)
        return;
    // Type 1, and other types that came in as local, use iconId as given.
    if (iconType == 0)
        iconId = GlobalConfig::DefaultMaleIconId();
    if (const Tab_PlayerIcon* icon = TableManager::GetPlayerIconByID(iconId, 0))
        url = squareMode ? icon->SquareSprite : icon->CircleSprite;
}

} // namespace client::Utils
