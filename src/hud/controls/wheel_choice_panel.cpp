/*
 * Turns the finger's direction, sent by a wheel's button as UI_JoyStickArrowChange, into one of
 * the choices around the wheel. Enabling the panel starts the listening, lets the derived class
 * fill the items in OnShow and then divides the circle among the active ones. Each arrow event
 * clears the highlights, looks up the area under the angle and calls the derived hooks. The areas
 * don't follow the items by themselves: they must be computed again when an active state changes.
 */
#include "hud/controls/wheel_choice_panel.h"

#include "core/log_util.h"
#include "core/math/utils_geometry.h"
#include "core/math/utils_stick_angle.h"
#include "event/event_define.h"

namespace client {

CLIENT_COMPONENT_FIELDS(WheelChoiceItem, m_Icon, m_HoverMoveAreaFg)
CLIENT_COMPONENT_FIELDS(WheelChoicePanel, m_ChoiceItemArr, m_ArrowObj, m_CloseSpriteFg, m_ArrowRadius, m_Type)

void WheelChoiceItem::Init(const WheelChoiceItemInitData& initData) {
    m_Icon->SetSpriteName(initData.icon);
    WheelChoiceItem::UpdateActiveStatus(initData.isActive);
    m_HoverMoveAreaFg->GetNode()->SetActive(false);
}

void WheelChoiceItem::UpdateActiveStatus(bool isActive) {
    m_IsActive = isActive;
    m_Icon->SetGrey(!isActive);
}

// ---- the wheel

void WheelChoicePanel::OnEnable() {
    m_Listening.To<&WheelChoicePanel::OnArrowChange>(CCEventDefine::UI_JoyStickArrowChange, this);
    // OnShow sets the active states from which the areas are computed, so it has to come first.
    OnShow();
    CalculateSelectAreaList();
    HideAllAreaSprite();
}

void WheelChoicePanel::OnDisable() {
    // This also drops what a derived OnShow added to the list, so opening the wheel again doesn't
    // register it twice.
    m_Listening.End();
    OnClosed();
}

WheelChoiceItem* WheelChoicePanel::GetItemByIndex(int32_t index) const {
    if (index >= 0 && static_cast<size_t>(index) < m_ChoiceItemArr.size())
        return m_ChoiceItemArr[static_cast<size_t>(index)];
    LogUtil::ErrorLog("get choice item faild by index {0} arr length {1}", index, m_ChoiceItemArr.size());
    return nullptr;
}

// Borders lie half-way between the choices that can be taken.
void WheelChoicePanel::CalculateSelectAreaList() {
    // Inactive choices count here too, so the others keep their places; the minimum of 1 avoids a
    // division by zero.
    const float unit = Utils::FULL_TURN / static_cast<float>(std::max<size_t>(m_ChoiceItemArr.size(), 1));
    std::vector<WheelSelectArea>& areas = m_CurWeaponSelectAreaList;
    areas.clear();
    for (size_t i = 0; i < m_ChoiceItemArr.size(); ++i) {
        if (m_ChoiceItemArr[i]->IsActive())
            areas.push_back({0, 0, static_cast<int32_t>(i)});
    }
    // With four choices of which 0, 1 and 3 are active, at 0, 90 and 270 degrees, the borders are
    // 45, 180 and (270 + 360) / 2 = 315. Without the added turn the last would be 135, on the
    // wrong side. With only 2 and 3 active, the last is 405 and becomes 45.
    for (size_t i = 0; i < areas.size(); ++i) {
        WheelSelectArea& next = areas[(i + 1) % areas.size()];
        const float turn = i + 1 == areas.size() ? Utils::FULL_TURN : 0;
        const float here = static_cast<float>(areas[i].SelectIndex) * unit,
                    there = static_cast<float>(next.SelectIndex) * unit + turn;
        const float border = (here + there) * 0.5f;
        areas[i].EndAngle = next.BeginAngle = border >= Utils::FULL_TURN ? border - Utils::FULL_TURN : border;
    }
}

int32_t WheelChoicePanel::GetSelectItemIndexFromArea(float angle) const {
    // A single area borders on itself, so it begins where it ends and the test below would never
    // match.
    if (m_CurWeaponSelectAreaList.size() == 1)
        return m_CurWeaponSelectAreaList.front().SelectIndex;
    for (const WheelSelectArea& area : m_CurWeaponSelectAreaList) {
        const bool isAfter = angle >= area.BeginAngle, isBefore = angle < area.EndAngle;
        // An area from 315 to 45 degrees wraps: 350 passes the first test and 20 the second. An
        // angle right on a border belongs to the area that begins there.
        if (area.BeginAngle <= area.EndAngle ? isAfter && isBefore : isAfter || isBefore)
            return area.SelectIndex;
    }
    return -1;
}

void WheelChoicePanel::HideAllAreaSprite() {
    for (WheelChoiceItem* item : m_ChoiceItemArr)
        item->HideBg();
    m_CloseSpriteFg->GetNode()->SetActive(false);
    m_ArrowObj->SetActive(false);
}

void WheelChoicePanel::OnArrowChange(float y, float x, bool isEnd, int32_t data, WheelType type) {
    if (type != m_Type)
        return;
    HideAllAreaSprite();
    if (x == 0 && y == 0) {
        // The button sends exact zeros for the middle. Returning here, even at the end, means that
        // lifting the finger there takes nothing.
        m_CloseSpriteFg->GetNode()->SetActive(true);
        UnChooseItem();
        return;
    }
    const float angle = Utils::GetAngleByPos(y, x);
    const Vector2 way = Normalized(Vector2{x, y}) * m_ArrowRadius;
    m_ArrowObj->SetActive(true);
    m_ArrowObj->SetLocalPosition({way.x, way.y, 0});
    m_ArrowObj->SetLocalEuler({0, 0, angle * 360 / Utils::FULL_TURN});

    const int32_t index = GetSelectItemIndexFromArea(angle);
    if (index < 0)
        return;
    WheelChoiceItem* item = GetItemByIndex(index);
    item->Select();
    CCEventDefine::UI_BattleEvent_WeaponWheelSelect.Dispatch(m_Type, item->m_Icon->SpriteName(), index);
    if (isEnd)
        OnSelectItem(index, data);
    OnChooseItem(index);
}

} // namespace client
