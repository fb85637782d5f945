/*
 * Types debug commands into a console while a real local battle is running and checks both the
 * reply and what became of the battle. The constructor plays turns until the player exists and may
 * act, and Run executes a line and plays on for a second. The second test marks the battle as
 * online, where the same commands must be refused. Scene and online flag are global, so they are
 * put back afterwards.
 */
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/running_scene.h"
#include "core/clock.h"
#include "support/error_lines.h"
#include "support/game_data.h"
#include "tools/debug_console.h"
#include "tools/debug_switches.h"

#include <gmock/gmock.h>

namespace client {
namespace {

// The game's own battle, with a player who does nothing.
class ConsoleInBattleTest : public testing::Test {
protected:
    ConsoleInBattleTest() {
        // The player appears only in the course of the battle, so the tests can use Player()
        // without asking for null.
        while (!CombatUtil::IsCanOperate() || !Player())
            m_Battle.RunTurn();
    }
    ~ConsoleInBattleTest() override { RunningScene::Current() = {}; }

    static Obj_MainPlayer* Player() { return ObjManager::Instance().MainPlayer(); }
    static size_t Count(ObjType type) { return ObjManager::Instance().GetObjDicByType(type)->Size(); }

    // The command's reply, with what follows from it a second later.
    std::string Run(const std::string& line) {
        m_Console.Clear();
        m_Console.Execute(line);
        // The reply is taken before the turns, so that nothing said during them can be mistaken
        // for it.
        const std::string reply = m_Console.Messages().back().text;
        for (int32_t turn = 0; turn < 15; ++turn)
            m_Battle.RunTurn();
        // A command that replies well but breaks something in the following turns fails here, with
        // its line named.
        EXPECT_EQ(m_Errors.Take(), "") << line;
        return reply;
    }

    GameData m_Data;
    // The fixed seed makes the battle run alike each time.
    LocalBattle m_Battle{{.CopySceneId = 11, .PlayerCount = 5, .Seed = 7, .HasPlayer = true}};
    ErrorLines m_Errors;
    DebugConsole m_Console;
};

TEST_F(ConsoleInBattleTest, CommandsDoWhatTheySay) {
    EXPECT_THAT(Run("states"), testing::HasSubstr("Player " + std::to_string(Player()->ObjID())));
    EXPECT_THAT(Run("showentityinfo"), testing::StartsWith("MercenaryCount = "));
    EXPECT_EQ(Run("+buff 3"), "Add Buff");
    EXPECT_EQ(Run("-buff 3"), "Remove Buff");
    // The battle may have given the player some already, so only the difference of 2 is checked.
    const int32_t meat = Player()->GetSceneItemResNumById(1);
    EXPECT_EQ(Run("asi 1 2"), "Add Scene Item 1 count 2");
    EXPECT_EQ(Player()->GetSceneItemResNumById(1), meat + 2);
    EXPECT_EQ(Run("cw 1"), "Create weapon");

    // Killing stands last, as the commands above work on a living player. Afterwards each entry of
    // the combat data must show at least one death.
    EXPECT_EQ(Run("killme"), "Kill Self");
    EXPECT_TRUE(Player()->IsDie());
    EXPECT_EQ(Run("killother"), "Kill Other Players");
    for (const PlayerCombatData* data :
         CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList())
        EXPECT_EQ(data->DieTimes > 0, true) << data->ObjId;
}

// The battle stands in the table of online ones, as all that have bots to practise with.
TEST_F(ConsoleInBattleTest, OnlyABattleThatOthersComputeTooIsLeftAsItIs) {
    RunningScene::Current() = {10, 11};
    // The scene alone doesn't forbid the command; only the flag set next does.
    EXPECT_EQ(Run("+buff 3"), "Add Buff");
    CombatUtil::SetIsNeedOnLine(true);
    EXPECT_EQ(Run("+buff 3"), DebugConsole::ONLINE);
    Node* page = Node::Create("Page");
    auto* helper = page->AddComponent<DebugHelper>();
    m_Console.Clear();
    // The button answers through the shared console, not through m_Console, and the time scale
    // must stay at 1.
    helper->Press("TimeScale:Off");
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_EQ(DebugConsole::Instance().Messages().back().text, DebugConsole::ONLINE);
    page->DestroyNow();
    // The flag would outlive this test and make later ones refuse their commands.
    CombatUtil::SetIsNeedOnLine(false);
}

} // namespace
} // namespace client
