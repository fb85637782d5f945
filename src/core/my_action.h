#pragma once

#include "core/ref.h"

#include <atomic>
#include <functional>
#include <type_traits>
#include <utility>

namespace client {

// What an action calls when it is no plain function or method: a closure, or a script's function.
template <typename... A>
class SharedCallable {
public:
    virtual ~SharedCallable() = default;
    virtual void Call(A... args) = 0;
    virtual bool Equals(const SharedCallable& other) const { return this == &other; }

private:
    template <typename...>
    friend class MyAction;
    std::atomic<uint32_t> m_Count{0};
};

// A callback without a result, possibly empty. Two are equal when they call the same operation on the same
// receiver: registries refuse a second registration and remove by that. Copies of a closure are equal, two
// closures made apart are not. An action whose receiver was released or destroyed does nothing any more.
template <typename... A>
class MyAction {
public:
    MyAction() = default;
    MyAction(std::nullptr_t) {}

    // MyAction<Args>::Of<&HeroPanel::OnHpChanged>(this), or a function that takes the receiver first
    template <auto Method, typename T>
    static MyAction Of(T* receiver) {
        MyAction action;
        action.m_Receiver = const_cast<std::remove_const_t<T>*>(receiver);
        action.m_Thunk = [](void* target, A... args) {
            std::invoke(Method, static_cast<T*>(target), std::forward<A>(args)...);
        };
        if constexpr (std::is_base_of_v<Referable, T>)
            action.m_Guard = AnyRef(receiver);
        return action;
    }

    template <auto Function>
    static MyAction Of() {
        MyAction action;
        action.m_Thunk = [](void*, A... args) { Function(std::forward<A>(args)...); };
        return action;
    }

    template <typename F>
        requires(std::is_invocable_v<F&, A...> && !std::is_same_v<std::remove_cvref_t<F>, MyAction>)
    MyAction(F closure) : MyAction(static_cast<SharedCallable<A...>*>(new Closure<F>(std::move(closure)))) {}

    // Takes part in owning the callable.
    explicit MyAction(SharedCallable<A...>* callable) : m_Receiver(callable), m_Thunk(&CallShared) {
        Retain();
    }

    MyAction(const MyAction& other)
        : m_Receiver(other.m_Receiver), m_Thunk(other.m_Thunk), m_Guard(other.m_Guard) {
        Retain();
    }
    MyAction(MyAction&& other) noexcept { Swap(other); }
    MyAction& operator=(MyAction other) noexcept {
        Swap(other);
        return *this;
    }
    ~MyAction() {
        if (IsShared() && Shared()->m_Count.fetch_sub(1, std::memory_order_acq_rel) == 1)
            delete Shared();
    }

    explicit operator bool() const { return m_Thunk != nullptr; }

    // Whether the receiver was released or destroyed.
    bool IsDead() const { return m_Guard.IsGone(); }

    void operator()(A... args) const {
        if (m_Thunk && !IsDead())
            m_Thunk(m_Receiver, std::forward<A>(args)...);
    }

    bool operator==(const MyAction& other) const {
        if (m_Thunk != other.m_Thunk)
            return false;
        if (IsShared())
            return Shared()->Equals(*other.Shared());
        return m_Receiver == other.m_Receiver && m_Guard == other.m_Guard;
    }

private:
    template <typename F>
    struct Closure : SharedCallable<A...> {
        explicit Closure(F f) : function(std::move(f)) {}
        void Call(A... args) override { function(std::forward<A>(args)...); }
        F function;
    };

    static void CallShared(void* callable, A... args) {
        // The callable may drop the action that holds it, so it is held for the time of the call.
        MyAction held(static_cast<SharedCallable<A...>*>(callable));
        held.Shared()->Call(std::forward<A>(args)...);
    }

    bool IsShared() const { return m_Thunk == &CallShared; }
    SharedCallable<A...>* Shared() const { return static_cast<SharedCallable<A...>*>(m_Receiver); }
    void Retain() {
        if (IsShared())
            Shared()->m_Count.fetch_add(1, std::memory_order_relaxed);
    }
    void Swap(MyAction& other) {
        std::swap(m_Receiver, other.m_Receiver);
        std::swap(m_Thunk, other.m_Thunk);
        std::swap(m_Guard, other.m_Guard);
    }

    void* m_Receiver = nullptr;
    void (*m_Thunk)(void*, A...) = nullptr;
    AnyRef m_Guard;
};

} // namespace client
