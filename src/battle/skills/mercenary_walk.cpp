/*
 * Walks a tribe's mercenaries by id and looks up and tests each one only when its turn comes, so a
 * loop body may change those still ahead.
 */
#include "battle/skills/mercenary_walk.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"

namespace client {

MercenaryWalk::MercenaryWalk(const Obj_Tribe& tribe, Test test)
    : m_Ids(tribe.MercenaryIDList()), m_Test(test) {}

MercenaryWalk::Iterator& MercenaryWalk::Iterator::operator++() {
    m_Mercenary = nullptr;
    while (!m_Mercenary && m_Next < m_Walk.m_Ids->size()) {
        // The index moves on before the test, so ids without a mercenary and those that fail are
        // skipped. After the last id the pointer stays null, which equals end().
        m_Mercenary = ObjManager::Instance().Find<Obj_Mercenary>((*m_Walk.m_Ids)[m_Next++]);
        if (m_Mercenary && m_Walk.m_Test && !(m_Mercenary->*m_Walk.m_Test)())
            m_Mercenary = nullptr;
    }
    return *this;
}

TargetMercenaries::TargetMercenaries(const Obj_Tribe& tribe)
    : MercenaryWalk(tribe, &Obj_Mercenary::IsOnValidCalTargetState) {}

FollowingMercenaries::FollowingMercenaries(const Obj_Tribe& tribe)
    : MercenaryWalk(tribe, &Obj_Mercenary::IsOnValidTribeCtrledState) {}

} // namespace client
