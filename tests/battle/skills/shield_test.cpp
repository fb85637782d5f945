/*
 * Plays a duel for a while, then has the foe throw a stone at the player's tribe twice, first bare
 * and then behind a shield impact, and compares what is shown. Sounds and camera shakes pass
 * through the show queue to handlers that note them in static variables, which each round clears
 * before it starts.
 */
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obj_range.h"
#include "config/rows/card_id.h"
#include "config/rows/sound_id.h"
#include "config/settings/global_config.h"
#include "core/game_setting.h"
#include "event/async_show_center.h"
#include "event/show_handlers.h"
#include "support/game_data.h"
#include "support/whole_frames.h"

#include <gtest/gtest.h>

#include <set>

namespace client {
namespace {

constexpr int32_t DUEL = 11, BEHIND_SHIELD = 7, STONE_SKILL = 101;

// A blow that it stops is no wound: its clang is heard by whoever hears the event.
TEST(ShieldTest, WhomItCoversNeitherHearsNorFeelsABlow) {
    const GameData data;
    const WholeFrames wholeFrames; // all that is queued shows at once
    GlobalConfig::AddOrUpdate("DEBUG", "IsOpenAI", "False");
    GlobalConfig::InitConfig();
    LocalBattle battle({.CopySceneId = DUEL, .PlayerCount = 2, .Seed = 3, .HasPlayer = true});
    while (battle.TurnCount() < 200)
        battle.RunTurn();
    // With two players the loop ends with the one tribe that is not the player's.
    Obj_Tribe &player = *ObjManager::Instance().MainPlayer(), *foe = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        foe = tribe != &player ? tribe : foe;
    const MyInt3 place(-62000, 0, -18000), right(1000, 0, 0);

    foe->ObjSkillLogic()->InitSkillDataBySkillId(SkillIndex::SI_MAIN_WEAPON, STONE_SKILL, CardId::STONE);

    static std::set<int32_t> sounds; // the handlers outlive this test
    static int32_t shakes = 0;
    // Both handlers capture nothing and reach the statics directly. A set forgets how often a
    // sound played, while shakes are counted one by one.
    HandleShow<Show::PlaySound>([](const Show::PlaySound& play) { sounds.insert(play.SoundId); });
    HandleShow<Show::OpenCameraShake>([](const Show::OpenCameraShake&) { ++shakes; });
    // The bare round must come first, as the shield is given in the second and nothing here takes
    // it away.
    for (const bool isCovered : {false, true}) {
        sounds.clear();
        shakes = 0;
        foe->ObjMovementLogic()->ForceMoveToPos(place);
        player.ObjMovementLogic()->ForceMoveToPos(place + right * 3);
        for (int32_t i = 0; i < 60; ++i)
            battle.RunTurn();
        // Between two people it would miss.
        const MyInt3 aside = player.GetFirstMer()->Position() - player.Position();
        // The stone flies along x, so the foe takes over the first mercenary's offset in z to have
        // that one in its line.
        foe->ObjMovementLogic()->ForceMoveToPos(foe->Position() + MyInt3(0, 0, aside.z));
        battle.RunTurn();
        if (isCovered)
            player.ReceiveImpact(ImpactInfo::Create(BEHIND_SHIELD, nullptr, -1, -1, 0, true), false);
        foe->AimSkillTargetStart(SkillIndex::SI_MAIN_WEAPON, right);
        foe->UseSkill(SkillIndex::SI_MAIN_WEAPON, right);
        // The show queue is updated after each turn, so that what the turn queued reaches the
        // handlers before the checks.
        for (int32_t i = 0; i < 20; ++i) {
            LockstepManager::Instance().RunTurn();
            Singleton<AsyncShowCenter>::GetInstance()->Update();
        }
        // Holds in both rounds and proves that the stone was thrown. Without it, a missing hit
        // could also mean that there was no throw.
        EXPECT_TRUE(sounds.contains(SoundId::STONE_THROW));
        EXPECT_EQ(sounds.contains(SoundId::STONE_HIT), !isCovered);
        EXPECT_EQ(shakes, isCovered ? 0 : 1);
    }
}

} // namespace
} // namespace client
