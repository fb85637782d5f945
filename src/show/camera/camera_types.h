#pragma once

#include "core/enum_members.h"

namespace client {

CLIENT_ENUM(CameraModeType, TYPE_NULL = 0, TYPE_FOLLOW_PLAYER = 1, TYPE_FOLLOW_ANIM = 2, TYPE_FOLLOW_DRAG = 3,
            TYPE_FOLLOW_LIMITDRAG = 4);

// Who asks for a zoom: the battle and its scripts, a skill, or the size of the band.
CLIENT_ENUM(CameraZoomCtrlType, TYPE_SCENE = 0, TYPE_SKILL = 1, TYPE_MERCOUNT = 2);

} // namespace client
