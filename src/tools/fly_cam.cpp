/*
 * Flies a camera's node round a shared list of waypoints, which a WaypointCam fills from its own
 * tree as it wakes.
 */
#include "tools/fly_cam.h"

#include "core/clock.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(WaypointCam, WaypointsColor, draw)
CLIENT_COMPONENT_FIELDS(FlyCam, currentWaypoint, rotateSpeed, moveSpeed, magnitudeMax)

static void Collect(Node* node) {
    WaypointCam::waypoints.push_back(node);
    for (Node* child : node->Children()) {
        if (child->IsActiveSelf())
            Collect(child);
    }
}

void WaypointCam::Awake() {
    waypoints.clear();
    Collect(GetNode());
}

void FlyCam::Update() {
    auto& way = WaypointCam::waypoints;
    std::erase_if(way, [](const Ref<Node>& waypoint) { return !waypoint; });
    if (way.empty())
        return;
    const auto count = static_cast<int32_t>(way.size());
    // The list may have been refilled or have lost nodes since the last update, so the index has
    // to be brought back into range.
    currentWaypoint = std::clamp(currentWaypoint, 0, count - 1);
    Node* camera = GetNode();
    const Vector3 ahead = way[static_cast<size_t>(currentWaypoint)]->Position() - camera->Position();
    const float distance = Length(ahead);
    if (distance > 0)
        camera->SetRotation(Slerp(camera->Rotation(), Quaternion::Looking(ahead),
                                  std::clamp(Clock::DeltaTime() * rotateSpeed, 0.0f, 1.0f)));
    // Moves where the camera looks, not straight at the waypoint, so it flies in curves;
    // magnitudeMax spares it an exact hit.
    camera->SetPosition(camera->Position() + camera->Forward() * (moveSpeed * Clock::DeltaTime()));
    if (distance < magnitudeMax)
        currentWaypoint = (currentWaypoint + 1) % count;
}

} // namespace client
