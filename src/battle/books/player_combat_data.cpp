/*
 * Keeps one tribe's entry in the battle's books and passes on the changes others depend on. New
 * coin numbers go to the team's total and then to the rankings; elimination and ghost changes go
 * to the team's state, except in melee combat. The tribe object is looked up by ObjId at each use
 * and may be absent, in which case the books are still updated.
 */
#include "battle/books/player_combat_data.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "core/log_util.h"

namespace client {

// Covers the counts and the standing; the identity from the roster is not part of it.
void PlayerCombatData::ReadState(StateReader& reader) const {
    reader.Read<PlayerCounts>(*this);
    reader.Read<PlayerStanding>(*this);
}

Obj_Tribe* PlayerCombatData::FindTribe() const {
    return ObjManager::Instance().Find<Obj_Tribe>(ObjId);
}

TalentLogic* PlayerCombatData::FindTalents() const {
    const Obj_Tribe* tribe = FindTribe();
    return tribe ? tribe->ObjTalentLogic() : nullptr;
}

void PlayerCombatData::SetCoinNum(int32_t count) {
    // The new number less the old: going from 30 to 50 gives 20, going back gives -20.
    const int32_t change = count - std::exchange(m_nCoinNum, count);
    if (change == 0)
        return;
    CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    if (TeamCombatData* team = books.GetTeamCombatData(TeamType))
        team->SetTotalCoin(team->TotalCoin() + change);
    if (CombatUtil::GetCoinCombatLogic() && !CombatUtil::IsCurrentModePK())
        books.OrderTeamRank();
    books.OrderPlayerRank();
}

float PlayerCombatData::CoinPercent() const {
    const int32_t needed = CombatUtil::GetCurBattleWinCoinCount();
    if (needed == 0)
        return 0.0f;
    // Capped at 1: with 200 needed, 50 coins give 0.25 and 300 give 1.
    return m_nCoinNum < needed ? static_cast<float>(m_nCoinNum) / static_cast<float>(needed) : 1.0f;
}

void PlayerCombatData::SetIsEliminated(bool isEliminated) {
    m_bIsEliminated = isEliminated;
    if (Obj_Tribe* tribe = FindTribe())
        tribe->SetIsEliminated(isEliminated);
    // Taking the elimination back leaves the recorded time and the team's state as they are.
    if (!isEliminated)
        return;
    CombatManager& combat = CombatManager::Instance();
    m_uEliminatedTime = combat.GetOpenAccmulatorTickTime();
    if (!combat.IsMeleeCombat())
        combat.PlayerCombatDataContainer().UpdateTeamEliminateState(TeamType);
}

void PlayerCombatData::SetIsGhost(bool isGhost) {
    CombatManager& combat = CombatManager::Instance();
    m_bIsGhost = isGhost;
    // Once set, this stays set when the tribe stops being a ghost.
    m_bWasGhost |= isGhost;
    if (isGhost)
        m_uBecameGhostTime = combat.GetOpenAccmulatorTickTime();
    if (!combat.IsMeleeCombat())
        combat.PlayerCombatDataContainer().UpdateTeamGhostState(TeamType);
}

int32_t PlayerCombatData::GetSceneItemNumById(int32_t nItemId) const {
    const int32_t* count = SceneItems.Find(nItemId);
    return count ? *count : 0;
}

// A number below 1 is an error of the caller, but counts all the same.
void PlayerCombatData::AddSceneItemNum(int32_t nItemId, int32_t nNum) {
    if (nNum < 1)
        LogUtil::ErrorLog("player {0} add scene item {1} num {2} error", ObjId, nItemId, nNum);
    SceneItems[nItemId] += nNum;
    GotResDataDict[nItemId] += nNum;
}

bool PlayerCombatData::SubSceneItemNum(int32_t nItemId, int32_t nNum) {
    if (nNum < 0 || nNum > GetSceneItemNumById(nItemId))
        return false;
    // Null is possible only for a number of 0 of an item never held, since anything more was
    // turned away above.
    int32_t* count = SceneItems.Find(nItemId);
    if (!count) {
        LogUtil::ErrorLog("player {0} sub scene item {1} num {2} error has no item count {3}", ObjId, nItemId,
                          nNum, 0);
        return false;
    }
    *count -= nNum;
    return true;
}

} // namespace client
