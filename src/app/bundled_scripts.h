#pragma once

#include "engine/assets/asset_bundle.h"
#include "script/script_state.h"

namespace client {

// The scripts out of their bundle.
class BundledScripts : public ScriptSource {
public:
    BundledScripts();
    std::vector<std::string> Files() override;
    std::optional<std::string> Read(const std::string& path) override;

private:
    AssetBundlePtr m_Bundle;
};

} // namespace client
