/*
 * Checks how named events travel from a dispatch call to C++ handlers or to a script receiver. The
 * handlers used here write what they were given into a list of texts in the fixture, so the order
 * of calls and the shape of the arguments are compared in one go. The event manager is a singleton
 * and outlives a test, which is why the fixture releases it after every one.
 */
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "event/game_event_manager.h"
#include "support/error_lines.h"

#include <gtest/gtest.h>

namespace client {
namespace {

GameEventManager& Events() {
    return *Singleton<GameEventManager>::GetInstance();
}

// Ends each value with a semicolon, so {1, "x", true} gives "1;x;True;" and a single null gives
// ";", which tells it from no arguments at all.
std::string Join(Args args) {
    std::string text;
    for (const Value& value : args)
        text += value.ToText() + ";";
    return text;
}

class GameEventTest : public testing::Test {
protected:
    // The handlers capture the fixture, so they must leave the singleton before the fixture is
    // destroyed.
    void TearDown() override { Events().Release(); }
    EventHandler Note(const std::string& name) {
        return [this, name](Args args) { m_Calls.push_back(name + ":" + Join(args)); };
    }
    std::vector<std::string> m_Calls;
    ErrorLines m_Log;
};

// The constant UI_MainPlayerBorn stands for the name "MainPlayerBorn", so the last dispatch, which
// spells out the constant, reaches nobody: seven dispatches, six calls. A lone nullptr means no
// arguments here. The Guide variant puts the event name first and wraps the rest in a list, hence
// "[7]".
TEST_F(GameEventTest, ArgumentLayouts) {
    Events().RegisterEventHandler(CCEventDefine::UI_MainPlayerBorn, Note("a"));
    GameEventDispatch::DispatchEventToC("MainPlayerBorn", {1, "x", true});
    GameEventDispatch::DispatchEventToC("MainPlayerBorn", 2.5f);
    GameEventDispatch::DispatchEventToC("MainPlayerBorn", nullptr);
    GameEventDispatch::DispatchEventToC("MainPlayerBorn");
    GameEventDispatch::DispatchEventToCGuide("MainPlayerBorn", 7);
    GameEventDispatch::DispatchEventToCGuide("MainPlayerBorn", nullptr);
    GameEventDispatch::DispatchEventToC("UI_MainPlayerBorn");
    EXPECT_EQ(m_Calls, (std::vector<std::string>{"a:1;x;True;", "a:2.5;", "a:", "a:", "a:MainPlayerBorn;[7];",
                                                 "a:MainPlayerBorn;"}));
    EXPECT_THROW(GameEventDispatch::DispatchEventToC(std::string_view()), ArgumentError);
}

// The loop copies each handler and registers it twice, yet each runs once, so copies count as the
// same handler. The failing cast and the empty handler are logged at dispatch, in the order of
// registration, and c still runs after them.
TEST_F(GameEventTest, RegistrationIsByIdentityAndFailuresStayInside) {
    EventHandler a = Note("a"), c = Note("c");
    EventHandler fails = [](Args args) { args[0].Get<std::string>(); };
    for (int i = 0; i < 2; ++i) {
        for (const EventHandler& handler : {a, fails, EventHandler(), c})
            Events().RegisterEventHandler("E", handler);
    }
    ValueList one{1};
    GameEventDispatch::DispatchEventToC("E", one);
    EXPECT_EQ(m_Calls, (std::vector<std::string>{"a:1;", "c:1;"}));
    const std::string errors = m_Log.Take();
    EXPECT_TRUE(errors.starts_with("HandlerEvent error for reason E: client::InvalidCastError: ")) << errors;
    EXPECT_NE(errors.find("HandlerEvent error for reason E: client::ArgumentError: "), std::string::npos)
        << errors;

    // A second removal and one under an unknown name must do nothing. Only c is left, which takes
    // the count from 2 to 3.
    Events().RemoveEventHandler("E", a);
    Events().RemoveEventHandler("E", a);
    Events().RemoveEventHandler("unknown", c);
    GameEventDispatch::DispatchEventToC("E", one);
    EXPECT_EQ(m_Calls.size(), 3u);
}

TEST_F(GameEventTest, TheListMayChangeUnderTheWalk) {
    EventHandler added = Note("added"), next = Note("next"), last = Note("last"), self;
    // The handler captures itself by reference, because it has to name itself for its own removal.
    self = [&](Args) {
        m_Calls.push_back("self");
        Events().RemoveEventHandler("E", self);
        Events().RegisterEventHandler("E", added);
    };
    Events().RegisterEventHandler("E", self);
    Events().RegisterEventHandler("E", next);
    Events().RegisterEventHandler("E", last);
    GameEventDispatch::DispatchEventToC("E");
    // Removing self at place 0 moves next into that place while the walk goes on to place 1, which
    // is last. The handler added at the end is still reached in the same walk.
    EXPECT_EQ(m_Calls, (std::vector<std::string>{"self", "last:", "added:"}))
        << "the next one is passed over";
    m_Calls.clear();
    GameEventDispatch::DispatchEventToC("E");
    EXPECT_EQ(m_Calls, (std::vector<std::string>{"next:", "last:", "added:"}));

    // Releasing the manager from within a handler must end the walk, so next doesn't run and the
    // count stays at 3.
    Events().RegisterEventHandler("R", [](Args) { Events().Release(); });
    Events().RegisterEventHandler("R", next);
    GameEventDispatch::DispatchEventToC("R");
    EXPECT_EQ(m_Calls.size(), 3u);
}

TEST_F(GameEventTest, ScriptEventsReachOnlyTheScripts) {
    struct Scripts : ScriptEventReceiver {
        void DispatchEventToL(std::string_view name, Args args) override {
            calls.push_back(std::string(name) + ":" + Join(args));
        }
        void DispatchEventToLWithLuaTabName(std::string_view tab, std::string_view func, Args args) override {
            calls.push_back(std::string(tab) + "." + std::string(func) + ":" + Join(args));
        }
        std::vector<std::string> calls;
    } scripts;
    // This C++ handler has the same event name as the script event below and must stay silent.
    Events().RegisterEventHandler("MainPlayerDie", Note("code"));
    // Without a receiver the event is dropped, so it's missing from the expected calls. Unlike in
    // DispatchEventToC, the nullptr sent next arrives as one null argument.
    GameEventDispatch::DispatchEventToL(CLEventDefine::UI_MainPlayerDie, 1);
    GameEventDispatch::SetScripts(&scripts);
    GameEventDispatch::DispatchEventToL(CLEventDefine::UI_MainPlayerDie, nullptr);
    GameEventDispatch::DispatchEventToL("E", 1, 2, 3, 4, 5, 6, 7);
    GameEventDispatch::DispatchEventToLWithLuaTabName("LuaRoot", CLEventDefine::UI_Start);
    GameEventDispatch::DispatchEventToLWithLuaTabName("LuaRoot", "Update", 1.5f);
    // The receiver is a local object, so the dispatcher must let go of it before the test returns.
    GameEventDispatch::SetScripts(nullptr);
    EXPECT_EQ(scripts.calls, (std::vector<std::string>{"MainPlayerDie:;", "E:1;2;3;4;5;6;7;",
                                                       "LuaRoot.Start:", "LuaRoot.Update:1.5;"}));
    EXPECT_TRUE(m_Calls.empty());
}

} // namespace
} // namespace client
