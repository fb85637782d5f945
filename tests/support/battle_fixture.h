/*
 * Runs a battle's scene logic without a server or a screen and writes down as text what it
 * reports. A test first fills the tables with SetEvents, SetPoints or SetRows, then calls Prepare
 * to choose the battle, and moves time on with RunSeconds. Notices, stages, combat openings and
 * the request for settlement all pass through Tell into one string, which Told() hands out in the
 * order they came.
 */
#pragma once

#include "battle/battle_host.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/scene_logic_manager.h"
#include "core/math/seed_random.h"
#include "core/text.h"
#include "core/value.h"
#include "event/event_define.h"
#include "event/listening.h"
#include "support/error_lines.h"
#include "support/table_rows.h"

#include <gtest/gtest.h>

namespace client {

// An offline battle without a ground, on the tables that the test writes; all others are empty. Told() has
// what the player is told.
class BattleFixture : public testing::Test, protected BattleHost {
protected:
    // Tables, random numbers and scene logic are shared by the whole process. Emptying the tables
    // and setting a fixed seed keeps one test's rows and draws out of the next.
    BattleFixture() {
        for (const Table& table : TableManager::Tables())
            SetTableRows(table.Info().name, {});
        Singleton<SeedRandom>::GetInstance()->SetSeed(1);
        SceneLogicManager::Instance().Init();
        m_Listening.To<&BattleFixture::OnNotice>(CCEventDefine::ShowBattleNoticeTip, this);
        m_Listening.To<&BattleFixture::OnStage>(CCEventDefine::ShowBattleStageTip, this);
        m_Listening.To<&BattleFixture::OnOpen>(CCEventDefine::ShowCombatOpenTip, this);
    }
    ~BattleFixture() override { SceneLogicManager::Instance().Stop(); }

    // Those of the battle, 1; cells that a row doesn't name say none.
    static void SetEvents(const std::vector<TableCells>& rows) {
        SetRows("CopySceneEvent", rows,
                {{"CopySceneId", "1"},
                 {"IsTriggerByTime", "1"},
                 {"FinishTime", "-1"},
                 {"PointSubType", "-1"},
                 {"RankMin", "-1"},
                 {"RandMax", "-1"},
                 {"NotifyAdvanceTipId", "-1"},
                 {"NotifyCloseTipId", "-1"},
                 {"BGMId", "-1"}});
    }
    static void SetPoints(const std::vector<TableCells>& rows) {
        TableCells usual{{"CopySceneId", "1"}, {"TeamType", "-1"}};
        for (const char* subType :
             {"PointSubType_1", "PointSubType_2", "PointSubType_3", "PointSubType_4", "PointSubType_5",
              "PointSubType_6", "PointSubType_7", "PointSubType_8", "PointSubType_9"})
            usual[subType] = "-1";
        SetRows("CopyScenePoint", rows, usual);
    }
    // Ids are numbered from 1 on, unless the row has its own.
    static void SetRows(std::string_view table, std::vector<TableCells> rows, const TableCells& usual) {
        for (size_t i = 0; i < rows.size(); ++i) {
            // Neither call overwrites a cell that the row already has, so the test's values win
            // over the usual ones. Ids follow the position: a first row with its own Id 9 is
            // followed by 2, not 10. Clashes aren't checked.
            rows[i].insert(usual.begin(), usual.end());
            rows[i].try_emplace("Id", std::to_string(i + 1));
        }
        SetTableRows(table, rows);
    }

    static void Prepare(BattleType type, TableCells battle = {}) {
        // Cells given by the test win here too, but its row must keep Id 1, because that is the
        // battle made current below.
        battle.insert({{"Id", "1"},
                       {"BattleType", std::to_string(static_cast<int32_t>(type))},
                       {"BattleMode", "1"},
                       {"CopySceneCameraId", "-1"},
                       {"EnterCombatImpactId", "-1"},
                       {"BornImpactId", "-1"},
                       {"OverImpactId", "-1"},
                       {"MeatItemId", "-1"},
                       {"GraveOtherDropListId", "-1"}});
        SetTableRows("CopyScene", {battle});
        CombatManager::Instance().SetCurBattleCopySceneId(1);
        SceneLogicManager::Instance().PreStart();
    }

    // Runs turns until the battle's events have come so many times more, once a second.
    void RunSeconds(int32_t seconds) {
        // Turns don't divide a second evenly, and the surplus is carried over. The first second
        // takes 16 turns and ends at 1056 ms; the next one needs only 15 to pass 2000.
        for (m_Time += seconds * 1000; m_RunTime < m_Time; m_RunTime += TURN)
            SceneLogicManager::Instance().Tick(TURN);
    }

    std::string Told() { return std::exchange(m_Told, {}); }

    void OnNotice(int32_t messageId, const ValueList& args) {
        Tell("tip", messageId, args.empty() ? Value("") : args[0]);
    }
    void OnStage(const Events::BattleStage& stage) { Tell("stage", EnumName(stage.Type)); }
    void OnOpen(const Events::CombatOpen& count) {
        Tell("open", count.Text, count.CloseTime, count.IsSpecial);
    }
    void SendRequestBattleSettlement(int32_t battleMode, bool) override { Tell("over", battleMode); }

    // Puts a blank after each part and then turns the last blank into the line end, so "over" and
    // 3 become "over 3" on a line. It needs at least one part.
    template <typename... T>
    void Tell(const T&... parts) {
        ((m_Told += Value(parts).ToText() + " "), ...);
        m_Told.back() = '\n';
    }

    static constexpr int32_t TURN = 66;
    ErrorLines errors;

private:
    Listening m_Listening;
    std::string m_Told;
    int32_t m_Time = 0;
    int32_t m_RunTime = 0;
};

} // namespace client
