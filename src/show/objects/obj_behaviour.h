#pragma once

#include "battle/objects/obj.h"
#include "engine/scene/node.h"
#include "show/objects/obj_show_component.h"

#include <array>

namespace client {

// What one battle object looks like: a node with the parts that its kind needs. What is asked of a missing
// part is ignored. Pre-show visuals have no battle object: they stand in for one that the next turns will
// make.
class ObjBehaviour : public Component {
    CLIENT_COMPONENT(ObjBehaviour, Component)

public:
    // Where the object stands and what it is; for one that exists, the rest comes from itself.
    struct Info {
        client::ObjType ObjType = client::ObjType::OBJ;
        Vector3 Position, Forward;
        int32_t OwnerObjIdofOwner = -1, BaseAttrId = -1, ModelID = -1;
    };
    void Init(Obj* ownerObj, const Info& info);
    void Release(); // the node goes back to the pool
    void Update() override;
    void OnDestroy() override;

    // The part of that class, or none: behaviour->Get<AnimComponent>().
    template <typename T>
    T* Get() const {
        return static_cast<T*>(m_Parts[static_cast<size_t>(T::PART)]);
    }

    Obj* OwnerObj() const { return m_OwnerObj; } // none once it has left the battle
    client::ObjType GetObjType() const { return m_Info.ObjType; }
    int32_t OwnerObjIdofOwner() const { return m_Info.OwnerObjIdofOwner; }
    int32_t BaseAttrId() const { return m_Info.BaseAttrId; }
    int32_t ModelID() const { return m_Info.ModelID; }
    Vector3 StartPos() const { return m_Info.Position; }
    Vector3 StartForward() const { return m_Info.Forward; }
    bool IsPreShow() const { return m_IsPreShow; }
    bool IsTribeType() const {
        return m_Info.ObjType == ObjType::OBJ_MAIN_PLAYER || m_Info.ObjType == ObjType::OBJ_OTHER_PLAYER;
    }
    bool IsMerType() const { return m_Info.ObjType == ObjType::OBJ_MERCENARY; }
    // What it wears, one model id for each part of the body; none for most.
    const std::vector<int32_t>* GetClothes() const;

    // Near enough to the camera for that; looked at every 30th frame.
    bool IsCurNeedUpdateTrans() const { return m_bIsCurNeedUpdateTrans; }
    bool IsCurNeedUpdateEffect() const { return m_bIsCurNeedUpdateEffect; }
    bool IsCurNeedUpdateInLittleMap() const { return m_bIsCurNeedUpdateInLittleMap; }

    // Shown are those that are both enabled and asked to be visible.
    void SetVisible(bool bVisible);
    bool IsVisible() const { return m_IsVisiable; }
    bool IsEnableShow() const { return m_IsEnableShow; }
    void EnableShow();
    void DisableShow();
    void EnableShowLater(float seconds);

    // Its ring, its dome and all else that hangs there. A tribe's waits for its people.
    void ShowAtFeet(bool isShown) const;

    void AddPart(ShowPart part); // also one that its kind doesn't have by itself
    void ReloadAnimComponent();  // after its model was exchanged
    void PlayTribeEffect();      // the ring that tells whose the tribe is
    // The chief's weapon is what flies: it leaves his hand after so many seconds, and another one comes.
    void LetFly(float seconds);
    // White for a moment. The first of a band whom a blow hits stands in its star.
    void ShowStruck();

private:
    void CleanUp();
    void CreatePart(ShowPart part);
    void DropParts();
    void UpdateOptimizeData();
    void UpdateTransformComponent();
    void ShowSide();
    void ColorRing(Node* effect);
    void ShowCarried();
    void DressBand();
    void LetBeastSleep();
    void WarnOfAim();
    void EndAim();
    void OpenHand();
    void FillHand();

    Ref<Obj> m_OwnerObj;
    Info m_Info;
    bool m_IsPreShow = false;
    bool m_IsEnableShow = true;
    bool m_IsVisiable = true;
    bool m_bIsCurNeedUpdateTrans = true;
    bool m_bIsCurNeedUpdateEffect = true;
    bool m_bIsCurNeedUpdateInLittleMap = false;
    bool m_IsEvaluationFrame = true;
    int32_t m_FrameCounter = 0;
    int32_t m_StruckFrame = -1;                 // in which a tribe's band, or a beast, was last hit
    bool m_IsAiming = false;                    // a foe's tribe, with what one should avoid
    bool m_IsInHands = false;                   // a weapon that is aimed, which its bearers show
    ForceType m_ShownSide = ForceType::NEUTRAL; // of a companion, whom another tribe may win over
    size_t m_DressedCount = 0;                  // of a tribe's people
    std::array<IObjShowComponent*, static_cast<size_t>(ShowPart::COUNT)> m_Parts{}; // owned
};

} // namespace client
