/*
 * Sets up a player at one of three stages of owning cards and samples what supply boxes give him.
 * The constructor fills the player, two methods print his cards and sentences as text, and Open()
 * draws from one box again and again and sorts what came by kind. All of them work on the one
 * player that the object owns.
 */
#include "box_owner.h"

#include "config/rows/card_id.h"
#include "config/tables/tab_item.h"
#include "config/tables/tab_treasure_box.h"
#include "config/tables/table_manager.h"
#include "local_server/players/newcomer.h"
#include "local_server/players/possessions.h"
#include "local_server/players/supply_box.h"

#include <random>

namespace client {

BoxOwner::BoxOwner(Stage stage) : m_Player(std::make_unique<Player>()) {
    constexpr int32_t TOP_LEVEL = 3, NEARLY_ALL_COPIES = 80;
    Equip(*m_Player);
    if (stage == NEWCOMER)
        return;
    m_Player->cards.clear();
    // With HAS_MASTERED_SOME the trap is left out and the stone gets level 0 with 80 copies, while
    // the rest get level 3 with 0 copies. With HAS_ALL the trap and the stone are at level 3 too.
    for (const int32_t id : TableManager::GetTalentCardKeysList())
        if (stage == HAS_ALL || id != CardId::TRAP) // one that he lacks, and one that is nearly mastered
            m_Player->cards.push_back({{},
                                       static_cast<uint64_t>(id),
                                       id,
                                       stage == HAS_ALL || id != CardId::STONE ? TOP_LEVEL : 0,
                                       stage == HAS_ALL || id != CardId::STONE ? 0 : NEARLY_ALL_COPIES});
    if (stage == HAS_ALL)
        for (const auto& [id, rows] : TableManager::GetItem())
            if (rows[0]->Type == WORDS)
                Give(*m_Player, id, 1);
}

BoxOwner::~BoxOwner() = default;

std::string BoxOwner::Cards() const {
    std::string text;
    for (const auto& card : m_Player->cards)
        text += std::to_string(card.CardId) + ":" + std::to_string(card.CardLevel) + ":" +
                std::to_string(card.CardExp) + " ";
    return text;
}

std::string BoxOwner::Words() const {
    std::string text;
    for (const auto& words : m_Player->sentences)
        text += std::to_string(words.CardId) + " ";
    return text;
}

std::map<std::string, double> BoxOwner::Open(int32_t box, int32_t count) const {
    static constexpr const char* PARTS[] = {"", "common weapons", "rare weapons", "rarest weapons",
                                            "words and feelings"};
    const auto partOf = [](int32_t item) {
        for (const auto& [id, rows] : TableManager::GetTreasureBox())
            if (rows[0]->ItemList.find(std::to_string(item)) != std::string::npos)
                return PARTS[id];
        return "";
    };
    // The fixed seed gives the same row of random numbers on each call.
    std::mt19937 random(1);
    std::map<std::string, double> shares;
    const Tab_Item& row = *TableManager::GetItemByID(box, 0);
    for (int32_t i = 0; i < count; ++i) {
        std::vector<int32_t> items = SupplyBox(*m_Player).Draw(row, [&](int32_t limit) {
            return static_cast<int32_t>(random() % static_cast<uint32_t>(limit));
        });
        if (row.GetTreasureLevelIdbyIndex(0) > 0)
            items.erase(items.begin());
        // A draw shares out 100 / count among its items: with 4 items and a count of 1000, each
        // adds 0.025.
        for (const int32_t item : items)
            shares[HasRoomFor(*m_Player, item) ? partOf(item) : "shards"] +=
                100.0 / static_cast<double>(items.size()) / count;
    }
    return shares;
}

} // namespace client
