#pragma once

#include "local_server/battles/battle_rooms.h"
#include "protocol/lobby_script_messages.h"

namespace client {

class Lobby;
class LobbySession;
struct Player;

// Who waits for a battle, and what battles bring. Bots take the places that stay free when nobody else is
// expected.
class Matches {
public:
    using Records = BattleResults::Records;

    explicit Matches(Lobby& lobby);

    BattleRooms& Rooms() { return m_Rooms; }
    void Run(); // to be called all the time

    // Whoever is in the lobby computes the same battles as all others there. False when nobody fights that
    // battle online.
    bool Join(uint64_t guid, int32_t battleId);
    bool Cancel(uint64_t guid); // false when he waited for none
    bool IsWaiting(uint64_t guid) const;
    // The battle that he has to come back to, if any.
    const BattleRoom* RunningBattle(uint64_t guid) const;
    void Lead(LobbySession& session, const BattleRoom& room); // there, be it back or for the first time
    int32_t WaitingCount(uint64_t guid) const;                // for the same battle as he, himself included

    // Gives the player what a battle has brought, and tells him if he is here. His own record stands first.
    // A battle that is told of once more brings nothing new, also to a server that has begun meanwhile.
    // `battleId` is 0 where only the client knows it.
    void Settle(uint64_t guid, Records records, int32_t battleId);
    // The deeds of one who fights on count if he leaves, and if this server ends before his battle does.
    void NoteDeeds(uint64_t guid, const BattleResults::Deeds& deeds);
    void OnSignIn(uint64_t guid); // settles what the server before this one has left open
    static void TellSettlement(LobbySession& session); // once more, of the last battle, if any
    // Whether he has just fought beside the other one, and hasn't said so yet.
    bool TakeLike(uint64_t guid, uint64_t other);
    // Whose games differed from his in the last battle, once he is back from it.
    void TellDifferent(LobbySession& session);

    size_t m_Tribes = 24; // in a battle of everybody against everybody
    // For others to join in; four times as long when somebody is in the lobby who might.
    std::chrono::milliseconds m_CallTime{3000};
    // For tests, which can't wait for a whole battle.
    std::chrono::milliseconds m_TurnTime{0}; // 0: as long as the battle's row says
    uint32_t m_MostTurns = 54000;            // that clients can hold

private:
    struct Queue {
        std::vector<uint64_t> guids;
        std::chrono::nanoseconds start{0};
    };

    size_t PlacesIn(int32_t battleId) const;
    size_t PlacesForPeople(int32_t battleId) const;
    bool IsComplete(const Queue& queue, size_t places) const;
    std::vector<uint64_t> TakeNext(std::vector<uint64_t>& waiting, size_t places) const;
    void NoteDifferent(uint64_t guid, uint64_t other);
    void Begin(int32_t battleId, const std::vector<uint64_t>& guids);
    void NoteStanding(const BattleRoom& room, uint64_t guid);
    void NoteStandings();

    Lobby& m_Lobby;
    BattleRooms m_Rooms;
    std::map<int32_t, Queue> m_Queues;               // by battle
    std::map<uint64_t, std::set<uint64_t>> m_ToLike; // who fought beside somebody, until he has liked them
    std::chrono::nanoseconds m_NextStandings{0};     // when they are noted again
};

} // namespace client
