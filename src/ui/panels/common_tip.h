#pragma once

#include "ui/framework/ui_controller_base.h"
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
    int32_t initBgHeight = 200;

    void ShowItemTips(Node* go, int32_t itemId) { StartRoutine(ShowAfter(go, itemId, true)); }
    void ShowCardTips(Node* go, int32_t cardId) { StartRoutine(ShowAfter(go, cardId, false)); }
    void CloseTip();
    void ResetPosition(Node* pressedObject);

private:
    Routine ShowAfter(Ref<Node> pressed, int32_t id, bool isItem);
    void FillItem(int32_t itemId);
    void FillCard(int32_t cardId);
    void FillTexts(int32_t name, int32_t description, int32_t quality);
};

} // namespace client
