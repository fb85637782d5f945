/*
 * Lets the richest player win, or the richest team outside a melee, once the coins have been held
 * long enough. The constructor reads goal and waiting time from the scene's coin row. Each open
 * tick runs the base clock first and then, by IsBeingWon, lets m_nWinTickTime grow or drops it to
 * 0. ShowLastSeconds is reached from both countdowns and compares them. A death is booked and
 * given a delay, but puts nobody out.
 */
#include "battle/flow/modes/combat_logic_coin.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_type_coin.h"
#include "config/tables/table_manager.h"
#include "config/tables/utils_tables.h"
#include "event/event_define.h"
#include "event/show_actions.h"

#include <algorithm>

namespace client {

namespace {

constexpr int32_t REVIVE_TIME = 10000;
constexpr int32_t REVIVE_TIME_PER_DEATH = 2000;

// Whom it is worth to hunt, as long as he can be.
void MarkRichest(const CombatDataContainer& books) {
    const auto* richest = ObjManager::Instance().Find<Obj_Tribe>(books.GetHighestCoinPlayerObjID());
    // Without coins in play, or with the leader dead or not found, -1 goes out in place of an id.
    const bool isMarked = books.GetHighestCoinCount() > 0 && richest && !richest->IsDie();
    CombatDataContainer::UpdateTopPlayer(isMarked ? richest->ObjID() : -1);
}

void TellCoinBar(std::string_view eventName) {
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(eventName);
}

} // namespace

CombatLogic_Coin::CombatLogic_Coin() : CombatLogic_Base(BattleType::COIN) {
    const Tab_CopySceneTypeCoin* row =
        m_TabCopyScene ? TableManager::GetCopySceneTypeCoinByID(m_TabCopyScene->CopySceneTypeCoinId, 0)
                       : nullptr;
    // The goal then stays at -1, IsBeingWon is false throughout, and only the battle's clock can
    // end it.
    if (!row)
        return;
    const bool isForNewcomers =
        Utils::GetRankByScore(CombatManager::Instance().HighestScore()) <= GlobalConfig::NewcomerMaxRank();
    const int32_t percent = isForNewcomers ? GlobalConfig::NewcomerCoinPercent() : 100;
    // Multiplied before the division, as 50 / 100 would be 0 in whole numbers. A goal of 25 at 50
    // percent gives 1250 / 100, cut down to 12.
    m_nCombatEndCoinNum = row->WinCoinCount * percent / 100;
    m_nCombatTipCoinNum = row->TipCoinCount * percent / 100;
    m_nWinWaitTime = row->CoinWaitTime;
}

void CombatLogic_Coin::ReadState(StateReader& reader) const {
    CombatLogic_Base::ReadState(reader);
    reader.Read<CoinState>(*this);
}

void CombatLogic_Coin::OnCombatStart() {
    CombatLogic_Base::OnCombatStart();
    TellCoinBar(CLEventDefine::UI_CoinScoreBarLogic_InitRank);
}

void CombatLogic_Coin::OnCombatEndCDTimeUpdate() {
    TellCoinBar(CLEventDefine::UI_CoinScoreBarLogic_UpdateBattleInfo);
}

bool CombatLogic_Coin::IsBeingWon() const {
    const CombatDataContainer& books = CombatManager::Books();
    const int32_t held = CombatManager::Instance().IsMeleeCombat() ? books.GetHighestCoinCount()
                                                                   : books.GetHighestTeamCoinCount();
    // The goal must be above 0, or a goal of -1 would be met by nobody's 0 coins. An empty player
    // list counts as all dead, so nothing is being won then either.
    return m_nCombatEndCoinNum > 0 && held >= m_nCombatEndCoinNum &&
           !std::ranges::all_of(books.PlayerCombatDataList(), &PlayerCombatData::IsDeath);
}

void CombatLogic_Coin::TickCombatStatusOpen(uint32_t uDeltaTimeMS) {
    CombatDataContainer& books = CombatManager::Books();
    books.OrderTeamPlayerRank(); // whoever fell since leads no more
    CombatLogic_Base::TickCombatStatusOpen(uDeltaTimeMS);
    MarkRichest(books);
    // The base tick may just have ended the battle, and then no second countdown may follow.
    if (m_CurCombatStatus != CombatStatus::STATUS_OPEN || m_nCombatEndCoinNum <= 0)
        return;
    if (!IsBeingWon()) {
        // Any break costs the whole time: the next holder, or the same one again, starts from 0.
        m_nWinTickTime = 0;
        return;
    }
    ShowLastSeconds(m_nWinWaitTime - m_nWinTickTime);
    // Checked before the tick is added: with a wait of 3000 and ticks of 1000, the calls show
    // 3000, 2000, 1000 and 0, and the fourth ends the battle.
    if (m_nWinTickTime >= m_nWinWaitTime)
        OnCambatEnd();
    m_nWinTickTime += static_cast<int32_t>(uDeltaTimeMS);
}

// The clock and the leader's time may both run out: only the nearer end is told.
void CombatLogic_Coin::ShowLastSeconds(int32_t time) {
    // With 4000 on the clock and 6000 still to hold, the call with 6000 is dropped and the one
    // with 4000 passes.
    const bool endsBefore = m_nMaxCombatTime >= 1 && m_nCombatEndCDTime < time;
    const bool isWonBefore = IsBeingWon() && m_nWinWaitTime - m_nWinTickTime < time;
    if (!endsBefore && !isWonBefore)
        CombatLogic_Base::ShowLastSeconds(time);
}

// Everybody still stands, so only the shells tell who has won.
void CombatLogic_Coin::OnStatusEnd() {
    // Scheduled online as well, where the base class does it only for local and offline battles.
    PushCombatEndShowUI();
    const CombatDataContainer& books = CombatManager::Books();
    const PlayerCombatData* own = books.GetMainPlayerData();
    if (own && books.GetPlayerRank(own->Guid) == 1)
        CCEventDefine::ShowBattleResultTip.Dispatch(true, false);
}

void CombatLogic_Coin::OnCombatTribeDie(Obj_Tribe& objTribe, bool) {
    BookKill(objTribe);
    const int32_t dieTimes =
        CombatManager::Instance().PlayerCombatDataContainer().GetTribeDieTimes(objTribe.Guid());
    // The delay grows with the booked deaths: a count of 3 gives 10000 + 2000 * 3 = 16000.
    CCEventDefine::CombatResetRefreshEventDataCD.Dispatch(objTribe.ObjID(),
                                                          REVIVE_TIME + REVIVE_TIME_PER_DEATH * dieTimes);
    ShowBattleKillTip(objTribe, objTribe.IsEliminated(), objTribe.IsGhost());
    if (objTribe.IsMainPlayer())
        CCEventDefine::ShowDeathBar.Dispatch(true);
}

} // namespace client
