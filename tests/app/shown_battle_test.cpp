/*
 * Checks that the picture of a battle is complete and leaves the battle alone. A shown battle is
 * chosen, entered by a change of scene and awaited with Until, and then the test goes back to the
 * lobby. Comparing hashes after the same number of turns tells whether drawing a battle changed
 * it. The last test needs no battle and only asks which actions have something that shows them.
 */
#include "launched_fixture.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "app/touches/battle_thumbs.h"
#include "battle/battle_hash.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/world/obj_range.h"
#include "event/show_action_processer.h"
#include "hud/controls/move_joy_stick_bar_item.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {
namespace {

using testing::HasSubstr;
using testing::Not;

constexpr LocalBattleInfo BATTLE{12, 16, 5};
constexpr int32_t BATTLE_SCENE = 10;
constexpr uint32_t TURNS = 900; // by then some have fallen, and others got what showed them

class ShownBattleTest : public LaunchedFixture {
protected:
    // Names each field beside its hash, so that a failure tells where two battles parted.
    static std::string Hash() {
        BattleHash hash;
        std::string text;
        for (const BattleHash::FieldHash& field : hash.Read())
            text += std::string(field.kind) + "." + std::string(field.field) + " " +
                    std::to_string(field.hash) + "\n";
        return text;
    }
};

TEST_F(ShownBattleTest, ABattleGoesAlikeWhetherItIsShownOrNot) {
    LocalBattle::Choose(BATTLE);
    GameProcedure::ChangeScene(BATTLE_SCENE);
    // It has to be this very turn, since a hash taken one turn later could not be compared.
    ASSERT_TRUE(Until([] { return LockstepManager::Instance().CurProcessTurnId() == TURNS; }));
    const std::string shown = Hash();
    EXPECT_THAT(m_Errors.Take(), Not(HasSubstr("NewObject"))); // every model is there
    for (const Obj_Mercenary* mercenary : ObjRange<Obj_Mercenary>()) {
        const ObjBehaviour* seen = ObjBehaviourManager::Instance().GetLogicObjBehaviour(mercenary->ObjID());
        const Node* model = seen ? seen->Get<ModelComponent>()->ModelTransform() : nullptr;
        // The model must hang directly below the node of its own companion's visual; a visual
        // without one, or none at all, fails too.
        EXPECT_TRUE(model && model->Parent() == seen->GetNode()) << mercenary->ObjID();
    }
    // The two battles use the same managers, so the shown one has to be over before the other is
    // made.
    GameProcedure::ChangeToLobbyScene();
    ASSERT_TRUE(Until([] { return SceneManager::Instance().IsOnLobbyScene(); }));

    LocalBattle battle(BATTLE);
    while (LockstepManager::Instance().CurProcessTurnId() < TURNS)
        battle.RunTurn();
    EXPECT_EQ(Hash(), shown);
}

TEST_F(ShownBattleTest, TeamsAreShownBeforeTheyFightForShells) {
    constexpr int32_t SHELLS = 17, PLAYERS = 15; // three teams: the list has an odd last row
    // Looked up anew each time, since there may be no panel before it opens or after it closes.
    const auto panel = [] { return UIManager::Instance()->GetUIObjByPath("ShowPlayerRankRoot"); };
    const auto rows = [&] {
        const std::vector<Node*>& all = panel()->Find("Content/Teams")->Children();
        // Rows may be there but hidden, so only the active ones count: one for each of the three
        // teams.
        return std::ranges::count_if(all, [](const Node* row) { return row->IsActive(); });
    };
    LocalBattle::Choose({.CopySceneId = SHELLS, .PlayerCount = PLAYERS, .Seed = 1, .HasPlayer = true});
    GameProcedure::ChangeScene(BATTLE_SCENE);
    ASSERT_TRUE(Until([&] { return panel() && panel()->IsActive() && rows() == 3; }));
    // Asks what a finger would touch at the middle of the ring, so a panel that covers the stick
    // fails the test.
    const Node* stick = UITouchCamera::NodeAt(BattleThumbs::CentreOf("MoveJoyStickRoot/Window/Stick/Ring"));
    EXPECT_TRUE(stick && stick->GetComponent<MoveJoyStickBarItem>()) << "who holds it runs at once";
    // The marker ends on the strongest, whose people come.
    ASSERT_TRUE(Until([&] { return !panel()->Find("Stage/People/Second")->Children().empty(); }));
    EXPECT_FALSE(CombatUtil::IsStatusOpen());
    ASSERT_TRUE(Until([&] { return !panel() || !panel()->IsActive(); }));
    ASSERT_TRUE(Until([] { return CombatUtil::IsStatusOpen(); }));
    GameProcedure::ChangeToLobbyScene();
    ASSERT_TRUE(Until([] { return SceneManager::Instance().IsOnLobbyScene(); }));
}

TEST_F(ShownBattleTest, EveryKindOfShowActionIsShown) {
    // Events go their own way, and nothing follows from the last two.
    const std::set<ShowActionType> others{ShowActionType::UI_EVENT_C2C, ShowActionType::UI_EVENT_C2L,
                                          ShowActionType::OBJ_SHOW_BEGIN,
                                          ShowActionType::OBJ_SET_EFFECTVISIBLE};
    std::string missing;
    // The loop ends with VOICE_MUTE_MEMBER, so a kind added after it would go unnoticed until this
    // bound moves.
    for (int32_t kind = 0; kind <= static_cast<int32_t>(ShowActionType::VOICE_MUTE_MEMBER); ++kind) {
        const auto type = static_cast<ShowActionType>(kind);
        if (!others.contains(type) && !Singleton<ShowActionProcesser>::GetInstance()->IsShown(type))
            missing += std::to_string(kind) + " ";
    }
    EXPECT_EQ(missing, "");
}

} // namespace
} // namespace client
