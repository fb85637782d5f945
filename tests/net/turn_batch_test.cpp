/*
 * Encodes lock-step messages as the server would and checks what TurnBatch reads from them,
 * including cut, padded and oversized input.
 */
#include "net/room/turn_batch.h"
#include "protocol/message_error.h"
#include "protocol/serialize.h"

#include <gtest/gtest.h>
#include <protozero/exception.hpp>

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;

std::string Encode(const Msg_Battle2Client_LockStepAction& message) {
    // Read expects the message without its id, which is the first byte.
    return Kestlow::Serialize::Encode(message, TurnBatch::MESSAGE_ID).substr(1);
}

TEST(TurnBatchTest, ReadsWhatTheServerSent) {
    Msg_Battle2Client_LockStepAction message;
    message.TargetId = 500;
    // The first command has six parameters, one more than a command keeps, so the 6 is missing
    // below.
    message.Locksteps = {{{}, 5, {{{}, 3, 5, {-7, 2, 3, 4, 5, 6}}, {{}, 0, 0, {}}}}, {{}, 6, {}}};
    TurnBatch batch;
    // The second reading must replace the first: there are still two turns, not four.
    for (int32_t time = 0; time < 2; ++time)
        batch.Read(Encode(message));
    ASSERT_EQ(batch.Turns().size(), 2u);
    EXPECT_EQ(batch.TargetId(), 500u);
    EXPECT_EQ(batch.Turns()[1].id, 6u);
    EXPECT_TRUE(batch.CommandsOf(batch.Turns()[1]).empty());
    const auto commands = batch.CommandsOf(batch.Turns()[0]);
    ASSERT_EQ(commands.size(), 2u);
    EXPECT_EQ(commands[0].objId, 3);
    EXPECT_EQ(commands[0].params, (std::array{-7, 2, 3, 4, 5}));
    EXPECT_EQ(commands[1].paramCount, 0u);

    batch.Read(Encode(message) + std::string(3, 0)); // of one that was packed
    EXPECT_EQ(batch.Turns().size(), 2u);

    const std::string bytes = Encode(message);
    // A cut message may be read or refused with protozero's exception; any other exception fails
    // the test.
    for (size_t length = 1; length < bytes.size(); ++length)
        try {
            batch.Read(bytes.substr(0, length)); // may end between two fields
        } catch (const protozero::exception&) {
        }
}

TEST(TurnBatchTest, FewBytesCantFillTheMemory) {
    std::string turns;
    // An empty turn takes two bytes, so 200000 bytes would ask for 100000 turns. The length is
    // given because the literal contains a zero.
    for (int32_t i = 0; i < 100000; ++i)
        turns += std::string("\x0a\0", 2);
    TurnBatch batch;
    EXPECT_THROW(batch.Read(turns), MessageError);
}

} // namespace
} // namespace client
