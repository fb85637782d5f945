/*
 * Makes the battle's records known to the script layer: the combat books, player and team records,
 * the tribe roster, talent cards and base attributes. Each Expose function builds a static table
 * of members and passes it to Expose with the type's full script name. Where a C++ member does not
 * suit scripts, such as a dictionary keyed by a pair or a list filled through an argument, a small
 * free function reshapes it and the table binds that function instead. ExposeBattleRecords is the
 * way in; it runs them all and ends with ExposeBattleCounts, which extends two of the types
 * registered before.
 */
#include "bridge/battle_records.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_obj_exp.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/table_manager.h"
#include "script/expose.h"

namespace client {

namespace {

// The books know NPCs by their number only; the objects have the rest.
struct NpcCombatData {
    // A snapshot from the moment of the call: later damage does not show in it, so a script has to
    // ask again for current numbers.
    int32_t ObjId, NpcBaseId, MaxHp, CurHp;
    bool IsDeath;
};
// The books are taken only so that this can be bound as one of their methods; the answer comes
// from ObjManager. An id that belongs to no NPC gives no value, which is different from an NPC
// that is dead.
std::optional<NpcCombatData> GetNpcCombatData(const CombatDataContainer&, int32_t objId) {
    const Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(objId);
    if (!npc)
        return std::nullopt;
    // Filled by position, so the order must follow the struct's declaration. MaxHp and CurHp have
    // the same type, and the compiler would not notice them swapped.
    return NpcCombatData{objId, npc->BaseAttrID(), npc->MaxHp(), npc->CurHp(), npc->IsDie()};
}
// An NPC that is not found is passed over in silence. The critical flag has no influence on how
// much is cut.
void TryCutHp(const CombatDataContainer&, int32_t objId, int32_t hp, int32_t attackerId, bool /*isCrit*/) {
    if (Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(objId))
        npc->CutHp(hp, attackerId);
}
// No limit is applied here; whatever is asked for goes to the NPC as it is.
void TryAddHp(const CombatDataContainer&, int32_t objId, int32_t hp) {
    if (Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(objId))
        npc->AddHp(hp);
}
// Nothing is left to do: an NPC can be hurt from the start.
void TryAddNpcCombatData(const CombatDataContainer&, int32_t /*objId*/, int32_t /*npcBaseId*/) {}
// Hands out the player's own dictionary, not a copy, together with the record it lives in. For an
// unknown guid both pointers are null.
ScriptPart<CountDic> GetPlayerAllSceneItem(const CombatDataContainer& books, uint64_t guid) {
    PlayerCombatData* player = books.GetTribeCombatData(guid);
    // The check on player has to come before the member's address is taken, since a null record
    // has no SceneItems to point to.
    return {player, player ? &player->SceneItems : nullptr};
}
// The list is built anew on each read, but its pointers lead to the roster's own entries, so a
// script's changes reach the roster. They are good only while those entries exist, and must not be
// kept across a cleanup of the roster.
std::vector<TribeChooseData*> GetRoster(TribeChooseDataContainer& roster) {
    std::vector<TribeChooseData*> list;
    for (TribeChooseData& data : roster.TribeChooseDataList())
        list.push_back(&data);
    return list;
}
// Turns the member function's output argument into a return value, with an empty list when it adds
// nothing.
std::vector<int32_t> GetEmotionIdList(const TribeChooseData& data) {
    std::vector<int32_t> ids;
    data.GetEmotionIdList(ids);
    return ids;
}

// A number by two ids: scripts have no pairs as keys.
struct PairCount {
    // GetPairs fills these by position, so the order of the three is fixed.
    int32_t First, Second, Count;
};
// Flattens a dictionary keyed by pairs: an entry {12, 3} with 40 becomes First 12, Second 3, Count
// 40. What the ids stand for depends on the dictionary; in KillNpcCount they are the talent card
// and the NPC. The list is a copy made on every read, so editing it leaves the record alone, and a
// loop should fetch it once.
template <auto Dic>
std::vector<PairCount> GetPairs(const PlayerCombatData& data) {
    std::vector<PairCount> counts;
    for (const auto& [ids, count] : data.*Dic)
        counts.push_back({ids.first, ids.second, count});
    return counts;
}
// Scripts see a plain property, though each read runs GetPairs on the record. The name is a view
// that owns no text, so pass a literal.
template <auto Dic>
constexpr ScriptMember Pairs(std::string_view name) {
    return {name, ScriptMemberKind::PROPERTY,
            &ScriptBinder<&GetPairs<Dic>, PlayerCombatData>::CallOnReceiver};
}
// Returned by reference, so that it is the record's own dictionary the script binding receives.
CountDic& GetAllSceneItem(PlayerCombatData& data) {
    return data.SceneItems;
}
// Zero stands for a level without a table row, and CurExpPercent depends on that.
int32_t GetLevelUpNeedExp(int32_t lv) {
    const Tab_ObjExp* level = Obj_Tribe::GetObjExpTable(lv);
    return level ? level->LvUpNeedExp : 0;
}
// A level with nothing left to earn counts as full: needed is then 0 and the result one, which
// also keeps the division away from zero. The share is not capped, so twice the needed experience
// gives 2.
MyFactor CurExpPercent(const PlayerCombatData& data) {
    const int32_t needed = GetLevelUpNeedExp(data.CurLv);
    return needed > 0 ? data.CurExp / needed : MyFactor::one;
}
// Books of the script's own, empty.
std::shared_ptr<CombatDataContainer> CreateBooks() {
    // The caller becomes the only owner; the books go away when the last script reference does.
    return std::make_shared<CombatDataContainer>();
}
// As numbers, where the enumeration's own name is taken.
template <typename C>
int32_t TeamTypeInt(const C& data) {
    // Works for any record with a TeamType field; here that is the player's and the team's.
    return static_cast<int32_t>(data.TeamType);
}
template <typename C>
int32_t ForceTypeInt(const C& data) {
    return static_cast<int32_t>(data.ForceType);
}
// As Pairs, but for a function that is named in full. The class comes first because the function
// may itself be a template over it, as TeamTypeInt is.
template <typename C, auto Function>
constexpr ScriptMember Computed(std::string_view name) {
    return {name, ScriptMemberKind::PROPERTY, &ScriptBinder<Function, C>::CallOnReceiver};
}

// Types that other members return have to be registered too: PairCount comes from the pair lists
// and NpcCombatData from GetNpcCombatData. All fields in these three tables are read-only.
void ExposeSmallRecords() {
    using P = PairCount;
    // Static storage keeps the table valid after this function has returned, whatever Expose holds
    // on to. The same goes for the other member tables.
    static constexpr ScriptMember pair[] = {SCRIPT_READONLY_FIELD(P, First), SCRIPT_READONLY_FIELD(P, Second),
                                            SCRIPT_READONLY_FIELD(P, Count)};
    Expose<P>("Game.Logic.Combat.PairCount", pair);
    using N = NpcCombatData;
    static constexpr ScriptMember npc[] = {
        SCRIPT_READONLY_FIELD(N, ObjId), SCRIPT_READONLY_FIELD(N, NpcBaseId), SCRIPT_READONLY_FIELD(N, MaxHp),
        SCRIPT_READONLY_FIELD(N, CurHp), SCRIPT_READONLY_FIELD(N, IsDeath)};
    Expose<N>("Game.Logic.Combat.NpcCombatData", npc);
    using K = KillCombatData;
    static constexpr ScriptMember kill[] = {SCRIPT_READONLY_FIELD(K, KillerData),
                                            SCRIPT_READONLY_FIELD(K, VictimData),
                                            SCRIPT_READONLY_FIELD(K, KillerCurMaxMerNum),
                                            SCRIPT_READONLY_FIELD(K, VictimCurMaxMerNum),
                                            SCRIPT_READONLY_FIELD(K, Time),
                                            SCRIPT_READONLY_FIELD(K, Type),
                                            SCRIPT_READONLY_FIELD(K, TalentCardId),
                                            SCRIPT_READONLY_FIELD(K, VictimTalentCardId),
                                            SCRIPT_READONLY_FIELD(K, KillerActiveBuffs)};
    Expose<K>("Game.Logic.Combat.KillCombatData", kill);
}

// Registers the lookups, rankings and status updates of the books; the counting calls by guid are
// added later from BOOKS.
void ExposeBooks() {
    using C = CombatDataContainer;
    // Extensions are free functions that take the books as their first argument, while Create
    // takes none and is called without an instance. GetPlayerAllResource and GetPlayerAllSceneItem
    // are two names for one function. The two coin rank lists are the plain player and team lists
    // under another name: nothing is sorted on the way, so the order is whatever the list has at
    // that moment.
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(C, "Create", &CreateBooks),
        SCRIPT_METHOD(C, CleanUp),
        SCRIPT_EXTENSION(C, TryAddNpcCombatData, &TryAddNpcCombatData),
        SCRIPT_METHOD(C, TryAddTribeCombatData),
        SCRIPT_METHOD(C, TryAddTeamCombatData),
        SCRIPT_EXTENSION(C, TryCutHp, &TryCutHp),
        SCRIPT_EXTENSION(C, TryAddHp, &TryAddHp),
        SCRIPT_METHOD(C, TryAddEliminateTribeNum),
        SCRIPT_METHOD(C, TryAddDieTimes),
        SCRIPT_METHOD(C, TryUpdateDeathStatus),
        SCRIPT_METHOD(C, TryUpdateReviveTime),
        SCRIPT_METHOD(C, AddEliminateTribeTimeList),
        SCRIPT_METHOD(C, RecordKillData),
        SCRIPT_METHOD(C, UpdateTeamEliminateState),
        SCRIPT_METHOD(C, CalculateIsTeamEliminated),
        SCRIPT_METHOD(C, UpdateTeamGhostState),
        SCRIPT_METHOD(C, OrderTeamPlayerRank),
        SCRIPT_METHOD(C, OrderTeamRank),
        SCRIPT_METHOD(C, OrderPlayerRank),
        SCRIPT_EXTENSION(C, GetNpcCombatData, &GetNpcCombatData),
        SCRIPT_EXTENSION(C, GetPlayerAllResource, &GetPlayerAllSceneItem),
        ScriptBinder<&C::PlayerCombatDataList, C>::Method("GetCoinCombatRankList"),
        ScriptBinder<&C::TeamCombatDataList, C>::Method("GetTeamCoinRankList"),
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
        SCRIPT_METHOD(C, GetTeamCombatData),
        SCRIPT_EXTENSION(C, GetPlayerAllSceneItem, &GetPlayerAllSceneItem),
        SCRIPT_GETTER(C, PlayerCombatDataList),
        SCRIPT_GETTER(C, TeamCombatDataList),
        SCRIPT_GETTER(C, KillCombatDataList),
    };
    Expose<C>("Game.Logic.Combat.CombatDataContainer", members);
}

// Registers the player's record itself; the operations that count on it follow from RECORD.
void ExposePlayer() {
    using C = PlayerCombatData;
    // CoinNum, Rank, IsEliminated and IsGhost are assigned through their setters, so a script's
    // write runs that code, while a plain field is written directly. The run of read-only fields
    // from SkillHealOtherCount to GameblerPointHitDict is meant to be changed through the calls in
    // RECORD. PoisionTime and m_PoisionTime are one field under two names. GetObjExpTable and
    // GetLevelUpNeedExp depend on a level alone and need no record.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, GetSceneItemNumById),
        SCRIPT_PROPERTY(C, CoinNum, SetCoinNum),
        SCRIPT_GETTER(C, CoinPercent),
        SCRIPT_PROPERTY(C, Rank, SetRank),
        SCRIPT_PROPERTY(C, IsEliminated, SetIsEliminated),
        SCRIPT_GETTER(C, EliminatedTime),
        SCRIPT_PROPERTY(C, IsGhost, SetIsGhost),
        SCRIPT_GETTER(C, BecameGhostTime),
        SCRIPT_FIELD(C, Guid),
        SCRIPT_FIELD(C, ObjId),
        SCRIPT_FIELD(C, IsAI),
        SCRIPT_FIELD(C, TribeBaseId),
        SCRIPT_FIELD(C, RoleName),
        SCRIPT_FIELD(C, OccupyTime),
        SCRIPT_FIELD(C, EliminateTribeNum),
        SCRIPT_FIELD(C, EliminateMerNum),
        SCRIPT_FIELD(C, ApplyDamage),
        SCRIPT_FIELD(C, ReceiveDamage),
        SCRIPT_FIELD(C, DieTimes),
        SCRIPT_FIELD(C, HealOtherCount),
        SCRIPT_FIELD(C, HealCount),
        SCRIPT_FIELD(C, SupplementNum),
        SCRIPT_FIELD(C, GetPropsNum),
        SCRIPT_FIELD(C, IsDeath),
        SCRIPT_FIELD(C, ReviveTime),
        SCRIPT_FIELD(C, DodgeCount),
        SCRIPT_FIELD(C, CampsiteCount),
        SCRIPT_FIELD(C, PoisionDamage),
        SCRIPT_FIELD(C, PoisionTime),
        SCRIPT_FIELD(C, SaveSelfCount),
        SCRIPT_FIELD(C, SaveOtherCount),
        SCRIPT_FIELD(C, AltarCount),
        SCRIPT_FIELD(C, AltarCutRedMer),
        SCRIPT_FIELD(C, AltarCutYellowMer),
        SCRIPT_FIELD(C, PickAirDropCount),
        SCRIPT_FIELD(C, PickGraveCount),
        SCRIPT_FIELD(C, PickWeaponCount),
        SCRIPT_FIELD(C, TauntCount),
        SCRIPT_FIELD(C, TotalStandTime),
        SCRIPT_FIELD(C, MaxHitDownDistance),
        SCRIPT_FIELD(C, TotalMoveDistance),
        SCRIPT_FIELD(C, TotalLostMerNum),
        SCRIPT_FIELD(C, Clothes),
        SCRIPT_FIELD(C, CampsiteConfigId),
        SCRIPT_FIELD(C, DodgeSkillId),
        SCRIPT_FIELD(C, TauntId),
        SCRIPT_FIELD(C, AIRuleId),
        SCRIPT_FIELD(C, IconType),
        SCRIPT_FIELD(C, IconId),
        SCRIPT_FIELD(C, SocialIconUrl),
        SCRIPT_FIELD(C, IconBgId),
        SCRIPT_FIELD(C, BadgeLevel),
        SCRIPT_FIELD(C, EnchantMember),
        SCRIPT_FIELD(C, PlunderGainCount),
        SCRIPT_FIELD(C, TeamType),
        SCRIPT_FIELD(C, ForceType),
        SCRIPT_FIELD(C, CurLv),
        SCRIPT_FIELD(C, ShieldCount),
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
        Pairs<&C::WeaponKillData>("WeaponKillData"),
        Pairs<&C::WeaponDamageData>("WeaponDamageData"),
        Pairs<&C::WeaponNpcDamageData>("WeaponNpcDamageData"),
        Pairs<&C::KillNpcCount>("KillNpcCount"),
        Computed<C, &TeamTypeInt<C>>("TeamTypeInt"),
        Computed<C, &ForceTypeInt<C>>("ForceTypeInt"),
        ScriptBinder<&C::PoisionTime, C>::Field("m_PoisionTime", true),
        SCRIPT_EXTENSION(C, GetAllSceneItem, &GetAllSceneItem),
        SCRIPT_CALL(C, "GetObjExpTable", &Obj_Tribe::GetObjExpTable),
        SCRIPT_CALL(C, "GetLevelUpNeedExp", &GetLevelUpNeedExp),
        SCRIPT_FIELD(C, StrongholdResNum),
        SCRIPT_FIELD(C, LoseProtect),
        SCRIPT_FIELD(C, CurExp),
        Computed<C, &CurExpPercent>("CurExpPercent"),
    };
    Expose<C>("Game.Logic.Combat.PlayerCombatData", members);
}

// Registers the team's record, whose eliminated and ghost states have the same script names as the
// player's.
void ExposeTeam() {
    using C = TeamCombatData;
    // TeamTypeInt is offered here as a method called GetTeamTypeInt, whereas the player's record
    // has it as a property; ForceTypeInt is a property on both. Scripts that handle both records
    // have to respect the difference.
    static constexpr ScriptMember members[] = {
        SCRIPT_FIELD(C, TeamType),
        SCRIPT_FIELD(C, ForceType),
        SCRIPT_FIELD(C, TotalLevel),
        SCRIPT_PROPERTY(C, TotalCoin, SetTotalCoin),
        SCRIPT_GETTER(C, TotalCoinNum),
        SCRIPT_GETTER(C, CoinPercent),
        SCRIPT_PROPERTY(C, LastAddCoinTick, SetLastAddCoinTick),
        SCRIPT_PROPERTY(C, IsEliminated, SetIsEliminated),
        SCRIPT_GETTER(C, EliminatedTime),
        SCRIPT_PROPERTY(C, IsGhost, SetIsGhost),
        SCRIPT_GETTER(C, BecameGhostTime),
        SCRIPT_EXTENSION(C, GetTeamTypeInt, &TeamTypeInt<C>),
        Computed<C, &ForceTypeInt<C>>("ForceTypeInt"),
    };
    Expose<C>("Game.Logic.Combat.TeamCombatData", members);
}

// Registers the roster of tribes, both for reading it and for filling it in a stand-alone battle.
void ExposeRoster() {
    using C = TribeChooseDataContainer;
    // GetRoster replaces the C++ list under the same name, so scripts get pointers to the entries
    // in a plain vector.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, GetMainPlayerTribeChooseData),
        SCRIPT_METHOD(C, GetMainPlayerTeamList),
        {"TribeChooseDataList", ScriptMemberKind::PROPERTY, &ScriptBinder<&GetRoster, C>::CallOnReceiver},
        SCRIPT_GETTER(C, MainPlayerBornPos),
        SCRIPT_GETTER(C, MainPlayerTribeChooseData),
        SCRIPT_METHOD(C, AddMainPlayerForStandAlone),
        SCRIPT_METHOD(C, AddAIForStandAloneByCount),
        SCRIPT_METHOD(C, AddAIForStandAloneByTeam),
        SCRIPT_METHOD(C, AddAIAndInit),
        SCRIPT_METHOD(C, AddMainPlayerTalentInfoForStandAlone),
        SCRIPT_METHOD(C, AddMainPlayerCommunicationInfoForStandAlone),
        SCRIPT_METHOD(C, SetMainPlayerClothesForStandAlone),
        SCRIPT_METHOD(C, SetMainPlayerSkillIds),
        SCRIPT_METHOD(C, GenerateTribeChooseDatasInfo),
        SCRIPT_METHOD(C, TryInitTribeChooseData),
        SCRIPT_METHOD(C, CleanUpTribeChooseDataList),
    };
    Expose<C>("Game.Logic.Combat.TribeChooseDataContainer", members);
}

// Registers a single entry of that roster.
void ExposeTribe() {
    using C = TribeChooseData;
    // Names follow the C++ fields to the letter: it is TribeBaseID here but TribeBaseId on the
    // player's record. ForceTypeInt is the entry's own getter, so the template above is not needed
    // for it.
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, GetEmotionIdList, &GetEmotionIdList),
        SCRIPT_METHOD(C, GetPlayerMainWeaponTalentId),
        SCRIPT_GETTER(C, ForceTypeInt),
        SCRIPT_FIELD(C, Guid),
        SCRIPT_FIELD(C, ObjId),
        SCRIPT_FIELD(C, TribeBaseID),
        SCRIPT_FIELD(C, ScenePointBornID),
        SCRIPT_FIELD(C, TeamType),
        SCRIPT_FIELD(C, TeamColor),
        SCRIPT_FIELD(C, PlayerName),
        SCRIPT_FIELD(C, BornMaxMerCount),
        SCRIPT_FIELD(C, BornCurMerCount),
        SCRIPT_FIELD(C, IsAI),
        SCRIPT_FIELD(C, TalentInfo),
        SCRIPT_FIELD(C, Clothes),
        SCRIPT_FIELD(C, CommunicationInfo),
        SCRIPT_FIELD(C, CampsiteConfigId),
        SCRIPT_FIELD(C, DodgeSkillId),
        SCRIPT_FIELD(C, TauntId),
        SCRIPT_FIELD(C, AIRuleId),
        SCRIPT_FIELD(C, IconType),
        SCRIPT_FIELD(C, IconId),
        SCRIPT_FIELD(C, SocialIconUrl),
        SCRIPT_FIELD(C, IconBgId),
        SCRIPT_FIELD(C, Level),
        SCRIPT_FIELD(C, IsMale),
        SCRIPT_FIELD(C, BornImpactId),
        SCRIPT_FIELD(C, IsInited),
        SCRIPT_FIELD(C, IsAddedEvent),
        SCRIPT_FIELD(C, ForceType),
    };
    Expose<C>("Game.Logic.Combat.TribeChooseData", members);
}

// Finds the level row in two steps: the card's own row turns the card's level into a row id, and
// that id leads to the level table. Callers must check the result, as it is null when either row
// is missing.
const Tab_TalentCardLevel* LevelOf(const TalentCard& card) {
    const Tab_TalentCard* row = card.TabTalentCard();
    // The card's row may be missing, so it is tested before it is asked for the id.
    return row ? TableManager::GetTalentCardLevelByID(row->GetLvAttrbyIndex(card.TalentCardLv()), 0)
               : nullptr;
}
// Compares with the skill of the card's present level only; a skill the card has at another level
// gives false, as does a card without a level row.
bool CheckIsContainsSkillId(const TalentCard& card, int32_t skillId) {
    const Tab_TalentCardLevel* level = LevelOf(card);
    return level && level->SkillId == skillId;
}
// Stops the impact of the card's present level on the given tribe, so call it before the level
// changes if the old impact is to end. An ImpactId of 0 or below means there is none to stop. The
// card itself is left unchanged.
void TryUnActiveImpact(const TalentCard& card, Obj_Tribe& tribe) {
    const Tab_TalentCardLevel* level = LevelOf(card);
    if (level && level->ImpactId > 0)
        tribe.StopImpactById(level->ImpactId);
}

// Registers the card type that scripts meet in a player's TalentCardDict and pass to
// AddTalentCard.
void ExposeTalentCard() {
    using C = TalentCard;
    // TabTalentCard can be null, as the two extensions above allow for, so a script should test it
    // before reading the row.
    static constexpr ScriptMember members[] = {
        SCRIPT_METHOD(C, IsValid),
        SCRIPT_METHOD(C, IsMainWeapon),
        SCRIPT_GETTER(C, TabTalentCardId),
        SCRIPT_GETTER(C, TabTalentCard),
        SCRIPT_GETTER(C, TalentCardLv),
        SCRIPT_METHOD(C, Create),
        SCRIPT_METHOD(C, Active),
        SCRIPT_METHOD(C, UnActive),
        SCRIPT_EXTENSION(C, CheckIsContainsSkillId, &CheckIsContainsSkillId),
        SCRIPT_EXTENSION(C, TryUnActiveImpact, &TryUnActiveImpact),
    };
    Expose<C>("Game.Logic.Talent.TalentCard", members);
}

// Assigns a default-made value, which resets the fields scripts cannot see along with the four
// they can. A field added later is covered without a change here.
void Forget(BaseAttr& attributes) {
    attributes = {};
}

// Registers the base attributes, with CleanUp to put them back to their defaults.
void ExposeBaseAttr() {
    using C = BaseAttr;
    // The C++ names carry a prefix that scripts do not use, so each field is bound with its script
    // name written out.
    static constexpr ScriptMember members[] = {
        ScriptBinder<&C::m_nBaseAttrID, C>::Field("BaseAttrID", true),
        ScriptBinder<&C::m_fMoveSpeed, C>::Field("MoveSpeed", true),
        ScriptBinder<&C::m_CharName, C>::Field("CharName", true),
        ScriptBinder<&C::m_bDie, C>::Field("Die", true),
        SCRIPT_EXTENSION(C, CleanUp, &Forget),
    };
    Expose<C>("Game.Logic.Obj.BaseAttr", members);
}

} // namespace

// The order matters at the end: ExposeBattleCounts extends the player's record and the books, so
// it must follow ExposePlayer and ExposeBooks.
void ExposeBattleRecords() {
    ExposeSmallRecords();
    ExposeBooks();
    ExposePlayer();
    ExposeTeam();
    ExposeRoster();
    ExposeTribe();
    ExposeTalentCard();
    ExposeBaseAttr();
    ExposeBattleCounts();
}

} // namespace client
