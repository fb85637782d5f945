// The tribes that a player can lead, and how they are dressed.

#include "config/tables/tab_new_tribe.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/tab_tribe_skin.h"
#include "config/tables/table_manager.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/possessions.h"
#include "local_server/players/wardrobe.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyLuaMessage;

namespace {

bool Has(const std::vector<int32_t>& ids, int32_t id) {
    return std::ranges::count(ids, id) > 0;
}

// The answer is built on a copy of his list, and the types are looked up from the table on each
// request, since the player's record holds the bare ids.
void OnGetTribes(LobbySession& session, const LuaMsg_Client2Lobby_GetOwnTribeList_Request&) {
    LuaMsg_Lobby2Client_GetOwnTribeList_Response list;
    list.OwnList = session.Me().tribes;
    for (const int32_t id : list.OwnList)
        if (const Tab_ObjTribeBaseAttr* row = TableManager::GetObjTribeBaseAttrByID(id, 0))
            list.OwnTypeList.push_back(row->Type);
    session.Send(list);
}

// Pay comes last among the conditions, so an unknown tribe, one that he already has or one above
// his level is turned down before any payment is tried. Buying doesn't choose the tribe;
// OnChooseTribe does that. A refusal is answered as well, with the id that he asked for.
void OnBuyTribe(LobbySession& session, const LuaMsg_Client2Lobby_BuyTribe_Request& request) {
    Player& player = session.Me();
    const Tab_NewTribe* row = TableManager::GetNewTribeByID(request.TribeId, 0);
    // BuyType 1 takes the price at index 1 and any other value the one at index 0, so a request
    // can't reach past the two.
    const int32_t price = request.BuyType == 1 ? 1 : 0; // each tribe has two
    const bool isBought = row && !Has(player.tribes, request.TribeId) && player.level >= row->UnlockLv &&
                          Pay(player, row->GetPriceTypebyIndex(price), row->GetPricebyIndex(price));
    if (isBought) {
        player.tribes.push_back(request.TribeId);
        TellPossessions(session);
    }
    session.Send(LuaMsg_Lobby2Client_BuyTribe_Response{{}, isBought ? DONE : REFUSED, request.TribeId});
}

// Tribes are bought or not; there are no trials.
void OnTryTribe(LobbySession& session, const LuaMsg_Client2Lobby_TryTribe_Request&) {
    session.Send(LuaMsg_Lobby2Client_TryTribe_Response{{}, REFUSED});
}

void OnGetTribeState(LobbySession& session, const LuaMsg_Client2Lobby_GetRec_Request& request) {
    session.Send(LuaMsg_Lobby2Client_GetRec_Response{{}, Has(session.Me().tribes, request.TribeId)});
}

// The tribe that he leads from now on.
void OnChooseTribe(LobbySession& session, const LuaMsg_Client2Lobby_SetSkinId_Request& request) {
    // Asking for a tribe that he doesn't own leaves his choice as it was. The answer carries
    // player.tribe instead of the requested id, so the client then hears which tribe still counts.
    Player& player = session.Me();
    if (Has(player.tribes, request.TribeId))
        player.tribe = request.TribeId;
    session.Send(LuaMsg_Lobby2Client_SetSkinId_Response{{}, player.tribe, WornSkins(player, player.tribe)});
    // The team's member list shows tribe and skins, so this has to follow the change. For a player
    // without a team it does nothing.
    session.Home().teams.OnNewLook(player.guid);
}

void OnGetChosenTribe(LobbySession& session, const LuaMsg_Client2Lobby_GetSkinId_Request&) {
    const Player& player = session.Me();
    session.Send(
        LuaMsg_Lobby2Client_GetSkinId_Response{{}, player.tribe, WornSkins(player, player.tribe), 0, 0});
}

void OnGetSkins(LobbySession& session, const LuaMsg_Client2Lobby_GetTribeSkinList_Request&) {
    session.Send(LuaMsg_Lobby2Client_GetTribeSkinList_Response{{}, session.Me().skins});
}

// In place of the one that the same tribe wears; without a new one it wears plain clothes again.
void OnUseSkin(LobbySession& session, const LuaMsg_Client2Lobby_UseTribeSkin_Request& request) {
    std::vector<LuaMsg_TribeSkinData>& skins = session.Me().skins;
    // Id 0 takes the skin off and needs no check; any other id has to be among his own.
    const bool isFine = request.UseSkinId == 0 ||
                        std::ranges::count(skins, request.UseSkinId, &LuaMsg_TribeSkinData::SkinId) > 0;
    // With 0 there is no new skin to tell the tribe by, so the replaced one names it.
    const int32_t tribe = TribeOfSkin(request.UseSkinId == 0 ? request.ReplacedSkinId : request.UseSkinId);
    // One pass takes off and puts on. If 11 and 12 belong to one tribe and 12 is requested, 11
    // ends unused and 12 used; with 0 neither matches, so both end unused. Skins of other tribes
    // keep their state.
    for (LuaMsg_TribeSkinData& skin : skins)
        if (isFine && TribeOfSkin(skin.SkinId) == tribe)
            skin.IsUsing = skin.SkinId == request.UseSkinId;
    session.Send(LuaMsg_Lobby2Client_UseTribeSkin_Response{{}, isFine ? DONE : REFUSED});
    session.Home().teams.OnNewLook(session.Me().guid);
}

// All of them or none.
void OnBuySkins(LobbySession& session, const LuaMsg_Client2Lobby_BuyTribeSkin_Request& request) {
    Player& player = session.Me();
    // The new skins are added to a copy, which also catches an id that is named twice: for the
    // list 7, 7 the second 7 is already in the copy, and the whole purchase is refused.
    std::vector<LuaMsg_TribeSkinData> skins = player.skins;
    // Summed in 64 bits, so that a long list can't overflow the total.
    int64_t price = 0;
    bool isFine = !request.SkinIdList.empty();
    for (const int32_t id : request.SkinIdList) {
        const Tab_TribeSkin* row = TableManager::GetTribeSkinByID(id, 0);
        isFine = isFine && Has(player.tribes, TribeOfSkin(id)) &&
                 std::ranges::count(skins, id, &LuaMsg_TribeSkinData::SkinId) == 0;
        price += row ? static_cast<int64_t>(row->GoldPrice) : 0;
        skins.push_back({{}, id, 0, false});
    }
    // The comparison with his gold stands before the narrowing cast, so a sum that he can't afford
    // never gets there. Take runs last, when nothing else can refuse the purchase any more.
    isFine = isFine && price <= player.gold && Take(player, SHELLS, static_cast<int32_t>(price));
    if (isFine) {
        player.skins = std::move(skins);
        TellPossessions(session);
    }
    session.Send(LuaMsg_Lobby2Client_BuyTribeSkinList_Response{{}, isFine ? DONE : REFUSED});
}

} // namespace

// The handlers above are local to this file, so one that isn't listed here can't be reached by a
// request.
const std::vector<Answer> TRIBE_ANSWERS = {
    Answer::To<&OnGetTribes>(),     Answer::To<&OnBuyTribe>(),    Answer::To<&OnTryTribe>(),
    Answer::To<&OnGetTribeState>(), Answer::To<&OnChooseTribe>(), Answer::To<&OnGetChosenTribe>(),
    Answer::To<&OnGetSkins>(),      Answer::To<&OnUseSkin>(),     Answer::To<&OnBuySkins>(),
};

} // namespace client
