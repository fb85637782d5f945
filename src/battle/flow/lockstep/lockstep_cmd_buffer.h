#pragma once

#include "battle/flow/lockstep/lockstep_cmd.h"

#include <vector>

namespace client {

// The commands of each turn, in their order of arrival.
class LockstepCmdBuffer {
public:
    explicit LockstepCmdBuffer(uint32_t bufferSize) : m_Turns(bufferSize) { m_Commands.reserve(FIRST_ROOM); }

    // With `isReplacing` a command takes the place of one that the same tribe gave in that turn, of the same
    // kind. Logs and drops one whose turn lies beyond the buffer.
    void PutCmd(const LockstepCmd& command, bool isReplacing);
    // Runs them. One that fails ends the turn's others.
    void ProcessCmdList(uint32_t nTurnId);
    void CleanUp();

    uint32_t Size() const { return static_cast<uint32_t>(m_Turns.size()); }
    std::span<const LockstepCmd> CommandsOf(uint32_t nTurnId) const;

private:
    static constexpr size_t FIRST_ROOM = 4096;

    struct Turn {
        uint32_t first = 0;
        uint32_t count = 0;
    };

    std::vector<Turn> m_Turns;
    std::vector<LockstepCmd> m_Commands; // a turn's lie together
};

} // namespace client
