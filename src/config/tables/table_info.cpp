/*
 * Finds an array's slot in a row by its offset, and picks a substitute by the value's kind when
 * the index is outside.
 */
#include "config/tables/table_info.h"

namespace client {

Value TableArray::Read(const void* row, int32_t idx) const {
    if (idx >= 0 && idx < count)
        return type->load(static_cast<const char*>(row) + offset + idx * slotSize);
    switch (type->kind) {
    case ValueKind::FLOAT:
        return 0.0f;
    case ValueKind::BOOL:
        return false;
    case ValueKind::TEXT:
        return "";
    default:
        return -1;
    }
}

} // namespace client
