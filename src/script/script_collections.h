/*
 * Supplies the function tables through which scripts read and change C++ lists and maps.
 * CollectionFor picks the table for a type at compile time. The functions get the container as a
 * void pointer, cast it back to T and convert keys and elements with ReadScript and PushScript.
 * Get and Remove answer false for what isn't there, while Set on a list throws ScriptError for a
 * position outside it.
 */
#pragma once

#include "script/script_convert.h"

// The operations of lists and maps as scripts find them; see ScriptCollection.
namespace client::detail {

template <typename T>
struct ListOperations {
    using Element = typename T::value_type;

    // The pointer's constness picks the overload. The cast is unchecked, so the pointer must
    // really lead to a T.
    static const T& Of(const void* list) { return *static_cast<const T*>(list); }
    static T& Of(void* list) { return *static_cast<T*>(list); }
    static void Push(lua_State* L, const T& list, size_t i) {
        // std::vector<bool> stores bits and has no bool elements to refer to, so a real bool is
        // made for PushScript.
        if constexpr (std::is_same_v<T, std::vector<bool>>)
            PushScript(L, static_cast<bool>(list[i]));
        else
            PushScript(L, list[i]);
    }

    static size_t Size(const void* list) { return Of(list).size(); }
    static bool Get(lua_State* L, const void* list, int key) {
        const int64_t position = Script::ToInteger(L, key);
        if (position < 0 || static_cast<size_t>(position) >= Of(list).size())
            return false;
        Push(L, Of(list), static_cast<size_t>(position));
        return true;
    }
    // Only replaces: in a list of 3, position 3 throws, and growing is left to Add.
    static void Set(lua_State* L, void* list, int key, int value) {
        const int64_t position = Script::ToInteger(L, key);
        if (position < 0 || static_cast<size_t>(position) >= Of(list).size())
            throw ScriptError("the position lies outside the list");
        Of(list)[static_cast<size_t>(position)] = ReadScript<Element>(L, value);
    }
    static void Add(lua_State* L, void* list, int value) {
        Of(list).push_back(ReadScript<Element>(L, value));
    }
    // Later elements move down by one: after removing position 0 of a, b, c, position 0 holds b.
    static bool Remove(lua_State* L, void* list, int key) {
        const int64_t position = Script::ToInteger(L, key);
        if (position < 0 || static_cast<size_t>(position) >= Of(list).size())
            return false;
        Of(list).erase(Of(list).begin() + static_cast<ptrdiff_t>(position));
        return true;
    }
    static void Clear(void* list) { Of(list).clear(); }

    // The null stands for keys, which only maps have.
    static constexpr ScriptCollection s_Collection{&Size, &Get, nullptr, &Set, &Add, &Remove, &Clear};
};

template <typename K, typename V>
struct MapTypes {
    using Key = K;
    using Element = V;
};
// These overloads have no bodies. They are named only inside decltype, where the compiler deduces
// a map's key and element types from them.
template <typename K, typename V, typename H>
MapTypes<K, V> TypesOf(const OrderedMap<K, V, H>&);
template <typename K, typename V, typename C>
MapTypes<K, V> TypesOf(const std::map<K, V, C>&);

// Serves both OrderedMap and std::map. Each `requires` tests at compile time which spelling of a
// method the type has; the expression in it is never run.
template <typename T>
struct MapOperations {
    using Key = typename decltype(TypesOf(std::declval<T>()))::Key;
    using Element = typename decltype(TypesOf(std::declval<T>()))::Element;

    static const T& Of(const void* map) { return *static_cast<const T*>(map); }
    static T& Of(void* map) { return *static_cast<T*>(map); }

    static size_t Size(const void* map) {
        if constexpr (requires { Of(map).Size(); })
            return Of(map).Size();
        else
            return Of(map).size();
    }
    static bool Get(lua_State* L, const void* map, int key) {
        if constexpr (requires { Of(map).Find(Key()); }) {
            // This Find answers a pointer, null for a missing key, where std::map gives an
            // iterator.
            const Element* element = Of(map).Find(ReadScript<Key>(L, key));
            if (element)
                PushScript(L, *element);
            return element != nullptr;
        } else {
            auto entry = Of(map).find(ReadScript<Key>(L, key));
            if (entry != Of(map).end())
                PushScript(L, entry->second);
            return entry != Of(map).end();
        }
    }
    // Pushes one script list with the keys in the map's own order of iteration.
    static void Keys(lua_State* L, const void* map) {
        Script::PushTable(L, Size(map));
        size_t position = 0;
        for (const auto& entry : Of(map)) {
            PushScript(L, entry.first);
            Script::SetElement(L, position++);
        }
    }
    static void Set(lua_State* L, void* map, int key, int value) {
        // Adds the key or replaces its element. The right side of an assignment is evaluated
        // first, so a value that fails to convert throws before operator[] can leave an empty
        // entry.
        Of(map)[ReadScript<Key>(L, key)] = ReadScript<Element>(L, value);
    }
    static bool Remove(lua_State* L, void* map, int key) {
        if constexpr (requires { Of(map).Remove(Key()); })
            return Of(map).Remove(ReadScript<Key>(L, key));
        else
            return Of(map).erase(ReadScript<Key>(L, key)) > 0;
    }
    static void Clear(void* map) {
        if constexpr (requires { Of(map).Clear(); })
            Of(map).Clear();
        else
            Of(map).clear();
    }

    // The null stands for add, since a map has no place for an element without a key.
    static constexpr ScriptCollection s_Collection{&Size, &Get, &Keys, &Set, nullptr, &Remove, &Clear};
};

// Null means that T is no collection.
template <typename T>
constexpr const ScriptCollection* CollectionFor() {
    if constexpr (Elements<T>::IS_LIST)
        return &ListOperations<T>::s_Collection;
    else if constexpr (Elements<T>::IS_MAP)
        return &MapOperations<T>::s_Collection;
    else
        return nullptr;
}

} // namespace client::detail
