/*
 * Moves a factor between 0 and 1 with the frame time, bends it by a curve and hands it to OnStep,
 * where each kind of tween sets its own value on the node. Being enabled is what makes a tween
 * run, so playing enables it and reaching the end disables it. PlayTween starts a group of them
 * and watches each frame until none is running any more.
 */
#include "engine/animation/tweener.h"

#include "core/clock.h"
#include "engine/render/renderer.h"
#include "engine/scene/tinted.h"

#include <algorithm>

namespace client {

// Pure virtual, yet needed, since the destructors of derived classes call it.
Tweener::~Tweener() = default;

CLIENT_COMPONENT_FIELDS(Tweener, m_Duration, m_Delay, m_TweenGroup, m_Style, m_Curve, m_OnFinished)
CLIENT_COMPONENT_METHODS(Tweener, PlayForward, PlayReverse, Toggle, ResetToBeginning)
CLIENT_COMPONENT_FIELDS(TweenPosition, m_From, m_To, m_IsInWorld)
CLIENT_COMPONENT_FIELDS(TweenRotation, m_From, m_To)
CLIENT_COMPONENT_FIELDS(TweenScale, m_From, m_To)
CLIENT_COMPONENT_FIELDS(TweenColor, m_From, m_To)
CLIENT_COMPONENT_FIELDS(TweenAlpha, m_From, m_To)
CLIENT_COMPONENT_FIELDS(PlayTween, m_Target, m_TweenGroup, m_WithChildren, m_IsReset, m_OnFinished)
CLIENT_COMPONENT_METHODS(PlayTween, PlayForward, PlayReverse)

void Tweener::Play(bool isForward) {
    // The factor and the waited delay stay as they are, so a tween turned round midway goes back
    // from there without a new delay.
    m_IsForward = isForward;
    SetEnabled(true);
}

void Tweener::ResetToBeginning() {
    m_Factor = m_IsForward ? 0 : 1;
    m_Waited = 0;
    Sample(m_Factor, false);
}

void Tweener::Replay() {
    // The direction has to be set first, because the reset goes to 1 on a tween that last ran
    // backwards.
    PlayForward();
    ResetToBeginning();
}

void Tweener::ReplayAll(const Node& node, bool withHidden) {
    for (Tweener* tween : node.GetComponentsBelow<Tweener>(withHidden))
        tween->Replay();
}

void Tweener::Rest() {
    ResetToBeginning();
    SetEnabled(false);
}

// Leaves m_Factor alone, so showing some point doesn't change where the tween stands.
void Tweener::Sample(float factor, bool isFinished) {
    OnStep(m_Curve.At(factor), isFinished);
}

void Tweener::Animate() {
    float seconds = Clock::DeltaTime();
    if (m_Waited < m_Delay) {
        m_Waited += seconds;
        if (m_Waited <= m_Delay)
            return;
        // Only the time beyond the delay counts: with a delay of 0.5, 0.49 waited and a frame of
        // 0.02, the tween advances by 0.01 seconds.
        seconds = m_Waited - m_Delay;
    }
    Advance(m_Duration > 0 ? seconds / m_Duration : 1);
}

void Tweener::Advance(float part) {
    m_Factor += m_IsForward ? part : -part;
    // An end counts only when the tween moves towards it, so one that sets out from there isn't
    // over at once.
    bool isOver = m_Factor >= 1 ? m_IsForward : m_Factor <= 0 && !m_IsForward;
    if (isOver && m_Style == TweenStyle::LOOP) {
        // Keeps what went beyond the end: 1.25 goes on at 0.25 and, backwards, -0.25 at 0.75.
        m_Factor -= std::floor(m_Factor);
    } else if (isOver && m_Style == TweenStyle::PING_PONG) {
        m_Factor = std::clamp(m_Factor > 1 ? 2 - m_Factor : -m_Factor, 0.0f, 1.0f);
        m_IsForward = !m_IsForward;
    } else if (isOver) {
        m_Factor = std::clamp(m_Factor, 0.0f, 1.0f);
        // The next Play waits for the delay again.
        m_Waited = 0;
        SetEnabled(false); // first, since who hears of the end may play it again
        Sample(m_Factor, true);
        return m_OnFinished();
    }
    Sample(std::clamp(m_Factor, 0.0f, 1.0f), false);
}

// ---- what they lead

// Unlike Lerp, also beyond both ends, where curves may swing.
template <typename V>
static V Between(V from, V to, float factor) {
    return from * (1 - factor) + to * factor;
}

void TweenPosition::OnStep(float factor, bool) {
    Vector3 position = Between(m_From, m_To, factor);
    if (m_IsInWorld)
        GetNode()->SetPosition(position);
    else
        GetNode()->SetLocalPosition(position);
}

void TweenRotation::OnStep(float factor, bool) {
    // Blends the angles themselves, not the rotations, so from 0 to 720 degrees makes two full
    // turns.
    GetNode()->SetLocalEuler(Between(m_From, m_To, factor));
}

void TweenScale::OnStep(float factor, bool) {
    GetNode()->SetLocalScale(Between(m_From, m_To, factor));
}

// Calls `change` with the colour of what the node shows, and shows it in the one that is answered.
template <typename F>
static void ChangeColor(Node* node, F change) {
    if (auto tinted = node->GetComponent<Tinted>()) {
        tinted->SetColor(change(tinted->GetColor()));
    } else if (auto renderer = node->GetComponent<Renderer>()) {
        // Each material is asked for its own colour, so a change of alpha alone keeps their
        // differences.
        for (const MaterialPtr& material : renderer->Materials())
            material->SetColor("_Color", change(material->GetColor("_Color")));
    }
}

void TweenColor::OnStep(float factor, bool) {
    ChangeColor(GetNode(), [&](Color) { return Between(m_From, m_To, factor); });
}

void TweenAlpha::OnStep(float factor, bool) {
    ChangeColor(GetNode(), [&](Color color) {
        color.a = Between(m_From, m_To, factor);
        return color;
    });
}

// ---- several at once

void PlayTween::Play(bool isForward) {
    Node* target = m_Target ? m_Target : Ref<Node>(GetNode());
    if (!target->IsActiveSelf())
        target->SetActive(true);
    // Playing again drops the former run, whose end is then not reported.
    m_Running.clear();
    for (Tweener* tween : target->GetComponentsBelow<Tweener>(true)) {
        if (tween->m_TweenGroup != m_TweenGroup || (!m_WithChildren && tween->GetNode() != target))
            continue;
        // Before the reset, which depends on the direction.
        tween->Play(isForward);
        if (m_IsReset)
            tween->ResetToBeginning();
        m_Running.push_back(tween);
    }
}

void PlayTween::LateUpdate() {
    // Tweens that are gone, disabled or on an inactive node count as ended; one that loops holds
    // back the end while it is enabled.
    bool isOver = std::ranges::none_of(
        m_Running, [](const Ref<Tweener>& tween) { return tween && tween->IsActiveAndEnabled(); });
    // Without the check for empty, the end would be reported every frame, as none of nothing is
    // running.
    if (!m_Running.empty() && isOver) {
        // Cleared before the call, since a listener may play again and fill it.
        m_Running.clear();
        m_OnFinished();
    }
}

} // namespace client
