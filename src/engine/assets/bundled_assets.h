#pragma once

#include "engine/scene/asset.h"

namespace client {

// Gives scenes and templates what they name, out of the bundles. No bundle stays loaded after it.
class BundledAssets : public AssetSource {
public:
    BundledAssets() { Set(this); }
    ~BundledAssets() override;

    AssetPtr LoadAsset(std::string_view path) override;
    bool LoadSceneText(std::string_view name, std::string& text) override;
};

} // namespace client
