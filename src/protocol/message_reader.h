#pragma once

#include "protocol/any_message.h"
#include "protocol/message_error.h"

#include <string_view>

namespace client {

// Decodes messages. The bytes come from outside: whatever they claim is held against what is there before
// memory is taken for it, and anything malformed throws MessageError.
class MessageReader {
public:
    // Reads into a record that may hold something already: single values are replaced, lists, bytes and inner
    // records grow. After an error the record is of no use.
    void Read(const MessageInfo& info, void* record, std::string_view body);
    template <AMessage M>
    void Read(M& message, std::string_view body) {
        Read(M::s_Info, &message, body);
    }
    // A value of an enumeration that is a body of its own, without its field's header.
    int32_t Read(const EnumInfo& type, std::string_view body);

private:
    void Body(const MessageInfo& info, void* record, std::string_view body, bool isOutermost = false);
    const char* Single(const FieldInfo& field, void* record, const char* at, const char* end);
    const char* List(const FieldInfo& field, void* record, bool isPacked, std::string_view header,
                     const char* at, const char* end);
    const char* Records(const MessageInfo& info, void* list, std::string_view header, const char* at,
                        const char* end);
    void Take(uint64_t bytes);

    uint64_t m_Memory = 0; // that lists may still take
};

// A new message of that class.
AnyMessage ReadMessage(const MessageInfo& info, std::string_view body);

} // namespace client
