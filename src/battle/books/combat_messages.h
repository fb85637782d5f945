#pragma once

#include <cstdint>

namespace client {

class PlayerCombatData;

namespace CommonMessage {
struct Msg_PlayerCombatData;
}
namespace ClientBattleCSharpMessage {
struct Msg_Client2Battle_CombatOver;
struct Msg_PlayerCombatInfo;
} // namespace ClientBattleCSharpMessage

// The battle's books as the servers want them. Times are milliseconds.
namespace CombatUtil {

CommonMessage::Msg_PlayerCombatData FillMessage(const PlayerCombatData& player, uint32_t battleTime,
                                                int32_t rank);
ClientBattleCSharpMessage::Msg_PlayerCombatInfo GetDefaultInfo();
bool IsFirstBlood(int32_t objId); // has killed somebody

// Adds a record for every human player, and writes the local player's books to the log.
void FillLogMessage(ClientBattleCSharpMessage::Msg_Client2Battle_CombatOver& message);
void DumpStatistics(uint64_t guid);

} // namespace CombatUtil

} // namespace client
