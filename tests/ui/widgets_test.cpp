/*
 * Exercises tab switching, clip areas for plain renderers, a recycling scroll row, a sprite riding
 * on a ring's end, and exclusive buttons, all built as live nodes under the fixture's panel or
 * root. Each test wires up its nodes, lets frames run where a component does its work per frame,
 * then checks the visible outcome: active pages, material values, positions, colliders. Components
 * that take their settings at activation are added to an inactive group, which is switched on once
 * the fields are filled.
 */
#include "ui/toolkit_fixture.h"
#include "ui/widgets/area_clippers.h"
#include "ui/widgets/radar_mesh.h"
#include "ui/widgets/scroll_helpers.h"
#include "ui/widgets/small_widgets.h"
#include "ui/widgets/tab_controller.h"
#include "ui/widgets/ui_wrap_table.h"

namespace client {
namespace {

using WidgetsTest = ToolkitTest;

TEST_F(WidgetsTest, OneTabIsChosen) {
    Node* group = Node::Create("Tabs", m_Panel->GetNode());
    group->SetActive(false);
    group->AddComponent<UIGrid>();
    std::vector<TabButton*> tabs;
    for (const char* name : {"Bag", "Shop", "Closed"}) {
        auto tab = Add<UISprite>(name, {}, {10, 10}, group)->GetNode()->AddComponent<TabButton>();
        tab->targetObject = Node::Create("Page", m_Root);
        tabs.push_back(tab);
    }
    auto controller = group->AddComponent<TabController>();
    std::string told;
    controller->delTabChanged = [&](TabButton* tab) { told += tab->GetNode()->Name() + " "; };
    // Index 1 is "Shop". It has to be set while the group is inactive, since activation is what
    // makes the initial choice.
    controller->startSelectTab = 1;
    group->SetActive(true);
    EXPECT_EQ(controller->GetHighlightTab(), tabs[1]);
    EXPECT_FALSE(tabs[0]->targetObject->IsActiveSelf());

    tabs[1]->OnTabClick(); // is chosen already
    tabs[0]->OnTabClick();
    EXPECT_TRUE(tabs[0]->targetObject->IsActiveSelf());
    EXPECT_FALSE(tabs[1]->targetObject->IsActiveSelf());
    controller->EnableClick(false);
    tabs[1]->OnTabClick();
    EXPECT_EQ(controller->ChangeTab("Bag"), tabs[0]->targetObject.Get());
    // The two entries come from the click on "Bag" and from ChangeTab, which reports even a tab
    // that is already chosen and works while clicks are disabled. The initial choice, the repeated
    // click on "Shop" and the disabled click add nothing.
    EXPECT_EQ(told, "Bag Bag ");
    EXPECT_EQ(controller->ChangeTab("Attic"), nullptr);
    EXPECT_EQ(m_Errors.Take(), "can not find tabButtonAttic\n");
}

TEST_F(WidgetsTest, WhatIsNoWidgetLearnsWhereThePanelShows) {
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({10, 0, 100, 60});
    auto particles = Node::Create("Particles", m_Panel->GetNode())->AddComponent<MeshRenderer>();
    auto shader = std::make_shared<Shader>(
        "Clipped", "vector _Area 0 0 0 0\nfragment\nvec4 Fragment() { return vec4(1); }");
    particles->SetSharedMaterials({std::make_shared<Material>(shader)});
    auto clipper = m_Panel->GetNode()->AddComponent<CustomUIClipper>();
    Engine::RunFrame();
    clipper->Clip();
    const float unit = m_Panel->GetNode()->Scale().x;
    const Vector4 area = particles->Materials()[0]->GetVector("_Area");
    // The region is centre 10, 0 and size 100 by 60, so the left edge is 10 - 50 = -40, the right
    // 10 + 50 = 60 and the top 0 + 30 = 30, each scaled from panel to world units.
    EXPECT_NEAR(area.x, -40 * unit, 1e-5f);
    EXPECT_NEAR(area.z, 60 * unit, 1e-5f);
    EXPECT_NEAR(area.w, 30 * unit, 1e-5f);
}

TEST_F(WidgetsTest, ALongRowShowsInAFewItems) {
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({0, 0, 100, 100});
    auto scroll = m_Panel->GetNode()->AddComponent<UIScrollView>();
    scroll->m_Movement = UIMovement::HORIZONTAL;
    auto table = Node::Create("Row", m_Panel->GetNode())->AddComponent<UIWrapTable>();
    for (int32_t i = 0; i < 12; ++i) {
        Node* normal = Node::Create("Normal", Node::Create("Item", table->GetNode()));
        Add<UISprite>("GameObject", {}, {20, 20}, normal);
    }
    std::map<int32_t, int32_t> shown; // by item
    table->onInitializeItem = [&](Node*, int32_t item, int32_t index) { shown[item] = index; };
    Engine::RunFrame();
    // One call per data entry, giving indices 0 to 39 for only 12 item nodes.
    for (int32_t i = 0; i < 40; ++i)
        table->InitItemDataFlag(false);
    const auto holds = [&](int32_t index) {
        return std::ranges::any_of(shown, [=](const auto& entry) { return entry.second == index; });
    };
    table->InitData(0);
    EXPECT_TRUE(holds(0) && holds(11) && !holds(12));
    const Vector3 begin = scroll->GetNode()->LocalPosition();
    table->MoveToTarget(1); // which shows where the row begins
    for (int32_t i = 0; i < 30; ++i)
        Engine::RunFrame();
    EXPECT_EQ(scroll->GetNode()->LocalPosition(), begin);
    // Keys are world x positions within half the 100-unit window, values the data indices shown
    // there. Comparing two such maps catches both an item that moved and one that was refilled in
    // sight.
    const auto view = [&] { // where which of them stand
        std::map<float, int32_t> seen;
        for (int32_t i = 0; i < 12; ++i) {
            const float place = table->GetNode()->Child(i)->Position().x;
            if (std::abs(place) <= 50 * m_Panel->GetNode()->Scale().x)
                seen[place] = shown[i];
        }
        return seen;
    };
    // Successive jumps span 25 to 31 entries, more than the 12 items cover, so items must be
    // refilled on the way.
    for (int32_t target : {30, 5, 35, 4}) { // with four on either side
        const auto before = view();
        EXPECT_GE(before.size(), 3u);
        table->MoveToTarget(target);
        EXPECT_EQ(view(), before); // it sets out from there
        for (int32_t i = 0; i < 30; ++i)
            Engine::RunFrame();
        EXPECT_TRUE(holds(target)) << target;
        EXPECT_LE(table->ShowStartIndex(), target);
        EXPECT_GE(table->ShowEndIndex(), target);
        std::set<int32_t> different;
        for (const auto& [item, index] : shown)
            different.insert(index);
        // No two items may show the same entry after recycling.
        EXPECT_EQ(different.size(), 12u);
    }
}

TEST_F(WidgetsTest, TheRingsHeadRidesOnItsEnd) {
    auto ring = Add<UISprite>("Ring", {}, {101, 101});
    auto head = Add<UISprite>("Head", {}, {10, 10})->GetNode()->AddComponent<FilledSpriteHead>();
    head->m_filledSprite = ring;
    head->m_radiusOffset = 0.5f;
    ring->SetFillAmount(0.25f);
    Engine::RunFrame();
    // A quarter fill ends on the x axis. The 49.5 equals 101 halved to a whole 50, less the 0.5
    // offset.
    ExpectNear(head->GetNode()->LocalPosition(), {49.5f, 0, 0});
    ring->SetFillAmount(0);
    Engine::RunFrame();
    EXPECT_FALSE(head->GetComponent<UISprite>()->IsEnabled());
}

TEST_F(WidgetsTest, OnlyOneButtonIsHeld) {
    Node* a = Add<UISprite>("A", {-50, 0}, {40, 40})->GetNode();
    Node* b = Add<UISprite>("B", {50, 0}, {40, 40})->GetNode();
    Node* group = Node::Create("Group", m_Root);
    group->SetActive(false);
    group->AddComponent<ButtonExclusionControl>()->listButton = {a, b};
    group->SetActive(true);
    Engine::RunFrame();
    Touch(TouchPhase::BEGAN, {-50, 0});
    EXPECT_FALSE(b->GetComponent<BoxCollider>()->IsEnabled());
    // The held button vanishes without any touch end, and the other must still become clickable
    // again.
    a->SetActive(false);
    Engine::RunFrame();
    EXPECT_TRUE(b->GetComponent<BoxCollider>()->IsEnabled());
}

} // namespace
} // namespace client
