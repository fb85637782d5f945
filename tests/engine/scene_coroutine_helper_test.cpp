/*
 * Checks how CoroutineHelper runs plain functions and routines and how their end reaches an
 * AsyncProcessInfo. The fixture installs a Recorder as the host, and the tests then step whole
 * frames and compare the process as text. A process that is done without "well" stands for a
 * failure, whether the work said so, threw or was stopped.
 */
#include "engine/scene/coroutine_helper.h"
#include "engine/scene_fixture.h"

#include <stdexcept>

namespace client {

namespace {

class CoroutineHelperTest : public SceneTest {
protected:
    CoroutineHelperTest() {
        CoroutineHelper::SetHost(Node::Create("application")->AddComponent<Recorder>());
        // Adding the Recorder has logged calls of its own, which would otherwise turn up in the
        // first comparison.
        Take();
    }

    static std::string StateOf(const AsyncProcessInfo& process) {
        return std::string(process.IsDone() ? "done" : "going") + (process.IsSuccess() ? " well" : "");
    }
    static void OnEnd() { Log("end"); }

    std::shared_ptr<AsyncProcessInfo> m_Process = std::make_shared<AsyncProcessInfo>();
};

// The parameters are taken by value because the body goes on a frame later, when the caller's
// arguments may be gone.
Routine Work(std::shared_ptr<AsyncProcessInfo> process, std::function<void()> end) {
    co_await NextFrame();
    if (process)
        process->FinishProcess(true);
    if (end)
        end();
}

TEST_F(CoroutineHelperTest, AFunctionRunsAtOnceAndItsProcessEndsAFrameLater) {
    for (bool isGood : {true, false}) {
        auto work = [&] {
            Log("work");
            return isGood;
        };
        CoroutineHelper::StartAsyncProcess(work, MyAction<>::Of<&CoroutineHelperTest::OnEnd>(), m_Process);
        // Both passes share one process, so "going" in the second pass also shows that a new start
        // resets a process that was done.
        EXPECT_EQ(Take() + " " + StateOf(*m_Process), "work going");
        // The host logs its own calls in the same frame, hence the search for a part of the
        // record.
        EXPECT_THAT(Frames(), testing::HasSubstr("end"));
        EXPECT_EQ(StateOf(*m_Process), isGood ? "done well" : "done");
    }
}

TEST_F(CoroutineHelperTest, ARoutineTellsItsOutcome) {
    auto fail = [] { throw std::runtime_error("broken"); };
    struct Case {
        Routine routine;
        std::string outcome;
    };
    // An empty routine counts as a success, while one that ends without finishing its process
    // counts as a failure. The last case reports success first and then throws, and the exception
    // outweighs the report.
    const Case cases[] = {{{}, "done well"},
                          {Work(m_Process, nullptr), "done well"},
                          {Work(nullptr, nullptr), "done"},
                          {Work(m_Process, fail), "done"}};
    for (const Case& c : cases) {
        CoroutineHelper::StartAsyncProcess(c.routine, {}, m_Process);
        Frames(2);
        EXPECT_EQ(StateOf(*m_Process), c.outcome);
    }
    EXPECT_THAT(m_Errors.Take(), testing::HasSubstr("broken"));
}

TEST_F(CoroutineHelperTest, WhatIsStoppedHasFailed) {
    Routine work = Work(m_Process, nullptr);
    CoroutineHelper::StartCoroutine("work", work);
    // The routine runs already under its key, so the process follows it from here. Stopping the
    // key comes before the routine's FinishProcess(true), and the process is done without a frame
    // in between.
    CoroutineHelper::StartAsyncProcess(work, {}, m_Process);
    EXPECT_EQ(StateOf(*m_Process), "going");
    CoroutineHelper::StopCoroutine("work");
    EXPECT_EQ(StateOf(*m_Process), "done");
}

TEST_F(CoroutineHelperTest, KeysStopRoutines) {
    for (const char* key : {"kept", "stopped"})
        CoroutineHelper::StartCoroutine(key, Work(nullptr, [key] { Log(key); }));
    CoroutineHelper::StopCoroutine("stopped");
    // A key that nothing runs under must neither throw nor disturb the routine under "kept".
    CoroutineHelper::StopCoroutine("unknown");
    EXPECT_THAT(Frames(),
                testing::AllOf(testing::HasSubstr("kept"), testing::Not(testing::HasSubstr("stopped"))));
}

} // namespace
} // namespace client
