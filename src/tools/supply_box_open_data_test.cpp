/*
 * Simulates openings of a supply box with the TreasureBox and HappyTime tables and logs how they
 * came out. Init reads the player's cards and repeats GetTagForCard, which draws tags by weight,
 * puts in another if no designated one came, may trade more of them by luck, and at last draws a
 * card for each tag. Weights are laid end to end as ranges, and a number drawn from a scale of
 * 10000 picks one of them. Each opening starts with a new log and freshly read tags, while the
 * player's data stays the same throughout.
 */
#include "tools/supply_box_open_data_test.h"

#include "config/tables/tab_happy_time.h"
#include "config/tables/tab_treasure_box.h"
#include "config/tables/table_manager.h"
#include "core/math/general_random.h"
#include "core/text.h"

#include <algorithm>
#include <stdexcept>

namespace client {

CLIENT_COMPONENT_FIELDS(SupplyBoxOpenDataTest, 设置一次开启标签个数, 打印开关_显示详细运行过程,
                        打印开关_显示最终标签出卡结果, 打印开关_显示多次运行统计结果, 开关_运行保底机制,
                        开关_运行HappyTime机制, 开关_运行出卡机制, 多久未开启补给箱_天, 多久未开出指定标签_次,
                        多久未开启新卡_次, 多久未开启HappyTime_天, 此用户充值累计总金额, 已拥有卡数据,
                        本次执行次数)

namespace {

constexpr int32_t ALL_DRAWS = 10000, PERCENT = 100;

// Numbers of the log's lines.
constexpr int32_t DRAWS = 500, SINGLE_CARDS = 501, HAPPY_TIME = 502, RESULTS = 555, TAGS = 600, CARDS = 700;

constexpr const char* SECTION = "<color=#FF5500>---------------------------------------------  {0}</color>";
constexpr const char* NO_TAG = "============><color=#FF0000>[严重错误]</color>>>:随机数错误 "
                               "未找到随机区间,随即失败!!!<=================";
constexpr const char* NO_HAPPY_TIME =
    "============><color=#FF0000>[严重错误]</color>>>:获取HappyTime数据错误 "
    "未找到数据,获取失败!!!<=================";

// The boost grows with times but stops at max: a coefficient of 50 and 3 times give 150, or 120 if
// that is the max. Below 1 there is none.
int32_t Boost(int32_t coefficient, int32_t times, int32_t max) {
    return times < 1 ? 0 : std::min(coefficient * times, max);
}

const char* StateOf(bool isOld) {
    return isOld ? "旧卡" : "新卡";
}

// Finds the row for the amount paid, and throws if even the lowest Id is above it. With rows in
// the order 0, 100, 500 and 300 paid, the row of 100 is found. The result refers into the table,
// so it holds only as long as the table does.
const Tab_HappyTime& GetOverPayNum(int32_t paid) {
    const Tab_HappyTime* found = nullptr;
    for (const auto& [id, rows] : TableManager::GetHappyTime()) {
        for (const auto& row : rows) {
            if (row->Id <= paid)
                found = &*row; // the last one counts
        }
    }
    if (!found)
        throw std::runtime_error(NO_HAPPY_TIME);
    return *found;
}

} // namespace

void SupplyBoxOpenDataTest::LogData::Add(int32_t number, const std::string& line) {
    // NEXT asks for a line of its own: with four lines held it becomes 5.
    if (number == NEXT)
        number = static_cast<int32_t>(m_Lines.size()) + 1;
    // A number that is already there gets the text added to its line, so separate steps can write
    // one line together. Lines stay in the order in which their numbers first came, not sorted by
    // number.
    const auto found = std::ranges::find(m_Lines, number, &std::pair<int32_t, std::string>::first);
    if (found == m_Lines.end())
        m_Lines.emplace_back(number, line);
    else
        found->second += line;
}

void SupplyBoxOpenDataTest::LogData::Print(const std::function<bool(int32_t)>& isPrinted) const {
    for (const auto& [number, line] : m_Lines) {
        if (isPrinted(number))
            LogUtil::ErrorLog("{0}", line);
    }
}

void SupplyBoxOpenDataTest::Init() {
    // A source of numbers that was set before is kept, so an opening can be run with chosen draws.
    if (!m_GetRandomNum)
        m_GetRandomNum = [](int32_t min, int32_t max) { return GeneralRandom::Range(min, max); };
    // The steps below rely on this: ApplyBaseLine replaces opened.back(), which needs an element.
    if (设置一次开启标签个数 < 1)
        throw std::runtime_error("an opening needs at least one tag");
    ReadPlayer();
    std::map<int32_t, int32_t> counts;
    for (int32_t i = 0; i < 本次执行次数; ++i) {
        for (const BoxTagData& tag : GetTagForCard()) {
            if (打印开关_显示多次运行统计结果)
                ++counts[tag.m_TagID];
        }
        // The results are held back here and printed after the other lines, under a switch of
        // their own.
        m_Log.Print([](int32_t number) { return number != RESULTS; });
        if (打印开关_显示最终标签出卡结果)
            m_Log.Print([](int32_t number) { return number == RESULTS; });
    }
    // All tags drawn in all runs: 5 tags in 200 runs make 1000, so a tag that came 50 times shows
    // 5%. With no runs counts is empty, and nothing is divided by zero.
    const float all = static_cast<float>(设置一次开启标签个数) * static_cast<float>(本次执行次数);
    for (const auto& [tag, count] : counts)
        LogUtil::ErrorLog(
            "<color=#FF5500>[统计结果] </color>标签:<color=#00BD15>{0}</color>出现次数:<color=#00BD15>{1}"
            "</color>占总比例:<color=#00BD15> {2}% </color> ",
            tag, count, static_cast<float>(count) / all * PERCENT);
}

void SupplyBoxOpenDataTest::ReadPlayer() {
    m_OwnCards.clear();
    for (int32_t card : 已拥有卡数据) {
        // insert reports false for a card that is already in the set, which is how a double entry
        // is noticed.
        if (!m_OwnCards.insert(card).second)
            throw std::runtime_error(Text::Format("the player owns card {0} twice", card));
    }
}

void SupplyBoxOpenDataTest::ReadTags() {
    // The tags are read anew for each opening, because ReSetAllTagPercentData adds its boosts to
    // m_Percent; kept tags would gain them again with every run.
    m_AllTagData.clear();
    m_DesignatedTags.clear();
    for (const auto& [id, rows] : TableManager::GetTreasureBox()) {
        for (const auto& row : rows) {
            // The -1 stands for a range that is not laid out yet. The entry points to its row,
            // which the boosts and the base line read later.
            m_AllTagData.push_back({row->Id, row->Priority, row->BaseWeight, -1, false, &*row});
            if (row->IsSelectGoHappy)
                m_DesignatedTags.insert(row->Id);
        }
    }
    if (m_AllTagData.empty())
        throw std::runtime_error("TreasureBox.txt has no rows");
    SortByPriority(m_AllTagData, 0, static_cast<int32_t>(m_AllTagData.size()) - 1);
}

// Tags of one priority end in the order that just these steps give, and the rules below go by places.
void SupplyBoxOpenDataTest::SortByPriority(Tags& tags, int32_t low, int32_t high) {
    // A quicksort that isn't stable: priorities 2a, 2b, 1 end as 1, 2b, 2a. A library sort could
    // order equal tags otherwise and so change which tag a number draws.
    while (low < high) {
        // The copy leaves a gap at low that the loop fills from the right, then from the left in
        // turn. The search from the right has to come first, or a tag would be overwritten before
        // it was moved.
        const BoxTagData pivot = tags[size_t(low)];
        int32_t left = low, right = high;
        while (left < right) {
            while (left < right && tags[size_t(right)].m_Priority >= pivot.m_Priority)
                --right;
            tags[size_t(left)] = tags[size_t(right)];
            while (left < right && tags[size_t(left)].m_Priority <= pivot.m_Priority)
                ++left;
            tags[size_t(right)] = tags[size_t(left)];
        }
        tags[size_t(left)] = pivot;
        // The lower part is sorted by recursion, the upper one by going round the loop again.
        SortByPriority(tags, low, left - 1);
        low = left + 1;
    }
}

SupplyBoxOpenDataTest::Tags SupplyBoxOpenDataTest::GetTagForCard() {
    m_Log = {};
    Trace(LogData::NEXT, SECTION,
          Text::Format("一 确定标签>>数量:{0} -----------------------------------------",
                       设置一次开启标签个数));
    ReadTags();
    ReSetAllTagPercentData();
    Tags opened;
    for (int32_t i = 0; i < 设置一次开启标签个数; ++i)
        opened.push_back(GetRandomTag(m_GetRandomNum(0, ALL_DRAWS)));
    // Sorted like the table's tags, so the last place, which ApplyBaseLine replaces, holds the
    // highest priority number.
    SortByPriority(opened, 0, static_cast<int32_t>(opened.size()) - 1);
    // The base line comes before HappyTime, so a tag it puts in is already among those that
    // HappyTime looks at.
    if (开关_运行保底机制)
        ApplyBaseLine(opened);
    if (开关_运行HappyTime机制)
        ApplyHappyTime(opened);
    if (!开关_运行出卡机制)
        return opened;
    Trace(LogData::NEXT, SECTION, "四 确定职业卡  ------------------------------------------------");
    for (size_t i = 0; i < opened.size(); ++i) {
        const int32_t tag = opened[i].m_TagID,
                      card = GetRandomCardDataByTag(tag, static_cast<int32_t>(i) + 1);
        m_Log.Add(RESULTS,
                  Text::Format("<color=#FF990089>[结果]>></color>:标签:<color=#00BD15>{0} </color>卡:"
                               "<color=#00BD99> {1} </color> ",
                               tag, card));
    }
    return opened;
}

void SupplyBoxOpenDataTest::ReSetAllTagPercentData() {
    const auto count = static_cast<int32_t>(m_AllTagData.size());
    // With both counts at 0 the first loop is skipped and the weights stay as the table gives
    // them.
    const bool isBoosted = 多久未开启补给箱_天 != 0 || 多久未开出指定标签_次 != 0;
    for (int32_t i = count - 1; i >= 0 && isBoosted; --i) {
        BoxTagData& tag = m_AllTagData[size_t(i)];
        const Tab_TreasureBox& row = *tag.m_TreasureBoxdata;
        const int32_t byDays = Boost(row.DayParameterCoefficient, 多久未开启补给箱_天, row.DayParameterMax);
        // Only rows marked IsNotGet gain from openings without a designated tag; the days count
        // for every row.
        const int32_t byTimes =
            row.IsNotGet ? Boost(row.TimeParameterCoefficient, 多久未开出指定标签_次, row.TimeParameterMax)
                         : 0;
        Trace(TAGS + i, "----标签数量为 :{0} 标签ID:{1}权重值:[{2} + {3} + {4}]", count, tag.m_TagID,
              tag.m_Percent, byDays, byTimes);
        tag.m_Percent += byDays + byTimes;
    }
    // The ranges start from the last tag. Weights of 6000, 3000 and 2000, read from the back, give
    // tops of 6000, 9000 and 11000.
    int32_t lower = 0;
    for (int32_t i = count - 1; i >= 0; --i) {
        BoxTagData& tag = m_AllTagData[size_t(i)];
        tag.m_IntervalTopNum = lower + tag.m_Percent;
        // What lies above 10000 can't be drawn, so it doesn't count: the range from 9000 to 11000
        // has a share of 10%, and one that starts at 10000 or later shows 0.
        const auto share = static_cast<float>(std::min(tag.m_IntervalTopNum, ALL_DRAWS) - lower) / PERCENT;
        // This has the same number as the line about the boosts, so both texts of a tag stand
        // together in the log.
        Trace(TAGS + i, "标签:{0} 权重区间:[{1}--{2}] 标签占比:{3}%", tag.m_TagID, lower,
              tag.m_IntervalTopNum, lower < ALL_DRAWS ? Text::Format("{0:F2}", share) : "0");
        lower = tag.m_IntervalTopNum;
    }
}

SupplyBoxOpenDataTest::BoxTagData SupplyBoxOpenDataTest::GetRandomTag(int32_t randomNum) {
    // Walks from the back, as the ranges were laid, so the first top that isn't below the number
    // is the right one: with tops of 6000 and 9000, 6000 gives the first and 6001 the second. If
    // the weights add up to less than the number, nothing is found and it throws.
    for (auto tag = m_AllTagData.rbegin(); tag != m_AllTagData.rend(); ++tag) {
        if (tag->m_IntervalTopNum >= randomNum) {
            Trace(DRAWS, "<color=#FF990089>[随机标签]</color>>><color=#00BD15>[ {0} ]</color> 随机数:[{1}] ",
                  tag->m_TagID, randomNum);
            return *tag;
        }
    }
    throw std::runtime_error(NO_TAG);
}

// An opening without any designated tag gets one in place of its last.
void SupplyBoxOpenDataTest::ApplyBaseLine(Tags& opened) {
    Trace(LogData::NEXT, SECTION, "二 确定保底  ------------------------------------------------");
    std::string ids;
    for (auto tag = opened.rbegin(); tag != opened.rend(); ++tag) {
        // One designated tag is enough, and the opening then stays as it was drawn.
        if (m_DesignatedTags.contains(tag->m_TagID))
            return Trace(LogData::NEXT, "包含保底标签,不触发保底");
        ids += std::to_string(tag->m_TagID) + " ";
    }
    Trace(LogData::NEXT,
          "<color=#FF990089>[保底检测]</color>>>标签ID:<color=#00BD15>[ {0} ]</color> "
          "不包含指定标签,触发保底规则",
          ids);
    const int32_t tag = GetSelectGoBaseLine();
    Trace(LogData::NEXT, "[<color=#FF990089>触发保底</color>]>>保底标签ID:<color=#00BD15>[ {0} ]</color> ",
          tag);
    // Only the ID is filled in, so an opened tag must not be asked for its weight or its row after
    // this; the card is looked up by ID.
    opened.back() = {.m_TagID = tag};
}

int32_t SupplyBoxOpenDataTest::GetSelectGoBaseLine() const {
    int32_t sum = 0;
    // No number is drawn here. The weights, boosts included, are added from the back until the sum
    // reaches the BaseLine of the row it stands at: with 6000, 3000 and 2000 and a BaseLine of
    // 8000 in each row, 9000 is the first to reach it, so the second from the back is taken.
    for (auto tag = m_AllTagData.rbegin(); tag != m_AllTagData.rend(); ++tag) {
        sum += tag->m_Percent;
        if (sum >= tag->m_TreasureBoxdata->BaseLine)
            return tag->m_TagID;
    }
    throw std::runtime_error(NO_TAG);
}

// With luck, each designated tag comes once more in place of another.
void SupplyBoxOpenDataTest::ApplyHappyTime(Tags& opened) {
    Trace(LogData::NEXT, SECTION, "三 HappyTime  -----------------------------------------------");
    std::vector<int32_t> designated;
    // Marks the designated tags so that they aren't replaced below. A tag that was drawn twice is
    // listed twice and may replace two others.
    for (auto tag = opened.rbegin(); tag != opened.rend(); ++tag) {
        tag->m_IsHappyTime = m_DesignatedTags.contains(tag->m_TagID);
        if (tag->m_IsHappyTime)
            designated.push_back(tag->m_TagID);
    }
    if (designated.empty())
        return Trace(LogData::NEXT, "HappyTime:不包含指定标签,不触发");
    Trace(LogData::NEXT, "HappyTime:包含指定标签,触发");
    const Tab_HappyTime& rule = GetOverPayNum(此用户充值累计总金额);
    const int32_t days = 多久未开启HappyTime_天;
    if (days < rule.MinDay)
        return Trace(LogData::NEXT, "HappyTime:时间未达到最小间隔,不触发");
    Trace(LogData::NEXT, "HappyTime:满足最小间隔,触发 [当前间隔天数:{0}最小间隔:{1}]", days, rule.MinDay);

    // Days beyond the minimum raise the chance: 0.2 at first, 0.05 a day, a minimum of 3 and 5
    // days gone give (0.2 + 0.05 * 2) * 100 = 30. A drawn 30 still succeeds, 31 fails.
    const float chance =
        (rule.BasicProbability + rule.DayParameter * static_cast<float>(days - rule.MinDay)) * PERCENT;
    const int32_t drawn = m_GetRandomNum(0, PERCENT);
    if (static_cast<float>(drawn) > chance)
        return Trace(HAPPY_TIME, "<color=#FF990089>[HappyTime]</color>>>happyTime:HappyTime:随即失败,不触发");
    Trace(LogData::NEXT, "HappyTime:随机成立,触发 [随机几率:{0}% 随机区间:[0-{0}] 随机数:{1}]", chance,
          drawn);
    for (int32_t id : designated) {
        // Looks from the back for a tag that isn't designated. Of 1, 2 and 7 with 7 designated,
        // the 2 goes, which leaves 1, 7 and 7. The newcomer is marked as well, so a later round
        // passes over it, and once only marked ones are left nothing more is replaced.
        const auto other = std::find_if(opened.rbegin(), opened.rend(), [&](const BoxTagData& tag) {
            return !tag.m_IsHappyTime && tag.m_TagID != id;
        });
        if (other == opened.rend())
            continue;
        // Logged before the replacement, while other still holds the old ID.
        Trace(HAPPY_TIME,
              "<color=#FF990089>[HappyTime]</color>>>触发总数量:{0}本次替换原标签ID:{1} "
              "新标签ID:<color=#00BD15>[ {2} "
              "]</color> ",
              designated.size(), other->m_TagID, id);
        *other = {.m_TagID = id, .m_IsHappyTime = true};
    }
}

int32_t SupplyBoxOpenDataTest::GetRandomCardDataByTag(int32_t tagId, int32_t index) {
    const Tab_TreasureBox& row = *TableManager::GetTreasureBoxByID(tagId, 0);
    Cards cards;
    for (std::string_view item : Text::Split(Text::Trim(row.ItemList), ':')) {
        // The error is thrown again with the row and the text in it, so that the bad entry can be
        // found in the table.
        try {
            const int32_t id = Text::ToInt32(item);
            cards.push_back({.m_ItemID = id, .m_IsOldCard = m_OwnCards.contains(id)});
        } catch (const std::runtime_error&) {
            throw std::runtime_error(Text::Format("TreasureBox.txt, row {0}, ItemList: \"{1}\" is no card",
                                                  tagId, std::string(item)));
        }
    }
    // A single card is certain, so no number is drawn for it; a fixed sequence of draws has to
    // allow for that.
    if (cards.size() == 1) {
        Trace(SINGLE_CARDS,
              "<color=#FF990089>[直接出卡]</color>>>标签:<color=#00BD15>[{0}]</color>卡:<color=#00BD15>[ {1} "
              "]</color>",
              tagId, cards[0].m_ItemID);
        return cards[0].m_ItemID;
    }
    Trace(LogData::NEXT,
          "<color=#FF990089>[随机出卡]</color>>>标签:<color=#00BD15>[ {0} ]</color> 卡数量:{1}", tagId,
          cards.size());
    for (size_t i = 0; i < cards.size(); ++i) {
        // All cards start equal: four of them get 0.25 each.
        cards[i].m_Percent = 1 / static_cast<float>(cards.size());
        // Each opened tag has its own block of numbers: the first one's cards start at 700, the
        // second one's at 1400. GetRandomCard adds to these same lines.
        Trace(CARDS * index + static_cast<int32_t>(i), "----此卡ID:{0} 原占比为:{1}%", cards[i].m_ItemID,
              cards[i].m_Percent * PERCENT);
    }
    FavourNewCards(cards, row);
    return GetRandomCard(cards, tagId, index);
}

// The longer no new card came, the larger the new ones' part of the draws.
void SupplyBoxOpenDataTest::FavourNewCards(Cards& cards, const Tab_TreasureBox& row) {
    const auto old = static_cast<float>(std::ranges::count(cards, true, &BoxCardData::m_IsOldCard));
    const auto count = static_cast<float>(cards.size()), fresh = count - old;
    // With only new or only old cards there is nothing to shift, and the shares below would divide
    // by zero.
    if (fresh == 0 || old == 0)
        return;
    const float target = std::min(row.NewCardProbabilityCoefficient * static_cast<float>(多久未开启新卡_次),
                                  row.NewCardProbabilityMax);
    const float current = fresh / count;
    Trace(LogData::NEXT,
          "<color=#FF990089>[新卡重新计算]</color>><color=#00BD15>[新卡数量:{0} </color> 新卡占有比例:{1}% "
          "目标比例:{2}% "
          "{3}",
          fresh, current * PERCENT, target * PERCENT,
          current < target ? "新卡占比低于目标值,重新计算权重" : "新卡占比高于目标值,直接出卡");
    // New cards that already have this part or more keep their equal shares, so their chance is
    // never lowered.
    if (current >= target)
        return;
    // Each kind shares its part evenly, and the whole stays 1. With one new card among five, a
    // coefficient of 0.1, 4 times and a max of 0.5, the target is 0.4: the new card goes from 0.2
    // to 0.4, and each of the four old ones gets 0.6 / 4 = 0.15.
    for (BoxCardData& card : cards)
        card.m_Percent = card.m_IsOldCard ? (1 - target) / old : target / fresh;
}

int32_t SupplyBoxOpenDataTest::GetRandomCard(Cards& cards, int32_t tagId, int32_t index) {
    int32_t top = 0;
    for (size_t i = 0; i < cards.size(); ++i) {
        BoxCardData& card = cards[i];
        const int32_t lower = top;
        // The cast cuts off fractions, so three equal cards would end at 3333, 6666 and 9999. The
        // last top is set to 10000 instead, which leaves no gap.
        top = i + 1 == cards.size() ? ALL_DRAWS : top + static_cast<int32_t>(card.m_Percent * ALL_DRAWS);
        card.m_IntervalTopNum = top;
        Trace(CARDS * index + static_cast<int32_t>(i),
              "----标签:{0} 卡数量:{1} 卡ID:{2} 卡状态:{3} 当前占比为:{4}%权重区间为:[{5}-{6}]", tagId,
              cards.size(), card.m_ItemID, StateOf(card.m_IsOldCard), card.m_Percent * PERCENT, lower, top);
    }
    const int32_t drawn = m_GetRandomNum(0, ALL_DRAWS);
    // The result is used without a check, which relies on that last top and on a number no higher
    // than 10000.
    const BoxCardData& card =
        *std::ranges::find_if(cards, [=](const BoxCardData& c) { return c.m_IntervalTopNum >= drawn; });
    Trace(LogData::NEXT,
          "<color=#FF990089>[随机出卡]</color>>>职业卡ID:<color=#00BD15>[ {0} ]</color>随机数:{1} 卡状态:{2}",
          card.m_ItemID, drawn, StateOf(card.m_IsOldCard));
    return card.m_ItemID;
}

} // namespace client
