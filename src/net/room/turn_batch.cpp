/*
 * Reads a batch of turns straight from the protobuf wire format. Turns and commands lie in two
 * flat lists, and a turn refers to its commands by the index of the first and their count. Read
 * empties both lists and goes down through ReadTurn and ReadCommand, which append to them. Fields
 * that aren't known are skipped, while too many turns or commands throw a MessageError, which ends
 * the reading.
 */
#include "net/room/turn_batch.h"

#include "protocol/message_error.h"

#include <algorithm>
#include <protozero/pbf_reader.hpp>

namespace client {

using protozero::pbf_reader;
using protozero::pbf_wire_type;
using protozero::tag_and_type;

// Compressed messages that came out shorter than announced have zeros at their end.
static bool IsPadding(protozero::data_view rest) {
    return std::all_of(rest.data(), rest.data() + rest.size(), [](char byte) { return byte == 0; });
}

void TurnBatch::Read(std::string_view body) {
    m_Turns.clear();
    m_Commands.clear();
    // The object is used again for the next batch, and a batch without this field must not keep
    // the old value.
    m_TargetId = 0;
    pbf_reader reader(body.data(), body.size());
    // A zero byte would be read as a tag with field number 0, which protozero rejects by throwing.
    // The check is cheap, as it stops at the first byte that isn't zero.
    while (!IsPadding(reader.data()) && reader.next()) {
        // Number and wire type are matched together, so a known field in an unexpected form is
        // skipped and not misread.
        switch (reader.tag_and_type()) {
        case tag_and_type(1, pbf_wire_type::length_delimited): {
            const protozero::data_view turn = reader.get_view();
            ReadTurn({turn.data(), turn.size()});
            break;
        }
        case tag_and_type(2, pbf_wire_type::varint):
            m_TargetId = reader.get_uint32();
            break;
        default:
            reader.skip();
        }
    }
}

void TurnBatch::Recycle() {
    constexpr size_t USUAL_COMMANDS = 256;
    if (m_Commands.capacity() > USUAL_COMMANDS)
        m_Commands = {};
}

void TurnBatch::ReadTurn(std::string_view body) {
    // The turn's commands will start where the list ends now.
    Turn turn{0, static_cast<uint32_t>(m_Commands.size()), 0};
    pbf_reader reader(body.data(), body.size());
    // Needs no check for padding, which can only follow the whole batch.
    while (reader.next()) {
        switch (reader.tag_and_type()) {
        case tag_and_type(1, pbf_wire_type::varint):
            turn.id = reader.get_uint32();
            break;
        case tag_and_type(2, pbf_wire_type::length_delimited): {
            const protozero::data_view command = reader.get_view();
            ReadCommand({command.data(), command.size()});
            break;
        }
        default:
            reader.skip();
        }
    }
    // With 40 commands before and 43 after, the turn has first 40 and count 3. A turn without
    // commands gets 0.
    turn.count = static_cast<uint32_t>(m_Commands.size()) - turn.first;
    if (m_Turns.size() == MOST_TURNS)
        throw MessageError("no battle has so many turns");
    m_Turns.push_back(turn);
}

void TurnBatch::ReadCommand(std::string_view body) {
    Command command;
    const auto add = [&command](int32_t param) {
        // Parameters beyond the fixed space are dropped, and the command itself is kept.
        if (command.paramCount < command.params.size())
            command.params[command.paramCount++] = param;
    };
    pbf_reader reader(body.data(), body.size());
    while (reader.next()) {
        switch (reader.tag_and_type()) {
        case tag_and_type(1, pbf_wire_type::varint):
            command.objId = reader.get_int32();
            break;
        case tag_and_type(2, pbf_wire_type::varint):
            command.type = reader.get_int32();
            break;
        case tag_and_type(3, pbf_wire_type::varint):
            add(reader.get_int32());
            break;
        // Repeated numbers may come one by one or packed into one field; both forms end up in the
        // same list in their order.
        case tag_and_type(3, pbf_wire_type::length_delimited):
            for (int32_t param : reader.get_packed_int32())
                add(param);
            break;
        default:
            reader.skip();
        }
    }
    // Checked before adding, so the list never grows past MOST_COMMANDS.
    if (m_Commands.size() == MOST_COMMANDS)
        throw MessageError("no battle has so many commands");
    m_Commands.push_back(command);
}

} // namespace client
