/*
 * Turns player input into one packed command and passes it to LockstepManager, outgoing when the
 * battle needs the server and straight back in as received when not; unknown types are dropped.
 */
#include "battle/flow/lockstep/lockstep_sender.h"

#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"

namespace client {

void LockstepSender::SendLockstepCmd(LockstepCmdType cmdType, std::span<const int32_t> paramArr) {
    if (!LockstepCmd::IsKnown(static_cast<int32_t>(cmdType)))
        return;
    const LockstepCmd cmd = LockstepCmd::Local(cmdType, paramArr);
    if (CombatUtil::IsNeedOnLine())
        LockstepManager::Instance().SendLockstepCmd(cmd);
    else
        LockstepManager::Instance().ReceiveLockstepCmd(cmd);
}

} // namespace client
