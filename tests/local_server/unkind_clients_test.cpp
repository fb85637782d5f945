// What one client can do to the others.
#include "lobby_fixture.h"

#include "core/text.h"
#include "local_server/battles/matches.h"
#include "local_server/players/player_names.h"
#include "support/fake_clock.h"

#include <limits>

namespace client {
namespace {

using UnkindClientsTest = LocalLobbyTest;

// Puts the frames into one string, so that SendBytes hands them over in one piece.
std::string Pings(int32_t count) {
    std::string all;
    for (int32_t i = 0; i < count; ++i)
        all +=
            LobbyFrame::Of(Msg_Ping::s_Info.id, Kestlow::Serialize::Encode(Msg_Ping(), Msg_Ping::s_Info.id));
    return all;
}

TEST_F(UnkindClientsTest, NobodyLooksLikeSomebodyElse) {
    TestClient oak(*m_Server), other(*m_Server);
    oak.Enter("Oak");
    other.Enter("Ash");
    TestClient rene(*m_Server);
    rene.Enter("René Ⅴ");
    // The temporary client is gone at the end of the statement. Its name stays taken though its
    // owner is offline.
    TestClient(*m_Server).Enter("O’Neill");
    for (const char* name : {"ہمایوں~", "น\u0e49\u0e33ฝน", "അവ\u0d7b", "Đan", "A-B"})
        TestClient(*m_Server).Enter(name);
    // A GOOD verdict really renames this player, while the refused ones leave his name as it was.
    // The order of the lists therefore matters.
    const auto rename = [&](const std::string& name) {
        const LuaMsg_Client2Lobby_RequestRename request{{}, name};
        return static_cast<NameVerdict>(other.Ask<LuaMsg_Lobby2Client_ResponseRename>(request).ResultCode);
    };
    // Each differs from a name taken above in ways hardly seen: blanks, full width, invisible
    // characters, composed or separate accents, a Roman numeral for a letter, or like letters of
    // one script.
    for (const char* name : {"Oak ", " Oak", "Oak\n", "Ｏａｋ", "O\u200cak", "Oak\ufe0f", "Rene\u0301 Ⅴ",
                             "René V", "René  Ⅴ", "O'Neill", "OʼNeill", "همایوں~", "ہمايوں～", "ہمایوں〜",
                             "น\u0e4d\u0e49\u0e32ฝน", "അവന\u0d4d\u200d", "Ðan", "A\u2010B"})
        EXPECT_EQ(rename(name), NameVerdict::TAKEN) << name;
    // Refused whoever else is there: colour tags and what could become one, bytes that aren't
    // UTF-8, marks that turn the direction of writing, and names with nothing to see.
    for (const char* name : {"[-]Oak", "O[-]ak", "[ff0000]Oak", "Oak[-]", "Elm#rElm", "O\u200bak",
                             "Oak\u3000", "Oak\xff", "\u202eOak", "Oak\U0001d173", "Oak\U0001d159", "\u2800",
                             "\u200c", "\u0301Elm", "［ＧＭ］", "ꔀꔁ"}) // no font has it
        EXPECT_EQ(rename(name), NameVerdict::FORBIDDEN) << name;
    // Brackets that form no tag are allowed, and so are joiners where emoji or Persian need them.
    // The last entry is the one before it with a separate accent, so it must not count as taken by
    // somebody else.
    for (const char* name : {"[Oak]", "Oak [-", "Éowyn", "小橡树", "[oak-1]", "محمد", "علی\u200cرضا", "דוד",
                             "สมชาย", "हिन्दी", "தமிழ்", "👨\u200d👩\u200d👧❤\ufe0f", "🔥🐺🔥🐺🔥🐺🔥🥰",
                             "نواز شریف", "۔ہے۔", "さくら〜", "አበበ", "ǐǐǐ", "ǐǐi\u030c"}) // his own
        EXPECT_EQ(rename(name), NameVerdict::GOOD) << name;
    // Close to names that are taken, but readers can tell them apart: "Dan" is not "Đan", and "AB"
    // is not "A-B".
    for (const char* name : {"അവന", "น้าฝน", "Dan", "AB"})
        EXPECT_EQ(rename(name), NameVerdict::GOOD) << name;
    EXPECT_EQ(rename("Elm "), NameVerdict::GOOD); // as telephones' keyboards write it
    // He is found without the blank, and his account keeps the name with which he first entered.
    EXPECT_EQ(m_Server->GetLobby().Players().FindByName("Elm")->account, "Ash");
}

TEST_F(UnkindClientsTest, OthersNeverHearWhatIsTooLong) {
    const std::string address(3000, 'a'), words(3000, 'w');
    TestClient oak(*m_Server), ash(*m_Server);
    const uint64_t oakGuid = oak.Enter("Oak").Guid;
    ash.Enter("Ash");
    EXPECT_EQ(ash.Ask<Msg_Lobby2Client_ResponseUpdateSocialIcon>(
                     Msg_Client2Lobby_RequestUpdateSocialIcon{{}, 0, 1, 1, address, address})
                  .SocialIconUrl,
              "");
    ash.Ask<LuaMsg_Lobby2Client_ResponseAddfriend>(LuaMsg_Client2Lobby_RequestAddfriend{{}, oakGuid, words});
    const auto requests = oak.Ask<LuaMsg_Lobby2Client_ResponseFriendRequestList>(
        LuaMsg_Client2Lobby_RequestFriendRequestList());
    // Of 3000 letters Oak gets the first 100 at most; the request itself still reaches him.
    EXPECT_EQ(std::string(requests.Friends.at(0).FriendExtraInfo).size(), 100u);

    ash.Send(Msg_Client2Lobby_SendChatMsg{{}, 0, 0, std::string(20000, 'w'), 2}); // no client of ours
    // Here nothing is shortened: a message of 20000 letters costs the sender his line, while Oak
    // is still served.
    EXPECT_TRUE(ash.IsLetGo());
    oak.Ask<Msg_Pong>(Msg_Ping());
}

// Four lines end for different reasons: one says nothing, one stops within a header, one speaks
// another protocol, and one has entered and then falls silent.
TEST_F(UnkindClientsTest, SilenceAndNonsenseEnd) {
    TestClient silent(*m_Server), slow(*m_Server), odd(*m_Server), oak(*m_Server);
    slow.SendBytes(std::string(2, 0)); // a header's beginning
    odd.SendBytes("GET / HTTP/1.1\r\n\r\n");
    // The clock hasn't moved yet, so nonsense ends a line at once and not by a time limit.
    EXPECT_TRUE(odd.IsLetGo());
    oak.Enter("Oak");
    // Eleven seconds are too long for those who haven't entered. Oak has, so he stays, and his
    // ping shows it.
    m_Clock.nanoseconds += 11'000'000'000;
    EXPECT_TRUE(silent.IsLetGo());
    EXPECT_TRUE(slow.IsLetGo());
    oak.Ask<Msg_Pong>(Msg_Ping());
    m_Clock.nanoseconds += 61'000'000'000; // his telephone is gone without a word
    EXPECT_TRUE(oak.IsLetGo());
    EXPECT_EQ(m_Server->GetLobby().Sessions().size(), 0u);
}

// It ends with everybody's progress if the file of players can't hold it.
TEST_F(UnkindClientsTest, ADistanceThatIsNoNumberCostsNobodyAnything) {
    constexpr int32_t MIST = 12;
    TestClient(*m_Server).Enter("Ash");
    TestClient oak(*m_Server);
    const uint64_t guid = oak.Enter("Oak").Guid;
    BattleRoom& room = Fight({guid}, MIST);
    ClientBattleCSharpMessage::Msg_Client2Battle_CombatEliminated fall;
    CommonMessage::Msg_PlayerCombatData& record = fall.PlayerCombatInfoList.emplace_back();
    record.UserGuid = guid;
    // NaN stands for what a faulty game may report. It must not reach the file in a form that
    // can't be read back.
    record.TotalMoveDis = std::numeric_limits<float>::quiet_NaN();
    room.Answer(&m_Games[0], fall);
    m_Server->GetLobby().GetMatches().NoteDeeds(guid, {}); // from now on the file has his standing
    m_Server->GetLobby().NoteChange();
    // Several rounds, because a file that loads once could still be written badly from what was
    // loaded. NoteChange gives each round something new to write.
    for (int32_t start = 0; start < 3; ++start) {
        Restart();
        EXPECT_EQ(m_Server->GetLobby().Players().All().size(), 2u);
        // Shows that the battle's result was kept; a server that had dropped it would pass the
        // count of players too.
        EXPECT_FALSE(m_Server->GetLobby().Players().Find(guid)->standing.empty());
        m_Server->GetLobby().NoteChange();
    }
}

TEST_F(UnkindClientsTest, FloodsOfNewcomersWait) {
    TestClient client(*m_Server);
    // The counter lives in the lambda, so each attempt brings a name that nobody has. One line is
    // used for all of them, so the limit isn't one of connections.
    auto come = [&, number = 0]() mutable {
        const std::string name = "No. " + std::to_string(++number);
        client.Ask<Msg_Lobby2Client_RequestLoginResult>(
            Msg_Client2Lobby_DirectLogin{{}, 0, "", "", name, 0, ""});
        return client
                   .Ask<Msg_Lobby2Client_CreateRoleResult>(
                       Msg_Client2Lobby_CreateRole{{}, name, true, 1, 1, "", ""})
                   .ResultCode == 0;
    };
    int32_t count = 0;
    // The bound of 100 ends the loop if nothing holds newcomers back.
    while (count < 100 && come())
        ++count;
    EXPECT_EQ(count, 25);
    // Ten seconds make room for exactly one more: the first attempt succeeds and the next fails.
    m_Clock.nanoseconds += 10'000'000'000;
    EXPECT_TRUE(come());
    EXPECT_FALSE(come());
}

TEST_F(UnkindClientsTest, WhoAsksMuchAtOnceHearsAllAnswers) {
    constexpr int32_t TIMES = 100; // the server takes half of them first
    TestClient oak(*m_Server);
    oak.Enter("Oak");
    oak.SendBytes(Pings(TIMES));
    // Stops at the first failure, so that one missing pong doesn't make the test wait for each of
    // the others.
    for (int32_t i = 0; i < TIMES && !HasFailure(); ++i)
        oak.Expect<Msg_Pong>();
}

// Some answers take a while among many players.
TEST_F(UnkindClientsTest, SlowAnswersToOneLetOthersHaveTheirTurn) {
    constexpr int32_t TIMES = 50; // which the server takes at once if they are quick
    TestClient greedy(*m_Server), oak(*m_Server);
    greedy.Enter("Greed");
    oak.Enter("Oak");
    // Each look at the clock moves it by a millisecond, so the server takes its work for slow:
    // after fifty looks 50 ms seem to have passed.
    struct SlowMachine : FakeClock {
        int64_t MonotonicNanoseconds() override { return nanoseconds += 1'000'000; }
    } clock;
    greedy.SendBytes(Pings(TIMES));
    oak.Ask<Msg_Pong>(Msg_Ping());
    int32_t count = 0;
    // Find takes what has already come and doesn't wait, so this counts the answers that greedy
    // got before Oak's.
    while (greedy.Find<Msg_Pong>())
        ++count;
    EXPECT_LT(count, TIMES);
    for (; count < TIMES && !HasFailure(); ++count)
        greedy.Expect<Msg_Pong>();
}

// Whoever asks for more than he takes waits for his answers, and nobody else does.
TEST_F(UnkindClientsTest, GreedWaits) {
    constexpr int32_t TIMES = 400;
    TestClient greedy(*m_Server), oak(*m_Server);
    greedy.Enter("Greed");
    oak.Enter("Oak");
    // Fifty lines of 1000 letters make about 50 KB an answer, and 400 answers about 20 MB, which
    // greedy doesn't read while he asks.
    for (uint64_t i = 1; i <= 50; ++i)
        m_Server->GetLobby().worldLines.push_back(
            {{}, 1, i, std::string(1000, 'w'), Msg_UserInfo{{}, "Oak", 1, 1, 1, 1, 1, "", 1}});
    for (int32_t i = 0; i < TIMES; ++i) // 20 MB of answers
        greedy.Send(Msg_Client2Lobby_RequestWorldChatMsg{{}, 0});
    oak.Ask<Msg_Pong>(Msg_Ping());
    // Putting him off must lose nothing: each request still gets its full fifty lines.
    for (int32_t i = 0; i < TIMES && !HasFailure(); ++i)
        EXPECT_EQ(greedy.Expect<Msg_Lobby2Client_ResponseWorldChatMsg>().Msgs.size(), 50u);
}

TEST_F(UnkindClientsTest, AFloodOfWordsIsHeardNowAndThen) {
    TestClient oak(*m_Server), ash(*m_Server);
    const uint64_t oakGuid = oak.Enter("Oak").Guid, ashGuid = ash.Enter("Ash").Guid;
    m_Server->GetLobby().Players().Find(ashGuid)->friends = {oakGuid};
    // The number runs on across both of Ash's clients, so no two of his messages are alike.
    auto say = [&, number = 0](TestClient& client, int32_t channel) mutable {
        const std::string words =
            std::to_string(++number); // the same after a loss would be one that is repeated
        return client
            .Ask<Msg_Lobby2Client_ReceiveChatMsg>(
                Msg_Client2Lobby_SendChatMsg{{}, 0, oakGuid, words, channel})
            .SendResult;
    };
    const auto countSaid = [&](TestClient& client) {
        int32_t count = 0;
        for (int32_t i = 0; i < 100; ++i)
            count += say(client, 1);
        return count;
    };
    // Of 100 messages half are accepted, and the rest get a SendResult of false.
    EXPECT_EQ(countSaid(ash), 50); // as after a silence of his line
    for (int32_t i = 0; i < 2; ++i)
        oak.Ask<Msg_Pong>(Msg_Ping()); // he has heard them
    m_Clock.nanoseconds += 3'000'000'000;
    // A new line brings no new allowance. Three seconds have earned three messages; if the count
    // belonged to the connection, it would be 50 again.
    TestClient again(*m_Server);
    again.Enter("Ash");
    EXPECT_EQ(countSaid(again), 3);
    EXPECT_FALSE(say(again, 2)); // to everybody neither
    EXPECT_EQ(oak.Expect<Msg_Lobby2Client_ReceiveChatMsg>().FriendMsgs.size(), 1u);
}

TEST_F(UnkindClientsTest, StrangersAreHeardOnceAfterABattleTogether) {
    constexpr int32_t TEAM_BATTLE = 13;
    TestClient oak(*m_Server), ash(*m_Server);
    const uint64_t oakGuid = oak.Enter("Oak").Guid, ashGuid = ash.Enter("Ash").Guid;
    const Player& player = *m_Server->GetLobby().Players().Find(oakGuid);
    // The answer to the last request shows that the server has handled the likes before it, so
    // player.likes can be read right away.
    const auto flood = [&] {
        for (int32_t i = 0; i < 3; ++i) {
            ash.Send(LuaMsg_Client2Lobby_RequestLikeTeammate{{}, oakGuid});
            ash.Ask<LuaMsg_Lobby2Client_ResponseUnfriend>(LuaMsg_Client2Lobby_RequestUnfriend{{}, oakGuid});
        }
    };
    flood();
    EXPECT_EQ(player.likes, 0);
    Fight({oakGuid, ashGuid}, TEAM_BATTLE);
    flood();
    EXPECT_EQ(player.likes, 0); // they still fight
    // It is enough that Ash has quit; Oak is still in the battle when the like counts. Of three
    // likes one is kept.
    ash.Ask<Msg_Lobby2Client_RequestQuitBattleResult>(Msg_Client2Lobby_RequestQuitBattle());
    flood();
    EXPECT_EQ(player.likes, 1);
    // Sent and not asked, since waiting for the pong here would throw away the like that Oak is to
    // find.
    oak.Send(Msg_Ping());
    EXPECT_EQ(oak.Expect<LuaMsg_Lobby2Client_ResponseLikeTeammate>().Guid, ashGuid);
    EXPECT_FALSE(oak.Find<LuaMsg_Lobby2Client_ResponseUnfriend>());
}

TEST_F(UnkindClientsTest, NobodyKeepsHisFriendsBusyWithoutEnd) {
    constexpr int32_t MIST = 12, TIMES = 300;
    TestClient oak(*m_Server), ash(*m_Server);
    const uint64_t oakGuid = oak.Enter("Oak").Guid, ashGuid = ash.Enter("Ash").Guid;
    // Each round is a call and its cancellation, 600 messages in all, and every one changes what
    // friends would be told of him.
    const auto flood = [&] {
        for (int32_t i = 0; i < TIMES; ++i) {
            ash.Send(LuaMsg_Client2Lobby_RequestMatch{{}, MIST, true, 1});
            ash.Send(LuaMsg_Client2Lobby_RequestCancelMatch());
        }
    };
    flood();
    ash.Ask<Msg_Pong>(Msg_Ping()); // nobody hears of it
    // From here on Ash's changes concern Oak, and the same flood that was harmless before costs
    // Ash his line.
    m_Server->GetLobby().Players().Find(ashGuid)->friends = {oakGuid};
    flood();
    EXPECT_TRUE(ash.IsLetGo());
    oak.Ask<Msg_Pong>(Msg_Ping());
}

TEST_F(UnkindClientsTest, WhoHasNoPlaceWaitsForTheNextBattle) {
    constexpr int32_t MIST = 12;
    Matches& matches = m_Server->GetLobby().GetMatches();
    // Two places for three who call, so one must be left over.
    matches.m_Tribes = 2;
    std::vector<std::unique_ptr<TestClient>> clients;
    std::vector<uint64_t> guids;
    for (const char* name : {"Oak", "Ash", "Elm"}) {
        clients.push_back(std::make_unique<TestClient>(*m_Server));
        guids.push_back(clients.back()->Enter(name).Guid);
    }
    m_Server->GetLobby().Players().Find(guids[1])->score = 700;
    // The order of joining decides who gets a place: Oak and Ash do, and Elm waits though he
    // called for the same battle.
    for (const uint64_t guid : guids)
        ASSERT_TRUE(matches.Join(guid, MIST));
    matches.Run();
    const BattleRoom* room = matches.Rooms().Of(guids[0]);
    ASSERT_TRUE(room);
    EXPECT_EQ(matches.Rooms().Of(guids[1]), room);
    EXPECT_FALSE(matches.Rooms().Of(guids[2]));
    EXPECT_TRUE(matches.IsWaiting(guids[2]));

    // By their scores the clients choose who else fights.
    EXPECT_EQ(room->Find(guids[0])->RankScore, std::vector<int32_t>{1});
    EXPECT_EQ(room->Find(guids[1])->RankScore, std::vector<int32_t>{700});
}

} // namespace
} // namespace client
