/*
 * Tells the resource manager how to find a model's path by its id, then lets each part of the
 * layer set up its own actions.
 */
#include "show/show_layer.h"

#include "config/tables/tab_model.h"
#include "config/tables/table_manager.h"
#include "engine/assets/resource_manager.h"

namespace client {

void ShowLayer::Start() {
    ResourceManager::SetModelPaths([](int32_t modelId) -> std::optional<std::string> {
        const Tab_Model* row = TableManager::GetModelByID(modelId, 0);
        // Without a row there is no path.
        return row ? std::optional(row->ResPath) : std::nullopt;
    });
    HandleSceneActions();
    HandleObjectActions();
    HandleCameraActions();
    HandleEffectActions();
    HandleSoundActions();
}

} // namespace client
