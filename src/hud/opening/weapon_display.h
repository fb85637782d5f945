#pragma once

#include "engine/animation/tweener.h"
#include "event/event_records.h"
#include "event/listening.h"
#include "ui/toolkit/bezier.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_picture.h"

#include <deque>

namespace client {

// A copy on its way over the screen; it waits for a moment before it sets out.
class WeaponFlight {
public:
    // Both places in the world.
    void Begin(Node* original, Node* parent, const Bezier& way, float delay, float time);
    bool Advance(); // with the frame; true once it has arrived
    void End();     // wherever it is
    bool IsOnItsWay() const { return bool(m_MyObj); }

private:
    Ref<Node> m_MyObj;
    Bezier m_MyBezier;
    float m_RunTime = 0, m_DelayTime = 0, m_FlyTime = 1; // seconds
};

// Before a battle opens: names the player's weapons at their buttons, one after the other. Only from its
// first moment on can they be used.
class ShowMainWeaponLogic : public Component {
    CLIENT_COMPONENT(ShowMainWeaponLogic, Component)
public:
    Ref<Node> WeaponObj, SecondWeaponObj; // shown while one is named
    Ref<UILabel> NameLabel, SecondNameLabel;
    Ref<Node> EffectItem, EffectContainer; // what flies to the button when the console asks for it
    float m_FlyTime = 1.2f;

    void Awake() override;
    void Start() override;
    void Update() override;

private:
    static void ShowName(UILabel* label, int32_t cardId);
    void OnCount(const Events::CombatOpen& count);
    void Name(int32_t weapon); // 1, 2, or 0 for none
    void CreatAndShowFlyEffect();
    void CloseUI();

    WeaponFlight m_FlyEffect;
    Listening m_Listening;
};

// What only has its place once the battle is open glides in from the screen's side. Beside a UIAnchor.
class SlidesInWithBattle : public Component {
    CLIENT_COMPONENT(SlidesInWithBattle, Component)
public:
    float m_Way = -240;

    void Awake() override;
    void Update() override;

private:
    Ref<UIAnchor> m_Anchor;
    float m_Place = 0, m_Part = 0; // of its way
};

// Each second weapon that the player finds shows itself and flies to the wheel's button, one after the other.
// Once he has fallen nobody cares what he found.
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
    void OnDisable() override { Forget(); }

private:
    void Forget();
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
