/*
 * Goes through the asset bundles of the build, loads their entries by path through BundleManager,
 * and builds and destroys the scenes among them. The bundle files themselves are opened just to
 * learn which paths they hold. An exception from one entry is noted with its path and the walk
 * goes on, so one run can name several broken assets. Logged errors and the endings seen are
 * judged after the walk.
 */
#include "engine/assets/bundle_manager.h"
#include "engine/assets/bundled_assets.h"
#include "engine/assets/data_asset.h"
#include "engine/scene/template.h"
#include "files/asset_bundle_file.h"
#include "files/file_helper.h"
#include "support/error_lines.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

namespace client {
namespace {

void BuildScene(const std::string& file, const std::string& text) {
    const TextTree tree = TextTree::Parse(text, file);
    // The builder works in steps and has to be done before its nodes are taken.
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
    for (const auto& file :
         std::filesystem::recursive_directory_iterator(FileHelper::StreamingAssetsPath())) {
        if (file.path().extension() != ".bundle" || file.path().filename() == "lua.bundle")
            continue;
        const AssetBundleFile bundle(*FileHelper::ReadFileBytes(file.path(), true));
        for (const AssetBundleFile::Entry& entry : bundle.Entries()) {
            const std::filesystem::path path = entry.path;
            SCOPED_TRACE(path);
            try {
                const AssetPtr asset = BundleManager::LoadAssetAt(path);
                EXPECT_NE(asset, nullptr);
                // The cast to a reference throws when a scene comes as another kind of asset, and
                // the catch below reports it.
                if (path.extension() == ".scene")
                    BuildScene(path, dynamic_cast<const DataAsset&>(*asset).bytes);
                // Reached only when loading and building threw nothing.
                endings.insert(path.extension());
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
        }
    }
    EXPECT_EQ(errors.Take(), "");
    // Without this a folder with no bundles would pass, as the loop would have nothing to check;
    // so it fails eight times.
    for (const char* ending :
         {".scene", ".template", ".material", ".shader", ".gltf", ".anim", ".atlas", ".ogg"})
        EXPECT_TRUE(endings.contains(ending)) << ending;
}

} // namespace
} // namespace client
