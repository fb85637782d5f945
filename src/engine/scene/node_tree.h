#pragma once

#include "engine/scene/node.h"

namespace client {

// Every live node, and the calls that components get. The engine runs the phases of a frame in the order in
// which they stand here.
class NodeTree {
public:
    static void FixedUpdate();
    static void Update(); // first starts what is new
    static void Animate();
    static void LateUpdate(); // also starts what the updates made, so that it is in place when drawn
    static void DestroyPending();

    static void Pause(bool isPaused);
    static void Quit();

    // The nodes without a parent: those of the scene, then those that survive scene loads.
    static const std::vector<Node*>& SceneNodes();
    static const std::vector<Node*>& LastingNodes();
    static void DestroyScene(); // at once
    // Brings nodes that were made apart into the world; none is active before all are there.
    static void EnterScene(const std::vector<Node*>& nodes);
    static void Clear(); // destroys every node, and forgets routines and delayed calls

private:
    friend class Node;
    friend class Component;
    friend class RoutineRunner;
    friend class TemplateBuilder;

    enum CallList { FIXED_UPDATE, UPDATE, ANIMATE, LATE_UPDATE, LIST_COUNT };
    static void RunList(CallList list, void (Component::*callback)(), const char* name);
    static void StartNew();

    static int32_t NextId();
    static std::vector<Node*>& Siblings(Node* node);
    // Puts a tree that was built apart into the world and runs what it is due.
    static void Enter(Node* node, Node* parent);
    static void ApplyActive(Node* node);
    static void SetActiveBelow(Node* node, bool isActive);
    static void Wake(Component* component, bool isHidden = false);
    static void Sleep(Component* component);
    static void SetRunning(Component* component, bool isRunning);

    static void DestroyLater(const Referable* object, float delay);
    static void Destroy(Node* node);
    static void Destroy(Component* component);
    static void MarkDestroyed(Node* node);
    static void End(Component* component);
    static void Bury(Node* node);
    static void Bury(Component* component);
    static void FreeDestroyed();

    // One that throws is logged and doesn't keep the others from their turn.
    template <typename F>
    static void Guard(const Component* component, const char* callback, F call) {
        try {
            call();
        } catch (...) {
            LogFailure(component, callback, std::current_exception());
        }
    }
    static void LogFailure(const Component* component, std::string_view what,
                           const std::exception_ptr& failure);
};

} // namespace client
