#pragma once

#include "battle/world/scene_objects/delay_time_info.h"
#include "battle/world/scene_objects/obj_openable.h"

namespace client {

struct Tab_ObjTalentCardItemBaseAttr;

struct TalentCardItemState {
    const Tab_ObjTalentCardItemBaseAttr* m_Row = nullptr; // none when the table lacks it
    int32_t m_nStayInPoisonTime = 0;                      // milliseconds, as is the next
    int32_t m_nTickAutoReleaseTime = 0;                   // while nobody opened it
    DelayTimeInfo m_NormalDTI;                            // from landing to lying there
    bool m_bFirstFrame = false;                           // still to come

    STATE_MEMBERS(m_Row, m_nStayInPoisonTime, m_nTickAutoReleaseTime, m_NormalDTI, m_bFirstFrame)
};

// A weapon on the ground. Who opens it carries its talent card from then on.
class Obj_TalentCardItem final : public Pooled<TalentCardItemState, Obj_Openable> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    int32_t TipTextId() const;
    MyFactor TipRange() const;
    int32_t WeaponLv() const;
    int32_t Slot() const; // the card's TalentSlot, or -1

protected:
    void OnRelease() override;
    void OnExitSafeArea() override {}
    void OnStayInPoisonArea(uint32_t uDeltaTimeMS) override;
    void ShowOpenRange() override;
    void OnOpened(Obj_Tribe& tribe) override;

private:
    void Activate();
    void OnStartMoveTrailOver(int32_t nMoveTrailId);
    void TickAutoRelease(uint32_t uDeltaTimeMS);
};

} // namespace client
