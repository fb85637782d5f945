/*
 * Loads the settings, then the tables, and then has BattleMap keep the maps of the copy scenes.
 */
#include "battle/battle_files.h"

#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "navigation/battle_map.h"

namespace client {

bool BattleFiles::Load(GlobalSettings& settings) {
    if (!GlobalConfig::Load(settings) || !TableManager::InitTable())
        return false;
    // Needs the tables loaded above. Only the first row of each id counts, and a scene without a
    // row is passed over.
    for (const auto& [id, rows] : TableManager::GetCopyScene())
        if (const Tab_SceneClass* scene = TableManager::GetSceneClassByID(rows[0]->SceneId, 0))
            BattleMap::Keep(scene->ResName);
    return true;
}

} // namespace client
