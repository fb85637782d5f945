#pragma once

#include "battle/books/tribe_choose_data.h"
#include "battle/objects/tribe/talent_card.h"
#include "core/define/team_type.h"
#include "core/ref.h"

#include <string>

namespace client {

// Numbers by one id, and by two.
using CountDic = OrderedMap<int32_t, int32_t>;
struct PairHash {
    size_t operator()(const std::pair<int32_t, int32_t>& ids) const {
        return static_cast<size_t>(ids.first) * 31 + static_cast<size_t>(ids.second);
    }
};
using PairCountDic = OrderedMap<std::pair<int32_t, int32_t>, int32_t, PairHash>;

// What is counted for one tribe. Times are milliseconds. "By card" means the weapon in use.
struct PlayerCounts {
    int32_t OccupyTime = 0;
    int32_t EliminateTribeNum = 0;
    int32_t EliminateMerNum = 0;
    int32_t ApplyDamage = 0;   // under altar buffs, once for each
    int32_t ReceiveDamage = 0; // the same, and from NPCs
    int32_t DieTimes = 0;
    CountDic HealOtherCount; // mercenaries by impact
    CountDic HealCount;
    CountDic SkillHealOtherCount; // mercenaries by talent card
    CountDic SkillSelfHealCount;
    int32_t SupplementNum = 0; // mercenaries
    int32_t GetPropsNum = 0;
    bool IsDeath = false;
    int32_t ReviveTime = 0;
    int32_t DodgeCount = 0;
    int32_t CampsiteCount = 0;
    int32_t PoisionDamage = 0;
    int32_t PoisionTime = 0;
    int32_t SaveSelfCount = 0; // graves revived
    int32_t SaveOtherCount = 0;
    int32_t AltarCount = 0;
    int32_t AltarCutRedMer = 0; // asked for, as is the next
    int32_t AltarCutYellowMer = 0;
    CountDic AltarCutResDic;
    CountDic SocialSkillCountDict;
    int32_t PickAirDropCount = 0;
    int32_t PickGraveCount = 0;
    int32_t PickWeaponCount = 0;
    int32_t TauntCount = 0;
    OrderedMap<TalentSlot, TalentCard> TalentCardDict; // the last one in each slot
    CountDic GotResDataDict;                           // all that was ever gained
    int32_t TotalStandTime = 0;
    int32_t MaxMerNum = 0;
    int32_t MaxHitDownDistance = 0;
    std::vector<uint32_t> EliminateTribeTimeList; // of the battle's clock
    MyFactor TotalMoveDistance = MyFactor::zero;  // world units
    int32_t TotalLostMerNum = 0;
    int32_t EnchantMember = 0;
    int32_t PlunderGainCount = 0;
    CountDic UseWeaponTime;
    CountDic ChangeWeaponCount;  // by the card that was left
    PairCountDic WeaponKillData; // by the killer's card and the victim's
    PairCountDic WeaponDamageData;
    PairCountDic WeaponNpcDamageData; // by card and the NPC's name
    CountDic UseBuffTime;             // altar buffs, as are the next two
    CountDic BuffDealDamageData;
    CountDic BuffReciveDamageData;
    CountDic HitNumOfTalentCard;
    CountDic UsedWeaponDataDict;
    CountDic BlueWeaponDefendDict;
    CountDic YellowWeaponEffectDict;
    CountDic GameblerPointHitDict;
    PairCountDic KillNpcCount; // monsters, by card and kind
    CountDic SceneItems;       // held now
    int32_t ShieldCount = 0;

    STATE_MEMBERS(OccupyTime, EliminateTribeNum, EliminateMerNum, ApplyDamage, ReceiveDamage, DieTimes,
                  HealOtherCount, HealCount, SkillHealOtherCount, SkillSelfHealCount, SupplementNum,
                  GetPropsNum, IsDeath, ReviveTime, DodgeCount, CampsiteCount, PoisionDamage, PoisionTime,
                  SaveSelfCount, SaveOtherCount, AltarCount, AltarCutRedMer, AltarCutYellowMer,
                  AltarCutResDic, SocialSkillCountDict, PickAirDropCount, PickGraveCount, PickWeaponCount,
                  TauntCount, TalentCardDict, GotResDataDict, TotalStandTime, MaxMerNum, MaxHitDownDistance,
                  EliminateTribeTimeList, TotalMoveDistance, TotalLostMerNum, EnchantMember, PlunderGainCount,
                  UseWeaponTime, ChangeWeaponCount, WeaponKillData, WeaponDamageData, WeaponNpcDamageData,
                  UseBuffTime, BuffDealDamageData, BuffReciveDamageData, HitNumOfTalentCard,
                  UsedWeaponDataDict, BlueWeaponDefendDict, YellowWeaponEffectDict, GameblerPointHitDict,
                  KillNpcCount, SceneItems, ShieldCount)
};

// Who it is, from the roster.
struct PlayerIdentity : PlayerProfile {
    uint64_t Guid = 0;
    int32_t ObjId = -1;
    bool IsAI = false;
    int32_t TribeBaseId = -1;
    std::string RoleName;
    client::TeamType TeamType = client::TeamType::INVALID;
    client::ForceType ForceType = client::ForceType::NEUTRAL; // to the local player
    int32_t BadgeLevel = 0;
    int32_t CurLv = 1; // of the battle; it never changes
};

struct PlayerStanding {
    int32_t m_nCoinNum = 0;
    int32_t m_nRank = 0; // from 1
    bool m_bIsEliminated = false;
    uint32_t m_uEliminatedTime = 0;
    bool m_bIsGhost = false;
    bool m_bWasGhost = false;
    uint32_t m_uBecameGhostTime = 0;

    STATE_MEMBERS(m_nCoinNum, m_nRank, m_bIsEliminated, m_uEliminatedTime, m_bIsGhost, m_bWasGhost,
                  m_uBecameGhostTime)
};

// The battle's books for one tribe.
class PlayerCombatData : public PlayerIdentity,
                         public PlayerCounts,
                         public Referable,
                         private PlayerStanding {
public:
    void ReadState(StateReader& reader) const;

    // A change reaches the team and ranks the players anew.
    int32_t CoinNum() const { return m_nCoinNum; }
    void SetCoinNum(int32_t count);
    float CoinPercent() const; // of what wins the battle
    int32_t Rank() const { return m_nRank; }
    void SetRank(int32_t rank) { m_nRank = rank; }

    // These reach the tribe and its team.
    bool IsEliminated() const { return m_bIsEliminated; }
    void SetIsEliminated(bool isEliminated);
    uint32_t EliminatedTime() const { return m_uEliminatedTime; }
    bool IsGhost() const { return m_bIsGhost; }
    void SetIsGhost(bool isGhost);
    bool WasGhost() const { return m_bWasGhost; } // ever: the sun brings nobody back twice
    uint32_t BecameGhostTime() const { return m_uBecameGhostTime; }

    int32_t GetSceneItemNumById(int32_t nItemId) const;
    void AddSceneItemNum(int32_t nItemId, int32_t nNum);
    bool SubSceneItemNum(int32_t nItemId, int32_t nNum); // false, and nothing changes, for more than there is

    // No battle reads or changes these: they are the screens' own.
    int32_t StrongholdResNum = 0;
    MyFactor LoseProtect = MyFactor::zero;
    MyFactor CurExp = MyFactor::zero;

    Obj_Tribe* FindTribe() const;
    TalentLogic* FindTalents() const;
};

} // namespace client
