/*
 * Opens a battle of the chosen kind and hands it to a test once the little map and the scene's
 * tips exist. The constructor merely fills in the choice; SetUp launches, passes the choice on,
 * changes the scene and waits. A derived fixture therefore picks another battle through its
 * constructor arguments.
 */
#pragma once

#include "launched_fixture.h"
#include "picture_screen.h"

#include "app/procedure/game_procedure.h"
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "ui/framework/ui_manager.h"

namespace client {

enum BattleId : int32_t {
    CASUAL = 11,
    MIST = 12,
    MIST_OF_TEAMS = 13,
    SUN = 14,
    WAVES = 15,
    SHELLS = 16,
    SHELLS_OF_TEAMS = 17
};

// A battle that has just opened, with all that a player sees of it.
class BattleHudTest : public LaunchedFixture {
protected:
    explicit BattleHudTest(int32_t battle = MIST, int32_t team = 0, int32_t playerCount = 12)
        : m_Battle{.CopySceneId = battle,
                   .PlayerCount = playerCount,
                   .Seed = 5,
                   .HasPlayer = true,
                   .Team = team} {}

    void SetUp() override {
        constexpr int32_t SCENE = 10;
        // A fatal failure in the base's SetUp would end just that function; the macro ends this
        // one too.
        ASSERT_NO_FATAL_FAILURE(LaunchedFixture::SetUp());
        LocalBattle::Choose(m_Battle);
        GameProcedure::ChangeScene(SCENE);
        ASSERT_TRUE(Until(
            [] { return CombatUtil::IsStatusOpen() && Panel("LittleMapRoot") && Panel("SceneTipRoot"); }));
        Frames(30);
    }
    static Node* Panel(std::string_view name) { return UIManager::Instance()->GetUIObjByPath(name); }
    // Dereferenced unchecked, so there must be a main player.
    static Obj_MainPlayer& Player() { return *ObjManager::Instance().MainPlayer(); }

    LocalBattleInfo m_Battle;
    PictureScreen m_Screen;
};

} // namespace client
