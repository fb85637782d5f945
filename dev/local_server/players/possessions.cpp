/*
 * Keeps what a player owns and tells his client about it. An item id leads to one of four places:
 * the purse, the sentences, the cards or the bag; Give and CountOf choose among them by PurseOf
 * and the item's table row. Sums that grow go through Sum, so they stop at the greatest int32_t
 * instead of wrapping. The functions that change a player send nothing; TellPossessions does that
 * afterwards, and Reward joins both steps.
 */
#include "local_server/players/possessions.h"

#include "config/tables/tab_item.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/tab_user_exp.h"
#include "config/tables/table_manager.h"
#include "local_server/lobby/lobby.h"

#include <algorithm>
#include <limits>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

constexpr int32_t CARD = 3; // a Type of items
// Travels in ItemBeLookOverd of what Give returns, for cards and for words.
enum CardGain : int32_t { NEW_CARD = 1, MORE_EXP = 2, MORE_SHARDS = 3 };

// Null means that the item is no currency. Otherwise the pointer leads into the player himself, so
// writing through it changes his purse.
int32_t* PurseOf(Player& player, int32_t itemId) {
    switch (itemId) {
    case SHELLS:
        return &player.gold;
    case CRYSTALS:
        return &player.diamond;
    case SHARDS:
        return &player.cardFragment;
    default:
        return nullptr;
    }
}

// The first of a kind is the card itself; each further one makes it stronger, and what it can't use becomes
// shards.
CardGain GiveCard(Player& player, const Tab_Item& item, int64_t count) {
    auto card = std::ranges::find(player.cards, item.TypeId, &LuaMsg_TalentCardData::CardId);
    // Has to be kept before the insertion, after which `card` points to the new entry.
    const bool isNew = card == player.cards.end();
    if (isNew) {
        card = player.cards.insert(card, {{}, static_cast<uint64_t>(item.TypeId), item.TypeId, 0, 0});
        player.newCards.push_back(item.TypeId);
    }
    // With a TranslateToExp of 10, three of a new card leave 2 * 10 = 20 copies. If 15 are missing
    // to the highest level, 15 go to the card and 5 become shards.
    const int64_t copies = item.TranslateToExp * (count - isNew);
    const int64_t used = std::min<int64_t>(copies, MissingCopies(*card));
    card->CardExp = Sum(card->CardExp, used);
    player.cardFragment = Sum(player.cardFragment, copies - used);
    return isNew ? NEW_CARD : used > 0 ? MORE_EXP : MORE_SHARDS;
}

} // namespace

int32_t Sum(int64_t have, int64_t more) {
    // Added in 64 bits, so two int32_t values can't overflow before the clamp: 2147483647 and 1
    // give 2147483647, 5 and -9 give 0.
    return static_cast<int32_t>(std::clamp<int64_t>(have + more, 0, std::numeric_limits<int32_t>::max()));
}

Msg_BackpackItem ItemOf(int32_t id, int32_t count) {
    return {{}, id, count, 0};
}

void Add(Items& items, int32_t id, int32_t count) {
    const auto same = std::ranges::find(items, id, &Msg_BackpackItem::ItemId);
    if (same == items.end())
        items.push_back(ItemOf(id, count));
    else
        same->ItemCount = Sum(same->ItemCount, count);
}

int32_t CountOf(const Player& player, int32_t itemId) {
    const Tab_Item* row = TableManager::GetItemByID(itemId, 0);
    // Words are kept as sentences and not in the bag, so they have to be counted there. Cards have
    // no such branch: Give puts them into player.cards, and HasRoomFor looks there by itself.
    if (row && row->Type == WORDS)
        return static_cast<int32_t>(
            std::ranges::count(player.sentences, row->TypeId, &LuaMsg_CommunicationData::CardId));
    if (const int32_t* purse = PurseOf(const_cast<Player&>(player), itemId)) // only read
        return *purse;
    const auto item = std::ranges::find(player.items, itemId, &Msg_BackpackItem::ItemId);
    return item == player.items.end() ? 0 : item->ItemCount;
}

int32_t MissingCopies(const LuaMsg_TalentCardData& card) {
    const Tab_TalentCard* row = TableManager::GetTalentCardByID(card.CardId, 0);
    // With three levels that cost 10 and 20 to climb, a card at level 0 with 4 copies lacks -4 +
    // 10 + 20 = 26. The last level has no next one and adds nothing. Without a table row the
    // result is 0, so GiveCard turns further copies into shards.
    int64_t missing = -int64_t(card.CardExp);
    for (int32_t level = card.CardLevel; row && level + 1 < row->GetLvAttrCount(); ++level)
        if (const auto* next = TableManager::GetTalentCardLevelByID(row->GetLvAttrbyIndex(level), 0))
            missing += next->LvUpExp;
    return Sum(0, missing);
}

bool HasRoomFor(const Player& player, int32_t itemId) {
    const Tab_Item* row = TableManager::GetItemByID(itemId, 0);
    // An item without a row has no room. Cards are asked for missing copies instead, since CountOf
    // doesn't see them.
    if (!row || row->Type != CARD)
        return row && CountOf(player, itemId) < row->MaxSumCount;
    const auto card = std::ranges::find(player.cards, row->TypeId, &LuaMsg_TalentCardData::CardId);
    return card == player.cards.end() || MissingCopies(*card) > 0;
}

bool Has(const Player& player, Finery type, int32_t id) {
    // `id` is a TypeId, as the look holds it, and not the id of an item.
    return std::ranges::any_of(player.items, [&](const Msg_BackpackItem& item) {
        const Tab_Item* row = TableManager::GetItemByID(item.ItemId, 0);
        return row && row->Type == type && row->TypeId == id;
    });
}

void KeepFinery(Player& player) {
    // The look knows TypeIds but Give needs item ids, so the whole table is searched. What he has
    // already is skipped, so calling this again adds nothing.
    for (const auto& [id, rows] : TableManager::GetItem()) {
        const Tab_Item& row = *rows[0];
        const bool isShown =
            (row.Type == HEAD && row.TypeId == player.look.iconId) ||
            (row.Type == FRAME && row.TypeId == player.look.iconBgId) ||
            (row.Type == TITLE && std::ranges::count(player.tags, row.TypeId, &LuaMsg_TagData::TagId) > 0);
        if (isShown && CountOf(player, id) == 0)
            Give(player, id, 1);
    }
}

Msg_BackpackItem Give(Player& player, int32_t itemId, int64_t count) {
    // Holds what was gained now and not the new total.
    Msg_BackpackItem gain = ItemOf(itemId, Sum(0, count));
    const Tab_Item* row = TableManager::GetItemByID(itemId, 0);
    if (int32_t* purse = PurseOf(player, itemId)) {
        *purse = Sum(*purse, count);
    } else if (row && row->Type == WORDS) {
        // A sentence is learned once, whatever the count.
        if (CountOf(player, itemId) == 0)
            player.sentences.push_back({{}, row->TypeId, -1});
        gain.ItemBeLookOverd = NEW_CARD;
    } else if (row && row->Type == CARD) {
        gain.ItemBeLookOverd = GiveCard(player, *row, count);
    } else {
        // Also takes items that have no table row. An entry that is there already grows, so each
        // id keeps one entry.
        const auto item = std::ranges::find(player.items, itemId, &Msg_BackpackItem::ItemId);
        if (item == player.items.end()) {
            player.items.push_back(gain);
        } else {
            item->ItemCount = Sum(item->ItemCount, count);
            item->ItemBeLookOverd = 0;
        }
    }
    return gain;
}

bool Take(Player& player, int32_t itemId, int32_t count) {
    // A negative count would add instead of taking.
    if (count < 0 || CountOf(player, itemId) < count)
        return false;
    if (int32_t* purse = PurseOf(player, itemId)) {
        *purse -= count;
        return true;
    }
    for (Msg_BackpackItem& item : player.items)
        if (item.ItemId == itemId)
            item.ItemCount -= count;
    // Emptied entries leave the bag; TellPossessions notices that they are gone and reports a
    // count of 0.
    std::erase_if(player.items, [](const Msg_BackpackItem& item) { return item.ItemCount <= 0; });
    return true;
}

bool Pay(Player& player, int32_t priceType, int32_t price) {
    constexpr int32_t IN_SHELLS = 1, IN_CRYSTALS = 2;
    if (price <= 0 || (priceType != IN_SHELLS && priceType != IN_CRYSTALS))
        return false; // not for sale
    // True means that the whole price is gone, false that nothing was taken, so a caller may hand
    // out the goods right after it.
    return Take(player, priceType == IN_SHELLS ? SHELLS : CRYSTALS, price);
}

void AddExp(Player& player, int32_t exp) {
    player.exp = Sum(player.exp, exp);
    // `exp` counts from the last level on. With 80 there, 200 more and needs of 100 and 150, 280
    // becomes 180 and then 30, two levels higher. At a level without a row, or with no need, it
    // just gathers.
    while (const Tab_UserExp* row = TableManager::GetUserExpByID(player.level, 0)) {
        if (row->LvUpNeedExp <= 0 || player.exp < row->LvUpNeedExp)
            break;
        player.exp -= row->LvUpNeedExp;
        ++player.level;
    }
}

void TellPossessions(LobbySession& session, const std::vector<int32_t>& itemIds) {
    const Player& player = session.Me();
    Msg_Lobby2Client_UpdateBackpackItems bag;
    // toldItems remembers which ids this client was told to have. So an item that is used up is
    // reported with 0 once, and one he was never told of not at all.
    for (const int32_t id : itemIds) {
        const auto item = std::ranges::find(player.items, id, &Msg_BackpackItem::ItemId);
        if (item != player.items.end()) {
            bag.BackpackItems.push_back(*item);
            session.toldItems.insert(id);
        } else if (session.toldItems.erase(id) > 0) { // else the client would show that he has none
            bag.BackpackItems.push_back(ItemOf(id, 0));
        }
    }
    bag.Exp = player.exp;
    bag.Level = player.level;
    bag.Gold = player.gold;
    bag.Diamond = player.diamond;
    // First, or the client would find nothing gained.
    session.Send(LuaMsg_Lobby2Client_CurrencyChanged_Response{
        {}, player.gold, player.diamond, player.cardFragment, 0});
    session.Send(bag);
}

void Reward(LobbySession& session, const Items& items) {
    Msg_Lobby2Client_GainItemResult gained;
    gained.BackpackItemUnits.emplace_back();
    std::vector<int32_t> changed;
    for (const Msg_BackpackItem& item : items) {
        gained.BackpackItemUnits[0].BackpackItems.push_back(Give(session.Me(), item.ItemId, item.ItemCount));
        // Only ids that CountOf finds outside the purse are passed on; the currencies go out with
        // TellPossessions anyway.
        if (CountOf(session.Me(), item.ItemId) > 0 && !PurseOf(session.Me(), item.ItemId))
            changed.push_back(item.ItemId);
    }
    TellPossessions(session, changed);
    // With no items the purse is still told, but there is nothing to show.
    if (!items.empty())
        session.Send(gained);
}

} // namespace client
