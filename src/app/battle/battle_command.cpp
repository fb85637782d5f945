/*
 * Reads the options of a battle, fights it without a window and prints how it went. Parse collects
 * the options and refuses those that would have no effect; Battle turns them into the description
 * of a battle, or takes that from a recorded file. Run fights turn by turn until the battle is
 * over, prints the players by rank, and saves or compares a record. A record holds what is needed
 * to fight the same battle again, with the number of turns and the hash that must come out.
 */
#include "app/battle/battle_command.h"

#include "app/battle/battle_report.h"
#include "battle/battle_hash.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/table_manager.h"
#include "config/tables/utils_tables.h"
#include "config/version_config.h"
#include "core/clock.h"
#include "core/define/point_type.h"
#include "core/errors.h"
#include "core/text.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>

namespace client {

namespace {

int32_t ToNumber(const std::string& option, const std::string& text, int32_t least) {
    // Text that is no number and a number that is too small end in the same message: "--players 1"
    // is refused like "--players many".
    try {
        const int32_t number = Text::ToInt32(text);
        if (number >= least)
            return number;
    } catch (const std::runtime_error&) {
    }
    throw ArgumentError(option + " needs a number of " + std::to_string(least) + " or more, not \"" + text +
                        "\"");
}

std::string ModeNames() {
    std::string names;
    for (const EnumMember& type : EnumMembers<BattleType>())
        if (type.value != static_cast<int32_t>(BattleType::NONE))
            names += (names.empty() ? "" : ", ") + Text::ToLower(type.name);
    return names;
}

// The first battle of that kind in the table; a mode that is only fought in teams needs no word about them.
const Tab_CopyScene* SceneOf(const std::string& mode, bool isTeamBattle) {
    const Tab_CopyScene* withTeams = nullptr;
    for (const auto& [id, rows] : TableManager::GetCopyScene()) {
        if (Text::ToLower(EnumName(static_cast<BattleType>(rows[0]->BattleType))) != mode)
            continue;
        // A scene of melee counts as one without teams. If teams are wanted, only a scene with
        // them will do; if not, the first with teams is kept in withTeams and taken only when the
        // whole table has no melee of this mode.
        if ((rows[0]->BattleMode != static_cast<int32_t>(BattleMode::BM_MELEE)) == isTeamBattle)
            return rows[0];
        if (!isTeamBattle && withTeams == nullptr)
            withTeams = rows[0];
    }
    if (withTeams != nullptr)
        return withTeams;
    throw ArgumentError("there is no battle \"" + mode + "\"" + (isTeamBattle ? " with teams" : "") +
                        "; there are " + ModeNames());
}

int32_t PlacesIn(const Tab_CopyScene& scene) {
    // Places in teams go before the points of birth, which are counted only when the scene tells
    // of no teams.
    if (const int32_t inTeams = Utils::GetTeamPlaces(scene); inTeams > 0)
        return inTeams;
    int32_t places = 0;
    for (const auto& [id, rows] : TableManager::GetCopyScenePoint())
        for (const Tab_CopyScenePoint* point : rows)
            places += point->CopySceneId == scene.Id &&
                      point->PointType == static_cast<int32_t>(PointType::POINT_BORN);
    return places;
}

std::string Hex(uint64_t number) {
    // Sixteen digits and the final zero. Leading zeros are kept, so that hashes always have the
    // same length and can be compared as text.
    char text[17];
    std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(number));
    return text;
}

std::string ClockText(uint32_t milliseconds) {
    char text[16];
    // 125000 milliseconds become "2:05". Even the greatest uint32_t needs only 8 letters here.
    std::snprintf(text, sizeof text, "%u:%02u", milliseconds / 60000, milliseconds / 1000 % 60);
    return text;
}

int32_t ToFirstWeapon(const std::string& name) {
    const std::map<std::string, int32_t> weapons{
        {"stone", CardId::STONE}, {"javelin", CardId::JAVELIN}, {"club", CardId::CLUB}};
    const auto weapon = weapons.find(name);
    if (weapon == weapons.end())
        throw ArgumentError("--weapon needs stone, javelin or club, not \"" + name + "\"");
    return weapon->second;
}

// Who felled the player the last time.
std::string KillerName(const PlayerCombatData& player) {
    // Somebody who lives, or whose tribe isn't found, has no killer. A killer's id that finds no
    // tribe counts as a beast, so the check for -1 has to come before that search.
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(player.ObjId);
    if (!tribe || !tribe->IsDie())
        return "-";
    if (tribe->KillerObjId() == -1)
        return CombatUtil::IsHaveSafeArea() ? "mist" : "weariness";
    return ObjManager::Instance().Find<Obj_Tribe>(tribe->KillerObjId()) ? "tribe" : "beast";
}

// One line of text in which words and values take turns. Save and Load must keep the same order,
// since Load checks only the first word and takes the values by their places. Fields of the info
// that aren't written, like the first weapon, have their defaults after loading.
struct Record {
    LocalBattleInfo info;
    uint32_t turns = 0;
    std::string hash;

    void Save(const std::string& file) const {
        std::ofstream stream(file);
        stream << "battle " << info.CopySceneId << " players " << info.PlayerCount << " seed " << info.Seed
               << " score " << info.Score << " turns " << turns << " hash " << hash << " version "
               << VersionConfig::GetGameVersionString(false) << "\n";
        // Flushing brings out failures of opening and of writing alike, which the stream would
        // otherwise keep to itself.
        if (!stream.flush())
            throw std::runtime_error("can't write " + file);
    }
    static Record Load(const std::string& file) {
        Record record;
        std::string battle, players, seed, score, turns, hash;
        std::ifstream stream(file);
        stream >> battle >> record.info.CopySceneId >> players >> record.info.PlayerCount >> seed >>
            record.info.Seed >> score >> record.info.Score >> turns >> record.turns >> hash >> record.hash;
        if (!stream || battle != "battle")
            throw ArgumentError(file + " is no record of a battle");
        const std::string current = VersionConfig::GetGameVersionString(false);
        // Read after the check above, so that a file without them is still a record. Another
        // version gives only a warning, and the comparison in Run shows whether the battle
        // changed.
        std::string word, version; // which former versions didn't write
        if (stream >> word >> version && version != current)
            std::fprintf(stderr, "%s is from version %s, and this is %s: battles may go another way\n",
                         file.c_str(), version.c_str(), current.c_str());
        return record;
    }
};

} // namespace

const char* BattleCommand::Usage() {
    // The included file has to hold an expression that can stand between return and the semicolon.
    return
#include "app/battle/battle_usage.inc" // which ./play reads, too
        ;
}

BattleCommand BattleCommand::Parse(const std::vector<std::string>& arguments) {
    BattleCommand command;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        // Takes the next argument and moves i past it, so that the loop doesn't read the value as
        // an option. An option at the very end has none and is refused.
        const auto value = [&]() -> const std::string& {
            if (i + 1 >= arguments.size())
                throw ArgumentError(option + " needs a value");
            return arguments[++i];
        };
        // What isn't known here goes to windowOptions and is judged after the loop. "--turn 50" is
        // passed on as "--frames 100", two frames for a turn.
        if (option == "--help" || option == "-h")
            command.isHelp = true;
        else if (option == "--teams")
            command.isTeamBattle = true;
        else if (option == "--mode")
            command.mode = Text::ToLower(value());
        else if (option == "--players")
            command.players = ToNumber(option, value(), 2);
        else if (option == "--seed")
            command.seed = ToNumber(option, value(), 0);
        else if (option == "--score")
            command.score = ToNumber(option, value(), 0);
        else if (option == "--weapon")
            command.weapon = ToFirstWeapon(value());
        else if (option == "--record")
            command.record = value();
        else if (option == "--replay")
            command.replay = value();
        else if (option == "--follow")
            command.follow = ToNumber(option, value(), 1);
        else if (option == "--turn")
            command.windowOptions.insert(command.windowOptions.end(),
                                         {"--frames", std::to_string(ToNumber(option, value(), 1) * 2)});
        else if (option == "--watch" || option == "--play" || option == "--demo") {
            // These add up, whatever their order: "--demo --watch" still has a player, and a bot
            // plays him.
            command.isShown = true;
            command.hasPlayer |= option != "--watch";
            command.isPlayedByBot |= option == "--demo";
        } else
            command.windowOptions.push_back(option);
    }
    // Only after the loop, because a later option can make an earlier one count. It also has to
    // precede the check below: "--turn" without a window would otherwise be reported as
    // "--frames", which nobody wrote.
    command.RefuseWhatCountsForNothing(arguments);
    if (!command.isShown && !command.windowOptions.empty())
        throw ArgumentError("there is no option " + command.windowOptions.front());
    return command;
}

void BattleCommand::RefuseWhatCountsForNothing(const std::vector<std::string>& arguments) const {
    // For each option, whether it has any effect beside the others, and the words that tell when
    // it would.
    const struct {
        const char* option;
        bool counts;
        const char* when;
    } rules[] = {
        {"--turn", isShown, "with --watch, --play or --demo"},
        {"--follow", isShown && !hasPlayer, "with --watch"},
        {"--weapon", hasPlayer, "with --play or --demo: bots choose their own"},
        {"--record", !isShown, "without --watch, --play and --demo; bots alone fight alike unseen"},
        {"--replay", !hasPlayer, "without --play and --demo: only battles of bots alone are recorded"},
        {"--mode", replay.empty(), "without --replay, whose file tells it"},
        {"--teams", replay.empty(), "without --replay, whose file tells it"},
        {"--players", replay.empty(), "without --replay, whose file tells it"},
        {"--seed", replay.empty(), "without --replay, whose file tells it"},
        {"--score", replay.empty(), "without --replay, whose file tells it"},
    };
    // Looks through the arguments themselves, because a member can't tell whether its value was
    // given or is just the default.
    for (const auto& [option, counts, when] : rules)
        if (!counts && std::ranges::count(arguments, option) > 0)
            throw ArgumentError(std::string(option) + " counts only " + when);
}

void BattleCommand::PrintResult() {
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    // A copy of the pointers, so that sorting leaves the order in the books alone.
    std::vector<const PlayerCombatData*> players(books.PlayerCombatDataList().begin(),
                                                 books.PlayerCombatDataList().end());
    const auto rankOf = [&](const PlayerCombatData* player) { return books.GetPlayerRank(player->Guid); };
    // Stable, so that players who share a rank stay in the order of the books.
    std::ranges::stable_sort(players, {}, rankOf);
    std::printf("  %4s %5s %6s %6s %6s %6s %-9s  %s\n", "rank", "kills", "deaths", "coins", "band", "out at",
                "by", "player");
    // The main player's line is marked with ">". Who was never eliminated has "-" for his time.
    for (const PlayerCombatData* player : players)
        std::printf("%s %4d %5d %6d %6d %6d %6s %-9s  %s\n", player == books.GetMainPlayerData() ? ">" : " ",
                    rankOf(player), player->EliminateTribeNum, player->DieTimes, player->CoinNum(),
                    player->MaxMerNum,
                    player->IsEliminated() ? ClockText(player->EliminatedTime()).c_str() : "-",
                    KillerName(*player).c_str(), player->RoleName.c_str());
    if (BattleReport::WaveCount() > 0)
        std::printf("%d of %d waves overcome\n", BattleReport::WavesOvercome(), BattleReport::WaveCount());
}

LocalBattleInfo BattleCommand::Battle() const {
    // A record describes the whole battle, so the other options are left out; Parse has refused
    // those that would contradict it.
    if (!replay.empty())
        return Record::Load(replay).info;
    constexpr int32_t USUAL_PLAYERS = 30;
    const Tab_CopyScene& scene = *SceneOf(mode, isTeamBattle);
    const int32_t places = PlacesIn(scene);
    if (players > places)
        std::fprintf(stderr, "this battle has places for %d players, not for %d\n", places, players);
    // Without a wish for a number of players the usual 30 are taken, and never more than there are
    // places. In a scene with 12 both the usual 30 and a wish for 40 become 12, but only the wish
    // gets a warning.
    const int32_t wanted = players > 0 ? players : USUAL_PLAYERS;
    return {.CopySceneId = scene.Id,
            .PlayerCount = std::min(wanted, places),
            .Seed = seed,
            .HasPlayer = hasPlayer,
            .IsPlayedByBot = isPlayedByBot,
            .Score = score,
            .FirstWeapon = weapon};
}

bool BattleCommand::Run() const {
    // Without a replay the expected turns and hash are mere fillers, which nothing compares: the
    // function returns before that.
    const Record expected = replay.empty() ? Record{Battle(), 0, ""} : Record::Load(replay);
    const Tab_CopyScene* scene = TableManager::GetCopySceneByID(expected.info.CopySceneId, 0);

    LocalBattle battle(expected.info);
    // Taken after the battle was set up, so that the speed tells of the turns alone.
    const int64_t start = Clock::MonotonicNanoseconds();
    while (!battle.IsOver())
        battle.RunTurn();
    const double seconds = static_cast<double>(Clock::MonotonicNanoseconds() - start) * 1e-9;
    // In milliseconds of battle. A minute of it, 60000, that took half a second is printed as 120
    // times real time.
    const uint32_t time = battle.TurnCount() * LockstepManager::c_FrameDelta;
    BattleHash hash;
    // Both are taken after the last turn, and a replay is measured by them.
    const Record record{expected.info, battle.TurnCount(), Hex(BattleHash::Total(hash.Read()))};

    std::printf("seed %d, %s%s, %d players\n", record.info.Seed,
                Text::ToLower(EnumName(static_cast<BattleType>(scene->BattleType))).c_str(),
                scene->BattleMode == static_cast<int32_t>(BattleMode::BM_MELEE) ? "" : " with teams",
                record.info.PlayerCount);
    PrintResult();
    std::printf("%u turns, %s of battle in %.2f s: %.0f times real time\nhash %s\n", record.turns,
                ClockText(time).c_str(), seconds, time * 0.001 / seconds, record.hash.c_str());
    // The local record hides the member of the same name, which is the file to write; hence
    // "this".
    if (!this->record.empty())
        record.Save(this->record);
    if (replay.empty())
        return true;
    // The same hash isn't enough: the battle must also have ended in the same turn. The caller
    // learns of a difference from the result, not from an exception.
    const bool isAlike = record.hash == expected.hash && record.turns == expected.turns;
    std::puts(isAlike ? "as recorded" : "NOT as recorded");
    return isAlike;
}

} // namespace client
