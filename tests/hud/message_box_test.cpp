/*
 * Checks the box that asks the player something: which callback runs, when the box goes, and what
 * happens if another question takes its place. Open calls fill the one box that Instance returns,
 * so a later question replaces the earlier and its callbacks. The tests answer through the
 * button's handler or by touches, then run some frames before they look whether the box has
 * closed.
 */
#include "ui/panels/message_box.h"

#include "engine/input/input.h"
#include "event/lockstep_view.h"
#include "support/panel_screen.h"
#include "ui/panels/connect_tip.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {
namespace {

class MessageBoxTest : public testing::Test {
protected:
    static CMessageBoxLogic* Box() { return CMessageBoxLogic::Instance(); }
    // The callback keeps the bare pointer, so the name has to outlive it, as the literals here do.
    MyAction<> Note(const char* name) {
        return [this, name] { m_Notes += name; };
    }

    PanelScreen m_Screen{1280, 720};
    std::string m_Notes;
};

TEST_F(MessageBoxTest, AnAnswerMayAskAgain) {
    CMessageBoxLogic::OpenOKCancelBox(1626, 1000, Note("never"), {});
    // This replaces the question above, whose callback is then dropped. Its own answer opens a
    // third box while the second is still closing, and that closing must not take the third away.
    CMessageBoxLogic::OpenOKCancelBox(
        1626, 1000, [&] { CMessageBoxLogic::OpenOKBox(1004, -1, Note("second")); }, Note("no"));
    EXPECT_TRUE(Box()->m_MessageBoxCancelBtn->IsActive());
    Box()->OnOkBtnClick();
    m_Screen.Run(9);
    ASSERT_NE(Box(), nullptr);
    EXPECT_EQ(Box()->m_TextLabel->GetText(), TextHelper::GetStrDicByID(1004));
    EXPECT_EQ(Box()->m_TitleLabel->GetText(), "");
    EXPECT_FALSE(Box()->m_MessageBoxCancelBtn->IsActive());
    Box()->OnOkBtnClick();
    m_Screen.Run(9);
    EXPECT_EQ(Box(), nullptr);
    EXPECT_EQ(m_Notes, "second");
}

// The connection is lost in the very frame in which he says no to something.
TEST_F(MessageBoxTest, OnlyWhatAFingerHasPressedIsAnswered) {
    CMessageBoxLogic::OpenOKCancelBox(1626, 1000, Note("yes"), Note("no"));
    m_Screen.Run(2);
    const Vector3 place = UITouchCamera::CurrentCamera()->WorldToScreen(Box()->m_MessageBoxOKBtn->Position());
    Input::OnTouch(1, TouchPhase::BEGAN, {place.x, place.y});
    m_Screen.Run(2);
    // The finger went down on the first question and comes up over the second, at the same place.
    // Neither is answered, and the second stays open.
    CMessageBoxLogic::OpenOKCancelBox(1044, 1000, Note("lost"), {});
    Input::OnTouch(1, TouchPhase::ENDED, {place.x, place.y});
    m_Screen.Run(9);
    EXPECT_EQ(m_Notes, "");
    ASSERT_TRUE(CMessageBoxLogic::IsShown());
    EXPECT_EQ(Box()->m_TextLabel->GetText(), TextHelper::GetStrDicByID(1044));
}

TEST_F(MessageBoxTest, ShowsAlsoWhileABattleIsCaughtUpWith) {
    // Installs itself as the current view for as long as it lives, so the code under test sees a
    // battle that is replaying.
    struct CatchingUp : LockstepView {
        CatchingUp() { Set(this); }
        ~CatchingUp() override { Set(nullptr); }
        bool IsOnReplaying() const override { return true; }
    } battle;
    ConnectTipLogic::ShowTips("lost");
    CMessageBoxLogic::OpenOKBox(1043, 1000, Note("left"));
    m_Screen.Run(2);
    ASSERT_TRUE(CMessageBoxLogic::IsShown() && ConnectTipLogic::Instance());
    Box()->OnOkBtnClick();
    ConnectTipLogic::CloseTips();
    m_Screen.Run(2);
    EXPECT_EQ(m_Notes, "left");
    EXPECT_FALSE(Box() || ConnectTipLogic::Instance());
}

TEST_F(MessageBoxTest, WaitingShowsLateAndEndsByItself) {
    // At 30 frames a second, 10 frames are 0.33 s, short of the delay of 0.5; 20 are 0.67 s, so
    // the box shows but hasn't run out; 50 are 1.67 s, past the delay and the wait of 1 together.
    CMessageBoxLogic::OpenWaitBox(1002, 1, 0.5f, Note("over"));
    m_Screen.Run(10);
    EXPECT_EQ(Box()->m_Bg->Alpha(), 0);
    m_Screen.Run(10);
    EXPECT_EQ(Box()->m_Bg->Alpha(), 1);
    EXPECT_EQ(m_Notes, "");
    m_Screen.Run(30);
    EXPECT_EQ(m_Notes, "over");
    EXPECT_EQ(Box(), nullptr);
}

} // namespace
} // namespace client
