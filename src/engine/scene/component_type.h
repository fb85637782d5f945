#pragma once

#include "core/pooled_obj.h"
#include "engine/scene/component_field.h"

#include <memory>

namespace client {

// A method that templates can name, for clicks and the like. One without a parameter ignores it.
struct ComponentMethod {
    std::string_view name;
    void (*call)(Component* component, int32_t parameter);
};

// A component class as templates, scripts and the frame loop know it.
struct ComponentType {
    std::string_view name = {};
    const ComponentType* base = nullptr;              // none for Component itself
    std::vector<ComponentField> fields = {};          // without those of the bases
    std::unique_ptr<Component> (*create)() = nullptr; // none for an abstract class
    // A class takes part only in those of a frame's calls that it overrides.
    bool hasFixedUpdate = false, hasUpdate = false, hasAnimate = false, hasLateUpdate = false;
    PooledBehaviour* (*asPooled)(Component* component) = nullptr; // for a class that derives from it

    bool Is(const ComponentType& other) const;
    const ComponentField* FindField(std::string_view fieldName) const; // also a base's

    const ComponentMethod* FindMethod(std::string_view methodName) const; // also a base's

    // None when no class has that name.
    static const ComponentType* Find(std::string_view name);
};

// Stands first in the class body; CLIENT_COMPONENT_FIELDS in the source file belongs to it.
#define CLIENT_COMPONENT(Class, BaseClass)                                                                   \
public:                                                                                                      \
    using Self = Class;                                                                                      \
    using Base = BaseClass;                                                                                  \
    static const ::client::ComponentType& Type();                                                            \
    const ::client::ComponentType& GetType() const override {                                                \
        return Type();                                                                                       \
    }                                                                                                        \
                                                                                                             \
private:

// CLIENT_COMPONENT_FIELDS(Class, members...) makes the class known by name and lists the members that
// templates may set and copies take over. One without members is written all the same.
#define CLIENT_COMPONENT_FIELDS(Class, ...)                                                                  \
    CLIENT_COMPONENT_TYPE(Class, #Class, __VA_ARGS__)                                                        \
    [[maybe_unused]] static const bool s_##Class##IsKnown = ::client::detail::MakeKnown(Class::Type());

// The first half of it, for a base that is itself a template:
//     template <typename T>
//     CLIENT_COMPONENT_TYPE(UIControllerBase<T>, "UIControllerBase", childWindows)
#define CLIENT_COMPONENT_TYPE(Class, Name, ...)                                                              \
    const ::client::ComponentType& Class::Type() {                                                           \
        static const ::client::ComponentType s_Type = ::client::detail::MakeComponentType<Class>(            \
            Name, {CLIENT_EACH(CLIENT_FIELD_OF_SELF, __VA_ARGS__)});                                         \
        return s_Type;                                                                                       \
    }

// CLIENT_COMPONENT_METHODS(Class, OnStart, ...) beside it lists the public methods that templates may name.
#define CLIENT_COMPONENT_METHODS(Class, ...)                                                                 \
    [[maybe_unused]] static const bool s_##Class##HasMethods = [] {                                          \
        using Self = Class;                                                                                  \
        return ::client::detail::AddMethods(Class::Type(),                                                   \
                                            {CLIENT_EACH(CLIENT_METHOD_OF_SELF, __VA_ARGS__)});              \
    }();
#define CLIENT_METHOD_OF_SELF(Method)                                                                        \
    ::client::ComponentMethod{#Method, &::client::detail::CallMethod<Self, &Self::Method>},

namespace detail {

bool AddMethods(const ComponentType& type, std::vector<ComponentMethod> methods);

template <typename T, auto Method>
void CallMethod(Component* component, [[maybe_unused]] int32_t parameter) {
    T* receiver = static_cast<T*>(component);
    if constexpr (std::is_invocable_v<decltype(Method), T*, int32_t>)
        (receiver->*Method)(parameter);
    else
        (receiver->*Method)();
}

bool MakeKnown(const ComponentType& type); // two classes of one name end the program at its start

// An override that can't be named from here is private, so it exists.
#define CLIENT_OVERRIDES(T, Callback)                                                                        \
    !requires { requires std::is_same_v<decltype(&T::Callback), void (Component::*)()>; }

template <typename T>
ComponentType MakeComponentType(std::string_view name, std::vector<ComponentField> fields) {
    static_assert(std::is_same_v<typename T::Self, T>, "CLIENT_COMPONENT is missing in the class");
    ComponentType type{name, &T::Base::Type(), std::move(fields)};
    if constexpr (!std::is_abstract_v<T>)
        type.create = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
    if constexpr (std::is_base_of_v<PooledBehaviour, T>)
        type.asPooled = [](Component* component) -> PooledBehaviour* { return static_cast<T*>(component); };
    type.hasFixedUpdate = CLIENT_OVERRIDES(T, FixedUpdate);
    type.hasUpdate = CLIENT_OVERRIDES(T, Update);
    type.hasAnimate = CLIENT_OVERRIDES(T, Animate);
    type.hasLateUpdate = CLIENT_OVERRIDES(T, LateUpdate);
    return type;
}

} // namespace detail

} // namespace client
