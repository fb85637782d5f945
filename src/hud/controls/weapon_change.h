#pragma once

#include "core/define/obj_type.h"
#include "engine/animation/tweener.h"
#include "event/listening.h"
#include "hud/controls/skill_bar_items.h"
#include "hud/controls/wheel_joy_stick_button.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// The wheel's button: the second weapon changes a few seconds after the player chose another one.
class CampsiteChangeWeapon : public WheelJoyStickButton {
    CLIENT_COMPONENT(CampsiteChangeWeapon, WheelJoyStickButton)
public:
    Ref<Tweener> ChangeTweener; // runs meanwhile; may be missing, as all below
    Ref<Node> UINewTip;         // there is a weapon that he hasn't looked at
    Ref<Node> m_UICDObj;        // flashes when one is found
    Ref<Node> m_ResLockObj;     // until there is one

    void Awake() override;
    void OnEnable() override { StopChange(); }
    void Update() override;
    void OnPress(bool isPressed) override;

protected:
    const UIPathData* WheelPanel() const override;
    WheelType GetWheelType() const override { return WheelType::WeaponChange; }
    int32_t WheelData() const override { return -1; }
    bool CheckCanPress() const override { return m_IsSubWeaponUnlock; }
    float GetCDFillAmount() const override;

private:
    void Listen();
    void OnChange(int32_t slot);
    void OnWeaponChange(TalentSlot slot, bool hadWeapon);
    void SetUnlocked(bool isUnlocked);
    void StopChange();

    int32_t m_CurChangeSlot = 0; // that is being changed to; 0 for none
    float m_ChangeEnd = 0;       // in the engine's seconds
    Listening m_Listening;
};

// A wheel beside a skill's button, which opens while that skill can be used.
class WeaponChangeBarItem : public WheelJoyStickButton {
    CLIENT_COMPONENT(WeaponChangeBarItem, WheelJoyStickButton)
public:
    int32_t m_BarIndex = 0;
    Ref<SkillFillingBarItem> m_SkillFillingBarItem;

protected:
    const UIPathData* WheelPanel() const override;
    WheelType GetWheelType() const override { return WheelType::WeaponChange; }
    int32_t WheelData() const override { return m_BarIndex; }
    bool CheckCanPress() const override;
    float GetCDFillAmount() const override;
};

class WeaponChangeItem : public WheelChoiceItem {
    CLIENT_COMPONENT(WeaponChangeItem, WheelChoiceItem)
public:
    Ref<UISprite> m_IconBg;
    std::string m_ActiveBgName, m_UnActiveBgName;

    void Init(const WheelChoiceItemInitData& initData) override;
    void UpdateActiveStatus(bool isActive) override;
    int32_t TalentCardId() const { return m_TalentCardId; }

private:
    int32_t m_TalentCardId = -1;
};

// All weapons that the player brought along, in their order.
class WeaponChangePanel : public WheelChoicePanel {
    CLIENT_COMPONENT(WeaponChangePanel, WheelChoicePanel)
protected:
    void OnShow() override;

private:
    void OnUpdateResCount();
};

// The second weapons, one of each colour, and the gifts of that colour.
class WeaponQuickActionPanel : public WheelChoicePanel {
    CLIENT_COMPONENT(WeaponQuickActionPanel, WheelChoicePanel)
public:
    std::vector<Ref<UISprite>> BlueIcons, WhiteIcons, RedIcons, YellowIcons; // of gifts
    Ref<Node> BlueNewTip, WhiteNewTip, RedNewTip, YellowNewTip;              // may be missing, as all below
    Ref<UISprite> TypeIcon; // of the colour that the finger points at
    std::string WhiteIcon = "hover_close", BlueIcon = "hover_blue", RedIcon = "hover_red",
                YellowIcon = "hover_yellow";
    Ref<UILabel> WeaponTipNameLabel; // likewise the weapon's name
    Ref<Node> WeaponTipPanel, BuffTipPanel;
    Ref<UILabel> WeaponDescLabel, BuffTipLabel; // what it does, and what gifts add to that
    Ref<Node> m_Hint;                           // how to choose: where there are several, and time to read

    void Awake() override;
    void Update() override;

protected:
    void OnShow() override;
    void OnClosed() override;
    void OnSelectItem(int32_t showIndex, int32_t data) override;
    void OnChooseItem(int32_t index) override;
    void UnChooseItem() override;

private:
    void InitWeaponList();
    void InitBuffIcon();
    void SetNewTip(TalentSlot slot);
    void SetBuffTip(int32_t colour);
    void RefreshWeaponIcon(TalentSlot slot, bool hadWeapon);
    void CloseUI();

    Listening m_AlwaysListening; // also while it is hidden
};

} // namespace client
