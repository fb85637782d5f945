#include "ui/panels/message_box.h"

#include "support/panel_screen.h"

namespace client {
namespace {

class MessageBoxTest : public testing::Test {
protected:
    static CMessageBoxLogic* Box() { return CMessageBoxLogic::Instance(); }
    MyAction<> Note(const char* name) {
        return [this, name] { m_Notes += name; };
    }

    PanelScreen m_Screen{1280, 720};
    std::string m_Notes;
};

TEST_F(MessageBoxTest, AnAnswerMayAskAgain) {
    CMessageBoxLogic::OpenOKCancelBox(1626, 1000, Note("never"), {});
    CMessageBoxLogic::OpenOKCancelBox(
        1626, 1000, [&] { CMessageBoxLogic::OpenOKBox(1004, -1, Note("second")); }, Note("no"));
    EXPECT_EQ(Box(), nullptr);
    m_Screen.Run(9); // loading takes more than a frame's time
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

TEST_F(MessageBoxTest, WaitingShowsLateAndEndsByItself) {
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
