#pragma once

#include "battle/objects/obj_character.h"

namespace client {

struct Tab_ObjSumBaseAttr;

struct SummonedState {
    const Tab_ObjSumBaseAttr* m_Row = nullptr; // none when the table lacks it
    SummonSlotType m_SumSlotType = SummonSlotType::DEFAULT;
    int32_t m_nKillerObjId = -1;
    bool m_EnableTick = true;
    int32_t m_CurUseCount = 0;
    bool m_bHasBeenPicked = false;
    bool m_bIsPickedOnPedestal = false;
    bool m_IsSettingOut = false;                     // in this turn
    MyFactor m_RangeOffsetDis = MyFactor::zero;      // to the owner's right, in world units
    MyFactor m_fDamageRedoubleRate = MyFactor::zero; // of its impacts
    int32_t m_nApperceiveRange = 0;

    STATE_MEMBERS(m_Row, m_SumSlotType, m_nKillerObjId, m_EnableTick, m_CurUseCount, m_bHasBeenPicked,
                  m_bIsPickedOnPedestal, m_IsSettingOut, m_RangeOffsetDis, m_fDamageRedoubleRate,
                  m_nApperceiveRange)
};

// What characters bring into the battle besides mercenaries, such as weapons and the things that skills and
// impacts make, and what the scene throws in. Its own skills do its work. One that is carried follows its
// owner.
class Obj_Summoned final : public Pooled<SummonedState, Obj_Character> {
public:
    bool Init(const Obj_Init_Data& initData) override; // false for a record of another kind
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    // What the table says; neutral answers without a row.
    const Tab_ObjSumBaseAttr* Row() const { return m_Row; }
    client::SumType GetSumType() const;
    bool IsEnableRotate() const;
    bool DropRelease() const;      // leaves the battle when its owner drops it
    bool SkillOverRelease() const; // leaves it when its skill ends
    int32_t MaxUseCount() const;   // -1 for no limit
    std::string_view HeadIcon() const;
    std::string_view DisableHeadIcon() const;
    std::string_view StatusHeadIcon() const;
    bool CanShowInLittleMap() const;

    SummonSlotType SumSlotType() const { return m_SumSlotType; }
    int32_t KillerObjId() const { return m_nKillerObjId; }
    void SetKillerObjId(int32_t objId) { m_nKillerObjId = objId; }
    bool EnableTick() const { return m_EnableTick; }
    void SetEnableTick(bool isEnabled) { m_EnableTick = isEnabled; }
    int32_t CurUseCount() const { return m_CurUseCount; }
    void SetCurUseCount(int32_t count) { m_CurUseCount = count; }
    bool IsMaxUseCount() const { return MaxUseCount() != -1 && m_CurUseCount >= MaxUseCount(); }
    int32_t GetWeaponRemainCount() const { return MaxUseCount() - m_CurUseCount; }
    bool IsPickedOnPedestal() const { return m_bIsPickedOnPedestal; }
    void SetIsPickedOnPedestal(bool isPicked) { m_bIsPickedOnPedestal = isPicked; }
    MyFactor DamageRedoubleRate() const { return m_fDamageRedoubleRate; }
    void SetDamageRedoubleRate(MyFactor rate) { m_fDamageRedoubleRate = rate; }
    int32_t ApperceiveRange() const { return m_nApperceiveRange; }
    void SetApperceiveRange(int32_t range) { m_nApperceiveRange = range; }
    bool IsSceneThrowObj() const { return m_SceneEventId != -1 || m_bIsPickedOnPedestal; }
    static bool CheckCanBePicked(MyFactor /*fTribePower*/) { return false; }

    // The bond with its owner.
    void OnBeSummoned();
    void OnBeReadySummoned(int32_t nTargetObjID);
    void UpdateBindPosition();
    bool IsInHands() const;        // also as it sets out
    void SetOut(MyInt3 direction); // of its owner's hands, whichever way he looks
    void ReleaseBind(UnsummonType uType);
    MyFactor RangeOffsetDis() const { return m_RangeOffsetDis; }
    void SetRangeOffsetDis(MyFactor distance);
    static void ArrageSummondsShape(MyFactor interval, const std::vector<int32_t>& sumList); // side by side
    void BreakPick();
    void AddImpactToOwner(int32_t nImpactId);
    void StopImpactOnOwner(int32_t nImpactId);

    SkillLogic_Summoned* ObjSkillLogic() const { return m_objSkillLogic; }
    void StartSkillPrepare(const OperateSkillData& skillActionData);
    void UseSkill(const OperateSkillData& skillActionData);
    void SkillActivate();
    void BreakSkillPrepare();
    SkillAction* GetSkillActionById(int32_t skillId) const;
    void SkillCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType);

    void InitCheckGrass();

protected:
    void OnRelease() override;
    void OnMyCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType,
                            MyCollisionShape* shape) override;
    void OnExitSafeArea() override;
    void InitAttr(const Obj_Init_Data& initData) override;
    void TickSkillLogic(uint32_t uDeltaTimeMS) override;
    void LateTickSkillLogic(uint32_t uDeltaTimeMS) override;
    void TickMoveTrailLogic(uint32_t uDeltaTimeMS) override;

private:
    void InitSkillLogic(SummonSlotType slotType);
    void InitBornEffect();
    void TakeSideOf(const Obj_Character& owner);
    bool IsHeldAhead() const;
    MyInt3 OffsetFrom(const Obj_Character& owner, MyInt3 direction) const;
    void Carry(const Obj_Character& owner);
    void HoldTowards(MyInt3 direction);
    void LateTickGrassView();
    void SetHide(bool bHide);
    bool IsHostileTo(const Obj_MainPlayer& mainPlayer) const;

    SkillLogic_Summoned* m_objSkillLogic = nullptr; // owned
};

} // namespace client
