/*
 * Fills in the record of one applied impact from the character that applies it, and lends out the
 * lists of units that the hit touched. Create sets the plain ids first, since SetExerter looks up
 * the base damage by SkillId. Copies of a record share one pair of lists; the last copy to go
 * empties them and puts them back for the next user.
 */
#include "battle/skills/impact/impact_info.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/tab_skill_sum.h"
#include "config/tables/table_manager.h"

#include <charconv>

namespace client {

namespace {

// Never destroyed: pooled impacts give theirs back when the program ends.
std::vector<TouchedUnits::Lists*>& FreeLists() {
    static auto& s_Free = *new std::vector<TouchedUnits::Lists*>;
    return s_Free;
}

} // namespace

TouchedUnits::TouchedUnits() {
    std::vector<Lists*>& free = FreeLists();
    if (free.empty())
        free.push_back(new Lists);
    m_Lists = free.back();
    free.pop_back();
    m_Lists->userCount = 1;
}

TouchedUnits::~TouchedUnits() {
    // A plain count without a lock, so all copies have to live on one thread.
    if (--m_Lists->userCount > 0)
        return;
    m_Lists->mercenaries.clear();
    m_Lists->npcs.clear();
    FreeLists().push_back(m_Lists);
}

ImpactInfo ImpactInfo::Create(int32_t impactId, const Obj_Character* exertObj, int32_t skillId,
                              int32_t talentCardId, int32_t remainTime, bool bCanReflectDamage) {
    ImpactInfo info;
    info.ImpactId = impactId;
    info.RemainTime = remainTime;
    info.SkillId = skillId;
    info.TalentCardId = talentCardId;
    info.CanReflectDamage = bCanReflectDamage;
    if (exertObj)
        info.SetExerter(*exertObj);
    return info;
}

void ImpactInfo::SetExerter(const Obj_Character& exertObj) {
    ExertObjType = exertObj.GetObjType();
    ExertObjId = exertObj.ObjID();
    // An exerter without an owner counts as its own: owner -1 and id 57 give 57.
    ExertObjOwnerId = exertObj.OwnerObjID() >= 1 ? exertObj.OwnerObjID() : exertObj.ObjID();
    ExertObjOwnerTribeId = ObjCast<Obj_Tribe>(&exertObj) ? exertObj.ObjID() : exertObj.OwnerTribeObjID();
    SenderFaceDir = exertObj.Forward();
    ExertObjPos = exertObj.Position();

    const auto* summoned = ObjCast<Obj_Summoned>(&exertObj);
    if (!summoned)
        return;
    if (const Tab_SkillSum* skill = TableManager::GetSkillSumByID(SkillId, 0))
        BaseDamage = MyFactor(static_cast<float>(skill->BaseDamage));
    if (summoned->DamageRedoubleRate() > 0)
        DamageRedoubleRate = summoned->DamageRedoubleRate();
    // A Name that does not start with a number leaves ExertObjNameId at -1, as from_chars then
    // writes nothing.
    if (const Tab_ObjSumBaseAttr* row = TableManager::GetObjSumBaseAttrByID(summoned->BaseAttrID(), 0))
        std::from_chars(row->Name.data(), row->Name.data() + row->Name.size(), ExertObjNameId);
}

} // namespace client
