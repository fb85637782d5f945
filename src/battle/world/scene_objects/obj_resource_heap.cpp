/*
 * Fills a pile with loot, waits for a tribe to open it and then hands the loot over. A pile that a
 * player left gets its contents in Init, while one with a drop list stays empty until it is opened
 * and rolled. Tick runs the opening clock and then the expiry clock, and LateTick looks for tribes
 * in the circle. Opening, expiry and poison all end in Release.
 */
#include "battle/world/scene_objects/obj_resource_heap.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/drop_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_obj_res_heap_base_attr.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "event/event_define.h"

namespace client {

bool Obj_ResourceHeap::Init(const Obj_Init_Data& initData) {
    Obj_Openable::Init(initData);
    m_nPointId = initData.PointId;
    m_bDropResByDropList = initData.CreatResByDropList;
    m_Row = TableManager::GetObjResHeapBaseAttrByID(m_BaseAttrID, 0);
    // A missing row still counts as success. The pile then exists without contents, so later uses
    // of m_Row have to allow for null.
    if (!m_Row)
        return true;
    m_nOpenTime = m_Row->OpenTime;
    m_fOpenRadius = MyFactor(m_Row->OpenRadius);
    m_fProgressHeight = m_Row->ProgressHeight;
    m_nDelayTime = m_Row->DelayTime;
    const Tab_CopyScene* battle =
        TableManager::GetCopySceneByID(CombatManager::Instance().CurBattleCopySceneId(), 0);
    if (!m_bDropResByDropList && battle)
        CombatUtil::CreateTribeItems(m_OwnerTribeObjID, m_OwnerTribeGuid, battle->GraveOtherDropListId,
                                     m_Row->TechCardId, m_Row->TechCardNum, m_ItemDic, m_BuffList,
                                     m_nTribeMeatLimit, m_WeaponItemId);
    return true;
}

void Obj_ResourceHeap::OnRelease() {
    Pooled::OnRelease();
    CCEventDefine::CombatReleaseResHeapPoint.Dispatch(
        {.AgeId = AgeId(), .PointId = m_nPointId, .OwnerObjId = m_OwnerObjID, .HeapObjId = m_ObjID});
}

void Obj_ResourceHeap::ReadState(StateReader& reader) const {
    Obj_Openable::ReadState(reader);
    reader.Read<ResourceHeapState>(*this);
}

int32_t Obj_ResourceHeap::AgeId() const {
    return m_Row ? m_Row->AgeId : 0;
}

int32_t Obj_ResourceHeap::TipTextId() const {
    return m_Row ? m_Row->TipTextId : -1;
}

void Obj_ResourceHeap::Tick(uint32_t uDeltaTimeMS) {
    Obj_Openable::Tick(uDeltaTimeMS);
    if (IsValid())
        TickOpenTime(uDeltaTimeMS);
    // A finished opening releases the pile within TickOpenTime, and a released pile must not count
    // on towards expiry.
    if (IsValid())
        TickAutoRelease(uDeltaTimeMS);
}

void Obj_ResourceHeap::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Openable::LateTick(uDeltaTimeMS);
    FindTribesInCircle();
}

void Obj_ResourceHeap::OnStayInPoisonArea(uint32_t uDeltaTimeMS) {
    // Separate stays add up: with a limit of 5000, stays of 3000 and 2000 milliseconds remove the
    // pile. Without a row the limit is 0 and the first call removes it.
    m_nStayInPoisonTime += static_cast<int32_t>(uDeltaTimeMS);
    if (m_nStayInPoisonTime >= (m_Row ? m_Row->PoisonLiveTime : 0))
        Release();
}

void Obj_ResourceHeap::ShowOpenRange() {
    if (!m_Row)
        return;
    InitRangeScale(m_Row->RangeEffectId, m_fOpenRadius.single(),
                   TextHelper::GetColorByString(GlobalConfig::ResHeapRangeColor()));
    PlayEffectIfAny(m_Row->GroundEffectId);
    PlayAnimationIfAny(m_Row->IdleAnimId);
}

// Not under the hands of those who stand there.
void Obj_ResourceHeap::TickAutoRelease(uint32_t uDeltaTimeMS) {
    if (!m_Row || m_Row->AutoReleaseTime < 0)
        return;
    // The clock runs on while tribes stand in the circle, and only the release waits. With a limit
    // of 60000, a pile whose last tribe leaves at 61000 goes at the next tick that finds the
    // circle empty.
    m_nTickAutoReleaseTime += static_cast<int32_t>(uDeltaTimeMS);
    if (m_nTickAutoReleaseTime >= m_Row->AutoReleaseTime && m_tribeDict.IsEmpty())
        Release();
}

void Obj_ResourceHeap::OnOpened(Obj_Tribe& tribe) {
    DropItemToTribe(tribe);
    Release();
}

void Obj_ResourceHeap::DropItemToTribe(Obj_Tribe& tribe) {
    if (m_bDropResByDropList)
        RollItems();
    CombatUtil::DropItemToTribe(tribe, m_ItemDic, m_BuffList, m_nTribeMeatLimit, true);
    if (m_bDropResByDropList)
        CCEventDefine::CombatAddPickAirDropCount.Dispatch(tribe.Guid());
    else
        CCEventDefine::CombatAddPickGraveCount.Dispatch(tribe.Guid());
    if (CombatUtil::GetItemTotalCount(m_ItemDic) == 0 && m_BuffList.empty() &&
        ObjHelper::IsObjMainPlayer(tribe.GetObjType()))
        CCEventDefine::UI_OpenEmptyHeap.Enqueue(TextHelper::GetStrDicByID(TextId::NOTHING_INSIDE));
    // Weapons are laid down as items of their own. Rolled ones have no former owner, hence -1 and
    // 0.
    for (int32_t weaponId : m_WeaponList)
        DropWeapon(weaponId, -1, 0);
    if (m_WeaponItemId != -1)
        DropWeapon(m_WeaponItemId, m_OwnerTribeObjID, m_OwnerTribeGuid);
}

void Obj_ResourceHeap::DropWeapon(int32_t weaponId, int32_t ownerTribeObjId, uint64_t ownerTribeGuid) {
    // Positions are whole thousandths, so an x of 2500 becomes 2.5 here.
    CombatUtil::CreateTalentCardItem(weaponId, MyFactor(m_Position.x, 1000), MyFactor(m_Position.z, 1000),
                                     m_ForceType, m_TeamType, m_ObjID, ownerTribeObjId, ownerTribeGuid);
}

void Obj_ResourceHeap::RollItems() {
    if (!m_Row)
        return;
    // Resources of the same id are summed, so 3 and 2 make 5, whereas a buff or weapon is added
    // once per result, whatever its resultNum.
    for (const DropResult& result : DropManager::Instance().GetDropResultByDropListId(m_Row->ResDropListId)) {
        switch (static_cast<DropItemType>(result.resultType)) {
        case DropItemType::DIT_RESOURCE:
            m_ItemDic[result.resultId] += result.resultNum;
            break;
        case DropItemType::SIT_IMPACT:
            m_BuffList.push_back(result.resultId);
            break;
        case DropItemType::DIT_WEAPON:
            m_WeaponList.push_back(result.resultId);
            break;
        default:
            break;
        }
    }
}

} // namespace client
