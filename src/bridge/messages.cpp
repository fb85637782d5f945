/*
 * Turns script tables into protocol messages and back, guided by the descriptions of messages at
 * run time, so a new message needs no code here. Encode looks up the description, has Fill copy
 * the table into an empty message and writes its bytes. Decode reads the bytes and has PushRecord
 * build a table. Both call themselves for nested records. The helpers that read a value expect it
 * on the top of the Lua stack and leave it there for their caller to remove.
 */
#include "bridge/bridge.h"
#include "protocol/battle_script_messages.h"
#include "protocol/id_type_map.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"
#include "protocol/message_reader.h"
#include "protocol/message_writer.h"
#include "script/expose.h"
#include "script/lua_api.h"

#include <utility>

// The scripts' own messages, as tables: fields by name, lists as lists, records as tables.
namespace client {

namespace {

// Tries the name as given, then as a lobby message, then as a battle message. A short name that
// both have therefore means the lobby's; the battle's needs its full name.
const MessageInfo& Find(std::string_view name) {
    for (std::string_view space : {"", "ClientLobbyLuaMessage.", "ClientBattleLuaMessage."}) {
        if (const MessageInfo* info = FindMessage(std::string(space) + std::string(name)))
            return *info;
    }
    throw ScriptError("there is no message " + std::string(name));
}

std::string Where(const MessageInfo& info, const FieldInfo& field) {
    return std::string(info.Name()) + "." + field.name + ": ";
}

// The range is tested before the cast, which would otherwise wrap silently. For uint32_t,
// 4294967295 passes while -1 and 4294967296 throw.
template <typename T>
void SetNumber(lua_State* L, void* member) {
    const int64_t number = Script::ToInteger(L, -1);
    if (!std::in_range<T>(number))
        throw ScriptError("the number is too large");
    *static_cast<T*>(member) = static_cast<T>(number);
}

int32_t ToMember(lua_State* L, const EnumInfo& type) {
    // Asks for the type itself, because lua_isstring is true for numbers as well and they would be
    // looked up as names.
    if (lua_type(L, -1) != LUA_TSTRING)
        return static_cast<int32_t>(Script::ToInteger(L, -1));
    const MessageEnumMember* member = type.Find(Script::ToText(L, -1));
    if (!member)
        throw ScriptError(std::string(type.Name()) + " has no " + std::string(Script::ToText(L, -1)));
    return member->value;
}

// A number from the top of the stack.
void SetPlain(lua_State* L, const FieldInfo& field, void* member) {
    switch (field.kind) {
    case FieldKind::INT32:
        return SetNumber<int32_t>(L, member);
    case FieldKind::UINT32:
        return SetNumber<uint32_t>(L, member);
    // The 64-bit kinds have conversions of their own, since a Lua number that is a double holds
    // whole numbers exactly only up to 2^53.
    case FieldKind::INT64:
        *static_cast<int64_t*>(member) = Script::ToInt64(L, -1);
        return;
    case FieldKind::UINT64:
        *static_cast<uint64_t*>(member) = Script::ToUInt64(L, -1);
        return;
    case FieldKind::BOOL:
        *static_cast<bool*>(member) = Script::ToBool(L, -1);
        return;
    case FieldKind::ENUM:
        *static_cast<int32_t*>(member) = ToMember(L, *field.Enum());
        return;
    // Floats. Text and records do not get here, as the callers deal with them first.
    default:
        *static_cast<float*>(member) = static_cast<float>(Script::ToNumber(L, -1));
    }
}

// Declared ahead because SetList and Fill call each other.
void Fill(lua_State* L, const MessageInfo& info, void* record);

bool IsText(const FieldInfo& field) {
    return field.kind == FieldKind::STRING || field.kind == FieldKind::BYTES;
}

void SetList(lua_State* L, const FieldInfo& field, void* record) {
    if (!lua_istable(L, -1))
        Script::ThrowType(L, -1, "a list");
    const size_t count = lua_objlen(L, -1);
    if (count == 0)
        return;
    // Makes room for all elements at once, and only then is the address taken, so it stays valid
    // through the loop. The stride is the distance between elements: with 4 bytes, three of them
    // are written at offsets 0, 4 and 8.
    char* element = static_cast<char*>(ExtendList(field, record, count));
    const size_t stride = ReadList(field, record).stride;
    for (size_t i = 0; i < count; ++i, element += stride) {
        Script::PushElement(L, -1, i);
        if (field.kind == FieldKind::MESSAGE)
            Fill(L, *field.Record(), element);
        else if (IsText(field))
            *reinterpret_cast<std::string*>(element) = Script::ToText(L, -1);
        else
            SetPlain(L, field, element);
        // Brings the list back to the top, where the next PushElement looks for it.
        lua_pop(L, 1);
    }
}

// Fills the record from the table on the top of the stack.
void Fill(lua_State* L, const MessageInfo& info, void* record) {
    if (!lua_istable(L, -1))
        Script::ThrowType(L, -1, "a table");
    // Asked for at each level, so tables that nest too deep end in an error instead of overrunning
    // the Lua stack.
    if (!lua_checkstack(L, 8))
        throw ScriptError("the message nests too deep");
    // An absolute index, since lua_next puts a key and a value above the table and -1 would no
    // longer mean it.
    const int table = lua_gettop(L);
    for (lua_pushnil(L); lua_next(L, table); lua_pop(L, 1)) {
        // The key's type is tested first: converting a number key to text would change it in place
        // and confuse lua_next.
        const FieldInfo* field = lua_type(L, -2) == LUA_TSTRING ? info.Find(Script::ToText(L, -2)) : nullptr;
        if (!field)
            throw ScriptError(
                std::string(info.Name()) + " has no field " +
                (lua_type(L, -2) == LUA_TSTRING ? lua_tostring(L, -2) : "with a number for name"));
        try {
            if (field->label == FieldLabel::REPEATED)
                SetList(L, *field, record);
            else if (field->kind == FieldKind::MESSAGE)
                Fill(L, *field->Record(), MakeRecord(*field, record));
            else if (IsText(*field))
                WriteText(*field, record, std::string(Script::ToText(L, -1)));
            else
                SetPlain(L, *field, field->In(record));
        } catch (const std::runtime_error& error) {
            // Puts the place in front of the message, as in "Item.count: the number is too large",
            // since the helpers don't know which field they fill.
            throw ScriptError(Where(info, *field) + error.what());
        }
    }
}

// An enum comes out as its number, even though Encode also takes the member's name.
void PushPlain(lua_State* L, const FieldInfo& field, const void* member) {
    switch (field.kind) {
    case FieldKind::INT32:
    case FieldKind::ENUM:
        return lua_pushnumber(L, *static_cast<const int32_t*>(member));
    case FieldKind::UINT32:
        return lua_pushnumber(L, *static_cast<const uint32_t*>(member));
    case FieldKind::INT64:
        return Script::PushInt64(L, *static_cast<const int64_t*>(member));
    case FieldKind::UINT64:
        return Script::PushUInt64(L, *static_cast<const uint64_t*>(member));
    case FieldKind::BOOL:
        return lua_pushboolean(L, *static_cast<const bool*>(member));
    default:
        return lua_pushnumber(L, *static_cast<const float*>(member));
    }
}

void PushRecord(lua_State* L, const MessageInfo& info, const void* record) {
    if (!lua_checkstack(L, 8))
        throw ScriptError("the message nests too deep");
    lua_createtable(L, 0, info.fieldCount);
    for (const FieldInfo& field : info.Fields()) {
        if (field.label == FieldLabel::REPEATED) {
            // A list without elements becomes an empty table and not nil, so scripts can loop over
            // it without a test.
            const ListView list = ReadList(field, record);
            lua_createtable(L, static_cast<int>(list.count), 0);
            for (size_t i = 0; i < list.count; ++i) {
                if (field.kind == FieldKind::MESSAGE)
                    PushRecord(L, *field.Record(), list.At(i));
                else if (IsText(field))
                    Script::PushText(L, *static_cast<const std::string*>(list.At(i)));
                else
                    PushPlain(L, field, list.At(i));
                Script::SetElement(L, i);
            }
        } else if (field.kind == FieldKind::MESSAGE) {
            const void* inner = ReadRecord(field, record);
            // Leaves the field out. Nothing has been pushed here, so lua_setfield below would take
            // the table itself for the value.
            if (!inner)
                continue;
            PushRecord(L, *field.Record(), inner);
        } else if (IsText(field)) {
            const std::string* text = ReadText(field, record);
            if (!text)
                continue;
            Script::PushText(L, *text);
        } else {
            // Plain fields are put in whether they were set or not; it is absent text and records
            // that scripts see as nil.
            PushPlain(L, field, field.In(record));
        }
        lua_setfield(L, -2, field.name);
    }
}

// Encode(name, table): the message's bytes and its id.
int Encode(lua_State* L, const ScriptMember&) {
    const MessageInfo& info = Find(Script::ToText(L, 1));
    const AnyMessage message(info);
    // Drops further arguments and puts the table on the top, where Fill expects it. If it was left
    // out, nil stands there and Fill throws.
    lua_settop(L, 2);
    Fill(L, info, message.Data());
    Script::PushText(L, WriteMessage(message));
    lua_pushnumber(L, info.id);
    return 2;
}

// Decode(name, bytes): the message as a table. What was never set is nil.
int Decode(lua_State* L, const ScriptMember&) {
    const MessageInfo& info = Find(Script::ToText(L, 1));
    const AnyMessage message = ReadMessage(info, Script::ToText(L, 2));
    PushRecord(L, info, message.Data());
    return 1;
}

// The map is a template argument, so each map gets a function of its own that takes nothing but
// the id. An unknown id gives no name rather than an error.
template <const IdTypeMap& Ids>
std::optional<std::string> NameOf(int32_t id) {
    const MessageInfo* info = Ids.Query(id);
    return info ? std::optional<std::string>(info->fullName) : std::nullopt;
}

struct MessageModule {};
// Shared by both functions. The second value is of any kind because Encode takes a table there and
// Decode the bytes.
constexpr ScriptParam TWO_VALUES[] = {{ScriptParamKind::TEXT}, {ScriptParamKind::ANY}};

} // namespace

void ExposeMessages() {
    using C = MessageModule;
    // Encode and Decode work on the Lua stack themselves, as they deal in tables and Encode
    // returns two values. The lookups of names are ordinary functions that SCRIPT_CALL wraps.
    static constexpr ScriptMember members[] = {
        {"Encode", ScriptMemberKind::FUNCTION, &Encode, nullptr, TWO_VALUES},
        {"Decode", ScriptMemberKind::FUNCTION, &Decode, nullptr, TWO_VALUES},
        SCRIPT_CALL(C, "ClientMessageName",
                    &NameOf<ClientLobbyCSharpMessage::ClientLobbyCSharpMessageEnum2Type>),
        SCRIPT_CALL(C, "LobbyMessageName", &NameOf<ClientLobbyLuaMessage::ClientLobbyLuaMessageEnum2Type>),
        SCRIPT_CALL(C, "BattleMessageName", &NameOf<ClientBattleLuaMessage::ClientBattleLuaMessageEnum2Type>),
    };
    Expose<C>("pb", members);
}

} // namespace client
