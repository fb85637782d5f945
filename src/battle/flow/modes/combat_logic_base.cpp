/*
 * Takes one battle through ready, open and end. OnCombatPreEnter and OnCombatOpen set the first
 * two statuses; then OnCombatTick moves the clock, and TickCombatStatusOpen works out the time
 * left and calls OnCambatEnd when none remains. The elimination rules and the derived modes call
 * OnCambatEnd too, so it checks the status and runs its steps once. The change to the end status
 * calls the virtual OnStatusEnd, where a mode can decide who hears of a victory. Clock, status and
 * item limits sit in CombatLogicState, which ReadState hands to the reader.
 */
#include "battle/flow/modes/combat_logic_base.h"

#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/flow/scene_points.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/random_pick.h"
#include "battle/world/obj_range.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_camera.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

namespace {

constexpr uint32_t SHOW_END_UI_TIME_MS = 5000;
constexpr int32_t START_SHOW_TIPS_TIME_MS = 10000; // before the time is over
constexpr float SHOW_END_TIP_TIME = 2;             // seconds, as is the next
constexpr float SHOW_LAST_SECONDS_TIME = 1;

} // namespace

CombatLogic_Base::CombatLogic_Base(BattleType kind)
    : m_TabCopyScene(TableManager::GetCopySceneByID(CombatUtil::GetCurBattleCopySceneId(), 0)), m_Kind(kind) {
    // Without a row the limit stays 0, which counts as none, so the clock alone cannot end such a
    // battle.
    if (m_TabCopyScene)
        m_nMaxCombatTime = m_TabCopyScene->ExistTime;
}

void CombatLogic_Base::ReadState(StateReader& reader) const {
    reader.Read<CombatLogicState>(*this);
}

void CombatLogic_Base::OnCombatPreEnter() {
    ChangeCombatStatus(CombatStatus::STATUS_READY);
    QueueShow(Show::BgMusicPlay());
    if (m_Kind != BattleType::GUIDE)
        HideTribeModels();
}

void CombatLogic_Base::OnCombatStart() {
    CCEventDefine::UI_CombatEnter.Enqueue();
}

// Gives back what OnCombatPreEnter took: the models hidden there are shown again here. Both skip
// the guide, so a change to one condition needs the same change in the other.
void CombatLogic_Base::OnCombatOperate() {
    m_bIsCanOperate = true;
    if (m_Kind != BattleType::GUIDE)
        QueueShow(Show::SceneEnableShowTribeModel{true});
}

// At once, so that no frame shows them.
void CombatLogic_Base::HideTribeModels() {
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueImmediateAction(
        ShowActionType::SCENE_ENABLE_SHOW_TRIBEMODEL, {false});
}

void CombatLogic_Base::OnCombatOpen() {
    ChangeCombatStatus(CombatStatus::STATUS_OPEN);
    m_uOpenAccumulatorTickTime = 0;
    CCEventDefine::UI_CloseDoubleExpUI.Enqueue();
    CCEventDefine::UI_CloseShowMainWeaponUI.Enqueue();
    CCEventDefine::UI_ActiveMainWeapon.Enqueue();
}

void CombatLogic_Base::OnCombatTick(uint32_t uDeltaTimeMS) {
    // The last step may go below zero: 500 left and a tick of 1000 give -500, and there it stays.
    if (m_nCombatStartCDTime >= 1)
        m_nCombatStartCDTime -= static_cast<int32_t>(uDeltaTimeMS);
    TickCombatStatusOpen(uDeltaTimeMS);
}

void CombatLogic_Base::TickCombatStatusOpen(uint32_t uDeltaTimeMS) {
    if (m_CurCombatStatus != CombatStatus::STATUS_OPEN)
        return;
    m_uOpenAccumulatorTickTime += uDeltaTimeMS;
    const auto time = static_cast<int32_t>(m_uOpenAccumulatorTickTime);
    // Comes before the check for a limit, so the update hook runs on each open tick. With a limit
    // of 0 the value is the elapsed time negated, -3000 after three seconds.
    SetCombatEndCDTime(m_nMaxCombatTime - time);
    if (m_nMaxCombatTime < 1)
        return;
    // With a limit of 60000 and ticks of 1000, the countdown is shown from 50000 on, when 10000
    // are left, and the battle ends at 60000. A late tick may overshoot, so the time left is set
    // to 0 before the end.
    if (time >= m_nMaxCombatTime) {
        SetCombatEndCDTime(0);
        OnCambatEnd();
    } else if (m_nCombatEndCDTime <= START_SHOW_TIPS_TIME_MS) {
        ShowLastSeconds(m_nCombatEndCDTime);
    }
}

void CombatLogic_Base::SetCombatEndCDTime(int32_t time) {
    m_nCombatEndCDTime = time;
    OnCombatEndCDTimeUpdate();
}

void CombatLogic_Base::ChangeCombatStatus(CombatStatus nextCombatStatus) {
    // Set before the hook runs, so whatever OnStatusEnd calls already sees an ended battle.
    m_CurCombatStatus = nextCombatStatus;
    if (nextCombatStatus == CombatStatus::STATUS_END)
        OnStatusEnd();
}

void CombatLogic_Base::PushCombatEndShowUI() {
    SceneLogicManager::Instance().PushEvent(
        SHOW_END_UI_TIME_MS, 1, -1, TimeEventAction<int32_t>::Of<&CombatLogic_Base::OnCombatEndShowUI>(this));
}

void CombatLogic_Base::OnStatusEnd() {
    if ((m_TabCopyScene && m_TabCopyScene->IsLocalBattle) || !CombatUtil::IsNeedOnLine())
        PushCombatEndShowUI();
    const bool isMelee = CombatUtil::IsCurrentModePK();
    if (isMelee)
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            if (!tribe->IsDie())
                LetCheer(*tribe);
    Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    // No victory is told to a player who is out himself in a melee, or whose whole team is out in
    // the other modes.
    if (!mainPlayer || (isMelee ? mainPlayer->IsEliminated()
                                : CombatManager::Instance().PlayerCombatDataContainer().CheckTeamEliminated(
                                      mainPlayer->GetTeamType())))
        return;
    // Modes without waves return 0 of 0 and pass. In a challenge with four waves the count is 5,
    // and clearing the last one makes it 5 of 5; running out of time at 3 of 5 stops here.
    if (const Waves waves = GetWaves(); waves.overcome < waves.count)
        return; // the time is over, not the waves
    CCEventDefine::ShowBattleResultTip.Dispatch(true, false);
    if (GlobalConfig::BattleWinSoundId() != -1)
        mainPlayer->PlayCommunicationSound(GlobalConfig::BattleWinSoundId());
}

void CombatLogic_Base::LetCheer(Obj_Tribe& tribe) {
    // Skill and movement are broken off before the check for an animation, so the winners stand
    // still even when none is configured.
    tribe.ForceBreakCurSkill(true, true);
    tribe.StopMove();
    if (GlobalConfig::TribeVictoryAnimId() == -1)
        return;
    for (int32_t id : tribe.MercenaryIDList()) {
        Obj_Mercenary* mercenary = ObjManager::Instance().Find<Obj_Mercenary>(id);
        if (!mercenary || !mercenary->IsOnValidTribeCtrledState())
            continue;
        mercenary->SetAnimAICtrl(true);
        mercenary->PlayAnimation(GlobalConfig::TribeVictoryAnimId());
    }
}

void CombatLogic_Base::OnCambatEnd() {
    if (IsStatusEnd())
        return;
    if (LogUtil::IsSyncLogOn())
        LogUtil::TextLog("Enter Combat End {0}", LogUtil::CallStack());
    if (m_Kind != BattleType::GUIDE)
        OrderRanks(); // the clock may end it, and whoever came back since his fall is ahead of who lies dead
    // The ranks must be in order by now, because OnStatusEnd may read them, as the coin mode does
    // to find the first.
    ChangeCombatStatus(CombatStatus::STATUS_END);
    // Both helpers use the row without checking it, so they may be called only in here.
    if (m_TabCopyScene) {
        ShowExitCamera();
        StopTribes();
    }
    CCEventDefine::UI_CombatOver.Enqueue();
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(
        CLEventDefine::UI_PoisonBarRoot_IntoSafeArea, {true});
    CCEventDefine::ShowBattleStageTip.Dispatch(
        {.Type = BattleStageTipType::TIMER, .Duration = SHOW_END_TIP_TIME});
    ReportCombatOver();
}

void CombatLogic_Base::ShowExitCamera() const {
    const Tab_CopySceneCamera* camera =
        TableManager::GetCopySceneCameraByID(m_TabCopyScene->CopySceneCameraId, 0);
    if (!camera)
        return;
    const Vector3 offset{static_cast<float>(camera->CameraExitPosX),
                         static_cast<float>(camera->CameraExitPosY),
                         static_cast<float>(camera->CameraExitPosZ)};
    // The row holds milliseconds and the zoom takes seconds: 1500 becomes 1.5.
    QueueShow(Show::CameraDoZoom{offset, static_cast<float>(camera->CameraExitTime) * 0.001f});
}

void CombatLogic_Base::StopTribes() const {
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (m_TabCopyScene->OverImpactId >= 0)
            tribe->ReleaseImpactLogic();
        tribe->StopMove();
    }
}

void CombatLogic_Base::ReportCombatOver() const {
    BattleHost& host = BattleHost::Instance();
    const int32_t mode =
        m_TabCopyScene ? m_TabCopyScene->BattleMode : static_cast<int32_t>(BattleMode::BM_MELEE);
    if ((m_TabCopyScene && m_TabCopyScene->IsLocalBattle) || !CombatUtil::IsNeedOnLine()) {
        host.SendRequestBattleSettlement(mode, true);
        return;
    }
    // Judged by all real players together and not by the own one, so one who is out still reports
    // a victory while another real player is left.
    const bool isWon =
        !CombatManager::Instance().PlayerCombatDataContainer().IsAllRealPlayerEliminatedInOnlineCombat();
    host.SendCombatOver(isWon, true, mode);
    if (isWon)
        host.SendRequestCombatResult();
}

int32_t CombatLogic_Base::GetRandomRevivePointId() {
    std::vector<int32_t> ids;
    for (const Tab_CopyScenePoint* point : ScenePoints(PointType::POINT_BORN))
        ids.push_back(point->Id);
    // The empty list is caught first, so DrawIndex is not asked to choose among 0 entries.
    return ids.empty() ? -1 : ids[DrawIndex(ids.size())];
}

bool CombatLogic_Base::IsSceneItemOverLimit(int32_t itemId, int32_t addCount) const {
    const int32_t* limit = m_DropSceneItemLimit.Find(itemId);
    if (limit && *limit < 0)
        return false;
    // Reaching the limit counts as over it: with a limit of 5 and 3 present, adding 1 is allowed
    // and adding 2 is not. An item without an entry has a limit of 0 and is over it even with
    // nothing added.
    return ObjManager::Instance().GetSceneItemNum(itemId) + addCount >= (limit ? *limit : 0);
}

int32_t CombatLogic_Base::GetSceneItemRemainCount(int32_t itemId) const {
    const int32_t* limit = m_DropSceneItemLimit.Find(itemId);
    if (!limit || *limit < 0)
        return -1;
    // Kept at 0 or above, since 5 allowed and 6 present would otherwise give -1, which callers
    // read as no limit.
    return std::max(*limit - ObjManager::Instance().GetSceneItemNum(itemId), 0);
}

void CombatLogic_Base::UpdateSceneItemLimits(const OrderedMap<int32_t, int32_t>& limits) {
    // Merges into what is there: listed items are overwritten, the others keep their limits.
    for (const auto& [itemId, limit] : limits)
        m_DropSceneItemLimit[itemId] = limit;
}

std::string CombatLogic_Base::WaveText() const {
    const Waves waves = GetWaves();
    // Overcome waves count from 0 and the text from 1, so 0 overcome of 5 shows wave 1 of 5.
    return waves.count > 0 ? TextHelper::GetStrDicByID(TextId::WAVE, waves.overcome + 1, waves.count) : "";
}

void CombatLogic_Base::ShowLastSeconds(int32_t time) {
    const Obj_MainPlayer* mainPlayer = ObjManager::Instance().MainPlayer();
    const bool isBehind = mainPlayer && CombatManager::Instance().PlayerCombatDataContainer().GetPlayerRank(
                                            mainPlayer->Guid()) >= 2;
    CCEventDefine::ShowBattleStageTip.Dispatch(
        {.Type = isBehind ? BattleStageTipType::EFFECT : BattleStageTipType::TIMER,
         .Duration = SHOW_LAST_SECONDS_TIME,
         .Text = TextHelper::GetStrDicByID(TextId::SECONDS_LEFT, WholeSeconds(time))});
}

} // namespace client
