/*
 * Keeps shared assets by name and hands out node instances copied from templates, reusing earlier
 * instances where it can. An instance made as cached gets a record in m_UsedResources; giving it
 * back moves it to the parked ones, filed under the id of its template's root, where the next
 * request for that template finds it. Update ages the parked instances and removes those past
 * their time. The records come from two object pools and are blanked when they go back, so
 * whatever they hold has to be read first.
 */
#include "engine/assets/resource_manager.h"

#include "core/clock.h"
#include "core/id_generator.h"
#include "core/log_util.h"
#include "core/ombrevin/linked_list_dictionary.h"
#include "core/ombrevin/object_pool.h"
#include "engine/assets/sound_instance.h"
#include "engine/render/shader.h"
#include "engine/scene/template.h"

#include <memory_resource>
#include <unordered_map>

namespace client {

CLIENT_COMPONENT_FIELDS(SoundInstance, m_Sound)

namespace {

// Measured against an age that Update counts in passes, so the real time is somewhat longer: with
// frames of 0.4 seconds a pass comes every 1.2 seconds, and 90 passes take about 108.
constexpr float c_MaxUnusedExistTime = 90;
constexpr float c_UpdateInternalTime = 1;

// A record that knows its pool.
template <typename T>
class PooledInfo : public Ombrevin::IPoolAllocatedObject<T> {
public:
    void InitPool(Ombrevin::ObjectPool<T>* pool) override { m_Pool = pool; }
    T* Downcast() override { return static_cast<T*>(this); }

    // Assigning a fresh T also overwrites m_Pool in the base, so the pointer is saved first and
    // put back after. The assignment drops the record's node reference as well. The caller must
    // not use the record afterwards.
    void GiveBack() {
        Ombrevin::ObjectPool<T>* pool = m_Pool;
        *Downcast() = T();
        m_Pool = pool;
        pool->Recycle(this);
    }

private:
    Ombrevin::ObjectPool<T>* m_Pool = nullptr;
};

// An instance in use that will be parked.
struct UsedResourceInfo final : PooledInfo<UsedResourceInfo> {
    Ref<Node> m_Object;
    int32_t m_ResId = 0; // the id of its template's root
    bool IsAutoDestory = false;
};

// A parked instance.
struct UnusedResourceInfo final : PooledInfo<UnusedResourceInfo> {
    Ref<Node> m_Object;
    // Kept beside m_Object because the entry in s_Parked must be found by id even when the node
    // itself is already gone.
    int32_t m_ObjId = 0;
    float m_UnusedAccumulateTime = 0; // seconds
    bool m_IsAutoDestory = true;
};

float m_UpdateAccumulateTime = 0;
std::map<std::string, AssetPtr> m_LoadedAssetRes;
std::map<std::string, std::shared_ptr<Shader>, std::less<>> m_ShaderDic;
std::map<int32_t, int32_t> s_PSSortingOrderDic;

Ombrevin::ObjectPool<UsedResourceInfo> m_UsedResourceInfoPool;
Ombrevin::ObjectPool<UnusedResourceInfo> m_UnusedResourceInfoPool;
Ombrevin::LinkedListDictionary<int32_t, UsedResourceInfo*> m_UsedResources; // by object id
std::map<int32_t, std::vector<UnusedResourceInfo*>> m_UnusedResourcesDic;   // by template, oldest first
// Must stay declared before s_Parked: statics of one file are destroyed in reverse order, and the
// map still needs this memory while it is torn down.
std::pmr::unsynchronized_pool_resource s_ParkedMemory;
std::pmr::unordered_map<int32_t, UnusedResourceInfo*> s_Parked{&s_ParkedMemory}; // by object id
std::map<AssetPtr, std::shared_ptr<Template>> s_SoundTemplates;

const char* NameOf(AssetType type) {
    constexpr const char* NAMES[] = {"DEFAULT", "MODEL",   "EFFECT",    "SOUND",
                                     "TEXTURE", "UIMODEL", "TEXTURE2D", "ANIM"};
    // The names are picked by the enum's value, so their order has to follow AssetType. A negative
    // value turns into a huge index and gets the empty text like one that is too large.
    auto index = static_cast<size_t>(type);
    return index < std::size(NAMES) ? NAMES[index] : "";
}

bool CheckName(const std::string& assetName, AssetType assetType) {
    if (assetName.empty())
        LogUtil::ErrorLog("GetSharedResource res is null, res: {0} assetType: {1}", assetName,
                          NameOf(assetType));
    return !assetName.empty();
}

// A model that has no template of its own becomes one.
AssetPtr ToShare(const AssetPtr& asset, AssetType assetType) {
    // A missing asset and one asked for as DEFAULT pass through unchanged; so does one whose
    // MakeTemplate gives nothing.
    const AssetPtr made = asset && assetType != AssetType::DEFAULT ? asset->MakeTemplate() : nullptr;
    return made ? made : asset;
}

// Gives null both for a missing asset and for one that isn't a Template, so callers need only one
// test.
Node* RootOf(const AssetPtr& asset) {
    auto prefab = std::dynamic_pointer_cast<Template>(asset);
    return prefab ? prefab->Root() : nullptr;
}

// Makes one template for each sound and keeps it, so its root's id stays the same and parked
// instances of that sound are found again. The sound is set on the template's component, from
// which the copies get it.
Node* RootForSound(const AssetPtr& sound) {
    std::shared_ptr<Template>& prefab = s_SoundTemplates[sound];
    if (!prefab) {
        prefab = Template::Parse("node Sound\n    [SoundInstance]\n", "a sound's instance");
        prefab->Root()->GetComponent<SoundInstance>()->m_Sound = sound;
    }
    return prefab->Root();
}

// The instance parked longest. One that was destroyed meanwhile, with its scene for example, is passed over.
Node* TakeParked(int32_t resId) {
    auto parked = m_UnusedResourcesDic.find(resId);
    while (parked != m_UnusedResourcesDic.end() && !parked->second.empty()) {
        UnusedResourceInfo* info = parked->second.front();
        parked->second.erase(parked->second.begin());
        // The record leaves both tables, and its node is read, before GiveBack blanks it. A null
        // node means that it was destroyed or given back twice, and the loop goes on to the next
        // oldest.
        s_Parked.erase(info->m_ObjId);
        Node* object = info->m_Object;
        info->GiveBack();
        if (object)
            return object;
    }
    return nullptr;
}

void DestroyAll(const std::vector<Ref<Node>>& objects) {
    for (const Ref<Node>& object : objects) {
        // Tested at each turn, since destroying one node may already have taken a later one in the
        // list with it.
        if (object)
            object->DestroyNow();
    }
}

} // namespace

// ---- shared assets

AssetPtr ResourceManager::SyncGetSharedResource(const std::string& bundleName, const std::string& assetName,
                                                AssetType assetType, bool checkResource, bool,
                                                AssetClass systemTypeInstance) {
    if (!CheckName(assetName, assetType))
        return nullptr;
    // The name alone is the key. A model first asked for as DEFAULT is kept unconverted, and a
    // later request for it as MODEL gets that same object.
    auto cached = m_LoadedAssetRes.find(assetName);
    if (cached != m_LoadedAssetRes.end())
        return cached->second;
    AssetPtr asset = checkResource ? GetSharedResourceInResource(assetName, systemTypeInstance) : nullptr;
    if (!asset)
        asset = BundleManager::SyncLoadAsset(bundleName, assetName, assetType);
    asset = ToShare(asset, assetType);
    // A failed load isn't stored, so the next request for the name tries again.
    if (asset)
        m_LoadedAssetRes[assetName] = asset;
    else if (assetType == AssetType::SOUND)
        LogUtil::ErrorLog("Load Bunadle Asset is null bundleName: {0} assetName: {1}", bundleName, assetName);
    return asset;
}

AssetPtr ResourceManager::LoadResource(const std::string& resPath, AssetClass systemTypeInstance,
                                       AssetType assetType, bool isCached) {
    // The path serves as bundle name and asset name alike, and built-in assets are tried first.
    return SyncGetSharedResource(resPath, resPath, assetType, true, isCached, systemTypeInstance);
}

// The names are taken by value because the coroutine may run on after the caller's own strings are
// gone. An empty name ends it without a call to loadFinish.
Routine ResourceManager::AsyncGetSharedResource(std::string bundleName, std::string assetName,
                                                AssetType assetType, bool checkResource,
                                                AssetClass systemTypeInstance, LoadBundleFinish loadFinish) {
    if (!CheckName(assetName, assetType))
        co_return;
    auto cached = m_LoadedAssetRes.find(assetName);
    AssetPtr asset = cached == m_LoadedAssetRes.end() ? nullptr : cached->second;
    if (!asset && checkResource)
        asset = GetSharedResourceInResource(assetName, systemTypeInstance);
    if (asset)
        loadFinish(asset, assetName, {}, {});
    else
        co_await BundleManager::AsyncLoadAsset(bundleName, assetName, assetType, loadFinish);
}

Routine ResourceManager::AsyncPreloadResource(std::string bundleName, std::string assetName,
                                              AssetType assetType) {
    // Captures copies, as it can run long after this function has returned. try_emplace leaves an
    // asset alone that was stored under the name meanwhile; replacing a template would change the
    // root id under which its instances are parked.
    auto keep = [assetName, assetType](const AssetPtr& asset, const Value&, const Value&, const Value&) {
        if (asset)
            m_LoadedAssetRes.try_emplace(assetName, ToShare(asset, assetType));
    };
    return AsyncGetSharedResource(bundleName, assetName, assetType, false, AssetClass::ANY, keep);
}

AssetPtr ResourceManager::GetSharedResourceInResource(const std::string& res, AssetClass systemTypeInstance) {
    return BundleManager::LoadBuiltInAsset(res, systemTypeInstance);
}

std::shared_ptr<Shader> ResourceManager::GetCacheShader(std::string_view strName) {
    auto cached = m_ShaderDic.find(strName);
    if (cached != m_ShaderDic.end())
        return cached->second;
    std::shared_ptr<Shader> shader = Shader::Find(std::string(strName));
    // A shader that isn't found is not remembered, so each later call looks for it again.
    if (shader)
        m_ShaderDic.emplace(strName, shader);
    return shader;
}

// ---- instances

Node* ResourceManager::NewObject(const std::string& res, AssetType assetType, bool isCached,
                                 bool isAutoDestory) {
    const AssetPtr asset = LoadResource(res, AssetClass::ANY, assetType);
    Node* prefab = RootOf(asset);
    // A sound has no root of its own to copy, so one is made for it. Other assets without a
    // template end in the error below.
    if (!prefab && asset && assetType == AssetType::SOUND)
        prefab = RootForSound(asset);
    if (!prefab) {
        LogUtil::ErrorLog("NewObject res {0} is null.", res);
        return nullptr;
    }
    return NewObject(prefab, true, isCached, isAutoDestory);
}

Node* ResourceManager::NewObject(Node* prefab, bool isNewFromUnused, bool isCached, bool isAutoDestory) {
    if (!prefab) {
        LogUtil::ErrorLog("NewObject prefab is null");
        return nullptr;
    }
    // Parked instances are filed under the template root's id, so only copies of this very prefab
    // are taken.
    Node* object = isNewFromUnused ? TakeParked(prefab->Id()) : nullptr;
    if (!object)
        object = Node::Copy(prefab);
    // Without this record, RecycleResource destroys the instance instead of parking it. That also
    // holds for one just taken from the parked ones with isCached false.
    if (isCached && !m_UsedResources.Contains(object->Id())) {
        UsedResourceInfo* info = m_UsedResourceInfoPool.Alloc();
        info->m_Object = object;
        info->m_ResId = prefab->Id();
        info->IsAutoDestory = isAutoDestory;
        m_UsedResources.AddLast(object->Id(), info);
    }
    // Park switched a reused instance off, so it has to be switched on again.
    object->SetActive(true);
    return object;
}

void ResourceManager::SyncPreloadResource(const std::string& bundleName, const std::string& assetName,
                                          int32_t count, AssetType assetType, bool isCheckResource,
                                          bool isCached, bool isAutoDestory, bool addComponent,
                                          const InstanceObjFinish& onInstanceObjFinish) {
    if (assetName.empty())
        return;
    AssetPtr asset = SyncGetSharedResource(bundleName, assetName, assetType, isCheckResource, isCached);
    Node* prefab = RootOf(asset);
    // Without a template the loop never starts, and neither does it for a count of zero or less.
    for (int32_t i = 0; prefab && i < count; ++i) {
        Node* object = Node::Copy(prefab);
        // Runs before parking, so whatever the callback adds is in place when NewObject first
        // hands the instance out.
        onInstanceObjFinish(object, assetType, bundleName, addComponent);
        Park(object, prefab->Id(), isAutoDestory);
    }
}

void ResourceManager::Park(Node* obj, int32_t resId, bool isAutoDestory) {
    // Detached first, so that the instance no longer hangs below a node of its last user and
    // doesn't share that node's end.
    obj->SetParent(nullptr);
    obj->SetActive(false);
    UnusedResourceInfo* info = m_UnusedResourceInfoPool.Alloc();
    info->m_Object = obj;
    info->m_ObjId = obj->Id();
    info->m_IsAutoDestory = isAutoDestory;
    m_UnusedResourcesDic[resId].push_back(info);
    s_Parked[info->m_ObjId] = info;
}

bool ResourceManager::RecycleResource(Node* obj) {
    if (!obj)
        return false;
    UsedResourceInfo* info = m_UsedResources[obj->Id()];
    if (!info) {
        // The parked record stays in its list, but without a node, so TakeParked skips it. An
        // instance found in neither table, such as one made with isCached false, is simply
        // destroyed.
        if (auto parked = s_Parked.find(obj->Id()); parked != s_Parked.end())
            parked->second->m_Object = nullptr; // given back twice, so nobody gets it again
        obj->Destroy();
        return false;
    }
    m_UsedResources.Remove(obj->Id());
    // Copied out because GiveBack resets both fields to their defaults.
    int32_t resId = info->m_ResId;
    bool isAutoDestory = info->IsAutoDestory;
    info->GiveBack();
    Park(obj, resId, isAutoDestory);
    return true;
}

void ResourceManager::DestroyResource(Ref<Node>& obj, bool) {
    // The caller's reference is empty before the instance is parked or destroyed.
    RecycleResource(std::exchange(obj, nullptr));
}

void ResourceManager::DestroyResourceWithoutRecycle(Node* obj, bool bImmediate) {
    if (obj && bImmediate)
        obj->DestroyNow();
    else if (obj)
        obj->Destroy();
}

int32_t ResourceManager::GetPSSortingOrder(int32_t instanceId) {
    auto found = s_PSSortingOrderDic.find(instanceId);
    // Looks first and generates only for a new id, so that repeated calls don't use up further
    // order numbers.
    if (found == s_PSSortingOrderDic.end())
        found = s_PSSortingOrderDic.emplace(instanceId, IDGenerator::GenerateSortingOrder()).first;
    return found->second;
}

// ---- time and end

void ResourceManager::Update() {
    m_UpdateAccumulateTime += Clock::DeltaTime();
    if (m_UpdateAccumulateTime <= c_UpdateInternalTime)
        return;
    // Each pass counts as one second, however long the frames took.
    m_UpdateAccumulateTime = 0;
    std::vector<Ref<Node>> old;
    for (auto& [resId, parked] : m_UnusedResourcesDic) {
        // Runs backwards so that erasing an entry leaves the indexes still to come valid. The age
        // is raised before the test, so a parked instance goes in its 90th pass.
        for (size_t i = parked.size(); i-- > 0;) {
            UnusedResourceInfo* info = parked[i];
            info->m_UnusedAccumulateTime += c_UpdateInternalTime;
            if (!info->m_IsAutoDestory || info->m_UnusedAccumulateTime < c_MaxUnusedExistTime)
                continue;
            // Only collected here and destroyed after the loops, so that nothing set off by a
            // destruction can change the lists while they are walked.
            old.push_back(info->m_Object);
            s_Parked.erase(info->m_ObjId);
            parked.erase(parked.begin() + static_cast<ptrdiff_t>(i));
            info->GiveBack();
        }
    }
    DestroyAll(old);
}

bool ResourceManager::ForgetChanged(const std::function<bool(const std::string& bundle)>& isChanged) {
    // Shaders are dropped whatever the answer is, and GetCacheShader finds them anew. The result
    // speaks for the bundles alone.
    m_ShaderDic.clear();
    return BundleManager::ForgetChanged(isChanged);
}

void ResourceManager::Reset() {
    // The nodes are gathered and the tables emptied before the first one is destroyed, so code
    // that runs during destruction finds no record of a dying instance.
    std::vector<Ref<Node>> all;
    for (UsedResourceInfo* info : m_UsedResources) {
        all.push_back(info->m_Object);
        info->GiveBack();
    }
    m_UsedResources.Clear();
    for (auto& [resId, parked] : m_UnusedResourcesDic) {
        for (UnusedResourceInfo* info : parked) {
            all.push_back(info->m_Object);
            info->GiveBack();
        }
    }
    m_UnusedResourcesDic.clear();
    s_Parked.clear();
    DestroyAll(all);
    ResetCombined();
    m_LoadedAssetRes.clear();
    s_SoundTemplates.clear();
    s_PSSortingOrderDic.clear();
    // Possible only now that every record has been given back and no table points to one. Bundles
    // are unloaded last, after the tables above have let go of their assets.
    m_UsedResourceInfoPool.Clear();
    m_UnusedResourceInfoPool.Clear();
    BundleManager::DoUnloadUnuseBundle();
}

} // namespace client
