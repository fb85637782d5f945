#pragma once

#include "core/pooled_obj.h"

#include <memory>
#include <utility>
#include <vector>

namespace client {

// The objects of one type: those handed out and those free, oldest free first.
class RecycleListBase {
public:
    virtual ~RecycleListBase() = default;

protected:
    bool HasFree() const { return m_FirstFree != nullptr; }
    PooledObj* TakeFree();
    PooledObj* Adopt(std::unique_ptr<PooledObj> item);
    void AddFree(PooledObj* item);

private:
    friend class ClassObjectPool;

    std::vector<std::unique_ptr<PooledObj>> m_Items; // by id - 1: ids are given in order and never reused
    PooledObj* m_FirstFree = nullptr;
    PooledObj* m_LastFree = nullptr;
};

template <typename T>
class RecycleList : public RecycleListBase {
public:
    T* GetNewItem() {
        if (!HasFree())
            AddFree(Adopt(std::make_unique<T>()));
        return static_cast<T*>(TakeFree());
    }

    void AllocNewItems(int32_t count) {
        for (int32_t i = 0; i < count; ++i) {
            PooledObj* item = Adopt(std::make_unique<T>());
            item->Alloc();
            AddFree(item);
        }
    }
};

class ClassObjectPool {
public:
    ~ClassObjectPool() { CleanUp(); }

    template <typename T>
    T* GetNewItem() {
        return List<T>()->GetNewItem();
    }

    template <typename T>
    void AllocNewItems(int32_t count) {
        List<T>()->AllocNewItems(count);
    }

    void Release(PooledObj* item);
    void HoldReleased(bool isHolding);
    void ReuseReleased();
    void CleanUp();

private:
    struct Entry {
        std::unique_ptr<RecycleListBase> list;
        void** slot;
    };

    // Every type has a slot of its own that points to its list, so that finding it costs one read.
    template <typename T>
    RecycleList<T>* List() {
        static void* s_Slot = nullptr;
        if (!s_Slot) {
            auto list = std::make_unique<RecycleList<T>>();
            s_Slot = list.get();
            m_recycleListDic.push_back({std::move(list), &s_Slot});
        }
        return static_cast<RecycleList<T>*>(s_Slot);
    }

    std::vector<Entry> m_recycleListDic;
    std::vector<std::unique_ptr<PooledObj>> m_Strays; // handed out when their list was forgotten
    std::vector<PooledObj*> m_Held;
    bool m_IsHolding = false;
};

class PooledTool {
public:
    template <typename T>
    static T* Create() {
        T* item = Pool().GetNewItem<T>();
        item->Alloc();
        return item;
    }
    static void Release(PooledObj* item) {
        if (item)
            item->Release();
    }
    // Clears the pointer, too: first, since the release may call back.
    template <typename T>
    static void Drop(T*& item) {
        Release(std::exchange(item, nullptr));
    }
    template <typename T>
    static void PreCreate(int32_t count) {
        Pool().AllocNewItems<T>(count);
    }

    // A battle walks over objects that are released under it. While it holds them, none is handed out again
    // before the next ReuseReleased.
    static void HoldReleased(bool isHolding) { Pool().HoldReleased(isHolding); }
    static void ReuseReleased() { Pool().ReuseReleased(); }

    // Forgets every type with its free objects and its ids. What is still handed out stays with its users,
    // who may release it later; it is never handed out again.
    static void CleanUpAll() { Pool().CleanUp(); }

private:
    friend class PooledObj;
    // Never destroyed: managers may release their objects as late as when the process ends.
    static ClassObjectPool& Pool() {
        static ClassObjectPool* s_Pool = new ClassObjectPool;
        return *s_Pool;
    }
};

} // namespace client
