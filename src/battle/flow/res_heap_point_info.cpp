/*
 * Runs the countdown of a place for a resource heap and creates the heap of a dead player when it
 * ends. StartCountDown sets the length, CutTime takes off the time of each call, and Refresh frees
 * the place again. The length stays set after the time has run out, so a place counts as taken
 * until Refresh. For a point of the map the end of the countdown creates nothing here; only a
 * PointId of -1 does.
 */
#include "battle/flow/res_heap_point_info.h"

#include "battle/flow/drop_manager.h"
#include "battle/objects/creation/creation.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_res_heap_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "event/show_actions.h"

namespace client {

// On a failed roll or a wrong type DataId keeps its old value. Just the first result is used;
// further ones lead to a warning.
void ResHeapPointInfo::RandomData(int32_t dropDataId) {
    const DropResultList& results = DropManager::Instance().GetDropResultByDropDataId(dropDataId);
    if (results.empty()) {
        LogUtil::ErrorLog("create res heap faild by data id {0}", dropDataId);
        return;
    }
    const DropResult& first = results.front();
    if (first.resultType != static_cast<int32_t>(DropItemType::DIT_RES_HEAP)) {
        LogUtil::ErrorLog("create res heap faild by drop type {0}", first.resultType);
        return;
    }
    DataId = first.resultId;
    if (results.size() > 1)
        LogUtil::WarningLog("create res heap warning by drop data id {0} result count {1}", dropDataId,
                            results.size());
}

void ResHeapPointInfo::StartCountDown(int32_t nCountDownTime) {
    CountDownTime = CurTime = nCountDownTime;
    if (nCountDownTime > 0) {
        // Tells CutTime that there is an effect to stop.
        m_bPlayedEffect = true;
        QueueShow(Show::PlaySceneEffect{GlobalConfig::ResHeapRefreshEffectId(), Pos.vec3(), {}});
    } else if (nCountDownTime == 0 && PointId == -1) {
        // A dead player's heap without a countdown has to be made at once, since CutTime returns
        // early when no time is left.
        CreatePlayerDeadResHeap();
    }
}

void ResHeapPointInfo::CutTime(uint32_t uDeltaTimeMS) {
    // Also makes the end happen once: after it CurTime is 0, and later calls return here before a
    // second heap is created.
    if (CurTime < 1)
        return;
    CurTime -= static_cast<int32_t>(uDeltaTimeMS);
    if (CurTime > 0)
        return;
    // A turn can overshoot, as 30 left minus 50 gives -20; the rest is not carried on.
    CurTime = 0;
    if (m_bPlayedEffect)
        QueueShow(Show::StopSceneEffect{GlobalConfig::ResHeapRefreshEffectId()});
    if (PointId == -1)
        CreatePlayerDeadResHeap();
}

void ResHeapPointInfo::CreatePlayerDeadResHeap() {
    HeapObjId = CombatUtil::CreatePlayerDeadResHeap(ObjId, Guid, Age, ForceType, MyFactor(Pos.x, 1000),
                                                    MyFactor(Pos.z, 1000), MyFactor::zero);
}

void ResHeapPointInfo::Refresh() {
    CountDownTime = CurTime = 0;
}

void ResHeapPointInfo::RefreshIcon() {
    if (const Tab_ObjResHeapBaseAttr* row = TableManager::GetObjResHeapBaseAttrByID(DataId, 0))
        Icon = row->Icon;
}

float ResHeapPointInfo::GetPercent() const {
    // Guards the division below. Without a countdown a dead player's place counts as complete, a
    // point of the map as not begun.
    if (CountDownTime == 0)
        return PointId == -1 ? 1 : 0;
    // The share that has passed: of 10000 with 2500 left it is 0.75.
    return MyFactor(CountDownTime - CurTime, CountDownTime).single();
}

int32_t ResHeapPointInfo::GetSecond() const {
    // Rounded up, so 2001 ms show as 3 seconds, and 0 appears only when the time is over.
    return CurTime < 1 ? 0 : MyFactor(CurTime, 1000).ceilInt();
}

bool ResHeapPointInfo::CanShowInLittleMap() const {
    return ForceType != client::ForceType::ENEMY;
}

} // namespace client
