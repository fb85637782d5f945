#pragma once

#include "battle/objects/obj.h"

namespace client {

// Which kinds belong to a class.
template <typename T>
constexpr bool IsOfClass(ObjType type);
template <>
constexpr bool IsOfClass<Obj_Tribe>(ObjType type) {
    return type == ObjType::OBJ_MAIN_PLAYER || type == ObjType::OBJ_OTHER_PLAYER ||
           type == ObjType::OBJ_TRIBE;
}
template <>
constexpr bool IsOfClass<Obj_MainPlayer>(ObjType type) {
    return type == ObjType::OBJ_MAIN_PLAYER;
}
template <>
constexpr bool IsOfClass<Obj_Mercenary>(ObjType type) {
    return type == ObjType::OBJ_MERCENARY;
}
template <>
constexpr bool IsOfClass<Obj_Summoned>(ObjType type) {
    return type == ObjType::OBJ_SUMMONED;
}
template <>
constexpr bool IsOfClass<Obj_Npc>(ObjType type) {
    return type == ObjType::OBJ_NPC;
}

// The object as one of the class, or none.
template <typename T>
T* ObjCast(Obj* obj) {
    return obj && IsOfClass<T>(obj->GetObjType()) ? static_cast<T*>(obj) : nullptr;
}
template <typename T>
const T* ObjCast(const Obj* obj) {
    return ObjCast<T>(const_cast<Obj*>(obj));
}

} // namespace client
