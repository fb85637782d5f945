/*
 * Starts the application if that is still to be done, and otherwise reports the scene as entered.
 */
#include "app/scene_root_behaviour.h"

#include "app/game_procedure.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SceneRootBehaviour)

void SceneRootBehaviour::Start() {
    if (GameProcedure::CheckNeedStartUp())
        GameProcedure::StartUp({});
    else
        GameProcedure::EnterScene({});
}

} // namespace client
