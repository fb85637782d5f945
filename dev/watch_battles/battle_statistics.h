#pragma once

#include "battle_watcher.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace client {

class PlayerCombatData;
struct PlayerTrack;

// What many battles of one mode have in common: who wins, with what, how long it takes, what bots do.
class BattleStatistics {
public:
    BattleStatistics();

    void Add(const BattleWatcher& battle); // which must be over, and the last one that was fought
    void Print() const;

private:
    // A share of the players, and how it fared.
    struct Group {
        double players = 0, wins = 0, place = 0, kills = 0, deaths = 0, damage = 0; // place: 0 is the first
        double maxBand = 0;
    };
    struct Weapon {
        double players = 0, wins = 0, place = 0, kills = 0, uses = 0,
               hits = 0; // players: who had it in the end
    };
    using Names = std::map<int32_t, std::string>;

    static Names ReadNames(const std::string& table);
    void AddWeapons(const PlayerCombatData& player);
    void AddDeaths(const PlayerTrack& track);
    void AddPeople(const BattleWatcher& battle);
    void PrintDeaths() const;
    void PrintEndings() const;

    struct Beasts {
        double came = 0, slain = 0;
    };

    Names m_Tribes, m_Weapons, m_Tempers, m_BeastNames;
    std::map<std::string, Beasts> m_Beasts;
    double m_TotemsTaken = 0;
    int32_t m_PeoplesWins = 0, m_FirstOnesWins = 0;
    std::map<std::string, int32_t> m_PeoplesLosses; // by who felled them
    std::map<BattleEnding, int32_t> m_Endings;
    std::map<BattleEnding, int32_t> m_PeoplesEndings; // where people were the last two
    int32_t m_Truces = 0;                             // battles whose last bands let each other be for long
    std::vector<double> m_Minutes;
    std::map<std::string, Group> m_Groups;
    std::map<std::string, Weapon> m_WeaponUse;
    std::map<std::string, double> m_ActivitySeconds, m_Counts;
    std::vector<size_t> m_FirstDeaths; // the seconds after which players were beaten for the first time
    std::vector<double> m_FullFalls;   // seconds from a great band without a scratch to its death
    double m_Deaths = 0, m_DeathsByTribes = 0, m_DeathsByBeasts = 0;
    double m_LifeSeconds = 0, m_IdleSeconds = 0, m_NearSeconds = 0, m_InsideSeconds = 0, m_Players = 0;
};

} // namespace client
