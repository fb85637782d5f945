/*
 * Leads the battle's managers through preparation, turns and shutdown. The expected order is Init,
 * PreCreate, PreStart, Start, then a Tick for each turn, Stop and Release. The pool of delayed
 * events lives from PreStart to Stop; outside that span ticks skip it, ReadState reads nothing and
 * PushEvent drops its action.
 */
#include "battle/flow/scene_logic_manager.h"

#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/attr_special_action_factory.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obstacle_manager.h"
#include "config/settings/global_config.h"
#include "core/log_util.h"

namespace client {

void SceneLogicManager::Init() {
    // Forgets the pool without releasing it, so an earlier battle must have gone through Stop
    // first.
    m_timeEventPool = nullptr;
    m_bIsEnableTick = true;
    CombatManager::Instance().Init();
}

void SceneLogicManager::PreCreate() {
    CombatManager::Instance().PreCreate();
}

void SceneLogicManager::PreStart() {
    // Made before the managers are initialised, because an event pushed without a pool is lost
    // silently.
    m_timeEventPool = PooledTool::Create<TimeEventPool<int32_t>>();
    ObstacleManager::Instance().Init();
    CollisionManager::Instance().Init();
    AttrSpecialActionFactory::Instance().Init();
    ObjManager::Instance().Init();
    CombatManager::Instance().PreStartCombat();
}

void SceneLogicManager::Start() {
    CombatManager::Instance().StartCombat();
}

void SceneLogicManager::Tick(uint32_t uDeltaTimeMS) {
    // A pause also holds the delayed events, as their time advances only below.
    if (!m_bIsEnableTick)
        return;
    try {
        // Due events run before the managers' own ticks. Objects get a second pass in LateTick,
        // after collisions and obstacles have been brought up to date.
        if (m_timeEventPool)
            m_timeEventPool->Tick(uDeltaTimeMS);
        CombatManager::Instance().Tick(uDeltaTimeMS);
        ObjManager::Instance().Tick(uDeltaTimeMS);
        CollisionManager::Instance().Tick(uDeltaTimeMS);
        ObstacleManager::Instance().ForceUpdate();
        ObjManager::Instance().LateTick(uDeltaTimeMS);
    } catch (const std::exception& error) {
        // An exception ends this turn's remaining steps, but not the battle: the next turn starts
        // again from the top.
        LogUtil::ErrorLog("SceneLogicManager tick error, info : {0}", error.what());
    }
}

void SceneLogicManager::Stop() {
    m_bIsEnableTick = true; // a pause ends with its battle
    // The member is null before Release runs, so whatever the release sets off finds no pool to
    // push into.
    if (m_timeEventPool)
        std::exchange(m_timeEventPool, nullptr)->Release();
    Singleton<AttrSpecialActionFactory>::DestroyInstance();
    ObjManager::Instance().Release();
    ObstacleManager::Instance().Release();
    CollisionManager::Instance().Release();
    CombatManager::Instance().StopCombat();
}

void SceneLogicManager::Release() {
    CombatManager::Instance().Release();
}

void SceneLogicManager::ReadState(StateReader& reader) const {
    if (!m_timeEventPool)
        return;
    for (const TimeEvent<int32_t>* event : m_timeEventPool->ActiveEvents())
        reader.Read(*event);
}

uint32_t SceneLogicManager::DelayOf(uint32_t delay) {
    const int32_t shortest = GlobalConfig::MinLogicTimeDelta();
    // With a minimum of 50, a delay of 30 becomes 0 and one of 50 stays. The sign is tested first
    // because a negative setting, cast to unsigned, would be huge and turn nearly every delay into
    // 0.
    return shortest >= 0 && delay < static_cast<uint32_t>(shortest) ? 0 : delay;
}

} // namespace client
