#pragma once

#include "core/errors.h"
#include "core/ref.h"

#include <array>
#include <atomic>
#include <concepts>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace client {

class Value;

enum class ValueKind : uint8_t {
    NONE,
    BOOL,
    INT32,
    UINT32,
    INT64,
    UINT64,
    FLOAT,
    DOUBLE,
    TEXT,
    LIST,
    OBJECT, // a reference to a pooled object, a scene node or a component
    OTHER,
};

// One for each type that values hold; two values have the same type when these are the same object.
struct ValueType {
    ValueKind kind;
    std::string_view name;
    std::string (*toText)(const void* object);
    Value (*load)(const void* object);
    void (*store)(void* object, const Value& value); // throws InvalidCastError for another type
};

namespace detail {

struct BoxBase {
    std::atomic<uint32_t> count{1};
    virtual ~BoxBase() = default;
    virtual const void* Data() const = 0;
};

template <typename T>
struct Box : BoxBase {
    explicit Box(T v) : value(std::move(v)) {}
    const void* Data() const override { return &value; }
    T value;
};

template <typename T>
constexpr auto StoredAs() {
    using std::type_identity;
    if constexpr (std::is_enum_v<T>)
        return StoredAs<std::underlying_type_t<T>>();
    else if constexpr (std::is_same_v<T, bool>)
        return type_identity<bool>();
    else if constexpr (std::is_integral_v<T> && sizeof(T) < 4)
        return type_identity<int32_t>();
    else if constexpr (std::is_integral_v<T> && sizeof(T) == 4)
        return type_identity<std::conditional_t<std::is_signed_v<T>, int32_t, uint32_t>>();
    else if constexpr (std::is_integral_v<T>)
        return type_identity<std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>>();
    else if constexpr (std::is_convertible_v<T, std::string_view>)
        return type_identity<std::string>();
    else if constexpr (std::is_convertible_v<T, const Referable*>)
        return type_identity<AnyRef>();
    else
        return type_identity<T>();
}

template <typename T>
struct IsRef : std::false_type {};
template <typename T>
struct IsRef<Ref<T>> : std::true_type {
    using Object = T;
};

// Enumerations are kept as their number, all kinds of text as a string, objects as a reference.
template <typename T>
struct Stored {
    using Type = typename decltype(StoredAs<std::decay_t<T>>())::type;
};
template <typename T>
struct Stored<Ref<T>> {
    using Type = AnyRef;
};

template <typename T>
inline constexpr bool FITS_INLINE = std::is_trivially_copyable_v<T> && sizeof(T) <= 16 && alignof(T) <= 8;

} // namespace detail

using ValueList = std::vector<Value>;

// The loosely typed value that events, show actions and scripts pass around. It keeps the exact type it was
// made from: an integer is no float. Small plain types lie inside it, all others are shared and read-only.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) {}
    template <typename T>
        requires(!std::is_same_v<std::remove_cvref_t<T>, Value> &&
                 !std::is_same_v<std::decay_t<T>, std::nullptr_t>)
    Value(T&& value);

    Value(const Value& other) : m_Type(other.m_Type), m_IsBoxed(other.m_IsBoxed) {
        std::memcpy(m_Bytes, other.m_Bytes, sizeof m_Bytes);
        if (m_IsBoxed)
            BoxOf()->count.fetch_add(1, std::memory_order_relaxed);
    }
    Value(Value&& other) noexcept { Swap(other); }
    Value& operator=(Value other) noexcept {
        Swap(other);
        return *this;
    }
    ~Value() {
        if (m_IsBoxed)
            DropBox();
    }

    bool IsNone() const { return m_Type == nullptr; }
    ValueKind Kind() const { return m_Type ? m_Type->kind : ValueKind::NONE; }
    const ValueType* Type() const { return m_Type; }

    template <typename T>
    bool Is() const;

    // Throws InvalidCastError for another type. Enumerations and references come by value, the rest by
    // reference into this value. A reference whose object is gone, or is no T, reads as none.
    template <typename T>
    decltype(auto) Get() const;

    // The same, but numbers of any type are converted, fractions to the nearest whole one; the digits of a
    // text count as a number, since scripts keep long ids that way. Throws OverflowError for one that T can't
    // hold.
    template <typename T>
    T To() const;

    // The value itself, of the type that Type() names.
    const void* Data() const;

    // The text that "{0}" puts in its place.
    std::string ToText() const { return m_Type ? m_Type->toText(Data()) : std::string(); }

private:
    detail::BoxBase* BoxOf() const {
        detail::BoxBase* box;
        std::memcpy(&box, m_Bytes, sizeof box);
        return box;
    }
    void DropBox();
    [[noreturn]] void ThrowCast(std::string_view wanted) const;
    double ToDouble(std::string_view wanted) const;
    int64_t ToWhole(std::string_view wanted, bool isUnsigned, int bits) const;

    void Swap(Value& other) {
        std::swap(m_Type, other.m_Type);
        std::swap(m_IsBoxed, other.m_IsBoxed);
        std::swap(m_Bytes, other.m_Bytes);
    }

    template <typename T>
    const T& As() const {
        if constexpr (detail::FITS_INLINE<T>)
            return *reinterpret_cast<const T*>(m_Bytes);
        else
            return static_cast<const detail::Box<T>*>(BoxOf())->value;
    }

    alignas(8) unsigned char m_Bytes[16] = {};
    const ValueType* m_Type = nullptr;
    bool m_IsBoxed = false;
};

// Arguments as they travel: by position, each of whatever type its sender gave it.
class Args {
public:
    constexpr Args() = default;
    constexpr Args(const Value* values, size_t count) : m_Values(values, count) {}
    Args(const ValueList& values) : m_Values(values) {}
    template <size_t N>
    constexpr Args(const Value (&values)[N]) : m_Values(values) {}
    template <size_t N>
    constexpr Args(const std::array<Value, N>& values) : m_Values(values) {}

    constexpr size_t size() const { return m_Values.size(); }
    constexpr bool empty() const { return m_Values.empty(); }
    constexpr const Value* data() const { return m_Values.data(); }
    constexpr auto begin() const { return m_Values.begin(); }
    constexpr auto end() const { return m_Values.end(); }

    // Throws ArgumentError when there is no such position.
    const Value& operator[](size_t position) const {
        if (position >= size())
            ThrowMissing(position);
        return m_Values[position];
    }
    // Converts as Value::To does; the error names the position.
    template <typename T>
    T Get(size_t position) const;

private:
    [[noreturn]] void ThrowMissing(size_t position) const;
    [[noreturn]] static void ThrowUnfit(size_t position);

    std::span<const Value> m_Values;
};

namespace detail {

std::string TextOf(bool value);
std::string TextOf(int32_t value);
std::string TextOf(uint32_t value);
std::string TextOf(int64_t value);
std::string TextOf(uint64_t value);
std::string TextOf(float value);
std::string TextOf(double value);
std::string TextOf(const AnyRef& value);
std::string TextOf(const ValueList& value);

// As the compiler writes it, cut out of "... [with T = int; ...]".
template <typename T>
constexpr std::string_view NameOf() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("T = ") + 4);
    return text.substr(0, text.find_first_of(";]"));
}

template <typename T>
std::string TextThunk(const void* object) {
    const T& value = *static_cast<const T*>(object);
    if constexpr (std::is_same_v<T, std::string>)
        return value;
    else if constexpr (requires { value.ToString(); })
        return value.ToString();
    else if constexpr (requires { TextOf(value); } && !std::is_pointer_v<T>)
        return TextOf(value);
    else
        return std::string(NameOf<T>());
}

template <typename T>
constexpr ValueKind KindOf() {
    if constexpr (std::is_same_v<T, bool>)
        return ValueKind::BOOL;
    else if constexpr (std::is_same_v<T, int32_t>)
        return ValueKind::INT32;
    else if constexpr (std::is_same_v<T, uint32_t>)
        return ValueKind::UINT32;
    else if constexpr (std::is_same_v<T, int64_t>)
        return ValueKind::INT64;
    else if constexpr (std::is_same_v<T, uint64_t>)
        return ValueKind::UINT64;
    else if constexpr (std::is_same_v<T, float>)
        return ValueKind::FLOAT;
    else if constexpr (std::is_same_v<T, double>)
        return ValueKind::DOUBLE;
    else if constexpr (std::is_same_v<T, std::string>)
        return ValueKind::TEXT;
    else if constexpr (std::is_same_v<T, ValueList>)
        return ValueKind::LIST;
    else if constexpr (std::is_same_v<T, AnyRef>)
        return ValueKind::OBJECT;
    else
        return ValueKind::OTHER;
}

template <typename T>
struct TypeHolder {
    static Value Load(const void* object) { return *static_cast<const T*>(object); }
    static void Store(void* object, const Value& value) { *static_cast<T*>(object) = value.Get<T>(); }
    using S = typename Stored<T>::Type;
    static constexpr ValueType s_Type{KindOf<S>(), NameOf<T>(), &TextThunk<S>, &Load, &Store};
};

} // namespace detail

// The type under which a value made from a T is kept.
template <typename T>
constexpr const ValueType* TypeOf() {
    return &detail::TypeHolder<typename detail::Stored<T>::Type>::s_Type;
}

template <typename T>
    requires(!std::is_same_v<std::remove_cvref_t<T>, Value> &&
             !std::is_same_v<std::decay_t<T>, std::nullptr_t>)
Value::Value(T&& value) {
    using Decayed = std::decay_t<T>;
    using S = typename detail::Stored<Decayed>::Type;
    if constexpr (std::is_same_v<S, AnyRef> && !std::is_same_v<Decayed, AnyRef>) {
        if constexpr (detail::IsRef<Decayed>::value)
            new (m_Bytes) AnyRef(value.Any());
        else
            new (m_Bytes) AnyRef(value);
    } else if constexpr (detail::FITS_INLINE<S>) {
        new (m_Bytes) S(static_cast<S>(std::forward<T>(value)));
    } else {
        detail::BoxBase* box = new detail::Box<S>(S(std::forward<T>(value)));
        std::memcpy(m_Bytes, &box, sizeof box);
        m_IsBoxed = true;
    }
    m_Type = TypeOf<S>();
}

template <typename T>
bool Value::Is() const {
    return m_Type == TypeOf<T>();
}

template <typename T>
decltype(auto) Value::Get() const {
    using S = typename detail::Stored<T>::Type;
    if (m_Type != TypeOf<S>()) {
        // A value of none can be read as any kind of reference: it names no object.
        if constexpr (detail::IsRef<T>::value) {
            if (IsNone())
                return T();
        }
        ThrowCast(detail::NameOf<T>());
    }
    if constexpr (detail::IsRef<T>::value)
        return T::From(As<AnyRef>());
    else if constexpr (std::is_same_v<S, T>)
        return (As<S>());
    else
        return static_cast<T>(As<S>());
}

template <typename T>
T Value::To() const {
    if (m_Type == TypeOf<T>())
        return Get<T>();
    constexpr std::string_view name = detail::NameOf<T>();
    if constexpr (std::is_enum_v<T>)
        return static_cast<T>(To<std::underlying_type_t<T>>());
    else if constexpr (std::is_same_v<T, bool>)
        return ToWhole(name, false, 64) != 0;
    else if constexpr (std::is_integral_v<T>)
        return static_cast<T>(ToWhole(name, std::is_unsigned_v<T>, sizeof(T) * 8));
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(ToDouble(name));
    else
        return Get<T>();
}

template <typename T>
T Args::Get(size_t position) const {
    const Value& value = (*this)[position];
    try {
        return value.To<T>();
    } catch (...) {
        ThrowUnfit(position);
    }
}

} // namespace client
