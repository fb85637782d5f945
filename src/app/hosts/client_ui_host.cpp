/*
 * Forwards what panels ask for to the platform, the game's procedure and the engine; the login
 * panel opens only where BuildConfig says there is a service.
 */
#include "app/hosts/client_ui_host.h"

#include "app/platform/platform_helper.h"
#include "app/procedure/game_procedure.h"
#include "core/build_config.h"
#include "engine/engine.h"

namespace client {

// Who plays alone has nowhere to sign in.
void ClientUIHost::ShowLoginPanel() {
    if (BuildConfig::HasService())
        PlatformHelper::ShowLoginPanel();
}
void ClientUIHost::ContinueLaunch() {
    GameProcedure::ContinueLaunch();
}
void ClientUIHost::ForceUpdate() {
    GameProcedure::ForceUpdate();
}
void ClientUIHost::Quit() {
    Engine::Quit();
}

} // namespace client
