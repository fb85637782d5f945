/*
 * Tests two separate things: a pool that hands out copies of a node and takes them back, and the
 * handlers that carry show actions to methods of an object.
 */
#include "ui/toolkit/copy_pool.h"

#include "event/show_handlers.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(CopyPoolTest, UsesParkedCopiesAgainAndForgetsDestroyedOnes) {
    Node* parent = Node::Create("Bars");
    Node* original = Node::Create("Bar", parent);
    CopyPool pool(original, parent);
    pool.Reserve(1);
    // The original serves only as a pattern and is hidden, while taken copies are active.
    EXPECT_FALSE(original->IsActiveSelf());

    Node* first = pool.Take();
    Node* second = pool.Take();
    EXPECT_NE(first, second);
    EXPECT_TRUE(first->IsActiveSelf());

    pool.GiveBack(first);
    EXPECT_FALSE(first->IsActiveSelf());
    // A copy given back is used again before a new one is made.
    EXPECT_EQ(pool.Take(), first);

    pool.GiveBack(second);
    // The copy dies while it is parked, so the pool must pass over it and still deliver a node.
    second->DestroyNow();
    EXPECT_NE(pool.Take(), nullptr);
    parent->DestroyNow();
}

struct Shower {
    std::string panel;
    int32_t object = 0;
    void OnUiClose(const Show::UiClose& action) { panel = action.Panel; }
    // A handler may also ask for the whole action data, here for the object's id.
    void OnShock(const Show::ShockRingMesh&, const ShowActionData& data) { object = data.ObjId; }
};

TEST(ShowHandlersTest, ActionsReachTheirMethodWithWhatTheyCarry) {
    Shower shower;
    HandleShow<Show::UiClose, &Shower::OnUiClose>(&shower);
    HandleShow<Show::ShockRingMesh, &Shower::OnShock>(&shower);
    AsyncShowCenter& center = *Singleton<AsyncShowCenter>::GetInstance();
    center.EnqueueImmediateAction(ShowActionType::UI_CLOSE, {std::string("MessageBox")});
    // Nothing runs in between, so the immediate action must have reached its method within the
    // call.
    EXPECT_EQ(shower.panel, "MessageBox");

    ShowActionData data;
    data.ActionType = ShowActionType::OBJ_SHOCK_RING_MESH;
    data.ObjId = 7;
    Singleton<ShowActionProcesser>::GetInstance()->ProcessAction(data);
    EXPECT_EQ(shower.object, 7);
    // The handlers were registered with the address of a local object, so they are released before
    // it goes.
    Singleton<ShowActionProcesser>::GetInstance()->Release();
}

} // namespace
} // namespace client
