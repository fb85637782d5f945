#include "app/procedure/scene_root_behaviour.h"

#include "app/procedure/game_procedure.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SceneRootBehaviour)

void SceneRootBehaviour::Start() {
    if (GameProcedure::CheckNeedStartUp())
        GameProcedure::StartUp({});
    else
        GameProcedure::EnterScene({});
}

// At the client's end the application object may have gone before its scene.
void SceneRootBehaviour::OnDestroy() {
    if (!GameProcedure::CheckNeedStartUp())
        GameProcedure::ExitScene({});
}

} // namespace client
