#pragma once

#include "engine/scene/node.h"
#include "show/objects/band_lead.h"
#include "show/objects/obj_show_component.h"

#include <span>

namespace client {

class Obj;

struct TransState {
    Ref<Node> m_ObjTransform, m_LiftTransform;
    bool m_bIsCanUpdate = true; // false while it is bound to another object, or carries one
    Vector3 m_PreMovingDir;     // none while it is zero
    bool m_bIsEnablePreMove = true;
    float m_fLastLerpMoveSpeed = 0; // units a second
    Quaternion m_OwnerObjRotation;  // that it turns towards
    bool m_IsThrown = false;        // by a blow
    Vector3 m_Aside;                // from where the battle has it, for another band or a wall
    float m_HoldTime = 0;           // seconds that it still stands before that shows
    BandLead m_Lead;                // of the player's own band
};

// Where an object's visual stands: it follows the battle's steps of a turn as smoothly as frames are drawn,
// hangs on other objects and carries them.
class TransComponent final : public Pooled<TransState, IObjShowComponent> {
public:
    static constexpr ShowPart PART = ShowPart::TRANS;

    void Init(ObjBehaviour* objBehaviour) override;
    void Update() override;
    void SetVisible(bool bVisible) override;

    Node* ObjTransform() const { return m_ObjTransform; }
    Node* LiftTransform() const { return m_LiftTransform; }

    void ForceUpdatePos(); // at once, without a glide
    void BindSelfToTargetObj(Node* point, Vector3 localPosition, Vector3 localRotation, Vector3 localScale);
    void UnBindSelfTrans();
    void BindTargetToLiftTrans(Node* target, Vector3 localPosition, Vector3 localRotation,
                               Vector3 localScale);
    void RecycleLiftSubTrans();

    // Movement that is shown ahead of the turns.
    void SetPreMovingDir(Vector3 moveDir);
    void EnablePreMove(bool isEnablePreMove);
    bool IsPreMoving() const { return m_Lead.Way() != Vector3(); }
    static bool IsShownMoving(const Obj& obj); // in the battle, or ahead of it

protected:
    void OnRelease() override;

private:
    bool IsHeldByBlow(const Obj& obj);
    bool WalkToSeat(const Obj& obj); // false once the battle has him there, too

    void SyncUpdateTransform(const Obj& obj);
    Vector3 ShownForward(const Obj& obj, const ObjBehaviour* leader) const;
    Vector3 UpdateLead(const Obj_MainPlayer& player, Vector3 place);
    float GetSyncLerpMoveDistanceMag(const Obj& obj);
    const Obj* LeaderOf(const Obj& obj) const;
    Vector3 StepAside(int32_t tribeId, Vector3 leader, Vector3 place);
    void ResetPreMovingDir(std::span<const int32_t, 11>) { m_PreMovingDir = {}; }
    void BindToOwner();

    ObjBehaviour* m_ObjBehaviour = nullptr;
};

} // namespace client
