/*
 * Keeps a tribe's weapon cards by slot, each with an unlock flag, and decides which one is in
 * hand. InitUserTalentData fills the slots and equips the main weapon; pickups and random unlocks
 * open the others. A change asked for through DelayEquipTalentCardData waits for Tick to run its
 * timer down, then goes through EquipTalentCardData. Each swap takes the old card off before the
 * new one goes on, since both may write the same skill slot. Events tell statistics and UI what
 * happened.
 */
#include "battle/objects/tribe/talent_logic.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/scratch.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_talent_card_item_base_attr.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/portable_math.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"
#include "event/event_define.h"
#include "event/lockstep_view.h"

namespace client {

namespace {

constexpr uint32_t USE_TIME_REPORT = 10000; // milliseconds

// Rests on the order of the enum: a slot up to and including TS_SUBWEAPON_YELLOW counts as a sub
// weapon. Mind this when adding or moving values.
bool IsSubWeapon(TalentSlot slot) {
    return slot <= TalentSlot::TS_SUBWEAPON_YELLOW;
}

// INVALID when there is none. A single one needs no draw.
TalentSlot DrawSlot(const std::vector<TalentSlot>& slots) {
    if (slots.empty())
        return TalentSlot::INVALID;
    // The size is the upper bound, so that the result can serve as an index. The shared SeedRandom
    // is asked for a single slot too, with 0 and 1.
    const int32_t index = Singleton<SeedRandom>::GetInstance()->Range(0, static_cast<int32_t>(slots.size()));
    return slots[static_cast<size_t>(index)];
}

int32_t NameOf(const TalentCard& card) {
    return card.TabTalentCard() ? card.TabTalentCard()->Name : -1;
}

} // namespace

// Gives nullptr while there is no main player.
const TalentLogic* TalentLogic::OfPlayer() {
    const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    return player ? player->ObjTalentLogic() : nullptr;
}

void TalentLogic::Init(Obj_Tribe* owner) {
    m_OwnerObj = owner;
}

void TalentLogic::ReadState(StateReader& reader) const {
    reader.Read<TalentState>(*this);
}

void TalentLogic::Tick(uint32_t uDeltaTimeMS) {
    // Use time runs on whether or not a change is pending, so it comes before the early return.
    TickUseTime(uDeltaTimeMS);
    if (m_PrepareChangeTalentSlot == TalentSlot::INVALID)
        return;
    m_ChangeTalentTimer -= static_cast<int32_t>(uDeltaTimeMS);
    if (m_ChangeTalentTimer > 0)
        return;
    // The slot is copied first because CancelChange wipes it.
    const TalentSlot slot = m_PrepareChangeTalentSlot;
    CancelChange();
    EquipTalentCardData(slot);
}

// Reports in steps of 10000 and carries the rest over: 9990 plus 33 makes 10023, so one step is
// reported and 23 stay. Exactly 10000 waits for the next tick. The step goes to the card in hand
// at that moment; with no valid card it is dropped unreported.
void TalentLogic::TickUseTime(uint32_t uDeltaTimeMS) {
    m_CurSubWeaponUseTime += uDeltaTimeMS;
    if (m_CurSubWeaponUseTime <= USE_TIME_REPORT)
        return;
    m_CurSubWeaponUseTime -= USE_TIME_REPORT;
    if (const int32_t cardId = GetCurEquipedTalentCardId(); cardId != -1)
        CCEventDefine::CombatUpdateUseWeaponTime.Dispatch(m_OwnerObj->Guid(), cardId, m_CurEquipedTalentSlot,
                                                          USE_TIME_REPORT);
}

void TalentLogic::CancelChange() {
    // INVALID is the mark by which Tick knows that no change is pending.
    m_PrepareChangeTalentSlot = TalentSlot::INVALID;
    m_ChangeTalentTimer = 0;
}

void TalentLogic::InitUserTalentData(const OrderedMap<int32_t, int32_t>& userTalentDic) {
    m_WeaponTalentDataDic.Clear();
    for (const auto& [cardId, level] : userTalentDic) {
        const TalentCard card = TalentCard::Create(cardId, level);
        const TalentSlot slot = card.GetTalentSlot();
        if (slot == TalentSlot::INVALID)
            continue;
        m_WeaponTalentDataDic.Add(slot, card); // the first card of a slot stays
        // The main weapon starts unlocked. Other slots have their card from the start but stay
        // shut until UnlockSubWeaponTalent opens them.
        m_WeaponTalentLockFlagDic.Add(slot, slot == TalentSlot::TS_MAINWEAPON);
        CCEventDefine::CombatAddTalentCard.Dispatch(m_OwnerObj->Guid(), slot, &card);
    }
    // Must come after the loop, because EquipTalentCardData refuses a slot whose flag is not yet
    // set.
    EquipTalentCardData(TalentSlot::TS_MAINWEAPON);
}

// Changes the weapon at once. A locked or unknown slot is refused silently and the old weapon
// stays in hand.
void TalentLogic::EquipTalentCardData(TalentSlot talentSlot) {
    SkillLogic_Tribe* skills = m_OwnerObj ? m_OwnerObj->ObjSkillLogic() : nullptr;
    if (!skills || !GetTalentUnLockStatus(talentSlot))
        return;
    Obj_Tribe& tribe = *m_OwnerObj;
    const SkillAction* prepared = skills->GetPrepareSkillAction();
    // Has to be found out before the swap: taking the old card off can change the skill id in the
    // slot, and the comparison would no longer match. The direction is copied here for the same
    // reason.
    const bool isAiming =
        prepared && prepared->SkillId() == skills->GetSkillIdByIndex(SkillIndex::SI_MAIN_WEAPON);
    const MyInt3 aimDir = isAiming ? prepared->GetOperateSkillData().SkillDir : MyInt3::zero;

    // The old card goes first. If both cards use the same skill slot, the other order would let
    // UnActive write -1 over the new skill.
    GetCurEquipedTalentCard().UnActive(tribe);
    GetTalentCardBySlot(talentSlot).Active(tribe);
    m_CurEquipedTalentSlot = talentSlot;
    ChangeImpacts(talentSlot);
    // Swapping cards runs impacts and skill code, so validity is checked again before the aim is
    // taken up.
    if (isAiming && IsValid()) { // go on with the new weapon
        tribe.SetIsRefreshIndicatorPos(false);
        tribe.AimSkillTargetStart(SkillIndex::SI_MAIN_WEAPON, aimDir);
    }
}

void TalentLogic::ChangeImpacts(TalentSlot talentSlot) {
    if (ImpactLogic* impacts = m_OwnerObj->ObjImpactLogic())
        impacts->ChangeImpactForTalentSlot(talentSlot);
}

// Asks for a change after a delay. Choosing the weapon in hand calls off a pending change,
// choosing the pending one again leaves its timer running, and another slot starts the timer
// afresh. Whether the slot is unlocked is tested when the time is up.
void TalentLogic::DelayEquipTalentCardData(TalentSlot talentSlot) {
    if (!m_OwnerObj || !m_OwnerObj->IsEnableChangeTalentCard())
        return;
    if (talentSlot == m_CurEquipedTalentSlot) {
        CancelChange();
    } else if (talentSlot != m_PrepareChangeTalentSlot) {
        // Sent when the change is asked for, not when it takes place.
        CCEventDefine::CombatSwitchWeaponType.Dispatch(
            {.Guid = m_OwnerObj->Guid(), .From = m_CurEquipedTalentSlot, .To = talentSlot});
        // Tick counts in milliseconds, hence the factor: a setting of 0.5 gives 500.
        m_ChangeTalentTimer = PortableMath::TruncateToInt(
            static_cast<double>(GlobalConfig::CampsiteChangeSkillTime() * 1000.0f));
        m_PrepareChangeTalentSlot = talentSlot;
    }
}

void TalentLogic::EquipTalentCardDataByWeapon(int32_t weaponTabId) {
    const Tab_ObjTalentCardItemBaseAttr* item =
        TableManager::GetObjTalentCardItemBaseAttrByID(weaponTabId, 0);
    if (!item || !m_OwnerObj)
        return;
    // Item rows count levels from 1 and cards from 0, so level 3 in the table becomes 2.
    const TalentCard card = TalentCard::Create(item->TalentCardId, item->TalentCardLv - 1);
    const TalentSlot slot = card.GetTalentSlot();
    if (slot == TalentSlot::INVALID)
        return;
    // Both answers are needed from before the pickup. Once the card is stored, HasWeapon would
    // find the new one and call it a repeat.
    const bool hadIt = HasWeapon(item->TalentCardId), isInHand = slot == m_CurEquipedTalentSlot;
    // A card in hand has its skill and impact in force, so it needs the full swap; for another
    // slot storing is enough.
    if (isInHand)
        ReplaceCard(slot, card);
    else
        StoreCard(slot, card);
    // A locked slot is opened by the pickup, and UnlockSubWeaponTalent sends its own notices. The
    // branches below are for slots already open.
    if (!GetTalentUnLockStatus(slot)) {
        UnlockSubWeaponTalent(slot);
    } else if (m_OwnerObj->IsMainPlayer() && hadIt) {
        CCEventDefine::UI_MainPlayer_SubWeapon_PickAgain.Enqueue(NameOf(card), isInHand);
    } else if (m_OwnerObj->IsMainPlayer()) {
        CCEventDefine::UI_MainPlayer_SubWeapon_Pick.Enqueue(NameOf(card));
        ShowWeaponChange(slot, false);
    }
}

void TalentLogic::StoreCard(TalentSlot talentSlot, const TalentCard& card) {
    m_WeaponTalentDataDic[talentSlot] = card;
    CCEventDefine::CombatAddTalentCard.Dispatch(m_OwnerObj->Guid(), talentSlot, &card);
}

// UnActive reads the old card from the slot, so it must run before StoreCard overwrites it. The
// new card goes on last, so that its skill is not cleared again.
void TalentLogic::ReplaceCard(TalentSlot talentSlot, const TalentCard& card) {
    GetTalentCardBySlot(talentSlot).UnActive(*m_OwnerObj);
    StoreCard(talentSlot, card);
    card.Active(*m_OwnerObj);
    ChangeImpacts(talentSlot);
}

void TalentLogic::UnlockSubWeaponTalent(TalentSlot talentSlot) {
    // Asked before the flag is set, or this slot would count as one the tribe already had.
    const bool hadSubWeapon = IsHaveUnLockSubWeaponTalent();
    // Must precede the equip below, which refuses locked slots.
    m_WeaponTalentLockFlagDic[talentSlot] = true;
    if (!hadSubWeapon)
        EquipTalentCardData(talentSlot); // the first one is taken into the hand
    if (!m_OwnerObj->IsMainPlayer())
        return;
    CCEventDefine::UI_MainPlayer_SubWeapon_Unlock.Enqueue(NameOf(GetTalentCardBySlot(talentSlot)));
    ShowWeaponChange(talentSlot, hadSubWeapon);
}

void TalentLogic::ShowWeaponChange(TalentSlot talentSlot, bool hadSubWeapon) {
    m_OwnerObj->PlayEffect(GlobalConfig::TribeUpdateEffectId());
    CCEventDefine::UI_BattleEvent_TalentSlotWeaponChange.Enqueue(talentSlot, hadSubWeapon);
    if (!LockstepView::Get().IsOnReplaying()) // who comes back has had it for long
        CCEventDefine::UI_ShowWeaponFlyEffect.Enqueue(GetTalentCardBySlot(talentSlot).TabTalentCardId());
}

void TalentLogic::TryRandomUnlockSubWeaponTalent() {
    const Scratch<std::vector<TalentSlot>> slots;
    for (const auto& [slot, isUnlocked] : m_WeaponTalentLockFlagDic)
        if (!isUnlocked)
            slots->push_back(slot);
    // With no locked slot left the draw gives INVALID and nothing happens.
    if (const TalentSlot slot = DrawSlot(*slots); slot != TalentSlot::INVALID)
        UnlockSubWeaponTalent(slot);
}

void TalentLogic::TryMakeMainWeaponTalentLevelUp(int32_t newTalentLv) {
    // A copy, so the old level is still at hand for the event after the slot has been overwritten.
    const TalentCard card = GetTalentCardBySlot(TalentSlot::TS_MAINWEAPON);
    // Levels go up or stay: an equal or lower one is ignored, as is an empty slot.
    if (!card.IsValid() || card.TalentCardLv() >= newTalentLv)
        return;
    ReplaceCard(TalentSlot::TS_MAINWEAPON, TalentCard::Create(card.TabTalentCardId(), newTalentLv));
    if (!m_OwnerObj->IsMainPlayer())
        return;
    m_OwnerObj->PlayEffect(GlobalConfig::TribeUpdateEffectId());
    // Levels count from 0 inside and from 1 for the player, so a step from 1 to 2 is shown as 2 to
    // 3.
    CCEventDefine::UI_MainPlayer_MainWeapon_LevelUp.Enqueue(
        {.From = card.TalentCardLv() + 1, .To = newTalentLv + 1});
}

// Draws among the sub weapons of the highest RareLv and returns the matching item id. With 1, 3, 3
// and 2 in the order of the loop, the second clears the list, the third joins it and the fourth is
// skipped, so the draw is between two. The method is const and leaves the card where it is.
int32_t TalentLogic::UnEquipRandomTalentCardData() const {
    const Scratch<std::vector<TalentSlot>> slots;
    int32_t best = -1;
    for (TalentSlot slot : {TalentSlot::TS_SUBWEAPON_BLUE, TalentSlot::TS_SUBWEAPON_WHTITE,
                            TalentSlot::TS_SUBWEAPON_RED, TalentSlot::TS_SUBWEAPON_YELLOW}) {
        const Tab_TalentCard* row = GetTalentCardBySlot(slot).TabTalentCard();
        if (!row || (best >= 0 && row->RareLv < best))
            continue;
        if (best >= 0 && row->RareLv > best)
            slots->clear();
        slots->push_back(slot);
        best = row->RareLv;
    }
    const TalentSlot slot = DrawSlot(*slots);
    if (slot == TalentSlot::INVALID) {
        LogUtil::DebugLog("drop random weapon error no slot can drop");
        return -1;
    }
    return GetTalentCardAttrIdByTalentCard(GetTalentCardBySlot(slot));
}

// Searches the item table backwards, from card to item. The 1 is added because item levels start
// at 1; no match gives -1.
int32_t TalentLogic::GetTalentCardAttrIdByTalentCard(const TalentCard& talentCard) {
    if (!talentCard.IsValid())
        return -1;
    for (const auto& [key, rows] : TableManager::GetObjTalentCardItemBaseAttr()) {
        const Tab_ObjTalentCardItemBaseAttr* row = rows[0];
        if (row->TalentCardId == talentCard.TabTalentCardId() &&
            row->TalentCardLv == talentCard.TalentCardLv() + 1)
            return row->Id;
    }
    return -1;
}

// Returns a copy, or an empty card for an empty slot, so callers test the card and not a pointer.
TalentCard TalentLogic::GetTalentCardBySlot(TalentSlot talentSlot) const {
    const TalentCard* card = m_WeaponTalentDataDic.Find(talentSlot);
    return card ? *card : TalentCard();
}

int32_t TalentLogic::GetCurEquipedTalentCardId() const {
    const TalentCard card = GetCurEquipedTalentCard();
    // An empty card has the id 0, which is turned into the -1 that callers test for.
    return card.IsValid() ? card.TabTalentCardId() : -1;
}

// Level 0 is a real level, so -1 is the answer for a card the tribe does not have. Locked slots
// are searched too.
int32_t TalentLogic::GetTalentCardLv(int32_t talentCardId) const {
    for (const auto& [slot, card] : m_WeaponTalentDataDic)
        if (card.TabTalentCardId() == talentCardId)
            return card.TalentCardLv();
    return -1;
}

std::vector<int32_t> TalentLogic::GetUserTalentDataList() const {
    std::vector<int32_t> result;
    for (const auto& [slot, card] : m_WeaponTalentDataDic)
        if (card.TabTalentCard())
            result.push_back(card.TabTalentCard()->Id);
    return result;
}

// A slot without a flag counts as locked.
bool TalentLogic::GetTalentUnLockStatus(TalentSlot talentSlot) const {
    const bool* isUnlocked = m_WeaponTalentLockFlagDic.Find(talentSlot);
    return isUnlocked && *isUnlocked;
}

// A card in a locked slot does not count as owned, so its first pickup is not taken for a repeat.
bool TalentLogic::HasWeapon(int32_t talentCardId) const {
    for (const auto& [slot, card] : m_WeaponTalentDataDic)
        if (card.TabTalentCardId() == talentCardId && GetTalentUnLockStatus(slot))
            return true;
    return false;
}

// The main weapon is left out, as it is unlocked from the start and would make the answer true at
// once.
bool TalentLogic::IsHaveUnLockSubWeaponTalent() const {
    for (const auto& [slot, isUnlocked] : m_WeaponTalentLockFlagDic)
        if (isUnlocked && IsSubWeapon(slot))
            return true;
    return false;
}

bool TalentLogic::HasLockedWeapon() const {
    for (const auto& [slot, isUnlocked] : m_WeaponTalentLockFlagDic)
        if (!isUnlocked)
            return true;
    return false;
}

// Draws from the unlocked sub weapons without comparing level or rarity; INVALID when there are
// none.
TalentSlot TalentLogic::GetRandomBetterSubWeaponSlot() const {
    const Scratch<std::vector<TalentSlot>> slots;
    for (const auto& [slot, isUnlocked] : m_WeaponTalentLockFlagDic)
        if (isUnlocked && IsSubWeapon(slot))
            slots->push_back(slot);
    return DrawSlot(*slots);
}

} // namespace client
