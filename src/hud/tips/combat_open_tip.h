#pragma once

#include "engine/animation/tweener.h"
#include "event/event_records.h"
#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// Counts down to the battle's start.
class CombatOpenTipManager : public UIControllerBase<CombatOpenTipManager> {
    CLIENT_COMPONENT(CombatOpenTipManager, UIControllerBase<CombatOpenTipManager>)
public:
    Ref<UILabel> m_Label, m_EffectLabel; // the count, in two layers with tweens of their own
    Ref<UILabel> m_TipLabel;             // what is counted

    // The last text names the time after which the panel closes.
    void ShowTip(const Events::CombatOpen& count);

private:
    Routine CloseAfter(float seconds);
};

} // namespace client
