/*
 * Turns battle events and the main player's state into the sounds that he hears. Start subscribes
 * the handlers; those whose event can concern others compare its object id or guid with the
 * player's. Update has to run each frame for what is polled instead: steps, entering the mist and
 * the music for the last three. Flags hold the state seen last, so that these sounds come with a
 * change and not in every frame.
 */
#include "show/objects/own_sounds.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/sound_id.h"
#include "config/rows/tip_id.h"
#include "config/running_scene.h"
#include "core/clock.h"
#include "event/event_define.h"
#include "event/lockstep_view.h"
#include "show/objects/trans_component.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace client {

// Object ids are int32_t and guids uint64_t, and the argument's type alone picks the overload.
// Both say no while there is no main player.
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
    m_Listening.To<&OwnSounds::OnAltarOpened>(CCEventDefine::CombatAddAltarCount, this);
    m_Listening.To<&OwnSounds::OnRevive>(CCEventDefine::CombatOnRevive, this);
    m_Listening.To<&OwnSounds::OnWarm>(CCEventDefine::UI_UpdateGhostRevivePercent, this);
    m_Listening.To<&OwnSounds::OnCount>(CCEventDefine::ShowCombatOpenTip, this);
    m_Listening.To<&OwnSounds::OnBegin>(CCEventDefine::UI_ActiveMainWeapon, this);
    m_Listening.To<&OwnSounds::OnNotice>(CCEventDefine::ShowBattleNoticeTip, this);
    m_Listening.To<&OwnSounds::OnTribeDie>(CCEventDefine::CombatTribeDie, this);
    m_Listening.To<&OwnSounds::OnCampMade>(CCEventDefine::UI_BattleEvent_StartBuildingCampsite, this);
    m_Listening.To<&OwnSounds::OnCampBroken>(CCEventDefine::UI_BattleEvent_DestroyCapsite, this);
    m_Listening.To<&OwnSounds::OnWeaponLevelUp>(CCEventDefine::UI_MainPlayer_MainWeapon_LevelUp, this);
    m_Listening.To<&OwnSounds::OnMerCountChange>(CCEventDefine::UI_TribeMerCountChange, this);
}

void OwnSounds::OnDamage(const Events::TribeDamage& damage) {
    OnBlow(damage.AttackerObjId);
    // Attacker -1 stands for none, and such damage doesn't play HURT. The two checks are
    // independent: if the player's id is 7, a hit by 7 on 12 plays MY_BLOW alone, one by 12 on 7
    // HURT alone.
    if (IsMainPlayer(damage.ObjId) && damage.AttackerObjId != -1)
        Play(SoundId::HURT);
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
void OwnSounds::OnAltarOpened(uint64_t guid) {
    if (IsMainPlayer(guid))
        Play(SoundId::ALTAR);
}
// The helper hears it, not the one who is brought back.
void OwnSounds::OnRevive(const Events::Help& help) {
    if (IsMainPlayer(help.HelperGuid))
        Play(SoundId::REBORN);
}
void OwnSounds::OnWarm(float percent) {
    if (std::exchange(m_IsWarm, percent >= 1) != m_IsWarm && m_IsWarm)
        Play(SoundId::WARM);
}

// Who strikes hears it, too.
void OwnSounds::OnImmune(int32_t objId) {
    // For another's shield the sound comes from that object, if it is still in the scene.
    if (IsMainPlayer(objId))
        Play(SoundId::SHIELD_HIT);
    else if (Obj* shielded = ObjManager::Instance().FindObjInScene(objId))
        shielded->PlaySound(SoundId::SHIELD_HIT, true);
}

void OwnSounds::OnCount(const Events::CombatOpen& count) {
    if (count.CloseTime <= 0) // else it is over
        Play(SoundId::COUNT);
}
void OwnSounds::OnBegin() {
    Play(SoundId::BATTLE_BEGINS);
}
void OwnSounds::OnWeaponLevelUp(const Events::WeaponLevelUp&) {
    Play(SoundId::STRONGER);
}

void OwnSounds::OnNotice(int32_t messageId, const ValueList&) {
    static constexpr std::pair<int32_t, int32_t> SOUNDS[] = {{TipId::MIST_RISES, SoundId::MIST_RISES},
                                                             {TipId::MIST_CLOSES_IN, SoundId::MIST_CLOSES_IN},
                                                             {TipId::SUN_BREAKS, SoundId::SUN_BREAKS},
                                                             {TipId::NEW_WAVE, SoundId::NEW_WAVE},
                                                             {TipId::LAST_MINUTE, SoundId::LAST_MINUTE},
                                                             {TipId::WEARS_ON, SoundId::WEARS_ON},
                                                             {TipId::MAMMOTH_WAKES, SoundId::MAMMOTH_THREAT},
                                                             {TipId::GATES_CREAK, SoundId::GATES_CREAK},
                                                             {TipId::ELK_COMES, SoundId::ELK_COMES},
                                                             {TipId::GIANTS_LEAD, SoundId::GIANT_THREAT},
                                                             {TipId::TOTEMS_WAIT, SoundId::TOTEMS_WAIT},
                                                             {TipId::GATES_FALL, SoundId::GATES_FALL},
                                                             {TipId::WORN_OUT, SoundId::WORN_OUT},
                                                             {TipId::FEW_LEFT, SoundId::LAST_MINUTE}};
    // Goes through the whole table; a tip that isn't listed stays silent. FEW_LEFT shares its
    // sound with LAST_MINUTE.
    for (const auto& [tip, sound] : SOUNDS) {
        if (tip == messageId)
            Play(sound);
    }
}

// Whom the player has beaten he hears wherever that was, and his team's; others only when they are near.
// Ghosts that go for good were beaten before.
void OwnSounds::OnTribeDie(int32_t objId, bool isForceEliminate) {
    Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(objId);
    if (!tribe || isForceEliminate)
        return;
    // The first case that fits wins, so the order matters: a mate's fall is MATE_FALLS whoever
    // beat him, and the killer is asked for only when the tribe is neither the player's nor a
    // friend's.
    if (IsMainPlayer(objId))
        Play(SoundId::BAND_FALLS);
    else if (tribe->GetForceType() == ForceType::FRIEND)
        Play(SoundId::MATE_FALLS);
    else if (IsMainPlayer(tribe->KillerObjId()))
        Play(SoundId::TRIBE_BEATEN);
    else
        tribe->PlaySound(SoundId::TRIBE_BEATEN, true);
}

// Gets just a time and can't tell whose camp it is, so the event must be raised for the player's
// own alone; the same holds for OnCampBroken.
void OwnSounds::OnCampMade(int32_t) {
    Play(SoundId::CAMP_MADE);
}
void OwnSounds::OnCampBroken(int32_t) {
    Play(SoundId::CAMP_BROKEN);
}

void OwnSounds::Update() {
    UpdateSteps();
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // A dead player counts as out of the mist. If he comes back to life while still in it, the
    // flag goes from false to true again and the sound is repeated.
    const bool isInMist = player && !player->IsDie() && player->IsInPoison();
    // The new state is stored in every frame, also while Play is silent, so nothing is made up for
    // after a replay.
    if (std::exchange(m_IsInMist, isInMist) != isInMist && isInMist)
        Play(SoundId::INTO_MIST);
    UpdateMusic(Clock::DeltaTime());
}

void OwnSounds::UpdateMusic(float seconds) {
    constexpr float INTERVAL = 1;
    constexpr int32_t LAST = 3;
    // With frames of 0.4 seconds the time goes 0.4, 0.8, 1.2, and the third frame counts. Outside
    // a battle scene it isn't set back, so the first frame in battle may count at once.
    m_CountTime += seconds;
    if (m_CountTime < INTERVAL || !RunningScene::Current().IsOnBattleScene())
        return;
    m_CountTime = 0;
    const std::vector<PlayerCombatData*>& players =
        CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList();
    const auto left = std::ranges::count(players, false, &PlayerCombatData::IsEliminated);
    // The list must hold more than three players: with 3 left of 10 the music changes, with 3 in
    // all it doesn't. It is asked for anew at each count while this holds.
    if (left <= LAST && players.size() > LAST)
        SoundManager::Instance().ChangeSceneMusic(SoundId::LAST_THREE_MUSIC);
}

void OwnSounds::UpdateSteps() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const bool isMoving = player && TransComponent::IsShownMoving(*player);
    // Steps start and stop only when the state changes. A missing player counts as standing still,
    // which ends the sound, too.
    if (std::exchange(m_IsMoving, isMoving) == isMoving)
        return;
    if (isMoving)
        Play(SoundId::STEPS);
    else
        SoundManager::Instance().StopSoundEffect(SoundId::STEPS);
}

void OwnSounds::OnMerCountChange(const Events::MerCountChange& change) {
    const CombatLogic_Base* battle = CombatManager::Instance().CombatLogic();
    const bool isGathering = battle && !battle->IsStatusOpen();
    // IsMainPlayer must come first: it is true only when there is a main player, so IsDie is never
    // called on null.
    const bool isLiving = IsMainPlayer(change.ObjId) && !ObjManager::Instance().MainPlayer()->IsDie();
    // One sound for each event whatever its size: +3 plays JOINED once, -2 FALLEN once.
    if (change.Difference != 0 && !isGathering && isLiving)
        Play(change.Difference > 0 ? SoundId::JOINED : SoundId::FALLEN);
}

} // namespace client
