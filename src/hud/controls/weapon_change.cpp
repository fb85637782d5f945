/*
 * Lets the player swap weapons through wheels and shows how long a swap still takes. A wheel fills
 * its items from the player's talent cards when it opens, by way of ReadCard. When a choice is
 * taken in WeaponQuickActionPanel, the order goes out through the lockstep sender, and
 * GU_ChangeWeaponEvent makes CampsiteChangeWeapon time the wait by the clock. On that panel the
 * item at index i stands for slot i + 1, and the colour arrays follow the same order, so they must
 * change together.
 */
#include "hud/controls/weapon_change.h"

#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_impact.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "event/tell_scripts.h"
#include "hud/utils_foes.h"
#include "ui/framework/ui_define.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>
#include <map>

namespace client {

CLIENT_COMPONENT_FIELDS(CampsiteChangeWeapon, ChangeTweener, UINewTip, m_UICDObj, m_ResLockObj)
CLIENT_COMPONENT_FIELDS(WeaponChangeBarItem, m_BarIndex, m_SkillFillingBarItem)
CLIENT_COMPONENT_FIELDS(WeaponChangeItem, m_IconBg, m_ActiveBgName, m_UnActiveBgName)
CLIENT_COMPONENT_FIELDS(WeaponChangePanel)
CLIENT_COMPONENT_FIELDS(WeaponQuickActionPanel, BlueIcons, WhiteIcons, RedIcons, YellowIcons, BlueNewTip,
                        WhiteNewTip, RedNewTip, YellowNewTip, TypeIcon, WhiteIcon, BlueIcon, RedIcon,
                        YellowIcon, WeaponTipPanel, WeaponTipNameLabel, WeaponDescLabel, BuffTipPanel,
                        BuffTipLabel, m_Hint)

namespace {

// The tables number colours from 1, the arrays below from 0. Each array of colours has this many
// entries, so they change with it.
constexpr int32_t COLOUR_COUNT = 4; // of second weapons: blue, white, red and yellow

// What a wheel shows of a card; false when the tables don't know it.
bool ReadCard(const TalentLogic& talents, int32_t cardId, WheelChoiceItemInitData& item, int32_t& slot) {
    const Tab_TalentCard* card = TableManager::GetTalentCardByID(cardId, 0);
    // The icon belongs to the level, so it takes two lookups: the card by its id, then the row
    // that the card names for the player's level. If either fails, item and slot stay as the
    // caller set them.
    const Tab_TalentCardLevel* level =
        card
            ? TableManager::GetTalentCardLevelByID(card->GetLvAttrbyIndex(talents.GetTalentCardLv(cardId)), 0)
            : nullptr;
    if (level == nullptr)
        return false;
    slot = card->TalentSlot;
    item = {.icon = level->Icon,
            .isActive = talents.GetTalentUnLockStatus(static_cast<TalentSlot>(slot)),
            .cardId = cardId};
    return true;
}

} // namespace

// ---- the button

void CampsiteChangeWeapon::Listen() {
    m_Listening.To<&CampsiteChangeWeapon::OnChange>(CCEventDefine::GU_ChangeWeaponEvent, this);
    m_Listening.To<&CampsiteChangeWeapon::OnWeaponChange>(
        CCEventDefine::UI_BattleEvent_TalentSlotWeaponChange, this);
}

void CampsiteChangeWeapon::Awake() {
    Listen();
    Utils::SetShown(UINewTip, false);
    Utils::SetShown(m_UICDObj, false);
    const TalentLogic* talents = TalentLogic::OfPlayer();
    SetUnlocked(talents != nullptr && talents->IsHaveUnLockSubWeaponTalent());
}

void CampsiteChangeWeapon::SetUnlocked(bool isUnlocked) {
    m_IsSubWeaponUnlock = isUnlocked;
    Utils::SetShown(m_ResLockObj, !isUnlocked);
}

const UIPathData* CampsiteChangeWeapon::WheelPanel() const {
    return &UIDefine::WeaponQuickActionPanel;
}

// Letting go always counts, or the wheel would stay open.
void CampsiteChangeWeapon::OnPress(bool isPressed) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // Without a player only the lock counts. A press refused here never reaches the base, so
    // m_IsPressed stays false and the release that follows plays the refusal sound there.
    if (isPressed && (!m_IsSubWeaponUnlock || (player && !player->IsEnableChangeTalentCard())))
        return;
    Utils::SetShown(UINewTip, false);
    WheelJoyStickButton::OnPress(isPressed);
}

// As the tribe will do it: the weapon in use ends a change, and the one that is on its way stays so.
void CampsiteChangeWeapon::OnChange(int32_t slot) {
    const TalentLogic* talents = TalentLogic::OfPlayer();
    if (talents == nullptr || static_cast<int32_t>(talents->CurEquipedTalentSlot()) == slot) {
        StopChange();
        return;
    }
    // Choosing the same weapon again must not restart the wait. With a wait of 4 seconds begun at
    // 10, a second choice at 12 still ends at 14.
    if (slot == m_CurChangeSlot)
        return;
    m_CurChangeSlot = slot;
    m_ChangeEnd = Clock::Time() + GlobalConfig::CampsiteChangeSkillTime();
    if (m_SkillCDSprite)
        m_SkillCDSprite->SetColor(GlobalConfig::GetTalentSlotColor(slot));
    if (ChangeTweener)
        ChangeTweener->PlayForward();
}

// A weapon that the tribe had before comes without any news.
void CampsiteChangeWeapon::Update() {
    WheelJoyStickButton::Update();
    if (m_CurChangeSlot != 0 && Clock::Time() >= m_ChangeEnd)
        StopChange();
}

void CampsiteChangeWeapon::StopChange() {
    // OnChange compares with this slot, so it has to be cleared, or the same weapon couldn't be
    // chosen a second time.
    m_CurChangeSlot = 0;
    m_ChangeEnd = 0;
    if (ChangeTweener)
        ChangeTweener->Rest();
}

float CampsiteChangeWeapon::GetCDFillAmount() const {
    const float time = GlobalConfig::CampsiteChangeSkillTime(), left = m_ChangeEnd - Clock::Time();
    // Rises from 0 to 1: with 3 of 4 seconds left it is 1 - 3 / 4 = 0.25. A cleared m_ChangeEnd
    // leaves nothing above 0, and checking time avoids a division by zero.
    return left > 0 && time > 0 ? 1 - left / time : 0;
}

// A weapon that is found ends no change to another one.
void CampsiteChangeWeapon::OnWeaponChange(TalentSlot slot, bool hadWeapon) {
    // Only the tip depends on the flag. The lock opens with each such event, whatever the flag
    // says.
    if (hadWeapon)
        Utils::SetShown(UINewTip, true);
    SetUnlocked(true);
    if (!m_UICDObj)
        return;
    if (auto* flash = m_UICDObj->GetComponent<UISprite>())
        flash->SetColor(GlobalConfig::GetTalentSlotColor(static_cast<int32_t>(slot)));
    m_UICDObj->SetActive(false); // it begins anew
    m_UICDObj->SetActive(true);
}

// ---- the one beside a skill's button

const UIPathData* WeaponChangeBarItem::WheelPanel() const {
    // Both buttons here send WheelType::WeaponChange, so the type doesn't tell their panels apart.
    // A panel hears the finger only while it is enabled, and each button opens just its own.
    return &UIDefine::WeaponChangePanel;
}

bool WeaponChangeBarItem::CheckCanPress() const {
    return m_SkillFillingBarItem &&
           SkillJoyStickBarBase::CheckCanActiveSkill(m_SkillFillingBarItem->m_SkillIndex);
}

float WeaponChangeBarItem::GetCDFillAmount() const {
    return m_SkillFillingBarItem ? m_SkillFillingBarItem->m_Face->CDFill() : 0;
}

// ---- the wheels

void WeaponChangeItem::Init(const WheelChoiceItemInitData& initData) {
    WheelChoiceItem::Init(initData);
    m_TalentCardId = initData.cardId;
    // The base's Init calls its own UpdateActiveStatus by qualified name and so passes over the
    // override. Without this call the background would keep its former sprite.
    UpdateActiveStatus(initData.isActive);
}

void WeaponChangeItem::UpdateActiveStatus(bool isActive) {
    WheelChoiceItem::UpdateActiveStatus(isActive);
    if (m_IconBg)
        m_IconBg->SetSpriteName(isActive ? m_ActiveBgName : m_UnActiveBgName);
}

void WeaponChangePanel::OnShow() {
    m_Listening.To<&WeaponChangePanel::OnUpdateResCount>(CCEventDefine::UI_BattleEvent_ResourceChange, this);
    const TalentLogic* talents = TalentLogic::OfPlayer();
    if (talents == nullptr)
        return;
    size_t count = 0;
    for (int32_t cardId : talents->GetUserTalentDataList()) {
        WheelChoiceItemInitData item;
        int32_t slot = 0;
        // count moves on only for cards that could be read, so unknown ones leave no gap: of cards
        // A, X, B with X unknown, A and B land on items 0 and 1.
        if (count < m_ChoiceItemArr.size() && ReadCard(*talents, cardId, item, slot))
            m_ChoiceItemArr[count++]->Init(item);
    }
}

void WeaponChangePanel::OnUpdateResCount() {
    const TalentLogic* talents = TalentLogic::OfPlayer();
    for (WheelChoiceItem* each : m_ChoiceItemArr) {
        auto item = dynamic_cast<WeaponChangeItem*>(each);
        const Tab_TalentCard* card =
            item ? TableManager::GetTalentCardByID(item->TalentCardId(), 0) : nullptr;
        if (talents && card)
            item->UpdateActiveStatus(
                talents->GetTalentUnLockStatus(static_cast<TalentSlot>(card->TalentSlot)));
    }
    // The areas hold only active items, so a newly unlocked one can't be pointed at until they are
    // rebuilt.
    CalculateSelectAreaList();
}

void WeaponQuickActionPanel::Awake() {
    SetNewTip(TalentSlot::INVALID);
    // The base ends m_Listening when the panel is disabled, so a weapon found meanwhile has to
    // come in through this second list. OnShow leaves its tip alone and OnClosed clears it, so it
    // is seen at the next opening.
    m_AlwaysListening.To<&WeaponQuickActionPanel::RefreshWeaponIcon>(
        CCEventDefine::UI_BattleEvent_TalentSlotWeaponChange, this);
}

void WeaponQuickActionPanel::OnShow() {
    m_Listening.To<&WeaponQuickActionPanel::CloseUI>(CCEventDefine::UI_BattleEvent_EndCampsite, this);
    // The items must be filled before the hint is decided below, as that counts the active ones. A
    // single active item is picked in every direction and gets no hint.
    InitWeaponList();
    InitBuffIcon();
    UnChooseItem();
    Utils::SetShown(m_Hint, std::ranges::count_if(m_ChoiceItemArr, &WheelChoiceItem::IsActive) > 1);
}

void WeaponQuickActionPanel::Update() {
    if (Utils::IsFoeNear())
        Utils::SetShown(m_Hint, false);
}

void WeaponQuickActionPanel::OnClosed() {
    SetNewTip(TalentSlot::INVALID);
}

void WeaponQuickActionPanel::CloseUI() {
    UIManager::CloseUI(UIDefine::WeaponQuickActionPanel);
}

void WeaponQuickActionPanel::InitWeaponList() {
    const TalentLogic* talents = TalentLogic::OfPlayer();
    if (talents == nullptr)
        return;
    for (int32_t cardId : talents->GetUserTalentDataList()) {
        WheelChoiceItemInitData item;
        int32_t slot = 0;
        // The place follows from the slot, not from the order of the list, because OnSelectItem
        // turns the index back into a slot. Slot 3 fills item 2; with four items, slots 0 and 5
        // are passed over.
        if (ReadCard(*talents, cardId, item, slot) && slot >= 1 &&
            static_cast<size_t>(slot) <= m_ChoiceItemArr.size())
            m_ChoiceItemArr[static_cast<size_t>(slot - 1)]->Init(item);
    }
}

void WeaponQuickActionPanel::InitBuffIcon() {
    const std::vector<Ref<UISprite>>* icons[] = {&BlueIcons, &WhiteIcons, &RedIcons, &YellowIcons};
    for (const auto* colour : icons) {
        for (UISprite* icon : *colour)
            icon->GetNode()->SetActive(false);
    }
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || player->ObjImpactLogic() == nullptr)
        return;
    std::vector<int32_t> shown;
    size_t counts[COLOUR_COUNT] = {};
    for (const ImpactInfo& gift : player->ObjImpactLogic()->GotColorBuffList()) {
        const Tab_Impact* row = TableManager::GetImpactByID(gift.ImpactId, 0);
        // AltarColor is checked before it becomes an index. A gift held twice gets one icon: ids
        // 7, 7 and 9 of colour 2 light the first two WhiteIcons and leave counts[1] at 2.
        if (row == nullptr || row->AltarColor < 1 || row->AltarColor > COLOUR_COUNT ||
            std::ranges::find(shown, gift.ImpactId) != shown.end())
            continue;
        shown.push_back(gift.ImpactId);
        const auto colour = static_cast<size_t>(row->AltarColor - 1);
        if (counts[colour] >= icons[colour]->size())
            continue;
        UISprite* icon = (*icons[colour])[counts[colour]++];
        icon->SetSpriteName(row->BuffIcon);
        icon->GetNode()->SetActive(true);
    }
}

void WeaponQuickActionPanel::RefreshWeaponIcon(TalentSlot slot, bool) {
    InitWeaponList();
    CalculateSelectAreaList();
    SetNewTip(slot);
}

void WeaponQuickActionPanel::SetNewTip(TalentSlot slot) {
    Utils::SetShown(BlueNewTip, slot == TalentSlot::TS_SUBWEAPON_BLUE);
    Utils::SetShown(WhiteNewTip, slot == TalentSlot::TS_SUBWEAPON_WHTITE);
    Utils::SetShown(RedNewTip, slot == TalentSlot::TS_SUBWEAPON_RED);
    Utils::SetShown(YellowNewTip, slot == TalentSlot::TS_SUBWEAPON_YELLOW);
}

void WeaponQuickActionPanel::OnSelectItem(int32_t showIndex, int32_t) {
    if (dynamic_cast<const WeaponChangeItem*>(GetItemByIndex(showIndex)) == nullptr)
        return;
    const int32_t slot = showIndex + 1;
    // The order to the tribe travels through the lockstep sender; the event after it starts the
    // wait that CampsiteChangeWeapon::OnChange shows.
    LockstepSender::TakeWeapon(static_cast<TalentSlot>(slot));
    CCEventDefine::GU_ChangeWeaponEvent.Dispatch(slot);
    TellScripts("WeaponChosen");
}

void WeaponQuickActionPanel::OnChooseItem(int32_t index) {
    // This order must match the slots, not the header's order of declaration. OnArrowChange passes
    // no negative index, so only the upper end is checked.
    const std::string* icons[] = {&BlueIcon, &WhiteIcon, &RedIcon, &YellowIcon};
    if (TypeIcon && index < COLOUR_COUNT)
        TypeIcon->SetSpriteName(*icons[index]);
    const auto* item = dynamic_cast<const WeaponChangeItem*>(GetItemByIndex(index));
    const Tab_TalentCard* card = item ? TableManager::GetTalentCardByID(item->TalentCardId(), 0) : nullptr;
    if (card == nullptr)
        return;
    if (WeaponTipNameLabel)
        WeaponTipNameLabel->SetText(TextHelper::GetStrDicByID(card->Name));
    Utils::SetShown(WeaponTipPanel, true);
    if (WeaponDescLabel)
        WeaponDescLabel->SetText(TextHelper::GetStrDicByID(card->Desc));
    SetBuffTip(index + 1);
}

void WeaponQuickActionPanel::UnChooseItem() {
    if (WeaponTipNameLabel)
        WeaponTipNameLabel->SetText("");
    Utils::SetShown(WeaponTipPanel, false);
    Utils::SetShown(BuffTipPanel, false);
}

// What altars gave to this colour's weapon.
void WeaponQuickActionPanel::SetBuffTip(int32_t colour) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || player->ObjImpactLogic() == nullptr)
        return;
    // The icons go by impact id, but these counts go by text, so different impacts with the same
    // words share a line. The map sorts by text id, which keeps the lines in a steady order.
    std::map<int32_t, int32_t> counts; // by the gift's text
    for (const ImpactInfo& gift : player->ObjImpactLogic()->GotColorBuffList()) {
        const Tab_Impact* row = TableManager::GetImpactByID(gift.ImpactId, 0);
        if (row != nullptr && row->AltarColor == colour && row->DescId != -1)
            ++counts[row->DescId];
    }
    std::string words;
    // Text 12 held three times and text 15 held once give two lines, the first ending in ×3 and
    // the second without a number.
    for (const auto& [text, count] : counts)
        words += (words.empty() ? "" : "\n") + TextHelper::GetStrDicByID(text) +
                 (count > 1 ? " ×" + std::to_string(count) : "");
    Utils::SetShown(BuffTipPanel, !words.empty());
    if (BuffTipLabel)
        BuffTipLabel->SetText(words);
}

} // namespace client
