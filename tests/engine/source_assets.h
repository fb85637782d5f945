/*
 * Loads assets for tests straight from the source data folder and keeps each one by its path,
 * while scene texts are never found.
 */
#pragma once

#include "engine/render/font.h"
#include "engine/render/shader.h"
#include "support/source_data.h"

#include <map>

namespace client {

// Reads shaders and fonts from where the build takes them.
class SourceAssets : public AssetSource {
public:
    AssetPtr LoadAsset(std::string_view path) override {
        // Creates an empty entry for a new path. A path that leads to no file keeps it, so the
        // file is looked for again next time.
        AssetPtr& asset = m_Assets[std::string(path)];
        // Has to come before the test for "Font/", which this path would pass too.
        if (!asset && path == "Font/Main.ttc")
            asset = MainFont();
        else if (!asset && path.starts_with("Font/"))
            asset = std::make_shared<Font>(std::string(path), ReadFile(SourceData() / path));
        else if (!asset && std::filesystem::exists(SourceData() / path))
            asset = std::make_shared<Shader>(path, ReadFile(SourceData() / path));
        return asset;
    }
    bool LoadSceneText(std::string_view, std::string&) override { return false; }

    static std::shared_ptr<Font> MainFont() {
        // Read once and shared by all SourceAssets objects, not just kept in one map.
        static auto s_Font = std::make_shared<Font>("Main", ReadFile(SourceData() / "Font/Main.ttc"));
        return s_Font;
    }

private:
    std::map<std::string, AssetPtr> m_Assets;
};

} // namespace client
