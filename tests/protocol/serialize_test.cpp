/*
 * Checks how messages become bytes and come back: an id of one or two bytes in front, then the
 * body, which is scrambled with a key for some lobby ids, and gzip data unpacked to an announced
 * length. The fixture sets the key and catches log lines, so a test can compare both the result
 * and what was reported. Payloads are encoded and handed back to the decoder, while fixed hex
 * strings pin down the byte layout. The last test covers the header of a lobby frame and needs no
 * fixture.
 */
#include "protocol/serialize.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/ombrevin/log_system.h"
#include "protocol/lobby_frame.h"
#include "protocol/message_error.h"
#include "protocol/message_writer.h"
#include "protocol/security_helper.h"
#include "support/hex.h"

#include <gmock/gmock.h>
#include <zlib.h>

#include <thread>

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;
using Kestlow::Serialize;
using Ombrevin::LogSystem;
using Ombrevin::SecurityHelper;
using LobbyId = ClientLobbyCSharpMessage::ClientLobbyCSharpMessageEnum;
using BattleId = ClientBattleCSharpMessageEnum;

// Has 30 characters, the period that the login test uses when it repeats the key over a body.
const std::string KEY = "abcdefghijklmnopqrstuvwxyz1234";

class SerializeTest : public testing::Test {
protected:
    SerializeTest() {
        SecurityHelper::SetKey(KEY);
        // Keeps the text behind the "[Error]:" mark, which is 8 characters long, so that tests
        // compare messages without whatever the log puts in front.
        LogSystem::OnOutput = [this](Ombrevin::Log_Type, const std::string& line) {
            m_Lines.push_back(line.substr(line.find("[Error]:") + 8));
        };
    }
    // The callback holds this fixture's address, so it has to go before m_Lines does.
    ~SerializeTest() override { LogSystem::OnOutput = nullptr; }

    std::vector<std::string> m_Lines;
};

std::string Gzip(std::string_view data) {
    z_stream stream{};
    // Adding 16 to the window bits makes zlib write a gzip header and trailer instead of its own.
    deflateInit2(&stream, 9, Z_DEFLATED, MAX_WBITS + 16, 9, Z_DEFAULT_STRATEGY);
    // One call with Z_FINISH has to take the whole input, so the buffer is sized for the worst
    // case first and cut to total_out afterwards.
    std::string packed(deflateBound(&stream, data.size()) + 32, '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(data.data()));
    stream.avail_in = static_cast<uInt>(data.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    EXPECT_EQ(deflate(&stream, Z_FINISH), Z_STREAM_END);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

TEST_F(SerializeTest, PutsTheIdInFront) {
    struct Case {
        int32_t id;
        const char* hex;
    };
    // The message has an empty body, so the payload is the id alone. Ids up to 127 take one byte.
    // Larger ones put their low seven bits with the high bit set first, then the rest as a full
    // byte: 191 gives 3F + 80 = BF and 191 >> 7 = 01. The second byte has no continuation bit,
    // which is why 16384 is 80 80 and 32767, FF FF, is the largest id.
    for (auto [id, hex] : {Case{0, "00"}, Case{127, "7F"}, Case{128, "80 01"}, Case{191, "BF 01"},
                           Case{16383, "FF 7F"}, Case{16384, "80 80"}, Case{32767, "FF FF"}}) {
        std::string payload = Serialize::Encode(Msg_Battle2Client_KickUser(), id);
        EXPECT_EQ(ToHex(payload), hex);
        int32_t read = -1;
        Serialize::DecodeClientBattleCSharpMessage(payload, read);
        EXPECT_EQ(read, id);
    }
    EXPECT_THROW(Serialize::Encode(Msg_Battle2Client_KickUser(), 32768), ArgumentError);
    EXPECT_THROW(Serialize::Encode(AnyMessage(), 1), ArgumentError);
    int32_t id;
    EXPECT_THROW(Serialize::DecodeClientLobbyCSharpMessage("", id), MessageError);
    // The high bit promises a second byte that isn't there.
    EXPECT_THROW(Serialize::DecodeClientLobbyCSharpMessage("\x85", id), MessageError);
}

TEST_F(SerializeTest, ScramblesTheLoginOnly) {
    ClientLobbyCSharpMessage::Msg_Client2Lobby_RequestLogin login;
    // 40 characters make the body longer than the key, so the comparison below also covers the key
    // starting over.
    login.Account = std::string(40, 'x');
    std::string body = WriteMessage(login);
    std::string payload =
        Serialize::EncodeClientLobbyCSharpMessage(login, LobbyId::Msg_Client2Lobby_RequestLogin);
    ASSERT_EQ(payload.size(), body.size() + 1);
    EXPECT_EQ(payload[0], 11);
    for (size_t i = 0; i < body.size(); ++i)
        ASSERT_EQ(payload[i + 1], static_cast<char>(body[i] ^ KEY[i % 30])) << i;
    int32_t id;
    AnyMessage read = Serialize::DecodeClientLobbyCSharpMessage(payload, id);
    EXPECT_EQ(read.As<ClientLobbyCSharpMessage::Msg_Client2Lobby_RequestLogin>()->Account, login.Account);
    EXPECT_EQ(read.As<Msg_Ping>(), nullptr);

    // The id decides about scrambling, not the type of the message: the same login stays plain
    // under 9 and 12 but not under 10.
    for (int32_t other : {9, 10, 12}) // which messages have these ids doesn't matter
        EXPECT_EQ(Serialize::Encode(login, other).substr(1) == body, other != 10) << other;

    // Lua messages stay plain even under 11, the id that scrambles a C# login.
    EXPECT_EQ(ToHex(Serialize::EncodeClientLobbyLuaMessage(
                  "ab", static_cast<Kestlow::ClientLobbyLuaMessageEnum>(11))),
              "0B 61 62");
    EXPECT_EQ(ToHex(Serialize::EncodeClientLobbyLuaMessage(
                  "ab", static_cast<Kestlow::ClientLobbyLuaMessageEnum>(150))),
              "96 01 61 62");
    EXPECT_THROW(SecurityHelper::SetKey("short"), ArgumentError);
}

TEST_F(SerializeTest, LogsAnIdOfAnotherMessage) {
    // The mismatch is only logged. The payload is still written, with the id that was passed, 4,
    // in front.
    std::string payload = Serialize::EncodeClientBattleCSharpMessage(Msg_Ping(), BattleId::Msg_Pong);
    EXPECT_EQ(ToHex(payload), "04 08 00");
    EXPECT_THAT(m_Lines,
                testing::ElementsAre("msg ClientBattleCSharpMessage.Msg_Ping id Msg_Pong not match 3 !"));
}

TEST_F(SerializeTest, LogsABodyThatCannotBeRead) {
    int32_t id = 0;
    // The id is stored before the body is read, so the caller knows it even when decoding throws.
    // The length in the log, 2, leaves the id byte out.
    EXPECT_THROW(Serialize::DecodeClientBattleCSharpMessage(FromHex("0E 08 04"), id), MessageError);
    EXPECT_EQ(id, 14);
    ASSERT_EQ(m_Lines.size(), 1u);
    EXPECT_THAT(m_Lines[0], testing::StartsWith("decode message error:id(14) len(2) "));
    EXPECT_THAT(m_Lines[0], testing::EndsWith("\nData:\n08 04 "));

    // 63 is id 99, which gives an empty message without an exception or a further log line.
    EXPECT_FALSE(Serialize::DecodeClientBattleCSharpMessage(FromHex("63 08 04"), id));
    EXPECT_EQ(id, 99);
    EXPECT_EQ(m_Lines.size(), 1u);
}

TEST_F(SerializeTest, UnpacksCompressedMessages) {
    Msg_Battle2Client_LockStepAction turns;
    // Only the last of the 50 entries gets an id, so finding 49 there shows that the body was read
    // to its end.
    turns.Locksteps.resize(50);
    turns.Locksteps[49].Id = 49;
    std::string inner =
        Serialize::EncodeClientBattleCSharpMessage(turns, BattleId::Msg_Battle2Client_LockStepAction);
    std::string packed = Gzip(inner);
    EXPECT_EQ(Serialize::DeCompressData(packed, static_cast<int32_t>(inner.size())), inner);
    // The announced length fixes the size of the result: a smaller one cuts the data off without
    // an error.
    EXPECT_EQ(Serialize::DeCompressData(packed, 10), inner.substr(0, 10));

    // Announced as longer than it is, it has zeros behind it and still reads.
    std::string padded = Serialize::DeCompressData(packed, static_cast<int32_t>(inner.size()) + 7);
    EXPECT_EQ(padded, inner + std::string(7, '\0'));
    int32_t id;
    AnyMessage read = Serialize::DecodeClientBattleCSharpMessage(padded, id);
    EXPECT_EQ(read.As<Msg_Battle2Client_LockStepAction>()->Locksteps.at(49).Id, 49u);

    EXPECT_THROW(Serialize::DeCompressData(packed.substr(0, packed.size() / 2), 1000), MessageError);
    std::string altered = packed;
    // A gzip stream ends with four bytes of checksum and four of length, so the eighth byte from
    // the end is the checksum's first.
    altered[packed.size() - 8] ^= 1; // its checksum
    EXPECT_THROW(Serialize::DeCompressData(altered, static_cast<int32_t>(inner.size())), MessageError);
    EXPECT_THROW(Serialize::DeCompressData("no gzip", 1000), MessageError);
    EXPECT_THROW(Serialize::DeCompressData("", 5), MessageError);
    EXPECT_THROW(Serialize::DeCompressData(packed, -1), MessageError);
    EXPECT_THROW(Serialize::DeCompressData(packed, INT32_MAX), MessageError);
}

TEST_F(SerializeTest, ServesSeveralThreads) {
    auto work = [](int32_t seed) {
        for (int32_t i = 0; i < 2000; ++i) {
            Msg_LockStepAction action;
            // The threads use values from 1000 to 2999 and from 5000 to 6999, so data that slipped
            // from one into the other would show up as a difference. The size runs from 0 to 49,
            // which includes the empty list.
            action.CmdParams.assign(static_cast<size_t>(i % 50), seed + i);
            int32_t id;
            AnyMessage read = Serialize::DecodeClientBattleCSharpMessage(Serialize::Encode(action, 19), id);
            ASSERT_EQ(read.As<Msg_LockStepAction>()->CmdParams, action.CmdParams);
        }
    };
    std::thread other(work, 1000);
    work(5000);
    other.join();
}

TEST(LobbyFrameTest, AHeaderTellsIdAndLength) {
    // The length 14 is given because the text holds zero bytes. The first four bytes, high byte
    // first, count what follows them: 10. The id 3e 01 and the body's length 03 00 00 00 have
    // their low byte first.
    const std::string frame("\0\0\0\x0a\x11\x3e\x01\x03\0\0\0abc", 14);
    EXPECT_EQ(LobbyFrame::Of(0x13e, "abc"), frame);
    EXPECT_EQ(LobbyFrame::ReadHeader(frame.data())->id, 0x13e);
    // Read from one byte further on, the same data gives no header.
    EXPECT_FALSE(LobbyFrame::ReadHeader(frame.data() + 1));
}

} // namespace
} // namespace client
