#pragma once

#include "core/math/my_factor.h"
#include "core/ordered_map.h"
#include "core/singleton.h"

#include <cstdint>

namespace client {

// What only the player himself hears: his band's steps, his blows that land, the mist, and how the band grows
// and shrinks. The sounds of what strikes him are named by the impacts' rows.
class OwnSounds {
public:
    static OwnSounds& Instance() { return *Singleton<OwnSounds>::GetInstance(); }

    void Start(); // listens from now on
    void Update();

private:
    void OnDamage(int32_t attackerId, int32_t victimId, int32_t damage, int32_t merCount,
                  int32_t merCountAfter, int32_t merMax, int32_t level, MyFactor exp, bool, bool, bool,
                  const OrderedMap<int32_t, int32_t>*);
    void OnNpcHit(int32_t npcId, int32_t damage, int32_t attackerId, bool isCrit);
    void OnMist(uint64_t guid, int32_t damage);
    void OnImmune(int32_t objId);
    void OnHeapOpened(uint64_t guid);
    void OnBegin();
    void OnWeaponLevelUp(int32_t level, int32_t newLevel);
    void OnMerCountChange(int32_t tribeId, int32_t difference);
    void OnBlow(int32_t attackerId);

    void UpdateSteps();
    void UpdateMusic(float seconds); // another one once only three are left

    bool m_IsMoving = false;
    float m_CountTime = 0; // seconds since the players were counted
};

} // namespace client
