/*
 * Measures that the cost of drawing a long list follows what is in view, not how many rows it
 * holds. The draws of the bare panel are counted first, then one row is copied 200 times and laid
 * out by the grid, and after each scroll the extra draws must stay within fixed bounds.
 */
#include "engine/counting_driver.h"
#include "engine/render/scene_renderer.h"
#include "support/panel_screen.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_scroll_view.h"

namespace client {
namespace {

TEST(LongListTest, AListOfTwoHundredRowsDrawsWhatIsSeen) {
    PanelScreen screen(1280, 720);
    GraphicsDevice device(&CountingDriver::Load);
    // The first frame is drawn but not counted; Reset stands between the two, so the result
    // belongs to one settled frame.
    const auto draws = [&] {
        SceneRenderer::DrawFrame(&device); // labels have seen their size
        CountingDriver::Reset();
        SceneRenderer::DrawFrame(&device);
        return CountingDriver::s_Draws;
    };
    const UIPathData friends{"Prefab/Lobby/FriendsScreen", UITYPE::TYPE_POP_COVER};
    UIManager::ShowUI(friends, {}, {}, true, false);
    const Node* panel = UIManager::Instance()->GetUIObjByPath("FriendsScreen");
    ASSERT_NE(panel, nullptr);
    Node* rows = panel->Find("List/Rows");
    screen.Run(2);
    const int64_t empty = draws();
    for (int32_t i = 0; i < 200; ++i) {
        Node* row = Node::Copy(rows->Find("Row"), rows);
        row->SetActive(true);
        row->Find("Name")->GetComponent<UILabel>()->SetText("Wolf of the north " + std::to_string(i));
    }
    rows->GetComponent<UIGrid>()->Reposition();
    for (float way : {0.0f, 9000.0f, 3000.0f}) {
        panel->Find("List")->GetComponent<UIScrollView>()->MoveRelative({0, way});
        screen.Run(2);
        // The upper bound catches rows out of view being drawn, the lower one a list that shows
        // nothing at that place.
        const int64_t more = draws() - empty;
        RecordProperty("draws_at_" + std::to_string(int32_t(way)), std::to_string(more));
        EXPECT_GE(more, 2);
        EXPECT_LE(more, 6);
    }
}

} // namespace
} // namespace client
