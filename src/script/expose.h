#pragma once

#include "core/pooled_obj.h"
#include "script/script_convert.h"

#include <tuple>

// Shows a class to the scripts. One line for each member; its types are found from the member itself:
//
//     using C = SkillAction;
//     static constexpr ScriptMember members[] = {
//         SCRIPT_METHOD(C, GetSkillIndex),            // static ones too
//         SCRIPT_OVERLOAD(C, Play, void(int32_t)),    // one of several of this name
//         SCRIPT_GETTER(C, SkillId),                  // SkillId() read as a property
//         SCRIPT_PROPERTY(C, Speed, SetSpeed),        // and written by SetSpeed(value)
//         SCRIPT_FIELD(C, m_PImpact),                 // of a pooled class's state: "using State::m_PImpact"
//         SCRIPT_READONLY_FIELD(C, Kind),
//         SCRIPT_CONSTRUCTOR(C, int32_t),             // of classes that scripts may copy
//         SCRIPT_FUNCTION(Utils, GetDistance),        // of a namespace; a signature picks one of several
//         SCRIPT_CALL(C, "Play", &PlayForScripts),    // a function written for the scripts
//         SCRIPT_EXTENSION(C, Stop, &StopForScripts), // the same as a method, with a C& before all else
//         SCRIPT_DELEGATE(OnPlayed),                  // the name of a callback type
//     };
//     Expose<C, PooledObj>("Game.Logic.Skill.SkillAction", members);
//
// To be called once, before the scripts load. What is described elsewhere, as table columns are, is exposed
// from that description: ExposeFields.
//
// Results cross by their type. Pooled and scene objects (by pointer, reference or Ref) and records held by a
// shared_ptr are the things themselves; an object reads as nil once it is gone. So are lists, maps and large
// records that a member returns by reference, as parts of their object: a static function returns ScriptPart
// instead. All else is copied, also elements of lists, and a copy that belongs elsewhere can't be written to.
#define SCRIPT_METHOD(Class, Name) ::client::ScriptBinder<&Class::Name, Class>::Method(#Name)
#define SCRIPT_OVERLOAD(Class, Name, ...)                                                                    \
    ::client::ScriptBinder<::client::detail::Overloads<Class, __VA_ARGS__>::Pick(&Class::Name),              \
                           Class>::Method(#Name)
#define SCRIPT_GETTER(Class, Name) ::client::ScriptBinder<&Class::Name, Class>::Property(#Name)
#define SCRIPT_PROPERTY(Class, Name, Setter)                                                                 \
    ::client::ScriptBinder<&Class::Name, Class>::Property(                                                   \
        #Name, &::client::ScriptBinder<&Class::Setter, Class>::Call)
#define SCRIPT_FIELD(Class, Name) ::client::ScriptBinder<&Class::Name, Class>::Field(#Name, true)
#define SCRIPT_READONLY_FIELD(Class, Name) ::client::ScriptBinder<&Class::Name, Class>::Field(#Name, false)
#define SCRIPT_CONSTRUCTOR(...) ::client::ScriptConstructor<__VA_ARGS__>::Member()
#define SCRIPT_CALL(Class, Name, Function) ::client::ScriptBinder<Function, Class>::Method(Name)
#define SCRIPT_FUNCTION(Space, Name, ...)                                                                    \
    ::client::ScriptBinder<::client::detail::PickFunction<__VA_ARGS__>(&Space::Name), void>::Method(#Name)
#define SCRIPT_EXTENSION(Class, Name, Function) ::client::ScriptBinder<Function, Class>::Extension(#Name)
#define SCRIPT_DELEGATE(Name) ::client::ScriptDelegate(#Name)

namespace client {

// What a function without a receiver returns in place of a reference: a part of an object, which scripts can
// use as long as the object lasts. None when there is no such part.
template <typename T>
struct ScriptPart {
    using Type = T;
    ScriptPart(const Referable* owner_, T* part_) : owner(owner_), part(part_) {}
    AnyRef owner;
    T* part;
};

namespace detail {

template <typename T>
struct IsPart : std::false_type {};
template <typename T>
struct IsPart<ScriptPart<T>> : std::true_type {};

template <typename C, bool IS_WRITTEN>
C& Receiver(lua_State* L, int index = 1) {
    return *static_cast<C*>(
        (IS_WRITTEN ? Script::ToWritable : Script::ToReceiver)(L, index, ScriptClassFor<C>()));
}

// An argument on its way from the stack to a parameter of type P.
template <typename P>
decltype(auto) ReadArgument(lua_State* L, int index) {
    using Plain = std::remove_cvref_t<P>;
    constexpr bool isWritten = std::is_lvalue_reference_v<P> && !std::is_const_v<std::remove_reference_t<P>>;
    if constexpr (std::is_same_v<Plain, Args>)
        return ReadScript<ValueList>(L, index);
    else if constexpr (IS_RECORD<Plain> || isWritten)
        return Receiver<Plain, isWritten>(L, index);
    else
        return ReadScript<Plain>(L, index);
}

template <typename T>
struct IsTuple : std::false_type {};
template <typename... T>
struct IsTuple<std::tuple<T...>> : std::true_type {};

// What a result that is a reference belongs to.
enum class PartOf { RECEIVER, CLASS, UNKNOWN };

// A tuple becomes several results, for what the code gives back through references.
template <typename R, PartOf OWNER>
int PushResult(lua_State* L, R&& result) {
    using Plain = std::remove_cvref_t<R>;
    if constexpr (IsTuple<Plain>::value) {
        std::apply([L](const auto&... each) { (PushScript(L, each), ...); }, result);
        return static_cast<int>(std::tuple_size_v<Plain>);
    } else if constexpr (IsPart<Plain>::value) {
        using Part = typename Plain::Type;
        Script::PushPartOf(L, result.owner, result.part, ScriptClassFor<Part>(), std::is_const_v<Part>);
    } else if constexpr (std::is_lvalue_reference_v<R> && IS_PART<Plain>) {
        constexpr bool IS_CONST = std::is_const_v<std::remove_reference_t<R>>;
        static_assert(OWNER != PartOf::UNKNOWN,
                      "nothing tells how long scripts may use this reference: return a ScriptPart that names "
                      "its owner, or a copy");
        if constexpr (OWNER == PartOf::RECEIVER)
            Script::PushPart(L, &result, ScriptClassFor<Plain>(), IS_CONST);
        else
            Script::PushPermanent(L, &result, ScriptClassFor<Plain>(), IS_CONST);
    } else {
        PushScript(L, std::forward<R>(result));
        if constexpr (std::is_lvalue_reference_v<R>)
            Script::MakeCopyReadOnly(L);
    }
    return 1;
}

template <typename C, typename Signature>
struct Overloads;
template <typename C, typename R, typename... A>
struct Overloads<C, R(A...)> {
    static constexpr auto Pick(R (*function)(A...)) { return function; }
    static constexpr auto Pick(R (C::*method)(A...)) { return method; }
    static constexpr auto Pick(R (C::*method)(A...) const) { return method; }
};

template <typename T>
constexpr ScriptParam ParamFor() {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (std::is_same_v<Plain, bool>)
        return {ScriptParamKind::BOOL};
    else if constexpr (std::is_integral_v<Plain> || std::is_enum_v<Plain>)
        return {ScriptParamKind::INTEGER};
    else if constexpr (std::is_floating_point_v<Plain>)
        return {ScriptParamKind::REAL};
    else if constexpr (IS_TEXT<Plain>)
        return {ScriptParamKind::TEXT};
    else if constexpr (IsFunction<Plain>::value || std::is_same_v<Plain, ScriptFunction>)
        return {ScriptParamKind::FUNCTION};
    else if constexpr (std::is_same_v<Plain, Value> || IsOptional<Plain>::value)
        return {ScriptParamKind::ANY};
    else if constexpr (std::is_same_v<Plain, Args>)
        return {ScriptParamKind::LIST, &ScriptClassOf<ValueList>::s_Class};
    else if constexpr (Elements<Plain>::IS_LIST)
        return {ScriptParamKind::LIST, &ScriptClassOf<Plain>::s_Class};
    else if constexpr (IsRef<Plain>::value)
        return {ScriptParamKind::OBJECT, &ScriptClassOf<typename IsRef<Plain>::Object>::s_Class};
    else if constexpr (IsShared<Plain>::value)
        return {ScriptParamKind::OBJECT, &ScriptClassOf<typename Plain::element_type>::s_Class};
    else if constexpr (ATableRow<RecordOf<Plain>>)
        return {ScriptParamKind::OBJECT};
    else
        return {ScriptParamKind::OBJECT, &ScriptClassOf<RecordOf<Plain>>::s_Class};
}

template <typename Signature>
constexpr Signature* PickFunction(Signature* function) {
    return function;
}

template <typename... A>
inline constexpr ScriptParam PARAMS[sizeof...(A) + 1] = {ParamFor<A>()...};

template <typename C>
C& Receiver(lua_State* L) {
    return *static_cast<C*>(Script::ToReceiver(L, 1, ScriptClassFor<C>()));
}

template <auto Function, PartOf OWNER, typename R, typename... A, size_t... I>
int CallFunction(lua_State* L, std::index_sequence<I...>) {
    if constexpr (std::is_void_v<R>) {
        Function(ReadArgument<A>(L, static_cast<int>(I) + 1)...);
        return 0;
    } else {
        return PushResult<R, OWNER>(L, Function(ReadArgument<A>(L, static_cast<int>(I) + 1)...));
    }
}

template <auto Method, typename C, typename R, typename... A, size_t... I>
int CallMethod(lua_State* L, std::index_sequence<I...>) {
    C& receiver = Receiver<std::remove_const_t<C>, !std::is_const_v<C>>(L);
    if constexpr (std::is_void_v<R>) {
        (receiver.*Method)(ReadArgument<A>(L, static_cast<int>(I) + 2)...);
        return 0;
    } else {
        return PushResult<R, PartOf::RECEIVER>(
            L, (receiver.*Method)(ReadArgument<A>(L, static_cast<int>(I) + 2)...));
    }
}

template <typename... A>
constexpr ScriptMember MemberFor(std::string_view name, ScriptMemberKind kind, NativeCall call,
                                 NativeCall set = nullptr) {
    return {name, kind, call, set, {PARAMS<A...>, sizeof...(A)}};
}

} // namespace detail

template <auto Member, typename C, typename M = decltype(Member)>
struct ScriptBinder;

template <auto Function, typename C, typename R, typename... A>
struct ScriptBinder<Function, C, R (*)(A...)> {
    static int Call(lua_State* L, const ScriptMember&) {
        return detail::CallFunction<Function, detail::PartOf::UNKNOWN, R, A...>(
            L, std::index_sequence_for<A...>());
    }
    static int CallOnReceiver(lua_State* L, const ScriptMember&) {
        return detail::CallFunction<Function, detail::PartOf::RECEIVER, R, A...>(
            L, std::index_sequence_for<A...>());
    }
    static constexpr ScriptMember Method(std::string_view name) {
        return detail::MemberFor<A...>(name, ScriptMemberKind::FUNCTION, &Call);
    }
    static constexpr ScriptMember Extension(std::string_view name) {
        return {name,
                ScriptMemberKind::METHOD,
                &CallOnReceiver,
                nullptr,
                {detail::PARAMS<A...> + 1, sizeof...(A) - 1}};
    }
    static constexpr ScriptMember Property(std::string_view name, NativeCall set = nullptr) {
        return detail::MemberFor<>(name, ScriptMemberKind::STATIC_PROPERTY, &Call, set);
    }
};

template <auto Function, typename C, typename R, typename... A>
struct ScriptMethodBinder {
    static int Call(lua_State* L, const ScriptMember&) {
        return detail::CallMethod<Function, C, R, A...>(L, std::index_sequence_for<A...>());
    }
    static constexpr ScriptMember Method(std::string_view name) {
        return detail::MemberFor<A...>(name, ScriptMemberKind::METHOD, &Call);
    }
    static constexpr ScriptMember Property(std::string_view name, NativeCall set = nullptr) {
        return detail::MemberFor<>(name, ScriptMemberKind::PROPERTY, &Call, set);
    }
};
template <auto M, typename C, typename R, typename B, typename... A>
struct ScriptBinder<M, C, R (B::*)(A...)> : ScriptMethodBinder<M, C, R, A...> {};
template <auto M, typename C, typename R, typename B, typename... A>
struct ScriptBinder<M, C, R (B::*)(A...) const> : ScriptMethodBinder<M, const C, R, A...> {};

template <auto Member, typename C, typename T, typename B>
    requires(!std::is_function_v<T>)
struct ScriptBinder<Member, C, T B::*> {
    static int Get(lua_State* L, const ScriptMember&) {
        return detail::PushResult<T&, detail::PartOf::RECEIVER>(L,
                                                                Base(detail::Receiver<C, false>(L)).*Member);
    }
    static int Set(lua_State* L, const ScriptMember&) {
        Base(detail::Receiver<C, true>(L)).*Member = detail::ReadArgument<T>(L, 2);
        return 0;
    }
    static B& Base(C& object) {
        return (B&)object;
    } // also one that is protected, as a pooled class's state is
    static constexpr ScriptMember Field(std::string_view name, bool isWritable) {
        static_assert(
            !detail::IS_LOOSE<T> || std::is_base_of_v<Referable, C>,
            "scripts may keep a copy of the record for longer than there is what this names: use a Ref");
        return detail::MemberFor<>(name, ScriptMemberKind::PROPERTY, &Get, isWritable ? &Set : nullptr);
    }
};

template <auto Member, typename C, typename T>
    requires(!std::is_function_v<T>)
struct ScriptBinder<Member, C, T*> {
    static int Get(lua_State* L, const ScriptMember&) {
        return detail::PushResult<T&, detail::PartOf::CLASS>(L, *Member);
    }
    static int Set(lua_State* L, const ScriptMember&) {
        *Member = detail::ReadArgument<T>(L, 1);
        return 0;
    }
    static constexpr ScriptMember Field(std::string_view name, bool isWritable) {
        if constexpr (std::is_const_v<T>)
            return detail::MemberFor<>(name, ScriptMemberKind::STATIC_PROPERTY, &Get);
        else
            return detail::MemberFor<>(name, ScriptMemberKind::STATIC_PROPERTY, &Get,
                                       isWritable ? &Set : nullptr);
    }
};

template <typename C, typename... A>
struct ScriptConstructor {
    static C Make(A... arguments) {
        if constexpr (std::is_aggregate_v<C>)
            return C{std::forward<A>(arguments)...};
        else
            return C(std::forward<A>(arguments)...);
    }
    static constexpr ScriptMember Member() {
        return detail::MemberFor<A...>("New", ScriptMemberKind::FUNCTION, &ScriptBinder<&Make, C>::Call);
    }
};

namespace detail {
inline ScriptFunction SameFunction(ScriptFunction function) {
    return function;
}
} // namespace detail

// Scripts may name the type of a callback around their function; the function alone does as well.
constexpr ScriptMember ScriptDelegate(std::string_view name) {
    return ScriptBinder<&detail::SameFunction, void>::Method(name);
}

// `Base` must be exposed too; its members are found through it.
template <typename C, typename Base = void>
void Expose(std::string_view name, std::span<const ScriptMember> members) {
    static_assert(!std::is_void_v<Base> || !std::is_base_of_v<PooledObj, C> || std::is_same_v<PooledObj, C>,
                  "name the base class, so that scripts find its members: Expose<C, PooledObj>");
    ScriptClass& type = ScriptClassFor<C>();
    if constexpr (!std::is_void_v<Base>) {
        type.base = &ScriptClassFor<Base>();
        type.toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<C*>(object)); };
    }
    ScriptClasses::Add(type, name, members);
}

// Further members of an exposed class.
template <typename C>
void ExposeMore(std::span<const ScriptMember> members) {
    ScriptClassFor<C>().members.push_back(members);
}

// Adds described fields to an exposed class: of all its objects, or those of one record as static members.
// `Base` is what the fields lie in, as a pooled class's state. Names must outlive their use.
template <typename C, typename Base = C, typename Fields>
void ExposeFields(const Fields& fields, bool isWritable, void* record = nullptr) {
    auto* object = reinterpret_cast<C*>(alignof(C)); // is never read
    const auto offset = reinterpret_cast<uintptr_t>((Base*)object) - alignof(C);
    std::vector<Field> members(std::begin(fields), std::end(fields));
    for (Field& field : members)
        field.offset += static_cast<uint32_t>(offset);
    ScriptClasses::AddFields(ScriptClassFor<C>(), std::move(members), isWritable, record);
}

} // namespace client
