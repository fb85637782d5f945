/*
 * Turns calls from skill scripts into delayed named events on a SkillAction; nothing here moves a
 * character or creates a coin itself. The coin functions form two chains, one with a range and one
 * without. Each step adds what the caller left out, first the coin ids and then their values from
 * GlobalConfig, until the last one pushes a single event with the full list.
 */
#include "battle/skills/skill/skill_orders.h"

#include "battle/skills/skill/skill_action.h"
#include "config/settings/global_config.h"

namespace client::SkillOrders {

// Pushes two independent events whose delays both count from this call. With 100 and 500, movement
// stops at 100 ms and returns at 500, a pause of 400, so the second time has to be the later one.
void DisableSkillMove(SkillAction& action, uint32_t nDelayTime, uint32_t nDisableMoveTime) {
    action.PushEvent(nDelayTime, "DisableSkillMove");
    action.PushEvent(nDisableMoveTime, "EnableSkillMove");
}

void MixCoin(SkillAction& action, uint32_t nDelayTime, int32_t nCount) {
    MixCoinOfIds(action, nDelayTime, nCount, GlobalConfig::SmallCoinId(), GlobalConfig::MiddleCoinId(),
                 GlobalConfig::BigCoinId());
}

void MixCoinOfIds(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                  int32_t nMiddleId, int32_t nBigId) {
    // The settings are read now, when the event is ordered, and not when it runs.
    MixCoinOfValues(action, nDelayTime, nCount, nSmallId, nMiddleId, nBigId, GlobalConfig::SmallValue(),
                    GlobalConfig::MiddleValue(), GlobalConfig::BigValue());
}

void MixCoinOfValues(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                     int32_t nMiddleId, int32_t nBigId, int32_t nSmallValue, int32_t nMiddleValue,
                     int32_t nBigValue) {
    // Parameters are matched by position, so their order and number must agree with the operation
    // bound to this name.
    action.PushEvent(nDelayTime, "CreateMixCoin", nCount, nSmallId, nMiddleId, nBigId, nSmallValue,
                     nMiddleValue, nBigValue);
}

void MixCoinInRange(SkillAction& action, uint32_t nDelayTime, int32_t nCount, float fMinRange,
                    float fMaxRange) {
    MixCoinOfIdsInRange(action, nDelayTime, nCount, GlobalConfig::SmallCoinId(), GlobalConfig::MiddleCoinId(),
                        GlobalConfig::BigCoinId(), fMinRange, fMaxRange);
}

void MixCoinOfIdsInRange(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                         int32_t nMiddleId, int32_t nBigId, float fMinRange, float fMaxRange) {
    MixCoinOfValuesInRange(action, nDelayTime, nCount, nSmallId, nMiddleId, nBigId,
                           GlobalConfig::SmallValue(), GlobalConfig::MiddleValue(), GlobalConfig::BigValue(),
                           fMinRange, fMaxRange);
}

void MixCoinOfValuesInRange(SkillAction& action, uint32_t nDelayTime, int32_t nCount, int32_t nSmallId,
                            int32_t nMiddleId, int32_t nBigId, int32_t nSmallValue, int32_t nMiddleValue,
                            int32_t nBigValue, float fMinRange, float fMaxRange) {
    // A separate event name, because this operation takes the two range limits after the seven
    // values of the plain one.
    action.PushEvent(nDelayTime, "CreateMixCoinInRange", nCount, nSmallId, nMiddleId, nBigId, nSmallValue,
                     nMiddleValue, nBigValue, fMinRange, fMaxRange);
}

} // namespace client::SkillOrders
