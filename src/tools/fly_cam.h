#pragma once

#include "core/math/float_types.h"
#include "engine/scene/node.h"

namespace client {

// Marks the way of a flying camera: its own node and all that show below it.
class WaypointCam : public Component {
    CLIENT_COMPONENT(WaypointCam, Component)
public:
    static inline std::vector<Ref<Node>> waypoints; // of the marker that woke last
    Color WaypointsColor{1, 0, 0, 1};
    bool draw = true; // for editors of scenes

    void Awake() override;
};

// Flies its node, a camera's, around that way.
class FlyCam : public Component {
    CLIENT_COMPONENT(FlyCam, Component)
public:
    int32_t currentWaypoint = 0;
    float rotateSpeed = 1;
    float moveSpeed = 10;    // units a second
    float magnitudeMax = 10; // from here on a waypoint is reached

    void Update() override;
};

} // namespace client
