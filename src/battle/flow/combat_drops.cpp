/*
 * Keeps what a battle may give: altar rows drawn by weight, values that grow in steps, grave
 * limits and starting items. InitAltarDropData fills a full bag for each kind of altar and copies
 * it; GenerateDropData draws from the copy and refills it from the full one. The texts from config
 * are parsed entry by entry, so a bad entry costs only itself.
 */
#include "battle/flow/combat_drops.h"

#include "battle/random_pick.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/text.h"

namespace client {

const Tab_AltarDropData* AltarDropBag::Draw() {
    if (rows.empty())
        return nullptr;
    auto chosen = rows.begin();
    // A single row is taken without a draw, so the seeded random sequence does not move on for it
    // and its rate does not matter.
    if (rows.size() > 1) {
        const int32_t draw = Singleton<SeedRandom>::GetInstance()->Range(0, totalRate);
        chosen = PickByWeight(rows, draw, [](const Tab_AltarDropData* row) { return row->Rate; });
        if (chosen == rows.end())
            return nullptr;
    }
    // The pointer is copied out first, since erase makes the iterator invalid.
    const Tab_AltarDropData* row = *chosen;
    rows.erase(chosen);
    // Keeps totalRate equal to the sum of the rows left: with rates 30 and 70, taking the first
    // leaves 70 for the next draw.
    totalRate -= row->Rate;
    return row;
}

const MaxDataInfo::Steps& MaxDataInfo::TryGetDict(const std::string& data) {
    if (const Steps* steps = m_DataDict.Find(data))
        return *steps;
    // The entry is made before parsing, so a text that yields no steps is also remembered and not
    // parsed again.
    Steps& steps = m_DataDict[data];
    TextHelper::LoadIntDictStr(data, ',', ':', steps);
    return steps;
}

int32_t MaxDataInfo::GetMaxValue(const std::string& data, int32_t key, int32_t nullValue) {
    const Steps& steps = TryGetDict(data);
    // -1 stands for no step found yet. With "0:8000,3:6000" a key of 2 reaches only step 0 and
    // gives 8000, a key of 5 gives 6000.
    int32_t best = -1;
    for (const auto& [step, value] : steps)
        if (step <= key && (best == -1 || best < step))
            best = step;
    return best == -1 ? nullValue : *steps.Find(best);
}

void CombatDrops::CleanUpDrops() {
    // Resets only the state part; the step values and grave limits lie outside it and are renewed
    // below.
    static_cast<CombatDropsState&>(*this) = {};
    m_MaxDataInfo.Clear();
    LoadGraveLimits();
}

void CombatDrops::LoadGraveLimits() {
    m_GraveLimitDict.Clear();
    for (std::string_view entry : Text::Split(GlobalConfig::GraveLimitData(), ';')) {
        const std::vector<std::string_view> parts = Text::Split(entry, ':');
        if (parts.size() != 2)
            continue;
        try {
            // A repeated item is thrown into the catch below, so the first limit stands and the
            // entry is logged.
            if (!m_GraveLimitDict.Add(Text::ToInt32(parts[0]), Text::ToInt32(parts[1])))
                throw ArgumentError("the item has a limit already");
        } catch (const std::exception& error) {
            LogUtil::ErrorLog("parse limit data faild {0}\n{1}", entry, error.what());
        }
    }
}

void CombatDrops::InitAltarDropData(int32_t averageScore) {
    m_AltarDropDataList.Clear();
    for (const auto& [id, rows] : TableManager::GetAltarDropData()) {
        // Only the first row under each id takes part.
        const Tab_AltarDropData* row = rows[0];
        // A limit equal to the average still lets the row in.
        if (row->ScoreLimit > averageScore)
            continue;
        AltarDropBag& bag = m_AltarDropDataList[row->AltarType];
        bag.rows.push_back(row);
        bag.totalRate += row->Rate;
    }
    // A copy, so that draws use up the candidates while the full list stays whole for refills.
    m_DropDataCandidates = m_AltarDropDataList;
}

void CombatDrops::GetAltarDropDataCandidate(int32_t altarType,
                                            std::vector<const Tab_AltarDropData*>& dataList,
                                            int32_t& totalRate) const {
    if (const AltarDropBag* bag = m_AltarDropDataList.Find(altarType)) {
        dataList = bag->rows;
        totalRate = bag->totalRate;
    }
}

const Tab_AltarDropData* CombatDrops::GenerateDropData(int32_t altarType) {
    AltarDropBag* bag = m_DropDataCandidates.Find(altarType);
    // Also the case when every row of this kind had a score limit above the average.
    if (!bag) {
        LogUtil::ErrorLog("generate altar drop data error by type {0} check ObjAltarBaseAttr table and "
                          "AltarDropData table",
                          altarType);
        return nullptr;
    }
    // A bag that has run out starts again with all its rows, so a row can come back only after the
    // bag was emptied.
    if (bag->rows.empty())
        GetAltarDropDataCandidate(altarType, bag->rows, bag->totalRate);
    return bag->Draw();
}

void CombatDrops::UpdateDropTag(const OrderedMap<int32_t, int32_t>& dropListIds) {
    // Merges: tags that are not named keep the list they had.
    for (const auto& [tag, dropListId] : dropListIds)
        m_dictDropTag[tag] = dropListId;
}

int32_t CombatDrops::GetDropListIdByTag(int32_t tag) const {
    const int32_t* dropListId = m_dictDropTag.Find(tag);
    return dropListId ? *dropListId : -1;
}

int32_t CombatDrops::GetGraveItemLimit(int32_t sceneItemId, int32_t num) const {
    const int32_t* limit = m_GraveLimitDict.Find(sceneItemId);
    return limit ? std::min(num, *limit) : num;
}

int32_t CombatDrops::GetMaxDataValue(MaxDataType type, const std::string& data, int32_t key,
                                     int32_t nullValue) {
    return m_MaxDataInfo[type].GetMaxValue(data, key, nullValue);
}

void CombatDrops::LoadDefaultSceneItems(const std::string& data) {
    m_DefaultSceneItems.Clear();
    for (std::string_view entry : Text::Split(Text::Trim(data, "\""), ',')) {
        if (entry.empty())
            continue;
        const std::vector<std::string_view> parts = Text::Split(entry, ':');
        if (parts.size() != 2) {
            LogUtil::ErrorLog("load default scene item data faild {0}", entry);
            continue;
        }
        int32_t id = 0, count = 0;
        try {
            id = Text::ToInt32(parts[0]);
            count = Text::ToInt32(parts[1]);
        } catch (const std::runtime_error&) {
            continue;
        }
        // Only counts of 1 or more are kept, and for a repeated id the first count stands.
        if (count < 1)
            LogUtil::WarningLog("load default scene item warning item num {0} by data {1}", count, data);
        else if (!m_DefaultSceneItems.Add(id, count))
            LogUtil::WarningLog("load default scene item warning already has item id {0} by data {1}", id,
                                data);
    }
}

} // namespace client
