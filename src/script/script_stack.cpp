/*
 * Moves values between the Lua stack and C++. Reads convert the value at a stack place and report
 * a wrong type through ThrowType; pushes leave one value on the top. Objects cross as userdata
 * that begin with a ScriptObject, whose kind tells how the record is held: by a guard, in the
 * userdata itself, or inside another copy. The Push functions set the kind, and ToObject,
 * ToWritable and ToSharedOwner rely on it. A part of a copy holds that copy in its environment
 * table, so the collector can't free the memory under it.
 */
#include "script/script_stack.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/text.h"
#include "script/lua_api.h"
#include "script/script_convert.h"

#include <cmath>

namespace client {

// Null means that the object may be written. A copy has its own wording, as a write would change
// the copy and not the value it was taken from.
const char* ScriptObject::ReadOnlyReason() const {
    if (!isConst)
        return nullptr;
    return kind == COPY ? "is a copy: set the whole value instead" : "is only to be read";
}

} // namespace client

namespace client::Script {

namespace {

// The first number that doesn't print all its digits; larger ones cross as texts.
constexpr int64_t TEXT_FROM = 100'000'000'000'000;
// 2^63, exact as a double. INT64_MAX would round up to it, so ToInteger excludes this bound.
constexpr double INT64_END = 9223372036854775808.0;

std::string_view Described(lua_State* L, int index) {
    auto* object = static_cast<ScriptObject*>(lua_touserdata(L, index));
    if (object && lua_type(L, index) == LUA_TUSERDATA)
        return object->IsGone() ? "an object that is gone" : object->type->Name();
    return lua_typename(L, lua_type(L, index));
}

// Checks nothing: the place must hold a userdata made by NewObject.
ScriptObject& Handle(lua_State* L, int index) {
    return *static_cast<ScriptObject*>(lua_touserdata(L, index));
}

// Leaves a RECORD without guard or address on the stack; the caller fills it and then calls
// Finish. The `extra` bytes behind the header hold a copy's record.
ScriptObject* NewObject(lua_State* L, const ScriptClass& type, size_t extra = 0) {
    auto* object = static_cast<ScriptObject*>(lua_newuserdata(L, sizeof(ScriptObject) + extra));
    *object = ScriptObject{&type, AnyRef(), nullptr, ScriptObject::RECORD, false};
    return object;
}

// Comes last: until then the userdata has no metatable, so no metamethod can meet it half filled,
// even when copying the record throws.
void Finish(lua_State* L, const ScriptClass& type) {
    PushScriptMetatable(L, type);
    lua_setmetatable(L, -2);
}

// The handle below the top lies in a copy, which the table on the top keeps alive.
void SetKeeper(lua_State* L) {
    lua_setfenv(L, -2);
    Handle(L, -1).kind = ScriptObject::IN_COPY;
}

// An environment must be a table, so the copy is wrapped in one, at place 1, where ToSharedOwner
// looks for it. `copy` may count from the top, as it is read before anything is pushed.
void KeepAlive(lua_State* L, int copy) {
    lua_pushvalue(L, copy);
    lua_createtable(L, 1, 0);
    lua_insert(L, -2);
    lua_rawseti(L, -2, 1);
    SetKeeper(L);
}

Value ListOf(lua_State* L, int index) {
    ValueList list;
    const size_t length = lua_objlen(L, index);
    // Length 0 is either an empty table or one without a list part. lua_next finds a key in {name
    // = 1}, which throws, and none in {}, which becomes an empty list.
    if (length == 0) {
        lua_pushnil(L);
        if (lua_next(L, index)) {
            lua_pop(L, 2);
            throw ScriptError("only lists cross as values; this table has names for keys");
        }
    }
    // Each level of nesting keeps its element on the stack while the next is read, so room is
    // asked for again on each.
    if (!lua_checkstack(L, 4))
        throw ScriptError("a list lies too deep in others");
    list.reserve(length);
    for (size_t i = 0; i < length; ++i) {
        PushElement(L, index, i);
        list.push_back(ToValue(L, -1));
        lua_pop(L, 1);
    }
    return list;
}

} // namespace

void ThrowType(lua_State* L, int index, std::string_view expected) {
    std::string text;
    lua_Debug call;
    // Nothing is named when a property is set.
    if (index > 0 && lua_getstack(L, 0, &call) && lua_getinfo(L, "n", &call) && *call.namewhat) {
        // A call with a colon passes the receiver first. In obj:Move(x) a wrong x has index 2 but
        // is reported as argument 1.
        const bool isMethod = std::string_view(call.namewhat) == "method";
        text = "argument " + std::to_string(isMethod ? index - 1 : index) + ": ";
    }
    throw ScriptError(Text::Format("{0}{1} is needed, not {2}", text, expected, Described(L, index)));
}

void LogError() {
    LogUtil::ErrorLog("{0}", CurrentErrorText());
}

bool ToBool(lua_State* L, int index) {
    // None, nil and boolean are the lowest type codes, so a missing argument counts as false,
    // while 0 or a text is refused.
    if (lua_type(L, index) > LUA_TBOOLEAN)
        ThrowType(L, index, "true or false");
    return lua_toboolean(L, index);
}

double ToNumber(lua_State* L, int index) {
    const double number = lua_tonumber(L, index);
    // lua_tonumber gives 0 for what isn't a number, so just a 0 needs a second look. The text "12"
    // passes as 12; nil is refused.
    if (number == 0 && !lua_isnumber(L, index))
        ThrowType(L, index, "a number");
    return number;
}

// The range test is a negation so that NaN, for which comparisons are false, is refused too. -2^63
// passes, 2^63 doesn't.
int64_t ToInteger(lua_State* L, int index) {
    const double number = ToNumber(L, index);
    // Out of range the machines' conversions differ.
    if (!(number >= -INT64_END && number < INT64_END))
        ThrowType(L, index, "an integer");
    return static_cast<int64_t>(number);
}

// Texts are parsed without passing through a double, which would turn 9007199254740993 into
// 9007199254740992. This reads back what PushInt64 sent as text.
int64_t ToInt64(lua_State* L, int index) {
    if (lua_type(L, index) == LUA_TSTRING)
        return Text::ToInt64(ToText(L, index));
    return ToInteger(L, index);
}

uint64_t ToUInt64(lua_State* L, int index) {
    if (lua_type(L, index) == LUA_TSTRING)
        return Text::ToUInt64(ToText(L, index));
    return static_cast<uint64_t>(ToInteger(L, index));
}

// Nil gives an empty text. Lua turns a number into a text in its stack place, so don't call this
// on a key that lua_next still needs.
std::string_view ToText(lua_State* L, int index) {
    size_t length = 0;
    const char* text = lua_tolstring(L, index, &length);
    if (!text && !IsNil(L, index))
        ThrowType(L, index, "a text");
    return std::string_view(text ? text : "", length);
}

char ToLetter(lua_State* L, int index) {
    // Numbers go first, since ToText would make two characters of 65; as a code it gives 'A'.
    if (lua_type(L, index) == LUA_TNUMBER)
        return static_cast<char>(ToInteger(L, index));
    const std::string_view text = ToText(L, index);
    if (text.size() != 1)
        ThrowType(L, index, "a single letter");
    return text.front();
}

Value ToValue(lua_State* L, int index) {
    switch (lua_type(L, index)) {
    case LUA_TBOOLEAN:
        return lua_toboolean(L, index) != 0;
    case LUA_TNUMBER: {
        const double number = lua_tonumber(L, index);
        // The value picks the kind: 3 becomes an int32_t, 3.5 and 2147483648 stay doubles, and so
        // does NaN, which fails the comparisons.
        const bool isInteger = number >= INT32_MIN && number <= INT32_MAX && std::floor(number) == number;
        return isInteger ? Value(static_cast<int32_t>(number)) : Value(number);
    }
    case LUA_TSTRING:
        return ToText(L, index);
    case LUA_TTABLE:
        // ListOf pushes while it uses the index, so it must count from the bottom: -1 with 5
        // values on the stack becomes 5.
        return ListOf(L, index < 0 ? lua_gettop(L) + index + 1 : index);
    case LUA_TFUNCTION:
        return ScriptFunction(L, index);
    case LUA_TUSERDATA: {
        auto* object = static_cast<ScriptObject*>(lua_touserdata(L, index));
        // A reference passes on its guard without a look at whether the object is gone. Other
        // records go by value, which needs a class with `copying`.
        if (object->kind == ScriptObject::REFERENCE)
            return object->guard;
        if (object->IsGone())
            return nullptr;
        if (object->type->copying)
            return object->type->copying->toValue(object->object);
        ThrowType(L, index, "a value that can be copied");
    }
    default:
        return nullptr;
    }
}

bool IsNil(lua_State* L, int index) {
    return lua_isnoneornil(L, index);
}

bool IsObject(lua_State* L, int index) {
    return lua_isuserdata(L, index);
}

void PushNil(lua_State* L) {
    lua_pushnil(L);
}

void PushBool(lua_State* L, bool value) {
    lua_pushboolean(L, value);
}

void PushNumber(lua_State* L, double value) {
    lua_pushnumber(L, value);
}

// 99999999999999 crosses as a number, 100000000000000 as a text. ToInt64 takes both forms.
void PushInt64(lua_State* L, int64_t value) {
    if (value > -TEXT_FROM && value < TEXT_FROM)
        lua_pushnumber(L, static_cast<double>(value));
    else
        PushText(L, std::to_string(value));
}

void PushUInt64(lua_State* L, uint64_t value) {
    if (value < TEXT_FROM)
        lua_pushnumber(L, static_cast<double>(value));
    else
        PushText(L, std::to_string(value));
}

void PushText(lua_State* L, std::string_view value) {
    lua_pushlstring(L, value.data() ? value.data() : "", value.size());
}

// The 64-bit kinds may become texts. A list crosses as a handle to a copy and not as a Lua table,
// so ToValue reads it back in its userdata branch.
void PushValue(lua_State* L, const Value& value) {
    switch (value.Kind()) {
    case ValueKind::NONE:
        return lua_pushnil(L);
    case ValueKind::BOOL:
        return lua_pushboolean(L, value.Get<bool>());
    case ValueKind::INT32:
        return lua_pushnumber(L, value.Get<int32_t>());
    case ValueKind::UINT32:
        return lua_pushnumber(L, value.Get<uint32_t>());
    case ValueKind::INT64:
        return PushInt64(L, value.Get<int64_t>());
    case ValueKind::UINT64:
        return PushUInt64(L, value.Get<uint64_t>());
    case ValueKind::FLOAT:
        return lua_pushnumber(L, value.Get<float>());
    case ValueKind::DOUBLE:
        return lua_pushnumber(L, value.Get<double>());
    case ValueKind::TEXT:
        return PushText(L, value.Get<std::string>());
    case ValueKind::LIST:
        return PushCopy(L, value.Data(), ScriptClassFor<ValueList>());
    case ValueKind::OBJECT:
        return PushReferable(L, value.Get<AnyRef>().Get(), nullptr);
    case ValueKind::OTHER:
        break;
    }
    if (value.Is<ScriptFunction>())
        return value.Get<ScriptFunction>().Push(L);
    const ScriptClass* type = ScriptClasses::Of(value.Type());
    if (!type)
        throw ScriptError("scripts know no " + std::string(value.Type()->name));
    PushCopy(L, value.Data(), *type);
}

// The SCRIPT_OBJECTS table holds an object's handle under its slot number. Pushing the object
// again finds the same userdata, so scripts can compare it or use it as a key.
void PushReferable(lua_State* L, const Referable* object, const ScriptClass* type) {
    if (!object)
        return lua_pushnil(L);
    const AnyRef guard(object);
    const int slot = static_cast<int>(guard.SlotNumber());
    lua_rawgeti(L, LUA_REGISTRYINDEX, SCRIPT_OBJECTS);
    lua_rawgeti(L, -1, slot);
    auto* handle = static_cast<ScriptObject*>(lua_touserdata(L, -1));
    // The slot may hold the handle of another object. The guards then differ, and a new handle
    // takes its place.
    if (!handle || !(handle->guard == guard)) {
        lua_pop(L, 1);
        if (const ScriptClass* own = ScriptClasses::Of(*object))
            type = own;
        if (!type)
            throw ScriptError("scripts know no " + TypeName(typeid(*object)));
        handle = NewObject(L, *type);
        handle->kind = ScriptObject::REFERENCE;
        handle->guard = guard;
        handle->object = type->fromReferable(const_cast<Referable*>(object));
        Finish(L, *type);
        // lua_rawseti takes its value off the stack, so a second one is pushed and the first
        // remains as the result.
        lua_pushvalue(L, -1);
        lua_rawseti(L, -3, slot);
    }
    lua_remove(L, -2);
}

void PushCopy(lua_State* L, const void* object, const ScriptClass& type) {
    if (!type.copying)
        throw ScriptError(Text::Format("{0} can't be copied", type.Name()));
    ScriptObject* handle = NewObject(L, type, type.copying->size);
    // The record lies in the same userdata, right behind the header.
    type.copying->copy(handle + 1, object);
    handle->object = handle + 1;
    handle->kind = ScriptObject::COPY;
    Finish(L, type);
}

void PushPermanent(lua_State* L, const void* record, const ScriptClass& type, bool isConst) {
    if (!record)
        return lua_pushnil(L);
    ScriptObject* handle = NewObject(L, type);
    handle->object = const_cast<void*>(record);
    handle->isConst = isConst;
    Finish(L, type);
}

void PushPartOf(lua_State* L, const AnyRef& owner, const void* record, const ScriptClass& type,
                bool isConst) {
    PushPermanent(L, record, type, isConst);
    if (record)
        Handle(L, -1).guard = owner;
}

// Place 1 must still hold the receiver. The part takes over its guard, and a read-only receiver
// makes its parts read-only.
void PushPart(lua_State* L, const void* record, const ScriptClass& type, bool isConst) {
    const ScriptObject& receiver = Handle(L, 1);
    PushPartOf(L, receiver.guard, record, type, isConst || receiver.isConst);
    if (receiver.kind == ScriptObject::COPY) {
        KeepAlive(L, 1);
    } else if (receiver.kind == ScriptObject::IN_COPY) {
        // A part of a part shares the receiver's table, so it holds the outermost copy directly
        // and not the handles in between.
        lua_getfenv(L, 1);
        SetKeeper(L);
    }
}

// Makes two handles: a copy of the shared_ptr, which owns a share, and the record, whose
// environment keeps that copy alive once it leaves the stack.
void PushShared(lua_State* L, const std::shared_ptr<void>& record, const ScriptClass& type) {
    if (!record)
        return lua_pushnil(L);
    PushCopy(L, &record, ScriptClassFor<std::shared_ptr<void>>());
    PushPermanent(L, record.get(), type, false);
    KeepAlive(L, -2);
    lua_remove(L, -2);
}

void MakeCopyReadOnly(lua_State* L) {
    if (lua_type(L, -1) == LUA_TUSERDATA && Handle(L, -1).kind == ScriptObject::COPY)
        Handle(L, -1).isConst = true;
}

void* ToObject(lua_State* L, int index, const ScriptClass& type) {
    auto* handle = static_cast<ScriptObject*>(lua_touserdata(L, index));
    if (!handle) {
        if (!IsNil(L, index))
            ThrowType(L, index, type.Name());
        return nullptr;
    }
    if (handle->IsGone())
        return nullptr;
    void* object = handle->object;
    // Climbs from the object's class to the wanted one and converts the pointer at each step, as a
    // base may lie at another address. Classes are compared by address. With C from B from A and A
    // wanted, toBase runs twice.
    for (const ScriptClass* own = handle->type; own != &type; own = own->base) {
        if (!own->toBase) {
            // The wanted class may be one that isn't exposed.
            object = handle->kind == ScriptObject::REFERENCE && type.fromReferable
                         ? type.fromReferable(handle->guard.Get())
                         : nullptr;
            if (!object)
                ThrowType(L, index, type.Name());
            break;
        }
        object = own->toBase(object);
    }
    return object;
}

void* ToReceiver(lua_State* L, int index, const ScriptClass& type) {
    void* object = ToObject(L, index, type);
    if (!object)
        ThrowType(L, index, type.Name());
    return object;
}

void* ToWritable(lua_State* L, int index, const ScriptClass& type) {
    void* object = ToReceiver(L, index, type);
    // ToReceiver has thrown for nil and for what isn't an object, so there is a handle to read
    // here.
    if (const char* reason = Handle(L, index).ReadOnlyReason())
        throw ScriptError(Text::Format("this {0} {1}", type.Name(), reason));
    return object;
}

// For a part that PushPart made from a shared record, the result points to the outer record: use
// it to hold the memory, not as the part's address.
std::shared_ptr<void> ToSharedOwner(lua_State* L, int index) {
    if (Handle(L, index).kind != ScriptObject::IN_COPY)
        return nullptr;
    lua_getfenv(L, index);
    lua_rawgeti(L, -1, 1);
    const ScriptObject& owner = Handle(L, -1);
    lua_pop(L, 2); // the record keeps it alive
    if (owner.type != &ScriptClassFor<std::shared_ptr<void>>())
        return nullptr;
    return *static_cast<const std::shared_ptr<void>*>(owner.object);
}

bool IsTable(lua_State* L, int index) {
    return lua_istable(L, index);
}

size_t TableLength(lua_State* L, int index) {
    return lua_objlen(L, index);
}

void PushElement(lua_State* L, int index, size_t position) {
    lua_rawgeti(L, index, static_cast<int>(position) + 1);
}

// `size` just reserves room; the length stays 0 until SetElement fills the list.
void PushTable(lua_State* L, size_t size) {
    lua_createtable(L, static_cast<int>(size), 0);
}

void SetElement(lua_State* L, size_t position) {
    lua_rawseti(L, -2, static_cast<int>(position) + 1);
}

void Pop(lua_State* L, int count) {
    lua_pop(L, count);
}

// Right as long as the call has pushed nothing itself.
int ArgumentCount(lua_State* L) {
    return lua_gettop(L);
}

} // namespace client::Script
