#pragma once

#include "battle/objects/tribe/attr_data.h"

#include <span>

namespace client {

// What changed a tribe's hit points, as far as it decides which mercenaries go, and how.
struct HpChange {
    int32_t ShieldDamage = 0;
    bool IsByOtherPlayer = false;       // an attack
    std::span<const int32_t> MerList{}; // those that were hit go first, the last one before the others
    bool IsByEnchanted = false;         // they go over to the killer's tribe
    int32_t KillerTribeObjId = -1;
    bool IsLeave = false; // they stay where they are, and may return
};

// A tribe's attributes and what follows from them. The hit points of the whole band are one number; the
// number of mercenaries is what these hit points make at HPMAX each, rounded up, and the band is changed to
// fit.
class AttrLogic final : public AttrData {
public:
    using AttrData::AttrData;
    void RestartClock() { m_AttrTimeAccumulator = 0; }
    void Tick(uint32_t uDeltaTimeMS);

    int32_t CurHp() const { return GetTotal(AttrType::HP); }
    int32_t TotalHpMaxCount() const { return GetAttrValue(AttrType::HP).Max(); }
    int32_t MerCount() const { return GetTotal(AttrType::MERCOUNT); }
    int32_t TotalMerMaxCount() const { return GetAttrValue(AttrType::MERCOUNT).Max(); }
    int32_t MerHp() const { return GetTotal(AttrType::HPMAX); }
    int32_t MerStrength() const { return GetTotal(AttrType::STRENGTHMAX); }
    int32_t MeatLimit() const { return GetTotal(AttrType::MEATLIMIT); } // 0 and below for none
    void SetMeatLimit(int32_t limit);
    bool IsFullBlood() const;
    MyFactor CurHpPercent() const; // from 0 to 1, as is the next
    MyFactor CurShieldPercent() const;

    // Nothing for a dead tribe. It may die of this.
    void UpdateHp(int32_t hp, const HpChange& change = {});
    void AddHp(int32_t hp, std::span<const int32_t> merList = {});
    // The hit points of so many mercenaries; what there is no room for becomes shield.
    void AddMerHPOnly(int32_t count, bool bIsAddTeam);
    void UpdatePermanentShield(int32_t changeShield);

    // After the band's capacity changed by `count`, or the level's values did. The hit points follow by
    // `merCount` mercenaries, or by `count` when that is -1.
    void UpdateSpecialAttr(int32_t count, int32_t merCount);
    // Asked when the last mercenary is gone: uses up a buff that gives the tribe new hit points, if it has
    // one.
    bool IsBuffRestore();
    void TickForAttrAction(); // a second's regeneration

    void ReadState(StateReader& reader) const;

private:
    void UpdateHp(int32_t hp, const HpChange& change, bool isAddTeam);
    void UpdateMerCount(const HpChange& change, bool isAddTeam);
    int32_t HpMerCount() const;
    bool IsInvincible() const;
    void OnAttacked(const HpChange& change);

    uint32_t m_AttrTimeAccumulator = 0;
};

} // namespace client
