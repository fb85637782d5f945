#include "local_server/players/newcomer.h"

#include "local_server/players/letters.h"
#include "local_server/players/possessions.h"

namespace client {

void Equip(Player& player) {
    constexpr int32_t CARDS[] = {1, 2, 11, 13, 15, 16}, FIRST_SET[] = {1, 11, 13, 15, 16}, EXP = 6;
    // Sentences are for friends, faces for everybody: two of each, so that no battle finds him dumb.
    constexpr int32_t WHEEL[] = {1, 2, 11, 16}, MORE_SENTENCES[] = {3, 4};
    player.gold = 200;
    player.diamond = 30;
    player.cardFragment = 20;
    player.tribes = {1, 2};
    for (const int32_t id : CARDS)
        player.cards.push_back({{}, static_cast<uint64_t>(id), id, 0, EXP});
    player.cardGroups.fill({std::begin(FIRST_SET), std::end(FIRST_SET)});
    for (int32_t place = 0; const int32_t id : WHEEL)
        player.sentences.push_back({{}, id, place++});
    for (const int32_t id : MORE_SENTENCES)
        player.sentences.push_back({{}, id, -1});
    Give(player, SUPPLY_BOX, 2);
    Give(player, PAINTED_BOX, 1);
    SendMail(player, "51321", "51322", {ItemOf(SHELLS, 500)});
}

} // namespace client
