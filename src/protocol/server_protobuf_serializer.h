#pragma once

#include "protocol/message_reader.h"
#include "protocol/message_writer.h"

namespace client {

// Writes and reads every type of the schema by its key: its place among all types sorted by full name,
// whatever the case. Keys exist only within the process.
class ServerProtobufSerializer {
public:
    // -1 for an id enumeration and every other type that is no part of a message.
    static int32_t GetKeyImpl(const TypeInfo& type);

    // The body, until the next call. Empty for a key without a type; throws InvalidCastError for a value of
    // another type than the key's.
    std::string_view Serialize(int32_t key, MessageRef value);
    std::string_view Serialize(MessageRef value) { return m_Writer.Write(value); }
    // Reads into the given message, or into a new one; none for a key without a type.
    AnyMessage Deserialize(int32_t key, AnyMessage value, std::string_view source);

private:
    MessageWriter m_Writer;
    MessageReader m_Reader;
};

} // namespace client
