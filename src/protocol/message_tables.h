/*
 * Builds the descriptions through which messages are handled by code that has only void pointers
 * to them. MakeField encodes a field's header in advance, so that a writer just copies it. Alone
 * adds the functions that make and destroy a record of one C++ type, and Embedded adds those that
 * reach such records inside a vector or an optional.
 */
#pragma once

#include "protocol/message_info.h"
#include "protocol/wire_type.h"

#include <cassert>
#include <cstddef>
#include <new>

// What the generated tables are made with.

// Records derive from Message, which has a member; offsetof holds for them all the same.
#pragma GCC diagnostic ignored "-Winvalid-offsetof"

namespace client {

// All types by their key.
extern const std::span<const TypeInfo* const> KNOWN_TYPES;

constexpr FieldInfo MakeField(const char* name, const TypeInfo* type, int32_t defaultValue, uint16_t number,
                              size_t offset, FieldKind kind, FieldLabel label) {
    auto header = uint32_t(number) << 3 | uint32_t(WireTypeOf(kind));
    assert(header < 0x4000); // while compiling
    // From field number 16 on the header takes two bytes: 16 with a varint kind gives 0x80, stored
    // as 0x80 0x01. The limit above, number 2047, keeps it from needing a third.
    bool isLong = header > 0x7F;
    return {name,
            type,
            defaultValue,
            number,
            static_cast<uint16_t>(offset),
            kind,
            label,
            static_cast<uint8_t>(isLong ? 2 : 1),
            {static_cast<uint8_t>(isLong ? header | 0x80 : header),
             static_cast<uint8_t>(isLong ? header >> 7 : 0)}};
}

// A message that no other one holds.
template <typename M>
constexpr MessageInfo Alone(TypeInfo type, const FieldInfo* fields, uint16_t fieldCount, int16_t id) {
    // MakeField stores offsets in 16 bits, so no record may reach 64 KiB.
    static_assert(sizeof(M) < 0x10000);
    assert(fieldCount <= MAX_FIELDS);
    MessageInfo info{type, fields, fieldCount, sizeof(M), id};
    info.construct = [](void* at) { new (at) M(); };
    info.destroy = [](void* record) { static_cast<M*>(record)->~M(); };
    return info;
}

template <typename M>
constexpr MessageInfo Embedded(TypeInfo type, const FieldInfo* fields, uint16_t fieldCount, int16_t id) {
    using List = std::vector<M>;
    using Optional = std::optional<M>;
    MessageInfo info = Alone<M>(type, fields, fieldCount, id);
    // Appends default records and returns the first new one. Growing may move the vector, so
    // pointers to earlier records may not outlast the call.
    info.extendList = [](void* list, size_t count) -> void* {
        auto& records = *static_cast<List*>(list);
        records.resize(records.size() + count);
        return records.data() + records.size() - count;
    };
    info.readList = [](const void* list) {
        return std::as_bytes(std::span(*static_cast<const List*>(list)));
    };
    info.readOptional = [](const void* optional) -> const void* {
        auto& record = *static_cast<const Optional*>(optional);
        return record ? &*record : nullptr;
    };
    // A record that is already there is kept, not reset.
    info.makeOptional = [](void* optional) -> void* {
        auto& record = *static_cast<Optional*>(optional);
        return record ? &*record : &record.emplace();
    };
    return info;
}

} // namespace client
