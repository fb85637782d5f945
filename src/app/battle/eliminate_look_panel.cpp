/*
 * Ends the client through GameProcedure when the one who is out chooses to leave.
 */
#include "app/battle/eliminate_look_panel.h"

#include "app/procedure/game_procedure.h"

namespace client {

CLIENT_COMPONENT_FIELDS(EliminateLookPanel)
CLIENT_COMPONENT_METHODS(EliminateLookPanel, Leave)

void EliminateLookPanel::Leave() {
    GameProcedure::Quit();
}

} // namespace client
