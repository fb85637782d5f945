#pragma once

#include "battle/battle_types.h"
#include "battle/state.h"
#include "core/enum_members.h"
#include "core/pooled_obj.h"

namespace client {

struct Tab_CampsiteConfig;
struct Tab_CampsiteResConsume;
enum class CampsiteResBtnType : int32_t;

CLIENT_ENUM(CampsiteStatus, NONE = 0, BEGIN_CAMPSITE = 1, BEGIN_OVER = 2, END_CAMPSITE = 3, END_OVER = 4);

struct CampsiteState {
    Ref<Obj_Tribe> m_OwnerTribeObj;
    const Tab_CampsiteConfig* m_TabCampsiteConfig = nullptr;
    CampsiteStatus m_CurStatus = CampsiteStatus::NONE;
    bool m_IsOnCampsite = false;
    uint32_t m_TotalTime =
        0;               // of a status that ends by itself, else 0; milliseconds, as are all but the last
    uint32_t m_Time = 0; // spent in it
    bool m_IsRecover = false; // the camp stands
    bool m_IsActiveRecover = false;
    uint32_t m_RecoverTime = 0;
    uint32_t m_OffsetTime = 0;
    uint32_t m_IntervalTime = 0;
    MyFactor m_LastTime = MyFactor::zero; // until the next recovery, in seconds

    STATE_MEMBERS(m_OwnerTribeObj, m_TabCampsiteConfig, m_CurStatus, m_IsOnCampsite, m_TotalTime, m_Time,
                  m_IsRecover, m_IsActiveRecover, m_RecoverTime, m_OffsetTime, m_IntervalTime, m_LastTime)
};

struct CampsiteView {
    Ref<ImpactAction> m_Impact; // the recovery that runs
    int32_t m_CurEffectId = -1; // only where the player sees the camp
};

// A tribe's camp: it is built, stands and heals the tribe as long as that has food, and is struck. An impact
// that breaks it stuns the tribe.
class CampsiteLogic final : public Pooled<CampsiteView, Pooled<CampsiteState>> {
public:
    void Init(Obj_Tribe* owner);
    void ReadState(StateReader& reader) const;
    void Tick(uint32_t uDeltaTimeMS);

    bool CanBegin() const;
    void BeginCampsite();
    // False when there is nothing to end, or, with the check, when the camp was only just begun.
    bool EndCampsite(bool bIsCheckBreakTime, bool bIsImpactTrigger);

    bool IsOnCampsite() const { return m_IsOnCampsite; } // from the first work until it is gone
    bool IsIdle() const { return m_CurStatus == CampsiteStatus::BEGIN_OVER; }
    bool IsDestroy() const { return m_CurStatus == CampsiteStatus::END_CAMPSITE; }
    CampsiteStatus GetStatus() const { return m_CurStatus; }
    MyFactor GetLastTime() const { return m_LastTime; }
    float GetRecoverProgress() const;
    void PlayCampsiteEffect(bool isCampsiteRecoverResEnough);

    // What a camp offers to such a tribe, and at which price. None where nothing is for sale.
    static const Tab_CampsiteResConsume* OfferTo(const Obj_Tribe& tribe, CampsiteResBtnType type);

protected:
    void OnRelease() override;

private:
    bool CanEnd(bool isCheckTime) const;
    void StartStatus(CampsiteStatus status, int32_t time);
    void BeginCampsiteOver();
    void EndCampsiteOver();
    void TickRecover(uint32_t uDeltaTimeMS);
    void UpdateLastTime();
    void AddRecoverImpact();
    void RemoveRecoverImpact();
    void AddImpact(int32_t impactId);
    void StopCampsiteEffect();
};

} // namespace client
