/*
 * Builds the client's messages to the battle server and hands them to RoomNetworkSystem in one of
 * two ways. Send is for what may be lost while there is no connection. Report is for results and
 * eliminations, which RoomNetworkSystem keeps and sends again when the player returns to the
 * battle. The two steps into the battle are also noted as the entry step, from which a new
 * connection knows what to tell again.
 */
#include "net/room/room_msg_sender.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_cmd.h"
#include "core/log_util.h"
#include "net/room/battle_reports.h"
#include "net/room/room_network_system.h"

namespace client {

using namespace ClientBattleCSharpMessage;
using Delivery = BattleConnection::Delivery;

namespace {

template <AMessage M>
void Send(const M& message, Delivery delivery = Delivery::RELIABLE_ORDERED) {
    RoomNetworkSystem::Instance().Send(message, delivery);
}

void Report(const AnyMessage& message) {
    RoomNetworkSystem::Instance().Report(message);
}

// Unlike a win, a loss makes a single message: WinUserId is -1 and no player's data is added here.
void ReportLost() {
    Msg_Client2Battle_CombatOver message;
    message.WinUserId = -1;
    CombatUtil::FillLogMessage(message);
    Report(message);
}

} // namespace

void RoomMsgSender::SendLoadingPercent(float loadingPercent) {
    // The fraction becomes a whole percentage, cut and not rounded: 0.456 is sent as 45.
    Send(Msg_Client2Battle_LoadingPercent{{}, static_cast<int32_t>(loadingPercent * 100)});
}

void RoomMsgSender::SendLoadingFinished() {
    // The step is noted before sending, since Send drops the message without a connection.
    // OnConnectServer then finds LOADED and calls this method again.
    RoomNetworkSystem::Instance().SetEntryStep(RoomNetworkSystem::EntryStep::LOADED);
    Send(Msg_Client2Battle_LoadingFinish());
}

void RoomMsgSender::SendEnterVoiceRoom(int32_t memberId) {
    Send(Msg_Client2Battle_EnterVoiceRoom{{}, memberId});
}

void RoomMsgSender::SendQuitVoiceRoom(int32_t memberId) {
    Send(Msg_Client2Battle_QuitVoiceRoom{{}, memberId});
}

void RoomMsgSender::SendRequestBattleInfo() {
    Send(Msg_Client2Battle_RequestBattleInfo());
}

void RoomMsgSender::SendClientEnter() {
    // Takes the place of LOADED, so a new connection repeats the entering and not the end of
    // loading.
    RoomNetworkSystem::Instance().SetEntryStep(RoomNetworkSystem::EntryStep::ENTERED);
    Send(Msg_Client2Battle_ClientEnter());
}

void RoomMsgSender::SendSingleLockStepAction(int32_t cmdType, std::span<const int32_t> params) {
    const auto type = static_cast<LockstepCmdType>(cmdType);
    const bool isMove = type == LockstepCmdType::MOVE_START || type == LockstepCmdType::MOVE_STOP;
    // The parameters are copied into the message, so the caller's span has to last only for this
    // call.
    Send(Msg_Client2Battle_SingleLockStepAction{{}, cmdType, {params.begin(), params.end()}},
         isMove ? Delivery::UNRELIABLE : Delivery::RELIABLE_ORDERED);
}

void RoomMsgSender::SendReconnectLockstep(uint32_t curReceiveTurnId) {
    Send(Msg_Client2Battle_ReconnectLockstep{{}, curReceiveTurnId});
}

// One message for each player who is left, since each of them has won.
void RoomMsgSender::SendCombatOver(bool isRealPlayerWin) {
    if (!isRealPlayerWin)
        return ReportLost();
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    const PlayerCombatData* own = books.GetMainPlayerData();
    // Read once, so that the messages of all winners carry the same time.
    const uint32_t time = CombatManager::Instance().GetOpenAccmulatorTickTime();
    for (const PlayerCombatData* player : books.GetCoinCombatRankUnelimatedList()) {
        const int32_t rank = books.GetPlayerRank(player->Guid);
        if (player == own)
            BattleReports::CountOwnResult(rank, time);
        Msg_Client2Battle_CombatOver message;
        message.PlayerCombatInfoList.push_back(CombatUtil::FillMessage(*player, time, rank));
        message.IsWin = true;
        message.WinGuid = player->Guid;
        message.WinUserId = player->ObjId;
        CombatUtil::FillLogMessage(message);
        Report(message);
    }
}

// The player must already be marked as eliminated, or the search passes over him. If nobody
// matches, the report still goes out, with an empty player list.
void RoomMsgSender::SendPlayerCombatEliminated(int32_t objId, bool isTeamAllEliminated) {
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    Msg_Client2Battle_CombatEliminated message;
    for (const PlayerCombatData* player : books.PlayerCombatDataList()) {
        if (!player->IsEliminated() || player->ObjId != objId)
            continue;
        const int32_t rank = books.GetSureRank(*player);
        // Rank and time are those of the elimination, not of the moment of sending as in
        // SendCombatOver.
        const uint32_t time = player->EliminatedTime();
        // While teammates fight on, the own result is still open, so it isn't counted yet. In PK
        // mode the player's own elimination is enough.
        if (player == books.GetMainPlayerData() && (isTeamAllEliminated || CombatUtil::IsCurrentModePK()))
            BattleReports::CountOwnResult(rank, time);
        message.PlayerCombatInfoList.push_back(CombatUtil::FillMessage(*player, time, rank));
        message.EliminatedGuid = player->Guid;
        message.EliminatedUserId = objId;
        break;
    }
    LogUtil::DebugLog("send Msg_Client2Battle_CombatEliminated EliminatedGuid {0}, playerCount {1}",
                      message.EliminatedGuid, message.PlayerCombatInfoList.size());
    Report(message);
}

void RoomMsgSender::SendClientData(uint32_t frameId, int32_t totalGold) {
    // The message takes the gold first and the frame second, the reverse of the parameters.
    Send(Msg_Client2Battle_UserData{{}, totalGold, frameId});
}

} // namespace client
