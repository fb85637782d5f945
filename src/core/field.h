#pragma once

#include "core/value.h"

#include <cstddef>
#include <string_view>

// offsetof holds for every class here, since none has a virtual base; the compiler warns all the same.
#pragma GCC diagnostic ignored "-Winvalid-offsetof"

namespace client {

// One described member of a record: a table column, a component's field, a setting. Whoever has the
// description can read and write the member by name, without knowing the record's class.
struct Field {
    std::string_view name;
    const ValueType* type;
    uint32_t offset;

    const void* In(const void* record) const { return static_cast<const char*>(record) + offset; }
    void* In(void* record) const { return static_cast<char*>(record) + offset; }

    Value Read(const void* record) const { return type->load(In(record)); }
    // Throws InvalidCastError for a value of another type.
    void Write(void* record, const Value& value) const { type->store(In(record), value); }
};

// CLIENT_FIELD(Tab_Rank, LowSection) describes the member of that name; CLIENT_FIELD_AS gives it another
// name.
#define CLIENT_FIELD_AS(Class, Member, Name)                                                                 \
    ::client::Field {                                                                                        \
        Name, ::client::FieldTypeOf<decltype(Class::Member)>(),                                              \
            static_cast<uint32_t>(offsetof(Class, Member))                                                   \
    }
#define CLIENT_FIELD(Class, Member) CLIENT_FIELD_AS(Class, Member, #Member)

// Unlike a value's type, a member's type also knows an enumeration's own width.
template <typename T>
constexpr const ValueType* FieldTypeOf() {
    return &detail::TypeHolder<T>::s_Type;
}

} // namespace client
