#include "local_server/battles/battle_voices.h"

#include "core/clock.h"
#include "protocol/voice_packet.h"

#include <algorithm>

namespace client {

BattleVoices::Allowance::Allowance(int32_t aSecond)
    : m_Speed(aSecond), m_Left(aSecond / 2.0), m_Time(Clock::MonotonicNanoseconds()) {}

bool BattleVoices::Allowance::Take() {
    constexpr double SECOND = 1e9;
    const int64_t now = Clock::MonotonicNanoseconds();
    m_Left = std::min(m_Speed / 2, m_Left + static_cast<double>(now - m_Time) / SECOND * m_Speed);
    m_Time = now;
    if (m_Left < 1)
        return false;
    --m_Left;
    return true;
}

bool BattleVoices::Answer(ENetPeer* from, int32_t member, std::string_view payload) {
    const auto packet = VoicePacket::Read(payload);
    if (!packet)
        throw std::runtime_error("no voice is like that");
    if (packet->kind == VoicePacket::Kind::ENTER) {
        m_People.try_emplace(from, Person{member});
        m_Port.LetVoicesPass(from);
        m_Port.SendBytes(from, VoicePacket{VoicePacket::Kind::ENTER, member}.Write());
        return true;
    }
    const auto person = m_People.find(from);
    if (person == m_People.end())
        return true; // has left, and some of his words come late
    if (packet->kind == VoicePacket::Kind::LEAVE)
        return !Leave(from);
    if (packet->kind == VoicePacket::Kind::HEAR) {
        person->second.wanted.clear();
        for (size_t i = 0; i + VoicePacket::NUMBER <= packet->body.size(); i += VoicePacket::NUMBER)
            person->second.wanted.insert(static_cast<int32_t>(VoicePacket::NumberAt(packet->body, i)));
    } else {
        PassOn(person->second,
               VoicePacket{packet->kind, person->second.member, packet->frame, packet->body}.Write());
    }
    return true;
}

void BattleVoices::PassOn(Person& from, const std::string& payload) {
    if (!from.toSay.Take())
        return;
    for (auto& [peer, person] : m_People)
        if (person.wanted.contains(from.member) && &person != &from && person.toHear.Take())
            m_Port.SendBytes(peer, payload, ENET_PACKET_FLAG_UNSEQUENCED);
}

bool BattleVoices::Leave(ENetPeer* peer) {
    return m_People.erase(peer) > 0;
}

} // namespace client
