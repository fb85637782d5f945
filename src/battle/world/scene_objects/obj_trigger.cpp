/*
 * Fills a map object's identity and owner from its init data, splits the area checks between the
 * two per-frame steps, and gives subclasses play and stop helpers that skip an id of -1.
 */
#include "battle/world/scene_objects/obj_trigger.h"

#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"

namespace client {

bool Obj_Trigger::Init(const Obj_Init_Data& initData) {
    Obj::Init(initData);
    m_Guid = initData.Guid;
    m_OwnerTribeGuid = initData.OwnerTribeGuid;
    m_OwnerTribeObjID = initData.OwnerTribeObjID;
    return true;
}

// The safe-area check may release the object, so it runs last, and an override must not count on a
// live object after calling this.
void Obj_Trigger::Tick(uint32_t uDeltaTimeMS) {
    Obj::Tick(uDeltaTimeMS);
    TickSafeArea(uDeltaTimeMS);
}

void Obj_Trigger::LateTick(uint32_t uDeltaTimeMS) {
    TickSunshineArea(uDeltaTimeMS);
}

void Obj_Trigger::ReadState(StateReader& reader) const {
    Obj::ReadState(reader);
    reader.Read<TriggerState>(*this);
}

// Looked up by id on each call; the result is null when the owner is not found.
Obj_Tribe* Obj_Trigger::GetOwnerTribeObj() const {
    return ObjManager::Instance().Find<Obj_Tribe>(m_OwnerTribeObjID);
}

void Obj_Trigger::PlayAnimationIfAny(int32_t animationId) {
    if (animationId != -1)
        PlayAnimation(animationId);
}

void Obj_Trigger::PlaySoundIfAny(int32_t soundId) {
    if (soundId != -1)
        PlaySound(soundId, true);
}

void Obj_Trigger::PlayEffectIfAny(int32_t effectId) {
    if (effectId != -1)
        PlayEffect(effectId);
}

void Obj_Trigger::StopEffectIfAny(int32_t effectId) {
    if (effectId != -1)
        StopEffect(effectId, true);
}

} // namespace client
