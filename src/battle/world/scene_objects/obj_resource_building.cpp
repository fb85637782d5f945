/*
 * Sets obstacles and groups of NPCs around a building, at offsets that turn with it, and tells
 * tribes when they enter or leave its area. Tick runs a countdown in steps of PERIOD; at its end
 * RefreshNpc rolls an NPC for each slot and creates it. The NPCs report their release to
 * OnNpcReleased, and when the last of the group is gone a new countdown begins. The waiting times
 * after the first group come from the shared SeedRandom, so the number and order of draws matter.
 */
#include "battle/world/scene_objects/obj_resource_building.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/drop_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "config/tables/tab_obj_res_building_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/point_type.h"
#include "core/define/turn_time.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"

#include <algorithm>

namespace client {

namespace {

constexpr int32_t GROUP_PHASES = 200; // turns over which the first groups are spread
// Milliseconds. Tick takes off the same amount that m_RefreshNpcTTA is set up with; if the two
// differed, the countdown would run too fast or too slow.
constexpr uint32_t PERIOD = 1000;

int32_t DrawTime(int32_t a, int32_t b) {
    // The table may give the bounds in either order: 9000 and 3000 draw between 3000 and 9000.
    const auto [min, max] = std::minmax(a, b);
    return Singleton<SeedRandom>::GetInstance()->Range(min, max);
}

// The rest of a division by a full turn, exactly.
float WithinTurn(float degrees) {
    // 450 becomes 90. The quotient is cut towards zero, so the sign stays: -30 remains -30 and
    // doesn't become 330.
    return static_cast<float>(degrees - 360.0 * PortableMath::TruncateToInt(degrees / 360.0));
}

} // namespace

bool Obj_ResourceBuilding::Init(const Obj_Init_Data& initData) {
    Obj_Trigger::Init(initData);
    m_nPointId = initData.PointId;
    m_fInitDir = initData.Dir;
    m_TabBuilding = TableManager::GetObjResBuildingBaseAttrByID(m_BaseAttrID, 0);
    // The id picks the turn: 405 leaves 5, so that building starts five turns in. Neighbouring ids
    // thus don't create their groups in the same turn.
    m_RefreshNpcTTA.Init(static_cast<uint32_t>(m_ObjID % GROUP_PHASES * TURN_TIME), PERIOD);
    // Still a success: LateTick needs no row to follow who is in the area, but there are no
    // obstacles to place and no times to draw.
    if (!m_TabBuilding)
        return true;
    m_bStartRefreshNpcCd = true;
    m_nRefreshNpcCd = std::max(m_TabBuilding->FirstNpcDelay, 0);
    PlaceObstacles();
    m_nCurCDTime = DrawTime(m_TabBuilding->StartDropMinTime, m_TabBuilding->StartDropMaxTime);
    return true;
}

void Obj_ResourceBuilding::OnRelease() {
    // The obstacles are in the ObstacleManager's care under these ids, so they have to be taken
    // out there when the building goes.
    for (int32_t obstacleId : m_ObstacleList)
        ObstacleManager::Instance().RemoveObstacle(obstacleId);
    Pooled::OnRelease();
}

void Obj_ResourceBuilding::ReadState(StateReader& reader) const {
    Obj_Trigger::ReadState(reader);
    reader.Read<ResourceBuildingState>(*this);
}

int32_t Obj_ResourceBuilding::ResAreaType() const {
    return m_TabBuilding ? m_TabBuilding->ResAreaType : 0;
}

// Of an offset in world units to the building's right and ahead of it.
MyInt3 Obj_ResourceBuilding::PlaceAt(float offsetX, float offsetZ) const {
    const MyInt3 offset(offsetX, 0.0f, offsetZ);
    // The angle carries no sign, so the side comes from x. An offset of 3 and 4 lies 5 away and
    // about 37 degrees to the right; -3 and 4 lies as far to the left. Turning m_Forward and then
    // scaling it by the length keeps the distance.
    const float angle = MyInt3::Angle(offset, MyInt3::forward);
    return m_Position +
           m_Forward.RotateY(MyFactor(offset.x < 0 ? -angle : angle), false) * offset.factorMagnitude();
}

void Obj_ResourceBuilding::PlaceObstacles() {
    for (int32_t i = 0; i < m_TabBuilding->GetObstacleIdCount(); ++i) {
        const int32_t obstacleId = m_TabBuilding->GetObstacleIdbyIndex(i);
        // A negative id marks an entry without an obstacle.
        if (obstacleId < 0)
            continue;
        const int32_t objId = ObstacleManager::Instance().AddObstacle(
            obstacleId,
            PlaceAt(m_TabBuilding->GetObstaclePosXbyIndex(i), m_TabBuilding->GetObstaclePosZbyIndex(i)),
            MyFactor(m_TabBuilding->GetObstacleDirbyIndex(i)));
        // One failure doesn't stop the rest. Only ids that were really given out are kept, so
        // OnRelease removes just what was placed.
        if (objId == -1)
            LogUtil::ErrorLog("can not create obstracle by tab id {0}", obstacleId);
        else
            m_ObstacleList.push_back(objId);
    }
}

void Obj_ResourceBuilding::Tick(uint32_t uDeltaTimeMS) {
    TickCDTime(uDeltaTimeMS);
    // The timer gathers time only while the countdown is on, as the flag is tested first. The
    // countdown falls in whole periods: 2500 goes to 1500, 500 and -500, so the group comes at the
    // third step, and a delay of 0 ends at the first.
    if (m_bStartRefreshNpcCd && m_RefreshNpcTTA.CheckCanTickAfterAccu(uDeltaTimeMS)) {
        m_nRefreshNpcCd -= static_cast<int32_t>(PERIOD);
        if (m_nRefreshNpcCd < 1) {
            // Cleared before the NPCs are created, so that a countdown which OnNpcReleased might
            // start meanwhile isn't switched off again.
            m_bStartRefreshNpcCd = false;
            RefreshNpc();
        }
    }
}

void Obj_ResourceBuilding::LateTick(uint32_t uDeltaTimeMS) {
    Obj_Trigger::LateTick(uDeltaTimeMS);
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        // A dead tribe counts as outside, so dying in the area leaves it.
        const bool isInside =
            !tribe->IsDie() &&
            ObjHelper::IsInModelShape(m_LogicModelID, m_Position, m_Forward, tribe->Position(), false);
        // The tribe itself remembers whether it is inside, so it is told only when that changes
        // and not on each tick.
        if (isInside == tribe->IsInResArea(m_ObjID))
            continue;
        if (isInside)
            tribe->OnEnterResArea(m_ObjID);
        else
            tribe->OnExitResArea(m_ObjID);
    }
}

// Its draws count for the battle, though nothing follows from the time.
void Obj_ResourceBuilding::TickCDTime(uint32_t uDeltaTimeMS) {
    if (m_nCurCDTime <= 0 || m_TabBuilding->DropResMaxCount == 0)
        return;
    m_nCurCDTime -= static_cast<int32_t>(uDeltaTimeMS);
    // The draw moves the shared generator on, so leaving it out or shifting it would change the
    // numbers that later draws get. A result of 0 or less ends this countdown, since the check
    // above then returns.
    if (m_nCurCDTime <= 0)
        m_nCurCDTime = DrawTime(m_TabBuilding->CDMinTime, m_TabBuilding->CDMaxTime);
}

void Obj_ResourceBuilding::RefreshNpc() {
    // The slots are rolled in table order, and each NPC is created before the next roll. A slot
    // that gives -1 stays empty for this group.
    for (int32_t slot = 0; slot < m_TabBuilding->GetNpcIdCount(); ++slot)
        if (const int32_t npcId = RollNpcId(slot); npcId != -1)
            CreateNpc(npcId, slot);
}

int32_t Obj_ResourceBuilding::RollNpcId(int32_t slot) const {
    int32_t dropDataId = m_TabBuilding->GetNpcIdbyIndex(slot);
    // A tag replaces the id from the table, even when it leads to none.
    if (const int32_t tag = m_TabBuilding->GetNpcTagbyIndex(slot); tag != 0) {
        dropDataId = CombatManager::Instance().GetDropListIdByTag(tag);
        if (dropDataId == -1)
            LogUtil::ErrorLog("res building obj id {0} base attr id {1} refresh npc tag {2} error", m_ObjID,
                              m_BaseAttrID, tag);
    }
    // Reached without a log entry when the table itself has -1, which leaves the slot empty on
    // purpose.
    if (dropDataId == -1)
        return -1;
    const auto& results = DropManager::Instance().GetDropResultByDropDataId(dropDataId);
    if (results.empty()) {
        LogUtil::ErrorLog(
            "res building {0} obj id {1} random npc {2} faild result count is 0 drop data id {3}",
            m_TabBuilding->Id, m_ObjID, slot, dropDataId);
        return -1;
    }
    // Only worth a warning, as the first result is used and the others are ignored.
    if (results.size() > 1)
        LogUtil::WarningLog("res building {0} obj id {1} random npc {2} result count is {3} drop data id {4}",
                            m_TabBuilding->Id, m_ObjID, slot, results.size(), dropDataId);
    // The type has to be checked because resultId is handed on as an NPC id, which for another
    // type of drop it would not be.
    if (results.front().resultType != static_cast<int32_t>(DropItemType::DIT_NPC)) {
        LogUtil::ErrorLog(
            "res building {0} obj id {1} random npc {2} faild result type is {3} drop data id {4}",
            m_TabBuilding->Id, m_ObjID, slot, results.front().resultType, dropDataId);
        return -1;
    }
    return results.front().resultId;
}

void Obj_ResourceBuilding::CreateNpc(int32_t npcId, int32_t slot) {
    const MyInt3 position =
        PlaceAt(m_TabBuilding->GetNpcPosXbyIndex(slot), m_TabBuilding->GetNpcPosZbyIndex(slot));
    // The slot is skipped without a message when its place is outside the current safe area. The
    // roll has been made by then.
    if (!CombatUtil::CheckInCurSafeArea(position, MyFactor::zero))
        return;
    // The slot's direction is relative to the building's: 300 and 90 add up to 390, which becomes
    // 30.
    const MyFactor direction(WithinTurn(m_TabBuilding->GetNpcDirbyIndex(slot) + m_fInitDir.single()));
    const int32_t objId =
        CombatUtil::CreateNpcById(npcId, MyFactor(position.x, 1000), MyFactor(position.z, 1000), direction,
                                  -1, MyAction<int32_t>::Of<&Obj_ResourceBuilding::OnNpcReleased>(this));
    if (objId == -1) {
        LogUtil::ErrorLog("res area base attr id {0} create npc at {1} npc base attr id {2} faild",
                          m_BaseAttrID, position.ToString(), npcId);
        return;
    }
    // Counts the NPC as part of the living group. One that failed above is not entered, or the
    // group could never become empty.
    m_NpcIdDict.Add(objId, slot);
}

void Obj_ResourceBuilding::OnNpcReleased(int32_t objId) {
    if (!m_NpcIdDict.Remove(objId)) {
        LogUtil::ErrorLog("res area {0} can not find npc by ObjId {1}", m_ObjID, objId);
        return;
    }
    // The next group waits for the last of this one: of three NPCs, the first two releases change
    // nothing more. The time is drawn only then, and Tick takes up the countdown again through the
    // flag.
    if (!m_NpcIdDict.IsEmpty())
        return;
    m_nRefreshNpcCd = DrawTime(m_TabBuilding->RefreshNpcMinTime, m_TabBuilding->RefreshNpcMaxTime);
    m_bStartRefreshNpcCd = true;
}

} // namespace client
