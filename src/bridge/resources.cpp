/*
 * Opens resource loading, and the kinds of asset that come out of it, to scripts. Loads made by
 * hand-written Lua functions end in PushAsset, which picks the script type from what the asset
 * turns out to be. The other functions mostly adapt a C++ signature: they supply defaults, pass
 * shaders as plain assets, or check arguments and throw a ScriptError. ExposeResources registers
 * the asset classes first and the manager's operations after them.
 */
#include "bridge/bridge.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/material.h"
#include "engine/scene/coroutine_helper.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_clip.h"
#include "script/expose.h"

namespace client {

namespace {

using R = ResourceManager;

// Pushes the asset and returns true only if it is a T. A null or differently typed asset leaves
// the stack alone, which lets PushAsset try one type after another.
template <typename T>
bool PushIf(lua_State* L, const AssetPtr& asset) {
    const auto own = std::dynamic_pointer_cast<T>(asset);
    if (own)
        PushScript(L, own);
    return own != nullptr;
}

// Scripts see a template as the node to copy, and any other asset as what it is.
int PushAsset(lua_State* L, const AssetPtr& asset) {
    // Narrow types come before wide ones: with Texture tried first, a Texture2D would go out as a
    // plain Texture. For a Material the first two attempts fail, the third pushes it, and && stops
    // there, so the last branch is skipped. A null asset, or one of no listed type, fails them all
    // and is pushed as a general asset. The 1 returned is the number of results Lua takes from the
    // stack.
    if (const auto prefab = std::dynamic_pointer_cast<Template>(asset))
        PushScript(L, prefab->Root());
    else if (!PushIf<Texture2D>(L, asset) && !PushIf<Texture>(L, asset) && !PushIf<Material>(L, asset) &&
             !PushIf<AudioClip>(L, asset))
        PushScript(L, asset);
    return 1;
}

// A function pointer carries no default arguments, so this and NewObjectOfType exist to let
// scripts leave out the trailing ones.
Node* NewDefaultObject(const std::string& res) {
    return R::NewObject(res);
}
Node* NewObjectOfType(const std::string& res, AssetType assetType) {
    return R::NewObject(res, assetType);
}
// Reads the Lua stack itself because the result's script type is known only once the asset is
// loaded. The positions 1 to 4 must stay in step with LOAD_PARAMS.
int LoadResource(lua_State* L, const ScriptMember&) {
    return PushAsset(L, R::LoadResource(std::string(Script::ToText(L, 1)), ReadScript<AssetClass>(L, 2),
                                        ReadScript<AssetType>(L, 3), Script::ToBool(L, 4)));
}
// The two enumerations, asset class and asset type, are described as integers.
constexpr ScriptParam LOAD_PARAMS[] = {
    {ScriptParamKind::TEXT}, {ScriptParamKind::INTEGER}, {ScriptParamKind::INTEGER}, {ScriptParamKind::BOOL}};
// The routine is started here and its handle dropped, so a script gets nothing back to wait on.
void AsyncPreloadResource(const std::string& bundleName, const std::string& assetName, AssetType assetType) {
    CoroutineHelper::StartCoroutine(R::AsyncPreloadResource(bundleName, assetName, assetType));
}

// Shaders are plain assets for scripts.
AssetPtr GetCacheShader(const std::string& name) {
    return R::GetCacheShader(name);
}
AssetPtr GetShader(const Material& material) {
    return material.GetShader();
}
void SetShader(Material& material, const AssetPtr& shader) {
    // The cast gives null both for a null asset and for an asset that is no shader. Either way the
    // call throws and the material keeps the shader it had.
    if (auto own = std::dynamic_pointer_cast<Shader>(shader))
        material.SetShader(std::move(own));
    else
        throw ScriptError("a shader is needed");
}

// A bundle by the name that the manifest has for it, and never by a path of the device.
AssetBundlePtr LoadBundle(const std::string& name) {
    // Testing for an empty name first matters, as front() on an empty string is undefined.
    // "ui/common" passes, while "/ui", "../ui" and also "a..b" throw, because two dots in a row
    // are refused anywhere in the name.
    if (name.empty() || name.front() == '/' || name.find("..") != name.npos)
        throw ScriptError("\"" + name + "\" names no bundle");
    return BundleManager::SyncLoadBundleByName(name, true);
}
int LoadFromBundle(lua_State* L, const ScriptMember&) {
    // As a method, this finds its bundle at position 1, so the asset's name is at 2.
    auto& bundle = *static_cast<AssetBundle*>(Script::ToReceiver(L, 1, ScriptClassFor<AssetBundle>()));
    return PushAsset(L, bundle.LoadAsset(Script::ToText(L, 2)));
}
// Copies each path into a string of its own, so the list stays valid without the bundle.
std::vector<std::string> AssetNames(const AssetBundle& bundle) {
    std::vector<std::string> names;
    for (const AssetBundleFile::Entry& entry : bundle.File().Entries())
        names.emplace_back(entry.path);
    return names;
}

// Both limits are inclusive: 1 by 4096 is accepted, while 0 by 10 or 4097 by 1 throws before a
// texture is made.
std::shared_ptr<RenderTexture> NewRenderTexture(int32_t width, int32_t height) {
    constexpr int32_t LARGEST = 4096;
    if (width < 1 || height < 1 || width > LARGEST || height > LARGEST)
        throw ScriptError("no picture has that size");
    return std::make_shared<RenderTexture>(width, height);
}

// Each class is registered after the one it names as its base: Asset, then Texture, then the two
// kinds of texture. Keep to that order when adding one.
void ExposeAssets() {
    static constexpr ScriptMember asset[] = {SCRIPT_GETTER(Asset, Name)};
    Expose<Asset>("Asset", asset);
    using T = Texture;
    static constexpr ScriptMember texture[] = {SCRIPT_GETTER(T, Width), SCRIPT_GETTER(T, Height),
                                               SCRIPT_FIELD(T, isRepeated), SCRIPT_FIELD(T, isSmooth)};
    Expose<T, Asset>("Texture", texture);
    // Adds no members of its own, but gives the type a script class distinct from Texture, which
    // PushAsset relies on.
    Expose<Texture2D, T>("Texture2D", {});
    static constexpr ScriptMember target[] = {SCRIPT_CALL(RenderTexture, "New", &NewRenderTexture)};
    Expose<RenderTexture, T>("RenderTexture", target);
    using M = Material;
    static constexpr ScriptMember material[] = {SCRIPT_EXTENSION(M, GetShader, &GetShader),
                                                SCRIPT_EXTENSION(M, SetShader, &SetShader),
                                                SCRIPT_METHOD(M, HasProperty),
                                                SCRIPT_METHOD(M, GetFloat),
                                                SCRIPT_METHOD(M, SetFloat),
                                                SCRIPT_METHOD(M, GetVector),
                                                SCRIPT_METHOD(M, SetVector),
                                                SCRIPT_METHOD(M, GetColor),
                                                SCRIPT_METHOD(M, SetColor),
                                                SCRIPT_METHOD(M, GetTexture),
                                                SCRIPT_METHOD(M, SetTexture),
                                                SCRIPT_PROPERTY(M, RenderQueue, SetRenderQueue)};
    Expose<M, Asset>("Material", material);
    static constexpr ScriptMember clip[] = {SCRIPT_GETTER(AudioClip, Length)};
    Expose<AudioClip, Asset>("AudioClip", clip);
    using B = AssetBundle;
    // Lists the asset's name alone; the bundle on which the method is called isn't counted as a
    // parameter.
    static constexpr ScriptParam name[] = {{ScriptParamKind::TEXT}};
    static constexpr ScriptMember bundle[] = {
        SCRIPT_CALL(B, "Load", &LoadBundle),
        SCRIPT_EXTENSION(B, AssetNames, &AssetNames),
        {"LoadAsset", ScriptMemberKind::METHOD, &LoadFromBundle, nullptr, name}};
    Expose<B, Asset>("AssetBundle", bundle);
}

} // namespace

void ExposeResources() {
    ExposeAssets();
    using Path = const std::string&;
    // NewObject has five entries: two go through the short wrappers above, and three name full
    // overloads that differ in their parameter types. The entry for LoadResource is written out in
    // full, since its function already has the form Lua calls and needs no binder, only its
    // parameter list.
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
        {"LoadResource", ScriptMemberKind::FUNCTION, &LoadResource, nullptr, LOAD_PARAMS},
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
    ScriptClasses::Know(ScriptClassFor<AssetPtr>()); // as events carry it
}

} // namespace client
