#include "bridge/bridge.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/shader.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/template.h"
#include "script/expose.h"

namespace client {

namespace {

using R = ResourceManager;

// Scripts see a template as the node to copy, and any other asset as a handle.
Value ToValue(const AssetPtr& asset) {
    if (auto prefab = std::dynamic_pointer_cast<Template>(asset))
        return Value(Ref<Node>(prefab->Root()));
    return asset ? Value(asset) : Value();
}

Node* NewDefaultObject(const std::string& res) {
    return R::NewObject(res);
}
Node* NewObjectOfType(const std::string& res, AssetType assetType) {
    return R::NewObject(res, assetType);
}
Value LoadResource(const std::string& resPath, AssetClass type, AssetType assetType, bool isCached) {
    return ToValue(R::LoadResource(resPath, type, assetType, isCached));
}
Value GetCacheShader(const std::string& name) {
    return ToValue(R::GetCacheShader(name));
}
void AsyncPreloadResource(const std::string& bundleName, const std::string& assetName, AssetType assetType) {
    CoroutineHelper::StartCoroutine(R::AsyncPreloadResource(bundleName, assetName, assetType));
}

} // namespace

void ExposeResources() {
    using Path = const std::string&;
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(R, Update),
        SCRIPT_METHOD(R, Reset),
        SCRIPT_CALL(R, "NewObject", &NewDefaultObject),
        SCRIPT_CALL(R, "NewObject", &NewObjectOfType),
        SCRIPT_OVERLOAD(R, NewObject, Node * (Path, AssetType, bool, bool)),
        SCRIPT_OVERLOAD(R, NewObject, Node * (Node*, bool, bool, bool)),
        SCRIPT_OVERLOAD(R, NewObject, Node * (Path, const std::vector<int32_t>&, AssetType, bool, bool)),
        SCRIPT_OVERLOAD(R, InstantiateResource, Node * (Path, bool)),
        SCRIPT_OVERLOAD(R, InstantiateResource, Node * (Node*, bool, bool, bool)),
        SCRIPT_CALL(R, "LoadResource", &LoadResource),
        SCRIPT_METHOD(R, RecycleResource),
        SCRIPT_OVERLOAD(R, DestroyResource, void(Node*, bool)),
        SCRIPT_METHOD(R, DestroyResourceWithoutRecycle),
        SCRIPT_CALL(R, "AsyncPreloadResource", &AsyncPreloadResource),
        SCRIPT_METHOD(R, SyncPreloadResource),
        SCRIPT_METHOD(R, SyncPreloadCombinedResource),
        SCRIPT_CALL(R, "GetCacheShader", &GetCacheShader),
        SCRIPT_METHOD(R, GetPSSortingOrder),
        SCRIPT_DELEGATE(InstanceObjFinish),
    };
    Expose<R>("Game.ResourceManager", members);
    ScriptClasses::Know(ScriptClassFor<AssetPtr>());
}

} // namespace client
