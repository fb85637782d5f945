#pragma once

#include "local_server/connections/battle_port.h"

#include <map>
#include <set>

namespace client {

// The voices of one battle's people. What somebody says goes to those who want to hear him, at once, and is
// kept nowhere.
class BattleVoices {
public:
    explicit BattleVoices(BattlePort& port) : m_Port(port) {}

    // `member` is who he is in the battle. Throws for what no client sends. False when he left with it.
    bool Answer(ENetPeer* from, int32_t member, std::string_view payload);
    bool Leave(ENetPeer* peer); // false for one who wasn't here

private:
    // So many frames a second, and half as many at once after a connection held them up.
    class Allowance {
    public:
        explicit Allowance(int32_t aSecond);
        bool Take();

    private:
        double m_Speed, m_Left;
        int64_t m_Time; // nanoseconds
    };
    struct Person {
        static constexpr int32_t FRAMES = 60, VOICES = 8; // a second; that anybody hears at once

        int32_t member;
        std::set<int32_t> wanted{};
        Allowance toSay{FRAMES}, toHear{FRAMES * VOICES};
    };

    void PassOn(Person& from, const std::string& payload);

    BattlePort& m_Port;
    std::map<ENetPeer*, Person> m_People;
};

} // namespace client
