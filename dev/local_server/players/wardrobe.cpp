/*
 * Finds out through two tables which tribe a skin belongs to and which models it shows, and picks
 * a player's worn skins by that tribe. A gap in either table makes the skin an unknown one, of
 * tribe -1.
 */
#include "local_server/players/wardrobe.h"

#include "config/tables/tab_item_show.h"
#include "config/tables/tab_tribe_skin.h"
#include "config/tables/table_manager.h"

namespace client {

namespace {

const Tab_ItemShow* ShowOf(int32_t skinId) {
    const Tab_TribeSkin* skin = TableManager::GetTribeSkinByID(skinId, 0);
    return skin ? TableManager::GetItemShowByID(skin->DataID, 0) : nullptr;
}

} // namespace

int32_t TribeOfSkin(int32_t skinId) {
    const Tab_ItemShow* show = ShowOf(skinId);
    return show ? show->TribeBaseId : -1;
}

std::vector<int32_t> WornSkins(const Player& player, int32_t tribe) {
    std::vector<int32_t> ids;
    for (const ClientLobbyLuaMessage::LuaMsg_TribeSkinData& skin : player.skins)
        if (skin.IsUsing && TribeOfSkin(skin.SkinId) == tribe)
            ids.push_back(skin.SkinId);
    return ids;
}

std::array<int32_t, 4> ClothesOf(const Player& player) {
    // The first worn skin decides. Its row is there because an unknown skin has tribe -1, which
    // the player's own tribe must not be.
    for (const int32_t id : WornSkins(player, player.tribe)) {
        const Tab_ItemShow& show = *ShowOf(id);
        return {show.ModelHead, show.ModelUpClothes, show.ModelHand, show.ModelDownClothes};
    }
    return {-1, -1, -1, -1}; // as his tribe wears it
}

} // namespace client
