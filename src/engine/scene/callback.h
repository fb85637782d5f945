#pragma once

#include "core/my_action.h"
#include "engine/scene/component.h"

namespace client {

// What to call when something happens: a method that a template names, or an action of the code's own.
struct Callback {
    Callback() = default;
    Callback(MyAction<> called) : action(std::move(called)) {}

    void operator()(int32_t parameter = 0) const {
        if (component)
            method->call(component, parameter);
        action();
    }
    bool operator==(const Callback&) const = default;

    Ref<Component> component;
    const ComponentMethod* method = nullptr;
    MyAction<> action;
};

// All who want to hear of something, in the order in which they came.
class Callbacks {
public:
    // Those present at the call, even when it changes the list or ends whoever holds it.
    void operator()(int32_t parameter = 0) const {
        if (m_All.empty())
            return;
        for (const Callback& callback : std::vector<Callback>(m_All))
            callback(parameter);
    }
    void Add(Callback callback) { // once
        if (std::find(m_All.begin(), m_All.end(), callback) == m_All.end())
            m_All.push_back(std::move(callback));
    }
    void Remove(const Callback& callback) { std::erase(m_All, callback); }
    void Set(Callback callback) { m_All = {std::move(callback)}; }
    void Clear() { m_All.clear(); }
    bool IsEmpty() const { return m_All.empty(); }

private:
    friend struct detail::KindHolder<Callbacks>;
    std::vector<Callback> m_All;
};

namespace detail {

template <>
struct KindHolder<Callback> {
    static constexpr ComponentFieldKind Make() {
        ComponentFieldKind kind{FieldForm::METHOD};
        kind.setTarget = [](void* member, const FieldTarget& target) {
            auto& callback = *static_cast<Callback*>(member);
            callback.component = target.component;
            callback.method = target.method;
            return true;
        };
        kind.target = [](const void* member) -> FieldTarget {
            const auto& callback = *static_cast<const Callback*>(member);
            return {nullptr, callback.component, callback.method};
        };
        return kind;
    }
};

template <>
struct KindHolder<Callbacks> {
    static std::vector<Callback>& In(void* member) { return static_cast<Callbacks*>(member)->m_All; }
    static constexpr ComponentFieldKind Make() {
        ComponentFieldKind kind{FieldForm::LIST};
        kind.element = FieldKindOf<Callback>();
        kind.size = [](const void* member) { return In(const_cast<void*>(member)).size(); };
        kind.resize = [](void* member, size_t size) { In(member).resize(size); };
        kind.at = [](void* member, size_t index) -> void* { return &In(member)[index]; };
        return kind;
    }
};

} // namespace detail

} // namespace client
