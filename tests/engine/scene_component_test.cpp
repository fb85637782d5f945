/*
 * Pins down when components are called and what happens when they switch, destroy or add things
 * from within those calls. Recorders write their calls into a log as "name.call"; Take() returns
 * and empties it, and Frames() runs frames and returns what they and the steps before them logged.
 * Switching and DestroyNow() act at once, whereas Start waits for a frame to run and Destroy() for
 * a frame's end. Many tests call Take() first, to drop the calls that came from creating their
 * nodes.
 */
#include "engine/scene_fixture.h"

namespace client {

CLIENT_COMPONENT_FIELDS(Recorder)

namespace {

class SceneComponentTest : public SceneTest {
protected:
    static Recorder* Add(const char* name, Node* parent = nullptr) {
        return Node::Create(name, parent)->AddComponent<Recorder>();
    }
};

TEST_F(SceneComponentTest, CallsComeInOrder) {
    Ref<Recorder> a = Add("a");
    Ref<Recorder> b = Add("b");
    EXPECT_EQ(Take(), "a.awake a.enable b.awake b.enable");
    EXPECT_EQ(Frames(), "a.start b.start a.update b.update a.late b.late");
    EXPECT_EQ(Frames(), "a.update b.update a.late b.late");

    b->SetEnabled(false);
    EXPECT_EQ(Frames(), "b.disable a.update a.late");
    b->SetEnabled(true);
    // Takes effect at the end of the next frame: a is updated once more, and the reference holds
    // until then.
    a->GetNode()->Destroy();
    EXPECT_TRUE(a);
    EXPECT_EQ(Frames(), "b.enable a.update b.update a.late b.late a.disable a.destroy");
    EXPECT_FALSE(a);
    b->DestroyNow();
    EXPECT_FALSE(b);
    EXPECT_EQ(Frames(), "b.disable b.destroy");
}

class Dancer : public Component {
    CLIENT_COMPONENT(Dancer, Component)
public:
    void Animate() override { SceneTest::Log("dance"); }
};
CLIENT_COMPONENT_FIELDS(Dancer)

TEST_F(SceneComponentTest, AnimationLiesBetweenTheUpdatesAndTheLateOnes) {
    Add("a")->GetNode()->AddComponent<Dancer>();
    // The first frame also has a.start in it and is dropped.
    Frames();
    EXPECT_EQ(Frames(), "a.update dance a.late");
}

TEST_F(SceneComponentTest, HiddenOnesWaitUntilTheyAreFirstActive) {
    Node* parent = Node::Create("parent");
    parent->SetActive(false);
    Ref<Recorder> child = Add("child", parent);
    EXPECT_EQ(Frames(), "");
    EXPECT_TRUE(child->GetNode()->IsActiveSelf());
    EXPECT_FALSE(child->GetNode()->IsActive());

    parent->WakeHidden(); // as for a panel that is opened hidden
    // The second call finds the child awake already and changes nothing.
    parent->WakeHidden();
    EXPECT_EQ(Frames(), "child.awake");
    parent->SetActive(true);
    parent->SetActive(false);
    parent->SetActive(true);
    // Enabled twice before a frame ran, but started once.
    EXPECT_EQ(Frames(), "child.enable child.disable child.enable child.start child.update child.late");

    // One that never was active doesn't hear of its end.
    parent->SetActive(false);
    Take();
    Add("never", parent);
    parent->DestroyNow();
    // The child was awake and hears of its end; its disable call went away with Take() above.
    EXPECT_EQ(Take(), "child.destroy");
}

TEST_F(SceneComponentTest, WhatAnUpdateMakesIsInPlaceWhenTheFrameIsDrawn) {
    Recorder* maker = Add("maker");
    maker->m_OnCall = [](const std::string& call) {
        // Looks for it first, or the next frame's update would make another one.
        if (call == "update" && !Node::FindActive("made"))
            Add("made");
    };
    Take();
    // What is made during the updates gets its start and its late call in the same frame, but its
    // first update in the next.
    EXPECT_EQ(Frames(), "maker.start maker.update made.awake made.enable made.start maker.late made.late");
    EXPECT_EQ(Frames(), "maker.update made.update maker.late made.late");
}

TEST_F(SceneComponentTest, OneThatFailsGoesOnAndHindersNobody) {
    Recorder* bad = Add("bad");
    Add("good");
    bad->m_OnCall = [](const std::string& call) {
        if (call != "late")
            throw std::runtime_error("no " + call);
    };
    Take();
    EXPECT_EQ(Frames(), "bad.start good.start bad.update good.update bad.late good.late");
    EXPECT_EQ(m_Errors.Take(), "Recorder.Start on \"bad\" failed: no start\n"
                               "Recorder.Update on \"bad\" failed: no update\n");
    // A start that failed counts as done and isn't tried again.
    EXPECT_EQ(Frames(), "bad.update good.update bad.late good.late");
}

TEST_F(SceneComponentTest, ACallMayEndAnyNode) {
    Recorder* a = Add("a");
    Ref<Recorder> b = Add("b");
    Add("c");
    a->m_OnCall = [a, b](const std::string& call) {
        if (call == "update") {
            // b ends before its turn and so has no update, while c behind it still gets its own.
            b->GetNode()->DestroyNow();
            a->GetNode()->DestroyNow();
            EXPECT_EQ(a->GetNode()->Name(), "a"); // its memory lasts until the frame's end
            EXPECT_FALSE(Ref<Recorder>(a));
        }
    };
    // Runs no frame and merely drops the calls of creation.
    Frames(0);
    EXPECT_EQ(Frames(),
              "a.start b.start c.start a.update b.disable b.destroy a.disable a.destroy c.update c.late");

    // Also itself, once more, while it ends.
    for (bool isWholeNode : {true, false}) {
        Node* parent = Node::Create("parent");
        Recorder* twice = Add("twice", parent);
        // From within its disable and destroy calls it destroys itself, its node and the parent.
        // Both calls must still come just once, whether the whole node or the component alone was
        // being destroyed.
        twice->m_OnCall = [twice, parent](const std::string& call) {
            if (call == "disable" || call == "destroy") {
                twice->DestroyNow();
                twice->GetNode()->DestroyNow();
                parent->DestroyNow();
            }
        };
        Take();
        isWholeNode ? twice->GetNode()->DestroyNow() : twice->DestroyNow();
        EXPECT_EQ(Frames(), "twice.disable twice.destroy c.update c.late");
    }

    Recorder* shy = Add("shy");
    shy->m_OnCall = [shy](const std::string& call) {
        if (call == "enable")
            shy->GetNode()->SetActive(false);
    };
    // Switched off first, so that switching it on again calls enable with the handler in place.
    shy->GetNode()->SetActive(false);
    Take();
    shy->GetNode()->SetActive(true);
    EXPECT_EQ(Frames(), "shy.enable shy.disable c.update c.late");
}

// Alloc() comes right before the enable call, each time, and after awake the first time.
class Pooled : public Recorder, public PooledBehaviour {
    CLIENT_COMPONENT(Pooled, Recorder)
public:
    void Alloc() override { SceneTest::Log("alloc"); }
    void Release() override {}
};
CLIENT_COMPONENT_FIELDS(Pooled)

TEST_F(SceneComponentTest, PooledOnesAreSetUpEachTimeTheyAreEnabled) {
    Node* node = Node::Create("node");
    node->AddComponent<Pooled>();
    node->SetActive(false);
    node->SetActive(true);
    EXPECT_EQ(Take(), "node.awake alloc node.enable node.disable alloc node.enable");
}

TEST_F(SceneComponentTest, WhatIsAddedToADestroyedNodeEndsWithIt) {
    Node* parent = Node::Create("parent");
    Node* moved = Node::Create("moved");
    moved->AddComponent<Recorder>();
    Take();
    // The node's memory lasts until the frame's end, so the pointer may still be used below,
    // though whatever joins it ends at once.
    parent->DestroyNow();
    Ref<Node> late = Node::Create("late", parent);
    Ref<Recorder> part = parent->AddComponent<Recorder>();
    moved->SetParent(parent);
    // What never was awake ends in silence; the moved one was in use and is told.
    EXPECT_EQ(Take(), "moved.disable moved.destroy");
    EXPECT_FALSE(late);
    EXPECT_FALSE(part);
}

TEST_F(SceneComponentTest, PauseAndQuitReachThoseTheyConcern) {
    Add("a");
    Recorder* off = Add("off");
    off->SetEnabled(false);
    Take();
    Engine::SetPaused(true);
    // Pausing what is paused already isn't told again.
    Engine::SetPaused(true);
    float time = Clock::Time();
    EXPECT_EQ(Frames(), "a.pause"); // no updates meanwhile
    EXPECT_EQ(Clock::Time(), time); // or repeating calls would make up for all of it
    Engine::SetPaused(false);
    EXPECT_EQ(Frames(), "a.resume a.start a.update a.late");
    NodeTree::Quit();
    // Quitting reaches the disabled component too, unlike the pause.
    EXPECT_EQ(Take(), "a.quit off.quit");
}

TEST_F(SceneComponentTest, DestroyingLaterWaitsForGameTime) {
    Ref<Node> node = Node::Create("node");
    // Two frames are too short and three are enough, which holds for a frame step between about
    // 0.084 and 0.125 seconds.
    node->Destroy(0.25f);
    Frames(2);
    EXPECT_TRUE(node);
    Frames();
    EXPECT_FALSE(node);
}

TEST_F(SceneComponentTest, NodesAreFoundByNamePathAndComponent) {
    Node* root = Node::Create("root");
    Node* hidden = Node::Create("panel", root);
    Node* button = Node::Create("button", hidden);
    Recorder* first = button->AddComponent<Recorder>();
    // A second panel of the same name that stays active, while the first is switched off below:
    // searches for active nodes must pass over the first and go on to this one.
    Recorder* second = Add("panel", root);
    hidden->SetActive(false);

    EXPECT_EQ(root->Find("panel/button"), button);
    EXPECT_EQ(root->Find("button"), nullptr);
    EXPECT_EQ(root->FindBelow("button"), button);
    EXPECT_EQ(Node::FindActive("panel"), second->GetNode());
    EXPECT_EQ(Node::FindActive("button"), nullptr);
    EXPECT_EQ(Node::FindActive("root/panel/button"), nullptr);
    EXPECT_EQ(Node::FindActive("root/panel"), second->GetNode());
    EXPECT_EQ(root->GetComponentBelow<Recorder>(), second);
    EXPECT_EQ(root->GetComponentBelow<Recorder>(true), first);
    EXPECT_THAT(root->GetComponentsBelow<Component>(true), testing::ElementsAre(first, second));
    // The search upwards begins at the node itself and finds the component although the node is
    // inactive.
    EXPECT_EQ(button->GetComponentAbove<Recorder>(), first);
    EXPECT_EQ(hidden->GetComponent<Recorder>(), nullptr);
    EXPECT_NE(root->Id(), first->Id());

    hidden->SetTag("light");
    button->SetTag("light");
    root->SetTag("light");
    // Three nodes carry the tag, but two of them are inactive.
    EXPECT_THAT(Node::FindAllTagged("light"), testing::ElementsAre(root));
}

} // namespace

} // namespace client
