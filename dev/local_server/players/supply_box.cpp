/*
 * Draws the contents of supply boxes for one player. The constructor sorts each part of the table
 * into what he has room for and the rest; Draw takes from the first and turns to the second when
 * that has nothing to offer. Both shrink with each draw, and later changes to the player aren't
 * noticed, so an instance is good for one opening.
 */
#include "local_server/players/supply_box.h"

#include "config/tables/tab_item.h"
#include "config/tables/tab_treasure_box.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "local_server/players/possessions.h"

#include <algorithm>

namespace client {

SupplyBox::SupplyBox(const Player& player) {
    for (const auto& [id, rows] : TableManager::GetTreasureBox()) {
        std::vector<int32_t> items;
        TextHelper::LoadIntArrayStr(rows[0]->ItemList, ':', items, -1);
        // Items with room come first, in their old order; `rest` is the tail. It points into
        // `items`, so it has to be copied before it is erased below.
        const auto rest =
            std::ranges::stable_partition(items, [&](int32_t item) { return HasRoomFor(player, item); });
        m_Rest.push_back({rows[0], {rest.begin(), rest.end()}});
        std::erase_if(m_Rest.back().items, [](int32_t item) { // nobody learns the same words twice
            const Tab_Item* row = TableManager::GetItemByID(item, 0);
            return !row || row->Type == WORDS;
        });
        items.erase(rest.begin(), rest.end());
        m_New.push_back({rows[0], std::move(items)});
    }
}

bool SupplyBox::HasSomethingNew() const {
    return std::ranges::any_of(m_New, [](const Part& part) { return !part.items.empty(); });
}

std::vector<int32_t> SupplyBox::Draw(const Tab_Item& box, const Random& random) {
    const int32_t surePart = box.GetTreasureLevelIdbyIndex(0), count = box.Quality + 1;
    std::vector<int32_t> drawn;
    for (int32_t i = 0; i < count; ++i) {
        // With a Quality of 2 three things come out: the first from the sure part, the others from
        // the other parts. Without a sure part all come from the whole table.
        const bool isSure = i == 0 && surePart > 0;
        Part* part = DrawPart(m_New, surePart, isSure, random);
        if (!part)
            part = DrawPart(m_Rest, surePart, isSure, random);
        // Neither list has anything for this turn, so the answer may be shorter than `count`.
        if (!part)
            break;
        const auto item = part->items.begin() + random(static_cast<int32_t>(part->items.size()));
        drawn.push_back(*item);
        part->items.erase(item);
    }
    return drawn;
}

SupplyBox::Part* SupplyBox::DrawPart(std::vector<Part>& parts, int32_t surePart, bool isSure,
                                     const Random& random) {
    const auto weightOf = [&](const Part& part) {
        return (part.row->Id == surePart) == isSure && !part.items.empty() ? part.row->BaseWeight : 0;
    };
    int32_t sum = 0;
    for (const Part& part : parts)
        sum += weightOf(part);
    // With weights of 50, 30 and 20 and a place of 65, the first leaves 15 and the second -15, so
    // the second is drawn. Empty parts weigh 0 and can't be hit; if all do, the place stays 0 and
    // the answer is null.
    int32_t place = sum > 0 ? random(sum) : 0;
    for (Part& part : parts)
        if ((place -= weightOf(part)) < 0)
            return &part;
    return nullptr;
}

} // namespace client
