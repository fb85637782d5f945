#include "support/script_names.h"

#include "app/expose_application.h"
#include "support/script_fixture.h"

namespace client {
namespace {

struct ApplicationScriptsTest : ScriptFixture {};

TEST_F(ApplicationScriptsTest, FindEveryName) {
    ExposeApplication();
    ASSERT_TRUE(Load(""));
    EXPECT_EQ(Run(LookForScriptNames("app/script_names.txt")), "");
}

} // namespace
} // namespace client
