/*
 * Decides when battle turns run and keeps the newest received turn apart from the next one to run.
 * Online, received messages raise the first and fill the buffer, while Update measures how late
 * turns come and runs as many as that delay allows. Offline, commands go into the current turn,
 * and Update raises both numbers together through RunTurn. Either way TickLockstepLogic does the
 * work of a turn: the commands, then the scene, then the check whether a reconnect has ended. Init
 * must come first, since it makes the buffer.
 */
#include "battle/flow/lockstep/lockstep_manager.h"

#include "battle/battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "battle/flow/lockstep/lockstep_replay.h"
#include "battle/flow/scene_logic_manager.h"
#include "core/game_setting.h"
#include "core/log_util.h"
#include "event/pre_show_detector.h"
#include "protocol/battle_messages.h"

#include <algorithm>
#include <cfloat>

namespace client {

LockstepManager::~LockstepManager() {
    // Another view may have been set since, and that one must stay.
    if (&LockstepView::Get() == this)
        LockstepView::Set(nullptr);
}

void LockstepManager::Init() {
    // The most that CountOfTurnsToRun may return for one step of Update. UpdateMultiFrame runs one
    // turn more than that.
    m_MaxProcessCount = GameSetting::IsLimitLogicSpeed ? 50 : 100;
    m_lockstepCmdBuffer = std::make_unique<LockstepCmdBuffer>(c_MaxCmdBufferSize);
    m_bIsEnableTick = false;
    m_bIsPreStarted = false;
    CleanUp();
    LockstepView::Set(this);
    SceneLogicManager::Instance().Init();
}

void LockstepManager::Release() {
    CleanUp();
    m_bIsEnableTick = false;
    SceneLogicManager::Instance().Release();
}

void LockstepManager::CleanUp() {
    m_nCurReceiveTurnId = m_nCurProcessTurnId = 0;
    m_nCurTurnOffset = 0;
    m_FrameTimeAccumulator = 0;
    m_StartFrameTime = BattleHost::Instance().RealtimeSinceStartup();
    // -1 means that nothing has been measured yet, so the first delay is taken whole instead of
    // being averaged with a 0.
    m_AvgReceiveDelayTime = -1;
    m_AvgReceiveDelayCount = 0;
    m_CurProcessDelayTime = 0;
    m_bIsCanProcess = true;
    m_bIsNeedRequestReconnect = false;
    m_LastRequsetReconnectTime = 0;
    m_LastReceiveTime = m_LastTimelyTime = m_StartFrameTime;
    // The highest float, so that the first lateness measured is smaller and replaces it.
    m_LeastLateTime = FLT_MAX;
    if (m_lockstepCmdBuffer)
        m_lockstepCmdBuffer->CleanUp();
}

void LockstepManager::PreStartLockstep() {
    // The flag is set and its old value tested in one step, so a second call does nothing until
    // StopLockstep clears it.
    if (std::exchange(m_bIsPreStarted, true))
        return;
    CleanUp();
    m_bIsEnableTick = false;
    SceneLogicManager::Instance().PreStart();
}

void LockstepManager::StartLockstep() {
    PreStartLockstep();
    // Repeated even right after PreStartLockstep, because the start time must be that of the real
    // start. Otherwise the time since the preparation would count as delay.
    CleanUp();
    m_bIsEnableTick = true;
    PreShowDetector::Start();
    SceneLogicManager::Instance().Start();
}

void LockstepManager::StopLockstep() {
    CleanUp();
    m_bIsEnableTick = false;
    m_bIsPreStarted = false;
    Singleton<LockstepReconnector>::GetInstance()->Reset();
    Singleton<LockstepReplay>::GetInstance()->Reset();
    SceneLogicManager::Instance().Stop();
    PreShowDetector::Stop();
}

void LockstepManager::Update() {
    if (!m_bIsEnableTick)
        return;
    m_FrameTimeAccumulator += BattleHost::Instance().DeltaTime() * 1000;
    if (CombatUtil::IsNeedOnLine()) {
        // Each whole turn's time that has passed gives one step, and a step may run several turns
        // or none. The rest stays for the next frame.
        for (; m_FrameTimeAccumulator >= c_FrameDelta; m_FrameTimeAccumulator -= c_FrameDelta)
            UpdateMultiFrame();
        TrySendRequestReconnectLockstep();
    } else if (m_FrameTimeAccumulator >= c_FrameDelta) {
        RunTurn();
        // However long the frame was, one turn runs and at most 500 milliseconds are carried over,
        // so a long stall isn't followed by a long rush.
        m_FrameTimeAccumulator = std::min(m_FrameTimeAccumulator - c_FrameDelta, c_MaxLostTime);
    }
    PreShowDetector::Update();
}

void LockstepManager::RunTurn() {
    // Raised before the turn runs, so that commands given while it runs go into the following turn
    // and not into the one being worked through.
    ++m_nCurReceiveTurnId;
    m_nCurTurnOffset = static_cast<int32_t>(m_nCurReceiveTurnId - m_nCurProcessTurnId);
    TickLockstepLogic();
}

void LockstepManager::UpdateMultiFrame() {
    CalcAvgReceiveDelayInfo();
    // The unsigned difference wraps and the cast makes it negative: 4 received with 5 next to run
    // gives -1, which means that no turn is ready.
    m_nCurTurnOffset = static_cast<int32_t>(m_nCurReceiveTurnId - m_nCurProcessTurnId);
    // On a bad connection it doesn't run dry again and again, but waits until some turns have come.
    if (m_AvgReceiveDelayTime > c_MaxProcessDelayTime && m_nCurProcessTurnId != 0) {
        // Stops when it has run dry and goes on once 8 turns wait. In between the former state
        // holds, which keeps it from switching back and forth with each turn.
        if (m_nCurTurnOffset < 0)
            m_bIsCanProcess = false;
        else if (m_nCurTurnOffset >= c_MaxDelayCacheCount)
            m_bIsCanProcess = true;
        if (!m_bIsCanProcess)
            return;
    }
    // Counts down to 0 inclusive, hence one turn more than the number returned. It ends early when
    // the next turn hasn't come yet.
    for (int32_t i = CountOfTurnsToRun(); i >= 0; --i) {
        const uint32_t due = m_nCurProcessTurnId * c_FrameDelta - c_FrameDelta;
        m_CurProcessDelayTime = ElapsedTime() - m_AvgReceiveDelayTime - due;
        if (m_nCurReceiveTurnId < m_nCurProcessTurnId)
            return;
        m_nCurTurnOffset = static_cast<int32_t>(m_nCurReceiveTurnId - m_nCurProcessTurnId);
        TickLockstepLogic();
    }
}

// One less than run: those that come late leave a few in reserve.
int32_t LockstepManager::CountOfTurnsToRun() const {
    // With a delay of 4 turns and 12 waiting, 12 / 4 = 3 is returned and four turns run. With 2
    // waiting the quotient is 0 and is raised to 1. A replay keeps no reserve and runs what it
    // has.
    const int32_t reserve = IsOnReplaying() ? 0 : std::min(m_AvgReceiveDelayCount, c_MaxDelayCacheCount);
    return std::clamp(reserve >= 1 ? m_nCurTurnOffset / reserve : m_nCurTurnOffset, 1, m_MaxProcessCount);
}

int64_t LockstepManager::ElapsedTime() const {
    return static_cast<int64_t>((BattleHost::Instance().RealtimeSinceStartup() - m_StartFrameTime) * 1000);
}

void LockstepManager::CalcAvgReceiveDelayInfo() {
    const int64_t delay = std::max<int64_t>(ElapsedTime() - m_nCurReceiveTurnId * c_FrameDelta, 0);
    // A new delay counts for one fifteenth: an average of 150 and a delay of 300 give (2100 + 300)
    // / 15 = 160. The count below is rounded up, so a turn begun counts whole.
    m_AvgReceiveDelayTime = m_AvgReceiveDelayTime < 0 ? delay : (m_AvgReceiveDelayTime * 14 + delay) / 15;
    m_AvgReceiveDelayCount = static_cast<int32_t>((m_AvgReceiveDelayTime + c_FrameDelta - 1) / c_FrameDelta);
}

bool LockstepManager::CheckCanReceiveCmd(uint32_t turnId) {
    // The newest turn itself is let through again, because its commands arrive one call at a time.
    // Older ones are refused.
    if (!m_bIsEnableTick || !BattleHost::Instance().IsOnBattleScene() || turnId < m_nCurReceiveTurnId)
        return false;
    // After turn 10, turn 12 is refused, since running it without 11 would break the order. The
    // error is logged once for each gap; the next fitting turn clears the flag.
    if (turnId > m_nCurReceiveTurnId + 1) {
        if (!std::exchange(m_bIsNeedRequestReconnect, true))
            LogUtil::ErrorLog("LockstepManager receive wrong turnId. need {0} received {1}",
                              m_nCurReceiveTurnId + 1, turnId);
        return false;
    }
    m_bIsNeedRequestReconnect = false;
    return true;
}

void LockstepManager::SetCurReceiveTurnId(uint32_t turnId) {
    m_nCurReceiveTurnId = turnId;
    m_LastReceiveTime = BattleHost::Instance().RealtimeSinceStartup();
    // The moment at which turn 0 would have come if this turn were on time: one due after 3
    // seconds and received at second 10 gives 7. The lateness is measured against the old start
    // before an earlier one replaces it.
    const float start = m_LastReceiveTime + static_cast<float>(turnId * c_FrameDelta) * -0.001f;
    ForgetLostTime(start - m_StartFrameTime);
    m_StartFrameTime = std::min(m_StartFrameTime, start);
}

// A server that stood still never makes up for all of it: what even the quickest turns lack is no delay.
void LockstepManager::ForgetLostTime(float late) {
    constexpr float TIMELY = c_FrameDelta * 0.001f;
    m_LeastLateTime = std::min(m_LeastLateTime, late);
    if (late > TIMELY) {
        if (m_LastReceiveTime - m_LastTimelyTime < c_MaxLateTime)
            return;
        // Reached after 2 seconds without a timely turn. If the turns since then were 3, 2.5 and
        // 2.8 seconds late, the start moves by 2.5, the part that they all share.
        m_StartFrameTime += m_LeastLateTime;
        m_AvgReceiveDelayTime = std::min(m_AvgReceiveDelayTime, c_MaxProcessDelayTime);
    }
    m_LastTimelyTime = m_LastReceiveTime;
    m_LeastLateTime = FLT_MAX;
}

void LockstepManager::SendLockstepCmd(const LockstepCmd& cmd) {
    // -1 means that there was no main player when the command was built, so nobody could be named
    // as its giver.
    if (cmd.objId != -1)
        BattleHost::Instance().SendSingleLockStepAction(cmd.turnId, static_cast<int32_t>(cmd.type), cmd.objId,
                                                        cmd.params);
    cmd.PreShow();
}

void LockstepManager::ReceiveLockstepCmd(const ClientBattleCSharpMessage::Msg_LockStepAction& cmdMsg,
                                         uint32_t turnId) {
    if (!CheckCanReceiveCmd(turnId))
        return;
    // A turn has come also when this client knows none of its commands.
    SetCurReceiveTurnId(turnId);
    if (!IsLockstepCmdType(cmdMsg.CmdType))
        return;
    LockstepCmd cmd;
    cmd.type = static_cast<LockstepCmdType>(cmdMsg.CmdType);
    cmd.turnId = turnId;
    cmd.objId = cmdMsg.ObjId;
    std::copy_n(cmdMsg.CmdParams.begin(), std::min(cmdMsg.CmdParams.size(), cmd.params.size()),
                cmd.params.begin());
    // Online a repeated command of the same tribe and type within a turn replaces the earlier one,
    // so the last values count.
    m_lockstepCmdBuffer->PutCmd(cmd, true);
}

void LockstepManager::ReceiveEmptyTurn(uint32_t turnId) {
    if (CheckCanReceiveCmd(turnId))
        SetCurReceiveTurnId(turnId);
}

void LockstepManager::ReceiveLockstepCmd(LockstepCmd cmd) {
    // Commands given offline carry no turn of their own. They get the current one here, and
    // repeated ones are all kept.
    cmd.turnId = m_nCurReceiveTurnId;
    m_lockstepCmdBuffer->PutCmd(cmd, false);
}

void LockstepManager::TrySendRequestReconnectLockstep() {
    const float now = BattleHost::Instance().RealtimeSinceStartup();
    // Who catches up has asked already, and asks again only when nothing comes any more.
    const bool isNeeded = Reconnecting() ? now - m_LastReceiveTime >= c_RequestReconnectInternalTime
                                         : m_bIsNeedRequestReconnect;
    if (!isNeeded)
        return;
    // Waits 5 seconds between two requests; 0 means that none has been sent since the last
    // CleanUp.
    if (m_LastRequsetReconnectTime != 0 && now - m_LastRequsetReconnectTime < c_RequestReconnectInternalTime)
        return;
    m_LastRequsetReconnectTime = now;
    BattleHost::Instance().SendReconnectLockstep(m_nCurReceiveTurnId);
}

void LockstepManager::TickLockstepLogic() {
    m_lockstepCmdBuffer->ProcessCmdList(m_nCurProcessTurnId);
    SceneLogicManager::Instance().Tick(c_FrameDelta);
    LockstepReconnector& reconnector = *Singleton<LockstepReconnector>::GetInstance();
    const int32_t stopTurn = reconnector.StopTurnId();
    // Checked after the turn has run, so the stop turn itself still belongs to what is caught up.
    // A negative stop turn isn't known yet.
    if (stopTurn >= 0 && static_cast<int64_t>(m_nCurProcessTurnId) >= stopTurn) {
        reconnector.OnReconnectStop();
        Singleton<LockstepReplay>::GetInstance()->StopReplay();
    }
    ++m_nCurProcessTurnId;
    CleanUpBufferIfOverFlow();
}

// Battles without a server have no end of turns.
void LockstepManager::CleanUpBufferIfOverFlow() {
    if (CombatUtil::IsNeedOnLine() || m_nCurProcessTurnId < c_MaxCmdBufferSize)
        return;
    // Both numbers go back together. Beyond this size PutCmd would refuse the commands, as the
    // turn is an index into the buffer.
    m_nCurReceiveTurnId = m_nCurProcessTurnId = 0;
    m_lockstepCmdBuffer->CleanUp();
}

bool LockstepManager::IsOverSyncShowDelayTime() const {
    return m_AvgReceiveDelayTime >= c_MaxSyncShowDelayTime;
}

bool LockstepManager::IsOnReplaying() const {
    return Singleton<LockstepReplay>::GetInstance()->IsOnReplaying();
}

bool LockstepManager::Reconnecting() const {
    return Singleton<LockstepReconnector>::GetInstance()->Reconnecting();
}

bool LockstepManager::SceneLoading() const {
    return Singleton<LockstepReconnector>::GetInstance()->SceneLoading();
}

} // namespace client
