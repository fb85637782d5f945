/*
 * Keeps the registry of classes that scripts can see and finds the class for an object, a value
 * type or a table's file. Add and Know fill it, and AddFields turns described fields into property
 * members. These all share GetField and SetField, which learn from the member's description which
 * field to reach. Members and classes point into the registry, so its containers are chosen to
 * keep entries in place.
 */
#include "script/script_class.h"

#include "script/script_convert.h"

#include <deque>
#include <typeindex>
#include <unordered_map>

namespace client {

namespace {

struct Registry {
    std::vector<const ScriptClass*> classes;
    // Each pair holds fields and the members that point to them. A deque leaves old pairs where
    // they are when new ones are added.
    std::deque<std::pair<std::vector<Field>, std::vector<ScriptMember>>> fields;
    // Answers of Of by an object's dynamic type, with null kept for types that have no exposed
    // class.
    std::unordered_map<std::type_index, const ScriptClass*> byObject;
    std::unordered_map<const ValueType*, const ScriptClass*> byValue;
    // References to the classes survive rehashing. The keys are views, so the file names must
    // outlive the registry.
    std::unordered_map<std::string_view, ScriptClass> tables;
};

Registry& Classes() {
    static Registry s_Registry;
    return s_Registry;
}

// A miss pushes nothing, which lets GetField try one type after another.
template <typename T>
bool PushIf(lua_State* L, const ValueType* type, const void* data) {
    if (type != FieldTypeOf<T>())
        return false;
    PushScript(L, *static_cast<const T*>(data));
    return true;
}

void* RecordOf(lua_State* L, const ScriptMember& member) {
    return member.record ? member.record : Script::ToReceiver(L, 1, *member.owner);
}

int GetField(lua_State* L, const ScriptMember& member) {
    const auto& field = *static_cast<const Field*>(member.description);
    const void* record = RecordOf(L, member);
    const void* data = field.In(record);
    if (PushIf<int32_t>(L, field.type, data) || PushIf<float>(L, field.type, data) ||
        PushIf<bool>(L, field.type, data) || PushIf<std::string>(L, field.type, data))
        return 1;
    const ScriptClass* type = ScriptClasses::Of(field.type);
    // `copying` needs no check of its own, as Know enters no class without it.
    if (!type || !type->copying->isPart)
        Script::PushValue(L, field.Read(record));
    else if (member.record)
        Script::PushPermanent(L, data, *type, !member.set);
    else
        Script::PushPart(L, data, *type, !member.set);
    return 1;
}

// The field's declared kind decides, not the script's value, since Lua 5.1 has a single number
// type. 64-bit kinds have their own readers because a double is exact only up to 2^53.
Value ReadFieldValue(lua_State* L, int index, ValueKind kind) {
    switch (kind) {
    case ValueKind::BOOL:
        return Script::ToBool(L, index);
    case ValueKind::INT32:
        return static_cast<int32_t>(Script::ToInteger(L, index));
    case ValueKind::UINT32:
        return static_cast<uint32_t>(Script::ToInteger(L, index));
    case ValueKind::INT64:
        return Script::ToInt64(L, index);
    case ValueKind::UINT64:
        return Script::ToUInt64(L, index);
    case ValueKind::FLOAT:
        return static_cast<float>(Script::ToNumber(L, index));
    case ValueKind::DOUBLE:
        return Script::ToNumber(L, index);
    case ValueKind::TEXT:
        return Script::ToText(L, index);
    default:
        return Script::ToValue(L, index);
    }
}

int SetField(lua_State* L, const ScriptMember& member) {
    const auto& field = *static_cast<const Field*>(member.description);
    // A static field has no receiver, so the new value comes first on the stack.
    const int value = member.record ? 1 : 2;
    field.Write(RecordOf(L, member), ReadFieldValue(L, value, field.type->kind));
    return 0;
}

// Null gives 0, a class without a base 1, and its direct child 2.
int Depth(const ScriptClass* type) {
    int depth = 0;
    for (; type; type = type->base)
        ++depth;
    return depth;
}

} // namespace

void ScriptClasses::Add(ScriptClass& type, std::string_view name, std::span<const ScriptMember> members) {
    Registry& registry = Classes();
    // An empty name marks the first exposure. The test must precede the assignment, or the class
    // would never be listed; on a repeat it keeps the class from being listed twice.
    if (type.name.empty())
        registry.classes.push_back(&type);
    type.name = name;
    type.members.assign(1, members);
    Know(type);
    // A new class may be nearer to an object than the one remembered for it.
    registry.byObject.clear();
}

void ScriptClasses::Know(const ScriptClass& type) {
    if (type.copying)
        Classes().byValue[type.copying->valueType] = &type;
}

// Creates an empty class on first request, so its address can be taken before its rows are
// exposed.
ScriptClass& ScriptClasses::OfTable(std::string_view file) {
    return Classes().tables[file];
}

void ScriptClasses::AddFields(ScriptClass& type, std::vector<Field> fields, bool isWritable, void* record) {
    auto& [described, members] =
        Classes().fields.emplace_back(std::move(fields), std::vector<ScriptMember>());
    // Runs over the registry's own fields, because the members keep their addresses and the
    // parameter has been moved from.
    for (const Field& field : described) {
        members.push_back({.name = field.name,
                           .kind = record ? ScriptMemberKind::STATIC_PROPERTY : ScriptMemberKind::PROPERTY,
                           .call = &GetField,
                           .set = isWritable ? &SetField : nullptr,
                           .description = &field,
                           .record = record,
                           .owner = &type});
    }
    type.members.push_back(members);
}

const std::vector<const ScriptClass*>& ScriptClasses::All() {
    return Classes().classes;
}

const ScriptClass* ScriptClasses::Of(const Referable& object) {
    Registry& registry = Classes();
    auto [entry, isNew] = registry.byObject.try_emplace(typeid(object), nullptr);
    if (isNew) {
        for (const ScriptClass* type : registry.classes) {
            // The deepest match wins, whatever the order of exposure. If an object's bases A
            // (depth 1) and B (depth 2, derived from A) are exposed, B is chosen. Null has depth
            // 0, so the first match always replaces it.
            if (type->fromReferable && type->fromReferable(const_cast<Referable*>(&object)) &&
                Depth(type) > Depth(entry->second))
                entry->second = type;
        }
    }
    return entry->second;
}

const ScriptClass* ScriptClasses::Of(const ValueType* type) {
    auto entry = Classes().byValue.find(type);
    return entry == Classes().byValue.end() ? nullptr : entry->second;
}

} // namespace client
