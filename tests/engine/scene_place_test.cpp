/*
 * Checks where nodes stand and face, alone and below parents that are moved, turned, scaled or
 * mirrored. World values are compared with results worked out by hand, or with the node's own
 * matrix before a change of parent that must leave it in place.
 */
#include "engine/scene_fixture.h"

namespace client {

namespace {

class ScenePlaceTest : public SceneTest {};

TEST_F(ScenePlaceTest, YawTurnsAheadToTheRight) {
    Node* node = Node::Create("node");
    node->SetEuler({0, 90, 0});
    ExpectNear(node->Forward(), {1, 0, 0});
    node->SetEuler({90, 0, 0}); // a positive pitch looks down
    ExpectNear(node->Forward(), {0, -1, 0});
    node->SetPosition({1, 1, 1});
    node->LookAt({1, 1, -5});
    ExpectNear(node->Forward(), {0, 0, -1});
    ExpectNear(node->Up(), {0, 1, 0});
    ExpectNear(node->Euler(), {0, 180, 0});
}

TEST_F(ScenePlaceTest, ChildrenFollowTheirParent) {
    Node* parent = Node::Create("parent");
    Node* child = Node::Create("child", parent);
    Node* grandchild = Node::Create("grandchild", child);
    child->SetLocalPosition({0, 0, 2});
    grandchild->SetLocalPosition({0, 1, 0});
    ExpectNear(grandchild->Position(), {0, 1, 2});

    // The count itself doesn't matter, but it must change when an ancestor moves, though nothing
    // was set on the grandchild.
    uint32_t moves = grandchild->MoveCount();
    parent->SetPosition({10, 0, 0});
    parent->SetEuler({0, 90, 0});
    parent->SetLocalScale({2, 2, 2});
    EXPECT_NE(grandchild->MoveCount(), moves);
    // The offset (0, 1, 2) doubles to (0, 2, 4), the yaw of 90 turns it to (4, 2, 0), and the
    // parent's position adds 10 to x.
    ExpectNear(grandchild->Position(), {14, 2, 0});
    ExpectNear(grandchild->Scale(), {2, 2, 2});

    child->SetPosition({10, 5, 0});
    // In the world the child is 5 above its parent, which is 2.5 in the parent's doubled units.
    ExpectNear(child->LocalPosition(), {0, 2.5f, 0});
    child->SetEuler({0, 0, 0});
    ExpectNear(child->Forward(), {0, 0, 1});
    // The grandchild is 1 above the child in local units, so 2 in the world: 5 + 2 = 7.
    ExpectNear(grandchild->Position(), {10, 7, 0});
}

TEST_F(ScenePlaceTest, ANewParentKeepsThePlaceInTheWorld) {
    Node* parent = Node::Create("parent");
    parent->SetPosition({3, 4, 5});
    parent->SetEuler({20, 130, 40});
    // Both scales have the same size on each axis. With uneven ones the turned node would need a
    // shear, which position, rotation and scale can't hold. The second scale mirrors, which a
    // rotation alone can't make up for.
    for (const Vector3& scale : {Vector3{2, 2, 2}, Vector3{-1, 1, 1}}) {
        parent->SetLocalScale(scale);
        Node* node = Node::Create("node");
        node->SetPosition({-1, 2, 7});
        node->SetEuler({10, 20, 30});
        node->SetLocalScale({1, 2, 3});
        Matrix4 before = node->LocalToWorld();
        node->SetParent(parent);
        // The four columns together cover the axes with their lengths and signs, and the position.
        for (int32_t column = 0; column < 4; ++column)
            ExpectNear(node->LocalToWorld().Column(column), before.Column(column));
        node->SetParent(nullptr);
        for (int32_t column = 0; column < 4; ++column)
            ExpectNear(node->LocalToWorld().Column(column), before.Column(column));

        // With false the local values stay and the place in the world changes instead.
        node->SetParent(parent, false);
        ExpectNear(node->LocalPosition(), {-1, 2, 7});
    }
}

TEST_F(ScenePlaceTest, TurningForHoursChangesNoSize) {
    Node* node = Node::Create("node");
    // Each product rounds a little, and a rotation whose length drifted from 1 would stretch the
    // axes of the matrix.
    for (int32_t i = 0; i < 200'000; ++i)
        node->SetRotation(Quaternion::FromEuler({1, 0.3f, 0}) * node->Rotation());
    ExpectNear(node->Scale(), ONES);
    EXPECT_NEAR(Length(node->LocalToWorld().Column(0)), 1, 1e-5);
}

TEST_F(ScenePlaceTest, NoNodeMovesBelowItself) {
    Node* parent = Node::Create("parent");
    Node* child = Node::Create("child", parent);
    EXPECT_THROW(parent->SetParent(child), ArgumentError);
    // The refused call must leave the tree as it was, without a loop of parents.
    EXPECT_EQ(parent->Parent(), nullptr);
}

} // namespace

} // namespace client
