/*
 * Stores commands by turn in one shared vector, where each turn knows its first index and its
 * count. PutCmd keeps a turn's commands side by side, so that CommandsOf can hand them out as one
 * span, and ProcessCmdList runs them in that order.
 */
#include "battle/flow/lockstep/lockstep_cmd_buffer.h"

#include "core/errors.h"
#include "core/log_util.h"

#include <algorithm>

namespace client {

void LockstepCmdBuffer::PutCmd(const LockstepCmd& command, bool isReplacing) {
    if (command.turnId >= Size()) {
        LogUtil::ErrorLog("command.TurnId is overflow TurnId:{0}  Length:{1}", command.turnId, Size());
        return;
    }
    Turn& turn = m_Turns[command.turnId];
    // The newer command takes over the older one's place in the order, so the count stays the
    // same.
    if (isReplacing) {
        auto first = m_Commands.begin() + turn.first, last = first + turn.count;
        auto same = std::find_if(first, last, [&](const LockstepCmd& other) {
            return other.objId == command.objId && other.type == command.type;
        });
        if (same != last) {
            *same = command;
            return;
        }
    }
    // Turns come in order, so a turn's commands are almost always the last. Else they move there.
    if (turn.first + turn.count != m_Commands.size()) {
        // If turn 5 holds places 10 and 11 and turn 6 holds 12, another command for turn 5 copies
        // its two to 13 and 14 and goes to 15 itself. The old places stay unused until CleanUp.
        const auto first = static_cast<uint32_t>(m_Commands.size());
        m_Commands.reserve(m_Commands.size() + turn.count + 1);
        for (uint32_t i = 0; i < turn.count; ++i)
            m_Commands.push_back(m_Commands[turn.first + i]);
        turn.first = first;
    }
    m_Commands.push_back(command);
    ++turn.count;
}

std::span<const LockstepCmd> LockstepCmdBuffer::CommandsOf(uint32_t nTurnId) const {
    if (nTurnId >= Size())
        return {};
    return std::span(m_Commands).subspan(m_Turns[nTurnId].first, m_Turns[nTurnId].count);
}

void LockstepCmdBuffer::ProcessCmdList(uint32_t nTurnId) {
    try {
        // A command may add others to its turn, which then run, too.
        for (size_t i = 0; i < CommandsOf(nTurnId).size(); ++i) {
            // Copied, because a command that adds others may make the vector move its storage
            // while this one still runs.
            const LockstepCmd command = CommandsOf(nTurnId)[i];
            command.Process();
        }
    } catch (...) {
        LogUtil::TextLog("Execute ProcessCmd Error {0}", CurrentErrorText());
        LogUtil::ErrorLog("{0}", CurrentErrorText());
    }
}

void LockstepCmdBuffer::CleanUp() {
    std::fill(m_Turns.begin(), m_Turns.end(), Turn());
    m_Commands.clear();
}

} // namespace client
