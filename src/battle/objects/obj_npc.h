#pragma once

#include "battle/objects/obj_character.h"

namespace client {

class AILogic_Npc_Base;
struct Tab_ObjNpcBaseAttr;
struct Tab_SkillNpc;

struct NpcState {
    const Tab_ObjNpcBaseAttr* m_Row = nullptr; // none when the table lacks it
    NpcType m_NpcType = NpcType::INVALID;
    int32_t m_AIFirstPointId = -1;
    MyFactor m_CurCoinNum = MyFactor::zero;
    int32_t m_nMaxHp = 0;
    int32_t m_nCurHp = 0;
    bool m_bIsBeKilled = false; // it lost its hit points rather than vanish
    int32_t m_nSummonNpcWaveCount = 0;
    int32_t m_nOwnerNpcObjId = -1;
    bool m_bCanDestroyByFinalEvent = false;
    int32_t m_nGroupId = -1;
    int32_t m_nShowBloodCountDown = 0; // milliseconds, as is the next
    int32_t m_nStayInPoisonTime = 0;
    MyFactor m_fRotateSpeed = MyFactor::zero;
    bool m_bIsCanTick = true; // in this turn
    TickTimeAccumulator m_CommonTTA;

    STATE_MEMBERS(m_Row, m_NpcType, m_AIFirstPointId, m_CurCoinNum, m_nMaxHp, m_nCurHp, m_bIsBeKilled,
                  m_nSummonNpcWaveCount, m_nOwnerNpcObjId, m_bCanDestroyByFinalEvent, m_nGroupId,
                  m_nShowBloodCountDown, m_nStayInPoisonTime, m_fRotateSpeed, m_bIsCanTick, m_CommonTTA)
};

// A neutral unit of the map: a monster, a box, or something that only stands there. It acts once a second,
// and walks in every turn if it has a way to go.
class Obj_Npc final : public Pooled<NpcState, Obj_Character> {
public:
    bool Init(const Obj_Init_Data& initData) override; // throws when the table has no such NPC
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    // What the table says; neutral answers without a row.
    const Tab_ObjNpcBaseAttr* Row() const { return m_Row; }
    client::NpcType GetNpcType() const { return m_NpcType; }
    bool IsGrassType() const { return m_NpcType == client::NpcType::GRASS; }
    bool IsMonster() const;
    int32_t NameId() const;
    bool CanAimByAI() const;
    bool IsSkillCloseIgnore() const;
    MyFactor CircleRange() const;
    MyFactor DropItemMinDistance() const;
    MyFactor DropItemMaxDistance() const;
    bool CanShowInLittleMap() const;
    int32_t GetAnimationTimeByType(int32_t nAnimationType) const; // milliseconds; an NpcAnimationType

    int32_t MaxHp() const { return m_nMaxHp; }
    int32_t CurHp() const { return m_nCurHp; }
    bool IsCanAttack() const { return m_nMaxHp > 0; }
    // What is unhurtable or dead for good keeps its points. A death tells the killer's tribe.
    void CutHp(int32_t hp, int32_t attackerId);
    void AddHp(int32_t hp); // up to what it began with
    bool CanAddBloodUI() const;
    bool CanShowBloodUI() const;

    MyFactor CurCoinNum() const { return m_CurCoinNum; }
    void SetCurCoinNum(MyFactor count) { m_CurCoinNum = count; }
    int32_t AIFirstPointId() const { return m_AIFirstPointId; } // of the way that it goes, -1 for none
    int32_t GroupId() const { return m_nGroupId; }
    void SetGroupId(int32_t groupId) { m_nGroupId = groupId; }
    int32_t SummonNpcWaveCount() const { return m_nSummonNpcWaveCount; }
    void SetSummonNpcWaveCount(int32_t count) { m_nSummonNpcWaveCount = count; }
    MyFactor GetSummondNpcPercent() const;
    int32_t GetCurSummondNpcWave() const;

    void OnCorpse() override;
    bool OnDie() override;
    void SetSummonedOwner(int32_t nOwnerObjId, bool bCanDestroyByFinalEvent);
    void DieByFinalEvent();

    SkillLogic_Npc* ObjSkillLogic() const { return m_objSkillLogic; }
    void UseSkill(int32_t skillId, MyInt3 skillDir);
    void UseSkill(const OperateSkillData& operateSkillData);
    const Tab_SkillNpc* GetCanActivateSkillTab() const;

    AILogic_Npc_Base* GetNpcAI() const;
    void NotifyAIBeHit(int32_t nLastHp, int32_t nCurHp, Obj_Character* attacker);
    void NotifyAIDead();
    void NotifyAIDisappear();
    void NotifyAISkillEnd(int32_t nSkillId);
    void NotifyGroupScare(int32_t nSourceObjId);
    void NotifyGroupBeHited(int32_t nSourceObjId, std::vector<int32_t>& notifyIds);

    float GetFootCircleMinRadius() const override;
    float GetFootCircleWidth() const override;
    float GetFootBuffIconLength() const override;
    float GetBuffCircleMinLength() const override;
    float GetBuffCircleWidth() const override;

protected:
    void OnRelease() override;
    void TickCollisionLogic(uint32_t) override {}
    void InitMoveTrailLogic() override {}
    void TickMoveTrailLogic(uint32_t) override {}
    void TickMovementLogic(uint32_t) override {}
    void OnStayInPoisonArea(uint32_t uDeltaTimeMS) override;
    void InitAILogic() override;
    void TickSkillLogic(uint32_t uDeltaTimeMS) override;
    void LateTickSkillLogic(uint32_t uDeltaTimeMS) override;

private:
    void Walk(uint32_t uDeltaTimeMS);
    void InitFromRow();
    void InitSkillLogic();
    void ReceiveBornImpact();
    void InitAI();
    void InitClocks();
    bool CanChangeHp() const { return m_nMaxHp > 0 && m_nCurHp > 0; }
    void SetHp(int32_t hp, int32_t nResObjId);
    void OnHpChanged(int32_t nLastHp, int32_t nCurHp, int32_t nResObjId);
    void TransferImpacts(int32_t attackerId);
    void CheckDeadCreateModel();

    SkillLogic_Npc* m_objSkillLogic = nullptr; // owned
    std::vector<int32_t> m_CacheNotifyIdList;
};

} // namespace client
