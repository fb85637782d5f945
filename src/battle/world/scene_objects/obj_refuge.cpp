/*
 * Runs a separate clock for each dead tribe it has taken in. TryReviveTribe admits a tribe and
 * counts the attempt; LateTick then advances the clocks in m_TribeReviveTime, moves the tribe here
 * at one point and revives it at a later one. The remaining methods mostly read the clocks and
 * counts for display. Enough time in the poison releases the refuge, and the tribes still on a
 * clock are then reported dead.
 */
#include "battle/world/scene_objects/obj_refuge.h"

#include "battle/battle_host.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/tables/tab_obj_refuge_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

bool Obj_Refuge::Init(const Obj_Init_Data& initData) {
    Obj::Init(initData);
    m_Row = TableManager::GetObjRefugeBaseAttrByID(m_BaseAttrID, 0);
    return true;
}

void Obj_Refuge::OnRelease() {
    m_bIsReleased = true; // whoever dies of it must not come back here
    m_TribeReviveCount.Clear();
    // Any other release leaves the waiting tribes alone; only the poison ends them. Those that
    // can't be found any more get no event.
    if (m_bPoisonRelease)
        for (const auto& [tribeObjId, time] : m_TribeReviveTime)
            if (ObjManager::Instance().Find<Obj_Tribe>(tribeObjId))
                CCEventDefine::CombatTribeDie.Dispatch(tribeObjId, true);
    Pooled::OnRelease();
}

void Obj_Refuge::ReadState(StateReader& reader) const {
    Obj::ReadState(reader);
    reader.Read<RefugeState>(*this);
}

void Obj_Refuge::Tick(uint32_t uDeltaTimeMS) {
    Obj::Tick(uDeltaTimeMS);
    TickSafeArea(uDeltaTimeMS);
}

void Obj_Refuge::OnStayInPoisonArea(uint32_t uDeltaTimeMS) {
    // The time adds up over the calls: with a limit of 3000 and ticks of 50 ms the sixtieth call
    // releases the refuge. Without a row the limit is 0, so the first call does.
    m_nStayInPoisonTime += static_cast<int32_t>(uDeltaTimeMS);
    if (m_nStayInPoisonTime < (m_Row ? m_Row->PoisonLiveTime : 0))
        return;
    // Must be set before Release, since OnRelease decides by it.
    m_bPoisonRelease = true;
    Release();
}

void Obj_Refuge::LateTick(uint32_t uDeltaTimeMS) {
    m_ReadyToRemove.clear();
    for (auto& [tribeObjId, time] : m_TribeReviveTime) {
        // The value is the time that has passed since TryReviveTribe entered 0, not a point in
        // battle time.
        time += uDeltaTimeMS;
        Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(tribeObjId);
        const auto moved = std::find(m_MovedPlayerList.begin(), m_MovedPlayerList.end(), tribeObjId);
        // With a MovePlayerTime of 2000 and a ReviveTime of 5000, the tribe is moved once from
        // 2000 on and revived from 5000 on. A move time that isn't below the revive time has no
        // effect. A tribe that can't be found when its time is up keeps its entry until it can.
        if (time < static_cast<uint64_t>(m_Row->ReviveTime)) {
            if (time >= static_cast<uint64_t>(m_Row->MovePlayerTime) && moved == m_MovedPlayerList.end()) {
                m_MovedPlayerList.push_back(tribeObjId);
                if (tribe)
                    tribe->MoveToRefuge(m_Position);
            }
        } else if (tribe) {
            // Forgotten, so that a later revival here moves the tribe again.
            if (moved != m_MovedPlayerList.end())
                m_MovedPlayerList.erase(moved);
            // Removed after the loop, so that the map doesn't change while it is walked.
            m_ReadyToRemove.push_back(tribeObjId);
            Revive(*tribe);
        }
    }
    for (int32_t tribeObjId : m_ReadyToRemove)
        m_TribeReviveTime.Remove(tribeObjId);
}

void Obj_Refuge::Revive(Obj_Tribe& tribe) {
    if (m_Row->ReviveEffectId != -1)
        PlayEffect(m_Row->ReviveEffectId);
    // Position in world units, from thousandths. Unlike a grave, the refuge also sets IsCleanItems
    // and IsResetMerMaxCount.
    CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = tribe.ObjID(),
                                                  .X = MyFactor(m_Position.x, 1000),
                                                  .Z = MyFactor(m_Position.z, 1000),
                                                  .IsCleanItems = true,
                                                  .IsResetMerMaxCount = true});
    CheckCloseBattleResultTip(tribe);
}

// The tip stays until the player, or whom he watches after his end, fights again.
void Obj_Refuge::CheckCloseBattleResultTip(const Obj_Tribe& tribe) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // Holds for an eliminated player whose view rests on this very tribe of his team. Where each
    // fights against all it is never so.
    const bool isWatched = player && !CombatUtil::IsCurrentModePK() && player->IsEliminated() &&
                           player->GetTeamType() == tribe.GetTeamType() &&
                           BattleHost::Instance().FocusPlayerGuid() == tribe.Guid();
    if (player == &tribe || isWatched)
        CCEventDefine::CloseBattleResultTip.Dispatch();
}

// Counts from the beginning, so a revival that the poison cuts short is used up, too.
bool Obj_Refuge::TryReviveTribe(const Obj_Tribe* tribe) {
    if (!tribe)
        return false;
    if (!CanReviveTribe(tribe)) {
        LogUtil::ErrorLog("Refuge {0} can not revive tribe {1}", m_ObjID, tribe->ObjID());
        return false;
    }
    // Add refuses a tribe that is on a clock already, so a second call neither restarts its time
    // nor uses up another revival.
    if (!m_TribeReviveTime.Add(tribe->ObjID(), 0)) {
        LogUtil::ErrorLog("Refuge {0} is already reviving tribe {1}", m_ObjID, tribe->ObjID());
        return false;
    }
    ++m_TribeReviveCount[tribe->ObjID()];
    return true;
}

int32_t Obj_Refuge::GetAlreadyReviveCount(const Obj_Tribe* tribe) const {
    const int32_t* count = tribe ? m_TribeReviveCount.Find(tribe->ObjID()) : nullptr;
    return count ? *count : 0;
}

int32_t Obj_Refuge::GetCanReviveCount(const Obj_Tribe* tribe) const {
    // With a maximum of 3 and one begun, 2 are left. A null tribe has 0, so CanReviveTribe refuses
    // it as well.
    return tribe ? MaxReviveCount() - GetAlreadyReviveCount(tribe) : 0;
}

int32_t Obj_Refuge::MaxReviveCount() const {
    // The 0 without a row keeps TryReviveTribe from admitting anyone. m_TribeReviveTime then stays
    // empty, which is why LateTick, Revive and GetProgress may read m_Row unchecked.
    return m_Row ? m_Row->MaxReviveCount : 0;
}

float Obj_Refuge::GetProgress(const Obj_Tribe* tribe) const {
    const uint64_t* time = tribe ? m_TribeReviveTime.Find(tribe->ObjID()) : nullptr;
    // 1500 of a ReviveTime of 6000 gives 0.25; a tribe that isn't being revived has 0.
    return time ? MyFactor(static_cast<int64_t>(*time), m_Row->ReviveTime).single() : 0;
}

int32_t Obj_Refuge::GetLabelTextId(const Obj_Tribe* tribe, std::string_view& color) const {
    if (!tribe || !m_Row)
        return -1;
    // Must be asked first: a tribe in its last revival has used up its count already and would
    // otherwise get the text for being over the maximum. When -1 is returned above, color is left
    // as it was.
    if (m_TribeReviveTime.Contains(tribe->ObjID())) {
        color = m_Row->RevivingColor;
        return m_Row->RevivingTextId;
    }
    if (CanReviveTribe(tribe)) {
        color = m_Row->NormalTextColor;
        return m_Row->NormalTextId;
    }
    color = m_Row->OverMaxCountColor;
    return m_Row->OverMaxCountTipId;
}

float Obj_Refuge::ProgressHeight() const {
    return m_Row ? m_Row->ProgressHeight : 0;
}

std::string_view Obj_Refuge::Icon() const {
    // The view points into the row and copies nothing.
    return m_Row ? std::string_view(m_Row->Icon) : std::string_view();
}

MyFactor Obj_Refuge::TipRange() const {
    return m_Row ? MyFactor(m_Row->TipRange) : MyFactor::zero;
}

int32_t Obj_Refuge::TipTextId() const {
    return m_Row ? m_Row->TipId : -1;
}

} // namespace client
