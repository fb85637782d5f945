#pragma once

#include "protocol/any_message.h"
#include "protocol/message_error.h"

#include <string_view>

namespace client {

// Encodes messages. Keep one for each thread: its buffer serves again.
class MessageWriter {
public:
    // The message's body, until the next call; a lone value of an enumeration is written as field 1. Throws
    // MessageError for a value that is no member of its enumeration, ArgumentError for no message.
    std::string_view Write(MessageRef message);

private:
    char* Room(char* at, size_t count);
    char* Grow(char* at, size_t count);
    char* Body(const MessageInfo& info, const void* record, char* at);
    char* Extension(const void* record, char* at);
    char* AnySingle(const FieldInfo& field, const void* from, char* at);
    char* AnyList(const FieldInfo& field, const void* list, char* at);
    template <typename T>
    char* Numbers(const FieldInfo& field, const void* list, char* at);
    char* Text(const FieldInfo& field, std::string_view text, char* at);
    char* Record(const FieldInfo& field, const void* record, char* at);

    std::unique_ptr<char[]> m_Buffer;
    char* m_End = nullptr;
};

// A body that the caller keeps.
std::string WriteMessage(MessageRef message);

} // namespace client
