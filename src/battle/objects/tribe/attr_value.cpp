/*
 * Builds an attribute's value from its table row, keeps bordered values within their bounds and
 * converts between stored whole numbers and factors.
 */
#include "battle/objects/tribe/attr_value.h"

#include "config/tables/tab_attr.h"
#include "config/tables/table_manager.h"

namespace client {

AttrValue AttrValue::Create(AttrType id, bool isUseBorder) {
    AttrValue result;
    const Tab_Attr* row = TableManager::GetAttrByID(static_cast<int32_t>(id), 0);
    if (!row)
        return result;
    result.m_id = static_cast<int32_t>(id);
    result.m_isUseBorder = isUseBorder;
    result.m_isPercent = row->IsPercent;
    result.m_min = row->Min;
    result.m_max = row->Max;
    result.m_isOpen = row->IsOpen;
    // Comes after the bounds and m_isUseBorder, which SetValue needs to limit the default.
    result.SetValue(row->Default);
    return result;
}

void AttrValue::SetValue(int32_t value) {
    m_value = value;
    UpdateValueFormatBorder();
}

void AttrValue::UpdateValueFormatBorder() {
    if (!m_isUseBorder)
        return;
    // Only the maximum can be switched off by -1; for the minimum, -1 is an ordinary bound.
    if (m_max != -1 && m_value > m_max)
        m_value = m_max;
    else if (m_value < m_min)
        m_value = m_min;
}

int32_t AttrValue::FormatToInt(MyFactor value) const {
    // Rounds down, also below zero: a percentage of 0.0125 is stored as 12, and -0.0125 as -13.
    return (m_isPercent ? value * 1000 : value).floorInt();
}

MyFactor AttrValue::FormatToFactor(int32_t value) const {
    return m_isPercent ? MyFactor(value, 1000) : MyFactor(static_cast<float>(value));
}

} // namespace client
