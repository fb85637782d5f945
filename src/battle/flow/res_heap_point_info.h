#pragma once

#include "battle/state.h"
#include "core/define/team_type.h"

#include <string>

namespace client {

struct ScenePointInfo {
    int32_t PointId = -1; // row of the map points
    MyInt3 Pos;

    STATE_MEMBERS(PointId, Pos)
};

// A place where a resource heap appears: a point of the map, after a countdown that everybody sees, or where
// a player died.
class ResHeapPointInfo {
public:
    int32_t PointId = -1; // none for a dead player's
    int32_t DataId = -1;  // the heap's row
    MyInt3 Pos;
    uint64_t Guid = 0; // of the dead player, as are the next four
    int32_t ObjId = -1;
    int32_t Age = 0;
    int32_t HeapObjId = -1;                                   // what he left
    client::ForceType ForceType = client::ForceType::NEUTRAL; // which each client sees its own way
    std::string Icon = "null";
    int32_t CountDownTime = 0; // its length in milliseconds, 0 while the point is free
    int32_t CurTime = 0;       // what is left of it

    STATE_MEMBERS_BUT_SOME(PointId, DataId, Pos, Guid, ObjId, Age, HeapObjId, CountDownTime, CurTime)

    void RandomData(int32_t dropDataId); // rolls the kind of heap
    void StartCountDown(int32_t nCountDownTime);
    void CutTime(uint32_t uDeltaTimeMS);
    void Refresh(); // frees the point
    void RefreshIcon();

    bool CanUse() const { return CountDownTime == 0; }
    bool CanShowPercent() const { return CountDownTime >= 1 && CurTime > 0; }
    float GetPercent() const; // of the countdown
    int32_t GetSecond() const;
    bool CanShowInLittleMap() const;

private:
    void CreatePlayerDeadResHeap();

    bool m_bPlayedEffect = false;
};

} // namespace client
