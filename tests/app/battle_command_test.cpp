/*
 * Tests the battle command from its words to its output: that a recorded battle can be replayed
 * and compared, and that options which don't go together are refused. Output is captured and
 * compared as text, so the wording of the messages is part of what is tested.
 */
#include "app/battle/battle_command.h"

#include "config/version_config.h"
#include "core/errors.h"
#include "support/game_data.h"

#include <gmock/gmock.h>

namespace client {
namespace {

TEST(BattleCommandTest, AReplayTellsWhetherItWentAsRecorded) {
    GameData data;
    const auto install = [](const std::string& version) {
        FileHelper::WriteFileBytes(FileHelper::StreamingAssetsPath() + "/VersionConfig.vc", version);
        VersionConfig::Init();
    };
    install("1.2.3.4");
    const std::string file = data.Folder() + "/battle";
    // Returns whether the run succeeded and its output from the hash line on. Without such a line
    // the second part is empty, since min keeps substr within the text.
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
    // Only parses and looks at the battle's settings, without running it. The seed of 3 can come
    // only from the record, as no option names it.
    const auto watch = [&] {
        testing::internal::CaptureStderr();
        EXPECT_EQ(BattleCommand::Parse({"--watch", "--replay", file}).Battle().Seed, 3);
        return testing::internal::GetCapturedStderr();
    };
    install("1.2.3.5"); // whose battles are the same
    EXPECT_EQ(watch(), "");
    install("1.2.4.0");
    EXPECT_EQ(watch(), file + " is from version 1.2.3, and this is 1.2.4: battles may go another way\n");

    std::string record = ReadFile(file);
    // The record keeps the result of seed 3 but now asks for seed 4, so the replay ends
    // differently and must report failure.
    record.replace(record.find("seed 3"), 6, "seed 4");
    std::ofstream(file) << record;
    EXPECT_FALSE(run({"--replay", file}).first);
}

TEST(BattleCommandTest, TellsWhatCannotCount) {
    struct Case {
        std::vector<std::string> words;
        const char* message;
    };
    const Case cases[] = {
        {{"--turn", "300"}, "--turn counts only with --watch"},
        {{"--follow", "2"}, "--follow counts only with --watch"},
        {{"--play", "--follow", "2"}, "--follow counts only with --watch"},
        {{"--weapon", "club"}, "--weapon counts only with --play"},
        {{"--watch", "--weapon", "club"}, "--weapon counts only with --play"},
        {{"--watch", "--record", "a"}, "--record counts only without --watch"},
        {{"--demo", "--replay", "a"}, "--replay counts only without --play"},
        {{"--replay", "a", "--seed", "3"}, "--seed counts only without --replay"},
        {{"--wach"}, "there is no option --wach"},
    };
    // No game data exists yet at this point, so these words have to be refused without it. Only
    // the start of a message is compared.
    for (const auto& [words, message] : cases)
        EXPECT_THAT([&] { BattleCommand::Parse(words); },
                    testing::ThrowsMessage<ArgumentError>(testing::StartsWith(message)));
    GameData data;
    testing::internal::CaptureStderr();
    // Too many players are no error: the number is lowered to the places there are, with a note on
    // stderr.
    EXPECT_EQ(BattleCommand::Parse({"--players", "1000"}).Battle().PlayerCount, 32);
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "this battle has places for 32 players, not for 1000\n");
}

} // namespace
} // namespace client
