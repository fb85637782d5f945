#pragma once

#include "protocol/message_info.h"

namespace client {

// How many bytes a value takes, as the header in front of it tells.
enum class WireType : uint8_t {
    VARINT = 0,
    FIXED64 = 1,
    LENGTH = 2,
    GROUP_START = 3,
    GROUP_END = 4,
    FIXED32 = 5
};

constexpr WireType WireTypeOf(FieldKind kind) {
    return kind >= FieldKind::STRING  ? WireType::LENGTH
           : kind == FieldKind::FLOAT ? WireType::FIXED32
                                      : WireType::VARINT;
}

} // namespace client
