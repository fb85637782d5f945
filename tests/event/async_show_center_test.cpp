/*
 * Queues show actions as the game logic would and checks which of them an Update hands to the
 * handlers, and in what order. The handlers turn each record into a text "object/second
 * number,values" in s_Shown, and Expect runs one Update, compares and empties that list. Turn,
 * replay and reconnection come from the Lockstep object, and time from the fake clock, so an
 * Update runs out of time just when a test says so. The last test steps PreShowDetector instead.
 * Handlers sit in singletons, which have to be released after each test.
 */
#include "event/async_show_center.h"

#include "core/profiler_helper.h"
#include "event/game_event_manager.h"
#include "event/lockstep_view.h"
#include "event/pre_show_detector.h"
#include "support/error_lines.h"
#include "support/fake_clock.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using Type = ShowActionType;
constexpr ObjType TRIBE{1}, SUMMONED{6};

// Makes itself the current view while it lives. The tests set its fields directly, between
// queueing and updating.
struct Lockstep : LockstepView {
    Lockstep() { Set(this); }
    ~Lockstep() override { Set(nullptr); }
    bool IsOnReplaying() const override { return isReplaying; }
    bool Reconnecting() const override { return isReconnecting; }
    uint32_t CurProcessTurnId() const override { return turn; }
    bool IsOverSyncShowDelayTime() const override { return isLate; }
    bool isReplaying = false, isReconnecting = false, isLate = false;
    uint32_t turn = 0;
};

std::vector<std::string> s_Shown;
// Called after a record has been noted, so a test can let time pass or throw from within a
// handler.
std::function<void()> s_OnShow;

class AsyncShowCenterTest : public testing::Test {
protected:
    void SetUp() override {
        s_Shown.clear();
        s_OnShow = nullptr;
        // Other types have no handler here, so an OBJ_SHOW_BEGIN leaves no trace in s_Shown.
        for (Type type : {Type::OBJ_PLAY_ANIM, Type::OBJ_CREATE, Type::OBJ_PLAY_SOUND, Type::UI_SHOW}) {
            Processer().RegisterAction(type, [](const ShowActionData& data) {
                std::string text = std::to_string(data.ObjId) + "/" + std::to_string(data.IntParam2);
                for (const Value& value : data.ObjectParamArr)
                    text += "," + value.ToText();
                s_Shown.push_back(text);
                if (s_OnShow)
                    s_OnShow();
            });
        }
        m_Center.Init();
        // Starts measuring the frame's time, which Update must not exceed.
        ProfilerHelper::StartWatch();
    }
    void TearDown() override { Processer().Release(); }
    static ShowActionProcesser& Processer() { return *Singleton<ShowActionProcesser>::GetInstance(); }
    void Expect(std::vector<std::string> shown) {
        m_Center.Update();
        EXPECT_EQ(s_Shown, shown);
        s_Shown.clear();
    }
    ErrorLines m_Log;
    Lockstep m_Lockstep;
    FakeClock m_Clock;
    AsyncShowCenter m_Center;
};

TEST_F(AsyncShowCenterTest, RunsInOrderAndHoldsSummonedUnitsBackByATurn) {
    m_Center.EnqueueActionWithValues(Type::OBJ_PLAY_ANIM, 1, SUMMONED); // turn 0 gives no stamp
    m_Lockstep.turn = 10;
    // Queued in turn 10 for a summoned unit, so it is still held back in turn 11 and comes in turn
    // 12, after everything queued behind it.
    m_Center.EnqueueActionWithValues(Type::OBJ_PLAY_ANIM, 2, SUMMONED, 5, 6);
    // A creation isn't held back, even for a summoned unit.
    m_Center.EnqueueActionByObj(Type::OBJ_CREATE, 3, SUMMONED, {"model", 1.5f});
    m_Center.EnqueueActionByObj(Type::OBJ_PLAY_ANIM, 4, TRIBE, {});
    m_Center.EnqueueAction(Type::OBJ_SHOW_BEGIN, {});
    m_Center.EnqueueAction(Type::UI_SHOW, {1});
    m_Lockstep.turn = 11;
    Expect({"1/-1", "3/-1,model,1.5", "4/-1", "-1/-1,1"});
    m_Lockstep.turn = 12;
    m_Center.EnqueueAction(Type::UI_SHOW, {2});
    // The record held back comes before the one just queued.
    Expect({"2/6", "-1/-1,2"});
}

TEST_F(AsyncShowCenterTest, ShowsNothingQueuedDuringReplayAndReconnection) {
    m_Lockstep.isReplaying = true;
    // A sound queued during a replay is dropped for good, while the animation below waits until
    // replay and reconnection are over.
    m_Center.EnqueueActionWithValues(Type::OBJ_PLAY_SOUND, 1, TRIBE);
    m_Center.EnqueueActionWithValues(Type::OBJ_PLAY_ANIM, 2, TRIBE);
    m_Center.EnqueueImmediateAction(Type::UI_SHOW, {3});
    Expect({"-1/-1,3"});
    m_Lockstep.isReplaying = false;
    m_Lockstep.isReconnecting = true;
    Expect({});
    m_Lockstep.isReconnecting = false;
    Expect({"2/-1"});
}

TEST_F(AsyncShowCenterTest, StopsWhenTheFramesTimeIsUsedUp) {
    for (int i = 0; i < 3; ++i)
        m_Center.EnqueueActionWithValues(Type::OBJ_PLAY_ANIM, i, TRIBE);
    // Each record takes 20 ms, and after two of them, 40 ms, no third is begun.
    s_OnShow = [&] { m_Clock.nanoseconds += 20'000'000; };
    Expect({"0/-1", "1/-1"});
    m_Lockstep.turn = 5;
    m_Center.EnqueueActionWithValues(Type::OBJ_PLAY_ANIM, 9, SUMMONED);
    m_Lockstep.turn = 8;
    // The held record is due by now, but the time is still used up, as the watch wasn't started
    // again.
    Expect({}); // not one, and none is lost
    ProfilerHelper::StartWatch();
    // With new time the held record goes first, then the one left over from the first Update.
    Expect({"9/-1", "2/-1"});
}

TEST_F(AsyncShowCenterTest, HandlersMayQueueAndCleanUp) {
    std::string longName(60, 'e');
    Singleton<GameEventManager>::GetInstance()->RegisterEventHandler(longName, [&](Args args) {
        // Drops the action queued behind this event, and must leave alone the arguments the
        // handler is still using: args[0] is read after it. The long strings make sure they own
        // memory.
        m_Center.CleanUp();
        for (int i = 0; i < 6000; ++i) // more than there is room for
            m_Center.EnqueueAction(Type::UI_SHOW, {std::string(40, 'n'), i});
        s_Shown.push_back(args[0].ToText());
    });
    m_Center.EnqueueC2CEventAction(longName, {std::string(30, 'v')});
    m_Center.EnqueueAction(Type::UI_SHOW, {1});
    // What a handler queues waits for the next Update.
    Expect({std::string(30, 'v')});
    m_Center.Update();
    ASSERT_EQ(s_Shown.size(), 6000u);
    EXPECT_EQ(s_Shown.back(), "-1/-1," + std::string(40, 'n') + ",5999");
    // The handler refers to this test's objects and must not outlive them.
    Singleton<GameEventManager>::GetInstance()->Release();
}

TEST_F(AsyncShowCenterTest, AFailingHandlerCostsItsRecordOnly) {
    s_OnShow = [] { throw std::runtime_error("no model"); };
    m_Center.EnqueueAction(Type::UI_SHOW, {1});
    m_Center.EnqueueAction(Type::UI_SHOW, {2});
    // Both texts were noted before the handlers threw, which shows that the second record still
    // had its turn.
    Expect({"-1/-1,1", "-1/-1,2"});
    const std::string errors = m_Log.Take();
    EXPECT_TRUE(
        errors.starts_with("ProcessAction Throw Exception, Msg: std::runtime_error: no model StackTrace: "))
        << errors;
}

TEST_F(AsyncShowCenterTest, PreShowHoldsOnAfterADelay) {
    Clock::SetFixedDelta(0.5f);
    // One frame start serves all the Updates below, each of which counts 0.5 s.
    Clock::StartFrame();
    auto framesOn = [&](int frames) {
        int on = 0;
        for (int i = 0; i < frames; ++i) {
            PreShowDetector::Update();
            on += PreShowDetector::IsNeedPreShow();
        }
        return on;
    };
    std::vector<int32_t> runs;
    auto note = [&](std::span<const int32_t, TIME_EVENT_PARAMS> p) { runs.push_back(p[0]); };
    PreShowDetector::Start();
    PreShowDetector::PushPreShowEvent(600, note, 5);
    EXPECT_EQ(framesOn(4), 0);
    // The event was due after 600 ms, so it ran once within these 2 s.
    EXPECT_EQ(runs, (std::vector<int32_t>{5}));
    m_Lockstep.isLate = true;
    EXPECT_EQ(framesOn(6), 6);
    m_Lockstep.isLate = false;
    // 6 late frames and these 5 make 5.5 s, the first sum above 5 s.
    EXPECT_EQ(framesOn(20), 5); // until more than 5 s have come together
    m_Lockstep.isLate = true;
    EXPECT_EQ(framesOn(2), 2);
    m_Lockstep.isLate = false;
    // The 5 s are used up, so nothing is held on to when the delay ends a second time.
    EXPECT_EQ(framesOn(2), 0);
    PreShowDetector::PushPreShowEvent(1, note, 6);
    // Also drops the event just pushed: its 6 never gets into runs.
    PreShowDetector::Stop();
    m_Lockstep.isLate = true;
    EXPECT_EQ(framesOn(2), 0);
    EXPECT_EQ(runs.size(), 1u);
    Clock::SetFixedDelta(0);
}

} // namespace
} // namespace client
