#include "panel_screen.h"

#include "ui/panels/connect_tip.h"
#include "ui/panels/message_box.h"

namespace client {
namespace {

struct Case {
    const char* name;
    std::function<void()> open; // with the longest texts that it may get
    int32_t frames = 15;
};

const Case CASES[] = {
    {"MessageBox", [] { CMessageBoxLogic::OpenOKCancelBox(29333, 1000, {}, {}); }},
    {"MessageBoxOK", [] { CMessageBoxLogic::OpenOKBox(1004, 1000, {}); }},
    {"ConnectTips", [] { ConnectTipLogic::ShowTips(TextHelper::GetStrDicByID(1041, 10, 10)); }},
};

struct Size {
    int32_t width, height;
};

class PanelsTest : public testing::TestWithParam<Size> {};

TEST_P(PanelsTest, TextsCanBeReadAndNothingLeavesTheScreen) {
    ErrorLines errors;
    PanelScreen screen(GetParam().width, GetParam().height);
    for (int32_t language : {40, 10}) { // Chinese, English
        TextHelper::SetCurLanguage(language);
        for (const Case& c : CASES) {
            SCOPED_TRACE(c.name);
            c.open();
            screen.Run(c.frames);
            screen.Keep(std::string(c.name) + (language == 10 ? "_en" : ""));
            EXPECT_EQ(screen.Faults(), "");
            UIManager::Instance()->OnSceneExit();
            screen.Run(2);
        }
    }
    TextHelper::SetCurLanguage(40);
    EXPECT_EQ(errors.Take(), "");
}

INSTANTIATE_TEST_SUITE_P(Sizes, PanelsTest,
                         testing::Values(Size{800, 480}, Size{1280, 720}, Size{2400, 1080}));

} // namespace
} // namespace client
