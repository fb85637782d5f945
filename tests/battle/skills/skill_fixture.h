/*
 * Gives tests tribes with a weapon and a dodge, the table rows behind them and a script engine
 * that runs the test's own text. A skill's handler is called through the root script, which looks
 * up the table by name, and what it writes gathers in one static text until the test takes it.
 * SetUp fills in usual rows; a test that wants others sets them before it makes the objects that
 * read them.
 */
#pragma once

#include "battle/flow/combat_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/script_access.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/scene_fixture.h"
#include "script/expose.h"
#include "script/lua_manager.h"

namespace client {

// Tribes with skills. The scripts are tables of the test's text, one for each skill's FileName, and what they
// pass to "Write" is in the lines. Weapon 1 cools down for 1000 ms, after it all else for 300.
class SkillTest : public SceneObjectTest {
protected:
    // These are the ids of the two rows that SetSkills writes, so the two places must agree.
    static constexpr int32_t WEAPON = 1, DODGE = 2;

    static void SetUpTestSuite() {
        ExposeBattle();
        // The type has no content and only carries the call, which scripts reach as
        // Test.Journal.Write.
        struct Journal {};
        static constexpr ScriptMember members[] = {SCRIPT_CALL(Journal, "Write", &WriteLine)};
        Expose<Journal>("Test.Journal", members);
    }

    void SetUp() override {
        SceneObjectTest::SetUp();
        CombatManager::Instance().SetIsEnableOperate(true);
        // The text is static, so lines that an earlier test did not take would otherwise show up
        // in this one.
        s_Lines.clear();
        SetSkills({}, {});
        SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.4"}}});
        SetTableRows(
            "Model",
            {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}, {"BaseScale", "1"}}});
        SetTableRows("ObjMerBaseAttr", {{{"Id", "11"}, {"CharModelID", "1"}}});
        SetTableRows(
            "ObjNpcBaseAttr",
            {{{"Id", "1"}, {"CharModelID", "1"}, {"MaxHp", "100"}, {"SkillID", "1"}, {"AIRuleID", "-1"}}});
        SetTableRows("SkillTribeStage", {{{"Id", "1"}, {"SkillContinueTime", "500"}, {"FillingTime", "-1"}}});
    }

    void TearDown() override {
        // The manager is a singleton and would keep the setting of SetUp beyond this test.
        CombatManager::Instance().SetIsEnableOperate(false);
        SceneObjectTest::TearDown();
    }

    // Replaces the cells that are named.
    static void SetSkills(TableCells weapon, TableCells dodge) {
        const TableCells usual{{"SkillExStage_1", "1"},
                               {"SkillExStage_2", "-1"},
                               {"SkillExStage_3", "-1"},
                               {"SkillExStage_4", "-1"},
                               {"TargetType", "2"}};
        // An insert leaves a key that is already there, so the test's cells win and the usual ones
        // fill the gaps. Assigning here would overwrite what the test asked for.
        weapon.insert({{"Id", "1"}, {"FileName", "Weapon"}, {"CDTime", "1000"}, {"CommonCDTime", "300"}});
        dodge.insert({{"Id", "2"}, {"FileName", "Dodge"}});
        weapon.insert(usual.begin(), usual.end());
        dodge.insert(usual.begin(), usual.end());
        SetTableRows("SkillTribeBase", {weapon, dodge});
    }

    void LoadScripts(const std::string& tables) {
        // Write is defined ahead of the test's text, which can therefore use it while loading. The
        // tables must be global to be found in _G. A missing table or handler is passed over
        // without an error, and what a handler returns is dropped.
        const std::string root = R"(
LuaRoot = {}
Write = Test.Journal.Write
)" + tables + R"(
function LuaRoot.OnEventListenByEventName() end
function LuaRoot.OnEventListenByTabAndFunc(tab, func, ...)
    local script = _G[tab]
    if script and script[func] then script[func](...) end
end
)";
        m_Scripts.SetSource([root] { return std::make_shared<Source>(root); });
        // A failed assertion leaves only this function, and the calling test goes on.
        ASSERT_TRUE(m_Scripts.LoadFile()) << m_Errors.Take();
    }

    static int32_t MakeNpcAt(int32_t x, int32_t z) {
        return CombatUtil::CreateNpcById(1, MyFactor(x, 1), MyFactor(z, 1), MyFactor::zero, -1, {});
    }

    // What a beast throws: the unit 1, which the script "Stone" moves.
    static void SetStone() {
        SetTableRows("SkillSum", {{{"Id", "1"}, {"FileName", "Stone"}, {"SkillContinueTime", "900"}}});
        SetTableRows("ObjSumBaseAttr", {{{"Id", "1"},
                                         {"CharModelID", "1"},
                                         {"SkillID", "1"},
                                         {"MaxUseCount", "1"},
                                         {"AIID", "-1"},
                                         {"IsNeedSumPoint", "1"}}});
    }
    static std::string TakeLines() { return std::exchange(s_Lines, {}); }

private:
    // Answers with the same text whatever name is asked for, as there is just one file.
    struct Source : ScriptSource {
        explicit Source(std::string root) : text(std::move(root)) {}
        std::vector<std::string> Files() override { return {"LuaRoot.lua"}; }
        std::optional<std::string> Read(const std::string&) override { return text; }
        std::string text;
    };

    static void WriteLine(const std::string& text) { s_Lines += text + "\n"; }

    // Static because WriteLine is exposed as a plain function and has no fixture to write to.
    static inline std::string s_Lines;
    LuaManager m_Scripts;
};

} // namespace client
