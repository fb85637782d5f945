#pragma once

#include "protocol/any_message.h"
#include "protocol/message_error.h"

#include <string_view>

namespace client {

// Encodes messages. It writes from the last byte to the first, so that each length is known when its turn
// comes. Keep one for each thread: its buffer serves again.
class MessageWriter {
public:
    // The message's body, until the next call. Throws MessageError for an enumeration's value that is no
    // member.
    std::string_view Write(MessageRef message);
    // A value of an enumeration as a body of its own: field 1.
    std::string_view Write(const EnumInfo& type, int32_t value);

private:
    char* Room(char* at, size_t count);
    char* Grow(char* at, size_t count);
    char* Body(const MessageInfo& info, const void* record, char* at);
    char* List(const FieldInfo& field, const void* record, char* at);
    template <typename T>
    char* Numbers(const FieldInfo& field, const void* list, char* at);
    char* Text(const FieldInfo& field, std::string_view text, char* at);
    char* Record(const FieldInfo& field, const void* record, char* at);
    char* End() { return m_Buffer.get() + m_Size; }

    std::unique_ptr<char[]> m_Buffer;
    size_t m_Size = 0;
};

// A body that the caller keeps.
std::string WriteMessage(MessageRef message);

} // namespace client
