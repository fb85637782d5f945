/*
 * Maps a value between 0 and 1 to the size or fill of a foreground and the place of a thumb, and
 * for sliders maps a touch back to a value. OnEnable measures the full foreground first; Show and
 * Follow both rely on those measures.
 */
#include "ui/toolkit/ui_progress_bar.h"

#include "ui/toolkit/ui_touch_camera.h"

#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(UIProgressBar, m_Foreground, m_Thumb, m_Direction, m_StepCount, m_OnChange, m_Value)
CLIENT_COMPONENT_FIELDS(UISlider, m_OnDragFinished)

void UIProgressBar::OnEnable() {
    // Measured just once, because Show shrinks the foreground: measuring again at a later enabling
    // would take the shortened size for the full one.
    if (m_Foreground && !std::exchange(m_HasSize, true)) {
        m_FullWidth = m_Foreground->Width();
        m_FullHeight = m_Foreground->Height();
        Vector3 place = GetNode()->WorldToLocal().Point(m_Foreground->GetNode()->Position());
        m_FullLow = m_Foreground->LowCorner() + Vector2{place.x, place.y};
        m_FullHigh = m_Foreground->HighCorner() + Vector2{place.x, place.y};
    }
    Show();
}

void UIProgressBar::SetValue(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    // With five steps 0.6 becomes round(2.4) / 4 = 0.5. One step or none leaves the value free.
    if (m_StepCount > 1)
        value = std::round(value * float(m_StepCount - 1)) / float(m_StepCount - 1);
    if (std::exchange(m_Value, value) == value)
        return;
    Show();
    m_OnChange();
}

void UIProgressBar::Show() {
    if (m_Foreground && m_HasSize) {
        // A FILLED picture keeps its size and shows less of itself; the others are resized.
        if (m_Foreground->PictureType() == UIPictureType::FILLED) {
            m_Foreground->SetFillAmount(m_Value);
        } else if (IsFlat()) {
            m_Foreground->SetWidth(int32_t(std::lround(float(m_FullWidth) * m_Value)));
        } else {
            m_Foreground->SetHeight(int32_t(std::lround(float(m_FullHeight) * m_Value)));
        }
    }
    if (m_Thumb && m_HasSize) {
        float part = IsBackwards() ? 1 - m_Value : m_Value;
        Vector2 middle = (m_FullLow + m_FullHigh) / 2;
        Vector3 place{IsFlat() ? Lerp(m_FullLow.x, m_FullHigh.x, part) : middle.x,
                      IsFlat() ? middle.y : Lerp(m_FullLow.y, m_FullHigh.y, part), 0};
        m_Thumb->SetPosition(GetNode()->LocalToWorld().Point(place));
    }
}

void UISlider::OnPress(bool isPressed) {
    if (isPressed)
        Follow();
    else
        m_OnDragFinished();
}

void UISlider::OnDrag(Vector2) {
    Follow();
}

void UISlider::Follow() {
    const Camera* camera = UITouchCamera::CurrentCamera();
    if (!camera || !UITouchCamera::s_CurrentTouch)
        return;
    const Vector2& touch = UITouchCamera::s_CurrentTouch->position;
    Vector3 point = GetNode()->WorldToLocal().Point(camera->ScreenToWorld({touch.x, touch.y, 0}));
    // Between -100 and 100 a touch at 50 gives 0.75, or 0.25 backwards. The least length of 1
    // avoids a division by zero, and SetValue clamps touches beyond the ends.
    float length = IsFlat() ? m_FullHigh.x - m_FullLow.x : m_FullHigh.y - m_FullLow.y;
    float part = (IsFlat() ? point.x - m_FullLow.x : point.y - m_FullLow.y) / std::max(length, 1.0f);
    SetValue(IsBackwards() ? 1 - part : part);
}

} // namespace client
