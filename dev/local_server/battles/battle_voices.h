#pragma once

#include "local_server/allowance.h"
#include "local_server/connections/battle_port.h"

#include <map>
#include <set>

namespace client {

// The voices of one battle's people. What somebody says goes to those who want to hear him, at once, and is
// kept nowhere.
class BattleVoices {
public:
    explicit BattleVoices(BattlePort& port) : m_Port(port) {}

    // Who somebody is in the battle. -1 for one without a team.
    struct Member {
        int32_t id, team = -1;
    };
    // Throws for what no client sends. False when he left with it.
    bool Answer(ENetPeer* from, Member member, std::string_view payload);
    bool OnLoss(ENetPeer* peer); // false for one who wasn't here

    void SpeakToAll(int32_t member, bool isWanted); // else only his team hears him

private:
    // Half of a second's may come at once after a connection held them up.
    static Allowance OfFrames(int32_t aSecond) { return {double(aSecond), aSecond / 2.0}; }
    // He stays one after he has left: whoever comes and goes says no more than others.
    struct Person {
        static constexpr int32_t FRAMES = 60, VOICES = 8; // a second; that anybody hears at once

        Member member;
        bool isHere = false;
        std::set<int32_t> wanted{};
        Allowance toSay = OfFrames(FRAMES), toHear = OfFrames(FRAMES * VOICES);
    };

    void Enter(ENetPeer* peer, Person& person);
    void PassOn(Person& from, const std::string& payload);
    bool MayHear(const Person& person, const Member& speaker) const;

    BattlePort& m_Port;
    std::map<ENetPeer*, Person> m_People;
    std::set<int32_t> m_Public; // who speak to all
};

} // namespace client
