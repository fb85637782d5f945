/*
 * Finds, reads and keeps asset bundles. A name becomes a full path, the path is read into a bundle
 * at once or through a request that a coroutine awaits, and the bundle goes into one of five
 * static tables, which decides when it is released. Scenes and panels first ask the root manifest
 * which other bundles they need, so the manifest has to be loaded before them. Assets are then
 * taken out by name, or by their path below the data folder. The tables are plain maps without a
 * lock, and coroutines return to them after each wait.
 */
#include "engine/assets/bundle_manager.h"

#include "core/log_util.h"
#include "engine/scene/coroutine_helper.h"
#include "files/file_helper.h"

#include <algorithm>
#include <iterator>

namespace client {

namespace {

// These stand ahead of the tables below because COMMON_BUNDLES copies FOLDER_ATLAS during static
// initialization, which runs in the order of definition within a file.
const std::string FOLDER_ATLAS = "/atlas";
const std::string FOLDER_SCENE = "/scene";
const std::string FOLDER_UI = "/ui";

// What every screen needs stays loaded for the whole process, in the order of loading.
struct CommonBundle {
    std::string folder, name;
    float factor; // of the progress shown meanwhile
};
// The factor is multiplied with the caller's: for a caller's 0.5, the font bundle shows progress
// up to 0.15, the shader bundle up to 0.2 and the atlas up to 0.5.
const CommonBundle COMMON_BUNDLES[] = {
    {"/font", "main", 0.3f}, {"/shader", "commonshader", 0.4f}, {FOLDER_ATLAS, "parts", 1}};

// Where the bundles of each kind of asset lie. A bundle's own name may begin with more folders.
struct AssetPlace {
    AssetType type;
    std::string folder;
    AssetClass loadType;
};
// An empty folder means that the caller's bundle name starts right below the bundle root. The
// class in a row also decides whether the bundle stays loaded, by way of IsInstantiatedLoadABType.
const AssetPlace ASSET_PLACES[] = {
    {AssetType::DEFAULT, "", AssetClass::ANY},
    {AssetType::MODEL, "/model", AssetClass::ANY},
    {AssetType::EFFECT, "", AssetClass::ANY},
    {AssetType::SOUND, "", AssetClass::SOUND},
    {AssetType::TEXTURE, "/ui/texture", AssetClass::TEXTURE},
    {AssetType::UIMODEL, "/ui/model", AssetClass::ANY},
    {AssetType::TEXTURE2D, "/ui/texture/skin", AssetClass::TEXTURE},
    {AssetType::ANIM, "", AssetClass::ANIMATION},
};

std::string FileNameOf(const std::string& bundleName) {
    return bundleName + std::string(BUNDLE_EXTENSION);
}

// The manifest's bundle is named like the bundle folder and lies inside it, hence the folder
// twice: a folder "/x" would give "/x/x".
std::string ManifestPath() {
    std::string folder = FileHelper::GetInternalBundleFolder();
    return FileHelper::GetFileLoadPath(folder + folder, true);
}

// None both when the bundle lacks the manifest's text and when the text is malformed; only the
// second is logged here.
std::unique_ptr<AssetBundleManifest> ReadManifest(const AssetBundle& bundle) {
    try {
        const AssetBundleFile::Entry* text = bundle.File().Find(AssetBundleManifest::ASSET_PATH);
        return text ? std::make_unique<AssetBundleManifest>(text->bytes) : nullptr;
    } catch (const FormatError& error) {
        LogUtil::ErrorLog("{0} can't be read: {1}", ManifestPath(), error.what());
        return nullptr;
    }
}

// errorText must have places for the path, {0}, and the reason, {1}. A file that gives no bytes
// ends in null before any parsing, and a malformed one ends in null too, so callers have a single
// failure to check.
AssetBundlePtr ReadBundle(const std::string& filePath, bool bIsCompressBundle, const char* errorText) {
    std::optional<std::string> bytes = FileHelper::ReadFileBytes(filePath, bIsCompressBundle);
    if (!bytes)
        return nullptr;
    try {
        return std::make_shared<AssetBundle>(std::move(*bytes));
    } catch (const FormatError& error) {
        LogUtil::ErrorLog(errorText, filePath, error.what());
        return nullptr;
    }
}

// Panels that open together wait for the same atlas, which is decoded once.
std::shared_ptr<AssetBundleRequest> SharedRequest(const std::string& path) {
    // Weak pointers let a request go as soon as its last waiter drops it. The table thus joins
    // requests that overlap and is no cache: a later call for the same path finds an expired
    // pointer and starts anew.
    static std::map<std::string, std::weak_ptr<AssetBundleRequest>> s_OnTheirWay;
    std::weak_ptr<AssetBundleRequest>& known = s_OnTheirWay[path];
    std::shared_ptr<AssetBundleRequest> request = known.lock();
    // The new request is held by the local pointer before the weak one refers to it; stored in the
    // weak pointer alone, it would be gone at once.
    if (!request)
        known = request = BundleManager::AsyncLoadBundleByPath(path, true);
    return request;
}

// Shows a bundle's progress until it is there.
Routine Follow(std::shared_ptr<AssetBundleRequest> request, AsyncProcessInfoPtr info, float fMulParam) {
    // Waits for what is left of this frame's share before giving way, so a bundle that arrives
    // within it costs no frame.
    while (!request->WaitFor(FrameShare::Left())) { // mostly a moment, for which no frame need pass
        info->SetProgress(request->Progress() * fMulParam);
        co_await FrameShare();
    }
    // A failed request leaves the progress where it was. The caller has to look at
    // request->Bundle() itself, as nothing is returned.
    if (request->Bundle())
        info->SetProgress(fMulParam);
}

} // namespace

std::unique_ptr<AssetBundleManifest> BundleManager::s_RootBundleManifest;
BundleManager::BundleTable BundleManager::s_CommonBaseBundleDic;
BundleManager::BundleTable BundleManager::s_SceneBundleDic;
BundleManager::BundleTable BundleManager::s_MiscUIAtlasBundleDic;
BundleManager::BundleTable BundleManager::s_LoadingUIAtlasBundleDic;
BundleManager::BundleTable BundleManager::s_LogicBundleDic;

// ---- paths

std::string BundleManager::GetBundlePath(const std::string& subFolder, const std::string& localName,
                                         std::string_view suffix) {
    // The result is also the key in the tables, so the same bundle must give the same string on
    // each way here. Just localName is put into bundle case; subFolder and suffix are used as
    // given. The suffix is empty by default, so localName must then bring the extension itself.
    std::string path = FileHelper::GetInternalBundleFolder() + subFolder + "/" + ToBundleCase(localName);
    return FileHelper::GetFileLoadPath(path + std::string(suffix), false);
}

std::string BundleManager::GetBundlePathWithoutRootFolder(const std::string& subFolder,
                                                          const std::string& localName,
                                                          std::string_view suffix) {
    // Here subFolder has no leading slash, "ui" and not "/ui". The manifest's names have this
    // form, and GetBundlePath("", name) turns one into the full path: "atlas/hud" plus extension
    // gives the same key as folder "/atlas" with "hud" plus extension.
    return subFolder + "/" + ToBundleCase(localName) + std::string(suffix);
}

std::string BundleManager::GetLoadAssetName(const std::string& strName) {
    // Without a slash npos + 1 is 0, so the whole name is returned.
    return strName.substr(strName.rfind('/') + 1);
}

// ---- bundles

AssetBundlePtr BundleManager::SyncLoadBundleByPath(const std::string& filePath, bool bIsCompressBundle) {
    return ReadBundle(filePath, bIsCompressBundle, "LoadBundleByPath {0} error, exception: {1}");
}

std::shared_ptr<AssetBundleRequest> BundleManager::AsyncLoadBundleByPath(const std::string& filePath,
                                                                         bool bIsCompressBundle) {
    // The job captures copies, since the caller's path may be gone by the time it runs.
    return std::make_shared<AssetBundleRequest>([=] {
        AssetBundlePtr bundle =
            ReadBundle(filePath, bIsCompressBundle, "AsyncLoadBundleByPath {0} error, exception: {1}");
        // Decoding is part of the job, so whoever awaits the request gets a bundle whose pictures
        // have been through it already.
        if (bundle)
            bundle->DecodePictures();
        return bundle;
    });
}

AssetBundlePtr BundleManager::SyncLoadBundleByName(const std::string& resName, bool bIsCompressBundle) {
    return SyncLoadBundleByPath(GetBundlePath("", resName, BUNDLE_EXTENSION), bIsCompressBundle);
}

// The bool is ignored and the file is read as compressed. The bundle goes into the scene table and
// is released with the scenes. No table is asked first, so a second call reads the file again and
// replaces the entry. delFinish is called on failure too, with null.
Routine BundleManager::AsyncLoadBundleByName(std::string resName, bool, LoadBundleFinish delFinish) {
    std::string path = GetBundlePath("", resName, BUNDLE_EXTENSION);
    auto request = AsyncLoadBundleByPath(path, true);
    co_await request;
    if (request->Bundle())
        s_SceneBundleDic[path] = request->Bundle();
    delFinish(request->Bundle(), {}, {}, {});
}

// The strings are taken by value because they must survive the waits. abDic is a reference and has
// to outlive the coroutine, as the static tables do. A failed bundle gets no entry, so the next
// call tries it again.
Routine BundleManager::AsyncLoadAssetBundle(std::string pathRoot, std::string fileName, BundleTable& abDic,
                                            AsyncProcessInfoPtr asyncProcessInfo, float fMulParam) {
    std::string path = GetBundlePath(pathRoot, fileName);
    if (abDic.contains(path))
        co_return;
    auto request = AsyncLoadBundleByPath(path, true);
    co_await Follow(request, asyncProcessInfo, fMulParam);
    if (request->Bundle())
        abDic[path] = request->Bundle();
}

Routine BundleManager::AsyncLoadRootBundleMainfest(AsyncProcessInfoPtr asyncProcessInfo, float fMulParam) {
    if (s_RootBundleManifest)
        co_return;
    // The bundle is needed just for reading the manifest and is put into no table.
    auto request = AsyncLoadBundleByPath(ManifestPath(), true);
    co_await Follow(request, asyncProcessInfo, fMulParam);
    if (request->Bundle())
        s_RootBundleManifest = ReadManifest(*request->Bundle());
}

Routine BundleManager::AsyncLoadCommonBaseBundle(AsyncProcessInfoPtr asyncProcessInfo, float fMulParam) {
    // The manifest comes first, and the bundles are awaited one after another, which keeps the
    // order of the table.
    co_await AsyncLoadRootBundleMainfest(asyncProcessInfo, fMulParam);
    for (const CommonBundle& bundle : COMMON_BUNDLES)
        co_await AsyncLoadAssetBundle(bundle.folder, FileNameOf(bundle.name), s_CommonBaseBundleDic,
                                      asyncProcessInfo, fMulParam * bundle.factor);
}

// What every battle's panels need.
Routine BundleManager::AsyncLoadLogicBaseABRes() {
    const std::string path = GetBundlePath(FOLDER_ATLAS, FileNameOf("hud"));
    // Shared, so a panel that needs the same atlas at this moment waits for the same request. Once
    // the bundle is in the logic table, MissingFor passes over it.
    auto request = SharedRequest(path);
    co_await request; // while others go on loading
    if (request->Bundle())
        s_LogicBundleDic[path] = request->Bundle();
}

Routine BundleManager::AsyncLoadScene(std::string sceneName, AsyncProcessInfoPtr api, float fMulParam) {
    if (!s_RootBundleManifest) {
        LogUtil::ErrorLog("load assetbundle none root bundle manifest is null");
        api->FinishProcess(false);
        co_return;
    }
    co_await FrameShare();
    // The same scene goes by two names: this one, without the root, is for asking the manifest,
    // while the full path below is for the file and the table.
    std::string name = GetBundlePathWithoutRootFolder("scene", sceneName, BUNDLE_EXTENSION);
    for (const std::string& needed : s_RootBundleManifest->GetAllDependencies(name)) {
        std::string path = GetBundlePath("", needed);
        if (CheckIsLoadedBundle(path))
            continue;
        // A null entry counts as loaded in CheckIsLoadedBundle. That is why FindLoadedBundle has
        // to test the pointer as well as the key.
        s_SceneBundleDic[path] = SyncLoadBundleByPath(path, true); // a missing one is not tried again
        // These bundles are read synchronously, so frames get their turn between one and the next.
        co_await FrameShare();
    }
    std::string path = GetBundlePath(FOLDER_SCENE, sceneName, BUNDLE_EXTENSION);
    // A scene still in a table is not read again and goes straight on to FinishStageDone.
    if (!CheckIsLoadedBundle(path)) {
        auto request = AsyncLoadBundleByPath(path, true);
        co_await Follow(request, api, fMulParam);
        if (!request->Bundle())
            co_return;
        s_SceneBundleDic[path] = request->Bundle();
    }
    api->FinishStageDone();
}

// ---- panels

void BundleManager::LoadUI(const LoadBundleFinish& delFinish, const UIPathData& param1, const Value& param2,
                           const Value& param3, bool bAsync) {
    // The coroutine gets copies of all it needs and may answer after LoadUI has returned. The
    // synchronous way answers before.
    if (bAsync)
        CoroutineHelper::StartCoroutine(AsyncLoadUIABObj(FOLDER_UI, param1, delFinish, param2, param3));
    else
        SyncLoadUIABObj(FOLDER_UI, param1, delFinish, param2, param3);
}

// Decides how long a panel's atlases live. Loading panels have their own table either way.
// TYPE_NEVERDESTROY reaches the process-long table just when loaded synchronously; loaded
// asynchronously, its atlases go with those of ordinary panels and are dropped by
// ReleaseUIAtlasBundle.
BundleManager::BundleTable& BundleManager::TableFor(const UIPathData& uiData, bool bAsync) {
    if (uiData.uiType == UITYPE::TYPE_LOADING)
        return s_LoadingUIAtlasBundleDic;
    return uiData.uiType == UITYPE::TYPE_NEVERDESTROY && !bAsync ? s_CommonBaseBundleDic
                                                                 : s_MiscUIAtlasBundleDic;
}

// An empty list and no list differ: empty means that the panel can be loaded right away, none that
// it can't be loaded at all. Both callers then skip the loading but still call delFinish.
std::optional<std::vector<std::string>> BundleManager::MissingFor(const UIPathData& uiData,
                                                                  const BundleTable& table) {
    if (!s_RootBundleManifest) {
        LogUtil::ErrorLog("load assetbundle none : {0}", uiData.path);
        return std::nullopt;
    }
    std::vector<std::string> missing;
    std::string name = GetBundlePathWithoutRootFolder("ui", uiData.path, BUNDLE_EXTENSION);
    for (const std::string& needed : s_RootBundleManifest->GetAllDependencies(name)) {
        std::string path = GetBundlePath("", needed);
        // The scene table isn't asked. An atlas held just by a scene counts as missing, so the
        // panel's table gets its own hold on it before ReleaseSceneBundle drops the other.
        if (!s_CommonBaseBundleDic.contains(path) && !s_LogicBundleDic.contains(path) &&
            !table.contains(path))
            missing.push_back(std::move(path));
    }
    return missing;
}

void BundleManager::SyncLoadUIABObj(const std::string& subFolder, const UIPathData& uiData,
                                    const LoadBundleFinish& delFinish, const Value& param1,
                                    const Value& param2) {
    AssetPtr panel;
    BundleTable& table = TableFor(uiData, false);
    if (const auto missing = MissingFor(uiData, table)) {
        // The needed bundles enter the table before the panel is taken, so that FindLoadedBundle
        // finds them when the template's references are looked up by path. One that fails is left
        // out, and the panel is still tried.
        for (const std::string& path : *missing) {
            if (AssetBundlePtr bundle = SyncLoadBundleByPath(path, true))
                table.emplace(path, bundle);
        }
        // The panel's own bundle goes into no table; this pointer holds it while the template is
        // taken out.
        AssetBundlePtr bundle =
            SyncLoadBundleByPath(GetBundlePath(subFolder, uiData.path, BUNDLE_EXTENSION), true);
        panel = TakeAsset(bundle, uiData.path, AssetClass::TEMPLATE);
    }
    delFinish(panel, uiData, param1, param2);
}

Routine BundleManager::AsyncLoadUIABObj(std::string subFolder, UIPathData uiData, LoadBundleFinish delFinish,
                                        Value param1, Value param2) {
    AssetPtr panel;
    // The reference stays valid across the waits because the table is static. Clearing it
    // meanwhile removes entries, not the map.
    BundleTable& table = TableFor(uiData, true);
    if (const auto missing = MissingFor(uiData, table)) {
        // All at the same time, so that no frame passes for each.
        std::vector<std::shared_ptr<AssetBundleRequest>> needed;
        std::ranges::transform(*missing, std::back_inserter(needed), &SharedRequest);
        // Started before the first wait, so the panel's bundle loads alongside its atlases. It is
        // awaited last, when those that arrived are in the table.
        auto request = AsyncLoadBundleByPath(GetBundlePath(subFolder, uiData.path, BUNDLE_EXTENSION), true);
        // needed[i] belongs to (*missing)[i], as transform keeps the order. emplace leaves an
        // entry alone that another panel, waiting for the same request, has put there first.
        for (size_t i = 0; i < needed.size(); ++i) {
            co_await needed[i];
            if (needed[i]->Bundle())
                table.emplace((*missing)[i], needed[i]->Bundle());
        }
        co_await request;
        panel = TakeAsset(request->Bundle(), uiData.path, AssetClass::TEMPLATE);
    }
    delFinish(panel, uiData, param1, param2);
}

// ---- assets

std::string BundleManager::GetLoadAssetLoadBundlePath(const std::string& bundleName, AssetType assetType,
                                                      AssetClass& loadType, AssetBundlePtr& assetBundle) {
    auto place = std::ranges::find(ASSET_PLACES, assetType, &AssetPlace::type);
    // For a type without a row both output parameters stay as they were. The callers take the
    // empty path as a sign to read nothing, and end up with no asset and a logged error.
    if (place == std::end(ASSET_PLACES))
        return "";
    loadType = place->loadType;
    std::string path = GetBundlePath(place->folder, bundleName, BUNDLE_EXTENSION);
    // A texture may lie in a bundle that an open panel has loaded already. Other types are looked
    // for just in the logic table, which is also the second choice for textures.
    auto atlas = s_MiscUIAtlasBundleDic.find(path);
    if (assetType == AssetType::TEXTURE && atlas != s_MiscUIAtlasBundleDic.end())
        assetBundle = atlas->second;
    auto logic = s_LogicBundleDic.find(path);
    if (!assetBundle && logic != s_LogicBundleDic.end())
        assetBundle = logic->second;
    return path;
}

// ANY counts as instantiated, so the bundles of models and effects are not put into the logic
// table after loading, while those of sounds are.
bool BundleManager::IsInstantiatedLoadABType(AssetClass loadType) {
    return loadType != AssetClass::SOUND && loadType != AssetClass::ANIMATION &&
           loadType != AssetClass::TEXTURE;
}

AssetPtr BundleManager::SyncLoadAsset(const std::string& bundleName, const std::string& assetName,
                                      AssetType assetType) {
    AssetClass loadType = AssetClass::ANY;
    AssetBundlePtr bundle;
    std::string path = GetLoadAssetLoadBundlePath(bundleName, assetType, loadType, bundle);
    if (!bundle && !path.empty()) {
        bundle = SyncLoadBundleByPath(path, true);
        // Kept under the path that GetLoadAssetLoadBundlePath looks up, so the next asset from
        // this bundle needs no reading.
        if (bundle && !IsInstantiatedLoadABType(loadType))
            s_LogicBundleDic[path] = bundle;
    }
    if (!bundle)
        LogUtil::ErrorLog("BundleManager::LoadAsset failed. AssetBundle path is {0}", path);
    return TakeAsset(bundle, assetName, loadType);
}

Routine BundleManager::AsyncLoadAsset(std::string bundleName, std::string assetName, AssetType assetType,
                                      LoadBundleFinish delFinish) {
    AssetClass loadType = AssetClass::ANY;
    AssetBundlePtr bundle;
    std::string path = GetLoadAssetLoadBundlePath(bundleName, assetType, loadType, bundle);
    if (!bundle && !path.empty()) {
        // Not a shared request: two calls that overlap each read the file, and the later one's
        // bundle replaces the earlier in the table.
        auto request = AsyncLoadBundleByPath(path, true);
        co_await request;
        bundle = request->Bundle();
        if (bundle && !IsInstantiatedLoadABType(loadType))
            s_LogicBundleDic[path] = bundle;
    }
    // The asset's name goes along as the first parameter, so one callback can tell several loads
    // apart. It is called even when there is no asset.
    delFinish(TakeAsset(bundle, assetName, loadType), assetName, {}, {});
    if (!bundle)
        LogUtil::ErrorLog("BundleManager::LoadAsset failed. AssetBundle path is {0}", path);
}

// Turns a std::runtime_error from reading into null and a log line, so one broken asset doesn't
// end the coroutine or the caller. Folders in the name are cut off before the lookup.
AssetPtr BundleManager::TakeAsset(const AssetBundlePtr& bundle, const std::string& name,
                                  AssetClass loadType) {
    try {
        return bundle ? bundle->LoadAsset(GetLoadAssetName(name), loadType) : nullptr;
    } catch (const std::runtime_error& error) {
        LogUtil::ErrorLog("{0} can't be read: {1}", name, error.what());
        return nullptr;
    }
}

// ---- release

bool BundleManager::CheckIsLoadedBundle(const std::string& bundlePath) {
    return s_CommonBaseBundleDic.contains(bundlePath) || s_LogicBundleDic.contains(bundlePath) ||
           s_SceneBundleDic.contains(bundlePath);
}

void BundleManager::ReleaseUIAtlasBundle(AtlasType atlasType) {
    if (atlasType == AtlasType::AT_Misc || atlasType == AtlasType::AT_ALL)
        s_MiscUIAtlasBundleDic.clear();
    if (atlasType == AtlasType::AT_Loading || atlasType == AtlasType::AT_ALL)
        s_LoadingUIAtlasBundleDic.clear();
}

// The common bundles and the manifest stay, so scenes and panels can be loaded right afterwards.
void BundleManager::DoUnloadUnuseBundle() {
    ReleaseLogicBundle();
    ReleaseUIAtlasBundle(AtlasType::AT_ALL);
    ReleaseSceneBundle();
}

void BundleManager::CleanUp() {
    DoUnloadUnuseBundle();
    s_CommonBaseBundleDic.clear();
    s_RootBundleManifest.reset();
}

bool BundleManager::ForgetChanged(const std::function<bool(const std::string& bundle)>& isChanged) {
    // The tables go first, as they would still hold the old bundles. The manifest is then read
    // anew, so that the dependencies asked below are the current ones.
    CleanUp();
    const AssetBundlePtr manifest = SyncLoadBundleByPath(ManifestPath(), true);
    s_RootBundleManifest = manifest ? ReadManifest(*manifest) : nullptr;
    // Without a manifest nobody can tell what depends on what, so everything counts as stale, just
    // as when the shaders' bundle has changed.
    const bool isAllStale =
        !s_RootBundleManifest || isChanged(BundleNameOf("Shader/")); // which code and models name
    return AssetBundle::ForgetLoaded([&](const std::string& path) {
        const std::string name = BundleNameOf(path);
        // An asset is also stale when a bundle it depends on has changed: a panel is forgotten for
        // its new atlas even if its own bundle is the same. isAllStale must be tested first, as it
        // keeps a null manifest from being used.
        return isAllStale || isChanged(name) ||
               std::ranges::any_of(s_RootBundleManifest->GetAllDependencies(name), isChanged);
    });
}

// ---- assets by their paths

AssetBundlePtr BundleManager::FindLoadedBundle(const std::string& bundlePath) {
    for (const BundleTable* table : {&s_CommonBaseBundleDic, &s_SceneBundleDic, &s_MiscUIAtlasBundleDic,
                                     &s_LoadingUIAtlasBundleDic, &s_LogicBundleDic}) {
        auto found = table->find(bundlePath);
        if (found != table->end() && found->second)
            return found->second;
    }
    return nullptr;
}

AssetPtr BundleManager::LoadAssetAt(std::string path) {
    // The Entry is made just to ask for the ending. A path without one means a template, and the
    // ending has to be added before the lookups, which go by the full path.
    if (AssetBundleFile::Entry{path, {}}.Ending().empty())
        path += TEMPLATE_ENDING;
    if (AssetPtr loaded = AssetBundle::FindLoaded(path))
        return loaded;
    std::string bundlePath = GetBundlePathOfAsset(path);
    AssetBundlePtr bundle = FindLoadedBundle(bundlePath);
    // A bundle read here is not put into a table. Exceptions from the asset's reading pass
    // through, unlike in TakeAsset.
    if (!bundle)
        bundle = SyncLoadBundleByPath(bundlePath, true);
    return bundle ? bundle->LoadAssetAt(path) : nullptr;
}

AssetPtr BundleManager::LoadBuiltInAsset(const std::string& path, AssetClass loadType) {
    if (!path.starts_with(BUILT_IN_SOURCES))
        return nullptr;
    // No table is asked or filled, so each call reads the bundle.
    return TakeAsset(SyncLoadBundleByPath(GetBundlePathOfAsset(path), true), path, loadType);
}

std::string BundleManager::GetBundlePathOfAsset(const std::string& path) {
    // The name is used as it comes, without a suffix. For paths outside the built-in sources the
    // result has the form of the tables' keys, which FindLoadedBundle relies on.
    std::string name = BundleNameOf(path);
    if (path.starts_with(BUILT_IN_SOURCES))
        return FileHelper::GetInnerFileLoadPath(std::string(BUILT_IN_FOLDER) + "/" + name, false);
    return GetBundlePath("", name);
}

} // namespace client
