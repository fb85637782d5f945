#include "app/battle/battle_command.h"

#include "support/game_data.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(BattleCommandTest, AReplayTellsWhetherItWentAsRecorded) {
    GameData data;
    const std::string file = data.Folder() + "/battle";
    const auto run = [](const std::vector<std::string>& arguments) {
        testing::internal::CaptureStdout();
        const bool isAlike = BattleCommand::Parse(arguments).Run();
        const std::string text = testing::internal::GetCapturedStdout();
        const size_t hash = text.find("\nhash ");
        return std::pair(isAlike, text.substr(std::min(hash, text.size())));
    };
    const auto [isDone, hash] = run({"--mode", "coin", "--players", "6", "--seed", "3", "--record", file});
    EXPECT_TRUE(isDone);
    EXPECT_EQ(run({"--replay", file}), std::pair(true, hash + "as recorded\n"));

    std::string record = ReadFile(file);
    record.replace(record.find("seed 3"), 6, "seed 4");
    std::ofstream(file) << record;
    EXPECT_FALSE(run({"--replay", file}).first);
}

} // namespace
} // namespace client
