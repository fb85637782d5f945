// What is seen and heard of a tribe. The band looks and moves like its leader.
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/mercenary_walk.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

// Spreads a tribe's look and animation over its band, and decides who notices its camera shakes,
// messages and sounds. Visibility and animation calls go to Obj_Character first and then to the
// mercenaries, while materials and colours go to the mercenaries alone. Shakes are queued for the
// main player only, team messages come from own or friendly tribes, and distance sounds depend on
// how near the main player is.
void Obj_Tribe::SetVisible(bool bVisible) {
    Obj_Character::SetVisible(bVisible);
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        mercenary->SetVisible(bVisible);
    // The ring comes back only when showRingMeshTime is under 1; with time left, even a visible
    // tribe has its ring closed.
    if (bVisible && showRingMeshTime < 1)
        ShowRingMesh();
    else
        CloseRingMesh();
}

void Obj_Tribe::SetInGrassMaterial() {
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        mercenary->SetInGrassMaterial();
}

void Obj_Tribe::SetInvincibleMaterial() {
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        mercenary->SetInvincibleMaterial();
}

void Obj_Tribe::SetNormalMaterial() {
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        mercenary->SetNormalMaterial();
}

void Obj_Tribe::SetMaterialInitColor() {
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        mercenary->SetMaterialInitColor();
}

void Obj_Tribe::SetMaterialColor(float red, float green, float blue) {
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        mercenary->SetMaterialColor(red, green, blue);
}

void Obj_Tribe::SetAnimSpeedWithParam(float speedParam) {
    Obj_Character::SetAnimSpeedWithParam(speedParam);
    for (Obj_Mercenary* mercenary : MercenaryWalk(*this))
        mercenary->SetAnimSpeedWithParam(speedParam);
}

// Each mercenary works out its own speed instead of taking the leader's. UpdateMoveSpeed calls
// this last, once the new move speed is stored.
void Obj_Tribe::CalculateAndSetAnimSpeed() {
    Obj_Character::CalculateAndSetAnimSpeed();
    for (Obj_Mercenary* mercenary : MercenaryWalk(*this))
        mercenary->CalculateAndSetAnimSpeed();
}

void Obj_Tribe::PauseAnim() {
    Obj_Character::PauseAnim();
    for (Obj_Mercenary* mercenary : MercenaryWalk(*this))
        mercenary->PauseAnim();
}

void Obj_Tribe::PlayAnimByResetSpeed() {
    Obj_Character::PlayAnimByResetSpeed();
    for (Obj_Mercenary* mercenary : MercenaryWalk(*this))
        mercenary->PlayAnimByResetSpeed();
}

void Obj_Tribe::TryOpenCameraShake(int32_t shakeId) {
    if (IsMainPlayer())
        QueueShow(Show::OpenCameraShake{shakeId});
}

void Obj_Tribe::TryCloseCameraShake() {
    if (IsMainPlayer())
        QueueShow(Show::CloseCameraShake{});
}

void Obj_Tribe::SendTeamMessage(int32_t nTextId, int32_t nSoundId, int32_t duration) {
    if (!IsOwnOrFriend())
        return;
    CCEventDefine::UI_TeamMessage.Enqueue({.ObjId = m_ObjID, .TextId = nTextId, .Duration = duration});
    // A sound id of -1 sends the text without a sound.
    if (nSoundId != -1)
        PlayCommunicationSound(nSoundId);
}

void Obj_Tribe::PlayDistanceSound(int32_t nSoundId, MyFactor distance) {
    if (nSoundId == -1)
        return;
    const Obj_MainPlayer* listener = ObjManager::Instance().MainPlayer();
    // Own tribes are heard at any distance, the rest up to and including the given one. Without a
    // main player nothing but the own force is heard.
    const bool isHeard =
        m_ForceType == ForceType::OWN ||
        (listener && Utils::GetHorizontalDistance(listener->Position(), m_Position) <= distance);
    if (isHeard)
        PlayCommunicationSound(nSoundId);
}

} // namespace client
