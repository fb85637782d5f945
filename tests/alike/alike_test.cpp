/*
 * Checks that battles can be repeated exactly: against a kept file, after another battle in the
 * same process, for a client that comes back late, and as seen by different players. The tests
 * drive battles turn by turn, record them in trails and compare these as text, where an empty
 * difference means that both went alike. The fixture brings the game data and collects error lines
 * for each test.
 */
#include "alike/battle_data.h"
#include "alike/battle_trail.h"
#include "alike/commands.h"
#include "alike/peoples_battle.h"
#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "battle/flow/lockstep/lockstep_replay.h"
#include "battle/local_battle.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "event/async_show_center.h"
#include "protocol/battle_messages.h"
#include "support/error_lines.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <set>

namespace client {
namespace {

using ClientBattleCSharpMessage::Msg_LockStepActions;

constexpr uint32_t TURNS = 900, GATHERING = 60, FALL = 450; // the turns in which people meet, and one falls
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
    static BattleTrail FightAsPeople(uint32_t turns) {
        const PeoplesBattle battle;
        Commands commands;
        BattleTrail trail;
        for (uint32_t turnId = 0; turnId < turns; ++turnId) {
            if (turnId == GATHERING)
                battle.Gather();
            // True only in turn 450; every later turn passes false.
            if (turnId >= FALL)
                battle.LetOneReturn(turnId == FALL);
            // Commands go in before the turn runs. The state after turn 0 is recorded as 1, the
            // number of turns done.
            commands.Give(turnId);
            battle.RunTurn();
            trail.Add(turnId + 1);
        }
        return trail;
    }
    static BattleTrail FightToTheEnd(const LocalBattleInfo& info) {
        LocalBattle battle(info);
        BattleTrail trail(BattleTrail::Of::WHOLE_BATTLE);
        // There is no limit on turns here: the loop ends only when the battle does.
        while (!battle.IsOver()) {
            battle.RunTurn();
            trail.Add(battle.TurnCount());
        }
        return trail;
    }

    // Declared first, so it is built before m_Data and outlives it, and is there while the data
    // loads.
    ErrorLines m_Errors;
    GameData m_Data;
};

// All builds compare with the same file: other compilers, other processors, and every change of the code.
TEST_F(AlikeTest, BattlesGoAsTheyWentInEveryOtherBuild) {
    KeptBattles kept = KeptBattles::Read();
    // Any value switches to keeping, even an empty one. Then nothing is compared, and the text
    // that the sections add to `now` is written at the end.
    const bool isKeeping = std::getenv("KEEP_BATTLES") != nullptr;
    std::string now;
    const auto compare = [&](const std::string& heading, const auto& found) {
        now += heading + "\n" + found.Text() + "\n";
        // The heading is the key into the kept file, so renaming one also means keeping the
        // battles again.
        const std::string difference = isKeeping ? "" : found.DifferenceTo(kept.Section(heading));
        EXPECT_TRUE(difference.empty())
            << heading << " isn't what the file says:" << difference
            << "\nIf data or logic were meant to change battles, run: ./test --keep-battles";
    };
    compare("data", BattleData());
    compare("battle of people", FightAsPeople(TURNS));
    for (const LocalBattleInfo& info : {POISON_WITH_TEAMS, COINS})
        compare("battle " + std::to_string(info.CopySceneId), Fight(info, TURNS));
    // Odd ids play with a score of 1500 and even ones with 0: 13 % 2 * 1500 = 1500, 16 % 2 * 1500
    // = 0.
    for (const int32_t id : {11, 12, 13, 14, 15, 16, 17})
        compare("whole battle " + std::to_string(id),
                FightToTheEnd({.CopySceneId = id, .PlayerCount = 10, .Seed = 7, .Score = id % 2 * 1500}));
    if (isKeeping) {
        kept.Keep(now);
        ASSERT_TRUE(kept.Write());
    }
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(AlikeTest, ASecondBattleGoesLikeTheFirst) {
    const BattleTrail first = Fight(COINS, 240);
    // Another battle in between, left after 60 turns: if it changed anything that outlasts it, the
    // second run of COINS could differ from the first.
    Fight(POISON_WITH_TEAMS, 60);
    EXPECT_EQ(Fight(COINS, 240).DifferenceTo(first.Text()), "");
}

// A client whose frames come as fast as the turns.
class Frames : BattleHost {
public:
    void RunUntilTurn(uint32_t turnId) {
        while (LockstepManager::Instance().CurProcessTurnId() < turnId) {
            const uint32_t before = LockstepManager::Instance().CurProcessTurnId();
            m_Now += DeltaTime();
            LockstepManager::Instance().Update();
            Singleton<AsyncShowCenter>::GetInstance()->CleanUp();
            // Each update has to get at least a turn further, or the loop might never end. A
            // failed assertion leaves this method, not the test that called it.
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
        // The block ends this battle before the second is built. The commands outlive it, as their
        // turns are replayed below.
        LocalBattle battle(COINS);
        for (uint32_t turnId = 0; turnId < ALL; ++turnId) {
            commands.Give(turnId);
            battle.RunTurn();
            // Only turns 300 to 359 are recorded, those that the returning client receives one by
            // one.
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
        // For receive(0, 300) this reports 300 turns, the last being 299; for receive(300, 301) it
        // is one turn, 300.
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

// What a client tells the server of who is out and who has won: whom that tells apart plays another battle.
class Reports : BattleHost {
public:
    const std::string& Text() const { return m_Text; }

private:
    void Add(const PlayerCombatData& player, int32_t rank, uint32_t time) {
        m_Text += std::to_string(player.ObjId) + " at place " + std::to_string(rank) + " after " +
                  std::to_string(time) + " ms\n";
    }
    void SendPlayerCombatEliminated(int32_t objId, bool) override {
        // The call brings neither place nor time, so both are looked up in the books by the
        // player's id.
        for (const PlayerCombatData* player : CombatManager::Books().PlayerCombatDataList())
            if (player->ObjId == objId)
                Add(*player, CombatManager::Books().GetSureRank(*player), player->EliminatedTime());
    }
    void SendCombatOver(bool, bool, int32_t) override {
        // Those who are still in at the end get their line here, with the battle's time in place
        // of an elimination time.
        for (const PlayerCombatData* player : CombatManager::Books().GetCoinCombatRankUnelimatedList())
            Add(*player, CombatManager::Books().GetPlayerRank(player->Guid),
                CombatManager::Instance().GetOpenAccmulatorTickTime());
    }

    std::string m_Text;
};

// Each client shows its own player more than the others see of him. The battle is the same.
TEST_F(AlikeTest, WhosePlayerItIsChangesNoBattle) {
    constexpr uint32_t MOST = 7000, AFTERWARDS = 60;
    uint32_t end = MOST; // some time after the victory
    std::string told;
    const auto fight = [&](int32_t ownId, auto command) {
        const Reports reports;
        const PeoplesBattle battle(ownId);
        BattleTrail trail;
        for (uint32_t turnId = 0; turnId < end; ++turnId) {
            if (turnId == GATHERING)
                battle.Gather();
            if (turnId >= FALL)
                battle.LetOneReturn(turnId == FALL);
            command(turnId);
            battle.RunTurn();
            trail.Add(turnId + 1);
            // The first fight sets the end for all: a victory seen in turn 5000 makes it 5060.
            // Later fights find it changed and run just as many turns, so that the trails are
            // equally long.
            if (end == MOST && CombatUtil::IsStatusEnd())
                end = turnId + AFTERWARDS;
        }
        // Copied out because the reports end with this call; the next fight overwrites it.
        told = reports.Text();
        return trail;
    };
    Commands commands;
    std::set<int32_t> fallen, returned;
    const auto giveAndLook = [&](uint32_t turnId) {
        commands.Give(turnId);
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            if (tribe->IsDie())
                fallen.insert(tribe->ObjID());
            else if (fallen.contains(tribe->ObjID()))
                returned.insert(tribe->ObjID());
    };
    // The two are initialised from left to right, so `told` already comes from this fight.
    const std::string onlooker = fight(0, giveAndLook).Text(), toldByOnlooker = told;
    EXPECT_EQ(std::ranges::count(told, '\n'), 10); // each once
    // The comparisons below mean more if the battle had it all: a victory before the limit, at
    // least two fallen and one who returned.
    EXPECT_LT(end, MOST);
    EXPECT_GT(fallen.size(), 1u);
    EXPECT_FALSE(returned.empty());
    for (const int32_t ownId : {1, 2, 3, 4}) {
        // The commands of the first fight are repeated, not chosen anew, so that ownId is what
        // differs between the fights.
        const BattleTrail own = fight(ownId, [&](uint32_t turnId) { commands.Repeat(turnId); });
        EXPECT_EQ(own.DifferenceTo(onlooker), "") << "as tribe " << ownId << " sees it";
        EXPECT_EQ(told, toldByOnlooker) << "as tribe " << ownId << " sees it";
    }
}

} // namespace
} // namespace client
