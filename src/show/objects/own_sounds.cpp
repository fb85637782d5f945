#include "show/objects/own_sounds.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/sound_id.h"
#include "config/running_scene.h"
#include "core/clock.h"
#include "event/event_define.h"
#include "event/lockstep_view.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace client {

static bool IsMainPlayer(int32_t objId) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player && player->ObjID() == objId;
}
static bool IsMainPlayer(uint64_t guid) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player && player->Guid() == guid;
}

// Turns that are caught up on pass in silence.
static void Play(int32_t soundId) {
    if (!LockstepView::Get().IsOnReplaying())
        SoundManager::Instance().PlaySoundEffect(soundId);
}

void OwnSounds::Start() {
    m_Listening.To<&OwnSounds::OnDamage>(CCEventDefine::CombatDamage, this);
    m_Listening.To<&OwnSounds::OnNpcHit>(CCEventDefine::CombatCutHp, this);
    m_Listening.To<&OwnSounds::OnMist>(CCEventDefine::CombatOnPoisionDamage, this);
    m_Listening.To<&OwnSounds::OnImmune>(CCEventDefine::ImpactImmune, this);
    m_Listening.To<&OwnSounds::OnHeapOpened>(CCEventDefine::CombatAddPickAirDropCount, this);
    m_Listening.To<&OwnSounds::OnBegin>(CCEventDefine::UI_ActiveMainWeapon, this);
    m_Listening.To<&OwnSounds::OnWeaponLevelUp>(CCEventDefine::UI_MainPlayer_MainWeapon_LevelUp, this);
    m_Listening.To<&OwnSounds::OnMerCountChange>(CCEventDefine::UI_TribeMerCountChange, this);
}

void OwnSounds::OnDamage(const Events::TribeDamage& damage) {
    OnBlow(damage.AttackerObjId);
}
void OwnSounds::OnNpcHit(const Events::NpcDamage& damage) {
    OnBlow(damage.AttackerObjId);
}

void OwnSounds::OnBlow(int32_t attackerId) {
    if (IsMainPlayer(attackerId))
        Play(SoundId::MY_BLOW);
}

void OwnSounds::OnMist(uint64_t guid, int32_t) {
    if (IsMainPlayer(guid))
        Play(SoundId::MIST);
}
void OwnSounds::OnHeapOpened(uint64_t guid) {
    if (IsMainPlayer(guid))
        Play(SoundId::HEAP);
}
void OwnSounds::OnImmune(int32_t objId) {
    if (IsMainPlayer(objId))
        Play(SoundId::SHIELD_HIT);
}

void OwnSounds::OnBegin() {
    Play(SoundId::BATTLE_BEGINS);
}
void OwnSounds::OnWeaponLevelUp(const Events::WeaponLevelUp&) {
    Play(SoundId::STRONGER);
}

void OwnSounds::Update() {
    UpdateSteps();
    UpdateMusic(Clock::DeltaTime());
}

void OwnSounds::UpdateMusic(float seconds) {
    constexpr float INTERVAL = 1;
    constexpr int32_t LAST = 3;
    m_CountTime += seconds;
    if (m_CountTime < INTERVAL || !RunningScene::Current().IsOnBattleScene())
        return;
    m_CountTime = 0;
    const std::vector<PlayerCombatData*>& players =
        CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList();
    const auto left = std::ranges::count(players, false, &PlayerCombatData::IsEliminated);
    if (left <= LAST && players.size() > LAST)
        SoundManager::Instance().ChangeSceneMusic(SoundId::LAST_THREE_MUSIC);
}

void OwnSounds::UpdateSteps() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const bool isMoving = player && player->IsMoving();
    if (std::exchange(m_IsMoving, isMoving) == isMoving)
        return;
    if (isMoving)
        Play(SoundId::STEPS);
    else
        SoundManager::Instance().StopSoundEffect(SoundId::STEPS);
}

void OwnSounds::OnMerCountChange(const Events::MerCountChange& change) {
    if (change.Difference != 0 && IsMainPlayer(change.ObjId))
        Play(change.Difference > 0 ? SoundId::JOINED : SoundId::FALLEN);
}

} // namespace client
