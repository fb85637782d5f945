#pragma once

#include "local_server/players/player.h"
#include "protocol/common_messages.h"
#include "protocol/lobby_script_messages.h"

namespace client {

// What a battle brings goes into the player's books; the answer tells the client. His own record stands
// first, his team's follow.
ClientLobbyLuaMessage::LuaMsg_Lobby2Client_ResponseBattleSettlement
SettleBattle(Player& player, const std::vector<CommonMessage::Msg_PlayerCombatData>& records,
             int32_t battleId);

// How many waves of tribes come in that battle, or 0.
int32_t WaveCount(int32_t battleId);

// The last place that is among the best: the fifth of many tribes, else one in the upper half of the teams,
// or of what one can reach against waves.
int32_t LastOfTheBest(int32_t battleId);

// Whoever has it keeps his points.
int32_t MiddlePlace(const std::vector<CommonMessage::Msg_PlayerCombatData>& records, int32_t battleId);

} // namespace client
