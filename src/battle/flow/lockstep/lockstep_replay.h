#pragma once

#include "core/ref.h"

#include <vector>

namespace client {

namespace ClientBattleCSharpMessage {
struct Msg_LockStepActions;
}

// While a battle is replayed, every turn that has come runs at once, behind the loading panel.
class LockstepReplay : public Referable {
public:
    LockstepReplay();
    ~LockstepReplay() override;

    void StartReplay() { m_bIsOnReplaying = true; }
    bool IsOnReplaying() const { return m_bIsOnReplaying; }
    void StopReplay(); // opens the battle's interface; the loading panel closes a little later

    void Reset(); // the battle is left

    // Turns that were kept, and their way into the driver.
    void ReceiveReplayMsg(const std::vector<ClientBattleCSharpMessage::Msg_LockStepActions>& cmdMsgList);
    void LoadReplayInfo();

private:
    void CloseLoading();

    bool m_bIsOnReplaying = false;
    std::vector<ClientBattleCSharpMessage::Msg_LockStepActions> m_ReplayMsgList;
};

} // namespace client
