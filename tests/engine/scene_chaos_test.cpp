/*
 * Throws random changes at the node tree for 20,000 frames and checks that components still get
 * their calls in a lawful order. The callbacks of Chaotic first check and update its flags; then
 * Act() may call DoAnything(), which creates, copies, moves, switches or destroys nodes and so
 * sets off further callbacks from within. All of them share one Chaos through s_Chaos, which must
 * be set before the first component is made and outlive the last.
 */
#include "engine/scene_fixture.h"

#include <random>

namespace client {

namespace {

struct Chaos {
    // A fixed seed, so that a failure can be repeated.
    std::mt19937 random{42};
    std::vector<Ref<Node>> nodes;
    int32_t depth = 0;
    int32_t calls = 0, ends = 0;

    // Null when the list is empty, and also when the picked node has been destroyed since the list
    // was last swept.
    Node* Pick() { return nodes.empty() ? nullptr : nodes[random() % nodes.size()].Get(); }
};
Chaos* s_Chaos = nullptr;

void DoAnything();

// Checks the order of its calls, and changes the world from within each of them.
class Chaotic : public Component {
    CLIENT_COMPONENT(Chaotic, Component)
public:
    ~Chaotic() override { EXPECT_TRUE(!m_WasAwake || m_HasEnded); }
    void Awake() override {
        EXPECT_FALSE(std::exchange(m_WasAwake, true));
        Act();
    }
    void OnEnable() override {
        EXPECT_TRUE(m_WasAwake && !std::exchange(m_IsOn, true));
        Act();
    }
    void Start() override {
        EXPECT_TRUE(m_IsOn && !std::exchange(m_WasStarted, true));
        Act();
    }
    void Update() override {
        EXPECT_TRUE(m_IsOn && m_WasStarted && GetNode()->IsActive());
        Act();
    }
    void LateUpdate() override { Update(); }
    void OnDisable() override {
        EXPECT_TRUE(std::exchange(m_IsOn, false));
        Act();
    }
    void OnDestroy() override {
        EXPECT_TRUE(m_WasAwake && !m_IsOn && !std::exchange(m_HasEnded, true));
        ++s_Chaos->ends;
        Act();
    }
    Routine Wait() {
        for (;;) {
            EXPECT_TRUE(GetNode()->IsActive() && !m_HasEnded);
            Act();
            co_await NextFrame();
        }
    }
    void Ring() { Act(); }

private:
    void Act() {
        ++s_Chaos->calls;
        // Bounds the nesting: at depth 5 a call is still checked and counted but changes nothing
        // more.
        if (s_Chaos->depth < 5 && s_Chaos->random() % 4 == 0)
            DoAnything();
    }
    bool m_WasAwake = false, m_IsOn = false, m_WasStarted = false, m_HasEnded = false;
};
CLIENT_COMPONENT_FIELDS(Chaotic)

void DoAnything() {
    ++s_Chaos->depth;
    Node* node = s_Chaos->Pick();
    Node* other = s_Chaos->Pick();
    Chaotic* component = node ? node->GetComponent<Chaotic>() : nullptr;
    switch (s_Chaos->random() % 12) {
    case 0:
    case 1:
    case 2:
        if (s_Chaos->nodes.size() < 60) {
            Node* made = Node::Create("node", node);
            made->AddComponent<Chaotic>();
            // A callback may have destroyed it by now; the reference is then empty and is swept
            // out after the frame.
            s_Chaos->nodes.push_back(made);
        }
        break;
    case 3:
        if (node && s_Chaos->nodes.size() < 60)
            s_Chaos->nodes.push_back(Node::Copy(node, other));
        break;
    case 4:
    case 5:
        if (node)
            node->SetActive(!node->IsActiveSelf());
        break;
    case 6:
        // A node must not come below one of its own descendants, which would close a circle.
        // Without another node it moves to the top.
        if (node && (!other || !other->IsBelow(node)))
            node->SetParent(other);
        break;
    case 7:
        if (node)
            s_Chaos->random() % 2 ? node->DestroyNow() : node->Destroy();
        break;
    case 8:
        if (component)
            component->SetEnabled(!component->IsEnabled());
        break;
    case 9:
        if (component)
            component->DestroyNow();
        break;
    case 10:
        if (component && node->IsActive())
            component->StartRoutine(component->Wait());
        break;
    case 11:
        if (component)
            component->CallLater<&Chaotic::Ring>(0.1f);
        break;
    }
    --s_Chaos->depth;
}

class SceneChaosTest : public SceneTest {};

TEST_F(SceneChaosTest, WhateverCallsDoTheOrderHolds) {
    Chaos chaos;
    s_Chaos = &chaos;
    for (int32_t frame = 0; frame < 20'000; ++frame) {
        DoAnything();
        Frames();
        std::erase_if(chaos.nodes, [](const Ref<Node>& node) { return !node; });
    }
    // Has to happen while chaos still lives, since the last callbacks count in it.
    NodeTree::Clear();
    // These guard against a run in which hardly anything happened.
    EXPECT_GT(chaos.calls, 20'000);
    EXPECT_GT(chaos.ends, 500);
}

} // namespace

} // namespace client
