/*
 * Throws a weapon out, lets it lie until a tribe opens it and equips that tribe with it. The first
 * Tick starts the throw, and the callback at the trail's end starts the delay after which LateTick
 * plays the resting animation. Tick runs the trail, then the opening clock, then expiry. The UI
 * gets one queued event when the weapon appears and another when it is released.
 */
#include "battle/world/scene_objects/obj_talent_card_item.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/operate_skill_data.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_talent_card_item_base_attr.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"

namespace client {

bool Obj_TalentCardItem::Init(const Obj_Init_Data& initData) {
    Obj_Openable::Init(initData);
    m_Row = TableManager::GetObjTalentCardItemBaseAttrByID(m_BaseAttrID, 0);
    if (!m_Row)
        return true;
    m_nOpenTime = m_Row->OpenTime;
    m_fOpenRadius = MyFactor(m_Row->OpenRadius);
    m_fProgressHeight = m_Row->ProgressHeight;
    m_nDelayTime = m_Row->DelayTime;
    m_NormalDTI.ToDelayTime = m_Row->NormalDelayTime;
    InitMoveTrailLogic();
    m_bFirstFrame = true;
    return true;
}

void Obj_TalentCardItem::LateInit() {
    Obj_Openable::LateInit();
    CCEventDefine::UI_AddWeaponInfo.Enqueue(this);
}

void Obj_TalentCardItem::OnRelease() {
    // Carries the id and not the pointer, as a queued event can be handled after the object is
    // gone.
    CCEventDefine::UI_RemoveWeaponInfo.Enqueue(m_ObjID);
    Pooled::OnRelease();
    ReleaseMoveTrailLogic();
}

void Obj_TalentCardItem::ReadState(StateReader& reader) const {
    Obj_Openable::ReadState(reader);
    reader.Read<TalentCardItemState>(*this);
}

int32_t Obj_TalentCardItem::TipTextId() const {
    return m_Row ? m_Row->TipTextId : -1;
}

MyFactor Obj_TalentCardItem::TipRange() const {
    return m_Row ? MyFactor(m_Row->TipRange) : MyFactor::zero;
}

int32_t Obj_TalentCardItem::WeaponLv() const {
    return m_Row ? m_Row->WeaponLv : 0;
}

int32_t Obj_TalentCardItem::Slot() const {
    const Tab_TalentCard* card = m_Row ? TableManager::GetTalentCardByID(m_Row->TalentCardId, 0) : nullptr;
    return card ? card->TalentSlot : -1;
}

void Obj_TalentCardItem::Tick(uint32_t uDeltaTimeMS) {
    Obj_Openable::Tick(uDeltaTimeMS);
    if (!IsValid())
        return;
    if (std::exchange(m_bFirstFrame, false)) {
        SetAnimSkillCtrl(true);
        Activate();
    }
    TickMoveTrailLogic(uDeltaTimeMS);
    TickOpenTime(uDeltaTimeMS);
    // A finished opening releases the weapon inside TickOpenTime, so expiry must not run after it.
    if (IsValid())
        TickAutoRelease(uDeltaTimeMS);
}

// Every client draws, whether or not the weapon flies.
void Obj_TalentCardItem::Activate() {
    PlayAnimationIfAny(m_Row->StartAnimId);
    OperateSkillData data;
    data.SkillDir = Utils::GetRandomMyInt3PosExpectOrigin();
    if (m_Row->OutTrailId != -1)
        StartMoveTrail(m_Row->OutTrailId, data, false,
                       MyAction<int32_t>::Of<&Obj_TalentCardItem::OnStartMoveTrailOver>(this));
}

void Obj_TalentCardItem::OnStartMoveTrailOver(int32_t) {
    StopMoveTrail();
    PlaySoundIfAny(m_Row->TerrainSoundId);
    PlayAnimationIfAny(m_Row->TerrainAnimId);
    m_NormalDTI.StartTick();
}

void Obj_TalentCardItem::ShowOpenRange() {
    if (!m_Row)
        return;
    InitRangeScale(m_Row->RangeEffectId, m_fOpenRadius.single(),
                   TextHelper::GetColorByString(GlobalConfig::ResHeapRangeColor()));
    PlayEffectIfAny(m_Row->GroundEffectId);
}

void Obj_TalentCardItem::TickAutoRelease(uint32_t uDeltaTimeMS) {
    // The clock stands still while a tribe is opening, so an attempt that is broken off leaves the
    // weapon the time it had. A negative AutoReleaseTime turns expiry off.
    if (!m_Row || m_Row->AutoReleaseTime < 0 || m_nOpeningTribeObjId != -1)
        return;
    const int32_t old = m_nTickAutoReleaseTime, fadeTime = m_Row->AutoReleaseTime - m_Row->StartAlphaTime;
    m_nTickAutoReleaseTime += static_cast<int32_t>(uDeltaTimeMS);
    // True only in the tick that crosses the mark, so the material is set once. With 60000 and
    // 5000 the mark is 55000, and a step from 54980 to 55013 crosses it. A negative StartAlphaTime
    // means no fade.
    if (m_Row->StartAlphaTime >= 0 && old < fadeTime && fadeTime <= m_nTickAutoReleaseTime)
        SetInvincibleMaterial();
    if (m_nTickAutoReleaseTime >= m_Row->AutoReleaseTime)
        Release();
}

void Obj_TalentCardItem::OnOpened(Obj_Tribe& tribe) {
    // Hands on the id of this item's own row, not the TalentCardId in it.
    if (TalentLogic* talents = tribe.ObjTalentLogic())
        talents->EquipTalentCardDataByWeapon(m_BaseAttrID);
    PlayAnimationIfAny(m_Row->ByEatAnimId);
    PlaySoundIfAny(m_Row->ByEatSoundId);
    Release();
}

void Obj_TalentCardItem::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Openable::LateTick(uDeltaTimeMS);
    FindTribesInCircle();
    if (m_NormalDTI.CheckCanProcessAction(uDeltaTimeMS))
        PlayAnimationIfAny(m_Row->NormalAnimId);
}

void Obj_TalentCardItem::OnStayInPoisonArea(uint32_t uDeltaTimeMS) {
    m_nStayInPoisonTime += static_cast<int32_t>(uDeltaTimeMS);
    const int32_t liveTime = m_Row ? m_Row->PoisonLiveTime : 0;
    // A negative limit lets the weapon outlast the poison. Without a row the limit is 0 and the
    // first call removes it.
    if (liveTime >= 0 && m_nStayInPoisonTime >= liveTime)
        Release();
}

} // namespace client
