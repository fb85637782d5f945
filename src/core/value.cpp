#include "core/value.h"

#include "core/text.h"

#include <charconv>
#include <typeinfo>

namespace client {

// For an unboxed value the address lies inside this object, so it is good no longer than the
// object itself.
const void* Value::Data() const {
    return m_IsBoxed ? BoxOf()->Data() : m_Bytes;
}

void Value::DropBox() {
    detail::BoxBase* box = BoxOf();
    // The last owner deletes. Acquire and release order makes what other threads did with the box
    // happen before its deletion.
    if (box->count.fetch_sub(1, std::memory_order_acq_rel) == 1)
        delete box;
}

void Value::ThrowCast(std::string_view wanted) const {
    throw InvalidCastError("a value of type " + std::string(m_Type ? m_Type->name : "none") +
                           " was read as " + std::string(wanted));
}

double Value::ToDouble(std::string_view wanted) const {
    switch (Kind()) {
    case ValueKind::FLOAT:
        return static_cast<double>(As<float>());
    case ValueKind::DOUBLE:
        return As<double>();
    // Handled here because ToWhole returns an int64_t, in which a number from 2^63 on would come
    // out negative.
    case ValueKind::UINT64:
        return static_cast<double>(As<uint64_t>());
    default:
        return static_cast<double>(ToWhole(wanted, false, 64));
    }
}

// An unsigned number comes back by its bits.
int64_t Value::ToWhole(std::string_view wanted, bool isUnsigned, int bits) const {
    bool isNegative = false;
    uint64_t size = 0; // without the sign
    const auto take = [&](int64_t value) {
        isNegative = value < 0;
        // Negating after the cast to unsigned also works for the smallest int64_t, whose positive
        // counterpart doesn't fit into an int64_t.
        size = isNegative ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
    };
    switch (Kind()) {
    case ValueKind::BOOL:
        take(As<bool>());
        break;
    case ValueKind::INT32:
        take(As<int32_t>());
        break;
    case ValueKind::UINT32:
        take(As<uint32_t>());
        break;
    case ValueKind::INT64:
        take(As<int64_t>());
        break;
    case ValueKind::UINT64:
        size = As<uint64_t>();
        break;
    case ValueKind::FLOAT:
    case ValueKind::DOUBLE: {
        const double value = ToDouble(wanted);
        // Written as a negated range so that NaN, for which both comparisons are false, is refused
        // too. The cast to int64_t below is undefined for a number out of range.
        if (!(value > -9.2e18 && value < 9.2e18))
            throw OverflowError("the number " + ToText() + " is too large for " + std::string(wanted));
        // Within 2^51 of zero the sum lies between 2^52 and 2^53, where doubles are one apart, so
        // the addition itself rounds. In the default rounding mode halves go to the even
        // neighbour: 2.5 gives 2 and 3.5 gives 4.
        constexpr double MAGIC = 0x1.8p52; // a sum this large has no bits left for a fraction
        const bool isWhole = value > 0x1p51 || value < -0x1p51;
        take(static_cast<int64_t>(isWhole ? value : (value + MAGIC) - MAGIC));
        break;
    }
    case ValueKind::TEXT: {
        const std::string& text = As<std::string>();
        isNegative = text.starts_with('-');
        const char* end = text.data() + text.size();
        // Parsing starts behind the minus, and from_chars takes no sign for an unsigned number, so
        // "--5" fails. Comparing with the end refuses "12a", and an empty text fails as well.
        const auto result = std::from_chars(text.data() + isNegative, end, size);
        if (result.ec != std::errc() || result.ptr != end)
            ThrowCast(wanted);
        break;
    }
    default:
        ThrowCast(wanted);
    }
    // For 8 bits the limit is 255 unsigned and 127 signed. A negative signed number may be one
    // larger in size, so -128 fits and 128 doesn't.
    const uint64_t limit = (isUnsigned ? ~uint64_t(0) >> (64 - bits) : (uint64_t(1) << (bits - 1)) - 1);
    if (size > limit + (isNegative && !isUnsigned) || (isNegative && isUnsigned && size != 0))
        throw OverflowError("the number " + ToText() + " doesn't fit into " + std::string(wanted));
    return static_cast<int64_t>(isNegative ? 0 - size : size);
}

void Args::ThrowMissing(size_t position) const {
    // Positions count from 0 in code but from 1 in the message.
    throw ArgumentError("argument " + std::to_string(position + 1) + " is missing; there are " +
                        std::to_string(size()));
}

// From within the handling of what was wrong with the value.
void Args::ThrowUnfit(size_t position) {
    throw ArgumentError("argument " + std::to_string(position + 1) + ": " + CurrentErrorText());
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

// An object is shown by the name of its type, a reference without one as "null".
std::string TextOf(const AnyRef& value) {
    const Referable* object = value.Get();
    return object ? TypeName(typeid(*object)) : "null";
}

std::string TextOf(const ValueList& value) {
    std::string text = "[";
    // Entries write themselves, so lists within lists come out nested, as in "[1, [2, 3]]".
    for (const Value& entry : value)
        text += (text.size() > 1 ? ", " : "") + entry.ToText();
    return text + "]";
}

} // namespace detail

} // namespace client
