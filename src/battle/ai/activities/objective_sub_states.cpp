/*
 * Rates and runs the bot's errands to items, heaps, totem stands, altars and graves, and its
 * camping and breaking camp. A static Rate weighs an activity from the brain's current targets and
 * the table rows, with zero when a condition rules it out. Once started, the errands keep the
 * target's id rather than a pointer and look the object up again in the tick, since it may vanish
 * between ticks. Activities end through OnAIFinished, so a tick must return, or do nothing more,
 * after that call. Heaps and altars share StayInReach for the wait at the target.
 */
#include "battle/ai/activities/objective_sub_states.h"

#include "battle/ai/activities/activity_rate.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"

#include <algorithm>

namespace client {

// The sunshine test counts only while the battle has a sunshine area; otherwise every object would
// be out of area for lack of sunshine.
bool AIPlayerSubState_Objective::IsOutOfArea(const Obj& obj) const {
    return obj.IsInPoisonAreaSoon() || (CombatUtil::IsHaveSunshineArea() && !obj.IsInSunshineArea());
}

// With a radius of 3 and a wait of 500, a bot that is 4 away and has stood for 500 gives up, while
// one 2 away is stopped and stays. At exactly 3 it neither gives up nor is stopped. Once this
// returns false the activity is already finished, so callers must not go on with it.
bool AIPlayerSubState_Objective::StayInReach(const Obj_Openable& obj, MyFactor standWaitTime) {
    const MyFactor distance = Utils::GetHorizontalDistance(Bot().Position(), obj.Position());
    if (distance > obj.OpenRadius() && standWaitTime <= m_StandTime) {
        OnAIFinished();
        return false;
    }
    if (distance < obj.OpenRadius())
        Bot().StopMove();
    const int32_t rival = obj.GetOtherTeamEnemy(Bot().GetTeamType(), Bot().ObjID(), false);
    // The rival becomes the target before the activity ends, so that the brain already has it when
    // the next choice is made.
    if (rival != -1)
        Brain().TryChangeTarget(rival);
    // The enemy distance comes from the Campsite row, so changing it there also changes when bots
    // leave heaps and altars.
    if (rival == -1 &&
        !ObjHelper::CheckIsHaveEnemyTribe(&Bot(), MyFactor(Tables().Campsite.CampsiteCheckEnemyDistance)))
        return true;
    OnAIFinished();
    return false;
}

MyFactor AIPlayerSubState_PickRes::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Obj_SceneItem* item = ObjManager::Instance().Find<Obj_SceneItem>(brain.CurTargetResObjId());
    if (!brain.IsFree() || bot.IsHealingFriend() || !item || !item->IsResource())
        return MyFactor::zero;
    return RateAt(brain.DistanceTo(*item), BANDS(tables.PickRes, PickRes, PickResRate));
}

int32_t AIPlayerSubState_PickRes::Duration(const AITables& tables) {
    return tables.PickRes.PickResDuration;
}

// This is also where the activity takes over the brain's target id. OnAIStateStart walks to
// m_nObjId without setting it, so this has to run first, or the bot heads for the item of the
// previous run.
void AIPlayerSubState_PickRes::CleanUpPosCacheAndTime() {
    if (m_nObjId == Brain().CurTargetResObjId())
        return;
    AIPlayerSubState::CleanUpPosCacheAndTime();
    m_nObjId = Brain().CurTargetResObjId();
}

// Arrival ends this activity through OnMoveOver, whereas heaps, altars and graves pass no callback
// and watch the distance in their ticks.
void AIPlayerSubState_PickRes::OnAIStateStart() {
    Bot().MoveTo(m_nObjId, ObjType::OBJ_SCENE_ITEM,
                 MyAction<>::Of<&AIPlayerSubState_PickRes::OnMoveOver>(this));
}

void AIPlayerSubState_PickRes::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_SceneItem* item = ObjManager::Instance().Find<Obj_SceneItem>(m_nObjId);
    // An item with a magnet id other than -1 is given up, as is one that has come to lie in
    // poison.
    if (Bot().IsDie() || !item || item->MagnetObjId() != -1 || item->IsInPoison())
        OnAIFinished();
}

MyFactor AIPlayerSubState_OpenHeap::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Obj_ResourceHeap* heap = ObjManager::Instance().Find<Obj_ResourceHeap>(brain.CurTargetHeapObjId());
    if (!brain.IsFree() || bot.IsHealingFriend() || !heap)
        return MyFactor::zero;
    return RateAt(brain.DistanceTo(*heap), BANDS(tables.OpenHeap, OpenHeap, OpenHeapRate));
}

int32_t AIPlayerSubState_OpenHeap::Duration(const AITables& tables) {
    return tables.OpenHeap.OpenHeapDuration;
}

void AIPlayerSubState_OpenHeap::OnAIStateStart() {
    m_nObjId = Brain().CurTargetHeapObjId();
    Bot().MoveTo(m_nObjId, ObjType::OBJ_RES_HEAP, {});
}

void AIPlayerSubState_OpenHeap::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_ResourceHeap* heap = ObjManager::Instance().Find<Obj_ResourceHeap>(m_nObjId);
    // StayInReach dereferences the heap, so it runs only after the null test. Its result can be
    // dropped because nothing follows it here.
    if (Bot().IsDie() || !heap || IsOutOfArea(*heap))
        OnAIFinished();
    else
        StayInReach(*heap, MyFactor(Tables().OpenHeap.OpenHeapStandWaitTime, 1));
}

// Rate and OnAIStateStart search separately, so the stand rated and the stand walked to may
// differ, or be gone by the start. In that case the id is -1 and no walk begins.
Obj_Pedestal* AIPlayerSubState_TakeTotem::FindStand(const AILogic_Tribe& brain) {
    return ObjHelper::GetCloseFreePedestal(brain.OwnObjPlayer().Position(),
                                           MyFactor(brain.Tables().OpenHeap.FindHeapRange));
}

MyFactor AIPlayerSubState_TakeTotem::Rate(const AILogic_Tribe& brain) {
    const Obj_Pedestal* stand = FindStand(brain);
    if (!stand || !brain.IsFree() || brain.OwnObjPlayer().IsHealingFriend())
        return MyFactor::zero;
    return RateAt(brain.DistanceTo(*stand), BANDS(brain.Tables().OpenHeap, OpenHeap, OpenHeapRate));
}

int32_t AIPlayerSubState_TakeTotem::Duration(const AITables& tables) {
    return tables.OpenHeap.OpenHeapDuration;
}

void AIPlayerSubState_TakeTotem::OnAIStateStart() {
    const Obj_Pedestal* stand = FindStand(Brain());
    m_nObjId = stand ? stand->ObjID() : -1;
    if (stand)
        WalkTo(stand->Position());
}

void AIPlayerSubState_TakeTotem::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_Pedestal* stand = ObjManager::Instance().Find<Obj_Pedestal>(m_nObjId);
    // There is no distance test, so standing for the heap's wait time ends this whether the bot
    // got to the stand or was held up on the way.
    if (Bot().IsDie() || !stand || !stand->CanPick() ||
        m_StandTime >= Tables().OpenHeap.OpenHeapStandWaitTime) // somebody else stands there, too
        OnAIFinished();
}

MyFactor AIPlayerSubState_OpenAltar::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(brain.CurTargetAltarObjId());
    // The null test must stay ahead of IsAltarSafe and GetOtherTeamEnemy, which use the altar. The
    // rival test matches the one in StayInReach, so a bot doesn't choose an altar that it would
    // leave on its first tick there.
    if (!brain.IsFree() || bot.IsHealingFriend() || !brain.IsAltarBaseRequired() ||
        !brain.CanOpenTargetAltar() || !altar || !brain.IsAltarSafe(*altar) ||
        altar->GetOtherTeamEnemy(bot.GetTeamType(), bot.ObjID(), false) != -1)
        return MyFactor::zero;
    return RateAt(brain.DistanceTo(*altar), BANDS(tables.OpenAltar, OpenAltar, OpenAltarRate));
}

int32_t AIPlayerSubState_OpenAltar::Duration(const AITables& tables) {
    return tables.OpenAltar.OpenAltarDuration;
}

void AIPlayerSubState_OpenAltar::OnAIStateStart() {
    m_nObjId = Brain().CurTargetAltarObjId();
    m_nCount = 0;
    Bot().MoveTo(m_nObjId, ObjType::OBJ_ALTAR, {});
}

void AIPlayerSubState_OpenAltar::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_Altar* altar = ObjManager::Instance().Find<Obj_Altar>(m_nObjId);
    if (Bot().IsDie() || !altar || altar->IsInCD() || IsOutOfArea(*altar)) {
        OnAIFinished();
        return;
    }
    // Here m_nCount is milliseconds. With an interval of 500 and ticks of 33, the altar is asked
    // on the 16th tick, at 528, and counting restarts from 0 without the 28 left over.
    m_nCount += static_cast<int32_t>(uDeltaTimeMS);
    if (MyFactor(Tables().OpenAltar.CheckAltarCanOpenTime) <= m_nCount) {
        m_nCount = 0;
        bool isHave = false, isOverLimit = false;
        if (!altar->CheckCanOpen(&Bot(), isHave, isOverLimit)) {
            OnAIFinished();
            return;
        }
    }
    StayInReach(*altar, MyFactor(Tables().OpenAltar.OpenAltarStandWaitTime));
}

// The rate is flat: unlike heaps and altars, a grave is worth the same at any distance. In PK mode
// it is worth nothing.
MyFactor AIPlayerSubState_HealFriend::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    if (!brain.IsFree() || CombatUtil::IsCurrentModePK() || bot.IsHealingFriend() ||
        !ObjManager::Instance().Find<Obj_Grave>(brain.TargetGraveObjId()))
        return MyFactor::zero;
    return MyFactor(tables.HealFriend.HealFriendRate);
}

int32_t AIPlayerSubState_HealFriend::Duration(const AITables& tables) {
    return tables.HealFriend.HealFriendDuration;
}

void AIPlayerSubState_HealFriend::OnAIStateStart() {
    m_nObjId = Brain().TargetGraveObjId();
    m_nCount = 0;
    Bot().MoveTo(m_nObjId, ObjType::OBJ_GRAVE, {});
}

void AIPlayerSubState_HealFriend::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Obj_Grave* grave = ObjManager::Instance().Find<Obj_Grave>(m_nObjId);
    if (Bot().IsDie() || !grave) {
        OnAIFinished();
        return;
    }
    const Tab_TribeAIHealFriend& row = Tables().HealFriend;
    const MyFactor distance = Utils::GetHorizontalDistance(grave->Position(), Bot().Position());
    // Here m_nCount is retries. A bot that stands outside the grave's radius for too long is sent
    // off again. With a retry count of 3, three such restarts are accepted and the fourth ends the
    // activity.
    if (distance > grave->SaveRadius() && m_StandTime >= row.HealFriendMoveStandWaitTime) {
        Bot().MoveTo(m_nObjId, ObjType::OBJ_GRAVE, {});
        ++m_nCount;
    }
    if (m_nCount > row.HealFriendStandRetryCount) {
        OnAIFinished();
        return;
    }
    const MyFactor reach(row.HealFriendSafePercent);
    // The percentage shrinks or widens the grave's radius for this test, and the same value goes
    // to the bot with the grave, so both work with one reach. From then on the bot keeps the grave
    // itself and the activity can end.
    if (ObjHelper::CheckInHealArea(distance, grave->SaveRadius() * reach, Bot().Radius())) {
        Bot().SetHealFriendGrave(grave, reach);
        OnAIFinished();
    }
}

// A bot already on its way to a grave ignores the news of another death; other events go to the
// base.
void AIPlayerSubState_HealFriend::OnExternalEvent(AIExternalEventType type, int32_t attackerObjId) {
    if (type != AIExternalEventType::AIEET_FRIEND_DIE)
        AIPlayerSubState::OnExternalEvent(type, attackerObjId);
}

MyFactor AIPlayerSubState_Campsite::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAICampsite& row = tables.Campsite;
    // Health exactly at CampsiteHpPercent still allows camping. Unlike the errands, this doesn't
    // ask brain.IsFree().
    if (!bot.IsReviveOver() || bot.IsOnCampsite() || bot.IsInPoisonAreaSoon() || !bot.IsEnableCampsite() ||
        !bot.IsCampsiteRecoverResEnough() ||
        bot.ObjAttrLogic()->CurHpPercent() > MyFactor(row.CampsiteHpPercent) ||
        ObjHelper::CheckIsHaveEnemyTribe(&bot, MyFactor(row.CampsiteCheckEnemyDistance)))
        return MyFactor::zero;
    return MyFactor(row.CampsiteRateHp);
}

int32_t AIPlayerSubState_Campsite::Duration(const AITables& tables) {
    return tables.Campsite.CampsiteDuration;
}

void AIPlayerSubState_Campsite::OnAIStateStart() {
    // Without this reset a second run would skip the healing and count down a leftover wait.
    m_bIsHealed = false;
    Bot().BeginCampsite(false);
}

void AIPlayerSubState_Campsite::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    const Tab_TribeAICampsite& row = Tables().Campsite;
    if (Bot().IsDie() || !Bot().IsOnCampsite() || !Bot().IsCampsiteRecoverResEnough() || Bot().IsInPoison() ||
        ObjHelper::CheckIsHaveEnemyTribe(&Bot(), MyFactor(row.CampsiteCheckEnemyDistance))) {
        OnAIFinished();
        return;
    }
    if (!m_bIsHealed) {
        // Health is a fraction here, so 1 is full. The camp must be idle as well before the bot
        // counts as healed.
        m_bIsHealed = Bot().IsCampsiteIdle() && Bot().ObjAttrLogic()->CurHpPercent() >= 1;
        if (m_bIsHealed) {
            // Ordering the two values lets the table hold them either way round: 3000 and 1000
            // still give a range from 1000 to 3000. The pair refers to fields of the row, which
            // outlives it.
            const auto [least, most] = std::minmax(row.CampsiteWaitMinTime, row.CampsiteWaitMaxTime);
            m_nFinishedWaitTime = Singleton<SeedRandom>::GetInstance()->Range(least, most);
        }
        return;
    }
    // The countdown starts on the tick after healing. A wait of 100 with ticks of 33 goes 67, 34,
    // 1, -32 and ends on the fourth. This doesn't break camp; AIPlayerSubState_CancleCampsite does
    // that.
    m_nFinishedWaitTime -= static_cast<int32_t>(uDeltaTimeMS);
    if (m_nFinishedWaitTime <= 0)
        OnAIFinished();
}

MyFactor AIPlayerSubState_CancleCampsite::Rate(const AILogic_Tribe& brain) {
    Obj_Tribe& bot = brain.OwnObjPlayer();
    const AITables& tables = brain.Tables();
    const Tab_TribeAICampsite& row = tables.Campsite;
    if (!bot.IsReviveOver() || !bot.IsOnCampsite())
        return MyFactor::zero;
    // The order ranks the reasons: a grave to go to sets the rate even when poison is near as
    // well, and both come before the bot's own healing.
    if (ObjManager::Instance().Find<Obj_Grave>(brain.TargetGraveObjId()))
        return MyFactor(row.CancleCampHasHealRate);
    if (bot.IsInPoisonAreaSoon())
        return MyFactor(row.CancleCampRateInPoison);
    // The hurt stay, unless the food is gone, or they would stay for ever, or somebody comes to strike them.
    const bool isHealing = bot.IsCampsiteRecoverResEnough() &&
                           bot.ObjAttrLogic()->CurHpPercent() < MyFactor(row.CampsiteHpPercent) &&
                           !ObjHelper::CheckIsHaveEnemyTribe(&bot, MyFactor(row.CampsiteCheckEnemyDistance));
    return isHealing ? MyFactor::zero : MyFactor(row.CancleCampRate);
}

int32_t AIPlayerSubState_CancleCampsite::Duration(const AITables& tables) {
    return tables.Campsite.CancleCampDuration;
}

void AIPlayerSubState_CancleCampsite::OnAIStateStart() {
    Bot().EndCampsite(false, false);
}

void AIPlayerSubState_CancleCampsite::OnAIStateTick(uint32_t uDeltaTimeMS) {
    AIPlayerSubState::OnAIStateTick(uDeltaTimeMS);
    // EndCampsite was called at the start; the activity lasts until the bot reports that it has
    // left the camp.
    if (!Bot().IsOnCampsite())
        OnAIFinished();
}

// Only an attack is handled while breaking camp; other events are dropped and never reach the
// base.
void AIPlayerSubState_CancleCampsite::OnExternalEvent(AIExternalEventType type, int32_t attackerObjId) {
    if (type == AIExternalEventType::AIEET_BE_ATTACK)
        OnBeAttack(attackerObjId);
}

} // namespace client
