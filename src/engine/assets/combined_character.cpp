/*
 * Builds characters that wear a set of clothes as one combined object. The clothes' models are
 * instantiated, their skinned meshes are merged onto a fresh skeleton, and an inactive copy of the
 * result is kept under a key made of the character and its clothes. NewObject and the preloading
 * then make their objects from that copy, so merging is done once for each key until
 * ResetCombined. SetModelPaths has to be called first, or no clothing id can be resolved.
 */
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/skinned_mesh_combiner.h"
#include "engine/scene/template.h"

namespace client {

namespace {

ResourceManager::ModelPaths s_ModelPaths;
std::map<std::string, Ref<Node>> m_CombinedObjectDic; // by clothes key

} // namespace

void ResourceManager::SetModelPaths(ModelPaths paths) {
    s_ModelPaths = std::move(paths);
}

// The order counts: "hero" with 3 and 7 gives "hero_3_7", while 7 and 3 give another key and thus
// another combined object.
std::string ResourceManager::GetClothResKey(const std::string& res, const std::vector<int32_t>& clothes) {
    std::string key = res;
    for (int32_t cloth : clothes)
        key += "_" + std::to_string(cloth);
    return key;
}

Node* ResourceManager::NewObject(const std::string& res, const std::vector<int32_t>& clothes,
                                 AssetType assetType, bool isCached, bool isAutoDestory) {
    Node* combined = GetCombinedResource(res, clothes, assetType);
    if (!combined) {
        LogUtil::ErrorLog("NewObject res {0} is null.", res);
        return nullptr;
    }
    return NewObject(combined, true, isCached, isAutoDestory);
}

void ResourceManager::SyncPreloadCombinedResource(const std::string& res, const std::vector<int32_t>& clothes,
                                                  int32_t count, AssetType assetType, bool,
                                                  bool isAutoDestory,
                                                  const InstanceObjFinish& onInstanceObjFinish) {
    Node* combined = GetCombinedResource(res, clothes, assetType);
    // Without a combined object the loop doesn't run and the callback isn't called.
    for (int32_t i = 0; combined && i < count; ++i) {
        Node* object = Node::Copy(combined);
        onInstanceObjFinish(object, {}, {}, {});
        // Parked after the callback has seen it, under the combined object's id, which ties the
        // copies to their source.
        Park(object, combined->Id(), isAutoDestory);
    }
}

// Built once for each set of clothes.
Node* ResourceManager::GetCombinedResource(const std::string& res, const std::vector<int32_t>& clothes,
                                           AssetType assetType) {
    // The reference stays valid while the object is built, as a std::map doesn't move its
    // elements. A failure leaves the entry empty, and the next call tries again.
    Ref<Node>& combined = m_CombinedObjectDic[GetClothResKey(res, clothes)];
    if (!combined)
        combined = NewObjectAndCombine(res, clothes, assetType);
    return combined;
}

Node* ResourceManager::NewObjectAndCombine(const std::string& res, const std::vector<int32_t>& clothes,
                                           AssetType assetType) {
    Node* skeleton = NewObject(res, assetType, false, true);
    if (!skeleton)
        return nullptr;
    std::vector<Node*> parts;
    std::vector<SkinnedMeshRenderer*> renderers;
    bool keepsOwnBody = false; // and wears the others over it
    for (int32_t id : clothes) {
        if (id < 0) { // plain clothes
            keepsOwnBody = true;
            continue;
        }
        std::optional<std::string> path = s_ModelPaths ? s_ModelPaths(id) : std::nullopt;
        if (!path) {
            LogUtil::ErrorLog("can not find Model by id " + std::to_string(id));
            continue;
        }
        if (path->empty()) { // the character has it on already
            keepsOwnBody = true;
            continue;
        }
        auto model =
            std::dynamic_pointer_cast<Template>(LoadResource(*path, AssetClass::ANY, AssetType::MODEL));
        if (!model) {
            LogUtil::ErrorLog("can not create Model by id " + std::to_string(id) + " path " + *path);
            continue;
        }
        // Noted before the check for fit, so a part that is turned down is still destroyed at the
        // end.
        parts.push_back(model->Instantiate());
        std::vector<SkinnedMeshRenderer*> found = parts.back()->GetComponentsBelow<SkinnedMeshRenderer>(true);
        try {
            SkinnedMeshCombiner::CheckFits(skeleton, found);
            renderers.insert(renderers.end(), found.begin(), found.end());
        } catch (const std::runtime_error& error) { // he wears the others
            LogUtil::ErrorLog(error.what());
        }
    }
    // The own body joins just when something is put over it; with no other renderers the skeleton
    // needs no merging. It goes to the front of the list.
    if (auto body = skeleton->GetComponent<SkinnedMeshRenderer>(); body && keepsOwnBody && !renderers.empty())
        renderers.insert(renderers.begin(), body);
    try {
        if (!renderers.empty()) // else it stays as it is
            SkinnedMeshCombiner::CombineObject(skeleton, renderers, true);
    } catch (const std::runtime_error& error) {
        LogUtil::ErrorLog(error.what());
    }
    // Not earlier, as the renderers being merged belong to these parts.
    for (Node* part : parts)
        part->DestroyNow();
    // The copy must be taken before the skeleton is destroyed. It is inactive because it serves as
    // a source for further copies.
    Node* combined = Node::Copy(skeleton);
    combined->SetActive(false);
    skeleton->Destroy();
    return combined;
}

void ResourceManager::ResetCombined() {
    // The table is emptied before the first node is destroyed, so a lookup during the loop can't
    // find one that is going away.
    for (const auto& [key, combined] : std::exchange(m_CombinedObjectDic, {})) {
        if (combined)
            combined->DestroyNow();
    }
}

} // namespace client
