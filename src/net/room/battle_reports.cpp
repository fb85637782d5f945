/*
 * Passes the local player's rank and time on to be counted, under a battle type that is read from
 * the team size of the current scene's row.
 */
#include "net/room/battle_reports.h"

#include "battle/flow/combat_util.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"

namespace client {

void BattleReports::CountOwnResult(int32_t rank, uint32_t battleTime) {
    const int32_t sceneId = CombatUtil::GetCurBattleCopySceneId();
    const Tab_CopyScene* scene = TableManager::GetCopySceneByID(sceneId, 0);
    if (!scene) {
        LogUtil::ErrorLog("count battle settlement faild by CopyScene id {0}", sceneId);
        return;
    }
    // A PK battle counts as 1 whatever the row says; otherwise a row with 4 per team gives 4.
    const int32_t playersPerTeam = CombatUtil::IsCurrentModePK() ? 1 : scene->PlayerNumPerTeam;
    CombatUtil::CountBattleOver(rank, static_cast<BattleType>(playersPerTeam), battleTime);
}

} // namespace client
