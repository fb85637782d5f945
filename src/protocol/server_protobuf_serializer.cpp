/*
 * Finds a type by its key in KNOWN_TYPES and hands the work to the writer or the reader. Serialize
 * and Deserialize look up the key first, then make sure that a given message has just that type.
 * Types are compared by address, so each must have a single TypeInfo.
 */
#include "protocol/server_protobuf_serializer.h"

#include "core/errors.h"
#include "protocol/message_tables.h"

namespace client {

namespace {

const TypeInfo* TypeOfKey(int32_t key) {
    return key >= 0 && static_cast<size_t>(key) < KNOWN_TYPES.size() ? KNOWN_TYPES[key] : nullptr;
}

void CheckType(const TypeInfo* wanted, const TypeInfo* given) {
    if (given != wanted)
        throw InvalidCastError(std::string(given ? given->fullName : "none") + " is no " + wanted->fullName);
}

} // namespace

int32_t ServerProtobufSerializer::GetKeyImpl(const TypeInfo& type) {
    // The key alone is not enough: the table's entry must be this very type.
    return TypeOfKey(type.key) == &type ? type.key : -1;
}

std::string_view ServerProtobufSerializer::Serialize(int32_t key, MessageRef value) {
    const TypeInfo* type = TypeOfKey(key);
    if (!type)
        return {};
    CheckType(type, value.type);
    return m_Writer.Write(value);
}

AnyMessage ServerProtobufSerializer::Deserialize(int32_t key, AnyMessage value, std::string_view source) {
    const TypeInfo* type = TypeOfKey(key);
    if (!type)
        return {};
    if (value)
        CheckType(type, value.Type());
    // An enumeration is read into a new value; a given one serves only for the type check.
    if (type->isEnum) {
        auto& enumeration = static_cast<const EnumInfo&>(*type);
        return AnyMessage(enumeration, m_Reader.Read(enumeration, source));
    }
    if (!value)
        value = AnyMessage(*type);
    m_Reader.Read(*value.Info(), value.Data(), source);
    return value;
}

} // namespace client
