/*
 * Sets up a battle on this machine and runs it turn by turn. Choose seeds the random numbers,
 * stores the battle's settings in CombatManager and fills the roster; the constructor does this
 * between initialising and starting the lockstep. The battle's state lives in singletons, and the
 * object itself holds just the number of turns, which is why two battles cannot run side by side.
 * The destructor stops the lockstep before it releases it.
 */
#include "battle/local_battle.h"

#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "config/rows/sentence_id.h"
#include "config/rows/tribe_id.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "config/tables/utils_tables.h"
#include "core/errors.h"
#include "core/math/seed_random.h"
#include "event/async_show_center.h"
#include "script/lua_manager.h"

namespace client {

namespace {

// Takes from each bot the cards outside the main weapon slot and deals it one of them in turn. It
// needs at least one such card in the table, as their number is the divisor.
void LeaveOneWeapon(std::deque<TribeChooseData>& players) {
    std::vector<int32_t> cards;
    for (const auto& [id, rows] : TableManager::GetTalentCard())
        if (rows[0]->TalentSlot != static_cast<int32_t>(TalentSlot::TS_MAINWEAPON))
            cards.push_back(id);
    size_t next = 0;
    for (TribeChooseData& player : players) {
        // People keep their cards. The local player counts as a bot here if one steers his tribe.
        if (!player.IsAI)
            continue;
        for (int32_t card : cards)
            player.TalentInfo.Remove(card);
        // The counter moves on for bots alone, so the cards are spread evenly among them: with 4
        // cards the fifth bot gets the first card again.
        player.TalentInfo.Add(cards[next++ % cards.size()], 0);
    }
}

// Teams are as equal as can be, and stand one after the other, as those that a server has put together.
void FillRoster(const Tab_CopyScene& scene, const LocalBattleInfo& info) {
    TribeChooseDataContainer& roster = CombatManager::Instance().GetTribeChooseDataContainer();
    roster.CleanUpTribeChooseDataList();
    // At least 1, because it is a divisor below.
    const int32_t teamSize = std::max(scene.PlayerNumPerTeam, 1);
    const int32_t places = Utils::GetTeamPlaces(scene);
    // No places means no limit. With 40 places, 60 wanted players are cut to 40.
    const int32_t playerCount = places > 0 ? std::min(info.PlayerCount, places) : info.PlayerCount;
    // Rounded up, so that a team that isn't full still counts: 10 players in teams of 4 give 13 /
    // 4 = 3. There are at least two, so that there is an opponent.
    const int32_t teamCount = std::max((playerCount + teamSize - 1) / teamSize, 2);
    // One weapon for each slot; all but the first have to be found in the battle.
    const int32_t cards[] = {info.FirstWeapon, CardId::HORN, CardId::TRAP, CardId::FIRE_POT, CardId::TOTEM};
    if (info.HasPlayer) {
        roster.AddMainPlayerForStandAlone(TribeId::EMBER, TeamType::ONE, -1, -1, {}, {}, {});
        roster.MainPlayerTribeChooseData().TeamType = static_cast<TeamType>(info.Team);
        for (int32_t card : cards)
            roster.AddMainPlayerTalentInfoForStandAlone(card, 1);
        // Sentences are for one's own side, feelings for everybody.
        constexpr int32_t WHEEL_PLACES = 4;
        const int32_t sentence = CombatManager::Instance().IsMeleeCombat() ? SentenceId::FIRST_FEELING
                                                                           : SentenceId::FIRST_SENTENCE;
        for (int32_t place = 0; place < WHEEL_PLACES; ++place)
            roster.AddMainPlayerCommunicationInfoForStandAlone(sentence + place, place);
        roster.MainPlayerTribeChooseData().IsAI = info.IsPlayedByBot;
    }
    // The local player already has place 0 on the roster, so the others begin at 1.
    const int32_t first = info.HasPlayer ? 1 : 0;
    for (int32_t i = first; i < playerCount; ++i) {
        // Cuts the roster into blocks, starting with the player's team. With 12 players, 3 teams
        // and Team 1, places 0 to 3 get team 1, 4 to 7 team 2, and 8 to 11 wrap round to team 0.
        const TeamType team =
            CombatManager::Instance().IsMeleeCombat()
                ? TeamType::TWO
                : static_cast<TeamType>((info.Team + i * teamCount / playerCount) % teamCount);
        roster.AddAIForStandAloneByTeam(team, "");
        // The first PeopleCount places after the local player are turned from bots into people
        // below; the rest stay as they were added.
        if (i >= first + info.PeopleCount)
            continue;
        TribeChooseData& person = roster.TribeChooseDataList().back();
        person.IsAI = false;
        // Each person gets a team of his own here: place 0 gets team 0, place 1 team 2, place 2
        // team 3. Value 1 is passed over.
        if (CombatManager::Instance().IsMeleeCombat()) // all bots share theirs
            person.TeamType = static_cast<TeamType>(i == 0 ? i : i + 1);
        person.TribeBaseID = TribeId::EMBER;
        for (int32_t card : cards)
            person.TalentInfo.Add(card, 1);
    }
    roster.GenerateTribeChooseDatasInfo();
    // Comes last, so it also covers cards that GenerateTribeChooseDatasInfo may have added.
    if (info.HasOneWeapon)
        LeaveOneWeapon(roster.TribeChooseDataList());
}

} // namespace

void LocalBattle::Choose(const LocalBattleInfo& info) {
    const Tab_CopyScene* scene = TableManager::GetCopySceneByID(info.CopySceneId, 0);
    // Thrown before the seed or a setting is changed, so a wrong id leaves an earlier choice
    // intact.
    if (!scene)
        throw ArgumentError("there is no battle " + std::to_string(info.CopySceneId));
    // Seeded before the roster is filled, so that random draws made from here on repeat for the
    // same info.
    Singleton<SeedRandom>::GetInstance()->SetSeed(info.Seed);
    CombatManager::Instance().SetCurBattleCopySceneId(info.CopySceneId);
    CombatManager::Instance().SetIsNeedOnLine(false);
    CombatManager::Instance().SetAverageScore(info.Score);
    CombatManager::Instance().SetHighestScore(info.Score);
    FillRoster(*scene, info);
}

LocalBattle::LocalBattle(const LocalBattleInfo& info) {
    LockstepManager::Instance().Init();
    Singleton<LuaManager>::GetInstance()->StartBattle();
    // Choose switches the online flag off, so the value for people must be set after it and before
    // the lockstep starts.
    Choose(info);
    // Only where there is a server bots leave the other people alone.
    CombatManager::Instance().SetIsNeedOnLine(info.PeopleCount > 0);
    LockstepManager::Instance().PreStartLockstep();
    LockstepManager::Instance().StartLockstep();
    // The flag is wanted just while the lockstep starts; the turns run without it.
    CombatManager::Instance().SetIsNeedOnLine(false);
}

LocalBattle::~LocalBattle() {
    LockstepManager::Instance().StopLockstep();
    LockstepManager::Instance().Release();
}

void LocalBattle::RunTurn() {
    LockstepManager::Instance().RunTurn();
    Singleton<AsyncShowCenter>::GetInstance()->CleanUp(); // nobody looks
    // Raised after the turn, so during a turn it tells how many are finished.
    ++m_TurnCount;
}

bool LocalBattle::IsOver() const {
    return CombatUtil::IsStatusEnd();
}

} // namespace client
