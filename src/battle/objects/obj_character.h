/*
 * Holds a unit's data in two halves, CharacterState for what all clients must have alike and
 * CharacterView for what belongs to this client's player. Obj_Character joins both to Obj and adds
 * pointers to the components that do the moving, the thinking and the handling of impacts. Its
 * setters differ in reach: some change a flag and nothing else, while others also refresh the
 * look, stop a walk or undo a binding.
 */
#pragma once

#include "battle/objects/obj.h"

#include <string>

namespace client {

// Obj_Character::InitAttr fills this with a braced list in the order of declaration, so moving or
// inserting a field changes which value lands where.
struct BaseAttr {
    int32_t m_nBaseAttrID = -1;
    MyFactor m_fMoveSpeed = MyFactor::zero;
    std::string m_CharName; // of bots, it is unlike on each client
    bool m_bDie = false;

    STATE_MEMBERS_BUT_SOME(m_nBaseAttrID, m_fMoveSpeed, m_bDie)
};

// Who sees a unit in the grass, and for how long.
struct GrassViewData {
    int32_t targetObjId = -1;
    int32_t viewTime = 0;

    STATE_MEMBERS(targetObjId, viewTime)
};

struct CharacterState {
    uint64_t m_Guid = 0;
    BaseAttr m_BaseAttr;
    uint64_t m_OwnerTribeGuid = 0; // a tribe owns itself, as in the next
    int32_t m_OwnerTribeObjID = -1;
    int32_t m_profession = -1;
    bool m_IsOnSummoned = false; // carries summoned objects
    bool m_IsOnBind = false;     // is carried by another unit
    bool m_bIsEnableAI = true;
    bool m_bIsSkillEnableMove = true; // both must agree before the unit may move
    bool m_bIsImpactEnableMove = true;
    MyInt3 m_BindOffsetPos;
    MyInt3 m_BindOffsetTargetPos;
    // Ids and not pointers, so clients can compare them and a released object leaves nothing
    // dangling.
    OrderedMap<SummonSlotType, std::vector<int32_t>> m_SummonObjIdSlotDic;
    bool m_bIsImmune = false;
    bool m_IsDizziness = false;
    MyFactor m_MagnetRange = MyFactor::zero;
    MyFactor m_fAttrMoveSpeed = MyFactor::zero; // in force now
    int32_t m_nGrassId = -1;
    OrderedMap<int32_t, GrassViewData> m_WhoCanSeeMe;
    bool m_bIsHideInGrass = false;
    bool m_bIsImpactEnableVisible = true;
    TickTimeAccumulator m_AI_TTA;

    // A new field must be named here too, or ReadState won't hand it to the reader.
    STATE_MEMBERS(m_Guid, m_BaseAttr, m_OwnerTribeGuid, m_OwnerTribeObjID, m_profession, m_IsOnSummoned,
                  m_IsOnBind, m_bIsEnableAI, m_bIsSkillEnableMove, m_bIsImpactEnableMove, m_BindOffsetPos,
                  m_BindOffsetTargetPos, m_SummonObjIdSlotDic, m_bIsImmune, m_IsDizziness, m_MagnetRange,
                  m_fAttrMoveSpeed, m_nGrassId, m_WhoCanSeeMe, m_bIsHideInGrass, m_bIsImpactEnableVisible,
                  m_AI_TTA)
};

struct CharacterView {
    bool m_bIsCurHide = false;
    bool m_bIsLastHide = false;
    bool m_bMainPlayerCurCanSee = false;
    bool m_bMainPlayerLastCanSee = false;
    std::string m_GuideDieFinishEventName; // of the tutorial, as are the next
    std::string m_GuideHitFinishEventName;
    int32_t m_GuideHitCount = 0;
    int32_t m_CurGuideHitCount = 0;
};

// Every unit that moves, fights and can die. Its behaviour lies in pooled components; what is asked of a
// missing one is ignored.
class Obj_Character : public Pooled<CharacterView, Pooled<CharacterState, Obj>> {
public:
    void Alloc() override;
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;
    virtual void ClearCacheData();

    uint64_t Guid() const { return m_Guid; }
    uint64_t OwnerTribeGuid() const { return m_OwnerTribeGuid; }
    int32_t OwnerTribeObjID() const { return m_OwnerTribeObjID; }
    Obj_Tribe* GetOwnerTribeObj() const;
    const client::BaseAttr& GetBaseAttr() const { return m_BaseAttr; }
    int32_t Profession() const { return m_profession; }

    // Permits and conditions.
    bool IsDie() const { return m_BaseAttr.m_bDie; }
    // Looks at the two locks alone; a unit that is dead, dizzy or bound can still get true here.
    bool IsEnableMove() const { return m_bIsSkillEnableMove && m_bIsImpactEnableMove; }
    void DisableMove(MoveCtrlType type);
    void EnableMove(MoveCtrlType type);
    bool IsImmune() const { return m_bIsImmune; }
    void SetIsImmune(bool isImmune);
    bool IsDizziness() const { return m_IsDizziness; }
    void SetIsDizziness(bool isDizziness) { m_IsDizziness = isDizziness; }
    bool IsImpactEnableVisible() const { return m_bIsImpactEnableVisible; }
    // Changes the state but not the look: unlike SetIsImmune, it doesn't call UpdateMaterial.
    void SetIsImpactEnableVisible(bool isEnabled) { m_bIsImpactEnableVisible = isEnabled; }
    MyFactor MagnetRange() const { return m_MagnetRange; }
    void SetMagnetRange(MyFactor range) { m_MagnetRange = range; }
    int32_t GrassId() const { return m_nGrassId; }
    bool IsHideInGrass() const { return m_bIsHideInGrass; }
    bool IsCurHide() const { return m_bIsCurHide; }
    // Built from the shared state, so it gives the same answer on every client and suits game
    // rules. IsCurHide comes from the view and is fit for display alone. Either reason is enough:
    // a unit outside the grass is still hidden while its impacts forbid it to be seen.
    bool CheckIsHide() const { return m_bIsHideInGrass || !m_bIsImpactEnableVisible; }
    void EnableAILogic(bool isEnabled) { m_bIsEnableAI = isEnabled; }

    // Summoned objects that the unit carries. DEFAULT stands for all slots.
    bool IsOnSummoned() const { return m_IsOnSummoned; }
    void SetIsOnSummoned(bool isOnSummoned);
    bool IsOnBind() const { return m_IsOnBind; }
    void SetIsOnBind(bool isOnBind);
    void AddSummonedObj(SummonSlotType slot, int32_t objId);
    void RemoveSummonedObj(bool bRemoveObj, UnsummonType uType, SummonSlotType slot, bool isDrop);
    void RemoveAllSummonedObj();
    void RemoveSummonedObjBySlotType(SummonSlotType slot);
    const std::vector<Obj_Summoned*>& GetSummonedObjList(SummonSlotType slot); // until the next call
    bool IsSummonObjOnSummoned() const;

    // Death and hits.
    virtual void OnBeScared() {}
    virtual void OnBeHit();
    virtual void OnCorpse(); // before OnDie
    virtual bool OnDie();    // false for one that is alive
    virtual bool OnRevive();
    void SetGuideDieFinishEvent(std::string_view eventName);
    void SetGuideHitFinishEvent(std::string_view eventName, int32_t hitCount);

    // Movement.
    void SetIsMoving(bool isMoving) override;
    virtual void SetAttrMoveSpeed(MyFactor speed) { m_fAttrMoveSpeed = speed; }
    virtual MyFactor GetAttrMoveSpeed() const { return m_fAttrMoveSpeed; }
    // Goes through the virtual setter, so a subclass that overrides SetAttrMoveSpeed gets the
    // reset too.
    virtual void ResetSpeed() { SetAttrMoveSpeed(m_BaseAttr.m_fMoveSpeed); }
    virtual void ResetMoveAnim() { ResetBaseAnimIdGroup(); }
    // The action runs once: when the walk ends, or at once when it doesn't begin.
    virtual void MoveTo(MyInt3 targetPos, const MyAction<>& myAction);
    virtual void MoveTo(int32_t targetObjId, ObjType objType, const MyAction<>& myAction);
    virtual void MoveToDirection(MyInt3 direction);
    virtual void StopMove();
    virtual void TweenMove(MyInt3 targetPos, MyFactor speed, const MyAction<>& overCallBack, bool isWithCast);
    // The number of arguments picks the overload. A subclass that overrides just one of them hides
    // the other for calls through its own type, unless it adds a using declaration; the same holds
    // for MoveTo.
    virtual void TweenMove(MyInt3 targetPos, int32_t speed, const MyAction<>& overCallBack);
    virtual void OnTweenMoveOver();
    bool IsOnTweenMove() const;
    void ShowMoveLineToTarget(MyInt3 targetPos, int32_t lineEffectId, std::string_view strFinishEvent,
                              MyFactor guideMaxDistanceToTargetInRange);
    void ShowMoveLineToTarget(const Obj& targetObj, int32_t lineEffectId, std::string_view strFinishEvent,
                              MyFactor guideMaxDistanceToTargetInRange);
    void CloseMoveLine(int32_t lineEffectId);

    // Impacts.
    void ReceiveImpact(const ImpactInfo& impactInfo, bool bShowEffect);
    void StopImpactById(int32_t impactId);
    bool HasImpact(int32_t impactId, bool includeGotColor) const;
    void UpdateDeadImpact(std::vector<int32_t>& impactIds);
    void UpdateRecoverImpact(std::vector<int32_t>& impactIds);

    void PickSceneItem(int32_t sceneItemId, int32_t num, ChangeSceneItemSource source);

    // This getter and the next three give null while the unit has no such component, so ask before
    // use, as ReadState does.
    MovementLogic* ObjMovementLogic() const { return m_objMovementLogic; }
    AILogic_Base* ObjAILogic() const { return m_objAILogic; }
    ImpactLogic* ObjImpactLogic() const { return m_objImpactLogic; }
    PickItemLogic* ObjPickItemLogic() const { return m_objPickItemLogic; }
    void ReleaseImpactLogic();

protected:
    void OnRelease() override;
    // SetPosition and SetForward call this after the new value is stored, and only when it differs
    // from the old one. Obj::Init sets the position too, so it can run before InitAttr has filled
    // in the attributes and owner.
    void UpdateSumListPosition() override;

    virtual void InitAttr(const Obj_Init_Data& initData);
    // Runs once m_BaseAttr and the owner's ids are set but before the first SetAttrMoveSpeed, so
    // an override of that setter can use what is prepared here.
    virtual void InitAttrLogic() {}
    virtual void InitMovementLogic();
    virtual void TickMovementLogic(uint32_t uDeltaTimeMS);
    void ReleaseMovementLogic();
    // Init and Tick of this class call neither this nor TickAILogic, so a subclass with an AI has
    // to call both itself.
    virtual void InitAILogic() {}
    virtual void TickAILogic(uint32_t uDeltaTimeMS);
    void ReleaseAILogic();
    void InitImpactLogic();
    void TickImpactLogic(uint32_t uDeltaTimeMS);
    void InitPickItemLogic();
    void ReleasePickItemLogic();
    // Runs between impacts and movement, so a skill that locks or starts a walk takes effect in
    // the same turn. The late one follows the safe area check.
    virtual void TickSkillLogic(uint32_t) {}
    virtual void LateTickSkillLogic(uint32_t) {}
    virtual void UpdateMaterial();

    MovementLogic* m_objMovementLogic = nullptr; // owned, as are the next three
    AILogic_Base* m_objAILogic = nullptr;
    ImpactLogic* m_objImpactLogic = nullptr;
    PickItemLogic* m_objPickItemLogic = nullptr;

private:
    // Kept just to have something to return by reference. m_SummonObjIdSlotDic is the record that
    // counts, and this list is no part of the state that clients share.
    std::vector<Obj_Summoned*> m_ObjSummonedList; // of GetSummonedObjList
};

} // namespace client
