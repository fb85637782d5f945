// What the battle's events count.
#include "battle/books/combat_data_container.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "event/event_define.h"

namespace client {

using Data = PlayerCombatData;

// Count points to a member of the record, so this one body serves many counters and each
// instantiation can be bound as an event handler of its own. The record is looked up by guid on
// each call, and a guid without one is passed over silently.
template <auto Count>
void CombatDataContainer::Add(uint64_t guid, int32_t number) {
    if (Data* player = GetTribeCombatData(guid))
        player->*Count += number;
}

// Fixes the number at 1, which leaves a signature of the guid alone, so that it can be bound
// directly to events that count single occurrences.
template <auto Count>
void CombatDataContainer::AddOne(uint64_t guid) {
    Add<Count>(guid, 1);
}

// Dic picks one of the record's keyed counters, and the caller decides what the key is: an impact
// for heals and buff times, a talent card for weapon times, a buff for damage.
template <auto Dic>
void CombatDataContainer::AddTo(uint64_t guid, int32_t key, int32_t number) {
    if (Data* player = GetTribeCombatData(guid))
        (player->*Dic)[key] += number;
}

// Counts only while the tribe still carries the card, which is looked for in the slots it holds
// now. A card it has since dropped or swapped adds nothing.
template <auto Dic>
void CombatDataContainer::AddToCard(uint64_t guid, int32_t talentCardId, int32_t number) {
    Data* player = GetTribeCombatData(guid);
    const TalentLogic* talents = player ? player->FindTalents() : nullptr;
    // Covers both a guid without a record and a tribe whose talents can't be found.
    if (!talents)
        return;
    // The loop doesn't stop at the first match, so the number is added for each slot that holds
    // the card. The key is the Id of the card's table row, hence the test that there is such a
    // row.
    for (const auto& [slot, card] : talents->WeaponTalentDataDic())
        if (card.IsValid() && card.TabTalentCardId() == talentCardId && card.TabTalentCard())
            (player->*Dic)[card.TabTalentCard()->Id] += number;
}

void CombatDataContainer::AddUsedWeaponData(uint64_t guid, int32_t talentCardId) {
    AddToCard<&Data::UsedWeaponDataDict>(guid, talentCardId, 1);
}

// Both branches write to the sender's record, and the healed tribe's own is left alone. If A heals
// B for 50, A's OtherDic gains 50 under the key. If A heals himself, his SelfDic does.
template <auto SelfDic, auto OtherDic>
void CombatDataContainer::AddHeal(uint64_t senderGuid, uint64_t healGuid, int32_t key, int32_t number) {
    if (senderGuid == healGuid)
        AddTo<SelfDic>(senderGuid, key, number);
    else
        AddTo<OtherDic>(senderGuid, key, number);
}

// The event brings the number before the impact, while AddHeal wants the key first, so the two are
// swapped here. Both are int32_t, and the compiler would not notice a mix-up.
void CombatDataContainer::OnHeal(uint64_t senderGuid, uint64_t healGuid, int32_t number, int32_t impactId) {
    AddHeal<&Data::HealCount, &Data::HealOtherCount>(senderGuid, healGuid, impactId, number);
}

// The shield stops at zero: with 30 left, a break of 50 leaves 0 and not -20.
void CombatDataContainer::OnBreakShield(uint64_t guid, int32_t number) {
    if (Data* player = GetTribeCombatData(guid))
        player->ShieldCount = std::max(0, player->ShieldCount - number);
}

// An item without a row in the table is ignored altogether, coins included. coinNum is set as the
// player's new number of coins, while number is a change to what he holds of the item.
void CombatDataContainer::OnAddSceneItem(uint64_t guid, int32_t itemId, int32_t number, ChangeSceneItemSource,
                                         int32_t coinNum) {
    Data* player = GetTribeCombatData(guid);
    if (!player || !TableManager::GetObjSceneItemBaseAttrByID(itemId, 0))
        return;
    player->SetCoinNum(coinNum);
    player->AddSceneItemNum(itemId, number);
}

// Unlike the adding, this doesn't ask the table about the item, so the coins are updated for
// whatever id comes.
void CombatDataContainer::OnSubSceneItem(uint64_t guid, int32_t itemId, int32_t number, ChangeSceneItemSource,
                                         int32_t coinNum) {
    if (Data* player = GetTribeCombatData(guid)) {
        player->SetCoinNum(coinNum);
        player->SubSceneItemNum(itemId, number);
    }
}

// The card is dereferenced unchecked, so whoever raises the event must pass a real one. It takes
// the place of what the record had for that slot, while the count of picked weapons goes on
// rising.
void CombatDataContainer::OnAddTalentCard(uint64_t guid, TalentSlot slot, const TalentCard* card) {
    if (Data* player = GetTribeCombatData(guid)) {
        ++player->PickWeaponCount;
        player->TalentCardDict[slot] = *card;
    }
}

// The event brings only the guid, and the number is read from the live tribe. Only the peak is
// kept: after 12, a reading of 9 changes nothing.
void CombatDataContainer::OnChangeMaxMerNum(uint64_t guid) {
    Data* player = GetTribeCombatData(guid);
    if (const Obj_Tribe* tribe = player ? player->FindTribe() : nullptr)
        player->MaxMerNum = std::max(player->MaxMerNum, tribe->GetMaxMercenryCount());
}

void CombatDataContainer::OnHitDownDistance(uint64_t guid, int32_t distance) {
    if (Data* player = GetTribeCombatData(guid))
        player->MaxHitDownDistance = std::max(player->MaxHitDownDistance, distance);
}

void CombatDataContainer::OnMoveDistance(uint64_t guid, MyFactor distance) {
    if (Data* player = GetTribeCombatData(guid))
        player->TotalMoveDistance += distance;
}

// The sign of the change is dropped, so -3 and 3 both add 3 to the losses.
void CombatDataContainer::OnLostMer(uint64_t guid, int32_t change) {
    Add<&Data::TotalLostMerNum>(guid, std::abs(change));
}

// The switch is counted against the card being left, read from its slot at this moment. The event
// must therefore come while that slot still holds the card.
void CombatDataContainer::OnSwitchWeapon(uint64_t guid, TalentSlot from, TalentSlot /*to*/) {
    Data* player = GetTribeCombatData(guid);
    if (const TalentLogic* talents = player ? player->FindTalents() : nullptr)
        ++player->ChangeWeaponCount[talents->GetTalentCardBySlot(from).TabTalentCardId()];
}

// Goes by the card's id alone, without AddToCard's test, so time is still booked for a card the
// tribe no longer has.
void CombatDataContainer::OnUseWeaponTime(uint64_t guid, int32_t talentCardId, TalentSlot, uint32_t time) {
    AddTo<&Data::UseWeaponTime>(guid, talentCardId, static_cast<int32_t>(time));
}

// The colour is left out of the key, so times of one impact in different colours add up together.
void CombatDataContainer::OnUseBuffTime(uint64_t guid, int32_t impactId, int32_t /*color*/, uint32_t time) {
    AddTo<&Data::UseBuffTime>(guid, impactId, static_cast<int32_t>(time));
}

// Only monsters killed by a tribe count. The key pairs the card the killer has equipped now with
// the base id of the npc, so kills of one kind of monster are kept apart by weapon.
void CombatDataContainer::OnNpcDie(int32_t npcBaseId, int32_t /*npcNameId*/, int32_t killerObjId) {
    const Obj_Tribe* killer = ObjManager::Instance().Find<Obj_Tribe>(killerObjId);
    const Tab_ObjNpcBaseAttr* row = TableManager::GetObjNpcBaseAttrByID(npcBaseId, 0);
    Data* player = killer ? GetTribeCombatData(killer->Guid()) : nullptr;
    // A player is found only through a killer, so testing player first makes it sound to use
    // killer further on.
    if (player && row && row->NpcType == static_cast<int32_t>(NpcType::MONSTER) && killer->ObjTalentLogic())
        ++player->KillNpcCount[{killer->ObjTalentLogic()->GetCurEquipedTalentCardId(), npcBaseId}];
}

// The tribe whose grave it was gets SaveSelfCount and the reviver SaveOtherCount. If both guids
// are the same, both counts of that one record rise.
void CombatDataContainer::OnRevive(uint64_t reviverGuid, uint64_t graveGuid) {
    AddOne<&Data::SaveSelfCount>(graveGuid);
    AddOne<&Data::SaveOtherCount>(reviverGuid);
}

void CombatDataContainer::TryAddEliminateTribeNum(uint64_t lGuid, int32_t nNum) {
    Add<&Data::EliminateTribeNum>(lGuid, nNum);
}

void CombatDataContainer::AddEliminateTribeTimeList(uint64_t lGuid, uint32_t time) {
    if (Data* player = GetTribeCombatData(lGuid))
        player->EliminateTribeTimeList.push_back(time);
}

// Sorts the damage by who dealt it and who took it. An npc hitting a tribe touches only the
// victim's total, a tribe hitting an npc goes by weapon and npc, and a tribe hitting a tribe goes
// by the weapons of both.
void CombatDataContainer::OnDamage(int32_t attackerId, int32_t defenderId, int32_t damageCount) {
    const Obj_Character* attacker = ObjManager::Instance().Find<Obj_Character>(attackerId);
    const Obj_Character* defender = ObjManager::Instance().Find<Obj_Character>(defenderId);
    const auto* tribe = ObjCast<Obj_Tribe>(attacker);
    const auto* victim = ObjCast<Obj_Tribe>(defender);
    if (victim && ObjCast<Obj_Npc>(attacker))
        Add<&Data::ReceiveDamage>(victim->Guid(), damageCount);
    if (!tribe || !tribe->ObjTalentLogic())
        return;
    Data* player = GetTribeCombatData(tribe->Guid());
    const int32_t cardId = tribe->ObjTalentLogic()->GetCurEquipedTalentCardId();
    // The second half of the key is the npc's NameId, whereas KillNpcCount uses the base id, so
    // the two dictionaries can't be matched key by key.
    if (const auto* npc = ObjCast<Obj_Npc>(defender); npc && player)
        player->WeaponNpcDamageData[{cardId, npc->NameId()}] += damageCount;
    if (!victim)
        return;
    // An attacker without a record is no reason to return, as the victim's books below must still
    // be kept. In the key the attacker's card comes first, and -1 stands for a victim without
    // talents: 40 damage with card 3 adds 40 under {3, -1}.
    if (player) {
        const int32_t victimCardId =
            victim->ObjTalentLogic() ? victim->ObjTalentLogic()->GetCurEquipedTalentCardId() : -1;
        player->WeaponDamageData[{cardId, victimCardId}] += damageCount;
    }
    if (ImpactLogic* impacts = tribe->ObjImpactLogic())
        for (int32_t buffId : impacts->GetAltarBuffs()) {
            AddTo<&Data::BuffDealDamageData>(tribe->Guid(), buffId, damageCount);
            Add<&Data::ApplyDamage>(tribe->Guid(), damageCount);
        }
    if (ImpactLogic* impacts = victim->ObjImpactLogic())
        for (int32_t buffId : impacts->GetAltarBuffs()) {
            AddTo<&Data::BuffReciveDamageData>(victim->Guid(), buffId, damageCount);
            Add<&Data::ReceiveDamage>(victim->Guid(), damageCount);
        }
}

// Binds each event to the member that books it. An event's arguments must come in the order of the
// handler's parameters. The listening is given this, so the container has to stay where it is
// until RemoveEvents. OnDamage and the eliminations are not bound here and have to be called
// directly.
void CombatDataContainer::RegisterEvents() {
    using C = CombatDataContainer;
    using E = CCEventDefine;
    m_Listening.To<&C::TryAddDieTimes>(E::CombatAddDieTimes, this);
    m_Listening.To<&C::Add<&Data::EliminateMerNum>>(E::CombatAddEliminateMerNum, this);
    m_Listening.To<&C::OnHeal>(E::CombatAddHealSelfCount, this);
    // Bound to AddHeal without a go-between like OnHeal, so this event has to bring the key before
    // the number.
    m_Listening.To<&C::AddHeal<&Data::SkillSelfHealCount, &Data::SkillHealOtherCount>>(
        E::CombatAddSkillHealSelfCount, this);
    m_Listening.To<&C::OnBreakShield>(E::CombatBreakShield, this);
    m_Listening.To<&C::Add<&Data::OccupyTime>>(E::CombatAddOccupyTime, this);
    m_Listening.To<&C::Add<&Data::SupplementNum>>(E::CombatAddSupplementNum, this);
    m_Listening.To<&C::Add<&Data::GetPropsNum>>(E::CombatAddGetPropsNum, this);
    m_Listening.To<&C::OnAddSceneItem>(E::CombatAddSceneItem, this);
    m_Listening.To<&C::OnSubSceneItem>(E::CombatSubSceneItem, this);
    m_Listening.To<&C::AddUsedWeaponData>(E::CombatAddUsedWeaponData, this);
    // These three, like the used weapons, go through AddToCard and are dropped once the card is
    // gone. The ones bound to AddTo below take any key.
    m_Listening.To<&C::AddToCard<&Data::HitNumOfTalentCard>>(E::CombatAddHitNumOfTalentCard, this);
    m_Listening.To<&C::AddToCard<&Data::BlueWeaponDefendDict>>(E::CombatAddBlueWeaponDefendCount, this);
    m_Listening.To<&C::AddToCard<&Data::YellowWeaponEffectDict>>(E::CombatAddYellowWeaponEffectCount, this);
    m_Listening.To<&C::AddTo<&Data::GameblerPointHitDict>>(E::CombatAddGameblerPointHitCount, this);
    m_Listening.To<&C::AddTo<&Data::GotResDataDict>>(E::CombatAddGotResData, this);
    m_Listening.To<&C::AddOne<&Data::DodgeCount>>(E::CombatAddDodgeCount, this);
    m_Listening.To<&C::OnAddTalentCard>(E::CombatAddTalentCard, this);
    m_Listening.To<&C::Add<&Data::TotalStandTime>>(E::CombatAddTotalStandTime, this);
    m_Listening.To<&C::AddOne<&Data::AltarCount>>(E::CombatAddAltarCount, this);
    m_Listening.To<&C::Add<&Data::AltarCutRedMer>>(E::CombatAddAltarCutRedMer, this);
    m_Listening.To<&C::Add<&Data::AltarCutYellowMer>>(E::CombatAddAltarCutYellowMer, this);
    m_Listening.To<&C::AddTo<&Data::AltarCutResDic>>(E::CombatAddAltarCutResData, this);
    m_Listening.To<&C::AddOne<&Data::PickAirDropCount>>(E::CombatAddPickAirDropCount, this);
    m_Listening.To<&C::AddOne<&Data::PickGraveCount>>(E::CombatAddPickGraveCount, this);
    m_Listening.To<&C::AddTo<&Data::SocialSkillCountDict>>(E::CombatAddSocialSkillCount, this);
    m_Listening.To<&C::AddOne<&Data::TauntCount>>(E::CombatAddTauntSkillCount, this);
    m_Listening.To<&C::Add<&Data::EnchantMember>>(E::CombatAddEnchantMember, this);
    m_Listening.To<&C::Add<&Data::PlunderGainCount>>(E::CombatAddPlunderGainCount, this);
    m_Listening.To<&C::OnChangeMaxMerNum>(E::CombatTryChangeMaxMerNum, this);
    m_Listening.To<&C::OnHitDownDistance>(E::CombatTryChangeMaxHitDownDistance, this);
    m_Listening.To<&C::OnMoveDistance>(E::CombatAddTotalMoveDistance, this);
    m_Listening.To<&C::OnLostMer>(E::CombatAddTotalLostMerNum, this);
    m_Listening.To<&C::OnSwitchWeapon>(E::CombatSwitchWeaponType, this);
    m_Listening.To<&C::OnUseWeaponTime>(E::CombatUpdateUseWeaponTime, this);
    m_Listening.To<&C::OnUseBuffTime>(E::CombatUpdateBuffRemainTime, this);
    m_Listening.To<&C::OnNpcDie>(E::CombatOnNpcDie, this);
    m_Listening.To<&C::OnRevive>(E::CombatOnRevive, this);
    m_Listening.To<&C::AddOne<&Data::CampsiteCount>>(E::CombatOnCampsite, this);
    m_Listening.To<&C::Add<&Data::PoisionDamage>>(E::CombatOnPoisionDamage, this);
    m_Listening.To<&C::Add<&Data::PoisionTime>>(E::CombatOnUpdatePoisionTime, this);
}

} // namespace client
