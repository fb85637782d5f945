/*
 * Gives scripts a set of small functions that mostly raise counters and per-id tallies on one
 * player's PlayerCombatData. Many are templates over a pointer to member, so one body serves
 * several fields. RECORD binds them to a record the script already holds, while BOOKS wraps them
 * in ByGuid, which finds the record by guid first and drops the call if there is none. Functions
 * that return a result or compare two guids take the books and do that lookup themselves.
 * ExposeBattleCounts registers both tables and has to run after the two classes themselves are
 * exposed.
 */
#include "battle/books/combat_data_container.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "bridge/battle_records.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "script/expose.h"

// How scripts write into the battle's books: each operation on a tribe's record, which the books offer by the
// player's id, too.
namespace client {

namespace {

using Data = PlayerCombatData;
using Books = CombatDataContainer;

// The field is picked at compile time by the pointer to member. A negative number lowers it, and
// nothing here stops it at zero.
template <auto Count>
void Add(Data& data, int32_t number) {
    data.*Count += number;
}
template <auto Count>
void AddOne(Data& data) {
    ++(data.*Count);
}
// Relies on the dictionary's [] to start an absent key at zero: adding 5 twice under a new key
// gives 5, then 10.
template <auto Dic>
void AddTo(Data& data, int32_t key, int32_t number) {
    (data.*Dic)[key] += number;
}
// As AddTo, for callers that give the number first.
template <auto Dic>
void AddNumberTo(Data& data, int32_t number, int32_t key) {
    (data.*Dic)[key] += number;
}
template <auto Dic>
void AddOneTo(Data& data, int32_t key) {
    ++(data.*Dic)[key];
}
// The two ids form one key and their order counts: {3, 8} and {8, 3} are separate entries.
template <auto Dic>
void AddToPair(Data& data, int32_t first, int32_t second, int32_t number) {
    (data.*Dic)[{first, second}] += number;
}
template <auto Dic>
void AddOneToPair(Data& data, int32_t first, int32_t second) {
    ++(data.*Dic)[{first, second}];
}
// If the tribe still has the card.
template <auto Dic>
void AddToCard(Data& data, int32_t talentCardId, int32_t number) {
    // Without talents there is no card to match, so nothing is counted.
    const TalentLogic* talents = data.FindTalents();
    if (!talents)
        return;
    // The search goes on after a match, so a card held in two slots with number 3 adds 6. The
    // table row is checked as well because its Id is the key.
    for (const auto& [slot, card] : talents->WeaponTalentDataDic())
        if (card.IsValid() && card.TabTalentCardId() == talentCardId && card.TabTalentCard())
            (data.*Dic)[card.TabTalentCard()->Id] += number;
}
// One use per call, and only while the tribe still holds the card, as AddToCard decides.
void AddUsedWeaponData(Data& data, int32_t talentCardId) {
    AddToCard<&Data::UsedWeaponDataDict>(data, talentCardId, 1);
}
// Keeps the tally per buff and the overall total in step: a hit of 40 raises both by 40. A script
// that reports the same hit through AddReceiveDamage as well would count it twice in the total.
template <auto Dic, auto Count>
void AddBuffDamage(Data& data, int32_t buffId, int32_t damage) {
    (data.*Dic)[buffId] += damage;
    data.*Count += damage;
}
// Every pickup counts, but a slot remembers just its latest card: two pickups for one slot leave
// PickWeaponCount two higher and the second card in TalentCardDict.
void AddTalentCard(Data& data, TalentSlot slot, const TalentCard& card) {
    ++data.PickWeaponCount;
    data.TalentCardDict[slot] = card;
}
// A high-water mark: from 8, a tribe maximum of 6 leaves 8 and one of 10 makes it 10. If the tribe
// is not found, the mark stays.
void TryChangeMaxMerNum(Data& data) {
    if (const Obj_Tribe* tribe = data.FindTribe())
        data.MaxMerNum = std::max(data.MaxMerNum, tribe->GetMaxMercenryCount());
}
void AddEliminateTribeTimeList(Data& data, uint32_t time) {
    data.EliminateTribeTimeList.push_back(time);
}
// The source is part of the script call's argument list but has no effect on the count.
void AddSceneItemNum(Data& data, int32_t itemId, int32_t number, int32_t /*source*/) {
    data.AddSceneItemNum(itemId, number);
}
// Passes on the record's answer. ByGuid accepts only functions that return void, which is why the
// books have TrySubSceneItem of their own.
bool SubSceneItemNum(Data& data, int32_t itemId, int32_t number, int32_t /*source*/) {
    return data.SubSceneItemNum(itemId, number);
}
void ClearAllSceneItem(Data& data) {
    data.SceneItems.Clear();
}
int32_t GetCoinSceneItem(const Data& data) {
    return data.CoinNum();
}

// ---- the same by the player's id

template <auto Function, typename F = decltype(Function)>
struct ByGuid;
// Takes the function's type apart to learn its arguments, so that Call can repeat them behind the
// books and the guid: AddTo's (Data&, int32_t, int32_t) becomes (Books&, uint64_t, int32_t,
// int32_t). A function that does not return void or does not take Data& first finds only the
// undefined primary template and fails to compile.
template <auto Function, typename... A>
struct ByGuid<Function, void (*)(Data&, A...)> {
    // An unknown guid ends the call without any sign to the script. A reference argument, such as
    // AddTalentCard's card, stays a reference here.
    static void Call(Books& books, uint64_t guid, A... arguments) {
        if (Data* data = books.GetTribeCombatData(guid))
            Function(*data, arguments...);
    }
};

// Stops at zero: 3 shields less 5 leaves 0, not -2.
void TryBreakShield(Data& data, int32_t number) {
    data.ShieldCount = std::max(0, data.ShieldCount - number);
}
// Keeps the longest distance so far; a shorter one changes nothing.
void TryChangeMaxHitDownDistance(Data& data, int32_t distance) {
    data.MaxHitDownDistance = std::max(data.MaxHitDownDistance, distance);
}
void AddTotalMoveDistance(Data& data, MyFactor distance) {
    data.TotalMoveDistance += distance;
}
// Callers may give the loss with either sign: -4 and 4 both add 4.
void AddTotalLostMerNum(Data& data, int32_t number) {
    data.TotalLostMerNum += std::abs(number);
}
// Stricter than the record's AddNpcKillCount, which counts any pair it is given: here the NPC
// needs a table row of type MONSTER, or the kill is not counted.
void AddKillNpcCount(Data& data, int32_t talentCardId, int32_t npcId) {
    const Tab_ObjNpcBaseAttr* row = TableManager::GetObjNpcBaseAttrByID(npcId, 0);
    if (row && row->NpcType == static_cast<int32_t>(NpcType::MONSTER))
        ++data.KillNpcCount[{talentCardId, npcId}];
}
// The healing is booked on the sender alone, in HealCount if it healed itself and otherwise in
// HealOtherCount, by impact id. Choosing between them takes both guids, so this works on the books
// directly.
void TryAddHealCount(Books& books, uint64_t sender, uint64_t healed, int32_t count, int32_t impactId) {
    if (Data* data = books.GetTribeCombatData(sender))
        (sender == healed ? data->HealCount : data->HealOtherCount)[impactId] += count;
}
// The same split by sender and healed, but into the skill dictionaries, whose key is the talent
// card.
void TryAddSkillHealCount(Books& books, uint64_t sender, uint64_t healed, int32_t talentCardId,
                          int32_t count) {
    if (Data* data = books.GetTribeCombatData(sender))
        (sender == healed ? data->SkillSelfHealCount : data->SkillHealOtherCount)[talentCardId] += count;
}
// An item id with no table row leaves the whole record as it was, coins included.
void TryAddSceneItem(Data& data, int32_t itemId, int32_t count, int32_t /*source*/, int32_t coins) {
    if (!TableManager::GetObjSceneItemBaseAttrByID(itemId, 0))
        return;
    // The coins are a new balance that replaces the old one, while count is added to what is
    // there.
    data.SetCoinNum(coins);
    data.AddSceneItemNum(itemId, count);
}
// False means either that there is no such player or that the record refused the subtraction.
bool TrySubSceneItem(Books& books, uint64_t guid, int32_t itemId, int32_t count, int32_t /*source*/,
                     int32_t coins) {
    Data* data = books.GetTribeCombatData(guid);
    if (!data)
        return false;
    // The balance is written before the subtraction, so it changes even when the answer is false.
    data->SetCoinNum(coins);
    return data->SubSceneItemNum(itemId, count);
}

// The function comes last, as variable arguments, because AddBuffDamage<&Data::A, &Data::B> holds
// a comma that the preprocessor would otherwise take for the start of another macro argument.
#define OF_RECORD(Name, ...) ScriptBinder<&__VA_ARGS__, Data>::Extension(#Name)
#define OF_BOOKS(Name, ...) ScriptBinder<&ByGuid<&__VA_ARGS__>::Call, Books>::Extension(#Name)

// Argument order differs between neighbours: AddHealSelfCount and AddHealOtherCount take the
// number first, then the key, while their skill counterparts take the key first. All are int32_t,
// so a swap goes unnoticed.
constexpr ScriptMember RECORD[] = {
    OF_RECORD(AddSceneItemNum, AddSceneItemNum),
    OF_RECORD(SubSceneItemNum, SubSceneItemNum),
    OF_RECORD(ClearAllSceneItem, ClearAllSceneItem),
    OF_RECORD(GetCoinSceneItem, GetCoinSceneItem),
    OF_RECORD(AddUsedWeaponData, AddUsedWeaponData),
    OF_RECORD(AddHitNumOfTalentCard, AddToCard<&Data::HitNumOfTalentCard>),
    OF_RECORD(AddBlueWeaponDefendCount, AddToCard<&Data::BlueWeaponDefendDict>),
    OF_RECORD(AddYellowWeaponEffectCount, AddToCard<&Data::YellowWeaponEffectDict>),
    OF_RECORD(AddGameblerPointHitCount, AddTo<&Data::GameblerPointHitDict>),
    OF_RECORD(AddChangeWeaponCount, AddOneTo<&Data::ChangeWeaponCount>),
    OF_RECORD(AddUseWeaponTime, AddTo<&Data::UseWeaponTime>),
    OF_RECORD(AddWeaponDamage, AddToPair<&Data::WeaponDamageData>),
    OF_RECORD(AddWeaponNpcDamage, AddToPair<&Data::WeaponNpcDamageData>),
    OF_RECORD(AddWeaponKill, AddOneToPair<&Data::WeaponKillData>),
    OF_RECORD(AddBuffApplyDamage, AddBuffDamage<&Data::BuffDealDamageData, &Data::ApplyDamage>),
    OF_RECORD(AddBuffReceiveDamage, AddBuffDamage<&Data::BuffReciveDamageData, &Data::ReceiveDamage>),
    OF_RECORD(AddUseBuffTime, AddTo<&Data::UseBuffTime>),
    OF_RECORD(AddNpcKillCount, AddOneToPair<&Data::KillNpcCount>),
    OF_RECORD(AddHealSelfCount, AddNumberTo<&Data::HealCount>),
    OF_RECORD(AddHealOtherCount, AddNumberTo<&Data::HealOtherCount>),
    OF_RECORD(AddSkillHealSelfCount, AddTo<&Data::SkillSelfHealCount>),
    OF_RECORD(AddSkillHealOtherCount, AddTo<&Data::SkillHealOtherCount>),
    OF_RECORD(AddGotResData, AddTo<&Data::GotResDataDict>),
    OF_RECORD(AddTalentCard, AddTalentCard),
    OF_RECORD(AddAltarCutRes, AddTo<&Data::AltarCutResDic>),
    OF_RECORD(AddCommunicationCardCount, AddTo<&Data::SocialSkillCountDict>),
    OF_RECORD(TryChangeMaxMerNum, TryChangeMaxMerNum),
    OF_RECORD(AddEliminateTribeTimeList, AddEliminateTribeTimeList),
};

// A name that RECORD has as well is bound to the same function here, so change both entries
// together. The last three already take the books and go in without ByGuid.
constexpr ScriptMember BOOKS[] = {
    OF_BOOKS(TryAddEliminateMerNum, Add<&Data::EliminateMerNum>),
    OF_BOOKS(TryAddOccupyTime, Add<&Data::OccupyTime>),
    OF_BOOKS(TryAddSupplementNum, Add<&Data::SupplementNum>),
    OF_BOOKS(TryAddGetPropsNum, Add<&Data::GetPropsNum>),
    OF_BOOKS(TryAddAltarCutRedMer, Add<&Data::AltarCutRedMer>),
    OF_BOOKS(TryAddAltarCutYellowMer, Add<&Data::AltarCutYellowMer>),
    OF_BOOKS(TryAddEnchantMember, Add<&Data::EnchantMember>),
    OF_BOOKS(TryAddPlunderGainCount, Add<&Data::PlunderGainCount>),
    OF_BOOKS(AddPoisionDamage, Add<&Data::PoisionDamage>),
    OF_BOOKS(AddPoisionTime, Add<&Data::PoisionTime>),
    OF_BOOKS(AddReceiveDamage, Add<&Data::ReceiveDamage>),
    OF_BOOKS(AddTotalStandTime, Add<&Data::TotalStandTime>),
    OF_BOOKS(TryAddDodgeCount, AddOne<&Data::DodgeCount>),
    OF_BOOKS(AddSaveSelfCount, AddOne<&Data::SaveSelfCount>),
    OF_BOOKS(AddSaveOtherCount, AddOne<&Data::SaveOtherCount>),
    OF_BOOKS(AddCampsiteCount, AddOne<&Data::CampsiteCount>),
    OF_BOOKS(TryAddAltarCount, AddOne<&Data::AltarCount>),
    OF_BOOKS(TryAddPickAirDropCount, AddOne<&Data::PickAirDropCount>),
    OF_BOOKS(TryAddPickGraveCount, AddOne<&Data::PickGraveCount>),
    OF_BOOKS(TryAddTauntCount, AddOne<&Data::TauntCount>),
    OF_BOOKS(TryBreakShield, TryBreakShield),
    OF_BOOKS(TryAddSceneItem, TryAddSceneItem),
    OF_BOOKS(AddKillNpcCount, AddKillNpcCount),
    OF_BOOKS(TryChangeMaxHitDownDistance, TryChangeMaxHitDownDistance),
    OF_BOOKS(AddTotalMoveDistance, AddTotalMoveDistance),
    OF_BOOKS(AddTotalLostMerNum, AddTotalLostMerNum),
    OF_BOOKS(AddAltarCutResData, AddTo<&Data::AltarCutResDic>),
    OF_BOOKS(TryAddSocialSkillCount, AddTo<&Data::SocialSkillCountDict>),
    OF_BOOKS(AddGotResData, AddTo<&Data::GotResDataDict>),
    OF_BOOKS(AddGameblerPointHitCount, AddTo<&Data::GameblerPointHitDict>),
    OF_BOOKS(AddChangeWeaponCount, AddOneTo<&Data::ChangeWeaponCount>),
    OF_BOOKS(AddUseWeaponTime, AddTo<&Data::UseWeaponTime>),
    OF_BOOKS(AddUseBuffTime, AddTo<&Data::UseBuffTime>),
    OF_BOOKS(AddWeaponDamage, AddToPair<&Data::WeaponDamageData>),
    OF_BOOKS(AddWeaponNpcDamage, AddToPair<&Data::WeaponNpcDamageData>),
    OF_BOOKS(AddWeaponKill, AddOneToPair<&Data::WeaponKillData>),
    OF_BOOKS(AddBuffApplyDamage, AddBuffDamage<&Data::BuffDealDamageData, &Data::ApplyDamage>),
    OF_BOOKS(AddBuffReceiveDamage, AddBuffDamage<&Data::BuffReciveDamageData, &Data::ReceiveDamage>),
    OF_BOOKS(AddUsedWeaponData, AddUsedWeaponData),
    OF_BOOKS(AddHitNumOfTalentCard, AddToCard<&Data::HitNumOfTalentCard>),
    OF_BOOKS(AddBlueWeaponDefendCount, AddToCard<&Data::BlueWeaponDefendDict>),
    OF_BOOKS(AddYellowWeaponEffectCount, AddToCard<&Data::YellowWeaponEffectDict>),
    OF_BOOKS(AddTalentCard, AddTalentCard),
    OF_BOOKS(TryChangeMaxMerNum, TryChangeMaxMerNum),
    SCRIPT_EXTENSION(Books, TryAddHealCount, &TryAddHealCount),
    SCRIPT_EXTENSION(Books, TryAddSkillHealCount, &TryAddSkillHealCount),
    SCRIPT_EXTENSION(Books, TrySubSceneItem, &TrySubSceneItem),
};

} // namespace

// Adds to what ExposePlayer and ExposeBooks register for these two classes, hence its place after
// them.
void ExposeBattleCounts() {
    ExposeMore<Data>(RECORD);
    ExposeMore<Books>(BOOKS);
}

} // namespace client
