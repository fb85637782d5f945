/*
 * Makes effect nodes from table rows and gives them back to the resource manager. Create loads and
 * places a new node, while Template keeps one for each effect id below a cache node and returns it
 * again on later calls. Both return null when there is nothing to give, so callers must check.
 */
#include "show/effects/effect_instances.h"

#include "config/tables/tab_effect.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/renderer.h"
#include "show/shown_scene.h"

#include <array>
#include <string>

namespace client::EffectInstances {

Node* Create(int32_t effectId, Node* parent) {
    const Tab_Effect* row = TableManager::GetEffectByID(effectId, 0);
    if (row == nullptr)
        return nullptr;
    Node* effect = ResourceManager::NewObject(row->ABPath, AssetType::EFFECT, true, row->IsAutoDestroy);
    if (effect == nullptr) {
        LogUtil::ErrorLog("load effect failed, path {0}", row->ABPath);
        return nullptr;
    }
    effect->SetActive(true);
    effect->SetParent(parent, false);
    // Comes after SetParent, so that the row's place and angles count from the parent.
    effect->SetLocalPlace({row->PosX, row->PosY, row->PosZ},
                          Quaternion::FromEuler({row->RotationX, row->RotationY, row->RotationZ}), ONES);
    return effect;
}

Node* Template(int32_t effectId) {
    Node* cache = ShownScene::Current().EffectNode("Cache");
    if (cache == nullptr)
        return nullptr;
    // Create activates what it makes, so it is the inactive parent that keeps templates out of
    // sight.
    cache->SetActive(false);
    // The id serves as the key: effect 12 is kept under the name "12". A failed load leaves no
    // node, so the next call tries again.
    const std::string name = std::to_string(effectId);
    Node* known = cache->Find(name);
    if (known != nullptr)
        return known;
    Node* made = Create(effectId, cache);
    if (made != nullptr)
        made->SetName(name);
    return made;
}

void GiveBack(Ref<Node>& effect) {
    if (effect)
        ResourceManager::RecycleResource(effect);
    // Cleared so that a second call recycles nothing.
    effect = nullptr;
}

std::vector<MaterialPtr> OwnMaterials(const Node* effect) {
    std::vector<MaterialPtr> materials;
    for (Renderer* renderer : effect->GetComponentsBelow<Renderer>(true))
        for (const MaterialPtr& material : renderer->Materials())
            materials.push_back(material);
    return materials;
}

void SetColor(Material& material, const Color& color) {
    for (const std::string_view name : std::array{"_Color", "Color", "_TintColor"})
        if (material.HasProperty(name))
            material.SetColor(name, color);
}

} // namespace client::EffectInstances
