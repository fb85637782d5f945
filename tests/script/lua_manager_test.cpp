/*
 * Drives the Lua manager through its life: loading, calls from C++ into scripts, errors, reloading
 * and closing, then the separate world of scripts under Battle/. Scripts reach back into C++
 * through two exposed functions, one that records a text and one that runs whatever the current
 * test has set. A test loads files held in memory, dispatches an event and compares the recorded
 * notes and the collected errors. The battle tests check that such scripts get a reduced,
 * predictable set of functions, walk tables in a fixed order and aren't affected by what other
 * scripts change.
 */
#include "script/lua_manager.h"

#include "event/async_show_center.h"
#include "event/event_define.h"
#include "script/expose.h"
#include "support/script_fixture.h"

namespace client {
namespace {

std::vector<std::string> s_Notes;
// Has to be set before a script calls Game.Host.Hook, since calling an empty std::function throws.
// It stays set after a test, so each test that needs it sets its own.
std::function<void()> s_Hook;

struct Host {
    static void Note(const std::string& text) { s_Notes.push_back(text); }
    static void Hook() { s_Hook(); }
};

// Only one of the two functions is found by battle scripts: GetSkillRandomValue is there, while
// GetPlayerGold reads as nil.
struct DataUtil {
    static int32_t GetSkillRandomValue(int32_t min, int32_t) { return min; }
    static int32_t GetPlayerGold() { return 5; }
};

class LuaManagerTest : public ScriptFixture {
protected:
    static void SetUpTestSuite() {
        static constexpr ScriptMember data[] = {SCRIPT_METHOD(DataUtil, GetSkillRandomValue),
                                                SCRIPT_METHOD(DataUtil, GetPlayerGold)};
        Expose<DataUtil>("Game.Lua.LuaDataUtil", data);
        static constexpr ScriptMember members[] = {SCRIPT_METHOD(Host, Note), SCRIPT_METHOD(Host, Hook)};
        Expose<Host>("Game.Host", members);
    }
    void SetUp() override { s_Notes.clear(); }
    // Empties the list as it returns it, so each check sees just the notes since the one before.
    std::vector<std::string> Notes() { return std::exchange(s_Notes, {}); }
    // Makes the text the whole of LuaRoot.lua, so it has to define the LuaRoot table and its
    // entries itself.
    bool LoadRoot(const std::string& text) {
        m_Files = {{"LuaRoot.lua", text}};
        return m_Manager.LoadFile();
    }
};

using Texts = std::vector<std::string>;

// Notes the arguments of either entry, each followed by ';'. Counting with select('#') keeps nils
// at the end visible, and the inner brackets cut select's results down to one.
constexpr const char* ECHO = R"(
LuaRoot = {}
local function Echo(...)
    local text = ''
    for i = 1, select('#', ...) do text = text .. tostring((select(i, ...))) .. ';' end
    Game.Host.Note(text)
end
LuaRoot.OnEventListenByEventName = Echo
LuaRoot.OnEventListenByTabAndFunc = Echo
)";

TEST_F(LuaManagerTest, EveryCallPassesThroughTheTwoEntries) {
    // Before anything is loaded, updates and events have no effect and raise no complaint.
    m_Manager.Update();
    GameEventDispatch::DispatchEventToL("early", 1);
    EXPECT_EQ(m_Errors.Take(), "");

    ASSERT_TRUE(LoadRoot(ECHO));
    // Loading itself calls the second entry once, with Start; each update calls it with Update and
    // the time.
    EXPECT_EQ(Notes(), Texts{"LuaRoot;Start;"});
    m_Manager.Update();
    EXPECT_EQ(Notes(), Texts{"LuaRoot;Update;" + Value(0).ToText() + ";"});
    // An event without values still passes one nil. The value 1 << 63 arrives with its digits
    // complete.
    GameEventDispatch::DispatchEventToL("E", Args());
    GameEventDispatch::DispatchEventToL("E", 1, 2.5f, true, "x", 1ull << 63, nullptr, -3);
    GameEventDispatch::DispatchEventToLWithLuaTabName("T", "F", 1, "b");
    AsyncShowCenter center;
    center.EnqueueC2LImmediateEventAction(CLEventDefine::UI_MainPlayerDie);
    EXPECT_EQ(Notes(), (Texts{"E;nil;", "E;1;2.5;true;x;9223372036854775808;nil;-3;", "T;F;1;b;",
                              "MainPlayerDie;nil;"}));

    // Loading over running scripts starts afresh: one Start is noted, and collecting garbage adds
    // no call.
    ASSERT_TRUE(LoadRoot(ECHO));
    m_Manager.LuaGC();
    EXPECT_EQ(Notes().size(), 1u);
    m_Manager.Release();
    GameEventDispatch::DispatchEventToL("late", 1);
    EXPECT_TRUE(Notes().empty());
}

TEST_F(LuaManagerTest, ScriptErrorsEndTheirCallOnly) {
    ASSERT_TRUE(LoadRoot("LuaRoot = {}\n"
                         "function LuaRoot.OnEventListenByEventName(name) Game.Host.Note(name) end\n"
                         "function LuaRoot.OnEventListenByTabAndFunc(tab, func)\n"
                         "  error('in ' .. func)\nend"));
    const std::string errors = m_Errors.Take();
    EXPECT_TRUE(errors.starts_with("LuaRoot.lua:4: in Start\nstack traceback:")) << errors;
    GameEventDispatch::DispatchEventToL("on", 1);
    EXPECT_EQ(Notes(), Texts{"on"});
}

TEST_F(LuaManagerTest, ErrorsNeedNoText) {
    // Errors that carry a table or nil are reported with a substitute text that names the type.
    // Guard reports the failure itself and returns something false, so the assert around it holds.
    const std::pair<const char*, const char*> cases[] = {
        {"error({})", "an error without a text (table)\nstack traceback:\n\t[C]: in function 'error'"},
        {"error()", "an error without a text (nil)\n"},
        {"assert(not Guard(error, {}))", "an error without a text (table)\n"},
        {"Guard()", "value expected"},
    };
    for (const auto& [body, error] : cases) {
        const std::string errors = Run(body);
        EXPECT_NE(errors.find(error), std::string::npos) << errors;
        EXPECT_EQ(errors.find("assertion"), std::string::npos) << errors;
    }
}

TEST_F(LuaManagerTest, FailedLoads) {
    // The escape character followed by "Lua" is how precompiled Lua starts; such a file is
    // refused, as only text is accepted. The last entry closes the scripts through the hook while
    // they are still being loaded.
    const std::pair<const char*, const char*> cases[] = {
        {"LuaRoot = {", "Lua Load Failed, Exception:client::ScriptError: LuaRoot.lua:1:"},
        {"error('broken')", "LuaRoot.lua:1: broken"},
        {"error({})", "Exception:client::ScriptError: an error without a text (table)"},
        {"\033Lua compiled", "is no text"},
        {"require('LuaRoot')", "LuaRoot needs itself"},
        {"Game.Host.Hook()", "the scripts were closed by LuaRoot.lua"},
    };
    s_Hook = [&] { m_Manager.Release(); };
    for (const auto& [text, error] : cases) {
        EXPECT_FALSE(LoadRoot(text));
        const std::string errors = m_Errors.Take();
        EXPECT_NE(errors.find(error), std::string::npos) << errors;
        // After a failed load nothing half loaded may stay behind: an event finds no scripts and
        // causes no second error.
        GameEventDispatch::DispatchEventToL("E", 1);
        EXPECT_EQ(m_Errors.Take(), "");
    }
    // A missing entry doesn't fail the load; it is reported when the load tries to call it with
    // Start.
    EXPECT_TRUE(LoadRoot("LuaRoot = {OnEventListenByEventName = Game.Host.Note}"));
    EXPECT_NE(m_Errors.Take().find("LuaRoot.OnEventListenByTabAndFunc"), std::string::npos);
    // Here even looking up LuaRoot raises an error. The load still counts as done, and the calls
    // after it must return normally to C++.
    EXPECT_TRUE(LoadRoot("setmetatable(_G, {__index = function(_, name) error(name) end})"));
    m_Manager.Update();
    GameEventDispatch::DispatchEventToLWithLuaTabName("T", "F");
    EXPECT_TRUE(Notes().empty());
}

TEST_F(LuaManagerTest, AScriptMayReloadAndReleaseTheScripts) {
    for (bool isReload : {true, false}) {
        ASSERT_TRUE(Load("Game.Host.Hook() Game.Host.Note('goes on')"));
        // Set after the load, as the hook runs only when the event below arrives. It then replaces
        // or closes the scripts while one of them is still in the middle of a call.
        s_Hook = [&] {
            if (isReload)
                EXPECT_TRUE(LoadRoot(ECHO));
            else
                m_Manager.Release();
        };
        GameEventDispatch::DispatchEventToL("E", 1);
        // The running script goes on to its end although its successor has already started, so
        // Start comes first and "goes on" second.
        EXPECT_EQ(Notes(), isReload ? (Texts{"LuaRoot;Start;", "goes on"}) : Texts{"goes on"});
        GameEventDispatch::DispatchEventToL("E", 1);
        // A second event shows who is in charge now: the reloaded scripts note it, and after the
        // release nobody does.
        EXPECT_EQ(Notes().size(), isReload ? 1u : 0u);
    }
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(LuaManagerTest, BattleScriptsFindOnlyWhatIsAlikeOnEveryClient) {
    // What could differ from one client to another is missing here: system access, random numbers,
    // sines, settings that can be saved and the player's gold. tostring of a table gives just
    // 'table', because the usual address would be different in each run. Reading some of the
    // missing members gives nil, while others raise an error.
    const char* const battle = R"(
        local function Fails(f, ...) return not pcall(f, ...) end
        assert(os == nil and io == nil and debug == nil and collectgarbage == nil and package == nil)
        assert(math.random == nil and math.sin == nil and math.floor(2.5) == 2)
        assert(Game.Host == nil and Game.Events == nil and string.format('%d', 3) == '3' and _G.math == math)
        assert(Game.Utils.GetVec3ByAngle(0).x == 1000 and Game.Utils.GetAngleByPos == nil)
        assert(Game.GlobalConfig.IsOpenAI == false and Game.GlobalConfig.GetSpeedRate(1) == 0)
        assert(Fails(function() return Game.GlobalConfig.Save end))
        assert(Game.Table.TableManager.GetRank)
        assert(Fails(function() return Game.Table.TableManager.ReaderPList end))
        assert(Fails(require, 'Outside') and Fails(require, 'None'))
        assert(tostring({}) == 'table' and tostring(print) == 'function' and tostring(1.5) == '1.5')
        local Data = Game.Lua.LuaDataUtil
        assert(Data.GetSkillRandomValue(3, 4) == 3 and Data.GetPlayerGold == nil)
        local a, b = 1.1, 0.1
        assert(a % b == 0) -- not so where the interpreter was built to fuse multiplication and addition
        leaked = 1
        return {Value = require('Shared')}
    )";
    // The outer script shows the border from its side: the global set in the battle script isn't
    // visible here, and asking for the same script again gives the same table. Outside.lua exists
    // but isn't under Battle/, so the battle script can't load it.
    EXPECT_TRUE(
        Load("local other = require('Poison') assert(other.Value == 5 and leaked == nil) "
             "assert(require('Poison') == other and FindScript('None') == nil) "
             "assert(os.time() > 0 and os.execute == nil and io == nil and loadstring == nil) "
             "Game.Host.Note('done') require('None')",
             {{"Battle/Poison.lua", battle}, {"Battle/Shared.lua", "return 5"}, {"Outside.lua", ""}}));
    GameEventDispatch::DispatchEventToL("E", 1);
    const std::string errors = m_Errors.Take();
    EXPECT_EQ(Notes(), Texts{"done"}) << errors;
    EXPECT_NE(errors.find("there is no script None"), std::string::npos) << errors;
}

TEST_F(LuaManagerTest, BattleScriptsWalkTablesSorted) {
    // Plain Lua leaves the order of pairs open; here it is true, then numbers by value, then
    // strings by their characters. Tables as keys have no such order, so the walk fails before its
    // first step. Walking {4, 5, 6} while key 2 is removed and key 9 is added gives '1=4 3=6 ':
    // removed keys are skipped, and new ones aren't visited.
    const char* const battle = R"(
        local function Walk(t, change)
            local text = ''
            for key, value in pairs(t) do
                text = text .. tostring(key) .. '=' .. tostring(value) .. ' '
                if change then change(t, key) end
            end
            return text
        end
        local t, objects = {}, {}
        for i = 1, 50 do objects[i] = {} t[objects[i]] = i end
        local steps = 0
        assert(not pcall(Walk, t, function() steps = steps + 1 end) and steps == 0 and not pcall(next, t))
        for _, object in ipairs(objects) do t[object] = nil end
        for _, name in ipairs({'delta', 'b', 'alpha', 'c', 10, 9, -1.5, true, 'a'}) do t[name] = 1 end
        local sorted = 'true=1 -1.5=1 9=1 10=1 a=1 alpha=1 b=1 c=1 delta=1 '
        assert(Walk(t) == sorted)
        local text, key = '', nil
        repeat
            key = next(t, key)
            if key ~= nil then text = text .. tostring(key) .. '=1 ' end
        until key == nil
        assert(text == sorted)
        assert(Walk({4, 5, 6}, function(list, i) list[i + 1] = nil list[9] = 1 end) == '1=4 3=6 ')
        assert(next({}) == nil and Walk({}) == '')
    )";
    ASSERT_TRUE(Load("require('Walk')", {{"Battle/Walk.lua", battle}}));
    GameEventDispatch::DispatchEventToL("E", 1);
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(LuaManagerTest, WhatScreensChangeStaysOutOfTheBattle) {
    // On the event 'change' the outer script overwrites library functions and game members, then
    // loads the battle script, which must still find the originals. The battle script ends by
    // spoiling its own tables, which the next battle mustn't notice.
    ASSERT_TRUE(Load(R"(
        if ... == 'change' then
            local function Wrong() return 'wrong' end
            math.floor, string.upper, string.added, coroutine.wrap, ipairs = Wrong, Wrong, Wrong, Wrong, Wrong
            Game.Utils.GetDistance, Game.MyInt3.New = Wrong, Wrong
            assert(('x'):upper() == 'wrong' and ('x'):added() == 'wrong')
        end
        require('Check')
    )",
                     {{"Battle/Check.lua", R"(
        assert(math.floor(2.5) == 2 and ('x'):upper() == 'X' and ('x').added == nil)
        assert(coroutine.wrap(function() return 3 end)() == 3)
        for _, value in ipairs({7}) do assert(value == 7) end
        assert(Game.Utils.GetDistance ~= nil and Game.MyInt3(1, 2, 3).y == 2)
        assert(string.mine == nil)
        string.mine, Game.MyInt3.New = 1, nil
    )"}}));
    // The round after 'change' runs with the outer script's replacements still in place.
    // StartBattle before each event makes the battle script run anew with clean tables; without
    // that, its check that string.mine is nil would fail from the second round on.
    for (const char* event : {"first", "change", "again"}) {
        m_Manager.StartBattle();
        GameEventDispatch::DispatchEventToL(event, 1);
        EXPECT_EQ(m_Errors.Take(), "") << event;
    }
}

TEST_F(LuaManagerTest, BattleScriptsAreRefusedForWhatMayDiffer) {
    const std::pair<const char*, const char*> cases[] = {
        {"local a = '^' -- 2^3\nlocal b = \"\\\"^\" .. [[^\n]] .. [=[]]^]=] --[[ ^\n^ ]] "
         "--[==[]]^]==]\nreturn a",
         ""},
        {"local t = {[ [[x]] ] = 1} return t[ [[x]] ] -- ^", ""},
        {"local a = 2\n--[[\n]] return a^2", "Battle/Poison.lua:3: battle scripts can't use ^: "},
        {"local a = '\\\\' return 2^3", "Battle/Poison.lua:1: battle scripts can't use ^: "},
        {"return setmetatable({}, {__mode = 'k'})", "Battle/Poison.lua:1: battle scripts can't use __mode: "},
        {"local t = {} t['__mode'] = 'k'", "Battle/Poison.lua:1: battle scripts can't use '__mode': "},
        {"return 'not __mode'", ""},
    };
    for (const auto& [text, error] : cases) {
        ASSERT_TRUE(Load("require('Poison')", {{"Battle/Poison.lua", text}}));
        GameEventDispatch::DispatchEventToL("E", 1);
        const std::string errors = m_Errors.Take();
        // An empty expected text is found in any string, so the search below proves nothing for
        // the accepted scripts; this line checks that they gave no error.
        EXPECT_EQ(errors.empty(), *error == '\0') << errors;
        EXPECT_NE(errors.find(error), std::string::npos) << text << errors;
    }
}

} // namespace
} // namespace client
