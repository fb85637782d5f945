#pragma once

#include "engine/assets/bundle_manager.h"
#include "engine/scene/node.h"

#include <functional>
#include <optional>
#include <vector>

namespace client {

class Shader;

// Takes a new instance and what belongs to the request: for a preloaded asset its kind, its bundle and
// whether components are to be added.
using InstanceObjFinish =
    MyAction<Node*, const Value& /*param1*/, const Value& /*param2*/, const Value& /*param3*/>;

// How far a preload is.
struct ResAsyncInfo {
    Routine CurCoroutine;
    AsyncOperationPtr Operation; // tells in place of the stored values, when there is one
    float m_Progress = 0;
    bool m_IsDone = false;

    float Progress() const { return Operation ? Operation->Progress() : m_Progress; }
    bool IsDone() const { return Operation ? Operation->IsDone() : m_IsDone; }
};

// The model ids that a character wears, by body part.
enum class ClothIndex : int32_t { Head = 0, Body = 1, Hand = 2, Leg = 3, Count = 4 };

// The pool of what can be seen: one shared asset for each name, and instances of templates, which are parked
// when they are given back and used again. Failures give none and a line in the log. Main thread only.
//
// `isCached` of a shared asset makes no difference here: who holds an asset keeps it.
//
// An asset is looked for among those built into the application, then in its bundle; the one found first
// serves every later request for its name, whatever bundle or kind that asks for.
class ResourceManager {
public:
    // ---- shared assets
    static AssetPtr SyncGetSharedResource(const std::string& bundleName, const std::string& assetName,
                                          AssetType assetType, bool checkResource, bool isCached = true,
                                          AssetClass systemTypeInstance = AssetClass::ANY);
    static AssetPtr LoadResource(const std::string& resPath, AssetClass systemTypeInstance = AssetClass::ANY,
                                 AssetType assetType = AssetType::DEFAULT, bool isCached = true);
    // Answers with the asset and its name, and doesn't keep it.
    static Routine AsyncGetSharedResource(std::string bundleName, std::string assetName, AssetType assetType,
                                          bool checkResource, AssetClass systemTypeInstance,
                                          LoadBundleFinish loadFinish);
    static Routine AsyncPreloadResource(std::string bundleName, std::string assetName, AssetType assetType);
    static AssetPtr GetSharedResourceInResource(const std::string& res,
                                                AssetClass systemTypeInstance = AssetClass::ANY);
    static std::shared_ptr<Shader> GetCacheShader(std::string_view strName);

    // ---- instances
    // That of a sound holds it as a SoundInstance.
    // `isCached`: it is parked when it is given back, else destroyed. `isAutoDestory`: once parked and not
    // used for 90 seconds, it goes.
    static Node* NewObject(const std::string& res, AssetType assetType = AssetType::DEFAULT,
                           bool isCached = true, bool isAutoDestory = true);
    static Node* NewObject(Node* prefab, bool isNewFromUnused, bool isCached, bool isAutoDestory);
    // A character dressed in clothes, one model id for each ClothIndex.
    static Node* NewObject(const std::string& res, const std::vector<int32_t>& clothes, AssetType assetType,
                           bool isCached, bool isAutoDestory);
    static Node* InstantiateResource(const std::string& resPath, bool isCached) {
        return NewObject(resPath, AssetType::DEFAULT, isCached, false);
    }
    static Node* InstantiateResource(Node* prefab, bool isNewFromUnused, bool isCached, bool isAutoDestory) {
        return NewObject(prefab, isNewFromUnused, isCached, isAutoDestory);
    }

    // Makes instances and parks them.
    static void SyncPreloadResource(const std::string& bundleName, const std::string& assetName,
                                    int32_t count, AssetType assetType, bool isCheckResource, bool isCached,
                                    bool isAutoDestory, bool addComponent,
                                    const InstanceObjFinish& onInstanceObjFinish);
    static void SyncPreloadCombinedResource(const std::string& res, const std::vector<int32_t>& clothes,
                                            int32_t count, AssetType assetType, bool isCached,
                                            bool isAutoDestory, const InstanceObjFinish& onInstanceObjFinish);

    // Gives an instance back. True when it is parked now; anything else is destroyed at the end of the frame,
    // also one that is given back twice.
    static bool RecycleResource(Node* obj);
    static void DestroyResource(Node* obj, bool /*bImmediate*/ = false) { RecycleResource(obj); }
    static void DestroyResource(Ref<Node>& obj, bool bImmediate = false); // also clears the reference
    static void DestroyResourceWithoutRecycle(Node* obj, bool bImmediate);

    // The order in which an object's particles are drawn, the same at every call.
    static int32_t GetPSSortingOrder(int32_t instanceId);

    static void Update(); // once per frame
    // Destroys all instances and forgets all assets. Who holds an asset keeps it.
    static void Reset();
    // For when other files serve than before: forgets what was made of a bundle that is another one now, by
    // its name in the manifest. False when nothing was.
    static bool ForgetChanged(const std::function<bool(const std::string& bundle)>& isChanged);

    // Where a model's path is looked up by its id: none for an unknown model.
    using ModelPaths = std::function<std::optional<std::string>(int32_t modelId)>;
    static void SetModelPaths(ModelPaths paths);

private:
    static std::string GetClothResKey(const std::string& res, const std::vector<int32_t>& clothes);
    static Node* GetCombinedResource(const std::string& res, const std::vector<int32_t>& clothes,
                                     AssetType assetType);
    static Node* NewObjectAndCombine(const std::string& res, const std::vector<int32_t>& clothes,
                                     AssetType assetType);
    static void ResetCombined();
    static void Park(Node* obj, int32_t resId, bool isAutoDestory);
};

} // namespace client
