// The bag: looking at it, using and selling what is in it, supply boxes and their shop.

#include "config/tables/tab_buy_box.h"
#include "config/tables/tab_item.h"
#include "config/tables/tab_treasure_box.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "local_server/lobby.h"
#include "local_server/possessions.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

constexpr int32_t BOX = 4; // a Type of items
constexpr int32_t DOUBLE_EXP = 40002;
constexpr int32_t DONE = 0, REFUSED = 1;

// Goes by id, so every entry with a seen id is marked, and ids that he doesn't have are passed
// over. No answer is sent.
void OnItemsSeen(LobbySession& session, const Msg_Client2Lobby_NotifyItemBeLookOvered& request) {
    for (const Msg_BackpackItem& seen : request.BackpackItems)
        for (Msg_BackpackItem& item : session.Me().items)
            if (item.ItemId == seen.ItemId)
                item.ItemBeLookOverd = 1;
}

// Tests the running effect before Take, so a second use is refused without costing him an item.
bool UseDoubleExp(Player& player) {
    if (player.isDoubleExpOn || !Take(player, DOUBLE_EXP, 1))
        return false;
    return player.isDoubleExpOn = true;
}

// Boxes have a request of their own; nothing else than double experience does something by itself.
void OnUseItem(LobbySession& session, const Msg_Client2Lobby_RequestUseItem& request) {
    // UseDoubleExp stands last, so another id or a count other than 1 takes nothing from him.
    const bool isUsed = request.ItemId == DOUBLE_EXP && request.ItemCount == 1 && UseDoubleExp(session.Me());
    TellPossessions(session, {request.ItemId}); // also what wasn't used: the client waits for it
    session.Send(Msg_Lobby2Client_ResponseUseItem{{}, isUsed});
}

void OnUseDoubleExp(LobbySession& session, const Msg_Client2Lobby_RequestUseWeeklyDoubleExp& request) {
    using Type = Msg_Client2Lobby_RequestUseWeeklyDoubleExp::DoubleExpType;
    using Result = Msg_Lobby2Client_ResponseUseWeeklyDoubleExp;
    Player& player = session.Me();
    bool isUsed = false;
    // The permanent kind is an item from the bag, so the bag is reported even when the use fails.
    // The weekly kind is a mere counter, which goes down only if it is above 0 and no double
    // experience is on. Both switch on the same flag, so they can't run together.
    if (request.ExpType == Type::PERMANENT) {
        isUsed = UseDoubleExp(player);
        TellPossessions(session, {DOUBLE_EXP});
    } else if (player.weeklyDoubleExp > 0 && !player.isDoubleExpOn) {
        --player.weeklyDoubleExp;
        isUsed = player.isDoubleExpOn = true;
    }
    // The cast carries the bare number over, so both enums have to number their kinds alike.
    session.Send(Msg_Lobby2Client_ResponseUseWeeklyDoubleExp{
        {},
        static_cast<Result::DoubleExpType>(request.ExpType),
        isUsed ? Result::UseResultCode::SUCCESS : Result::UseResultCode::FAIL});
}

// A count of 0 or less is refused before Take sees it. Take is the last condition, so the shells
// are given only for items that have really left the bag.
void OnSellItem(LobbySession& session, const Msg_Client2Lobby_RequestSellItem& request) {
    const Tab_Item* row = TableManager::GetItemByID(request.ItemId, 0);
    const bool isSold = row && row->CanBeSale && request.ItemCount > 0 &&
                        Take(session.Me(), request.ItemId, request.ItemCount);
    if (isSold) {
        Give(session.Me(), SHELLS, row->OutPrice * request.ItemCount);
        TellPossessions(session, {request.ItemId});
    }
    session.Send(Msg_Lobby2Client_ResponseSellItem{{}, isSold});
}

// What a box can hold, of the lists named by its row.
std::vector<int32_t> ContentOf(const Tab_Item& box) {
    std::vector<int32_t> items;
    for (const Tab_TreasureBox* row : TableManager::GetTreasureBoxByID(box.TypeId))
        TextHelper::LoadIntArrayStr(row->ItemList, ';', items, -1);
    // Drops ids without a row in the item table, so that a draw can't give him an item that the
    // table doesn't know.
    std::erase_if(items, [](int32_t id) { return !TableManager::GetItemByID(id, 0); });
    return items;
}

// What isn't a box, or isn't his, is answered with an empty list, so the client gets a reply in
// any case. The shells come on top of the cards and aren't in that list.
void OnOpenBox(LobbySession& session, const Msg_Client2Lobby_RequestOpenSupplyBox& request) {
    constexpr int32_t SHELLS_INSIDE = 50, SMALL = 3, LARGE = 5, COMMON_QUALITY = 2;
    Player& player = session.Me();
    Msg_Lobby2Client_ResponseOpenSupplyBox opened;
    const Tab_Item* box = TableManager::GetItemByID(request.ItemId, 0);
    if (box && box->Type == BOX && Take(player, request.ItemId, 1)) {
        std::vector<int32_t> content = ContentOf(*box);
        // Quality 3 gives five cards, quality 2 still three.
        const int32_t count = box->Quality > COMMON_QUALITY ? LARGE : SMALL;
        // Each drawn entry is removed, so the choice shrinks; a box with two possible cards gives
        // two and stops, whatever its count.
        for (int32_t i = 0; i < count && !content.empty(); ++i) { // no card twice
            const auto card = content.begin() + session.Home().Random(static_cast<int32_t>(content.size()));
            // Has to come before the erase, which makes the iterator invalid.
            opened.BackpackItems.push_back(Give(player, *card, 1));
            content.erase(card);
        }
        Give(player, SHELLS, SHELLS_INSIDE);
        TellPossessions(session, {request.ItemId});
    }
    session.Send(opened);
}

void OnBuyBox(LobbySession& session, const LuaMsg_Client2Lobby_BuySupplyBox_Request& request) {
    constexpr int32_t MOST = 100;
    Player& player = session.Me();
    const Tab_BuyBox* row = TableManager::GetBuyBoxByID(request.ShopItemId, 0);
    // The bounds on the number come before Pay, so a negative one can't turn the price around and
    // a huge one can't blow up the products below. A row without a price isn't sold at all.
    const bool isBought = row && request.ShopNum > 0 && request.ShopNum <= MOST && row->BuyNumber > 0 &&
                          Pay(player, row->BuyType, row->BuyNumber * request.ShopNum);
    if (isBought) {
        // The row's numbers are for one purchase: with BoxNumber 2 and ShopNum 3 he gets 6 boxes.
        // Fragments are multiplied the same way, where the row names any.
        Give(player, row->BoxId, row->BoxNumber * request.ShopNum);
        if (row->FragmentId > 0)
            Give(player, row->FragmentId, row->FragmentNumber * request.ShopNum);
        TellPossessions(session, {row->BoxId});
    }
    session.Send(LuaMsg_Lobby2Client_BuySupplyBox_Response{{}, isBought ? DONE : REFUSED});
}

// Boxes that open with time aren't given out here.
void OnGetTimeBoxes(LobbySession& session, const LuaMsg_Client2Lobby_GetTimeBoxInfo_Request&) {
    session.Send(LuaMsg_Lobby2Client_GetTimeBoxInfo_Response{{}, -1, {}});
}
void OnSetTimeBox(LobbySession& session, const LuaMsg_Client2Lobby_SetTimeBoxInfo_Request&) {
    session.Send(LuaMsg_Lobby2Client_SetTimeBoxInfo_Response{{}, REFUSED});
}

} // namespace

// Each request finds its handler through this list; the functions themselves can't be seen outside
// this file.
const std::vector<Answer> BAG_ANSWERS = {
    Answer::To<&OnItemsSeen>(),  Answer::To<&OnUseItem>(),      Answer::To<&OnUseDoubleExp>(),
    Answer::To<&OnSellItem>(),   Answer::To<&OnOpenBox>(),      Answer::To<&OnBuyBox>(),
    Answer::To<&OnSetTimeBox>(), Answer::To<&OnGetTimeBoxes>(),
};

} // namespace client
