#pragma once

#include "battle/objects/obj.h"
#include "battle/objects/obj_kinds.h"

namespace client {

// The object as one of the class, or none.
template <typename T>
T* ObjCast(Obj* obj) {
    return obj && KINDS_OF<T>.Has(obj->GetObjType()) ? static_cast<T*>(obj) : nullptr;
}
template <typename T>
const T* ObjCast(const Obj* obj) {
    return ObjCast<T>(const_cast<Obj*>(obj));
}

} // namespace client
