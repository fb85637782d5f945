/*
 * Lets tests check the order of engine calls as one line of text. Components and routines append
 * words through Log, Frames runs whole engine frames, and Take hands the record over and empties
 * it, so a comparison covers what happened since the one before. The record is static and outlives
 * each test, which is why the constructor empties it.
 */
#pragma once

#include "core/clock.h"
#include "engine/engine.h"
#include "engine/scene/node_tree.h"
#include "support/error_lines.h"

#include <gmock/gmock.h>

namespace client {

inline void ExpectNear(const Vector3& actual, const Vector3& expected) {
    EXPECT_LT(Distance(actual, expected), 1e-4f)
        << actual.x << " " << actual.y << " " << actual.z << " instead of " << expected.x << " " << expected.y
        << " " << expected.z;
}

// An empty world, frames of a tenth of a second, and a record of what happened.
class SceneTest : public testing::Test {
public:
    static std::string Take() { return std::exchange(s_Log, {}); }
    // The blank goes between entries and not before the first, so "a" and "b" give "a b".
    static void Log(const std::string& entry) { s_Log += (s_Log.empty() ? "" : " ") + entry; }

protected:
    SceneTest() {
        NodeTree::Clear();
        // This follows the clearing of the nodes, since a Recorder that is destroyed there still
        // logs.
        Take();
        Clock::SetSource(nullptr);
        Clock::SetFixedDelta(0.1f);
    }
    ~SceneTest() override {
        NodeTree::Clear();
        Clock::SetSource(nullptr);
    }

    // The record of so many frames.
    static std::string Frames(int32_t count = 1) {
        for (int32_t i = 0; i < count; ++i)
            Engine::RunFrame();
        // Entries logged before the first of these frames are returned too, unless a test has
        // called Take() in between.
        return Take();
    }

    ErrorLines m_Errors;

private:
    static inline std::string s_Log;
};

// Records each of its calls as "name.call".
class Recorder : public Component {
    CLIENT_COMPONENT(Recorder, Component)
public:
    void Awake() override { Record("awake"); }
    void OnEnable() override { Record("enable"); }
    void Start() override { Record("start"); }
    void Update() override { Record("update"); }
    void LateUpdate() override { Record("late"); }
    void OnDisable() override { Record("disable"); }
    void OnDestroy() override { Record("destroy"); }
    void OnPause(bool isPaused) override { Record(isPaused ? "pause" : "resume"); }
    void OnQuit() override { Record("quit"); }

    std::function<void(const std::string& call)> m_OnCall;

private:
    void Record(const std::string& call) {
        // The entry is written before the callback runs, so whatever the callback sets off is
        // recorded after the call that caused it.
        SceneTest::Log(GetNode()->Name() + "." + call);
        if (m_OnCall)
            m_OnCall(call);
    }
};

} // namespace client
