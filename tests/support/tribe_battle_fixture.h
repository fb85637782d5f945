/*
 * Builds a small battle out of hand-written table rows and brings it to the point where tribes
 * stand on the map. The constructor fills the tables and the global settings. Begin then adds the
 * events and one player per team, prepares the battle, loads an empty map and lets a second pass.
 * A test that wants other players changes m_Player before Begin, which copies it for each team.
 */
#pragma once

#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/events/combat_event.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obstacle_manager.h"
#include "config/settings/global_config.h"
#include "navigation/map_source.h"
#include "support/battle_fixture.h"

namespace client {

// A battle that is open, on flat ground, with a tribe of three for each player.
class TribeBattleFixture : public BattleFixture {
protected:
    TribeBattleFixture() {
        // One row for each AttrType value, so that no attribute lacks its row.
        std::vector<TableCells> attrs;
        for (const EnumMember& attr : EnumMembers<AttrType>())
            attrs.push_back({{"Id", std::to_string(attr.value)}, {"Max", "-1"}, {"IsOpen", "1"}});
        SetTableRows("Attr", attrs);
        // The rows refer to each other by id: this one names level row 1, mercenary 11 and grave
        // 12, which follow below. Changing an id here means changing it there too.
        SetTableRows("ObjTribeBaseAttr", {{{"Id", "1"},
                                           {"MerRadius", "0.5"},
                                           {"AttrLv1", "1"},
                                           {"MerDataID01", "11"},
                                           {"GraveId", "12"}}});
        SetTableRows("ObjTribeLvAttr", {{{"Id", "1"}, {"Attr2", "5"}, {"Attr18", "100"}}});
        SetTableRows("ObjMerBaseAttr", {{{"Id", "11"}}});
        SetTableRows("ObjGrave", {{{"Id", "12"}, {"FullLife", "100"}, {"StartLifePercent_1", "0.5"}}});
        SetPoints({{{"PointType", "1"}}});
        GlobalSettings settings;
        settings.SpeedRate = {1.0f};
        settings.TribeMemberChargeCorrect = settings.MagnetRange = MyFactor::zero;
        GlobalConfig::Use(settings);
    }
    // The settings are global, so the defaults come back before another test runs.
    ~TribeBattleFixture() override { GlobalConfig::Use({}); }

    static std::string Number(CombatEventType type) { return std::to_string(static_cast<int32_t>(type)); }

    // The players' ids are 1, 2 and so on, their guids 1001, 1002 and so on.
    void Begin(BattleType type, std::initializer_list<int32_t> teams, TableCells battle = {}) {
        // The tribe refresh stands here twice: first with equal shortest and longest times of
        // 60000, so that no chance is left in them, and last as a single wave that time doesn't
        // trigger.
        SetEvents({{{"EventType", Number(CombatEventType::EVENT_REFRESH_TRIBE)},
                    {"ReActivateCDMinTime", "60000"},
                    {"ReActivateCDMaxTime", "60000"}},
                   {{"EventType", Number(CombatEventType::EVENT_COMBAT_START)}, {"IsOnceEvent", "1"}},
                   {{"EventType", Number(CombatEventType::EVENT_ENABLE_OPERATE)}, {"IsOnceEvent", "1"}},
                   {{"EventType", Number(CombatEventType::EVENT_REFRESH_TRIBE)},
                    {"WaveCount", "1"},
                    {"IsTriggerByTime", "0"}}});
        std::deque<TribeChooseData>& players =
            CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList();
        for (int32_t team : teams) {
            TribeChooseData player = m_Player;
            // Both numbers come from the list's size before the push. With an empty list, three
            // teams get ids 1, 2, 3 and guids 1001, 1002, 1003; players already in it would shift
            // them.
            player.ObjId = static_cast<int32_t>(players.size()) + 1;
            player.Guid = 1001 + players.size();
            player.TeamType = static_cast<TeamType>(team);
            players.push_back(player);
        }
        Prepare(type, std::move(battle));
        ObstacleManager::Instance().Init(ReadMapSource("size 200 200\n", "battle.map"));
        RunSeconds(1);
    }

    // The id must belong to a tribe that exists, as the result of the search is dereferenced
    // unchecked.
    static Obj_Tribe& Tribe(int32_t id) { return *ObjManager::Instance().Find<Obj_Tribe>(id); }

    // What all players have in common.
    TribeChooseData m_Player = [] {
        // TribeBaseID is the id of the constructor's ObjTribeBaseAttr row. Equal current and
        // greatest counts let each tribe start full.
        TribeChooseData player;
        player.IsInited = true;
        player.TribeBaseID = 1;
        player.ScenePointBornID = 1;
        player.BornMaxMerCount = player.BornCurMerCount = 3;
        return player;
    }();
};

} // namespace client
