/*
 * Takes show actions from logic and hands them to the processer, at once or later from one of two
 * ring queues. The Enqueue methods fill a record, and TryEnqueueEventAction picks its way by
 * urgency, replay and turn stamp. Update first runs the late records whose turn has come, then
 * those that were in the wait list when it got there. Both stop when the frame's time is used up,
 * and the rest keeps its place.
 */
#include "event/async_show_center.h"

#include "core/profiler_helper.h"
#include "event/lockstep_view.h"
#include "event/pre_show_detector.h"

namespace client {

namespace {

bool IsSound(ShowActionType type) {
    return type == ShowActionType::OBJ_PLAY_SOUND || type == ShowActionType::OBJ_STOP_SOUND ||
           type == ShowActionType::OBJ_PLAY_COMMUNICATION_SOUND;
}

// Summoned units are shown one turn later than everything else, but for their coming and going, and for their
// sounds and effects: what strikes is gone in the same turn.
uint32_t TurnStamp(ShowActionType showActionType, ObjType objType) {
    // A stamp of 0 sends the record to the wait list, any other to the late queue.
    if (objType != ObjType::OBJ_SUMMONED || IsSound(showActionType) ||
        showActionType == ShowActionType::OBJ_PLAY_EFFECT || showActionType == ShowActionType::OBJ_CREATE ||
        showActionType == ShowActionType::OBJ_DESTROY || showActionType == ShowActionType::OBJ_PRE_CREATE ||
        showActionType == ShowActionType::OBJ_PRE_DESTORY)
        return 0;
    return LockstepView::Get().CurProcessTurnId();
}

// The record only refers to the caller's name and values. That is enough for an immediate action;
// Push copies them for the others.
ShowActionData Record(ShowActionType type, Args paramArr, bool isImmediate = false,
                      std::string_view eventName = {}) {
    ShowActionData data;
    data.ActionType = type;
    data.EventName = eventName;
    data.ObjectParamArr = paramArr;
    data.IsImmediateShow = isImmediate || PreShowDetector::IsPlaying(); // a preview answers the finger
    return data;
}

} // namespace

void AsyncShowCenter::ActionQueue::Reserve(size_t count) {
    if (count <= m_Slots.size())
        return;
    std::vector<QueuedAction> slots(count);
    // Unrolls the ring so that the oldest record lands in slot 0. Swapping carries the buffers
    // along instead of copying them.
    for (size_t i = 0; i < m_Size; ++i)
        std::swap(slots[i], m_Slots[(m_Head + i) % m_Slots.size()]);
    m_Slots = std::move(slots);
    m_Head = 0;
}

void AsyncShowCenter::ActionQueue::Push(const ShowActionData& data) {
    // Grows from 0 to 16, then to 48; a full list of 5120 grows to 10256.
    if (m_Size == m_Slots.size())
        Reserve(m_Size * 2 + 16);
    QueuedAction& slot = m_Slots[(m_Head + m_Size++) % m_Slots.size()];
    // The copied data still refers to the caller's memory. Until PopInto points it to the slot's
    // own copies, only its plain values may be read, as Update does with LogicTurnId.
    slot.data = data;
    slot.name = data.EventName;
    slot.params.assign(data.ObjectParamArr.begin(), data.ObjectParamArr.end());
}

// The queue must not be empty. The swap leaves the buffers of the previous record in the slot for
// a later Push. The references are set only afterwards, because a short name lies inside the
// string object and moves with it.
void AsyncShowCenter::ActionQueue::PopInto(QueuedAction& record) {
    std::swap(record, m_Slots[m_Head]);
    m_Head = --m_Size == 0 ? 0 : (m_Head + 1) % m_Slots.size();
    record.data.EventName = record.name;
    record.data.ObjectParamArr = record.params;
}

void AsyncShowCenter::ActionQueue::Clear() {
    // Drops the values but keeps the slots and their memory.
    for (; m_Size > 0; --m_Size)
        m_Slots[(m_Head + m_Size - 1) % m_Slots.size()].params.clear();
    m_Head = 0;
}

void AsyncShowCenter::Init() {
    m_CurProcessTurnId = 0;
    m_WaitShowActionList.Reserve(5120);
    m_LateShowActionQueue.Reserve(256);
    m_Processer->Init();
}

void AsyncShowCenter::CleanUp() {
    m_WaitShowActionList.Clear();
    m_LateShowActionQueue.Clear();
    // A handler may get here in the middle of Update. With the count at 0 its loop ends, rather
    // than popping from an empty list.
    m_PassCount = 0;
}

void AsyncShowCenter::Release() {
    CleanUp();
    m_Processer->Release();
}

void AsyncShowCenter::Update() {
    const LockstepView& lockstep = LockstepView::Get();
    // Queued records stay where they are and are shown once this is over.
    if (lockstep.IsOnReplaying() || lockstep.Reconnecting())
        return;

    m_CurProcessTurnId = lockstep.CurProcessTurnId();
    while (m_LateShowActionQueue.Size() > 0) {
        if (ProfilerHelper::IsElapsedTimeOverLimit())
            return;
        // A record stamped 10 still waits in turn 11 and runs in turn 12. The oldest is in front,
        // so when it has to wait, the others do too.
        if (m_LateShowActionQueue.Front().LogicTurnId + 1 >= m_CurProcessTurnId)
            break;
        Run(m_LateShowActionQueue);
    }

    // What the handlers queue waits for the next frame.
    m_PassCount = m_WaitShowActionList.Size();
    while (m_PassCount > 0 && !ProfilerHelper::IsElapsedTimeOverLimit()) {
        --m_PassCount;
        Run(m_WaitShowActionList);
    }
}

void AsyncShowCenter::Run(ActionQueue& queue) {
    // The record leaves the queue before it is processed, as a handler may queue more and thereby
    // make the slots move.
    queue.PopInto(m_Running);
    m_Processer->ProcessAction(m_Running.data);
    // Lets go of the values now, not when the next record comes.
    m_Running.params.clear();
}

void AsyncShowCenter::TryEnqueueEventAction(const ShowActionData& data) {
    // Runs inside the caller's call, ahead of all that is queued and even during a replay.
    if (data.IsImmediateShow) {
        m_Processer->ProcessAction(data);
    } else if (LockstepView::Get().IsOnReplaying()) {
        // Sounds are dropped, since they would otherwise pile up and be heard together after the
        // replay. The others go to the wait list whatever their stamp.
        if (!IsSound(data.ActionType))
            m_WaitShowActionList.Push(data);
    } else {
        (data.LogicTurnId != 0 ? m_LateShowActionQueue : m_WaitShowActionList).Push(data);
    }
}

void AsyncShowCenter::EnqueueAction(ShowActionType showActionType, Args paramArr) {
    TryEnqueueEventAction(Record(showActionType, paramArr));
}

void AsyncShowCenter::EnqueueImmediateAction(ShowActionType showActionType, Args paramArr) {
    TryEnqueueEventAction(Record(showActionType, paramArr, true));
}

void AsyncShowCenter::EnqueueActionByObj(ShowActionType showActionType, int32_t objId, ObjType objType,
                                         Args paramArr) {
    ShowActionData data = Record(showActionType, paramArr);
    data.ObjId = objId;
    data.ObjType = objType;
    data.LogicTurnId = TurnStamp(showActionType, objType);
    TryEnqueueEventAction(data);
}

void AsyncShowCenter::EnqueueActionWithValues(ShowActionType showActionType, int32_t objId, ObjType objType,
                                              int32_t intParam1, int32_t intParam2, int32_t intParam3,
                                              int32_t intParam4, int32_t intParam5, int32_t intParam6,
                                              int32_t intParam7, int32_t intParam8, int32_t intParam9,
                                              int32_t intParam10) {
    // The numbers travel in the record itself, so there is no list to copy.
    ShowActionData data = Record(showActionType, {});
    data.ObjId = objId;
    data.ObjType = objType;
    data.LogicTurnId = TurnStamp(showActionType, objType);
    data.IntParam1 = intParam1;
    data.IntParam2 = intParam2;
    data.IntParam3 = intParam3;
    data.IntParam4 = intParam4;
    data.IntParam5 = intParam5;
    data.IntParam6 = intParam6;
    data.IntParam7 = intParam7;
    data.IntParam8 = intParam8;
    data.IntParam9 = intParam9;
    data.IntParam10 = intParam10;
    TryEnqueueEventAction(data);
}

// The name may be a temporary: it is either used or copied before this returns.
void AsyncShowCenter::EnqueueC2CEventAction(std::string_view strEventName, Args paramArr) {
    TryEnqueueEventAction(Record(ShowActionType::UI_EVENT_C2C, paramArr, false, strEventName));
}

void AsyncShowCenter::EnqueueC2CImmediateEventAction(std::string_view strEventName, Args paramArr) {
    TryEnqueueEventAction(Record(ShowActionType::UI_EVENT_C2C, paramArr, true, strEventName));
}

void AsyncShowCenter::EnqueueC2LEventAction(std::string_view strEventName, Args paramArr) {
    TryEnqueueEventAction(Record(ShowActionType::UI_EVENT_C2L, paramArr, false, strEventName));
}

void AsyncShowCenter::EnqueueC2LImmediateEventAction(std::string_view strEventName, Args paramArr) {
    TryEnqueueEventAction(Record(ShowActionType::UI_EVENT_C2L, paramArr, true, strEventName));
}

} // namespace client
