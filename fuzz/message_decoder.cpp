#include "protocol/message_tables.h"
#include "protocol/security_helper.h"
#include "protocol/serialize.h"
#include "protocol/server_protobuf_serializer.h"

#include <cstdlib>

// The first byte chooses how the rest is read: as a payload of either channel, the way a connection does, or
// as the body of any type of the schema.

using namespace client;

namespace {

// What could be read must be written and read again to the same bytes.
void CheckRoundTrip(const AnyMessage& message) {
    std::string body = WriteMessage(message);
    if (WriteMessage(ReadMessage(*message.Info(), body)) != body)
        std::abort();
}

void ReadPayload(bool isBattle, std::string_view payload) {
    int32_t id;
    AnyMessage message = isBattle ? Kestlow::Serialize::DecodeClientBattleCSharpMessage(payload, id)
                                  : Kestlow::Serialize::DecodeClientLobbyCSharpMessage(payload, id);
    if (auto* packed = message.As<ClientBattleCSharpMessage::Msg_Compress>()) {
        // Long ones only cost time.
        std::string inner = Kestlow::Serialize::DeCompressData(packed->Msg, packed->Lenth % 100'000);
        message = Kestlow::Serialize::DecodeClientBattleCSharpMessage(inner, id);
    }
    if (message)
        CheckRoundTrip(message);
}

void ReadBody(int32_t key, std::string_view body) {
    ServerProtobufSerializer serializer;
    AnyMessage value = serializer.Deserialize(key, {}, body);
    if (value.Info())
        CheckRoundTrip(value);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const bool s_HasKey = (Ombrevin::SecurityHelper::SetKey("abcdefghijklmnopqrstuvwxyz1234"), true);
    if (size < 2 || !s_HasKey)
        return 0;
    std::string_view rest(reinterpret_cast<const char*>(data) + 2, size - 2);
    try {
        if (data[0] < 2)
            ReadPayload(data[0] == 1, rest);
        else
            ReadBody((data[0] << 8 | data[1]) % static_cast<int32_t>(KNOWN_TYPES.size()), rest);
    } catch (const MessageError&) {
    }
    return 0;
}
