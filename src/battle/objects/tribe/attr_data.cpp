/*
 * Keeps a tribe's attribute values and sums a normal attribute's layers into its total when the
 * caller of a setter asks for it. The setters of values all end in the whole-number SetAttrValue,
 * which stores the value, sums the layers, runs the speed work for mapped attributes and last
 * reports a changed HP to the impact logic. Init must come before ReCalculation or ClearAttr,
 * since the trigger's action is null until then.
 */
#include "battle/objects/tribe/attr_data.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"

namespace client {

namespace {

// BUFF has to stay last: ReCalculation bounds a total while adding that layer, so a layer after it
// would go unchecked.
constexpr AttrDataType LAYERS[] = {AttrDataType::BASE, AttrDataType::TALENT, AttrDataType::BUFF};

bool IsSpecial(AttrType id) {
    return id >= AttrType::HP;
}

// The table's default counts once, in the total: the layers add to it.
AttrValue NewValue(AttrType id, AttrDataType type) {
    const bool isWhole = IsSpecial(id) || type == AttrDataType::TOTAL;
    AttrValue value = AttrValue::Create(id, isWhole);
    if (!isWhole)
        value.SetValue(0);
    return value;
}

} // namespace

void AttrData::Init() {
    ClearAllAttr();
    m_SpecialTrigger =
        AttrSpecialActionFactory::Instance().Create(AttrSpecialActionFactory::SpecialAction_SPEED);
}

const AttrData::AttrDic& AttrData::DicOf(AttrType id, AttrDataType type) const {
    return IsSpecial(id) ? m_SpecialAttrDic : m_NormalAttrDic[static_cast<size_t>(type)];
}

AttrValue AttrData::GetAttrValue(AttrType id, AttrDataType type) const {
    const AttrValue* value = DicOf(id, type).Find(id);
    // Reading stores nothing; a missing entry is made up for the answer.
    return value ? *value : NewValue(id, type);
}

AttrValue& AttrData::Entry(AttrType id, AttrDataType type) {
    AttrDic& dic = const_cast<AttrDic&>(DicOf(id, type));
    if (AttrValue* value = dic.Find(id))
        return *value;
    return dic[id] = NewValue(id, type);
}

AttrValue AttrData::SetAttrValue(AttrType id, int32_t value, AttrDataType type, bool isCalcTotalValue) {
    AttrValue& entry = Entry(id, type);
    if (!entry.IsValid() || !entry.IsOpen())
        return entry;
    const int32_t last = entry.Value();
    entry.SetValue(value);
    const AttrValue result = entry; // what follows may change it again
    if (isCalcTotalValue && type != AttrDataType::TOTAL)
        CalculationTotalValue(id); // which would undo a change of the total itself
    // Comes after the sum, so that the mapped work finds the new total.
    HandleSpecialMaping(id);
    // Compares what was stored, not what was asked for: HP 90 with a maximum of 100, set to 120,
    // reports 10.
    if (id == AttrType::HP && result.Value() != last && m_OwnerObj.ObjImpactLogic())
        m_OwnerObj.ObjImpactLogic()->OnImpactAttrChange(id, result.Value() - last);
    return result;
}

AttrValue AttrData::SetAttrValue(AttrType id, MyFactor value, AttrDataType type, bool isCalcTotalValue) {
    // The factor takes the attribute's own scale: 0.25 becomes 250 for a percentage and 0 for a
    // plain number.
    return SetAttrValue(id, GetAttrValue(id, type).FormatToInt(value), type, isCalcTotalValue);
}

AttrValue AttrData::AddAttrValue(AttrType id, int32_t value, AttrDataType type, bool isCalcTotalValue) {
    return SetAttrValue(id, GetAttrValue(id, type).Value() + value, type, isCalcTotalValue);
}

AttrValue AttrData::AddAttrValue(AttrType id, MyFactor value, AttrDataType type, bool isCalcTotalValue) {
    return AddAttrValue(id, GetAttrValue(id, type).FormatToInt(value), type, isCalcTotalValue);
}

void AttrData::SetAttrMaxValue(AttrType id, int32_t maxValue, AttrDataType type) {
    AttrValue& entry = Entry(id, type);
    if (entry.IsValid() && entry.IsOpen())
        entry.SetMaxValue(maxValue);
}

void AttrData::CalculationTotalValue(AttrType id) {
    if (IsSpecial(id))
        return;
    int32_t sum = NewValue(id, AttrDataType::TOTAL).Value();
    for (AttrDataType layer : LAYERS)
        sum += Entry(id, layer).Value();
    // SetValue applies the bounds: default 100 with layers 20, 0 and -150 sums to -30, which a
    // minimum of 0 turns into 0.
    Entry(id, AttrDataType::TOTAL).SetValue(sum);
}

void AttrData::ReCalculation() {
    // Totals that were set directly go too, as do maximums given to them by SetAttrMaxValue; the
    // new entries take the table's.
    m_NormalAttrDic[static_cast<size_t>(AttrDataType::TOTAL)].Clear();
    for (AttrDataType layer : LAYERS) {
        for (const auto& [id, value] : m_NormalAttrDic[static_cast<size_t>(layer)]) {
            AttrValue& total = Entry(id, AttrDataType::TOTAL);
            // Goes past SetValue so that sums on the way aren't cut. Default 100, maximum 120,
            // base 50 and buff -40 give 110; bounding at each step would give 80.
            total.m_value += value.Value();
            if (layer == AttrDataType::BUFF)
                total.UpdateValueFormatBorder();
        }
    }
    m_SpecialTrigger.m_action(m_OwnerObj);
}

void AttrData::ClearAttr(AttrDataType type) {
    // Attributes from HP on live in the other dictionary and keep their values.
    m_NormalAttrDic[static_cast<size_t>(type)].Clear();
    ReCalculation();
}

void AttrData::ClearAllAttr() {
    for (AttrDic& dic : m_NormalAttrDic)
        dic.Clear();
    m_SpecialAttrDic.Clear();
}

void AttrData::HandleSpecialMaping(AttrType id) {
    if (m_SpecialTrigger.IsInMaping(id))
        m_SpecialTrigger.m_action(m_OwnerObj);
}

} // namespace client
