/*
 * Checks the states of LobbyLine in three ways: each event in each state against a table, one slow
 * reconnection with exact times, and thousands of random histories in a simulated World. LobbyLine
 * is handed the time with its calls, so minutes pass without waiting. In() builds the starting
 * states for the table and the slow line, while World plays network, server and player around a
 * line of its own and judges the displayed text after each step.
 */
#include "net/lobby/lobby_line.h"

#include "config/rows/text_id.h"

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <random>

namespace client {
namespace {

using State = LobbyLine::State;
using enum LobbyLine::State;

constexpr int64_t MINUTE = 60000, NOW = 1000000;

// Each by the shortest way.
LobbyLine In(State state, int64_t now) {
    // Builds the state before by recursion, then takes one step with now as the last argument, so
    // a case names just its predecessor. SIGNING_IN, for example, comes from Start(false, now),
    // OnConnected(now) and OnAccepted(now) on a resting line.
    const auto after = [now](State before, auto step, auto... arguments) {
        LobbyLine line = In(before, now);
        (line.*step)(arguments..., now);
        return line;
    };
    // Without a default, compilers can warn when a new state has no way here.
    switch (state) {
    case RESTING:
    case COUNT:
        break;
    case CONNECTING:
        return after(RESTING, &LobbyLine::Start, false);
    case SHAKING_HANDS:
        return after(CONNECTING, &LobbyLine::OnConnected);
    case SIGNING_IN:
        return after(SHAKING_HANDS, &LobbyLine::OnAccepted);
    case FAILED:
        return after(CONNECTING, &LobbyLine::OnLost);
    case SIGNED_IN:
        return after(SIGNING_IN, &LobbyLine::OnSignedIn);
    case COMING_BACK:
        return after(SIGNED_IN, &LobbyLine::OnLost);
    case SHAKING_HANDS_AGAIN:
        return after(COMING_BACK, &LobbyLine::OnConnected);
    case SIGNING_IN_AGAIN:
        return after(SHAKING_HANDS_AGAIN, &LobbyLine::OnAccepted);
    case REFUSED:
        // The way leads through an earlier sign-in, because a refusal during the first one ends in
        // FAILED instead.
        return after(SHAKING_HANDS_AGAIN, &LobbyLine::OnRefused, TextId::VERSIONS_DIFFER);
    case GIVEN_UP:
        return after(COMING_BACK, &LobbyLine::GiveUp);
    case REPLACED:
        return after(SIGNING_IN_AGAIN, &LobbyLine::OnReplaced);
    }
    // A new line is at rest already.
    return {};
}

TEST(LobbyLineTest, WhateverHappensLeadsOn) {
    // Their order is that of the columns in the table below, so an event added here needs its
    // column at the same place. The last two differ just in the second argument of DropIfOver,
    // which is true at the camp.
    const std::pair<const char*, std::function<void(LobbyLine&)>> events[] = {
        {"connected", [](LobbyLine& line) { line.OnConnected(NOW); }},
        {"accepted", [](LobbyLine& line) { line.OnAccepted(NOW); }},
        {"signed in", [](LobbyLine& line) { line.OnSignedIn(NOW); }},
        {"refused", [](LobbyLine& line) { line.OnRefused(TextId::VERSIONS_DIFFER, NOW); }},
        {"lost", [](LobbyLine& line) { line.OnLost(NOW); }},
        {"silent for a minute in a battle",
         [](LobbyLine& line) { line.DropIfOver(NOW + MINUTE, false, NOW); }},
        {"silent for a minute at the camp",
         [](LobbyLine& line) { line.DropIfOver(NOW + MINUTE, true, NOW); }},
    };
    // The key is the state before, the columns are the states after. SIGNED_IN, say, becomes
    // COMING_BACK when lost; after a silent minute it is COMING_BACK in a battle but GIVEN_UP at
    // the camp.
    const std::map<State, std::array<State, std::size(events)>> next = {
        {RESTING, {RESTING, RESTING, RESTING, RESTING, RESTING, RESTING, RESTING}},
        {CONNECTING, {SHAKING_HANDS, CONNECTING, CONNECTING, CONNECTING, FAILED, RESTING, FAILED}},
        {SHAKING_HANDS, {SHAKING_HANDS, SIGNING_IN, SHAKING_HANDS, FAILED, FAILED, RESTING, FAILED}},
        {SIGNING_IN, {SIGNING_IN, SIGNING_IN, SIGNED_IN, FAILED, FAILED, RESTING, FAILED}},
        {FAILED, {FAILED, FAILED, FAILED, FAILED, FAILED, RESTING, FAILED}},
        {SIGNED_IN, {SIGNED_IN, SIGNED_IN, SIGNED_IN, REFUSED, COMING_BACK, COMING_BACK, GIVEN_UP}},
        {COMING_BACK,
         {SHAKING_HANDS_AGAIN, COMING_BACK, COMING_BACK, COMING_BACK, COMING_BACK, COMING_BACK, GIVEN_UP}},
        {SHAKING_HANDS_AGAIN,
         {SHAKING_HANDS_AGAIN, SIGNING_IN_AGAIN, SHAKING_HANDS_AGAIN, REFUSED, COMING_BACK, COMING_BACK,
          GIVEN_UP}},
        {SIGNING_IN_AGAIN,
         {SIGNING_IN_AGAIN, SIGNING_IN_AGAIN, SIGNED_IN, REFUSED, COMING_BACK, COMING_BACK, GIVEN_UP}},
        {REFUSED, {SHAKING_HANDS_AGAIN, REFUSED, REFUSED, REFUSED, REFUSED, REFUSED, GIVEN_UP}},
        {GIVEN_UP, {GIVEN_UP, GIVEN_UP, GIVEN_UP, GIVEN_UP, GIVEN_UP, GIVEN_UP, GIVEN_UP}},
        {REPLACED, {REPLACED, REPLACED, REPLACED, REPLACED, REPLACED, REPLACED, REPLACED}},
    };
    // A state without a row fails here instead of going untested.
    ASSERT_EQ(next.size(), static_cast<size_t>(COUNT));
    for (const auto& [state, states] : next)
        for (size_t i = 0; i < states.size(); ++i) {
            // Each pair gets a new line, or one event would change where the next begins.
            LobbyLine line = In(state, NOW);
            ASSERT_EQ(line.Now(), state);
            events[i].second(line);
            EXPECT_EQ(line.Now(), states[i])
                << "state " << static_cast<int>(state) << ", " << events[i].first;
        }
}

TEST(LobbyLineTest, ASlowLineIsNotDead) {
    LobbyLine line = In(SIGNED_IN, 0);
    line.OnWord(0);
    // The question asked at 0 is still open at 6000 ms, and the line is dropped. The waits below
    // are 5900 ms, just short of that.
    EXPECT_TRUE(line.DropIfOver(6000, true, 0));
    int64_t now = 6000;
    const auto goesOn = [&] {
        // The time moves on before the check, and the events that follow get the same time. Five
        // waits end at 6000 + 5 * 5900 = 35500, so coming back may take 29.5 s without being cut
        // short.
        return !line.DropIfOver(now += 5900, true, {});
    }; // 2.5 s each way, and a slow server
    EXPECT_TRUE(goesOn());
    line.OnConnected(now);
    EXPECT_TRUE(goesOn());
    line.OnAccepted(now);
    for (int32_t answers = 0; answers < 3; ++answers) {
        EXPECT_TRUE(goesOn());
        line.OnWord(now);
    }
    line.OnSignedIn(now);
    EXPECT_TRUE(line.IsSignedIn());
    now += MINUTE;
    EXPECT_FALSE(line.DropIfOver(now, true, {})) << "nobody has asked";
}

// A lobby, the way there, and a player who is now at the camp and now in a battle. Time goes by in steps.
class World {
public:
    // The seed fixes the whole history, so a failure can be replayed from the number in its trace.
    explicit World(uint32_t seed) : m_Random(seed) {}

    void Suffer(int32_t seconds) {
        const int64_t end = m_Now + seconds * 1000;
        // The first event comes at once, later ones after 50 to 15000 ms. Afterwards network and
        // server work again, but a dead connection, another version or a slow way remains for the
        // line to cope with.
        for (int64_t next = m_Now; m_Now < end; Step())
            if (m_Now >= next) {
                next = m_Now + Pick(50, 15000);
                Happen(Pick(0, 8));
            }
        m_IsReachable = m_IsAnswering = true;
    }
    // The server speaks before silence is judged, so an answer due in this very step still counts.
    // Judge comes last and sees the state in which the step ends.
    void Step() {
        m_Now += STEP;
        if (m_Line.IsWanted())
            Serve();
        if (m_Line.DropIfOver(m_Now, m_IsShown, m_AskedAt))
            Connect();
        Judge();
    }
    void Show(bool isShown) { m_IsShown = isShown; }
    void SignIn() {
        m_Line.Start(false, m_Now);
        m_IsReplaced = false;
        Connect();
    }

    const LobbyLine& Line() const { return m_Line; }
    int64_t Now() const { return m_Now; }
    int32_t Text() const { return m_Line.Text(m_Now, m_IsShown, TextId::SIGN_IN_AGAIN); }
    bool IsShown() const { return m_IsShown; }

private:
    static constexpr int64_t STEP = 50, ATTEMPT = 10000;

    int32_t Pick(int32_t from, int32_t to) { return std::uniform_int_distribution(from, to)(m_Random); }
    void Connect() {
        // An attempt begun while the network is unreachable fails after ATTEMPT, even if the
        // network returns meanwhile. An open question belonged to the old connection, so it is
        // forgotten.
        m_IsAlive = m_IsReachable;
        m_AnswerAt = m_Now + (m_IsAlive ? m_Way : ATTEMPT);
        m_AskedAt.reset();
    }
    void Ask() { m_AnswerAt = m_Now + m_Way; }
    void Lose() {
        m_Line.OnLost(m_Now);
        Connect();
    }
    void Happen(int32_t what) {
        switch (what) {
        case 0:
            // Nothing tells a connected line of this; it has to conclude it from the silence.
            m_IsAlive = false;
            break; // the phone changes its network
        case 1:
            m_IsReachable = m_IsAlive = false;
            break;
        case 2:
            m_IsReachable = true;
            break;
        case 3:
            m_IsAnswering = !m_IsAnswering;
            break;
        case 4: // the server begins anew, perhaps as another version
            m_IsOther = Pick(0, 3) == 0;
            // Here a live connection learns of its end at once, unlike in the cases above.
            if (m_IsAlive && m_Line.IsWanted())
                Lose();
            break;
        case 5:
            // He can leave the camp from SIGNED_IN on and not during a first sign-in. The
            // comparison relies on the order of the states in the enum.
            m_IsShown = !m_IsShown || m_Line.Now() < SIGNED_IN;
            break;
        case 6:
            // At most 5 s, which is less than the 6 s of silence that got the slow line above
            // dropped.
            m_Way = Pick(1, 5000);
            break;
        case 7:
            m_IsReplaced = Pick(0, 9) == 0;
            break;
        case 8:
            if (m_IsShown && !m_Line.IsWanted())
                SignIn();
        }
    }
    void Serve() {
        // Once signed in, one question at a time is open, and DropIfOver is given the moment it
        // was asked.
        if (m_Line.IsSignedIn() && !m_AskedAt) {
            m_AskedAt = m_Now;
            Ask();
        }
        if (m_Now < m_AnswerAt)
            return;
        if (!m_Line.IsConnected()) {
            if (!m_IsAlive)
                return Lose();
            m_Line.OnConnected(m_Now);
            return Ask();
        }
        // The due time stays in the past, so a server that answers again does so in the next step,
        // while a dead connection stays silent until it is replaced.
        if (!m_IsAlive || !m_IsAnswering)
            return;
        m_Line.OnWord(m_Now);
        if (m_Line.IsSignedIn())
            return m_AskedAt.reset();
        if (!m_Line.CanSendMessage()) {
            if (!m_IsOther)
                m_Line.OnAccepted(m_Now);
            else
                m_Line.OnRefused(TextId::VERSIONS_DIFFER, m_Now);
        } else if (m_IsReplaced && m_Line.Now() == SIGNING_IN_AGAIN) {
            m_Line.OnReplaced(m_Now);
        } else {
            m_Line.OnSignedIn(m_Now);
        }
        Ask();
    }
    // What he reads is true at any time.
    void Judge() const {
        const int32_t text = Text();
        const bool isTip = text == TextId::CONNECTION_LOST_RECONNECTING;
        const bool isConnecting = text == TextId::CONNECTING || text == TextId::NO_ANSWER_YET;
        // Read from the top: no text while signed in or at rest, a connecting text during the
        // first sign-in, at most the reconnecting tip while the line is still wanted, and
        // otherwise a reason. The tip needs the camp, so in a battle a line on its way back must
        // show nothing.
        const bool isTrue = m_Line.IsSignedIn() || m_Line.Now() == RESTING ? text == 0
                            : m_Line.Now() < FAILED                        ? isConnecting
                            : m_Line.IsWanted()                            ? text == 0 || (isTip && m_IsShown)
                                                : text != 0 && !isTip && !isConnecting;
        EXPECT_TRUE(isTrue) << "text " << text << ", state " << static_cast<int>(m_Line.Now());
    }

    std::mt19937 m_Random;
    LobbyLine m_Line;
    int64_t m_Now = NOW;
    int32_t m_Way = 100; // there and back
    bool m_IsReachable = true, m_IsAnswering = true, m_IsOther = false, m_IsReplaced = false;
    bool m_IsShown = true;
    bool m_IsAlive = false; // the connection, or the attempt
    // When the next answer, or the outcome of an attempt, is due.
    int64_t m_AnswerAt = 0;
    // Empty while no question is open.
    std::optional<int64_t> m_AskedAt;
};

TEST(LobbyLineTest, OnceTheNetworkWorksHeIsSignedInOrReadsWhyNot) {
    for (uint32_t seed = 0; seed < 3000; ++seed) {
        SCOPED_TRACE(seed);
        World world(seed);
        world.SignIn();
        world.Suffer(120);
        const int64_t start = world.Now(), patience = world.Line().Now() < SIGNED_IN ? MINUTE : MINUTE / 2;
        // A refusal in a battle counts as settled, though he can't read it there. Back at the
        // camp, the next step has to turn it into a text.
        const auto isSettled = [&] {
            return world.Line().IsSignedIn() || !world.Line().IsWanted() ||
                   (!world.IsShown() && world.Line().Now() == REFUSED);
        };
        while (!isSettled() && world.Now() < start + patience)
            world.Step();
        ASSERT_TRUE(isSettled()) << "state " << static_cast<int>(world.Line().Now());
        world.Show(true);
        world.Step();
        // Exactly one must hold: he is signed in, or there is a text.
        ASSERT_NE(world.Line().IsSignedIn(), world.Text() != 0);
        // Judge reports without stopping, so this ends the test at the first bad seed.
        ASSERT_FALSE(HasFailure());
    }
}

} // namespace
} // namespace client
