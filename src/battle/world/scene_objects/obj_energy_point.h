#pragma once

#include "battle/objects/obj.h"

#include <string_view>

namespace client {

struct Tab_ObjEnergyPointBaseAttr;

struct EnergyPointState {
    const Tab_ObjEnergyPointBaseAttr* m_Row = nullptr; // none when the table lacks it
    bool m_bIsFirstFrame = false;                      // still to come
    int32_t m_nSummonNPCBaseAttrId = -1;               // the next one's
    int32_t m_nFillTime = 0;                           // milliseconds, as are the next three
    int32_t m_nDelayTime = 0;                          // before the first filling
    int32_t m_nDeltaTime = 0;                          // before a later one
    int32_t m_nCurRunTime = 0;                         // in the sunshine, delay and all
    bool m_bIsActivate = false;                        // full
    int32_t m_nSummonedNpdObjId = -1;
    int32_t m_nDeadCount = 0; // NPCs that have left

    STATE_MEMBERS(m_Row, m_bIsFirstFrame, m_nSummonNPCBaseAttrId, m_nFillTime, m_nDelayTime, m_nDeltaTime,
                  m_nCurRunTime, m_bIsActivate, m_nSummonedNpdObjId, m_nDeadCount)
};

// Fills while the sunshine covers it. When it is full it summons an NPC, and when that has gone it begins
// anew.
class Obj_EnergyPoint final : public Pooled<EnergyPointState, Obj> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    // For the maps.
    std::string_view Icon() const;
    bool IsActivate() const { return m_bIsActivate; }
    float CurFillPercent() const; // from 0 to 1
    bool CanShowProgress() const; // else the point flashes
    bool CanShowProgressInSunshine() const;
    bool CanFlash() const;
    float FlashMinDuration() const; // seconds, as is the next
    float FlashMaxDuration() const;

protected:
    void OnStayInSunshineArea(uint32_t uDeltaTimeMS) override;

private:
    int32_t WaitTime() const { return m_nDelayTime + m_nDeltaTime; }
    int32_t TimeFor(MaxDataType type) const;
    void GenerateData();
    void OnActivate();
    void OnNpcReleased(int32_t nObjId);
    void ResetPoint();
};

} // namespace client
