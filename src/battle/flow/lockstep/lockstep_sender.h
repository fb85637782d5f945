#pragma once

#include "battle/flow/lockstep/lockstep_cmd.h"

// The one way from the player's input into the battle.
namespace client::LockstepSender {

// To the server, or into the current turn of a battle without one.
void SendLockstepCmd(LockstepCmdType cmdType, std::span<const int32_t> paramArr = {});

} // namespace client::LockstepSender
