/*
 * Builds the template for a loaded model: a plain MeshRenderer if it has no parts, else a node for
 * each part, a skinned renderer and, if there are clips, a player that starts with the first as
 * its default.
 */
#include "engine/render/model.h"

#include "engine/animation/animation_player.h"
#include "engine/render/renderer.h"
#include "engine/scene/template.h"

namespace client {

AssetPtr Model::MakeTemplate() {
    // Held weakly: while somebody keeps the template it is shared, afterwards it is built anew.
    if (AssetPtr made = m_Template.lock())
        return made;
    // "Models/Tree.v2.glb" gives "Tree": what follows the last slash, up to the first dot.
    std::string name = Name().substr(Name().rfind('/') + 1);
    MeshPtr mesh = std::static_pointer_cast<Mesh>(shared_from_this());
    AssetPtr made = Template::Make(name.substr(0, name.find('.')), [&](Node& root) {
        if (parts.empty()) {
            root.AddComponent<MeshRenderer>()->m_Mesh = mesh;
            return;
        }
        std::vector<Node*> nodes;
        for (const Part& part : parts) {
            // Parents come earlier in the list, so the parent's node has been made by now.
            nodes.push_back(Node::Create(part.name, part.parent < 0 ? &root : nodes[size_t(part.parent)]));
            nodes.back()->SetLocalPlace(part.position, part.rotation, part.scale);
        }
        auto renderer = root.AddComponent<SkinnedMeshRenderer>();
        renderer->m_Mesh = mesh;
        for (int32_t bone : bones)
            renderer->m_Bones.push_back(nodes[size_t(bone)]);
        if (clips.empty())
            return;
        auto player = root.AddComponent<AnimationPlayer>();
        player->m_Clips = clips;
        player->m_DefaultClip = clips[0];
    });
    m_Template = made;
    return made;
}

} // namespace client
