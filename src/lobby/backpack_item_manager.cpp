/*
 * Holds the items the player owns, the cards of the last opened supply box and batches of gained
 * items that wait to be shown. Records from the lobby are merged into the owned items by id, and
 * gains after the first load go on to the statistics. Items are shared objects that change in
 * place, whereas a gained batch is moved out to its taker.
 */
#include "lobby/backpack_item_manager.h"

#include "config/tables/tab_buy_box.h"
#include "config/tables/tab_item.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "lobby/lobby_host.h"
#include "lobby/statistics_host.h"

#include <algorithm>

namespace client {

namespace {

int32_t IdOf(const BackpackItemPtr& item) {
    return item->ItemId;
}

} // namespace

void BackpackItemManager::CleanUp() {
    m_backpackItems.clear();
    m_ProfCards.clear();
    m_gainedItems.clear();
}

void BackpackItemManager::SetBackpackItems(const Records& records, bool isInit, int32_t itemSource) {
    for (const auto& record : records) {
        const auto held = std::ranges::find(m_backpackItems, record.ItemId, &IdOf);
        const bool isHeld = held != m_backpackItems.end();
        // Must be decided before the entry is changed, as it needs the old count: 5 held and 8 in
        // the record is a gain, 5 and 3 is none.
        const bool isGain = !isHeld || record.ItemCount > (*held)->ItemCount;
        // A count below 1 drops a held entry. Otherwise the record is written into the shared
        // object, so that those who keep its pointer see the new count.
        if (!isHeld)
            m_backpackItems.push_back(std::make_shared<BackpackItem>(record));
        else if (record.ItemCount < 1)
            m_backpackItems.erase(held);
        else
            **held = BackpackItem(record);
        if (isGain && !isInit)
            CountItem(record.ItemId, record.ItemCount, itemSource);
    }
    // Items not looked at come first, as false sorts before true. Marking one through its pointer
    // doesn't move it until the next call sorts again.
    std::ranges::stable_sort(m_backpackItems, {}, [](const BackpackItemPtr& item) {
        return std::pair(item->ItemBeLookOvered, item->ItemId);
    });
}

void BackpackItemManager::CountItem(int32_t itemId, int32_t count, int32_t itemSource) {
    constexpr int32_t BOUGHT = 3; // a source; crystals that were paid for are no bonus
    if (itemId == ItemId::CRYSTALS && itemSource == BOUGHT)
        return;
    StatisticsHost& statistics = StatisticsHost::Instance();
    // Crystals from other sources are reported here and once more under their id below.
    if (itemId == ItemId::CRYSTALS)
        statistics.Bonus(count, itemSource);
    statistics.Bonus(std::to_string(itemId), count, 0, itemSource);
}

void BackpackItemManager::SetUpdateItemsMsg(Records& records) const {
    for (const BackpackItemPtr& item : m_backpackItems)
        if (!item->ItemBeLookOvered)
            records.push_back({{}, item->ItemId, item->ItemCount, 0});
}

BackpackItemPtr BackpackItemManager::GetDoubleExpItem() const {
    const auto held = std::ranges::find(m_backpackItems, DoubleExpId, &IdOf);
    return held == m_backpackItems.end() ? nullptr : *held;
}

void BackpackItemManager::UseDoubleExp() const {
    LobbyHost::Instance().SendRequestUseItem(DoubleExpId, 1);
}

void BackpackItemManager::SetUpdateProfCardsMsg(const Records& records) {
    m_ProfCards.clear();
    OrderedMap<int32_t, int32_t> counts;
    for (const auto& record : records) {
        // The counts grow over the loop: records of cards 7 and 9, one each, report 7 alone first,
        // then 7 and 9 together.
        counts[record.ItemId] += record.ItemCount;
        if (const Tab_Item* row = TableManager::GetItemByID(record.ItemId, 0)) {
            // In these records the field carries what became of the card, not whether it was
            // looked at.
            const auto type = static_cast<AddCardResultType>(record.ItemBeLookOverd);
            m_ProfCards.push_back(
                {record.ItemId, type, type == AddCardResultType::AddExp ? row->TranslateToExp : 0});
        } else {
            // Such a card is missing from m_ProfCards but still counts in the statistics below.
            LogUtil::ErrorLog("SetUpdateProfCardsMsg Tab_TalentCard is not exsit id:{0}", record.ItemId);
        }
        StatisticsHost::Instance().OpenBox(counts); // each card with all before it
        StatisticsHost::Instance().Use(std::to_string(record.ItemId), 1, 100);
    }
}

void BackpackItemManager::SetGainedItems(
    const std::vector<ClientLobbyCSharpMessage::Msg_BackpackItemUnit>& units) {
    // Batches that nobody has taken yet are dropped in favour of the new ones.
    m_gainedItems.clear();
    for (const auto& unit : units)
        m_gainedItems.emplace_back(unit.BackpackItems.begin(), unit.BackpackItems.end());
}

std::optional<std::vector<BackpackItem>> BackpackItemManager::GainedItems() {
    // No value means that nothing waits; a batch without items still comes back as an empty
    // vector.
    if (m_gainedItems.empty())
        return std::nullopt;
    // Moved out before pop_front destroys the element.
    std::vector<BackpackItem> batch = std::move(m_gainedItems.front());
    m_gainedItems.pop_front();
    return batch;
}

std::vector<const Tab_BuyBox*> BackpackItemManager::SupplyBoxAllShopItems() {
    std::vector<const Tab_BuyBox*> items;
    // One id can have several rows, which are put here into one flat list.
    for (const auto& [id, rows] : TableManager::GetBuyBox())
        for (const Tab_BuyBox* row : rows)
            items.push_back(row);
    return items;
}

} // namespace client
