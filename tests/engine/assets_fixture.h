#pragma once

#include "engine/assets/bundled_assets.h"
#include "engine/assets/resource_manager.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene_fixture.h"
#include "files/data_container.h"
#include "support/temp_roots.h"
#include "support/wait_until.h"

#include <thread>

namespace client {

// Hosts the routines of a test.
class RoutineHost : public Component {
    CLIENT_COMPONENT(RoutineHost, Component)
};

// Has packaged assets of its own, and an application object for routines.
class PackedAssetsTest : public SceneTest {
protected:
    PackedAssetsTest() {
        Node* application = Node::Create("application");
        application->SurviveSceneLoads();
        CoroutineHelper::SetHost(application->AddComponent<RoutineHost>());
    }
    ~PackedAssetsTest() override { ResourceManager::Reset(); }

    // Puts the files, by their paths below data/, into the bundle that the first belongs to.
    static void AddBundle(const std::vector<AssetBundleFile::Entry>& files) {
        FileHelper::WriteFileBytes(BundleOf(files[0].path), AssetBundleFile::Pack(files), true);
    }
    static std::string BundleOf(std::string_view asset) {
        std::string path = BundleManager::GetBundlePathOfAsset(std::string(asset));
        size_t mark = path.find("!assets");
        if (mark != path.npos)
            path.replace(mark, 1, "/");
        return path;
    }
    static void AddManifest(const std::string& text) {
        std::string folder = FileHelper::GetInternalBundleFolder();
        FileHelper::WriteFileBytes(FileHelper::GetInnerFileLoadPath(folder + folder, true),
                                   AssetBundleFile::Pack({{AssetBundleManifest::ASSET_PATH, text}}), true);
    }

    // Runs frames until it is so; bundles are read meanwhile.
    template <typename F>
    static void RunUntil(F isDone) {
        WaitUntil(isDone, [] {
            Engine::RunFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        });
    }
    static void Run(const Routine& routine) {
        CoroutineHelper::StartCoroutine(routine);
        RunUntil([&] { return routine.IsDone(); });
    }

    // Whether the bundle of an asset is kept: only then the asset stays loaded when nobody holds it.
    static bool IsBundleKept(const std::string& assetPath) {
        BundleManager::LoadAssetAt(assetPath);
        return AssetBundle::FindLoaded(assetPath) != nullptr;
    }

    TempRoots m_Roots;
    BundledAssets m_Assets;
};

} // namespace client
