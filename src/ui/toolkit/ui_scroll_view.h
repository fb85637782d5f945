#pragma once

#include "engine/scene/callback.h"
#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/widget_bounds.h"

namespace client {

CLIENT_ENUM(UIMovement, HORIZONTAL, VERTICAL, UNRESTRICTED);

// Moves the content of the clipped panel beside it: the panel's node moves, and its region the other way.
// After a fling the content goes on for a while, and springs back when it has left the region.
class UIScrollView : public Component, public TouchReceiver {
    CLIENT_COMPONENT(UIScrollView, Component)
public:
    UIMovement m_Movement = UIMovement::VERTICAL;
    float m_Momentum = 1;        // 0: the content stops where the finger leaves it
    float m_WheelDistance = 60;  // for a line of the mouse's wheel, in units
    bool m_IsRestricted = true;  // to the panel's region
    bool m_OnlyIfNeeded = false; // content that fits doesn't move
    Callbacks m_OnDragStarted, m_OnDragFinished, m_OnMomentumMove, m_OnStoppedMoving;

    UIPanel* Panel() const { return GetComponent<UIPanel>(); }
    WidgetBounds Bounds() const; // of the content, relative to the panel
    void MoveRelative(Vector2 way);
    bool RestrictWithinBounds(bool isInstant, bool isHorizontal = true, bool isVertical = true);
    void ResetPosition(); // the content's upper left corner to the region's
    // Glides there; the larger the strength, the faster.
    void SpringTo(Vector3 localPosition, float strength = 13);
    void Stop();
    bool IsDragging() const { return m_IsDragging; }

    // Of this node or, through UIDragScrollView, of what lies within.
    void OnPress(bool isPressed) override;
    void OnDragStart() override;
    void OnDrag(Vector2 delta) override;
    void OnDragEnd() override;
    void OnScroll(float lines) override;
    void LateUpdate() override;

private:
    Vector2 Allowed(Vector2 way) const;
    bool ShouldMove() const;
    void Glide(float seconds);

    bool m_IsPressed = false, m_IsDragging = false, m_IsMoving = false;
    Vector2 m_Speed; // units per second
    float m_LastDrag = 0;
    bool m_IsSpringing = false;
    Vector3 m_SpringTarget;
    float m_SpringStrength = 13;
};

// Passes touches of a list's entry on to the scroll view above it.
class UIDragScrollView : public Component, public TouchReceiver {
    CLIENT_COMPONENT(UIDragScrollView, Component)
public:
    void OnPress(bool isPressed) override;
    void OnDragStart() override;
    void OnDrag(Vector2 delta) override;
    void OnDragEnd() override;
    void OnScroll(float lines) override;
};

// Once the scroll view above was dragged, brings the child nearest to the region's middle there.
class UICenterOnChild : public Component {
    CLIENT_COMPONENT(UICenterOnChild, Component)
public:
    float m_SpringStrength = 8;
    Callbacks m_OnCenter;

    void Recenter();
    void CenterOn(Node* target);
    Node* CenteredObject() const { return m_Centered; }

    void Start() override;

protected:
    virtual void CenterOn(Node* target, Vector3 panelCenter); // in the world
    UIScrollView* ScrollView() const { return GetNode()->GetComponentAbove<UIScrollView>(); }

private:
    Ref<Node> m_Centered;
};

// Makes a long list of a few children, which stand in a line along the scroll view's way: whoever leaves its
// region at one end comes back at the other, to show another entry.
class UIWrapContent : public Component {
    CLIENT_COMPONENT(UIWrapContent, Component)
public:
    int32_t m_ItemSize = 100;                // from one child to the next, in units
    int32_t m_MinIndex = 0, m_MaxIndex = -1; // of the entries; without any between them there is no end
    // A child is to show that entry. They count from the node's place on, downwards or to the right.
    std::function<void(Node*, int32_t)> m_OnInitializeItem;

    void Start() override;
    void LateUpdate() override;
    void SortBasedOnScrollMovement(); // the first entries, by the children's order

private:
    bool IsEntry(int32_t index) const {
        return m_MinIndex > m_MaxIndex || (index >= m_MinIndex && index <= m_MaxIndex);
    }
    void Place(Node* child, int32_t index);
    int32_t IndexOf(const Node* child) const;
    bool IsFlat() const;
};

} // namespace client
