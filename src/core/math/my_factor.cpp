/*
 * Compares a fraction with a generic value, hashes it and prints its quotient.
 */
#include "core/math/my_factor.h"

#include "core/text.h"

namespace client {

bool MyFactor::Equals(const Value& obj) const {
    return obj.Is<MyFactor>() && obj.Get<MyFactor>() == *this;
}

int32_t MyFactor::GetHashCode() const {
    // 1/2 mixes to 33 and 2/4 to 66, although they compare equal.
    uint64_t mixed = static_cast<uint64_t>(nom) * 31 + static_cast<uint64_t>(den);
    return static_cast<int32_t>(mixed ^ (mixed >> 32));
}

std::string MyFactor::ToString() const {
    return Text::FromFloat(single());
}

} // namespace client
