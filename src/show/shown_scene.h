#pragma once

#include "engine/effects/effect_focus.h"
#include "engine/scene/node.h"

namespace client {

// What everything shown in a battle knows of its scene. The camera and the scene's manager write it, so that
// effects and objects need to know neither.
struct ShownScene final : EffectFocus {
    Ref<Node> EffectRoot; // what effects without an owner's node hang below
    bool IsFocused = false;
    Vector3 FocusPos;    // what the camera looks at
    Vector3 FollowedPos; // where whoever it follows stands
    bool HasCamera = false;
    Vector3 CameraPos;
    float SeenRadius = 0; // from the focus to the picture's farthest corner, on the ground

    static ShownScene& Current() {
        static ShownScene s_Current;
        return s_Current;
    }

    // Whether somebody out there would hardly be seen, so that his effects can rest.
    bool IsFar(const Vector3& position) const override;
    std::optional<Vector3> Place() const override {
        return IsFocused ? std::optional(FocusPos) : std::nullopt;
    }
    // From the camera to the position, level and of that length. None where the camera is as high.
    Vector3 GetCameraDirOffset(const Vector3& position, float length) const;
    // A node below the effects' root, made when it is first asked for.
    Node* EffectNode(std::string_view name) const;
};

} // namespace client
