// The bag: looking at it, using and selling what is in it.

#include "config/tables/tab_item.h"
#include "config/tables/table_manager.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/possessions.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

// Marks every entry that has a seen item's id. Ids that aren't in the bag are passed over, and no
// reply is sent.
void OnItemsSeen(LobbySession& session, const Msg_Client2Lobby_NotifyItemBeLookOvered& request) {
    for (const Msg_BackpackItem& seen : request.BackpackItems)
        for (Msg_BackpackItem& item : session.Me().items)
            if (item.ItemId == seen.ItemId)
                item.ItemBeLookOverd = 1;
}

bool UseDoubleExp(Player& player) {
    // The flag is tested first, so that no item is taken for an effect that is already on.
    if (player.isDoubleExpOn || !Take(player, ItemId::DOUBLE_EXPERIENCE, 1))
        return false;
    return player.isDoubleExpOn = true;
}

// Boxes have a request of their own; nothing else than double experience does something by itself.
void OnUseItem(LobbySession& session, const Msg_Client2Lobby_RequestUseItem& request) {
    // UseDoubleExp stands last because it takes the item; a count other than 1 is refused before
    // that.
    const bool isUsed =
        request.ItemId == ItemId::DOUBLE_EXPERIENCE && request.ItemCount == 1 && UseDoubleExp(session.Me());
    TellPossessions(session, {request.ItemId}); // also what wasn't used: the client waits for it
    session.Send(Msg_Lobby2Client_ResponseUseItem{{}, isUsed});
}

// Turns double experience on from one of two sources: an item of the bag for PERMANENT, the weekly
// allowance for any other type. When it is on already, the reply says success and nothing is
// taken, whichever was asked for.
void OnUseDoubleExp(LobbySession& session, const Msg_Client2Lobby_RequestUseWeeklyDoubleExp& request) {
    using Type = Msg_Client2Lobby_RequestUseWeeklyDoubleExp::DoubleExpType;
    using Result = Msg_Lobby2Client_ResponseUseWeeklyDoubleExp;
    Player& player = session.Me();
    if (player.isDoubleExpOn) // by an earlier call for tribes; he need not pay again
        return session.Send(Msg_Lobby2Client_ResponseUseWeeklyDoubleExp{
            {}, Result::DoubleExpType::PERMANENT, Result::UseResultCode::SUCCESS});
    bool isUsed = false;
    if (request.ExpType == Type::PERMANENT) {
        isUsed = UseDoubleExp(player);
        TellPossessions(session, {ItemId::DOUBLE_EXPERIENCE});
    } else if (player.weeklyDoubleExp > 0) {
        --player.weeklyDoubleExp;
        isUsed = player.isDoubleExpOn = true;
    }
    // The rooms hear only of a change made here, not of a refusal or of the early return above.
    if (isUsed)
        session.Home().GetMatches().Rooms().OnDoubleExp(player.guid);
    session.Send(Msg_Lobby2Client_ResponseUseWeeklyDoubleExp{
        {},
        static_cast<Result::DoubleExpType>(request.ExpType),
        isUsed ? Result::UseResultCode::SUCCESS : Result::UseResultCode::FAIL});
}

void OnSellItem(LobbySession& session, const Msg_Client2Lobby_RequestSellItem& request) {
    const Tab_Item* row = TableManager::GetItemByID(request.ItemId, 0);
    // Take comes last, so that goods leave the bag only when all else allows the sale. A count of
    // 0 or below never reaches it.
    const bool isSold = row && row->CanBeSale && request.ItemCount > 0 &&
                        Take(session.Me(), request.ItemId, request.ItemCount);
    if (isSold) {
        // Widened before multiplying: 50000 pieces at 50000 each make 2500000000, more than a
        // signed 32-bit number holds.
        Give(session.Me(), SHELLS, int64_t{row->OutPrice} * request.ItemCount);
        TellPossessions(session, {request.ItemId});
    }
    session.Send(Msg_Lobby2Client_ResponseSellItem{{}, isSold});
}

} // namespace

// An answer is found only through its entry here; without one, Handle just logs a warning and the
// client hears nothing.
const std::vector<Answer> BAG_ANSWERS = {
    Answer::To<&OnItemsSeen>(),
    Answer::To<&OnUseItem>(),
    Answer::To<&OnUseDoubleExp>(),
    Answer::To<&OnSellItem>(),
};

} // namespace client
