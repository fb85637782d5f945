#include "bridge/battle_records.h"

#include "battle/objects/obj_character.h"
#include "config/tables/tab_talent_card.h"
#include "script/expose.h"

namespace client {

namespace {

// Records that a later battle replaces cross as copies.
template <typename T>
std::optional<T> Copy(const T* record) {
    return record ? std::optional(*record) : std::nullopt;
}
std::optional<TeamCombatData> GetTeamCombatData(const CombatDataContainer& books, TeamType team) {
    return Copy(books.GetTeamCombatData(team));
}
std::optional<CountDic> GetPlayerAllSceneItem(const CombatDataContainer& books, uint64_t guid) {
    return Copy(books.GetPlayerAllSceneItem(guid));
}
std::optional<TribeChooseData> GetMainPlayerTribeChooseData(const TribeChooseDataContainer& roster) {
    return Copy(roster.GetMainPlayerTribeChooseData());
}
std::vector<TribeChooseData> GetMainPlayerTeamList(const TribeChooseDataContainer& roster) {
    std::vector<TribeChooseData> team;
    for (const TribeChooseData* data : roster.GetMainPlayerTeamList())
        team.push_back(*data);
    return team;
}
std::vector<TribeChooseData> GetRoster(const TribeChooseDataContainer& roster) {
    return roster.TribeChooseDataList();
}
std::vector<int32_t> GetEmotionIdList(const TribeChooseData& data) {
    std::vector<int32_t> ids;
    data.GetEmotionIdList(ids);
    return ids;
}

void ExposeBooks() {
    using C = CombatDataContainer;
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, GetPlayerAllResourceNum),
        SCRIPT_METHOD(C, GetPlayerAllResourceExp),
        SCRIPT_METHOD(C, GetPlayerSceneItemNum),
        SCRIPT_METHOD(C, GetNpcCount),
        SCRIPT_METHOD(C, GetTribeCount),
        SCRIPT_METHOD(C, GetTribeCombatData),
        SCRIPT_METHOD(C, GetCoinCombatRankUnelimatedList),
        SCRIPT_METHOD(C, GetMainPlayerData),
        SCRIPT_METHOD(C, GetMainPlayerTeamDataList),
        SCRIPT_METHOD(C, GetHighestCoinPlayerObjID),
        SCRIPT_METHOD(C, GetHighestCoinCount),
        SCRIPT_METHOD(C, GetHighestTeamCoinCount),
        SCRIPT_METHOD(C, GetTeamCoinNum),
        SCRIPT_METHOD(C, GetTeamIndex),
        SCRIPT_METHOD(C, CheckCanRevive),
        SCRIPT_METHOD(C, GetUneliminatedPlayerCount),
        SCRIPT_METHOD(C, GetLastPlayerObjId),
        SCRIPT_METHOD(C, GetTeamUneliminatedPlayerObjIdList),
        SCRIPT_METHOD(C, GetTeamAllPlayerObjIdList),
        SCRIPT_METHOD(C, GetTeamAllPlayerGuidList),
        SCRIPT_METHOD(C, GetUneliminatedTeamCount),
        SCRIPT_METHOD(C, IsAllRealPlayerEliminatedInOnlineCombat),
        SCRIPT_METHOD(C, IsAllRealPlayerEliminated),
        SCRIPT_METHOD(C, IsAllRealPlayerTeamEliminated),
        SCRIPT_METHOD(C, GetLastTeamType),
        SCRIPT_METHOD(C, GetPlayerRank),
        SCRIPT_METHOD(C, CheckTeamEliminated),
        SCRIPT_METHOD(C, GetTribeDieTimes),
        SCRIPT_EXTENSION(C, GetTeamCombatData, &GetTeamCombatData),
        SCRIPT_EXTENSION(C, GetPlayerAllSceneItem, &GetPlayerAllSceneItem),
        SCRIPT_GETTER(C, PlayerCombatDataList),
        SCRIPT_GETTER(C, TeamCombatDataList),
    };
    Expose<C>("Game.Logic.Combat.CombatDataContainer", members);
}

void ExposePlayer() {
    using C = PlayerCombatData;
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, GetSceneItemNumById),
        SCRIPT_GETTER(C, CoinNum),
        SCRIPT_GETTER(C, CoinPercent),
        SCRIPT_GETTER(C, Rank),
        SCRIPT_GETTER(C, IsEliminated),
        SCRIPT_GETTER(C, EliminatedTime),
        SCRIPT_GETTER(C, IsGhost),
        SCRIPT_GETTER(C, BecameGhostTime),
        SCRIPT_READONLY_FIELD(C, Guid),
        SCRIPT_READONLY_FIELD(C, ObjId),
        SCRIPT_READONLY_FIELD(C, IsAI),
        SCRIPT_READONLY_FIELD(C, TribeBaseId),
        SCRIPT_READONLY_FIELD(C, RoleName),
        SCRIPT_READONLY_FIELD(C, OccupyTime),
        SCRIPT_READONLY_FIELD(C, EliminateTribeNum),
        SCRIPT_READONLY_FIELD(C, EliminateMerNum),
        SCRIPT_READONLY_FIELD(C, ApplyDamage),
        SCRIPT_READONLY_FIELD(C, ReceiveDamage),
        SCRIPT_READONLY_FIELD(C, DieTimes),
        SCRIPT_READONLY_FIELD(C, HealOtherCount),
        SCRIPT_READONLY_FIELD(C, HealCount),
        SCRIPT_READONLY_FIELD(C, SupplementNum),
        SCRIPT_READONLY_FIELD(C, GetPropsNum),
        SCRIPT_READONLY_FIELD(C, IsDeath),
        SCRIPT_READONLY_FIELD(C, ReviveTime),
        SCRIPT_READONLY_FIELD(C, DodgeCount),
        SCRIPT_READONLY_FIELD(C, CampsiteCount),
        SCRIPT_READONLY_FIELD(C, PoisionDamage),
        SCRIPT_READONLY_FIELD(C, PoisionTime),
        SCRIPT_READONLY_FIELD(C, SaveSelfCount),
        SCRIPT_READONLY_FIELD(C, SaveOtherCount),
        SCRIPT_READONLY_FIELD(C, AltarCount),
        SCRIPT_READONLY_FIELD(C, AltarCutRedMer),
        SCRIPT_READONLY_FIELD(C, AltarCutYellowMer),
        SCRIPT_READONLY_FIELD(C, PickAirDropCount),
        SCRIPT_READONLY_FIELD(C, PickGraveCount),
        SCRIPT_READONLY_FIELD(C, PickWeaponCount),
        SCRIPT_READONLY_FIELD(C, TauntCount),
        SCRIPT_READONLY_FIELD(C, TotalStandTime),
        SCRIPT_READONLY_FIELD(C, MaxHitDownDistance),
        SCRIPT_READONLY_FIELD(C, TotalMoveDistance),
        SCRIPT_READONLY_FIELD(C, TotalLostMerNum),
        SCRIPT_READONLY_FIELD(C, Clothes),
        SCRIPT_READONLY_FIELD(C, CampsiteConfigId),
        SCRIPT_READONLY_FIELD(C, DodgeSkillId),
        SCRIPT_READONLY_FIELD(C, TauntId),
        SCRIPT_READONLY_FIELD(C, AIRuleId),
        SCRIPT_READONLY_FIELD(C, IconType),
        SCRIPT_READONLY_FIELD(C, IconId),
        SCRIPT_READONLY_FIELD(C, SocialIconUrl),
        SCRIPT_READONLY_FIELD(C, IconBgId),
        SCRIPT_READONLY_FIELD(C, BadgeLevel),
        SCRIPT_READONLY_FIELD(C, EnchantMember),
        SCRIPT_READONLY_FIELD(C, PlunderGainCount),
        SCRIPT_READONLY_FIELD(C, TeamType),
        SCRIPT_READONLY_FIELD(C, ForceType),
        SCRIPT_READONLY_FIELD(C, CurLv),
        SCRIPT_READONLY_FIELD(C, ShieldCount),
        SCRIPT_READONLY_FIELD(C, SkillHealOtherCount),
        SCRIPT_READONLY_FIELD(C, SkillSelfHealCount),
        SCRIPT_READONLY_FIELD(C, AltarCutResDic),
        SCRIPT_READONLY_FIELD(C, SocialSkillCountDict),
        SCRIPT_READONLY_FIELD(C, TalentCardDict),
        SCRIPT_READONLY_FIELD(C, GotResDataDict),
        SCRIPT_READONLY_FIELD(C, MaxMerNum),
        SCRIPT_READONLY_FIELD(C, EliminateTribeTimeList),
        SCRIPT_READONLY_FIELD(C, UseWeaponTime),
        SCRIPT_READONLY_FIELD(C, ChangeWeaponCount),
        SCRIPT_READONLY_FIELD(C, UseBuffTime),
        SCRIPT_READONLY_FIELD(C, BuffDealDamageData),
        SCRIPT_READONLY_FIELD(C, BuffReciveDamageData),
        SCRIPT_READONLY_FIELD(C, HitNumOfTalentCard),
        SCRIPT_READONLY_FIELD(C, UsedWeaponDataDict),
        SCRIPT_READONLY_FIELD(C, BlueWeaponDefendDict),
        SCRIPT_READONLY_FIELD(C, YellowWeaponEffectDict),
        SCRIPT_READONLY_FIELD(C, GameblerPointHitDict),
    };
    Expose<C>("Game.Logic.Combat.PlayerCombatData", members);
}

void ExposeTeam() {
    using C = TeamCombatData;
    static constexpr ScriptMember members[] = {
        SCRIPT_READONLY_FIELD(C, TeamType),   SCRIPT_READONLY_FIELD(C, ForceType),
        SCRIPT_READONLY_FIELD(C, TotalLevel), SCRIPT_GETTER(C, TotalCoin),
        SCRIPT_GETTER(C, TotalCoinNum),       SCRIPT_GETTER(C, CoinPercent),
        SCRIPT_GETTER(C, LastAddCoinTick),    SCRIPT_GETTER(C, IsEliminated),
        SCRIPT_GETTER(C, EliminatedTime),     SCRIPT_GETTER(C, IsGhost),
        SCRIPT_GETTER(C, BecameGhostTime),
    };
    Expose<C>("Game.Logic.Combat.TeamCombatData", members);
}

void ExposeRoster() {
    using C = TribeChooseDataContainer;
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, GetMainPlayerTribeChooseData, &GetMainPlayerTribeChooseData),
        SCRIPT_EXTENSION(C, GetMainPlayerTeamList, &GetMainPlayerTeamList),
        {"TribeChooseDataList", ScriptMemberKind::PROPERTY, &ScriptBinder<&GetRoster, C>::CallOnReceiver},
        SCRIPT_GETTER(C, MainPlayerBornPos),
    };
    Expose<C>("Game.Logic.Combat.TribeChooseDataContainer", members);
}

void ExposeTribe() {
    using C = TribeChooseData;
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, GetEmotionIdList, &GetEmotionIdList),
        SCRIPT_METHOD(C, GetPlayerMainWeaponTalentId),
        SCRIPT_GETTER(C, ForceTypeInt),
        SCRIPT_READONLY_FIELD(C, Guid),
        SCRIPT_READONLY_FIELD(C, ObjId),
        SCRIPT_READONLY_FIELD(C, TribeBaseID),
        SCRIPT_READONLY_FIELD(C, ScenePointBornID),
        SCRIPT_READONLY_FIELD(C, TeamType),
        SCRIPT_READONLY_FIELD(C, TeamColor),
        SCRIPT_READONLY_FIELD(C, PlayerName),
        SCRIPT_READONLY_FIELD(C, BornMaxMerCount),
        SCRIPT_READONLY_FIELD(C, BornCurMerCount),
        SCRIPT_READONLY_FIELD(C, IsAI),
        SCRIPT_READONLY_FIELD(C, TalentInfo),
        SCRIPT_READONLY_FIELD(C, Clothes),
        SCRIPT_READONLY_FIELD(C, CommunicationInfo),
        SCRIPT_READONLY_FIELD(C, CampsiteConfigId),
        SCRIPT_READONLY_FIELD(C, DodgeSkillId),
        SCRIPT_READONLY_FIELD(C, TauntId),
        SCRIPT_READONLY_FIELD(C, AIRuleId),
        SCRIPT_READONLY_FIELD(C, IconType),
        SCRIPT_READONLY_FIELD(C, IconId),
        SCRIPT_READONLY_FIELD(C, SocialIconUrl),
        SCRIPT_READONLY_FIELD(C, IconBgId),
        SCRIPT_READONLY_FIELD(C, Level),
        SCRIPT_READONLY_FIELD(C, IsMale),
        SCRIPT_READONLY_FIELD(C, BornImpactId),
        SCRIPT_READONLY_FIELD(C, IsInited),
        SCRIPT_READONLY_FIELD(C, IsAddedEvent),
        SCRIPT_READONLY_FIELD(C, ForceType),
    };
    Expose<C>("Game.Logic.Combat.TribeChooseData", members);
}

void ExposeTalentCard() {
    using C = TalentCard;
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, IsValid),       SCRIPT_METHOD(C, IsMainWeapon), SCRIPT_GETTER(C, TabTalentCardId),
        SCRIPT_GETTER(C, TabTalentCard), SCRIPT_GETTER(C, TalentCardLv),
    };
    Expose<C>("Game.Logic.Talent.TalentCard", members);
}

void ExposeBaseAttr() {
    using C = BaseAttr;
    static constexpr ScriptMember members[] = {
        ScriptBinder<&C::m_nBaseAttrID, C>::Field("BaseAttrID", true),
        ScriptBinder<&C::m_fMoveSpeed, C>::Field("MoveSpeed", true),
        ScriptBinder<&C::m_CharName, C>::Field("CharName", true),
        ScriptBinder<&C::m_bDie, C>::Field("Die", true),
    };
    Expose<C>("Game.Logic.Obj.BaseAttr", members);
}

} // namespace

void ExposeBattleRecords() {
    ExposeBooks();
    ExposePlayer();
    ExposeTeam();
    ExposeRoster();
    ExposeTribe();
    ExposeTalentCard();
    ExposeBaseAttr();
}

} // namespace client
