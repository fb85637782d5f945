#pragma once

#include "local_server/battles/battle_room.h"

#include <functional>
#include <list>
#include <random>

namespace client {

// The battle server: all online battles of this machine, behind one port.
class BattleRooms {
public:
    explicit BattleRooms(const char* ip = "0.0.0.0", uint16_t port = 0);

    int32_t Port() const { return m_Port.Port(); }
    int Socket() const { return m_Port.Socket(); }
    void Serve(); // to be called all the time

    // People get their keys here.
    const BattleRoom& Open(BattleRoom::Info info);
    // Where that player fights, also when he has lost his way there; none once he has left.
    const BattleRoom* Of(uint64_t guid) const;
    const std::list<BattleRoom>& All() const { return m_Rooms; }
    std::vector<std::pair<uint64_t, uint64_t>> TakeDifferent(); // as results tell them, of all rooms
    void ChangeKey(uint64_t guid); // his former device, if any, doesn't come back to his battle
    void Leave(uint64_t guid);
    void NoteDeeds(uint64_t guid, const BattleResults::Deeds& deeds);
    void OnDoubleExp(uint64_t guid);
    void OnSignIn(uint64_t guid);

    // Somebody has left that battle, or has never come back to it.
    std::function<void(const BattleRoom&, uint64_t guid)> m_OnLeave = [](const BattleRoom&, uint64_t) {};
    // Somebody's result is known, and waits for him.
    std::function<void(const BattleRoom&, uint64_t guid)> m_OnResult = [](const BattleRoom&, uint64_t) {};

private:
    void SendStrangersAway();
    void AnswerAll();
    void Answer(ENetPeer* from, const AnyMessage& message);
    void ShakeHands(ENetPeer* from, uint32_t authKey);
    void KeepWaiting(ENetPeer* former);

    BattlePort m_Port;
    std::list<BattleRoom> m_Rooms;
    std::map<ENetPeer*, std::chrono::nanoseconds> m_Strangers; // clients who haven't shown a key
    std::random_device m_Random;
    int32_t m_LastRoomId = 0;
};

} // namespace client
