#pragma once

#include "protocol/lobby_script_messages.h"

#include <list>

namespace client {

class Lobby;
class LobbySession;

// Players who go into battle together, again and again.
struct Team {
    struct Member {
        uint64_t guid;
        bool isReady = false; // for the next battle
        int64_t lostAt = 0;   // his connection, in nanoseconds; 0 while he is here
    };
    struct Invitation {
        uint64_t from, to;
        bool operator==(const Invitation&) const = default;
    };

    int32_t number = 0;
    int32_t battleId = 0;
    std::vector<Member> members;         // the first one leads
    std::vector<Invitation> invitations; // that nobody has answered yet
    int64_t matchStart = 0;              // Unix seconds; 0 while it isn't matching
};

class Teams {
public:
    explicit Teams(Lobby& lobby) : m_Lobby(lobby) {}

    static size_t SizeFor(int32_t battleId); // 0 where nobody fights together

    Team* Of(uint64_t guid);
    const std::list<Team>& All() const { return m_Teams; }
    Team& Create(uint64_t leader, int32_t battleId); // he leaves his former one
    void Join(Team& team, uint64_t guid);
    void Leave(uint64_t guid); // a team of nobody is gone
    void SetReady(uint64_t guid, bool isReady);
    void ChooseBattle(Team& team, int32_t battleId);
    void StartMatch(Team& team);
    void EndMatch(Team& team);                         // it waits for no battle any more
    void OnBattle(const std::vector<uint64_t>& guids); // they fight now
    void OnLoss(uint64_t guid);                        // he may come back
    void OnReturn(uint64_t guid);
    void OnNewLook(uint64_t guid); // his name, tribe or clothes
    void Run();                    // to be called all the time
    void Tell(Team& team);         // all its members
    std::vector<ClientLobbyLuaMessage::LuaMsg_TeamMember> Describe(const Team& team) const;

private:
    Team::Member* Find(uint64_t guid);
    void JoinMatch(const Team& team, uint64_t guid);
    void EndReadiness(Team& team);
    void EndOwnCall(uint64_t guid);
    void TellFriends(const Team& team);

    Lobby& m_Lobby;
    std::list<Team> m_Teams;
    int32_t m_LastNumber = 0;
};

} // namespace client
