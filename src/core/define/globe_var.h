#pragma once

#include <cstdint>

namespace client::GlobeVar {

inline constexpr int32_t INVALID_ID = -1;
inline constexpr uint64_t INVALID_GUID = 0;
inline constexpr int32_t NORMAL_CONVERT_SIZE = 1000;

// Scene nodes.
inline constexpr const char* ModelTransName = "Model";
inline constexpr const char* DestroyModelTransName = "DestroyModel"; // a model that is being replaced
inline constexpr const char* EffectPointPath = "EffectPoint";
inline constexpr const char* LiftPointPath = "LiftPoint"; // where attached objects sit

// Scene layers.
inline constexpr const char* LayerDefault = "Default";
inline constexpr const char* LayerPath = "PathLayer";
inline constexpr const char* LayerWall = "WallLayer";
inline constexpr const char* LayerMainPlayer = "MainPlayer";
inline constexpr const char* LayerOtherPlayer = "OtherPlayer";
inline constexpr const char* LayerOtherObj = "OtherObj";
inline constexpr const char* LayerOtherSceneObj = "OtherSceneObj";

inline constexpr float CONNECT_TIMEOUT = 30.0f;
inline constexpr float CONNECT_WAIT_DELAY = 1.0f;
inline constexpr const char* CUR_ANIM_KEY = "curAnim";
inline constexpr const char* NEXT_ANIM_KEY = "nextAnim";
inline constexpr const char* CYCLE_OFFSET_KEY = "CycleOffset";

} // namespace client::GlobeVar
