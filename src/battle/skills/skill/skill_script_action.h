#pragma once

#include "battle/skills/skill/skill_action.h"
#include "event/pre_show_detector.h"
#include "script/expose.h"

// What scripts can do with a skill, each thing written once. Most are named actions, which scripts order for
// later. The parameters of the operation say which values the script gives after the delay, and the integers
// they travel as; for an exact fraction it gives an ordinary one:
//
//     void Sprint(int32_t nSprintSpeed, int32_t nSprintTime);
//
//     static constexpr SkillScriptMember MEMBERS[] = {
//         // action:ScriptSprint(delay, speed, time)
//         SKILL_ACTION(C, ScriptSprint, "Sprint", Sprint),
//         // where a function orders "X" in its own way
//         SKILL_ACTION_BY(C, ScriptX, "X", X, &PushX),
//         // the same, of the main player's preview
//         SKILL_PREVIEW(C, ScriptPreShowPlayAnim, PreShowPlayAnim),
//         // done at once
//         {SCRIPT_METHOD(C, ScriptCheckIsOwn)},
//     };
#define SKILL_ACTION(Class, Function, Name, Operation)                                                       \
    SKILL_ACTION_BY(Class, Function, Name, Operation,                                                        \
                    (&::client::SkillOperation<&Class::Operation, Class>::Order<Name>))
#define SKILL_ACTION_BY(Class, Function, Name, Operation, Order)                                             \
    ::client::SkillScriptMember {                                                                            \
        SCRIPT_EXTENSION(Class, Function, Order), {                                                          \
            Name, &::client::SkillOperation<&Class::Operation, Class>::Bind                                  \
        }                                                                                                    \
    }
#define SKILL_PREVIEW(Class, Function, Operation)                                                            \
    ::client::SkillScriptMember {                                                                            \
        SCRIPT_EXTENSION(Class, Function, (&::client::SkillOperation<&Class::Operation, Class>::Preview))    \
    }

namespace client {

struct SkillScriptMember {
    ScriptMember member;
    NamedSkillAction action = {};
};

// A text as a template's argument.
template <size_t N>
struct SkillActionName {
    char text[N];
    constexpr SkillActionName(const char (&name)[N]) { std::copy(name, name + N, text); }
    constexpr operator std::string_view() const { return {text, N - 1}; }
};

template <auto Operation, typename C, typename Method = decltype(Operation)>
struct SkillOperation;
template <auto Operation, typename C, typename Base, typename... A>
struct SkillOperation<Operation, C, void (Base::*)(A...)> {
    template <typename T>
    using Given = std::conditional_t<std::is_same_v<T, MyFactor>, float, T>;

    template <SkillActionName Name>
    static void Order(C& action, uint32_t nDelayTime, Given<A>... params) {
        action.PushEvent(nDelayTime, Name, params...);
    }
    static void Preview(C& action, uint32_t nDelayTime, Given<A>... params) {
        if (action.IsMainPlayer())
            PreShowDetector::PushPreShowEvent(nDelayTime, Bind(action),
                                              SkillAction::GetConvertIntParam(params)...);
    }

    static TimeEventAction<int32_t> Bind(SkillAction& action) {
        return TimeEventAction<int32_t>::Of<&Run>(static_cast<C*>(&action));
    }

private:
    static void Run(C* action, SkillActionParams params) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            (action->*Operation)(Taken<A>(params[I])...);
        }(std::index_sequence_for<A...>());
    }
    template <typename T>
    static T Taken(int32_t param) {
        if constexpr (std::is_same_v<T, bool>)
            return SkillAction::GetInvertBoolParam(param);
        else if constexpr (std::is_same_v<T, float>)
            return SkillAction::GetInvertFloatParam(param);
        else if constexpr (std::is_same_v<T, MyFactor>)
            return SkillAction::GetInvertFactorParam(param);
        else
            return param;
    }
};

// The members by themselves, for Expose.
template <size_t N>
consteval std::array<ScriptMember, N> ScriptMembersOf(const SkillScriptMember (&all)[N]) {
    std::array<ScriptMember, N> members{};
    for (size_t i = 0; i < N; ++i)
        members[i] = all[i].member;
    return members;
}

// The named actions by themselves. No two may share a name.
template <size_t N>
consteval std::array<NamedSkillAction, N> NamedActionsOf(const SkillScriptMember (&all)[N]) {
    std::array<NamedSkillAction, N> actions{};
    size_t count = 0;
    for (const SkillScriptMember& each : all) {
        if (each.action.name.empty())
            continue;
        for (size_t i = 0; i < count; ++i)
            if (actions[i].name == each.action.name)
                throw std::logic_error("the name is repeated");
        actions[count++] = each.action;
    }
    return actions;
}

} // namespace client
