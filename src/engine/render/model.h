#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/math/quaternion.h"
#include "engine/render/mesh.h"

namespace client {

// A model as its file describes it: a mesh and, where something in it moves, the nodes that move it.
class Model : public Mesh {
public:
    struct Part {
        std::string name;
        int32_t parent = -1; // an earlier one
        Vector3 position;
        Quaternion rotation;
        Vector3 scale = ONES;
    };
    std::vector<Part> parts;    // none: nothing in it moves
    std::vector<int32_t> bones; // which part each of the mesh's bones is
    std::vector<AnimationClipPtr> clips;

    // Its nodes, with what shows the mesh and a player for its clips.
    AssetPtr MakeTemplate() override;

private:
    std::weak_ptr<Asset> m_Template;
};

using ModelPtr = std::shared_ptr<Model>;

} // namespace client
