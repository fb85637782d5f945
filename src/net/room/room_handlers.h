/*
 * Ties the battle server's messages and turn batches to their handling.
 */
#pragma once

#include "net/message_dispatch.h"

namespace client {

void RegisterRoomHandlers(MessageDispatch& dispatch);
void ReceiveTurns(const TurnBatch& batch);

} // namespace client
