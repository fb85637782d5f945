/*
 * Sends the player's sentences and taunts as lockstep commands. The buttons ask the main player
 * whether they may be pressed and how much of the cooldown is left. The wheel's panel hands each
 * item a card when it is shown, the item keeps it, and the choice reads the card back from the
 * item to send its skill.
 */
#include "hud/controls/quick_action.h"

#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_communication_card.h"
#include "config/text/text_helper.h"
#include "core/define/tip_type.h"
#include "ui/framework/ui_define.h"

namespace client {

CLIENT_COMPONENT_FIELDS(QuickActionButton)
CLIENT_COMPONENT_FIELDS(TauntButton)
CLIENT_COMPONENT_FIELDS(QuickActionItem, m_IconBg, m_Label, m_ActiveBgName, m_UnActiveBgName)
CLIENT_COMPONENT_FIELDS(QuickActionPanel)

const UIPathData* QuickActionButton::WheelPanel() const {
    return &UIDefine::QuickActionPanel;
}

bool QuickActionButton::CheckCanPress() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player != nullptr && player->CanUseSocialSkill();
}

// Without a player the fill is 0, while CheckCanPress refuses the press.
float QuickActionButton::GetCDFillAmount() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player ? player->GetSocialCDPercent() : 0;
}

bool TauntButton::CheckCanPress() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player != nullptr && player->CanUseTauntSkill();
}

float TauntButton::GetCDFillAmount() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player ? player->GetTauntCDPercent() : 0;
}

// The taunt goes out at the end of the touch; the beginning and the moves in between are ignored.
void TauntButton::OnDragDirection(JoyStickMoveStatus status) {
    if (status == JoyStickMoveStatus::END_MOVE)
        LockstepSender::UseTauntSkill();
}

// ---- the wheel of sentences

void QuickActionItem::Init(const WheelChoiceItemInitData& initData) {
    WheelChoiceItem::Init(initData);
    m_CommunicationCard = initData.CommunicationCard;
    // A missing card counts as a picture, which keeps the text branch below from reading a null
    // card.
    const auto showType = m_CommunicationCard
                              ? static_cast<CommunicationCardShowType>(m_CommunicationCard->ShowType)
                              : CommunicationCardShowType::CCST_ICON;
    const bool isText = showType == CommunicationCardShowType::CCST_TEXT;
    if (isText)
        m_Label->SetText(TextHelper::GetStrDicByID(m_CommunicationCard->ShowNameId));
    // Label and picture are both set each time, because an item is filled again whenever the panel
    // is shown and may have held the other kind before.
    m_Label->GetNode()->SetActive(isText);
    m_Icon->GetNode()->SetActive(!isText);
    m_IconBg->SetSpriteName(m_UnActiveBgName);
}

void QuickActionItem::Select() {
    WheelChoiceItem::Select();
    m_IconBg->SetSpriteName(m_ActiveBgName);
}

// Goes back to the same ground that Init sets, so an item looks unselected again.
void QuickActionItem::HideBg() {
    WheelChoiceItem::HideBg();
    m_IconBg->SetSpriteName(m_UnActiveBgName);
}

void QuickActionPanel::OnShow() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr)
        return;
    // The item's place in the array is the card's index. Places without a card are filled too,
    // with the null icon and inactive, or they would keep the card of an earlier showing. A card
    // whose SkillID is -1 shows its own icon but is inactive.
    for (size_t i = 0; i < m_ChoiceItemArr.size(); ++i) {
        const Tab_CommunicationCard* card = player->GetCommunicationCardByIndex(static_cast<int32_t>(i));
        m_ChoiceItemArr[i]->Init({.icon = card ? card->Icon : GlobalConfig::QuickActionNullIcon(),
                                  .isActive = card && card->SkillID != -1,
                                  .CommunicationCard = card});
    }
}

void QuickActionPanel::OnSelectItem(int32_t showIndex, int32_t) {
    // The cast gives null both for a missing item and for one of another type, so either case ends
    // below without a command.
    const auto* item = dynamic_cast<const QuickActionItem*>(GetItemByIndex(showIndex));
    const Tab_CommunicationCard* card = item ? item->CommunicationCard() : nullptr;
    if (card == nullptr || ObjManager::Instance().MainPlayer() == nullptr)
        return;
    LockstepSender::UseSocialSkill(card->SkillID, card->Id);
}

} // namespace client
