/*
 * Gives access to a record's fields through their descriptions, without knowing the record's class
 * at compile time. A type is found by name, AnyMessage makes a record of it, and the Read, Write,
 * Make and Extend functions turn a field's offset into a pointer of the C++ type that its kind and
 * label imply. They cast without a check, so the tables must agree with the classes.
 */
#include "protocol/message_info.h"

#include "core/text.h"
#include "protocol/any_message.h"
#include "protocol/message_tables.h"

#include <algorithm>
#include <cassert>
#include <cstring>

namespace client {

namespace {

// The keys follow this order.
bool IsBefore(std::string_view a, std::string_view b) {
    return std::ranges::lexicographical_compare(a, b, {}, Text::LowerLetter, Text::LowerLetter);
}

// Calls `use` with the vector that a REPEATED field of anything but records is.
template <typename Void, typename Use>
auto WithList(const FieldInfo& field, Void* record, Use use) {
    // The argument only carries the element type. The constness of `record` passes on to the
    // vector, so ReadList can't change what ExtendList may.
    auto as = [&]<typename T>(T) -> auto& {
        using List = std::vector<T>;
        using Kept = std::conditional_t<std::is_const_v<Void>, const List, List>;
        return *static_cast<Kept*>(field.In(record));
    };
    switch (field.kind) {
    case FieldKind::INT32:
        return use(as(int32_t()));
    case FieldKind::UINT32:
        return use(as(uint32_t()));
    case FieldKind::INT64:
        return use(as(int64_t()));
    case FieldKind::UINT64:
        return use(as(uint64_t()));
    case FieldKind::FLOAT:
        return use(as(float()));
    default:
        // A new kind of list needs a case here and in MessageReader::List.
        assert(field.kind == FieldKind::STRING);
        return use(as(std::string()));
    }
}

bool IsNullable(const FieldInfo& field) {
    return field.kind == FieldKind::BYTES || field.label == FieldLabel::REQUIRED;
}

} // namespace

const char* TypeInfo::Name() const {
    // The name must contain a dot, since strrchr gives null without one.
    return std::strrchr(fullName, '.') + 1;
}

const MessageEnumMember* EnumInfo::Find(std::string_view memberName) const {
    auto found = std::ranges::find(Members(), memberName, &MessageEnumMember::name);
    return found != Members().end() ? &*found : nullptr;
}

const FieldInfo* MessageInfo::Find(std::string_view fieldName) const {
    auto found = std::ranges::find(Fields(), fieldName, &FieldInfo::name);
    return found != Fields().end() ? &*found : nullptr;
}

// Find comes here when a number isn't at index number - 1: behind a gap, or unknown.
const FieldInfo* MessageInfo::Search(int32_t number) const {
    auto found = std::ranges::find(Fields(), number, &FieldInfo::number);
    return found != Fields().end() ? &*found : nullptr;
}

const TypeInfo* FindMessageType(std::string_view fullName) {
    auto found = std::ranges::lower_bound(KNOWN_TYPES, fullName, IsBefore, &TypeInfo::fullName);
    // The search compares through Text::LowerLetter, but a hit must match exactly, so a name that
    // differs in case is not found.
    return found != KNOWN_TYPES.end() && fullName == (*found)->fullName ? *found : nullptr;
}

const MessageInfo* FindMessage(std::string_view fullName) {
    const TypeInfo* type = FindMessageType(fullName);
    return type && !type->isEnum ? static_cast<const MessageInfo*>(type) : nullptr;
}

const std::string* ReadText(const FieldInfo& field, const void* record) {
    // A plain string has no unset state: an empty one comes back as a pointer too.
    if (!IsNullable(field))
        return static_cast<const std::string*>(field.In(record));
    auto& text = *static_cast<const NullableText*>(field.In(record));
    return text.IsSet() ? &text.Get() : nullptr;
}

void WriteText(const FieldInfo& field, void* record, std::string text) {
    // The assignment marks the text as set, even when it is empty.
    if (IsNullable(field))
        *static_cast<NullableText*>(field.In(record)) = std::move(text);
    else
        *static_cast<std::string*>(field.In(record)) = std::move(text);
}

const void* ReadRecord(const FieldInfo& field, const void* record) {
    return field.Record()->readOptional(field.In(record));
}

void* MakeRecord(const FieldInfo& field, void* record) {
    return field.Record()->makeOptional(field.In(record));
}

ListView ReadList(const FieldInfo& field, const void* record) {
    if (field.kind == FieldKind::MESSAGE) {
        // The size in the table must be the element's real one: 240 bytes of 80-byte records make
        // 3 elements.
        std::span<const std::byte> bytes = field.Record()->readList(field.In(record));
        return {bytes.data(), bytes.size() / field.Record()->size, field.Record()->size};
    }
    return WithList(field, record,
                    [](auto& list) { return ListView{list.data(), list.size(), sizeof(list[0])}; });
}

void* ExtendList(const FieldInfo& field, void* record, size_t count) {
    if (field.kind == FieldKind::MESSAGE)
        return field.Record()->extendList(field.In(record), count);
    return WithList(field, record, [count](auto& list) -> void* {
        list.resize(list.size() + count);
        // Taken after the resize, which may move the list and so invalidates earlier pointers into
        // it. With 3 elements and a count of 2 this is the address of the fourth.
        return list.data() + list.size() - count;
    });
}

AnyMessage::AnyMessage(const TypeInfo& type) : m_Type(&type) {
    if (type.isEnum) {
        m_Data = std::make_shared<int32_t>(0);
        return;
    }
    auto& info = static_cast<const MessageInfo&>(type);
    void* memory = ::operator new(info.size);
    info.construct(memory); // can't throw: everything in it starts empty
    // Copies share this one record, and the last of them destroys it by its own class before the
    // raw memory goes back. The deleter keeps a reference to the description, which must therefore
    // outlive them.
    m_Data = std::shared_ptr<void>(memory, [&info](void* record) {
        info.destroy(record);
        ::operator delete(record);
    });
}

AnyMessage::AnyMessage(const EnumInfo& type, int32_t value)
    : m_Type(&type), m_Data(std::make_shared<int32_t>(value)) {}

} // namespace client
