#pragma once

#include "battle/world/scene_objects/obj_trigger.h"

#include <string_view>

namespace client {

struct Tab_ObjPedestalBaseAttr;

struct PedestalState {
    const Tab_ObjPedestalBaseAttr* m_Row = nullptr; // none when the table lacks it
    std::vector<int32_t> m_tribeList;               // who stands on it
    int32_t m_nCurCDTime = 0;                       // milliseconds
    int32_t m_nGuardObjId = -1;

    STATE_MEMBERS(m_Row, m_tribeList, m_nCurCDTime, m_nGuardObjId)
};

struct PedestalView {
    int32_t m_nLastCDTime = -1; // when it was last shown, as is the next
    bool m_bLastCanPick = false;
};

// Holds a summoned weapon, which a guard defends, for a tribe that steps on it. Then it cools down.
class Obj_Pedestal final : public Pooled<PedestalView, Pooled<PedestalState, Obj_Trigger>> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    bool IsEmpty() const { return m_nCurCDTime < MaxCDTime(); } // its next unit is on the way
    int32_t GuardObjId() const { return m_nGuardObjId; }        // -1 before there is one
    bool CanPick() const;
    bool CanPickByTribe(int32_t nObjId) const;
    int32_t CreateSummoned(int32_t nObjId); // for that tribe; returns the unit's id, or -1

protected:
    void OnRelease() override;

private:
    int32_t MaxCDTime() const;
    void TickCDTime(uint32_t uDeltaTimeMS);
    void TickShow();
    void SummonGuard();
    std::string_view RandomSumId() const;
};

} // namespace client
