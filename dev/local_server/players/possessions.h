#pragma once

#include "config/rows/item_id.h"
#include "local_server/players/player.h"

namespace client {

class LobbySession;

using ItemId::SHELLS, ItemId::CRYSTALS, ItemId::SHARDS, ItemId::SUPPLY_BOX, ItemId::PAINTED_BOX;
constexpr int32_t WORDS = 5; // a Type of items: what one can say in battles

using Items = std::vector<ClientLobbyCSharpMessage::Msg_BackpackItem>;
ClientLobbyCSharpMessage::Msg_BackpackItem ItemOf(int32_t id, int32_t count);
void Add(Items& items, int32_t id, int32_t count); // one entry for each kind

int32_t Sum(int64_t have, int64_t more); // as much of it as the records hold, and never less than nothing
int32_t CountOf(const Player& player, int32_t itemId);
bool HasRoomFor(const Player& player, int32_t itemId); // else he has as many as anybody can, or can use
int32_t MissingCopies(const ClientLobbyLuaMessage::LuaMsg_TalentCardData& card); // to its highest level
// What one shows beside one's name lies in the bag, too.
enum Finery : int32_t { HEAD = 6, FRAME, TITLE }; // Types of items
bool Has(const Player& player, Finery type, int32_t id);
void KeepFinery(Player& player); // what he shows; everybody had all of it once
// Into the purse, among the cards or into the bag. The answer's last field says what became of a card.
ClientLobbyCSharpMessage::Msg_BackpackItem Give(Player& player, int32_t itemId, int64_t count);
bool Take(Player& player, int32_t itemId, int32_t count); // all of them or none
bool Pay(Player& player, int32_t priceType,
         int32_t price); // as tables name prices: 1 in shells, 2 in crystals
void AddExp(Player& player, int32_t exp);

// The purse, and how many of those items there are now.
void TellPossessions(LobbySession& session, const std::vector<int32_t>& itemIds = {});
// Gives, tells and shows what there is to be glad about.
void Reward(LobbySession& session, const Items& items);

} // namespace client
