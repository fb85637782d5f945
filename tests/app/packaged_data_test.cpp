#include "engine/assets/bundle_manager.h"
#include "engine/assets/bundled_assets.h"
#include "engine/assets/data_asset.h"
#include "engine/scene/template.h"
#include "support/error_lines.h"
#include "support/source_data.h"

#include <gtest/gtest.h>

#include <set>

namespace client {
namespace {

void BuildScene(const std::string& file, const std::string& text) {
    const TextTree tree = TextTree::Parse(text, file);
    TemplateBuilder builder(tree, file);
    while (!builder.IsDone())
        builder.Step();
    for (Node* node : builder.Take())
        node->DestroyNow();
}

// With this build's packed data, as the client finds it.
TEST(PackagedDataTest, EverythingThatCanBeShownLoads) {
    BundledAssets assets;
    ErrorLines errors;
    std::set<std::string> endings;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SourceData())) {
        const std::filesystem::path path = entry.path().lexically_relative(SourceData());
        const std::string folder = *path.begin();
        if (!entry.is_regular_file() || folder == "Tables" || folder == "Config" || folder == "Lua" ||
            !path.has_parent_path())
            continue;
        SCOPED_TRACE(path);
        try {
            const AssetPtr asset = BundleManager::LoadAssetAt(path);
            EXPECT_NE(asset, nullptr);
            if (path.extension() == ".scene")
                BuildScene(path, dynamic_cast<const DataAsset&>(*asset).bytes);
            endings.insert(path.extension());
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
    }
    EXPECT_EQ(errors.Take(), "");
    for (const char* ending : {".scene", ".template", ".material", ".shader", ".gltf"})
        EXPECT_TRUE(endings.contains(ending)) << ending;
}

} // namespace
} // namespace client
