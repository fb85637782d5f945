#pragma once

#include "core/enum_members.h"
#include "engine/math/curve.h"
#include "engine/scene/asset.h"

#include <memory>
#include <string>

namespace client {

// What follows the end of a clip. DEFAULT means what the clip itself says; CLAMP_FOREVER stays at its end.
CLIENT_ENUM(WrapMode, DEFAULT = 0, ONCE = 1, LOOP = 2, PING_PONG = 4, CLAMP_FOREVER = 8);

// One member that a clip moves.
struct ClipTrack {
    std::string path; // of the node, from the animated one down; empty for that one itself
    // "position", "rotation" (a quaternion), "euler", "scale", "active" or "[Light].m_Intensity"
    std::string member;
    int32_t width = 0; // numbers of its values, in the order in which templates write them
    CurveOf<Vector4> values;
    std::vector<std::pair<float, std::string>> texts; // each from its time on, for what isn't made of numbers
};

// How a tree of nodes moves. As text:
//
//     length = 1.2
//     wrap = LOOP
//     node Chest/Arm
//         euler = 0: 0 0 0, 0.6: 0 0 40, 1.2: 0 0 0
//         [UISprite].m_SpriteName = step 0: Hand, 0.6: Fist
//         [MeshRenderer].m_Materials = 0: Model/Skin.material; Model/Hair.material
//
// Curve in engine/math tells how values are written.
class AnimationClip : public Asset {
public:
    AnimationClip() = default;
    // Throws FormatError naming file and line. A member's kind is known only where the clip is played.
    AnimationClip(std::string_view text, std::string_view file);

    float length = 0; // seconds
    WrapMode wrapMode = WrapMode::ONCE;
    std::vector<ClipTrack> tracks;
};

// Between quaternions, each time the short way round.
CurveOf<Vector4> RotationCurve(std::vector<CurveOf<Vector4>::Key> keys, bool isStep = false);

using AnimationClipPtr = std::shared_ptr<AnimationClip>;

} // namespace client
