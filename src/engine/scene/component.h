#pragma once

#include "core/my_action.h"
#include "engine/scene/component_type.h"
#include "engine/scene/routine.h"

namespace client {

class Node;

// A part of a node: what it shows or does. Derive from it, name the class in its header and its fields in its
// source file:
//
//     class Spinner : public Component {
//         CLIENT_COMPONENT(Spinner, Component)
//     public:
//         void Update() override;
//         float m_Speed = 90; // degrees per second
//     };
//
//     CLIENT_COMPONENT_FIELDS(Spinner, m_Speed)
//
// Code adds one with node->AddComponent<Spinner>(), a template with "[Spinner]". What a callback throws is
// logged, and the component goes on with its next call.
class Component : public Referable {
public:
    using Self = Component;
    static const ComponentType& Type();
    virtual const ComponentType& GetType() const { return Type(); }

    Node* GetNode() const { return m_Node; }
    int32_t Id() const { return m_Id; } // unique among nodes and components

    // Switched on in itself; it works only while its node is active in the hierarchy too.
    bool IsEnabled() const { return m_IsEnabled; }
    void SetEnabled(bool isEnabled);
    bool IsActiveAndEnabled() const { return m_IsRunning; }

    // At the end of the frame, or once so many seconds of game time have passed.
    void Destroy(float delay = 0);
    void DestroyNow();

    template <typename T>
    T* GetComponent() const;

    // The first step runs inside the call. Routines end when the node is hidden or the component destroyed,
    // but not when the component is only switched off. On a hidden node none starts, which is logged.
    Routine StartRoutine(Routine routine, std::string name = {});
    void StopRoutine(const Routine& routine);
    void StopRoutines(std::string_view name); // those started under that name
    void StopAllRoutines();

    // Calls the operation after so many seconds of game time, also while the node is hidden:
    //     CallLater<&Delay::DelayFunc>(m_DelayTime);
    template <auto Method>
    void CallLater(float delay) {
        CallLater(ActionOf<Method>(), delay);
    }
    template <auto Method>
    void CallRepeating(float delay, float interval) {
        CallRepeating(ActionOf<Method>(), delay, interval);
    }
    template <auto Method>
    void CancelCalls() {
        CancelCalls(ActionOf<Method>());
    }
    void CallLater(const MyAction<>& operation, float delay);
    void CallRepeating(const MyAction<>& operation, float delay, float interval);
    void CancelCalls(const MyAction<>& operation);
    void CancelAllCalls();

    // In this order. Awake waits until the node is first active in the hierarchy.
    virtual void Awake() {}
    virtual void OnEnable() {}
    virtual void Start() {} // before its first update
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void Animate() {}    // after all updates: clips and tweens move on
    virtual void LateUpdate() {} // when all of that is in place
    virtual void OnDisable() {}
    virtual void OnDestroy() {} // only if Awake ran

    virtual void OnFieldsChanged() {} // a clip wrote some of its described members

    virtual void OnParentChanged() {}          // of its node or of one above
    virtual void OnPause(bool /*isPaused*/) {} // the application went to the background or came back
    virtual void OnQuit() {}

    // Called for the components of a node with something to draw.
    virtual void OnSeen() {}   // by a first camera
    virtual void OnUnseen() {} // no camera sees it any more
    virtual void OnWillDraw() {}

private:
    friend class Node;
    friend class NodeTree;
    friend class RoutineRunner;

    template <auto Method>
    MyAction<> ActionOf() {
        return ActionOf<Method>(Method);
    }
    template <auto Method, typename C>
    MyAction<> ActionOf(void (C::*)()) {
        return MyAction<>::Of<Method>(static_cast<C*>(this));
    }

    Node* m_Node = nullptr;
    int32_t m_Id = 0;
    bool m_IsEnabled = true;
    bool m_IsAwake = false;
    bool m_IsRunning = false; // enabled, and its node active: it takes part in the frames
    bool m_IsStarted = false;
    bool m_IsDestroyed = false;
    int32_t m_Places[4] = {-1, -1, -1, -1}; // in the world's lists of components to update
    std::vector<std::shared_ptr<RoutineState>> m_Routines;
};

} // namespace client
