#pragma once

#include "config/rows/card_id.h"

#include <cstdint>

namespace client {

// What makes a battle of bots; equal ones go alike on every machine.
struct LocalBattleInfo {
    int32_t CopySceneId = 0; // its row
    int32_t PlayerCount = 0;
    int32_t Seed = 0;
    bool HasPlayer = false;              // who sits at this client takes part
    bool IsPlayedByBot = false;          // a bot steers his tribe, too
    int32_t PeopleCount = 0;             // of the others, the first on the roster; the caller steers them
    int32_t Score = 0;                   // the player's, which tells what rivals he meets
    bool HasOneWeapon = false;           // each bot has a single second weapon, so that these can be compared
    int32_t Team = 0;                    // the player's, where teams fight
    int32_t FirstWeapon = CardId::STONE; // the player's, and the other people's
};

// A battle of bots without a server or a display, as fast as its turns are computed. Tables, settings and
// scripts must be loaded. Only one can run at a time.
class LocalBattle {
public:
    explicit LocalBattle(const LocalBattleInfo& info);
    ~LocalBattle();
    LocalBattle(const LocalBattle&) = delete;
    LocalBattle& operator=(const LocalBattle&) = delete;

    // Says which battle comes, for whoever then starts it.
    static void Choose(const LocalBattleInfo& info);

    void RunTurn();
    bool IsOver() const;
    uint32_t TurnCount() const { return m_TurnCount; }

private:
    uint32_t m_TurnCount = 0;
};

} // namespace client
