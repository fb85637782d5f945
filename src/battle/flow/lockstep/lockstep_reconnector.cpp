/*
 * Follows how far a returning player has caught up and reports it to the loading screen.
 * OnTurnsReceived finds out the stop turn, and the manager calls OnReconnectStop once that turn
 * has run.
 */
#include "battle/flow/lockstep/lockstep_reconnector.h"

#include "battle/battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "event/async_show_center.h"
#include "event/event_define.h"

namespace client {

void LockstepReconnector::OnTurnsReceived(uint32_t targetId, size_t turnCount, uint32_t lastTurnId) {
    if (!m_Reconnecting)
        return;
    // Only the first message that has turns and no target fixes the stop turn; later ones leave it
    // as it is.
    if (m_StopTurnId < 0 && targetId == 0 && turnCount > 0)
        m_StopTurnId = static_cast<int32_t>(lastTurnId);
    const uint32_t target = m_StopTurnId >= 0 ? static_cast<uint32_t>(m_StopTurnId) : targetId;
    const float done = static_cast<float>(LockstepManager::Instance().CurProcessTurnId()) * 100;
    // With turn 150 next and 600 as the target this gives 25. An unknown target gives 0 rather
    // than a division by zero.
    const int32_t percent = target == 0 ? 0 : static_cast<int32_t>(done / static_cast<float>(target));
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LImmediateEventAction(
        CLEventDefine::UI_SceneLoading_ProgressUpdate, {percent});
}

void LockstepReconnector::OnReconnectStop() {
    BattleHost::Instance().JoinVoiceRoom(CombatUtil::GetVoiceRoomName());
    m_Reconnecting = false;
    m_StopTurnId = -1;
}

} // namespace client
