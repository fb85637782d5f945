// Supply boxes and their shop, and the tied boxes that battles bring, which take their time to open.

#include "config/tables/tab_buy_box.h"
#include "config/tables/tab_item.h"
#include "config/tables/tab_time_box.h"
#include "config/tables/table_manager.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/possessions.h"
#include "local_server/players/supply_box.h"
#include "local_server/players/time_boxes.h"

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

// Answers a player's requests about supply boxes, sold or opened, and about the state of his tied
// boxes. Opening takes the box first, then draws its items and adds shells. Buying checks the
// order and takes the payment before it gives anything. All of them work on the player of the
// session, and each handler sends its answer on refusal too, so the client isn't left waiting.
constexpr int32_t BOX = 4; // a Type of items

// From a box in the bag, or from a tied one that has had its time.
const Tab_Item* TakeBox(Player& player, const Msg_Client2Lobby_RequestOpenSupplyBox& request) {
    // A positive key means a tied box; with zero or less the box comes out of the bag.
    const bool isTied = request.TimeBoxKey > 0;
    const Tab_Item* box = TableManager::GetItemByID(request.ItemId, 0);
    // Checked before anything is taken, so a request for some other item costs him nothing.
    if (!box || box->Type != BOX)
        return nullptr;
    return (isTied ? TimeBoxes::Take(player, request.TimeBoxKey, request.ItemId)
                   : Take(player, request.ItemId, 1))
               ? box
               : nullptr;
}

void OnOpenBox(LobbySession& session, const Msg_Client2Lobby_RequestOpenSupplyBox& request) {
    constexpr int32_t SHELLS_INSIDE = 50;
    Player& player = session.Me();
    Msg_Lobby2Client_ResponseOpenSupplyBox opened;
    if (const Tab_Item* box = TakeBox(player, request)) {
        const auto random = [&](int32_t limit) { return session.Home().Random(limit); };
        // One is given for each item drawn, and what Give returns goes into the answer.
        for (int32_t item : SupplyBox(player).Draw(*box, random))
            opened.BackpackItems.push_back(Give(player, item, 1));
        Give(player, SHELLS, SHELLS_INSIDE);
        TellPossessions(session, {request.ItemId});
    }
    session.Send(opened);
}

void OnBuyBox(LobbySession& session, const LuaMsg_Client2Lobby_BuySupplyBox_Request& request) {
    constexpr int32_t MOST = 100;
    Player& player = session.Me();
    const Tab_BuyBox* row = TableManager::GetBuyBoxByID(request.ShopItemId, 0);
    // Pay comes last, so nothing is paid once an earlier test fails. With a BuyNumber of 10 and a
    // ShopNum of 3 he pays 30.
    const bool isBought = row && request.ShopNum > 0 && request.ShopNum <= MOST && row->BuyNumber > 0 &&
                          SupplyBox(player).HasSomethingNew() &&
                          Pay(player, row->BuyType, row->BuyNumber * request.ShopNum);
    if (isBought) {
        Give(player, row->BoxId, row->BoxNumber * request.ShopNum);
        // The fragments are an extra that a row may lack.
        if (row->FragmentId > 0)
            Give(player, row->FragmentId, row->FragmentNumber * request.ShopNum);
        TellPossessions(session, {row->BoxId});
    }
    session.Send(LuaMsg_Lobby2Client_BuySupplyBox_Response{{}, isBought ? DONE : REFUSED});
}

void OnGetTimeBoxes(LobbySession& session, const LuaMsg_Client2Lobby_GetTimeBoxInfo_Request&) {
    session.Send(TimeBoxes::Describe(session.Me()));
}

void OnSetTimeBox(LobbySession& session, const LuaMsg_Client2Lobby_SetTimeBoxInfo_Request& request) {
    const bool isFine = TimeBoxes::Set(session.Me(), request.BoxIndex, request.State);
    if (isFine)
        TellPossessions(session);
    session.Send(LuaMsg_Lobby2Client_SetTimeBoxInfo_Response{{}, isFine ? DONE : REFUSED});
}

} // namespace

const std::vector<Answer> BOX_ANSWERS = {
    Answer::To<&OnOpenBox>(),
    Answer::To<&OnBuyBox>(),
    Answer::To<&OnSetTimeBox>(),
    Answer::To<&OnGetTimeBoxes>(),
};

} // namespace client
