/*
 * Answers what is far, which way the camera looks at a place and where effects hang, from the
 * values others have written here.
 */
#include "show/shown_scene.h"

#include "config/settings/global_config.h"

#include <algorithm>
#include <cmath>

namespace client {

bool ShownScene::IsFar(const Vector3& position) const {
    // Height doesn't count. If the configured distance is 20 and SeenRadius 25, something 22 away
    // is still near.
    const float away = std::hypot(position.x - FocusPos.x, position.z - FocusPos.z);
    return IsFocused &&
           away >= std::max(static_cast<float>(GlobalConfig::EffectOptimizeDistance()), SeenRadius);
}

Vector3 ShownScene::GetCameraDirOffset(const Vector3& position, float length) const {
    if (!HasCamera)
        return AXIS_Z;
    // As high means within 1 unit.
    if (std::abs(CameraPos.y - position.y) <= 1)
        return {};
    return Normalized(Vector3{position.x - CameraPos.x, 0, position.z - CameraPos.z}) * length;
}

Node* ShownScene::EffectNode(std::string_view name) const {
    if (!EffectRoot)
        return nullptr;
    Node* node = EffectRoot->Find(name);
    return node ? node : Node::Create(std::string(name), EffectRoot);
}

} // namespace client
