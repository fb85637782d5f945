#pragma once

#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_scroll_view.h"

namespace client {

// Sends the list beside it back to its start when a fling has thrown it out of sight.
class UIScrollViewHelper : public Component {
    CLIENT_COMPONENT(UIScrollViewHelper, Component)
public:
    void Start() override;

private:
    void StoppedMoving();
    void MomentumMove();

    Ref<UIScrollView> m_ScrollView;
    float m_Overshoot = 0; // the largest since the list last stood still
    float m_Length = 0;    // of the list
    Vector3 m_StartPos;
    Vector2 m_Size;
};

// Centres on pages of several cells: with an even number of them a page's middle lies between two.
class UIPageCenterOnChild : public UICenterOnChild {
    CLIENT_COMPONENT(UIPageCenterOnChild, UICenterOnChild)
public:
    int32_t m_col = 0, m_row = 0;   // cells of a page
    float offsetX = 0, offsetY = 0; // taken from a cell's width, and added to its height
    Ref<UIGrid> m_grid;

protected:
    void CenterOn(Node* target, Vector3 panelCenter) override;
};

} // namespace client
