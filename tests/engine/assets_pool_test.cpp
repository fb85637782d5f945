/*
 * Runs the pool of ResourceManager against asset bundles that the tests make up themselves. A node
 * from NewObject goes back through RecycleResource, which either parks it for the next NewObject
 * of the same name or refuses it and leaves it to be destroyed. Parked nodes age in
 * ResourceManager::Update until they are dropped, and Reset clears nodes and assets alike. The
 * last test combines a body with pieces of clothing into one mesh that later instances share. The
 * manager's state is static, so within a test each step builds on what the earlier ones left
 * parked.
 */
#include "engine/assets/data_asset.h"
#include "engine/assets/sound_instance.h"
#include "engine/assets_fixture.h"
#include "engine/make_sound.h"
#include "engine/render/renderer.h"
#include "engine/sound/audio_clip.h"

namespace client {

namespace {

// Wears one triangle on the bone below.
class Cloth : public Component {
    // The templates below name this class as [Cloth], which puts it on the nodes that they create.
    CLIENT_COMPONENT(Cloth, Component)
public:
    // Takes the first child as its only bone, so a template with [Cloth] needs a child node. The
    // name of that child decides which bone of a body the piece is bound to.
    void Awake() override {
        auto renderer = GetNode()->AddComponent<SkinnedMeshRenderer>();
        renderer->m_Bones = {GetNode()->Child(0)};
        MeshData data;
        data.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
        data.uvs.resize(3);
        // Each of the three vertices follows bone 0 with the full weight of 1.
        data.boneWeights.resize(3, {{0}, {1}});
        data.bindPoses.resize(1);
        data.subMeshes = {{0, 1, 2}};
        renderer->m_Mesh = std::make_shared<Mesh>(data);
        renderer->SetSharedMaterials(
            {std::make_shared<Material>(ResourceManager::GetCacheShader("Kestlow/Character"))});
    }
};
CLIENT_COMPONENT_FIELDS(Cloth)

class ResourcePoolTest : public PackedAssetsTest {
protected:
    ResourcePoolTest() {
        // The template itself is inactive, so an active box in a test shows that NewObject
        // switched it on.
        AddBundle({{"Prefab/Logic/Box.template", "node Box\n    active = false\n"}});
        AddBundle({{"Effect/Fire.template", "node Fire\n    node Smoke\n"}});
    }

    // So many ageing passes, each after the first frame beyond a second.
    static void Pass(int32_t count) {
        // Four frames of 0.25 make exactly one second, which isn't beyond it yet; the fifth makes
        // 1.25. So five frames are one pass, and Pass(39) runs 195 frames.
        Clock::SetFixedDelta(0.25f);
        for (int32_t i = 0; i < count * 5; ++i) {
            Clock::StartFrame();
            ResourceManager::Update();
        }
    }
};

TEST_F(ResourcePoolTest, InstancesAreUsedAgain) {
    Node* parent = Node::Create("parent");
    // A Ref turns false once its node is destroyed, which is how these tests see a node go.
    Ref<Node> box = ResourceManager::NewObject("Prefab/Logic/Box");
    ASSERT_TRUE(box);
    EXPECT_TRUE(box->IsActive());
    box->SetParent(parent);
    EXPECT_TRUE(ResourceManager::RecycleResource(box));
    // A parked node still exists, but is inactive and has left its parent.
    EXPECT_TRUE(box && !box->IsActiveSelf() && !box->Parent());

    Node* second = ResourceManager::NewObject("Prefab/Logic/Box");
    // The only parked box went to the call before, so this one has to be made anew.
    Node* third = ResourceManager::NewObject("Prefab/Logic/Box");
    EXPECT_EQ(second, box);
    EXPECT_TRUE(second->IsActive());
    EXPECT_NE(third, second);
    ResourceManager::RecycleResource(third);
    ResourceManager::RecycleResource(second);
    EXPECT_EQ(ResourceManager::NewObject("Prefab/Logic/Box"), third); // the one parked first
    // This destroys a node while it is parked. The pool has to notice that, or the next call would
    // hand out a dead node.
    second->DestroyNow();
    EXPECT_TRUE(ResourceManager::NewObject("Prefab/Logic/Box")); // nothing is left of the second

    // With false as its third argument the node isn't meant for the pool: RecycleResource answers
    // false, and the node is gone after the next frame.
    Ref<Node> uncached = ResourceManager::NewObject("Effect/Fire", AssetType::EFFECT, false, true);
    EXPECT_FALSE(ResourceManager::RecycleResource(uncached));
    Frames();
    EXPECT_FALSE(uncached);
    EXPECT_FALSE(ResourceManager::RecycleResource(nullptr));
    EXPECT_EQ(m_Errors.Take(), "");
    EXPECT_FALSE(ResourceManager::NewObject("Effect/Ice", AssetType::EFFECT));
    // Both the bundle that wasn't found and the failed NewObject are reported, and the bundle is
    // looked for under its name in lower case.
    EXPECT_THAT(m_Errors.Take(), testing::EndsWith("effect/ice.bundle\nNewObject res Effect/Ice is null.\n"));
}

TEST_F(ResourcePoolTest, AnInstanceGivenBackTwiceIsDestroyed) {
    Ref<Node> box = ResourceManager::NewObject("Prefab/Logic/Box");
    EXPECT_TRUE(ResourceManager::RecycleResource(box));
    // The second return takes the box out of the pool again and destroys it at the next frame.
    // Were it parked twice, two callers could get the same node.
    EXPECT_FALSE(ResourceManager::RecycleResource(box));
    Ref<Node> next = ResourceManager::NewObject("Prefab/Logic/Box");
    EXPECT_NE(next, box);
    Frames();
    EXPECT_FALSE(box);
    EXPECT_TRUE(next);
}

TEST_F(ResourcePoolTest, SoundsHaveInstances) {
    std::string tone = MakeTone(0.1f);
    AddBundle({{"Sound/Click.ogg", tone}});
    Ref<Node> first = ResourceManager::NewObject("Sound/Click", AssetType::SOUND, false, false);
    Ref<Node> second = ResourceManager::NewObject("Sound/Click", AssetType::SOUND, false, false);
    ASSERT_TRUE(first && second && first != second);
    // A sound has no template; its node carries a SoundInstance that points to the clip. Both
    // nodes share one clip, while each node lives and dies by itself.
    const AssetPtr sound = first->GetComponent<SoundInstance>()->m_Sound;
    EXPECT_EQ(dynamic_cast<const AudioClip&>(*sound).Bytes(), tone);
    EXPECT_EQ(second->GetComponent<SoundInstance>()->m_Sound, sound);
    EXPECT_FALSE(ResourceManager::RecycleResource(first));
    Frames();
    EXPECT_TRUE(!first && second);
    EXPECT_EQ(m_Errors.Take(), "");
}

TEST_F(ResourcePoolTest, ParkedInstancesAgeAndGo) {
    std::string made;
    // Notes for each preloaded node its name, the three values passed along and whether it is
    // active at the time of the call: "+" for active, "-" for not.
    auto onMade = [&](Node* node, const Value& type, const Value& bundle, const Value& addComponent) {
        made += node->Name() + type.ToText() + bundle.ToText() + addComponent.ToText() +
                (node->IsActive() ? "+ " : "- ");
    };
    ResourceManager::SyncPreloadResource("Effect/Fire", "Effect/Fire", 2, AssetType::EFFECT, false, true,
                                         true, true, onMade);
    EXPECT_EQ(made, "Fire(Clone)2Effect/FireTrue+ Fire(Clone)2Effect/FireTrue+ ");
    // The true marks this instance as lasting: it outlives all 140 passes below while parked, and
    // goes with the Reset.
    Ref<Node> lasting = ResourceManager::InstantiateResource("Prefab/Logic/Box", true);
    ResourceManager::RecycleResource(lasting);
    // Takes one of the two preloaded effects, so the other one stays parked and ages alone for the
    // next 50 passes.
    Ref<Node> fire = ResourceManager::NewObject("Effect/Fire", AssetType::EFFECT);
    Pass(50);
    ResourceManager::RecycleResource(fire);
    size_t count = NodeTree::SceneNodes().size();
    Pass(39);
    EXPECT_EQ(NodeTree::SceneNodes().size(), count);
    // The unused effect has now been parked for 50 + 39 + 1 = 90 passes, the age at which it goes.
    Pass(1);
    EXPECT_EQ(NodeTree::SceneNodes().size(), count - 1); // the one preloaded and never used
    // Its age counts from its return, not from the preload: 39 + 1 + 49 = 89 passes keep it, and
    // one more makes 90.
    Pass(49);
    EXPECT_TRUE(fire);
    Pass(1);
    EXPECT_FALSE(fire);
    EXPECT_TRUE(lasting);
    ResourceManager::Reset();
    EXPECT_FALSE(lasting);
}

TEST_F(ResourcePoolTest, AssetsAreSharedByNameUntilTheReset) {
    AssetPtr fire = ResourceManager::LoadResource("Effect/Fire", AssetClass::ANY, AssetType::EFFECT);
    ASSERT_TRUE(fire);
    // Neither the other bundle name nor the other type matters here, as an asset that is already
    // loaded is found by its own name.
    EXPECT_EQ(ResourceManager::SyncGetSharedResource("elsewhere", "Effect/Fire", AssetType::SOUND, false),
              fire);
    Node* inUse = ResourceManager::NewObject("Effect/Fire", AssetType::EFFECT);
    Ref<Node> used = inUse;
    int32_t order = ResourceManager::GetPSSortingOrder(5);
    // The same key keeps its sorting order until the Reset, after which it gets a new one.
    EXPECT_EQ(ResourceManager::GetPSSortingOrder(5), order);
    EXPECT_NE(ResourceManager::GetPSSortingOrder(6), order);
    // Gives up the test's own reference, so that from here on the asset lives only as long as
    // others hold it.
    std::weak_ptr<Asset> watched = std::exchange(fire, nullptr);
    EXPECT_FALSE(watched.expired());
    ResourceManager::Reset();
    // The Reset destroys nodes that are still in use, too, not just the parked ones.
    EXPECT_FALSE(used);
    EXPECT_TRUE(watched.expired());
    EXPECT_NE(ResourceManager::GetPSSortingOrder(5), order);

    Run(ResourceManager::AsyncPreloadResource("Effect/Fire", "Effect/Fire", AssetType::EFFECT));
    EXPECT_TRUE(AssetBundle::FindLoaded("Effect/Fire.template"));
    EXPECT_EQ(m_Errors.Take(), "");
    EXPECT_FALSE(ResourceManager::LoadResource("", AssetClass::ANY, AssetType::MODEL));
    EXPECT_EQ(m_Errors.Take(), "GetSharedResource res is null, res:  assetType: MODEL\n");
}

TEST_F(ResourcePoolTest, CharactersAreDressedOnce) {
    AddBundle({{"Shader/Kestlow/Character.shader",
                "texture _MainTex white\nfragment\nvec4 Fragment() { return vec4(1); }\n"}});
    AddBundle({{"Model/Hero.template", "node Hero\n    node Hip\n"}});
    AddBundle({{"Model/Cap.template", "node Cap\n    [Cloth]\n    node Hip\n"}});
    AddBundle({{"Model/Tail.template", "node Tail\n    [Cloth]\n    node Tip\n"}});
    EXPECT_FALSE(ResourceManager::GetCacheShader("Kestlow/Unknown"));
    int32_t lookedUp = 0;
    // Ids below 6 lead to Cap, 6 to Tail, 7 to an empty path, 8 to a model that no bundle has, and
    // 9 to no path at all.
    ResourceManager::SetModelPaths([&](int32_t id) {
        ++lookedUp;
        const char* paths[] = {"Tail", "", "Gone"};
        return id == 9 ? std::nullopt : std::optional<std::string>(id < 6 ? "Cap" : paths[id - 6]);
    });

    const std::vector<int32_t> clothes = {1, 9, 8, 2};
    Node* first = ResourceManager::NewObject("Hero", clothes, AssetType::MODEL, true, true);
    // Take empties the log, so the text is kept here for both checks.
    std::string errors = m_Errors.Take();
    EXPECT_THAT(errors, testing::HasSubstr("can not find Model by id 9\n"));
    EXPECT_THAT(errors, testing::HasSubstr("can not create Model by id 8 path Gone\n"));
    ASSERT_TRUE(first);
    EXPECT_TRUE(first->IsActive());
    auto renderer = first->GetComponent<SkinnedMeshRenderer>();
    ASSERT_TRUE(renderer && renderer->m_Mesh);
    // Ids 9 and 8 are reported and left out; 1 and 2 are a Cap of three vertices each, which makes
    // 6.
    EXPECT_EQ(renderer->m_Mesh->Data().vertices.size(), 6u);
    // The combined mesh moves with Hero's own Hip, not with the one that came with the Cap.
    EXPECT_EQ(renderer->m_Bones.at(0), first->Child(0));

    std::vector<Ref<Node>> parked;
    auto onMade = [&](Node* node, const Value&, const Value&, const Value&) { parked.push_back(node); };
    ResourceManager::SyncPreloadCombinedResource("Hero", clothes, 1, AssetType::MODEL, false, false, onMade);
    Node* second = ResourceManager::NewObject("Hero", clothes, AssetType::MODEL, true, true);
    ASSERT_EQ(parked.size(), 1u);
    EXPECT_EQ(second, parked[0]);
    EXPECT_EQ(second->GetComponent<SkinnedMeshRenderer>()->m_Mesh, renderer->m_Mesh);
    // Four ids were looked up for the first Hero. The preloaded one has the same list and reuses
    // the finished mesh, so nothing is added.
    EXPECT_EQ(lookedUp, 4);
    Node* other = ResourceManager::NewObject("Hero", {1}, AssetType::MODEL, true, true);
    EXPECT_EQ(other->GetComponent<SkinnedMeshRenderer>()->m_Mesh->Data().vertices.size(), 3u);
    // Who has something on already wears the rest over his own body.
    for (int32_t plain : {7, -1}) {
        Node* over = ResourceManager::NewObject("Cap", {1, plain}, AssetType::MODEL, true, true);
        EXPECT_EQ(over->GetComponent<SkinnedMeshRenderer>()->m_Mesh->Data().vertices.size(), 6u);
    }
    Frames();
    EXPECT_EQ(m_Errors.Take(), "");
    // He wears what fits, without the rest.
    Node* without = ResourceManager::NewObject("Hero", {1, 6, 2}, AssetType::MODEL, true, true);
    // Tail hangs on a bone Tip that Hero doesn't have, so 6 is left out and the two Caps remain.
    EXPECT_EQ(without->GetComponent<SkinnedMeshRenderer>()->m_Mesh->Data().vertices.size(), 6u);
    EXPECT_THAT(m_Errors.Take(), testing::HasSubstr("has no bone Tip\n"));
    Frames();
    ResourceManager::Reset();
    EXPECT_FALSE(parked[0]);
    // The function refers to a local counter, so it must be removed before the test returns.
    ResourceManager::SetModelPaths({});
}

} // namespace
} // namespace client
