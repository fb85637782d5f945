#pragma once

#include "event/listening.h"
#include "event/lockstep_view.h"
#include "event/show_actions.h"
#include "ui/framework/ui_define.h"

namespace client {

// Has the battle's news told: hears each as an event and opens its panel, after the turns and in order. What
// happens while a battle catches up is dropped: who comes back doesn't get everything at once.
class MessageTipLogic {
public:
    static MessageTipLogic& Instance();
    void Start();
    void Release() { m_Listening.End(); }

private:
    enum class When { NOW, ALSO_LATER }; // what tells how things stand waits until the battle has caught up

    template <auto Method, typename Signature>
    void Tell(const Event<Signature>& news, const UIPathData& panel, When when = When::NOW);
    void Open(const Event<void()>& news, const UIPathData& panel);
    void Close(const Event<void()>& news, const UIPathData& panel);
    void Show(const Event<void(bool)>& news, const UIPathData& panel);

    Listening m_Listening;
};

} // namespace client
