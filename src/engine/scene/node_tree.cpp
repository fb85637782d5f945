/*
 * Runs the life of nodes and components: entering the world, waking, the calls of each frame,
 * hiding and destruction. All of it works on one shared TreeState. ApplyActive spreads a change of
 * activity and leads to Wake or Sleep, and SetRunning puts components into the call lists or takes
 * them out. Callbacks may change the tree at any moment, so flags are set before calls and loops
 * go by index or over copies. Destroyed objects are buried first and deleted in FreeDestroyed,
 * which DestroyPending calls after the waiting destructions.
 */
#include "engine/scene/node_tree.h"

#include "core/clock.h"
#include "core/log_util.h"
#include "engine/scene/routine_runner.h"

#include <algorithm>

namespace client {

namespace {

struct PendingDestroy {
    // A reference rather than a pointer, as the object may have ended in another way before its
    // time comes.
    AnyRef object;
    float time;
};

struct TreeState {
    std::vector<Node*> sceneNodes;
    std::vector<Node*> lastingNodes;
    // One list for each CallList value. A component remembers its index in m_Places, so it can be
    // taken out without a search.
    std::vector<Component*> lists[4]; // gaps where one was taken out
    bool hasGaps[4] = {};
    // References, since a component may be destroyed between being enabled and its Start.
    std::vector<Ref<Component>> unstarted;
    std::vector<PendingDestroy> destroys;
    // Destroyed, but kept until the end of the frame: one of their own calls may be what destroyed them.
    std::vector<Node*> buriedNodes;
    std::vector<Component*> buriedComponents;
    // Components that a change of activity still has to reach. Changes nest, so each works on the end of it.
    std::vector<Component*> changed;
    int32_t lastId = 0;
};

// Never destroyed: singletons may hold references to the very end.
TreeState& Tree() {
    // Made on first use, so it is there whatever the order in which static objects are set up.
    static TreeState* s_Tree = new TreeState;
    return *s_Tree;
}

void Gather(const std::vector<Node*>& nodes, std::vector<Component*>& found) {
    for (const Node* node : nodes) {
        // Takes components of inactive nodes too; callers check the flags themselves.
        found.insert(found.end(), node->Components().begin(), node->Components().end());
        Gather(node->Children(), found);
    }
}

std::vector<Component*> AllComponents() {
    std::vector<Component*> found;
    Gather(Tree().lastingNodes, found);
    Gather(Tree().sceneNodes, found);
    return found;
}

} // namespace

void NodeTree::LogFailure(const Component* component, std::string_view what,
                          const std::exception_ptr& failure) {
    std::string reason = "unknown error";
    try {
        // Throwing it again is the way to get at the message. What isn't a std::exception keeps
        // the reason set above.
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        reason = error.what();
    } catch (...) {
    }
    LogUtil::ErrorLog("{0}.{1} on \"{2}\" failed: {3}", component->GetType().name, what,
                      component->GetNode()->Path(), reason);
}

int32_t NodeTree::NextId() {
    return ++Tree().lastId;
}

const std::vector<Node*>& NodeTree::SceneNodes() {
    return Tree().sceneNodes;
}
const std::vector<Node*>& NodeTree::LastingNodes() {
    return Tree().lastingNodes;
}

std::vector<Node*>& NodeTree::Siblings(Node* node) {
    if (node->m_Parent)
        return node->m_Parent->m_Children;
    // The answer depends on m_Parent and m_IsLasting, so a node must be taken out of its list
    // before either changes.
    return node->m_IsLasting ? Tree().lastingNodes : Tree().sceneNodes;
}

// ---- the phases of a frame

void NodeTree::StartNew() {
    std::vector<Ref<Component>>& unstarted = Tree().unstarted;
    // Components enabled by a Start join the end of the list and are started in the same loop.
    for (size_t i = 0; i < unstarted.size(); ++i) {
        Component* component = unstarted[i];
        // One that was hidden before its turn is dropped here, and SetRunning lists it again when
        // it next runs. One that was switched off and on stands here twice; the started flag stops
        // the second.
        if (!component || !component->m_IsRunning || component->m_IsStarted)
            continue;
        component->m_IsStarted = true;
        Guard(component, "Start", [=] { component->Start(); });
    }
    unstarted.clear();
}

void NodeTree::RunList(CallList list, void (Component::*callback)(), const char* name) {
    std::vector<Component*>& components = Tree().lists[list];
    // What is added meanwhile stands behind these and waits for the next frame.
    size_t count = components.size();
    for (size_t i = 0; i < count; ++i) {
        // A component stopped by an earlier callback has become null here, so it isn't called any
        // more in this round.
        if (Component* component = components[i])
            Guard(component, name, [=] { (component->*callback)(); });
    }
    // Gaps are closed only after the calls, as moving entries during the loop would skip some.
    if (!std::exchange(Tree().hasGaps[list], false))
        return;
    std::erase(components, nullptr);
    // Closing gaps shifts the entries, so each component has to learn its new index or SetRunning
    // would later clear another one's.
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->m_Places[list] = static_cast<int32_t>(i);
}

void NodeTree::FixedUpdate() {
    // Comes before the list, so that a component has had its Start before its first FixedUpdate.
    // Update and LateUpdate do the same; Animate doesn't.
    StartNew();
    RunList(FIXED_UPDATE, &Component::FixedUpdate, "FixedUpdate");
}
void NodeTree::Update() {
    StartNew();
    RunList(UPDATE, &Component::Update, "Update");
}
void NodeTree::Animate() {
    RunList(ANIMATE, &Component::Animate, "Animate");
}
void NodeTree::LateUpdate() {
    StartNew();
    RunList(LATE_UPDATE, &Component::LateUpdate, "LateUpdate");
}

void NodeTree::Pause(bool isPaused) {
    // Goes over a copy. One destroyed by an earlier OnPause is still in memory and no longer
    // running, so it is passed over.
    for (Component* component : AllComponents()) {
        if (component->m_IsRunning)
            Guard(component, "OnPause", [=] { component->OnPause(isPaused); });
    }
}

void NodeTree::Quit() {
    for (Component* component : AllComponents()) {
        if (component->m_IsAwake)
            Guard(component, "OnQuit", [=] { component->OnQuit(); });
    }
}

// ---- activity

void NodeTree::Enter(Node* node, Node* parent) {
    node->m_Parent = parent;
    if (parent && parent->m_IsDestroyed)
        return Destroy(node); // its end has passed the parent's children already
    Siblings(node).push_back(node);
    node->MarkMoved();
    // Below a template's node it is only attached: nothing becomes live and no callback runs.
    if (!parent || parent->m_IsLive) {
        if (!node->m_IsLive)
            node->SetLive();
        ApplyActive(node);
    }
}

void NodeTree::EnterScene(const std::vector<Node*>& nodes) {
    // References, since waking one node may destroy another that is still waiting.
    std::vector<Ref<Node>> entered(nodes.begin(), nodes.end());
    // All nodes stand in the scene and are live before the first callback runs.
    for (Node* node : nodes) {
        Tree().sceneNodes.push_back(node);
        node->SetLive();
    }
    for (const Ref<Node>& node : entered) {
        if (node)
            ApplyActive(node);
    }
}

void NodeTree::SetActiveBelow(Node* node, bool isActive) {
    node->m_IsActive = isActive;
    std::vector<Component*>& changed = Tree().changed;
    changed.insert(changed.end(), node->m_Components.begin(), node->m_Components.end());
    for (Node* child : node->m_Children) {
        // A child switched off by itself is inactive already and stays so. Destroyed ones are
        // passed over when activating but must still be reached when hiding.
        if (child->m_IsActiveSelf && !(isActive && child->m_IsDestroyed))
            SetActiveBelow(child, isActive);
    }
}

void NodeTree::ApplyActive(Node* node) {
    // Everything that decides on activity comes together here, so callers only set their flag and
    // then call this.
    bool isActive = node->m_IsLive && node->m_IsActiveSelf && !node->m_IsDestroyed &&
                    (!node->m_Parent || node->m_Parent->m_IsActive);
    if (isActive == node->m_IsActive)
        return;
    std::vector<Component*>& changed = Tree().changed;
    size_t first = changed.size();
    // The whole branch gets its new state before the first callback, which therefore never sees it
    // half changed.
    SetActiveBelow(node, isActive);
    size_t end = changed.size();
    // Indices, as a nested change may move the list's memory. If the first Awake hides the node
    // again, the nested call puts everything to sleep and the rest of this loop finds the state
    // changed and skips.
    for (size_t i = first; i < end; ++i) {
        Component* component = changed[i];
        // A call before this one may have changed it again.
        if (component->m_IsDestroyed || component->m_Node->m_IsActive != isActive)
            continue;
        if (isActive)
            Wake(component);
        else
            Sleep(component);
    }
    changed.resize(first);
}

void NodeTree::Wake(Component* component, bool isHidden) {
    if (!component->m_IsAwake) {
        // Set before the call, so that a change made by Awake itself can't run it a second time.
        component->m_IsAwake = true;
        Guard(component, "Awake", [=] { component->Awake(); });
    }
    // A disabled component has its Awake too; SetRunning then refuses to let it run. It also
    // notices when Awake has disabled or destroyed the component.
    if (!isHidden)
        SetRunning(component, true);
}

void NodeTree::Sleep(Component* component) {
    SetRunning(component, false);
    RoutineRunner::StopAll(component);
}

void NodeTree::SetRunning(Component* component, bool isRunning) {
    // A wish to run counts only if nothing speaks against it, so callers needn't check. With the
    // comparison below, OnEnable and OnDisable take turns.
    isRunning = isRunning && component->m_IsEnabled && component->m_IsAwake &&
                component->m_Node->m_IsActive && !component->m_IsDestroyed;
    if (isRunning == component->m_IsRunning)
        return;
    component->m_IsRunning = isRunning;

    const ComponentType& type = component->GetType();
    // In the order of the CallList values, which RunList uses as indices into the same lists.
    const bool takesPart[LIST_COUNT] = {type.hasFixedUpdate, type.hasUpdate, type.hasAnimate,
                                        type.hasLateUpdate};
    for (int32_t list = 0; list < LIST_COUNT; ++list) {
        std::vector<Component*>& components = Tree().lists[list];
        int32_t& place = component->m_Places[list];
        if (isRunning && takesPart[list]) {
            place = static_cast<int32_t>(components.size());
            components.push_back(component);
        } else if (place >= 0) {
            // Leaves a gap instead of erasing, because RunList may be in the middle of this list.
            // Places of the others stay right until it closes the gaps.
            components[static_cast<size_t>(std::exchange(place, -1))] = nullptr;
            Tree().hasGaps[list] = true;
        }
    }
    if (isRunning && !component->m_IsStarted)
        Tree().unstarted.push_back(component);
    // Pooled components get Alloc each time they begin to run, ahead of OnEnable.
    if (isRunning && type.asPooled)
        Guard(component, "Alloc", [&] { type.asPooled(component)->Alloc(); });
    if (isRunning)
        Guard(component, "OnEnable", [=] { component->OnEnable(); });
    else
        Guard(component, "OnDisable", [=] { component->OnDisable(); });
}

// ---- the end of nodes and components

void NodeTree::DestroyLater(const Referable* object, float delay) {
    Tree().destroys.push_back({AnyRef(object), Clock::Time() + delay});
}

void NodeTree::DestroyPending() {
    std::vector<PendingDestroy>& destroys = Tree().destroys;
    size_t kept = 0;
    for (size_t i = 0; i < destroys.size(); ++i) {
        PendingDestroy destroy = destroys[i]; // by value: destroying may add to the list
        // Without a delay the time is already reached, so it goes in this pass, even when it was
        // added by a destruction in this very loop.
        if (destroy.time > Clock::Time()) {
            // Those not yet due move to the front. kept never passes i, so no unread entry is
            // overwritten.
            destroys[kept++] = destroy;
            continue;
        }
        Referable* object = destroy.object.Get();
        // An object that has ended gives null; both casts then fail and its entry just falls away.
        if (Node* node = dynamic_cast<Node*>(object))
            Destroy(node);
        else if (Component* component = dynamic_cast<Component*>(object))
            Destroy(component);
    }
    destroys.resize(kept);
    FreeDestroyed();
}

void NodeTree::Destroy(Node* node) {
    if (node->m_IsDestroyed)
        return;
    MarkDestroyed(node);
    ApplyActive(node);
    std::vector<Component*> components;
    // Gathered only after hiding, and with the components of inactive nodes, which ApplyActive
    // doesn't reach.
    Gather({node}, components);
    // Some may still run when it ends in the middle of being hidden.
    for (Component* component : components)
        Sleep(component);
    // A second loop, so all are asleep before the first OnDestroy.
    for (Component* component : components)
        End(component);
    // Stays among its siblings up to here, so the callbacks still find its parent and path.
    std::erase(Siblings(node), node);
    Bury(node);
}

// Before any callback runs, so that none can take a part of the tree out of it.
void NodeTree::MarkDestroyed(Node* node) {
    node->m_IsDestroyed = true;
    for (Node* child : node->m_Children)
        MarkDestroyed(child);
}

// One whose end was the work of its own callbacks has been buried already.
void NodeTree::Bury(Node* node) {
    if (node->HasEnded())
        return;
    for (Component* component : node->m_Components)
        Bury(component);
    for (Node* child : node->m_Children)
        Bury(child);
    // References read as none from now on, while plain pointers hold until FreeDestroyed.
    node->EndRefs();
    Tree().buriedNodes.push_back(node);
}

void NodeTree::Bury(Component* component) {
    if (component->HasEnded())
        return;
    component->m_IsDestroyed = true;
    component->EndRefs();
    Tree().buriedComponents.push_back(component);
}

void NodeTree::End(Component* component) {
    // Clearing the flag first lets OnDestroy run once at most, and not at all for a component that
    // never woke.
    if (std::exchange(component->m_IsAwake, false))
        Guard(component, "OnDestroy", [=] { component->OnDestroy(); });
}

void NodeTree::Destroy(Component* component) {
    if (std::exchange(component->m_IsDestroyed, true))
        return;
    Sleep(component);
    End(component);
    // The node's loops over its components go by index, since this can shorten the list beneath
    // them.
    std::erase(component->m_Node->m_Components, component);
    Bury(component);
}

void NodeTree::FreeDestroyed() {
    // Their destructors may still destroy others, whose turn is in the same loop.
    std::vector<Component*>& components = Tree().buriedComponents;
    for (size_t i = 0; i < components.size(); ++i)
        delete components[i];
    components.clear();
    // Nodes go after the components, so m_Node still leads to an existing node while a component's
    // destructor runs.
    std::vector<Node*>& nodes = Tree().buriedNodes;
    for (size_t i = 0; i < nodes.size(); ++i)
        delete nodes[i];
    nodes.clear();
}

void NodeTree::DestroyScene() {
    // A copy of references, as Destroy takes nodes out of the scene's list and a callback may end
    // others. Nodes created meanwhile aren't in it.
    std::vector<Ref<Node>> nodes(Tree().sceneNodes.begin(), Tree().sceneNodes.end());
    for (const Ref<Node>& node : nodes) {
        if (node)
            Destroy(node);
    }
}

void NodeTree::Clear() {
    // What a node's end leaves behind goes as well.
    while (!Tree().sceneNodes.empty() || !Tree().lastingNodes.empty()) {
        DestroyScene();
        if (!Tree().lastingNodes.empty())
            Destroy(Tree().lastingNodes.front());
    }
    // Waiting destructions and starts are dropped, not carried out, before the buried objects are
    // freed.
    Tree().destroys.clear();
    Tree().unstarted.clear();
    RoutineRunner::Clear();
    FreeDestroyed();
}

} // namespace client
