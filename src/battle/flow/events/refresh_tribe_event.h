#pragma once

#include "battle/flow/events/combat_event.h"

namespace client {

struct TribeChooseData;

struct RefreshTribeState {
    int32_t m_nChooseIndex = -1;  // of the player in the roster
    int32_t m_nBornImpactId = -1; // at each birth

    STATE_MEMBERS(m_nChooseIndex, m_nBornImpactId)
};

// Brings a player's tribe into the battle, and back when its time in death is over.
class RefreshTribeEvent final : public Pooled<RefreshTribeState, CombatEvent> {
public:
    void Init(const CombatEventInitData& initData) override;
    void OnEventTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;
    void OnEventReActivate(MyFactor posX, MyFactor posZ, bool isResetMerMaxCount); // at that place

protected:
    void OnEventActivate() override;

private:
    const TribeChooseData& TChooseData() const;
    void CreateTribe();
    void GiveOwnImpact(Obj_Tribe& tribe) const; // in each life, also in one that a refuge gave
    void ReviveTribe(MyFactor posX, MyFactor posZ, bool isReset, int32_t maxMerCount);
};

} // namespace client
