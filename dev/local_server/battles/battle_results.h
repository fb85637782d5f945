#pragma once

#include "protocol/common_messages.h"

#include <map>
#include <set>
#include <utility>
#include <vector>

namespace client {

// No client's numbers may spoil the books: a battle only adds to them, and not without end.
void LimitDeeds(CommonMessage::Msg_PlayerCombatData& record);

// How an online battle went. The people's clients compute it, and each tells of everybody. What one tells
// counts for himself: nobody else's words end his battle or make his place worse.
class BattleResults {
public:
    using Records = std::vector<CommonMessage::Msg_PlayerCombatData>;

    struct Rules {
        bool isTeamBattle = false;
        int32_t waveCount = 0; // of tribes that come one after the other; 0 in all other battles
    };
    struct Deeds {
        int32_t tribes = 0, warriors = 0; // beaten
        int32_t waves = 0;                // overcome
    };

    // The users have to stay where they are.
    BattleResults(const std::vector<CommonMessage::Msg_User>& users, Rules rules);

    // That person's client tells who is out, or has won.
    void Report(uint64_t from, const Records& records);
    void NoteDeeds(uint64_t guid, const Deeds& deeds); // his own, until now

    // How that person did, and after him his team; nothing before his client has told that all of them are
    // out or have won. Where waves come, who overcomes all of them has the first place, and each one that is
    // missing costs a place.
    Records ResultOf(uint64_t guid) const;
    // The same, or how he has done so far, for one who doesn't wait for it. He was here for that time, in
    // milliseconds.
    Records StandingOf(uint64_t guid, uint32_t time, bool isHere) const;
    // Who have told of one fall or victory apart, since the last call: their games differ, so that each sees
    // a battle of his own. Each two are named once.
    std::vector<std::pair<uint64_t, uint64_t>> TakeDifferent() { return std::exchange(m_Different, {}); }

private:
    struct Witness {
        std::map<uint64_t, CommonMessage::Msg_PlayerCombatData> told; // first, by guid
        std::set<uint64_t> differFrom;                                // whose clients have told it apart
        Deeds deeds;
    };

    const CommonMessage::Msg_User* Find(uint64_t guid) const;
    int32_t SideOf(const CommonMessage::Msg_User& user) const;
    int32_t PlaceSeenBy(const Witness& witness, int32_t side) const;
    void Compare(uint64_t from, const CommonMessage::Msg_PlayerCombatData& record);

    const std::vector<CommonMessage::Msg_User>& m_Users;
    const Rules m_Rules;
    std::map<uint64_t, Witness> m_Witnesses; // the people
    std::vector<std::pair<uint64_t, uint64_t>> m_Different;
};

} // namespace client
