#pragma once

#include "battle/ai/activities/ai_player_sub_state.h"
#include "battle/ai/ai_logic_base.h"
#include "battle/skills/skill/skill_define.h"
#include "core/define/obj_type.h"

#include <array>

namespace client {

struct AITables;

struct TribeAIState {
    AIPlayerSubStateType m_CurAIType = AIPlayerSubStateType::NONE;
    bool m_bReadyToThink = false;
    // What it has an eye on; -1 for none. The objects may be gone.
    int32_t m_nTargetTribeObjId = -1;
    int32_t m_nTargetNpcObjId = -1;
    int32_t m_nCurTargetResObjId = -1;
    int32_t m_nCurTargetHeapObjId = -1;
    int32_t m_nTargetGraveObjId = -1;
    int32_t m_nCurTargetAltarObjId = -1;
    int32_t m_nLockEnemyTickTime = 0; // since it chose its enemy, in milliseconds
    bool m_bIsAltarBaseRequired = false;
    bool m_bCanOpenTargetAltar = false;
    int32_t m_nLastFindAltarMaxMerCount = -1;

    STATE_MEMBERS(m_CurAIType, m_bReadyToThink, m_nTargetTribeObjId, m_nTargetNpcObjId, m_nCurTargetResObjId,
                  m_nCurTargetHeapObjId, m_nTargetGraveObjId, m_nCurTargetAltarObjId, m_nLockEnemyTickTime,
                  m_bIsAltarBaseRequired, m_bCanOpenTargetAltar, m_nLastFindAltarMaxMerCount)
};

// The brain of a bot. When an activity is over it weighs all eighteen by its state, its temper and what is
// around, draws one, and runs it until that is over. It acts only through what players' commands reach, too.
class AILogic_Tribe final : public Pooled<TribeAIState, AILogic_Base> {
public:
    void Init(Obj_Character* owner) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void OnExternalEvent(AIExternalEventType type, int32_t attackerObjId) override;
    void ReadState(StateReader& reader) const override;

    // For the activities.
    Obj_Tribe& OwnObjPlayer() const { return *m_OwnObjPlayer; }
    const AITables& Tables() const { return *m_Tables; }
    void OnAIFinished();
    bool TryChangeTarget(int32_t tribeObjId); // false before the first activity
    // Look around for what an activity is about.
    void TryChangeTargetTribe();
    void TryChangeTargetNpc();
    void TryChangeTargetRes();
    void TryChangeTargetHeap();
    void TryChangeTargetAltar();
    void TryFindDeadFriend();
    SkillIndex TryRandomSkillIndex() const; // a weapon that is ready, or MAX
    bool IsLogged() const;                  // somebody reads its thoughts

    AIPlayerSubStateType CurAIType() const { return m_CurAIType; }
    int32_t TargetTribeObjId() const { return m_nTargetTribeObjId; }
    int32_t TargetNpcObjId() const { return m_nTargetNpcObjId; }
    int32_t CurTargetResObjId() const { return m_nCurTargetResObjId; }
    int32_t CurTargetHeapObjId() const { return m_nCurTargetHeapObjId; }
    int32_t TargetGraveObjId() const { return m_nTargetGraveObjId; }
    int32_t CurTargetAltarObjId() const { return m_nCurTargetAltarObjId; }
    bool IsAltarBaseRequired() const { return m_bIsAltarBaseRequired; }
    bool CanOpenTargetAltar() const { return m_bCanOpenTargetAltar; }

    Obj_Tribe* AliveTargetTribe() const;
    MyFactor DistanceTo(const Obj& target) const;
    bool IsFree() const;   // nothing keeps it from going where it wants, healing aside
    bool CanFight() const; // nor from using weapons
    bool IsAltarSafe(const Obj_Altar& altar) const;
    bool IsAfterPlayersAlone() const; // as long as one is left

protected:
    void OnRelease() override;

private:
    AIPlayerSubState* CurSubState() const;
    void Think();
    void ChangeSubAIState(AIPlayerSubStateType type, int32_t duration);

    Obj_Tribe* GetRandomEnemyTribe() const;
    bool CheckTargetIsAlive(int32_t objId, ObjType type, MyFactor range) const;
    bool IsAltarStillGood(const Obj_Altar* altar, int32_t maxMerCount) const;
    Obj_Altar* FindAltar(int32_t maxMerCount);
    int32_t ChooseAltarColor(bool hasBase, bool hasColor, int32_t maxMerCount) const;
    void CheckTargetAltar(const Obj_Altar* altar);

    Obj_Tribe* m_OwnObjPlayer = nullptr; // the owner
    const AITables* m_Tables = nullptr;
    std::array<AIPlayerSubState*, static_cast<size_t>(AIPlayerSubStateType::COUNT)> m_AIStateDic{}; // owned
    bool m_bIsAIStateChanged = false;         // in this tick
    std::vector<Obj_Altar*> m_AltarListCache; // for the time of one search
};

} // namespace client
