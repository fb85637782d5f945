/*
 * Takes a client's voice packets and passes his words on to those who may hear them. Answer reads
 * a packet and gives it to Enter or PassOn, or changes the Person kept for that connection. One
 * has to enter before anything else of his counts, and then to name whom he wants to hear, since
 * entering empties that list. PassOn asks MayHear for each person, and both sides' allowances
 * decide what is dropped.
 */
#include "local_server/battles/battle_voices.h"

#include "protocol/voice_packet.h"

namespace client {

bool BattleVoices::Answer(ENetPeer* from, Member member, std::string_view payload) {
    const auto packet = VoicePacket::Read(payload);
    if (!packet)
        throw std::runtime_error("no voice is like that");
    Person& person = m_People.try_emplace(from, Person{member}).first->second;
    if (packet->kind == VoicePacket::Kind::ENTER) {
        Enter(from, person);
    } else if (!person.isHere) {
        // has left, and some of his words come late
    } else if (packet->kind == VoicePacket::Kind::LEAVE) {
        person.isHere = false;
        return false;
    } else if (packet->kind == VoicePacket::Kind::HEAR) {
        person.wanted.clear();
        for (size_t i = 0; i + VoicePacket::NUMBER <= packet->body.size(); i += VoicePacket::NUMBER)
            person.wanted.insert(static_cast<int32_t>(VoicePacket::NumberAt(packet->body, i)));
    } else {
        // The number sent along is the one the caller gave for this connection, not one out of the
        // packet.
        PassOn(person, VoicePacket{packet->kind, member.id, packet->frame, packet->body}.Write());
    }
    return true;
}

// Counts as a word of his, since everybody hears when he leaves again.
void BattleVoices::Enter(ENetPeer* peer, Person& person) {
    if (!person.toSay.Take())
        return;
    person.isHere = true;
    person.wanted.clear();
    m_Port.LetVoicesPass(peer);
    m_Port.SendBytes(peer, VoicePacket{VoicePacket::Kind::ENTER, person.member.id}.Write());
}

void BattleVoices::SpeakToAll(int32_t member, bool isWanted) {
    if (isWanted)
        m_Public.insert(member);
    else
        m_Public.erase(member);
}

bool BattleVoices::MayHear(const Person& person, const Member& speaker) const {
    const bool isFriend = speaker.team != -1 && speaker.team == person.member.team;
    return person.isHere && person.member.id != speaker.id && person.wanted.contains(speaker.id) &&
           (isFriend || m_Public.contains(speaker.id));
}

void BattleVoices::PassOn(Person& from, const std::string& payload) {
    if (!from.toSay.Take())
        return;
    // toHear is asked last, so that words he may not hear use up nothing of it.
    for (auto& [peer, person] : m_People)
        if (MayHear(person, from.member) && person.toHear.Take())
            m_Port.SendBytes(peer, payload, ENET_PACKET_FLAG_UNSEQUENCED);
}

bool BattleVoices::OnLoss(ENetPeer* peer) {
    const auto person = m_People.find(peer);
    // Read before the erase, which also drops his allowances.
    const bool wasHere = person != m_People.end() && person->second.isHere;
    m_People.erase(peer);
    return wasHere;
}

} // namespace client
