/*
 * Collects the configuration rows of one bot rule and parses their list columns once, so that
 * thinking bots read ready values. ForRule builds an entry on first request and keeps it in a map
 * by rule id; later requests share it. Entries hold references into the loaded tables, so CleanUp
 * has to drop them before those tables are replaced.
 */
#include "battle/ai/ai_tables.h"

#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"

#include <map>
#include <memory>

namespace client {

namespace {

std::map<int32_t, std::unique_ptr<const AITables>> s_Tables; // by rule

std::vector<MyFactor> Multipliers(const std::string& list) {
    std::vector<MyFactor> result;
    TextHelper::LoadMyFactorArrayStr(list, ',', result, 1.0f);
    return result;
}

template <typename Row>
const Row& RowOr(const Row* row, std::string_view table, int32_t ruleId, int32_t id) {
    if (row)
        return *row;
    LogUtil::ErrorLog("bots of AI rule {0} miss row {1} of {2}", ruleId, id, table);
    static const Row s_Empty{};
    return s_Empty;
}

// Initialises one member. It takes ruleId from the constructor around it, and the table's name
// serves both the getter and the log text.
#define BOT_ROW(Member, Table, Id) Member(RowOr(TableManager::Get##Table##ByID(Id, 0), #Table, ruleId, Id))

} // namespace

// Members are initialised in the order of their declaration, so Rule must stay declared first, as
// its ids find the other rows, and the lists must stay behind the rows they are parsed from.
AITables::AITables(int32_t ruleId)
    : BOT_ROW(Rule, TribeAIRule, ruleId), BOT_ROW(RandomMove, TribeAIRandomMove, Rule.AIRandomMoveId),
      BOT_ROW(MoveToSafe, TribeAIMoveToSafe, Rule.AIMoveToSafeId),
      BOT_ROW(PickRes, TribeAIPickRes, Rule.AIPickResId),
      BOT_ROW(Campsite, TribeAICampsite, Rule.AICampsiteId), BOT_ROW(Dodge, TribeAIDodge, Rule.AIDodgeId),
      BOT_ROW(HealFriend, TribeAIHealFriend, Rule.AIHealFriendId),
      BOT_ROW(OpenHeap, TribeAIOpenHeap, Rule.AIOpenHeapId),
      BOT_ROW(Track, TribeAITrackTargetTribe, Rule.AITrackTargetTribeId),
      BOT_ROW(UseSkill, TribeAIUseSkill, Rule.AIUseSkillId),
      BOT_ROW(AttackNpc, TribeAIAttackNPC, Rule.AIAttackNpcId),
      BOT_ROW(Escape, TribeAIEscape, Rule.AIEscapeId),
      BOT_ROW(OpenAltar, TribeAIOpenAltar, Rule.AIOpenAltarId),
      BOT_ROW(Sunshine, TribeAISunshine, Rule.AISunReviveId),
      TrackMerCountModifyList(Multipliers(Track.TrackMerCountModifyList)),
      UseSkillMerCountModifyList(Multipliers(UseSkill.UseSkillMerCountModifyList)),
      AttackNpcMerCountModifyList(Multipliers(AttackNpc.AttackNpcMerCountModifyList)),
      BaseAltarMerRate(Multipliers(OpenAltar.BaseAltarMerRateData)),
      ColorAltarMerRate(Multipliers(OpenAltar.ColorAltarMerRateData)) {
    // Done in the body because the loader fills an existing dictionary and returns none to
    // initialise the member with.
    TextHelper::LoadIntDictStr(OpenAltar.OpenAltarBaseRequire, ',', ':', OpenAltarRequire);
}

#undef BOT_ROW

const AITables& AITables::ForRule(int32_t ruleId) {
    // The reference is to the map's own slot, which is empty for a new rule, so the assignment
    // below stores the entry for later calls.
    std::unique_ptr<const AITables>& tables = s_Tables[ruleId];
    if (!tables)
        tables = std::make_unique<AITables>(ruleId);
    return *tables;
}

// Ends the life of all that ForRule has handed out. Brains keep such a pointer from Init on, so
// none may think afterwards without a new Init.
void AITables::CleanUp() {
    s_Tables.clear();
}

} // namespace client
