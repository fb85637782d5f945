/*
 * Checks what becomes of chat and news when a client's line breaks: words sent again must count
 * once, and whatever may not have been heard must be told again. The fixture keeps two players who
 * are friends, and a loss is played by putting a new client in the place of Oak's old one. Pings
 * carry the proof of arrival. A single one may have been under way before the words came, but a
 * second, sent after the first was answered, shows that they were heard.
 */
#include "lobby_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

// Two friends, whose clients can lose their lines.
class TalkTest : public LocalLobbyTest {
protected:
    TalkTest() {
        m_Oak.emplace(*m_Server);
        m_OakGuid = m_Oak->Enter("Oak").Guid;
        m_AshGuid = m_Ash.Enter("Ash").Guid;
        PlayerStore& players = m_Server->GetLobby().Players();
        players.Find(m_OakGuid)->friends = {m_AshGuid};
        players.Find(m_AshGuid)->friends = {m_OakGuid};
    }
    void ComeBack() {
        // emplace destroys the old client first, so its line is gone before the same player signs
        // in anew.
        m_Oak.emplace(*m_Server);
        m_Oak->Enter("Oak");
    }
    void Ping() { m_Oak->Ask<Msg_Pong>(Msg_Ping()); }
    void Say(const std::string& words) {
        const auto echo = m_Oak->Ask<Msg_Lobby2Client_ReceiveChatMsg>(
            Msg_Client2Lobby_SendChatMsg{{}, 0, m_AshGuid, words, 1});
        EXPECT_TRUE(echo.SendResult);
        EXPECT_THAT(WordsOf(echo), ElementsAre(words));
    }
    void SayToAll(const std::string& words) {
        m_Oak->Send(Msg_Client2Lobby_SendChatMsg{{}, 0, 0, words, 2});
        // Nothing is awaited for words to all, so the answered ping has to show that the server
        // has dealt with them.
        Ping();
    }
    std::vector<std::string> WorldWords() {
        std::vector<std::string> words;
        for (const auto& line :
             m_Ash.Ask<Msg_Lobby2Client_ResponseWorldChatMsg>(Msg_Client2Lobby_RequestWorldChatMsg()).Msgs)
            words.push_back(line.ChatTxt);
        return words;
    }
    static std::vector<std::string> WordsOf(const Msg_Lobby2Client_ReceiveChatMsg& message) {
        std::vector<std::string> words;
        for (const auto& line : message.FriendMsgs)
            words.insert(words.end(), line.ChatInfo.begin(), line.ChatInfo.end());
        return words;
    }
    std::vector<std::string> AshHears() {
        std::vector<std::string> words;
        m_Ash.Send(Msg_Ping());
        m_Server->Serve(1);
        // Find() takes each message out, so a second call gives only what has come since.
        while (const auto message = m_Ash.Find<Msg_Lobby2Client_ReceiveChatMsg>())
            for (const std::string& each : WordsOf(*message))
                words.push_back(each);
        return words;
    }

    std::optional<TestClient> m_Oak;
    TestClient m_Ash{*m_Server};
    uint64_t m_OakGuid = 0, m_AshGuid = 0;
};

// His client doesn't know whether it arrived before his line broke.
TEST_F(TalkTest, WhatAClientSaysAgainAfterALossIsSaidOnce) {
    Say("Are you there?");
    SayToAll("Hello!");
    for (int32_t loss = 0; loss < 2; ++loss) { // the second before he knows more
        ComeBack();
        // Say() expects the usual echo for repeated words, too: they are answered, but not passed
        // on to Ash again.
        Say("Are you there?");
        SayToAll("Hello!");
    }
    EXPECT_THAT(AshHears(), ElementsAre("Are you there?"));
    EXPECT_THAT(WorldWords(), ElementsAre("Hello!"));

    Say("Are you there?"); // now he does repeat himself
    EXPECT_THAT(AshHears(), ElementsAre("Are you there?"));
    Ping();
    Ping(); // he knows that the last one has arrived
    ComeBack();
    Say("Are you there?");
    EXPECT_THAT(AshHears(), ElementsAre("Are you there?"));
}

TEST_F(TalkTest, WhatADeadLineSwallowsIsToldOverTheNext) {
    const auto say = [&](const std::string& words) {
        m_Ash.Ask<Msg_Lobby2Client_ReceiveChatMsg>(Msg_Client2Lobby_SendChatMsg{{}, 0, m_OakGuid, words, 1});
    };
    const auto hearAgain = [&] { // behind the number of lines before
        const auto message = m_Oak->Expect<Msg_Lobby2Client_ReceiveChatMsg>();
        return std::pair(message.FriendMsgs.at(0).ReceiverGuid, WordsOf(message));
    };
    say("heard");
    Ping();
    Ping(); // since the first one was answered
    say("maybe heard");
    Ping(); // may have been on its way before
    say("swallowed");
    for (int32_t loss = 0; loss < 3; ++loss) {
        if (loss == 1)
            Restart(); // what he hasn't heard is kept, too
        ComeBack();
        // Three lines were said and one is known to be heard, hence the 1 before the two that are
        // told again. Telling them isn't proof of their arrival: without pings the same two come
        // after each loss.
        EXPECT_THAT(hearAgain(), testing::Pair(1, ElementsAre("maybe heard", "swallowed")));
    }
    Ping();
    Ping();
    ComeBack();
    // All three are known to be heard by now, so the count is 3 and no words follow.
    EXPECT_THAT(hearAgain(), testing::Pair(3, testing::IsEmpty()));
}

// So his client knows which one is refused.
TEST_F(TalkTest, EachLineIsAnsweredInItsTurn) {
    for (const int32_t channel : {1, 2})
        for (const char* words : {"one", "", "two"})
            m_Ash.Send(Msg_Client2Lobby_SendChatMsg{{}, 0, m_OakGuid, words, channel});
    m_Ash.Send(Msg_Ping());
    std::vector<std::string> answers;
    EXPECT_TRUE(WaitUntil(
        [&] {
            // Take() hands out messages of any kind in the order of their arrival, so the pong,
            // asked for last, ends the list. The answers lie outside the lambda because it may run
            // several times before that.
            while (const AnyMessage message = m_Ash.Take()) {
                if (message.As<Msg_Pong>())
                    return true;
                if (const auto* line = message.As<Msg_Lobby2Client_ReceiveChatMsg>())
                    answers.push_back(line->SendResult ? WordsOf(*line).at(0) : "refused");
                if (const auto* world = message.As<Msg_Lobby2Client_ResponseWorldChatMsg>())
                    for (const Msg_UserChatInfo& line : world->Msgs)
                        answers.push_back(line.ChatTxt.Get() + " to all");
            }
            return false;
        },
        [&] { m_Server->Serve(1); }));
    EXPECT_THAT(answers, ElementsAre("one", "refused", "two", "one to all", "refused", "two to all"));
}

TEST_F(TalkTest, NewsThatALineHasSwallowedIsToldAgain) {
    Player& oak = *m_Server->GetLobby().Players().Find(m_OakGuid);
    const auto hear = [&] {
        return std::pair(m_Oak
                             ->Ask<LuaMsg_Lobby2Client_ResponseSettleSeasonData>(
                                 LuaMsg_Client2Lobby_RequestSettleSeasonData())
                             .Score,
                         m_Oak
                             ->Ask<LuaMsg_Lobby2Client_GetTimeBoxInfo_Response>(
                                 LuaMsg_Client2Lobby_GetTimeBoxInfo_Request())
                             .ResultNewBoxIndex);
    };
    const std::pair news(std::vector<int32_t>{1500, 1200}, 2), none(std::vector<int32_t>(), -1);
    std::tie(oak.seasonEnd, oak.newTimeBox) = news;
    EXPECT_EQ(hear(), news);
    // On one line the news is told once, but being told isn't yet being heard: after the loss
    // below it comes again, and only two pings put an end to it.
    EXPECT_EQ(hear(), none);
    Ping(); // went with the questions
    ComeBack();
    EXPECT_EQ(hear(), news);
    Ping();
    Ping();
    ComeBack();
    EXPECT_EQ(hear(), none);
}

} // namespace
} // namespace client
