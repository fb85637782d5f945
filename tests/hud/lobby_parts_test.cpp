/*
 * Checks two lobby parts on a test screen: the scrolling notice bar, which has to carry on after
 * its panel was hidden, and the player icon, whose frame changes with an id.
 */
#include "support/panel_screen.h"

#include "ui/framework/utils_player_icon.h"
#include "ui/toolkit/ui_panel.h"

namespace client {
namespace {

TEST(LobbyPartsTest, NoticesGoOnWhenTheBarIsSeenAgain) {
    PanelScreen screen(1280, 720);
    UIManager::ShowUI(UIPathData("Prefab/MainBase/ScrollNotice", UITYPE::TYPE_BASE), {}, {}, true, false);
    screen.Run(2);
    Node* panel = UIManager::Instance()->GetUIObjByPath("ScrollNotice");
    const Node* bar = panel->Find("Bar");
    // Reads the label anew at each call.
    const auto words = [&] { return bar->Find("Window/Words")->GetComponent<UILabel>()->GetText(); };
    EXPECT_FALSE(bar->IsActive());
    ScrollNoticeManager::Instance().AddScrollNotice("first", 1);
    ScrollNoticeManager::Instance().AddScrollNotice("second", 1);
    screen.Run(2);
    EXPECT_EQ(words(), "first");
    // Hiding the panel ends "first", so "second" follows when it's shown again and "first" isn't
    // repeated.
    panel->SetActive(false);
    screen.Run(2);
    panel->SetActive(true);
    screen.Run(2);
    EXPECT_EQ(words(), "second");
    // Hidden and shown with no run in between, which must still finish the notice.
    panel->SetActive(false);
    panel->SetActive(true);
    screen.Run(2);
    EXPECT_FALSE(bar->IsActive()); // there is nothing left
}

TEST(LobbyPartsTest, AHeadGetsItsFrameBackAfterAnUnknownOne) {
    PanelScreen screen(1280, 720);
    Node* top = Node::Create("Top", UIManager::Instance()->GetNode());
    top->AddComponent<UIPanel>();
    auto* sprite = top->AddComponent<UISprite>();
    Utils::ReplacePlayerIconFromUISprite(sprite, 1, 13, "", 2, true, false);
    const auto* icon = top->GetComponentBelow<PlayerIcon>();
    ASSERT_NE(icon, nullptr);
    std::string frames;
    // The unknown id 77 leaves the sprite name empty, and the following 2 must set "frame_gold"
    // again.
    for (int32_t id : {2, 77, 2}) {
        Utils::UpdatePlayerIconFrame(sprite, id);
        frames += icon->m_Frame->SpriteName() + ";";
    }
    EXPECT_EQ(frames, "frame_gold;;frame_gold;");
}

} // namespace
} // namespace client
