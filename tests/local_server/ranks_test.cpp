/*
 * Checks that the gain shown beside a player's own rank is the place held when the day began less
 * the place held now, among everybody and among friends. Battles are settled straight in the
 * lobby, while the lists are asked for over a client's line. The steps build on one another, as
 * points from earlier fights stay.
 */
#include "lobby_fixture.h"

namespace client {
namespace {

// Among everybody and among one's friends, since the day began.
TEST_F(LocalLobbyTest, ThePlacesThatOneHasGainedAreThoseOfTheList) {
    PlayerStore& players = m_Server->GetLobby().Players();
    std::vector<uint64_t> others;
    for (int32_t i = 0; i < 20; ++i) {
        Player player;
        player.account = player.name = "Player " + std::to_string(i);
        others.push_back(players.Add(std::move(player)).guid);
    }
    TestClient client(*m_Server);
    const uint64_t guid = client.Enter("Ash").Guid;
    players.Find(guid)->friends = {others[0], others[1]};
    const auto fight = [&](uint64_t who, int32_t place) {
        static uint32_t s_Time = 300000; // in which no two battles take equally long
        CommonMessage::Msg_PlayerCombatData record;
        record.UserGuid = who;
        record.Rank = place;
        record.BattleTime = ++s_Time;
        m_Server->GetLobby().GetMatches().Settle(who, {record}, 12);
    };
    const auto expect = [&](int32_t kind, int32_t place, int32_t change) {
        const auto list = client.Ask<LuaMsg_Lobby2Client_ResponseRankList>(
            LuaMsg_Client2Lobby_RequestRankList{{}, 0, kind});
        ASSERT_TRUE(list.MyRankInfo);
        EXPECT_EQ(list.MyRankInfo->Rank, place);
        EXPECT_EQ(list.MyRankInfo->RankChange, change);
        EXPECT_EQ(list.RankList.at(static_cast<size_t>(place) - 1).Guid, guid);
    };
    constexpr int32_t EVERYBODY = 0, FRIENDS = 1;
    expect(EVERYBODY, 21, 0);
    expect(FRIENDS, 3, 0);
    fight(guid, 2);
    expect(EVERYBODY, 1, 20);
    expect(FRIENDS, 1, 2);
    for (const size_t i : {0, 5, 6})
        fight(others[i], 1);
    // Three others have passed Ash: 21 - 4 = 17. Only others[0] of them is a friend, hence 3 - 2 =
    // 1.
    expect(EVERYBODY, 4, 17);
    expect(FRIENDS, 2, 1);
    for (std::string& time : players.Find(guid)->battles.BattleRecordTime)
        time = "2020-01-01 08:00"; // yesterday's points are his by now
    // Without today's points the others began at nothing and Ash first, so 1 - 4 = -3.
    expect(EVERYBODY, 4, -3);
}

} // namespace
} // namespace client
