/*
 * Fills caches before a battle, in two stages. The asynchronous functions gather asset paths from
 * the config tables and load them one by one; the battle loaders report progress through the info
 * handed in. PreCreate then makes pooled components and parked copies in one go, and puts samples
 * of models, shaders and effects at the scene's focus. EndPreCreate must follow to destroy these
 * samples, which s_ShownOnce remembers in between.
 */
#include "show/scene/scene_preload.h"

#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "config/tables/tab_effect.h"
#include "config/tables/tab_emotion.h"
#include "config/tables/tab_model.h"
#include "config/tables/tab_obj_mer_base_attr.h"
#include "config/tables/tab_obj_res_building_base_attr.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/tab_sounds.h"
#include "config/tables/tab_tribe_show.h"
#include "config/tables/table_manager.h"
#include "core/pooled_tool.h"
#include "engine/render/scene_renderer.h"
#include "show/objects/anim_component.h"
#include "show/objects/effect_component.h"
#include "show/objects/fx_controller.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/trans_component.h"
#include "show/shown_scene.h"

#include <set>

namespace client {

namespace {

constexpr int32_t PARTS = 600, ROOTS = 500, PEOPLE_OF_A_TRIBE = 9;
constexpr const char* ROOT_TEMPLATE = "Prefab/Model/ObjRoot";
// The last of these names the shader that ForegroundCulling puts on objects during play.
constexpr const char* LOOKS[] = {
    "Kestlow/Character_Outline",    "Kestlow/Character_InGrass",     "Kestlow/Character_InGrassWithOutline",
    "Kestlow/Character_Invincible", "Kestlow/Character_Transparent", "Kestlow/ForegroundCulling"};

std::vector<Ref<Node>> s_ShownOnce;

struct Source {
    std::string bundle, path;
};

// Takes its arguments by value, since it goes on after its caller has returned and references to
// the caller's locals would dangle. With four assets, progress goes 0.25, 0.5, 0.75, 1. An empty
// list skips the loop and its division, and only m_IsDone is set.
Routine Preload(std::vector<Source> assets, AssetType type, ScenePreload::Info info) {
    for (size_t i = 0; i < assets.size(); ++i) {
        ResourceManager::SyncGetSharedResource(assets[i].bundle, assets[i].path, type, false, true);
        info->m_Progress = static_cast<float>(i + 1) / static_cast<float>(assets.size());
        co_await FrameShare();
    }
    info->m_IsDone = true;
}

// Tab_Model spells its column PreLoad, the effect and sound tables Preload, hence two tests.
constexpr auto ALL = [](const auto&) { return true; };
constexpr auto MODELS = [](const Tab_Model& row) { return row.PreLoad; };
constexpr auto OTHERS = [](const auto& row) { return row.Preload; };

// The wanted ones, each path once.
template <typename Rows, typename Path, typename F>
auto RowsOnce(const Rows& rows, Path path, F isWanted) {
    std::vector<std::remove_cvref_t<decltype((*rows.begin()).second[0])>> found;
    std::set<std::string> seen;
    for (const auto& [id, list] : rows) {
        // The order of the tests matters: a path is noted only for a wanted row. If an unwanted
        // row and a later wanted one share a path, the wanted one is still found. Only the first
        // row of each id is looked at.
        if (isWanted(*list[0]) && !(list[0]->*path).empty() && seen.insert(list[0]->*path).second)
            found.push_back(list[0]);
    }
    return found;
}

// Gives a copy the component for its kind beforehand. Types without a case, such as textures, get
// none.
void OnPreloadNormal(Node* copy, const Value& type, const Value&, const Value&) {
    switch (type.Get<AssetType>()) {
    case AssetType::DEFAULT:
        copy->EnsureComponent<ObjBehaviour>();
        return;
    case AssetType::MODEL:
        copy->EnsureComponent<ModelMaterial>();
        return;
    case AssetType::EFFECT:
        copy->EnsureComponent<FXController>();
        return;
    default:
        return;
    }
}

void OnPreloadCombined(Node* copy, const Value&, const Value&, const Value&) {
    copy->EnsureComponent<ModelMaterial>();
    copy->EnsureComponent<AnimBehaviour>();
}

void Park(const std::string& path, AssetType type, int32_t count, bool isAutoDestroy, bool addsComponent) {
    const auto none = [](Node*, const Value&, const Value&, const Value&) {};
    // Both callbacks are wrapped in InstanceObjFinish because the two sides of the conditional
    // need a common type. Without addsComponent the callback does nothing.
    ResourceManager::SyncPreloadResource(
        path, path, count, type, type == AssetType::DEFAULT, true, isAutoDestroy, addsComponent,
        addsComponent ? InstanceObjFinish(OnPreloadNormal) : InstanceObjFinish(none));
}

// Each chosen tribe's people, dressed as they will come.
void ParkPeople() {
    for (const TribeChooseData& tribe :
         CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList()) {
        const Tab_ObjTribeBaseAttr* base = TableManager::GetObjTribeBaseAttrByID(tribe.TribeBaseID, 0);
        // The body comes from the tribe's row by way of its mercenary at index 0. If a row on this
        // way or the model's path is missing, the tribe is passed over.
        const Tab_ObjMerBaseAttr* person =
            base ? TableManager::GetObjMerBaseAttrByID(base->GetMerDataIDbyIndex(0), 0) : nullptr;
        const Tab_Model* model = person ? TableManager::GetModelByID(person->CharModelID, 0) : nullptr;
        if (model && !model->ResPath.empty())
            ResourceManager::SyncPreloadCombinedResource(model->ResPath, tribe.Clothes, PEOPLE_OF_A_TRIBE,
                                                         AssetType::MODEL, false, false, OnPreloadCombined);
    }
}

void ParkEmotions() {
    std::vector<int32_t> emotions;
    for (const TribeChooseData& tribe :
         CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList())
        tribe.GetEmotionIdList(emotions);
    for (int32_t id : emotions) {
        if (const Tab_Emotion* emotion = TableManager::GetEmotionByID(id, 0))
            Park(emotion->ABPath, AssetType::TEXTURE, emotion->PreLoadCount, true, false);
    }
}

Node* ShowOnce(const std::string& path, AssetType type) {
    Node* node = ResourceManager::NewObject(path, type);
    if (node) {
        node->SetPosition(ShownScene::Current().FocusPos);
        s_ShownOnce.push_back(node);
    }
    return node;
}

void ShowLooksOnce(const std::string& model) {
    // A material has one shader at a time, so each look needs a copy of its own, six for one
    // model. If a shader is not found, its copy keeps the shaders it came with.
    for (const char* look : LOOKS) {
        Node* node = ShowOnce(model, AssetType::MODEL);
        const std::shared_ptr<Shader> shader = ResourceManager::GetCacheShader(look);
        for (Renderer* renderer :
             node&& shader ? node->GetComponentsBelow<Renderer>() : std::vector<Renderer*>())
            for (const MaterialPtr& material : renderer->Materials())
                material->SetShader(shader);
    }
}

} // namespace

// ---- assets

Routine ScenePreload::AsyncPreloadBaseAndLobbyResource(AsyncProcessInfoPtr info) {
    info->StartProcess();
    co_await BundleManager::AsyncLoadCommonBaseBundle(info, 0.9f);
    info->FinishProcess(true);
}

Routine ScenePreload::AsyncPreloadLobbyResource() {
    // The list lives in the coroutine's frame and so outlasts each wait; a model is asked for only
    // after the one before it is finished.
    for (const Tab_TribeShow* row : RowsOnce(TableManager::GetTribeShow(), &Tab_TribeShow::ResPath, ALL))
        co_await ResourceManager::AsyncPreloadResource(row->ResPath, row->ResPath, AssetType::UIMODEL);
}

// The battle's buildings first.
Routine ScenePreload::AsyncPreloadBattleModelResource(Info info) {
    std::vector<Source> assets;
    std::set<std::string> seen;
    // Serves both passes below: since the set remembers the buildings' models, the pass over the
    // whole table does not add them again. A row without a BundlePath uses its ResPath for both.
    const auto add = [&](const Tab_Model* row) {
        if (row && row->PreLoad && seen.insert(row->ResPath).second)
            assets.push_back({row->BundlePath.empty() ? row->ResPath : row->BundlePath, row->ResPath});
    };
    for (const auto& [point, building] : CombatManager::Instance().BattleResAreaDict()) {
        if (const Tab_ObjResBuildingBaseAttr* row = TableManager::GetObjResBuildingBaseAttrByID(building, 0))
            add(TableManager::GetModelByID(row->CharModelID, 0));
    }
    for (const auto& [id, rows] : TableManager::GetModel())
        add(rows[0]);
    // With no co_await here, this is an ordinary function: the tables have been read by the time
    // it returns, and only Preload is a coroutine.
    return Preload(std::move(assets), AssetType::MODEL, std::move(info));
}

Routine ScenePreload::AsyncPreloadBattleEffectResource(Info info) {
    std::vector<Source> assets;
    for (const Tab_Effect* row : RowsOnce(TableManager::GetEffect(), &Tab_Effect::ABPath, OTHERS))
        assets.push_back({row->ABPath, row->ABPath});
    return Preload(std::move(assets), AssetType::EFFECT, std::move(info));
}

Routine ScenePreload::AsyncPreloadBattleSoundResource(Info info) {
    std::vector<Source> assets;
    for (const Tab_Sounds* row : RowsOnce(TableManager::GetSounds(), &Tab_Sounds::ResPath, OTHERS))
        assets.push_back({row->ResPath, row->ResPath});
    return Preload(std::move(assets), AssetType::SOUND, std::move(info));
}

// ---- instances

void ScenePreload::PreCreate() {
    SceneRenderer::PrepareShown();
    PooledTool::PreCreate<TransComponent>(PARTS);
    PooledTool::PreCreate<ModelComponent>(PARTS);
    PooledTool::PreCreate<AnimComponent>(PARTS);
    PooledTool::PreCreate<EffectComponent>(PARTS);
    const Tab_Model* examples[2] = {}; // without and with bones, for which shaders differ
    for (const Tab_Model* row : RowsOnce(TableManager::GetModel(), &Tab_Model::ResPath, MODELS)) {
        Park(row->ResPath, AssetType::MODEL, row->PreLoadCount, row->IsAutoDestroy, true);
        // The test gives false or true, thus index 0 or 1, and the last model of each kind stays.
        // A kind that does not occur leaves null, which the loop below passes over.
        if (const Node* shown = ShowOnce(row->ResPath, AssetType::MODEL))
            examples[shown->GetComponentBelow<SkinnedMeshRenderer>() != nullptr] = row;
    }
    for (const Tab_Model* row : examples) {
        if (row != nullptr)
            ShowLooksOnce(row->ResPath);
    }
    for (const Tab_Effect* row : RowsOnce(TableManager::GetEffect(), &Tab_Effect::ABPath, OTHERS)) {
        Park(row->ABPath, AssetType::EFFECT, row->PreloadCount, row->IsAutoDestroy, row->UseFxController);
        ShowOnce(row->ABPath, AssetType::EFFECT);
    }
    ParkEmotions();
    ParkPeople();
    // These are parked as DEFAULT, so OnPreloadNormal gives each of them an ObjBehaviour.
    Park(ROOT_TEMPLATE, AssetType::DEFAULT, ROOTS, true, true);
}

void ScenePreload::EndPreCreate() {
    // The exchange empties the list before the first copy is destroyed, so a second call finds
    // nothing to do, and the next PreCreate starts with an empty list.
    for (const Ref<Node>& node : std::exchange(s_ShownOnce, {}))
        ResourceManager::DestroyResourceWithoutRecycle(node, false);
}

} // namespace client
