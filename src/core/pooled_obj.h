#pragma once

#include "core/ref.h"

#include <cstdint>

namespace client {

class RecycleListBase;

// Base of the battle's many short-lived objects. A subclass resets its state in Alloc; in Release it clears
// its state, calls the base's Release and, as its very last step, hands itself back:
//
//     void Release() override {
//         ...
//         PooledObj::Release();
//         PooledTool::Release(this);
//     }
class PooledObj : public Referable {
public:
    virtual void Alloc() { m_IsValid = true; }
    virtual void Release() { m_IsValid = false; }

    int32_t Id() const { return m_Id; }
    bool IsValid() const { return m_IsValid; }

private:
    friend class RecycleListBase;
    friend class ClassObjectPool;

    int32_t m_Id = 0; // unique within the type; a battle object's own id is another thing
    bool m_IsValid = false;
    bool m_IsInUse = false;
    RecycleListBase* m_List = nullptr; // none once the pool was cleaned up
    PooledObj* m_Next = nullptr;       // on the free list
};

// The same contract for scene components, which the engine makes: Alloc runs each time one is enabled.
class PooledBehaviour {
public:
    virtual void Alloc() = 0;
    virtual void Release() = 0;

protected:
    ~PooledBehaviour() = default;
};

} // namespace client
