/*
 * Decides what a tribe's death leads to in the field. Either he is out through TryEliminatePlayer,
 * or he is only down: the kill is recorded, the tip shown and a grave made. The elimination branch
 * returns early, so no death goes both ways.
 */
#include "battle/flow/modes/combat_logic_field.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

void CombatLogic_Field::OnCombatTribeDie(Obj_Tribe& objTribe, bool bForceEliminate) {
    if (objTribe.IsEliminated())
        return;
    if (CombatUtil::IsCurrentModePK() || bForceEliminate ||
        CheckTeamAllDieExceptPlayer(objTribe.GetTeamType(), objTribe.ObjID())) {
        TryEliminatePlayer(&objTribe);
        return;
    }
    // If no killer is found, no kill is recorded, but tip and grave still follow.
    if (const Obj_Tribe* killer = ObjManager::Instance().Find<Obj_Tribe>(objTribe.KillerObjId()))
        CombatManager::Instance().PlayerCombatDataContainer().RecordKillData(killer, &objTribe,
                                                                             PlayerDieType::DOWN);
    ShowBattleKillTip(objTribe, false, false);
    CombatUtil::CreateGrave(&objTribe);
    if (objTribe.IsMainPlayer())
        CCEventDefine::ShowDeathBar.Dispatch(true);
}

} // namespace client
