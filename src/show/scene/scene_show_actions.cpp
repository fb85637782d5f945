#include "event/show_handlers.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/show_layer.h"

namespace client {

void ShowLayer::HandleSceneActions() {
    HandleShow<Show::SceneEnableShowTribeModel>([](const Show::SceneEnableShowTribeModel& action) {
        ObjBehaviourManager::Instance().EnableShowTribeModel(action.IsEnableShow);
    });
}

} // namespace client
