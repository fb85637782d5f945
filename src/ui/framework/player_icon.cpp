#include "ui/framework/player_icon.h"

namespace client {

CLIENT_COMPONENT_FIELDS(PlayerIcon)

} // namespace client
