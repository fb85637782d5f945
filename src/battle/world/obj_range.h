#pragma once

#include "battle/objects/obj.h"
#include "battle/objects/obj_kinds.h"
#include "battle/objects/obj_manager.h"

namespace client {

// The objects of one kind, in the order of their table and without those that were released:
//
//     for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
//
// Objects may come and go on the way.
template <typename T>
class ObjRange {
public:
    // With `isFindAddObj` also those made in this turn; then no other such range may begin before this one
    // ends.
    explicit ObjRange(bool isFindAddObj = false)
        : m_Table(ObjManager::Instance().GetObjDicByType(KINDS_OF<T>.First, isFindAddObj)) {
        static_assert(ObjType::OBJ_TRIBE == KINDS_OF<T>.First ||
                          KINDS_OF<T>.First > ObjType::OBJ_OTHER_PLAYER,
                      "these are among the tribes");
    }

    class Iterator {
    public:
        explicit Iterator(ObjDic::ConstIterator at) : m_At(at) { SkipReleased(); }
        T* operator*() const { return static_cast<T*>(m_At->second); }
        Iterator& operator++() {
            ++m_At;
            SkipReleased();
            return *this;
        }
        bool operator==(std::nullptr_t) const { return IsAtEnd(); }

    private:
        bool IsAtEnd() const { return m_At == Nothing().end(); }
        void SkipReleased() {
            while (!IsAtEnd() && !m_At->second->IsValid())
                ++m_At;
        }
        ObjDic::ConstIterator m_At;
    };
    Iterator begin() const { return Iterator((m_Table ? *m_Table : Nothing()).begin()); }
    std::nullptr_t end() const { return nullptr; }

private:
    static const ObjDic& Nothing() {
        static const ObjDic s_Nothing;
        return s_Nothing;
    }

    const ObjDic* m_Table;
};

} // namespace client
