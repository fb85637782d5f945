/*
 * Declares two buttons built on the wheel button, one that opens a panel and one that acts without
 * a choice, and the panel with its items. The panel gives out the cards and later asks the chosen
 * item for its card, so the item is the only link between picture and command.
 */
#pragma once

#include "hud/controls/wheel_joy_stick_button.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// Says one of the sentences that the player brought along.
class QuickActionButton : public WheelJoyStickButton {
    CLIENT_COMPONENT(QuickActionButton, WheelJoyStickButton)
protected:
    const UIPathData* WheelPanel() const override;
    // Once pressed, the stick keeps following the thumb even if CheckCanPress turns false during
    // the touch; a new press needs it to be true.
    bool ResetChangeUI() override { return IsPressed() || CheckCanPress(); }
    bool CheckHover() const override { return true; }
    bool CheckCanPress() const override;
    float GetCDFillAmount() const override;
};

// Mocks the others. There is nothing to choose.
class TauntButton : public WheelJoyStickButton {
    CLIENT_COMPONENT(TauntButton, WheelJoyStickButton)
protected:
    bool ResetChangeUI() override { return false; }
    bool CheckCanPress() const override;
    float GetCDFillAmount() const override;
    void OnDragDirection(JoyStickMoveStatus status) override;
};

// A sentence, or a picture that says it.
class QuickActionItem : public WheelChoiceItem {
    CLIENT_COMPONENT(QuickActionItem, WheelChoiceItem)
public:
    Ref<UISprite> m_IconBg;
    Ref<UILabel> m_Label;
    // Sprite names for m_IconBg: the first while the item is selected, the second after Init and
    // HideBg.
    std::string m_ActiveBgName, m_UnActiveBgName;

    void Init(const WheelChoiceItemInitData& initData) override;
    void Select() override;
    void HideBg() override;
    const Tab_CommunicationCard* CommunicationCard() const { return m_CommunicationCard; }

private:
    // Not owned, and null when the player has no card at this place; callers must check it.
    const Tab_CommunicationCard* m_CommunicationCard = nullptr;
};

class QuickActionPanel : public WheelChoicePanel {
    CLIENT_COMPONENT(QuickActionPanel, WheelChoicePanel)
protected:
    void OnShow() override;
    void OnSelectItem(int32_t showIndex, int32_t data) override;
};

} // namespace client
