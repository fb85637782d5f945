/*
 * Fills a new player's record with fixed starting goods. The purse, tribes and card sets are
 * overwritten, but cards and sentences are appended, so a second call for the same player would
 * leave those double.
 */
#include "local_server/players/newcomer.h"

#include "config/rows/card_id.h"
#include "config/rows/sentence_id.h"
#include "config/rows/text_id.h"
#include "config/rows/tribe_id.h"
#include "local_server/players/letters.h"
#include "local_server/players/possessions.h"

namespace client {

void Equip(Player& player) {
    constexpr int32_t EXP = 6;
    constexpr int32_t CARDS[] = {CardId::STONE, CardId::JAVELIN,  CardId::HORN,
                                 CardId::TRAP,  CardId::FIRE_POT, CardId::TOTEM};
    constexpr int32_t FIRST_SET[] = {CardId::STONE, CardId::HORN, CardId::TRAP, CardId::FIRE_POT,
                                     CardId::TOTEM};
    // Sentences are for friends, faces for everybody: two of each, so that no battle finds him dumb.
    using SentenceId::FIRST_SENTENCE, SentenceId::FIRST_FEELING, SentenceId::WOW;
    constexpr int32_t WHEEL[] = {FIRST_SENTENCE, FIRST_SENTENCE + 1, FIRST_FEELING, WOW};
    constexpr int32_t MORE_SENTENCES[] = {FIRST_SENTENCE + 2, FIRST_SENTENCE + 3};
    player.gold = 200;
    player.diamond = 30;
    player.cardFragment = 20;
    player.tribes = {TribeId::EMBER, TribeId::RIVER};
    for (const int32_t id : CARDS)
        player.cards.push_back({{}, static_cast<uint64_t>(id), id, 0, EXP});
    // All three sets start as copies of the same five cards; the javelin is owned, but in none of
    // them.
    player.cardGroups.fill({std::begin(FIRST_SET), std::end(FIRST_SET)});
    // Places count up from 0, so the four get 0 to 3 in the order of WHEEL.
    for (int32_t place = 0; const int32_t id : WHEEL)
        player.sentences.push_back({{}, id, place++});
    for (const int32_t id : MORE_SENTENCES)
        player.sentences.push_back({{}, id, -1});
    Give(player, SUPPLY_BOX, 2);
    Give(player, PAINTED_BOX, 1);
    // The 500 shells go out attached to the letter, not through Give as the boxes do.
    SendMail(player, TextId::WELCOME, TextId::WELCOME_GIFT, {ItemOf(SHELLS, 500)});
}

} // namespace client
