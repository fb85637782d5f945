/*
 * Answers requests for assets and scene texts from BundleManager, making a scene's name "a" into
 * the path "Scene/a.scene".
 */
#include "engine/assets/bundled_assets.h"

#include "engine/assets/bundle_manager.h"
#include "engine/assets/data_asset.h"

namespace client {

BundledAssets::~BundledAssets() {
    // Unregisters before the bundles go, so that no request arrives during the cleanup.
    Set(nullptr);
    BundleManager::CleanUp();
}

AssetPtr BundledAssets::LoadAsset(std::string_view path) {
    return BundleManager::LoadAssetAt(std::string(path));
}

bool BundledAssets::LoadSceneText(std::string_view name, std::string& text) {
    auto scene = std::dynamic_pointer_cast<DataAsset>(LoadAsset("Scene/" + std::string(name) + ".scene"));
    if (scene)
        text = scene->bytes;
    return scene != nullptr;
}

} // namespace client
