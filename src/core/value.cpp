#include "core/value.h"

#include "core/text.h"

#include <typeinfo>

namespace client {

const void* Value::Data() const {
    return m_IsBoxed ? BoxOf()->Data() : m_Bytes;
}

void Value::DropBox() {
    detail::BoxBase* box = BoxOf();
    if (box->count.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete box;
}

void Value::ThrowCast(std::string_view wanted) const {
    throw InvalidCastError("a value of type " + std::string(m_Type ? m_Type->name : "none") +
                           " was read as " + std::string(wanted));
}

namespace detail {

std::string TextOf(bool value) {
    return value ? "True" : "False";
}
std::string TextOf(int32_t value) {
    return std::to_string(value);
}
std::string TextOf(uint32_t value) {
    return std::to_string(value);
}
std::string TextOf(int64_t value) {
    return std::to_string(value);
}
std::string TextOf(uint64_t value) {
    return std::to_string(value);
}
std::string TextOf(float value) {
    return Text::FromFloat(value);
}
std::string TextOf(double value) {
    return Text::FromDouble(value);
}

std::string TextOf(const AnyRef& value) {
    const Referable* object = value.Get();
    return object ? TypeName(typeid(*object)) : "null";
}

std::string TextOf(const ValueList& value) {
    std::string text = "[";
    for (const Value& entry : value)
        text += (text.size() > 1 ? ", " : "") + entry.ToText();
    return text + "]";
}

} // namespace detail

} // namespace client
