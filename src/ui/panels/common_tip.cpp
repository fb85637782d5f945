/*
 * Shows a detail tip beside a widget while it is held. HeldTip turns press, release, drag and
 * disable into calls on the shared CommonTipLogic, whose routine waits, fills labels and icon from
 * the item or card table, then shows and places the panel. CloseTip ends a tip that still waits as
 * well as one that shows. Placement comes last, since it reads the body's size and aims ring and
 * pointer from the new centre.
 */
#include "ui/panels/common_tip.h"

#include "config/rows/text_id.h"
#include "config/tables/tab_item.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "ui/toolkit/ui_picture.h"
#include "ui/toolkit/ui_root.h"
#include "ui/toolkit/widget_bounds.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(CommonTipLogic, spacingX, spacingY, nameLabel, desLabel, panel, iconItem, type,
                        typeInfo, initBgHeight, m_Ring, m_Pointer)
CLIENT_COMPONENT_FIELDS(HeldTip, m_ItemId, m_CardId, m_Picture)

namespace {

constexpr float SHOW_DELAY = 0.3f; // seconds
constexpr const char* WEAPON_ICON = "TypeWeapon";

struct Quality {
    Color color;
    int32_t textId;
};
constexpr Quality QUALITIES[] = {{{1, 1, 1, 1}, TextId::COMMON},
                                 {{0.13f, 0.47f, 0.75f, 1}, TextId::FINE},
                                 {{0.44f, 0.2f, 0.6f, 1}, TextId::RARE},
                                 {{1, 0.59f, 0, 1}, TextId::EPIC},
                                 {{0.86f, 0.08f, 0.24f, 1}, TextId::LEGENDARY}};

} // namespace

Routine CommonTipLogic::ShowAfter(Ref<Node> pressed, int32_t id, bool isItem) {
    // CloseTip stops this routine, so a finger that leaves within 0.3 seconds gets nothing filled
    // or shown.
    co_await Seconds(SHOW_DELAY);
    if (isItem)
        FillItem(id);
    else
        FillCard(id);
    co_await FrameEnd();
    panel->SetActive(true);
    // The widget may have gone during the waits; the tip then keeps its last position.
    if (pressed)
        ResetPosition(pressed);
}

void CommonTipLogic::CloseTip() {
    StopAllRoutines();
    panel->SetActive(false);
    // Blanked, so that an id without a table row doesn't show the texts of the tip before.
    for (UILabel* label : {nameLabel.Get(), desLabel.Get(), typeInfo.Get()}) {
        if (label)
            label->SetText(" ");
    }
}

void CommonTipLogic::FillTexts(int32_t name, int32_t description, int32_t quality) {
    // Qualities count from 1: 3 takes index 2, RARE. Values outside 1 to 5 go to the nearer end,
    // so 0 reads as COMMON and 9 as LEGENDARY.
    const Quality& look = QUALITIES[size_t(std::clamp(quality - 1, 0, int32_t(std::size(QUALITIES)) - 1))];
    nameLabel->SetText(TextHelper::GetStrDicByID(name));
    desLabel->SetText(description == -1 ? "" : TextHelper::GetStrDicByID(description));
    typeInfo->SetText(TextHelper::GetStrDicByID(look.textId));
    typeInfo->SetColor(look.color);
}

void CommonTipLogic::FillItem(int32_t itemId) {
    const Tab_Item* item = TableManager::GetItemByID(itemId, 0);
    if (!item)
        return;
    FillTexts(item->NameTxtId, Text::ToInt32(item->Des), item->Quality);
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
        CLEventDefine::UI_GlobalControl_SetCommonItemInfo, {iconItem, itemId, false});
}

void CommonTipLogic::FillCard(int32_t cardId) {
    const Tab_TalentCard* card = TableManager::GetTalentCardByID(cardId, 0);
    if (!card)
        return;
    FillTexts(card->Name, card->DetailDesc, card->Quality);
    if (!iconItem)
        return;
    // Child 0 stays, and so do those past 4. This has to come before the weapon icon is switched
    // on, which may be among the children hidden here.
    for (int32_t i = 1; i < std::min(iconItem->ChildCount(), 5); ++i)
        iconItem->Child(i)->SetActive(false);
    if (Node* weapon = iconItem->Find(WEAPON_ICON)) {
        weapon->SetActive(true);
        if (const Node* icon = weapon->Find("Icon"))
            icon->GetComponent<UISprite>()->SetSpriteName(card->SkillIcon);
    }
}

// On the side with more room, and never below the screen's edge.
void CommonTipLogic::ResetPosition(Node* pressedObject) {
    const Node* space = GetNode()->Parent();
    const WidgetBounds pressed = WidgetBounds::Of(pressedObject, space);
    const auto* body = panel->GetComponent<UIWidget>();
    const Vector2 size{float(body->Width()), float(body->Height())};
    const Vector2 screen = UIRoot::ActiveSizeOf(GetNode());
    const bool isOnRight = pressedObject->Position().x >= 0;
    // Half the width leads from the edge to the centre: beside a widget that starts at x 200, with
    // spacing 16 and width 300, the centre is 34 and the body ends at 184.
    const float x =
        isOnRight ? pressed.low.x - spacingX - size.x / 2 : pressed.high.x + spacingX + size.x / 2;
    const float lowest = -screen.y / 2 + spacingY + size.y / 2,
                highest = screen.y / 2 - spacingY - size.y / 2;
    // Aligns the top edges where the screen allows. For a body too tall to fit, lowest exceeds
    // highest; std::min keeps the clamp's bounds in order, and the bottom runs over instead of the
    // top.
    const float y = std::clamp(pressed.high.y - size.y / 2, std::min(lowest, highest), highest);
    GetNode()->SetLocalPosition({x, y, 0});
    PointTo(pressed.Center() - Vector2{x, y}, pressed.Size(), size / 2);
}

void CommonTipLogic::PointTo(Vector2 middle, Vector2 size, Vector2 half) {
    if (m_Ring) {
        // Square by the longer side: 80 by 60 gives 94.
        const auto width = int32_t(std::max(size.x, size.y)) + 14;
        m_Ring->SetWidth(width);
        m_Ring->SetHeight(width);
        m_Ring->GetNode()->SetLocalPosition({middle.x, middle.y, 0});
    }
    if (m_Pointer) {
        constexpr float CORNER = 32;
        const float side = middle.x > 0 ? 1 : -1;
        m_Pointer->SetLocalScale({side, 1, 1});
        // Slides along the body's edge but keeps 32 from its corners: with half.y 100, y stays
        // within -68 and 68.
        m_Pointer->SetLocalPosition(
            {side * half.x, std::clamp(middle.y, CORNER - half.y, half.y - CORNER), 0});
    }
}

// ---- what is held

void HeldTip::OnPress(bool isPressed) {
    CommonTipLogic* tip = CommonTipLogic::Instance();
    if (!isPressed || !tip || (m_ItemId < 0 && m_CardId < 0))
        return Let();
    m_IsHeld = true;
    Node* picture = m_Picture ? m_Picture.Get() : GetNode();
    if (m_CardId >= 0)
        tip->ShowCardTips(picture, m_CardId);
    else
        tip->ShowItemTips(picture, m_ItemId);
}

void HeldTip::Let() {
    // A drag and then a release may both end one press. The exchange lets just the first close the
    // tip, and a HeldTip that holds nothing can't close another's.
    if (std::exchange(m_IsHeld, false) && CommonTipLogic::Instance())
        CommonTipLogic::Instance()->CloseTip();
}

} // namespace client
