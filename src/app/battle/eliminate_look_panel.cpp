#include "app/battle/eliminate_look_panel.h"

#include "net/net_work_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(EliminateLookPanel)
CLIENT_COMPONENT_METHODS(EliminateLookPanel, Leave)

void EliminateLookPanel::Leave() {
    NetWorkManager::Instance().QuitBattle(); // or the lobby would lead him back
}

} // namespace client
