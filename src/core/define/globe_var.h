#pragma once

// Nodes and layers that code finds by name.
namespace client::GlobeVar {

inline constexpr const char* ModelTransName = "Model"; // below an object's node, like the next two
inline constexpr const char* EffectPointPath = "EffectPoint";
inline constexpr const char* LiftPointPath = "LiftPoint"; // where attached objects sit

inline constexpr const char* LayerDefault = "Default";

} // namespace client::GlobeVar
