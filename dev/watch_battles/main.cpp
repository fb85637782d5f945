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

int Run(int battles, const char* picture, const BattleCommand& command, bool hasOneWeapon) {
    ClientData::SetRoots({});
    ClientHost host({}, nullptr);
    BundledAssets assets;
    ClientData::Load();
    BattleStatistics statistics;
    LocalBattleInfo info = command.Battle();
    info.HasOneWeapon = hasOneWeapon;
    for (; battles > 0; --battles, ++info.Seed) {
        BattleWatcher battle(info);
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
// With
// --one-weapon each bot has a single second weapon, so that these can be compared. With --planned a player
// takes part, who does what a sensible one would.
int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(
            stderr,
            "usage: watch_battles BATTLES PICTURE [--one-weapon] [--planned] [options of ./play battle]\n");
        return 2;
    }
    try {
        std::vector<std::string> options(arguments + 3, arguments + count);
        const bool hasOneWeapon = std::erase(options, "--one-weapon") > 0;
        std::ranges::replace(options, "--planned", "--play");
        const BattleCommand command = BattleCommand::Parse(options);
        if (!command.windowOptions.empty())
            throw ArgumentError("nothing is shown: " + command.windowOptions.front());
        return Run(Text::ToInt32(arguments[1]), arguments[2], command, hasOneWeapon);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
