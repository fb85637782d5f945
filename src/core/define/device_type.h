#pragma once

#include "core/enum_members.h"

// What the client runs on and where it comes from. The numbers are stored in tables, settings and messages.
namespace client {

// A column of the update-address list.
CLIENT_ENUM(DeviceType, Other = 0, iOS = 1, Android = 2);

// Sent at the login.
CLIENT_ENUM(MediaChannelType, Release = 0, Debug = 1, AppStore = 2, GooglePlay = 3);

// Frames per second.
CLIENT_ENUM(GameTargetFrame, FRAME_30 = 30, FRAME_60 = 60);

// Scenes with a fixed key in the scene table.
CLIENT_ENUM(SceneDefine, SCENE_LOBBY = 0, SCENE_LOADING = 1);

} // namespace client
