/*
 * Sends fingers through the touch camera and checks which widgets hear of them and in what order.
 * Listeners write short words such as "a.down" into a log, and Take returns what has gathered
 * there, so one comparison covers both the events and their order. A touch runs a frame of a tenth
 * of a second, hence a Tap takes two, and the tests of resting fingers count time in these frames.
 * Places are given in the interface's units, two pixels each.
 */
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_event_listener.h"
#include "ui/toolkit/ui_progress_bar.h"
#include "ui/toolkit/ui_scroll_view.h"
#include "ui/toolkit_fixture.h"

namespace client {

namespace {

class TouchTest : public ToolkitTest {
protected:
    // Adds a widget with a collider and logs what its listener is told. Drags are logged with the
    // horizontal part alone, cut to a whole number.
    UIWidget* AddHearing(const char* name, Vector2 place, Vector2 size, Node* parent = nullptr) {
        auto widget = Add<UIWidget>(name, place, size, parent);
        auto listener = UIEventListener::Get(widget->GetNode());
        // Makes one logger per event. The pointer is copied into the inner function, which
        // outlives this call; the literals it points to last as long as the program.
        auto log = [](const char* what) { return [=](Node* node) { Log(node->Name() + what); }; };
        listener->m_OnClick.Add(MyAction<Node*>(log(".click")));
        listener->m_OnDragStart.Add(MyAction<Node*>(log(".start")));
        listener->m_OnDragEnd.Add(MyAction<Node*>(log(".end")));
        listener->m_OnPress.Add(MyAction<Node*, bool>(
            [](Node* node, bool isPressed) { Log(node->Name() + (isPressed ? ".down" : ".up")); }));
        listener->m_OnDrag.Add(MyAction<Node*, Vector2>(
            [](Node* node, Vector2 delta) { Log(node->Name() + "." + std::to_string(int(delta.x))); }));
        return widget;
    }
};

TEST_F(TouchTest, AFingerKeepsWhatItPressed) {
    AddHearing("a", {-50, 0}, {40, 40});
    AddHearing("b", {50, 0}, {40, 40});
    Frames();
    Tap({-50, 10});
    EXPECT_EQ(Take(), "a.down a.up a.click");
    Tap({0, 0}); // between them
    EXPECT_EQ(Take(), "");

    Touch(TouchPhase::BEGAN, {-50, 0});
    // One unit is two pixels, too little to begin a drag. The way is not lost, though: the next
    // move reports 200 pixels, the full 100 units from where the finger went down.
    Touch(TouchPhase::MOVED, {-49, 0}); // a tremble
    Touch(TouchPhase::MOVED, {50, 0});
    // A second finger presses and clicks "b" while the first one is above it and still belongs to
    // "a". The first then ends its drag without a click on either.
    Touch(TouchPhase::BEGAN, {50, 0}, 2);
    Touch(TouchPhase::ENDED, {50, 0}, 2);
    Touch(TouchPhase::ENDED, {50, 0});
    EXPECT_EQ(Take(), "a.down a.start a.200 b.down b.up b.click a.up a.end");
}

TEST_F(TouchTest, FingersRest) {
    const Vector2 a{-50, 0}, b{50, 0};
    auto listener = UIEventListener::Get(AddHearing("a", a, {40, 40})->GetNode());
    // Joins the listener that already logs, so "a.click" is still written when the rest begins.
    listener->m_OnClick.Add(MyAction<Node*>([](Node*) { UITouchCamera::Rest(0.5f); }));
    AddHearing("b", b, {40, 40});
    Frames();
    Touch(TouchPhase::BEGAN, a);
    Touch(TouchPhase::BEGAN, b, 2);
    Touch(TouchPhase::ENDED, a);
    // This finger was down before the rest began. Its widget is released, so that it does not stay
    // pressed, but gets no click.
    Touch(TouchPhase::ENDED, b, 2);
    EXPECT_EQ(Take(), "a.down b.down a.up a.click b.up");
    // These two frames lie 0.2 and 0.3 seconds after the click, within the rest of 0.5. Three more
    // frames bring it to 0.6, and the next tap is heard.
    Tap(b);
    EXPECT_EQ(Take(), "");
    Frames(3);
    Tap(b);
    EXPECT_EQ(Take(), "b.down b.up b.click");
}

TEST_F(TouchTest, OfADoubleTapOnlyTheSecondPressesNothing) {
    const Vector2 back{-50, 0}, other{50, 0};
    auto listener = UIEventListener::Get(AddHearing("back", back, {40, 40})->GetNode());
    const MyAction<Node*> closing([](Node*) { UITouchCamera::RestFromDoubleTap(0.5f); });
    listener->m_OnClick.Add(closing);
    AddHearing("other", other, {40, 40});
    Frames();
    Tap(back);
    Take();
    // Eight units to the right is still on the same widget, which ends at -30, and near enough to
    // count as the second half of a double tap.
    Tap(back + Vector2{8, 4});
    EXPECT_EQ(Take(), "");
    // The half second is not over yet, but a tap 100 units away is no double tap and goes through.
    Tap(other);
    EXPECT_EQ(Take(), "other.down other.up other.click");
    Frames(3);
    Tap(back);
    EXPECT_EQ(Take(), "back.down back.up back.click");
}

TEST_F(TouchTest, TheOneOnTopTakesItAndHidesTheRest) {
    auto low = AddHearing("low", {0, 0}, {100, 100});
    auto high = AddHearing("high", {20, 0}, {100, 100});
    // Both cover the middle: "low" reaches from -50 to 50 and "high" from -30 to 70. Depth decides
    // between them, not the order in which they were added.
    low->SetDepth(3);
    high->SetDepth(2);
    Frames();
    Tap({0, 0});
    EXPECT_EQ(Take(), "low.down low.up low.click");
    high->SetDepth(4);
    Tap({0, 0});
    EXPECT_EQ(Take(), "high.down high.up high.click");
    high->GetComponent<BoxCollider>()->SetEnabled(false);
    Tap({0, 0});
    EXPECT_EQ(Take(), "low.down low.up low.click");

    // A panel further up, whose collider hears nothing, and only as far as it shows.
    auto cover = Node::Create("Cover", m_Root)->AddComponent<UIPanel>();
    cover->SetDepth(1);
    cover->SetClipping(UIClipping::SOFT_CLIP);
    // Centre and size: it shows from -50 to 0, although its collider reaches from -100 to 100. The
    // tap at -10 is swallowed, while the one at 10 passes on to "low".
    cover->SetBaseClipRegion({-25, 0, 50, 50});
    cover->GetNode()->AddComponent<BoxCollider>()->m_Size = {200, 200, 0};
    Tap({-10, 0});
    EXPECT_EQ(Take(), "");
    Tap({10, 0});
    EXPECT_EQ(Take(), "low.down low.up low.click");
}

TEST_F(TouchTest, ButtonsTogglesAndSlidersAnswer) {
    auto button = Add<UIWidget>("button", {0, 80}, {60, 20})->GetNode()->AddComponent<UIButton>();
    button->m_OnClick.Add(MyAction<>([] { Log("click"); }));
    Frames();
    Touch(TouchPhase::BEGAN, {0, 80});
    // The colour changes over some frames, so it is compared after two, here and after the
    // release.
    Frames(2);
    EXPECT_EQ(button->GetComponent<UIWidget>()->GetColor(), button->m_PressedColor);
    Touch(TouchPhase::ENDED, {0, 80});
    EXPECT_EQ(Frames(2), "click");
    EXPECT_EQ(button->GetComponent<UIWidget>()->GetColor(), (Color{1, 1, 1, 1}));
    button->SetClickable(false);
    Tap({0, 80});
    EXPECT_EQ(Take(), "");

    std::vector<UIToggle*> toggles;
    for (float x : {-50.0f, 0.0f, 50.0f}) {
        toggles.push_back(Add<UIWidget>("toggle", {x, 40}, {30, 20})->GetNode()->AddComponent<UIToggle>());
        toggles.back()->m_Group = 3;
    }
    // Turned on beforehand, so that the tap on the third has one of the same group to turn off.
    toggles[0]->SetValue(true);
    toggles[2]->m_OnChange.Add(MyAction<>([] { Log("changed"); }));
    Tap({50, 40});
    EXPECT_FALSE(toggles[0]->Value());
    EXPECT_TRUE(toggles[2]->Value());
    Tap({50, 40}); // one always is on
    EXPECT_TRUE(toggles[2]->Value());
    // A single word for two taps: the second changed nothing and so told nothing.
    EXPECT_EQ(Take(), "changed");

    button->SetClickable(true);
    // Kept in a variable because Remove needs the same action that was added.
    const MyAction<> leaving([] { Log("left"); });
    button->m_OnClick.Add(leaving);
    button->m_OnClick.Remove(leaving);
    Tap({0, 80});
    EXPECT_EQ(Take(), "click");

    auto bar = Add<UISprite>("bar", {0, -40}, {100, 10});
    auto slider = bar->GetNode()->AddComponent<UISlider>();
    // Switched off while its parts are set, so that it finds both of them when it is switched on.
    slider->SetEnabled(false);
    slider->m_Foreground = bar;
    slider->m_Thumb = Add<UISprite>("thumb", {}, {10, 10})->GetNode();
    // The thumb lies on the bar and would otherwise take the touches meant for the slider.
    slider->m_Thumb->GetComponent<BoxCollider>()->SetEnabled(false);
    slider->SetEnabled(true);
    bar->SetAlpha(0.5f); // is kept
    Frames();
    // The bar reaches from -50 to 50, so -25 is a quarter of the way: (-25 + 50) / 100 = 0.25.
    Touch(TouchPhase::BEGAN, {-25, -40});
    EXPECT_NEAR(slider->Value(), 0.25f, 0.01f);
    EXPECT_NEAR(slider->m_Thumb->LocalPosition().x, -25, 1);
    EXPECT_NEAR(slider->m_Thumb->LocalPosition().y, -40, 1);
    // Far outside the bar, but the finger still holds it. The value would be 3.5 and is held at 1.
    Touch(TouchPhase::MOVED, {300, 0});
    EXPECT_EQ(slider->Value(), 1);
    EXPECT_EQ(bar->Alpha(), 0.5f);
    Touch(TouchPhase::ENDED, {300, 0});
}

TEST_F(TouchTest, AListMovesAlsoWhenDraggedBetweenItsEntries) {
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({0, 0, 100, 100});
    m_Panel->GetNode()->AddComponent<UIScrollView>();
    for (float y = 40; y > -400; y -= 40)
        AddHearing("row", {0, y}, {80, 20});
    Frames();
    // The rows at 40 and 0 are 20 high and leave a gap from 10 to 30. A drag that begins there
    // must still move the list, and going up by 20 takes the clip offset to -20.
    Touch(TouchPhase::BEGAN, {0, 20});
    Touch(TouchPhase::MOVED, {0, 40});
    EXPECT_NEAR(m_Panel->ClipOffset().y, -20, 1);
    Touch(TouchPhase::ENDED, {0, 40});
    // Above the region's upper edge at 50, where rows that were scrolled out must not hear a
    // touch.
    Touch(TouchPhase::BEGAN, {0, 70});
    Touch(TouchPhase::ENDED, {0, 70});
    EXPECT_EQ(Take(), "");
}

TEST_F(TouchTest, EachTouchCountsOnceWhateverTheCameras) {
    AddHearing("a", {0, 0}, {40, 40});
    // With two touch cameras on the same root, a tap handled by both would be logged twice.
    Node* second = Node::Copy(UITouchCamera::CurrentCamera()->GetNode(), m_Root);
    Frames();
    Tap({0, 0});
    EXPECT_EQ(Take(), "a.down a.up a.click");
    // Removed at once, not at the end of a frame, so that the next line can see the other camera
    // take over.
    UITouchCamera::CurrentCamera()->GetNode()->DestroyNow();
    EXPECT_EQ(UITouchCamera::CurrentCamera()->GetNode(), second);
    Tap({0, 0});
    EXPECT_EQ(Take(), "a.down a.up a.click");
}

} // namespace
} // namespace client
