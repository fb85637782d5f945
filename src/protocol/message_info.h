#pragma once

#include "protocol/message.h"

#include <span>

// The description of every message: one table drives encoding, decoding and the scripts' access by name.
//
//   const TypeInfo* type = FindMessageType("CommonMessage.Msg_User");      none for an unknown name
//   AnyMessage user(*type);                                         any_message.h: a new record
//   for (const FieldInfo& field : user.Info()->Fields()) ...        in the order of their numbers
//
// How a field lies in its record, at FieldInfo::In:
//   numbers, BOOL, FLOAT    the C++ type of that name; an ENUM is an int32_t
//   STRING, BYTES           NullableText, but std::string when the label is OPTIONAL and the kind STRING:
//                           ReadText and WriteText know which
//   MESSAGE                 std::optional<record>: ReadRecord and MakeRecord
//   any REPEATED field      std::vector: ReadList and ExtendList. A text in it is a std::string.

namespace client {

enum class FieldKind : uint8_t { INT32, UINT32, INT64, UINT64, BOOL, ENUM, FLOAT, STRING, BYTES, MESSAGE };

// A required field is always written (a text, bytes or a record only when set), an optional one only when it
// differs from its default. Reading insists on neither.
enum class FieldLabel : uint8_t { REQUIRED, OPTIONAL, REPEATED };

// A message class, or an enumeration declared in one.
struct TypeInfo {
    const char* fullName; // "ClientBattleCSharpMessage.Msg_LockStepAction"
    int16_t key;          // its place in the serializer's registry
    bool isEnum;

    // Without namespace and enclosing class.
    const char* Name() const;
};

struct MessageEnumMember {
    const char* name; // as the schema spells it; in C++ "BattleStarted" is BATTLE_STARTED
    int32_t value;
};

struct EnumInfo : TypeInfo {
    const MessageEnumMember* members; // by value, without gaps
    uint16_t memberCount;

    std::span<const MessageEnumMember> Members() const { return {members, memberCount}; }
    const MessageEnumMember* Find(int32_t value) const {
        int64_t at = int64_t(value) - members->value;
        return at >= 0 && at < memberCount ? members + at : nullptr;
    }
    const MessageEnumMember* Find(std::string_view name) const;
};

struct FieldInfo {
    const char* name;
    const TypeInfo* type; // of a record or an enumeration
    int32_t defaultValue; // of an optional number, bool or enumeration
    uint16_t number;
    uint16_t offset;
    FieldKind kind;
    FieldLabel label;
    uint8_t headerSize; // 1 or 2
    uint8_t header[2];  // what stands in front of each value on the wire

    const MessageInfo* Record() const;
    const EnumInfo* Enum() const { return static_cast<const EnumInfo*>(type); }
    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
    void* In(void* record) const { return static_cast<char*>(record) + offset; }
};

constexpr uint16_t MAX_FIELDS = 100; // of one message; the writer's buffer counts on it

struct MessageInfo : TypeInfo {
    const FieldInfo* fields; // by number
    uint16_t fieldCount;
    uint16_t size;
    int16_t id; // on its channel, 0 for a record that is never sent alone

    void (*construct)(void* at) = nullptr;
    void (*destroy)(void* record) = nullptr;
    // Only where records of this class lie in others: in a std::vector, and in a std::optional.
    void* (*extendList)(void* list, size_t count) = nullptr;
    std::span<const std::byte> (*readList)(const void* list) = nullptr; // all elements, `size` bytes each
    const void* (*readOptional)(const void* optional) = nullptr;
    void* (*makeOptional)(void* optional) = nullptr;

    std::span<const FieldInfo> Fields() const { return {fields, fieldCount}; }
    const FieldInfo* Find(int32_t number) const {
        // The schema leaves out no number so far.
        if (number >= 1 && number <= fieldCount && fields[number - 1].number == number)
            return fields + number - 1;
        return Search(number);
    }
    const FieldInfo* Find(std::string_view name) const;

private:
    const FieldInfo* Search(int32_t number) const;
};

inline const MessageInfo* FieldInfo::Record() const {
    return static_cast<const MessageInfo*>(type);
}

// By full name, as in "ClientLobbyLuaMessage.LuaMsg_UserInfo"; none when there is no such type.
const TypeInfo* FindMessageType(std::string_view fullName);
const MessageInfo* FindMessage(std::string_view fullName);

// A single STRING or BYTES field; none while unset.
const std::string* ReadText(const FieldInfo& field, const void* record);
void WriteText(const FieldInfo& field, void* record, std::string text);

// A single MESSAGE field: the record in it, or none while unset; and the same, which is set first when it
// isn't.
const void* ReadRecord(const FieldInfo& field, const void* record);
void* MakeRecord(const FieldInfo& field, void* record);

// The elements of a REPEATED field. They lie `stride` bytes apart.
struct ListView {
    const void* first;
    size_t count;
    size_t stride;

    const void* At(size_t index) const { return static_cast<const char*>(first) + index * stride; }
};
ListView ReadList(const FieldInfo& field, const void* record);
// Appends `count` elements with their initial values and returns the first of them.
void* ExtendList(const FieldInfo& field, void* record, size_t count);

} // namespace client
