/*
 * Creates a player's tribe on the first activation and revives it on later ones if the books allow
 * it. In between, the tick writes the player's death and remaining wait into the books, and a
 * revival clears both. OnEventReActivate is a second way back, at a place the caller gives. The
 * roster entry at m_nChooseIndex supplies the tribe's data, m_lGuid finds the player in the books,
 * and m_nObjId finds the tribe in the world.
 */
#include "battle/flow/events/refresh_tribe_event.h"

#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/settings/global_config.h"

namespace client {

void RefreshTribeEvent::Init(const CombatEventInitData& initData) {
    CombatEvent::Init(initData);
    m_nChooseIndex = initData.ChooseIndex;
    m_nBornImpactId = initData.BornImpactId;
}

void RefreshTribeEvent::ReadState(StateReader& reader) const {
    CombatEvent::ReadState(reader);
    reader.Read<RefreshTribeState>(*this);
}

const TribeChooseData& RefreshTribeEvent::TChooseData() const {
    const auto& players = CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList();
    // The index is used as it is, and its default of -1 would turn into the largest size_t. Init
    // must have set a valid one before this is called.
    return players[static_cast<size_t>(m_nChooseIndex)];
}

// Tells how long the player has to wait.
void RefreshTribeEvent::OnEventTick(uint32_t uDeltaTimeMS) {
    // Takes m_bHasActivate as it stood before the base tick. If that tick sets it, the check for a
    // missing tribe waits for a later tick with time in it.
    const bool isTeamMade = m_bHasActivate && uDeltaTimeMS > 0; // its members come in the same second
    CombatEvent::OnEventTick(uDeltaTimeMS);
    // Who could not be made is out, or all others would wait for his end.
    if (PlayerCombatData* missing =
            isTeamMade && m_nObjId == -1 ? CombatManager::Books().GetTribeCombatData(m_lGuid) : nullptr;
        missing && !missing->IsEliminated())
        missing->SetIsEliminated(true);
    // An id of -1 means that no tribe was made, so there is no death to report.
    if (IsWaitingForCombat() || !m_bIsStartCD || m_nObjId == -1)
        return;
    CombatManager::Books().TryUpdateDeathStatus(m_lGuid, true);
    CombatManager::Books().TryUpdateReviveTime(m_lGuid, m_nCurCD);
}

void RefreshTribeEvent::OnEventActivate() {
    // This needs the flag from before the present activation, which is why the base call comes
    // last here.
    if (!m_bHasActivate) {
        CreateTribe();
    } else if (CombatManager::Books().CheckCanRevive(m_lGuid)) {
        const MyInt3 position = CombatUtil::GetRandomRevivePos();
        ReviveTribe(MyFactor(position.x, 1000), MyFactor(position.z, 1000), false,
                    TChooseData().BornMaxMerCount);
    }
    CombatEvent::OnEventActivate();
}

void RefreshTribeEvent::OnEventReActivate(MyFactor posX, MyFactor posZ, bool isResetMerMaxCount) {
    if (!CombatManager::Books().CheckCanRevive(m_lGuid))
        return;
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(m_nObjId);
    // The tribe's present red and yellow counts become its new maximum: 3 and 4 give 7. Without a
    // tribe it is 0.
    ReviveTribe(posX, posZ, isResetMerMaxCount, tribe ? tribe->RedCount() + tribe->YellowCount() : 0);
}

void RefreshTribeEvent::CreateTribe() {
    const TribeChooseData& data = TChooseData();
    m_nObjId = CombatUtil::CreatePlayer(data, m_lGuid, CopySceneEventId(), m_nBornImpactId, m_nObjId);
    // Comes before the early return below, so that the tick can find the player's entry and
    // eliminate him when no tribe was made.
    CombatManager::Books().TryAddTribeCombatData(m_lGuid, m_nObjId, data, false);
    Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(m_nObjId);
    if (!tribe)
        return;
    tribe->SetMagnetRange(CombatUtil::GetCurBattleType() == BattleType::GUIDE
                              ? GlobalConfig::GuideMagnetRange()
                              : GlobalConfig::MagnetRange());
    tribe->UpdateTribeAttr(false, false, data.BornMaxMerCount, data.BornCurMerCount, false);
    tribe->ChangeSceneItemResNum(CombatManager::Instance().DefaultSceneItems(), ChangeSceneItemSource::Init);
    GiveOwnImpact(*tribe);
    // The exchange clears the flag as it reads it, so a later call can't give the impact again,
    // even if there was none to give this time.
    if (std::exchange(m_bIsCreateOnCombatStart, false) &&
        CombatManager::Instance().EnterCombatImpactId() != -1)
        tribe->ReceiveOwnImpact(CombatManager::Instance().EnterCombatImpactId());
}

void RefreshTribeEvent::GiveOwnImpact(Obj_Tribe& tribe) const {
    const int32_t impactId = TChooseData().BornImpactId;
    // An id of 0 or less means no impact. A tribe that still has it from before doesn't get it
    // twice.
    if (impactId > 0 && !tribe.ObjImpactLogic()->HasImpact(impactId, false))
        tribe.ReceiveImpact(ImpactInfo::Create(impactId, nullptr, -1, -1, 0, true), true);
}

void RefreshTribeEvent::ReviveTribe(MyFactor posX, MyFactor posZ, bool isReset, int32_t maxMerCount) {
    CombatUtil::RevivePlayer(TChooseData(), m_lGuid, m_nObjId, CopySceneEventId(), m_nBornImpactId, posX,
                             posZ);
    // The books are put right before the tribe is looked up, so they show the player alive even if
    // no object is found.
    CombatManager::Books().TryUpdateDeathStatus(m_lGuid, false);
    CombatManager::Books().TryUpdateReviveTime(m_lGuid, 0);
    if (PlayerCombatData* data = CombatManager::Books().GetTribeCombatData(m_lGuid); data && data->IsGhost())
        data->SetIsGhost(false);
    Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(m_nObjId);
    if (!tribe)
        return;
    GiveOwnImpact(*tribe);
    // A revived tribe starts with a current count of 1, whereas CreateTribe takes that number from
    // the roster.
    tribe->UpdateTribeAttr(isReset, true, maxMerCount, 1, false);
    tribe->SetIsReviveOver(true);
}

} // namespace client
