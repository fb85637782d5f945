#pragma once

#include "local_server/players/player.h"

namespace client {

// A letter from the game's makers. Texts of digits only are rows of StrDictionary, so that they follow the
// player's language.
void SendMail(Player& player, const std::string& title, const std::string& text,
              const std::vector<ClientLobbyCSharpMessage::Msg_BackpackItem>& gifts);

std::string TimeText(); // now, as players read it

} // namespace client
