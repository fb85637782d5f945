/*
 * Copies what the battle's books hold about a player into protocol messages and into a text dump.
 * FillMessage builds the combat record from the player's own fields and a few lookups in the
 * shared container behind Books(). FillLogMessage adds a log record for each player that is not an
 * AI, then dumps the local one. Log records and dump share the tables of LogCount and
 * LogPairCount, which ForEachLine walks in a fixed order: Fill turns a line into records, Append
 * turns it into text.
 */
#include "battle/books/combat_messages.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_impact.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/portable_math.h"
#include "protocol/battle_messages.h"
#include "protocol/common_messages.h"

namespace client {

namespace {

using namespace CommonMessage;
using namespace ClientBattleCSharpMessage;
using Data = PlayerCombatData;

// Const, so the builders below can read the container but cannot change it through this reference.
const CombatDataContainer& Books() {
    return CombatManager::Instance().PlayerCombatDataContainer();
}

// One record for each entry, in the map's order.
template <typename Record>
std::vector<Record> RecordsOf(const CountDic& counts, int32_t Record::* key, int32_t Record::* value) {
    std::vector<Record> records;
    for (const auto& [id, count] : counts) {
        Record& record = records.emplace_back();
        // The member pointers let one loop fill record types whose fields have different names,
        // such as CardId and HitCount or ResId and Count.
        record.*key = id;
        record.*value = count;
    }
    return records;
}

std::vector<Msg_IntKeyValuePair> PairsOf(const CountDic& counts) {
    return RecordsOf(counts, &Msg_IntKeyValuePair::Key, &Msg_IntKeyValuePair::Value);
}

// The times only decide which buffs are listed; the value sent is the colour from the buff's table
// row.
std::vector<Msg_IntKeyValuePair> BuffColors(const CountDic& buffTimes) {
    std::vector<Msg_IntKeyValuePair> pairs;
    for (const auto& [impactId, time] : buffTimes) {
        // The record is added only once the row is found, so an impact without a row leaves no
        // half-filled pair behind.
        if (const Tab_Impact* row = TableManager::GetImpactByID(impactId, 0)) {
            pairs.emplace_back().Key = impactId;
            pairs.back().Value = row->AltarColor;
        }
    }
    return pairs;
}

// Drops the card from the key and does not add up across cards: kills of {(5, 9): 2, (6, 9): 1}
// give the pairs 9, 2 and 9, 1.
std::vector<Msg_IntKeyValuePair> KilledNpcs(const PairCountDic& kills) {
    std::vector<Msg_IntKeyValuePair> pairs;
    for (const auto& [ids, count] : kills) {
        pairs.emplace_back().Key = ids.second;
        pairs.back().Value = count;
    }
    return pairs;
}

// The main weapon and the card in use.
void FillTalentCards(const Data& player, Msg_PlayerCombatData& message) {
    // This goes through the tribe object, so a player whose tribe is not found gets no cards and
    // keeps the message's default level.
    const TalentLogic* talents = player.FindTalents();
    if (!talents)
        return;
    for (const auto& [slot, card] : player.TalentCardDict) {
        // The main weapon passes whether or not it is in use; a card of another slot passes only
        // if it is the equipped one. With the main weapon in hand the list therefore holds just
        // that card.
        if (!card.IsValid() ||
            (!card.IsMainWeapon() && card.TabTalentCardId() != talents->GetCurEquipedTalentCardId()))
            continue;
        message.TalentCardIds.push_back(card.TabTalentCardId());
        if (card.IsMainWeapon())
            message.MainTalentLv = card.TalentCardLv();
    }
}

// The log's records, and the lines of the dump.
struct LogCount {
    // The texts carry their own spaces and punctuation, because Append joins them to the numbers
    // as they are.
    const char* title;
    const char* key;
    const char* value;
    // The counts are members of the public base PlayerCounts; a pointer to a base's member
    // converts to a pointer to a member of Data, so the tables can name them through Data.
    CountDic Data::* counts;
    std::vector<Msg_CombatData4Log_KeyValue> Msg_CombatData4Log::* records; // none for the dump alone
};
// The same for counts under two ids: firstKey labels the first of the pair and secondKey the
// second.
struct LogPairCount {
    const char* title;
    const char* firstKey;
    const char* secondKey;
    const char* value;
    PairCountDic Data::* counts;
    std::vector<Msg_CombatData4Log_KeyValueValue> Msg_CombatData4Log::* records;
};
using Log = Msg_CombatData4Log;

// A line added to one of these tables shows up in both the log record and the dump. The tables are
// split by type, since an array holds one type only, and by the place their lines take in the
// dump.
constexpr LogCount COUNTS[] = {
    {"res group : ", " resId ", " : count ", &Data::GotResDataDict, &Log::ResCount},
    {"heal group : ", " impactId ", " : count ", &Data::HealCount, &Log::HealCount},
    {"change weapon group :", " weaponId ", " : count ", &Data::ChangeWeaponCount, &Log::ChangeWeaponCount},
    {"use weapon use count group : ", " weaponId ", " : count ", &Data::UsedWeaponDataDict,
     &Log::UseWeaponCount},
    {"weapon hit target group : ", " weaponId ", " : count ", &Data::HitNumOfTalentCard,
     &Log::WeaponHitCount},
    {"weapon use time group : ", " weaponId ", " : time ", &Data::UseWeaponTime, &Log::UseWeaponTime},
};
constexpr LogPairCount WEAPON_COUNTS[] = {
    {"weapon tribe damage group : ", " weaponId0 ", ", weaponId1 ", " : damage ", &Data::WeaponDamageData,
     &Log::WeaponDamage},
    {"weapon npc damage group : ", " weaponId ", ", npcId ", " : damage ", &Data::WeaponNpcDamageData,
     &Log::WeaponNpcDamage},
    {"weapon kill group : ", " weaponId0 ", ", weaponId1 ", " : damage ", &Data::WeaponKillData,
     &Log::WeaponKill},
};
constexpr LogCount BUFF_COUNTS[] = {
    {"buff deal damage group : ", " buffId ", ", damage ", &Data::BuffDealDamageData, &Log::BuffDealDamage},
    {"buff receive damage group : ", " buffId ", ", damage ", &Data::BuffReciveDamageData,
     &Log::BuffReceiveDamage},
    {"buff time group : ", " buffId ", " : time ", &Data::UseBuffTime, &Log::BuffTime},
};
constexpr LogPairCount NPC_COUNTS[] = {
    {"npc kill group : ", " weaponId ", " npcId ", " : count ", &Data::KillNpcCount, &Log::KillNpcCount},
};

// Heal counts of {12: 3} give the title followed by " impactId 12 : count 3;". All entries share
// one text line, and an empty map still leaves its title and the line break.
void Append(std::string& text, const Data& player, const LogCount& line) {
    text += line.title;
    for (const auto& [id, count] : player.*line.counts)
        text += line.key + std::to_string(id) + line.value + std::to_string(count) + ";";
    text += '\n';
}

// Kills of {(7, 40): 2} give the title followed by " weaponId 7 npcId 40 : count 2;".
void Append(std::string& text, const Data& player, const LogPairCount& line) {
    text += line.title;
    for (const auto& [ids, count] : player.*line.counts)
        text += line.firstKey + std::to_string(ids.first) + line.secondKey + std::to_string(ids.second) +
                line.value + std::to_string(count) + ";";
    text += '\n';
}

// Replaces the whole list, whereas the overload for pairs appends to it; LogOf starts from a new
// Log, so both end up with just this player's records.
void Fill(Log& log, const Data& player, const LogCount& line) {
    log.*line.records = RecordsOf(player.*line.counts, &Log::KeyValue::Key, &Log::KeyValue::Value);
}

void Fill(Log& log, const Data& player, const LogPairCount& line) {
    for (const auto& [ids, count] : player.*line.counts) {
        Log::KeyValueValue& record = (log.*line.records).emplace_back();
        // Key is a nested message that has to be created before its two fields can be written
        // through the arrow.
        record.Key.emplace();
        record.Key->Key = ids.first;
        record.Key->Value = ids.second;
        record.Value = count;
    }
}

// Calls visit with both line types, so it must be generic; the overloads of Fill and Append then
// pick the right form. The order of the four loops is the order of the groups in the dump.
template <typename Visit>
void ForEachLine(const Visit& visit) {
    std::for_each(std::begin(COUNTS), std::end(COUNTS), visit);
    std::for_each(std::begin(WEAPON_COUNTS), std::end(WEAPON_COUNTS), visit);
    std::for_each(std::begin(BUFF_COUNTS), std::end(BUFF_COUNTS), visit);
    std::for_each(std::begin(NPC_COUNTS), std::end(NPC_COUNTS), visit);
}

Log LogOf(const Data& player) {
    Log log;
    log.Guid = player.Guid;
    // The rank is asked of the container by Guid here, while FillMessage takes the one its caller
    // hands in.
    log.Rank = Books().GetPlayerRank(player.Guid);
    log.MaxHp = player.MaxMerNum;
    log.ApplyDamage = player.ApplyDamage;
    log.ReceiveDamage = player.ReceiveDamage;
    log.SaveOtherCount = player.SaveOtherCount;
    log.SaveSelfCount = player.SaveSelfCount;
    log.RollCount = player.DodgeCount;
    log.CampCount = player.CampsiteCount;
    log.PoisionDamage = player.PoisionDamage;
    log.PoisionTime = player.PoisionTime;
    log.AirDropCount = player.PickAirDropCount;
    log.GraveCount = player.PickGraveCount;
    log.PickWeaponCount = player.PickWeaponCount;
    ForEachLine([&](const auto& line) { Fill(log, player, line); });
    // Filled outside the tables, so these counts reach the log record but not the dump.
    log.HealOtherCount = RecordsOf(player.HealOtherCount, &Log::KeyValue::Key, &Log::KeyValue::Value);
    return log;
}

} // namespace

Msg_PlayerCombatData CombatUtil::FillMessage(const PlayerCombatData& player, uint32_t battleTime,
                                             int32_t rank) {
    Msg_PlayerCombatData message;
    message.UserGuid = player.Guid;
    message.Rank = rank;
    message.MaxMerNum = player.MaxMerNum;
    message.EliminateTribeNum = player.EliminateTribeNum;
    message.EliminateMerNum = player.EliminateMerNum;
    message.TotalLoseMerNum = player.TotalLostMerNum;
    message.TribeId = player.TribeBaseId;
    message.UserName = player.RoleName;
    message.TeamType = static_cast<int32_t>(player.TeamType);
    message.CurLv = player.CurLv;
    message.DieTimes = player.DieTimes;
    // The number of different weapons, not of uses: {3: 10, 8: 2} gives 2.
    message.UsedWeaponCount = static_cast<int32_t>(player.UsedWeaponDataDict.Size());
    message.DodgeCount = player.DodgeCount;
    message.CoinNum = player.CoinNum();
    message.ForceType = static_cast<int32_t>(player.ForceType);
    FillTalentCards(player, message);
    message.PickUpResourceBoxCount = player.PickAirDropCount;
    message.SacrificeCount = player.AltarCount;
    message.HitTargets = RecordsOf(player.HitNumOfTalentCard, &Msg_TalentCardHitInfo::CardId,
                                   &Msg_TalentCardHitInfo::HitCount);
    message.MaxHitDownDis = player.MaxHitDownDistance;
    message.KillTribeTimes = player.EliminateTribeTimeList;
    message.TotalMoveDis = player.TotalMoveDistance.single();
    message.FirstBlood = IsFirstBlood(player.ObjId);
    message.AltarCutRes = RecordsOf(player.AltarCutResDic, &Msg_AltarCutRes::ResId, &Msg_AltarCutRes::Count);
    message.BattleTime = battleTime;
    message.UserId = player.ObjId;
    message.Res = Books().GetPlayerAllResourceNum(player.Guid);
    // GotResDataDict holds what was gained in total, so spending the resource does not lower this
    // number. Find gives null for a resource that was never gained, which is sent as 0.
    const int32_t* recoverRes = player.GotResDataDict.Find(GlobalConfig::CampsiteRecoverResId());
    message.RecoverRes = recoverRes ? *recoverRes : 0;
    // Milliseconds to whole seconds, rounded: 12600 becomes 12.6 and is sent as 13.
    message.StandTime = PortableMath::RoundToInt(static_cast<float>(player.TotalStandTime) * 0.001f);
    // Only the ids are sent; how often each skill was used is dropped.
    for (const auto& [cardId, count] : player.SocialSkillCountDict)
        message.SocialSkills.push_back(cardId);
    message.EnchantMember = player.EnchantMember;
    message.PlunderGainCount = player.PlunderGainCount;
    message.SkillHealSelf = PairsOf(player.SkillSelfHealCount);
    message.SkillHealOther = PairsOf(player.SkillHealOtherCount);
    message.YellowWeaponeEffect = PairsOf(player.YellowWeaponEffectDict);
    message.BlueWeaponeDefend = PairsOf(player.BlueWeaponDefendDict);
    message.GameblerPointHit = PairsOf(player.GameblerPointHitDict);
    message.BuffInfo = BuffColors(player.UseBuffTime);
    message.KillNpc = KilledNpcs(player.KillNpcCount);
    return message;
}

// Marks the info as an AI's and puts -1 into the tribe, both card places, HP and the sacrifice
// count. Fields not set here keep the defaults of the message type.
Msg_PlayerCombatInfo CombatUtil::GetDefaultInfo() {
    Msg_PlayerCombatInfo info;
    info.IsAI = 1;
    info.TribeId = -1;
    info.TalentCardIds = {-1, -1};
    info.HP = -1;
    info.SacrificeCount = -1;
    return info;
}

// One matching entry anywhere in the kill list is enough, whatever its position. Entries of
// another type than DIE, or with no killer data, do not count.
bool CombatUtil::IsFirstBlood(int32_t objId) {
    const std::vector<KillCombatData>& kills = Books().KillCombatDataList();
    return std::any_of(kills.begin(), kills.end(), [objId](const KillCombatData& kill) {
        return kill.Type == PlayerDieType::DIE && kill.KillerData && kill.KillerData->ObjId == objId;
    });
}

void CombatUtil::FillLogMessage(Msg_Client2Battle_CombatOver& message) {
    // Records are appended, so whatever the caller already had in LogDatas stays in front of them.
    for (const PlayerCombatData* player : Books().PlayerCombatDataList())
        if (!player->IsAI)
            message.LogDatas.push_back(LogOf(*player));
    // Without a main player the records are still filled and only the dump is left out.
    if (const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer())
        DumpStatistics(mainPlayer->Guid());
}

// A guid the books do not know writes nothing at all.
void CombatUtil::DumpStatistics(uint64_t guid) {
    const PlayerCombatData* player = Books().GetTribeCombatData(guid);
    if (!player)
        return;
    // These are the same numbers, in the same order, as the plain fields of LogOf, and the two
    // lists have to be kept in step by hand. Each name ends in a space because the number follows
    // it directly.
    const std::pair<const char*, int64_t> numbers[] = {{"Rank ", Books().GetPlayerRank(guid)},
                                                       {"Max Hp ", player->MaxMerNum},
                                                       {"Apply damage ", player->ApplyDamage},
                                                       {"receive damage ", player->ReceiveDamage},
                                                       {"save other count ", player->SaveOtherCount},
                                                       {"save self count ", player->SaveSelfCount},
                                                       {"roll count ", player->DodgeCount},
                                                       {"camp count ", player->CampsiteCount},
                                                       {"poision damage ", player->PoisionDamage},
                                                       {"poision time ", player->PoisionTime},
                                                       {"air drop count ", player->PickAirDropCount},
                                                       {"grave count ", player->PickGraveCount},
                                                       {"pick weapon count ", player->PickWeaponCount}};
    std::string text = "Guid " + std::to_string(guid) + "\n";
    for (const auto& [name, number] : numbers)
        text += name + std::to_string(number) + "\n";
    ForEachLine([&](const auto& line) { Append(text, *player, line); });
    // The whole dump is one log entry, passed as an argument and not as the format itself.
    LogUtil::DebugLog("{0}", text);
}

} // namespace client
