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

// Takes the values from the script's stack and puts the results there; answers their number. May throw.
using ScriptCall = int (*)(lua_State* L, const ScriptMember& member);

// What tells overloads apart.
enum class ScriptParamKind : uint8_t { ANY, BOOL, INTEGER, REAL, TEXT, FUNCTION, LIST, OBJECT };
struct ScriptParam {
    ScriptParamKind kind;
    const ScriptClass* type = nullptr;
};

enum class ScriptMemberKind : uint8_t { FUNCTION, METHOD, CONSTRUCTOR, PROPERTY, STATIC_PROPERTY };

struct ScriptMember {
    std::string_view name;
    ScriptMemberKind kind;
    ScriptCall call;          // reads a property
    ScriptCall set = nullptr; // none for a property that scripts can't write
    std::span<const ScriptParam> params = {};
    const Field* field = nullptr; // for members that are described elsewhere
    void* record = nullptr;       // where a static field lies
    const ScriptClass* owner = nullptr;
};

// How a list or map type is reached. Positions count from 0, as in the code.
struct ScriptCollection {
    size_t (*size)(const void* collection);
    // Pushes the element under a position or key, or answers false.
    bool (*get)(lua_State* L, const void* collection, int key);
    void (*keys)(lua_State* L, const void* map); // pushes a script's list of them; none for lists
    void (*set)(lua_State* L, void* collection, int key, int value);
    void (*add)(lua_State* L, void* list, int value); // none for maps
    bool (*remove)(lua_State* L, void* collection, int key);
    void (*clear)(void* collection);
};

// How scripts hold copies of a type.
struct ScriptCopying {
    size_t size;
    void (*copy)(void* target, const void* source);
    void (*destroy)(void* object); // none when there is nothing to do
    Value (*toValue)(const void* object);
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
    static void AddFields(ScriptClass& type, std::span<const Field> fields, bool isWritable, void* record);

    static const std::vector<const ScriptClass*>& All();
    // The class of an object, or the nearest of its bases that is exposed; none when there is none.
    static const ScriptClass* Of(const Referable& object);
    static const ScriptClass* Of(const ValueType* type);
};

} // namespace client
