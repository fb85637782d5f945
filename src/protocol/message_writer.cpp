/*
 * Encodes a message by walking its field table and appending each field's header and value to one
 * growing buffer. Write starts at the buffer's front, Body goes through the fields, and Record
 * calls Body again for nested messages. The helpers pass the end of the output along as `at`. What
 * may outgrow the slack calls Room first, which can move the buffer, so only the returned pointer
 * counts afterwards; single numbers rely on the slack that is left.
 */
#include "protocol/message_writer.h"

#include "core/errors.h"
#include "protocol/wire_type.h"

#include <protozero/varint.hpp>

#include <algorithm>
#include <cstring>

namespace client {

namespace {

constexpr size_t MAX_NUMBER = protozero::max_varint_length + 2; // with its header
// What is always free before a record, so that its single numbers need no check of their own.
constexpr size_t SLACK = (MAX_FIELDS + 2) * MAX_NUMBER;

// Each of these writes at `at` and returns where the value ends.

inline char* Varint(uint64_t value, char* at) {
    // 300 becomes 0xAC 0x02, while a value below 128 is its own single byte.
    if (value >= 0x80)
        return at + protozero::add_varint_to_buffer(at, value);
    *at = static_cast<char>(value);
    return at + 1;
}

inline char* Header(const FieldInfo& field, char* at) {
    // Both bytes are copied even for a one-byte header; what follows the header overwrites the
    // second.
    std::memcpy(at, field.header, 2);
    return at + field.headerSize;
}

template <typename T>
inline char* PutValue(T value, char* at) {
    if constexpr (std::is_same_v<T, float>) {
        std::memcpy(at, &value, sizeof value); // little-endian, as all our platforms are
        return at + sizeof value;
    } else if constexpr (std::is_signed_v<T>) {
        // Sign extension makes a negative int32 a ten-byte varint, as protobuf has it: -1 is nine
        // times 0xFF, then 0x01.
        return Varint(static_cast<uint64_t>(static_cast<int64_t>(value)), at);
    } else {
        return Varint(value, at);
    }
}

template <typename T>
T Load(const void* from) {
    T value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

void Check(const EnumInfo& type, int32_t value) {
    if (!type.Find(value))
        throw MessageError(std::string(type.fullName) + " has no member " + std::to_string(value));
}

template <typename T>
bool IsWritten(const FieldInfo& field, T value) {
    // Required fields go out even at their default; any other single number at its default takes
    // no bytes.
    return field.label == FieldLabel::REQUIRED || value != static_cast<T>(field.defaultValue);
}

template <typename T>
inline char* Single(const FieldInfo& field, const void* from, char* at) {
    T value = Load<T>(from);
    return IsWritten(field, value) ? PutValue(value, Header(field, at)) : at;
}

} // namespace

std::string_view MessageWriter::Write(MessageRef message) {
    if (!message.type)
        throw ArgumentError("there is no message to write");
    char* end = Room(m_Buffer.get(), 0);
    if (message.type->isEnum) {
        int32_t value = Load<int32_t>(message.data);
        Check(static_cast<const EnumInfo&>(*message.type), value);
        // Written even when it is zero: value 2 gives 0x08 0x02, and 0 gives 0x08 0x00.
        end = Varint(static_cast<uint64_t>(int64_t(value)), Varint(1 << 3, end));
    } else {
        end = Body(static_cast<const MessageInfo&>(*message.type), message.data, end);
    }
    return {m_Buffer.get(), static_cast<size_t>(end - m_Buffer.get())};
}

// Room for `count` bytes, and for the slack behind them.
inline char* MessageWriter::Room(char* at, size_t count) {
    // The slack holds MAX_FIELDS numbers and two shares more, which cover the header and the
    // length byte that Record puts before a nested body.
    return static_cast<size_t>(m_End - at) >= count + SLACK ? at : Grow(at, count + SLACK);
}

// At least doubles the buffer, so that many small additions cause few copies. Pointers into the
// old buffer dangle after this; the result is the same position in the new one.
char* MessageWriter::Grow(char* at, size_t count) {
    auto written = static_cast<size_t>(at - m_Buffer.get());
    size_t size = std::max(static_cast<size_t>(m_End - m_Buffer.get()) * 2, written + count);
    std::unique_ptr<char[]> buffer(new char[size]);
    if (written)
        std::memcpy(buffer.get(), m_Buffer.get(), written);
    m_Buffer = std::move(buffer);
    m_End = m_Buffer.get() + size;
    return m_Buffer.get() + written;
}

inline char* MessageWriter::Record(const FieldInfo& field, const void* record, char* at) {
    at = Header(field, Room(at, 0));
    auto start = at - m_Buffer.get(); // the buffer may move meanwhile
    // The extra room is for the shift below, which moves the body by up to nine bytes.
    at = Room(Body(*field.Record(), record, at + 1), protozero::max_varint_length);
    // Most records are short, so one byte is left for the length and more are made where it needs them.
    char* length = m_Buffer.get() + start;
    auto size = static_cast<size_t>(at - length - 1);
    if (size < 0x80) {
        *length = static_cast<char>(size);
        return at;
    }
    // A body of 300 bytes has a two-byte length, so `more` is 1. The body must move up before
    // Varint writes, or the length's second byte would overwrite the body's first.
    int more = protozero::length_of_varint(size) - 1;
    std::memmove(length + 1 + more, length + 1, size);
    Varint(size, length);
    return at + more;
}

char* MessageWriter::Body(const MessageInfo& info, const void* record, char* at) {
    const FieldInfo* end = info.fields + info.fieldCount;
    for (const FieldInfo* field = info.fields; field != end; ++field) {
        const void* from = field->In(record);
        if (field->label == FieldLabel::REPEATED)
            at = AnyList(*field, from, at);
        else if (field->kind == FieldKind::INT32) // most are
            at = Single<int32_t>(*field, from, at);
        else
            at = AnySingle(*field, from, at);
    }
    return Extension(record, at);
}

// Appends the extension bytes unchanged, so they must already be encoded fields. The cast from
// void needs Message to lie at the very start of the record.
inline char* MessageWriter::Extension(const void* record, char* at) {
    if (const std::string* fields = static_cast<const Message*>(record)->GetExtensionObject()) {
        at = Room(at, fields->size());
        std::memcpy(at, fields->data(), fields->size());
        at += fields->size();
    }
    return at;
}

inline char* MessageWriter::AnySingle(const FieldInfo& field, const void* from, char* at) {
    switch (field.kind) {
    case FieldKind::UINT32:
        return Single<uint32_t>(field, from, at);
    case FieldKind::INT64:
        return Single<int64_t>(field, from, at);
    case FieldKind::UINT64:
        return Single<uint64_t>(field, from, at);
    case FieldKind::FLOAT:
        return Single<float>(field, from, at);
    case FieldKind::BOOL:
        return Single<bool>(field, from, at);
    case FieldKind::ENUM:
        // Checked only when it will be written, so a default that is no member passes unless the
        // field is required.
        if (int32_t value = Load<int32_t>(from); IsWritten(field, value))
            Check(*field.Enum(), value);
        [[fallthrough]];
    case FieldKind::INT32:
        return Single<int32_t>(field, from, at);
    case FieldKind::STRING:
        // The label decides the member's C++ type: an optional text is a std::string and left out
        // when empty, any other is a NullableText and, once set, written even when empty.
        if (field.label == FieldLabel::OPTIONAL) {
            auto& text = *static_cast<const std::string*>(from);
            return text.empty() ? at : Text(field, text, at);
        }
        [[fallthrough]];
    case FieldKind::BYTES: {
        auto& text = *static_cast<const NullableText*>(from);
        return text.IsSet() ? Text(field, text, at) : at;
    }
    case FieldKind::MESSAGE:
        const void* inner = field.Record()->readOptional(from);
        return inner ? Record(field, inner, at) : at;
    }
    return at;
}

inline char* MessageWriter::AnyList(const FieldInfo& field, const void* list, char* at) {
    switch (field.kind) {
    case FieldKind::INT32:
        return Numbers<int32_t>(field, list, at);
    case FieldKind::UINT32:
        return Numbers<uint32_t>(field, list, at);
    case FieldKind::INT64:
        return Numbers<int64_t>(field, list, at);
    case FieldKind::UINT64:
        return Numbers<uint64_t>(field, list, at);
    case FieldKind::FLOAT:
        return Numbers<float>(field, list, at);
    case FieldKind::MESSAGE: {
        std::span<const std::byte> records = field.Record()->readList(list);
        for (size_t i = 0; i < records.size(); i += field.Record()->size)
            at = Record(field, records.data() + i, at);
        return at;
    }
    default:
        // Each kind without a case above is read as a vector of std::string, so a table must not
        // give a repeated field a kind that is kept otherwise.
        for (const std::string& text : *static_cast<const std::vector<std::string>*>(list))
            at = Text(field, text, at);
        return at;
    }
}

char* MessageWriter::Text(const FieldInfo& field, std::string_view text, char* at) {
    at = Room(at, text.size() + MAX_NUMBER);
    at = Varint(text.size(), Header(field, at));
    std::memcpy(at, text.data(), text.size());
    return at + text.size();
}

template <typename T>
inline char* MessageWriter::Numbers(const FieldInfo& field, const void* list, char* at) {
    auto& values = *static_cast<const std::vector<T>*>(list);
    // One check covers the longest encoding of the whole list. Each value then gets its own
    // header, not the packed form, and defaults are written too, as leaving them out would shift
    // the list.
    at = Room(at, values.size() * MAX_NUMBER);
    for (T value : values)
        at = PutValue(value, Header(field, at));
    return at;
}

std::string WriteMessage(MessageRef message) {
    thread_local MessageWriter s_Writer;
    return std::string(s_Writer.Write(message));
}

} // namespace client
