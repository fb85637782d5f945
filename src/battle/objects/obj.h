#pragma once

#include "battle/battle_types.h"
#include "battle/objects/tick_time_accumulator.h"
#include "core/define/obj_type.h"
#include "core/define/team_type.h"
#include "core/math/float_types.h"
#include "core/my_action.h"
#include "core/pooled_obj.h"

namespace client {

class MyCollisionShape;

// Alike on every client.
struct ObjState {
    int32_t m_ObjID = -1;
    int32_t m_OwnerObjID = -1;
    int32_t m_BaseAttrID = -1; // row of its kind's table
    int32_t m_LogicModelID = -1;
    TeamType m_TeamType = TeamType::INVALID;
    int32_t m_SceneEventId = -1; // the battle event that made it

    MyInt3 m_BornPosition;
    MyFactor m_fBornAngle = MyFactor::zero; // degrees about the vertical axis
    MyInt3 m_LastPosition;                  // at the end of the last turn
    MyInt3 m_Position;
    MyInt3 m_Forward = MyInt3::forward;
    bool m_bIsPosForwardDirty = true; // since the end of the last turn
    uint32_t m_CurTickDeltaTime = 1;
    MyFactor m_ObjMoveSpeed = MyFactor::zero; // world units a second, over the last turn
    MyFactor m_fRadius = MyFactor::zero;      // world units
    bool m_bIsMoving = false;
    bool m_bIsEnableMovingRotation = true;

    bool m_bIsInPoisonArea = false;
    bool m_bIsInPoisonAreaSoon = false; // outside of where the safe area shrinks to
    bool m_bLastInPoisonArea = false;
    TickTimeAccumulator m_SafeAreaTTA;
    bool m_bIsInSunshineArea = false;
    bool m_bLastInSunshineArea = false;
    TickTimeAccumulator m_SunshineAreaTTA;

    STATE_MEMBERS(m_ObjID, m_OwnerObjID, m_BaseAttrID, m_LogicModelID, m_TeamType, m_SceneEventId,
                  m_BornPosition, m_fBornAngle, m_LastPosition, m_Position, m_Forward, m_bIsPosForwardDirty,
                  m_CurTickDeltaTime, m_ObjMoveSpeed, m_fRadius, m_bIsMoving, m_bIsEnableMovingRotation,
                  m_bIsInPoisonArea, m_bIsInPoisonAreaSoon, m_bLastInPoisonArea, m_SafeAreaTTA,
                  m_bIsInSunshineArea, m_bLastInSunshineArea, m_SunshineAreaTTA)
};

// As this client's player sees it, so each client has its own. Nothing that all must compute alike may depend
// on it.
struct ObjView {
    ObjType m_ObjType = ObjType::OBJ;
    ForceType m_ForceType = ForceType::NEUTRAL;
    TeamColor m_TeamColor = TeamColor::MAX;
    bool m_bVisible = true;
    Vector3 m_ShowPos;                                  // in world units
    OrderedMap<int32_t, int32_t> m_CreatePreShowObjDic; // base attribute id to pre-show object
    OrderedMap<int32_t, int32_t> m_TagEffectId;
    MyAction<int32_t> m_DeadCallBack; // gets the object's id, once
};

// Base of everything that takes part in a battle. ObjManager makes, ticks and forgets the objects.
class Obj : public Pooled<ObjView, Pooled<ObjState>> {
public:
    // A subclass calls the base's first.
    virtual bool Init(const Obj_Init_Data& initData);
    virtual void LateInit();
    virtual void Tick(uint32_t uDeltaTimeMS);
    virtual void LateTick(uint32_t) {}
    void LateTickOver(); // ends the object's turn

    // Hands everything that all clients must have alike to the reader. A subclass with a state adds its own.
    virtual void ReadState(StateReader& reader) const;

    int32_t ObjID() const { return m_ObjID; }
    int32_t OwnerObjID() const { return m_OwnerObjID; }
    int32_t BaseAttrID() const { return m_BaseAttrID; }
    int32_t LogicModelID() const { return m_LogicModelID; }
    ObjType GetObjType() const { return m_ObjType; }
    ForceType GetForceType() const { return m_ForceType; }
    TeamType GetTeamType() const { return m_TeamType; }
    TeamColor GetTeamColor() const { return m_TeamColor; }
    int32_t SceneEventId() const { return m_SceneEventId; }
    Obj_Character* GetOwnerObj() const;

    MyInt3 Position() const { return m_Position; }
    void SetPosition(MyInt3 position);
    MyInt3 Forward() const { return m_Forward; }
    void SetForward(MyInt3 forward);
    void FaceTo(MyInt3 facePos);
    void FaceToDir(MyInt3 faceDir, bool isNormalize); // whether it is 1000 long already
    MyInt3 BornPosition() const { return m_BornPosition; }
    MyFactor BornAngle() const { return m_fBornAngle; }
    Vector3 ShowPos() const { return m_ShowPos; }
    MyFactor Radius() const { return m_fRadius; }
    MyFactor GetObjMoveSpeed() const { return m_ObjMoveSpeed; }
    bool IsPosForwardDirty() const { return m_bIsPosForwardDirty; }
    virtual bool IsMoving() const { return m_bIsMoving; }
    virtual void SetIsMoving(bool isMoving) { m_bIsMoving = isMoving; }
    bool EnableMovingRotation() const { return m_bIsEnableMovingRotation; }
    void SetEnableMovingRotation(bool isEnabled) { m_bIsEnableMovingRotation = isEnabled; }
    bool Visible() const { return m_bVisible; }
    virtual void SetVisible(bool isVisible);

    bool IsInPoisonArea() const { return m_bIsInPoisonArea; }
    bool IsInPoisonAreaSoon() const { return m_bIsInPoisonAreaSoon; }
    bool IsInSunshineArea() const { return m_bIsInSunshineArea; }

    // Collisions.
    CollisionLogic* ObjCollisionLogic() const { return m_objCollisionLogic; }
    void InitCollisionLogic();
    void ReleaseCollisionLogic();
    virtual void TickCollisionLogic(uint32_t uDeltaTimeMS);
    void UpdateCollisionScale(MyFactor scale);
    void DisableCollisionWithWall();
    void DisableCollisionWithTerrain();
    void EnableCollision();
    void DisableCollision();
    MyCollisionShape* GetCollisionShape() const;
    bool CheckIsGrassChanged() const;
    int32_t CheckInGrass() const; // the grass's id, or -1

    // Flights along a trail. At the end the callback gets the trail's id.
    virtual void InitMoveTrailLogic();
    virtual void TickMoveTrailLogic(uint32_t uDeltaTimeMS);
    void ReleaseMoveTrailLogic();
    void StartMoveTrail(int32_t trailId, const OperateSkillData& skillData, bool bIsNeedColliderAlongTerrain,
                        const MyAction<int32_t>& trailOverCallBack);
    void StartMoveTrail(int32_t trailId, MyInt3 direction, const MyAction<int32_t>& trailOverCallBack);
    void StartMoveTrailAlongRandomDir(int32_t trailId, MyFactor minRange, MyFactor maxRange);
    void StartMoveTrailToTarget(int32_t trailId, int32_t targetObjId,
                                const MyAction<int32_t>& trailOverCallBack);
    void StopMoveTrail();
    bool IsOnMoveTrail() const;

    // What the object asks to be shown; each queues one show action.
    void ReloadObjModel(int32_t modelId);
    void UpdateRingMeshScale(float minRadius, float maxRadius);
    void PlayRingMesh();
    void ShowRingMesh();
    void CloseRingMesh();
    void ShockRingMesh();
    void UnShockRingMesh();
    void SetArrowFadeIn();
    void SetArrowFadeOut();
    void BindTransToTargetObj(int32_t targetObjId, int32_t targetModelPointId, Vector3 position,
                              Vector3 rotation, float scale);
    void UnBindTrans();
    void SetBehaviourVisible(bool isVisible);
    void SetMaterialWhiteTexture(float seconds);
    void PlayTransparentChange(int32_t changeTime, bool isFadeIn);
    void SetTransparentAlpha(float alpha);
    virtual void SetInGrassMaterial();
    virtual void SetInGrassWithOutlineMaterial(Color color);
    virtual void SetInvincibleMaterial();
    virtual void SetNormalMaterial();
    virtual void SetOutlineMaterial(Color color);
    virtual void SetMaterialInitColor();
    virtual void SetMaterialTeamColor(float red, float green, float blue);
    virtual void SetMaterialColor(float red, float green, float blue);

    void PlayAnimation(int32_t animationId);
    void SetBaseAnimIDGroup(int32_t standAnimId, int32_t runAnimId);
    void ResetBaseAnimIdGroup();
    virtual void SetAnimSpeedWithParam(float speedFactor);
    virtual void CalculateAndSetAnimSpeed();
    virtual void PauseAnim();
    virtual void PlayAnimByResetSpeed();
    void SetAnimSkillCtrl(bool isControlled);
    void SetAnimPreSkillCtrl(bool isControlled);
    void SetAnimImpactCtrl(bool isControlled);
    void SetAnimAICtrl(bool isControlled);

    void PlayEffect(int32_t effectId, int32_t sourceObjId = -1, int32_t sourceObjType = -1,
                    int32_t targetObjId = -1, int32_t targetObjType = -1);
    void PlayEffectWithParam(int32_t effectId, const Value& effectCallBack, const Value& param1,
                             const Value& param2, const Value& param3);
    void StopEffect(int32_t effectId, bool isAll);
    void StopAllEffect();
    void PlayerTagEffect(int32_t tag, int32_t effectId);
    int32_t GetTagEffectId(int32_t tag) const; // -1 for none
    void InitEffectRingMesh();
    void AddBuffEffect(int32_t effectId, float scale);
    void RemoveBuffEffect(int32_t effectId);
    void PushDelayEffect(int32_t effectId, int32_t duration);
    void EnableModelShow();
    void PlaySound(int32_t soundId, bool isDecay);
    void StopSound(int32_t soundId);
    void PlayCommunicationSound(int32_t soundId);

    virtual void StartPlayPedestalPercent(int32_t duration);
    virtual void SetPedestalStatus(bool canPick);
    virtual void InitLightProgress(int32_t baseEffectId, int32_t loopEffectId, int32_t litEffectId,
                                   int32_t count, float radius, float percent);
    virtual void UpdateLightProgress(float percent);
    virtual void InitRangeScale(int32_t effectId, float scale, Color color);
    virtual void SetRangeColor(Color color);

    // Only for the player's own tribe; others ignore them.
    void CreateSkillIndicator();
    void ShowSkillIndicator(int32_t skillIndex, MyInt3 offsetPos, bool isOnTouchPos, bool isRefreshPos);
    void HideSkillIndicator();
    void CleanUpSkillIndicator();
    void CleanSkillIndicatorIndexCache();

    // Objects that only this client shows, ahead of the turn that makes the real ones.
    void CreateAndBindPreShowObjBehaviour(int32_t baseAttrId);
    void DestroyPreShowObjBehaviour(int32_t baseAttrId);
    void StartMoveTrailPreShow(int32_t trailId, const OperateSkillData& skillData,
                               bool bIsNeedColliderAlongTerrain);
    void StartMoveTrailPreShow(int32_t trailId, Vector3 direction);
    void StartMovePreShow(Vector3 direction);
    void StopPreShowMove();
    void EnablePreShowMove(bool isEnabled);
    void ForceUpdatePos();

    // Sizes of the circles below an object, in world units.
    virtual float GetFootCircleMinRadius() const;
    virtual float GetFootCircleWidth() const;
    virtual float GetFootBuffIconLength() const;
    virtual float GetBuffCircleMinLength() const;
    virtual float GetBuffCircleWidth() const;

protected:
    void OnRelease() override;

    // After each change of position or direction.
    virtual void UpdateSumListPosition() {}
    virtual void OnMyCollisionEnter(int32_t /*collisionObjId*/, int32_t /*collisionTriggerType*/,
                                    MyCollisionShape* /*shape*/) {}

    // Subclasses that live in the areas call these from their own ticks.
    virtual void TickSafeArea(uint32_t uDeltaTimeMS);
    virtual void OnEnterSafeArea() {}
    virtual void OnExitSafeArea() {}
    virtual void OnStayInSafeArea(uint32_t) {}
    virtual void OnStayInPoisonArea(uint32_t) {}
    virtual void TickSunshineArea(uint32_t uDeltaTimeMS);
    virtual void OnEnterSunshineArea() {}
    virtual void OnExitSunshineArea() {}
    virtual void OnStayInSunshineArea(uint32_t) {}
    virtual void OnStayOutSunshineArea(uint32_t) {}

    CollisionLogic* m_objCollisionLogic = nullptr; // owned, as is the next
    MoveTrailLogic* m_objMoveTrailLogic = nullptr;

private:
    void CreateShowObj();
    void DestoryShowObj();
    void ReleasePreShowObjDic();
};

} // namespace client
