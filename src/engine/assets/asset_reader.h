#pragma once

#include "engine/assets/asset_type.h"
#include "engine/scene/asset.h"
#include "files/asset_bundle_file.h"

namespace client {

// Makes assets from files; the ending says what a file is.
class AssetReader {
public:
    static AssetClass ClassOf(std::string_view ending);
    // Throws std::runtime_error naming the file. The bundle may hold others that this one refers to.
    static AssetPtr Read(const AssetBundleFile::Entry& entry, const AssetBundleFile& bundle);
};

} // namespace client
