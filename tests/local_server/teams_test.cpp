/*
 * Drives a local lobby server with two friends' clients through inviting, getting ready, calling
 * for a battle, quitting and losing the line. The constructor enters both players and writes their
 * friendship into the server's records; the helpers then send one step each, and the tests read
 * the answers or look into Matches directly. Messages wait in each client's queue until they are
 * read, so a ping is often asked first to clear what earlier steps left there. The server moves
 * while a client waits or when a test calls Serve, and waiting times are set through m_CallTime or
 * the fake clock.
 */
#include "lobby_fixture.h"

#include "local_server/battles/matches.h"

namespace client {
namespace {

// MIST stands for a battle without room for two, the other two for battles that a team can enter
// together.
constexpr int32_t TEAM_BATTLE = 13, OTHER_TEAM_BATTLE = 15, MIST = 12;

using Invitation = LuaMsg_Lobby2Client_ReceivedTeamInvite_Response;
using TeamState = LuaMsg_Lobby2Client_TeamStateChange_Response;

// Two friends, and what they do one after the other.
class TeamsTest : public LocalLobbyTest {
protected:
    TeamsTest() {
        m_OakGuid = m_Oak->Enter("Oak").Guid;
        m_AshGuid = m_Ash->Enter("Ash").Guid;
        // Friendship is written in both directions and straight into the records, so no request or
        // answer about it lies in the clients' queues.
        m_Server->GetLobby().Players().Find(m_OakGuid)->friends = {m_AshGuid};
        m_Server->GetLobby().Players().Find(m_AshGuid)->friends = {m_OakGuid};
    }

    Matches& GetMatches() { return m_Server->GetLobby().GetMatches(); }
    // Waits until Ash has the invitation, so Answer() may follow at once. Oak is told of it too,
    // with SUCCESS, and that message stays unread in his queue.
    void Invite() {
        m_Oak->Send(LuaMsg_Client2Lobby_InviteFriend_Request{{}, m_AshGuid, TEAM_BATTLE});
        EXPECT_EQ(m_Ash->Expect<Invitation>().InviteFriendInfo->SendInviteGuid, m_OakGuid);
    }
    // Doesn't wait, because who hears the result differs: Oak does if the invitation still stands,
    // Ash himself if it comes too late.
    void Answer(bool isAccepted) {
        m_Ash->Send(LuaMsg_Client2Lobby_AccpetInvite_Request{{}, m_OakGuid, isAccepted});
    }
    void FormTeam() {
        Invite();
        Answer(true);
        EXPECT_TRUE(m_Oak->Expect<LuaMsg_Lobby2Client_AccpetInvite_Response>().IsAccpet);
    }
    // Whom those are about that have come, and what has become of them.
    std::vector<std::pair<uint64_t, Invitation::ResultCode>> Invitations(TestClient& client) {
        std::vector<std::pair<uint64_t, Invitation::ResultCode>> found;
        // The ping marks the end: whatever the server sent before its pong has been read by then.
        // This way a test can also show that nothing came.
        client.Send(Msg_Ping());
        const auto hasHeardAll = [&] {
            while (const AnyMessage message = client.Take()) {
                if (message.As<Msg_Pong>())
                    return true;
                // A message of this type that names no friend is passed over.
                const auto* each = message.As<Invitation>();
                if (each && each->InviteFriendInfo)
                    found.emplace_back(each->InviteFriendInfo->InvitedFriendGuid, each->SendResult);
            }
            return false;
        };
        // While nothing is at hand, the second function gives the server its turn; without it the
        // pong would not come.
        EXPECT_TRUE(WaitUntil(hasHeardAll, [&] { m_Server->Serve(1); }));
        return found;
    }
    // As the lobby's screen does when it opens.
    static TeamState Return(TestClient& client) {
        client.Ask<Msg_Pong>(Msg_Ping()); // what came before is of no interest
        return client.Ask<TeamState>(LuaMsg_Client2Lobby_RequestTeamInfo());
    }
    // The battle is named because readiness counts for the team's present battle. The reply comes
    // even if it named another one, so it doesn't prove that he is ready now.
    void BeReady(int32_t battleId = TEAM_BATTLE) {
        m_Ash->Ask<LuaMsg_Lobby2Client_TeamReady_Response>(
            LuaMsg_Client2Lobby_TeamReady_Request{{}, true, battleId});
    }
    void Start() {
        // Clears Oak's queue first. Otherwise the SUCCESS left over from Invite() would be taken
        // for the refusal that some tests expect next.
        m_Oak->Ask<Msg_Pong>(Msg_Ping());
        m_Oak->Send(LuaMsg_Client2Lobby_StartTeamMatch_Request{{}, 0, TEAM_BATTLE, 1});
    }
    // Without a call time the battle begins without waiting for more players. Oak's room exists
    // once the loop ends, so the comparison also fails if Ash has none.
    void ExpectOneBattle() {
        GetMatches().m_CallTime = {};
        const auto room = [&](uint64_t guid) { return GetMatches().Rooms().Of(guid); };
        while (!room(m_OakGuid))
            m_Server->Serve(1);
        EXPECT_EQ(room(m_AshGuid), room(m_OakGuid));
    }
    void Quit(TestClient& client) {
        client.Ask<Msg_Lobby2Client_RequestQuitBattleResult>(Msg_Client2Lobby_RequestQuitBattle());
    }

    // Optional, so that a test can drop a line with reset() or replace it with emplace() while the
    // server and the player's record live on.
    std::optional<TestClient> m_Oak{*m_Server}, m_Ash{*m_Server};
    uint64_t m_OakGuid, m_AshGuid;
};

// Follows a team through a whole battle and on to the next call: readiness is used up by the
// battle, by a change of battle and by calling off.
TEST_F(TeamsTest, NobodyIsTornOutOfABattle) {
    FormTeam();
    // The leader stands first in TeamInfo and the one who accepted second, so at(1) is Ash
    // throughout these tests.
    EXPECT_FALSE(Return(*m_Ash).TeamInfo.at(1).MemberState);
    BeReady();
    // The usual call time is kept and put back below. With none, the later call could become a
    // battle before Ash calls it off.
    const auto callTime = std::exchange(GetMatches().m_CallTime, {});
    Start();
    for (auto* client : {&m_Oak, &m_Ash})
        (*client)->Expect<LuaMsg_Lobby2Client_StartTeamMatch_Response>();
    const auto room = [&](uint64_t guid) { return GetMatches().Rooms().Of(guid); };
    while (!room(m_OakGuid)) // both wait, so nobody else is expected
        m_Server->Serve(1);
    const BattleRoom* first = room(m_OakGuid);
    EXPECT_EQ(room(m_AshGuid), first);
    GetMatches().m_CallTime = callTime;

    // Being ready was for that battle, and he who still fights or reads what it has brought is waited for.
    Quit(*m_Oak);
    EXPECT_FALSE(Return(*m_Oak).TeamInfo.at(1).MemberState);
    // A refused start comes to the leader as an invitation message: BUSY, with the guid of the one
    // who holds the team up.
    const auto startInVain = [&] {
        Start();
        const auto refusal = m_Oak->Expect<Invitation>();
        EXPECT_EQ(refusal.SendResult, Invitation::ResultCode::BUSY);
        EXPECT_EQ(refusal.InviteFriendInfo->InvitedFriendGuid, m_AshGuid);
    };
    startInVain();
    EXPECT_EQ(room(m_AshGuid), first);
    Quit(*m_Ash);
    // Ash has left the battle by now, but he hasn't said anew that he is ready, and that alone is
    // enough for a refusal.
    startInVain();
    EXPECT_EQ(Return(*m_Ash).TeamInfo.size(), 2u); // they are still a team
    BeReady();
    m_Oak->Send(LuaMsg_Client2Lobby_TeamStateChange_Request{{}, 0, 0, 0, 2, 0, OTHER_TEAM_BATTLE});
    // Passes over messages that still name another battle, until the one about the change has
    // come.
    while (m_Ash->Expect<Invitation>().battleType != OTHER_TEAM_BATTLE) {
    }
    EXPECT_FALSE(m_Ash->Expect<TeamState>().TeamInfo.at(1).MemberState); // ready for the other one
    BeReady();                                                           // before he has heard of it
    EXPECT_FALSE(Return(*m_Ash).TeamInfo.at(1).MemberState);
    // Start() still sends 13 though the team now stands at 15. The call is expected to go through
    // all the same, Ash being ready for 15.
    BeReady(OTHER_TEAM_BATTLE);
    Start();
    m_Ash->Expect<LuaMsg_Lobby2Client_StartTeamMatch_Response>();
    m_Ash->Ask<LuaMsg_Lobby2Client_CancelMatchResult>(LuaMsg_Client2Lobby_RequestCancelMatch());
    m_Oak->Expect<LuaMsg_Lobby2Client_CancelMatchResult>();  // he wouldn't want to go alone
    EXPECT_FALSE(Return(*m_Oak).TeamInfo.at(1).MemberState); // who calls it off isn't ready
}

// His band stands there beside his friend's, and he couldn't reach it or was torn out of it.
TEST_F(TeamsTest, WhoseBattleStillRunsIsLedThereByAnyCall) {
    using Match = LuaMsg_Lobby2Client_MatchResult;
    FormTeam();
    BeReady();
    GetMatches().m_CallTime = {};
    Start();
    // Each player has a key of his own for his battle. Getting the same key again shows that he is
    // led back to it, and another key that a new battle was made.
    const uint32_t oaksKey = m_Oak->Expect<Match>().AuthKey, ashsKey = m_Ash->Expect<Match>().AuthKey;
    // One request is for another battle and alone, the other for the same one with the team.
    // Neither may take him out of the running one.
    const LuaMsg_Client2Lobby_RequestMatch alone{{}, MIST, true, 1};
    const LuaMsg_Client2Lobby_StartTeamMatch_Request together{{}, 0, TEAM_BATTLE, 1};
    EXPECT_EQ(m_Oak->Ask<Match>(alone).AuthKey, oaksKey);
    EXPECT_EQ(m_Oak->Ask<Match>(together).AuthKey, oaksKey);
    EXPECT_EQ(m_Ash->Ask<Match>(alone).AuthKey, ashsKey);
    EXPECT_EQ(m_Ash->Ask<Match>(LuaMsg_Client2Lobby_TeamReady_Request{{}, true, TEAM_BATTLE}).AuthKey,
              ashsKey);

    Quit(*m_Oak);
    // He must leave the team first, since a call for himself would be cancelled while he is in it
    // with Ash.
    m_Oak->Ask<LuaMsg_Lobby2Client_LeaveTeam_Response>(LuaMsg_Client2Lobby_LeaveTeam_Request());
    EXPECT_NE(m_Oak->Ask<Match>(alone).AuthKey, oaksKey); // he has left that one himself
    EXPECT_EQ(m_Ash->Ask<Match>(alone).AuthKey, ashsKey);
}

// Neither the one who called before he heard that his friend came, nor the friend.
TEST_F(TeamsTest, NobodyGoesAloneWhileHisFriendsWait) {
    FormTeam();
    // Both are in one team, so a call for oneself is answered with a cancellation instead of a
    // place in the queue.
    for (auto* client : {&m_Oak, &m_Ash})
        (*client)->Ask<LuaMsg_Lobby2Client_CancelMatchResult>(
            LuaMsg_Client2Lobby_RequestMatch{{}, MIST, true, 1});
    EXPECT_FALSE(GetMatches().IsWaiting(m_OakGuid) || GetMatches().IsWaiting(m_AshGuid));
    // Nor does he who leads without the others, and he hears why.
    Start();
    // Ash hasn't said that he is ready, so Oak gets the team's state, which shows who is missing.
    EXPECT_FALSE(m_Oak->Expect<TeamState>().TeamInfo.at(1).MemberState);
}

TEST_F(TeamsTest, WhoAcceptsAnInvitationCallsForNoBattleOfHisOwn) {
    constexpr int32_t GETTING_READY = 2;
    m_Ash->Ask<LuaMsg_Lobby2Client_RequestMatchResult>(LuaMsg_Client2Lobby_RequestMatch{{}, MIST, true, 1});
    // Oak hears that Ash has called before he invites him, so the acceptance surely comes after
    // the call that it has to end.
    while (m_Oak->Expect<LuaMsg_Lobby2Client_UpdateFriendsState>().FriendState.at(0).State != GETTING_READY) {
    }
    FormTeam();
    m_Ash->Expect<LuaMsg_Lobby2Client_CancelMatchResult>();
    EXPECT_FALSE(GetMatches().IsWaiting(m_AshGuid));
}

// Goes through three ends of an invitation: it is refused, the inviter leaves his team, and the
// friendship ends before the answer.
TEST_F(TeamsTest, BothHearWhatBecomesOfAnInvitation) {
    using Reply = LuaMsg_Lobby2Client_AccpetInvite_Response;
    Invite();
    Answer(false);
    EXPECT_FALSE(m_Oak->Expect<Reply>().IsAccpet);
    Invite();
    m_Oak->Ask<LuaMsg_Lobby2Client_LeaveTeam_Response>(LuaMsg_Client2Lobby_LeaveTeam_Request());
    Answer(true);
    // An answer that comes too late goes back to Ash, with his own guid and IsAccpet false, so
    // that he doesn't believe himself in a team.
    const auto tooLate = m_Ash->Expect<Reply>();
    EXPECT_EQ(tooLate.AccpetInviteGuid, m_AshGuid);
    EXPECT_FALSE(tooLate.IsAccpet);
    Invite();
    m_Oak->Ask<LuaMsg_Lobby2Client_ResponseUnfriend>(LuaMsg_Client2Lobby_RequestUnfriend{{}, m_AshGuid});
    Answer(true);
    EXPECT_FALSE(m_Ash->Expect<Reply>().IsAccpet);
    EXPECT_TRUE(Return(*m_Ash).TeamInfo.empty());
}

// Each leads a team of his own by then.
TEST_F(TeamsTest, TwoWhoInviteEachOtherAreOneTeam) {
    Invite();
    m_Ash->Send(LuaMsg_Client2Lobby_InviteFriend_Request{{}, m_OakGuid, OTHER_TEAM_BATTLE});
    Answer(true);
    // Oak's states may include one from when he was alone, so those with fewer than two are passed
    // over.
    while (m_Oak->Expect<TeamState>().TeamInfo.size() < 2) {
    }
    m_Oak->Ask<Msg_Pong>(Msg_Ping());
    // He accepts an invitation from his own teammate. The team must neither split nor list anybody
    // twice.
    const auto state = m_Oak->Ask<TeamState>(LuaMsg_Client2Lobby_AccpetInvite_Request{{}, m_AshGuid, true});
    EXPECT_EQ(state.TeamInfo.size(), 2u);
}

TEST_F(TeamsTest, WhoIsInvitedTwiceAnswersOnce) {
    Invite();
    // Sent directly, because Invite() would wait for a second message at Ash's, and none comes
    // while the first invitation is unanswered.
    m_Oak->Send(LuaMsg_Client2Lobby_InviteFriend_Request{{}, m_AshGuid, TEAM_BATTLE});
    const std::pair success(m_AshGuid, Invitation::ResultCode::SUCCESS);
    EXPECT_THAT(Invitations(*m_Oak), testing::ElementsAre(success, success));
    EXPECT_THAT(Invitations(*m_Ash), testing::IsEmpty());
    // One refusal settles both invitations. The next Invite() reaches Ash again, which shows that
    // nothing of the old ones is left to hold it back.
    Answer(false);
    EXPECT_FALSE(m_Oak->Expect<LuaMsg_Lobby2Client_AccpetInvite_Response>().IsAccpet);
    Invite();
    Answer(true);
    EXPECT_TRUE(m_Oak->Expect<LuaMsg_Lobby2Client_AccpetInvite_Response>().IsAccpet);
    EXPECT_EQ(Return(*m_Ash).TeamInfo.size(), 2u);
}

// Either line may be dead without anybody knowing.
TEST_F(TeamsTest, WhoComesBackFindsTheInvitationsThatStand) {
    using Code = Invitation::ResultCode;
    using testing::ElementsAre, testing::IsEmpty, testing::Pair;
    // Emplacing destroys the old client before the new one connects. The ping clears what entering
    // brought, so the list holds what the request for the team's state brings.
    const auto comeBack = [&](std::optional<TestClient>& client, const char* name) {
        client.emplace(*m_Server).Enter(name);
        client->Ask<Msg_Pong>(Msg_Ping()); // he tells nothing again
        client->Send(LuaMsg_Client2Lobby_RequestTeamInfo());
        return Invitations(*client);
    };
    Invite();
    // Done twice, so that being told of an invitation once doesn't use it up. Both sides hear of
    // the same guest, Ash with NONE and Oak with SUCCESS.
    for (int32_t loss = 0; loss < 2; ++loss) {
        EXPECT_THAT(comeBack(m_Ash, "Ash"), ElementsAre(Pair(m_AshGuid, Code::NONE)));
        EXPECT_THAT(comeBack(m_Oak, "Oak"), ElementsAre(Pair(m_AshGuid, Code::SUCCESS)));
    }
    Answer(false);
    m_Oak->Expect<LuaMsg_Lobby2Client_AccpetInvite_Response>();
    EXPECT_THAT(comeBack(m_Oak, "Oak"), IsEmpty());
    EXPECT_THAT(comeBack(m_Ash, "Ash"), IsEmpty());
    Invite();
    // The inviter's leaving withdraws the invitation, so Ash finds nothing when he comes back.
    m_Oak->Ask<LuaMsg_Lobby2Client_LeaveTeam_Response>(LuaMsg_Client2Lobby_LeaveTeam_Request());
    EXPECT_THAT(comeBack(m_Ash, "Ash"), IsEmpty());
}

TEST_F(TeamsTest, WhoAcceptsWhileHisTeamCallsForTribesComesAlong) {
    Invite();
    // Oak is still alone in his team, so nobody's readiness holds up the call.
    Start();
    const auto call = m_Oak->Expect<LuaMsg_Lobby2Client_StartTeamMatch_Response>();
    Answer(true);
    // The same MatchTime shows that Ash joins the call already running instead of starting
    // another.
    EXPECT_EQ(m_Ash->Expect<LuaMsg_Lobby2Client_StartTeamMatch_Response>().MatchTime, call.MatchTime);
    ExpectOneBattle();
}

// He has invited his friend, and then called alone from the lobby.
TEST_F(TeamsTest, WhoAcceptsWhileHisFriendCallsAloneFindsHimAllTheSame) {
    // Oak calls with the request for a single player while his invitation is open. What becomes of
    // that call when Ash accepts depends on whether the battle has room for two.
    const auto call = [&](int32_t battleId) {
        Invite();
        m_Oak->Ask<LuaMsg_Lobby2Client_RequestMatchResult>(
            LuaMsg_Client2Lobby_RequestMatch{{}, battleId, true, 1});
        Answer(true);
    };
    call(MIST);
    m_Oak->Expect<LuaMsg_Lobby2Client_CancelMatchResult>(); // where there is no room for two
    EXPECT_FALSE(GetMatches().IsWaiting(m_OakGuid) || GetMatches().IsWaiting(m_AshGuid));
    // Ends the team, so that the second round begins with an invitation again.
    m_Ash->Ask<LuaMsg_Lobby2Client_LeaveTeam_Response>(LuaMsg_Client2Lobby_LeaveTeam_Request());
    call(TEAM_BATTLE);
    m_Ash->Expect<LuaMsg_Lobby2Client_StartTeamMatch_Response>();
    ExpectOneBattle();
}

// His place is kept for a while.
TEST_F(TeamsTest, ALostLineEndsNoTeam) {
    FormTeam();
    BeReady();
    // The client goes without a word to the lobby, unlike one who leaves his team.
    m_Ash.reset();
    TeamState state;
    // States sent before the loss still show Ash as ready. He must stay listed at place 1 but lose
    // his readiness.
    do
        state = m_Oak->Expect<TeamState>();
    while (state.TeamInfo.at(1).MemberState);
    Start();
    EXPECT_EQ(m_Oak->Expect<Invitation>().SendResult, Invitation::ResultCode::OFFLINE);
    m_Ash.emplace(*m_Server).Enter("Ash");
    EXPECT_EQ(Return(*m_Ash).TeamInfo.size(), 2u);

    m_Ash.reset();
    // The lobby must have noticed the loss before the clock moves, as his place is kept from then
    // on.
    while (m_Server->GetLobby().Find(m_AshGuid))
        m_Server->Serve(1);
    EXPECT_EQ(Return(*m_Oak).TeamInfo.size(), 2u);
    for (const size_t size : {2u, 1u}) { // after half a minute and a whole one
        // Twice 31 seconds make 62: after the first step he is still listed, after the second he
        // isn't. Oak speaks between the steps, so his own line isn't silent for the whole minute.
        m_Clock.nanoseconds += 31'000'000'000;
        EXPECT_EQ(Return(*m_Oak).TeamInfo.size(), size);
    }
}

TEST_F(LocalLobbyTest, TwoWhoAskEachOtherAreFriends) {
    TestClient oak(*m_Server), ash(*m_Server);
    const uint64_t oakGuid = oak.Enter("Oak").Guid, ashGuid = ash.Enter("Зоя Ash-Áe").Guid;
    // A search finds part of a name whatever its case, accents, width or way of writing: "a" with
    // a combining accent and plain "AE" both find "Áe".
    for (const std::string name : {"aSH", "зоя ", "a\u0301e", "AE", "ａｓｈ"}) {
        const LuaMsg_Client2Lobby_RequestSearchfriend request{{}, name};
        EXPECT_EQ(oak.Ask<LuaMsg_Lobby2Client_ResponseSearchfriend>(request).SearchFriends.size(), 1u)
            << name;
    }
    using Reply = LuaMsg_Lobby2Client_ResponseAddfriend;
    // The first request merely stands. The one in the other direction makes them friends at once,
    // and Oak is told that it was agreed.
    EXPECT_EQ(oak.Ask<Reply>(LuaMsg_Client2Lobby_RequestAddfriend{{}, ashGuid, ""}).Result,
              Reply::ResultCode::SUCCESS);
    EXPECT_EQ(ash.Ask<Reply>(LuaMsg_Client2Lobby_RequestAddfriend{{}, oakGuid, ""}).Result,
              Reply::ResultCode::FRIEND);
    oak.Expect<LuaMsg_Lobby2Client_ResponseAgreeToAddFriend>();
    EXPECT_EQ(m_Server->GetLobby().Players().Find(oakGuid)->friends, std::vector{ashGuid});
    EXPECT_EQ(m_Server->GetLobby().Players().Find(ashGuid)->friends, std::vector{oakGuid});
}

TEST_F(TeamsTest, EverybodySeesANewTribeItsClothesAndANewName) {
    constexpr int32_t OTHER_TRIBE = 2, ITS_CLOTHES = 3;
    FormTeam();
    Player& ash = *m_Server->GetLobby().Players().Find(m_AshGuid);
    // Tribes and clothes are put into the record directly, so that Ash owns what he is about to
    // choose.
    ash.tribes = {1, OTHER_TRIBE};
    ash.skins = {{{}, ITS_CLOTHES, 0, false}};
    for (auto* client : {&m_Oak, &m_Ash})
        (*client)->Ask<Msg_Pong>(Msg_Ping()); // how the team was formed
    m_Ash->Send(LuaMsg_Client2Lobby_SetSkinId_Request{{}, OTHER_TRIBE});
    // Ash gets the new state as well as Oak, so both screens show the same team.
    for (auto* client : {&m_Oak, &m_Ash})
        EXPECT_EQ((*client)->Expect<TeamState>().TeamInfo.at(1).SkinId, OTHER_TRIBE);
    m_Ash->Send(LuaMsg_Client2Lobby_UseTribeSkin_Request{{}, 0, ITS_CLOTHES});
    EXPECT_THAT(m_Oak->Expect<TeamState>().TeamInfo.at(1).TribeSkinIds, testing::Contains(ITS_CLOTHES));
    m_Ash->Send(LuaMsg_Client2Lobby_RequestRename{{}, "Elm"});
    EXPECT_EQ(m_Oak->Expect<TeamState>().TeamInfo.at(1).FriendName, "Elm");
}

} // namespace
} // namespace client
