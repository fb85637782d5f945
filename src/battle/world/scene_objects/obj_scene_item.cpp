/*
 * Moves a collectable from its throw to the tribe that gets it. The first Tick throws it along a
 * trail; a wall makes it fall after a delay, and touching the ground settles it. LateTick runs the
 * delayed actions and pulls the item towards one tribe, the killer if there is one, else the
 * magnet's. Contact credits the tribe once and starts the last delay, at whose end the item is
 * released.
 */
#include "battle/world/scene_objects/obj_scene_item.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/operate_skill_data.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obj_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/turn_time.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"

namespace client {

namespace {

constexpr int32_t FLY_MAX_TIME = 1000; // milliseconds
constexpr uint32_t AREA_PERIOD = 3000; // as there can be many
constexpr int32_t ITEM_PHASES = 45;

// What flies to a tribe leaves its shape behind. Once that tribe is gone, others find the item where it lies.
void BringShape(const Obj_SceneItem& item) {
    if (MyCollisionShape* shape = item.GetCollisionShape())
        shape->UpdateShape(item.Position(), item.Forward());
}

} // namespace

bool Obj_SceneItem::Init(const Obj_Init_Data& initData) {
    Obj_Trigger::Init(initData);
    m_fDropMinDistance = initData.DropMinDistance;
    m_fDropMaxDistance = initData.DropMaxDistance;
    m_nKillerObjId = initData.KillerTribeObjId;
    m_tabObjItem = TableManager::GetObjSceneItemBaseAttrByID(m_BaseAttrID, 0);
    if (m_tabObjItem) {
        m_NormalDTI.ToDelayTime = m_tabObjItem->NormalDelayTime;
        m_WallTrailDTI.ToDelayTime = m_tabObjItem->WallTrailDelayTime;
        m_ByEatReleaseDTI.ToDelayTime = m_tabObjItem->ByEatReleaseTime;
    }
    InitMoveTrailLogic();
    InitCollisionLogic();
    // The radius comes in thousandths, so 350 becomes 0.35.
    if (const MyCollisionShape* shape = GetCollisionShape())
        m_fRadius = {shape->AvgCollisionRadius(), 1000};
    m_bFirstFrame = true;
    // Spreads the area checks over the turns, so that items made one after another don't all check
    // in the same one. With 47 items the phase is 47 % 45 = 2 turns.
    const auto phase = static_cast<uint32_t>(ObjHelper::GetSceneItemCount() % ITEM_PHASES * TURN_TIME);
    m_SafeAreaTTA.Init(phase, AREA_PERIOD);
    m_SunshineAreaTTA.Init(phase, AREA_PERIOD);
    return true;
}

void Obj_SceneItem::OnRelease() {
    Pooled::OnRelease();
    ReleaseMoveTrailLogic();
    ReleaseCollisionLogic();
}

void Obj_SceneItem::ReadState(StateReader& reader) const {
    Obj_Trigger::ReadState(reader);
    reader.Read<SceneItemState>(*this);
}

SceneItemType Obj_SceneItem::ItemType() const {
    return m_tabObjItem ? static_cast<SceneItemType>(m_tabObjItem->ItemType) : SceneItemType::SIT_RESOURCE;
}

int32_t Obj_SceneItem::GetResValue() const {
    return m_tabObjItem ? m_tabObjItem->ResValue : 0;
}

void Obj_SceneItem::OnPlayerDie(int32_t nAttackerId, int32_t nDefenderId) {
    // An item with no killer holds -1 too, so a defender of -1 must be turned away before the ids
    // are compared.
    if (nDefenderId == -1 || nDefenderId != m_nKillerObjId)
        return;
    const Obj_Tribe* attacker = ObjManager::Instance().Find<Obj_Tribe>(nAttackerId);
    // If tribe 12 was due the item and falls to 30, the item now goes to 30. If 30 is dead or not
    // found, the id becomes -1 and LateTick leaves the item to magnets. The fly clock keeps its
    // value, so the wait isn't repeated.
    m_nKillerObjId = attacker && !attacker->IsDie() ? nAttackerId : -1;
    if (m_nKillerObjId == -1)
        BringShape(*this);
}

void Obj_SceneItem::Tick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::Tick(uDeltaTimeMS);
    if (!IsValid())
        return;
    if (std::exchange(m_bFirstFrame, false)) {
        SetAnimSkillCtrl(true);
        if (m_tabObjItem)
            PlayAnimationIfAny(m_tabObjItem->StartAnimId);
        StartRandomMoveTrail();
    }
    TickMoveTrailLogic(uDeltaTimeMS);
    TickCollisionLogic(uDeltaTimeMS);
}

// Every client draws, whether or not the item flies.
void Obj_SceneItem::StartRandomMoveTrail() {
    OperateSkillData data;
    data.SkillDir = Utils::GetRandomMyInt3PosExpectOrigin();
    data.SkillDistanceParam =
        Singleton<SeedRandom>::GetInstance()->Range(m_fDropMinDistance, m_fDropMaxDistance);
    if (m_tabObjItem && m_tabObjItem->OutTrailId != -1)
        StartMoveTrail(m_tabObjItem->OutTrailId, data, false, nullptr);
}

void Obj_SceneItem::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::LateTick(uDeltaTimeMS);
    TickDelayTimeAction(uDeltaTimeMS);
    if (!IsValid())
        return;
    if (m_nKillerObjId == -1)
        TickMagnetLogic(uDeltaTimeMS);
    else
        TickKillerLogic(uDeltaTimeMS);
}

void Obj_SceneItem::TickDelayTimeAction(uint32_t uDeltaTimeMS) {
    // Each timer is asked before the row is tested, because the call is what passes it the elapsed
    // time.
    if (m_NormalDTI.CheckCanProcessAction(uDeltaTimeMS) && m_tabObjItem)
        PlayAnimationIfAny(m_tabObjItem->NormalAnimId);
    if (m_WallTrailDTI.CheckCanProcessAction(uDeltaTimeMS) && m_tabObjItem && m_tabObjItem->FallTrailId != -1)
        StartMoveTrail(m_tabObjItem->FallTrailId, OperateSkillData(), false, nullptr);
    if (m_ByEatReleaseDTI.CheckCanProcessAction(uDeltaTimeMS))
        Release();
}

// The tribe that the item goes to. One that has gone is forgotten.
const Obj_Tribe* Obj_SceneItem::FindTarget(int32_t& tribeObjId) const {
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(tribeObjId);
    if (tribe && !tribe->IsDie())
        return tribe;
    // The id is the caller's own member, cleared here through the reference. After collection it
    // is kept even if the tribe dies, so the item still counts as on its way and the eaten delay
    // removes it.
    if (!m_bIsTriggeredCharacter) {
        tribeObjId = -1;
        BringShape(*this);
    }
    return nullptr;
}

void Obj_SceneItem::TickMagnetLogic(uint32_t uDeltaTimeMS) {
    if (m_nMagnetObjId == -1)
        return;
    // The factor is a share of the distance left, not a length. A speed of 5 over 50 milliseconds
    // gives 0.25, so 4 units shrink to 3 and then to 2.25, and the item slows as it comes near.
    if (const Obj_Tribe* tribe = FindTarget(m_nMagnetObjId))
        FlyTo(*tribe, GlobalConfig::MagnetSpeed() * uDeltaTimeMS / 1000);
}

void Obj_SceneItem::TickKillerLogic(uint32_t uDeltaTimeMS) {
    if (std::exchange(m_bFirstFlyToKiller, false))
        StartMoveTrailAlongRandomDir(GlobalConfig::KillerCoinMoveTrailId(),
                                     GlobalConfig::KillerCoinMinRange(), GlobalConfig::KillerCoinMaxRange());
    // FLY_MAX_TIME is the wait before the flight, not a limit on it. With ticks of 50 the first 20
    // calls fill the clock and the 21st flies.
    if (m_nFlyRunTime < FLY_MAX_TIME) {
        m_nFlyRunTime += static_cast<int32_t>(uDeltaTimeMS);
        return;
    }
    if (const Obj_Tribe* tribe = FindTarget(m_nKillerObjId))
        FlyTo(*tribe, tribe->GetAttrMoveSpeed() * GlobalConfig::KillerCoinSpeedParam() * uDeltaTimeMS / 1000);
}

// Covers that part of the way; more than 1 leads past the tribe. It goes on after the item was collected.
void Obj_SceneItem::FlyTo(const Obj_Tribe& tribe, MyFactor factor) {
    SetPosition(MyInt3::Lerp(m_Position, tribe.Position(), factor));
    if (!m_bIsTriggeredCharacter &&
        Utils::GetHorizontalDistance(tribe.Position(), m_Position) <= tribe.Radius()) {
        // Set before the credit, so that the flight, which goes on, can't credit a second time.
        m_bIsTriggeredCharacter = true;
        TriggerObjTribe(tribe.ObjID());
    }
}

void Obj_SceneItem::TriggerObjTribe(int32_t tribeObjID) {
    Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(tribeObjID);
    if (tribe && !tribe->IsDie())
        tribe->ChangeSceneItemResNum(m_BaseAttrID, 1, ChangeSceneItemSource::Eat);
    DisableCollision();
    if (m_tabObjItem) {
        PlayAnimationIfAny(m_tabObjItem->ByEatAnimId);
        PlaySoundIfAny(m_tabObjItem->ByEatSoundId);
    }
    // LateTick polls this delay and releases the item at its end, which leaves time for the
    // animation and sound.
    m_ByEatReleaseDTI.StartTick();
}

void Obj_SceneItem::OnMyCollisionEnter(int32_t, int32_t nCollisionTriggerType, MyCollisionShape*) {
    if (nCollisionTriggerType == BitOf(CollisionTriggerType::WALL) &&
        !std::exchange(m_bIsTriggeredWall, true))
        TriggerWall();
    else if (nCollisionTriggerType == BitOf(CollisionTriggerType::PATH) &&
             !std::exchange(m_bIsTriggeredTerrain, true))
        TriggerTerrain();
}

void Obj_SceneItem::TriggerWall() {
    StopMoveTrail();
    m_WallTrailDTI.StartTick();
}

void Obj_SceneItem::TriggerTerrain() {
    // The trail has to stop before the item is set on the ground, or its next step would carry it
    // off again. With both collisions off, an item that lies there reacts to neither.
    StopMoveTrail();
    ObjHelper::ResetPosToTerrain(*this);
    DisableCollisionWithWall();
    DisableCollisionWithTerrain();
    if (m_tabObjItem) {
        PlaySoundIfAny(m_tabObjItem->TerrainSoundId);
        PlayAnimationIfAny(m_tabObjItem->TerrainAnimId);
    }
    m_NormalDTI.StartTick();
}

void Obj_SceneItem::OnStayInPoisonArea(uint32_t uDeltaTimeMS) {
    // Time counts on while the item is bound for a tribe, and only the release waits. An item that
    // loses its target past the limit goes at the next call.
    m_nStayInPoisonTime += static_cast<int32_t>(uDeltaTimeMS);
    if (m_nStayInPoisonTime >= (m_tabObjItem ? m_tabObjItem->PoisonLiveTime : 0) && !IsOnItsWay())
        Release();
}

// The dark takes things as the mist does, or they would fill the battle's limits where nobody goes. Once the
// sun has set it is dark everywhere, and they stay.
void Obj_SceneItem::OnStayOutSunshineArea(uint32_t uDeltaTimeMS) {
    if (CombatUtil::GetSunshineAreaRadius() > 0)
        OnStayInPoisonArea(uDeltaTimeMS);
}

} // namespace client
