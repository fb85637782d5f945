// The summoned objects that a character carries.
#include "battle/objects/obj_character.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"

#include <algorithm>

namespace client {

namespace {

// DEFAULT is a wildcard only as the wanted slot. An entry filed under DEFAULT itself is matched by
// a DEFAULT request and by no other.
bool Matches(SummonSlotType slot, SummonSlotType wanted) {
    return wanted == SummonSlotType::DEFAULT || slot == wanted;
}

// The slots keep ids, not pointers, so an object that is gone or no longer valid comes back as
// null and each caller has to check.
Obj_Summoned* Find(int32_t objId) {
    return ObjManager::Instance().Find<Obj_Summoned>(objId);
}

// Whether the object stays with its owner after this use.
bool CountUse(Obj_Summoned& summoned) {
    // With a maximum of 3 and a count of 0, the first two uses give 1 and 2 and the object stays;
    // the third gives 3, which is not below 3, so it goes. A maximum of -1 never runs out, though
    // the count still rises.
    const int32_t count = summoned.CurUseCount() + 1;
    summoned.SetCurUseCount(count);
    return summoned.MaxUseCount() == -1 || count < summoned.MaxUseCount();
}

void LetGo(Obj_Summoned& summoned, bool bRemoveObj, UnsummonType uType, bool isDrop) {
    summoned.EnableCollision();
    // Cleared before any release below, so a nested RemoveSummonedObj sees the object as unbound
    // and does not let it go twice.
    summoned.SetIsOnBind(false);
    if (!bRemoveObj)
        return;
    // Without DropRelease the object decides by uType how to end its bond; with it, a drop breaks
    // the skill being prepared and anything else releases the object outright.
    if (!summoned.DropRelease())
        summoned.ReleaseBind(uType);
    else if (isDrop)
        summoned.BreakSkillPrepare();
    else
        summoned.Release();
}

} // namespace

void Obj_Character::AddSummonedObj(SummonSlotType slot, int32_t objId) {
    SetIsOnSummoned(true);
    m_SummonObjIdSlotDic[slot].push_back(objId);
}

void Obj_Character::RemoveSummonedObj(bool bRemoveObj, UnsummonType uType, SummonSlotType slot, bool isDrop) {
    for (auto& [key, objIds] : m_SummonObjIdSlotDic) {
        if (!Matches(key, slot))
            continue;
        // Letting one go may call back and take out others, so each step looks at the list anew.
        for (size_t i = objIds.size(); i-- > 0;) {
            // If letting go of index 2 empties a list of three, indexes 1 and 0 are skipped here
            // instead of being read past the end.
            if (i >= objIds.size())
                continue;
            Obj_Summoned* summoned = Find(objIds[i]);
            const bool isBound = summoned && summoned->IsOnBind();
            // The order of the tests matters, because CountUse changes the count: only a bound
            // object under UT_SKILL_ACTIVATE spends a use. Ids that are gone or unbound fall
            // through and are just erased.
            if (isBound && uType == UnsummonType::UT_SKILL_ACTIVATE && CountUse(*summoned))
                continue;
            // Erased before LetGo, so that a callback no longer finds this id in the list.
            objIds.erase(objIds.begin() + static_cast<ptrdiff_t>(i));
            if (isBound)
                LetGo(*summoned, bRemoveObj, uType, isDrop);
        }
    }
    // Looks at all slots, not only the wanted one: the flag stays on while another slot still
    // holds an id.
    SetIsOnSummoned(std::any_of(m_SummonObjIdSlotDic.begin(), m_SummonObjIdSlotDic.end(),
                                [](const auto& entry) { return !entry.second.empty(); }));
}

void Obj_Character::RemoveAllSummonedObj() {
    RemoveSummonedObj(true, UnsummonType::UT_NONE, SummonSlotType::DEFAULT, true);
}

void Obj_Character::RemoveSummonedObjBySlotType(SummonSlotType slot) {
    if (slot == SummonSlotType::DEFAULT)
        for (auto& [key, objIds] : m_SummonObjIdSlotDic)
            m_SummonObjIdSlotDic.Remove(SummonSlotType(key));
    else
        m_SummonObjIdSlotDic.Remove(slot);
}

// The result is one shared member list that the next call clears and refills, so copy it to keep
// it across calls.
const std::vector<Obj_Summoned*>& Obj_Character::GetSummonedObjList(SummonSlotType slot) {
    m_ObjSummonedList.clear();
    for (const auto& [key, objIds] : m_SummonObjIdSlotDic) {
        if (!Matches(key, slot))
            continue;
        for (int32_t objId : objIds)
            if (Obj_Summoned* summoned = Find(objId))
                m_ObjSummonedList.push_back(summoned);
    }
    return m_ObjSummonedList;
}

// Needs an owner tribe, and then one object that is both summoned and bound; either state alone is
// not enough.
bool Obj_Character::IsSummonObjOnSummoned() const {
    if (!GetOwnerTribeObj())
        return false;
    for (const auto& [key, objIds] : m_SummonObjIdSlotDic)
        for (int32_t objId : objIds)
            if (const Obj_Summoned* summoned = Find(objId);
                summoned && summoned->IsOnSummoned() && summoned->IsOnBind())
                return true;
    return false;
}

void Obj_Character::UpdateSumListPosition() {
    for (const auto& [key, objIds] : m_SummonObjIdSlotDic)
        for (int32_t objId : objIds)
            if (Obj_Summoned* summoned = Find(objId))
                summoned->UpdateBindPosition();
}

} // namespace client
