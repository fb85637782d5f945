#pragma once

#include "battle/objects/tribe/attr_special_action_factory.h"
#include "battle/objects/tribe/attr_value.h"

#include <array>

namespace client {

// A tribe's attributes. Those below 100 have a value in each layer, and readers use their total; the others
// have one value, whatever layer is named, and begin with the table's default.
//
// A total is the table's default and what the layers add. Setters keep it within its bounds, ReCalculation
// only where BUFF has a value.
class AttrData {
public:
    explicit AttrData(Obj_Tribe& owner) : m_OwnerObj(owner) {}
    AttrData(const AttrData&) = delete;
    AttrData& operator=(const AttrData&) = delete;
    void Init(); // forgets all values

    AttrValue GetAttrValue(AttrType id, AttrDataType type = AttrDataType::TOTAL) const;
    int32_t GetTotal(AttrType id) const { return GetAttrValue(id).Value(); }

    // These return the value as it is then. One that the table doesn't have, or hasn't opened, stays.
    AttrValue SetAttrValue(AttrType id, int32_t value, AttrDataType type, bool isCalcTotalValue);
    AttrValue SetAttrValue(AttrType id, MyFactor value, AttrDataType type, bool isCalcTotalValue);
    AttrValue AddAttrValue(AttrType id, int32_t value, AttrDataType type, bool isCalcTotalValue);
    AttrValue AddAttrValue(AttrType id, MyFactor value, AttrDataType type, bool isCalcTotalValue);
    void SetAttrMaxValue(AttrType id, int32_t maxValue, AttrDataType type); // the value stays

    void ReCalculation();
    void ClearAttr(AttrDataType type);
    void ClearAllAttr(); // the totals, too, and nothing follows

    STATE_MEMBERS_BUT_SOME(m_NormalAttrDic, m_SpecialAttrDic)

protected:
    Obj_Tribe& m_OwnerObj;

private:
    using AttrDic = OrderedMap<AttrType, AttrValue>;

    const AttrDic& DicOf(AttrType id, AttrDataType type) const;
    AttrValue& Entry(AttrType id, AttrDataType type);
    void CalculationTotalValue(AttrType id);
    void HandleSpecialMaping(AttrType id);

    std::array<AttrDic, static_cast<size_t>(AttrDataType::MAX)> m_NormalAttrDic;
    AttrDic m_SpecialAttrDic;
    SpecialActionTrigger m_SpecialTrigger;
};

} // namespace client
