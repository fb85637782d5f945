#pragma once

#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// Tells more of an item or a talent card, beside the widget that the player holds. A quick tap shows nothing.
class CommonTipLogic : public UIControllerBase<CommonTipLogic> {
    CLIENT_COMPONENT(CommonTipLogic, UIControllerBase<CommonTipLogic>)
public:
    float spacingX = 16, spacingY = 16; // to the widget, and to the screen's lower edge
    Ref<UILabel> nameLabel, desLabel;
    Ref<Node> panel;    // the tip's body
    Ref<Node> iconItem; // whose children scripts fill
    Ref<UILabel> type, typeInfo;
    Ref<UIWidget> m_Ring; // round what the player holds
    Ref<Node> m_Pointer;  // from the body to there
    int32_t initBgHeight = 200;

    void ShowItemTips(Node* go, int32_t itemId) { StartRoutine(ShowAfter(go, itemId, true)); }
    void ShowCardTips(Node* go, int32_t cardId) { StartRoutine(ShowAfter(go, cardId, false)); }
    void CloseTip();
    void ResetPosition(Node* pressedObject);

private:
    // At what is held, from the middle of the body, which reaches half as far as it is large.
    void PointTo(Vector2 middle, Vector2 size, Vector2 half);
    Routine ShowAfter(Ref<Node> pressed, int32_t id, bool isItem);
    void FillItem(int32_t itemId);
    void FillCard(int32_t cardId);
    void FillTexts(int32_t name, int32_t description, int32_t quality);
};

// Held down, it tells more of its item or card. That goes with the finger, or once the finger moves a list.
class HeldTip : public Component, public TouchReceiver {
    CLIENT_COMPONENT(HeldTip, Component)
public:
    int32_t m_ItemId = -1, m_CardId = -1;
    Ref<Node> m_Picture; // of the thing; none: all of this

    void OnPress(bool isPressed) override;
    void OnDragStart() override { Let(); }
    void OnDisable() override { Let(); }

private:
    void Let();
    bool m_IsHeld = false;
};

} // namespace client
