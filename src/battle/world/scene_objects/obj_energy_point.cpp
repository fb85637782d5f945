/*
 * Turns time in the sunshine into a summoned NPC. OnStayInSunshineArea counts the time, first
 * through the wait and then through the filling, and at the end OnActivate summons the NPC that
 * GenerateData has chosen beforehand. OnNpcReleased is handed over as the callback; it starts the
 * next round with times that depend on the number of deaths. Until then a full point counts no
 * time.
 */
#include "battle/world/scene_objects/obj_energy_point.h"

#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/drop_manager.h"
#include "battle/objects/creation/creation.h"
#include "config/tables/tab_obj_energy_point_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/point_type.h"
#include "core/log_util.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

namespace {

constexpr uint32_t LIGHT_PERIOD = 333;

} // namespace

bool Obj_EnergyPoint::Init(const Obj_Init_Data& initData) {
    Obj::Init(initData);
    m_Row = TableManager::GetObjEnergyPointBaseAttrByID(m_BaseAttrID, 0);
    if (m_Row) {
        m_nFillTime = TimeFor(MaxDataType::EnergyFillTime);
        // The first wait is this delay alone, as m_nDeltaTime is still 0. ResetPoint turns that
        // round.
        m_nDelayTime = m_Row->DelayTime;
    }
    m_SunshineAreaTTA.Init(0, LIGHT_PERIOD);
    m_bIsFirstFrame = true;
    return true;
}

void Obj_EnergyPoint::ReadState(StateReader& reader) const {
    Obj::ReadState(reader);
    reader.Read<EnergyPointState>(*this);
}

// What the row says for this many deaths.
int32_t Obj_EnergyPoint::TimeFor(MaxDataType type) const {
    if (!m_Row)
        return 0;
    const std::string& text =
        type == MaxDataType::EnergyFillTime ? m_Row->FillTimeByDeadCount : m_Row->DeltaTimeByDeadCount;
    return CombatManager::Instance().GetMaxDataValue(type, text, m_nDeadCount, 0);
}

std::string_view Obj_EnergyPoint::Icon() const {
    return m_Row ? std::string_view(m_Row->Icon) : std::string_view();
}

float Obj_EnergyPoint::CurFillPercent() const {
    if (m_bIsActivate)
        return 1;
    // With a wait of 2000 and a fill time of 10000, a run time of 7000 gives 5000 of 10000, or
    // 0.5.
    const int32_t filled = std::min(m_nCurRunTime - WaitTime(), m_nFillTime);
    // During the wait the value is negative and shows as 0. A fill time of 0 also ends here,
    // before it could become a divisor.
    return filled <= 0 ? 0 : MyFactor(filled, m_nFillTime).single();
}

bool Obj_EnergyPoint::CanShowProgress() const {
    return m_Row && m_Row->ShowProgress;
}

bool Obj_EnergyPoint::CanShowProgressInSunshine() const {
    // A full point shows its progress outside the sunshine too, while one that is filling needs
    // the light and a finished wait.
    return CanShowProgress() && (m_bIsActivate || m_bIsInSunshineArea) && m_nCurRunTime >= WaitTime();
}

bool Obj_EnergyPoint::CanFlash() const {
    return !CanShowProgress() && !m_bIsActivate && m_bIsInSunshineArea && m_nCurRunTime >= WaitTime();
}

float Obj_EnergyPoint::FlashMinDuration() const {
    return m_Row ? m_Row->FlashMinDuration : 0;
}

float Obj_EnergyPoint::FlashMaxDuration() const {
    return m_Row ? m_Row->FlashMaxDuration : 0;
}

void Obj_EnergyPoint::Tick(uint32_t uDeltaTimeMS) {
    Obj::Tick(uDeltaTimeMS);
    if (std::exchange(m_bIsFirstFrame, false))
        GenerateData();
}

void Obj_EnergyPoint::LateTick(uint32_t uDeltaTimeMS) {
    TickSunshineArea(uDeltaTimeMS);
}

void Obj_EnergyPoint::OnStayInSunshineArea(uint32_t uDeltaTimeMS) {
    // Keeps a full point from summoning a second NPC while the first is still there.
    if (m_bIsActivate)
        return;
    m_nCurRunTime += static_cast<int32_t>(uDeltaTimeMS);
    // With a wait of 2000 and a fill time of 10000 this happens at 12000. Time beyond that is
    // lost, as the next round starts at 0.
    if (m_nCurRunTime >= WaitTime() + m_nFillTime)
        OnActivate();
}

// Without a result the last NPC stays chosen.
void Obj_EnergyPoint::GenerateData() {
    // Without a row -1 is asked for.
    const int32_t dropDataId = m_Row ? m_Row->SummonDropDataId : -1;
    const auto& results = DropManager::Instance().GetDropResultByDropDataId(dropDataId);
    if (results.empty()) {
        LogUtil::ErrorLog("energy point {0} summon npc result is null drop data id {1}", m_ObjID, dropDataId);
        return;
    }
    if (results.size() > 1)
        LogUtil::WarningLog("energy point {0} summon npc result over 1 count drop data id {1}", m_ObjID,
                            dropDataId);
    // Only the first result counts, and only an NPC may replace the choice; other types are
    // logged.
    if (results.front().resultType == static_cast<int32_t>(DropItemType::DIT_NPC))
        m_nSummonNPCBaseAttrId = results.front().resultId;
    else
        LogUtil::ErrorLog("energy point {0} summon npc result type {1} error drop data id {2}", m_ObjID,
                          results.front().resultType, dropDataId);
}

void Obj_EnergyPoint::OnActivate() {
    m_bIsActivate = true;
    // Positions are in thousandths, so an x of 12500 becomes 12.5.
    const int32_t objId = CombatUtil::CreateEnergyPointNpc(
        m_nSummonNPCBaseAttrId, MyFactor(m_Position.x, 1000), MyFactor(m_Position.z, 1000), m_fBornAngle, -1,
        MyAction<int32_t>::Of<&Obj_EnergyPoint::OnNpcReleased>(this));
    if (objId == -1) {
        LogUtil::ErrorLog("energy point create npc faild npc base attr id {0}", m_nSummonNPCBaseAttrId);
        return;
    }
    // Kept so that OnNpcReleased can tell this NPC from others.
    m_nSummonedNpdObjId = objId;
    if (m_Row && m_Row->SumMessageId != -1)
        CCEventDefine::ShowBattleNoticeTip.Dispatch(m_Row->SumMessageId, {});
}

void Obj_EnergyPoint::OnNpcReleased(int32_t nObjId) {
    // The test for -1 keeps a call with -1 from matching a point that has no NPC.
    if (m_nSummonedNpdObjId != -1 && m_nSummonedNpdObjId == nObjId)
        ResetPoint();
    else
        LogUtil::ErrorLog("energy point {0} check npc {1} faild summoned npc obj id {2}", m_ObjID, nObjId,
                          m_nSummonedNpdObjId);
}

void Obj_EnergyPoint::ResetPoint() {
    m_bIsActivate = false;
    m_nCurRunTime = 0;
    m_nSummonedNpdObjId = -1;
    // From now on the wait is m_nDeltaTime alone.
    m_nDelayTime = 0;
    // Must come before both calls of TimeFor, which look the times up by this count: after the
    // first NPC they use 1.
    ++m_nDeadCount;
    m_nFillTime = TimeFor(MaxDataType::EnergyFillTime);
    m_nDeltaTime = TimeFor(MaxDataType::EnergyDeltaTime);
    GenerateData();
}

} // namespace client
