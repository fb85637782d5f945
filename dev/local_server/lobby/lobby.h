#pragma once

#include "local_server/connections/tcp_server.h"
#include "local_server/lobby/answer.h"
#include "local_server/lobby/teams.h"
#include "local_server/players/player_store.h"

#include <random>
#include <set>

namespace client {

class Lobby;
class Matches;

// One client in the lobby.
class LobbySession : public TcpClient {
public:
    LobbySession(int socket, Lobby& lobby);
    ~LobbySession() override;

    Lobby& Home() const { return m_Lobby; }
    Player& Me() const { return *m_Player; } // once the client has entered with a role
    bool HasEntered() const { return m_Player != nullptr; }
    void Enter(Player& player);

    // Native messages and those of the scripts alike.
    template <AMessage M>
    void Send(const M& message) {
        SendMessage(message, M::s_Info);
    }

    std::string account;         // signed in to; empty before
    uint64_t loginNumber = 0;    // of all logins, by when they were heard: the last one of this line
    uint32_t authKey = 0;        // that the client came with; none when its player signs in himself
    std::set<int32_t> toldItems; // of the bag: those that the client has
    uint64_t toldWorldLine = 0;  // the last one
    int32_t toldDay = 0;
    bool hasSettlement = false; // of his last battle

protected:
    bool OnReceived(std::string& received) override;

private:
    void SendMessage(MessageRef message, const MessageInfo& info);
    void Take(std::string_view payload);
    void Handle(const AnyMessage& message);

    Lobby& m_Lobby;
    Player* m_Player = nullptr;
    uint64_t m_SentCount = 0; // messages
};

// The clients that are here, and the players they belong to. The answers lie in lobby_*.cpp.
class Lobby {
public:
    Lobby(int32_t port, std::shared_ptr<PlayersFile> players);
    ~Lobby(); // where Matches are known

    TcpServer& Server() { return m_Server; }
    PlayerStore& Players() { return m_Players; }
    Matches& GetMatches() { return *m_Matches; }
    LobbySession* Find(uint64_t guid) const; // none while the player is away
    const std::vector<LobbySession*>& Sessions() const { return m_Sessions; }
    int32_t StateOf(uint64_t guid);              // 0 away, 1 in the lobby, 2 in a team, 3 in a battle
    int32_t PlaceOf(const Player& player) const; // among all, by score
    void TellFriends(const Player& player);      // where he is now
    void BeginDay();                             // for those whose last one is over
    bool HasRoomForNewcomer();                   // else too many came lately; each makes the file larger
    void NoteChange() { m_Players.NoteChange(); }
    uint64_t NextLogin() { return ++m_LoginCount; }
    int32_t Random(int32_t count) { return std::uniform_int_distribution(0, count - 1)(m_Random); }

    Teams teams{*this};
    std::vector<ClientLobbyCSharpMessage::Msg_UserChatInfo> worldLines; // the last ones
    std::string mastersPassword;                                        // none: nobody is one

private:
    friend class LobbySession;

    PlayerStore m_Players;
    int32_t m_Season = 0;         // the last one that players were told of
    int64_t m_NewcomersUntil = 0; // nanoseconds: each new one puts it off
    uint64_t m_SentCount = 0;     // messages, to all
    uint64_t m_LoginCount = 0;
    std::unique_ptr<Matches> m_Matches;
    std::vector<LobbySession*> m_Sessions;
    std::mt19937 m_Random{std::random_device()()};
    TcpServer m_Server; // last, so that its clients go first
};

} // namespace client
