/*
 * Runs the tutorial's guides one at a time, driven by events named after each guide's script. Init
 * must come first: it creates the pool for delayed steps and registers a start, a finish and a
 * failed event for each table row. A start event replaces the running guide, a finish event leads
 * on to the row's NextGuideId, and a failed event is passed to the script. Update ticks the
 * running guide and its delayed steps, and sends the finish event itself once a guide has used up
 * the time its row allows.
 */
#include "bridge/guide/guide_manager.h"

#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "event/game_event_dispatch.h"
#include "event/game_event_manager.h"

namespace client {

namespace {

// A script "Move" gives "GuideStartEvent_Move" for the start. Without a row the name is empty.
std::string EventName(std::string_view kind, const Tab_NewPlayerGuide* tabGuide) {
    return tabGuide ? std::string(kind) + tabGuide->LuaFileName : std::string();
}

} // namespace

std::string GuideManager::GetGuideActionStartEventName(const Tab_NewPlayerGuide* tabGuide) {
    return EventName("GuideStartEvent_", tabGuide);
}
std::string GuideManager::GetGuideActionFinishEventName(const Tab_NewPlayerGuide* tabGuide) {
    return EventName("GuideFinishEvent_", tabGuide);
}
std::string GuideManager::GetGuideActionFailedEventName(const Tab_NewPlayerGuide* tabGuide) {
    return EventName("GuideFailedEvent_", tabGuide);
}

void GuideManager::Init() {
    Release(); // the rows of a running guide are gone
    m_TimeEventPool = PooledTool::Create<TimeEventPool<Value>>();
    m_TimeEventPool->Init();
    RegisterGuideEvents();
}

void GuideManager::Release() {
    m_GuideEventDic.clear();
    ReleaseGuideAction();
    m_bIsCanUpdate = false;
    m_bIsCurGuideTriggered = false;
    m_fCurAutoTriggerNextGuideTime = 0;
    m_fCurTime = 0;
    PooledTool::Drop(m_TimeEventPool);
}

// Stops the running guide but, unlike Release, keeps the registered names and the pool, so a later
// start event can begin a guide again.
void GuideManager::BreakOff() {
    // There is no pool before Init or after Release.
    if (m_TimeEventPool)
        CleanUpActionEvent();
    ReleaseGuideAction();
    m_bIsCanUpdate = false;
}

void GuideManager::RegisterGuideEvents() {
    for (int32_t id : TableManager::GetNewPlayerGuideKeysList()) {
        const Tab_NewPlayerGuide* row = TableManager::GetNewPlayerGuideByID(id, 0);
        for (auto type : {GuideActionEventType::GAE_START, GuideActionEventType::GAE_FINISH,
                          GuideActionEventType::GAE_FAILED})
            RegisterGuideEvent(*row, type);
    }
}

void GuideManager::RegisterGuideEvent(const Tab_NewPlayerGuide& tabGuide, GuideActionEventType type) {
    struct Kind {
        std::string (*name)(const Tab_NewPlayerGuide*);
        EventHandler handler;
    };
    // In the order of GuideActionEventType, whose value is the index below. A new event type needs
    // its entry at the matching place.
    const Kind kinds[] = {
        {&GetGuideActionStartEventName, EventHandler::Of<&GuideManager::OnActionEventStart>(this)},
        {&GetGuideActionFinishEventName, EventHandler::Of<&GuideManager::OnActionEventFinish>(this)},
        {&GetGuideActionFailedEventName, EventHandler::Of<&GuideManager::OnActionEventFailed>(this)},
    };
    const Kind& kind = kinds[static_cast<size_t>(type)];
    const std::string name = kind.name(&tabGuide);
    // Two rows with the same script would give the same names. The first keeps them, and the
    // second is logged and gets no handler.
    if (m_GuideEventDic.emplace(name, tabGuide.Id).second)
        Singleton<GameEventManager>::GetInstance()->RegisterEventHandler(name, kind.handler);
    else
        LogUtil::ErrorLog("register guide event name is repeated, guideId: {0} eventName: {1}", tabGuide.Id,
                          name);
}

void GuideManager::OnActionEventStart(Args paramArr) {
    const auto guide = m_GuideEventDic.find(paramArr.Get<std::string>(0));
    if (guide == m_GuideEventDic.end())
        return;
    ReleaseGuideAction(); // what it left waiting still runs
    CreateGuideAction(guide->second);
}

void GuideManager::OnActionEventFinish(Args paramArr) {
    // A finish event that belongs to another guide, or comes when none runs, is ignored.
    if (!m_CurGuideAction || paramArr.Get<std::string>(0) != m_CurGuideAction->FinishEventName())
        return;
    // Read before the release, which clears the action's row.
    const int32_t nextGuideId = m_CurGuideAction->TabNewPlayerGuide()->NextGuideId;
    // Drops the steps still waiting, so that they don't run into the next guide.
    CleanUpActionEvent();
    m_CurGuideAction->OnActionFinish();
    ReleaseGuideAction();
    CleanUpActionEvent(); // what the script began at the end
    CreateGuideAction(nextGuideId);
}

// The guide stays the current one after a failure; what follows is left to its script.
void GuideManager::OnActionEventFailed(Args paramArr) {
    if (m_CurGuideAction && paramArr.Get<std::string>(0) == m_CurGuideAction->FailedEventName())
        m_CurGuideAction->OnActionFailed();
}

// An id without a row ends the chain: no guide is created and Update stops.
void GuideManager::CreateGuideAction(int32_t guideId) {
    const Tab_NewPlayerGuide* row = TableManager::GetNewPlayerGuideByID(guideId, 0);
    if (row) {
        m_CurGuideAction = PooledTool::Create<GuideAction>();
        m_CurGuideAction->Init(*row);
    }
    // The start may have finished the guide, and with it the chain. A guide that it led to keeps this one's
    // time.
    m_bIsCanUpdate = row && m_CurGuideAction;
    // The table has milliseconds: 3000 becomes 3 seconds. Update takes 0 and -1 alike as no time
    // limit.
    m_fCurAutoTriggerNextGuideTime =
        m_bIsCanUpdate ? static_cast<float>(row->AutoTriggerNextGuideTime) * 0.001f : -1;
    m_fCurTime = 0;
    m_bIsCurGuideTriggered = false;
}

// The member is cleared before the release, so whatever the release sets off finds no current
// guide.
void GuideManager::ReleaseGuideAction() {
    GuideAction* action = m_CurGuideAction;
    m_CurGuideAction = nullptr;
    PooledTool::Release(action);
}

void GuideManager::Update() {
    if (!m_bIsCanUpdate)
        return;
    if (m_CurGuideAction)
        m_CurGuideAction->Tick();
    const float deltaTime = Clock::DeltaTime();
    // From seconds to whole milliseconds: a frame of 0.0167 counts as 16.
    UpdateActionEvent(static_cast<uint32_t>(deltaTime * 1000));
    // Asked again, because the tick or a delayed step may have ended the guide in this same frame.
    if (!m_CurGuideAction || m_bIsCurGuideTriggered || m_fCurAutoTriggerNextGuideTime <= 0)
        return;
    m_fCurTime += deltaTime;
    if (m_fCurTime <= m_fCurAutoTriggerNextGuideTime)
        return;
    // Set before the event goes out, so it is sent once. Afterwards would be too late: a handler
    // that has already started the next guide cleared the flag for it, and this would mark that
    // guide as triggered.
    m_bIsCurGuideTriggered = true;
    // The same event as a script's finish, so a guide that runs out of time also goes through
    // OnActionEventFinish.
    GameEventDispatch::DispatchEventToCGuide(m_CurGuideAction->FinishEventName(), Value());
}

} // namespace client
