#pragma once

#include "core/enum_members.h"
#include "core/field.h"
#include "engine/math/quaternion.h"
#include "engine/scene/asset.h"

#include <functional>
#include <span>
#include <utility>

namespace client {

class Component;
class Node;

struct ComponentFieldKind;
struct ComponentMethod;

// One described member of a component or of a record within one.
struct ComponentField : Field {
    const ComponentFieldKind* kind;
};

// What is written in a template in place of a node or a component; known once the whole tree is.
struct FieldTarget {
    Node* node = nullptr;
    Component* component = nullptr;
    const ComponentMethod* method = nullptr; // of the component
};

enum class FieldForm : uint8_t {
    PLAIN,     // a number, a text, a vector, a colour, an enumeration
    NODE,      // Ref<Node>
    COMPONENT, // Ref of a component class
    METHOD,    // Callback
    ASSET,     // shared_ptr of an asset class
    LIST,      // std::vector
    RECORD,    // a struct with described members
};

// How the members of one C++ type are written in templates, copied, and taken apart. Fields hold:
// numbers, bool, std::string, Vector2 to Vector4, Quaternion (as Euler degrees), Color, enumerations made by
// CLIENT_ENUM, Ref<Node>, Ref<a component>, shared_ptr<an asset>, records named by CLIENT_RECORD, and
// std::vector of each.
struct ComponentFieldKind {
    FieldForm form;
    // Throws FormatError for text that is no such value. Empty for references, assets, lists and records.
    void (*read)(void* member, std::string_view text) = nullptr;
    void (*copy)(void* to, const void* from) = nullptr;

    // False when the object is of another class.
    bool (*setTarget)(void* member, const FieldTarget& target) = nullptr; // NODE, COMPONENT, METHOD
    FieldTarget (*target)(const void* member) = nullptr;
    bool (*setAsset)(void* member, const AssetPtr& asset) = nullptr; // ASSET

    const ComponentFieldKind* element = nullptr; // LIST
    size_t (*size)(const void* member) = nullptr;
    void (*resize)(void* member, size_t size) = nullptr;
    void* (*at)(void* member, size_t index) = nullptr;

    std::span<const ComponentField> (*members)() = nullptr; // RECORD
};

template <typename T>
constexpr const ComponentFieldKind* FieldKindOf();

// Lists the fields of a plain struct, after it and in its namespace:
//     CLIENT_RECORD(MaterialColorData, Material, InitColor, InitShadowColor)
#define CLIENT_RECORD(Struct, ...)                                                                           \
    inline std::span<const ::client::ComponentField> RecordFieldsOf(const Struct*) {                         \
        using Self = Struct;                                                                                 \
        static const ::client::ComponentField s_Fields[] = {CLIENT_EACH(CLIENT_FIELD_OF_SELF, __VA_ARGS__)}; \
        return s_Fields;                                                                                     \
    }

#define CLIENT_FIELD_OF_SELF(Member)                                                                         \
    ::client::ComponentField{CLIENT_FIELD(Self, Member), ::client::FieldKindOf<decltype(Self::Member)>()},

// CLIENT_EACH(F, a, b) is F(a) F(b), for up to 340 arguments.
#define CLIENT_EACH(F, ...) __VA_OPT__(CLIENT_EXPAND(CLIENT_EACH_STEP(F, __VA_ARGS__)))
#define CLIENT_EACH_STEP(F, First, ...) F(First) __VA_OPT__(CLIENT_EACH_AGAIN CLIENT_PARENS(F, __VA_ARGS__))
#define CLIENT_EACH_AGAIN() CLIENT_EACH_STEP
#define CLIENT_PARENS ()
#define CLIENT_EXPAND(...) CLIENT_EXPAND4(CLIENT_EXPAND4(CLIENT_EXPAND4(CLIENT_EXPAND4(__VA_ARGS__))))
#define CLIENT_EXPAND4(...) CLIENT_EXPAND3(CLIENT_EXPAND3(CLIENT_EXPAND3(CLIENT_EXPAND3(__VA_ARGS__))))
#define CLIENT_EXPAND3(...) CLIENT_EXPAND2(CLIENT_EXPAND2(CLIENT_EXPAND2(CLIENT_EXPAND2(__VA_ARGS__))))
#define CLIENT_EXPAND2(...) CLIENT_EXPAND1(CLIENT_EXPAND1(CLIENT_EXPAND1(CLIENT_EXPAND1(__VA_ARGS__))))
#define CLIENT_EXPAND1(...) __VA_ARGS__

namespace detail {

void ReadField(std::string_view text, bool& value);
void ReadField(std::string_view text, int64_t& value);
void ReadField(std::string_view text, uint64_t& value);
void ReadField(std::string_view text, float& value);
void ReadField(std::string_view text, double& value);
void ReadField(std::string_view text, std::string& value);
void ReadField(std::string_view text, Vector2& value);
void ReadField(std::string_view text, Vector3& value); // one number fills all three
void ReadField(std::string_view text, Vector4& value);
void ReadField(std::string_view text, Quaternion& value);
void ReadField(std::string_view text, Color& value); // "#rrggbb", "#rrggbbaa", or three or four numbers
int32_t ReadChoice(std::string_view text, std::span<const EnumMember> choices);

[[noreturn]] void ThrowTooLarge(std::string_view text);

template <typename T>
void ReadMember(void* member, std::string_view text) {
    T& value = *static_cast<T*>(member);
    if constexpr (std::is_enum_v<T>) {
        value = static_cast<T>(ReadChoice(text, EnumMembers<T>()));
    } else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
        std::conditional_t<std::is_same_v<T, uint64_t>, uint64_t, int64_t> wide = 0;
        ReadField(text, wide);
        if (!std::in_range<T>(wide))
            ThrowTooLarge(text);
        value = static_cast<T>(wide);
    } else {
        ReadField(text, value);
    }
}

template <typename T>
struct KindHolder {
    static constexpr ComponentFieldKind Make() {
        ComponentFieldKind kind{FieldForm::PLAIN};
        if constexpr (requires { RecordFieldsOf(static_cast<const T*>(nullptr)); }) {
            kind.form = FieldForm::RECORD;
            kind.members = [] { return RecordFieldsOf(static_cast<const T*>(nullptr)); };
        } else {
            kind.read = &ReadMember<T>;
        }
        return kind;
    }
};

template <typename T>
struct KindHolder<Ref<T>> {
    static bool SetTarget(void* member, const FieldTarget& target) {
        T* object = nullptr;
        if constexpr (std::is_same_v<T, Node>) {
            object = target.node;
        } else if (target.component) {
            object = dynamic_cast<T*>(target.component);
            if (!object)
                return false;
        }
        *static_cast<Ref<T>*>(member) = object;
        return true;
    }
    static FieldTarget Target(const void* member) {
        T* object = static_cast<const Ref<T>*>(member)->Get();
        if constexpr (std::is_same_v<T, Node>)
            return {object};
        else
            return {nullptr, object};
    }
    static constexpr ComponentFieldKind Make() {
        ComponentFieldKind kind{std::is_same_v<T, Node> ? FieldForm::NODE : FieldForm::COMPONENT};
        kind.setTarget = &SetTarget;
        kind.target = &Target;
        return kind;
    }
};

template <typename T>
struct KindHolder<std::shared_ptr<T>> {
    static bool SetAsset(void* member, const AssetPtr& asset) {
        auto object = std::dynamic_pointer_cast<T>(asset);
        if (asset && !object)
            return false;
        *static_cast<std::shared_ptr<T>*>(member) = std::move(object);
        return true;
    }
    static constexpr ComponentFieldKind Make() {
        ComponentFieldKind kind{FieldForm::ASSET};
        kind.setAsset = &SetAsset;
        return kind;
    }
};

template <typename T>
struct KindHolder<std::vector<T>> {
    static_assert(!std::is_same_v<T, bool>, "its elements have no addresses: use std::vector<uint8_t>");
    static constexpr ComponentFieldKind Make() {
        ComponentFieldKind kind{FieldForm::LIST};
        kind.element = FieldKindOf<T>();
        kind.size = [](const void* member) { return static_cast<const std::vector<T>*>(member)->size(); };
        kind.resize = [](void* member, size_t size) { static_cast<std::vector<T>*>(member)->resize(size); };
        kind.at = [](void* member, size_t index) -> void* {
            return &(*static_cast<std::vector<T>*>(member))[index];
        };
        return kind;
    }
};

template <typename T>
struct WholeKind {
    static constexpr ComponentFieldKind Make() {
        ComponentFieldKind kind = KindHolder<T>::Make();
        kind.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
        return kind;
    }
    static constexpr ComponentFieldKind s_Kind = Make();
};

} // namespace detail

template <typename T>
constexpr const ComponentFieldKind* FieldKindOf() {
    return &detail::WholeKind<T>::s_Kind;
}

} // namespace client
