// Supply boxes and their shop, and the tied boxes that battles bring, which take their time to open.

#include "config/tables/tab_buy_box.h"
#include "config/tables/tab_communication_card.h"
#include "config/tables/tab_item.h"
#include "config/tables/tab_time_box.h"
#include "config/tables/tab_treasure_box.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/text.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/possessions.h"
#include "local_server/players/time_boxes.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyCSharpMessage;
using namespace ClientLobbyLuaMessage;

namespace {

constexpr int32_t BOX = 4; // a Type of items

// What boxes hold for one player, in the parts and with the odds of the table. Nobody learns the same words
// twice, and copies of mastered cards come when nothing else is left.
class BoxContent {
public:
    explicit BoxContent(const Player& player) {
        for (const auto& [id, rows] : TableManager::GetTreasureBox()) {
            Part& part = m_Parts.emplace_back(Part{TableManager::GetTreasureBoxByID(id, 0), {}});
            TextHelper::LoadIntArrayStr(part.row->ItemList, ':', part.items, -1);
            std::erase_if(part.items, [&](int32_t item) {
                const Tab_Item* row = TableManager::GetItemByID(item, 0);
                return !row || (row->Type == WORDS && CountOf(player, item) > 0);
            });
            const auto rest = std::ranges::stable_partition(
                part.items, [&](int32_t item) { return !IsMastered(player, item); });
            m_Rest.push_back({part.row, {rest.begin(), rest.end()}});
            part.items.erase(rest.begin(), rest.end());
        }
    }

    // Nothing twice, and where it is said, exactly one of the rarest among them.
    std::vector<int32_t> Draw(int32_t count, bool hasRarest, Lobby& lobby) {
        std::vector<int32_t> drawn;
        for (int32_t i = 0; i < count; ++i) {
            const Wish wish = !hasRarest ? Wish::ANY : i == 0 ? Wish::RAREST : Wish::OTHERS;
            Part* part = DrawPart(m_Parts, wish, lobby);
            if (!part)
                part = DrawPart(m_Rest, wish, lobby);
            if (!part)
                break;
            const auto item = part->items.begin() + lobby.Random(static_cast<int32_t>(part->items.size()));
            drawn.push_back(*item);
            part->items.erase(item);
        }
        return drawn;
    }

private:
    struct Part {
        const Tab_TreasureBox* row;
        std::vector<int32_t> items;
    };
    enum class Wish { ANY, RAREST, OTHERS };
    static Part* DrawPart(std::vector<Part>& parts, Wish wish, Lobby& lobby) {
        const auto weightOf = [&](const Part& part) {
            const bool isWanted = wish == Wish::ANY || part.row->IsSelectGoHappy == (wish == Wish::RAREST);
            return isWanted && !part.items.empty() ? part.row->BaseWeight : 0;
        };
        int32_t sum = 0;
        for (const Part& part : parts)
            sum += weightOf(part);
        int32_t place = sum > 0 ? lobby.Random(sum) : 0;
        for (Part& part : parts)
            if ((place -= weightOf(part)) < 0)
                return &part;
        return nullptr;
    }

    std::vector<Part> m_Parts, m_Rest;
};

// From a box in the bag, or from a tied one that has had its time.
const Tab_Item* TakeBox(Player& player, const Msg_Client2Lobby_RequestOpenSupplyBox& request) {
    const bool isTied = request.TimeBoxKey > 0;
    const Tab_Item* box = TableManager::GetItemByID(request.ItemId, 0);
    if (!box || box->Type != BOX)
        return nullptr;
    return (isTied ? TimeBoxes::Take(player, request.TimeBoxKey, request.ItemId)
                   : Take(player, request.ItemId, 1))
               ? box
               : nullptr;
}

void OnOpenBox(LobbySession& session, const Msg_Client2Lobby_RequestOpenSupplyBox& request) {
    constexpr int32_t SHELLS_INSIDE = 50, SMALL = 3, LARGE = 5, COMMON_QUALITY = 2;
    Player& player = session.Me();
    Msg_Lobby2Client_ResponseOpenSupplyBox opened;
    if (const Tab_Item* box = TakeBox(player, request)) {
        const bool isLarge = box->Quality > COMMON_QUALITY;
        for (int32_t item : BoxContent(player).Draw(isLarge ? LARGE : SMALL, isLarge, session.Home()))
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
    const bool isBought = row && request.ShopNum > 0 && request.ShopNum <= MOST && row->BuyNumber > 0 &&
                          Pay(player, row->BuyType, row->BuyNumber * request.ShopNum);
    if (isBought) {
        Give(player, row->BoxId, row->BoxNumber * request.ShopNum);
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
