/*
 * Runs tutorial guides inside a battle: a test places tribes, gives each guide's start script as
 * Lua text, and reads back which guide is current or what the scripts changed. Where scripts touch
 * a battle, BeginWithEnemies comes before Guide, because Guide raises the first start event at
 * once and that script runs within the call. The guides, the event manager and the lockstep
 * manager are singletons, so the destructor releases them before the next test. Errors of the
 * scripts gather in m_Scripts.m_Errors, which tests take to see whether a script failed.
 */
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/objects/tribe/attr_logic.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "bridge/bridge.h"
#include "bridge/guide/guide_manager.h"
#include "event/game_event_manager.h"
#include "lobby/statistics_host.h"
#include "lobby/user_game_data.h"
#include "net/net_host.h"
#include "support/script_fixture.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

// One guide after the other; what each begins with is a line of its own.
class GuideBattleTest : public TribeBattleFixture {
protected:
    static void SetUpTestSuite() { ExposeBridge(); }

    GuideBattleTest() { LockstepManager::Instance().Init(); }
    ~GuideBattleTest() override {
        Guides().Release();
        Singleton<GameEventManager>::GetInstance()->Release();
        // m_Scripts is a member and is destroyed only after this body, so the dispatcher has to
        // drop its pointer to the manager here or it would dangle.
        GameEventDispatch::SetScripts(nullptr);
        LockstepManager::Instance().Release();
    }

    static GuideManager& Guides() { return *Singleton<GuideManager>::GetInstance(); }
    // 0 means that no guide runs; Guide numbers its rows from 1, so the two can't be confused.
    static int32_t CurGuide() {
        return Guides().CurGuideAction() ? Guides().CurGuideAction()->TabNewPlayerGuide()->Id : 0;
    }

    // The player has the id 1, and his enemies those from 2 on.
    void BeginWithEnemies(int32_t count) {
        GlobalSettings settings = GlobalConfig::Values();
        settings.ScenePoisonMerSpeedMulti = {1};
        GlobalConfig::Use(settings);
        TribeChooseData player = m_Player;
        player.ObjId = 1;
        player.Guid = 1001;
        player.TeamType = TeamType::ONE;
        player.ForceType = ForceType::OWN;
        // The player is pushed before Begin, so he has index 0 in the roster, and the tribes 2 and
        // 3 have the indices 1 and 2. Guids are 1000 plus the id: scripts expect 1003 at index 2
        // and find the player's books under 1001.
        CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList().push_back(player);
        m_Player.ForceType = ForceType::ENEMY;
        // Any count but 1 gives two enemies; the tests pass 1 or 2.
        count == 1 ? Begin(BattleType::POISON, {2}) : Begin(BattleType::POISON, {2, 3});
    }

    // Makes a row for each script, with the number i as its id and its script's name and i + 1 as
    // the guide to follow, so four scripts chain 1 to 4 and the last names 5, which has no row. A
    // start reaches Lua through OnEventListenByTabAndFunc, which picks the function by that
    // number; other callbacks are ignored.
    void Guide(const std::vector<std::string>& starts) {
        std::vector<TableCells> rows;
        std::string script = "local starts = {";
        for (size_t i = 1; i <= starts.size(); ++i) {
            rows.push_back({{"Id", std::to_string(i)},
                            {"LuaFileName", std::to_string(i)},
                            {"NextGuideId", std::to_string(i + 1)}});
            // The text becomes the body of a function with the parameter guide, so it may hold
            // several calls. One that ends in a Lua comment needs a line break behind it, or the
            // comment swallows the "end".
            script += "function(guide) " + starts[i - 1] + " end,\n";
        }
        SetTableRows("NewPlayerGuide", rows);
        Guides().Init();
        m_Scripts.m_Files["LuaRoot.lua"] = script + R"(}
            LuaRoot = {OnEventListenByEventName = function() end}
            function LuaRoot.OnEventListenByTabAndFunc(tab, func, guide)
                if func == "OnGuideActionStart" then starts[tonumber(tab)](guide) end
            end
        )";
        // A failed ASSERT leaves only Guide and not the test that called it, which then goes on
        // without a running guide.
        ASSERT_TRUE(m_Scripts.m_Manager.LoadFile());
        GameEventDispatch::SetScripts(&m_Scripts.m_Manager);
        GameEventDispatch::DispatchEventToCGuide("GuideStartEvent_1", Value());
    }

    // A fixture is abstract until it has a TestBody; the empty one lets it be a member here, as
    // the base class is already the battle's fixture. The using lines make its names public for
    // the tests.
    struct Scripts : ScriptFixture {
        void TestBody() override {}
        using ScriptFixture::Load;
        using ScriptFixture::m_Errors;
        using ScriptFixture::m_Files;
        using ScriptFixture::m_Manager;
    } m_Scripts;
};

TEST_F(GuideBattleTest, WalkingAndFightingLeadOn) {
    BeginWithEnemies(2);
    // Tribe 2 is the nearer one, at 20000 against 40000. So guide 3 makes 2 disappear, and the
    // kill it then waits for is that of tribe 3.
    Tribe(2).SetPosition({20000, 0, 0});
    Tribe(3).SetPosition({40000, 0, 0});
    Guide({"guide:ScriptGuideMoveToTargetPos(0, true, 5, 0, 1, 2, 1.5)",
           "guide:ScriptGuideMoveToClosetTalentCardItemObj(0, true, 1, 2, 1)", // there is none
           "guide:ScriptClosetTribeEnableAI(0, false) guide:ScriptClosestTribeDisappear(0) "
           "guide:ScriptGuideKillClosestTribeObj(0, true, 0)",
           "guide:ScriptGuideMoveToClosestTribeObj(0, true, 1, 2, 100)"});
    Tribe(1).SetPosition({0, 0, 0});
    RunSeconds(1);
    EXPECT_EQ(CurGuide(), 1);
    // At 0 guide 1 still ran after a second. From here it ends, guide 2 finds no card and ends as
    // well, so the number goes from 1 to 3 within one second.
    Tribe(1).SetPosition({4000, 0, 0});
    RunSeconds(1);
    EXPECT_EQ(CurGuide(), 3);
    EXPECT_EQ(ObjManager::Instance().Find<Obj_Tribe>(2), nullptr);
    Tribe(3).ObjAttrLogic()->UpdateHp(0);
    RunSeconds(2); // the way to a tribe ends nothing
    EXPECT_EQ(CurGuide(), 4);
    EXPECT_EQ(m_Scripts.m_Errors.Take(), "");
}

// Scripts work on the live books and roster and not on copies, so each number written in Lua is
// read again through C++. Team 0 in Lua is TeamType::ONE, the lists count from 0, and the player
// whom Lua names by the text "1001" is the number 1001 in C++.
TEST_F(GuideBattleTest, WhatScriptsWriteIntoRosterAndBooksHolds) {
    BeginWithEnemies(2);
    Guide({R"(
        local Data = Game.Lua.LuaDataUtil
        local books, roster = Data.GetPlayerCombatDataContainer(), Data.GetTribeChooseDataContainer()
        books:GetTeamCombatData(0).TotalLevel = 7
        books.TeamCombatDataList[0].LastAddCoinTick = 8
        books:TryAddDieTimes("1001", 3)
        books:GetPlayerAllSceneItem("1001"):Set(5, 6)
        roster.TribeChooseDataList[0].Level = 9
        assert(roster:GetMainPlayerTribeChooseData() == nil and #roster:GetMainPlayerTeamList() == 0)
    )"});
    EXPECT_EQ(m_Scripts.m_Errors.Take(), "");
    const CombatDataContainer& books = CombatManager::Books();
    EXPECT_EQ(books.GetTeamCombatData(TeamType::ONE)->TotalLevel, 7);
    EXPECT_EQ(books.TeamCombatDataList()[0]->LastAddCoinTick(), 8u);
    EXPECT_EQ(books.GetTribeDieTimes(1001), 3);
    EXPECT_EQ(books.GetPlayerSceneItemNum(1001, 5), 6);
    EXPECT_EQ(CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList()[0].Level, 9);
}

// A panel's script may still have them when the next battle is made.
TEST_F(GuideBattleTest, WhatScriptsKeepOfABattleIsGoneAfterIt) {
    BeginWithEnemies(2);
    // One recorded kill gives KillCombatDataList its first entry, with tribe 2 as the killer, for
    // the script to hold on to.
    CombatManager::Books().RecordKillData(&Tribe(2), &Tribe(3), PlayerDieType::DIE);
    // The script runs twice and keeps its globals in between. The first run finds no roster and
    // stores what it gets; the second, after CleanUp, must find the old entries empty instead of
    // reaching freed ones. The kept roster is still the one in use: two AIs added through it are
    // counted in a freshly fetched one.
    ASSERT_TRUE(m_Scripts.Load(R"(
        local Data = Game.Lua.LuaDataUtil
        if not roster then
            books, roster = Data.GetPlayerCombatDataContainer(), Data.GetTribeChooseDataContainer()
            players, kill = roster.TribeChooseDataList, books.KillCombatDataList[0]
            player = players[2]
            assert(player.Guid == 1003 and kill.KillerData.ObjId == 2)
        else
            assert(players[2] == nil and IsNil(player) and kill.KillerData == nil)
            assert(#roster.TribeChooseDataList == 0 and #books.KillCombatDataList == 0)
            roster:AddAIForStandAloneByCount(2)
            assert(#Data.GetTribeChooseDataContainer().TribeChooseDataList == 2)
        end
    )"));
    const auto run = [&] { m_Scripts.m_Manager.DispatchEventToLWithLuaTabName("Test", "Run", {}); };
    run();
    CombatManager::Instance().CleanUp(true);
    run();
    EXPECT_EQ(m_Scripts.m_Errors.Take(), "");
}

TEST_F(GuideBattleTest, APauseEndsWithItsBattle) {
    BeginWithEnemies(1);
    Guide({"guide:ScriptPauseCombatLogic(0, true)"});
    const uint32_t time = CombatManager::Instance().GetOpenAccmulatorTickTime();
    RunSeconds(1);
    EXPECT_EQ(CombatManager::Instance().GetOpenAccmulatorTickTime(), time);
    // No script lifts the pause. It has to end with this battle, since one carried over would keep
    // the next battle's time from advancing.
    SceneLogicManager::Instance().Stop();
    Begin(BattleType::POISON, {2});
    RunSeconds(1);
    EXPECT_GT(CombatManager::Instance().GetOpenAccmulatorTickTime(), 0u);
}

TEST_F(GuideBattleTest, TheTutorialsBattleIsEnteredAndLeft) {
    // Being constructed is enough for this object to receive the calls; it is handed to nobody.
    // Each call appends a word, so told shows their order as well.
    struct Application : NetHost, StatisticsHost {
        void ChangeScene(int32_t sceneId) override { told += "scene " + std::to_string(sceneId) + " "; }
        void ChangeToLobbyScene() override { told += "lobby "; }
        void StartBattle(int32_t id) override { told += "start " + std::to_string(id) + " "; }
        void FinishedBattle(int32_t id) override { told += "end " + std::to_string(id) + " "; }
        std::string told;
    } application;
    GlobalSettings settings = GlobalConfig::Values();
    settings.GuideMainPlayerBaseAttrIDs = {1, 1};
    // Talent 7 stands here twice, which must fail before anything is entered: the error names it
    // and told stays empty.
    settings.GuideMainPlayerTalentIds = {7, 7};
    settings.GuideCopySceneId = 1;
    GlobalConfig::Use(settings);
    SetTableRows("CopyScene", {{{"Id", "1"}, {"SceneId", "5"}}});
    Guide({"guide:ScriptOpenGuideCombat()"});
    EXPECT_NE(m_Scripts.m_Errors.Take().find("names a talent twice: 7"), std::string::npos);
    EXPECT_EQ(application.told, "");

    settings.GuideMainPlayerTalentIds = {7};
    GlobalConfig::Use(settings);
    Guide({"guide:ScriptOpenGuideCombat()"});
    // Taking the text out empties it, so the last comparison sees only what leaving the battle
    // calls. The 5 is the SceneId of the row that GuideCopySceneId 1 points to.
    EXPECT_EQ(std::exchange(application.told, {}), "scene 5 start 1002 ");
    EXPECT_FALSE(CombatUtil::IsNeedOnLine());
    Guide({"guide:ScriptFinishGuideCombat()"});
    EXPECT_EQ(application.told, "lobby end 1002 ");
    EXPECT_TRUE(UserGameData::Instance().IsFinishedCombatGuide);
    // The flag lives in a singleton and would outlast this test.
    UserGameData::Instance().IsFinishedCombatGuide = false;
}

} // namespace
} // namespace client
