#pragma once

#include "core/host.h"
#include "core/ordered_map.h"

#include <cstdint>
#include <string>

namespace client {

// What the lobby reports to the analytics service.
class StatisticsHost : public Host<StatisticsHost> {
public:
    virtual ~StatisticsHost() = default;

    virtual void ProfileSignIn(const std::string& /*roleName*/) {}
    virtual void SetUserLevel(int32_t /*level*/) {}
    // Milestones on a player's way, by their number.
    virtual void StartBattle(int32_t /*level*/) {}
    virtual void FinishedBattle(int32_t /*level*/) {}
    virtual void CompleteMission(int32_t /*missionId*/) {}

    virtual void Bonus(int32_t /*diamonds*/, int32_t /*source*/) {}
    virtual void Bonus(const std::string& /*item*/, int32_t /*count*/, int32_t /*price*/,
                       int32_t /*source*/) {}
    virtual void OpenBox(const OrderedMap<int32_t, int32_t>& /*countsByItem*/) {}
    virtual void Use(const std::string& /*item*/, int32_t /*count*/, int32_t /*price*/) {}
};

} // namespace client
