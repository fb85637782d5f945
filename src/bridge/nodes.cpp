/*
 * Gives scripts the nodes of the scene and their components. What Node and Component offer is
 * mostly bound as it stands; the free functions cover what scripts must say differently, such as a
 * component type given as text. Both lookup and addition turn that text into a type through
 * TypeOfName, so they accept the same names.
 */
#include "bridge/bridge.h"
#include "engine/scene/node.h"
#include "script/expose.h"

namespace client {

namespace {

// By the class's name, as templates write it.
const ComponentType& TypeOfName(std::string_view name) {
    const ComponentType* type = ComponentType::Find(name);
    if (!type)
        throw ScriptError("there is no component " + std::string(name));
    return *type;
}

// Returns the first component, in the node's own order, whose type answers Is for the named one. A
// node without such a component gives null, whereas a name that no component type has throws.
Component* GetComponent(const Node& node, std::string_view name) {
    const ComponentType& type = TypeOfName(name);
    for (Component* component : node.Components()) {
        if (component->GetType().Is(type))
            return component;
    }
    return nullptr;
}

// An unknown name throws before the node is touched.
Component* AddComponent(Node& node, std::string_view name) {
    return node.AddComponent(TypeOfName(name));
}

// The reference excludes a null original, while the parent is handed on as it comes, null
// included.
Node* Copy(const Node& original, Node* parent) {
    return Node::Copy(&original, parent);
}

// A routine of the code, such as LuaDataUtil.SetDlurSize answers.
void StartRoutine(Component& component, const Routine& routine) {
    component.StartRoutine(routine);
}

void Destroy(Node& node) {
    node.Destroy();
}

} // namespace

void ExposeNodes() {
    using N = Node;
    static constexpr ScriptMember node[] = {
        SCRIPT_PROPERTY(N, Name, SetName),
        SCRIPT_GETTER(N, Path),
        SCRIPT_PROPERTY(N, Layer, SetLayer),
        SCRIPT_GETTER(N, Parent),
        SCRIPT_METHOD(N, SetParent),
        SCRIPT_GETTER(N, ChildCount),
        SCRIPT_METHOD(N, Child),
        SCRIPT_GETTER(N, IsActiveSelf),
        SCRIPT_GETTER(N, IsActive),
        SCRIPT_METHOD(N, SetActive),
        SCRIPT_METHOD(N, Find),
        SCRIPT_METHOD(N, FindBelow),
        SCRIPT_PROPERTY(N, LocalPosition, SetLocalPosition),
        SCRIPT_PROPERTY(N, LocalScale, SetLocalScale),
        SCRIPT_PROPERTY(N, LocalEuler, SetLocalEuler),
        SCRIPT_PROPERTY(N, Position, SetPosition),
        SCRIPT_PROPERTY(N, Euler, SetEuler),
        SCRIPT_EXTENSION(N, GetComponent, &GetComponent),
        SCRIPT_EXTENSION(N, AddComponent, &AddComponent),
        SCRIPT_EXTENSION(N, Destroy, &Destroy),
        SCRIPT_CALL(N, "Copy", &Copy),
        SCRIPT_CALL(N, "FindActive", &N::FindActive),
    };
    Expose<Node>("Node", node);

    using C = Component;
    static constexpr ScriptMember component[] = {
        SCRIPT_METHOD(C, GetNode), SCRIPT_PROPERTY(C, IsEnabled, SetEnabled),
        SCRIPT_GETTER(C, IsActiveAndEnabled), SCRIPT_EXTENSION(C, StartRoutine, &StartRoutine)};
    Expose<Component>("Component", component);
}

} // namespace client
