#pragma once

#include "engine/math/matrix4.h"
#include "engine/scene/component.h"

namespace client {

// A thing in a scene: a place, components that make it something, and children that move along with it.
// Nodes belong to the world. Keep a Ref<Node>, which reads as none once the node is destroyed; a plain
// pointer is safe until the end of the frame.
class Node final : public Referable {
public:
    // Without a parent it becomes a top node of the active scene.
    static Node* Create(std::string name, Node* parent = nullptr);

    // A copy with everything below and all described fields; references within the tree lead to the copies.
    // It is named after the original with "(Clone)", and keeps its place relative to the parent.
    static Node* Copy(const Node* original, Node* parent = nullptr);

    // At the end of the frame, or once so many seconds of game time have passed.
    void Destroy(float delay = 0);
    void DestroyNow();
    void SurviveSceneLoads(); // with the whole tree it stands in

    int32_t Id() const { return m_Id; } // unique among nodes and components
    const std::string& Name() const { return m_Name; }
    void SetName(std::string name) { m_Name = std::move(name); }
    std::string Path() const; // the names from the top node down, with "/" between them
    const std::string& Tag() const { return m_Tag; }
    void SetTag(std::string tag) { m_Tag = std::move(tag); }
    int32_t Layer() const { return m_Layer; } // 0 to 31; layers.h has their names
    void SetLayer(int32_t layer) { m_Layer = layer; }
    void SetLayerBelow(int32_t layer); // its own and that of everything below

    // ---- the tree
    Node* Parent() const { return m_Parent; }
    // It keeps its place in the world, or the one relative to its parent.
    void SetParent(Node* parent, bool keepsWorldPlace = true);
    const std::vector<Node*>& Children() const { return m_Children; }
    int32_t ChildCount() const { return static_cast<int32_t>(m_Children.size()); }
    Node* Child(int32_t index) const { return m_Children.at(static_cast<size_t>(index)); }
    int32_t Index() const;                 // among its parent's children, or the top nodes
    bool IsBelow(const Node* other) const; // also true for itself

    bool IsActiveSelf() const { return m_IsActiveSelf; }
    bool IsActive() const { return m_IsActive; } // with every node above it
    void SetActive(bool isActive);
    // Runs Awake for the components below that never were active. Panels opened hidden need it.
    void WakeHidden();

    // ---- finding
    // An active node by its name, or by its path from a top node when the name holds a "/".
    static Node* FindActive(std::string_view name);
    static std::vector<Node*> FindAllTagged(std::string_view tag); // the active ones
    // A node below by its path, "Panel/Button"; a plain name means a direct child. Hidden ones count too.
    Node* Find(std::string_view path) const;
    // The first of that name anywhere below, hidden ones too.
    Node* FindBelow(std::string_view name) const;

    // ---- components
    template <typename T>
    T* AddComponent() {
        return static_cast<T*>(AddComponent(T::Type()));
    }
    Component* AddComponent(const ComponentType& type);
    const std::vector<Component*>& Components() const { return m_Components; }
    // The first that is a T, which may also be an interface. None when there is none.
    template <typename T>
    T* GetComponent() const;
    // The same, made when there is none.
    template <typename T>
    T* EnsureComponent() {
        T* known = GetComponent<T>();
        return known ? known : AddComponent<T>();
    }
    // In itself or below, in the order of the hierarchy; hidden nodes count only when asked for.
    template <typename T>
    T* GetComponentBelow(bool withHidden = false) const;
    template <typename T>
    std::vector<T*> GetComponentsBelow(bool withHidden = false) const;
    template <typename T>
    void GetComponentsBelow(std::vector<T*>& found, bool withHidden = false) const; // empties the list first
    template <typename T>
    T* GetComponentAbove() const; // in itself or the nodes above

    // ---- the place, relative to the parent
    Vector3 LocalPosition() const { return m_Local.Position(); }
    const Quaternion& LocalRotation() const { return m_Rotation; }
    const Vector3& LocalScale() const { return m_Scale; }
    Vector3 LocalEuler() const { return m_Rotation.ToEuler(); }
    const Matrix4& LocalPlace() const { return m_Local; } // all of it
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);
    void SetLocalPlace(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
    void SetLocalEuler(const Vector3& degrees) { SetLocalRotation(Quaternion::FromEuler(degrees)); }

    // ---- the place in the world
    Vector3 Position() const { return LocalToWorld().Position(); }
    Quaternion Rotation() const;
    Vector3 Scale() const; // approximate when turned nodes lie below unevenly scaled ones
    Vector3 Euler() const { return Rotation().ToEuler(); }
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void SetEuler(const Vector3& degrees) { SetRotation(Quaternion::FromEuler(degrees)); }
    Vector3 Forward() const { return Rotation() * AXIS_Z; }
    Vector3 Right() const { return Rotation() * AXIS_X; }
    Vector3 Up() const { return Rotation() * AXIS_Y; }
    void LookAt(const Vector3& point, const Vector3& up = AXIS_Y);

    const Matrix4& LocalToWorld() const {
        if (m_IsMoved)
            UpdateWorld();
        return m_World;
    }
    Matrix4 WorldToLocal() const { return Inverse(LocalToWorld()); }
    // Grows with every change of the place in the world, so that who keeps something made from it sees the
    // change.
    uint32_t MoveCount() const { return m_MoveCount; }

    // ---- for the renderer
    void NotifySeen(bool isSeen);
    void NotifyWillDraw();

private:
    friend class Component;
    friend class NodeTree;
    friend class Template;
    friend class TemplateBuilder;

    Node() = default;
    ~Node() override = default;
    void UpdateWorld() const;
    void MarkMoved();
    void SetLive();
    // Outside the world, until NodeTree::Enter brings them there or below another node.
    static Node* CreateApart(std::string name);
    Node* CopyApart() const;
    Node* CopyTree() const;
    void RedirectFields(const Node* original, Node* copy);
    Quaternion ToLocal(const Quaternion& worldRotation) const; // relative to this node
    Node* Top();
    template <typename T>
    void CollectComponents(std::vector<T*>& found, bool withHidden, bool onlyFirst) const;

    // In the order of use when a tree moves, so that marking it touches one cache line of each node.
    bool m_IsActiveSelf = true;
    bool m_IsActive = false;
    mutable bool m_IsMoved = true; // m_World is out of date, as is that of every node below
    bool m_IsLive = false;         // in the world, not part of a template
    bool m_IsDestroyed = false;
    bool m_IsLasting = false; // a top node that survives scene loads
    uint32_t m_MoveCount = 0;
    Node* m_Parent = nullptr;
    std::vector<Node*> m_Children;
    mutable Matrix4 m_World;
    Matrix4 m_Local; // kept, since most nodes move only with their parents
    Quaternion m_Rotation;
    Vector3 m_Scale = ONES;
    std::vector<Component*> m_Components;
    int32_t m_Id = 0;
    int32_t m_Layer = 0;
    std::string m_Name;
    std::string m_Tag;
};

// ---- component lookup

namespace detail {

template <typename T>
T* CastComponent(Component* component) {
    if constexpr (requires { requires std::is_same_v<typename T::Self, T>; })
        return component->GetType().Is(T::Type()) ? static_cast<T*>(component) : nullptr;
    else
        return dynamic_cast<T*>(component);
}

} // namespace detail

template <typename T>
T* Node::GetComponent() const {
    for (Component* component : m_Components) {
        if (T* found = detail::CastComponent<T>(component))
            return found;
    }
    return nullptr;
}

template <typename T>
void Node::CollectComponents(std::vector<T*>& found, bool withHidden, bool onlyFirst) const {
    if (!withHidden && !m_IsActive)
        return;
    for (Component* component : m_Components) {
        if (T* match = detail::CastComponent<T>(component)) {
            found.push_back(match);
            if (onlyFirst)
                return;
        }
    }
    for (const Node* child : m_Children) {
        child->CollectComponents(found, withHidden, onlyFirst);
        if (onlyFirst && !found.empty())
            return;
    }
}

template <typename T>
T* Node::GetComponentBelow(bool withHidden) const {
    std::vector<T*> found;
    CollectComponents(found, withHidden, true);
    return found.empty() ? nullptr : found.front();
}

template <typename T>
std::vector<T*> Node::GetComponentsBelow(bool withHidden) const {
    std::vector<T*> found;
    CollectComponents(found, withHidden, false);
    return found;
}

template <typename T>
void Node::GetComponentsBelow(std::vector<T*>& found, bool withHidden) const {
    found.clear();
    CollectComponents(found, withHidden, false);
}

template <typename T>
T* Node::GetComponentAbove() const {
    for (const Node* node = this; node; node = node->m_Parent) {
        if (T* found = node->GetComponent<T>())
            return found;
    }
    return nullptr;
}

template <typename T>
T* Component::GetComponent() const {
    return m_Node->GetComponent<T>();
}

} // namespace client
