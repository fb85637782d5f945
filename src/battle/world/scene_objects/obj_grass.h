#pragma once

#include "battle/world/scene_objects/obj_trigger.h"

namespace client {

struct GrassState {
    int32_t m_MaxExistTime = -1; // milliseconds, as is the next; -1 for ever
    uint32_t m_CurExistTime = 0;

    STATE_MEMBERS(m_MaxExistTime, m_CurExistTime)
};

// Grass that a skill lets grow, for tribes to hide in.
class Obj_Grass final : public Pooled<GrassState, Obj_Trigger> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    int32_t GetGrassCollisionId() const { return m_ObjID + 10000; } // beside the ids of the map's own grass

protected:
    void OnRelease() override;
};

} // namespace client
