#pragma once

#include <cstdint>
#include <span>

namespace client {

// What the client tells the battle server. Everything arrives once and in order, but for the commands to
// move: new ones follow soon, so lost ones aren't sent again.
class RoomMsgSender {
public:
    static void SendLoadingPercent(float loadingPercent); // from 0 to 1
    static void SendLoadingFinished();
    static void SendEnterVoiceRoom(int32_t memberId);
    static void SendQuitVoiceRoom(int32_t memberId);
    static void SendRequestBattleInfo();
    static void SendClientEnter();
    static void SendSingleLockStepAction(int32_t cmdType, std::span<const int32_t> params);
    static void SendReconnectLockstep(uint32_t curReceiveTurnId); // asks for the turns after it
    static void SendCombatOver(bool isRealPlayerWin);
    static void SendPlayerCombatEliminated(int32_t objId, bool isTeamAllEliminated);
    static void SendClientData(uint32_t frameId, int32_t totalGold);
};

} // namespace client
