/*
 * Wraps the tribe's battle events for the local player: the base class does the battle's part, and
 * the overrides then inform the interface, the scripts and the camera. Skills run on two paths.
 * The PreShow methods react to the finger at once, and the battle's own AimSkillTargetStart and
 * UseSkill follow later and confirm what was shown or take it back. Both paths share the
 * indicator, its direction and the two aim flags, so the battle's late answer must not undo what
 * the finger has done since.
 */
#include "battle/objects/tribe/obj_main_player.h"

#include "battle/battle_host.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_init_data.h"
#include "battle/skills/skill/skill_logic_main_player.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "event/tell_scripts.h"

#include <utility>

namespace client {

namespace {

constexpr float REVERT_EFFECT_TIME = 1; // seconds

} // namespace

bool Obj_MainPlayer::Init(const Obj_Init_Data& initData) {
    Obj_Tribe::Init(initData);
    if (initData.IsAI) // to show the game
        LetAIPlay();
    CreateSkillIndicator();
    return true;
}

void Obj_MainPlayer::LateInit() {
    Obj_Tribe::LateInit();
    CCEventDefine::UI_MainPlayerBorn.Enqueue();
    LockstepSender::SetVoicePublicChannel(BattleHost::Instance().IsOpenPublicChannel());
}

void Obj_MainPlayer::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Tribe::LateTick(uDeltaTimeMS);
    LateTickBattleTip();
    LateTickVoiceDistance();
    LateTickGrassNpc(uDeltaTimeMS);
}

bool Obj_MainPlayer::OnDie() {
    // Comes before the base call, so what was shown ahead is taken back even when the base reports
    // no death.
    if (PreShowSkills())
        PreShowSkills()->TakeBackPreShows();
    if (!Obj_Tribe::OnDie())
        return false;
    m_bIsSkillAimStart = false;
    CCEventDefine::UI_MainPlayerDie.Enqueue();
    TellScripts(CLEventDefine::UI_MainPlayerDie);
    // The exchange stands first so that the meat flag is cleared in either case; behind the || it
    // could be skipped.
    if (std::exchange(m_bHaveMeatCache, false) || m_nSunshineValueCache > 0)
        CloseCampPercent();
    // With both caches at 0, any value other than 0 counts as changed at the next update and is
    // drawn again.
    m_nPoisonValueCache = m_nSunshineValueCache = 0;
    if (m_bMainPlayerPoisonUIOn || m_bMainplayerPoisonPercentUIOn) {
        m_bMainPlayerPoisonUIOn = false;
        ClosePoisonPercent();
        TellScripts(CLEventDefine::UI_PoisonBarRoot_IntoSafeArea, {true});
    }
    TellScripts(CLEventDefine::UI_BuffIconBarRoot_CleanBuff);
    HideSkillIndicator();
    CleanSkillIndicatorIndexCache();
    // Revival is only requested here, by a lockstep command; OnRevive does the interface's part
    // when it comes.
    if (m_IsAutoRevive)
        LockstepSender::Revive();
    return true;
}

bool Obj_MainPlayer::OnRevive() {
    // Read before the base call, which may change the flag.
    const bool wasGhost = m_bIsGhost;
    Obj_Tribe::OnRevive();
    CCEventDefine::ShowDeathBar.Dispatch(false);
    CCEventDefine::UI_MainPlayerRevive.Enqueue();
    TellScripts(CLEventDefine::UI_MainPlayerRevive);
    if (const Tab_CopyScene* scene =
            TableManager::GetCopySceneByID(CombatManager::Instance().CurBattleCopySceneId(), 0)) {
        // The timer gets its own copy of the effect id, so stopping the effect needs neither this
        // player nor the scene row.
        QueueShow(Show::CameraPlaySceneEffect{scene->RevertCameraEffectId});
        // Not by the battle's own clock: no other client has this to do.
        BattleHost::Instance().CallLater(REVERT_EFFECT_TIME, [effectId = scene->RevertCameraEffectId] {
            QueueShow(Show::CameraStopSceneEffect{effectId});
        });
    }
    // OnDie may have told the poison bar that the player is in the safe area, so a revival inside
    // the poison has to say the opposite.
    if (m_bIsInPoisonArea) {
        m_bMainPlayerPoisonUIOn = true;
        TellScripts(CLEventDefine::UI_PoisonBarRoot_IntoSafeArea, {false});
    }
    if (wasGhost)
        QueueShow(Show::CameraCloseGrayEffect{});
    HideSkillIndicator();
    CleanSkillIndicatorIndexCache();
    if (m_objSkillLogic)
        m_objSkillLogic->UpdateAllSkillShowData();
    return true;
}

void Obj_MainPlayer::OnBecameGhost() {
    Obj_Tribe::OnBecameGhost();
    CCEventDefine::UI_MainPlayerBecameGhost.Enqueue();
    QueueShow(Show::CameraSetGrayValue{0.0f});
}

void Obj_MainPlayer::OnEliminated() {
    Obj_Tribe::OnEliminated();
    CCEventDefine::UI_CloseEmotionBtn.Enqueue();
    LateTickBattleTip(); // for the last time
    if (m_nGhostEffectId != -1)
        StopEffect(m_nGhostEffectId, true);
    CleanUpSkillIndicator();
}

void Obj_MainPlayer::OnGhostInSunshineArea(uint32_t uDeltaTimeMS) {
    Obj_Tribe::OnGhostInSunshineArea(uDeltaTimeMS);
    CCEventDefine::UI_UpdateGhostRevivePercent.Enqueue(GhostRevivePercent());
}

void Obj_MainPlayer::AddMeatLimit(int32_t addValue, AttrDataType dataType) {
    Obj_Tribe::AddMeatLimit(addValue, dataType);
    CCEventDefine::UI_MainPlayerMeatLimitChange.Enqueue();
    CCEventDefine::ShowBattleEventTip.Dispatch(
        {.Text = TextHelper::GetStrDicByID(TextId::ROOM_FOR_FOOD, addValue),
         .Icon = GlobalConfig::TipMeatLimitIcon()});
}

void Obj_MainPlayer::CutMeatLimit(int32_t cutValue, AttrDataType dataType) {
    Obj_Tribe::CutMeatLimit(cutValue, dataType);
    CCEventDefine::UI_MainPlayerMeatLimitChange.Enqueue();
}

bool Obj_MainPlayer::AimSkillTargetStart(SkillIndex skillIndex, MyInt3 offsetPos) {
    // Once the finger is up, PreShowAimedSkill has stored the final direction, and a start that
    // the battle carries out later must not replace it.
    if (m_bIsRefreshIndicatorPos && !m_IsAimOver)
        m_IndicatorDir = offsetPos;
    const bool isStarted = Obj_Tribe::AimSkillTargetStart(skillIndex, offsetPos);
    // A start that comes after the finger was lifted still counts as started, but brings no marks
    // back.
    if (isStarted && m_bIsEnableUseSkill) {
        if (!m_IsAimOver)
            ShowAim(skillIndex, offsetPos);
        return true;
    }
    // While another skill is being prepared the marks may belong to that one, so they stay.
    if (!m_objSkillLogic || !m_objSkillLogic->IsAlreadyPrepareSkill())
        EndAim(); // it may have been shown ahead
    CCEventDefine::UI_SkillBreak.Enqueue(SkillIdOf(skillIndex));
    return isStarted;
}

void Obj_MainPlayer::ShowAim(SkillIndex skillIndex, MyInt3 offsetPos) {
    m_bIsSkillAimStart = true;
    // A false m_bIsRefreshIndicatorPos holds for one showing only: it is passed on here and then
    // set again.
    ShowSkillIndicator(static_cast<int32_t>(skillIndex), offsetPos, false, m_bIsRefreshIndicatorPos);
    m_bIsRefreshIndicatorPos = true;
}

void Obj_MainPlayer::AimSkillTargetUpdate(SkillIndex skillIndex, MyInt3 offsetPos, bool bIsOnTouchPos) {
    // Updates count only between ShowAim and EndAim; a late one would otherwise bring back marks
    // that were already removed.
    if (!m_bIsSkillAimStart || !CombatUtil::IsCanOperate() || IsOnCampsite())
        return;
    m_IndicatorDir = offsetPos;
    // Hiding leaves m_bIsSkillAimStart set, so the marks return with the next update once skills
    // are enabled again.
    if (m_bIsEnableUseSkill)
        ShowSkillIndicator(static_cast<int32_t>(skillIndex), offsetPos, bIsOnTouchPos, true);
    else
        HideSkillIndicator();
}

void Obj_MainPlayer::AimSkillTargetCancel(SkillIndex skillIndex, MyInt3 offsetPos) {
    EndAim();
    PreShowAimSkillTargetCancel(skillIndex);
    Obj_Tribe::AimSkillTargetCancel(skillIndex, offsetPos);
}

bool Obj_MainPlayer::UseSkill(SkillIndex skillIndex, MyInt3 offsetPos) {
    const bool isUsed = Obj_Tribe::UseSkill(skillIndex, offsetPos);
    // The battle refused the use, so what was shown ahead for this skill has to go.
    if (!isUsed && PreShowSkills())
        PreShowSkills()->TakeBackPreShow(skillIndex);
    // Asked after the use, as that may change it. MAX means that no skill is being prepared. If
    // one skill is being aimed and another is used, the two differ and the marks stay.
    const SkillIndex aimed = m_objSkillLogic ? m_objSkillLogic->GetCurPrepareSkillIndex() : SkillIndex::MAX;
    if (aimed == SkillIndex::MAX || aimed == skillIndex) // who speaks goes on aiming
        EndAim();
    return isUsed;
}

void Obj_MainPlayer::EndAim() {
    m_bIsSkillAimStart = false;
    HideSkillIndicator();
}

void Obj_MainPlayer::DisableUseSkill() {
    if (PreShowSkills())
        PreShowSkills()->TakeBackPreShows();
    Obj_Tribe::DisableUseSkill();
    CCEventDefine::UI_MainPlayerDisableUseSkill.Enqueue();
}

SkillLogic_MainPlayer* Obj_MainPlayer::PreShowSkills() const {
    // The cast keeps a null pointer null, which is why callers test the result.
    return static_cast<SkillLogic_MainPlayer*>(m_objSkillLogic); // this player has no other kind
}

void Obj_MainPlayer::PreShowAimSkillTargetStart(SkillIndex skillIndex, MyInt3 skillDir) {
    // Reset before the early return, so that the battle's own start can still show the marks when
    // nothing is shown ahead.
    m_IsAimOver = false;
    if (!PreShowSkills() || !m_bIsEnableUseSkill)
        return;
    // Has to be asked before the next call, which may put the skill on its way itself. While its
    // last use is pending, no marks are shown ahead.
    const bool isOnItsWay = PreShowSkills()->IsOnPreShow(skillIndex); // its last use
    PreShowSkills()->PreShowAimSkillTargetStart(skillIndex, skillDir);
    if (isOnItsWay || !CheckCanActivateSkill(skillIndex, false))
        return;
    m_IndicatorDir = skillDir;
    ShowAim(skillIndex, skillDir);
}

void Obj_MainPlayer::PreShowAimSkillTargetCancel(SkillIndex skillIndex) {
    if (PreShowSkills())
        PreShowSkills()->TakeBackPreShow(skillIndex);
}

bool Obj_MainPlayer::MayPreShowUse(SkillIndex skillIndex) const {
    const bool isWeapon = skillIndex == SkillIndex::SI_MAIN_WEAPON || skillIndex == SkillIndex::SI_SUB_WEAPON;
    // m_bIsEnableUseSkill stops every skill, m_bIsDisableUseSkillExceptAtk all but the two
    // weapons. With both flags true, the main weapon may still be shown ahead and another skill
    // may not.
    return CheckCanActivateSkill(skillIndex, false) && m_bIsEnableUseSkill &&
           (isWeapon || !m_bIsDisableUseSkillExceptAtk);
}

void Obj_MainPlayer::PreShowUseSkill(SkillIndex skillIndex, MyInt3 skillDir) {
    if (MayPreShowUse(skillIndex))
        PreShowSkills()->PreShowUseSkill(skillIndex, skillDir);
}

void Obj_MainPlayer::PreShowAimedSkill(SkillIndex skillIndex, MyInt3 skillDir) {
    // Set even if the use can't be shown ahead: the finger is up, so a start still to come from
    // the battle must not show marks.
    m_IsAimOver = true;
    m_IndicatorDir = skillDir;
    EndAim();
    if (MayPreShowUse(skillIndex))
        PreShowSkills()->PreShowAimedSkill(skillIndex, skillDir);
}

} // namespace client
