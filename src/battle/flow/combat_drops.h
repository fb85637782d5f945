#pragma once

#include "battle/state.h"
#include "core/define/obj_type.h"

#include <string>

namespace client {

struct Tab_AltarDropData;

// Altar drops to draw by weight, each once.
struct AltarDropBag {
    std::vector<const Tab_AltarDropData*> rows;
    int32_t totalRate = 0;

    // Takes one out. None from an empty bag, and when the draw goes past all rates.
    const Tab_AltarDropData* Draw();

    STATE_MEMBERS(rows, totalRate)
};

// Values that grow in steps, as in "0:8000,3:6000". Each text is read once.
class MaxDataInfo {
public:
    using Steps = OrderedMap<int32_t, int32_t>;

    // The value of the greatest step that the key reaches, or `nullValue`.
    int32_t GetMaxValue(const std::string& data, int32_t key, int32_t nullValue);

private:
    const Steps& TryGetDict(const std::string& data);
    OrderedMap<std::string, Steps> m_DataDict;
};

struct CombatDropsState {
    OrderedMap<int32_t, AltarDropBag> m_AltarDropDataList;  // by kind of altar: all that this battle may give
    OrderedMap<int32_t, AltarDropBag> m_DropDataCandidates; // and what is left of it
    OrderedMap<int32_t, int32_t> m_dictDropTag;             // drop lists by tag
    OrderedMap<int32_t, int32_t> m_DefaultSceneItems;       // what every tribe begins with

    STATE_MEMBERS(m_AltarDropDataList, m_DropDataCandidates, m_dictDropTag, m_DefaultSceneItems)
};

// What a battle's altars, graves and monsters may give.
class CombatDrops : protected CombatDropsState {
public:
    const OrderedMap<int32_t, int32_t>& DefaultSceneItems() const { return m_DefaultSceneItems; }

    // Leaves both as they are for a kind of altar that gives nothing.
    void GetAltarDropDataCandidate(int32_t altarType, std::vector<const Tab_AltarDropData*>& dataList,
                                   int32_t& totalRate) const;
    const Tab_AltarDropData* GenerateDropData(int32_t altarType); // none when it fails

    void UpdateDropTag(const OrderedMap<int32_t, int32_t>& dropListIds);
    int32_t GetDropListIdByTag(int32_t tag) const; // -1 for none
    int32_t GetGraveItemLimit(int32_t sceneItemId, int32_t num) const;
    int32_t GetMaxDataValue(MaxDataType type, const std::string& data, int32_t key, int32_t nullValue);

protected:
    void CleanUpDrops();
    void InitAltarDropData(int32_t averageScore);
    void LoadDefaultSceneItems(const std::string& data);

private:
    void LoadGraveLimits();

    OrderedMap<int32_t, int32_t> m_GraveLimitDict; // by item
    OrderedMap<MaxDataType, MaxDataInfo> m_MaxDataInfo;
};

} // namespace client
