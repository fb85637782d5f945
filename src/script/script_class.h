#pragma once

#include "core/field.h"
#include "core/value.h"

#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

struct lua_State;

namespace client {

struct ScriptClass;
struct ScriptMember;

// An error of the script or of what it called; its text reaches the script as an ordinary error.
struct ScriptError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// What a script's call runs in the code. Takes the values from the script's stack and puts the results there;
// answers their number. May throw.
using NativeCall = int (*)(lua_State* L, const ScriptMember& member);

// What tells overloads apart.
enum class ScriptParamKind : uint8_t { ANY, BOOL, INTEGER, REAL, TEXT, FUNCTION, LIST, OBJECT };
struct ScriptParam {
    ScriptParamKind kind;
    const ScriptClass* type = nullptr;
};

enum class ScriptMemberKind : uint8_t {
    FUNCTION,
    FUNCTION_OF_ANY, // takes any number of arguments
    METHOD,
    PROPERTY,
    STATIC_PROPERTY
};

struct ScriptMember {
    std::string_view name;
    ScriptMemberKind kind;
    NativeCall call;          // reads a property
    NativeCall set = nullptr; // none for a property that scripts can't write
    std::span<const ScriptParam> params = {};
    // For members that are described elsewhere: the description, the record of a static field, and the class
    // of the receiver.
    const void* description = nullptr;
    void* record = nullptr;
    const ScriptClass* owner = nullptr;
};

// How a list or map type is reached. Positions count from 0, as in the code.
struct ScriptCollection {
    size_t (*size)(const void* collection);
    // Pushes the element under a position or key, or answers false.
    bool (*get)(lua_State* L, const void* collection, int key);
    void (*keys)(lua_State* L, const void* map); // pushes a script's list of them; none for lists
    // From here on none where scripts only read.
    void (*set)(lua_State* L, void* collection, int key, int value);
    void (*add)(lua_State* L, void* list, int value); // none for maps
    bool (*remove)(lua_State* L, void* collection, int key);
    void (*clear)(void* collection);
};

// How scripts hold copies of a type.
struct ScriptCopying {
    size_t size;
    void (*copy)(void* target, const void* source);
    void (*destroy)(void* object);                // none when there is nothing to do
    bool (*equals)(const void* a, const void* b); // none for types without ==
    Value (*toValue)(const void* object);
    bool isPart; // what lies in an object is a part of it for scripts, and no value of its own
    const ValueType* valueType;
};

// What scripts see of a C++ class.
struct ScriptClass {
    std::string_view name = {}; // with dots, as scripts write it; empty while the class isn't exposed
    const ScriptClass* base = nullptr;
    void* (*toBase)(void* object) = nullptr;
    const ScriptCopying* copying = nullptr;
    const ScriptCollection* collection = nullptr;
    // For classes that references can name: the object as this class, none when it is another.
    void* (*fromReferable)(Referable* object) = nullptr;
    std::vector<std::span<const ScriptMember>> members = {};

    std::string_view Name() const { return name.empty() ? "an unexposed type" : name; }
};

// Every exposed class, in the order of exposure. Main thread only.
class ScriptClasses {
public:
    // Names and members must outlive their use. Exposing a class again replaces its members.
    static void Add(ScriptClass& type, std::string_view name, std::span<const ScriptMember> members);
    static void AddFields(ScriptClass& type, std::vector<Field> fields, bool isWritable, void* record);

    static const std::vector<const ScriptClass*>& All();
    // The class of an object, or the nearest of its bases that is exposed; none when there is none.
    static const ScriptClass* Of(const Referable& object);
    static const ScriptClass* Of(const ValueType* type);
    // Makes values and described fields of this type known, without a name for scripts.
    static void Know(const ScriptClass& type);
    // The class of a table's rows, by the table's file.
    static ScriptClass& OfTable(std::string_view file);
};

} // namespace client
