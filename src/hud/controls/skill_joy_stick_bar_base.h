#pragma once

#include "battle/skills/skill/skill_define.h"
#include "hud/controls/skill_button_face.h"
#include "ui/toolkit/touch_receiver.h"

namespace client {

class Obj_MainPlayer;

// A skill's button, which is a stick, too: held it aims, let go it fires, and over the cancel area it
// doesn't. Whoever only taps it leaves the aim to the client.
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
    std::vector<Ref<UIWidget>> m_HiddenWhileAiming; // with all below them

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnPress(bool isPressed) override;
    void OnDrag(Vector2 delta) override;

    // Whether any skill may be used at this moment; the last use locks all for a moment.
    static bool CheckCanActiveSkill(SkillIndex skillIndex);

protected:
    virtual void OnPressProcess(bool isPressed) = 0;
    virtual void HandleEvents(bool isHandled);

    void BeginAim(float cameraMoveRate); // below 0 the camera stays
    void EndAim();                       // fires, or not when the touch is over the cancel area
    void CancelAim();
    void AimAhead(); // without the stick
    void Fire(Vector3 offset);
    void CloseJSBgUI();
    bool IsAiming() const { return m_IsAiming; }
    float CameraMoveRate() const; // of the slot's skill
    // The way to whom the skill would best hit, 1 long at its ordinary reach; else ahead.
    Vector3 TargetAimOffsetPos() const;
    Vector3 RestingAim(const Obj_MainPlayer& player) const; // while the finger doesn't aim

    static const Obj_MainPlayer* LivingPlayer(); // with skills
    static bool IsOnSimpleTypeCtrl();
    static Vector3 FacingOf(const Obj_MainPlayer& player);

private:
    void ReadKey();
    void MoveKnob(bool isStart);
    void ShowCancel(bool isOver);
    void ShowOthers(bool areShown);
    void EndCamera();
    bool IsOverCancel() const;
    void OnUpdateSkillShowData(SkillIndex skillIndex, Ref<OwnSkillData> skillData);
    void OnSkillBreak(int32_t skillId);
    void OnMoveStick(const Vector3& direction) { m_MoveJoyStickDir = direction; }

    Vector3 m_LastAnimDir;     // of the aim, as above
    Vector3 m_MoveJoyStickDir; // where the move stick led last
    bool m_IsPressed = false;  // a finger is on it
    bool m_IsAiming = false;
    float m_CameraMoveRate = -1;
};

} // namespace client
