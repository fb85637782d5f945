#pragma once

#include "battle/skills/skill/skill_define.h"
#include "engine/input/input.h"
#include "event/listening.h"
#include "hud/controls/skill_button_face.h"
#include "ui/toolkit/touch_receiver.h"

#include <optional>

namespace client {

class Obj;
class Obj_MainPlayer;

// A skill's button, which is a stick, too: held it aims, let go it fires, and over the cancel area it
// doesn't. Whoever only taps it, wherever, leaves the aim to the client. One aims at a time, with what was
// pressed last.
class SkillJoyStickBarBase : public Component, public TouchReceiver {
    CLIENT_COMPONENT(SkillJoyStickBarBase, Component)
public:
    SkillIndex m_SkillIndex = SkillIndex::SI_MAIN_WEAPON;
    Ref<SkillButtonFace> m_Face;
    Ref<Node> m_JSMoveRootTrans;     // shown while it aims: the ring with its knob
    Ref<Node> m_JSMoveSprite;        // the knob
    Ref<UISprite> m_CancelPosSprite; // its node's parent is shown while it aims; may be missing
    float m_RadiusToCancelPos = 50;
    float m_JSMaxSpriteMoveRadius = 80;
    int32_t m_Key = 0;                              // on a keyboard does the same, a KeyCode; 0 for none
    std::vector<Ref<UIWidget>> m_HiddenWhileAiming; // with all below them, which takes no touches then

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnPress(bool isPressed) override;
    bool IsStick() const override { return true; }
    void OnDrag(Vector2 delta) override;

    // Whether any skill may be used at this moment; the last use locks all for a moment.
    static bool CheckCanActiveSkill(SkillIndex skillIndex);

protected:
    virtual void OnPressProcess(bool isPressed) = 0;
    virtual void Listen();

    void BeginAim(float cameraMoveRate); // below 0 the camera stays
    void EndAim();                       // fires, or not when the touch is over the cancel area
    void AimAhead();                     // without the stick
    void CloseJSBgUI();
    bool IsAiming() const { return m_IsAiming; }
    float CameraMoveRate() const; // of the slot's skill

    static const Obj_MainPlayer* LivingPlayer(); // with skills
    static bool IsOnSimpleTypeCtrl();

    Listening m_Listening; // while it shows

private:
    void ReadKey();
    void FollowBattle(const Obj_MainPlayer& player);
    void EndLeftAim(const Obj_MainPlayer& player, bool hasBegun);
    bool Ask(const Obj_MainPlayer& player, const Vector3& aim);
    void Refuse();
    void MoveKnob();
    void Fire();
    void CancelAim();
    void StopAiming();
    void ShowCancel(bool isOver);
    void ShowOthers(bool areShown);
    bool IsOverCancel() const;
    Vector3 RestingAim(const Obj_MainPlayer& player); // while the finger doesn't aim
    // The way to whom the skill would best hit, 1 long at its ordinary reach; else ahead.
    Vector3 TargetAimOffsetPos(const Obj_MainPlayer& player);
    Vector3 PlaceToHit(const Obj& target, const Obj_MainPlayer& player) const;
    const Obj* FindTarget(const Obj_MainPlayer& player);
    void OnUpdateSkillShowData(SkillIndex skillIndex, Ref<OwnSkillData> skillData);
    void OnSkillBreak(int32_t skillId);

    Vector3 m_LastAnimDir;   // of the aim, as above
    int32_t m_TargetId = -1; // whom the client has chosen
    bool m_IsPressed = false;
    bool m_IsByKey = false;
    bool m_HasAsked = false;          // since it was pressed
    std::optional<Touch> m_LastTouch; // none for a key
    bool m_IsAiming = false;
    int32_t m_AimedSkillId = -1;
    bool m_HasBegun = false; // the battle has taken up the aim
    float m_HeldTime = 0;    // when it last had a thumb or none to aim for, in the engine's seconds
    float m_CameraMoveRate = -1;

    // The battle refused the aim, as it does while the tribe is stunned. Nothing more is asked until the
    // finger is lifted, but the battle remembers the wish for a moment and may still begin by itself.
    bool m_IsRefused = false;
    bool m_IsGivenUp = false; // the finger was lifted where that means nothing
    float m_RefusalEnd = 0;   // when the battle has forgotten it, in the engine's seconds

    static inline SkillJoyStickBarBase* s_Aiming = nullptr;
};

} // namespace client
