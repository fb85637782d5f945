#include "alike/battle_data.h"
#include "alike/battle_trail.h"
#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "battle/flow/lockstep/lockstep_replay.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "config/rows/card_id.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "event/async_show_center.h"
#include "protocol/battle_messages.h"
#include "protocol/common_messages.h"
#include "support/error_lines.h"
#include "support/game_data.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <numbers>
#include <set>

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
    static BattleTrail FightToTheEnd(const LocalBattleInfo& info) {
        LocalBattle battle(info);
        BattleTrail trail(BattleTrail::Of::WHOLE_BATTLE);
        while (!battle.IsOver()) {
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
    KeptBattles kept = KeptBattles::Read();
    const bool isKeeping = std::getenv("KEEP_BATTLES") != nullptr;
    std::string now;
    const auto compare = [&](const std::string& heading, const auto& found) {
        now += heading + "\n" + found.Text() + "\n";
        const std::string difference = isKeeping ? "" : found.DifferenceTo(kept.Section(heading));
        EXPECT_TRUE(difference.empty())
            << heading << " isn't what the file says:" << difference
            << "\nIf data or logic were meant to change battles, run: ./test --keep-battles";
    };
    compare("data", BattleData());
    for (const LocalBattleInfo& info : {POISON_WITH_TEAMS, COINS})
        compare("battle " + std::to_string(info.CopySceneId), Fight(info, TURNS));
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
    Fight(POISON_WITH_TEAMS, 60);
    EXPECT_EQ(Fight(COINS, 240).DifferenceTo(first.Text()), "");
}

// What the players of a battle ask of their tribes, turn by turn, as the server keeps it: to go for the
// nearest foe, to strike him, and to come back.
class Commands {
public:
    // What they ask now, and into the battle that runs.
    void Give(uint32_t turnId) {
        m_Turns.push_back({{}, turnId, {}});
        for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            const uint32_t step = (turnId + static_cast<uint32_t>(tribe->ObjID()) * 7) % 20;
            const double angle = AngleToNearest(*tribe);
            const auto aim = static_cast<int32_t>(angle * 10000);
            if (step == 0 && tribe->IsGhost())
                Add(tribe->ObjID(), LockstepCmdType::REVIVE, {});
            else if (step == 0)
                Add(tribe->ObjID(), LockstepCmdType::MOVE_START,
                    {static_cast<int32_t>(std::fmod(angle + std::numbers::pi, 2 * std::numbers::pi) * 1000)});
            else if (step == 10)
                Add(tribe->ObjID(), LockstepCmdType::SKILL_AIM_START, {0, aim});
            else if (step == 12)
                Add(tribe->ObjID(), LockstepCmdType::SKILL_ACTIVATE, {0, aim});
        }
        Repeat(turnId);
    }
    // What they asked then.
    void Repeat(uint32_t turnId) const {
        for (const auto& action : m_Turns[turnId].Actions) {
            LockstepCmd command{static_cast<LockstepCmdType>(action.CmdType), turnId, action.ObjId, {}};
            std::ranges::copy(action.CmdParams, command.params.begin());
            LockstepManager::Instance().ReceiveLockstepCmd(command);
        }
    }
    const std::vector<Msg_LockStepActions>& Turns() const { return m_Turns; }

private:
    static double AngleToNearest(const Obj_Tribe& tribe) {
        const Obj_Tribe* nearest = nullptr;
        const auto distance = [&](const Obj_Tribe& other) {
            return Utils::GetHorizontalDistance(tribe.Position(), other.Position());
        };
        for (const Obj_Tribe* other : ObjRange<Obj_Tribe>())
            if (other != &tribe && !other->IsDie() && (!nearest || distance(*other) < distance(*nearest)))
                nearest = other;
        if (!nearest)
            return 0;
        const MyInt3 way = nearest->Position() - tribe.Position();
        const double angle = std::atan2(way.z, way.x);
        return angle < 0 ? angle + 2 * std::numbers::pi : angle;
    }
    void Add(int32_t objId, LockstepCmdType type, std::vector<int32_t> params) {
        params.resize(5);
        m_Turns.back().Actions.push_back({{}, objId, static_cast<int32_t>(type), std::move(params)});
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

// A battle of ten people without teams, as the client of one of them computes it; 0 for an onlooker's.
class OnlineBattle {
public:
    explicit OnlineBattle(int32_t ownId) {
        constexpr int32_t SUN = 14, PEOPLE = 10;
        ClientBattleCSharpMessage::Msg_Battle2Client_RequestBattleInfoResult info;
        info.PlayerId = ownId;
        info.BattleId = SUN;
        for (int32_t id = 1; id <= PEOPLE; ++id) {
            CommonMessage::Msg_User& user = info.Users.emplace_back();
            user.UserId = id;
            user.Guid = 1000 + static_cast<uint64_t>(id);
            user.SkinId = 1;
            user.TeamType = id - 1;
            user.RollId = user.CampId = user.TauntId = -1;
            user.RankScore = {1};
            user.TalentInfo = {{{}, CardId::STONE, 0}};
        }
        LockstepManager::Instance().Init();
        Singleton<LuaManager>::GetInstance()->StartBattle();
        Singleton<SeedRandom>::GetInstance()->SetSeed(7);
        CombatManager::Instance().InitChooseDataByMsg(info);
        LockstepManager::Instance().PreStartLockstep();
        LockstepManager::Instance().StartLockstep();
    }
    ~OnlineBattle() {
        LockstepManager::Instance().StopLockstep();
        LockstepManager::Instance().Release();
    }

    // Nobody has to look for the others.
    static void Gather() {
        MyInt3 place = ObjManager::Instance().Find<Obj_Tribe>(1)->Position();
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
            tribe->SetPosition(place);
            place.x += 4000;
        }
    }
    // However the fights go, one falls and comes back from the sun.
    static void LetOneReturn(bool isFalling) {
        Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(2);
        if (isFalling)
            tribe->KillSelf();
        if (tribe->IsGhost())
            tribe->SetPosition(CombatUtil::GetSunshineAreaCenterPosition());
    }
    static void RunTurn() {
        LockstepManager::Instance().RunTurn();
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp();
    }
};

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
        for (const PlayerCombatData* player : CombatManager::Books().PlayerCombatDataList())
            if (player->ObjId == objId)
                Add(*player, CombatManager::Books().GetSureRank(*player), player->EliminatedTime());
    }
    void SendCombatOver(bool, bool, int32_t) override {
        for (const PlayerCombatData* player : CombatManager::Books().GetCoinCombatRankUnelimatedList())
            Add(*player, CombatManager::Books().GetPlayerRank(player->Guid),
                CombatManager::Instance().GetOpenAccmulatorTickTime());
    }

    std::string m_Text;
};

// Each client shows its own player more than the others see of him. The battle is the same.
TEST_F(AlikeTest, WhosePlayerItIsChangesNoBattle) {
    constexpr uint32_t GATHERING = 60, FALL = 450, MOST = 7000, AFTERWARDS = 60;
    uint32_t end = MOST; // some time after the victory
    std::string told;
    const auto fight = [&](int32_t ownId, auto command) {
        const Reports reports;
        const OnlineBattle battle(ownId);
        BattleTrail trail;
        for (uint32_t turnId = 0; turnId < end; ++turnId) {
            if (turnId == GATHERING)
                battle.Gather();
            if (turnId >= FALL)
                battle.LetOneReturn(turnId == FALL);
            command(turnId);
            battle.RunTurn();
            trail.Add(turnId + 1);
            if (end == MOST && CombatUtil::IsStatusEnd())
                end = turnId + AFTERWARDS;
        }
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
    const std::string onlooker = fight(0, giveAndLook).Text(), toldByOnlooker = told;
    EXPECT_EQ(std::ranges::count(told, '\n'), 10); // each once
    EXPECT_LT(end, MOST);
    EXPECT_GT(fallen.size(), 1u);
    EXPECT_FALSE(returned.empty());
    for (const int32_t ownId : {1, 2, 3, 4}) {
        const BattleTrail own = fight(ownId, [&](uint32_t turnId) { commands.Repeat(turnId); });
        EXPECT_EQ(own.DifferenceTo(onlooker), "") << "as tribe " << ownId << " sees it";
        EXPECT_EQ(told, toldByOnlooker) << "as tribe " << ownId << " sees it";
    }
}

} // namespace
} // namespace client
