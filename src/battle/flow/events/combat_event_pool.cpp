/*
 * Builds, ticks and frees the events of a battle. At the start the table is searched for rows that
 * fit the scene and rank; later events come by id. A row becomes one event, or one for each
 * matching player or point, and Add makes it through MAKERS and ticks it with 0 before listing it.
 * The list owns its events until a tick finds them finished or the pool is destroyed. Countdowns
 * search the same list for the next event of their type.
 */
#include "battle/flow/events/combat_event_pool.h"

#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/events/area_events.h"
#include "battle/flow/events/creation_events.h"
#include "battle/flow/events/refresh_events.h"
#include "battle/flow/events/refresh_tribe_event.h"
#include "battle/flow/events/rule_events.h"
#include "battle/flow/scene_points.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/tables/table_manager.h"
#include "config/tables/utils_tables.h"
#include "core/log_util.h"
#include "core/pooled_tool.h"

namespace client {

namespace {

template <typename T>
CombatEvent* Make() {
    return PooledTool::Create<T>();
}

// By type.
constexpr CombatEvent* (*MAKERS[])() = {
    &Make<EnableOperateEvent>,        &Make<CombatStartEvent>,        &Make<RefreshTribeEvent>,
    &Make<RefreshNpcEvent>,           &Make<InitSafeAreaEvent>,       &Make<CreateSafeAreaEvent>,
    &Make<SafeAreaCollapseEvent>,     &Make<RefreshSceneItemEvent>,   &Make<CreateResourceBuildingEvent>,
    &Make<RefreshResourceHeap>,       &Make<UpdatePoisonDamage>,      &Make<CreateSceneBlockEvent>,
    &Make<RemoveSceneBlockEvent>,     &Make<CombatBirthEvent>,        &Make<OpenSafeWayEvent>,
    &Make<CreateAltarEvent>,          &Make<CreateRefugeEvent>,       &Make<UpdateScenePoisonDamage>,
    &Make<UpdateSceneItemLimitEvent>, &Make<CreateSunshineAreaEvent>, &Make<CreateEnergyPointEvent>,
    &Make<UpdateSunshineValueEvent>,  &Make<CreateSceneItemEvent>,    &Make<CreateTalentCardItemEvent>,
    &Make<UpdateDropTagEvent>,        &Make<SortPlayerRankEvent>,     &Make<AIAddImpcatEvent>,
    &Make<CreatePedestalEvent>,
};
// These check how many entries there are, not their order, so the entry for a new type must stand
// at the index of its value.
static_assert(std::size(MAKERS) == EnumMembers<CombatEventType>().size() - 1 &&       // INVALID has none
              std::ssize(MAKERS) == EnumMembers<CombatEventType>().back().value + 1); // and there are no gaps

// Both ends belong to the range and -1 leaves an end open: 3 and 5 accept ranks 3 to 5, while -1
// and 5 accept all up to 5.
bool IsForRank(const Tab_CopySceneEvent& row, int32_t rank) {
    return (row.RankMin == -1 || rank >= row.RankMin) && (row.RandMax == -1 || row.RandMax >= rank);
}

} // namespace

CombatEventPool::~CombatEventPool() {
    for (CombatEvent* event : m_CombatEventList)
        event->Release();
}

// The pool's own state comes first, then the events in list order.
void CombatEventPool::ReadState(StateReader& reader) const {
    reader.Read<CombatEventPoolState>(*this);
    for (const CombatEvent* event : m_CombatEventList)
        event->ReadState(reader);
}

void CombatEventPool::InitCombatSceneEvent() {
    const int32_t copySceneId = CombatUtil::GetCurBattleCopySceneId();
    const Tab_CopyScene* battle = TableManager::GetCopySceneByID(copySceneId, 0);
    if (battle) {
        // Set before the events are made, since CreateTribeEvents copies it into theirs.
        m_nBornImpactID = battle->BornImpactId;
        const int32_t rank = Utils::GetRankByScore(CombatManager::Instance().HighestScore());
        for (const auto& [id, rows] : TableManager::GetCopySceneEvent())
            if (rows[0]->IsTriggerByTime && IsForRank(*rows[0], rank))
                CreateCombatEvent(*rows[0], true);
    }
    // The events must exist by now, as Update searches the list.
    m_SafeAreaCollapse.Update(*this);
    m_RemoveSceneBlock.Update(*this);
    // Takes out the events that already finished when Add ticked them.
    TickCombatSceneEvent(0);
}

// Does not ask for the rank or the trigger by time, but CreateCombatEvent still turns away a row
// of another scene. An unknown id does nothing.
void CombatEventPool::AddCombatEventById(int32_t copySceneEventId) {
    if (const Tab_CopySceneEvent* row = TableManager::GetCopySceneEventByID(copySceneEventId, 0))
        CreateCombatEvent(*row, false);
}

void CombatEventPool::CreateCombatEvent(const Tab_CopySceneEvent& row, bool isCreateOnCombatStart) {
    // The unsigned cast makes a negative type huge, so one comparison guards both ends of MAKERS:
    // -1 becomes 4294967295 and is refused.
    if (row.CopySceneId != CombatUtil::GetCurBattleCopySceneId() ||
        static_cast<uint32_t>(row.EventType) >= std::size(MAKERS))
        return;
    const CombatEventInitData initData{&row, isCreateOnCombatStart};
    switch (static_cast<CombatEventType>(row.EventType)) {
    case CombatEventType::EVENT_REFRESH_TRIBE:
        CreateTribeEvents(initData);
        return;
    case CombatEventType::EVENT_REFRESH_POINT_NPC:
        CreateNpcEvents(initData);
        return;
    case CombatEventType::EVENT_SORT_PLAYER_RANK:
        m_bIsHaveSortPlayerRank = true;
        break;
    case CombatEventType::EVENT_ENABLE_OPERATE:
        if (LogUtil::IsSyncLogOn())
            LogUtil::TextLog("enter EnableOperateEvent Stack {0} time {1}", LogUtil::CallStack(), 0);
        break;
    default:
        break;
    }
    Add(initData);
}

// One for each player of the wave who has none yet.
void CombatEventPool::CreateTribeEvents(CombatEventInitData initData) {
    std::deque<TribeChooseData>& players =
        CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList();
    for (size_t i = 0; i < players.size(); ++i) {
        TribeChooseData& player = players[i];
        // The mark is set only after Add. Players with an unknown point or another wave stay
        // unmarked, so a later tribe event can still take them.
        if (player.IsAddedEvent)
            continue;
        const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(player.ScenePointBornID, 0);
        if (!point) {
            LogUtil::ErrorLog("Create Refresh Tribe Event Failed for ScenePointId : {0} is Invalid",
                              player.ScenePointBornID);
            continue;
        }
        if (point->WaveCount != initData.TabCopySceneEvent->WaveCount)
            continue;
        initData.PointId = player.ScenePointBornID;
        initData.ObjId = player.ObjId;
        initData.Guid = player.Guid;
        initData.ChooseIndex = static_cast<int32_t>(i);
        initData.BornImpactId = m_nBornImpactID;
        Add(initData);
        player.IsAddedEvent = true;
    }
}

// One for each point.
void CombatEventPool::CreateNpcEvents(CombatEventInitData initData) {
    const Tab_CopySceneEvent& row = *initData.TabCopySceneEvent;
    for (const Tab_CopyScenePoint* point : ScenePoints(row.ActivatePointType, row.PointSubType)) {
        if (point->WaveCount != row.WaveCount)
            continue;
        initData.PointId = point->Id;
        // Points carry no mark as players do, so running the same row twice makes a second event
        // for each.
        Add(initData);
    }
}

// An event without a delay happens here already.
void CombatEventPool::Add(const CombatEventInitData& initData) {
    CombatEvent* event = MAKERS[initData.TabCopySceneEvent->EventType]();
    event->Init(initData);
    // Ticked before it is listed, so events that its activation adds to this pool stand ahead of
    // it. If it finishes here, the next TickCombatSceneEvent removes it.
    event->OnEventTick(0);
    m_CombatEventList.push_back(event);
}

// Those that are made on the way take part.
void CombatEventPool::TickCombatSceneEvent(uint32_t uDeltaTimeMS) {
    m_CacheReadyToRemoveList.clear();
    // Goes by index, because an activation may append to the vector and make iterators invalid. An
    // event added in this pass had a tick of 0 in Add and now gets the full time as well.
    for (size_t i = 0; i < m_CombatEventList.size(); ++i) {
        CombatEvent* event = m_CombatEventList[i];
        event->OnEventTick(uDeltaTimeMS);
        if (event->IsEventFinished())
            m_CacheReadyToRemoveList.push_back(event);
    }
    // Removal waits until the loop is over, so no index shifts and no event is skipped.
    for (CombatEvent* event : m_CacheReadyToRemoveList) {
        std::erase(m_CombatEventList, event);
        event->Release();
    }
}

// Restarts the cooldown of the object's events, and for a tribe also notes the death in the books.
// A negative time lets StartCD draw one, which is why the books get CurCDTime and not the
// argument.
void CombatEventPool::TriggerResetRefreshEventDataCD(int32_t objID, int32_t time) {
    for (size_t i = 0; i < m_CombatEventList.size(); ++i) {
        CombatEvent* event = m_CombatEventList[i];
        if (event->ObjId() != objID)
            continue;
        event->StartCD(time);
        if (event->EventType() != CombatEventType::EVENT_REFRESH_TRIBE)
            continue;
        CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
        books.TryUpdateDeathStatus(event->Guid(), true);
        books.TryUpdateReviveTime(event->Guid(), event->CurCDTime());
    }
}

void CombatEventPool::TriggerReviveTribeObj(int32_t objID, MyFactor posX, MyFactor posZ,
                                            bool isResetMerMaxCount) {
    for (size_t i = 0; i < m_CombatEventList.size(); ++i) {
        CombatEvent* event = m_CombatEventList[i];
        // The cast rests on MAKERS, which makes a RefreshTribeEvent for this type.
        if (event->ObjId() == objID && event->EventType() == CombatEventType::EVENT_REFRESH_TRIBE)
            static_cast<RefreshTribeEvent*>(event)->OnEventReActivate(posX, posZ, isResetMerMaxCount);
    }
}

// Events that are due, or have no next time (-1), are passed over. Of equal countdowns the first
// in the list wins.
CombatEvent* CombatEventPool::GetLessTimeEventByType(CombatEventType type, int32_t nExceptEventId) const {
    CombatEvent* next = nullptr;
    for (CombatEvent* event : m_CombatEventList) {
        const int32_t countDown = event->GetActivateCountDown();
        if (event->EventType() == type && event->CopySceneEventId() != nExceptEventId && countDown > 0 &&
            (!next || countDown < next->GetActivateCountDown()))
            next = event;
    }
    return next;
}

// Leaves out the row it showed last, even if that still has the shortest countdown, and so moves
// on. If the new event has not activated yet, its percentage starts at 0 here. With no other event
// left, the countdown is empty.
void CombatEventPool::Countdown::Update(const CombatEventPool& pool) {
    const int32_t lastId = m_Event ? m_Event->CopySceneEventId() : -1;
    m_Event = pool.GetLessTimeEventByType(m_Type, lastId);
    if (m_Event)
        m_Event->SetRealStartTime();
}

// Rounded up, so 1001 milliseconds give 2 and a single one still gives 1. Without an event the
// result is -1.
int32_t CombatEventPool::Countdown::RemainSecond() const {
    return m_Event ? MyFactor(m_Event->GetActivateCountDown(), 1000).ceilInt() : -1;
}

float CombatEventPool::Countdown::TimePercent() const {
    return m_Event ? m_Event->GetRemainTimePercent() : 1;
}

} // namespace client
