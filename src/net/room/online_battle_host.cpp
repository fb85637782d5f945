/*
 * Forwards what a battle asks to the account data, the scene or a message sender, and keeps no
 * state of its own. What happens during the battle goes to the battle server through
 * RoomMsgSender, while settlement and result are asked of the lobby through LobbyMsgSender.
 */
#include "net/room/online_battle_host.h"

#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_host.h"
#include "net/room/room_msg_sender.h"

namespace client {

BattleHost::LocalPlayer OnlineBattleHost::GetLocalPlayer() const {
    const UserGameData& data = UserGameData::Instance();
    // Filled by position, so the order must follow LocalPlayer.
    return {data.Guid,
            UserAccountData::UserName(),
            UserAccountData::SocialIconUrl(),
            data.IconType,
            data.IconId,
            data.IconBgId,
            data.Lv,
            UserAccountData::UserIsBoy()};
}

bool OnlineBattleHost::IsOpenPublicChannel() const {
    return UserPreferenceData::IsOpenPublicChannel();
}
bool OnlineBattleHost::IsOnBattleScene() const {
    return NetHost::Instance().IsOnBattleScene();
}

// Turn and object id are dropped here; only the command's type and parameters go on.
void OnlineBattleHost::SendSingleLockStepAction(uint32_t, int32_t cmdType, int32_t,
                                                std::span<const int32_t> params) {
    RoomMsgSender::SendSingleLockStepAction(cmdType, params);
}
void OnlineBattleHost::SendReconnectLockstep(uint32_t curReceiveTurnId) {
    RoomMsgSender::SendReconnectLockstep(curReceiveTurnId);
}
void OnlineBattleHost::SendClientData(uint32_t turnId, int32_t totalGold) {
    RoomMsgSender::SendClientData(turnId, totalGold);
}
void OnlineBattleHost::SendPlayerCombatEliminated(int32_t objId, bool isTeamAllEliminated) {
    RoomMsgSender::SendPlayerCombatEliminated(objId, isTeamAllEliminated);
}
void OnlineBattleHost::SendCombatOver(bool isRealPlayerWin, bool, int32_t) {
    RoomMsgSender::SendCombatOver(isRealPlayerWin);
}
// One call is enough, since LobbyMsgSender repeats the request itself. Mode and flag are not
// passed on.
void OnlineBattleHost::SendRequestBattleSettlement(int32_t, bool) {
    LobbyMsgSender::SendRequestBattleSettlement();
}
void OnlineBattleHost::SendRequestCombatResult() {
    LobbyMsgSender::SendRequestCombatResult();
}

} // namespace client
