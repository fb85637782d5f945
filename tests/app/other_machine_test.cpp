// This build's client beside the ordinary build's, which is for another processor.
#ifdef ORDINARY_BUILD

#include "engine/render/image.h"
#include "files/file_helper.h"
#include "support/other_program.h"
#include "support/source_data.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>

namespace client {
namespace {

// Whole clients run as child processes of the test, so nothing but their exit status and the files
// they leave in the folder comes back.
class OtherMachineTest : public testing::Test {
protected:
    OtherMachineTest() {
        // The string must be writable, as mkdtemp puts the real ending in place of the six X's.
        std::string pattern = std::filesystem::temp_directory_path() / "other_machine_XXXXXX";
        m_Folder = mkdtemp(pattern.data());
    }
    ~OtherMachineTest() override { std::filesystem::remove_all(m_Folder); }

    static bool RunThere(std::vector<std::string> options) {
        // Callers give only the options; the program's own path has to stand before them as the
        // first word.
        options.insert(options.begin(), ORDINARY_BUILD "/battle_client");
        return Run(&Become, options);
    }
    static bool RunHere(std::vector<std::string> options) {
        options.insert(options.begin(), FileHelper::Roots().dataPath + "/battle_client");
        return Run(&BecomeOurs, options);
    }

    std::string m_Folder;

private:
    static bool Run(void (*become)(std::vector<std::string>), const std::vector<std::string>& words) {
        const pid_t child = fork();
        if (child == 0)
            become(words);
        int status = 0;
        waitpid(child, &status, 0);
        // The status is zero only after a normal exit with code 0, so an exit code of 1 and a
        // death by signal both count as failure.
        return status == 0;
    }
};

class OtherMachineBattleTest : public OtherMachineTest, public testing::WithParamInterface<const char*> {};

TEST_P(OtherMachineBattleTest, GoesAlike) {
    const std::string record = m_Folder + "/record";
    // Asserted, since without the record the replay would have nothing to follow.
    ASSERT_TRUE(RunThere({"battle", "--mode", GetParam(), "--players", "12", "--record", record}));
    EXPECT_TRUE(RunHere({"battle", "--replay", record}));
}
INSTANTIATE_TEST_SUITE_P(Modes, OtherMachineBattleTest,
                         testing::Values("casual", "poison", "sunshine", "challenge", "coin"),
                         [](const auto& mode) { return std::string(mode.param); });

TEST_F(OtherMachineTest, BattlesLookAlike) {
    const auto shot = [&](auto run, const std::string& file) {
        // Expected and not asserted, because an ASSERT can't stand in a lambda that returns a
        // value.
        EXPECT_TRUE(run({"battle", "--watch", "--touches", "/dev/null", "--turn", "90", "--headless",
                         "--size", "320x180", "--data-dir", m_Folder, "--screenshot", file}));
        return Image::Decode(ReadFile(file), file);
    };
    const Image there = shot(&RunThere, m_Folder + "/there.png"),
                here = shot(&RunHere, m_Folder + "/here.png");
    // The loop below counts by one picture and indexes both, so their sizes must agree first.
    ASSERT_EQ(here.pixels.size(), there.pixels.size());
    constexpr int32_t STEP = 8; // of 256, which nobody sees
    size_t others = 0;
    for (size_t i = 0; i < here.pixels.size(); ++i)
        others += std::abs(here.pixels[i] - there.pixels[i]) > STEP;
    // Of 100 values 9 may be off by more than STEP, and the tenth fails. Empty pictures fail too,
    // as 0 is not below 0.
    EXPECT_LT(others, here.pixels.size() / 10); // what moves may be a moment ahead
}

} // namespace
} // namespace client

#endif
