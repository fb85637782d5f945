/*
 * Moves the line to the lobby server from state to state by one table: an event looks up the row
 * of the present state and enters its next or its otherwise state. Events that don't fit the row's
 * kind of line are mostly ignored, so late news does no harm. Silence is measured from m_Since and
 * m_LastWord, while m_End bounds the way back for a player who sees the lobby. Only DropIfOver
 * notices that time has passed, so it has to be called steadily.
 */
#include "net/lobby/lobby_line.h"

#include "config/rows/text_id.h"

#include <algorithm>
#include <array>

namespace client {

namespace {

// The order counts: IsConnected takes everything from OPEN upwards. MISSING means wanted but not
// there yet.
enum class Line { UNWANTED, MISSING, OPEN, ACCEPTED };
enum class Words { NONE, CONNECTING, RECONNECTING, REASON };

constexpr int64_t c_ShakeHandTimeout = 60000, c_PingTimeout = 60000; // milliseconds, as all
// Twice 2.5 s makes 5 s there and back, which leaves the server 1 s.
constexpr int64_t ANSWER = 6000;                                     // slow lines take 2.5 s each way
constexpr int64_t ENDLESS = INT64_MAX;                               // it's the player's turn
constexpr int64_t RETRY = 10000; // who signs in may ask for another line after such a silence
constexpr int64_t c_WaitDisconnectTimeout = 5000; // mostly he is back before he need read of it

} // namespace

struct LobbyLine::Description {
    State state;
    Line line;
    State next;       // once that is done
    int64_t patience; // with the server's silence
    State otherwise;  // when that is over, or the line lost
    Words words;
};

const LobbyLine::Description& LobbyLine::Described() const {
    using enum State;
    // A row is found by its state's number, so a new State needs its row in the same place. First
    // sign-ins end in FAILED when they go wrong; the later ones lead back to COMING_BACK.
    static constexpr std::array<Description, static_cast<size_t>(COUNT)> STATES{{
        {RESTING, Line::UNWANTED, RESTING, ENDLESS, RESTING, Words::NONE},
        {CONNECTING, Line::MISSING, SHAKING_HANDS, c_PingTimeout, FAILED, Words::CONNECTING},
        {SHAKING_HANDS, Line::OPEN, SIGNING_IN, c_ShakeHandTimeout, FAILED, Words::CONNECTING},
        {SIGNING_IN, Line::ACCEPTED, SIGNED_IN, c_PingTimeout, FAILED, Words::CONNECTING},
        {FAILED, Line::UNWANTED, FAILED, ENDLESS, FAILED, Words::REASON},
        {SIGNED_IN, Line::ACCEPTED, SIGNED_IN, ANSWER, COMING_BACK, Words::NONE},
        {COMING_BACK, Line::MISSING, SHAKING_HANDS_AGAIN, c_PingTimeout, COMING_BACK, Words::RECONNECTING},
        {SHAKING_HANDS_AGAIN, Line::OPEN, SIGNING_IN_AGAIN, ANSWER, COMING_BACK, Words::RECONNECTING},
        {SIGNING_IN_AGAIN, Line::ACCEPTED, SIGNED_IN, ANSWER, COMING_BACK, Words::RECONNECTING},
        {REFUSED, Line::MISSING, SHAKING_HANDS_AGAIN, c_PingTimeout, REFUSED, Words::NONE},
        {GIVEN_UP, Line::UNWANTED, GIVEN_UP, ENDLESS, GIVEN_UP, Words::REASON},
        {REPLACED, Line::UNWANTED, REPLACED, ENDLESS, REPLACED, Words::REASON},
    }};
    static_assert(
        [] {
            // A forgotten row would be all zeros and fails here for its patience of 0. The last
            // condition allows ENDLESS exactly where no line is wanted.
            for (size_t i = 0; i < STATES.size(); ++i)
                if (STATES[i].state != static_cast<State>(i) || STATES[i].patience <= 0 ||
                    (STATES[i].patience == ENDLESS) != (STATES[i].line == Line::UNWANTED))
                    return false;
            return true;
        }(),
        "each state is described, and none waits for the server for ever");
    return STATES[static_cast<size_t>(m_State)];
}

bool LobbyLine::IsWanted() const {
    return Described().line != Line::UNWANTED;
}
bool LobbyLine::IsConnected() const {
    return Described().line >= Line::OPEN;
}
bool LobbyLine::CanSendMessage() const {
    return Described().line == Line::ACCEPTED;
}
// A range of the enum: states put between COMING_BACK and REFUSED count as the way back too.
bool LobbyLine::IsOnWayBack() const {
    return m_State >= State::COMING_BACK && m_State <= State::REFUSED;
}
bool LobbyLine::IsComingBack() const {
    return IsOnWayBack() && Described().line == Line::MISSING;
}
// Example: connecting since 0, last word at 4000: he may try again from 14000 on.
bool LobbyLine::CanTryAgain(int64_t now) const {
    return !IsWanted() || (m_State <= State::SIGNING_IN && now - std::max(m_Since, m_LastWord) >= RETRY);
}

void LobbyLine::Enter(State state, int64_t now) {
    m_State = state;
    m_Since = now;
}

void LobbyLine::BeginWayBack(int64_t now, int64_t end) {
    m_Begun = now;
    m_End = end;
    m_Reason = 0;
}

// Who is already on the way back keeps m_Begun and m_End, so a new start doesn't lengthen his
// wait.
void LobbyLine::Start(bool isSignedIn, int64_t now) {
    if (!isSignedIn)
        m_Reason = 0;
    else if (!IsOnWayBack()) // else the lobby has been found elsewhere
        BeginWayBack(now, now + c_PingTimeout);
    Enter(isSignedIn ? State::COMING_BACK : State::CONNECTING, now);
}

// Who came back from a battle to a lobby that answers again is waited for.
void LobbyLine::OnConnected(int64_t now) {
    if (Described().line != Line::MISSING)
        return;
    if (IsOnWayBack()) {
        m_Reason = 0;
        // Without a new end, DropIfOver would give up the fresh line at once where the lobby is
        // shown.
        if (now >= m_End)
            m_End = now + c_PingTimeout;
    }
    Enter(Described().next, now);
}

void LobbyLine::OnAccepted(int64_t now) {
    if (Described().line == Line::OPEN)
        Enter(Described().next, now);
}

void LobbyLine::OnSignedIn(int64_t now) {
    if (Described().line == Line::ACCEPTED)
        Enter(Described().next, now);
}

void LobbyLine::OnRefused(int32_t reason, int64_t now) {
    if (!IsConnected())
        return;
    m_Reason = reason;
    // The wait ends now: where the lobby is shown, the next DropIfOver gives up. In a battle
    // REFUSED lasts and still wants a line.
    m_End = now;
    Enter(m_State < State::SIGNED_IN ? State::FAILED : State::REFUSED, now);
}

void LobbyLine::OnReplaced(int64_t now) {
    m_Reason = TextId::OTHER_DEVICE;
    Enter(State::REPLACED, now);
}

// A server that ends says so; then nobody is kept waiting for it.
void LobbyLine::OnLost(int64_t now) {
    // Only a line that was signed in begins the way back here; a loss during later tries keeps the
    // old end.
    if (IsSignedIn())
        BeginWayBack(now, now);
    Enter(Described().otherwise, now);
}

// A dead line says nothing, and mostly another one takes its place in a moment.
bool LobbyLine::DropIfOver(int64_t now, bool isShown, std::optional<int64_t> askedAt) {
    const State before = m_State;
    // Signed in, silence counts from the open question; without one it is now, and nothing runs
    // out. Asked at 1000 with a word at 3000, the line is over at 9000.
    const int64_t asked = IsSignedIn() ? askedAt.value_or(now) : m_Since;
    const bool isSilent = now - std::max(asked, m_LastWord) >= Described().patience;
    if (isSilent) {
        // Silence already borne is counted in: with the last word at 3000 and the loss noticed at
        // 9000, the end is 63000, 54 s away.
        if (IsSignedIn())
            BeginWayBack(now, m_LastWord + c_PingTimeout);
        Enter(Described().otherwise, now);
    }
    if (isShown && IsOnWayBack() && now >= m_End)
        Enter(State::GIVEN_UP, now);
    if (!isShown && m_State == State::FAILED) // he does something else
        Enter(State::RESTING, now);
    // The state alone wouldn't tell: COMING_BACK runs out into COMING_BACK, and that try is over
    // all the same.
    return isSilent || m_State != before;
}

int32_t LobbyLine::Text(int64_t now, bool isShown, int32_t ifLost) const {
    switch (Described().words) {
    case Words::NONE:
        return 0;
    case Words::CONNECTING:
        return CanTryAgain(now) ? TextId::NO_ANSWER_YET : TextId::CONNECTING;
    case Words::RECONNECTING:
        // Nothing is shown in the first 5 s of the way back, counted from its beginning and not
        // from the latest try.
        return isShown && now >= m_Begun + c_WaitDisconnectTimeout ? TextId::CONNECTION_LOST_RECONNECTING : 0;
    case Words::REASON:
        return m_Reason != 0 ? m_Reason : ifLost;
    }
    return 0;
}

} // namespace client
