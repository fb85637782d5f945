/*
 * Looks after the boxes that a player wins and that open with time: tied, being untied, then open.
 * No timer runs: OpenTime holds the second at which a box opens, and Describe, Set and Take call
 * Update first to bring the states up to date. Give fills a free place, Set starts the untying or
 * pays to end it, and Take removes an open box.
 */
#include "local_server/players/time_boxes.h"

#include "config/tables/tab_time_box.h"
#include "config/tables/table_manager.h"
#include "core/text.h"
#include "local_server/players/calendar.h"
#include "local_server/players/possessions.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

// In newTimeBox, NO_PLACE tells that a box found all places full, while -1 means no news.
constexpr int32_t PLACES = 4, NO_PLACE = -2;
constexpr int64_t MINUTE = 60;

int64_t CalendarSeconds() {
    return Calendar::UnixMilliseconds() / 1000;
}

int64_t SecondsLeft(const LuaMsg_TimeBoxData& box) {
    return std::max<int64_t>(Text::ToInt64(box.OpenTime) - CalendarSeconds(), 0);
}

// If the clock was ahead as he began to untie it, a box waits for its own time from now on.
void Update(Player& player) {
    for (LuaMsg_TimeBoxData& box : player.timeBoxes) {
        if (box.State != TimeBoxes::BEING_UNTIED)
            continue;
        const Tab_TimeBox* row = TableManager::GetTimeBoxByID(box.BoxKey, 0);
        // With a BoxTime of 60 at most 3600 seconds may be left; 5000 would be set back to 3600.
        // Without a table row it is 0, and the box opens now.
        if (const int64_t most = row ? row->BoxTime * MINUTE : 0; SecondsLeft(box) > most)
            box.OpenTime = std::to_string(CalendarSeconds() + most);
        if (SecondsLeft(box) == 0)
            box.State = TimeBoxes::OPEN;
    }
}

// Of a hundred battles each row has as many as its weight says.
int32_t NextRow(const Player& player) {
    int32_t sum = 0;
    for (const auto& [id, rows] : TableManager::GetTimeBox())
        sum += player.level >= rows[0]->MinLv ? rows[0]->BoxWeight : 0;
    constexpr int32_t STEP = 37; // spreads them
    // The same battleCount gives the same row. If the weights add up to 100, battle 3 lands at 111
    // % 100 = 11; 37 and 100 share no divisor, so a hundred battles in a row hit each place once.
    int32_t place = sum > 0 ? player.battleCount * STEP % sum : 0;
    for (const auto& [id, rows] : TableManager::GetTimeBox()) {
        if (player.level < rows[0]->MinLv)
            continue;
        place -= rows[0]->BoxWeight;
        if (place < 0)
            return id;
    }
    return -1;
}

} // namespace

void TimeBoxes::Give(Player& player) {
    int32_t index = 0;
    // Finds the lowest free place. Take may erase from the middle of the list, so a box is known
    // by its BoxIndex and not by its position.
    while (std::ranges::count(player.timeBoxes, index, &LuaMsg_TimeBoxData::BoxIndex) > 0)
        ++index;
    const int32_t row = NextRow(player);
    if (index >= PLACES)
        player.newTimeBox = NO_PLACE;
    if (index >= PLACES || row < 0)
        return;
    player.timeBoxes.push_back({{}, index, row, "0", TIED});
    player.newTimeBox = index;
}

LuaMsg_Lobby2Client_GetTimeBoxInfo_Response TimeBoxes::Describe(Player& player) {
    Update(player);
    // Has to be kept before the exchange below sets it back to -1, which makes the news go out
    // once.
    if (player.newTimeBox != -1)
        player.toldNews = {player.toldNews.seasonEnd, player.newTimeBox};
    LuaMsg_Lobby2Client_GetTimeBoxInfo_Response answer{
        {}, std::exchange(player.newTimeBox, -1), player.timeBoxes};
    // The answer carries the seconds left; the player's own boxes keep the time itself.
    for (LuaMsg_TimeBoxData& box : answer.TimeBoxList)
        box.OpenTime = std::to_string(SecondsLeft(box));
    return answer;
}

bool TimeBoxes::Set(Player& player, int32_t index, int32_t state) {
    constexpr int32_t IN_CRYSTALS = 2;
    // A box whose time has just come is open after this, and so isn't paid for below.
    Update(player);
    const auto box = std::ranges::find(player.timeBoxes, index, &LuaMsg_TimeBoxData::BoxIndex);
    const Tab_TimeBox* row =
        box == player.timeBoxes.end() ? nullptr : TableManager::GetTimeBoxByID(box->BoxKey, 0);
    // A state can only rise. All else is checked before Pay, so that nothing can fail once the
    // crystals are gone.
    if (!row || box->State >= state || state > OPEN)
        return false;
    if (state == OPEN) {
        if (!Pay(player, IN_CRYSTALS, row->Price))
            return false;
    } else if (std::ranges::count(player.timeBoxes, BEING_UNTIED, &LuaMsg_TimeBoxData::State) > 0) {
        // Only one box is untied at a time.
        return false;
    }
    box->State = state;
    box->OpenTime = std::to_string(CalendarSeconds() + (state == OPEN ? 0 : row->BoxTime * MINUTE));
    return true;
}

bool TimeBoxes::Take(Player& player, int32_t key, int32_t itemId) {
    Update(player);
    const Tab_TimeBox* row = TableManager::GetTimeBoxByID(key, 0);
    const auto box = std::ranges::find_if(player.timeBoxes, [&](const LuaMsg_TimeBoxData& each) {
        // `key` names the kind of box; of several open ones the first goes. What it holds isn't
        // given here.
        return each.BoxKey == key && each.State == OPEN;
    });
    if (!row || row->BoxLv != std::to_string(itemId) || box == player.timeBoxes.end())
        return false;
    player.timeBoxes.erase(box);
    return true;
}

} // namespace client
