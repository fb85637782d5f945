#pragma once

#include "protocol/battle_messages.h"

#include <array>
#include <span>
#include <string_view>
#include <vector>

namespace client {

// The turns that a Msg_Battle2Client_LockStepAction brings. They come all the time, so they are read into one
// flat object that serves again and again without new memory.
class TurnBatch {
public:
    static constexpr auto MESSAGE_ID = static_cast<int32_t>(
        ClientBattleCSharpMessage::ClientBattleCSharpMessageEnum::Msg_Battle2Client_LockStepAction);

    struct Command {
        int32_t objId = 0;
        int32_t type = 0;
        uint32_t paramCount = 0;
        std::array<int32_t, 5> params{}; // no command has more
    };
    struct Turn {
        uint32_t id = 0;
        uint32_t first = 0;
        uint32_t count = 0;
    };

    // In place of what it held. Throws for a malformed message, and for more than a battle can have.
    void Read(std::string_view body);

    void Recycle(); // gives back what only a long catching up needs

    const std::vector<Turn>& Turns() const { return m_Turns; }
    std::span<const Command> CommandsOf(const Turn& turn) const {
        return std::span(m_Commands).subspan(turn.first, turn.count);
    }
    uint32_t TargetId() const { return m_TargetId; } // up to which a client that comes back catches up

private:
    static constexpr size_t MOST_TURNS = 1 << 16;
    static constexpr size_t MOST_COMMANDS = 1 << 19;

    void ReadTurn(std::string_view body);
    void ReadCommand(std::string_view body);

    std::vector<Turn> m_Turns;
    std::vector<Command> m_Commands;
    uint32_t m_TargetId = 0;
};

} // namespace client
