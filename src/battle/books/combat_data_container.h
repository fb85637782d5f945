#pragma once

#include "battle/books/player_combat_data.h"
#include "event/listening.h"

#include <deque>
#include <memory>

namespace client {

struct TribeChooseData;

class TeamCombatData : public Referable {
public:
    client::TeamType TeamType = client::TeamType::INVALID;
    client::ForceType ForceType = client::ForceType::NEUTRAL; // to the local player
    int32_t TotalLevel = 0;                                   // of all members

    // Rises are stamped with the battle's clock, in milliseconds, as are the states that follow.
    MyFactor TotalCoin() const { return m_nTotalCoin; }
    void SetTotalCoin(MyFactor coins);
    int32_t TotalCoinNum() const { return m_nTotalCoin.floorInt(); }
    uint32_t LastAddCoinTick() const { return m_nLastAddCoinTick; }
    void SetLastAddCoinTick(uint32_t tick) { m_nLastAddCoinTick = tick; }
    float CoinPercent() const;
    bool IsEliminated() const { return m_bIsEliminated; }
    void SetIsEliminated(bool isEliminated);
    uint32_t EliminatedTime() const { return m_uEliminatedTime; }
    bool IsGhost() const { return m_bIsGhost; }
    void SetIsGhost(bool isGhost);
    uint32_t BecameGhostTime() const { return m_uBecameGhostTime; }

    STATE_MEMBERS_BUT_SOME(TeamType, TotalLevel, m_nTotalCoin, m_nLastAddCoinTick, m_bIsEliminated,
                           m_uEliminatedTime, m_bIsGhost, m_uBecameGhostTime)

private:
    MyFactor m_nTotalCoin = MyFactor::zero;
    uint32_t m_nLastAddCoinTick = 0;
    bool m_bIsEliminated = false;
    uint32_t m_uEliminatedTime = 0;
    bool m_bIsGhost = false;
    uint32_t m_uBecameGhostTime = 0;
};

CLIENT_ENUM(PlayerDieType, NONE = -1, DOWN = 0, DIE = 1);

// One death, as things stood then.
struct KillCombatData {
    Ref<const PlayerCombatData> KillerData; // none when no tribe killed
    Ref<const PlayerCombatData> VictimData;
    int32_t KillerCurMaxMerNum = 0;
    int32_t VictimCurMaxMerNum = 0;
    uint32_t Time = 0; // of the battle's clock
    PlayerDieType Type = PlayerDieType::NONE;
    int32_t TalentCardId = -1; // that killed, if the killer still had it
    int32_t VictimTalentCardId = 0;
    std::vector<int32_t> KillerActiveBuffs;
};

// The battle's books: what every tribe did and suffered, who is ahead, and who is out. The lists of players
// and teams are the rankings. Whoever has no record is ignored.
class CombatDataContainer {
public:
    CombatDataContainer() = default;
    CombatDataContainer(const CombatDataContainer&) = delete;
    CombatDataContainer& operator=(const CombatDataContainer&) = delete;
    void CleanUp();
    void ReadState(StateReader& reader) const;

    // Most is counted by events.
    void RegisterEvents();
    void RemoveEvents() { m_Listening.End(); }
    void OnDamage(int32_t attackerId, int32_t defenderId,
                  int32_t damageCount); // before anything else changes

    // Records.
    void TryAddTribeCombatData(uint64_t lGuid, int32_t nObjId, const TribeChooseData& tribeChooseData,
                               bool bIsCleanItem);
    void TryAddTeamCombatData(const PlayerCombatData& player); // counts him among his team
    void CountNpc() { ++m_nNpcCount; }
    void RecordKillData(const Obj_Tribe* killer, const Obj_Tribe* victim, PlayerDieType type);
    PlayerCombatData* GetTribeCombatData(uint64_t lGuid) const;
    TeamCombatData* GetTeamCombatData(TeamType nTeamType) const;
    PlayerCombatData* GetMainPlayerData() const;
    std::vector<PlayerCombatData*> GetMainPlayerTeamDataList() const;
    std::vector<int32_t> GetTeamAllPlayerObjIdList(TeamType teamType) const;
    std::vector<uint64_t> GetTeamAllPlayerGuidList(TeamType teamType) const;
    const std::vector<PlayerCombatData*>& PlayerCombatDataList() const { return m_playerCombatDataList; }
    const std::vector<TeamCombatData*>& TeamCombatDataList() const { return m_TeamCombatDataList; }
    const std::vector<KillCombatData>& KillCombatDataList() const { return m_KillCombatDataList; }
    int32_t GetTribeCount() const { return static_cast<int32_t>(m_playerCombatDataList.size()); }
    int32_t GetNpcCount() const { return m_nNpcCount; } // that ever were

    // What the battle reports itself. Times are milliseconds.
    void TryAddEliminateTribeNum(uint64_t lGuid, int32_t nNum);
    void AddEliminateTribeTimeList(uint64_t lGuid, uint32_t time);
    void TryAddDieTimes(uint64_t lGuid, int32_t nTimes);
    void TryUpdateDeathStatus(uint64_t lGuid, bool bIsDeath);
    void TryUpdateReviveTime(uint64_t lGuid, int32_t nReviveCDTime);
    int32_t GetTribeDieTimes(uint64_t nGuid) const;

    // What a player holds.
    const CountDic* GetPlayerAllSceneItem(uint64_t lGuid) const;
    int32_t GetPlayerSceneItemNum(uint64_t lGuid, int32_t nItemId) const;
    int32_t GetPlayerAllResourceNum(uint64_t lGuid) const;
    int32_t GetPlayerAllResourceExp(uint64_t lGuid) const;

    // Rankings.
    void OrderPlayerRank();
    void OrderTeamRank();
    void OrderTeamPlayerRank();
    int32_t GetTeamIndex(TeamType teamType) const;
    int32_t GetPlayerRank(uint64_t nGuid) const;               // from 1; a team's members share theirs
    int32_t GetSureRank(const PlayerCombatData& player) const; // the last he can get who is out
    std::vector<PlayerCombatData*> GetCoinCombatRankUnelimatedList() const;
    int32_t GetHighestCoinPlayerObjID() const;
    int32_t GetHighestCoinCount() const;
    int32_t GetHighestTeamCoinCount() const;
    int32_t GetTeamCoinNum(TeamType teamType) const;
    static void UpdateTopPlayer(int32_t nObjId);

    // Who is out.
    static bool CalculateIsTeamEliminated(TeamType teamType);
    void UpdateTeamEliminateState(TeamType teamType);
    void UpdateTeamGhostState(TeamType teamType);
    bool CheckTeamEliminated(TeamType teamType) const;
    bool CheckCanRevive(uint64_t nGuid) const;
    int32_t GetUneliminatedPlayerCount() const;
    int32_t GetUneliminatedTeamCount() const;
    std::vector<int32_t> GetTeamUneliminatedPlayerObjIdList(TeamType teamType) const;
    int32_t GetLastPlayerObjId() const;
    TeamType GetLastTeamType() const;
    bool IsAllRealPlayerEliminated() const;
    bool IsAllRealPlayerTeamEliminated() const;
    bool IsAllRealPlayerEliminatedInOnlineCombat() const;

private:
    // Add to one of the counts.
    template <auto Count>
    void Add(uint64_t guid, int32_t number);
    template <auto Count>
    void AddOne(uint64_t guid);
    template <auto Dic>
    void AddTo(uint64_t guid, int32_t key, int32_t number);
    template <auto Dic>
    void AddToCard(uint64_t guid, int32_t talentCardId, int32_t number); // if the tribe still has it
    void AddUsedWeaponData(uint64_t guid, int32_t talentCardId);
    template <auto SelfDic, auto OtherDic>
    void AddHeal(uint64_t senderGuid, uint64_t healGuid, int32_t key, int32_t number);
    void OnHeal(uint64_t senderGuid, uint64_t healGuid, int32_t number, int32_t impactId);
    void OnBreakShield(uint64_t guid, int32_t number);
    void OnAddSceneItem(uint64_t guid, int32_t itemId, int32_t number, ChangeSceneItemSource source,
                        int32_t coinNum);
    void OnSubSceneItem(uint64_t guid, int32_t itemId, int32_t number, ChangeSceneItemSource source,
                        int32_t coinNum);
    void OnAddTalentCard(uint64_t guid, TalentSlot slot, const TalentCard* card);
    void OnChangeMaxMerNum(uint64_t guid);
    void OnHitDownDistance(uint64_t guid, int32_t distance);
    void OnMoveDistance(uint64_t guid, MyFactor distance);
    void OnLostMer(uint64_t guid, int32_t change);
    void OnSwitchWeapon(uint64_t guid, TalentSlot from, TalentSlot to);
    void OnUseWeaponTime(uint64_t guid, int32_t talentCardId, TalentSlot slot, uint32_t time);
    void OnUseBuffTime(uint64_t guid, int32_t impactId, int32_t color, uint32_t time);
    void OnNpcDie(int32_t npcBaseId, int32_t npcNameId, int32_t killerObjId);
    void OnRevive(uint64_t reviverGuid, uint64_t graveGuid);

    void AddDefaultTalentCard(const PlayerCombatData& player);
    bool IsTeamAllGhost(TeamType teamType) const;
    bool IsAheadByRules(const PlayerCombatData& a, const PlayerCombatData& b) const;

    int32_t m_nNpcCount = 0;
    std::vector<PlayerCombatData*> m_playerCombatDataList; // in order of rank
    OrderedMap<uint64_t, std::unique_ptr<PlayerCombatData>> m_playerCombatDataDic;
    std::deque<TeamCombatData> m_Teams;                // whose entries stay where they are
    std::vector<TeamCombatData*> m_TeamCombatDataList; // in order of rank
    std::vector<KillCombatData> m_KillCombatDataList;
    Listening m_Listening;
};

} // namespace client
