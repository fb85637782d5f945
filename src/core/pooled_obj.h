#pragma once

#include "core/ref.h"

#include <cstdint>

namespace client {

class RecycleListBase;

// Base of the battle's many short-lived objects. PooledTool hands them out, and Release gives them back.
class PooledObj : public Referable {
public:
    // Readies the object for a new life.
    virtual void Alloc() {}
    // Ends this life: from here on every reference to the object reads as none. A second call has no effect.
    void Release();

    int32_t Id() const { return m_Id; } // unique within the type; a battle object's own id is another thing
    bool IsValid() const { return m_Life != Life::NONE; }

protected:
    // Lets go of what the object holds, once in each life. A subclass calls its base's last.
    virtual void OnRelease() {}

private:
    friend class RecycleListBase;
    friend class ClassObjectPool;
    enum class Life : uint8_t { NONE, IN_USE, ENDING };

    int32_t m_Id = 0;
    Life m_Life = Life::NONE;
    RecycleListBase* m_List = nullptr; // none once the pool was cleaned up
    PooledObj* m_Next = nullptr;       // on the free list
};

// A pooled class whose every life starts with a new State. The class sees the State's members as its own:
//
//     struct SkillState {
//         int32_t m_Charge = 0;
//         std::vector<int32_t> m_Targets;
//     };
//     class Skill : public Pooled<SkillState> {};
//     class ChargedSkill : public Pooled<ChargedSkillState, Skill> {};
//
// What outlives a release is a member of the class itself.
template <typename State, typename Base = PooledObj>
class Pooled : public Base, protected State {
public:
    void Alloc() override {
        Base::Alloc();
        static const State s_New{};
        static_cast<State&>(*this) = s_New; // a copy, so that lists keep their room
    }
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
