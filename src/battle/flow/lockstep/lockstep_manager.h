#pragma once

#include "battle/flow/lockstep/lockstep_cmd_buffer.h"
#include "core/define/turn_time.h"
#include "core/game_component.h"
#include "core/singleton.h"
#include "event/lockstep_view.h"

#include <memory>

namespace client {

namespace ClientBattleCSharpMessage {
struct Msg_LockStepAction;
}

// Turns frame time into battle turns. Online the server's turns run as they come: a little behind, so that
// late ones don't stop the battle, and many at once after a stall. Offline a turn runs as soon as its time
// has passed, one a frame; of what slow frames lose only the last half second is made up for.
class LockstepManager final : public IGameFrameComponent, public LockstepView {
public:
    static constexpr uint32_t c_FrameDelta = TURN_TIME;
    static constexpr uint32_t c_MaxCmdBufferSize = 54000;

    ~LockstepManager() override;
    static LockstepManager& Instance() { return *Singleton<LockstepManager>::GetInstance(); }

    void Init() override;
    void Update() override;
    void Release() override;

    // Once for each battle, in this order; StartLockstep makes up for a missing first.
    void PreStartLockstep();
    void StartLockstep();
    void StopLockstep();

    void SendLockstepCmd(const LockstepCmd& cmd); // online
    void ReceiveLockstepCmd(const ClientBattleCSharpMessage::Msg_LockStepAction& cmdMsg,
                            uint32_t turnId); // online
    void ReceiveEmptyTurn(uint32_t turnId);   // online
    void ReceiveLockstepCmd(LockstepCmd cmd); // offline

    // Runs one turn now, whatever the time: for battles without a display.
    void RunTurn();

    uint32_t CurReceiveTurnId() const { return m_nCurReceiveTurnId; }
    uint32_t CurProcessTurnId() const override { return m_nCurProcessTurnId; }
    int32_t CurTurnOffset() const { return m_nCurTurnOffset; }
    int64_t AvgReceiveDelayTime() const {
        return m_AvgReceiveDelayTime;
    } // milliseconds, -1 before the first turn
    int64_t CurProcessDelayTime() const { return m_CurProcessDelayTime; }
    bool IsOverSyncShowDelayTime() const override;
    bool IsOnReplaying() const override;
    bool Reconnecting() const override;
    bool SceneLoading() const override;

private:
    static constexpr int64_t c_MaxSyncShowDelayTime = 165; // milliseconds, as all times
    static constexpr int64_t c_MaxProcessDelayTime = 600;
    static constexpr float c_RequestReconnectInternalTime = 5; // seconds
    static constexpr int32_t c_MaxDelayCacheCount = 8;         // turns
    static constexpr float c_MaxLateTime = 2;                  // seconds until late turns are the new measure
    static constexpr float c_MaxLostTime = 500;                // milliseconds made up for without a server

    void CleanUp();
    void UpdateMultiFrame();
    int32_t CountOfTurnsToRun() const;
    void CalcAvgReceiveDelayInfo();
    int64_t ElapsedTime() const;
    bool CheckCanReceiveCmd(uint32_t turnId);
    void SetCurReceiveTurnId(uint32_t turnId);
    void ForgetLostTime(float late);
    void TrySendRequestReconnectLockstep();
    void TickLockstepLogic();
    void CleanUpBufferIfOverFlow();

    std::unique_ptr<LockstepCmdBuffer> m_lockstepCmdBuffer;
    int32_t m_MaxProcessCount = 100;
    uint32_t m_nCurReceiveTurnId = 0; // newest that came; offline the one that commands go into
    uint32_t m_nCurProcessTurnId = 0; // next to run
    int32_t m_nCurTurnOffset = 0;
    bool m_bIsEnableTick = false;
    bool m_bIsPreStarted = false;
    float m_FrameTimeAccumulator = 0;
    float m_StartFrameTime = 0; // when turn 0 came, as far as the earliest turns tell; seconds
    float m_LastTimelyTime = 0; // when a turn last came as early as those
    float m_LeastLateTime = 0;  // of all turns since then
    int32_t m_AvgReceiveDelayCount = 0;
    int64_t m_AvgReceiveDelayTime = -1;
    int64_t m_CurProcessDelayTime = 0;
    bool m_bIsCanProcess = true; // false while it waits for more turns
    bool m_bIsNeedRequestReconnect = false;
    float m_LastRequsetReconnectTime = 0;
    float m_LastReceiveTime = 0; // seconds
};

} // namespace client
