/*
 * Loads the application's first scene for a test and lets the test drive the engine frame by
 * frame. SetUp puts the device in place before the scene is loaded; the test then calls Launch and
 * goes on with Frames or Until. Much of the state belongs to the process and not to the fixture,
 * so TearDown has to clear it by hand.
 */
#pragma once

#include "app/hosts/running_client.h"
#include "app/procedure/procedure_state_launch.h"
#include "core/game_setting.h"
#include "engine/engine.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/scene_loader.h"
#include "support/error_lines.h"
#include "support/wait_until.h"
#include "support/whole_frames.h"

#include <gmock/gmock.h>

namespace client {

// Fixed answers, and setters that do nothing, so the settings don't depend on the machine that
// runs the test.
struct PlainDevice : GameSettingHost {
    int32_t ScreenWidth() override { return 1280; }
    int32_t ScreenHeight() override { return 720; }
    int32_t ProcessorFrequency() override { return 2000; }
    int32_t SystemMemorySize() override { return 8000; }
    void SetTargetFrameRate(int32_t) override {}
    void SetQualityLevel(int32_t) override {}
    void KeepScreenAwake() override {}
    void DisablePortraitRotation() override {}
    void SetResolution(int32_t, int32_t) override {}
    void SetLanguage(int32_t) override {}
    void UpdateSceneSetting() override {}
    bool IsOpenHighFrames() override { return false; }
    bool IsOpenFantasticQuality() override { return false; }
    void SetOpenFantasticQuality(bool) override {}
};

// The application with the packed data of this build.
class ApplicationFixture : public testing::Test {
protected:
    void SetUp() override {
        // That the managers stand and the launch is over holds as long as the process, so a second
        // application would wait for them for ever.
        ASSERT_FALSE(ProcedureState_Launch::IsSuccess()) << "an application starts once in a process; ctest, "
                                                            "and so ./test, gives each test one of its own";
        GameSetting::SetHost(&m_Device);
        SceneLoader::Load("Lobby");
    }
    // GoogleTest calls this even when the assertion in SetUp fails, so each step must also work
    // with nothing loaded. The host is reset because m_Device goes away with the fixture.
    void TearDown() override {
        ProcedureState_Launch::Stop();
        NodeTree::Clear();
        SceneLoader::Clear();
        GameSetting::SetHost(nullptr);
    }

    static void Frames(int32_t count) {
        for (int32_t i = 0; i < count; ++i)
            Engine::RunFrame();
    }
    template <typename F>
    static bool Until(F isTrue) {
        return WaitUntil(isTrue, &Engine::RunFrame);
    }
    static bool Launch() {
        return Until([] { return ProcedureState_Launch::IsSuccess(); });
    }

    // Built in this order before SetUp and destroyed in reverse after TearDown.
    WholeFrames m_WholeFrames;
    BundledAssets m_Assets;
    ClientHosts m_Hosts;
    PlainDevice m_Device;
    ErrorLines m_Errors;
};

} // namespace client
