/*
 * Opens the tutorial's battle with hidden tribe models and a welcome event, and sends each death
 * to elimination.
 */
#include "battle/flow/modes/combat_logic_guide.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "event/event_define.h"

namespace client {

void CombatLogic_Guide::OnCombatOpen() {
    CombatLogic_Base::OnCombatOpen();
    HideTribeModels();
    GameEventDispatch::DispatchEventToCGuide(CCEventDefine::GSE_WelcomeCombatGuide, Value());
}

// The force flag has no say here.
void CombatLogic_Guide::OnCombatTribeDie(Obj_Tribe& objTribe, bool) {
    TryEliminatePlayer(&objTribe);
}

} // namespace client
