#pragma once

#include "battle/objects/obj_character.h"

namespace client {

class SkillLogic_Mercenary;

struct MercenaryState {
    Ref<Obj_Tribe> m_OwnerPlayer;        // none while it stands alone
    int32_t m_StayPutyOwnerTribeId = -1; // the tribe that left it behind
    MyInt3 m_PosOffSetToOwner;           // its place in the formation, from the leader
    bool m_bIsInTeamShapePos = false;
    bool m_bIsAddTeam = false; // joins its tribe as soon as it is made
    bool m_bCanReturnToTribe = true;
    int32_t m_nApperceiveRange = 0; // while it stands alone
    MyFactor m_fRotateSpeed = MyFactor::zero;

    STATE_MEMBERS(m_OwnerPlayer, m_StayPutyOwnerTribeId, m_PosOffSetToOwner, m_bIsInTeamShapePos,
                  m_bIsAddTeam, m_bCanReturnToTribe, m_nApperceiveRange, m_fRotateSpeed)
};

struct MercenaryView {
    bool m_needCheckImmune = false; // its look is out of date
    std::vector<int32_t> m_Clothes;
};

// One of a tribe's band. It follows its leader in formation, dies of a single hit, and can be won over by
// another tribe, left behind and taken back. Its AI decides how it moves.
class Obj_Mercenary final : public Pooled<MercenaryView, Pooled<MercenaryState, Obj_Character>> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    Obj_Tribe* OwnerPlayer() const;
    int32_t StayPutOwnerTribeId() const { return m_StayPutyOwnerTribeId; }
    bool IsInTeamShapePos() const { return m_bIsInTeamShapePos; }
    void SetIsInTeamShapePos(bool isInPlace) { m_bIsInTeamShapePos = isInPlace; }
    bool CanReturnToTribe() const { return m_bCanReturnToTribe; }
    void SetCanReturnToTribe(bool canReturn) { m_bCanReturnToTribe = canReturn; }
    void SetNeedCheckImmune(bool isNeeded) { m_needCheckImmune = isNeeded; }
    const std::vector<int32_t>& Clothes() const { return m_Clothes; }
    int32_t ApperceiveRange() const { return m_nApperceiveRange; }
    MyFactor RotateSpeed() const { return m_fRotateSpeed; }

    // Joining and leaving tribes.
    bool AddSelfToTeam(bool isInit);
    void ReadyAddSelfToTeam();
    void RemoveSelfOutOfTeam(bool isLeave);
    void ChangeOwnerTeam(int32_t tribeObjId);
    void StayPut();
    bool ReturnToTribe(int32_t tribeObjId);

    // The formation.
    MyInt3 PosOffSetToOwner() const { return m_PosOffSetToOwner; }
    void SetPosOffSetToOwner(MyInt3 offset);
    MyInt3 GetAbsorbedTargetPos() const;
    void FollowTeamMovingStatus();

    void OnBeHit() override;
    void OnCorpse() override;
    bool OnDie() override;
    void SkillCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType);

    // A skill of its own, which it has only once it was given one.
    SkillLogic_Mercenary* ObjSkillLogic() const { return m_objSkillLogic; }
    void UpdateSkillById(int32_t skillId);

    // What it is doing, as its AI tells.
    AILogic_Mercenary* GetAIMercenary() const;
    bool IsOnValidTribeCtrledState() const; // follows its tribe and uses no skill
    bool IsOnBirthState() const;
    bool IsOnReadyAbsorbedState() const;
    bool IsOnAbsorbedState() const;
    bool IsOnValidSkillState() const;
    bool IsOnValidCalTargetState() const; // may be aimed at
    bool IsOnCampsiteState() const;

protected:
    void OnRelease() override;
    void OnMyCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType,
                            MyCollisionShape* shape) override;
    void UpdateSumListPosition() override {}
    void InitAILogic() override;
    void TickAILogic(uint32_t uDeltaTimeMS) override;
    void TickSkillLogic(uint32_t uDeltaTimeMS) override;
    void LateTickSkillLogic(uint32_t uDeltaTimeMS) override;
    void UpdateMaterial() override;

private:
    bool CheckIsSameTribe(int32_t nCollisionObjId) const;
    void CheckImmuneBuff();
    void JoinTribe(const Obj_Tribe& tribe);
    void LeaveOwner();
    void OnJoinedBirthIdle();

    SkillLogic_Mercenary* m_objSkillLogic = nullptr; // owned
};

} // namespace client
