#pragma once

#include <deque>
#include <memory>
#include <vector>

namespace client::Ombrevin {

template <typename T>
class ObjectPool;

template <typename T>
class IPoolAllocatedObject {
public:
    virtual void InitPool(ObjectPool<T>* pool) = 0;
    virtual T* Downcast() = 0;

protected:
    ~IPoolAllocatedObject() = default;
};

// Recycles small records of the network layer and of the resource cache, oldest first. Users that share one
// between threads take turns by a lock of their own.
template <typename T>
class ObjectPool {
public:
    T* Alloc() {
        if (!m_UnusedObjects.empty()) {
            T* item = m_UnusedObjects.front();
            m_UnusedObjects.pop_front();
            return item;
        }
        m_Items.push_back(std::make_unique<T>());
        m_Items.back()->InitPool(this);
        return m_Items.back().get();
    }

    void Recycle(IPoolAllocatedObject<T>* t) {
        if (t)
            m_UnusedObjects.push_back(t->Downcast());
    }

    void Clear() {
        for (T* unused : m_UnusedObjects)
            std::erase_if(m_Items, [unused](const auto& item) { return item.get() == unused; });
        m_UnusedObjects.clear();
    }

private:
    std::deque<T*> m_UnusedObjects;
    std::vector<std::unique_ptr<T>> m_Items;
};

} // namespace client::Ombrevin
