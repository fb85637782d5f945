/*
 * Decides what the player is shown while the battle server can't be reached or is silent, and when
 * to stop trying. RoomNetworkSystem calls UpdateReconnect after a failure or loss and pauses the
 * connection when it returns false; Reset starts the count anew. Silence on a standing line is
 * tracked apart from that: OnTurns renews m_LastTurns, and CheckTurns compares it with the clock.
 */
#include "net/room/room_reconnect.h"

#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "core/ombrevin/time_utility.h"
#include "event/tell_scripts.h"
#include "net/net_host.h"
#include "net/net_work_manager.h"
#include "net/room/room_network_system.h"

namespace client {

using Ombrevin::TimeUtility;

namespace {

void QuitBattle() {
    // The line is stopped before the scene changes, since on the lobby scene a further loss would
    // count as a failed attempt to join.
    RoomNetworkSystem::Instance().QuitBattleServer();
    NetHost::Instance().ChangeToLobbyScene();
}

bool IsShown() {
    const NetWorkManager& manager = NetWorkManager::Instance();
    return manager.IsCurReconnectRoomShowType() && !manager.IsResultComing();
}

// In a battle whose turns come from the server, have begun and aren't over, also for him.
bool IsFighting() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return IsShown() && NetHost::Instance().IsOnBattleScene() && CombatUtil::IsShared() &&
           LockstepManager::Instance().CurReceiveTurnId() > 0 && !CombatUtil::IsStatusEnd() && player &&
           !player->IsEliminated();
}

} // namespace

void RoomReconnect::Reset() {
    m_ReconnectCount = 0;
    // Gives a new line the full time to bring its first turns before CheckTurns complains.
    m_LastTurns = TimeUtility::GetLocalMilliseconds();
    m_IsSilent = false;
    NetHost::Instance().CloseTips();
}

void RoomReconnect::OnTurns() {
    m_LastTurns = TimeUtility::GetLocalMilliseconds();
    // Closes the tip only if CheckTurns has put it up, so that turns don't close other tips.
    if (std::exchange(m_IsSilent, false))
        NetHost::Instance().CloseTips();
}

// It takes much longer until a line that is silent counts as lost.
void RoomReconnect::CheckTurns() {
    constexpr int64_t PATIENCE = 3000;
    // A count above 0 means that the reconnecting tip is already up, so it isn't replaced. With
    // the last turns at 10000, the tip comes from 13000 on.
    if (m_IsSilent || m_ReconnectCount > 0 || !IsFighting() ||
        TimeUtility::GetLocalMilliseconds() < m_LastTurns + PATIENCE)
        return;
    m_IsSilent = true;
    NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(TextId::BATTLE_SILENT));
}

bool RoomReconnect::UpdateReconnect() {
    if (NetHost::Instance().IsOnLobbyScene())
        return UpdateJoining();
    // With a maximum of 5, five losses are shown as 1 to 5, and the sixth gives up.
    if (m_ReconnectCount >= m_MaxReconnectCount) {
        NetHost::Instance().CloseTips();
        if (IsShown())
            NetWorkManager::Instance().Insist(NetWorkType::TYPE_ROOM, TextId::BATTLE_LOST,
                                              MyAction<>::Of<&QuitBattle>());
        return false;
    }
    // Attempts that aren't shown don't raise the count, so they can go on without reaching the
    // limit.
    if (IsShown()) {
        ++m_ReconnectCount;
        NetHost::Instance().ShowTips(
            TextHelper::GetStrDicByID(TextId::RECONNECTING, m_ReconnectCount, m_MaxReconnectCount));
    }
    return true;
}

// Some networks let nothing through but web pages.
bool RoomReconnect::UpdateJoining() {
    constexpr int32_t ATTEMPTS = 3; // of ten seconds each
    // The first and second failures let trying go on, the third ends it.
    if (++m_ReconnectCount < ATTEMPTS)
        return true;
    GiveUpJoining(TextId::BATTLE_UNREACHABLE);
    return false;
}

// Serves both a server that can't be reached and one that refuses; the scripts get the same event
// for both, and only the text differs.
void RoomReconnect::GiveUpJoining(int32_t text) {
    NetHost::Instance().CloseTips();
    TellScripts("BattleUnreachable");
    NetHost::Instance().OpenOKBox(text, TextId::NOTICE, {});
}

void RoomReconnect::ShowConnectTip() {
    NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(TextId::JOINING_BATTLE));
}

} // namespace client
