#pragma once

#include "battle/objects/tribe/talent_card.h"
#include "core/pooled_obj.h"

namespace client {

struct TalentState {
    Ref<Obj_Tribe> m_OwnerObj;
    OrderedMap<TalentSlot, TalentCard> m_WeaponTalentDataDic;
    OrderedMap<TalentSlot, bool> m_WeaponTalentLockFlagDic;     // true for an unlocked slot
    TalentSlot m_PrepareChangeTalentSlot = TalentSlot::INVALID; // of the switch that is under way
    int32_t m_ChangeTalentTimer = 0;                            // milliseconds until then
    TalentSlot m_CurEquipedTalentSlot = TalentSlot::INVALID;
    uint32_t m_CurSubWeaponUseTime = 0; // milliseconds not reported yet

    STATE_MEMBERS(m_OwnerObj, m_WeaponTalentDataDic, m_WeaponTalentLockFlagDic, m_PrepareChangeTalentSlot,
                  m_ChangeTalentTimer, m_CurEquipedTalentSlot, m_CurSubWeaponUseTime)
};

// A tribe's weapons: one card at most in each slot, of which one is in use. Its skill and its impact work. At
// first only the main weapon's slot is unlocked.
class TalentLogic final : public Pooled<TalentState> {
public:
    static const TalentLogic* OfPlayer(); // none before he is there

    void Init(Obj_Tribe* owner);
    void ReadState(StateReader& reader) const;
    void Tick(uint32_t uDeltaTimeMS);

    void InitUserTalentData(const OrderedMap<int32_t, int32_t>& userTalentDic); // levels by card
    void EquipTalentCardData(TalentSlot talentSlot);
    void DelayEquipTalentCardData(TalentSlot talentSlot); // the player's wish; the equipped slot cancels it
    void EquipTalentCardDataByWeapon(int32_t weaponTabId);
    void UnlockSubWeaponTalent(TalentSlot talentSlot);
    void TryRandomUnlockSubWeaponTalent();
    void TryMakeMainWeaponTalentLevelUp(int32_t newTalentLv);
    // The item that a dying tribe drops, one of its rarest sub-weapons, or -1. The tribe keeps the card.
    int32_t UnEquipRandomTalentCardData() const;

    const OrderedMap<TalentSlot, TalentCard>& WeaponTalentDataDic() const { return m_WeaponTalentDataDic; }
    const OrderedMap<TalentSlot, bool>& WeaponTalentLockFlagDic() const { return m_WeaponTalentLockFlagDic; }
    int32_t ChangeTalentTimer() const { return m_ChangeTalentTimer; }
    TalentSlot PrepareChangeTalentSlot() const { return m_PrepareChangeTalentSlot; }
    TalentSlot CurEquipedTalentSlot() const { return m_CurEquipedTalentSlot; }
    TalentCard GetTalentCardBySlot(TalentSlot talentSlot) const;
    TalentCard GetCurEquipedTalentCard() const { return GetTalentCardBySlot(m_CurEquipedTalentSlot); }
    int32_t GetCurEquipedTalentCardId() const; // -1 for none, as in the next
    int32_t GetTalentCardLv(int32_t talentCardId) const;
    std::vector<int32_t> GetUserTalentDataList() const;
    bool GetTalentUnLockStatus(TalentSlot talentSlot) const;
    bool HasWeapon(int32_t talentCardId) const; // one that it can use
    bool IsHaveUnLockSubWeaponTalent() const;
    bool HasLockedWeapon() const;                    // that it carries
    TalentSlot GetRandomBetterSubWeaponSlot() const; // INVALID when none is unlocked
    static int32_t GetTalentCardAttrIdByTalentCard(const TalentCard& talentCard); // its item, or -1

private:
    void StoreCard(TalentSlot talentSlot, const TalentCard& card);
    void ReplaceCard(TalentSlot talentSlot, const TalentCard& card);
    void ChangeImpacts(TalentSlot talentSlot);
    void TickUseTime(uint32_t uDeltaTimeMS);
    void CancelChange();
    void ShowWeaponChange(TalentSlot talentSlot, bool hadSubWeapon);
};

} // namespace client
