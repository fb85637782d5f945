// Items, the camp, and friends' graves.
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/pick_item_logic.h"
#include "battle/world/collision_manager.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_campsite_config.h"
#include "config/tables/tab_campsite_res_consume.h"
#include "config/tables/table_manager.h"
#include "core/collision/quad_tree.h"
#include "core/log_util.h"
#include "core/math/utils_geometry.h"

namespace client {

// Handles a tribe's dealings with things on the field: carried resources, the magnet that draws
// items, the camp, and the grave of a friend being healed. Resource changes go through
// PickSceneItem, and spending the camp's recover resource also refreshes the camp effect. The
// camp's state lives in m_objCampsiteLogic, and its offers are paid from the same resources.
// Healing keeps the grave's id, place and radius as copies until TickHealFriend finds the grave
// gone or CleanHealInfo is called.
void Obj_Tribe::ChangeSceneItemResNum(int32_t nResId, int32_t nChangeNum, ChangeSceneItemSource source) {
    PickSceneItem(nResId, nChangeNum, source);
    if (nChangeNum < 0 && nResId == GlobalConfig::CampsiteRecoverResId() && IsOnCampsite())
        m_objCampsiteLogic->PlayCampsiteEffect(IsCampsiteRecoverResEnough());
}

void Obj_Tribe::ChangeSceneItemResNum(const OrderedMap<int32_t, int32_t>& changeDic,
                                      ChangeSceneItemSource source) {
    for (const auto& [resId, changeNum] : changeDic)
        ChangeSceneItemResNum(resId, changeNum, source);
}

int32_t Obj_Tribe::GetSceneItemResNumById(int32_t resId) const {
    return m_objPickItemLogic ? m_objPickItemLogic->GetSceneItemNumById(resId) : 0;
}

void Obj_Tribe::AddMeatLimit(int32_t addValue, AttrDataType dataType) {
    AddAttrValue(AttrType::MEATLIMIT, addValue, dataType, true);
}

void Obj_Tribe::CutMeatLimit(int32_t cutValue, AttrDataType dataType) {
    AddAttrValue(AttrType::MEATLIMIT, -cutValue, dataType, true);
}

void Obj_Tribe::TickMagnetLogic() {
    QuadTree* items = CollisionManager::Instance().SceneItemKdTree();
    MyCollisionShape* shape = GetCollisionShape();
    // The query only finds candidates; MagnetCallBack measures each one again with the item's own
    // radius.
    if (items && shape)
        items->Query(shape->WorldPos(), m_MagnetRange,
                     QuadTreeQueryCallback::Of<&Obj_Tribe::MagnetCallBack>(this), shape);
}

// The first tribe that reaches an item has it.
void Obj_Tribe::MagnetCallBack(ICollisionObject* objA, ICollisionObject* objB) {
    const auto* own = static_cast<MyCollisionShape*>(objA);
    const auto* found = static_cast<MyCollisionShape*>(objB);
    Obj_SceneItem* item = ObjManager::Instance().Find<Obj_SceneItem>(found->ObjId());
    // Any id but -1 means that a tribe has the item already.
    if (!item || item->MagnetObjId() != -1)
        return;
    // Measured to the item's edge: a range of 3 and a radius of 0.5 reach 3.5, the border
    // included.
    const MyFactor distance = Utils::GetHorizontalDistance(own->WorldPos(), found->WorldPos());
    if (distance <= m_MagnetRange + item->Radius())
        item->SetMagnetObjId(m_ObjID);
}

bool Obj_Tribe::IsOnCampsite() const {
    return m_objCampsiteLogic && m_objCampsiteLogic->IsOnCampsite();
}

// False also when there is no camp logic, so a false answer doesn't mean that a camp is up.
bool Obj_Tribe::IsCampsiteIdle() const {
    return m_objCampsiteLogic && m_objCampsiteLogic->IsIdle();
}

bool Obj_Tribe::IsCampsiteDestroy() const {
    return m_objCampsiteLogic && m_objCampsiteLogic->IsDestroy();
}

bool Obj_Tribe::IsCampsiteRecoverResEnough() const {
    return GetSceneItemResNumById(GlobalConfig::CampsiteRecoverResId()) >=
           GlobalConfig::CampsiteRecoverResNum();
}

// Force skips only the check that operating is allowed; a disabled camp, dizziness or CanBegin can
// still refuse. Movement and skill are ended before the camp begins.
void Obj_Tribe::BeginCampsite(bool isForce) {
    if ((!isForce && !CombatUtil::IsCanOperate()) || !m_bIsEnableCampsite || m_IsDizziness ||
        !m_objCampsiteLogic || !m_objCampsiteLogic->CanBegin())
        return;
    StopMove();
    ForceBreakCurSkill(true, true);
    m_objCampsiteLogic->BeginCampsite();
}

void Obj_Tribe::EndCampsite(bool bIsCheckBreakTime, bool bIsImpactTrigger) {
    if (m_objCampsiteLogic)
        m_objCampsiteLogic->EndCampsite(bIsCheckBreakTime, bIsImpactTrigger);
}

void Obj_Tribe::DisableCampsite() {
    // Lowered first, so that nothing set off by the end of the camp can begin a new one.
    m_bIsEnableCampsite = false;
    EndCampsite(false, true);
}

void Obj_Tribe::CampsiteResConsume(CampsiteResBtnType type, int32_t tabId) {
    // Whoever asks for another row has another price in mind.
    const Tab_CampsiteResConsume* row = CampsiteLogic::OfferTo(*this, type);
    if (!row || row->Id != tabId || !IsOnCampsite() || GetSceneItemResNumById(row->ResId) < row->ConsumeCount)
        return;
    // Each branch below pays only after its own check has passed, so a full attribute costs
    // nothing. The stock was compared with the price above, so paying doesn't push it below zero.
    const auto pay = [&] {
        ChangeSceneItemResNum(row->ResId, -row->ConsumeCount, ChangeSceneItemSource::Campsite);
    };
    // A maximum of -1 means no limit. Only the present value counts: 4 of 5 has room even for an
    // AddCount of 2.
    const auto hasRoom = [&](AttrType attr) {
        const AttrValue value = GetAttrValue(attr);
        return value.Max() == -1 || value.Value() < value.Max();
    };
    if (type == CampsiteResBtnType::ADD_MEATMAX && hasRoom(AttrType::MEATLIMIT)) {
        pay();
        AddMeatLimit(row->AddCount, AttrDataType::BUFF);
    } else if (type == CampsiteResBtnType::ADD_HPMAX && hasRoom(AttrType::REDMERCOUNT)) {
        pay();
        ChangeCurRedMer(row->AddCount, true);
    } else if (type == CampsiteResBtnType::ADD_HP && !m_objAttrLogic.IsFullBlood()) {
        pay();
        // UpdateHp takes the new total, not a change: 20 extra, 300 current and 50 added make 370.
        m_objAttrLogic.UpdateHp(m_objAttrLogic.GetTotal(AttrType::ADDEXTRAHP) + m_objAttrLogic.CurHp() +
                                row->AddCount);
    }
}

void Obj_Tribe::SetHealFriendGrave(const Obj_Grave* objGrave, MyFactor fFactor) {
    if (!objGrave)
        return;
    if (fFactor > 1) {
        LogUtil::ErrorLog("heal friend factor {0} is over 1", fFactor.single());
        fFactor = MyFactor::one;
    }
    // Copies rather than the pointer, as the grave can vanish while the tribe heals. A radius of 5
    // with factor 0.8 gives 4.
    m_nHealFriendGraveObjId = objGrave->ObjID();
    m_HealFriendGravePos = objGrave->Position();
    m_fHealFriendGraveSafeRadius = objGrave->SaveRadius() * fFactor;
}

// Standing exactly on the radius counts as having left.
bool Obj_Tribe::IsLeftHealRadius() const {
    return IsHealingFriend() &&
           Utils::GetHorizontalDistance(m_Position, m_HealFriendGravePos) >= m_fHealFriendGraveSafeRadius;
}

void Obj_Tribe::MoveToHealTarget() {
    if (IsHealingFriend())
        MoveTo(m_nHealFriendGraveObjId, ObjType::OBJ_GRAVE, nullptr);
}

void Obj_Tribe::TickHealFriend() {
    if (IsHealingFriend() && !ObjManager::Instance().Find<Obj_Grave>(m_nHealFriendGraveObjId))
        CleanHealInfo();
}

void Obj_Tribe::CleanHealInfo() {
    m_nHealFriendGraveObjId = -1;
    m_HealFriendGravePos = MyInt3::zero;
    m_fHealFriendGraveSafeRadius = MyFactor::zero;
}

} // namespace client
