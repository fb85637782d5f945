/*
 * Turns the loss of an NPC's hit points into objects on the map. DropFromNpc expects the hit to be
 * applied already and gets the hit points from before it. It first rolls the death list and the
 * damage list into one total, so that equal items are added up, and then creates the objects type
 * by type. As creating an object draws a guid and an id, the order of these passes is part of the
 * battle's result.
 */
#include "battle/flow/npc_drops.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/drop_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "core/log_util.h"
#include "event/event_define.h"

namespace client {

namespace {

// A tag names the drop list that the battle has for it now.
int32_t DropListOf(const Obj_Npc& npc, int32_t tag, int32_t dropListId, std::string_view kind) {
    // Tag 0 means that the row names its list directly. If a tag has no list, the -1 is logged and
    // still returned; Roll passes over it, so nothing drops.
    if (tag == 0)
        return dropListId;
    dropListId = CombatManager::Instance().GetDropListIdByTag(tag);
    if (dropListId == -1)
        LogUtil::ErrorLog("npc obj id {0} base attr id {1} get {2} tag {3} drop list error", npc.ObjID(),
                          npc.BaseAttrID(), kind, tag);
    return dropListId;
}

void Roll(int32_t dropListId, DropTotal& total) {
    if (dropListId == -1)
        return;
    Scratch<DropResultList> results;
    DropManager::Instance().GetDropResultByDropListId(dropListId, *results);
    DropManager::MergeResult(*results, total);
}

// How many steps the hit points fell past, counted from the top. One that they stood on already doesn't
// count.
int32_t CountSteps(MyFactor step, MyFactor last, MyFactor current) {
    // With a step of 0.25 the thresholds are 0.75, 0.5, 0.25 and 0. A fall from 0.8 to 0.4 passes
    // 0.75 and 0.5 and gives 2. Zero is a threshold too when the steps hit it exactly, so the last
    // blow can count one there. The step must be above 0, or the loop would not end; DropFromNpc
    // checks that.
    int32_t count = 0;
    for (MyFactor threshold = MyFactor::one - step; threshold >= 0; threshold -= step)
        count += last > threshold && current <= threshold;
    return count;
}

// Calls the function with each id of that type and its number.
template <typename Function>
void ForEachOf(DropItemType type, const DropTotal& total, const Function& function) {
    if (const auto* items = total.Find(static_cast<int32_t>(type)))
        for (const auto& [itemId, count] : *items)
            function(itemId, count);
}

void CreateItems(const Obj_Npc& npc, int32_t itemId, int32_t count) {
    for (int32_t i = 0; i < count; ++i)
        CombatUtil::CreateResource(itemId, npc.ObjID(), npc.Position().x, npc.Position().z,
                                   npc.DropItemMinDistance(), npc.DropItemMaxDistance());
}

void CreateWeapons(const Obj_Npc& npc, int32_t itemId, int32_t count) {
    // Positions are in thousandths, and this call wants world units, so 2500 becomes 2.5.
    // CreateResource takes the thousandths as they are.
    for (int32_t i = 0; i < count; ++i)
        CombatUtil::CreateTalentCardItem(itemId, MyFactor(npc.Position().x, 1000),
                                         MyFactor(npc.Position().z, 1000), npc.GetForceType(),
                                         npc.GetTeamType(), npc.ObjID(), -1, 0);
}

} // namespace

void DropFromNpc(const Obj_Npc& objNpc, int32_t nLastHp, const Obj_Tribe* attacker) {
    const Tab_ObjNpcBaseAttr* row = objNpc.Row();
    if (!row)
        return;
    DropTotal total;
    // Death and damage are separate sources: a killing hit rolls the death list and also the
    // damage list for each step it passed.
    if (objNpc.CurHp() == 0)
        Roll(DropListOf(objNpc, row->DeadDropTag, row->DeadDropListId, "dead"), total);
    const MyFactor step(row->DamageEventPercent);
    if (step > 0) {
        const int32_t count =
            CountSteps(step, MyFactor(nLastHp, objNpc.MaxHp()), MyFactor(objNpc.CurHp(), objNpc.MaxHp()));
        const int32_t dropListId =
            DropListOf(objNpc, row->DamageEventDropTag, row->DamageEventDropListId, "damage");
        // Each step is a roll of its own on the same list.
        for (int32_t i = 0; i < count; ++i)
            Roll(dropListId, total);
    }

    // Without an attacker the bonus is 0, and no gain is reported below.
    const int32_t bonus = attacker ? attacker->ObjAttrLogic()->GetTotal(AttrType::PLUNDERGAINCOUNT) : 0;
    // The bonus is added once for each item id, not for each piece: with a bonus of 2, counts of 3
    // and 1 become 5 and 3. A resource that was not rolled gets none. Tech cards and weapons keep
    // their rolled counts.
    ForEachOf(DropItemType::DIT_RESOURCE, total, [&](int32_t itemId, int32_t count) {
        CreateItems(objNpc, itemId, count + bonus);
        if (attacker)
            CCEventDefine::CombatAddPlunderGainCount.Dispatch(attacker->Guid(), bonus);
    });
    ForEachOf(DropItemType::DIT_TECH_CARD, total,
              [&](int32_t itemId, int32_t count) { CreateItems(objNpc, itemId, count); });
    ForEachOf(DropItemType::DIT_WEAPON, total,
              [&](int32_t itemId, int32_t count) { CreateWeapons(objNpc, itemId, count); });
}

} // namespace client
