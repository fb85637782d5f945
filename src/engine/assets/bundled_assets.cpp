#include "engine/assets/bundled_assets.h"

#include "engine/assets/bundle_manager.h"
#include "files/file_helper.h"

namespace client {

BundledAssets::~BundledAssets() {
    Set(nullptr);
    BundleManager::CleanUp();
}

AssetPtr BundledAssets::LoadAsset(std::string_view path) {
    return BundleManager::LoadAssetAt(std::string(path));
}

// Reads the file anew, since other threads may not look into the loaded bundles.
bool BundledAssets::LoadSceneText(std::string_view name, std::string& text) {
    std::string path = "Scene/" + std::string(name) + ".scene";
    std::optional<std::string> bytes =
        FileHelper::ReadFileBytes(BundleManager::GetBundlePathOfAsset(path), true);
    if (!bytes)
        return false;
    AssetBundleFile bundle(std::move(*bytes));
    const AssetBundleFile::Entry* scene = bundle.Find(path);
    if (scene)
        text = scene->bytes;
    return scene != nullptr;
}

} // namespace client
