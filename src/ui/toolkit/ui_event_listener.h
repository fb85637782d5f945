#pragma once

#include "engine/scene/node.h"
#include "ui/toolkit/touch_receiver.h"

#include <algorithm>

namespace client {

// What code wants to hear of one kind of touch.
template <typename... A>
class TouchActions {
public:
    using Action = MyAction<Node*, A...>;
    void Add(Action action) { m_Actions.push_back(std::move(action)); } // one added twice is called twice
    void Remove(const Action& action) {
        auto found = std::ranges::find(m_Actions, action);
        if (found != m_Actions.end())
            m_Actions.erase(found);
    }
    void Set(Action action) {
        m_Actions.clear();
        Add(std::move(action));
    }
    void Clear() { m_Actions.clear(); }
    void operator()(Node* node, A... arguments) const {
        for (const Action& action : std::vector<Action>(m_Actions))
            action(node, arguments...);
    }

private:
    std::vector<Action> m_Actions;
};

// Tells code that is no component of the node itself what happens to it.
class UIEventListener : public Component, public TouchReceiver {
    CLIENT_COMPONENT(UIEventListener, Component)
public:
    static UIEventListener* Get(Node* node); // adds one when there is none

    TouchActions<> m_OnClick, m_OnDragStart, m_OnDragEnd;
    TouchActions<bool> m_OnPress;
    TouchActions<Vector2> m_OnDrag;

    void OnClick() override { m_OnClick(GetNode()); }
    void OnPress(bool isPressed) override { m_OnPress(GetNode(), isPressed); }
    void OnDragStart() override { m_OnDragStart(GetNode()); }
    void OnDrag(Vector2 delta) override { m_OnDrag(GetNode(), delta); }
    void OnDragEnd() override { m_OnDragEnd(GetNode()); }
};

} // namespace client
