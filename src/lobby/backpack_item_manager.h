#pragma once

#include "config/rows/item_id.h"
#include "config/tables/table.h"
#include "core/ordered_map.h"
#include "protocol/lobby_messages.h"

#include <deque>
#include <memory>
#include <optional>
#include <vector>

namespace client {

struct Tab_BuyBox;

struct BackpackItem {
    int32_t ItemId = 0; // a row of the item table
    int32_t ItemCount = 0;
    bool ItemBeLookOvered = false; // the player has looked at it since it came

    BackpackItem() = default;
    BackpackItem(int32_t id, int32_t count, int32_t lookedOver)
        : ItemId(id), ItemCount(count), ItemBeLookOvered(lookedOver == 1) {}
    explicit BackpackItem(const ClientLobbyCSharpMessage::Msg_BackpackItem& record)
        : BackpackItem(record.ItemId, record.ItemCount, record.ItemBeLookOverd) {}
};
using BackpackItemPtr = std::shared_ptr<BackpackItem>; // scripts keep them, and mark what was seen

enum class AddCardResultType : int32_t { AddNewCard = 1, AddExp = 2, AddFragment = 3, AddFailed = 4 };

// A talent card out of a supply box.
struct SupplyBoxCardInfo {
    int32_t TalentCardId = 0;
    AddCardResultType Type{};
    int32_t CardChipCount = 0; // the experience it became, if it did
};

// What the player owns.
class BackpackItemManager {
public:
    using Records = std::vector<ClientLobbyCSharpMessage::Msg_BackpackItem>;
    static constexpr int32_t DoubleExpId = ItemId::DOUBLE_EXPERIENCE;
    static constexpr int32_t WeeklyDoubleExpId = ItemId::WEEKLY_DOUBLE_EXPERIENCE;

    void CleanUp();

    // Changes what the records name. Gains are reported unless it is the first load.
    void SetBackpackItems(const Records& records, bool isInit, int32_t itemSource);
    // New ones first, then by id.
    const std::vector<BackpackItemPtr>& BackpackItems() const { return m_backpackItems; }
    void SetUpdateItemsMsg(Records& records) const; // adds what the player hasn't looked at
    BackpackItemPtr GetDoubleExpItem() const;       // none when there is none
    static int32_t GetWeeklyDoubleExpId() { return WeeklyDoubleExpId; }
    void UseDoubleExp() const;

    void SetUpdateProfCardsMsg(const Records& records); // of an opened supply box
    const std::vector<SupplyBoxCardInfo>& ProfCards() const { return m_ProfCards; }

    // Batches that wait to be shown; each is taken once.
    void SetGainedItems(const std::vector<ClientLobbyCSharpMessage::Msg_BackpackItemUnit>& units);
    std::optional<std::vector<BackpackItem>> GainedItems();

    static std::vector<const Tab_BuyBox*> SupplyBoxAllShopItems();

private:
    static void CountItem(int32_t itemId, int32_t count, int32_t itemSource);

    std::vector<BackpackItemPtr> m_backpackItems;
    std::vector<SupplyBoxCardInfo> m_ProfCards;
    std::deque<std::vector<BackpackItem>> m_gainedItems;
};

} // namespace client
