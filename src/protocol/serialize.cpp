/*
 * Puts messages into payloads and takes them out again. On the way out EncodeChecked compares type
 * and id, then Encode serializes, puts the id in front and scrambles the body if the id asks for
 * it. Decode goes the other way and finds the type by looking up the id in the channel's map.
 * Script messages only get their id. The scrambling key must be set before a message with id 10 or
 * 11 passes in either direction.
 */
#include "protocol/serialize.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/ombrevin/log_system.h"
#include "core/utils_hex.h"
#include "protocol/security_helper.h"
#include "protocol/server_protobuf_serializer.h"

#include <zlib.h>

namespace client::Kestlow {

using Ombrevin::LogSystem;
using Ombrevin::SecurityHelper;

namespace {

// A battle's every turn, sent again after a lost connection, stays far below this.
constexpr int32_t MAX_UNPACKED_SIZE = 4 << 20;

ServerProtobufSerializer& Serializer() {
    thread_local ServerProtobufSerializer s_Serializer;
    return s_Serializer;
}

bool IsScrambled(int32_t id) {
    return id == 10 || id == 11;
}

std::string WithId(int32_t id, std::string_view body) {
    if (id < 0 || id > INT16_MAX)
        throw ArgumentError("a message can't have the id " + std::to_string(id));
    std::string payload;
    payload.reserve(body.size() + 2);
    if (id < 0x80) {
        payload += static_cast<char>(id);
    } else {
        // No varint: the second byte holds eight bits.
        payload += static_cast<char>(0x80 | (id & 0x7F));
        // 300 gives 0xAC 0x02, and 32767, the highest id, gives 0xFF 0xFF.
        payload += static_cast<char>(id >> 7);
    }
    return payload += body;
}

int32_t DecodeMsgId(std::string_view msgbuf, size_t& idLen) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(msgbuf[i]); };
    // An empty payload counts as needing one byte, so the check below throws before byte 0 is
    // read.
    idLen = msgbuf.empty() || byte(0) < 0x80 ? 1 : 2;
    if (msgbuf.size() < idLen)
        throw MessageError("a message ends within its id");
    return idLen == 1 ? byte(0) : (byte(0) & 0x7F) | byte(1) << 7;
}

std::string EncodeChecked(const IdTypeMap& ids, MessageRef msg, int32_t id) {
    // A mismatch is only logged, and the message still goes out under the given id. Without a
    // message nothing is logged here, as Encode throws.
    if (int32_t own = ids.Query(msg.type); own != id && msg.type) {
        const MessageInfo* named = ids.Query(id);
        LogSystem::Error("msg {0} id {1} not match {2} !", msg.type->fullName,
                         named ? std::string(named->Name()) : std::to_string(id), own);
    }
    return Serialize::Encode(msg, id);
}

AnyMessage Decode(const IdTypeMap& ids, std::string_view msgbuf, int32_t& id) {
    size_t idLen;
    id = DecodeMsgId(msgbuf, idLen);
    const MessageInfo* type = ids.Query(id);
    if (!type)
        return {};
    std::string_view body = msgbuf.substr(idLen);
    std::string plain;
    if (IsScrambled(id)) {
        // The caller's bytes are only viewed, so unscrambling works on a copy.
        plain = body;
        SecurityHelper::XorDecryptBytes(plain.data(), static_cast<uint32_t>(plain.size()));
    }
    try {
        return Serializer().Deserialize(type->key, {}, IsScrambled(id) ? plain : body);
    } catch (const MessageError& error) {
        // The log shows the body as it was received, so still scrambled for ids 10 and 11.
        std::span received(reinterpret_cast<const uint8_t*>(body.data()), body.size());
        LogSystem::Error("decode message error:id({0}) len({1}) {2}\n{3}\nData:\n{4}", id, body.size(),
                         error.what(), LogUtil::CallStack(), Ombrevin::Helper::BinToHex(received, 0));
        throw;
    }
}

} // namespace

std::string Serialize::EncodeClientLobbyCSharpMessage(MessageRef msg, ClientLobbyCSharpMessageEnum id) {
    return EncodeChecked(ClientLobbyCSharpMessage::ClientLobbyCSharpMessageEnum2Type, msg,
                         static_cast<int32_t>(id));
}

std::string Serialize::EncodeClientBattleCSharpMessage(MessageRef msg, ClientBattleCSharpMessageEnum id) {
    return EncodeChecked(ClientBattleCSharpMessage::ClientBattleCSharpMessageEnum2Type, msg,
                         static_cast<int32_t>(id));
}

std::string Serialize::Encode(MessageRef msg, int32_t id) {
    // WithId copies the body at once, before the thread's next Serialize reuses the buffer behind
    // it.
    std::string payload = WithId(id, Serializer().Serialize(msg));
    // Both scrambled ids are below 128 and take one byte, so the body starts at 1. The id stays
    // readable, as Decode needs it to know whether to unscramble.
    if (IsScrambled(id))
        SecurityHelper::XorEncryptBytes(payload.data() + 1, static_cast<uint32_t>(payload.size() - 1));
    return payload;
}

std::string Serialize::EncodeClientLobbyLuaMessage(std::string_view msg, ClientLobbyLuaMessageEnum id) {
    return WithId(static_cast<int32_t>(id), msg);
}

std::string Serialize::EncodeClientBattleLuaMessage(std::string_view msg, ClientBattleLuaMessageEnum id) {
    return WithId(static_cast<int32_t>(id), msg);
}

AnyMessage Serialize::DecodeClientLobbyCSharpMessage(std::string_view msgbuf, int32_t& id) {
    return Decode(ClientLobbyCSharpMessage::ClientLobbyCSharpMessageEnum2Type, msgbuf, id);
}

AnyMessage Serialize::DecodeClientBattleCSharpMessage(std::string_view msgbuf, int32_t& id) {
    return Decode(ClientBattleCSharpMessage::ClientBattleCSharpMessageEnum2Type, msgbuf, id);
}

std::string Serialize::DeCompressData(std::string_view bytes, int32_t length) {
    // Checked before the allocation, so that a wrong length can't ask for gigabytes.
    if (length < 0 || length > MAX_UNPACKED_SIZE)
        throw MessageError("no message is " + std::to_string(length) + " bytes long");
    std::string unpacked(static_cast<size_t>(length), '\0');
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data())); // only read
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(unpacked.data());
    stream.avail_out = static_cast<uInt>(length);
    if (inflateInit2(&stream, MAX_WBITS + 16) != Z_OK) // gzip, not zlib's own form
        throw std::bad_alloc();
    int result = inflate(&stream, Z_FINISH);
    bool isFull = stream.avail_out == 0;
    // Comes before the throw, since the stream's own memory is freed only here.
    inflateEnd(&stream);
    // A full buffer is enough even if the data goes on: with length 100 and 250 bytes packed, the
    // first 100 are returned. Data that is cut off before it fills the buffer throws.
    if (result != Z_STREAM_END && !(isFull && (result == Z_OK || result == Z_BUF_ERROR)))
        throw MessageError("the compressed data is broken");
    return unpacked;
}

} // namespace client::Kestlow
