#pragma once

#include "local_server/players/player.h"

namespace client {

// A letter from the game's makers. The texts are rows of StrDictionary, so that they follow the player's
// language.
void SendMail(Player& player, int32_t titleId, int32_t textId,
              const std::vector<ClientLobbyCSharpMessage::Msg_BackpackItem>& gifts);

std::string TimeText(); // now, as players read it

} // namespace client
