#pragma once

#include "core/singleton.h"
#include "event/event_records.h"
#include "event/listening.h"

#include <cstdint>

namespace client {

// What only the player himself hears: his band's steps, his blows that land and those that hurt him, his
// camp, how the band grows and shrinks, and the battle's course. What else works on him is named by the
// impacts' rows.
class OwnSounds {
public:
    static OwnSounds& Instance() {
        Singleton<GameEventManager>::CreateInstance(); // which must go after this one at the process's end
        return *Singleton<OwnSounds>::GetInstance();
    }

    void Start(); // listens from now on
    void Update();

private:
    void OnDamage(const Events::TribeDamage& damage);
    void OnNpcHit(const Events::NpcDamage& damage);
    void OnMerCountChange(const Events::MerCountChange& change);
    void OnMist(uint64_t guid, int32_t damage);
    void OnImmune(int32_t objId);
    void OnHeapOpened(uint64_t guid);
    void OnAltarOpened(uint64_t guid);
    void OnRevive(const Events::Help& help);
    void OnWarm(float percent);
    void OnCount(const Events::CombatOpen& count);
    void OnBegin();
    void OnNotice(int32_t messageId, const ValueList& args);
    void OnTribeDie(int32_t objId, bool isForceEliminate);
    void OnCampMade(int32_t buildingTime);
    void OnCampBroken(int32_t destroyTime);
    void OnWeaponLevelUp(const Events::WeaponLevelUp& weapon);
    void OnBlow(int32_t attackerId);

    void UpdateSteps();
    void UpdateMusic(float seconds); // another one once only three are left

    bool m_IsMoving = false;
    bool m_IsInMist = false;
    bool m_IsWarm = false; // a ghost, so that he may wake
    float m_CountTime = 0; // seconds since the players were counted
    Listening m_Listening;
};

} // namespace client
