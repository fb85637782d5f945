#pragma once

#include "battle/battle_types.h"
#include "battle/state.h"
#include "core/define/obj_type.h"
#include "core/enum_members.h"

#include <utility>
#include <vector>

namespace client {

// Which formula counts the damage.
CLIENT_ENUM(ImpactDamageType, MELEE_DAMAGE = 0, NOT_MELEE_DAMAGE = 1);

// The units that a hit touched: one record for all copies. Records are used again, with the room they have.
class TouchedUnits {
public:
    struct Lists {
        std::vector<int32_t> mercenaries, npcs;
        int32_t userCount = 0; // no part of the state
    };

    TouchedUnits();
    TouchedUnits(const TouchedUnits& other) : m_Lists(other.m_Lists) { ++m_Lists->userCount; }
    TouchedUnits& operator=(TouchedUnits other) {
        std::swap(m_Lists, other.m_Lists);
        return *this;
    }
    ~TouchedUnits();
    Lists* operator->() { return m_Lists; }
    const Lists* operator->() const { return m_Lists; }

    STATE_MEMBERS_BUT_SOME(m_Lists->mercenaries, m_Lists->npcs)

private:
    Lists* m_Lists;
};

// One application of an impact: which, and who applies it by what. Ids are -1 for none. The lists of units
// that the hit touched belong to all copies: who applies the impact may fill them afterwards.
struct ImpactInfo {
    int32_t ImpactId = -1;
    ObjType ExertObjType = ObjType::INVALID; // as this client knows the exerter, so no part of the state
    int32_t ExertObjId = -1;
    int32_t ExertObjOwnerId = -1;
    int32_t ExertObjOwnerTribeId = -1;
    int32_t RemainTime = 0; // milliseconds that a running impact gains, where its row allows that
    int32_t SkillId = -1;
    int32_t TalentCardId = -1;
    bool CanReflectDamage = true;
    ImpactDamageType DamageType = ImpactDamageType::NOT_MELEE_DAMAGE;
    MyFactor BaseDamage = MyFactor::zero;
    MyFactor DamageRedoubleRate = MyFactor::zero; // comes on top of the whole
    MyInt3 SenderFaceDir;
    MyInt3 ExertObjPos;
    int32_t ExertObjNameId = -1;

    STATE_MEMBERS_BUT_SOME(ImpactId, ExertObjId, ExertObjOwnerId, ExertObjOwnerTribeId, RemainTime, SkillId,
                           TalentCardId, CanReflectDamage, DamageType, BaseDamage, DamageRedoubleRate,
                           SenderFaceDir, ExertObjPos, ExertObjNameId, m_Touched)

    static ImpactInfo Create(int32_t impactId, const Obj_Character* exertObj, int32_t skillId,
                             int32_t talentCardId, int32_t remainTime, bool bCanReflectDamage);

    std::vector<int32_t>& MercenryIdList() { return m_Touched->mercenaries; }
    const std::vector<int32_t>& MercenryIdList() const { return m_Touched->mercenaries; }
    std::vector<int32_t>& NpcIdList() { return m_Touched->npcs; }
    const std::vector<int32_t>& NpcIdList() const { return m_Touched->npcs; }

private:
    void SetExerter(const Obj_Character& exertObj);

    TouchedUnits m_Touched;
};

} // namespace client
