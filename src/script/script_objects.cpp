/*
 * Builds what scripts see of C++ classes: a metatable for the handles of each class, and a global
 * table per class for its functions and static properties. Lua enters through small C functions
 * that find a ScriptMember in an upvalue or a table of members, check or score the arguments, and
 * run it through InvokeScriptMember. That function turns C++ exceptions into Lua errors, so code
 * that may throw has to run under it. Lists and maps share one set of members, which work through
 * the operations of their ScriptCollection. InstallScriptClasses makes the global tables;
 * metatables are made when first asked for.
 */
#include "core/errors.h"
#include "core/text.h"
#include "script/lua_api.h"
#include "script/script_stack.h"

#include <algorithm>
#include <cmath>

namespace client {

namespace {

using Script::ThrowType;

// Serves both kinds of userdata: a light one yields the stored pointer, as for a ScriptMember, and
// a full one its own memory block, as for an OverloadSet.
template <typename T>
const T& Upvalue(lua_State* L, int number) {
    return *static_cast<const T*>(lua_touserdata(L, lua_upvalueindex(number)));
}

// Leaves the text of the exception being handled, with the script's line.
void PushError(lua_State* L, const ScriptMember& member) {
    std::string text;
    try {
        // Throws the current exception again to sort it by type, so this may be called from inside
        // a catch block alone.
        throw;
    } catch (const ScriptError& error) {
        text = error.what();
    } catch (...) {
        text = CurrentErrorText();
    }
    // Level 1 is the function that called the running C function, which gives the script's
    // position.
    luaL_where(L, 1);
    Script::PushText(L, std::string(member.name) + ": " + text);
    lua_concat(L, 2);
}

int CallMember(lua_State* L) {
    const ScriptMember& member = Upvalue<ScriptMember>(L, 1);
    // The receiver of a method doesn't count: list:Add(5) has two values on the stack and one
    // given. A method called with nothing at all gives -1, which the check lets pass so that the
    // member itself can complain about the object.
    const int given = lua_gettop(L) - (member.kind == ScriptMemberKind::METHOD);
    // Without an object there is a clearer error to come.
    if (member.kind != ScriptMemberKind::FUNCTION_OF_ANY && given >= 0 &&
        given != static_cast<int>(member.params.size()))
        return luaL_error(L, "%s needs %d arguments, not %d", member.name.data(),
                          static_cast<int>(member.params.size()), given);
    return InvokeScriptMember(L, member.call, member);
}

// How well a value suits a parameter; 0 is not at all.
int Match(lua_State* L, int index, const ScriptParam& param) {
    const int type = lua_type(L, index);
    switch (param.kind) {
    case ScriptParamKind::ANY:
        return 1;
    case ScriptParamKind::BOOL:
        return type == LUA_TBOOLEAN ? 4 : 0;
    case ScriptParamKind::INTEGER: {
        // Rates 3 as 4 and 3.5 as 2, while REAL rates both as 3. Of two overloads that differ in
        // this alone, 3 picks the integer and 3.5 the real one.
        const double number = lua_tonumber(L, index);
        return type != LUA_TNUMBER ? 0 : std::trunc(number) == number ? 4 : 2;
    }
    case ScriptParamKind::REAL:
        return type == LUA_TNUMBER ? 3 : 0;
    case ScriptParamKind::TEXT:
        return type == LUA_TSTRING ? 4 : type == LUA_TNIL ? 2 : 0;
    case ScriptParamKind::FUNCTION:
        return type == LUA_TFUNCTION ? 4 : type == LUA_TNIL ? 2 : 0;
    case ScriptParamKind::LIST:
        // A table suits a list best. A handle may be a list as well, so it goes on to the test of
        // its class below.
        if (type == LUA_TTABLE)
            return 4;
        [[fallthrough]];
    case ScriptParamKind::OBJECT:
        break;
    }
    // Nil can stand for an object, though weakly. It doesn't suit a list, which shares this path.
    if (type == LUA_TNIL)
        return param.kind == ScriptParamKind::OBJECT ? 2 : 0;
    if (type != LUA_TUSERDATA)
        return 0;
    const ScriptClass* own = static_cast<ScriptObject*>(lua_touserdata(L, index))->type;
    // The exact class scores 100, its base 99, the base of that 98, so the overload for the
    // nearest class wins.
    for (int score = 100; own; own = own->base, --score) {
        if (own == param.type)
            return score;
    }
    // A parameter without a class takes any handle, with the lowest score that still counts, 1.
    return !param.type;
}

// A header followed by the pointers in the same block. The array is declared with one element, and
// SetMember allocates room for the others: three overloads need two more pointers.
struct OverloadSet {
    int count;
    const ScriptMember* members[1];
};

int CallOverload(lua_State* L) {
    const auto& overloads = Upvalue<OverloadSet>(L, 1);
    const ScriptMember* best = nullptr;
    int bestScore = 0;
    for (int i = 0; i < overloads.count; ++i) {
        const ScriptMember& member = *overloads.members[i];
        // The first argument is in slot 2 behind a method's receiver, and in slot 1 otherwise.
        const int first = 1 + (member.kind == ScriptMemberKind::METHOD);
        if (lua_gettop(L) - first + 1 != static_cast<int>(member.params.size()))
            continue;
        // Starts at 1 so that an overload without parameters still beats the initial 0. Integer
        // and text parameters given 3 and "a" make 1 + 4 + 4 = 9; a single mismatch sets the score
        // to 0 and ends the loop.
        int score = 1;
        for (size_t p = 0; p < member.params.size() && score > 0; ++p) {
            const int match = Match(L, first + static_cast<int>(p), member.params[p]);
            score = match > 0 ? score + match : 0;
        }
        // On a tie the earlier overload stays, which is the one declared first, as SetMembers
        // keeps that order.
        if (score > bestScore) {
            bestScore = score;
            best = &member;
        }
    }
    if (!best)
        return luaL_error(L, "no %s takes these arguments", overloads.members[0]->name.data());
    return InvokeScriptMember(L, best->call, *best);
}

// Does no test of its own, so slot 1 must hold a handle already, as it does for a metamethod or
// after Collection has run.
ScriptObject& Handle(lua_State* L) {
    return *static_cast<ScriptObject*>(lua_touserdata(L, 1));
}

// Members of every list and map.

void* Collection(lua_State* L, bool isToChange = false) {
    // The class is tested first, since the later tests and the returned pointer rest on it.
    // Failures are thrown, so callers have to run under InvokeScriptMember.
    auto* handle = static_cast<ScriptObject*>(lua_touserdata(L, 1));
    if (!handle || !handle->type->collection)
        ThrowType(L, 1, "a list or map");
    if (handle->IsGone())
        throw ScriptError("the object that the list belongs to is gone");
    if (isToChange && handle->isConst)
        throw ScriptError(std::string("this list ") + handle->ReadOnlyReason());
    // A missing set marks the whole collection as read-only: add, remove and clear are refused by
    // the same test.
    if (isToChange && !handle->type->collection->set)
        throw ScriptError("this list is only to be read");
    return handle->object;
}

// Call it after Collection, which makes sure that slot 1 is a handle with a collection.
const ScriptCollection& Operations(lua_State* L) {
    return *Handle(L).type->collection;
}

int CollectionCount(lua_State* L, const ScriptMember&) {
    const void* collection = Collection(L);
    lua_pushnumber(L, static_cast<double>(Operations(L).size(collection)));
    return 1;
}

// Pushes an element, or answers false.
bool PushElement(lua_State* L, const void* collection) {
    if (!Operations(L).get(L, collection, 2))
        return false;
    // A change to a copied element would not reach the collection, so such a copy refuses it
    // instead of losing it quietly.
    Script::MakeCopyReadOnly(L);
    return true;
}

int CollectionGet(lua_State* L, const ScriptMember&) {
    if (!PushElement(L, Collection(L)))
        lua_pushnil(L);
    return 1;
}

int CollectionContains(lua_State* L, const ScriptMember&) {
    const void* collection = Collection(L);
    // A successful get has pushed the element as well. It stays below the boolean, and returning 1
    // hands over just the top value.
    lua_pushboolean(L, Operations(L).get(L, collection, 2));
    return 1;
}

int CollectionKeys(lua_State* L, const ScriptMember&) {
    const void* collection = Collection(L);
    Operations(L).keys(L, collection);
    return 1;
}

int CollectionAdd(lua_State* L, const ScriptMember&) {
    void* collection = Collection(L, true);
    Operations(L).add(L, collection, 2);
    return 0;
}

int CollectionSet(lua_State* L, const ScriptMember&) {
    void* collection = Collection(L, true);
    Operations(L).set(L, collection, 2, 3);
    return 0;
}

int CollectionRemove(lua_State* L, const ScriptMember&) {
    void* collection = Collection(L, true);
    lua_pushboolean(L, Operations(L).remove(L, collection, 2));
    return 1;
}

int CollectionClear(lua_State* L, const ScriptMember&) {
    Operations(L).clear(Collection(L, true));
    return 0;
}

// Pushes the next key and element of a walk, whose upvalues are the collection, a map's keys, and the
// position. Keys that were removed meanwhile are passed over.
int PushNext(lua_State* L, const ScriptMember&) {
    // The upvalues are those of NextElement: InvokeScriptMember calls this as a plain C++
    // function, so that closure is still the running one.
    const void* collection = Collection(L);
    const bool isMap = lua_istable(L, lua_upvalueindex(2));
    for (double position = lua_tonumber(L, lua_upvalueindex(3));; ++position) {
        // The position counts from 0 and Lua's table of keys from 1, hence the + 1. For a list the
        // position is itself the key. Either way the key lands in slot 2, where get expects it.
        if (isMap)
            lua_rawgeti(L, lua_upvalueindex(2), static_cast<int>(position) + 1);
        else
            lua_pushnumber(L, position);
        // Past the last key the table yields nil, and a nil first result ends the script's for
        // loop.
        if (lua_isnil(L, 2))
            return 1;
        if (PushElement(L, collection)) {
            // Stores where to go on. Replacing the upvalue pops the number again, so key and
            // element are back on top as the two results.
            lua_pushnumber(L, position + 1);
            lua_replace(L, lua_upvalueindex(3));
            return 2;
        }
        // For a list, a failed get means the end was passed.
        if (!isMap)
            return 0;
        // This key is gone from the map. Cutting the stack back to the collection lets the next
        // key land in slot 2 again.
        lua_settop(L, 1);
    }
}

int NextElement(lua_State* L) {
    static constexpr ScriptMember s_Member{"Each", ScriptMemberKind::METHOD, nullptr};
    // A for loop passes its state and control values, which aren't needed here. The collection
    // takes slot 1, as if it were the receiver of a method.
    lua_settop(L, 0);
    lua_pushvalue(L, lua_upvalueindex(1));
    return InvokeScriptMember(L, &PushNext, s_Member);
}

int CollectionEach(lua_State* L, const ScriptMember&) {
    const void* collection = Collection(L);
    // Drops surplus arguments, so that exactly three values become upvalues: the collection, its
    // keys or nil, and position 0. The keys are listed once at the start, so a key added during
    // the walk isn't visited.
    lua_settop(L, 1);
    if (Operations(L).keys)
        Operations(L).keys(L, collection);
    else
        lua_pushnil(L);
    lua_pushnumber(L, 0);
    lua_pushcclosure(L, &NextElement, 3);
    return 1;
}

// The members below take the first one or two of these, which fixes their number of arguments. The
// types are left to the operations of the collection.
constexpr ScriptParam ANY_PARAMS[] = {{ScriptParamKind::ANY}, {ScriptParamKind::ANY}};
constexpr auto METHOD = ScriptMemberKind::METHOD;

constexpr ScriptMember LIST_MEMBERS[] = {
    {"Count", ScriptMemberKind::PROPERTY, &CollectionCount},
    {"Length", ScriptMemberKind::PROPERTY, &CollectionCount},
    {"Each", METHOD, &CollectionEach},
    {"Add", METHOD, &CollectionAdd, nullptr, {ANY_PARAMS, 1}},
    {"RemoveAt", METHOD, &CollectionRemove, nullptr, {ANY_PARAMS, 1}},
    {"Clear", METHOD, &CollectionClear},
};

constexpr ScriptMember MAP_MEMBERS[] = {
    {"Count", ScriptMemberKind::PROPERTY, &CollectionCount},
    {"Each", METHOD, &CollectionEach},
    {"Keys", METHOD, &CollectionKeys},
    {"Get", METHOD, &CollectionGet, nullptr, {ANY_PARAMS, 1}},
    {"Set", METHOD, &CollectionSet, nullptr, {ANY_PARAMS, 2}},
    {"ContainsKey", METHOD, &CollectionContains, nullptr, {ANY_PARAMS, 1}},
    {"Remove", METHOD, &CollectionRemove, nullptr, {ANY_PARAMS, 1}},
    {"Clear", METHOD, &CollectionClear},
};

// Reads a member: methods lie in the table of members as functions, properties as their description.
int FindMember(lua_State* L) {
    // Upvalue 1 is the table of members. Besides a function or a property the lookup can give nil,
    // for which 0 results tell the caller that there is no such member.
    lua_pushvalue(L, 2);
    lua_rawget(L, lua_upvalueindex(1));
    if (lua_type(L, -1) == LUA_TFUNCTION)
        return 1;
    auto* property = static_cast<const ScriptMember*>(lua_touserdata(L, -1));
    if (!property)
        return 0;
    const int results = InvokeScriptMember(L, property->call, *property);
    Script::MakeCopyReadOnly(L);
    return results;
}

int MissingMember(lua_State* L, std::string_view type) {
    return luaL_error(L, "%s has no member %s", type.data(),
                      lua_type(L, 2) == LUA_TSTRING ? lua_tostring(L, 2) : "of this kind");
}

int IndexObject(lua_State* L) {
    // Member names win over keys: in a map with the text key "Count", map.Count is the number of
    // elements, and the element is reached by map:Get("Count").
    if (const int results = FindMember(L))
        return results;
    if (!Handle(L).type->collection)
        return MissingMember(L, Handle(L).type->Name());
    static constexpr ScriptMember s_Member{"[]", METHOD, nullptr};
    // Removes the nil that FindMember left, so the stack is collection and key, as for Get.
    lua_settop(L, 2);
    return InvokeScriptMember(L, &CollectionGet, s_Member);
}

int AssignProperty(lua_State* L, std::string_view type, bool isStatic) {
    lua_pushvalue(L, 2);
    lua_rawget(L, lua_upvalueindex(1));
    // Methods are functions in this table and give null here, so assigning to one fails like an
    // unknown name.
    auto* property = static_cast<const ScriptMember*>(lua_touserdata(L, -1));
    if (!property)
        return MissingMember(L, type);
    if (!property->set)
        return luaL_error(L, "%s of %s can't be set", property->name.data(), type.data());
    // Cuts off the description found above. From object, "Name", value this leaves object, value;
    // for a static property the class table goes too, which leaves the value alone.
    lua_settop(L, 3);
    lua_remove(L, 2); // leaves the object and the value, as for a method
    if (isStatic)
        lua_remove(L, 1);
    return InvokeScriptMember(L, property->set, *property);
}

int AssignObject(lua_State* L) {
    // The stack already holds collection, key and value in the order that CollectionSet reads.
    // Assigning to a name such as Count is therefore taken as a key too, not as a property.
    if (Handle(L).type->collection) {
        static constexpr ScriptMember s_Member{"[]", METHOD, nullptr};
        return InvokeScriptMember(L, &CollectionSet, s_Member);
    }
    if (const char* reason = Handle(L).ReadOnlyReason())
        return luaL_error(L, "this %s %s", Handle(L).type->Name().data(), reason);
    return AssignProperty(L, Handle(L).type->Name(), false);
}

int ObjectText(lua_State* L) {
    const ScriptObject& handle = Handle(L);
    static constexpr ScriptMember s_Member{"tostring", METHOD, nullptr};
    // The text of a copied record comes from its Value, and making it may throw, hence the detour
    // through InvokeScriptMember. Lists and references show the name of their class.
    if (handle.kind == ScriptObject::COPY && !handle.type->collection) {
        return InvokeScriptMember(
            L,
            [](lua_State* L, const ScriptMember&) {
                Script::PushText(L, Handle(L).type->copying->toValue(Handle(L).object).ToText());
                return 1;
            },
            s_Member);
    }
    Script::PushText(L, handle.IsGone() ? "nil" : handle.type->Name());
    return 1;
}

int ObjectLength(lua_State* L) {
    static constexpr ScriptMember s_Member{"#", METHOD, nullptr};
    return InvokeScriptMember(L, &CollectionCount, s_Member);
}

// Two handles of one record, or two copies of equal values.
int AreEqual(lua_State* L) {
    const ScriptObject& a = Handle(L);
    const ScriptObject& b = *static_cast<ScriptObject*>(lua_touserdata(L, 2));
    // One class is enough to look at: Lua calls __eq for two userdata when their metatables hold
    // the same function, and each metatable here gets a closure of its own. A handle whose object
    // is gone equals no other handle.
    const bool areValues = a.type->copying && a.type->copying->equals;
    lua_pushboolean(L,
                    !a.IsGone() && !b.IsGone() &&
                        (a.object == b.object || (areValues && a.type->copying->equals(a.object, b.object))));
    return 1;
}

int DestroyCopy(lua_State* L) {
    ScriptObject& handle = Handle(L);
    // All handles of a class share this __gc, but a copy alone owns its object; the others merely
    // refer to one.
    if (handle.kind == ScriptObject::COPY)
        handle.type->copying->destroy(handle.object);
    return 0;
}

void SetFunction(lua_State* L, const char* name, lua_CFunction function) {
    lua_pushcfunction(L, function);
    lua_setfield(L, -2, name);
}

// Keeps the metatable on the stack out of the scripts' reach: its functions trust their arguments.
void HideMetatable(lua_State* L) {
    // With this field set, getmetatable gives scripts false and setmetatable raises an error.
    lua_pushboolean(L, 0);
    lua_setfield(L, -2, "__metatable");
}

// Adds a member to the table on the stack, with all its overloads.
void SetMember(lua_State* L, std::span<const ScriptMember* const> overloads) {
    const ScriptMember& first = *overloads.front();
    Script::PushText(L, first.name);
    if (first.kind == ScriptMemberKind::PROPERTY || first.kind == ScriptMemberKind::STATIC_PROPERTY) {
        // Left as a bare pointer, not a function, which is how FindMember knows that it has to run
        // the getter.
        lua_pushlightuserdata(L, const_cast<ScriptMember*>(&first));
    } else if (overloads.size() == 1) {
        lua_pushlightuserdata(L, const_cast<ScriptMember*>(&first));
        lua_pushcclosure(L, &CallMember, 1);
    } else {
        auto* set = static_cast<OverloadSet*>(
            lua_newuserdata(L, sizeof(OverloadSet) + sizeof(void*) * (overloads.size() - 1)));
        set->count = static_cast<int>(overloads.size());
        std::copy(overloads.begin(), overloads.end(), set->members);
        lua_pushcclosure(L, &CallOverload, 1);
    }
    // Replaces an entry of the same name, so a member of a derived class hides all overloads that
    // its base had under that name.
    lua_rawset(L, -3);
}

// Objects offer everything but static properties, so a static function can be reached through an
// object as well.
bool IsOfObjects(ScriptMemberKind kind) {
    return kind != ScriptMemberKind::STATIC_PROPERTY;
}
bool IsStaticProperty(ScriptMemberKind kind) {
    return kind == ScriptMemberKind::STATIC_PROPERTY;
}
bool IsFunction(ScriptMemberKind kind) {
    return kind != ScriptMemberKind::PROPERTY && kind != ScriptMemberKind::STATIC_PROPERTY;
}

// Puts the members of the wanted kinds into the table on the stack.
void SetMembers(lua_State* L, const ScriptClass& type, bool (*isWanted)(ScriptMemberKind)) {
    std::vector<const ScriptMember*> members;
    for (std::span<const ScriptMember> group : type.members) {
        for (const ScriptMember& member : group) {
            if (isWanted(member.kind))
                members.push_back(&member);
        }
    }
    // Brings overloads together. The sort is stable because CallOverload settles ties by the order
    // of declaration.
    std::stable_sort(members.begin(), members.end(),
                     [](const ScriptMember* a, const ScriptMember* b) { return a->name < b->name; });
    // Each round takes one run of equal names: for A, B, B, C the runs are 0 to 1, 1 to 3 and 3 to
    // 4, and B becomes an overload set of two.
    for (size_t first = 0, end; first < members.size(); first = end) {
        for (end = first + 1; end < members.size() && members[end]->name == members[first]->name;)
            ++end;
        SetMember(L, std::span(members).subspan(first, end - first));
    }
}

void SetInheritedMembers(lua_State* L, const ScriptClass& type) {
    // The base goes first, so that the entries of the derived class overwrite its own.
    if (type.base)
        SetInheritedMembers(L, *type.base);
    SetMembers(L, type, &IsOfObjects);
}

int IndexClass(lua_State* L) {
    if (const int results = FindMember(L))
        return results;
    return MissingMember(L, "the class");
}

int AssignClass(lua_State* L) {
    return AssignProperty(L, "the class", true);
}

int Construct(lua_State* L) {
    lua_pushliteral(L, "New");
    // A raw lookup gives nil when there is no New, where a normal one would run IndexClass and
    // fail with its message.
    lua_rawget(L, 1);
    if (!lua_isfunction(L, -1))
        return luaL_error(L, "scripts can't create objects of this class");
    // New takes the place of the class table: Class(3, 4) turns class, 3, 4 into New, 3, 4, and
    // the top of 3 less 1 gives two arguments.
    lua_replace(L, 1);
    lua_call(L, lua_gettop(L) - 1, 1);
    return 1;
}

} // namespace

int InvokeScriptMember(lua_State* L, NativeCall call, const ScriptMember& member) {
    try {
        return call(L, member);
    } catch (...) {
        PushError(L, member);
    }
    // Stands outside the catch block because lua_error doesn't return: by now the exception and
    // the strings of PushError are destroyed, and a jump skips no destructor.
    return lua_error(L);
}

void PushNamespace(lua_State* L, int root, std::string_view path) {
    lua_pushvalue(L, root);
    while (!path.empty()) {
        // "A.B" gives "A" and leaves "B", then gives "B". The min keeps the last step, which has
        // no dot to skip, from cutting more than is there. An empty path leaves the root itself on
        // the stack.
        const std::string_view name = path.substr(0, path.find('.'));
        path.remove_prefix(std::min(path.size(), name.size() + 1));
        Script::PushText(L, name);
        lua_rawget(L, -2);
        // What exists as a table is reused, so a class "A" and a class "A.B" work in either order.
        // Anything else under that name is replaced by a new table.
        if (!lua_istable(L, -1)) {
            lua_pop(L, 1);
            lua_newtable(L);
            Script::PushText(L, name);
            lua_pushvalue(L, -2);
            lua_rawset(L, -4);
        }
        lua_remove(L, -2);
    }
}

void PushScriptMetatable(lua_State* L, const ScriptClass& type) {
    // The address of the class is the registry key, so each class has one metatable per Lua state,
    // and later calls return at the test below.
    lua_pushlightuserdata(L, const_cast<ScriptClass*>(&type));
    lua_rawget(L, LUA_REGISTRYINDEX);
    if (lua_istable(L, -1))
        return;
    lua_pop(L, 1);
    ScriptClasses::Know(type); // scripts may send its objects on as values

    lua_newtable(L);
    // From here the table of members lies on top and the metatable below it, hence the -3 in the
    // calls that set a field while a function is on top.
    lua_newtable(L);
    // Collection members go in first, so a member that the class declares under the same name
    // replaces them.
    if (type.collection) {
        std::span<const ScriptMember> members = LIST_MEMBERS;
        if (type.collection->keys)
            members = MAP_MEMBERS;
        for (const ScriptMember& member : members) {
            const ScriptMember* one = &member;
            SetMember(L, std::span(&one, 1));
        }
        lua_pushcfunction(L, &ObjectLength);
        lua_setfield(L, -3, "__len");
    }
    SetInheritedMembers(L, type);
    // Both closures take the table of members as their upvalue, and each takes one reference off
    // the stack; after the second the metatable is on top.
    lua_pushvalue(L, -1);
    lua_pushcclosure(L, &IndexObject, 1);
    lua_setfield(L, -3, "__index");
    lua_pushcclosure(L, &AssignObject, 1);
    lua_setfield(L, -2, "__newindex");
    SetFunction(L, "__tostring", &ObjectText);
    SetFunction(L, "__eq", &AreEqual);
    if (type.copying && type.copying->destroy)
        SetFunction(L, "__gc", &DestroyCopy);
    HideMetatable(L);

    lua_pushlightuserdata(L, const_cast<ScriptClass*>(&type));
    lua_pushvalue(L, -2);
    lua_rawset(L, LUA_REGISTRYINDEX);
}

void InstallScriptClasses(lua_State* L) {
    for (const ScriptClass* type : ScriptClasses::All()) {
        PushNamespace(L, LUA_GLOBALSINDEX, type->name);
        // Methods are included, so a script can also write Class.Method(object).
        SetMembers(L, *type, &IsFunction);
        lua_newtable(L);
        lua_newtable(L);
        // Static properties stay out of the class table itself. A raw lookup there misses them,
        // and that is what makes Lua call __index and __newindex.
        SetMembers(L, *type, &IsStaticProperty);
        lua_pushvalue(L, -1);
        lua_pushcclosure(L, &IndexClass, 1);
        lua_setfield(L, -3, "__index");
        lua_pushcclosure(L, &AssignClass, 1);
        lua_setfield(L, -2, "__newindex");
        SetFunction(L, "__call", &Construct);
        HideMetatable(L);
        lua_setmetatable(L, -2);
        lua_pop(L, 1);
    }
}

} // namespace client
