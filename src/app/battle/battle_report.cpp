/*
 * Answers questions about the player's own tribe and the battle around it by reading the running
 * CombatManager afresh on each call. Nothing is stored here, so the answers change as the battle
 * goes on. Questions about the tribe start from Books, which is null without one, and handle that
 * themselves; those about waves, tribes and teams ask the battle as a whole and need no player.
 */
#include "app/battle/battle_report.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/text.h"

#include <algorithm>

namespace client {

namespace {

const CombatDataContainer& AllBooks() {
    return CombatManager::Instance().PlayerCombatDataContainer();
}

} // namespace

const PlayerCombatData* BattleReport::Books() {
    return AllBooks().GetMainPlayerData();
}

bool BattleReport::IsOver() {
    const PlayerCombatData* books = Books();
    return books && (books->IsEliminated() || CombatUtil::IsStatusEnd());
}

bool BattleReport::HasFallen() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // A fallen tribe counts even if it can still come back, and one that is over counts without
    // its object being asked.
    return IsOver() || (player && player->IsDie());
}

bool BattleReport::CanTeamWin() {
    const PlayerCombatData* books = Books();
    // HasFallen is also true once the battle has ended, so that case is ruled out separately.
    return books && HasFallen() && !CombatUtil::IsStatusEnd() && !CombatUtil::IsCurrentModePK() &&
           !AllBooks().CheckTeamEliminated(books->TeamType);
}

int32_t BattleReport::Rank() {
    const PlayerCombatData* books = Books();
    return books ? AllBooks().GetPlayerRank(books->Guid) : 0;
}

static CombatLogic_Base::Waves Waves() {
    const CombatLogic_Base* logic = CombatManager::Instance().CombatLogic();
    return logic ? logic->GetWaves() : CombatLogic_Base::Waves();
}
int32_t BattleReport::WavesOvercome() {
    return Waves().overcome;
}
int32_t BattleReport::WaveCount() {
    return Waves().count;
}

int32_t BattleReport::TribeCount() {
    return AllBooks().GetTribeCount();
}

int32_t BattleReport::TeamCount() {
    // A melee or a battle with waves gives 0, whatever the list of teams holds.
    return CombatManager::Instance().IsMeleeCombat() || WaveCount() > 0
               ? 0
               : static_cast<int32_t>(AllBooks().TeamCombatDataList().size());
}
int32_t BattleReport::Shells() {
    const PlayerCombatData* books = Books();
    return books && CombatUtil::GetCoinCombatLogic() ? books->CoinNum() : -1;
}

// The pointer to member lets one loop add up whichever dictionary is asked for: counts of 3 and 2
// give 5.
static int32_t SumOf(const PlayerCombatData* books, const CountDic PlayerCounts::* counts) {
    int32_t sum = 0;
    if (books)
        for (const auto& [card, count] : books->*counts)
            sum += count;
    return sum;
}
int32_t BattleReport::Blows() {
    return SumOf(Books(), &PlayerCounts::UsedWeaponDataDict);
}
int32_t BattleReport::Hits() {
    return SumOf(Books(), &PlayerCounts::HitNumOfTalentCard);
}

int32_t BattleReport::Seconds() {
    const PlayerCombatData* books = Books();
    if (!books)
        return 0;
    // The division drops the rest, so 61999 milliseconds give 61. Once the tribe is eliminated its
    // own time replaces the running clock, and the answer no longer grows with the battle.
    return static_cast<int32_t>((books->IsEliminated()
                                     ? books->EliminatedTime()
                                     : CombatManager::Instance().GetOpenAccmulatorTickTime()) /
                                1000);
}

// Whom the sun brought back in between can be beaten twice. In teams one who only fell counts for whoever
// finished him.
std::vector<std::string> BattleReport::Beaten() {
    std::vector<std::pair<const PlayerCombatData*, int32_t>> victims; // how often each was put out
    for (const KillCombatData& kill : AllBooks().KillCombatDataList()) {
        // Without a player Books is null, and a kill without a killer would match it if KillerData
        // weren't tested first.
        if (kill.Type != PlayerDieType::DIE || !kill.KillerData || kill.KillerData != Books() ||
            !kill.VictimData)
            continue;
        const PlayerCombatData* victim = kill.VictimData;
        // New victims go to the end, so names keep the order in which the list of kills first
        // mentions them. Kills of A, B and A again give "A x2" and "B".
        auto known = std::ranges::find(victims, victim, [](const auto& entry) { return entry.first; });
        if (known == victims.end())
            known = victims.insert(known, {victim, 0});
        ++known->second;
    }
    std::vector<std::string> names;
    for (const auto& [victim, times] : victims)
        names.push_back(Text::Isolate(victim->RoleName) + (times > 1 ? " x" + std::to_string(times) : ""));
    return names;
}

} // namespace client
