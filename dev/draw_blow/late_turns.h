#pragma once

#include "app/hosts/client_battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "core/clock.h"
#include "core/define/turn_time.h"
#include "protocol/battle_messages.h"

#include <deque>
#include <vector>

namespace client {

// A battle server that is always as far away, inside the client and by the frames' clock. It must be there
// before the battle begins, which then goes on with its turns.
class LateTurns : public ClientBattleHost {
public:
    explicit LateTurns(float delay) : m_Delay(delay) {} // seconds, each way
    ~LateTurns() override { CombatUtil::SetIsNeedOnLine(false); }

    void Begin() {
        m_Turn = LockstepManager::Instance().CurReceiveTurnId() + 1;
        m_NextTurnTime = Clock::Time();
        CombatUtil::SetIsNeedOnLine(true);
    }
    // Before each frame: brings the turns that are due.
    void Serve() {
        for (; m_Turn > 0 && m_NextTurnTime <= Clock::Time(); m_NextTurnTime += TURN_TIME * 0.001f)
            SendTurn(m_Turn++, m_NextTurnTime - m_Delay);
    }

    float RealtimeSinceStartup() const override { return Clock::Time(); }
    void SendSingleLockStepAction(uint32_t, int32_t cmdType, int32_t objId,
                                  std::span<const int32_t> params) override {
        ClientBattleCSharpMessage::Msg_LockStepAction action;
        action.CmdType = cmdType;
        action.ObjId = objId;
        action.CmdParams.assign(params.begin(), params.end());
        if (!m_IsDeaf)
            m_OnTheirWay.push_back({Clock::Time() + m_Delay, action});
    }
    void SendReconnectLockstep(uint32_t) override {}

    struct Action {
        float arrival; // seconds
        ClientBattleCSharpMessage::Msg_LockStepAction message;
        uint32_t turn = 0;
    };

    float m_Delay;
    bool m_IsDeaf = false; // what is sent then never comes back
    std::vector<Action> m_Done;

private:
    void SendTurn(uint32_t turn, float time) {
        LockstepManager::Instance().ReceiveEmptyTurn(turn);
        while (!m_OnTheirWay.empty() && m_OnTheirWay.front().arrival <= time) {
            Action& action = m_Done.emplace_back(std::move(m_OnTheirWay.front()));
            m_OnTheirWay.pop_front();
            action.turn = turn;
            LockstepManager::Instance().ReceiveLockstepCmd(action.message, turn);
        }
    }

    uint32_t m_Turn = 0; // the next one; none before it begins
    float m_NextTurnTime = 0;
    std::deque<Action> m_OnTheirWay;
};

} // namespace client
