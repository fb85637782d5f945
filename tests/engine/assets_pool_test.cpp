#include "engine/assets_packed.h"

namespace client {

namespace {

class ResourcePoolTest : public PackedAssetsTest {
protected:
    ResourcePoolTest() {
        AddBundle({{"Prefab/Logic/Box.template", "node Box\n    active = false\n"}});
        AddBundle({{"Effect/Fire.template", "node Fire\n    node Smoke\n"}});
    }

    // So many ageing passes, each after the first frame beyond a second.
    static void Pass(int32_t count) {
        Clock::SetFixedDelta(0.25f);
        for (int32_t i = 0; i < count * 5; ++i) {
            Clock::StartFrame();
            ResourceManager::Update();
        }
    }
};

TEST_F(ResourcePoolTest, InstancesAreUsedAgain) {
    Node* parent = Node::Create("parent");
    Ref<Node> box = ResourceManager::NewObject("Prefab/Logic/Box");
    ASSERT_TRUE(box);
    EXPECT_TRUE(box->IsActive());
    box->SetParent(parent);
    EXPECT_TRUE(ResourceManager::RecycleResource(box));
    EXPECT_TRUE(ResourceManager::RecycleResource(box));
    EXPECT_TRUE(box && !box->IsActiveSelf() && !box->Parent());

    Node* second = ResourceManager::NewObject("Prefab/Logic/Box");
    Node* third = ResourceManager::NewObject("Prefab/Logic/Box");
    EXPECT_EQ(second, box);
    EXPECT_TRUE(second->IsActive());
    EXPECT_NE(third, second);
    ResourceManager::RecycleResource(third);
    ResourceManager::RecycleResource(second);
    EXPECT_EQ(ResourceManager::NewObject("Prefab/Logic/Box"), third); // the one parked first
    second->DestroyNow();
    EXPECT_TRUE(ResourceManager::NewObject("Prefab/Logic/Box")); // nothing is left of the second

    Ref<Node> uncached = ResourceManager::NewObject("Effect/Fire", AssetType::EFFECT, false, true);
    EXPECT_FALSE(ResourceManager::RecycleResource(uncached));
    Frames();
    EXPECT_FALSE(uncached);
    EXPECT_FALSE(ResourceManager::RecycleResource(nullptr));
    EXPECT_EQ(m_Errors.Take(), "");
    EXPECT_FALSE(ResourceManager::NewObject("Effect/Ice", AssetType::EFFECT));
    EXPECT_THAT(m_Errors.Take(), testing::EndsWith("effect/ice.bundle\nNewObject res Effect/Ice is null.\n"));
}

TEST_F(ResourcePoolTest, ParkedInstancesAgeAndGo) {
    std::string made;
    auto onMade = [&](Node* node, const Value& type, const Value& bundle, const Value& addComponent) {
        made += node->Name() + type.ToText() + bundle.ToText() + addComponent.ToText() +
                (node->IsActive() ? "+ " : "- ");
    };
    ResourceManager::SyncPreloadResource("Effect/Fire", "Effect/Fire", 2, AssetType::EFFECT, false, true,
                                         true, true, onMade);
    EXPECT_EQ(made, "Fire(Clone)2Effect/FireTrue+ Fire(Clone)2Effect/FireTrue+ ");
    Ref<Node> lasting = ResourceManager::InstantiateResource("Prefab/Logic/Box", true);
    ResourceManager::RecycleResource(lasting);
    Ref<Node> fire = ResourceManager::NewObject("Effect/Fire", AssetType::EFFECT);
    Pass(50);
    ResourceManager::RecycleResource(fire);
    size_t count = World::SceneNodes().size();
    Pass(39);
    EXPECT_EQ(World::SceneNodes().size(), count);
    Pass(1);
    EXPECT_EQ(World::SceneNodes().size(), count - 1); // the one preloaded and never used
    Pass(49);
    EXPECT_TRUE(fire);
    Pass(1);
    EXPECT_FALSE(fire);
    EXPECT_TRUE(lasting);
    ResourceManager::Reset();
    EXPECT_FALSE(lasting);
}

TEST_F(ResourcePoolTest, AssetsAreSharedByNameUntilTheReset) {
    AssetPtr fire = ResourceManager::LoadResource("Effect/Fire", ASSET_CLASS::ANY, AssetType::EFFECT);
    ASSERT_TRUE(fire);
    EXPECT_EQ(ResourceManager::SyncGetSharedResource("elsewhere", "Effect/Fire", AssetType::SOUND, false),
              fire);
    Node* inUse = ResourceManager::NewObject("Effect/Fire", AssetType::EFFECT);
    Ref<Node> used = inUse;
    int32_t order = ResourceManager::GetPSSortingOrder(5);
    EXPECT_EQ(ResourceManager::GetPSSortingOrder(5), order);
    EXPECT_NE(ResourceManager::GetPSSortingOrder(6), order);
    std::weak_ptr<Asset> watched = std::exchange(fire, nullptr);
    EXPECT_FALSE(watched.expired());
    ResourceManager::Reset();
    EXPECT_FALSE(used);
    EXPECT_TRUE(watched.expired());
    EXPECT_NE(ResourceManager::GetPSSortingOrder(5), order);

    Run(ResourceManager::AsyncPreloadResource("Effect/Fire", "Effect/Fire", AssetType::EFFECT));
    EXPECT_TRUE(AssetBundle::FindLoaded("Effect/Fire.template"));
    EXPECT_EQ(m_Errors.Take(), "");
    EXPECT_FALSE(ResourceManager::LoadResource("", ASSET_CLASS::ANY, AssetType::MODEL));
    EXPECT_EQ(m_Errors.Take(), "GetSharedResource res is null, res:  assetType: MODEL\n");
}

} // namespace
} // namespace client
