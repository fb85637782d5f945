#pragma once

#include "engine/animation/tweener.h"
#include "event/listening.h"
#include "ui/toolkit/bezier.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

#include <deque>

namespace client {

// A copy on its way over the screen; it waits for a moment before it sets out.
class WeaponFlight {
public:
    // Both places in the world.
    void Begin(Node* original, Node* parent, const Bezier& way, float delay, float time);
    bool Advance(); // with the frame; true once it has arrived
    bool IsOnItsWay() const { return bool(m_MyObj); }
    bool HasSetOut() const { return m_RunTime > m_DelayTime; }

private:
    Ref<Node> m_MyObj;
    Bezier m_MyBezier;
    float m_RunTime = 0, m_DelayTime = 0, m_FlyTime = 1; // seconds
};

// Before a battle opens: shows the player his weapon, which then flies to its button. Only from then on can
// it be used.
class ShowMainWeaponLogic : public Component {
    CLIENT_COMPONENT(ShowMainWeaponLogic, Component)
public:
    Ref<UISprite> IconSprite;
    Ref<UILabel> NameLabel;
    Ref<Node> EffectItem, EffectContainer;  // what flies, and where its copy lies
    Ref<Node> CoverEffect, CoverStayEffect; // shown first, and while it can be seen; may be missing
    Ref<Node> WeaponObj;                    // its tweens of group 2 show it
    Ref<Tweener> BgTweenAlpha;
    float m_FlyTime = 1.2f;

    void Awake() override { Listen(); }
    void Start() override;
    void Update() override;

private:
    void Listen();
    void ShowMainWeaponInfo();
    Routine ShowCover();
    void CreatAndShowFlyEffect();
    void CloseUI();

    WeaponFlight m_FlyEffect;
    Listening m_Listening;
};

// Each second weapon that the player finds shows itself and flies to the wheel's button, one after the other.
class ShowFlyWeapon : public Component {
    CLIENT_COMPONENT(ShowFlyWeapon, Component)
public:
    Ref<Node> m_FlyContainer, m_ChangeWeaponBtn;
    Ref<Node> m_FlyEffectItem; // to copy; an "Icon" in it shows the weapon, as in the next
    Ref<Node> m_FlyItem;
    Ref<Node> m_EffectFlash;    // may be missing, as the next
    Ref<PlayTween> m_PlayTween; // of the item
    float m_FlyTime = 1;

    void Awake() override;
    void Update() override;

private:
    void OnShowWeaponFlyEffect(int32_t cardId);
    void QueueTalentEffect();
    Routine Present();
    void FinishFly();

    std::deque<int32_t> m_TalendIdQue;
    bool m_ShowNewTalent = false; // one is on its way
    WeaponFlight m_FlyEffect;
    Listening m_Listening;
};

} // namespace client
