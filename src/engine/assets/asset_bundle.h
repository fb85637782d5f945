#pragma once

#include "engine/assets/asset_type.h"
#include "engine/scene/asset.h"
#include "engine/scene/async_operation.h"
#include "files/asset_bundle_file.h"

#include <map>

namespace client {

// A loaded bundle. It keeps the assets taken out of it; once it is gone, each lives as long as somebody holds
// it. Main thread only.
class AssetBundle : public Asset {
public:
    // Throws FormatError for bytes that are no bundle.
    explicit AssetBundle(std::string bytes) : m_File(std::move(bytes)) {}

    // By the name of its file, without folders and ending, in any letter case. Of files that differ only in
    // their endings a template is the one meant. None when there is none; throws when it can't be read.
    AssetPtr LoadAsset(std::string_view name, AssetClass wanted = AssetClass::ANY);
    AssetPtr LoadAssetAt(std::string_view path); // below data/

    const AssetBundleFile& File() const { return m_File; }

    // The asset of that path, if anybody still holds it.
    static AssetPtr FindLoaded(std::string_view path);

private:
    AssetPtr Load(const AssetBundleFile::Entry& entry);

    AssetBundleFile m_File;
    std::map<std::string_view, AssetPtr> m_Assets; // by path
};

using AssetBundlePtr = std::shared_ptr<AssetBundle>;

// A bundle on its way.
struct AssetBundleRequest : AsyncOperation {
    explicit AssetBundleRequest(AssetBundlePtr loaded) : bundle(std::move(loaded)) {}
    bool IsDone() const override { return true; }
    AssetBundlePtr bundle;
};

} // namespace client
