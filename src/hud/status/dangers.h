#pragma once

#include "core/define/tip_type.h"
#include "event/listening.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// In the mist: how soon the next of the band falls, round the player's face and at the screen's edge.
class PoisonBar : public Component {
    CLIENT_COMPONENT(PoisonBar, Component)
public:
    Ref<UIWidget> m_Meter; // with all below it
    Ref<UISprite> m_Ring;
    Ref<UIWidget> m_Edge; // closes in with the meter
    Ref<Node> m_Fall;     // shown when one falls, with its tweens, also where the battle wears the band down

    void Awake() override;
    void Update() override;

private:
    void OnPoisonDamage(uint64_t guid, int32_t damage);
    void ShowFall();

    float m_Alpha = 0, m_EdgeAlpha = 0;
    float m_Part = 0;  // of the meter, as shown
    float m_Throb = 0; // seconds since one fell
    Listening m_Listening;
};

// Round the button that makes camp: how far the sun has fed the player, or how soon the mist takes meat.
class SunGauge : public Component {
    CLIENT_COMPONENT(SunGauge, Component)
public:
    Ref<UISprite> m_Ring;
    Ref<Node> m_Sun; // while he stands in it

    void Awake() override;

private:
    void Show(float part, CampPercentShowType type);

    Listening m_Listening;
};

// A ghost: how long he has, how far the sun has come with him, and the way there.
class GhostBar : public Component {
    CLIENT_COMPONENT(GhostBar, Component)
public:
    Ref<UISprite> m_Time, m_Warmth; // fill
    Ref<Node> m_Arrow;              // round its parent

    void Update() override;

private:
    void PointToSun(const Vector3& place) const;
};

} // namespace client
