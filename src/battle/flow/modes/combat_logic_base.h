#pragma once

#include "battle/battle_types.h"
#include "battle/flow/battle_define.h"
#include "battle/state.h"
#include "core/define/team_type.h"
#include "event/time_event_pool.h"

namespace client {

struct Tab_CopyScene;

struct CombatLogicState {
    CombatStatus m_CurCombatStatus = CombatStatus::STATUS_CLOSED;
    uint32_t m_uOpenAccumulatorTickTime = 0; // the battle's clock, in milliseconds, as all times
    int32_t m_nMaxCombatTime = 0;            // below 1 for no limit
    int32_t m_nCombatStartCDTime = 0;
    int32_t m_nCombatEndCDTime = 0;
    bool m_bIsCanOperate = false;
    OrderedMap<int32_t, int32_t> m_DropSceneItemLimit; // by item; below 0 for no limit

    STATE_MEMBERS(m_CurCombatStatus, m_uOpenAccumulatorTickTime, m_nMaxCombatTime, m_nCombatStartCDTime,
                  m_nCombatEndCDTime, m_bIsCanOperate, m_DropSceneItemLimit)
};

// The rules of one battle: from ready through open to its end, who is out, and what the dead leave behind.
// The kinds of battle change what differs.
class CombatLogic_Base : protected CombatLogicState, public Referable {
public:
    explicit CombatLogic_Base(BattleType kind);
    ~CombatLogic_Base() override = default;
    virtual void ReadState(StateReader& reader) const;
    BattleType Kind() const { return m_Kind; }

    virtual void OnCombatPreEnter();
    virtual void OnCombatStart();
    void OnCombatOperate();
    virtual void OnCombatOpen();
    void OnCambatEnd();
    virtual void OnCombatEndShowUI(std::span<const int32_t, TIME_EVENT_PARAMS>) {}
    void OnCombatTick(uint32_t uDeltaTimeMS); // once a second
    virtual void OnSafeAreaTick(uint32_t) {}  // each turn, as is the next
    virtual void OnSunshineTick(uint32_t) {}
    virtual void OnCombatTribeDie(Obj_Tribe& /*objTribe*/, bool /*bForceEliminate*/) {}
    virtual int32_t GetRandomRevivePointId(); // -1 for none

    struct Waves {
        int32_t overcome = 0, count = 0;
    };
    virtual Waves GetWaves() const { return {}; } // of bots, where the battle has them
    std::string WaveText() const;                 // which one it is; empty without any

    CombatStatus CurCombatStatus() const { return m_CurCombatStatus; }
    uint32_t OpenAccmulatorTickTime() const { return m_uOpenAccumulatorTickTime; }
    bool IsCanOperate() const { return m_bIsCanOperate; }
    int32_t CombatStartCDTime() const { return m_nCombatStartCDTime; }
    void SetCombatStartCDTime(int32_t time) { m_nCombatStartCDTime = time; }
    int32_t CombatEndCDTime() const { return m_nCombatEndCDTime; }
    bool IsStatusEnter() const { return m_CurCombatStatus != CombatStatus::STATUS_CLOSED; }
    bool IsStatusOpen() const { return m_CurCombatStatus >= CombatStatus::STATUS_OPEN; }
    bool IsStatusEnd() const { return m_CurCombatStatus == CombatStatus::STATUS_END; }

    void TryEliminatePlayer(Obj_Tribe* objTribe);
    static void ShowBattleKillTip(const Obj_Tribe& objTribe, bool isEliminated, bool isGhost,
                                  bool isKnown = false);
    bool IsSceneItemOverLimit(int32_t itemId, int32_t addCount) const; // so is an item without a limit
    int32_t GetSceneItemRemainCount(int32_t itemId) const;             // -1 for no limit
    void UpdateSceneItemLimits(const OrderedMap<int32_t, int32_t>& limits);

protected:
    virtual void OnCombatEndCDTimeUpdate() {}
    virtual void TickCombatStatusOpen(uint32_t uDeltaTimeMS);
    virtual void ShowLastSeconds(int32_t time);
    virtual void OnStatusEnd(); // who won hears of it
    void PushCombatEndShowUI();
    void SetCombatEndCDTime(int32_t time);
    void BookKill(const Obj_Tribe& victim) const;
    static bool CheckTeamAllDieExceptPlayer(TeamType teamType, int32_t nObjId);
    static void HideTribeModels();

    const Tab_CopyScene* m_TabCopyScene = nullptr; // may be missing

private:
    void ChangeCombatStatus(CombatStatus nextCombatStatus);
    static void LetCheer(Obj_Tribe& tribe);
    void ShowExitCamera() const;
    void StopTribes() const;
    void ReportCombatOver() const;

    void OnEliminatePlayer(Obj_Tribe& objTribe);
    static bool TryReviveInRefuge(Obj_Tribe& objTribe);
    void PutOut(PlayerCombatData& data, Obj_Tribe& objTribe) const;
    void TryEliminateTeam(TeamType teamType);
    void TryEndCombat(const Obj_Tribe& tribe);
    bool IsCombatDecided(const Obj_Tribe& tribe) const;
    void SendPlayerEliminateMessage(int32_t nObjId, bool isTeamAllEliminated) const;
    void CheckMainPlayerDieEliminated(int32_t nObjId, TeamType teamType, bool bIsTeamAllEliminated) const;
    static void OrderRanks();
    static void ShowResultTip(const Obj_Tribe& objTribe, bool canRevive);

    void LeaveItems(const Obj_Tribe& objTribe, int32_t nAge) const;
    static void CreateResHeapOnDeathPlayer(const Obj_Tribe& objTribe, int32_t nAge);
    void CreateResBuffOnKiller(const Obj_Tribe& deadTribe, int32_t nAge, Obj_Tribe& killer) const;

    const BattleType m_Kind;
};

} // namespace client
