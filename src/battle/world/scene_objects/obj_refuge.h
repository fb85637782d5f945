#pragma once

#include "battle/objects/obj.h"

#include <string_view>

namespace client {

struct Tab_ObjRefugeBaseAttr;

struct RefugeState {
    const Tab_ObjRefugeBaseAttr* m_Row = nullptr;    // none when the table lacks it
    OrderedMap<int32_t, int32_t> m_TribeReviveCount; // begun here, by tribe
    OrderedMap<int32_t, uint64_t> m_TribeReviveTime; // tribes being revived, and since when
    std::vector<int32_t> m_MovedPlayerList;          // of these, who lies here already
    int32_t m_nStayInPoisonTime = 0;                 // milliseconds
    bool m_bPoisonRelease = false;
    bool m_bIsReleased = false;

    STATE_MEMBERS(m_Row, m_TribeReviveCount, m_TribeReviveTime, m_MovedPlayerList, m_nStayInPoisonTime,
                  m_bPoisonRelease, m_bIsReleased)
};

// Brings dead tribes back into the battle, each a few times. When the poison takes it, those who were being
// revived are out for good.
class Obj_Refuge final : public Pooled<RefugeState, Obj> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    bool TryReviveTribe(const Obj_Tribe* tribe); // false when it can't
    bool CanReviveTribe(const Obj_Tribe* tribe) const { return GetCanReviveCount(tribe) > 0; }
    int32_t GetAlreadyReviveCount(const Obj_Tribe* tribe) const;
    int32_t GetCanReviveCount(const Obj_Tribe* tribe) const; // that are left
    int32_t MaxReviveCount() const;
    bool IsReleased() const { return m_bIsReleased; }

    float GetProgress(const Obj_Tribe* tribe) const;
    static bool CanShowOpenProgress() { return true; }
    int32_t GetLabelTextId(const Obj_Tribe* tribe, std::string_view& color) const;
    float ProgressHeight() const;
    std::string_view Icon() const;
    MyFactor TipRange() const;
    int32_t TipTextId() const;

protected:
    void OnRelease() override;
    void OnStayInPoisonArea(uint32_t uDeltaTimeMS) override;

private:
    void Revive(Obj_Tribe& tribe);
    static void CheckCloseBattleResultTip(const Obj_Tribe& tribe);

    std::vector<int32_t> m_ReadyToRemove; // of the running tick
};

} // namespace client
