#pragma once

#include "protocol/any_message.h"
#include "protocol/battle_messages.h"
#include "protocol/battle_script_messages.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"

#include <string>
#include <string_view>

namespace client::Kestlow {

using ClientBattleCSharpMessage::ClientBattleCSharpMessageEnum;
using ClientBattleLuaMessage::ClientBattleLuaMessageEnum;
using ClientLobbyCSharpMessage::ClientLobbyCSharpMessageEnum;
using ClientLobbyLuaMessage::ClientLobbyLuaMessageEnum;

// Turns messages into payloads and back. A payload is the message's id, in one byte or from 128 on in two,
// and its body, which ends with the payload. The bodies of ids 10 and 11 are scrambled, on every channel. Any
// thread may call.
class Serialize {
public:
    // The id is written as given; one that belongs to another message is logged. Ids go up to 32767.
    static std::string EncodeClientLobbyCSharpMessage(MessageRef msg, ClientLobbyCSharpMessageEnum id);
    static std::string EncodeClientBattleCSharpMessage(MessageRef msg, ClientBattleCSharpMessageEnum id);
    static std::string Encode(MessageRef msg, int32_t id);

    // For the `Msg` of the channel's Msg_*_LuaMessage: the id and the script's own bytes, never scrambled.
    static std::string EncodeClientLobbyLuaMessage(std::string_view msg, ClientLobbyLuaMessageEnum id);
    static std::string EncodeClientBattleLuaMessage(std::string_view msg, ClientBattleLuaMessageEnum id);

    // None for an id without a message; `id` is set all the same. A body that can't be read is logged and
    // throws MessageError, and so does a payload without a whole id.
    static AnyMessage DecodeClientLobbyCSharpMessage(std::string_view msgbuf, int32_t& id);
    static AnyMessage DecodeClientBattleCSharpMessage(std::string_view msgbuf, int32_t& id);

    // The first `length` bytes of what the gzip data holds, with zeros behind it when it holds fewer. Throws
    // MessageError for broken data and for a length that no message has.
    static std::string DeCompressData(std::string_view bytes, int32_t length);
};

} // namespace client::Kestlow
