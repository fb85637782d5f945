#pragma once

#include "core/log_util.h"
#include "core/ombrevin/log_system.h"

#include <list>
#include <memory_resource>
#include <unordered_map>

namespace client::Ombrevin {

// A map whose values also form a list, oldest first. Removing an entry leaves a walk over the others intact.
template <typename TKey, typename TValue>
class LinkedListDictionary {
public:
    using Iterator = typename std::pmr::list<TValue>::iterator;

    bool Contains(const TKey& id) const { return m_LinkNodeDictionary.contains(id); }
    size_t Size() const { return m_Objects.size(); }

    // The key must be absent: otherwise an error is logged and the first value stays.
    void AddLast(const TKey& id, TValue obj) {
        if (Contains(id)) {
            LogSystem::Error("LinkedListDictionary.AddLast throw Exception:{0}\n{1}\n Add id:{2}",
                             "the key is present already", LogUtil::CallStack(), id);
            return;
        }
        m_LinkNodeDictionary.emplace(id, m_Objects.insert(m_Objects.end(), std::move(obj)));
    }

    void Remove(const TKey& id) {
        auto found = m_LinkNodeDictionary.find(id);
        if (found == m_LinkNodeDictionary.end())
            return;
        m_Objects.erase(found->second);
        m_LinkNodeDictionary.erase(found);
    }

    void Clear() {
        m_LinkNodeDictionary.clear();
        m_Objects.clear();
    }

    // A default value when the key is absent.
    TValue operator[](const TKey& id) const {
        auto found = m_LinkNodeDictionary.find(id);
        return found == m_LinkNodeDictionary.end() ? TValue() : *found->second;
    }

    Iterator begin() { return m_Objects.begin(); }
    Iterator end() { return m_Objects.end(); }

private:
    std::pmr::unsynchronized_pool_resource m_Memory; // for entries that come and go all the time
    std::pmr::unordered_map<TKey, Iterator> m_LinkNodeDictionary{&m_Memory};
    std::pmr::list<TValue> m_Objects{&m_Memory};
};

} // namespace client::Ombrevin
