#pragma once

#include "core/async_process_info.h"
#include "engine/assets/resource_manager.h"

namespace client {

// Loads and makes ahead, behind the loading panels, what a battle would otherwise stop for.
namespace ScenePreload {

using Info = std::shared_ptr<ResAsyncInfo>;

// One asset after the other, so that the panel goes on moving.
Routine AsyncPreloadBaseAndLobbyResource(AsyncProcessInfoPtr info); // at the launch
Routine AsyncPreloadLobbyResource();
Routine AsyncPreloadBattleModelResource(Info info);
Routine AsyncPreloadBattleEffectResource(Info info);
Routine AsyncPreloadBattleSoundResource(Info info);

// Once the battle's scene is there: makes copies and parks them. One of each is shown for a frame, since
// shaders and meshes reach the graphics device when they are first drawn; EndPreCreate takes them away again.
void PreCreate();
void EndPreCreate();

} // namespace ScenePreload

} // namespace client
