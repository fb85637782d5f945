#pragma once

#include "battle/objects/obj.h"

namespace client {

struct TriggerState {
    uint64_t m_Guid = 0;
    uint64_t m_OwnerTribeGuid = 0;
    int32_t m_OwnerTribeObjID = -1;

    STATE_MEMBERS(m_Guid, m_OwnerTribeGuid, m_OwnerTribeObjID)
};

// Base of what stands on the map for tribes to use. By itself it vanishes when the safe area leaves it.
class Obj_Trigger : public Pooled<TriggerState, Obj> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;     // may release the object
    void LateTick(uint32_t uDeltaTimeMS) override; // as may this
    void ReadState(StateReader& reader) const override;

    uint64_t Guid() const { return m_Guid; }
    uint64_t OwnerTribeGuid() const { return m_OwnerTribeGuid; }
    int32_t OwnerTribeObjID() const { return m_OwnerTribeObjID; }
    Obj_Tribe* GetOwnerTribeObj() const;

protected:
    void OnExitSafeArea() override { Release(); }

    // Nothing for -1, which tables use for none.
    void PlayAnimationIfAny(int32_t animationId);
    void PlaySoundIfAny(int32_t soundId);
    void PlayEffectIfAny(int32_t effectId);
    void StopEffectIfAny(int32_t effectId);
};

} // namespace client
