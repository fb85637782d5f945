/*
 * Turns C++ values into Lua values and back, choosing the way at compile time from the type alone.
 * ReadScript and PushScript are each one chain of type tests in which the first match wins, and
 * they recurse where a type wraps another. What has no plain Lua form crosses as a handle tagged
 * with a ScriptClass, which ScriptClassFor finds for the type. CallScript pushes the arguments,
 * runs the function and reads the result. Script functions wrapped as actions or as std::function
 * end in CallScript too, so their errors are logged there instead of reaching whoever calls the
 * wrapper.
 */
#pragma once

#include "core/my_action.h"
#include "core/ordered_map.h"
#include "script/script_function.h"
#include "script/script_stack.h"

#include <functional>
#include <map>
#include <optional>

// How C++ types cross between the code and the scripts, by their type alone.
namespace client {

template <typename T>
struct ScriptClassOf;

template <typename T>
concept ATableRow = requires { T::TAB_FILE_DATA; };

// The class as scripts see it; one for each type, exposed or not.
template <typename T>
ScriptClass& ScriptClassFor() {
    // Table rows find their class by TAB_FILE_DATA. The static reference does that lookup once per
    // T; later calls reuse it.
    if constexpr (ATableRow<T>) {
        static ScriptClass& s_Class = ScriptClasses::OfTable(T::TAB_FILE_DATA);
        return s_Class;
    } else {
        // T and const T share one class object, because its address is the key under which
        // PushScriptMetatable stores the metatable.
        return ScriptClassOf<std::remove_cv_t<T>>::s_Class;
    }
}

// Records that are never destroyed cross as pointers. Specialise for others than table rows.
template <typename T>
inline constexpr bool SCRIPT_PERMANENT = ATableRow<T>;

namespace detail {

// True for the two callable types that a script function can be turned into, MyAction and
// std::function; FunctionReader below has a matching specialisation for each.
template <typename T>
struct IsFunction : std::false_type {};
template <typename... A>
struct IsFunction<MyAction<A...>> : std::true_type {};
template <typename R, typename... A>
struct IsFunction<std::function<R(A...)>> : std::true_type {};

// Neither list nor map by default. A new collection type needs a specialisation here, or it counts
// as a record and is handled as one.
template <typename T>
struct Elements {
    static constexpr bool IS_LIST = false, IS_MAP = false;
};
template <typename T>
struct Elements<std::vector<T>> {
    static constexpr bool IS_LIST = true, IS_MAP = false;
};
template <typename K, typename V, typename H>
struct Elements<OrderedMap<K, V, H>> {
    static constexpr bool IS_LIST = false, IS_MAP = true;
};
template <typename K, typename V, typename C>
struct Elements<std::map<K, V, C>> {
    static constexpr bool IS_LIST = false, IS_MAP = true;
};

// Covers std::string, std::string_view and character pointers alike. PushScript tests it before
// pointers, so a const char* crosses as text.
template <typename T>
inline constexpr bool IS_TEXT = std::is_convertible_v<const T&, std::string_view>;
template <typename T>
struct IsOptional : std::false_type {};
template <typename T>
struct IsOptional<std::optional<T>> : std::true_type {};

template <typename T>
struct IsShared : std::false_type {};
template <typename T>
struct IsShared<std::shared_ptr<T>> : std::true_type {};

// Lua's numbers are doubles, exact for whole numbers up to 2^53: 9007199254740993 would arrive as
// 9007199254740992. Integers of eight bytes therefore get functions of their own.
template <typename T>
inline constexpr bool IS_WIDE = std::is_integral_v<T> && sizeof(T) == 8;
template <typename T>
inline constexpr bool IS_COLLECTION = Elements<T>::IS_LIST || Elements<T>::IS_MAP;
// Names an object that can be gone while a script still has the pointer's copy.
template <typename T>
inline constexpr bool IS_LOOSE =
    std::is_pointer_v<T> && std::is_base_of_v<Referable, std::remove_pointer_t<T>>;
template <typename T>
inline constexpr bool IS_LOOSE<std::vector<T>> = IS_LOOSE<T>;
// Defined by exclusion: a class type that none of the special branches claims. A new special type
// must be excluded here as well, or it passes for a record.
template <typename T>
inline constexpr bool IS_RECORD =
    std::is_class_v<T> && !IS_TEXT<T> && !IS_COLLECTION<T> && !IsFunction<T>::value && !IsRef<T>::value &&
    !IsOptional<T>::value && !IsShared<T>::value && !std::is_same_v<T, Args> && !std::is_same_v<T, Value> &&
    !std::is_same_v<T, ScriptFunction>;

// What a reference names as a part of its object, which scripts hold as such. Small plain records are values
// instead and copied.
template <typename T>
inline constexpr bool IS_PART =
    IS_COLLECTION<T> || (IS_RECORD<T> && !(std::is_trivially_copyable_v<T> && sizeof(T) <= 32));
// Objects and permanent records are no parts whatever their size, since PushScript hands them over
// by address in branches of their own.
template <typename T>
    requires(std::is_base_of_v<Referable, T> || SCRIPT_PERMANENT<T>)
inline constexpr bool IS_PART<T> = false;

} // namespace detail

// Both are declared ahead because CallScript uses them before their bodies, and ReadScript in turn
// builds wrappers that use CallScript.
template <typename T>
T ReadScript(lua_State* L, int index);
template <typename T>
void PushScript(lua_State* L, T&& value);

// Calls into the scripts. Whatever goes wrong is logged; then the result is the type's none.
template <typename R, typename... A>
R CallScript(const ScriptFunction& function, A&&... args) {
    // An exception from pushing an argument or reading the result first unwinds ScriptCalling,
    // which restores the Lua stack, and is logged after that.
    try {
        ScriptCalling calling(function);
        // Null for an empty function or a closed state; then nothing is pushed and the call ends
        // at R().
        if (calling.Lua()) {
            (PushScript(calling.Lua(), std::forward<A>(args)), ...);
            // Asks for no result when R is void and for one otherwise, which then lies on top, at
            // -1, for ReadScript.
            const bool isDone = calling.Run(sizeof...(A), std::is_void_v<R> ? 0 : 1);
            if constexpr (!std::is_void_v<R>) {
                if (isDone)
                    return ReadScript<R>(calling.Lua(), -1);
            }
        }
    } catch (...) {
        Script::LogError();
    }
    // Reached when there was nothing to call, when the run failed and after an exception. An int
    // gives 0, a pointer null, so R has to be default constructible.
    return R();
}

// A script function that serves as an action; it equals every other action made from the same function.
template <typename... A>
class ScriptAction : public SharedCallable<A...> {
public:
    explicit ScriptAction(ScriptFunction function) : m_Function(std::move(function)) {}
    void Call(A... args) override { CallScript<void>(m_Function, std::forward<A>(args)...); }
    bool Equals(const SharedCallable<A...>& other) const override {
        // The cast gives null for a callable that is no script function, which makes the answer
        // false. Otherwise the Lua functions are compared, so two wrappers created separately for
        // one function are equal and either can stand for the other.
        auto* action = dynamic_cast<const ScriptAction*>(&other);
        return action && action->m_Function == m_Function;
    }

private:
    ScriptFunction m_Function;
};

namespace detail {

template <typename T>
struct FunctionReader;
template <typename... A>
struct FunctionReader<MyAction<A...>> {
    static MyAction<A...> Read(ScriptFunction function) {
        return MyAction<A...>(
            static_cast<SharedCallable<A...>*>(new ScriptAction<A...>(std::move(function))));
    }
};
template <typename R, typename... A>
struct FunctionReader<std::function<R(A...)>> {
    static std::function<R(A...)> Read(ScriptFunction function) {
        // std::function demands a callable that can be copied. Copies of the lambda share one
        // registry reference through the ScriptFunction they capture.
        return [function = std::move(function)](A... args) {
            return CallScript<R>(function, std::forward<A>(args)...);
        };
    }
};

// A record type; for an object by reference or a pointer, the class behind it.
template <typename T>
using RecordOf = std::remove_cv_t<std::remove_pointer_t<std::remove_cvref_t<T>>>;

} // namespace detail

// Reads a value of its own type: texts as views, objects as pointers or copies.
template <typename T>
T ReadScript(lua_State* L, int index) {
    // The order matters: bool, char and the 64-bit types are integral too, so they must be caught
    // before the general integer branch sends them through ToInteger.
    if constexpr (std::is_same_v<T, bool>) {
        return Script::ToBool(L, index);
    } else if constexpr (std::is_same_v<T, char>) {
        return Script::ToLetter(L, index);
    } else if constexpr (std::is_same_v<T, int64_t>) {
        return Script::ToInt64(L, index);
    } else if constexpr (std::is_same_v<T, uint64_t>) {
        return Script::ToUInt64(L, index);
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        return static_cast<T>(Script::ToInteger(L, index));
    } else if constexpr (std::is_floating_point_v<T>) {
        return static_cast<T>(Script::ToNumber(L, index));
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view>) {
        return T(Script::ToText(L, index));
    } else if constexpr (std::is_same_v<T, Value>) {
        return Script::ToValue(L, index);
    } else if constexpr (std::is_same_v<T, ScriptFunction>) {
        return ScriptFunction(L, index);
    } else if constexpr (detail::IsFunction<T>::value) {
        // A handle here is a C++ callable that PushScript gave out earlier. It is copied back as
        // it was, not wrapped in a call through the scripts.
        if (Script::IsObject(L, index))
            return *static_cast<const T*>(Script::ToReceiver(L, index, ScriptClassFor<T>()));
        ScriptFunction function(L, index);
        // Nil makes an empty ScriptFunction, which becomes an empty T instead of a wrapper that
        // calls nothing.
        return function ? detail::FunctionReader<T>::Read(std::move(function)) : T();
    } else if constexpr (detail::IsOptional<T>::value) {
        return Script::IsNil(L, index) ? T() : T(ReadScript<typename T::value_type>(L, index));
    } else if constexpr (detail::IsRef<T>::value) {
        using Object = typename detail::IsRef<T>::Object;
        return T(static_cast<Object*>(Script::ToObject(L, index, ScriptClassFor<Object>())));
    } else if constexpr (detail::IsShared<T>::value) {
        using Record = typename T::element_type;
        auto* record = static_cast<Record*>(Script::ToObject(L, index, ScriptClassFor<Record>()));
        if (!record)
            return nullptr;
        // Shares the count of the handle's owner while pointing at the record, so the record stays
        // alive as long as either the code or a script holds it.
        if (std::shared_ptr<void> owner = Script::ToSharedOwner(L, index))
            return T(std::move(owner), record);
        // Without an owner the result is a detached copy: what the script changes in its own
        // record later doesn't show in it.
        if constexpr (std::is_copy_constructible_v<Record>)
            return std::make_shared<Record>(*record); // one that the script made
        // Left to types that can't be copied. ThrowType leaves by an exception, so this branch
        // needs no return.
        Script::ThrowType(L, index, "a shared object");
    } else if constexpr (std::is_pointer_v<T>) {
        return static_cast<T>(Script::ToObject(L, index, ScriptClassFor<std::remove_pointer_t<T>>()));
    } else {
        // A list is accepted as a plain Lua table too: {1, 2, 3} read as std::vector<int> is built
        // element by element. A handle of a list passes on to the copy below.
        if constexpr (detail::Elements<T>::IS_LIST) {
            if (Script::IsTable(L, index)) {
                T list;
                for (size_t i = 0, count = Script::TableLength(L, index); i < count; ++i) {
                    Script::PushElement(L, index, i);
                    list.push_back(ReadScript<typename T::value_type>(L, -1));
                    // Keeps a relative index right: CallScript passes -1, which has to name the
                    // table again in the next round.
                    Script::Pop(L, 1);
                }
                return list;
            }
        }
        return *static_cast<const T*>(Script::ToReceiver(L, index, ScriptClassFor<T>()));
    }
}

// Pushes one value: objects, shared and permanent records by reference, all others as copies.
template <typename T>
void PushScript(lua_State* L, T&& value) {
    using Plain = std::remove_cvref_t<T>;
    // Here too the first match wins. Enums and 64-bit integers come before the other numbers, and
    // objects and permanent records before the copies at the end.
    if constexpr (std::is_same_v<Plain, bool>) {
        Script::PushBool(L, value);
    } else if constexpr (std::is_enum_v<Plain>) {
        Script::PushNumber(L, static_cast<double>(value));
    } else if constexpr (detail::IS_WIDE<Plain> && std::is_signed_v<Plain>) {
        Script::PushInt64(L, value);
    } else if constexpr (detail::IS_WIDE<Plain>) {
        Script::PushUInt64(L, value);
    } else if constexpr (std::is_arithmetic_v<Plain>) {
        Script::PushNumber(L, value);
    } else if constexpr (detail::IS_TEXT<Plain>) {
        Script::PushText(L, value);
    } else if constexpr (std::is_same_v<Plain, Value>) {
        Script::PushValue(L, value);
    } else if constexpr (std::is_same_v<Plain, Args>) {
        // The arguments go over together as one list value, not as separate Lua values.
        Script::PushValue(L, Value(ValueList(value.begin(), value.end())));
    } else if constexpr (std::is_same_v<Plain, ScriptFunction>) {
        value.Push(L);
    } else if constexpr (detail::IsOptional<Plain>::value) {
        if (value)
            PushScript(L, *std::forward<T>(value));
        else
            Script::PushNil(L);
    } else if constexpr (detail::IsFunction<Plain>::value) {
        // A handle that scripts can only hand back.
        if (value)
            Script::PushCopy(L, &value, ScriptClassFor<Plain>());
        else
            Script::PushNil(L);
    } else if constexpr (detail::IsRef<Plain>::value) {
        // Goes on in the pointer branch, so a Ref and a raw pointer to the same object cross
        // alike.
        PushScript(L, value.Get());
    } else if constexpr (detail::IsShared<Plain>::value) {
        Script::PushShared(L, value, ScriptClassFor<typename Plain::element_type>());
    } else if constexpr (std::is_pointer_v<Plain>) {
        using Record = detail::RecordOf<Plain>;
        if constexpr (std::is_base_of_v<Referable, Record>) {
            Script::PushReferable(L, value, &ScriptClassFor<Record>());
        } else {
            // Other raw pointers fail to compile, because a handle made from one could not tell
            // when its object is gone.
            static_assert(SCRIPT_PERMANENT<Record>,
                          "scripts may keep this pointer: derive the class from Referable, or return a "
                          "reference to a part of the receiver, or a copy");
            // The flag records that the pointee is const, so that the handle can refuse changes.
            Script::PushPermanent(L, value, ScriptClassFor<Record>(),
                                  std::is_const_v<std::remove_pointer_t<Plain>>);
        }
    } else if constexpr (std::is_base_of_v<Referable, Plain>) {
        Script::PushReferable(L, &value, &ScriptClassFor<Plain>());
    } else if constexpr (SCRIPT_PERMANENT<Plain>) {
        Script::PushPermanent(L, &value, ScriptClassFor<Plain>(),
                              std::is_const_v<std::remove_reference_t<T>>);
    } else if constexpr (detail::IS_LOOSE<Plain>) {
        using Element = Ref<std::remove_pointer_t<typename Plain::value_type>>;
        // The raw pointers become Refs before the list is stored, as the script's list may outlive
        // the objects. A Ref is no pointer, so the inner call doesn't come back to this branch but
        // ends in PushCopy.
        PushScript(L, std::vector<Element>(value.begin(), value.end()));
    } else {
        Script::PushCopy(L, &value, ScriptClassFor<Plain>());
    }
}

namespace detail {

// Declared here because ScriptClassOf below needs it; the definition has to be visible wherever a
// ScriptClassOf is instantiated.
template <typename T>
constexpr const ScriptCollection* CollectionFor();

template <typename T>
struct Copying {
    // Constructs into raw storage that must hold sizeof(T) bytes aligned for T. Destroy ends the
    // object but leaves the storage alone.
    static void Copy(void* target, const void* source) { new (target) T(*static_cast<const T*>(source)); }
    static void Destroy(void* object) { static_cast<T*>(object)->~T(); }
    static Value ToValue(const void* object) { return Value(*static_cast<const T*>(object)); }
    // Collections get no comparison even if their elements have one, so AreEqual finds two lists
    // equal just when both handles name the same object.
    static constexpr auto Equals() -> bool (*)(const void*, const void*) {
        if constexpr (!IS_COLLECTION<T> && std::equality_comparable<T>)
            return [](const void* a, const void* b) -> bool {
                return *static_cast<const T*>(a) == *static_cast<const T*>(b);
            };
        else
            return nullptr;
    }
    // A null destroy spares the class a __gc function. For isPart, a trivially copyable record of
    // four doubles has 32 bytes and is a value; a fifth double makes 40 bytes, and it becomes a
    // part.
    static constexpr ScriptCopying s_Copying{.size = sizeof(T),
                                             .copy = &Copy,
                                             .destroy =
                                                 std::is_trivially_destructible_v<T> ? nullptr : &Destroy,
                                             .equals = Equals(),
                                             .toValue = &ToValue,
                                             .isPart = IS_PART<T>,
                                             .valueType = TypeOf<T>()};
};

template <typename T>
constexpr const ScriptCopying* CopyingFor() {
    // Null means that scripts can't hold copies of T. The alignment limit is there because a type
    // with stricter needs than a double, say 16 bytes, may not fit Lua's userdata memory.
    if constexpr (!std::is_base_of_v<Referable, T> && std::is_copy_constructible_v<T> &&
                  alignof(T) <= alignof(double))
        return &Copying<T>::s_Copying;
    else
        return nullptr;
}

template <typename T>
constexpr auto FromReferable() -> void* (*)(Referable*) {
    // Checks the real type and gives null for an object of another class. The T may lie at a
    // different address than its Referable base, so the result has to be used as the T, not the
    // argument.
    if constexpr (std::is_base_of_v<Referable, T>)
        return [](Referable* object) -> void* { return dynamic_cast<T*>(object); };
    else
        return nullptr;
}

} // namespace detail

template <typename T>
struct ScriptClassOf {
    // Initialised at compile time, so other static initialisers can use its address whatever order
    // they run in.
    static inline constinit ScriptClass s_Class{.copying = detail::CopyingFor<T>(),
                                                .collection = detail::CollectionFor<T>(),
                                                .fromReferable = detail::FromReferable<T>()};
};

} // namespace client

#include "script/script_collections.h"
