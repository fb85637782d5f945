#pragma once

#include "show/effects/ring_list.h"
#include "show/objects/model_material.h"
#include "show/objects/obj_show_component.h"

#include <array>
#include <unordered_map>

namespace client {

struct Tab_Model;
struct Tab_ObjResBuildingBaseAttr;

struct ModelState {
    Ref<Node> m_ModelTransform;
    int32_t m_ShowModelId = -1;
    std::unordered_map<int32_t, Ref<Node>> m_pointDicCache; // by the point's id
    std::vector<Ref<Node>> m_ResAreaModelList;              // what a resource building yields
    std::vector<Ref<Node>> m_ResAreaObjList;                // that belong to its model
    std::vector<Ref<Node>> m_SceneryList;                   // what else stands around it
    bool m_IsVisible = false;
    Ref<Node> m_FootModelObj; // the circle below an NPC
    ObjBehaviour* m_OwnerObjBehaviour = nullptr;
    Ref<ModelMaterial> m_ModelMaterial; // owns the model
    struct Worn {
        Ref<ModelMaterial> material; // owns it, likewise
        int32_t modelId = -1;
    };
    std::array<Worn, 2> m_Worn; // by WornOn
    RingList m_RingMeshList;    // of that, and of the model
};

// An object's 3D model, found by the row of its model id: places to hang things on, and how it looks.
class ModelComponent final : public Pooled<ModelState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::MODEL;

    void Init(ObjBehaviour* objBehaviour) override;
    void SetVisible(bool bVisible) override;

    bool ReloadModel(int32_t modelId); // false when there is no such model; the present one stays
    Node* ModelTransform() const { return m_ModelTransform; }
    int32_t ShowModelId() const { return m_ShowModelId; }
    bool Visible() const { return m_IsVisible; }
    // Where things hang, by a row of ModelPoint; point 0 stands in for one that the model lacks.
    Node* GetPointTransform(int32_t pointId);

    void CloseResAreaModel();

    void ShowRingMesh(); // as far as the model is shown
    void CloseRingMesh() { m_RingMeshList.SetActive(false); }
    void UpdateRingMeshScale(float minRadius, float maxRadius) {
        m_RingMeshList.Smooth(minRadius, maxRadius);
    }
    void ShockRingMesh() { m_RingMeshList.Shock(); }
    void UnShockRingMesh() { m_RingMeshList.UnShock(); }

    // Something more, which takes every look that the model takes; -1 takes it off.
    enum class WornOn : uint8_t { HEAD, HAND, COUNT };
    void Wear(WornOn place, int32_t modelId);
    bool IsWorn(WornOn place) const { return m_Worn[static_cast<size_t>(place)].modelId != -1; }
    void ShowWorn(WornOn place, bool isShown);

    // Calls the model's material, if there is one.
    template <auto Method, typename... A>
    void Look(A... args) {
        if (m_ModelMaterial)
            (m_ModelMaterial->*Method)(args...);
        for (const Worn& worn : m_Worn)
            if (worn.material)
                (worn.material->*Method)(args...);
    }

protected:
    void OnRelease() override;

private:
    bool LoadModel(const Tab_Model& row);
    void BindModel(Node* model, const Tab_Model& row);
    void UpdateModelScale(const Tab_Model& row);
    Node* FindPoint(int32_t pointId);
    void InitFootCircle();
    void InitRingMesh();
    void InitResAreaModel();
    Node* AddBeside(int32_t modelId, std::string name, float x, float z, float direction);
    static void GiveBack(std::vector<Ref<Node>>& nodes);
    void TakeOffAll();
};

// On the model of a resource building: what of it vanishes when it is used up.
class ResAreaComponent : public Component {
    CLIENT_COMPONENT(ResAreaComponent, Component)
public:
    std::vector<Ref<Node>> CreatResObjects;
};

} // namespace client
