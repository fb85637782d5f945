#include "steered_fixture.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "app/touches/battle_thumbs.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "engine/input/input.h"

namespace client {
namespace {

constexpr int32_t MIST = 12, BATTLE_SCENE = 10, TRIBES = 24;

class WonBattleTest : public SteeredFixture {
protected:
    // The place that two thumbs reach.
    static int32_t Play(int32_t seed) {
        LocalBattle::Choose({.CopySceneId = MIST, .PlayerCount = TRIBES, .Seed = seed, .HasPlayer = true});
        GameProcedure::ChangeScene(BATTLE_SCENE);
        EXPECT_TRUE(Until([] { return CombatUtil::IsStatusOpen(); }));
        const uint64_t player = ObjManager::Instance().MainPlayer()->Guid();
        BattleThumbs thumbs;
        constexpr int32_t LONGEST = 30 * 60 * 10; // frames
        for (int32_t i = 0; i < LONGEST && !CombatUtil::IsStatusEnd(); ++i) {
            thumbs.Play(Clock::Time());
            Frames(1);
        }
        EXPECT_TRUE(CombatUtil::IsStatusEnd());
        const int32_t rank = CombatManager::Instance().PlayerCombatDataContainer().GetPlayerRank(player);
        Input::Release();
        GameProcedure::ChangeToLobbyScene();
        EXPECT_TRUE(Until([] { return SceneManager::Instance().IsOnLobbyScene(); }));
        return rank;
    }
};

// Who plays well wins three of four battles, so one of a few must be won whatever the tables say
// today.
TEST_F(WonBattleTest, TwoThumbsWinAgainstAllOthers) {
    constexpr int32_t TRIES = 6;
    int32_t best = TRIBES;
    for (int32_t seed = 1; seed <= TRIES && best > 1; ++seed)
        best = std::min(best, Play(seed));
    EXPECT_EQ(best, 1);
}

} // namespace
} // namespace client
