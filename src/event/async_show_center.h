#pragma once

#include "core/game_component.h"
#include "event/show_action_processer.h"

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace client {

// The bridge from logic to what is shown. Logic queues show actions and never waits for them; once a frame,
// after everything else, they run in order of arrival until the frame's time is used up. While a battle is
// replayed or reconnected nothing queued is shown.
class AsyncShowCenter final : public IGameFrameComponent {
public:
    void Init() override;
    void Update() override;
    void CleanUp(); // when a battle is left
    void Release() override;

    void EnqueueAction(ShowActionType showActionType, Args paramArr);
    void EnqueueImmediateAction(ShowActionType showActionType, Args paramArr);
    void EnqueueActionByObj(ShowActionType showActionType, int32_t objId, ObjType objType, Args paramArr);
    void EnqueueActionWithValues(ShowActionType showActionType, int32_t objId, ObjType objType,
                                 int32_t intParam1 = -1, int32_t intParam2 = -1, int32_t intParam3 = -1,
                                 int32_t intParam4 = -1, int32_t intParam5 = -1, int32_t intParam6 = -1,
                                 int32_t intParam7 = -1, int32_t intParam8 = -1, int32_t intParam9 = -1,
                                 int32_t intParam10 = -1);
    // Events for code handlers and for the scripts.
    void EnqueueC2CEventAction(std::string_view strEventName, Args paramArr = {});
    void EnqueueC2CImmediateEventAction(std::string_view strEventName, Args paramArr = {});
    void EnqueueC2LEventAction(std::string_view strEventName, Args paramArr = {});
    void EnqueueC2LImmediateEventAction(std::string_view strEventName, Args paramArr = {});

    // The same with the values written in place: EnqueueAction(type, {id, 1.5f}).
    using List = std::initializer_list<Value>;
    void EnqueueAction(ShowActionType showActionType, List paramArr) {
        EnqueueAction(showActionType, Span(paramArr));
    }
    void EnqueueImmediateAction(ShowActionType showActionType, List paramArr) {
        EnqueueImmediateAction(showActionType, Span(paramArr));
    }
    void EnqueueActionByObj(ShowActionType showActionType, int32_t objId, ObjType objType, List paramArr) {
        EnqueueActionByObj(showActionType, objId, objType, Span(paramArr));
    }
    void EnqueueC2CEventAction(std::string_view strEventName, List paramArr) {
        EnqueueC2CEventAction(strEventName, Span(paramArr));
    }
    void EnqueueC2CImmediateEventAction(std::string_view strEventName, List paramArr) {
        EnqueueC2CImmediateEventAction(strEventName, Span(paramArr));
    }
    void EnqueueC2LEventAction(std::string_view strEventName, List paramArr) {
        EnqueueC2LEventAction(strEventName, Span(paramArr));
    }
    void EnqueueC2LImmediateEventAction(std::string_view strEventName, List paramArr) {
        EnqueueC2LImmediateEventAction(strEventName, Span(paramArr));
    }

private:
    // Owns what the record points to.
    struct QueuedAction {
        ShowActionData data;
        std::string name;
        ValueList params;
    };

    // First in, first out. Its records keep their buffers for the next use, so that it soon stops allocating.
    class ActionQueue {
    public:
        void Reserve(size_t count);
        size_t Size() const { return m_Size; }
        const ShowActionData& Front() const { return m_Slots[m_Head].data; }
        void Push(const ShowActionData& data);
        void PopInto(QueuedAction& record);
        void Clear();

    private:
        std::vector<QueuedAction> m_Slots; // a ring
        size_t m_Head = 0;
        size_t m_Size = 0;
    };

    static Args Span(List list) { return Args(list.begin(), list.size()); }
    void TryEnqueueEventAction(const ShowActionData& data);
    void Run(ActionQueue& queue);

    uint32_t m_CurProcessTurnId = 0;
    ActionQueue m_WaitShowActionList;
    ActionQueue m_LateShowActionQueue; // records with a LogicTurnId, shown once the turn after that is done
    size_t m_PassCount = 0;            // of the wait list, still to run in this frame
    QueuedAction m_Running;
    ShowActionProcesser* m_Processer = Singleton<ShowActionProcesser>::GetInstance();
};

} // namespace client
