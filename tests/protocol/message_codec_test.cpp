/*
 * Pins the wire format of messages byte by byte, in both directions, and then the keys under which
 * the server serializer finds its types. Bodies are given as hex text: Read parses one into a new
 * message, ReadError returns the text of the failure, and WriteMessage with ToHex gives the bytes
 * to compare. A header is the field number times 8 plus the wire type, where 0 is a number, 1
 * eight bytes, 2 a value with a length, 3 and 4 the start and end of a group, and 5 four bytes.
 * Numbers and headers are stored in groups of seven bits, the lowest first.
 */
#include "core/errors.h"
#include "core/text.h"
#include "protocol/common_messages.h"
#include "protocol/legacy_script_messages.h"
#include "protocol/lobby_messages.h"
#include "protocol/lobby_script_messages.h"
#include "protocol/message_tables.h"
#include "protocol/server_messages.h"
#include "protocol/server_protobuf_serializer.h"
#include "support/hex.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::ElementsAre;

template <AMessage M>
M Read(const char* hex) {
    M message;
    MessageReader().Read(message, FromHex(hex));
    return message;
}

template <AMessage M>
std::string ReadError(const char* hex) {
    try {
        Read<M>(hex);
    } catch (const MessageError& error) {
        return error.what();
    }
    // Nothing was thrown. The empty text then fails the HasSubstr checks of the callers, while
    // exceptions of other types pass through.
    return "";
}

using ClientLobbyLuaMessage::LuaMsg_Client2Lobby_RequestTest;

TEST(MessageCodec, WritesUnsetAndDefaultFieldsByTheirLabel) {
    LuaMsg_Client2Lobby_RequestTest test;
    // Id goes out even when it is 0, but a Name that was never set is left out. Once set, even to
    // an empty text, Name is written as 12 00.
    EXPECT_EQ(ToHex(WriteMessage(test)), "08 00");
    test.Name = "";
    EXPECT_EQ(ToHex(WriteMessage(test)), "08 00 12 00");
    test.Email = "a";
    test.Id = -1;
    // A negative int32 is widened to 64 bits before it is written, so -1 takes ten bytes: nine
    // times FF and a last 01.
    EXPECT_EQ(ToHex(WriteMessage(test)), "08 FF FF FF FF FF FF FF FF FF 01 12 00 1A 01 61");

    ServerMessage::Msg_Lobby2DataBase_LoadRequestItem item;
    EXPECT_EQ(ToHex(WriteMessage(item)), "08 00 10 00");
    // Zero must be written here: a reader that finds no Count would start from -1 and keep it.
    // Header 28 is 5 * 8, field 5 as a number.
    item.Count = 0; // its default is -1
    EXPECT_EQ(ToHex(WriteMessage(item)), "08 00 10 00 28 00");
    ServerMessage::Msg_Lobby2DataBase_Save save;
    save.Data = "";
    save.IsValid = false;
    // 32 is field 6 with a length, so Data is written although it is empty.
    EXPECT_EQ(ToHex(WriteMessage(save)), "08 00 20 00 28 00 32 00");

    // User is field 1 and unset, so no 0A appears, while the numbers in fields 2, 3 and 4 are
    // written as zeros.
    EXPECT_EQ(ToHex(WriteMessage(ServerMessage::Msg_Lobby2BwLobby_RequestMatch())), "10 00 18 00 20 00");
    EXPECT_EQ(WriteMessage(ClientLobbyCSharpMessage::Msg_Lobby2Client_GainItemResult()), "");
}

TEST(MessageCodec, StartsFromTheInitialValues) {
    auto test = Read<LuaMsg_Client2Lobby_RequestTest>("");
    EXPECT_FALSE(test.Name.IsSet());
    EXPECT_EQ(test.Name.Get(), "");
    EXPECT_TRUE(Read<LuaMsg_Client2Lobby_RequestTest>("12 00").Name.IsSet());
    EXPECT_EQ(Read<ServerMessage::Msg_Lobby2DataBase_LoadRequestItem>("").Count, -1);
    EXPECT_TRUE(Read<ServerMessage::Msg_Lobby2DataBase_Save>("").IsValid);
}

TEST(MessageCodec, ReadsListsPackedAndSingle) {
    using ClientLobbyLuaMessage::LuaMsg_Lobby2Client_StartAIBattle;
    LuaMsg_Lobby2Client_StartAIBattle battle;
    battle.UserScore = {5, 7};
    // The writer repeats the header for each element, 18 being field 3 as a number. The reader
    // must also take the packed form, 1A with one length for all elements.
    EXPECT_EQ(ToHex(WriteMessage(battle)), "18 05 18 07");
    // In the mixed body further down, 98 00 and 98 80 00 are both the header 18 with needless zero
    // groups, so 10 and 11 join the list. 98 06 is 24 + 6 * 128 = 792, field 99, so its value 12
    // stays out.
    EXPECT_THAT(Read<LuaMsg_Lobby2Client_StartAIBattle>("1A 02 05 07").UserScore, ElementsAre(5, 7));
    // Between other fields, with headers that are longer than they need be, and in both forms.
    EXPECT_THAT(
        Read<LuaMsg_Lobby2Client_StartAIBattle>("18 05 1A 02 07 08 08 01 18 09 98 00 0A 98 80 00 0B 98 06 0C")
            .UserScore,
        ElementsAre(5, 7, 8, 9, 10, 11));

    // 64 is hex for 100, the length of the packed body: one byte for each of the hundred elements.
    std::string packed = "0A 64";
    for (int i = 0; i < 100; ++i)
        packed += " 01";
    EXPECT_EQ(Read<LuaMessage::LuaMsg_Lobby2Client_MatchResult>(packed.c_str()).Guid.size(), 100u);
}

TEST(MessageCodec, WritesLongValues) {
    using ServerMessage::Msg_Lobby2BwLobby_RequestMatch;
    // The length of the nickname takes one, two, three and four bytes in turn, as the limits lie
    // at 128, 16,384 and 2,097,152. A writer has to make room for each of them in front of the
    // value.
    for (size_t size : {100, 200, 20'000, 3'000'000}) {
        Msg_Lobby2BwLobby_RequestMatch text, list, unknown;
        text.User.emplace().Nickname.assign(size, 'a');
        list.User.emplace().RankScore.assign(size, -5);
        // Unknown fields are held as wire bytes, so only whole fields may be added: each step is
        // field 99 with the value 5. For 100 the loop ends at 102 bytes, the next multiple of
        // three.
        std::string& field = *unknown.User.emplace().GetExtensionObject(true);
        while (field.size() < size)
            field += "\x98\x06\x05";
        for (Msg_Lobby2BwLobby_RequestMatch* match : {&text, &list, &unknown}) {
            match->VersionId = 7;
            Msg_Lobby2BwLobby_RequestMatch read;
            MessageWriter writer; // its buffer is small at first
            MessageReader().Read(read, writer.Write(*match));
            EXPECT_EQ(read.VersionId, 7u);
            EXPECT_EQ(read.User->Nickname, match->User->Nickname);
            EXPECT_EQ(read.User->RankScore, match->User->RankScore);
            EXPECT_EQ(read.User->GetExtensionObject(true)->size(),
                      match->User->GetExtensionObject(true)->size());
        }
    }
}

TEST(MessageCodec, TellsFieldsApartByTheirWholeNumber) {
    // 15 and then 32, whose header starts like that of 16.
    auto data = Read<CommonMessage::Msg_PlayerCombatData>("78 01 80 02 05");
    // 80 02 is 2 * 128 = 256, and 256 / 8 is 32, whereas field 16 would be 80 01. A reader that
    // went by the first byte alone would take the 5 for field 16.
    EXPECT_EQ(data.HealSelfCount, 0);
    EXPECT_EQ(data.UserScore, 5);
}

TEST(MessageCodec, MergesWhatComesTwice) {
    // Three rules for a field that comes again: Msg is appended to, Name is replaced by the later
    // text, and the nested User is merged, so that its number is replaced and its list grows.
    EXPECT_EQ(Read<ClientLobbyCSharpMessage::Msg_Lobby2Client_LuaMessage>("12 01 61 08 01 12 02 62 63").Msg,
              "abc");
    EXPECT_EQ(Read<LuaMsg_Client2Lobby_RequestTest>("12 01 61 12 02 62 63").Name, "bc");

    // User { UserId 1, RankScore 2 } and then User { UserId 3, RankScore 4 }
    auto match = Read<ServerMessage::Msg_Lobby2BwLobby_RequestMatch>("0A 04 10 01 30 02 0A 04 10 03 30 04");
    EXPECT_EQ(match.User->UserId, 3);
    EXPECT_THAT(match.User->RankScore, ElementsAre(2, 4));
}

TEST(MessageCodec, KeepsUnknownFieldsForTheEnd) {
    // Fields 99 (a number), 98 (a group that holds a text) and 97 (eight bytes) between known ones.
    const char* body = "98 06 05 08 07 93 06 0A 01 61 94 06 12 01 62 89 06 01 02 03 04 05 06 07 08";
    // The 0A inside the group has the number of Id, but belongs to the group and must not reach
    // the message. The group is kept whole, from 93 06 to 94 06.
    auto test = Read<LuaMsg_Client2Lobby_RequestTest>(body);
    EXPECT_EQ(test.Id, 7);
    EXPECT_EQ(test.Name, "b");
    // Known fields come first, in the order of their numbers. The unknown ones follow in the order
    // in which they were read, 99, 98, 97, not sorted.
    const char* after = "08 07 12 01 62 98 06 05 93 06 0A 01 61 94 06 89 06 01 02 03 04 05 06 07 08";
    EXPECT_EQ(ToHex(WriteMessage(test)), after);
    // A copy has to carry the unknown fields along too.
    EXPECT_EQ(ToHex(WriteMessage(LuaMsg_Client2Lobby_RequestTest(test))), after);
}

TEST(MessageCodec, RefusesUnknownMembersOfEnumerations) {
    using ServerMessage::Msg_BwLobby2Lobby_RequestMatchResult;
    Msg_BwLobby2Lobby_RequestMatchResult result;
    result.guid = 1;
    result.ErrorNo = Msg_BwLobby2Lobby_RequestMatchResult::ErrorNoEnum::EXCEPTION;
    EXPECT_EQ(ToHex(WriteMessage(result)), "08 01 10 FF FF FF FF FF FF FF FF FF 01");
    EXPECT_EQ(Read<Msg_BwLobby2Lobby_RequestMatchResult>("10 FF FF FF FF FF FF FF FF FF 01").ErrorNo,
              result.ErrorNo);

    // Both required-looking zeros are written, but Count still has its default and is left out.
    result.ErrorNo = static_cast<Msg_BwLobby2Lobby_RequestMatchResult::ErrorNoEnum>(2);
    EXPECT_THROW(WriteMessage(result), MessageError);
    EXPECT_THAT(ReadError<Msg_BwLobby2Lobby_RequestMatchResult>("10 02"),
                testing::HasSubstr("Msg_BwLobby2Lobby_RequestMatchResult.ErrorNoEnum has no member 2"));
}

TEST(MessageCodec, RefusesMalformedBodies) {
    // In this message field 1 is a number and field 2 a text; 98 and 99 are unknown, so skipping
    // is checked as strictly as reading. The field number beyond all others is 2^35 + 8 as a
    // header: cut to 32 bits it would be 08, and the 5 would end up in Id.
    for (const char* hex : {
             "08",                               // ends before the value
             "08 FF FF FF FF FF FF FF FF FF FF", // a number without end
             "12 05 61",                         // a text longer than the message
             "12 FF FF FF FF FF FF FF FF FF 01", // a length beyond all memory
             "0A 00",                            // a text for a number
             "10 00",                            // a number for a text
             "0D 01 98 06 05",                   // four bytes for a number
             "02 00",                            // field number 0
             "88 80 80 80 80 01 05",             // a field number beyond all others
             "99 06 01 02 03 04 05 06 07",       // ends within eight bytes
             "9D 06 01 02 03",                   // ends within four bytes
             "9E 06",                            // a wire type that there is none of
             "93 06 08 01",                      // a group without end
             "93 06 00 94 06",                   // a zero in a group
         })
        EXPECT_THROW(Read<LuaMsg_Client2Lobby_RequestTest>(hex), MessageError) << hex;
    std::string deep;
    for (int i = 0; i < 1000; ++i)
        deep += "93 06 ";
    // These groups are never closed either, so a MessageError alone would prove little. The text
    // shows that the depth limit stopped the reader, not the end of the body.
    EXPECT_THAT(ReadError<LuaMsg_Client2Lobby_RequestTest>(deep.c_str()), testing::HasSubstr("too deep"));
    EXPECT_THROW(Read<ClientLobbyCSharpMessage::Msg_Lobby2Client_ResponseUseItem>("08 02"),
                 MessageError);                                                              // a bool
    // E5 01 is 101 + 128 = 229, field 28 with four bytes, of which only three follow.
    EXPECT_THROW(Read<CommonMessage::Msg_PlayerCombatData>("E5 01 01 02 03"), MessageError); // a float
}

TEST(MessageCodec, ZerosArePaddingOnlyAtTheVeryEnd) {
    EXPECT_EQ(Read<LuaMsg_Client2Lobby_RequestTest>("08 03 00 00").Id, 3);
    // The zeros are padding only if nothing but the end of the whole body follows them. In the
    // next check a zero ends the nested User, which is not the end of the body and is refused as
    // well.
    EXPECT_THROW(Read<LuaMsg_Client2Lobby_RequestTest>("08 03 00 00 08 04"), MessageError);
    EXPECT_THROW(Read<ServerMessage::Msg_Lobby2BwLobby_RequestMatch>("0A 03 10 01 00"), MessageError);
}

TEST(MessageCodec, BoundsTheMemoryOfLists) {
    // Callers pass the length 2 with each field, since a view made from the bare literal would
    // stop before its zero byte.
    auto repeat = [](std::string_view field, int count) {
        std::string body;
        for (int i = 0; i < count; ++i)
            body += field;
        return body;
    };
    MessageReader reader;
    // Empty players, with hundreds of bytes in memory for each, and empty texts.
    ServerMessage::Msg_BwLobby2BattleServer_CreateRoom room;
    // Six million bytes of input ask for 3,000,000 players. WritesLongValues reads as many plain
    // numbers without complaint, so what counts is the memory that elements take, not how many
    // there are.
    EXPECT_THROW(reader.Read(room, repeat({"\x12\0", 2}, 3'000'000)), MessageError);
    EXPECT_TRUE(room.Users.empty());
    CommonMessage::Msg_FriendChatMsg chat;
    EXPECT_THROW(reader.Read(chat, repeat({"\x1A\0", 2}, 6'000'000)), MessageError);

    // The same reader works again after a failure: what the refused body used up does not count
    // against the next one.
    reader.Read(room, repeat({"\x12\0", 2}, 100));
    EXPECT_EQ(room.Users.size(), 100u);
}

TEST(MessageCodec, MakesTextsUtf8) {
    EXPECT_EQ(Read<LuaMsg_Client2Lobby_RequestTest>("12 04 61 E9 83 A8").Name, "a\xE9\x83\xA8");
    // FF cannot occur in UTF-8. It alone is replaced by U+FFFD, and the b after it is kept.
    EXPECT_EQ(Read<LuaMsg_Client2Lobby_RequestTest>("12 03 61 FF 62").Name, "a\uFFFDb");
}

TEST(ServerProtobufSerializer, KeysFollowTheNames) {
    std::string last;
    int32_t next = 0;
    for (const TypeInfo* type : KNOWN_TYPES) {
        std::string name = type->fullName;
        // Comparing in lower case with a strict less-than also proves that no two names differ by
        // case alone.
        std::ranges::transform(name, name.begin(), Text::LowerLetter); // case never decides
        EXPECT_LT(last, name);
        last = name;
        // The key is the position in the sorted table, so a new type shifts the keys of all types
        // after it.
        EXPECT_EQ(ServerProtobufSerializer::GetKeyImpl(*type), next++);
        EXPECT_EQ(FindMessageType(type->fullName), type);
    }
    EXPECT_EQ(FindMessageType("ServerMessage.msg_userstate"), nullptr);
    // The type carries a 5 of its own, but is not in the table and gets -1.
    EXPECT_EQ(ServerProtobufSerializer::GetKeyImpl(TypeInfo{"Other.Type", 5, false}), -1);
}

TEST(ServerProtobufSerializer, WritesAndReadsByKey) {
    ServerProtobufSerializer serializer;
    AnyMessage ping = ClientLobbyCSharpMessage::Msg_Ping();
    int32_t key = ping.Type()->key;
    // Reads into the object that ping holds and returns a handle to that same object, which is why
    // ping shows the new time.
    AnyMessage read = serializer.Deserialize(key, ping, FromHex("08 05"));
    EXPECT_EQ(read.Data(), ping.Data());
    EXPECT_EQ(ping.As<ClientLobbyCSharpMessage::Msg_Ping>()->SendPingTime, 5);
    EXPECT_EQ(ToHex(serializer.Serialize(key, ping)), "08 05");
    EXPECT_THROW(serializer.Serialize(key + 1, ping), InvalidCastError);
    EXPECT_THROW(serializer.Deserialize(key + 1, ping, ""), InvalidCastError);
    EXPECT_THROW(serializer.Serialize(key, AnyMessage()), InvalidCastError);

    // An enumeration is written as field 1 and read without a header.
    auto& loadType = ServerMessage::Msg_Lobby2DataBase_LoadRequestItem::s_LoadTypeEnum;
    // The two directions are not mirror images: 2 is written as 08 02, while reading takes the
    // bare 01 as the value. Feeding the written bytes back in would not work.
    EXPECT_EQ(ToHex(serializer.Serialize(loadType.key, AnyMessage(loadType, 2))), "08 02");
    EXPECT_EQ(*static_cast<int32_t*>(serializer.Deserialize(loadType.key, {}, FromHex("01")).Data()), 1);
    EXPECT_THROW(serializer.Deserialize(loadType.key, {}, FromHex("03")), MessageError);
    EXPECT_THROW(serializer.Serialize(loadType.key, AnyMessage(loadType, 3)), MessageError);

    // The keys just outside the table give an empty result, unlike a known key with the wrong
    // type, which throws.
    for (int32_t none : {-1, static_cast<int32_t>(KNOWN_TYPES.size())}) {
        EXPECT_EQ(serializer.Serialize(none, ping), "");
        EXPECT_FALSE(serializer.Deserialize(none, {}, FromHex("08 05")));
    }
}

} // namespace
} // namespace client
