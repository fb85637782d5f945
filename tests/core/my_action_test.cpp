/*
 * Tests callbacks that compare by what they call and that outlive their receiver harmlessly. A
 * bound action does nothing once its receiver has ended, whether it was made before or after that
 * end.
 */
#include "core/my_action.h"

#include <gtest/gtest.h>

namespace client {
namespace {

struct Panel : Referable {
    int sum = 0;
    void Add(int n) { sum += n; }
    void Sub(int n) { sum -= n; }
    void End() { EndRefs(); }
};

using Action = MyAction<int>;

TEST(MyAction, EqualByReceiverAndOperation) {
    Panel a, b;
    Action closure = [](int) {};
    EXPECT_EQ(Action::Of<&Panel::Add>(&a), Action::Of<&Panel::Add>(&a));
    EXPECT_FALSE(Action::Of<&Panel::Add>(&a) == Action::Of<&Panel::Sub>(&a));
    EXPECT_FALSE(Action::Of<&Panel::Add>(&a) == Action::Of<&Panel::Add>(&b));
    EXPECT_EQ(closure, Action(closure));
    // Two closures of the same text are still different; a closure equals its own copies.
    EXPECT_FALSE(closure == Action([](int) {}));
    EXPECT_EQ(Action(), Action(nullptr));
}

TEST(MyAction, DoesNothingOnceTheReceiverIsGone) {
    auto panel = std::make_unique<Panel>();
    Action add = Action::Of<&Panel::Add>(panel.get());
    add(2);
    EXPECT_EQ(panel->sum, 2);
    panel.reset();
    // The receiver's memory is gone here, so the action must find that out without touching it.
    add(2);
    Action()(1);

    // One that has ended while its memory lasts, as a destroyed scene object does until the frame's end.
    Panel ended;
    ended.End();
    Action late = Action::Of<&Panel::Add>(&ended);
    late(2);
    EXPECT_EQ(ended.sum, 0);
}

TEST(MyAction, MayDropItselfWhileItRuns) {
    Action action;
    int calls = 0;
    action = [&action, &calls, text = std::string(100, 'x')](int) {
        // Clearing the action would normally destroy the closure that is running. Its captures are
        // read afterwards, so they have to last until the call returns.
        action = nullptr;
        calls += static_cast<int>(text.size());
    };
    action(0);
    EXPECT_EQ(calls, 100);
    EXPECT_FALSE(action);
}

} // namespace
} // namespace client
