/*
 * Checks which of two devices keeps one account when both sign in and their connections break.
 * SignIn enters without a key and stores the key it gets in the Device; ComesBack opens a new
 * connection with that stored key and tells whether the server still takes it. IsTold waits for
 * the notice that another device has taken over, and then for the end of the connection. The
 * account changes hands at the last step of entering, so some tests hold back the message from
 * Knock to make it arrive late.
 */
#include "lobby_fixture.h"

namespace client {
namespace {

// One player with two devices. Their clients come back by themselves when their lines are lost.
class DevicesTest : public LocalLobbyTest {
protected:
    struct Device {
        std::optional<TestClient> client;
        uint32_t authKey = 0;
    };
    void SignIn(Device& device) {
        device.client.emplace(*m_Server);
        device.authKey = device.client->Enter("Oak").AuthKey;
    }
    // Whether the account is still his.
    bool ComesBack(Device& device) {
        // Replacing the client closes its old socket first, which is how a lost line is played
        // here.
        device.client.emplace(*m_Server);
        device.client->Send(device.client->Knock("Oak", device.authKey));
        device.client->Send(Msg_Ping());
        std::optional<Msg_Lobby2Client_OtherDeviceLogin> isTold;
        std::optional<Msg_Lobby2Client_RoleEnterResult> role;
        EXPECT_TRUE(WaitUntil(
            [&] {
                while (const AnyMessage message = device.client->Take()) {
                    if (const auto* entered = message.As<Msg_Lobby2Client_RoleEnterResult>())
                        role = *entered;
                    if (message.As<Msg_Lobby2Client_OtherDeviceLogin>())
                        isTold.emplace();
                }
                return isTold || role;
            },
            [&] { m_Server->Serve(1); }));
        EXPECT_NE(isTold.has_value(), role.has_value());
        if (role) {
            // The key mustn't change on coming back: if a new one were lost on its way, the device
            // would hold a key that no longer counts.
            EXPECT_EQ(role->AuthKey, device.authKey) << "the answer may be lost, too";
        }
        return role.has_value();
    }
    static bool IsTold(Device& device) {
        device.client->Expect<Msg_Lobby2Client_OtherDeviceLogin>();
        return device.client->IsLetGo();
    }

    Device m_Phone, m_Tablet;
};

TEST_F(DevicesTest, WhoSignsInLastKeepsTheAccountWhateverLinesAreLost) {
    SignIn(m_Phone);
    EXPECT_TRUE(ComesBack(m_Phone));
    SignIn(m_Tablet);
    EXPECT_TRUE(IsTold(m_Phone));
    for (int32_t round = 0; round < 2; ++round) {
        EXPECT_FALSE(ComesBack(m_Phone)); // while the tablet is there
        // The Pong shows that the phone's vain attempt hasn't cost the tablet its connection.
        m_Tablet.client->Ask<Msg_Pong>(Msg_Ping());
        m_Tablet.client.reset();
        EXPECT_FALSE(ComesBack(m_Phone)); // and when both have lost their lines
        EXPECT_TRUE(ComesBack(m_Tablet));
        Restart();
        EXPECT_FALSE(ComesBack(m_Phone));
        EXPECT_TRUE(ComesBack(m_Tablet));
        EXPECT_FALSE(ComesBack(m_Phone));
    }
    SignIn(m_Phone); // himself
    EXPECT_TRUE(IsTold(m_Tablet));
    EXPECT_FALSE(ComesBack(m_Tablet));
    EXPECT_TRUE(ComesBack(m_Phone));
}

// The network is silent just as a client says who it is. It takes another line, and is in when those words
// come.
TEST_F(DevicesTest, NobodyIsThrownOutByHisOwnLateWords) {
    for (const bool isComingBack : {false, true, false}) // at first as a newcomer
        for (const bool isNextLineLostToo : {false, true}) {
            TestClient late(*m_Server);
            // These words carry the key of this moment, 0 for a newcomer, and are sent only after
            // later connections have entered.
            const auto lastWords = late.Knock("Oak", isComingBack ? m_Phone.authKey : 0);
            if (!isComingBack)
                SignIn(m_Phone);
            // Counts the connections taken meanwhile: 0 or 1 after a newcomer's SignIn, 1 or 2 for
            // one who comes back.
            for (int32_t lines = isComingBack + isNextLineLostToo; lines > 0; --lines)
                EXPECT_TRUE(ComesBack(m_Phone));
            late.Ask<Msg_Lobby2Client_OtherDeviceLogin>(lastWords); // which nobody reads
            m_Phone.client->Ask<Msg_Pong>(Msg_Ping());
            ASSERT_FALSE(HasFailure());
            EXPECT_TRUE(ComesBack(m_Phone));
        }
}

TEST_F(DevicesTest, TheOtherDevicesLateWordsTakeTheAccountOver) {
    SignIn(m_Phone);
    Device *former = &m_Phone, *next = &m_Tablet;
    for (int32_t round = 0; round < 3; ++round) {
        next->client.emplace(*m_Server);
        const auto lastWords = next->client->Knock("Oak", 0);
        // Shaking hands and logging in take nothing away yet; the former device loses the account
        // when lastWords arrive.
        EXPECT_TRUE(ComesBack(*former));
        next->authKey = next->client->Ask<Msg_Lobby2Client_RoleEnterResult>(lastWords).AuthKey;
        EXPECT_TRUE(IsTold(*former));
        EXPECT_FALSE(ComesBack(*former));
        EXPECT_TRUE(ComesBack(*next));
        // The roles change each round, so the phone, first replaced by the tablet, replaces it in
        // the second.
        std::swap(former, next);
    }
}

TEST_F(DevicesTest, WhoThinksAboutHisNameForLongStillTakesTheAccountOver) {
    TestClient tablet(*m_Server);
    tablet.ShakeHands(VersionConfig::GetGameVersionString(false));
    tablet.Ask<Msg_Lobby2Client_RequestLoginResult>(
        Msg_Client2Lobby_DirectLogin{{}, 0, "", "", "Oak", 0, ""});
    SignIn(m_Phone);
    // The phone has created the account's role by now, yet the Guid answered here still lets the
    // tablet in and puts the phone out.
    const auto role = tablet.Ask<Msg_Lobby2Client_CreateRoleResult>(
        Msg_Client2Lobby_CreateRole{{}, "Ash", true, 1, 1, "", ""});
    tablet.Ask<Msg_Lobby2Client_RoleEnterResult>(Msg_Client2Lobby_RoleEnter{{}, role.Guid, "", ""});
    EXPECT_TRUE(IsTold(m_Phone));
}

TEST_F(DevicesTest, TheFormerDeviceDoesNotComeBackToHisBattleEither) {
    SignIn(m_Phone);
    const uint64_t guid = m_Server->GetLobby().Players().FindByAccount("Oak")->guid;
    BattleRoom& room = Fight({guid}, 12);
    const uint32_t formerKey = room.Find(guid)->AuthKey;
    EXPECT_TRUE(ComesBack(m_Phone));
    // His own new connection leaves the battle's key as it was, so a running game isn't cut off.
    EXPECT_EQ(room.Find(guid)->AuthKey, formerKey);
    SignIn(m_Tablet);
    // The tablet's entry makes the room deaf to the phone's game and voids formerKey; the new key
    // comes from RequestRoomInfo.
    EXPECT_FALSE(room.Answer(&m_Games[0], ClientBattleCSharpMessage::Msg_Client2Battle_RequestBattleInfo()));
    EXPECT_FALSE(room.Admit(&m_Games[1], formerKey, {}));
    const auto way =
        m_Tablet.client->Ask<Msg_Lobby2Client_ResponseRoomInfo>(Msg_Client2Lobby_RequestRoomInfo());
    EXPECT_TRUE(room.Admit(&m_Games[1], way.AuthKey, {}));
}

} // namespace
} // namespace client
