#pragma once

#include "core/define/device_type.h"

#include <cstdint>

namespace client {

// The scene that runs, for all who only ask. The application's scene changes write it.
struct RunningScene {
    static constexpr int32_t LOBBY = static_cast<int32_t>(SceneDefine::SCENE_LOBBY);
    static constexpr int32_t LOADING = static_cast<int32_t>(SceneDefine::SCENE_LOADING);

    int32_t SceneId = LOBBY;  // a key of the table SceneClass; all but the two above are battles
    int32_t CopySceneId = -1; // the battle's row, -1 outside of battles

    bool IsOnLobbyScene() const { return SceneId == LOBBY; }
    bool IsOnLoadingScene() const { return SceneId == LOADING; }
    bool IsOnBattleScene() const { return !IsOnLobbyScene() && !IsOnLoadingScene(); }

    static RunningScene& Current() {
        static RunningScene s_Current;
        return s_Current;
    }
};

} // namespace client
