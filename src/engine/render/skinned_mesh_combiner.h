#pragma once

#include "engine/render/renderer.h"

namespace client {

// Makes one skinned mesh of several, so that a dressed character is drawn at one go.
class SkinnedMeshCombiner {
public:
    // Gives the skeleton one renderer, in place of the one it has, that shows all the given renderers' meshes
    // on the skeleton's own bones: with a single material and an atlas of the parts' textures, or with a
    // sub-mesh and a material for each of theirs. The parts stay as they are. False when there is no
    // skeleton. Throws std::runtime_error naming the model, before anything has changed, when a renderer has
    // fewer materials than sub-meshes or a bone that the skeleton lacks.
    static bool CombineObject(Node* skeleton, const std::vector<SkinnedMeshRenderer*>& mesheRenders,
                              bool combineMaterial);

    // Throws as the former does for parts that the skeleton can't wear.
    static void CheckFits(Node* skeleton, const std::vector<SkinnedMeshRenderer*>& parts);

    // Adds to `source` one skinned mesh made of all active ones below it, on their own bones.
    static Node* Combine(Node* source);
};

} // namespace client
