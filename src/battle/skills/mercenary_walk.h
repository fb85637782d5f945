#pragma once

#include "battle/battle_types.h"
#include "battle/scratch.h"

#include <cstdint>

namespace client {

// A tribe's mercenaries in their order, those that pass the test when their turn comes. What is done to one
// may change the band.
//
//     for (Obj_Mercenary* mercenary : FollowingMercenaries(tribe))
class MercenaryWalk {
public:
    using Test = bool (Obj_Mercenary::*)() const;
    explicit MercenaryWalk(const Obj_Tribe& tribe, Test test = nullptr);

    class Iterator {
    public:
        explicit Iterator(const MercenaryWalk& walk) : m_Walk(walk) { ++*this; }
        Obj_Mercenary* operator*() const { return m_Mercenary; }
        Iterator& operator++();
        bool operator==(std::nullptr_t) const { return !m_Mercenary; }

    private:
        const MercenaryWalk& m_Walk;
        size_t m_Next = 0;
        Obj_Mercenary* m_Mercenary = nullptr;
    };
    Iterator begin() const { return Iterator(*this); }
    std::nullptr_t end() const { return nullptr; }

private:
    Scratch<std::vector<int32_t>> m_Ids;
    Test m_Test;
};

// Those that may be aimed at.
class TargetMercenaries : public MercenaryWalk {
public:
    explicit TargetMercenaries(const Obj_Tribe& tribe);
};

// Those that follow their tribe and use no skill of their own.
class FollowingMercenaries : public MercenaryWalk {
public:
    explicit FollowingMercenaries(const Obj_Tribe& tribe);
};

} // namespace client
