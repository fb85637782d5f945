/*
 * Implements the nodes of the scene hierarchy: their place, their parent and children, lookup by
 * name or tag, and adding components. Entering the world, changes of activity and destruction are
 * handed to NodeTree, which runs the components' callbacks, so many calls here can run foreign
 * code before they return. World matrices are worked out on demand: a change marks the node and
 * all below it as moved, and the next read rebuilds them from the top down. Rotations are followed
 * separately up the parents, with a correction for mirrored scales.
 */
#include "engine/scene/node.h"

#include "engine/scene/node_tree.h"

#include <algorithm>

namespace client {

namespace {

Node* FindActiveBelow(const std::vector<Node*>& nodes, std::string_view name) {
    for (Node* node : nodes) {
        // An inactive node has no active ones below it, so its whole branch can be skipped.
        if (!node->IsActive())
            continue;
        if (node->Name() == name)
            return node;
        // Depth first: a match deep below the first node wins over a later sibling.
        if (Node* found = FindActiveBelow(node->Children(), name))
            return found;
    }
    return nullptr;
}

// Of several nodes with the same name, the first that leads to an active one.
Node* FindActiveAt(const std::vector<Node*>& nodes, std::string_view path) {
    // "Panel/Button" compares "Panel" here and looks for "Button" among the children. Without a
    // slash, substr up to npos is the whole text and this is the last step.
    size_t slash = path.find('/');
    for (Node* node : nodes) {
        if (!node->IsActive() || node->Name() != path.substr(0, slash))
            continue;
        if (slash == std::string_view::npos)
            return node;
        if (Node* found = FindActiveAt(node->Children(), path.substr(slash + 1)))
            return found;
    }
    return nullptr;
}

// A mirrored node turns what is below it the other way round the axes that it keeps.
Quaternion Mirrored(const Quaternion& q, const Vector3& scale) {
    // Only the sign of the scale matters. A scale of -1, 1, 1 keeps x and flips y and z, while two
    // negative axes leave the part of the third as it is. Doing it twice gives back the first
    // rotation, which is why ToLocal can use it to undo what Rotation does.
    return {std::copysign(q.x, q.x * scale.y * scale.z), std::copysign(q.y, q.y * scale.x * scale.z),
            std::copysign(q.z, q.z * scale.x * scale.y), q.w};
}

void CollectTagged(const std::vector<Node*>& nodes, std::string_view tag, std::vector<Node*>& found) {
    for (Node* node : nodes) {
        if (!node->IsActive())
            continue;
        if (node->Tag() == tag)
            found.push_back(node);
        CollectTagged(node->Children(), tag, found);
    }
}

} // namespace

Node* Node::CreateApart(std::string name) {
    // The node is neither live nor active and stands in no list, so components added to it now
    // aren't woken until it enters the world.
    Node* node = new Node;
    node->m_Id = NodeTree::NextId();
    node->m_Name = std::move(name);
    return node;
}

Node* Node::Create(std::string name, Node* parent) {
    Node* node = CreateApart(std::move(name));
    NodeTree::Enter(node, parent);
    return node;
}

void Node::Destroy(float delay) {
    NodeTree::DestroyLater(this, delay);
}
void Node::DestroyNow() {
    NodeTree::Destroy(this);
}

Node* Node::Top() {
    Node* top = this;
    while (top->m_Parent)
        top = top->m_Parent;
    return top;
}

void Node::SurviveSceneLoads() {
    Node* top = Top();
    if (top->m_IsLasting || !top->m_IsLive)
        return;
    // Siblings chooses the list by m_IsLasting, so the node has to leave the old list before the
    // flag changes and join the new one after.
    std::erase(NodeTree::Siblings(top), top);
    top->m_IsLasting = true;
    NodeTree::Siblings(top).push_back(top);
}

std::string Node::Path() const {
    return m_Parent ? m_Parent->Path() + "/" + m_Name : m_Name;
}

void Node::SetLayerBelow(int32_t layer) {
    m_Layer = layer;
    for (Node* child : m_Children)
        child->SetLayerBelow(layer);
}

void Node::SetLive() {
    m_IsLive = true;
    for (Node* child : m_Children)
        child->SetLive();
}

// ---- the tree

void Node::SetParent(Node* parent, bool keepsWorldPlace) {
    // Both refusals below come before any change, so the tree is intact when they throw.
    if (parent == m_Parent || m_IsDestroyed)
        return;
    if (parent && parent->IsBelow(this))
        throw ArgumentError("\"" + Path() + "\" can't be moved below itself");
    if (parent && !parent->m_IsLive && m_IsLive)
        throw ArgumentError("\"" + Path() + "\" can't become part of a template");

    // Taken while the old parent still counts. Reading the matrix also clears m_IsMoved, so that
    // MarkMoved in Enter gets through and raises the move count.
    Matrix4 world = LocalToWorld();
    Quaternion rotation = Rotation();
    bool isLasting = Top()->m_IsLasting;
    // Uses the old parent and the old lasting flag to find the list, so it must come before both
    // are set.
    std::erase(NodeTree::Siblings(this), this);
    // Only top nodes carry the flag. One taken out of a lasting tree to the top goes on lasting;
    // one put below a parent shares the fate of that tree.
    m_IsLasting = !parent && isLasting;
    m_Parent = parent;
    if (keepsWorldPlace) {
        m_Rotation = Normalized(parent ? parent->ToLocal(rotation) : rotation);
        // What is left of the world's matrix once the new parent's and this node's turn are taken out.
        Matrix4 left = parent ? parent->WorldToLocal() * world : world;
        Quaternion back = Inverse(m_Rotation);
        // With the turn taken out, a column holds its axis's scale on the diagonal. Any skew from
        // unevenly scaled parents lies beside it and is dropped.
        m_Scale = {(back * left.Column(0)).x, (back * left.Column(1)).y, (back * left.Column(2)).z};
        m_Local = Matrix4::From(left.Position(), m_Rotation, m_Scale);
    }
    NodeTree::Enter(this, parent);
    // Calls nest, so each works on the end of the list.
    static std::vector<Component*> s_Told;
    const size_t first = s_Told.size();
    // Appends without emptying the list, as GetComponentsBelow would, and passes over hidden
    // nodes. It runs after Enter, so activity under the new parent decides who is told.
    CollectComponents(s_Told, false, false);
    const size_t end = s_Told.size();
    for (size_t i = first; i < end; ++i)
        s_Told[i]->OnParentChanged();
    // Cuts off just this call's part; an outer call still has its own entries in front.
    s_Told.resize(first);
}

int32_t Node::Index() const {
    const std::vector<Node*>& siblings = NodeTree::Siblings(const_cast<Node*>(this));
    return static_cast<int32_t>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

bool Node::IsBelow(const Node* other) const {
    const Node* node = this;
    // Starts at the node itself, so it counts as below itself. A null other gives false.
    while (node && node != other)
        node = node->m_Parent;
    return node != nullptr;
}

void Node::SetActive(bool isActive) {
    m_IsActiveSelf = isActive;
    // Below an inactive parent only the flag changes; the node then becomes active together with
    // the parent.
    NodeTree::ApplyActive(this);
}

void Node::WakeHidden() {
    if (m_IsDestroyed)
        return;
    // Works on a list of its own. An Awake may wake or destroy others in it, so both flags are
    // checked right before each call.
    for (Component* component : GetComponentsBelow<Component>(true)) {
        if (!component->m_IsAwake && !component->m_IsDestroyed)
            NodeTree::Wake(component, true);
    }
}

// ---- finding

Node* Node::FindActive(std::string_view name) {
    auto find = name.find('/') == std::string_view::npos ? &FindActiveBelow : &FindActiveAt;
    // Nodes of the scene go before lasting ones of the same name.
    Node* found = find(NodeTree::SceneNodes(), name);
    return found ? found : find(NodeTree::LastingNodes(), name);
}

std::vector<Node*> Node::FindAllTagged(std::string_view tag) {
    std::vector<Node*> found;
    CollectTagged(NodeTree::SceneNodes(), tag, found);
    CollectTagged(NodeTree::LastingNodes(), tag, found);
    return found;
}

Node* Node::Find(std::string_view path) const {
    size_t slash = path.find('/');
    // Takes the first child of that name and stays with it: if the rest of the path fails there, a
    // namesake isn't tried, unlike in FindActiveAt.
    auto child = std::ranges::find(m_Children, path.substr(0, slash), &Node::m_Name);
    if (child == m_Children.end())
        return nullptr;
    return slash == std::string_view::npos ? *child : (*child)->Find(path.substr(slash + 1));
}

Node* Node::FindBelow(std::string_view name) const {
    for (Node* child : m_Children) {
        if (child->m_Name == name)
            return child;
        if (Node* found = child->FindBelow(name))
            return found;
    }
    return nullptr;
}

// ---- components

Component* Node::AddComponent(const ComponentType& type) {
    if (!type.create)
        throw ArgumentError(std::string(type.name) + " is abstract and can't be added to a node");
    // The node's list holds a plain pointer from here on; NodeTree deletes the component after its
    // end.
    Component* component = type.create().release();
    component->m_Node = this;
    component->m_Id = NodeTree::NextId();
    m_Components.push_back(component);
    // On a destroyed node the component is ended at once, yet the pointer returned stays valid
    // until FreeDestroyed. On an active node Awake runs before this returns, so what the caller
    // sets afterwards comes too late for it.
    if (m_IsDestroyed)
        NodeTree::Destroy(component);
    else if (m_IsActive)
        NodeTree::Wake(component);
    return component;
}

// ---- the place

void Node::SetLocalPosition(const Vector3& position) {
    // Elements 12 to 14 hold the position, so turn and scale needn't be worked in again.
    m_Local.m[12] = position.x;
    m_Local.m[13] = position.y;
    m_Local.m[14] = position.z;
    MarkMoved();
}
void Node::SetLocalRotation(const Quaternion& rotation) {
    m_Rotation = Normalized(rotation); // or what turns a little each frame would grow within hours
    // The position is kept nowhere but in m_Local, so it is read from there before the matrix is
    // replaced.
    m_Local = Matrix4::From(LocalPosition(), m_Rotation, m_Scale);
    MarkMoved();
}
void Node::SetLocalScale(const Vector3& scale) {
    m_Scale = scale;
    m_Local = Matrix4::From(LocalPosition(), m_Rotation, m_Scale);
    MarkMoved();
}

void Node::SetLocalPlace(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    m_Rotation = Normalized(rotation);
    m_Scale = scale;
    m_Local = Matrix4::From(position, m_Rotation, m_Scale);
    MarkMoved();
}

void Node::MarkMoved() {
    // Everything below a moved node is marked already, so the walk can stop. Many changes between
    // two reads of the matrix therefore cost one walk and one step of the count.
    if (m_IsMoved)
        return;
    m_IsMoved = true;
    ++m_MoveCount;
    for (Node* child : m_Children)
        child->MarkMoved();
}

void Node::UpdateWorld() const {
    // Asking the parent first brings all nodes above up to date. An up to date node so never
    // stands below a moved one, which MarkMoved depends on.
    m_World = m_Parent ? AffineProduct(m_Parent->LocalToWorld(), m_Local) : m_Local;
    m_IsMoved = false;
}

Quaternion Node::Rotation() const {
    Quaternion rotation = m_Rotation;
    for (const Node* node = m_Parent; node; node = node->m_Parent)
        rotation = node->m_Rotation * Mirrored(rotation, node->m_Scale);
    return rotation;
}

Quaternion Node::ToLocal(const Quaternion& worldRotation) const {
    // The reverse of Rotation, so the topmost node's turn is taken out first and this one's last.
    const Quaternion& above = m_Parent ? m_Parent->ToLocal(worldRotation) : worldRotation;
    return Mirrored(Inverse(m_Rotation) * above, m_Scale);
}

Vector3 Node::Scale() const {
    const Matrix4& world = LocalToWorld();
    Quaternion back = Inverse(Rotation());
    // Turning the columns back instead of measuring them keeps the sign of a mirrored axis.
    return {(back * world.Column(0)).x, (back * world.Column(1)).y, (back * world.Column(2)).z};
}

void Node::SetPosition(const Vector3& position) {
    SetLocalPosition(m_Parent ? m_Parent->WorldToLocal().Point(position) : position);
}
void Node::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(m_Parent ? m_Parent->ToLocal(rotation) : rotation);
}
void Node::LookAt(const Vector3& point, const Vector3& up) {
    SetRotation(Quaternion::Looking(point - Position(), up));
}

// ---- for the renderer

void Node::NotifySeen(bool isSeen) {
    // By index with the size read anew, since a callback may add or remove components. Being awake
    // is enough here, while OnWillDraw also needs the component to be running.
    for (size_t i = 0; i < m_Components.size(); ++i) {
        Component* component = m_Components[i];
        if (component->m_IsAwake)
            NodeTree::Guard(component, isSeen ? "OnSeen" : "OnUnseen",
                            [=] { isSeen ? component->OnSeen() : component->OnUnseen(); });
    }
}

void Node::NotifyWillDraw() {
    for (size_t i = 0; i < m_Components.size(); ++i) {
        Component* component = m_Components[i];
        if (component->m_IsRunning)
            NodeTree::Guard(component, "OnWillDraw", [=] { component->OnWillDraw(); });
    }
}

} // namespace client
