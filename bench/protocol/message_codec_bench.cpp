/*
 * Times the writing and reading of protobuf messages by the client's codec and by protoc's
 * classes. Two generators fill messages with random values, Messages keeps 64 of each kind, and
 * Bodies turns them into bytes with the client's codec. The peers get their messages by parsing
 * those bytes, so both sides work on the same content, and EncodePeers first compares the bytes
 * that the two write.
 */
#include "protocol/battle_messages.h"
#include "protocol/message_reader.h"
#include "protocol/message_writer.h"

#include "battle.pb.h"

#include <benchmark/benchmark.h>

#include <random>

// The codec against the code that protoc makes from the same schema. Goal: faster in each pair.

namespace {

using client::WriteMessage;

namespace ours = client::ClientBattleCSharpMessage;
namespace theirs = ClientBattleCSharpMessage;

// The seed is fixed, so the same benchmarks in the same order draw the same numbers. Each draw
// moves this shared generator on: one draw more or less changes the messages made after it.
std::mt19937 s_Random(7);

// Both ends are included: Draw(-1, 300) takes a remainder by 302, so 0 to 301, and shifts it by
// -1. The span to - from + 1 must fit into int32_t, so SetUp goes no higher than INT32_MAX - 1.
int32_t Draw(int32_t from, int32_t to) {
    return from + static_cast<int32_t>(s_Random() % (to - from + 1));
}

// A turn in which each of 40 players gives a command: to move somewhere, or to use a skill.
ours::Msg_Battle2Client_LockStepAction Turn() {
    ours::Msg_Battle2Client_LockStepAction message;
    auto& turn = message.Locksteps.emplace_back();
    turn.Id = static_cast<uint32_t>(Draw(1, 18000));
    for (int32_t i = 0; i < 40; ++i) {
        auto& action = turn.Actions.emplace_back();
        action.ObjId = Draw(1, 300);
        action.CmdType = Draw(0, 9);
        // Types 0 to 4, about half of the draws, carry two numbers and three zeros; types 5 to 9
        // draw all five.
        if (action.CmdType < 5)
            action.CmdParams = {Draw(-1000, 1000), 0, Draw(-1000, 1000), 0, 0};
        else
            action.CmdParams = {Draw(100, 9999), Draw(0, 3), Draw(0, 200000), Draw(0, 200000), Draw(-1, 300)};
    }
    return message;
}

ours::Msg_Battle2Client_RequestBattleInfoResult SetUp() {
    ours::Msg_Battle2Client_RequestBattleInfoResult message;
    message.Seed = Draw(0, INT32_MAX - 1);
    message.PlayerId = 7;
    message.BattleId = 1001;
    message.RoomId = Draw(1, 9999);
    for (int32_t i = 0; i < 30; ++i) {
        auto& user = message.Users.emplace_back();
        user.Guid = 7'000'000'000'000'000'000 + s_Random();
        user.UserId = i + 1;
        user.SkinId = Draw(1, 40);
        user.Nickname = Draw(0, 1) ? "Wanderer " + std::to_string(i) : "部落首领" + std::to_string(i);
        // Teams of three: users 0 to 2 get 0, users 27 to 29 get 9.
        user.TeamType = i / 3;
        user.RankScore = {Draw(0, 3000), Draw(0, 3000), Draw(0, 3000)};
        user.IsAI = Draw(0, 3) == 0;
        user.AuthKey = s_Random();
        // Counts down so that the length is drawn once; as an upper bound in the condition it
        // would be drawn anew in each round.
        for (int32_t left = Draw(4, 10); left > 0; --left)
            user.TalentInfo.push_back({{}, Draw(1, 400), Draw(0, 15)});
        for (int32_t left = 0; left < 6; ++left)
            user.CommunicationInfo.push_back({{}, Draw(1, 400), left});
        user.Head = Draw(1, 200), user.Body = Draw(1, 200), user.Hand = Draw(1, 200), user.Leg = Draw(1, 200);
        user.TauntId = Draw(0, 20), user.RollId = Draw(0, 200), user.CampId = Draw(0, 200);
        user.IconType = Draw(1, 2), user.IconId = Draw(0, 300), user.IconBgId = Draw(0, 20);
        user.SocialIconUrl =
            Draw(0, 1) ? "" : "https://pictures.example.org/icons/" + std::to_string(i) + ".png";
        user.Level = Draw(1, 60);
        user.TribeSkinIds.assign(static_cast<size_t>(Draw(1, 8)), Draw(1, 200));
    }
    return message;
}

// Many different ones: the processor would learn a single one by heart.
constexpr size_t COUNT = 64;

template <auto MAKE>
const auto& Messages() {
    // One list for each MAKE, made at the first call and kept until the program ends, so the
    // benchmarks of one kind share the same messages.
    static const auto s_Messages = [] {
        std::vector<decltype(MAKE())> messages;
        while (messages.size() < COUNT)
            messages.push_back(MAKE());
        return messages;
    }();
    return s_Messages;
}

template <auto MAKE>
std::vector<std::string> Bodies() {
    std::vector<std::string> bodies;
    for (const auto& message : Messages<MAKE>())
        bodies.push_back(WriteMessage(message));
    return bodies;
}

template <auto MAKE>
void EncodeOurs(benchmark::State& state) {
    size_t i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(WriteMessage(Messages<MAKE>()[i++ % COUNT]));
}

template <auto MAKE, typename Peer>
void EncodePeers(benchmark::State& state) {
    std::vector<Peer> messages;
    for (const std::string& body : Bodies<MAKE>()) {
        messages.emplace_back().ParseFromString(body);
        // Called before the loop, SkipWithError keeps it from running, so peers that write other
        // bytes get no time at all.
        if (messages.back().SerializeAsString() != body)
            state.SkipWithError("the two differ");
    }
    size_t i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(messages[i++ % COUNT].SerializeAsString());
}

template <auto MAKE>
void DecodeOurs(benchmark::State& state) {
    std::vector<std::string> bodies = Bodies<MAKE>();
    client::MessageReader reader;
    size_t i = 0;
    for (auto _ : state) {
        // Made anew in each round, as in DecodePeers, so construction and destruction count on
        // both sides; the reader is made only once.
        decltype(MAKE()) message;
        reader.Read(message, bodies[i++ % COUNT]);
        benchmark::DoNotOptimize(&message);
    }
}

template <auto MAKE, typename Peer>
void DecodePeers(benchmark::State& state) {
    std::vector<std::string> bodies = Bodies<MAKE>();
    size_t i = 0;
    for (auto _ : state) {
        Peer message;
        if (!message.ParseFromString(bodies[i++ % COUNT]))
            state.SkipWithError("can't be read");
        benchmark::DoNotOptimize(&message);
    }
}

using PeersTurn = theirs::Msg_Battle2Client_LockStepAction;
using PeersSetUp = theirs::Msg_Battle2Client_RequestBattleInfoResult;

BENCHMARK(EncodeOurs<Turn>)->Name("EncodeTurn/Ours");
BENCHMARK(EncodePeers<Turn, PeersTurn>)->Name("EncodeTurn/Protoc");
BENCHMARK(DecodeOurs<Turn>)->Name("DecodeTurn/Ours");
BENCHMARK(DecodePeers<Turn, PeersTurn>)->Name("DecodeTurn/Protoc");
BENCHMARK(EncodeOurs<SetUp>)->Name("EncodeSetUp/Ours");
BENCHMARK(EncodePeers<SetUp, PeersSetUp>)->Name("EncodeSetUp/Protoc");
BENCHMARK(DecodeOurs<SetUp>)->Name("DecodeSetUp/Ours");
BENCHMARK(DecodePeers<SetUp, PeersSetUp>)->Name("DecodeSetUp/Protoc");

} // namespace
