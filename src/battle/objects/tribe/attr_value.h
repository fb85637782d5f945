#pragma once

#include "battle/state.h"
#include "core/define/attr_type.h"
#include "core/math/my_factor.h"

namespace client {

// One attribute, with the rules of its table row. Percentages count thousandths.
class AttrValue {
public:
    // From the row, with its default value; not valid without one. Only a bordered value keeps to the bounds.
    static AttrValue Create(AttrType id, bool isUseBorder);

    int32_t Id() const { return m_id; }
    bool IsValid() const { return m_id >= 0; }
    bool IsPercent() const { return m_isPercent; }
    bool IsOpen() const { return m_isOpen; } // may change
    int32_t Max() const { return m_max; }    // -1 for no limit
    int32_t Min() const { return m_min; }
    int32_t Value() const { return m_value; }
    MyFactor FactorValue() const { return FormatToFactor(m_value); } // of a percentage, 1 for 1000

    void SetValue(int32_t value);
    void SetValue(MyFactor value) { SetValue(FormatToInt(value)); }
    void SetMaxValue(int32_t max) { m_max = max; } // the value stays
    void UpdateValueFormatBorder();

    int32_t FormatToInt(MyFactor value) const;
    MyFactor FormatToFactor(int32_t value) const;

    STATE_MEMBERS(m_id, m_value, m_max, m_min, m_isUseBorder, m_isPercent, m_isOpen)

private:
    friend class AttrData;

    int32_t m_id = -1;
    int32_t m_value = 0;
    int32_t m_max = 0;
    int32_t m_min = 0;
    bool m_isUseBorder = false;
    bool m_isPercent = false;
    bool m_isOpen = false;
};

} // namespace client
