/*
 * Plays battles against a LateTurns server inside the process and compares what is on the screen
 * with what the battle knows. Commands go out through LockstepSender, GameMoveInput or a button,
 * Pass serves turns and runs frames, and Shown gives the place on the screen while Player gives
 * the one in the battle. Pass also counts how often clips begin, so a test sees whether something
 * was shown at once, twice or not at all.
 */
#include "launched_fixture.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "battle/battle_hash.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obstacle_manager.h"
#include "draw_blow/late_turns.h"
#include "engine/animation/animation_player.h"
#include "hud/controls/game_move_input.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_button.h"

#include <map>

namespace client {
namespace {

constexpr LocalBattleInfo BATTLE{.CopySceneId = 12, .PlayerCount = 12, .Seed = 5, .HasPlayer = true};
constexpr int32_t BATTLE_SCENE = 10;
// Must be greater than the time of any clip that plays, so that a beginning looks like a step back
// in time.
constexpr float NOT_PLAYING = 1000;
constexpr Vector3 AHEAD{1, 0, 0}, ASIDE{0, 0, 1};

// What the player does shows at once, though the server's turns are late.
class ShownAheadTest : public LaunchedFixture {
protected:
    ShownAheadTest() : LaunchedFixture(1.0f / 60) {}

    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(LaunchedFixture::SetUp());
        LocalBattle::Choose(BATTLE);
        GameProcedure::ChangeScene(BATTLE_SCENE);
        ASSERT_TRUE(Until([] { return CombatUtil::IsStatusOpen(); }));
        // Turns before this one ran without the server; the replay in the first test needs to know
        // where that changed.
        m_FirstTurn = LockstepManager::Instance().CurProcessTurnId();
        m_Server.Begin();
        Pass(1);
    }
    static Obj_MainPlayer& Player() { return *ObjManager::Instance().MainPlayer(); }
    static Node& Shown(const Obj& obj) {
        return *ObjBehaviourManager::Instance().GetLogicObjBehaviour(obj.ObjID())->GetNode();
    }

    // Counts how often each clip of the band's first begins.
    void Pass(float seconds, bool isOnLine = true) {
        for (const float end = Clock::Time() + seconds; Clock::Time() < end;) {
            if (isOnLine)
                m_Server.Serve();
            Engine::RunFrame();
            if (Player().IsDie())
                continue;
            const ObjBehaviour* first =
                ObjBehaviourManager::Instance().GetLogicObjBehaviour(Player().GetFirstMer()->ObjID());
            auto* clips = first->Get<ModelComponent>()->ModelTransform()->GetComponent<AnimationPlayer>();
            for (const char* name : {"Aim", "Throw", "Roll", "Run"}) {
                const float time = clips->IsPlaying(name) ? clips->State(name)->m_Time : NOT_PLAYING;
                // A clip begins when its time is less than in the frame before: from 1000 to 0
                // counts, from 0.5 to 0.52 doesn't, and its end, from 0.6 to 1000, doesn't either.
                // A clip unseen so far starts from NOT_PLAYING, and one that starts over counts
                // again.
                if (time < std::exchange(m_ClipTimes.try_emplace(name, NOT_PLAYING).first->second, time))
                    ++m_Begun[name];
            }
        }
    }
    // One line for each field, so that a failed comparison shows which field differs.
    static std::string Hash() {
        BattleHash hash;
        std::string text;
        for (const BattleHash::FieldHash& field : hash.Read())
            text += std::string(field.kind) + "." + std::string(field.field) + " " +
                    std::to_string(field.hash) + "\n";
        return text;
    }

    LateTurns m_Server{0.1f};
    uint32_t m_FirstTurn = 0; // that the server sent
    std::map<std::string, float> m_ClipTimes;
    std::map<std::string, int32_t> m_Begun;
};

TEST_F(ShownAheadTest, TheBattleGoesAlikeAndEachClipPlaysOnce) {
    // The whole map is compared, so a clip that should not have begun, such as Run, fails the test
    // too.
    const std::map<std::string, int32_t> once{{"Aim", 1}, {"Throw", 1}},
        alsoRolled{{"Aim", 1}, {"Throw", 1}, {"Roll", 1}};
    LockstepSender::Aim(SkillIndex::SI_MAIN_WEAPON, ASIDE);
    Pass(0.02f);
    EXPECT_EQ(m_Begun["Aim"], 1) << "it waits for the server";
    Pass(0.6f);
    LockstepSender::UseSkill(SkillIndex::SI_MAIN_WEAPON, ASIDE);
    Pass(0.02f);
    EXPECT_EQ(m_Begun, once);
    // In this time the battle throws as well, which must not start the clip again.
    Pass(1);
    EXPECT_EQ(m_Begun, once);

    LockstepSender::UseSkill(SkillIndex::SI_DODGE, AHEAD);
    Pass(1);
    EXPECT_EQ(m_Begun, alsoRolled);

    // Tapped, so that the battle hasn't heard of the aim when it ends.
    Pass(1);
    LockstepSender::Aim(SkillIndex::SI_MAIN_WEAPON, AHEAD);
    Pass(0.08f);
    LockstepSender::UseSkill(SkillIndex::SI_MAIN_WEAPON, AHEAD);
    Pass(1);
    EXPECT_EQ(m_Begun["Throw"], 2);
    EXPECT_EQ(m_Begun["Aim"], 2);

    const uint32_t turn = LockstepManager::Instance().CurProcessTurnId();
    const std::string shown = Hash();
    GameProcedure::ChangeToLobbyScene();
    ASSERT_TRUE(Until([] { return SceneManager::Instance().IsOnLobbyScene(); }));

    LocalBattle battle(BATTLE);
    // The same battle without a screen: same seed, and each command given to the turn that the
    // server noted for it, before that turn runs. Had showing things ahead changed anything in the
    // battle, the hashes would differ.
    for (uint32_t now = 0; now < turn; ++now) {
        CombatUtil::SetIsNeedOnLine(now >= m_FirstTurn);
        for (const LateTurns::Action& action : m_Server.m_Done) {
            if (action.turn != now)
                continue;
            LockstepCmd command;
            command.type = static_cast<LockstepCmdType>(action.message.CmdType);
            command.objId = action.message.ObjId;
            std::ranges::copy(action.message.CmdParams, command.params.begin());
            LockstepManager::Instance().ReceiveLockstepCmd(command);
        }
        battle.RunTurn();
    }
    EXPECT_EQ(Hash(), shown);
}

// The second tap reaches the battle when the first one has its way already, and is refused.
TEST_F(ShownAheadTest, WhoTapsTwiceOnASlowLineStrikesOnce) {
    m_Server.m_Delay = 0.55f;
    // Only the weapon is aimed first. Both wait 0.05 seconds, so with a pause of 0.4 the second
    // use follows the first after about 0.45, still less than the delay of 0.55.
    const auto tap = [&](SkillIndex skill, Vector3 way) {
        if (skill == SkillIndex::SI_MAIN_WEAPON)
            LockstepSender::Aim(skill, way);
        Pass(0.05f);
        LockstepSender::UseSkill(skill, way);
    };
    for (const float pause : {0.0f, 0.03f, 0.4f}) {
        m_Begun.clear();
        for (const SkillIndex skill : {SkillIndex::SI_MAIN_WEAPON, SkillIndex::SI_DODGE}) {
            const Vector3 start = Player().ShowPos();
            tap(skill, AHEAD);
            Pass(pause);
            tap(skill, ASIDE);
            Pass(0.4f);
            // AHEAD has no z and ASIDE nothing else, so a way along z would come from the second
            // tap.
            EXPECT_LT(std::abs(Shown(Player()).Position().z - start.z), 0.1f) << "it goes the second way";
            Pass(4);
        }
        EXPECT_EQ(m_Begun, (std::map<std::string, int32_t>{{"Aim", 1}, {"Throw", 1}, {"Roll", 1}})) << pause;
    }
}

TEST_F(ShownAheadTest, TheCampsButtonShowsWhatHeAskedForUntilTheBattleHasHeardIt) {
    m_Server.m_Delay = 0.4f; // each way
    const Node& buttons = *UIManager::Instance()->GetUIObjByPath("SkillBarRoot")->Find("CampBtn");
    for (const bool isCamping : {true, false, true}) {
        buttons.Find(isCamping ? "Start" : "End")->GetComponent<UIButton>()->m_OnClick();
        // Three seconds cover the way there and back, 0.8 seconds, so the button may neither lag
        // nor flicker when the battle's answer comes.
        for (int32_t i = 0; i < 30; ++i) {
            Pass(0.1f);
            ASSERT_EQ(buttons.Find("End")->IsActive(), isCamping) << i;
        }
        EXPECT_EQ(Player().IsOnCampsite(), isCamping);
    }
    // This comes from the battle and not from a button, so the last wish mustn't hold the button
    // any longer.
    Player().EndCampsite(false, true); // somebody has struck him
    Pass(0.2f);
    EXPECT_TRUE(buttons.Find("Start")->IsActive());
}

TEST_F(ShownAheadTest, TheBandSetsOutAtOnceAndNeverStepsBack) {
    const Vector3 start = Player().ShowPos();
    const auto way = [&] { return Distance(Shown(Player()).Position(), start); };
    LockstepSender::Aim(SkillIndex::SI_MAIN_WEAPON, ASIDE);
    GameMoveInput::Instance().SetInputValue(0, 1);
    Pass(0.15f);
    // The battle hasn't heard of it yet, so whatever way is shown is ahead of it.
    EXPECT_EQ(Player().ShowPos(), start);
    EXPECT_GT(way(), 0.1f);
    EXPECT_EQ(m_Begun["Run"], 1) << "it glides";
    float last = 0;
    for (int32_t frame = 0; frame < 90; ++frame) {
        Pass(0.01f);
        // Each pass is a single frame. The finger lets go after frame 60, about a second, and the
        // late turns that still move the band mustn't pull the picture back.
        EXPECT_GE(way(), last - 0.001f) << frame;
        last = way();
        if (frame == 60)
            GameMoveInput::Instance().SetInputValue(0, 0);
    }
    Pass(1);
    EXPECT_GT(way(), 1);
    EXPECT_LT(Distance(Shown(Player()).Position(), Player().ShowPos()), 0.01f);
    EXPECT_EQ(m_Begun["Run"], 1);
}

TEST_F(ShownAheadTest, WaitsForALateTurn) {
    const auto roll = [] { LockstepSender::UseSkill(SkillIndex::SI_DODGE, AHEAD); };
    const auto strike = [] { LockstepSender::UseSkill(SkillIndex::SI_MAIN_WEAPON, AHEAD); };
    LockstepSender::Aim(SkillIndex::SI_MAIN_WEAPON, AHEAD);
    Pass(1);
    // The plus turns each lambda into a plain function pointer, so that both fit into one list.
    for (void (*command)() : {+strike, +roll}) {
        const Vector3 start = Player().ShowPos();
        command();
        Pass(0.1f);
        // For 0.3 seconds no turn is served at all. The picture may wait, but once turns come
        // again it must go on from where it is.
        Pass(0.3f, false);
        float last = 0;
        for (int32_t frame = 0; frame < 90; ++frame) {
            Pass(0.01f);
            const float way = Distance(Shown(Player()).Position(), start);
            EXPECT_GE(way, last - 0.001f) << frame;
            last = way;
        }
        Pass(1);
    }
    EXPECT_EQ(m_Begun, (std::map<std::string, int32_t>{{"Aim", 1}, {"Throw", 1}, {"Roll", 1}}));
}

TEST_F(ShownAheadTest, NothingBeginsThatIsCoolingDown) {
    for (const SkillIndex skill : {SkillIndex::SI_DODGE, SkillIndex::SI_MAIN_WEAPON}) {
        LockstepSender::Aim(skill, AHEAD);
        Pass(0.5f);
        LockstepSender::UseSkill(skill, AHEAD);
        Pass(0.5f);
        // Makes sure that the battle has used the skill and now refuses it, without which the rest
        // would show nothing.
        ASSERT_FALSE(Player().CheckCanActivateSkill(skill, false));
        const auto begun = m_Begun;
        LockstepSender::UseSkill(skill, AHEAD);
        Pass(0.2f);
        EXPECT_EQ(m_Begun, begun);
        Pass(3);
    }
}

TEST_F(ShownAheadTest, NothingRunsIntoWalls) {
    const NavMesh& mesh = ObstacleManager::Instance().Mesh();
    const Vector3 far = Player().ShowPos() + AHEAD * 200;
    NavHit wall;
    ASSERT_TRUE(mesh.Linecast(Player().Position(), MyInt3(far), -1, wall));
    // The band stands 1.5 before the wall, so that a roll ahead soon meets it.
    Player().ObjMovementLogic()->ForceMoveToPos(wall.point - MyInt3(AHEAD * 1.5f));
    Pass(1);
    const auto expectFree = [&] {
        for (int32_t frame = 0; frame < 60; ++frame) {
            Pass(0.01f);
            NavHit hit;
            // A hit would mean that a wall lies between the battle's place and the shown one.
            EXPECT_FALSE(mesh.Linecast(Player().Position(), MyInt3(Shown(Player()).Position()), -1, hit))
                << frame;
        }
    };
    LockstepSender::UseSkill(SkillIndex::SI_DODGE, AHEAD);
    expectFree();
    Pass(1);
    GameMoveInput::Instance().SetInputValue(0, 1);
    expectFree();
}

TEST_F(ShownAheadTest, DeathEndsIt) {
    GameMoveInput::Instance().SetInputValue(0, 1);
    LockstepSender::Aim(SkillIndex::SI_MAIN_WEAPON, ASIDE);
    Pass(0.15f);
    EXPECT_GT(Distance(Shown(Player()).Position(), Player().ShowPos()), 0.1f);
    // Kills in the battle directly, with no command in between; one frame later the picture has to
    // be back where the battle has him.
    Player().KillSelf();
    for (int32_t frame = 0; frame < 30; ++frame) {
        Pass(0.01f);
        EXPECT_LT(Distance(Shown(Player()).Position(), Player().ShowPos()), 0.01f) << frame;
    }
}

TEST_F(ShownAheadTest, WhatTheBattleNeverDoesIsTakenBack) {
    // Each case has a begin that keeps the battle from doing the skill, and an end that undoes it
    // for the next round.
    const struct {
        const char* reason;
        void (*begin)(LateTurns&);
        void (*end)(LateTurns&);
    } cases[] = {
        {"stunned meanwhile",
         [](LateTurns&) {
             Player().DisableMove(MoveCtrlType::TYPE_IMAPCT);
             Player().DisableUseSkill();
         },
         [](LateTurns&) {
             Player().EnableMove(MoveCtrlType::TYPE_IMAPCT);
             Player().EnableUseSkill();
         }},
        {"lost on the way", [](LateTurns& server) { server.m_IsDeaf = true; },
         [](LateTurns& server) { server.m_IsDeaf = false; }},
    };
    for (const auto& each : cases) {
        for (const SkillIndex skill : {SkillIndex::SI_DODGE, SkillIndex::SI_MAIN_WEAPON}) {
            SCOPED_TRACE(each.reason);
            // Deafness has to begin before the commands are sent, whereas the stun strikes 0.1
            // seconds after them. The case is recognized by its function.
            m_Server.m_IsDeaf = each.begin == cases[1].begin;
            const Vector3 place = Player().ShowPos();
            m_Begun.clear();
            LockstepSender::Aim(skill, AHEAD);
            LockstepSender::UseSkill(skill, AHEAD);
            Pass(0.1f);
            EXPECT_FALSE(m_Begun.empty());
            each.begin(m_Server);
            Pass(4);
            EXPECT_EQ(Player().ShowPos(), place);
            EXPECT_LT(Distance(Shown(Player()).Position(), place), 0.1f);
            for (const auto& [clip, time] : m_ClipTimes)
                EXPECT_EQ(time, NOT_PLAYING) << clip;
            each.end(m_Server);
            Pass(1);
        }
    }
}

} // namespace
} // namespace client
