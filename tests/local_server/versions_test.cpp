// Clients that aren't alike, and what the server does about it.
#include "lobby_fixture.h"

#include "local_server/battles/matches.h"

namespace client {
namespace {

constexpr int32_t VERSION_NOT_FIT = 2, MIST = 12, VALLEY = 11;

TEST_F(LocalLobbyTest, OnlyItsOwnVersionIsLetIn) {
    TestClient client(*m_Server);
    // Both older and newer versions are refused. The same client enters afterwards, so a refusal
    // doesn't end the line.
    for (const char* version : {"", "0.9.15", "99.0.0"})
        EXPECT_EQ(client.ShakeHands(version), VERSION_NOT_FIT) << version;
    client.Enter("Oak");
}

TEST_F(LocalLobbyTest, OnlyThoseWhoWillMeetAreOnTheirWay) {
    TestClient oak(*m_Server), ash(*m_Server), fir(*m_Server);
    // The last part of a version is for updates that leave battles as they are.
    const auto join = [&](TestClient& client, const char* name, int32_t battle, const char* version) {
        client.Enter(name);
        // Waits for the answer, so that each is in the queue before the next one comes and before
        // anybody is counted.
        client.Ask<LuaMsg_Lobby2Client_RequestMatchResult>(
            LuaMsg_Client2Lobby_RequestMatch{{}, battle, true, VersionConfig::ConvertVersionToNum(version)});
    };
    join(oak, "Oak", MIST, "1.0.2.0");
    join(ash, "Ash", VALLEY, "1.0.2.0");
    join(fir, "Fir", MIST, "1.0.2.7");
    const auto count = [](TestClient& client) {
        return client
            .Ask<LuaMsg_Lobby2Client_GetCurMatchUserCountResult>(LuaMsg_Client2Lobby_GetCurMatchUserCount())
            .Count;
    };
    EXPECT_EQ(count(oak), 2);
    EXPECT_EQ(count(ash), 1);
}

TEST_F(LocalLobbyTest, FriendsWhoseGamesDifferHearOfItAfterTheBattle) {
    TestClient oak(*m_Server), ash(*m_Server);
    BattleRoom& room = Fight({oak.Enter("Oak").Guid, ash.Enter("Ash").Guid}, MIST);
    // The two games report different ranks for the same bot, 20 and 21, so they can't have
    // computed the same battle. Both lines then end, and no further report is to come.
    for (int32_t i = 0; i < 2; ++i) {
        ClientBattleCSharpMessage::Msg_Client2Battle_CombatEliminated fall;
        fall.PlayerCombatInfoList.emplace_back().UserGuid = room.GetInfo().users.back().Guid; // a bot
        fall.PlayerCombatInfoList[0].Rank = 20 + i;
        room.Answer(&m_Games[i], fall);
        room.OnLoss(&m_Games[i]);
    }
    m_Server->GetLobby().GetMatches().Run();
    // The notice comes once the player has quit and asks for his room, so both steps are needed in
    // this order.
    const auto heard = [](TestClient& client) { // back at the fire
        client.Ask<Msg_Lobby2Client_RequestQuitBattleResult>(Msg_Client2Lobby_RequestQuitBattle());
        client.Send(Msg_Client2Lobby_RequestRoomInfo());
        return client.Expect<Msg_Lobby2Client_RequestNoticeMessageResult>().Text.Get();
    };
    // Each is told the other's name, as it is with him that his game disagreed.
    EXPECT_THAT(heard(oak), testing::EndsWith("\nAsh"));
    EXPECT_THAT(heard(ash), testing::EndsWith("\nOak"));
}

} // namespace
} // namespace client
