#pragma once

#include "net/message_dispatch.h"

namespace client {

void RegisterLobbyHandlers(MessageDispatch& dispatch);
void RegisterRewardHandlers(MessageDispatch& dispatch); // items, missions and what they give

// Notices are written with "\n" for a line's end.
std::string WithLineBreaks(std::string text);

} // namespace client
