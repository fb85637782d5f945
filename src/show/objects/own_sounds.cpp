#include "show/objects/own_sounds.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "event/event_define.h"
#include "event/lockstep_view.h"
#include "sound/sound_ids.h"
#include "sound/sound_manager.h"

namespace client {

static bool IsMainPlayer(int32_t objId) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player && player->ObjID() == objId;
}

void OwnSounds::Start() {
    CCEventDefine::CombatDamage.Register<&OwnSounds::OnDamage>(this);
    CCEventDefine::CombatCutHp.Register<&OwnSounds::OnNpcHit>(this);
    CCEventDefine::CombatOnPoisionDamage.Register<&OwnSounds::OnMist>(this);
    CCEventDefine::UI_ActiveMainWeapon.Register<&OwnSounds::OnBegin>(this);
    CCEventDefine::UI_MainPlayer_MainWeapon_LevelUp.Register<&OwnSounds::OnWeaponLevelUp>(this);
    CCEventDefine::UI_TribeMerCountChange.Register<&OwnSounds::OnMerCountChange>(this);
}

void OwnSounds::OnDamage(int32_t attackerId, int32_t, int32_t, int32_t, int32_t, int32_t, int32_t, MyFactor,
                         bool, bool, bool, const OrderedMap<int32_t, int32_t>*) {
    OnBlow(attackerId);
}
void OwnSounds::OnNpcHit(int32_t, int32_t, int32_t attackerId, bool) {
    OnBlow(attackerId);
}

void OwnSounds::OnBlow(int32_t attackerId) {
    // Turns that are caught up on pass in silence.
    if (IsMainPlayer(attackerId) && !LockstepView::Get().IsOnReplaying())
        SoundManager::Instance().PlaySoundEffect(SoundId::MY_BLOW);
}

void OwnSounds::OnMist(uint64_t guid, int32_t) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player && player->Guid() == guid && !LockstepView::Get().IsOnReplaying())
        SoundManager::Instance().PlaySoundEffect(SoundId::MIST);
}

void OwnSounds::OnBegin() {
    SoundManager::Instance().PlaySoundEffect(SoundId::BATTLE_BEGINS);
}
void OwnSounds::OnWeaponLevelUp(int32_t, int32_t) {
    SoundManager::Instance().PlaySoundEffect(SoundId::STRONGER);
}

void OwnSounds::Update() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const bool isMoving = player && player->IsMoving();
    if (std::exchange(m_IsMoving, isMoving) == isMoving)
        return;
    if (isMoving)
        SoundManager::Instance().PlaySoundEffect(SoundId::STEPS);
    else
        SoundManager::Instance().StopSoundEffect(SoundId::STEPS);
}

void OwnSounds::OnMerCountChange(int32_t tribeId, int32_t difference) {
    if (difference != 0 && IsMainPlayer(tribeId))
        SoundManager::Instance().PlaySoundEffect(difference > 0 ? SoundId::JOINED : SoundId::FALLEN);
}

} // namespace client
