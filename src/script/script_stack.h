#pragma once

#include "script/script_class.h"

#include <memory>
#include <string_view>

// How single values cross between the code and the scripts. Reading throws ScriptError when the value has
// another type.
namespace client::Script {

// A type error that names the value at this place of the stack.
[[noreturn]] void ThrowType(lua_State* L, int index, std::string_view expected);

// Logs the exception being handled.
void LogError();

bool ToBool(lua_State* L, int index);
double ToNumber(lua_State* L, int index);
// Cut towards zero. Narrower types take the low bits, so that -1 becomes the largest unsigned number.
int64_t ToInteger(lua_State* L, int index);
int64_t ToInt64(lua_State* L, int index);
uint64_t ToUInt64(lua_State* L, int index);
std::string_view ToText(lua_State* L, int index); // lasts as long as the value is on the stack
char ToLetter(lua_State* L, int index);           // from a text or a code
Value ToValue(lua_State* L, int index);
bool IsNil(lua_State* L, int index);
bool IsObject(lua_State* L, int index);

void PushNil(lua_State* L);
void PushBool(lua_State* L, bool value);
void PushNumber(lua_State* L, double value);
// Scripts' numbers hold 53 bits and print 14 digits. Larger integers cross as their decimal text, so that ids
// keep every digit, compare equal and serve as keys.
void PushInt64(lua_State* L, int64_t value);
void PushUInt64(lua_State* L, uint64_t value);
void PushText(lua_State* L, std::string_view value);
void PushValue(lua_State* L, const Value& value);

// Objects. `type` is the class they are known by when their own isn't exposed.
void PushReferable(lua_State* L, const Referable* object, const ScriptClass* type);
void PushCopy(lua_State* L, const void* object, const ScriptClass& type);
// A record that is never destroyed, and one that lives as long as its owner.
void PushPermanent(lua_State* L, const void* record, const ScriptClass& type, bool isConst);
void PushPartOf(lua_State* L, const AnyRef& owner, const void* record, const ScriptClass& type, bool isConst);
// A part of the receiver of the running call.
void PushPart(lua_State* L, const void* record, const ScriptClass& type, bool isConst);
void PushShared(lua_State* L, const std::shared_ptr<void>& record, const ScriptClass& type);
// When the top value is a copy of what lies elsewhere, writing to it is an error: it would be lost.
void MakeCopyReadOnly(lua_State* L);

// None for nil and for an object that is gone.
void* ToObject(lua_State* L, int index, const ScriptClass& type);
// The same, but none is an error.
void* ToReceiver(lua_State* L, int index, const ScriptClass& type);
// And so is what scripts may only read.
void* ToWritable(lua_State* L, int index, const ScriptClass& type);
// What the record at this place is shared by; none for one that isn't shared.
std::shared_ptr<void> ToSharedOwner(lua_State* L, int index);

// A script's list: its length, and its elements onto the stack.
bool IsTable(lua_State* L, int index);
size_t TableLength(lua_State* L, int index);
void PushElement(lua_State* L, int index, size_t position); // from 0
void PushTable(lua_State* L, size_t size);
void SetElement(lua_State* L, size_t position); // takes the element off the stack, into the list below it
void Pop(lua_State* L, int count);
int ArgumentCount(lua_State* L);

} // namespace client::Script
