#pragma once

#include <cstdint>

namespace client {

class SkillAction;

// Functions of skill scripts that order a named action in a way of their own, and that several kinds of
// skills have. Delays are milliseconds.
namespace SkillOrders {

// The pause counts from this call, not from when movement stops.
void DisableSkillMove(SkillAction& action, uint32_t nDelayTime, uint32_t nDisableMoveTime);

// Sizes and values of coins that aren't given are those of the settings.
void MixCoin(SkillAction& action, uint32_t nDelayTime, int32_t nCount);
void MixCoinOfIds(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                  int32_t nMiddleId, int32_t nBigId);
void MixCoinOfValues(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                     int32_t nMiddleId, int32_t nBigId, int32_t nSmallValue, int32_t nMiddleValue,
                     int32_t nBigValue);
void MixCoinInRange(SkillAction& action, uint32_t nDelayTime, int32_t nCount, float fMinRange,
                    float fMaxRange);
void MixCoinOfIdsInRange(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                         int32_t nMiddleId, int32_t nBigId, float fMinRange, float fMaxRange);
void MixCoinOfValuesInRange(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                            int32_t nMiddleId, int32_t nBigId, int32_t nSmallValue, int32_t nMiddleValue,
                            int32_t nBigValue, float fMinRange, float fMaxRange);

} // namespace SkillOrders

} // namespace client
