#pragma once

#include "battle/world/scene_objects/obj_trigger.h"

namespace client {

// A model that is left on the map, such as a dead NPC's, until the poison takes it.
class Obj_SceneModel final : public Obj_Trigger {};

} // namespace client
