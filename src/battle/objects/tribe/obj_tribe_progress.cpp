// Levels, experience, coins, and what is counted of a tribe's ways.
#include "battle/flow/combat_util.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/rows/effect_id.h"
#include "config/tables/tab_obj_exp.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/tab_obj_tribe_lv_attr.h"
#include "config/tables/table_manager.h"
#include "core/math/utils_geometry.h"
#include "event/event_define.h"

#include <utility>

namespace client {

// Looks up what a level needs and brings, and reports how a tribe moves and stands. GetObjExpTable
// picks the row for the current battle type and level, comparing only the first row of each key;
// without a match the need is 0, which CurExpPercent shows as full. UpdateTribeAttr turns the
// level's row into base attributes. TickMoveLogic sums up standing time and has it sent once the
// tribe moves on.
const Tab_ObjExp* Obj_Tribe::GetObjExpTable(int32_t lv) {
    const int32_t battleType = static_cast<int32_t>(CombatUtil::GetCurBattleType());
    for (const auto& [key, rows] : TableManager::GetObjExp())
        if (rows[0]->BattleType == battleType && rows[0]->CurLv == lv)
            return rows[0];
    return nullptr;
}

int32_t Obj_Tribe::GetLevelUpNeedExp(int32_t lv) const {
    const Tab_ObjExp* row = GetObjExpTable(lv);
    return row ? row->LvUpNeedExp : 0;
}

MyFactor Obj_Tribe::CurExpPercent() const {
    const int32_t needed = GetLevelUpNeedExp(m_nCurLv);
    // The experience is itself a fraction, so dividing by the need multiplies its denominator:
    // 30/1 of 120 becomes 30/120.
    return needed < 1 ? MyFactor::one : MyFactor(m_CurExp.nom, m_CurExp.den * needed);
}

void Obj_Tribe::UpdateTribeAttr(bool isReset, bool isRevive, int32_t maxMerCount, int32_t curMerCount,
                                bool isClear) {
    if (isClear)
        m_objAttrLogic.ClearAllAttr();
    // Levels count from 1, indexes from 0.
    const int32_t rowId = m_tribeBaseAttr ? m_tribeBaseAttr->GetAttrLvbyIndex(m_nCurLv - 1) : -1;
    const Tab_ObjTribeLvAttr* row = TableManager::GetObjTribeLvAttrByID(rowId, 0);
    if (!row)
        return;
    // Only a revival without a reset takes the red count that KeepForRevive saved.
    SetAttrValue(AttrType::REDMERCOUNT, isReset || !isRevive ? maxMerCount : m_nRedCount, AttrDataType::BASE,
                 false);
    // The columns are the attributes from 1 on. The first is left out: the band's size doesn't follow the
    // level.
    for (int32_t i = 1; i < row->GetAttrCount(); ++i)
        SetAttrValue(static_cast<AttrType>(i + 1), row->GetAttrbyIndex(i), AttrDataType::BASE, false);
    m_objAttrLogic.ReCalculation();
    m_objAttrLogic.UpdateSpecialAttr(curMerCount, -1);
}

void Obj_Tribe::SetIsTopPlayer(bool isTop) {
    // Calls that change nothing end here, so the effect isn't started twice.
    if (std::exchange(m_bIsTopPlayer, isTop) == isTop)
        return;
    if (isTop)
        PlayEffect(EffectId::TOP_PLAYER);
    else
        StopEffect(EffectId::TOP_PLAYER, true);
}

void Obj_Tribe::TickMoveLogic(uint32_t uDeltaTimeMS) {
    if (!m_MoveTTA.CheckCanTickAfterAccu(uDeltaTimeMS))
        return;
    // Three ticks of 200 ms on the spot make one event of 600 when the tribe next moves. Moving
    // without a change of place adds neither time nor distance.
    if (!IsMoving()) {
        m_RecordStandTime += m_MoveTTA.InternalTickDelta();
    } else if (m_Position != m_LastMoveTimePos) {
        CCEventDefine::CombatAddTotalMoveDistance.Dispatch(
            m_Guid, Utils::GetHorizontalDistance(m_Position, m_LastMoveTimePos));
        m_LastMoveTimePos = m_Position;
        TryEndRecordStandTime();
    }
}

void Obj_Tribe::TryEndRecordStandTime() {
    if (const uint32_t time = std::exchange(m_RecordStandTime, 0); time != 0)
        CCEventDefine::CombatAddTotalStandTime.Dispatch(m_Guid, time);
}

} // namespace client
