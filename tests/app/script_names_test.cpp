/*
 * Runs small Lua texts against the exposed application, where Run gives back an empty text if
 * nothing went wrong. One test looks for the names in script_names.txt, the other asks for the
 * device and the settings, with and without the login by account.
 */
#include "support/script_names.h"

#include "app/exposed/expose_application.h"
#include "config/running_scene.h"
#include "config/settings/global_config.h"
#include "lobby/user_preference_data.h"
#include "support/script_fixture.h"

namespace client {
namespace {

struct ApplicationScriptsTest : ScriptFixture {};

TEST_F(ApplicationScriptsTest, FindEveryName) {
    ExposeApplication();
    ASSERT_TRUE(Load(""));
    EXPECT_EQ(Run(LookForScriptNames("app/script_names.txt")), "");
}

TEST_F(ApplicationScriptsTest, AskTheDevice) {
    ExposeApplication();
    // A scene left over from another test could give another id than 0.
    RunningScene::Current() = {};
    for (bool isByAccount : {false, true}) {
        GlobalSettings settings;
        settings.CanShowAccountLogin = isByAccount;
        GlobalConfig::Use(settings);
        EXPECT_EQ(Run(R"(
            local Data, isByAccount = Game.Lua.LuaDataUtil, ...
            assert(Data.IsClientValid(0) and Data.IsClientValid(4) and not Data.IsClientValid(1))
            assert(Data.IsClientValid(6) ~= isByAccount and not Data.IsClientValid(2)) -- there is no social service
            assert(Data.GetBattery() == 100 and not Data.NetworkIsBroken() and Data.GetRunningSceneId() == 0)
            Data.SetVoicePublicChannel(isByAccount) -- is only stored outside of battles
            Data.Send99() -- does nothing without the password
            Data.CountBuyBox(-1, 1)
        )",
                      isByAccount),
                  "");
        EXPECT_EQ(UserPreferenceData::IsOpenPublicChannel(), isByAccount);
    }
    // The settings are shared by the whole process, so later tests get the defaults back.
    GlobalConfig::Use({});
}

} // namespace
} // namespace client
