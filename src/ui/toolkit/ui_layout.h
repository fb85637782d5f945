#pragma once

#include "engine/scene/callback.h"
#include "ui/toolkit/ui_widget.h"

#include <functional>

namespace client {

class UIPanel;

// Keeps its node at a point of another widget or panel, or of the root's whole screen, and lets the widget
// beside it fill a part of that.
class UIAnchor : public Component {
    CLIENT_COMPONENT(UIAnchor, Component)
public:
    Ref<Node> m_Container; // none: the screen
    UISide m_Side = UISide::CENTER;
    Vector2 m_Offset; // in the interface's units
    Vector2 m_Fill;   // parts of the container's width and height that the widget takes; 0: it keeps its own
    Vector2 m_Margin; // left free of these, in units
    bool m_IsSafe = false;   // of the screen, only where no notch covers it
    bool m_RunsOnce = false; // until the screen changes

    void OnEnable() override;
    void LateUpdate() override;

private:
    bool FindArea(Vector2& low, Vector2& high) const; // relative to the parent
    Vector2 m_DoneFor;
};

CLIENT_ENUM(UIArrangement, HORIZONTAL, VERTICAL);
CLIENT_ENUM(UISorting, NONE, ALPHABETIC, HORIZONTAL, VERTICAL, CUSTOM);

// Lays out its node's children in lines, from the upper left on: in cells of one size or, as a table, each as
// large as its widgets are.
class UIGrid : public Component {
    CLIENT_COMPONENT(UIGrid, Component)
public:
    UIArrangement m_Arrangement = UIArrangement::HORIZONTAL; // the way in which a line runs
    int32_t m_MaxPerLine = 0;                                // 0: one line
    float m_CellWidth = 200, m_CellHeight = 200;
    UISide m_Pivot =
        UISide::TOP_LEFT; // which point of the whole lies on the node; cells hold their children's middles
    UISorting m_Sorting = UISorting::NONE;
    bool m_HidesInactive = true; // hidden children take no room
    bool m_KeepsWithinPanel = false;
    Callbacks m_OnReposition;
    std::function<bool(const Node*, const Node*)> m_OnCustomSort; // whether the first comes before the second

    void Reposition();                             // at once
    void RepositionLater() { m_IsPending = true; } // with the frame
    std::vector<Node*> GetChildList() const;

    void OnEnable() override { m_IsPending = true; }
    void LateUpdate() override;

protected:
    virtual void Arrange(const std::vector<Node*>& children);
    void ArrangeBySize(const std::vector<Node*>& children, Vector2 padding);

private:
    bool m_IsPending = true;
};

class UITable : public UIGrid {
    CLIENT_COMPONENT(UITable, UIGrid)
public:
    Vector2 m_Padding; // around each child

protected:
    void Arrange(const std::vector<Node*>& children) override { ArrangeBySize(children, m_Padding); }
};

} // namespace client
