#pragma once

#include "config/tables/tab_message_box.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/value.h"
#include "engine/animation/tweener.h"
#include "ui/framework/ui_controller_base.h"

#include <deque>
#include <functional>
#include <optional>

namespace client {

// Messages that show one after the other. Its row tells how long each shows at least while others wait, at
// most when none does, and how long it may wait itself.
class MessageTipQueue {
public:
    struct MessageBox {
        const Tab_MessageBox* table;
        ValueList objects; // to be put into the text
        float time = 0;    // seconds of waiting, then of showing
    };
    std::function<void(const MessageBox&)> ShowMessageAction;
    std::function<void()> EachMessageEndAction, CloseMessageAction;
    // Played before and after each message, which doesn't count as showing.
    std::vector<Ref<Tweener>> openTweeners, closeTweeners;
    float openTweenerTime = 0, closeTweenerTime = 0;

    // What waits already waits no second time, and what shows stays as long again.
    void Add(const Tab_MessageBox& row, const ValueList& args);
    int32_t GetMessageCount() const { return int32_t(m_messageBoxList.size()); } // that wait
    void ClearBoxList() { m_messageBoxList.clear(); }
    void Reset();
    void Step(float seconds);

private:
    void Control();
    bool EndCurrent(); // false while it is still going away
    void StartPhase(const std::vector<Ref<Tweener>>& tweens, float seconds);
    bool IsTweenOver() const { return m_curTweenTime <= 0; }

    std::deque<MessageBox> m_messageBoxList;
    std::optional<MessageBox> m_curMessageBox;
    float m_curTweenTime = 0; // what is left of the phase
    bool m_closeTweenTip = false;
};

// Base of the panels that show such messages.
template <typename T>
class UIMessageTipBase : public UIControllerBase<T> {
    CLIENT_COMPONENT(UIMessageTipBase, UIControllerBase<T>)
public:
    // An unknown id is no message.
    void ShowMessage(int32_t msgTabId, const ValueList& args) {
        if (const Tab_MessageBox* row = TableManager::GetMessageBoxByID(msgTabId, 0)) {
            m_Queue.Add(*row, args);
            m_Queue.Step(0); // before a frame shows the last one again
        }
    }
    int32_t GetMessageCount() const { return m_Queue.GetMessageCount(); }

    void OnEnable() override { m_Queue.Reset(); }
    void Update() override { m_Queue.Step(Clock::DeltaTime()); }

protected:
    MessageTipQueue m_Queue;
};

template <typename T>
CLIENT_COMPONENT_TYPE(UIMessageTipBase<T>, "UIMessageTipBase")

} // namespace client
