#pragma once

#include "core/define/obj_type.h"
#include "hud/controls/skill_filling_bar.h"
#include "hud/controls/skill_joy_stick_bar_base.h"

namespace client {

// A button whose skill is always there. With simple control it needs no stick: pressed it aims ahead, let go
// it finds its target.
class SkillNormalBarItem : public SkillJoyStickBarBase {
    CLIENT_COMPONENT(SkillNormalBarItem, SkillJoyStickBarBase)
protected:
    void OnPressProcess(bool isPressed) override;
};

// A weapon's button, locked until the battle opens, or until there is a weapon for it.
class SkillFillingBarItem : public SkillJoyStickBarBase {
    CLIENT_COMPONENT(SkillFillingBarItem, SkillJoyStickBarBase)
public:
    Ref<Node> m_ResLockObj;
    Ref<Node> m_MainWeaponActiveEffect; // may be missing, as the next
    Ref<SkillFillingBarController>
        m_ChargeBar; // shown while it aims with what can be drawn; all may share it

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

protected:
    void OnPressProcess(bool isPressed) override;
    void Listen() override;

private:
    void ShowCharge(const OwnSkillData* skill);
    void ShowSlot();
    void Unlock();
    void ShowLock(bool isLocked);
    void OnWeaponChange(TalentSlot slot, bool hadWeapon);

    bool m_IsLocked = false;
    bool m_IsCharging = false;
    TalentSlot m_ShownSlot = TalentSlot::INVALID; // whose colour it has
};

} // namespace client
