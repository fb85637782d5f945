#pragma once

#include "event/listening.h"
#include "hud/tips/message_tip_queue.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

struct Tab_TalentCard;

// Tells of talent cards that the player may use from now on, one after the other. A message's first argument
// is the card's id.
class TalentUnlockTipManager : public UIMessageTipBase<TalentUnlockTipManager> {
    CLIENT_COMPONENT(TalentUnlockTipManager, UIMessageTipBase<TalentUnlockTipManager>)
public:
    Ref<Node> m_uiContainer; // its tweens of group 1 open it, those of group 2 close it
    Ref<UISprite> m_icon, m_background;
    Ref<UILabel> m_name;
    Ref<Node> m_Effect; // plays once the tip is open
    float openTime = 1, closeTime = 0.5f;

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override { m_Listening.End(); }

private:
    void Refresh(int32_t cardId);
    void OnClear(Args) { m_Queue.ClearBoxList(); }
    Routine PlayEffect();

    Listening m_Listening;
};

// Shows a talent card with a button that takes it along.
class TalentQuickChangeTipManager : public UIControllerBase<TalentQuickChangeTipManager> {
    CLIENT_COMPONENT(TalentQuickChangeTipManager, UIControllerBase<TalentQuickChangeTipManager>)
public:
    Ref<UISprite> m_icon;
    Ref<UILabel> m_name;
    Ref<UIButton> m_button;
    Ref<Node> m_bornEffect, m_container;
    Ref<TweenPosition> m_flyEffect;
    float m_delyTime = 1; // seconds from the press to the end

    void RequestShowMessage(int32_t talentCardId);
    void CloseMessage(); // after that time
    const Tab_TalentCard* CurCard() const { return m_curCard; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnPress();
    void Close();

    const Tab_TalentCard* m_curCard = nullptr;
    Listening m_Listening;
};

} // namespace client
