/*
 * Times single messages in two pairs: a lobby frame over TCP and a battle turn over ENet. In the
 * full versions the connection's callback decodes on another thread and pushes to a MessageQueue,
 * which the benchmark's thread drains until its handler has run. In the bare ones a reader thread
 * just counts what arrives. An iteration sends one message and waits for it, so the figure is the
 * delay of a message and not the number that fit into a second. The servers live in the
 * benchmark's thread and move on when it calls them.
 */
#include "battle/flow/lockstep/lockstep_cmd_buffer.h"
#include "core/allocation_count.h"
#include "net/lobby/lobby_connection.h"
#include "net/message_dispatch.h"
#include "net/room/battle_connection.h"
#include "protocol/battle_messages.h"
#include "protocol/lobby_messages.h"
#include "support/battle_server.h"
#include "support/lobby_server.h"

#include <benchmark/benchmark.h>

#include <poll.h>

// The way of a message from the server's hand to its handler, threads included, against the same bytes
// through the bare socket or the bare library. Goal: at most 1.5 times their time.

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;

// Spins instead of sleeping, so that no wake-up delay adds to the time. count is the total since
// the start; the acquire pairs with the reader's release.
void WaitFor(const std::atomic<int64_t>& arrived, int64_t count) {
    while (arrived.load(std::memory_order_acquire) < count) {
    }
}

const std::string& LobbyBytes() {
    using namespace ClientLobbyCSharpMessage;
    // Encoded once, so both lobby benchmarks send the same bytes and neither times the encoding.
    static const std::string s_Frame = [] {
        Msg_Lobby2Client_UpdateBackpackItems message;
        for (int32_t i = 0; i < 10; ++i)
            message.BackpackItems.push_back({{}, 100 + i, i, 1});
        return LobbyFrame::Of(message.s_Info.id, Kestlow::Serialize::Encode(message, message.s_Info.id));
    }();
    return s_Frame;
}

void LobbyOurs(benchmark::State& state) {
    LobbyServer server;
    MessageQueue queue;
    // Declared after the queue its callbacks use, so it is destroyed before it.
    LobbyConnection connection(
        [&](int32_t id, std::string_view payload) {
            ReceivedMessage info;
            int32_t unused;
            info.m_MsgId = id;
            // Decoding happens here, before the push, so the draining thread gets a finished
            // message.
            info.m_Msg = Kestlow::Serialize::DecodeClientLobbyCSharpMessage(payload, unused);
            queue.Push(info);
        },
        [&] { return !queue.IsFull(); });
    connection.Run([](ConnectionThread::Event) {});
    connection.Connect("127.0.0.1", server.Port());
    while (!server.Accept()) {
    }
    for (auto _ : state) {
        server.SendBytes(LobbyBytes());
        // The message may still be on its way, so the queue is drained again until the handler has
        // seen it.
        for (bool isHandled = false; !isHandled;)
            queue.Drain([] { return false; }, [&](const ReceivedMessage&) { isHandled = true; });
    }
}
BENCHMARK(LobbyOurs)->UseRealTime();

void LobbyBareSocket(benchmark::State& state) {
    int ends[2];
    LobbyServer server; // as its peer, a real TCP connection
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(server.Port()));
    ends[0] = socket(AF_INET, SOCK_STREAM, 0);
    if (connect(ends[0], reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
        return state.SkipWithError("no connection");
    while (!server.Accept()) {
    }
    std::atomic<int64_t> received{0};
    std::thread reader([&] {
        char bytes[65536];
        // Counts bytes, as TCP may split a frame or join several. recv gives 0 once the server
        // closes and a negative count on failure; both end the thread.
        for (ssize_t count; (count = recv(ends[0], bytes, sizeof bytes, 0)) > 0;)
            received.fetch_add(count, std::memory_order_release);
    });
    int64_t sent = 0;
    for (auto _ : state) {
        server.SendBytes(LobbyBytes());
        // The target grows with each frame: after the third of n bytes it is 3 * n.
        WaitFor(received, sent += static_cast<int64_t>(LobbyBytes().size()));
    }
    // Closing the server ends the reader's recv, without which join would wait forever. The socket
    // is closed once no thread reads from it.
    server.Close();
    reader.join();
    close(ends[0]);
}
BENCHMARK(LobbyBareSocket)->UseRealTime();

// 40 players give a command each.
std::string Turn(uint32_t id) {
    Msg_Battle2Client_LockStepAction message;
    auto& turn = message.Locksteps.emplace_back();
    turn.Id = id;
    // Odd players give 0 and even ones 5: player 2 gets {2, 5, {200, 3, 12000}}.
    for (int32_t i = 1; i <= 40; ++i)
        turn.Actions.push_back({{}, i, i % 2 ? 0 : 5, {i * 100, 3, 12000}});
    return Kestlow::Serialize::Encode(message, message.s_Info.id);
}

void TurnOurs(benchmark::State& state) {
    BattleServer server;
    MessageQueue queue;
    // Lives outside the callback and is read into anew for each packet, so it isn't built again
    // every time.
    ReceivedMessage incoming;
    BattleConnection connection([&](std::string_view payload) {
        // The first byte isn't part of what the turns are read from. substr throws on an empty
        // payload, so there has to be at least that byte.
        incoming.m_Turns.Read(payload.substr(1));
        queue.Push(incoming);
    });
    connection.Run([](ConnectionThread::Event) {});
    connection.Connect("127.0.0.1", server.Port());
    // The handshake needs both sides, so the server is served until it knows a client.
    while (!server.Newest())
        server.Serve(1);
    const std::string turn = Turn(1);
    LockstepCmdBuffer buffer(1);
    const auto pass = [&] {
        server.SendBytes(server.Newest(), turn);
        for (bool isHandled = false; !isHandled;)
            queue.Drain([] { return false; },
                        [&](const ReceivedMessage& info) {
                            for (const auto& command : info.m_Turns.CommandsOf(info.m_Turns.Turns()[0]))
                                buffer.PutCmd({static_cast<LockstepCmdType>(command.type), 0, command.objId,
                                               command.params},
                                              true);
                            isHandled = true;
                        });
        // ENet takes in traffic while its host is served, so the server gets its turn after each
        // message.
        server.Serve();
    };
    // Ten passes go ahead of the count, so that first-time allocations stay out of it.
    for (int32_t i = 0; i < 10; ++i)
        pass();
    const size_t before = AllocationCount(); // the library has its own
    for (auto _ : state)
        pass();
    state.counters["allocations"] = static_cast<double>(AllocationCount() - before);
    // Makes sure the handler did its work. The same 40 commands are put on each pass, so the check
    // also expects that repeats don't add up.
    if (buffer.CommandsOf(0).size() != 40)
        state.SkipWithError("commands are missing");
}
BENCHMARK(TurnOurs)->UseRealTime();

void TurnBareLibrary(benchmark::State& state) {
    BattleServer server;
    // Without an address the host is a client's: one peer, one channel, no limit on bandwidth.
    ENetHost* host = enet_host_create(nullptr, 1, 1, 0, 0);
    ENetAddress address{};
    enet_address_set_host_ip(&address, "127.0.0.1");
    address.port = static_cast<uint16_t>(server.Port());
    // Just starts the handshake; it is completed by the reader below and the loop that serves the
    // server.
    enet_host_connect(host, &address, 1, 0);
    std::atomic<int64_t> received{0};
    std::atomic<bool> isOver{false};
    // From here until join the host belongs to this thread, as an ENet host isn't made for use by
    // two at once.
    std::thread reader([&] {
        ENetEvent event;
        // Waits at most 15 ms for an event, so the flag is seen soon after it is set.
        while (!isOver)
            if (enet_host_service(host, &event, 15) > 0 && event.type == ENET_EVENT_TYPE_RECEIVE) {
                // A received packet belongs to the receiver, who has to destroy it.
                enet_packet_destroy(event.packet);
                received.fetch_add(1, std::memory_order_release);
            }
    });
    while (!server.Newest())
        server.Serve(1);
    const std::string turn = Turn(1);
    int64_t sent = 0;
    for (auto _ : state) {
        server.SendBytes(server.Newest(), turn);
        // ENet delivers whole packets, so one is counted per turn and not its bytes.
        WaitFor(received, ++sent);
        server.Serve();
    }
    // The reader has to be gone before its host is destroyed.
    isOver = true;
    reader.join();
    enet_host_destroy(host);
}
BENCHMARK(TurnBareLibrary)->UseRealTime();

} // namespace
} // namespace client
