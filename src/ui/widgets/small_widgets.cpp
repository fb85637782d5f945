/*
 * Drives three small widgets: a bar that a clip region uncovers, a head that follows the end of a
 * filling ring, and buttons that shut each other off. The first two look up their scene objects in
 * Start and move them in their frame methods; the buttons act on press events and use Update only
 * to release one that went away.
 */
#include "ui/widgets/small_widgets.h"

#include "ui/toolkit/ui_event_listener.h"

#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(ClipSlider, m_LoadingSliderPanel, m_LoadingEffect, m_clipStartPos, m_clipEndPos,
                        m_effectStartPos)
CLIENT_COMPONENT_FIELDS(FilledSpriteHead, m_filledSprite, m_radiusOffset, m_rotationOffset)
CLIENT_COMPONENT_FIELDS(ButtonExclusionControl, listButton)
CLIENT_COMPONENT_FIELDS(UITopGrid, springStrength, cellSize, IsResetOnEnable, IsRecenterOnDragFinished,
                        recenterTopNow, IsTopOnDragWhenCellNoFull)

namespace {

constexpr float LARGEST_STEP = 0.03f; // of the bar, in a frame
constexpr float TURN = 6.2831855f, DEGREES_PER_RADIAN = 57.295776f;

} // namespace

// ---- ClipSlider

void ClipSlider::Start() {
    m_vecClipRange = m_LoadingSliderPanel->BaseClipRegion();
    m_vecEffectPos = m_LoadingEffect->LocalPosition();
    SetProgress(0);
}

void ClipSlider::SetProgress(float value) {
    // One offset serves both: with the ends at 0 and 200, a value of 0.5 moves the region and the
    // effect by 100 from their own starts.
    const float way = (m_clipEndPos - m_clipStartPos) * value;
    m_vecClipRange.x = m_clipStartPos + way;
    m_vecEffectPos.x = m_effectStartPos + way;
    m_LoadingSliderPanel->SetBaseClipRegion(m_vecClipRange);
    m_LoadingEffect->SetLocalPosition(m_vecEffectPos);
}

void ClipSlider::Update() {
    if (m_nextProgressValue <= m_curProgressValue)
        return;
    // From 0 to 0.05 takes two frames, 0.03 and then 0.02. A target below the current value moves
    // nothing.
    m_curProgressValue += std::min(m_nextProgressValue - m_curProgressValue, LARGEST_STEP);
    SetProgress(m_curProgressValue);
}

// ---- FilledSpriteHead

void FilledSpriteHead::Start() {
    if (m_filledSprite)
        m_radius = float(m_filledSprite->Width() / 2) - m_radiusOffset;
    m_sprites = GetNode()->GetComponentsBelow<UISprite>(true);
}

void FilledSpriteHead::LateUpdate() {
    if (!m_filledSprite)
        return;
    const float filled = m_filledSprite->FillAmount();
    for (UISprite* sprite : m_sprites)
        sprite->SetEnabled(filled > 0);
    if (filled <= 0)
        return;
    const float angle = filled * TURN;
    // Sine for x and cosine for y count the angle clockwise from the top: at a quarter the head is
    // at (radius, 0), turned by -90 degrees plus the offset.
    GetNode()->SetLocalPosition(
        {std::sin(angle) * m_radius, std::cos(angle) * m_radius, GetNode()->LocalPosition().z});
    GetNode()->SetLocalEuler({0, 0, -(angle * DEGREES_PER_RADIAN - m_rotationOffset)});
}

// ---- ButtonExclusionControl

void ButtonExclusionControl::Awake() {
    for (Node* button : listButton) {
        if (button)
            UIEventListener::Get(button)->m_OnPress.Set(
                MyAction<Node*, bool>::Of<&ButtonExclusionControl::ButtonOnPress>(this));
    }
}

void ButtonExclusionControl::ButtonOnPress(Node* go, bool state) {
    m_IsPressed = state;
    m_curPressGo = state ? go : nullptr;
    for (Node* button : listButton) {
        auto collider = button ? button->GetComponent<BoxCollider>() : nullptr;
        // The held button keeps its collider so that its release can still arrive; a release turns
        // them all on.
        if (collider && (!state || button != go))
            collider->SetEnabled(!state);
    }
}

void ButtonExclusionControl::Update() {
    // A held button that is hidden or gone may never report its release, and the others would stay
    // off.
    if (m_IsPressed && (!m_curPressGo || !m_curPressGo->IsActive()))
        ButtonOnPress(nullptr, false);
}

} // namespace client
