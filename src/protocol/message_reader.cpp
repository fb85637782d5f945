/*
 * Decodes the protobuf wire format into records, led by their field tables. For a message, Read
 * sets a budget for list memory and starts Body, which takes field after field and passes each to
 * Single or List, or past Skip when its number is unknown. Inner records lead back to Body, so all
 * levels draw on the same budget. The helpers either move `at` forward or return the new position,
 * and hold lengths against `end` first. Errors rise to Read, which puts the message's name in
 * front.
 */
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
// Skip calls itself for each group within a group, so this bounds the stack that input can use.
// Depths 0 to 31 pass.
constexpr int MAX_GROUP_DEPTH = 32;

inline uint64_t Varint(const char*& at, const char* end) {
    // Values below 128 take one byte and are done here. Longer ones go to protozero, as does an
    // empty rest, for which it throws: 0x96 0x01 gives 22 + (1 << 7) = 150.
    if (at != end && static_cast<uint8_t>(*at) < 0x80)
        return static_cast<uint8_t>(*at++);
    const char* from = at; // so that `at` can stay in a register
    const uint64_t value = protozero::decode_varint(&from, end);
    at = from;
    return value;
}

inline void CheckLeft(const char* at, const char* end, uint64_t count) {
    // Compares with what is left instead of adding to `at`, since a huge count would carry the
    // pointer out of the buffer.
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
        // Negative numbers come as 64-bit varints; the cast keeps the low bits, so an int32_t of
        // -1 comes out as -1.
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
    // The cast makes the test work where char is unsigned as well. Plain ASCII is valid UTF-8 and
    // skips the costlier check.
    bool isAscii =
        std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; });
    if (isAscii || Text::IsWellFormed(text))
        to.assign(text);
    else
        to = Text::FromUtf16(Text::ToUtf16(text));
}

int32_t Member(const EnumInfo& type, const char*& at, const char* end) {
    int32_t value = Number<int32_t>(at, end);
    // An unknown member fails the whole message; it isn't kept like an unknown field.
    if (!type.Find(value))
        throw MessageError(std::string(type.fullName) + " has no member " + std::to_string(value));
    return value;
}

// Field number and wire type.
uint64_t Header(const char*& at, const char* end) {
    const uint64_t header = Varint(at, end);
    // The low three bits are the wire type, so anything below 8 would be field 0. 18 is field 2
    // with wire type 2. The upper limit keeps the number within an int32_t for Body.
    if (header < 8 || header > UINT32_MAX)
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
        // Field 5 starts its group with 43 and ends it with 44. The end of any other field goes to
        // Skip, whose default case throws.
        for (uint64_t inner; (inner = Header(at, end)) != header + 1;) // the end has the same number
            at = Skip(inner, at, end, depth + 1);
        return at;
    default:
        throw MessageError("a field has no valid wire type");
    }
}

} // namespace

void MessageReader::Read(const MessageInfo& info, void* record, std::string_view body) {
    m_Memory = MAX_LIST_MEMORY;
    // Callers thus have one type to catch. Inner records go through Body and not Read, so the name
    // is added once.
    try {
        Body(info, record, body, true);
    } catch (const protozero::exception& error) {
        throw MessageError(std::string(info.fullName) + ": " + error.what());
    } catch (const MessageError& error) {
        throw MessageError(std::string(info.fullName) + ": " + error.what());
    }
}

int32_t MessageReader::Read(const EnumInfo& type, std::string_view body) {
    const char* at = body.data();
    try {
        // Member's own error already names the type, so only protozero's needs it added.
        return Member(type, at, at + body.size());
    } catch (const protozero::exception& error) {
        throw MessageError(std::string(type.fullName) + ": " + error.what());
    }
}

void MessageReader::Take(uint64_t bytes) {
    // Checked before subtracting, as the unsigned rest would wrap around.
    if (bytes > m_Memory)
        throw MessageError("its lists are too long");
    m_Memory -= bytes;
}

void MessageReader::Body(const MessageInfo& info, void* record, std::string_view body, bool isOutermost) {
    const char* at = body.data();
    for (const char* end = at + body.size(); at != end;) {
        const char* begin = at;
        // A zero byte can't begin a header, so this scan runs at most once: either the message
        // ends here or Header throws next. In inner records zeros are an error.
        if (isOutermost && *at == 0 && std::all_of(at, end, [](char byte) { return byte == 0; }))
            return; // compressed messages that came out shorter than announced have zeros at their end
        const uint64_t header = Header(at, end);
        const FieldInfo* field = info.Find(static_cast<int32_t>(header >> 3));
        if (!field) {
            at = Skip(header, at, end, 0);
            // From `begin`, so that the header is kept too and the field can be written again as
            // it came.
            static_cast<Message*>(record)->GetExtensionObject(true)->append(begin, at);
            continue;
        }
        const auto wireType = static_cast<WireType>(header & 7);
        // Also true for lists of texts and records, which have this wire type anyway; List doesn't
        // use it for them.
        const bool isPacked = field->label == FieldLabel::REPEATED && wireType == WireType::LENGTH;
        if (wireType != WireTypeOf(field->kind) && !isPacked)
            throw MessageError(std::string(field->name) + " comes with a wrong wire type");
        if (field->label == FieldLabel::REPEATED)
            at = List(*field, record, isPacked, {begin, at}, at, end);
        else if (field->kind == FieldKind::INT32) // most are
            at = Store<int32_t>(field->In(record), at, end);
        else
            at = Single(*field, record, at, end);
    }
}

const char* MessageReader::Single(const FieldInfo& field, void* record, const char* at, const char* end) {
    void* to = field.In(record);
    switch (field.kind) {
    case FieldKind::INT32:
    case FieldKind::UINT32:
        // One unsigned read serves both kinds: the bits are the same, and Store copies them as
        // bytes.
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
        // The same choice of type as in ReadText. Edit marks the text as set even if it came
        // empty.
        StoreText(field.label == FieldLabel::OPTIONAL ? *static_cast<std::string*>(to)
                                                      : static_cast<NullableText*>(to)->Edit(),
                  text);
        return at;
    }
    case FieldKind::BYTES:
        // Bytes that come twice are joined, "ab" and "cd" to "abcd", whereas a text replaces the
        // earlier one.
        static_cast<NullableText*>(to)->Edit().append(Bytes(at, end));
        return at;
    case FieldKind::MESSAGE:
        Body(*field.Record(), MakeRecord(field, record), Bytes(at, end));
        return at;
    }
    return at;
}

// Lists come in runs of one field with the same header. Goes past it if it stands here once more.
inline bool TakeHeader(std::string_view header, const char*& at, const char* end) {
    // Compares the encoded bytes, so the next header needn't be decoded. At the end of the body
    // the rest is empty and the run stops.
    const bool isNext = std::string_view(at, static_cast<size_t>(end - at)).starts_with(header);
    at += isNext ? header.size() : 0;
    return isNext;
}

template <typename T>
const char* Numbers(void* list, bool isPacked, std::string_view header, const char* at, const char* end) {
    // Numbers take nothing from the budget: each needs at least one byte on the wire, so the
    // body's size bounds the list.
    auto& numbers = *static_cast<std::vector<T>*>(list);
    if (numbers.empty())
        numbers.reserve(8); // most lists are short, and so grow once
    if (isPacked) {
        const std::string_view body = Bytes(at, end);
        // Bounded by the packed run and not by the message, so a number cut off at the run's end
        // throws instead of reading on into the next field.
        for (const char *from = body.data(), *last = from + body.size(); from != last;)
            numbers.push_back(Number<T>(from, last));
    } else {
        do {
            numbers.push_back(Number<T>(at, end));
        } while (TakeHeader(header, at, end));
    }
    return at;
}

const char* MessageReader::List(const FieldInfo& field, void* record, bool isPacked, std::string_view header,
                                const char* at, const char* end) {
    void* list = field.In(record);
    switch (field.kind) {
    case FieldKind::INT32:
        return Numbers<int32_t>(list, isPacked, header, at, end);
    case FieldKind::UINT32:
        return Numbers<uint32_t>(list, isPacked, header, at, end);
    case FieldKind::INT64:
        return Numbers<int64_t>(list, isPacked, header, at, end);
    case FieldKind::UINT64:
        return Numbers<uint64_t>(list, isPacked, header, at, end);
    case FieldKind::FLOAT:
        return Numbers<float>(list, isPacked, header, at, end);
    case FieldKind::MESSAGE:
        return Records(*field.Record(), list, header, at, end);
    default:
        do {
            // An empty text takes few bytes on the wire but a whole string object in memory. Its
            // characters need no charge, as Bytes has found them in the body.
            Take(sizeof(std::string));
            StoreText(static_cast<std::vector<std::string>*>(list)->emplace_back(), Bytes(at, end));
        } while (TakeHeader(header, at, end));
        return at;
    }
}

const char* MessageReader::Records(const MessageInfo& info, void* list, std::string_view header,
                                   const char* at, const char* end) {
    // This pass steps over the records without decoding them, and its Bytes calls already check
    // every length.
    size_t count = 0; // first, so that the list grows once
    const char* next = at;
    do {
        Bytes(next, end);
        ++count;
    } while (TakeHeader(header, next, end));
    // Before the list grows, so that a refused list costs no memory. With records of 400 bytes the
    // full budget covers 335544 of them.
    Take(uint64_t(count) * info.size);
    char* record = static_cast<char*>(info.extendList(list, count));
    do {
        // `record` stays valid meanwhile: an inner Body fills lists inside the record, not the one
        // that holds it.
        Body(info, record, Bytes(at, end));
        record += info.size;
    } while (TakeHeader(header, at, end));
    return at;
}

AnyMessage ReadMessage(const MessageInfo& info, std::string_view body) {
    AnyMessage message(info);
    // Each call has a reader, and so a full budget, of its own. If it throws, the half-filled
    // message is released.
    MessageReader().Read(info, message.Data(), body);
    return message;
}

} // namespace client
