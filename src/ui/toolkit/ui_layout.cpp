/*
 * Sets nodes' places, and widgets' sizes, from what surrounds them. An anchor turns two opposite
 * corners of its container or screen into its parent's coordinates and puts its node at a point
 * between them, when switched on and in the late updates. A grid gathers and sorts its children,
 * hands them to Arrange, which a table overrides to size columns and rows by their content, and
 * then calls its listeners. Requests for later wait in a flag, so many in one frame cost one
 * arrangement.
 */
#include "ui/toolkit/ui_layout.h"

#include "engine/platform/screen.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_root.h"
#include "ui/toolkit/widget_bounds.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(UIAnchor, m_Container, m_Side, m_Offset, m_Fill, m_Margin, m_IsSafe, m_RunsOnce)
CLIENT_COMPONENT_FIELDS(UIGrid, m_Arrangement, m_MaxPerLine, m_CellWidth, m_CellHeight, m_Pivot, m_Sorting,
                        m_HidesInactive, m_KeepsWithinPanel, m_OnReposition)
CLIENT_COMPONENT_METHODS(UIGrid, Reposition, RepositionLater)
CLIENT_COMPONENT_FIELDS(UITable, m_Padding)

// ---- anchors

bool UIAnchor::FindArea(Vector2& low, Vector2& high) const {
    const Node* parent = GetNode()->Parent();
    if (!parent)
        return false;
    // The lower left and the upper right corner, in world space. A widget on the container goes
    // before a panel; a container with neither counts like none, and the root's screen is taken.
    Vector3 corners[2];
    auto widget = m_Container ? m_Container->GetComponent<UIWidget>() : nullptr;
    auto panel = m_Container ? m_Container->GetComponent<UIPanel>() : nullptr;
    auto root = GetNode()->GetComponentAbove<UIRoot>();
    if (widget) {
        corners[0] = widget->WorldCorners()[0];
        corners[1] = widget->WorldCorners()[2];
    } else if (panel) {
        corners[0] = panel->WorldCorners()[0];
        corners[1] = panel->WorldCorners()[2];
    } else if (root) {
        // Units for each pixel: an active height of 720 on a screen of 1920 by 1080 gives 2/3, so
        // half the screen is 640 by 360 units and its corners lie at (-640, -360) and (640, 360)
        // around the root.
        float unit = float(root->ActiveHeight()) / float(Screen::Height());
        Vector2 half = Vector2{float(Screen::Width()), float(Screen::Height())} * (unit / 2);
        Screen::Area area = m_IsSafe ? Screen::SafeArea()
                                     : Screen::Area{0, 0, float(Screen::Width()), float(Screen::Height())};
        const Matrix4& place = root->GetNode()->LocalToWorld();
        corners[0] = place.Point({area.x * unit - half.x, area.y * unit - half.y, 0});
        corners[1] =
            place.Point({(area.x + area.width) * unit - half.x, (area.y + area.height) * unit - half.y, 0});
    } else {
        return false;
    }
    Matrix4 toParent = parent->WorldToLocal();
    Vector3 a = toParent.Point(corners[0]), b = toParent.Point(corners[1]);
    low = {a.x, a.y};
    high = {b.x, b.y};
    return true;
}

// Panels also open after the late updates, and are drawn in the same frame.
void UIAnchor::OnEnable() {
    // Forgets the screen it was done for, so even an anchor that runs once places its node anew
    // when it is switched on again.
    m_DoneFor = {};
    LateUpdate();
}

void UIAnchor::LateUpdate() {
    Vector2 screen{float(Screen::Width()), float(Screen::Height())}, low, high;
    if ((m_RunsOnce && m_DoneFor == screen) || !FindArea(low, high))
        return;
    // Noted only after an area was found: without one, an anchor that runs once tries again with
    // the next late update.
    m_DoneFor = screen;
    Vector2 size = high - low, part = PartOf(m_Side);
    Vector3 place = GetNode()->LocalPosition();
    Vector3 wanted{low.x + size.x * part.x + m_Offset.x, low.y + size.y * part.y + m_Offset.y, place.z};
    if (!(place == wanted))
        GetNode()->SetLocalPosition(wanted);
    auto widget = GetComponent<UIWidget>();
    // 1280 units at a fill of 0.5 with a margin of 20 give 620: the margin comes off once in all,
    // not at each side.
    if (widget && m_Fill.x > 0)
        widget->SetWidth(int32_t(std::lround(size.x * m_Fill.x - m_Margin.x)));
    if (widget && m_Fill.y > 0)
        widget->SetHeight(int32_t(std::lround(size.y * m_Fill.y - m_Margin.y)));
}

// ---- grids

std::vector<Node*> UIGrid::GetChildList() const {
    std::vector<Node*> children;
    for (Node* child : GetNode()->Children()) {
        if (!m_HidesInactive || child->IsActiveSelf())
            children.push_back(child);
    }
    // Stable, so children that compare equal keep the order they have below the node. A custom
    // order has to be strict, which means false for two equal children.
    auto sort = [&](auto isBefore) { std::ranges::stable_sort(children, isBefore); };
    if (m_Sorting == UISorting::ALPHABETIC)
        sort([](const Node* a, const Node* b) { return a->Name() < b->Name(); });
    else if (m_Sorting == UISorting::HORIZONTAL)
        sort([](const Node* a, const Node* b) { return a->LocalPosition().x < b->LocalPosition().x; });
    else if (m_Sorting == UISorting::VERTICAL)
        sort([](const Node* a, const Node* b) { return a->LocalPosition().y > b->LocalPosition().y; });
    else if (m_Sorting == UISorting::CUSTOM && m_OnCustomSort)
        sort(m_OnCustomSort);
    return children;
}

void UIGrid::Reposition() {
    // Cleared before the listeners run, so one that calls RepositionLater gets another pass
    // instead of losing its request.
    m_IsPending = false;
    Arrange(GetChildList());
    auto panel = m_KeepsWithinPanel ? GetNode()->GetComponentAbove<UIPanel>() : nullptr;
    if (panel) {
        // Measured after arranging, since the children have just moved. The grid's node shifts as
        // a whole, which keeps their spacing.
        WidgetBounds bounds = WidgetBounds::Of(GetNode(), panel->GetNode());
        if (!bounds.IsEmpty())
            GetNode()->SetLocalPosition(GetNode()->LocalPosition() +
                                        panel->CalculateConstrainOffset(bounds.low, bounds.high));
    }
    m_OnReposition();
}

void UIGrid::LateUpdate() {
    if (m_IsPending)
        Reposition();
}

void UIGrid::Arrange(const std::vector<Node*>& children) {
    auto count = int32_t(children.size());
    if (count == 0)
        return;
    // Five children with at most 3 in a line make 2 lines, as (5 + 2) / 3 is 2. Capping a line at
    // the count keeps the pivot right for a line that isn't full.
    int32_t perLine = m_MaxPerLine > 0 ? std::min(m_MaxPerLine, count) : count;
    int32_t lines = (count + perLine - 1) / perLine;
    bool isFlat = m_Arrangement == UIArrangement::HORIZONTAL;
    // Steps from the first cell's middle to the last one's, hence one less than there are cells.
    // Three in a row around a central pivot get the columns -1, 0 and 1, so x is -200, 0 and 200
    // at a width of 200.
    Vector2 part = PartOf(m_Pivot),
            size{float(isFlat ? perLine : lines) - 1, float(isFlat ? lines : perLine) - 1};
    for (int32_t i = 0; i < count; ++i) {
        float along = float(i % perLine), across = float(i / perLine);
        float column = (isFlat ? along : across) - size.x * part.x;
        float row = (isFlat ? across : along) - size.y * (1 - part.y);
        children[size_t(i)]->SetLocalPosition(
            {column * m_CellWidth, -row * m_CellHeight, children[size_t(i)]->LocalPosition().z});
    }
}

void UIGrid::ArrangeBySize(const std::vector<Node*>& children, Vector2 padding) {
    // The least of 1 keeps an empty list from dividing by zero below.
    size_t columns = m_MaxPerLine > 0 ? size_t(m_MaxPerLine) : std::max<size_t>(children.size(), 1);
    size_t rows = (children.size() + columns - 1) / columns;
    bool isFlat = m_Arrangement == UIArrangement::HORIZONTAL;
    // Up to here a line was taken for a row. Five children, 2 to a line, need 2 columns and 3
    // rows; running downwards they need 3 and 2, and the last one lands in column 2, row 0 instead
    // of column 0, row 2.
    if (!isFlat)
        std::swap(columns, rows);
    std::vector<WidgetBounds> bounds;
    std::vector<float> widths(columns), heights(rows);
    auto cellOf = [&](size_t i) {
        return isFlat ? std::pair(i % columns, i / columns) : std::pair(i / rows, i % rows);
    };
    for (size_t i = 0; i < children.size(); ++i) {
        // Each box is taken before a child moves, because a column's width is known only after its
        // last child.
        bounds.push_back(WidgetBounds::Of(children[i], GetNode()));
        auto [column, row] = cellOf(i);
        widths[column] = std::max(widths[column], bounds[i].Size().x + 2 * padding.x);
        heights[row] = std::max(heights[row], bounds[i].Size().y + 2 * padding.y);
    }
    auto sum = [](const std::vector<float>& sizes, size_t end) {
        float total = 0;
        for (size_t i = 0; i < end; ++i)
            total += sizes[i];
        return total;
    };
    Vector2 part = PartOf(m_Pivot);
    Vector2 start{-sum(widths, columns) * part.x, sum(heights, rows) * (1 - part.y)};
    for (size_t i = 0; i < children.size(); ++i) {
        auto [column, row] = cellOf(i);
        // Widths of 100 and 60 put the second column's middle 130 from the start. Rows are
        // subtracted, as y grows upwards.
        Vector2 middle{start.x + sum(widths, column) + widths[column] / 2,
                       start.y - sum(heights, row) - heights[row] / 2};
        // Moves the box's centre, not the node's origin, to the middle, so widgets that stand off
        // their node are centred too.
        Vector2 shift = middle - bounds[i].Center();
        children[i]->SetLocalPosition(children[i]->LocalPosition() + Vector3{shift.x, shift.y, 0});
    }
}

} // namespace client
