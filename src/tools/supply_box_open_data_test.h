#pragma once

#include "core/log_util.h"
#include "core/text.h"
#include "engine/scene/component.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace client {

struct Tab_TreasureBox;

// Opens supply boxes by the tables' chances, for a made-up player, and logs how each step went and how often
// each tag came. It runs when its node starts; no real player or server is asked. A bad row ends the run with
// an error.
class SupplyBoxOpenDataTest : public Component {
    CLIENT_COMPONENT(SupplyBoxOpenDataTest, Component)
public:
    int32_t 设置一次开启标签个数 = 5; // tags in an opening

    bool 打印开关_显示详细运行过程 = true;     // every step
    bool 打印开关_显示最终标签出卡结果 = true; // each opening's cards
    bool 打印开关_显示多次运行统计结果 = true; // how often each tag came

    bool 开关_运行保底机制 = true;      // the base line
    bool 开关_运行HappyTime机制 = true; // the lucky time
    bool 开关_运行出卡机制 = true;      // cards for the tags

    // The player: days since he opened a box, openings since a tag he lacks and since a new card, days since
    // his last lucky time, what he has paid, and the cards he owns.
    int32_t 多久未开启补给箱_天 = 0;
    int32_t 多久未开出指定标签_次 = 0;
    int32_t 多久未开启新卡_次 = 0;
    int32_t 多久未开启HappyTime_天 = 0;
    int32_t 此用户充值累计总金额 = 0;
    std::vector<int32_t> 已拥有卡数据;

    int32_t 本次执行次数 = 1; // openings in a run

    // From min to below max.
    std::function<int32_t(int32_t min, int32_t max)> m_GetRandomNum;

    void Start() override { Init(); }
    void Init();

private:
    struct BoxTagData {
        int32_t m_TagID = -1;
        int32_t m_Priority = 0;
        int32_t m_Percent = 0;         // its weight
        int32_t m_IntervalTopNum = -1; // of the draws that it wins
        bool m_IsHappyTime = false;
        const Tab_TreasureBox* m_TreasureBoxdata = nullptr; // none for a tag that a rule put in
    };
    struct BoxCardData {
        int32_t m_ItemID = -1;
        float m_Percent = 0; // from 0 to 1
        bool m_IsOldCard = false;
        int32_t m_IntervalTopNum = 0;
    };
    using Tags = std::vector<BoxTagData>;
    using Cards = std::vector<BoxCardData>;

    // Lines by number; those of one number are printed as one.
    class LogData {
    public:
        static constexpr int32_t NEXT = 0;
        void Add(int32_t number, const std::string& line);
        void Print(const std::function<bool(int32_t)>& isPrinted) const;

    private:
        std::vector<std::pair<int32_t, std::string>> m_Lines;
    };

    void ReadPlayer();
    void ReadTags();
    Tags GetTagForCard();
    void ReSetAllTagPercentData();
    BoxTagData GetRandomTag(int32_t randomNum);
    void ApplyBaseLine(Tags& opened);
    int32_t GetSelectGoBaseLine() const;
    void ApplyHappyTime(Tags& opened);
    int32_t GetRandomCardDataByTag(int32_t tagId, int32_t index);
    void FavourNewCards(Cards& cards, const Tab_TreasureBox& row);
    int32_t GetRandomCard(Cards& cards, int32_t tagId, int32_t index);

    template <typename... T>
    void Trace(int32_t number, std::string_view format, const T&... args) {
        if (打印开关_显示详细运行过程)
            m_Log.Add(number, Text::Format(format, args...));
    }
    static void SortByPriority(Tags& tags, int32_t low, int32_t high);

    Tags m_AllTagData; // by priority
    std::set<int32_t> m_DesignatedTags, m_OwnCards;
    LogData m_Log; // of the current opening
};

} // namespace client
