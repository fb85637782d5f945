#pragma once

#include <cstdint>
#include <optional>

namespace client {

// How the line to the lobby server stands: the only place that knows. Each state is described once, in a
// table (lobby_line.cpp): how long it may last without a word of the server, what follows then, and what the
// player reads meanwhile. It knows neither sockets nor panels; its owner tells it what happens, and the time,
// in milliseconds of TimeUtility.
class LobbyLine {
public:
    enum class State {
        RESTING, // nobody wants a line
        // Of who signs in.
        CONNECTING,
        SHAKING_HANDS,
        SIGNING_IN,
        FAILED,
        SIGNED_IN, // or a newcomer, who is asked who he is
        // Of who was signed in, and is signed in anew by himself.
        COMING_BACK,
        SHAKING_HANDS_AGAIN,
        SIGNING_IN_AGAIN,
        REFUSED,  // which he hears at the camp
        GIVEN_UP, // he has to sign in himself
        REPLACED, // by his other device
        COUNT
    };

    void Start(bool isSignedIn, int64_t now); // who has signed in comes back
    void Rest() { Enter(State::RESTING, m_Since); }

    void OnConnected(int64_t now);
    void OnAccepted(int64_t now); // as a client
    void OnSignedIn(int64_t now);
    void OnRefused(int32_t reason, int64_t now); // a text, or 0: no better than lost
    void OnReplaced(int64_t now);
    void OnLost(int64_t now); // or not reached
    void OnWord(int64_t now) { m_LastWord = now; }
    void GiveUp(int64_t now) { Enter(State::GIVEN_UP, now); }

    // Once a frame. Whoever is signed in has asked the server something at `askedAt`, and has no answer yet.
    // In a battle, where the lobby isn't shown, he comes back in silence, however long it takes. True when
    // the line that there was is of no use any more.
    bool DropIfOver(int64_t now, bool isShown, std::optional<int64_t> askedAt);

    State Now() const { return m_State; }
    bool IsWanted() const; // be it there or not
    bool IsConnected() const;
    bool CanSendMessage() const; // the server has accepted the client
    bool IsSignedIn() const { return m_State == State::SIGNED_IN; }
    bool CanTryAgain(int64_t now) const; // himself: no line comes, or the one there is has long said nothing
    bool IsComingBack() const;           // and there is no line yet
    bool IsRefused() const { return m_State == State::REFUSED; }
    // What the player reads; 0: nothing. He has to answer it once no line is wanted.
    int32_t Text(int64_t now, bool isShown, int32_t ifLost) const;

private:
    struct Description;
    const Description& Described() const;
    bool IsOnWayBack() const;
    void Enter(State state, int64_t now);
    void BeginWayBack(int64_t now, int64_t end);

    State m_State = State::RESTING;
    int64_t m_Since = 0;
    int64_t m_LastWord = 0; // of the server
    int64_t m_Begun = 0;    // the way back
    int64_t m_End = 0;      // of it, where the player waits for it
    int32_t m_Reason = 0;   // why he isn't signed in: a text; 0: the line was lost
};

} // namespace client
