/*
 * Drives a chain of guides by events, frames and panels and compares what Lua was told, in order.
 * LoadGuides builds a script whose callbacks and named events append words to one log, and a test
 * may replace single callbacks. Raise and Frame move the chain on, and ShowAll lets out the panel
 * events that wait in AsyncShowCenter. ExpectLog compares the log and empties it, so each check
 * covers just what came since the one before.
 */
#include "bridge/bridge.h"
#include "bridge/guide/guide_manager.h"
#include "core/clock.h"
#include "core/profiler_helper.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "event/game_event_manager.h"
#include "event/listening.h"
#include "support/script_fixture.h"
#include "support/table_rows.h"

namespace client {
namespace {

// Guides A and B, of which B follows A. Their scripts note what is called in "log".
class GuideTest : public ScriptFixture {
protected:
    static void SetUpTestSuite() { ExposeBridge(); }

    GuideTest() {
        // The next id -1 ends the chain: once B finishes, no guide is current.
        SetTableRows("NewPlayerGuide", {{{"Id", "1"}, {"LuaFileName", "A"}, {"NextGuideId", "2"}},
                                        {{"Id", "2"}, {"LuaFileName", "B"}, {"NextGuideId", "-1"}}});
        GameEventDispatch::SetScripts(&m_Manager);
        Guides().Init();
        Singleton<AsyncShowCenter>::GetInstance()->Init();
    }
    // The fixed time step and the table rows are global and would reach into later tests, so both
    // are reset here along with the singletons.
    ~GuideTest() override {
        Clock::SetFixedDelta(0);
        Guides().Release();
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp();
        Singleton<GameEventManager>::GetInstance()->Release();
        // m_Manager belongs to the base class and is destroyed after this body, so the dispatcher
        // must let go of it now.
        GameEventDispatch::RemoveScripts(&m_Manager);
        SetTableRows("NewPlayerGuide", {});
    }

    static GuideManager& Guides() { return *Singleton<GuideManager>::GetInstance(); }
    static void Raise(std::string_view event) { GameEventDispatch::DispatchEventToCGuide(event, Value()); }
    // The step is set before the frame starts, so that it counts for this very frame, and the
    // guides update last to see the new time.
    static void Frame(float seconds) {
        Clock::SetFixedDelta(seconds);
        Clock::StartFrame();
        Guides().Update();
    }

    static void ShowAll() {
        ProfilerHelper::StartWatch(); // what is shown has the rest of the frame
        Singleton<AsyncShowCenter>::GetInstance()->Update();
    }

    // "functions" are those of the guides' scripts.
    void LoadGuides(const std::string& functions) {
        // The test's functions are pasted behind the defaults and into the same chunk, so they can
        // use Raise, A and B, and A.OnGuideActionStart written there replaces the default. A
        // replaced callback no longer logs its word. Events by name are logged with their
        // arguments, as in "name,true,1234 ".
        m_Files["LuaRoot.lua"] = R"(
            LuaRoot = {}
            log = ""
            local function Raise(name) Game.Events.GameEventDispatch.DispatchEventToCGuide(name, nil) end
            local A, B = {}, {}
            for name, guide in pairs({A = A, B = B}) do
                for _, call in ipairs({"Start", "Tick", "Finish", "Failed"}) do
                    guide["OnGuideAction" .. call] = function() log = log .. name .. call .. " " end
                end
            end
            )" + functions + R"(
            local tabs = {A = A, B = B}
            function LuaRoot.OnEventListenByEventName(name, ...)
                log = log .. name
                for i = 1, select("#", ...) do log = log .. "," .. tostring((select(i, ...))) end
                log = log .. " "
            end
            function LuaRoot.OnEventListenByTabAndFunc(tab, func, ...)
                if tab == "Log" then
                    local was = log
                    log = ""
                    assert(was == func, was)
                elseif tabs[tab] then
                    tabs[tab][func](...)
                end
            end
        )";
        ASSERT_TRUE(m_Manager.LoadFile());
    }
    // What was noted since the last time, and no error.
    void ExpectLog(const std::string& log) {
        // Lua makes the comparison: the expected text travels as the function name under the tab
        // "Log", and a mismatch comes back as an error that holds the real log. The log is emptied
        // before the assert, so one mismatch doesn't spill into the next check. Errors from
        // earlier calls are looked at first, to keep them apart.
        EXPECT_EQ(m_Errors.Take(), "");
        GameEventDispatch::DispatchEventToLWithLuaTabName("Log", log);
        EXPECT_EQ(m_Errors.Take(), "");
    }
};

// A finish or failure counts only for the current guide, so A's finish before its start and B's
// finish during A leave no word. A failure keeps A current, and its finish can still follow.
TEST_F(GuideTest, EventsLeadThroughTheChain) {
    LoadGuides("");
    Raise("GuideFinishEvent_A"); // nothing runs yet
    Raise("GuideStartEvent_A");
    Raise("GuideFinishEvent_B"); // of another guide
    Raise("GuideFailedEvent_A");
    ExpectLog("AStart AFailed ");
    Raise("GuideFinishEvent_A");
    ExpectLog("AFinish BStart ");
    Raise("GuideStartEvent_A"); // takes B's place without a word
    Raise("GuideStartEvent_B");
    Raise("GuideFinishEvent_B");
    ExpectLog("AStart BStart BFinish ");
    EXPECT_EQ(Guides().CurGuideAction(), nullptr);
    // The chain is over, and Update has to cope with having no guide.
    Frame(0.5f);
}

TEST_F(GuideTest, AGuideWithATimeFinishesByItselfOnce) {
    SetTableRows(
        "NewPlayerGuide",
        {{{"Id", "1"}, {"LuaFileName", "A"}, {"AutoTriggerNextGuideTime", "2500"}, {"NextGuideId", "2"}},
         {{"Id", "2"}, {"LuaFileName", "B"}, {"NextGuideId", "-1"}},
         {{"Id", "3"}, {"LuaFileName", "B"}}});
    // Row 3 names the script B just as row 2 does, so both would start on the same event and Init
    // reports the repeated one. The error is taken here because ExpectLog accepts none.
    Guides().Init();
    EXPECT_NE(m_Errors.Take().find("repeated, guideId: 3 eventName: GuideStartEvent_B"), std::string::npos);
    LoadGuides("");
    Raise("GuideStartEvent_A");
    // Five frames of 0.5 s make 2500 ms, and A still runs after them.
    for (int i = 0; i < 5; ++i)
        Frame(0.5f);
    ExpectLog("AStart ");
    // Three more seconds are longer than A's whole time, so a second finish would show up in the
    // log. B has no time of its own and stays current.
    for (int i = 0; i < 6; ++i)
        Frame(0.5f);
    ExpectLog("AFinish BStart ");
}

// A's finish is raised from within A's start callback, so the chain moves on while A is still
// being started, and B does the same. Once the outer call returns, neither may be taken for the
// current guide. The log has no start words because the replaced callbacks write none.
TEST_F(GuideTest, AStartScriptMayFinishTheWholeChain) {
    LoadGuides(R"(
        function A.OnGuideActionStart() Raise("GuideFinishEvent_A") end
        function B.OnGuideActionStart() Raise("GuideFinishEvent_B") end
    )");
    Raise("GuideStartEvent_A");
    ExpectLog("AFinish BFinish ");
    EXPECT_EQ(Guides().CurGuideAction(), nullptr);
    Frame(0.5f);
}

TEST_F(GuideTest, StepsWaitInOrderAndEndWithTheirGuide) {
    LoadGuides(R"(
        function A.OnGuideActionStart(guide)
            assert(guide.TabNewPlayerGuide.Id == 1)
            guide:ScriptEnableGuideActionTick(500, true, 0)
            guide:ScriptEnableGuideActionTick(500, false, 0)
            guide:ScriptEnableGuideActionTick(250, true, 0)
            guide:ScriptEnableGuideActionTick(625, true, 1000)
        end
        function A.OnGuideActionFinish(guide) guide:ScriptEnableGuideActionTick(1, true, 0) end
        function B.OnGuideActionStart(guide) guide:ScriptEnableGuideActionTick(0, true, 300) end
    )");
    // The steps were given out of order and run by their time: 250 ms, then the two at 500 in the
    // order given, then 625. The calls in the log are those at 375 and 500 ms.
    Raise("GuideStartEvent_A");
    Frame(0.25f); // the script is called from the next frame on
    ExpectLog("");
    Frame(0.125f);
    Frame(0.125f); // both steps for this time run, and the later one holds
    ExpectLog("ATick ATick ");
    // The step at 625 ms turns the calls on again, with 1000 ms between them: 750 ms later there
    // is none yet, 1250 ms later there is one.
    Frame(0.125f);
    Frame(0.75f);
    ExpectLog("");
    Frame(0.5f);
    ExpectLog("ATick ");
    Raise("GuideFinishEvent_A");
    Frame(0.25f);
    ExpectLog("");
    // B's step asks for 300 ms between calls. These two frames make 375 ms, enough for one call
    // and too little for two.
    Frame(0.25f);
    Frame(0.125f); // were A's last step still waiting, there would be a call in each frame
    ExpectLog("BTick ");
}

TEST_F(GuideTest, PanelsAreToldWhatToShowAndHowToFinish) {
    LoadGuides(R"(
        function A.OnGuideActionStart(guide)
            guide:ScriptShowCommonTextGuideUI(0, true, 1234)
            guide:ScriptShowSkillBtnGuideUI(0, true, "p", "s", true, false)
            guide:ScriptShowStepTextGuideUI(0, false, 1, 2)
            guide:ScriptShowBubbleTextGuideUI(0, true, 1, true) -- nobody is there to speak
            guide:ScriptShowWeaponChangeDragGuideUI(0, true, "a", "b", "c", "d")
        end
        function B.OnGuideActionStart(guide)
            guide:ScriptShowWeaponChangeDragGuideUI(0, false, "a", "b", "c", "d")
        end
    )");
    Raise("GuideStartEvent_A");
    ShowAll();
    // The text, skill and weapon panels receive GuideFinishEvent_A, the event that leads the chain
    // on when it is raised. Its place differs: it stands before 1234 for the text but last for the
    // skill button. The bubble leaves no word at all.
    ExpectLog("UI_GuideEvent_ShowCommonTextGuide,true,GuideFinishEvent_A,1234 "
              "UI_GuideEvent_ShowSkillGuide,true,p,s,true,false,GuideFinishEvent_A "
              "UI_GuideEvent_ShowStepTextGuide,false,1,2 "
              "UI_GuideEvent_ShowWeaponChangeDragGuide,true,GuideFinishEvent_A,a,b,c,d ");
    // Weapon 3 fails A but keeps it current, and 4 finishes it. The second 4 must find A no longer
    // listening, or AFinish would appear twice. B's event that hides the panel isn't in the log,
    // since ShowAll isn't called again.
    CCEventDefine::GU_ChangeWeaponEvent.Dispatch(3);
    ExpectLog("AFailed ");
    CCEventDefine::GU_ChangeWeaponEvent.Dispatch(4);
    CCEventDefine::GU_ChangeWeaponEvent.Dispatch(4);
    ExpectLog("AFinish ");
}

TEST_F(GuideTest, AHiddenStickIsLetGo) {
    LoadGuides(R"(
        function A.OnGuideActionStart(guide)
            guide:ScriptEnableFullScreenMaskUI(0, false)
            guide:ScriptShowMoveGuideUI(0, true, "p", "s")
        end
        function B.OnGuideActionStart(guide)
            guide:ScriptEnableFullScreenMaskUI(0, true)
            guide:ScriptShowMoveGuideUI(0, false, "p", "s")
        end
    )");
    struct Stick {
        void Reset() { ++count; }
        int count = 0;
    } stick;
    // Declared after stick and so destroyed before it; the other way round it would outlive the
    // object it points to.
    Listening listening;
    listening.To<&Stick::Reset>(CCEventDefine::UI_ResetJoyStick, &stick);
    Raise("GuideStartEvent_A");
    ShowAll();
    EXPECT_EQ(stick.count, 0);
    // B covers the screen and hides the move panel, and each of the two lets go of the stick once,
    // hence the count of 2. A's opposite calls left it at 0.
    Raise("GuideFinishEvent_A");
    ShowAll();
    EXPECT_EQ(stick.count, 2);
    EXPECT_EQ(m_Errors.Take(), "");
}

} // namespace
} // namespace client
