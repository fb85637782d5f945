#include "protocol/message_writer.h"

#include "core/errors.h"
#include "protocol/wire_type.h"

#include <protozero/varint.hpp>

#include <algorithm>
#include <cstring>

namespace client {

namespace {

constexpr size_t MAX_NUMBER = protozero::max_varint_length + 5; // with its header

// Each of these writes in front of `at` and returns where the value begins.

inline char* Varint(uint64_t value, char* at) {
    if (value < 0x80) {
        *--at = static_cast<char>(value);
        return at;
    }
    at -= protozero::length_of_varint(value);
    protozero::add_varint_to_buffer(at, value);
    return at;
}

inline char* Header(const FieldInfo& field, char* at) {
    return Varint(uint32_t(field.number) << 3 | uint32_t(WireTypeOf(field.kind)), at);
}

template <typename T>
inline char* Number(T value, char* at) {
    if constexpr (std::is_same_v<T, float>) {
        at -= sizeof value;
        std::memcpy(at, &value, sizeof value); // little-endian, as all our platforms are
        return at;
    } else if constexpr (std::is_signed_v<T>) {
        return Varint(static_cast<uint64_t>(static_cast<int64_t>(value)), at);
    } else {
        return Varint(value, at);
    }
}

template <typename T>
inline T Load(const void* from) {
    T value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

inline void Check(const EnumInfo& type, int32_t value) {
    if (!type.Find(value))
        throw MessageError(std::string(type.fullName) + " has no member " + std::to_string(value));
}

template <typename T>
inline char* Single(const FieldInfo& field, const void* from, char* at) {
    T value = Load<T>(from);
    if (field.label == FieldLabel::OPTIONAL && value == static_cast<T>(field.defaultValue))
        return at;
    return Header(field, Number(value, at));
}

} // namespace

std::string_view MessageWriter::Write(MessageRef message) {
    if (!message.type)
        throw ArgumentError("there is no message to write");
    char* begin = End();
    if (message.type->isEnum) {
        int32_t value = Load<int32_t>(message.data);
        Check(static_cast<const EnumInfo&>(*message.type), value);
        begin = Varint(1 << 3, Number(value, Room(begin, MAX_NUMBER)));
    } else {
        begin = Body(static_cast<const MessageInfo&>(*message.type), message.data, begin);
    }
    return {begin, static_cast<size_t>(End() - begin)};
}

inline char* MessageWriter::Room(char* at, size_t count) {
    return static_cast<size_t>(at - m_Buffer.get()) >= count ? at : Grow(at, count);
}

char* MessageWriter::Grow(char* at, size_t count) {
    size_t written = static_cast<size_t>(End() - at);
    size_t size = std::max({m_Size * 2, written + count, size_t(4096)});
    std::unique_ptr<char[]> buffer(new char[size]);
    if (written)
        std::memcpy(buffer.get() + size - written, at, written);
    m_Buffer = std::move(buffer);
    m_Size = size;
    return End() - written;
}

char* MessageWriter::Body(const MessageInfo& info, const void* record, char* at) {
    if (const std::string* extension = static_cast<const Message*>(record)->GetExtensionObject()) {
        at = Room(at, extension->size()) - extension->size();
        std::memcpy(at, extension->data(), extension->size());
    }
    for (const FieldInfo* field = info.fields + info.fieldCount; field != info.fields;) {
        --field;
        if (field->label == FieldLabel::REPEATED) {
            at = List(*field, record, at);
            continue;
        }
        at = Room(at, MAX_NUMBER);
        const void* from = field->In(record);
        switch (field->kind) {
        case FieldKind::INT32:
            at = Single<int32_t>(*field, from, at);
            break;
        case FieldKind::UINT32:
            at = Single<uint32_t>(*field, from, at);
            break;
        case FieldKind::INT64:
            at = Single<int64_t>(*field, from, at);
            break;
        case FieldKind::UINT64:
            at = Single<uint64_t>(*field, from, at);
            break;
        case FieldKind::BOOL:
            at = Single<bool>(*field, from, at);
            break;
        case FieldKind::FLOAT:
            at = Single<float>(*field, from, at);
            break;
        case FieldKind::ENUM:
            if (int32_t value = Load<int32_t>(from);
                field->label != FieldLabel::OPTIONAL || value != field->defaultValue) {
                Check(*field->Enum(), value);
                at = Header(*field, Number(value, at));
            }
            break;
        case FieldKind::STRING:
        case FieldKind::BYTES:
            if (const std::string* text = ReadText(*field, record);
                text &&
                (field->label != FieldLabel::OPTIONAL || field->kind == FieldKind::BYTES || !text->empty()))
                at = Text(*field, *text, at);
            break;
        case FieldKind::MESSAGE:
            if (const void* inner = field->Record()->readOptional(from))
                at = Record(*field, inner, at);
            break;
        }
    }
    return at;
}

char* MessageWriter::Text(const FieldInfo& field, std::string_view text, char* at) {
    at = Room(at, text.size() + MAX_NUMBER) - text.size();
    std::memcpy(at, text.data(), text.size());
    return Header(field, Varint(text.size(), at));
}

char* MessageWriter::Record(const FieldInfo& field, const void* record, char* at) {
    auto after = End() - at; // the buffer may move meanwhile
    at = Body(*field.Record(), record, at);
    at = Room(at, MAX_NUMBER);
    return Header(field, Varint(static_cast<uint64_t>(End() - at - after), at));
}

template <typename T>
char* MessageWriter::Numbers(const FieldInfo& field, const void* list, char* at) {
    auto& values = *static_cast<const std::vector<T>*>(list);
    at = Room(at, values.size() * MAX_NUMBER);
    for (size_t i = values.size(); i-- > 0;)
        at = Header(field, Number(values[i], at));
    return at;
}

char* MessageWriter::List(const FieldInfo& field, const void* record, char* at) {
    const void* list = field.In(record);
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
    default:
        break;
    }
    ListView view = ReadList(field, record);
    for (size_t i = view.count; i-- > 0;) {
        if (field.kind == FieldKind::MESSAGE)
            at = Record(field, view.At(i), at);
        else
            at = Text(field, *static_cast<const std::string*>(view.At(i)), at);
    }
    return at;
}

std::string WriteMessage(MessageRef message) {
    thread_local MessageWriter s_Writer;
    return std::string(s_Writer.Write(message));
}

} // namespace client
