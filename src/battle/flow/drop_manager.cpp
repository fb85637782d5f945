/*
 * Reads the text cells of the drop data table into weighted candidates, then rolls them on
 * request. Init must run before the first roll, since rolls look only in m_DropDatas. A drop list
 * tests its entries by rate and passes the hits to their drop data, which picks one candidate and
 * lets it append its items. The calls that return a reference refill one shared list.
 */
#include "battle/flow/drop_manager.h"

#include "battle/random_pick.h"
#include "config/tables/tab_drop_data.h"
#include "config/tables/tab_drop_list.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/text.h"

#include <optional>

namespace client {

namespace {

// A part that is not four whole numbers, or whose least exceeds its most, is logged and left out,
// while the candidate's other items stay.
std::optional<DropItem> ReadItem(std::string_view data) {
    const std::vector<std::string_view> parts = Text::Split(data, ',');
    if (parts.size() == 4) {
        try {
            const DropItem item{Text::ToInt32(parts[0]), Text::ToInt32(parts[1]), Text::ToInt32(parts[2]),
                                Text::ToInt32(parts[3])};
            if (item.minNum <= item.maxNum)
                return item;
        } catch (const std::runtime_error& error) {
            LogUtil::ErrorLog(error.what());
        }
    }
    LogUtil::WarningLog("init drop item fail data is {0}", data);
    return std::nullopt;
}

// Splits at the colon, then at semicolons, and leaves the commas to ReadItem. A bad weight or the
// lack of a readable item rejects the whole candidate, so its weight never reaches the total.
std::optional<DropCandidate> ReadCandidate(std::string_view data) {
    const std::vector<std::string_view> parts = Text::Split(data, ':');
    if (parts.size() != 2)
        return std::nullopt;
    DropCandidate candidate;
    try {
        candidate.weight = Text::ToInt32(parts[0]);
    } catch (const std::runtime_error& error) {
        LogUtil::ErrorLog(error.what());
        return std::nullopt;
    }
    for (std::string_view part : Text::Split(parts[1], ';'))
        if (const std::optional<DropItem> item = ReadItem(part))
            candidate.datas.push_back(*item);
    if (candidate.datas.empty())
        return std::nullopt;
    return candidate;
}

} // namespace

// Gives every item of the candidate. The upper end is exclusive, so 2 to 5 gives 2, 3 or 4, while
// 1 to 1 gives 1 without a draw.
void DropCandidate::GetResult(DropResultList& resultList) const {
    for (const DropItem& item : datas) {
        int32_t num = item.minNum;
        if (item.minNum != item.maxNum)
            num = Singleton<SeedRandom>::GetInstance()->Range(item.minNum, item.maxNum);
        resultList.push_back({item.itemType, item.itemId, num});
    }
}

void DropData::AddDropCandidates(std::string_view data) {
    data = Text::Trim(data, "\"");
    // An empty cell means no candidate and is not an error.
    if (data.empty())
        return;
    if (std::optional<DropCandidate> candidate = ReadCandidate(data)) {
        // The total must grow with the list, because GetResult draws below it: weights 30 and 70
        // make draws from 0 to 99.
        m_TotalWeight += candidate->weight;
        m_Candidates.push_back(std::move(*candidate));
    } else {
        LogUtil::ErrorLog("init drop candidate fail data is {0}", data);
    }
}

void DropData::GetResult(DropResultList& resultList) const {
    // A single candidate is certain, so it takes nothing from the random source and its weight
    // plays no part.
    if (m_Candidates.size() == 1) {
        m_Candidates.front().GetResult(resultList);
        return;
    }
    const int32_t draw = Singleton<SeedRandom>::GetInstance()->Range(0, m_TotalWeight);
    const auto candidate =
        PickByWeight(m_Candidates, draw, [](const DropCandidate& each) { return each.weight; });
    if (candidate != m_Candidates.end())
        candidate->GetResult(resultList);
}

void DropManager::Init() {
    // AddDropCandidates appends, so without this a second Init would double the candidates and
    // weights.
    m_DropDatas.Clear();
    for (const auto& [id, rows] : TableManager::GetDropData()) {
        DropData& data = m_DropDatas[id];
        for (const std::string& candidate : rows[0]->m_Candidates)
            data.AddDropCandidates(candidate);
    }
}

void DropManager::GetDropResultByDropDataId(int32_t nDropDataId, DropResultList& resultList) const {
    if (const DropData* data = m_DropDatas.Find(nDropDataId))
        data->GetResult(resultList);
    else
        LogUtil::ErrorLog("can not find drop data by id {0}", nDropDataId);
}

void DropManager::GetDropResultByDropListId(int32_t nDropListId, DropResultList& resultList) const {
    const Tab_DropList* row = TableManager::GetDropListByID(nDropListId, 0);
    if (!row)
        return;
    for (int32_t i = 0; i < row->GetDataCount(); ++i) {
        const int32_t dataId = row->GetDatabyIndex(i);
        const int32_t rate = row->GetRatebyIndex(i);
        // Entries are tested apart from one another, so one list can yield several drops or none.
        // Those skipped here take no draw.
        if (dataId < 0 || rate <= 0)
            continue;
        const DropData* data = m_DropDatas.Find(dataId);
        if (!data) {
            LogUtil::ErrorLog("can not find drop data nDropListId: {0} DropData Id : {1}", nDropListId,
                              dataId);
            continue;
        }
        // An equal draw drops too, so 99 is certain already.
        if (rate >= 100 || Singleton<SeedRandom>::GetInstance()->Range(0, 100) <= rate)
            data->GetResult(resultList);
    }
}

const DropResultList& DropManager::GetDropResultByDropDataId(int32_t nDropDataId) {
    // Cleared first, so an unknown id returns an empty list and not the last result.
    m_CacheDropResults.clear();
    GetDropResultByDropDataId(nDropDataId, m_CacheDropResults);
    return m_CacheDropResults;
}

const DropResultList& DropManager::GetDropResultByDropListId(int32_t nDropListId) {
    m_CacheDropResults.clear();
    GetDropResultByDropListId(nDropListId, m_CacheDropResults);
    return m_CacheDropResults;
}

// Adds to what the total already holds, so lists can be merged in turn: 2 and then 3 of one type
// and id become 5.
void DropManager::MergeResult(const DropResultList& resultList, DropTotal& total) {
    for (const DropResult& result : resultList)
        total[result.resultType][result.resultId] += result.resultNum;
}

} // namespace client
