/*
 * Times two costs of a battle: a turn of a thousand lasting impacts spread over four hundred
 * characters, and one use of a skill from the command to the damage. Battle fills the tables with
 * just enough rows, starts the scene logic and stops it again when it goes, so the objects it
 * makes are of no use after it. Striker closes the circle that scripts close in the game: an event
 * from the skill makes it send the blow, and the event from the blow makes it deal the damage.
 * Setup stays out of both the time and the allocation count.
 */
#include "battle/flow/combat_manager.h"
#include "battle/flow/lockstep/lockstep_cmd.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "config/settings/global_config.h"
#include "core/allocation_count.h"
#include "core/id_generator.h"
#include "core/pooled_tool.h"
#include "event/async_show_center.h"
#include "support/table_rows.h"

#include <benchmark/benchmark.h>
#include <lua5.1/lua.hpp>

namespace client {
namespace {

// Milliseconds, the same unit as IntervalTime in the Impact rows.
constexpr uint32_t TURN = 66;
constexpr int32_t CHARACTERS = 400, IMPACTS = 1000;

// A battle on no ground. Impact 1 works each second, for ever, and impact 2 is a blow.
class Battle {
public:
    Battle() {
        // Empties the tables first, so that rows set earlier in the same process play no part. The
        // rows below must come after this loop, or it would wipe them.
        for (const Table& table : TableManager::Tables())
            SetTableRows(table.Info().name, {});
        std::vector<TableCells> attrs;
        // One row for each member of AttrType, so a new member gets its row without a change here.
        for (const EnumMember& attr : EnumMembers<AttrType>())
            attrs.push_back({{"Id", std::to_string(attr.value)}, {"Max", "-1"}, {"IsOpen", "1"}});
        SetTableRows("Attr", attrs);
        // Ids have to agree between tables: 11 is the ObjMerBaseAttr row below, and Id 1 is the
        // row that Make asks for with BaseAttrID.
        SetTableRows("ObjTribeBaseAttr",
                     {{{"Id", "1"}, {"MerRadius", "0.5"}, {"AttrLv1", "1"}, {"MerDataID01", "11"}}});
        SetTableRows("ObjTribeLvAttr", {{{"Id", "1"}, {"Attr18", "100"}}});
        SetTableRows("ObjMerBaseAttr", {{{"Id", "11"}}});
        SetTableRows("ObjNpcBaseAttr",
                     {{{"Id", "1"}, {"MaxHp", "100"}, {"BornImpactId", "-1"}, {"AIRuleID", "-1"}}});
        SetTableRows("CopyScene", {{{"Id", "1"}, {"BattleType", "1"}, {"BattleMode", "1"}}});
        const TableCells usual{{"FileName", "Buff"},      {"ContinueTime", "-1"}, {"FadeOutRule", "-1"},
                               {"MutexPriority", "-1"},   {"TransferId", "-1"},   {"StartSoundId", "-1"},
                               {"SuccessPercent", "1000"}};
        // Both rows start from the usual cells and add only their id and the way they work.
        TableCells buff = usual, blow = usual;
        buff.insert({{"ImpactID", "1"}, {"IsIntervaled", "1"}, {"IntervalTime", "1000"}});
        blow.insert({{"ImpactID", "2"}, {"IsAffectOnce", "1"}});
        SetTableRows("Impact", {buff, blow});
        SetTableRows("SkillTribeBase", {{{"Id", "1"},
                                         {"FileName", "Weapon"},
                                         {"SkillExStage_1", "1"},
                                         {"SkillExStage_2", "-1"},
                                         {"SkillExStage_3", "-1"},
                                         {"SkillExStage_4", "-1"}}});
        SetTableRows("SkillTribeStage", {{{"Id", "1"}, {"SkillContinueTime", "1"}, {"FillingTime", "-1"}}});
        GlobalSettings settings;
        settings.SpeedRate = {1.0f};
        settings.TribeMemberChargeCorrect = MyFactor::zero;
        GlobalConfig::Use(settings);
        // Rows and settings are in place before the scene logic starts, and the scene is chosen
        // before PreStart. Scene 1 is the CopyScene row above.
        SceneLogicManager::Instance().Init();
        CombatManager::Instance().SetCurBattleCopySceneId(1);
        SceneLogicManager::Instance().PreStart();
    }
    ~Battle() { SceneLogicManager::Instance().Stop(); }

    // T must be the class that CreateNewObj builds for this type, since the cast is not checked.
    // The new object must be in the scene at once, as the result is used as a reference.
    template <typename T>
    T& Make(ObjType type) {
        Obj_Init_Data data;
        data.ObjID = IDGenerator::GenerateObjID();
        data.Guid = IDGenerator::GenerateGuid();
        data.BaseAttrID = 1;
        data.ObjType = type;
        data.ForceType = ForceType::ENEMY;
        data.FirstInit = true;
        ObjManager::Instance().CreateNewObj(type, data);
        return static_cast<T&>(*ObjManager::Instance().FindObjInScene(data.ObjID));
    }
};

// Gives the mean per iteration: 500 allocations in 1000 iterations show as 0.5. The caller reads
// AllocationCount just before its loop and hands it in.
void CountAllocations(benchmark::State& state, size_t before) {
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(AllocationCount() - before),
                                                       benchmark::Counter::kAvgIterations);
}

void ImpactTurn(benchmark::State& state) {
    Battle battle;
    std::vector<ImpactLogic*> all;
    for (int32_t i = 0; i < CHARACTERS; ++i)
        all.push_back(battle.Make<Obj_Npc>(ObjType::OBJ_NPC).ObjImpactLogic());
    // Deals the impacts out in turn. 1000 over 400 characters gives the first 200 three each and
    // the others two.
    for (size_t i = 0; i < IMPACTS; ++i)
        all[i % all.size()]->ReceiveImpact(ImpactInfo::Create(1, nullptr, -1, -1, 0, true), false, false);
    const size_t before = AllocationCount();
    for (auto _ : state)
        for (ImpactLogic* impacts : all)
            impacts->Tick(TURN);
    CountAllocations(state, before);
}
BENCHMARK(ImpactTurn)->Unit(benchmark::kMicrosecond);

// The peer: as many impacts kept and timed by Lua itself.
void LuaImpactTurn(benchmark::State& state) {
    lua_State* lua = luaL_newstate();
    luaL_openlibs(lua);
    // With turns of 66 an interval first reaches 1000 on the sixteenth turn, at 1056, and carries
    // the remaining 56 over, so no time is lost. A continue of -1 fails the test for >= 0, so none
    // of these impacts ends.
    if (luaL_dostring(lua, R"(
local impacts, worked = {}, 0
for i = 1, 1000 do impacts[i] = {time = 0, interval = 0, delay = 0, continue = -1} end
function Turn(delta)
    for i = 1, #impacts do
        local impact = impacts[i]
        impact.time = impact.time + delta
        impact.interval = impact.interval + delta
        if impact.interval >= 1000 then
            impact.interval = impact.interval - 1000
            worked = worked + 1
        end
        if impact.continue >= 0 and impact.time >= impact.delay + impact.continue then impact.over = true end
    end
end)"))
        state.SkipWithError("the script fails");
    // After SkipWithError the body of this loop does not run, so Turn is not called when the
    // script failed to define it.
    for (auto _ : state) {
        // The call takes the function and its one argument off the stack and leaves no result, so
        // the stack does not grow from turn to turn.
        lua_getglobal(lua, "Turn");
        lua_pushinteger(lua, TURN);
        lua_call(lua, 1, 0);
    }
    lua_close(lua);
}
BENCHMARK(LuaImpactTurn)->Unit(benchmark::kMicrosecond);

// Stands in for the scripts: the weapon strikes the victim, and the blow hurts.
class Striker : public ScriptEventReceiver {
public:
    // Registers its own address until the destructor takes it back, so a Striker must stay where
    // it is, and both objects must outlive it.
    Striker(const Obj_Tribe& owner, Obj_Tribe& victim) : m_Owner(owner), m_Victim(victim) {
        GameEventDispatch::SetScripts(this);
    }
    ~Striker() override { GameEventDispatch::RemoveScripts(this); }
    size_t HitCount() const { return m_HitCount; }

private:
    void DispatchEventToL(std::string_view, Args) override {}
    // Weapon and Buff are the FileName cells of the SkillTribeBase and Impact rows. Other events
    // pass without effect.
    void DispatchEventToLWithLuaTabName(std::string_view table, std::string_view function, Args) override {
        if (table == "Weapon" && function == "OnSkillActivate") {
            ImpactInfo info = ImpactInfo::Create(2, &m_Owner, 1, -1, 0, true);
            info.BaseDamage = MyFactor::one;
            m_Victim.ReceiveImpact(info, false);
        } else if (table == "Buff" && function == "OnImpactActivate") {
            // Takes the last impact in the victim's list to be the blow, so the list must not be
            // empty and no other impact may stand behind it.
            m_Victim.ObjImpactLogic()->ImpactList().back()->HandleNormalDamage(MyFactor::one);
            ++m_HitCount;
        }
    }

    const Obj_Tribe& m_Owner;
    Obj_Tribe& m_Victim;
    size_t m_HitCount = 0;
};

// From the player's command to the lost hit points, with the turns between.
void SkillUse(benchmark::State& state) {
    Battle battle;
    CombatManager::Instance().CombatLogic()->OnCombatOperate();
    auto& owner = battle.Make<Obj_Tribe>(ObjType::OBJ_OTHER_PLAYER);
    auto& victim = battle.Make<Obj_Tribe>(ObjType::OBJ_OTHER_PLAYER);
    for (Obj_Tribe* tribe : {&owner, &victim})
        tribe->UpdateTribeAttr(false, false, 5, 5, false);
    // Skill 1 is the SkillTribeBase row set up by Battle.
    owner.UpdateSkillDataBySkillId(SkillIndex::SI_MAIN_WEAPON, 1, -1);
    owner.SetAttrValue(AttrType::REMOTELYATTACK, 10, AttrDataType::TOTAL, true);
    victim.SetAttrValue(AttrType::REMOTELYDEFENSE, 1, AttrDataType::TOTAL, true);
    // Declared after the battle, so it is destroyed first and no longer receives events when the
    // scene logic stops.
    const Striker scripts(owner, victim);
    // One whole use, which ends by tidying up so that the next one starts from much the same
    // state.
    const auto use = [&] {
        for (LockstepCmdType type : {LockstepCmdType::SKILL_AIM_START, LockstepCmdType::SKILL_ACTIVATE})
            LockstepCmd{type, 0, owner.ObjID(), {}}.Process();
        for (int i = 0; i < 3; ++i)
            for (Obj_Tribe* tribe : {&owner, &victim}) {
                tribe->ObjImpactLogic()->Tick(TURN);
                tribe->ObjSkillLogic()->Tick(TURN);
            }
        PooledTool::ReuseReleased(); // as each turn does
        // The same victim serves all iterations, so it gets hit points again after each blow.
        victim.ObjAttrLogic()->UpdateHp(500);
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp(); // nobody looks
    };
    // The first uses may fill pools and grow lists. They run before the counts are read, so they
    // do not show in the averages.
    for (int i = 0; i < 100; ++i)
        use();
    const size_t hitsBefore = scripts.HitCount(), before = AllocationCount();
    for (auto _ : state)
        use();
    CountAllocations(state, before);
    // Shows that the skill got through: 1 means one hit for each use, while 0 would mean that the
    // time covers a skill that never struck.
    state.counters["hits"] = benchmark::Counter(static_cast<double>(scripts.HitCount() - hitsBefore),
                                                benchmark::Counter::kAvgIterations);
}
BENCHMARK(SkillUse)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
