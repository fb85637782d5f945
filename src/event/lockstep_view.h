#pragma once

#include <cstdint>

namespace client {

// What presentation asks of the lockstep driver.
class LockstepView {
public:
    virtual ~LockstepView() = default;
    virtual bool IsOnReplaying() const { return false; }
    virtual bool Reconnecting() const { return false; }
    virtual bool SceneLoading() const { return false; } // of a battle that the player comes back into
    // The turn being processed; the next one as soon as it is done.
    virtual uint32_t CurProcessTurnId() const { return 0; }
    virtual bool IsOverSyncShowDelayTime() const { return false; }

    static const LockstepView& Get();
    // The driver must outlive its use; none stands for no battle.
    static void Set(const LockstepView* driver);
};

} // namespace client
