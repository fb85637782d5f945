#pragma once

#include "bridge/guide/guide_action.h"
#include "core/game_component.h"
#include "core/singleton.h"
#include "event/time_event_pool.h"

#include <map>
#include <string>

namespace client {

enum class GuideActionEventType : int32_t { GAE_START = 0, GAE_FINISH = 1, GAE_FAILED = 2 };

// The tutorial: a chain of guides, each a row of the guide table and a script. A guide starts, fails and
// finishes by events that anybody may raise, and its finish starts the next. One runs at a time.
class GuideManager final : public IGameFrameComponent {
public:
    using StepAction = TimeEventAction<Value>;

    void Init() override; // once the tables are loaded; again after each later load
    void Update() override;
    void Release() override;

    // Runs a step of the running guide after so many milliseconds of frames; without a delay at once. The
    // guide's end cancels what still waits.
    template <typename... P>
    void PushTimeEvent(uint32_t nDelayTime, StepAction myAction, P&&... params) {
        if (m_TimeEventPool)
            m_TimeEventPool->PushEvent(nDelayTime, 1, -1, std::move(myAction), std::forward<P>(params)...);
    }

    void BreakOff(); // the battle that it guides through is left

    GuideAction* CurGuideAction() const { return m_CurGuideAction; } // none between guides

    // Empty without a row.
    static std::string GetGuideActionStartEventName(const Tab_NewPlayerGuide* tabGuide);
    static std::string GetGuideActionFinishEventName(const Tab_NewPlayerGuide* tabGuide);
    static std::string GetGuideActionFailedEventName(const Tab_NewPlayerGuide* tabGuide);

private:
    void RegisterGuideEvents();
    void RegisterGuideEvent(const Tab_NewPlayerGuide& tabGuide, GuideActionEventType type);
    void OnActionEventStart(Args paramArr);
    void OnActionEventFinish(Args paramArr);
    void OnActionEventFailed(Args paramArr);

    void CreateGuideAction(int32_t guideId);
    void ReleaseGuideAction();
    void UpdateActionEvent(uint32_t uDeltaTimeMS) { m_TimeEventPool->Tick(uDeltaTimeMS); }
    void CleanUpActionEvent() { m_TimeEventPool->RecycleAllActionEvents(); }

    bool m_bIsCanUpdate = false;
    std::map<std::string, int32_t, std::less<>> m_GuideEventDic; // the guide of each event
    Ref<GuideAction> m_CurGuideAction;                           // owned; scripts may release it
    // In seconds. A guide that has a time finishes by itself.
    float m_fCurAutoTriggerNextGuideTime = -1;
    float m_fCurTime = 0;
    bool m_bIsCurGuideTriggered = false;
    TimeEventPool<Value>* m_TimeEventPool = nullptr; // owned
};

} // namespace client
