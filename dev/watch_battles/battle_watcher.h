#pragma once

#include "battle/ai/activities/ai_player_sub_state.h"
#include "battle/local_battle.h"
#include "core/math/my_int3.h"
#include "planned_player.h"

#include <array>
#include <deque>
#include <map>
#include <set>
#include <vector>

namespace client {

class Obj_Tribe;
class PlayerCombatData;

// What ended a battle, or a player's life. RULES: coins, waves, or a team that had fallen before.
CLIENT_ENUM(BattleEnding, BLOW, BEAST, HUNGER_OR_MIST, CLOCK, RULES);

// One player's life in a battle, a sample each second.
struct PlayerTrack {
    struct Moment {
        MyInt2 position;
        AIPlayerSubStateType activity = AIPlayerSubStateType::NONE; // of the dead, too
        int32_t bandSize = 0;
    };
    struct Death {
        size_t second;
        MyInt2 position;
        BattleEnding cause;
        int32_t killer; // index of the player, or -1 also for a wave's band
        double fullAgo; // seconds since it was a great band without a scratch; below 0 if it never was
    };
    std::vector<Moment> moments;
    std::vector<Death> deaths;
};

// Follows a battle of bots, and of people who do what sensible ones would, turn by turn.
class BattleWatcher {
public:
    // The first of its people may be one who runs from everybody.
    BattleWatcher(const LocalBattleInfo& info, bool isFirstPeaceful);

    void Run(); // to the end
    uint32_t TurnCount() const { return m_Battle.TurnCount(); }
    const std::vector<const PlayerCombatData*>& Players() const { return m_Players; } // as they were created
    const std::vector<PlayerTrack>& Tracks() const { return m_Tracks; }               // of each
    // What the battlefield had to offer.
    struct Beast {
        int32_t baseId = -1;
        bool isSlain = false;
    };
    const std::map<int32_t, Beast>& Beasts() const { return m_Beasts; }
    size_t TotemsTaken() const { return m_Totems.size(); }
    static int32_t RankOf(const PlayerCombatData& player); // a team's members share theirs
    size_t PeopleCount() const { return m_People.size(); } // the first of the players
    BattleEnding Ending() const;
    bool IsEndedByPeople() const; // they were the last two
    // The longest time that some of the last bands were beside each other and did no harm, in seconds.
    int32_t LongestTruce() const { return m_LongestTruce; }

    // The map with everybody's way, and where who killed whom. Beside it a line for each player, the winner's
    // first, that shows what he did in each second; ACTIVITY_COLOURS tells how.
    bool DrawPicture(const char* file) const;

    static const std::array<int32_t, static_cast<size_t>(AIPlayerSubStateType::COUNT)> ACTIVITY_COLOURS;

private:
    const PlayerTrack* LastFallen() const;
    void Sample();
    void SampleTruce();
    void SampleLife(size_t player, const Obj_Tribe* tribe, MyInt2 position);
    void SampleFinds();

    LocalBattle m_Battle;
    std::deque<PlannedPlayer> m_People; // whose plans listen, and so stay where they are
    std::vector<const PlayerCombatData*> m_Players;
    std::vector<PlayerTrack> m_Tracks;
    std::vector<bool> m_IsDead;
    std::vector<uint32_t> m_LastFull;  // the turn in which each was a great band without a scratch, or 0
    std::map<int32_t, Beast> m_Beasts; // by object id
    std::set<int32_t> m_Totems;        // taken from their stands, likewise
    int64_t m_Harm = 0;                // that tribes did to each other until now
    int32_t m_Truce = 0, m_LongestTruce = 0;
};

} // namespace client
