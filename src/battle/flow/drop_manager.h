#pragma once

#include "core/define/point_type.h"
#include "core/ordered_map.h"
#include "core/singleton.h"

#include <string_view>
#include <vector>

namespace client {

struct DropResult {
    int32_t resultType = -1; // a DropItemType
    int32_t resultId = -1;
    int32_t resultNum = 0;

    // Whether it is something to pick up.
    bool IsSceneItem() const {
        return resultType == static_cast<int32_t>(DropItemType::DIT_RESOURCE) ||
               resultType == static_cast<int32_t>(DropItemType::DIT_TECH_CARD);
    }
};
using DropResultList = std::vector<DropResult>;
using DropTotal = OrderedMap<int32_t, OrderedMap<int32_t, int32_t>>; // numbers by type and id

struct DropItem {
    int32_t itemType = -1; // a DropItemType
    int32_t itemId = -1;
    int32_t minNum = 0;
    int32_t maxNum = 0; // never reached, unless it is the least as well
};

struct DropCandidate {
    int32_t weight = 0;
    std::vector<DropItem> datas;

    void GetResult(DropResultList& resultList) const;
};

// A choice of candidates, of which each roll gives one.
class DropData {
public:
    // As in the table's cells: "30:0,1001,2,5;3,2002,1,1" weighs 30 and gives two items.
    void AddDropCandidates(std::string_view data);
    void GetResult(DropResultList& resultList) const;

    int32_t TotalWeight() const { return m_TotalWeight; }
    const std::vector<DropCandidate>& Candidates() const { return m_Candidates; }

private:
    int32_t m_TotalWeight = 0;
    std::vector<DropCandidate> m_Candidates;
};

// What drops, by the tables of drop data and drop lists. Rolls draw from the battle's random source.
class DropManager {
public:
    static DropManager& Instance() { return *Singleton<DropManager>::GetInstance(); }

    void Init(); // reads the table of drop data anew

    // These add to the list.
    void GetDropResultByDropDataId(int32_t nDropDataId, DropResultList& resultList) const;
    void GetDropResultByDropListId(int32_t nDropListId, DropResultList& resultList) const;
    // These share one list, which lasts until the next call of either.
    const DropResultList& GetDropResultByDropDataId(int32_t nDropDataId);
    const DropResultList& GetDropResultByDropListId(int32_t nDropListId);

    static void MergeResult(const DropResultList& resultList, DropTotal& total);

private:
    OrderedMap<int32_t, DropData> m_DropDatas;
    DropResultList m_CacheDropResults;
};

} // namespace client
