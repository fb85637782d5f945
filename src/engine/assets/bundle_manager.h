#pragma once

#include "core/async_process_info.h"
#include "core/my_action.h"
#include "core/value.h"
#include "engine/assets/asset_bundle.h"
#include "engine/assets/ui_path_data.h"
#include "engine/scene/routine.h"

#include <map>
#include <optional>
#include <vector>

namespace client {

enum class AtlasType : int32_t { AT_Misc = 0, AT_Loading = 1, AT_ALL = 2 };

// Takes the loaded asset, or none, and what the caller gave along.
using LoadBundleFinish =
    MyAction<const AssetPtr&, const Value& /*param1*/, const Value& /*param2*/, const Value& /*param3*/>;

// Loads asset bundles and keeps them as long as their kind is needed. Bundle files are scrambled containers
// in the bundle folder, the save root's before the packaged ones. What was taken out of a bundle outlives it
// with whoever holds it, so no release here breaks anything in use. Main thread only.
class BundleManager {
public:
    // By the full path, as GetBundlePath returns it.
    using BundleTable = std::map<std::string, AssetBundlePtr>;

    static std::string GetBundlePath(const std::string& subFolder, const std::string& localName,
                                     std::string_view suffix = "");
    // The manifest's name of a bundle.
    static std::string GetBundlePathWithoutRootFolder(const std::string& subFolder,
                                                      const std::string& localName, std::string_view suffix);
    static std::string GetLoadAssetName(const std::string& strName); // what follows the last "/"

    // None, and an error is logged, when there is no such bundle. A request is always made, and ends without
    // one.
    static AssetBundlePtr SyncLoadBundleByPath(const std::string& filePath, bool bIsCompressBundle);
    static std::shared_ptr<AssetBundleRequest> AsyncLoadBundleByPath(const std::string& filePath,
                                                                     bool bIsCompressBundle);
    static AssetBundlePtr SyncLoadBundleByName(const std::string& resName, bool bIsCompressBundle);
    static Routine AsyncLoadBundleByName(std::string resName, bool bIsCompressBundle,
                                         LoadBundleFinish delFinish);

    // A record's progress is that of the bundle being loaded times the factor.
    static Routine AsyncLoadAssetBundle(std::string pathRoot, std::string fileName, BundleTable& abDic,
                                        AsyncProcessInfoPtr asyncProcessInfo, float fMulParam);
    static Routine AsyncLoadRootBundleMainfest(AsyncProcessInfoPtr asyncProcessInfo, float fMulParam);
    static Routine AsyncLoadCommonBaseBundle(AsyncProcessInfoPtr asyncProcessInfo, float fMulParam);
    static Routine AsyncLoadLogicBaseABRes();
    static Routine AsyncLoadScene(std::string sceneName, AsyncProcessInfoPtr api, float fMulParam);

    // Answers with the panel's template, the panel and the two parameters.
    static void LoadUI(const LoadBundleFinish& delFinish, const UIPathData& param1, const Value& param2,
                       const Value& param3, bool bAsync);
    static void SyncLoadUIABObj(const std::string& subFolder, const UIPathData& uiData,
                                const LoadBundleFinish& delFinish, const Value& param1, const Value& param2);
    static Routine AsyncLoadUIABObj(std::string subFolder, UIPathData uiData, LoadBundleFinish delFinish,
                                    Value param1, Value param2);

    static AssetPtr SyncLoadAsset(const std::string& bundleName, const std::string& assetName,
                                  AssetType assetType);
    static Routine AsyncLoadAsset(std::string bundleName, std::string assetName, AssetType assetType,
                                  LoadBundleFinish delFinish);
    static std::string GetLoadAssetLoadBundlePath(const std::string& bundleName, AssetType assetType,
                                                  AssetClass& loadType, AssetBundlePtr& assetBundle);
    // Sounds, animations and textures are used as they are; their bundles stay loaded.
    static bool IsInstantiatedLoadABType(AssetClass loadType);

    static bool CheckIsLoadedBundle(const std::string& bundlePath);
    static void ReleaseLogicBundle() { s_LogicBundleDic.clear(); }
    static void ReleaseUIAtlasBundle(AtlasType atlasType);
    static void ReleaseSceneBundle() { s_SceneBundleDic.clear(); }
    static void DoUnloadUnuseBundle();
    static void LoadSceneFinish() { ReleaseSceneBundle(); }
    // Forgets everything, the manifest included.
    static void CleanUp();
    // For ResourceManager, which tells what it does.
    static bool ForgetChanged(const std::function<bool(const std::string& bundle)>& isChanged);

    // By its path below data/. None when there is no such asset; throws when it can't be read.
    static AssetPtr LoadAssetAt(std::string path);
    // By its path without the ending. None, also when a bundle of that name may be elsewhere.
    static AssetPtr LoadBuiltInAsset(const std::string& path, AssetClass loadType);
    static std::string GetBundlePathOfAsset(const std::string& path);

private:
    static AssetBundlePtr FindLoadedBundle(const std::string& bundlePath);
    static BundleTable& TableFor(const UIPathData& uiData, bool bAsync); // where a panel's atlases are kept
    // What the panel needs and the table lacks. None, and an error is logged, without a manifest.
    static std::optional<std::vector<std::string>> MissingFor(const UIPathData& uiData,
                                                              const BundleTable& table);
    static AssetPtr TakeAsset(const AssetBundlePtr& bundle, const std::string& name, AssetClass loadType);

    static std::unique_ptr<AssetBundleManifest> s_RootBundleManifest;
    static BundleTable s_CommonBaseBundleDic;     // for the whole process
    static BundleTable s_SceneBundleDic;          // scenes and what they need
    static BundleTable s_MiscUIAtlasBundleDic;    // what ordinary panels need
    static BundleTable s_LoadingUIAtlasBundleDic; // what loading panels need
    static BundleTable s_LogicBundleDic;          // of assets that are used as they are
};

} // namespace client
