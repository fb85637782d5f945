/*
 * Loads an object's model by its row, hangs it below the object's node and looks after what goes
 * with it: worn pieces, the foot circle of an NPC and the things around a resource building.
 * ReloadModel finds the row, LoadModel makes the node, and BindModel takes the old model off only
 * when the new one is there. Models and worn pieces are released through their ModelMaterial,
 * things beside them through the ResourceManager. These steps share m_IsVisible, so a model bound
 * while the object is hidden starts hidden too.
 */
#include "show/objects/model_component.h"

#include "config/tables/tab_model.h"
#include "config/tables/tab_model_point.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/tab_obj_res_building_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/globe_var.h"
#include "core/log_util.h"
#include "engine/animation/animation_player.h"
#include "engine/assets/resource_manager.h"
#include "engine/effects/particle_scaler.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/obj_behaviour_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(ResAreaComponent, CreatResObjects)

namespace {

constexpr size_t CLOTHES_COUNT = static_cast<size_t>(ClothIndex::Count);

// Plain clothes are part of the model itself.
bool HasModels(const std::vector<int32_t>& clothes) {
    return std::ranges::any_of(clothes, [](int32_t id) {
        const Tab_Model* row = TableManager::GetModelByID(id, 0);
        return row != nullptr && !row->ResPath.empty();
    });
}

Node* NewModel(const Tab_Model& row) {
    return row.ResPath.empty()
               ? nullptr
               : ResourceManager::NewObject(row.ResPath, AssetType::MODEL, true, row.IsAutoDestroy);
}

} // namespace

void ModelComponent::Init(ObjBehaviour* objBehaviour) {
    m_OwnerObjBehaviour = objBehaviour;
    // Has to be known before ReloadModel, since BindModel passes it on to the material. An object
    // without an OwnerObj counts as visible.
    m_IsVisible = !objBehaviour->OwnerObj() || objBehaviour->OwnerObj()->Visible();
    ReloadModel(objBehaviour->ModelID());
    InitRingMesh();
    InitResAreaModel();
}

void ModelComponent::OnRelease() {
    // Worn pieces hang on bones below the model, so they go first, while those bones are still
    // there.
    TakeOffAll();
    if (m_ModelMaterial)
        m_ModelMaterial->Release();
    GiveBack(m_ResAreaModelList);
    GiveBack(m_SceneryList);
    for (Node* object : m_ResAreaObjList)
        if (object != nullptr)
            object->SetActive(true); // as the next user expects it
    if (m_FootModelObj)
        ResourceManager::DestroyResource(m_FootModelObj);
    Pooled::OnRelease();
}

void ModelComponent::GiveBack(std::vector<Ref<Node>>& nodes) {
    // The list is emptied before the nodes are given back, so a second call finds nothing to
    // return twice.
    for (Node* node : std::exchange(nodes, {}))
        if (node != nullptr)
            ResourceManager::DestroyResource(node);
}

// ---- the model

bool ModelComponent::ReloadModel(int32_t modelId) {
    const Tab_Model* row = TableManager::GetModelByID(modelId, 0);
    if (row == nullptr)
        return false;
    // Kept even if LoadModel then fails, so ShowModelId tells the last id asked for that has a
    // row.
    m_ShowModelId = modelId;
    return LoadModel(*row);
}

bool ModelComponent::LoadModel(const Tab_Model& row) {
    if (row.ResPath.empty())
        return false; // a tribe shows itself by its band
    const std::vector<int32_t>* clothes = m_OwnerObjBehaviour->GetClothes();
    // Clothes count only as a full set in which at least one piece has a model of its own; else
    // the plain model is loaded.
    Node* model = clothes && clothes->size() == CLOTHES_COUNT && HasModels(*clothes)
                      ? ResourceManager::NewObject(row.ResPath, *clothes, AssetType::MODEL, true, false)
                      : NewModel(row);
    if (model == nullptr) {
        LogUtil::ErrorLog("LoadModel objModel is null");
        return false;
    }
    BindModel(model, row);
    return true;
}

void ModelComponent::BindModel(Node* model, const Tab_Model& row) {
    // The old model and its worn pieces go before the new one takes the name, or a search below
    // the object could meet the old one.
    TakeOffAll();
    if (m_ModelMaterial)
        m_ModelMaterial->Release();
    model->SetName(GlobeVar::ModelTransName);
    model->SetParent(m_OwnerObjBehaviour->GetNode(), false);
    model->SetLocalPlace({0, row.Height, 0}, {}, ONES);
    model->SetActive(true);
    if (auto* clips = model->GetComponent<AnimationPlayer>())
        clips->Stop(); // whoever had it before may have fallen
    m_ModelTransform = model;
    // The points found so far lie in the old model.
    m_pointDicCache.clear();

    m_ModelMaterial = model->EnsureComponent<ModelMaterial>();
    m_ModelMaterial->Init(m_OwnerObjBehaviour);
    m_ModelMaterial->EnableRenderShow(m_IsVisible);

    const bool isHidden =
        !ObjBehaviourManager::Instance().IsEnableShowTribeModel() && m_OwnerObjBehaviour->IsMerType();
    // Both cases begin disabled, but only the delay sets a time for showing: 1500 in the row is
    // 1.5 seconds.
    if (row.DelayShowTime > 0 || isHidden)
        m_OwnerObjBehaviour->DisableShow();
    if (row.DelayShowTime > 0)
        m_OwnerObjBehaviour->EnableShowLater(static_cast<float>(row.DelayShowTime) * 0.001f);
    UpdateModelScale(row);
    m_OwnerObjBehaviour->ReloadAnimComponent();
}

void ModelComponent::UpdateModelScale(const Tab_Model& row) {
    // With HoriScale 1.5, VeticalScale 1 and BaseScale 2 the model gets (3, 2, 3). A BaseScale of
    // 0 hides it.
    m_ModelTransform->SetActive(row.BaseScale != 0);
    m_ModelTransform->SetLocalScale(Vector3{row.HoriScale, row.VeticalScale, row.HoriScale} * row.BaseScale);
    for (ParticleScaler* scaler : m_ModelTransform->GetComponentsBelow<ParticleScaler>())
        scaler->GetNode()->SetLocalScale(scaler->StartScale() * row.BaseScale);
}

void ModelComponent::SetVisible(bool bVisible) {
    // Set first, because ShowRingMesh looks at it.
    m_IsVisible = bVisible;
    if (bVisible)
        ShowRingMesh();
    if (!m_ModelMaterial)
        return;
    if (!bVisible && m_OwnerObjBehaviour->IsPreShow())
        m_ModelMaterial->ResetMaterialInfo();
    m_ModelMaterial->EnableRenderShow(bVisible);
    for (const Worn& worn : m_Worn)
        if (worn.material)
            worn.material->EnableRenderShow(bVisible);
}

void ModelComponent::Wear(WornOn place, int32_t modelId) {
    Worn& worn = m_Worn[static_cast<size_t>(place)];
    // The id is remembered even where no node comes of it below. So IsWorn goes by what was asked
    // for, and asking again for the same id does nothing until it is taken off.
    if (std::exchange(worn.modelId, modelId) == modelId)
        return;
    if (worn.material)
        worn.material->Release();
    worn.material = nullptr;
    const Tab_Model* row = modelId == -1 ? nullptr : TableManager::GetModelByID(modelId, 0);
    const char* bone = place == WornOn::HEAD ? "Hip/Chest/Head" : "Hip/Chest/ArmRight/HandRight/Grip";
    Node* parent = row && m_ModelTransform ? m_ModelTransform->Find(bone) : nullptr;
    Node* model = parent ? NewModel(*row) : nullptr;
    if (model == nullptr)
        return;
    model->SetParent(parent, false);
    model->SetLocalPlace({}, {}, ONES * row->BaseScale);
    model->SetActive(true);
    worn.material = model->EnsureComponent<ModelMaterial>();
    worn.material->Init(m_OwnerObjBehaviour);
    worn.material->EnableRenderShow(m_IsVisible);
}

void ModelComponent::ShowWorn(WornOn place, bool isShown) {
    if (ModelMaterial* material = m_Worn[static_cast<size_t>(place)].material)
        material->GetNode()->SetActive(isShown);
}

void ModelComponent::TakeOffAll() {
    // Wear also sets the ids back to -1, so the same things can be put on a new model.
    for (const WornOn place : {WornOn::HEAD, WornOn::HAND})
        Wear(place, -1);
}

// ---- places

Node* ModelComponent::FindPoint(int32_t pointId) {
    // A failed search leaves an empty entry, which is tried again next time. An empty path means
    // the model itself; others are looked up from the object's node.
    Ref<Node>& known = m_pointDicCache[pointId];
    if (!known) {
        const Tab_ModelPoint* row = TableManager::GetModelPointByID(pointId, 0);
        if (row != nullptr)
            known =
                row->Path.empty() ? m_ModelTransform.Get() : m_OwnerObjBehaviour->GetNode()->Find(row->Path);
    }
    return known;
}

Node* ModelComponent::GetPointTransform(int32_t pointId) {
    Node* point = FindPoint(pointId);
    // Still null if point 0 isn't found either, so callers have to check.
    return point ? point : FindPoint(0);
}

// ---- what stands beside it

void ModelComponent::InitRingMesh() {
    if (!m_ModelTransform)
        return;
    if (m_OwnerObjBehaviour->GetObjType() == ObjType::OBJ_NPC)
        InitFootCircle();
    else if (!m_OwnerObjBehaviour->IsTribeType())
        return;
    // Collects below the object's node rather than the model, so the foot circle just added is
    // within reach too.
    m_RingMeshList.Collect(*m_OwnerObjBehaviour->GetNode());
}

void ModelComponent::ShowRingMesh() {
    if (m_IsVisible)
        m_RingMeshList.SetActive(true);
}

void ModelComponent::InitFootCircle() {
    const Tab_ObjNpcBaseAttr* npc = TableManager::GetObjNpcBaseAttrByID(m_OwnerObjBehaviour->BaseAttrId(), 0);
    if (npc != nullptr && npc->MaxHp > 0)
        m_FootModelObj = AddBeside(npc->FootCircleModelId, std::to_string(npc->FootCircleModelId), 0, 0, 0);
}

void ModelComponent::InitResAreaModel() {
    if (m_OwnerObjBehaviour->GetObjType() != ObjType::OBJ_RES_BUILDING || !m_ModelTransform)
        return;
    // These are part of the model and only get switched, so they are kept apart from the nodes
    // made below.
    if (const auto* area = m_ModelTransform->GetComponent<ResAreaComponent>())
        m_ResAreaObjList = area->CreatResObjects;
    const Tab_ObjResBuildingBaseAttr* row =
        TableManager::GetObjResBuildingBaseAttrByID(m_OwnerObjBehaviour->BaseAttrId(), 0);
    if (row == nullptr)
        return;
    const auto add = [&](std::vector<Ref<Node>>& list, const char* name, int32_t index, int32_t modelId,
                         float x, float z, float direction) {
        if (Node* model = AddBeside(modelId, name + std::to_string(index), x, z, direction))
            list.push_back(model);
    };
    // Only these go into m_ResAreaModelList, which CloseResAreaModel empties; obstacles and
    // ornaments stay until OnRelease.
    for (int32_t i = 0; i < row->GetResModelCount(); ++i)
        add(m_ResAreaModelList, "ResModel_", i, row->GetResModelbyIndex(i), row->GetResPosXbyIndex(i),
            row->GetResPosZbyIndex(i), static_cast<float>(row->GetResModelDirbyIndex(i)));
    for (int32_t i = 0; i < row->GetObstacleModelIdCount(); ++i)
        add(m_SceneryList, "ResObstacle_", i, row->GetObstacleModelIdbyIndex(i),
            row->GetObstaclePosXbyIndex(i), row->GetObstaclePosZbyIndex(i),
            static_cast<float>(row->GetObstacleDirbyIndex(i)));
    for (int32_t i = 0; i < row->GetOrnamentModelIdCount(); ++i)
        add(m_SceneryList, "ResOrnament_", i, row->GetOrnamentModelIdbyIndex(i),
            row->GetOrnamentPosXbyIndex(i), row->GetOrnamentPosZbyIndex(i),
            static_cast<float>(row->GetOrnamentDirbyIndex(i)));
}

Node* ModelComponent::AddBeside(int32_t modelId, std::string name, float x, float z, float direction) {
    const Tab_Model* row = TableManager::GetModelByID(modelId, 0);
    Node* model = row ? NewModel(*row) : nullptr;
    if (model == nullptr)
        return nullptr;
    model->SetName(std::move(name));
    // Hangs below the object's node and not the model, so that it outlasts a change of model.
    model->SetParent(m_OwnerObjBehaviour->GetNode(), false);
    model->SetLocalPlace({x, row->Height, z}, Quaternion::FromEuler({0, direction, 0}),
                         ONES * row->BaseScale);
    model->SetActive(true);
    return model;
}

void ModelComponent::CloseResAreaModel() {
    // The models made here go back, while the building's own parts are just hidden until OnRelease
    // shows them again.
    GiveBack(m_ResAreaModelList);
    for (Node* object : m_ResAreaObjList)
        if (object != nullptr)
            object->SetActive(false);
}

} // namespace client
