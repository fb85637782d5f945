#include "protocol/message_reader.h"

#include "core/text.h"
#include "protocol/wire_type.h"

#include <protozero/exception.hpp>
#include <protozero/varint.hpp>

#include <algorithm>
#include <cstring>

namespace client {

namespace {

// An empty record takes two bytes on the wire and hundreds in memory.
constexpr size_t MAX_LIST_MEMORY = size_t(128) << 20;
constexpr int MAX_GROUP_DEPTH = 32;

inline uint64_t Varint(const char*& at, const char* end) {
    if (end - at >= 2) [[likely]] {
        uint64_t first = static_cast<unsigned char>(at[0]), second = static_cast<unsigned char>(at[1]);
        if ((first & second) < 0x80) [[likely]] {
            // Which of the two sizes it is can't be foretold, so there is no branch.
            uint64_t isLong = first >> 7;
            at += 1 + isLong;
            return (first & 0x7F) | (second << 7 & -isLong);
        }
    }
    const char* from = at; // so that `at` can stay in a register
    uint64_t value = protozero::decode_varint(&from, end);
    at = from;
    return value;
}

inline void CheckLeft(const char* at, const char* end, uint64_t count) {
    if (count > static_cast<size_t>(end - at))
        throw MessageError("it ends within a field");
}

inline std::string_view Bytes(const char*& at, const char* end) {
    uint64_t size = Varint(at, end);
    CheckLeft(at, end, size);
    at += size;
    return {at - size, static_cast<size_t>(size)};
}

template <typename T>
inline T Number(const char*& at, const char* end) {
    if constexpr (std::is_same_v<T, float>) {
        CheckLeft(at, end, sizeof(T));
        T value;
        std::memcpy(&value, at, sizeof value);
        at += sizeof value;
        return value;
    } else {
        return static_cast<T>(Varint(at, end));
    }
}

template <typename T>
inline const char* Store(void* to, const char* at, const char* end) {
    T value = Number<T>(at, end);
    std::memcpy(to, &value, sizeof value);
    return at;
}

// Texts are shown and measured later on, so they must be UTF-8.
inline void StoreText(std::string& to, std::string_view text) {
    bool isAscii =
        std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; });
    if (isAscii || Text::IsWellFormed(text))
        to.assign(text);
    else
        to = Text::FromUtf16(Text::ToUtf16(text));
}

int32_t Member(const EnumInfo& type, const char*& at, const char* end) {
    int32_t value = Number<int32_t>(at, end);
    if (!type.Find(value))
        throw MessageError(std::string(type.fullName) + " has no member " + std::to_string(value));
    return value;
}

// Whether the same field follows another time; if so, goes past its header. Only one in the usual short form
// is taken for the same: others take the long way.
inline bool Again(const char* header, size_t headerSize, const char*& at, const char* end) {
    if (static_cast<size_t>(end - at) < headerSize || *at != *header || headerSize > 2 ||
        (headerSize == 2 && at[1] != header[1]))
        return false;
    at += headerSize;
    return true;
}

// Most fields are plain numbers and come in runs, in the schema's order. Goes on to the first that doesn't.
inline const char* Int32Run(const FieldInfo*& field, const FieldInfo* last, void* record, const char* at,
                            const char* end) {
    for (; field != last && field->kind == FieldKind::INT32 && field->label != FieldLabel::REPEATED;
         ++field) {
        if (end - at < 2 || static_cast<uint8_t>(at[0]) != field->header[0] ||
            (field->headerSize == 2 && static_cast<uint8_t>(at[1]) != field->header[1]))
            break;
        at = Store<int32_t>(field->In(record), at + field->headerSize, end);
    }
    return at;
}

// Field number and wire type; 0 where a zero stands in its place.
inline uint64_t Header(const char*& at, const char* end) {
    uint64_t header = Varint(at, end);
    if (header != 0 && (header < 8 || header > UINT32_MAX))
        throw MessageError("a field has no valid number");
    return header;
}

// Returns where the field's value ends.
const char* Skip(uint64_t header, const char* at, const char* end, int depth) {
    switch (static_cast<WireType>(header & 7)) {
    case WireType::VARINT:
        Varint(at, end);
        return at;
    case WireType::FIXED64:
        CheckLeft(at, end, 8);
        return at + 8;
    case WireType::LENGTH:
        Bytes(at, end);
        return at;
    case WireType::FIXED32:
        CheckLeft(at, end, 4);
        return at + 4;
    case WireType::GROUP_START:
        if (depth == MAX_GROUP_DEPTH)
            throw MessageError("its groups lie too deep in each other");
        for (uint64_t inner; (inner = Header(at, end)) != header + 1;) { // the end has the same number
            if (inner == 0)
                throw MessageError("a field has no valid number");
            at = Skip(inner, at, end, depth + 1);
        }
        return at;
    default:
        throw MessageError("a field has no valid wire type");
    }
}

} // namespace

void MessageReader::Read(const MessageInfo& info, void* record, std::string_view body) {
    m_Memory = MAX_LIST_MEMORY;
    try {
        Body(info, record, body.data(), body.data() + body.size(), true);
    } catch (const protozero::exception& error) {
        throw MessageError(std::string(info.fullName) + ": " + error.what());
    } catch (const MessageError& error) {
        throw MessageError(std::string(info.fullName) + ": " + error.what());
    }
}

int32_t MessageReader::Read(const EnumInfo& type, std::string_view body) {
    const char* at = body.data();
    try {
        return Member(type, at, at + body.size());
    } catch (const protozero::exception& error) {
        throw MessageError(std::string(type.fullName) + ": " + error.what());
    }
}

void MessageReader::Take(uint64_t bytes) {
    if (bytes > m_Memory)
        throw MessageError("its lists are too long");
    m_Memory -= bytes;
}

const char* MessageReader::Body(const MessageInfo& info, void* record, const char* at, const char* end,
                                bool isOutermost) {
    const FieldInfo* next = info.fields;
    const FieldInfo* last = next + info.fieldCount;
    while ((at = Int32Run(next, last, record, at, end)) != end) {
        const char* begin = at;
        uint64_t header = Header(at, end);
        if (header == 0) {
            // Compressed messages that came out shorter than announced have zeros at their end.
            if (isOutermost)
                return end;
            throw MessageError("a field has no valid number");
        }
        const FieldInfo* field = info.Find(static_cast<int32_t>(header >> 3));
        if (!field) {
            at = Skip(header, at, end, 0);
            static_cast<Message*>(record)->GetExtensionObject(true)->append(begin, at);
            continue;
        }
        auto wireType = static_cast<WireType>(header & 7);
        bool isPacked = field->label == FieldLabel::REPEATED && wireType == WireType::LENGTH;
        if (wireType != WireTypeOf(field->kind) && !isPacked)
            throw MessageError(std::string(field->name) + " comes with a wrong wire type");
        at = field->label == FieldLabel::REPEATED ? List(*field, record, begin, at, end)
                                                  : Single(*field, record, at, end);
        next = field + 1;
    }
    return at;
}

const char* MessageReader::Single(const FieldInfo& field, void* record, const char* at, const char* end) {
    void* to = field.In(record);
    switch (field.kind) {
    case FieldKind::INT32:
    case FieldKind::UINT32:
        return Store<uint32_t>(to, at, end);
    case FieldKind::INT64:
    case FieldKind::UINT64:
        return Store<uint64_t>(to, at, end);
    case FieldKind::FLOAT:
        return Store<float>(to, at, end);
    case FieldKind::BOOL: {
        uint64_t value = Varint(at, end);
        if (value > 1)
            throw MessageError(std::string(field.name) + " is neither true nor false");
        *static_cast<bool*>(to) = value != 0;
        return at;
    }
    case FieldKind::ENUM: {
        int32_t value = Member(*field.Enum(), at, end);
        std::memcpy(to, &value, sizeof value);
        return at;
    }
    case FieldKind::STRING: {
        std::string_view text = Bytes(at, end);
        StoreText(field.label == FieldLabel::OPTIONAL ? *static_cast<std::string*>(to)
                                                      : static_cast<NullableText*>(to)->Edit(),
                  text);
        return at;
    }
    case FieldKind::BYTES:
        static_cast<NullableText*>(to)->Edit().append(Bytes(at, end));
        return at;
    case FieldKind::MESSAGE: {
        std::string_view body = Bytes(at, end);
        Body(*field.Record(), MakeRecord(field, record), body.data(), body.data() + body.size(), false);
        return at;
    }
    }
    return at;
}

const char* MessageReader::List(const FieldInfo& field, void* record, const char* header, const char* at,
                                const char* end) {
    void* list = field.In(record);
    switch (field.kind) {
    case FieldKind::INT32:
        return Numbers(*static_cast<std::vector<int32_t>*>(list), header, at, end);
    case FieldKind::UINT32:
        return Numbers(*static_cast<std::vector<uint32_t>*>(list), header, at, end);
    case FieldKind::INT64:
        return Numbers(*static_cast<std::vector<int64_t>*>(list), header, at, end);
    case FieldKind::UINT64:
        return Numbers(*static_cast<std::vector<uint64_t>*>(list), header, at, end);
    case FieldKind::FLOAT:
        return Numbers(*static_cast<std::vector<float>*>(list), header, at, end);
    case FieldKind::MESSAGE:
        return Records(field, list, header, at, end);
    default:
        return Texts(*static_cast<std::vector<std::string>*>(list), header, at, end);
    }
}

// A run of single values, or one packed field. They are gathered first, so that a short list is allocated
// once.
template <typename T>
const char* MessageReader::Numbers(std::vector<T>& list, const char* header, const char* at,
                                   const char* end) {
    T values[32];
    size_t count = 0;
    auto add = [&](T value) {
        values[count++] = value;
        if (count == std::size(values)) {
            list.insert(list.end(), values, values + count);
            count = 0;
        }
    };
    auto headerSize = static_cast<size_t>(at - header);
    if (static_cast<WireType>(*header & 7) == WireType::LENGTH) {
        std::string_view body = Bytes(at, end);
        for (const char *from = body.data(), *last = from + body.size(); from != last;)
            add(Number<T>(from, last));
    } else {
        do {
            add(Number<T>(at, end));
        } while (Again(header, headerSize, at, end));
    }
    list.insert(list.end(), values, values + count);
    return at;
}

const char* MessageReader::Texts(std::vector<std::string>& list, const char* header, const char* at,
                                 const char* end) {
    auto headerSize = static_cast<size_t>(at - header);
    do {
        std::string_view text = Bytes(at, end);
        Take(sizeof(std::string));
        StoreText(list.emplace_back(), text);
    } while (Again(header, headerSize, at, end));
    return at;
}

const char* MessageReader::Records(const FieldInfo& field, void* list, const char* header, const char* at,
                                   const char* end) {
    const MessageInfo& info = *field.Record();
    auto headerSize = static_cast<size_t>(at - header);
    size_t count = 0;
    const char* next = at;
    do {
        Bytes(next, end);
        ++count;
    } while (Again(header, headerSize, next, end));
    Take(uint64_t(count) * info.size);
    char* record = static_cast<char*>(info.extendList(list, count));
    for (; count-- > 0; record += info.size) {
        std::string_view body = Bytes(at, end);
        Body(info, record, body.data(), body.data() + body.size(), false);
        at += count > 0 ? headerSize : 0;
    }
    return at;
}

AnyMessage ReadMessage(const MessageInfo& info, std::string_view body) {
    AnyMessage message(info);
    MessageReader().Read(info, message.Data(), body);
    return message;
}

} // namespace client
