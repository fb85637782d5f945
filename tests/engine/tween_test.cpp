/*
 * Runs tweens frame by frame and compares the values they have reached, worked out for frames of
 * 0.1 s. Finished tweens write to the log, and Frames returns what was logged meanwhile, so its
 * result shows both whether and in which order they ended. The tests go from a single component
 * with delay and direction over repeating styles and groups led by PlayTween to the tweens that
 * code starts without a component.
 */
#include "engine/animation/tweener.h"
#include "engine/animation/value_tween.h"
#include "engine/scene/tinted.h"
#include "engine/scene_fixture.h"

namespace client {

namespace {

// Something with a colour.
class Paint : public Component, public Tinted {
    CLIENT_COMPONENT(Paint, Component)
public:
    Color m_Color;
    Color GetColor() const override { return m_Color; }
    void SetColor(Color color) override { m_Color = color; }
};
CLIENT_COMPONENT_FIELDS(Paint)

class TweenTest : public SceneTest {
protected:
    template <typename T>
    T* Add(Node* node = Node::Create("Thing")) {
        T* tween = node->AddComponent<T>();
        // Otherwise the tween would start by itself instead of waiting for the test to play it.
        tween->SetEnabled(false);
        tween->m_OnFinished.Add(Callback(MyAction<>([] { Log("end"); })));
        return tween;
    }
};

TEST_F(TweenTest, RunsBothWaysAfterItsDelay) {
    auto tween = Add<TweenPosition>();
    tween->m_To = {10, 0, 0};
    tween->m_Delay = 0.25f;
    tween->m_Duration = 0.5f;
    auto x = [&] { return tween->GetNode()->LocalPosition().x; };
    Frames(3);
    EXPECT_EQ(x(), 0); // until it is played
    tween->PlayForward();
    Frames(2);
    EXPECT_EQ(x(), 0);
    Frames(2);
    // 0.4 s less the delay of 0.25 s are 0.15 of 0.5 s, so 3 of 10.
    EXPECT_NEAR(x(), 3, 1e-4f);
    EXPECT_EQ(Frames(4), "end");
    EXPECT_EQ(x(), 10);
    EXPECT_FALSE(tween->IsEnabled());

    tween->PlayReverse();
    // The delay holds for the way back too: 0.7 s less 0.25 s are 0.45 of 0.5 s, which leaves 1 of
    // 10.
    EXPECT_EQ(Frames(7), "");
    EXPECT_NEAR(x(), 1, 1e-4f);
    tween->PlayForward(); // it turns where it is
    Frames(1);
    // One frame is a fifth of the duration, so 2 are added to the 1 at once, without another
    // delay.
    EXPECT_NEAR(x(), 3, 1e-4f);
    tween->ResetToBeginning();
    EXPECT_EQ(x(), 0);
    Frames(2);
    EXPECT_EQ(x(), 0); // the delay counts anew
}

TEST_F(TweenTest, RoundsGoOn) {
    // 12 frames are 1.2 rounds: a loop is at 2 again, while ping-pong is on its way back at 8.
    // Neither ever reports an end.
    for (auto [style, x] : {std::pair(TweenStyle::LOOP, 2.0f), std::pair(TweenStyle::PING_PONG, 8.0f)}) {
        auto tween = Add<TweenPosition>();
        tween->m_To = {10, 0, 0};
        tween->m_Style = style;
        tween->PlayForward();
        EXPECT_EQ(Frames(12), "");
        EXPECT_NEAR(tween->GetNode()->LocalPosition().x, x, 1e-3f);
        tween->GetNode()->DestroyNow();
    }
}

TEST_F(TweenTest, LeadsColoursTurnsAndScales) {
    Node* node = Node::Create("Wall");
    auto paint = node->AddComponent<Paint>();
    paint->m_Color = {1, 0.5f, 0, 1};
    auto alpha = Add<TweenAlpha>(node);
    alpha->m_To = 0;
    auto turn = Add<TweenRotation>(node);
    turn->m_To = {0, 0, 720};
    auto scale = Add<TweenScale>(node);
    scale->m_To = {3, 3, 3};
    scale->m_TweenGroup = 2; // left out
    auto all = node->AddComponent<PlayTween>();
    all->m_OnFinished.Add(Callback(MyAction<>([] { Log("all"); })));
    all->PlayForward();
    Frames(6);
    EXPECT_NEAR(paint->m_Color.a, 0.4f, 1e-4f);
    EXPECT_EQ(paint->m_Color.g, 0.5f);
    // 0.6 of 720 degrees are 432, which is 72 after a full turn. The angles themselves are led,
    // since as a rotation 720 degrees would be no movement.
    ExpectNear(node->LocalEuler(), {0, 0, 72});
    // PlayTween leads its own group, and this tween belongs to group 2.
    ExpectNear(node->LocalScale(), ONES);
    EXPECT_EQ(Frames(6), "end end all");
}

TEST_F(TweenTest, ValuesOfTheCodesOwnSlowDownAndCanAllBeEnded) {
    float value = 0;
    MyAction<float> set = [&](float next) { value = next; };
    ValueTween::Start(0.0f, 8.0f, 1, set, [] { Log("end"); });
    Frames(5);
    // The rest shrinks with the square of the time left: 1 - 0.5² = 0.75, and 0.75 of 8 is 6.
    EXPECT_NEAR(value, 6, 1e-4f); // three quarters after half the time
    EXPECT_EQ(Frames(6), "end");
    EXPECT_EQ(value, 8);

    Node* node = Node::Create("Thing");
    ValueTween::MoveLocal(node, {1, 0, 0}, 1);
    // Ends after two frames and, from its own callback, ends the movement as well.
    ValueTween::Start(0.0f, 1.0f, 0.2f, set, [&] { ValueTween::Clear(); });
    Frames(9);
    // The movement still took its second step before it was cleared: 1 - 0.8² = 0.36. The other
    // seven frames add nothing.
    EXPECT_NEAR(node->LocalPosition().x, 0.36f, 1e-4f);
    ValueTween::MoveLocal(node, {1, 0, 0}, 1);
    // The movement loses its node halfway and must end without an error.
    node->DestroyNow();
    Frames(2);
    ValueTween::Clear();
    EXPECT_EQ(m_Errors.Take(), "");
}

} // namespace
} // namespace client
