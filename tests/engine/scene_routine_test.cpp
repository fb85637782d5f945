/*
 * Checks when routines and delayed calls go on within a frame, and what ends them. Host logs "|"
 * in Update and "late" in LateUpdate, so the record shows on which side of these calls something
 * ran. Steps passes through several kinds of waits, and Outer waits for another routine. Expected
 * frame counts follow from the fixture's frame of 0.1 seconds.
 */
#include "engine/scene_fixture.h"

namespace client {

namespace {

// It ends when a test sets the flag, so the test decides in which frame the waiting routine goes
// on.
struct ManualOperation : AsyncOperation {
    bool IsDone() const override { return isDone; }
    bool isDone = false;
};

class Host : public Component {
    CLIENT_COMPONENT(Host, Component)
public:
    void Tick() { SceneTest::Log("tick"); }
    void Update() override { SceneTest::Log("|"); }
    void LateUpdate() override { SceneTest::Log("late"); }
};
CLIENT_COMPONENT_FIELDS(Host)

class SceneRoutineTest : public SceneTest {
protected:
    SceneRoutineTest() : m_Host(Node::Create("host")->AddComponent<Host>()) {}
    Ref<Host> m_Host;
};

// The name is taken by value, since the routine keeps using it after the caller's argument is
// gone. The digits number the stretches between the waits.
Routine Steps(std::string name) {
    SceneTest::Log(name + "1");
    co_await NextFrame();
    SceneTest::Log(name + "2");
    co_await FrameEnd();
    SceneTest::Log(name + "3");
    co_await Seconds(0.25f);
    SceneTest::Log(name + "4");
}

TEST_F(SceneRoutineTest, GoesOnWhenItsWaitIsOver) {
    Routine routine = Steps("r");
    // Creating a routine runs none of its body; StartRoutine then runs it up to the first wait at
    // once.
    EXPECT_EQ(Take(), "");
    m_Host->StartRoutine(routine);
    EXPECT_EQ(Take(), "r1");
    // NextFrame goes on between Update and LateUpdate, and FrameEnd after LateUpdate of the same
    // frame.
    EXPECT_EQ(Frames(), "| r2 late r3");
    // The wait of 0.25 seconds began at the end of the first frame. Two more frames make 0.2,
    // which is too short, and the third makes 0.3.
    EXPECT_EQ(Frames(2), "| late | late");
    EXPECT_FALSE(routine.IsDone());
    EXPECT_EQ(Frames(), "| r4 late");
    EXPECT_TRUE(routine.IsDone());
}

TEST_F(SceneRoutineTest, WaitsForOperationsAndFixedSteps) {
    auto operation = std::make_shared<ManualOperation>();
    // The operation is passed as a parameter and not captured. The lambda is a temporary that is
    // gone after this statement, and its captures with it, while parameters are kept with the
    // routine.
    m_Host->StartRoutine([](std::shared_ptr<ManualOperation> loading) -> Routine {
        co_await loading;
        SceneTest::Log("loaded");
        co_await loading; // done, so there is nothing to wait for
        co_await FixedStep();
        SceneTest::Log("step");
        co_await FixedStep();
        SceneTest::Log("step");
    }(operation));
    EXPECT_EQ(Frames(), "| late");
    operation->isDone = true;
    EXPECT_EQ(Frames(), "| loaded late");
    // Fixed steps run before Update, and one frame of 0.1 seconds holds at least two of them, so
    // both waits end in this frame.
    EXPECT_EQ(Frames(), "step step | late");
}

// Waiting for a routine that hasn't started yet starts it, which is why "i1" follows "before" at
// once.
Routine Outer(Routine inner) {
    SceneTest::Log("before");
    co_await inner;
    SceneTest::Log("after");
}

TEST_F(SceneRoutineTest, WaitsForAnotherToEnd) {
    m_Host->StartRoutine(Outer(Steps("i")));
    EXPECT_EQ(Take(), "before i1");
    EXPECT_EQ(Frames(4), "| i2 late i3 | late | late | i4 after late");

    // One that runs already is waited for, and one that ends at once doesn't cost a frame.
    Routine running = m_Host->StartRoutine(Steps("i"));
    m_Host->StartRoutine(Outer(running));
    m_Host->StartRoutine(Outer([]() -> Routine { co_return; }()));
    // The first Outer logs "before" and waits for the running routine. The second finds its inner
    // one ended at once and logs both words without waiting.
    EXPECT_EQ(Take(), "i1 before before after");
    EXPECT_EQ(Frames(4), "| i2 late i3 | late | late | i4 after late");
}

TEST_F(SceneRoutineTest, StoppingEndsWhatItWaitsFor) {
    Routine inner = Steps("i");
    Routine outer = m_Host->StartRoutine(Outer(inner));
    // The inner routine was started by the wait, so it ends with the outer one. One that was
    // started on its own goes on, as the failure test below shows.
    m_Host->StopRoutine(outer);
    EXPECT_TRUE(outer.IsDone());
    EXPECT_TRUE(inner.IsDone());

    m_Host->StartRoutine(Steps("a"), "name");
    m_Host->StartRoutine(Steps("b"));
    m_Host->StartRoutine(Steps("c"), "name");
    Take();
    // Several routines may share a name, and all of them stop: "a" and "c" end here, while "b" has
    // no name and goes on.
    m_Host->StopRoutines("name");
    EXPECT_EQ(Frames(), "| b2 late b3");
    m_Host->StopAllRoutines();
    // "b" was waiting out its 0.25 seconds. Four frames would have been enough for "b4", so its
    // absence shows that it was stopped.
    EXPECT_EQ(Frames(4), "| late | late | late | late");
}

// As a local of a routine it logs "left" when the routine's locals are destroyed, also if the body
// never reaches its end.
struct Farewell {
    ~Farewell() { SceneTest::Log("left"); }
};

// A thread may belong to it.
TEST_F(SceneRoutineTest, AStoppedOneKeepsNoOperation) {
    auto loading = std::make_shared<ManualOperation>();
    const std::weak_ptr<ManualOperation> left = loading;
    // The pointer is moved in, so the test itself holds no share. The handle stays alive to the
    // end of the test, hence it is the stop, and not the loss of the handle, that must release the
    // operation.
    const Routine routine = [](std::shared_ptr<ManualOperation> operation) -> Routine {
        co_await operation;
    }(std::move(loading));
    m_Host->StartRoutine(routine);
    EXPECT_FALSE(left.expired());
    m_Host->StopRoutine(routine);
    EXPECT_TRUE(left.expired());
}

TEST_F(SceneRoutineTest, EndsWithItsHost) {
    auto forever = []() -> Routine {
        Farewell farewell;
        for (;;)
            co_await NextFrame();
    };
    m_Host->StartRoutine(forever());
    m_Host->SetEnabled(false);
    // Disabling the component silences its updates but doesn't end the routine, or "left" would be
    // here. Hiding the node does end it.
    EXPECT_EQ(Frames(), "");
    m_Host->GetNode()->SetActive(false);
    EXPECT_EQ(Take(), "left");

    EXPECT_TRUE(m_Host->StartRoutine(forever()).IsDone());
    EXPECT_THAT(m_Errors.Take(), testing::HasSubstr("\"host\" is hidden"));
    // The routine was refused before its body began, so there was no Farewell to log "left".
    EXPECT_EQ(Take(), "");

    // One that ends its own host runs on to its next wait.
    m_Host->GetNode()->SetActive(true);
    m_Host->StartRoutine([](Ref<Host> host) -> Routine {
        Farewell farewell;
        co_await NextFrame();
        host->GetNode()->DestroyNow();
        SceneTest::Log("still");
        co_await NextFrame();
        SceneTest::Log("never");
    }(m_Host));
    // The body can't be destroyed while it is running, so "left" comes at the next wait, after
    // "still". The host is still disabled from above, hence no "|" and no "late".
    EXPECT_EQ(Frames(), "still left");
    EXPECT_EQ(Frames(), "");
}

TEST_F(SceneRoutineTest, AFailureEndsItAndReachesWhoWaits) {
    auto fail = []() -> Routine {
        co_await NextFrame();
        throw std::runtime_error("lost");
    };
    m_Host->StartRoutine(fail(), "loading");
    m_Host->StartRoutine([](Routine inner) -> Routine {
        try {
            co_await inner;
        } catch (const std::runtime_error& error) {
            SceneTest::Log(error.what());
        }
    }(fail()));
    // Both routines fail in this frame, but the error is logged just for the one nobody waits for.
    // The other's exception comes out of co_await in the routine that waits.
    EXPECT_EQ(Frames(), "| lost late");
    const std::string error = "Host.(routine loading) on \"host\" failed: lost\n";
    EXPECT_EQ(m_Errors.Take(), error);

    // It is logged again once nobody waits any more.
    Routine running = m_Host->StartRoutine(fail(), "loading");
    // This stops the waiting routine and not the running one, which fails in the next frame with
    // nobody left to catch it.
    m_Host->StopRoutine(m_Host->StartRoutine(Outer(running)));
    Frames();
    EXPECT_EQ(m_Errors.Take(), error);
}

TEST_F(SceneRoutineTest, DelayedCallsAlsoReachHiddenHosts) {
    // After one frame 0.1 seconds have passed, after two 0.2, so the call comes in the second.
    m_Host->CallLater<&Host::Tick>(0.15f);
    m_Host->GetNode()->SetActive(false);
    EXPECT_EQ(Frames(), "");
    EXPECT_EQ(Frames(), "tick");
    EXPECT_EQ(Frames(3), "");

    m_Host->CallRepeating<&Host::Tick>(0.05f, 0.06f); // twice in the second frame
    // The calls are due at 0.05, 0.11 and 0.17, and the next one at 0.23 lies beyond the two
    // frames.
    EXPECT_EQ(Frames(2), "tick tick tick");
    m_Host->CancelCalls<&Host::Tick>();
    EXPECT_EQ(Frames(), "");
    // An interval of 0 means once a frame; counting due times with it would never get past the
    // present.
    m_Host->CallRepeating<&Host::Tick>(0, 0);
    EXPECT_EQ(Frames(2), "tick tick");
    m_Host->DestroyNow();
    EXPECT_EQ(Frames(2), "");

    // Short intervals still count after days.
    Clock::SetFixedDelta(400'000);
    Clock::StartFrame();
    Clock::SetFixedDelta(0.125f);
    Component* late = Node::Create("late")->AddComponent<Host>();
    // At 400,000 seconds neighbouring float values are 1/32 of a second apart, so a due time kept
    // as a float would not move when 0.01 is added. A frame of 0.125 seconds has room for several
    // calls.
    late->CallRepeating<&Host::Tick>(0, 0.01f);
    EXPECT_THAT(Frames(), testing::HasSubstr("tick tick"));
}

} // namespace

} // namespace client
