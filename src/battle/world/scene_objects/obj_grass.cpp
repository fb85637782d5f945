/*
 * A trigger that sets up its collision logic in Init, gives it back on release, and releases
 * itself when its time is up.
 */
#include "battle/world/scene_objects/obj_grass.h"

#include "config/tables/tab_obj_grass_base_attr.h"
#include "config/tables/table_manager.h"

namespace client {

bool Obj_Grass::Init(const Obj_Init_Data& initData) {
    Obj_Trigger::Init(initData);
    if (const Tab_ObjGrassBaseAttr* row = TableManager::GetObjGrassBaseAttrByID(m_BaseAttrID, 0))
        m_MaxExistTime = row->MaxExistTime;
    InitCollisionLogic();
    return true;
}

void Obj_Grass::OnRelease() {
    ReleaseCollisionLogic();
    Pooled::OnRelease();
}

void Obj_Grass::ReadState(StateReader& reader) const {
    Obj_Trigger::ReadState(reader);
    reader.Read<GrassState>(*this);
}

void Obj_Grass::Tick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::Tick(uDeltaTimeMS);
    // -1 means no time limit.
    if (!IsValid() || m_MaxExistTime == -1)
        return;
    m_CurExistTime += uDeltaTimeMS;
    // Compared in 64 bits, so that a negative limit isn't turned into a huge unsigned one.
    if (int64_t{m_CurExistTime} >= m_MaxExistTime)
        Release();
}

} // namespace client
