/*
 * Drives the double experience panel on a test screen through clicks and events and follows the
 * position of its sliding part. The user data is shared, so the test puts the weekly count back to
 * 0 at the end.
 */
#include "event/event_define.h"
#include "lobby/user_game_data.h"
#include "support/panel_screen.h"
#include "ui/framework/ui_define.h"
#include "ui/toolkit/ui_button.h"

namespace client {
namespace {

TEST(DoubleExpTest, SlidesAwayAndBackAndOnceItIsUsed) {
    PanelScreen screen(1280, 720);
    UserGameData::Instance().WeeklyDoubleExp = 2;
    UIManager::ShowUI(UIDefine::DoubleExpRoot, {}, {}, true, false);
    screen.Run(2);
    const Node* slide = UIManager::Instance()->GetUIObjByPath("DoubleExpRoot")->Find("Corner/Place/Slide");
    const Node *left = slide->Find("Left"), *right = slide->Find("Right");
    const auto press = [&](const Node* button) {
        // Twelve runs give the slide time to arrive.
        button->GetComponent<UIButton>()->OnClick();
        screen.Run(12);
    };
    // Exactly one of the two buttons shows at a time, and Right shows just when the slide lies
    // beyond -300.
    const auto isAway = [&] {
        EXPECT_NE(left->IsActive(), right->IsActive());
        EXPECT_EQ(right->IsActive(), slide->LocalPosition().x < -300);
        return right->IsActive();
    };
    EXPECT_FALSE(isAway());
    screen.Keep("DoubleExp");
    press(left);
    EXPECT_TRUE(isAway());
    press(right);
    EXPECT_FALSE(isAway());
    EXPECT_TRUE(slide->Find("Week")->GetComponent<UIButton>()->IsClickable());
    for (int32_t i = 0; i < 2; ++i) { // the second answer finds it away
        CCEventDefine::UI_UpdateDoubleExp.Dispatch(true);
        screen.Run(12);
        EXPECT_TRUE(isAway());
    }
    EXPECT_FALSE(slide->Find("Week")->GetComponent<UIButton>()->IsClickable());

    CCEventDefine::UI_CloseDoubleExpUI.Dispatch(); // the battle opens
    // The slide belongs to the panel, so it's read only while the panel exists. It must not come
    // back into view while closing.
    for (int32_t i = 0; i < 12 && UIManager::Instance()->GetUIObjByPath("DoubleExpRoot"); ++i) {
        EXPECT_LE(slide->LocalPosition().x, -300);
        screen.Run(1);
    }
    const Node* panel = UIManager::Instance()->GetUIObjByPath("DoubleExpRoot");
    EXPECT_TRUE(panel == nullptr || !panel->IsActive());
    UserGameData::Instance().WeeklyDoubleExp = 0;
}

} // namespace
} // namespace client
