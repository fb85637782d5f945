/*
 * Keeps the turns of a replay until LoadReplayInfo feeds them to the manager by the same path as
 * live turns. When the stop turn has run, the manager calls StopReplay, which shows the battle's
 * interface and closes the loading screen after a delay.
 */
#include "battle/flow/lockstep/lockstep_replay.h"

#include "battle/battle_host.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "protocol/battle_messages.h"

namespace client {

namespace {

constexpr const char* ROOT_SCRIPT = "UIRootControl";
constexpr float CLOSE_DELAY = 3; // seconds

} // namespace

LockstepReplay::LockstepReplay() = default;
LockstepReplay::~LockstepReplay() = default;

void LockstepReplay::StopReplay() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(ROOT_SCRIPT, CLEventDefine::UI_Scene_ShowBattleStartUI,
                                                      true);
    BattleHost::Instance().CallLater(CLOSE_DELAY, MyAction<>::Of<&LockstepReplay::CloseLoading>(this));
    Reset();
}

void LockstepReplay::Reset() {
    m_bIsOnReplaying = false;
    m_ReplayMsgList.clear();
}

void LockstepReplay::CloseLoading() {
    GameEventDispatch::DispatchEventToLWithLuaTabName(ROOT_SCRIPT, CLEventDefine::UI_Scene_CloseLoadingUI);
}

void LockstepReplay::ReceiveReplayMsg(
    const std::vector<ClientBattleCSharpMessage::Msg_LockStepActions>& cmdMsgList) {
    // Replaces a list that was received before and hasn't been loaded.
    m_ReplayMsgList = cmdMsgList;
}

void LockstepReplay::LoadReplayInfo() {
    LockstepManager& lockstep = LockstepManager::Instance();
    // The list is emptied before the turns are handed over, so a second call loads nothing twice.
    for (const auto& turn : std::exchange(m_ReplayMsgList, {})) {
        // Empty turns must be passed on as well, or the manager would see a gap and refuse those
        // that follow.
        if (turn.Actions.empty())
            lockstep.ReceiveEmptyTurn(turn.Id);
        for (const auto& action : turn.Actions)
            lockstep.ReceiveLockstepCmd(action, turn.Id);
    }
}

} // namespace client
