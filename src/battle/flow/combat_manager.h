/*
 * Declares the one object through which the rest of the battle reaches its choice, settings,
 * points, drops, rules, events and books. The choice and the settings are separate structs because
 * a clean-up may keep the first while it always renews the second. The rules and events are owned
 * here and live for one battle, while the two containers stay for the manager's whole life and are
 * only emptied.
 */
#pragma once

#include "battle/battle_types.h"
#include "battle/flow/battle_define.h"
#include "battle/flow/combat_drops.h"
#include "battle/flow/combat_points.h"
#include "battle/objects/tick_time_accumulator.h"
#include "core/game_component.h"
#include "core/singleton.h"
#include "event/event_records.h"
#include "event/listening.h"

#include <memory>
#include <optional>

namespace client {

namespace ClientBattleCSharpMessage {
struct Msg_Battle2Client_RequestBattleInfoResult;
}

// Which battle it is, and what its row says. Kept from its choice on.
struct CombatChoice {
    int32_t m_CurBattleCopySceneId = -1;
    int32_t m_nRoomId = -1;
    // Altar drop rows with a higher score limit are left out of the battle.
    int32_t m_nAverageScore = 0;
    int32_t m_nHighestScore = 0;

    STATE_MEMBERS(m_CurBattleCopySceneId, m_nRoomId, m_nAverageScore, m_nHighestScore)
};

// Mostly copies from the battle's row, with a few running values. Each clean-up sets them back to
// these defaults before the row is read again.
struct CombatSettings {
    BattleType m_CurrentChooseBattle = BattleType::NONE;
    client::BattleMode m_BattleMode = client::BattleMode::BM_COMMON;
    int32_t m_nEnterCombatImpactId = -1;
    int32_t m_nMeatItemId = -1;
    // 0 or less means no limit, see IsHasMeatLimit.
    int32_t m_nMeatLimit = 0;
    int32_t m_nTribeFootRingMeshDelay = 0;
    // Read from the row in PreStartCombat and not with the other settings, so before that it does
    // not yet speak for the chosen battle.
    bool m_bIsLocalBattle = true;
    // Off again after each clean-up, until SetIsEnableOperate turns it on.
    bool m_IsEnableOperate = false;
    TickTimeAccumulator m_TTA; // of what happens once a second

    STATE_MEMBERS(m_CurrentChooseBattle, m_BattleMode, m_nEnterCombatImpactId, m_nMeatItemId, m_nMeatLimit,
                  m_nTribeFootRingMeshDelay, m_bIsLocalBattle, m_IsEnableOperate, m_TTA)
};

// The battle that is being fought: which it is, who takes part, its rules, its events and its books. A battle
// is chosen first, then prepared, started, ticked and cleaned up.
class CombatManager final : public IGameLogicComponent,
                            public CombatPoints,
                            public CombatDrops,
                            private CombatChoice,
                            private CombatSettings {
public:
    CombatManager();
    ~CombatManager();
    static CombatManager& Instance() { return *Singleton<CombatManager>::GetInstance(); }

    void Init() override;
    void PreCreate();
    void PreStartCombat();
    void StartCombat();
    void Tick(uint32_t uDeltaTimeMS) override;
    void StopCombat();
    void Release() override;
    // True also forgets the choice, the online flag and the chosen players.
    void CleanUp(bool isResetChooseData);
    void ReadState(StateReader& reader) const;

    // Choosing the battle.
    int32_t CurBattleCopySceneId() const { return m_CurBattleCopySceneId; }
    // Also reads the row's settings and starting items at once.
    void SetCurBattleCopySceneId(int32_t copySceneId);
    // Begins with a full clean-up, so whatever was set through the setters before is lost.
    void InitChooseDataByMsg(
        const ClientBattleCSharpMessage::Msg_Battle2Client_RequestBattleInfoResult& resultMsg);
    bool IsNeedOnLine() const { return m_bIsNeedOnLine; }
    // When set, PreStartCombat skips its clean-up and relies on the choice having been prepared
    // already.
    void SetIsNeedOnLine(bool isNeeded) { m_bIsNeedOnLine = isNeeded; }
    int32_t RoomId() const { return m_nRoomId; }
    int32_t AverageScore() const { return m_nAverageScore; }
    // To be set before PreStartCombat, which picks the altar drops by it. A later change leaves
    // the filled bags as they are.
    void SetAverageScore(int32_t score) { m_nAverageScore = score; }
    int32_t HighestScore() const { return m_nHighestScore; }
    void SetHighestScore(int32_t score) { m_nHighestScore = score; }

    // What the battle's row says.
    BattleType CurrentChooseBattle() const { return m_CurrentChooseBattle; }
    client::BattleMode GetBattleMode() const { return m_BattleMode; }
    bool IsBattleMode(client::BattleMode mode) const { return m_BattleMode == mode; }
    bool IsMeleeCombat() const { return m_BattleMode == client::BattleMode::BM_MELEE; }
    bool IsLocalBattle() const { return m_bIsLocalBattle; }
    int32_t EnterCombatImpactId() const { return m_nEnterCombatImpactId; }
    int32_t MeatItemId() const { return m_nMeatItemId; }
    int32_t MeatLimit() const { return m_nMeatLimit; }
    bool IsHasMeatLimit() const { return m_nMeatLimit > 0; }
    int32_t TribeFootRingMeshDelay() const { return m_nTribeFootRingMeshDelay; }
    bool IsPlayerHasMeat(uint64_t uGuid) const;

    bool IsEnableOperate() const { return m_IsEnableOperate; }
    void SetIsEnableOperate(bool isEnabled) { m_IsEnableOperate = isEnabled; }
    // Gives 0 while there are no rules.
    uint32_t GetOpenAccmulatorTickTime() const; // the battle's clock, in milliseconds

    // The reference can be written through although the method is const, since const stops at the
    // pointer. The same goes for the books.
    client::TribeChooseDataContainer& GetTribeChooseDataContainer() const {
        return *m_TribeChooseDataContainer;
    }
    CombatDataContainer& PlayerCombatDataContainer() const { return *m_PlayerCombatDataContainer; }
    static CombatDataContainer& Books() { return Instance().PlayerCombatDataContainer(); }
    // The manager keeps ownership, and the next clean-up destroys the object, so the pointer must
    // not be kept beyond the battle.
    CombatLogic_Base* CombatLogic() const { return m_CombatLogic.get(); } // none before a battle
    client::CombatEventPool* GetCombatEventPool() const { return m_CombatEventPool.get(); } // as is this

    // The battle's events.
    void AddCombatEvent(int32_t copySceneEventId);
    void CleanCurSafeAreaCollapseEvent();
    void UpdateCurSafeAreaCollapseEvent();
    void UpdateRemoveSceneBlockEvent();
    int32_t GetSafeAreaCollapseEventRemainSecond() const; // -1 when none comes, as is the next
    int32_t GetRemoveSceneBlockEventRemainSecond() const;
    float GetSafeAreaCollapseEventTimePercent() const; // of the wait for it; 1 when none comes
    float GetRemoveSceneBlockEventTimePercent() const;

private:
    void InitChooseData(int32_t copySceneId);
    void InitCombatLogic();
    // Called once in each PreStartCombat and undone by StopCombat.
    void Listen();

    // What objects and impacts report.
    void OnResetRefreshEventDataCD(int32_t objId, std::optional<int32_t> time);
    void OnReleaseResHeapPoint(const Events::HeapPoint& heap);
    void OnCutHp(const Events::NpcDamage& damage);
    void OnAddHp(const Events::NpcHealing& healing);
    void OnCombatDamage(const Events::TribeDamage& damage);
    void OnReviveTribeObj(const Events::Revival& revival);
    void OnTribeDie(int32_t objId, bool isForceEliminate);
    // Heard as an event, and also called directly by OnCombatDamage for a tribe that survives a
    // blow.
    void OnDamageReward(const Events::MerOutOfTeam& loss);

    // Every battle fills the same ones anew, since scripts may keep them.
    const std::unique_ptr<client::TribeChooseDataContainer> m_TribeChooseDataContainer;
    // The pointer is const, so the books can be emptied but not replaced, and references to them
    // hold between battles.
    const std::unique_ptr<CombatDataContainer> m_PlayerCombatDataContainer;
    // Null before a battle, after a clean-up, and for a battle type without rules.
    std::unique_ptr<CombatLogic_Base> m_CombatLogic;
    std::unique_ptr<client::CombatEventPool> m_CombatEventPool;
    // Not part of CombatChoice, so CleanUp has to reset it by itself.
    bool m_bIsNeedOnLine = false;
    // Declared last and so destroyed first, while the members that the handlers use are still
    // there.
    Listening m_Listening;
};

} // namespace client
