/*
 * Adds up battles that are over and prints what they average. Names come from the tables once, on
 * construction, and serve as keys of the sums, so ids that share a name are counted together. Add
 * goes through the players by seat, and the same index picks the player's books, track and
 * starting weapons. Ranks and starting weapons are read from the managers of the current battle,
 * so Add must run before the next battle begins. Print changes nothing: it divides the sums by
 * players, seconds or battles, and needs at least one Add before it.
 */
#include "battle_statistics.h"

#include "app/battle/battle_report.h"
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle_watcher.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "core/text.h"

#include <algorithm>
#include <cstdio>
#include <fstream>

namespace client {

namespace {

// Tracks hold one moment for each second, so a count of moments is a count of seconds.
constexpr size_t LONG_STAND = 8;              // seconds after which somebody stands about
// In the millimetres of the tracks. A second inside a band is also counted as near it, since both
// limits are tested against the same distance.
constexpr int32_t NEAR = 8000, INSIDE = 2500; // between the middles of two bands that fight, or overlap

// Activities that keep a band in one place for a purpose; IdleSeconds ends its run at them, as if
// the band had moved.
bool IsBusyStanding(AIPlayerSubStateType activity) {
    using enum AIPlayerSubStateType;
    return activity == APSST_CAMPSITE || activity == APSST_OPEN_HEAP || activity == APSST_OPEN_ALTAR ||
           activity == APSST_HEAL_FRIEND || activity == APSST_SUN_REVIVE;
}

// Seconds in which the player neither moved nor had a reason not to.
double IdleSeconds(const PlayerTrack& track) {
    // A stand counts only once it has lasted LONG_STAND seconds, and then from its beginning: 7
    // still seconds add nothing, while 10 add 8 at the eighth and 1 each for the ninth and tenth,
    // so 10.
    double idle = 0;
    size_t run = 0;
    for (size_t i = 1; i < track.moments.size(); ++i) {
        const PlayerTrack::Moment &now = track.moments[i], &before = track.moments[i - 1];
        // Less than 200 mm since the second before passes as standing. Seconds without an activity
        // break the run, in keeping with m_LifeSeconds, by which Print divides and which leaves
        // them out too.
        const bool isStill = now.activity != AIPlayerSubStateType::NONE && !IsBusyStanding(now.activity) &&
                             (now.position - before.position).magnitude() < 200;
        run = isStill ? run + 1 : 0;
        idle += run == LONG_STAND ? LONG_STAND : run > LONG_STAND;
    }
    return idle;
}

// Millimetres to the next living band in that second.
int32_t DistanceToNext(const std::vector<PlayerTrack>& tracks, size_t player, size_t second) {
    // Stays INT32_MAX when nobody else has an activity in that second, which is neither near nor
    // inside. Friends count like enemies. All tracks must reach as far as this second; the watcher
    // adds to each of them at the same time.
    int32_t nearest = INT32_MAX;
    for (size_t i = 0; i < tracks.size(); ++i) {
        if (i == player || tracks[i].moments[second].activity == AIPlayerSubStateType::NONE)
            continue;
        const MyInt2 way = tracks[i].moments[second].position - tracks[player].moments[second].position;
        nearest = std::min(nearest, static_cast<int32_t>(way.magnitude()));
    }
    return nearest;
}

// With which a player began.
std::vector<int32_t> SecondWeapons(size_t player) {
    // The roster is indexed by seat, so the player has to be the index in
    // BattleWatcher::Players(), not a rank. Cards for the main weapon's slot are left out.
    std::vector<int32_t> cards;
    const auto& roster = CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList();
    for (const auto& [card, level] : roster[player].TalentInfo)
        if (TableManager::GetTalentCardByID(card, 0)->TalentSlot !=
            static_cast<int32_t>(TalentSlot::TS_MAINWEAPON))
            cards.push_back(card);
    return cards;
}

// For maps from an id to an amount, such as damage by weapon; an empty one gives 0.
template <typename Counts>
double Sum(const Counts& counts) {
    double sum = 0;
    for (const auto& [id, count] : counts)
        sum += count;
    return sum;
}

} // namespace

BattleStatistics::BattleStatistics()
    : m_Tribes(ReadNames("ObjTribeBaseAttr")), m_Weapons(ReadNames("TalentCard")),
      m_Tempers(ReadNames("TribeAIRule")), m_BeastNames(ReadNames("ObjNpcBaseAttr")) {}

// Maps the first column of a table to its second. A file that can't be opened gives an empty map,
// and the lookups by at() in Add would then throw.
BattleStatistics::Names BattleStatistics::ReadNames(const std::string& table) {
    Names names;
    std::ifstream file(DATA_DIR "/Tables/" + table + ".txt");
    std::string line;
    while (std::getline(file, line)) {
        // For "12", "Bow" and "3" between tabs, id is 2 and name is 6, so the name is the 6 - 2 -
        // 1 = 3 characters from 3 on. Without a second tab, name is npos and substr stops at the
        // end of the line.
        const size_t id = line.find('\t'), name = line.find('\t', id + 1);
        // Rows of data begin with a digit; headings and blank lines don't and are passed over.
        if (!line.empty() && line[0] >= '0' && line[0] <= '9')
            names[Text::ToInt32(line.substr(0, id))] = line.substr(id + 1, name - id - 1);
    }
    return names;
}

// Each player is counted in several groups at once, so the groups overlap and their players add up
// to more than m_Players.
void BattleStatistics::Add(const BattleWatcher& battle) {
    const auto& players = battle.Players();
    const size_t count = players.size();
    // Begins at 2 because the place below is divided by lastRank - 1, which must not become 0 when
    // everybody shares the first rank.
    int32_t lastRank = 2;
    for (const PlayerCombatData* player : players)
        lastRank = std::max(lastRank, BattleWatcher::RankOf(*player));
    // Fifteen turns make a second, as in the watcher: 9000 turns are 10 minutes.
    m_Minutes.push_back(battle.TurnCount() / 15.0 / 60);
    for (size_t i = 0; i < count; ++i) {
        const PlayerCombatData& player = *players[i];
        // Thirds by seat, compared without a division so that nothing is rounded: of 10 players,
        // seats 0 to 3 are first, 4 to 6 next and 7 to 9 last.
        const std::string seat = "created " + std::string(i * 3 < count       ? "first"
                                                          : i * 3 < count * 2 ? "next"
                                                                              : "last");
        const auto temper = m_Tempers.find(player.AIRuleId);
        // A tribe that is not in its table throws here, whereas an unknown temper gets a group of
        // its own.
        std::vector<std::string> groups{m_Tribes.at(player.TribeBaseId),
                                        temper == m_Tempers.end() ? "no temper" : temper->second, seat};
        // Only players who began with exactly one second weapon, so that how they fared can be put
        // down to that weapon.
        if (const std::vector<int32_t> cards = SecondWeapons(i); cards.size() == 1)
            groups.push_back("only " + m_Weapons.at(cards[0]));
        for (const std::string& group : groups) {
            Group& all = m_Groups[group];
            ++all.players;
            all.wins += BattleWatcher::RankOf(player) == 1;
            // Scaled from 0 for the first to 1 for the last, so that battles of different size can
            // be averaged: rank 4 of 10 gives 3 / 9 = 0.33.
            all.place += (BattleWatcher::RankOf(player) - 1) / (lastRank - 1.0);
            all.kills += player.EliminateTribeNum;
            all.deaths += player.DieTimes;
            all.damage += Sum(player.WeaponDamageData);
            all.maxBand += player.MaxMerNum;
        }
        AddWeapons(player);
        m_Counts["camps"] += player.CampsiteCount;
        m_Counts["altars"] += player.AltarCount;
        m_Counts["revived by oneself"] += player.SaveSelfCount;
        m_Counts["friends revived"] += player.SaveOtherCount;
        m_Counts["weapons picked up"] += player.PickWeaponCount;
        m_Counts["dodges"] += player.DodgeCount;
        m_Counts["taunts"] += player.TauntCount;
        m_Counts["poison damage"] += player.PoisionDamage;
        m_Counts["monsters"] += Sum(player.KillNpcCount);
        m_Counts["mercenaries gained"] += player.SupplementNum;
        m_Counts["resources"] += Sum(player.GotResDataDict);
        m_Counts["metres walked"] += player.TotalMoveDistance.single();
        m_Counts["coins"] += player.CoinNum();

        AddDeaths(battle.Tracks()[i]);
        m_IdleSeconds += IdleSeconds(battle.Tracks()[i]);
        for (size_t second = 0; second < battle.Tracks()[i].moments.size(); ++second) {
            const PlayerTrack::Moment& moment = battle.Tracks()[i].moments[second];
            // Skipped seconds are missing from every sum below, so the shares that Print shows are
            // of seconds with an activity.
            if (moment.activity == AIPlayerSubStateType::NONE)
                continue;
            const int32_t distance = DistanceToNext(battle.Tracks(), i, second);
            m_NearSeconds += distance < NEAR;
            m_InsideSeconds += distance < INSIDE;
            ++m_LifeSeconds;
            ++m_ActivitySeconds[std::string(EnumName(moment.activity))];
        }
    }
    AddPeople(battle);
    // Seconds, as LongestTruce() grows by one for each sampled second. A battle counts once,
    // however many truces it had.
    constexpr int32_t LONG_TRUCE = 15;
    ++m_Endings[battle.Ending()];
    m_Truces += battle.LongestTruce() >= LONG_TRUCE;
    m_Players += static_cast<double>(count);
    // Keyed by object, so each beast counts once in a battle, and is then added to the others of
    // its name.
    for (const auto& [objId, beast] : battle.Beasts()) {
        Beasts& all = m_Beasts[m_BeastNames.at(beast.baseId)];
        ++all.came;
        all.slain += beast.isSlain;
    }
    m_TotemsTaken += static_cast<double>(battle.TotemsTaken());
}

// People hold the first seats, so i is their index among the players too. Wins and losses are
// counted for each person, not for each battle: two winners in one team add 2.
void BattleStatistics::AddPeople(const BattleWatcher& battle) {
    for (size_t i = 0; i < battle.PeopleCount(); ++i) {
        const PlayerCombatData& player = *battle.Players()[i];
        // In battles with waves, overcoming all of them is the victory and the rank doesn't
        // matter.
        const bool hasWon = BattleReport::WaveCount() > 0
                                ? BattleReport::WavesOvercome() == BattleReport::WaveCount()
                                : BattleWatcher::RankOf(player) == 1;
        const auto& deaths = battle.Tracks()[i].deaths;
        m_PeoplesWins += hasWon;
        m_FirstOnesWins += hasWon && i == 0;
        // The last death decides, since earlier ones were followed by a revival. Somebody who lost
        // without being eliminated was felled by nobody, even after earlier deaths.
        if (!hasWon)
            ++m_PeoplesLosses[deaths.empty() || !player.IsEliminated()     ? "nobody"
                              : deaths.back().cause == BattleEnding::BLOW  ? "tribe"
                              : deaths.back().cause == BattleEnding::BEAST ? "beast"
                                                                           : "time or mist"];
    }
    if (battle.IsEndedByPeople())
        ++m_PeoplesEndings[battle.Ending()];
}

void BattleStatistics::AddWeapons(const PlayerCombatData& player) {
    // Creates the entry at first use. Cards without a name in the table are gathered under "none".
    const auto weapon = [&](int32_t card) -> Weapon& {
        const auto name = m_Weapons.find(card);
        return m_WeaponUse[name == m_Weapons.end() ? "none" : name->second];
    };
    for (const auto& [card, uses] : player.UsedWeaponDataDict)
        weapon(card).uses += uses;
    for (const auto& [card, hits] : player.HitNumOfTalentCard)
        weapon(card).hits += hits;
    // Uses and hits above belong to whichever card made them; the rest goes to the cards in the
    // player's slots at the end. Place is the plain rank here, not the share from 0 to 1 that the
    // groups use.
    for (const auto& [slot, card] : player.TalentCardDict) {
        Weapon& last = weapon(card.TabTalentCardId());
        ++last.players;
        last.place += BattleWatcher::RankOf(player);
        last.wins += BattleWatcher::RankOf(player) == 1;
        last.kills += player.EliminateTribeNum;
    }
}

void BattleStatistics::AddDeaths(const PlayerTrack& track) {
    // Deaths are in the order in which they happened, so the front one is the first. Players who
    // never fell add nothing, but Print still counts them in the whole.
    if (!track.deaths.empty())
        m_FirstDeaths.push_back(track.deaths.front().second);
    for (const PlayerTrack::Death& death : track.deaths) {
        ++m_Deaths;
        m_DeathsByTribes += death.cause == BattleEnding::BLOW;
        m_DeathsByBeasts += death.cause == BattleEnding::BEAST;
        // Negative means that the band was not great and healthy at any time in that life, so
        // there is no fall to measure.
        if (death.fullAgo >= 0)
            m_FullFalls.push_back(death.fullAgo);
    }
}

void BattleStatistics::PrintDeaths() const {
    // The two need not add up to 100%: the rest died of hunger or mist.
    std::printf("felled by tribes %.0f%%, by beasts %.0f%%\n", 100 * m_DeathsByTribes / m_Deaths,
                100 * m_DeathsByBeasts / m_Deaths);
    std::vector<double> falls = m_FullFalls;
    std::ranges::sort(falls);
    // Quarter and half are picked by index from the sorted falls, without averaging: of 10 falls,
    // those at 2 and 5.
    if (const size_t count = falls.size(); count > 0)
        std::printf("%zu great bands fell from full strength, a quarter within %.1f s, half within %.1f s\n",
                    count, falls[count / 4], falls[count / 2]);
}

void BattleStatistics::PrintEndings() const {
    const auto print = [](const char* which, const std::map<BattleEnding, int32_t>& endings) {
        std::printf("%s", which);
        // The name is printed with its length, so it needs no terminating zero.
        for (const auto& [ending, count] : endings)
            std::printf(" %.*s %d", static_cast<int>(EnumName(ending).size()), EnumName(ending).data(),
                        count);
        std::printf("\n");
    };
    print("ended by", m_Endings);
    std::printf("the last bands beside each other for long without a blow: %d battles\n", m_Truces);
    // Each person adds a win or a loss, so neither means that only bots fought.
    if (m_PeoplesWins == 0 && m_PeoplesLosses.empty())
        return;
    print("people were the last two, ended by", m_PeoplesEndings);
    std::printf("people won %d", m_PeoplesWins);
    for (const auto& [killer, losses] : m_PeoplesLosses)
        std::printf(", felled by %s %d", killer.c_str(), losses);
    std::printf("\nthe first of them won %d\n", m_FirstOnesWins);
}

void BattleStatistics::Print() const {
    std::vector<double> minutes = m_Minutes;
    std::ranges::sort(minutes);
    // From here on count is at least 1, or front() and back() below would be undefined. The middle
    // half lies between the indices count / 4 and count * 3 / 4: 2 and 6 for 8 battles.
    const size_t count = minutes.size();
    std::printf("%zu battles of %.1f to %.1f minutes, the middle half of %.1f to %.1f\n", count,
                minutes.front(), minutes.back(), minutes[count / 4], minutes[count * 3 / 4]);
    std::printf("beaten within");
    // Each limit includes the shorter ones, so the shares can only grow along the line. With 40
    // players, of whom 10 first fell within 60 s, that column shows 25%.
    for (size_t seconds : {30, 60, 120, 180, 240})
        std::printf("  %zu s: %.1f%%", seconds,
                    100 / m_Players *
                        static_cast<double>(std::ranges::count_if(
                            m_FirstDeaths, [&](size_t second) { return second <= seconds; })));
    std::printf("\n");
    PrintDeaths();
    PrintEndings();
    std::printf("\n%-14s %7s %6s %6s %6s %6s %7s %5s\n", "", "players", "wins", "place", "kills", "deaths",
                "damage", "band");
    // Add creates a group only to count a player in it, so n is at least 1.
    for (const auto& [name, group] : m_Groups) {
        const double n = group.players;
        std::printf("%-14s %7.0f %5.1f%% %6.2f %6.2f %6.2f %7.0f %5.1f\n", name.c_str(), n,
                    100 * group.wins / n, group.place / n, group.kills / n, group.deaths / n,
                    group.damage / n, group.maxBand / n);
    }
    std::printf("\n%-14s %7s %6s %6s %6s %6s %6s\n", "last weapons", "players", "wins", "place", "kills",
                "uses", "hits");
    for (const auto& [name, weapon] : m_WeaponUse)
        std::printf("%-14s %7.0f %5.1f%% %6.2f %6.2f %6.2f %5.0f%%\n", name.c_str(), weapon.players,
                    100 * weapon.wins / weapon.players, weapon.place / weapon.players,
                    weapon.kills / weapon.players, weapon.uses / weapon.players,
                    100 * weapon.hits / weapon.uses);
    std::printf("\nwhat they did: %.1f%% standing about, %.1f%% near another band, and %.1f%% inside it\n",
                100 * m_IdleSeconds / m_LifeSeconds, 100 * m_NearSeconds / m_LifeSeconds,
                100 * m_InsideSeconds / m_LifeSeconds);
    // These add up to 100%, because each second of life has exactly one activity.
    for (const auto& [name, seconds] : m_ActivitySeconds)
        std::printf("  %5.1f%%  %s\n", 100 * seconds / m_LifeSeconds, name.c_str());
    const auto battles = static_cast<double>(count);
    std::printf("\nin each battle\n");
    // Both numbers are per battle: 3.00 that came with 1.50 slain means that half of them were.
    for (const auto& [name, beasts] : m_Beasts)
        std::printf("%9.2f  %s, %.2f of them slain\n", beasts.came / battles, name.c_str(),
                    beasts.slain / battles);
    std::printf("%9.2f  totems taken from their stands\n", m_TotemsTaken / battles);
    std::printf("\nfor each player\n");
    // This count is the sum over all battles and hides the number of battles above.
    for (const auto& [name, count] : m_Counts)
        std::printf("%9.2f  %s\n", count / m_Players, name.c_str());
}

} // namespace client
