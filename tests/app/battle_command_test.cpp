#include "app/battle/battle_command.h"

#include "core/errors.h"
#include "support/game_data.h"

#include <gmock/gmock.h>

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

TEST(BattleCommandTest, TellsWhatCannotCount) {
    for (auto [words, message] : std::initializer_list<std::pair<std::vector<std::string>, const char*>>{
             {{"--turn", "300"}, "--turn counts only with --watch, --play or --demo"},
             {{"--follow", "2"}, "--follow counts only with --watch"},
             {{"--play", "--follow", "2"}, "--follow counts only with --watch"},
             {{"--wach"}, "there is no option --wach"},
         })
        EXPECT_THAT([&] { BattleCommand::Parse(words); },
                    testing::ThrowsMessage<ArgumentError>(testing::StrEq(message)));
    GameData data;
    testing::internal::CaptureStderr();
    EXPECT_EQ(BattleCommand::Parse({"--players", "1000"}).Battle().PlayerCount, 32);
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "this battle has places for 32 players, not for 1000\n");
}

} // namespace
} // namespace client
