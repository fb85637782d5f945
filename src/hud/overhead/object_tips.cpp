/*
 * Keeps one tip over each altar and each weapon lying in the scene, in two maps by object id. Add
 * events and AddPresent both go through Add, which copies the hidden original and binds it to its
 * owner. The two update methods look the owners up again and show, hide or refresh their tips,
 * passing on the caller's WordsRoom. Apart from that, battle tip events open the details of one
 * tip at a time.
 */
#include "hud/overhead/object_tips.h"

#include "battle/objects/obj_manager.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "core/profiler_helper.h"
#include "hud/shown_place.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ObjectTips, m_AltarRes, m_TalentCardItemRes)

void ObjectTips::Awake() {
    m_AltarRes->SetActive(false);
    m_TalentCardItemRes->SetActive(false);
    Listen();
}

void ObjectTips::Listen() {
    using Tips = ObjectTips;
    m_Listening.To<&Tips::OnAddAltarInfo>(CCEventDefine::UI_AddAltarInfo, this);
    m_Listening.To<&Tips::OnRemoveAltarInfo>(CCEventDefine::UI_RemoveAltarInfo, this);
    m_Listening.To<&Tips::OnAddWeaponInfo>(CCEventDefine::UI_AddWeaponInfo, this);
    m_Listening.To<&Tips::OnRemoveWeaponInfo>(CCEventDefine::UI_RemoveWeaponInfo, this);
    m_Listening.To<&Tips::ShowBattleTip>(CCEventDefine::UI_ShowBattleTip, this);
    m_Listening.To<&Tips::CloseBattleTip>(CCEventDefine::UI_CloseBattleTip, this);
    m_Listening.To<&Tips::CloseBattleTip>(CCEventDefine::UI_MainPlayerDie, this);
}

// Those of the battle's first turn may still wait to be taken in.
void ObjectTips::AddPresent() {
    for (Obj_Altar* altar : ObjRange<Obj_Altar>(true))
        Add(m_Altars, m_AltarRes, altar);
    for (Obj_TalentCardItem* weapon : ObjRange<Obj_TalentCardItem>(true))
        Add(m_Weapons, m_TalentCardItemRes, weapon);
}

void ObjectTips::Add(Tips& tips, Node* original, Obj_Openable* owner) {
    // An object can be reported both by AddPresent and by its own event; the second report ends
    // here, so it doesn't get two tips.
    if (owner == nullptr || tips.contains(owner->ObjID()))
        return;
    Node* copy = Node::Copy(original, GetNode());
    copy->WakeHidden();
    if (auto* tip = copy->GetComponent<SceneTipItemInfo>()) {
        // Virtual, so a weapon's tip can prepare its own parts while this code knows only the base
        // class.
        tip->Init(*owner);
        tips[owner->ObjID()] = tip;
    }
}

void ObjectTips::OnAddAltarInfo(Ref<Obj_Altar> altar) {
    Add(m_Altars, m_AltarRes, altar);
}

void ObjectTips::OnAddWeaponInfo(Ref<Obj_TalentCardItem> weapon) {
    Add(m_Weapons, m_TalentCardItemRes, weapon);
}

void ObjectTips::Remove(Tips& tips, int32_t objId) {
    const auto found = tips.find(objId);
    if (found == tips.end())
        return;
    // The tip may be gone before its entry; the entry is erased in either case.
    if (found->second)
        found->second->GetNode()->Destroy();
    tips.erase(found);
}

void ObjectTips::Follow(SceneTipItemInfo& tip, const Obj_Openable* owner, WordsRoom& room) {
    // An owner that can't be found only hides its tip, which waits for the remove event. This also
    // rules out null before the owner is asked about its progress.
    const bool isSeen = owner != nullptr && CanViewInScene(*owner);
    const bool isShown = isSeen && owner->CanShowOpenProgress();
    SetShown(*tip.GetNode(), isShown);
    if (isShown)
        tip.UpdateUI(room);
}

void ObjectTips::UpdateForAltar(WordsRoom& room) {
    for (const auto& [id, tip] : m_Altars) {
        // Altars left over when the frame's time is up keep their last state. Weapons are updated
        // without this limit.
        if (ProfilerHelper::IsElapsedTimeOverLimit())
            return;
        Follow(*tip, ObjManager::Instance().Find<Obj_Altar>(id), room);
    }
}

void ObjectTips::UpdateTalentCardItem(WordsRoom& room) {
    for (const auto& [id, tip] : m_Weapons)
        Follow(*tip, ObjManager::Instance().Find<Obj_TalentCardItem>(id), room);
}

SceneTipItemInfo* ObjectTips::Find(BattleTipType type, int32_t objId) const {
    // Other types have no tip here. ShowBattleTip then closes the last details and opens none.
    if (type != BattleTipType::BTT_ALTAR && type != BattleTipType::BIT_WEAPON)
        return nullptr;
    const Tips& tips = type == BattleTipType::BTT_ALTAR ? m_Altars : m_Weapons;
    const auto found = tips.find(objId);
    return found != tips.end() ? found->second.Get() : nullptr;
}

void ObjectTips::ShowBattleTip(Events::BattleTip tip) {
    // Comes before m_LastTip changes, or the earlier details would stay open with nothing left
    // pointing to them.
    CloseBattleTip();
    m_LastTip = Find(tip.Type, tip.ObjId);
    // Values that the event leaves out count as 0 or false. With only More1 = 1 and More4 = 5,
    // canOpen is true, requireCount is 5 and the other two flags are false.
    if (m_LastTip)
        m_LastTip->ShowTip({tip.Param, tip.More1.value_or(0) != 0, tip.More2.value_or(0) != 0,
                            tip.More3.value_or(0) != 0, tip.More4.value_or(0)});
}

void ObjectTips::CloseBattleTip() {
    // m_LastTip stays set afterwards, so the same tip can be told to close more than once, for
    // example when the player dies after its details were closed.
    if (m_LastTip)
        m_LastTip->CloseTip();
}

} // namespace client
