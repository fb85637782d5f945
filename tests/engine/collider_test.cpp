/*
 * Checks the geometry of colliders in two ways: the distance from a point to the surface of a
 * turned and stretched shape, and the boxes that a moving sphere meets, nearest first. The results
 * can be worked out by hand from the positions given.
 */
#include "engine/scene/collider.h"
#include "engine/scene_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

using ColliderTest = SceneTest;

TEST_F(ColliderTest, TellsHowFarItsSurfaceIs) {
    Node* node = Node::Create("a");
    node->SetPosition({10, 0, 0});
    node->SetEuler({0, 90, 0});
    node->SetLocalScale({2, 1, 1});
    auto box = node->AddComponent<BoxCollider>();
    box->m_Size = {2, 2, 2};
    // Turned and scaled, the box reaches 2 along the world's z and 1 along x and y: 5 - 2 = 3.
    EXPECT_NEAR(box->DistanceTo({10, 0, 5}), 3, 1e-4f); // its x runs along the world's z
    // 4 - 1 = 3 along x and 5 - 1 = 4 along y make a diagonal of 5.
    EXPECT_NEAR(box->DistanceTo({14, 5, 0}), 5, 1e-4f);
    EXPECT_EQ(box->DistanceTo({10.5f, 0.5f, 1.5f}), 0);
    auto sphere = node->AddComponent<SphereCollider>();
    EXPECT_NEAR(sphere->DistanceTo({10, 4, 0}), 3, 1e-4f);
    auto capsule = node->AddComponent<CapsuleCollider>();
    capsule->m_Height = 5;
    capsule->m_Direction = 2;
    // Direction 2 is the node's z, here the world's x, which isn't stretched: 4 - 5 / 2 = 1.5.
    EXPECT_NEAR(capsule->DistanceTo({14, 0, 0}), 1.5f, 1e-4f);
    EXPECT_NEAR(capsule->DistanceTo({11, 4, 0}), 3, 1e-4f);
}

TEST_F(ColliderTest, ASphereMeetsWhatLiesInItsWay) {
    auto add = [](const char* name, Vector3 position, int32_t layer = 0) {
        Node* node = Node::Create(name);
        node->SetPosition(position);
        node->SetLayer(layer);
        node->AddComponent<BoxCollider>();
        return node;
    };
    add("far", {1, 0, 8});
    add("near", {0, 1.4f, 3});
    add("aside", {0, 3.6f, 5});
    add("behind", {0, 0, -4});
    add("beyond", {0, 0, 12.6f});
    add("other", {0, 0, 5}, 5);
    add("off", {0, 0, 5})->SetActive(false);
    auto sweep = [](uint32_t layers, size_t limit) {
        std::vector<Collider*> hits(limit);
        // The size of the list limits the hits, and the returned count cuts it down to those
        // found.
        hits.resize(Collider::SweepSphere({0, 0, 0}, {0, 0, 10}, 2, layers, hits));
        std::vector<std::string> names;
        for (const Collider* collider : hits)
            names.push_back(collider->GetNode()->Name());
        return names;
    };
    EXPECT_THAT(sweep(1, 10), ElementsAre("near", "far"));
    // Three boxes lie in the way now, and the limit of 2 drops the farthest.
    EXPECT_THAT(sweep(1 | 1 << 5, 2), ElementsAre("near", "other"));
}

} // namespace
} // namespace client
