#include "net/message_dispatch.h"
#include "protocol/serialize.h"

#include <gtest/gtest.h>
#include <protozero/exception.hpp>

#include <cstdlib>
#include <new>

namespace {
size_t s_AllocationCount = 0; // of this thread's and all others
}

void* operator new(size_t size) {
    ++s_AllocationCount;
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;

std::string Encode(const Msg_Battle2Client_LockStepAction& message) {
    return Kestlow::Serialize::Encode(message, TurnBatch::MESSAGE_ID).substr(1);
}

TEST(TurnBatchTest, ReadsWhatTheServerSent) {
    Msg_Battle2Client_LockStepAction message;
    message.TargetId = 500;
    message.Locksteps = {{{}, 5, {{{}, 3, 5, {-7, 2, 3, 4, 5, 6}}, {{}, 0, 0, {}}}}, {{}, 6, {}}};
    TurnBatch batch;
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

    const std::string bytes = Encode(message);
    for (size_t length = 1; length < bytes.size(); ++length)
        try {
            batch.Read(bytes.substr(0, length)); // may end between two fields
        } catch (const protozero::exception&) {
        }
}

TEST(TurnBatchTest, TurnsNeedNoNewMemoryAfterAWhile) {
    Msg_Battle2Client_LockStepAction message;
    message.Locksteps.emplace_back().Actions.resize(40);
    const std::string bytes = Encode(message);
    MessageQueue queue;
    ReceivedMessage incoming;
    size_t before = 0, handled = 0;
    for (int32_t time = 0; time < 100; ++time) {
        if (time == 20)
            before = s_AllocationCount;
        for (int32_t i = 0; i < 1 + time % 3; ++i) {
            incoming.m_Turns.Read(bytes);
            queue.Push(incoming);
        }
        queue.Drain([] { return false; },
                    [&](const ReceivedMessage& info) { handled += info.m_Turns.Turns().size(); });
    }
    EXPECT_EQ(s_AllocationCount, before);
    EXPECT_EQ(handled, 199u);
}

} // namespace
} // namespace client
