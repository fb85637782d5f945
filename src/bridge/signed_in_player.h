/*
 * Turns a pointer to a member of UserGameData into a ScriptMember that works on
 * UserGameData::Instance(), so scripts pass no player. One specialization serves data members; two
 * more serve plain and const methods and share OfPlayerMethod. The instance is asked for at each
 * call and is not stored in the binding.
 */
#pragma once

#include "lobby/user_game_data.h"
#include "script/expose.h"

// The members of the one signed-in player, as functions and properties that need no receiver:
//
//     OfPlayer<&UserGameData::Gold>::Property("Gold"),
//     OfPlayer<&UserGameData::ReadMsgNum>::Method("ReadMsgNum")
//
// A list that he keeps is his own, which follows what the server tells. All else is copied.
namespace client {

template <auto Member, typename M = decltype(Member)>
struct OfPlayer;

// The pattern T B::* matches methods too, with T as a function type. The constraint leaves those
// to the specializations further down.
template <auto Member, typename T, typename B>
    requires(!std::is_function_v<T>)
struct OfPlayer<Member, T B::*> {
    // Returns by value, so a change to the result doesn't reach the player; Set does that.
    static T Get() { return UserGameData::Instance().*Member; }
    static void Set(const T& value) { UserGameData::Instance().*Member = value; }
    static constexpr ScriptMember Property(std::string_view name) {
        return ScriptBinder<&Get, UserGameData>::Property(name, &ScriptBinder<&Set, UserGameData>::Call);
    }
    static constexpr ScriptMember Getter(std::string_view name) {
        return ScriptBinder<&Get, UserGameData>::Property(name);
    }
    static constexpr ScriptMember GetFunction(std::string_view name) {
        return ScriptBinder<&Get, UserGameData>::Method(name);
    }
    static constexpr ScriptMember SetFunction(std::string_view name) {
        return ScriptBinder<&Set, UserGameData>::Method(name);
    }
};

template <auto Method_, typename R, typename... A>
struct OfPlayerMethod {
    using Result = std::remove_cvref_t<R>;
    static auto Call(A... arguments) {
        // Only a list returned by lvalue reference is handed out in place. One returned by value
        // goes to the other branch, as a pointer to that temporary would dangle.
        if constexpr (std::is_lvalue_reference_v<R> && detail::IS_COLLECTION<Result>) // lasts as he does
            return ScriptPart<std::remove_reference_t<R>>(
                nullptr, &(UserGameData::Instance().*Method_)(std::forward<A>(arguments)...));
        else
            return Result((UserGameData::Instance().*Method_)(std::forward<A>(arguments)...));
    }
    static constexpr ScriptMember Method(std::string_view name) {
        return ScriptBinder<&Call, UserGameData>::Method(name);
    }
    static constexpr ScriptMember Getter(std::string_view name) {
        return ScriptBinder<&Call, UserGameData>::Property(name);
    }
};
template <auto M, typename R, typename B, typename... A>
struct OfPlayer<M, R (B::*)(A...)> : OfPlayerMethod<M, R, A...> {};
template <auto M, typename R, typename B, typename... A>
struct OfPlayer<M, R (B::*)(A...) const> : OfPlayerMethod<M, R, A...> {};

} // namespace client
