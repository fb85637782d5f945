#include "app/battle/battle_command.h"
#include "app/client_data.h"
#include "app/hosts/client_host.h"
#include "battle_statistics.h"
#include "battle_watcher.h"
#include "core/errors.h"
#include "core/text.h"
#include "engine/assets/bundled_assets.h"

#include <algorithm>
#include <cstdio>

using namespace client;

namespace {

struct Options {
    int32_t people = 0;
    bool hasOneWeapon = false, isPeaceful = false;
};

// Takes them out, so that those of a battle are left.
Options TakeOptions(std::vector<std::string>& arguments) {
    Options options;
    options.hasOneWeapon = std::erase(arguments, "--one-weapon") > 0;
    options.isPeaceful = std::erase(arguments, "--peaceful") > 0;
    const auto people = std::ranges::find(arguments, "--people");
    if (people != arguments.end() && people + 1 != arguments.end()) {
        options.people = Text::ToInt32(people[1]);
        arguments.erase(people, people + 2);
        arguments.push_back("--play"); // so that his weapon counts
    }
    return options;
}

int Run(int battles, const char* picture, const BattleCommand& command, const Options& options) {
    ClientData::SetRoots({});
    ClientHost host({}, nullptr);
    BundledAssets assets;
    ClientData::Load();
    BattleStatistics statistics;
    LocalBattleInfo info = command.Battle();
    info.HasOneWeapon = options.hasOneWeapon;
    info.HasPlayer = false;
    info.PeopleCount = options.people;
    for (; battles > 0; --battles, ++info.Seed) {
        BattleWatcher battle(info, options.isPeaceful);
        battle.Run();
        statistics.Add(battle);
        if (battles == 1 && !battle.DrawPicture(picture))
            throw std::runtime_error(std::string("can't write ") + picture);
    }
    statistics.Print();
    std::printf("\ncolours in %s\n", picture);
    for (const EnumMember& activity : EnumMembers<AIPlayerSubStateType>())
        if (activity.value >= 0 && activity.value < static_cast<int32_t>(AIPlayerSubStateType::COUNT))
            std::printf("  %06x  %.*s\n", BattleWatcher::ACTIVITY_COLOURS[activity.value],
                        static_cast<int>(activity.name.size()), activity.name.data());
    return 0;
}

} // namespace

// watch_battles BATTLES PICTURE [options of ./play battle]: with a seed after the other; the last is drawn.
// With --one-weapon each bot has a single second weapon, so that these can be compared. With --people 2 so
// many take part who do what sensible ones would; with --peaceful the first of them runs from everybody.
int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(stderr, "usage: watch_battles BATTLES PICTURE [--one-weapon] [--people N [--peaceful]] "
                             "[options of ./play battle]\n");
        return 2;
    }
    try {
        std::vector<std::string> others(arguments + 3, arguments + count);
        const Options options = TakeOptions(others);
        const BattleCommand command = BattleCommand::Parse(others);
        if (!command.windowOptions.empty())
            throw ArgumentError("nothing is shown: " + command.windowOptions.front());
        return Run(Text::ToInt32(arguments[1]), arguments[2], command, options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
