/*
 * Adds two behaviours to scrolling lists. One notes how far momentum carries a list past its
 * bounds and, once it stops, springs it back to where it was at Start. The other moves the point
 * on which a page is centred before the base class does the centring.
 */
#include "ui/widgets/scroll_helpers.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIScrollViewHelper)
CLIENT_COMPONENT_FIELDS(UIPageCenterOnChild, m_col, m_row, offsetX, offsetY, m_grid)

void UIScrollViewHelper::Start() {
    m_ScrollView = GetComponent<UIScrollView>();
    auto grid = GetNode()->GetComponentBelow<UIGrid>(true);
    if (!m_ScrollView || !grid)
        return;
    // Registered only after both parts are found, so the handlers can use the scroll view
    // unchecked.
    m_ScrollView->m_OnStoppedMoving.Add(MyAction<>::Of<&UIScrollViewHelper::StoppedMoving>(this));
    m_ScrollView->m_OnMomentumMove.Add(MyAction<>::Of<&UIScrollViewHelper::MomentumMove>(this));
    // Takes the children as one column: 10 cells of 100 make 1000.
    m_Length = float(GetNode()->ChildCount()) * grid->m_CellHeight;
    m_StartPos = GetNode()->LocalPosition();
    m_Size = m_ScrollView->Panel()->ViewSize();
}

void UIScrollViewHelper::MomentumMove() {
    const WidgetBounds bounds = m_ScrollView->Bounds();
    m_Overshoot =
        std::max(m_Overshoot, m_ScrollView->Panel()->CalculateConstrainOffset(bounds.low, bounds.high).y);
}

void UIScrollViewHelper::StoppedMoving() {
    // With a length of 1000 and a view of 400, an overshoot of 600 is the first to send the list
    // back.
    if (m_Overshoot + m_Size.y < m_Length)
        return;
    m_Overshoot = 0;
    m_ScrollView->SpringTo(m_StartPos);
}

void UIPageCenterOnChild::CenterOn(Node* target, Vector3 panelCenter) {
    if (m_grid && m_col > 0 && m_row > 0 && ScrollView()) {
        const Vector3 scale = ScrollView()->GetNode()->Scale();
        const Vector3 place = target->Position();
        const auto shift = [](float cell, int32_t count, float side) {
            // An odd count has a cell in the middle and needs no shift. With 4 columns of 100 the
            // centre moves by 50, to the side of zero on which the target lies.
            return count % 2 != 0 ? 0 : side < 0 ? -cell / 2 : cell / 2;
        };
        panelCenter.x += shift((m_grid->m_CellWidth - offsetX) * scale.x, m_col, place.x);
        panelCenter.y += shift((m_grid->m_CellHeight + offsetY) * scale.y, m_row, place.y);
    }
    UICenterOnChild::CenterOn(target, panelCenter);
}

} // namespace client
