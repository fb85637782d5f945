#pragma once

#include <cstdint>
#include <type_traits>
#include <typeinfo>

namespace client {

class Referable;

// Names an object without owning it, and reads as none once the object was released or destroyed,
// also when its memory serves a new object by then. Making and reading one is for the main thread.
class AnyRef {
public:
    constexpr AnyRef() = default;
    explicit AnyRef(const Referable* object);

    Referable* Get() const;
    explicit operator bool() const { return Get() != nullptr; }
    // Whether it named an object and that has gone; one made from none never did.
    bool IsGone() const { return !(*this == AnyRef()) && !Get(); }
    // Also tells dead references apart, so it says "the same object", not "both are gone".
    bool operator==(const AnyRef&) const = default;
    // A small number that no two living objects share.
    uint32_t SlotNumber() const { return m_Slot; }

private:
    uint32_t m_Slot = 0;
    uint32_t m_Generation = 0;
};

// Base of what references can name: pooled objects, scene nodes and components.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}
    Referable& operator=(const Referable&) { return *this; }
    virtual ~Referable() { ForgetRefs(); }

protected:
    // From here on every reference made so far reads as none.
    void ForgetRefs() {
        if (m_RefSlot != 0 && m_RefSlot != ENDED)
            ReleaseSlot();
    }
    // So do those that are made later, until RenewRefs.
    void EndRefs() {
        ForgetRefs();
        m_RefSlot = ENDED;
    }
    void RenewRefs() {
        if (m_RefSlot == ENDED)
            m_RefSlot = 0;
    }
    bool HasEnded() const { return m_RefSlot == ENDED; }

private:
    friend class AnyRef;
    friend class RecycleListBase;
    static constexpr uint32_t ENDED = UINT32_MAX;
    void ReleaseSlot();

    mutable uint32_t m_RefSlot = 0;
};

[[noreturn]] void ThrowNoObject(const std::type_info& type);

// Using one that names nothing throws, which ends the call or the component's callback and is logged.
template <typename T>
class Ref {
public:
    constexpr Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_Any(object) {}
    template <typename U>
        requires std::is_convertible_v<U*, T*>
    Ref(const Ref<U>& other) : m_Any(other.Any()) {}

    T* Get() const { return static_cast<T*>(m_Any.Get()); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* object = Get();
        if (!object) [[unlikely]]
            ThrowNoObject(typeid(T));
        return *object;
    }
    operator T*() const { return Get(); }
    const AnyRef& Any() const { return m_Any; }

    // None when the object is no T.
    static Ref From(const AnyRef& any) { return Ref(dynamic_cast<T*>(any.Get())); }

private:
    AnyRef m_Any;
};

} // namespace client
