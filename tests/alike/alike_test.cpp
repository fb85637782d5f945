#include "alike/battle_trail.h"
#include "battle/battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "battle/flow/lockstep/lockstep_replay.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "event/async_show_center.h"
#include "protocol/battle_messages.h"
#include "support/error_lines.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace client {
namespace {

using ClientBattleCSharpMessage::Msg_LockStepActions;

constexpr uint32_t TURNS = 900;
// One against masters, one against newcomers' rivals.
constexpr LocalBattleInfo POISON_WITH_TEAMS{.CopySceneId = 13, .PlayerCount = 20, .Seed = 7, .Score = 1500};
constexpr LocalBattleInfo COINS{.CopySceneId = 16, .PlayerCount = 20, .Seed = 7};

class AlikeTest : public testing::Test {
protected:
    static BattleTrail Fight(const LocalBattleInfo& info, uint32_t turns) {
        LocalBattle battle(info);
        BattleTrail trail;
        while (battle.TurnCount() < turns) {
            battle.RunTurn();
            trail.Add(battle.TurnCount());
        }
        return trail;
    }

    ErrorLines m_Errors;
    GameData m_Data;
};

// All builds compare with the same file: other compilers, other processors, and every change of the code.
TEST_F(AlikeTest, BattlesGoAsTheyWentInEveryOtherBuild) {
    const std::filesystem::path file = SourceData().parent_path() / "tests/alike/battles.golden";
    const std::string golden = ReadFile(file);
    std::string now;
    for (const LocalBattleInfo& info : {POISON_WITH_TEAMS, COINS}) {
        const BattleTrail trail = Fight(info, TURNS);
        const std::string heading = "battle " + std::to_string(info.CopySceneId) + "\n";
        now += heading + trail.Text() + "\n";
        if (std::getenv("KEEP_BATTLES"))
            continue;
        const size_t start = golden.find(heading) + heading.size();
        const std::string difference =
            trail.DifferenceTo(golden.substr(start, golden.find("\n\n", start) + 1 - start));
        EXPECT_TRUE(difference.empty())
            << heading << "went another way than the file says:" << difference
            << "\nIf data or logic were meant to change battles, run: ./test --keep-battles";
    }
    if (std::getenv("KEEP_BATTLES")) {
        ASSERT_TRUE(std::ofstream(file) << now);
    }
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(AlikeTest, ASecondBattleGoesLikeTheFirst) {
    const BattleTrail first = Fight(COINS, 240);
    Fight(POISON_WITH_TEAMS, 60);
    EXPECT_EQ(Fight(COINS, 240).DifferenceTo(first.Text()), "");
}

// What the players of a battle ask of their tribes, turn by turn, as the server keeps it.
class Commands {
public:
    // Some, and into the battle that runs.
    void Give(uint32_t turnId) {
        Msg_LockStepActions& turn = m_Turns.emplace_back();
        turn.Id = turnId;
        for (const auto& [objId, tribe] : *ObjManager::Instance().GetObjDicByType(ObjType::OBJ_TRIBE)) {
            const uint32_t step = turnId + static_cast<uint32_t>(objId) * 7;
            if (step % 20 == 0)
                Add(turn, objId, LockstepCmdType::MOVE_START, {static_cast<int32_t>(step * 37 % 6284)});
            else if (step % 20 == 10)
                Add(turn, objId, LockstepCmdType::SKILL_ACTIVATE,
                    {0, static_cast<int32_t>(step * 371 % 62832)});
        }
    }
    const std::vector<Msg_LockStepActions>& Turns() const { return m_Turns; }

private:
    static void Add(Msg_LockStepActions& turn, int32_t objId, LockstepCmdType type,
                    std::array<int32_t, 5> params) {
        auto& action = turn.Actions.emplace_back();
        action.ObjId = objId;
        action.CmdType = static_cast<int32_t>(type);
        action.CmdParams.assign(params.begin(), params.end());
        LockstepManager::Instance().ReceiveLockstepCmd(LockstepCmd{type, turn.Id, objId, params});
    }

    std::vector<Msg_LockStepActions> m_Turns;
};

// A client whose frames come as fast as the turns.
class Frames : BattleHost {
public:
    void RunUntilTurn(uint32_t turnId) {
        while (LockstepManager::Instance().CurProcessTurnId() < turnId) {
            const uint32_t before = LockstepManager::Instance().CurProcessTurnId();
            m_Now += DeltaTime();
            LockstepManager::Instance().Update();
            Singleton<AsyncShowCenter>::GetInstance()->CleanUp();
            ASSERT_GT(LockstepManager::Instance().CurProcessTurnId(), before);
        }
    }

private:
    float DeltaTime() const override { return LockstepManager::c_FrameDelta * 0.001f; }
    float RealtimeSinceStartup() const override { return m_Now; }

    float m_Now = 0;
};

TEST_F(AlikeTest, WhoComesBackCatchesUpAndGoesOnLikeTheOthers) {
    constexpr uint32_t MISSED = 300, ALL = 360;
    Commands commands;
    BattleTrail stayed, returned;
    {
        LocalBattle battle(COINS);
        for (uint32_t turnId = 0; turnId < ALL; ++turnId) {
            commands.Give(turnId);
            battle.RunTurn();
            if (turnId >= MISSED)
                stayed.Add(turnId);
        }
    }
    Frames frames;
    LocalBattle battle(COINS);
    CombatUtil::SetIsNeedOnLine(true);
    LockstepReconnector& reconnector = *Singleton<LockstepReconnector>::GetInstance();
    reconnector.SetReconnecting(true);
    const auto receive = [&](uint32_t first, uint32_t end) {
        LockstepReplay& replay = *Singleton<LockstepReplay>::GetInstance();
        replay.ReceiveReplayMsg({commands.Turns().begin() + first, commands.Turns().begin() + end});
        replay.LoadReplayInfo();
        reconnector.OnTurnsReceived(0, end - first, end - 1);
        frames.RunUntilTurn(end);
    };
    receive(0, MISSED);
    EXPECT_FALSE(reconnector.Reconnecting());
    for (uint32_t turnId = MISSED; turnId < ALL; ++turnId) {
        receive(turnId, turnId + 1);
        returned.Add(turnId);
    }
    EXPECT_EQ(returned.DifferenceTo(stayed.Text()), "");
}

} // namespace
} // namespace client
