// Who is ahead, and who is out.
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "core/log_util.h"

namespace client {

namespace {

// The part of the order that players and teams share: who is still in it, then who stayed longer. None when
// it doesn't decide. Of those who fall within a second the order stays as it was: who falls later was ahead
// of who had fallen.
template <typename Record>
std::optional<bool> IsAheadByFate(const Record& a, const Record& b) {
    // Elimination comes before all else: even a ghost who is still in is ahead of someone
    // eliminated.
    if (a.IsEliminated() != b.IsEliminated())
        return !a.IsEliminated();
    // Someone out at 90000 is ahead of someone out at 60000. Equal times give false both ways and
    // not an empty result, so the caller's tie-breaker isn't asked and the stable sort keeps their
    // order.
    if (a.IsEliminated())
        return a.EliminatedTime() > b.EliminatedTime();
    if (a.IsGhost() != b.IsGhost())
        return !a.IsGhost();
    // Ghosts of the same moment fall through to the empty result, so here, unlike among the
    // eliminated, the caller's tie-breaker does decide.
    if (a.IsGhost() && a.BecameGhostTime() != b.BecameGhostTime())
        return a.BecameGhostTime() > b.BecameGhostTime();
    return std::nullopt;
}

// Where fate leaves it open, the greater TeamType value goes first, so the order of teams still
// standing doesn't depend on how they were listed.
bool IsTeamAhead(const TeamCombatData* a, const TeamCombatData* b) {
    return IsAheadByFate(*a, *b).value_or(a->TeamType > b->TeamType);
}

// Coins decide only between two teams that are both in or both out. Otherwise, or with equal
// coins, fate does. Among teams already out the richer is thus ahead, even if it fell earlier.
bool IsTeamRicher(const TeamCombatData* a, const TeamCombatData* b) {
    const bool isByCoins = a->IsEliminated() == b->IsEliminated() && a->TotalCoin() != b->TotalCoin();
    return isByCoins ? a->TotalCoin() > b->TotalCoin() : IsTeamAhead(a, b);
}

// Equal coins leave the order as it was.
bool IsRicher(const PlayerCombatData* a, const PlayerCombatData* b) {
    return a->IsEliminated() != b->IsEliminated() ? !a->IsEliminated() : a->CoinNum() > b->CoinNum();
}

// Nobody leads a battle for coins lying dead.
template <typename Ranking, typename Stands>
void LetStandingLead(Ranking& ranking, const Stands& stands) {
    // Only the first who stands moves, and the rest keep their order behind him: with A and B
    // dead, A, B, C, D becomes C, A, B, D. If nobody stands, nothing changes.
    const auto leader = std::ranges::find_if(ranking, stands);
    if (leader != ranking.end())
        std::rotate(ranking.begin(), leader, leader + 1);
}

uint32_t Now() {
    return CombatManager::Instance().GetOpenAccmulatorTickTime();
}

// A tribe whose object can't be found doesn't pass for a human, so it doesn't hold up the checks
// for real players below.
bool IsHuman(int32_t objId) {
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(objId);
    return tribe && !tribe->IsAI();
}

} // namespace

// Must compare before storing. Only a rise over the last value is stamped, not a new record: going
// 10, 8, 9 stamps the 9 but not the 8.
void TeamCombatData::SetTotalCoin(MyFactor coins) {
    if (coins > m_nTotalCoin)
        m_nLastAddCoinTick = Now();
    m_nTotalCoin = coins;
}

float TeamCombatData::CoinPercent() const {
    const int32_t needed = CombatUtil::GetCurBattleWinCoinCount();
    // A battle that needs no coins has no progress to show, and this also keeps zero out of the
    // denominator.
    if (needed == 0)
        return 0.0f;
    // Multiplying the denominator divides exactly, and only the result becomes a float: 3/2 coins
    // of 30 needed is 3/60, or 0.05. From the needed number on it stays at 1.
    return m_nTotalCoin >= needed ? 1.0f : MyFactor(m_nTotalCoin.nom, m_nTotalCoin.den * needed).single();
}

// Each call with true takes the time anew, not just the first. A call with false leaves the old
// time in place.
void TeamCombatData::SetIsEliminated(bool isEliminated) {
    m_bIsEliminated = isEliminated;
    if (isEliminated)
        m_uEliminatedTime = Now();
}

// The time left over after a call with false does no harm to the ranking, which compares these
// times only between ghosts.
void TeamCombatData::SetIsGhost(bool isGhost) {
    m_bIsGhost = isGhost;
    if (isGhost)
        m_uBecameGhostTime = Now();
}

// Fate first, then in PK mode the place of the team, then the greater guid. The team's place is
// read from the team ranking, which must be in order before players are sorted by this.
bool CombatDataContainer::IsAheadByRules(const PlayerCombatData& a, const PlayerCombatData& b) const {
    if (const auto byFate = IsAheadByFate(a, b))
        return *byFate;
    if (CombatUtil::IsCurrentModePK()) {
        const int32_t teamA = GetTeamIndex(a.TeamType), teamB = GetTeamIndex(b.TeamType);
        if (teamA != teamB)
            return teamA < teamB;
    }
    return a.Guid > b.Guid;
}

void CombatDataContainer::OrderPlayerRank() {
    auto& players = m_playerCombatDataList;
    if (CombatUtil::GetCoinCombatLogic()) {
        // The sort has to be stable, since IsRicher leaves players with equal coins undecided.
        std::stable_sort(players.begin(), players.end(), &IsRicher);
        LetStandingLead(players, [](const auto* player) { return !player->IsDeath; });
    } else {
        std::stable_sort(players.begin(), players.end(),
                         [this](const auto* a, const auto* b) { return IsAheadByRules(*a, *b); });
    }
    // Numbered last, so that a leader moved to the front also gets rank 1. This is the player's
    // own place in the list, while GetPlayerRank gives the team's place outside PK mode.
    for (size_t i = 0; i < players.size(); ++i)
        players[i]->SetRank(static_cast<int32_t>(i) + 1);
}

void CombatDataContainer::OrderTeamRank() {
    const bool isForCoins = CombatUtil::GetCoinCombatLogic() != nullptr;
    std::stable_sort(m_TeamCombatDataList.begin(), m_TeamCombatDataList.end(),
                     isForCoins ? &IsTeamRicher : &IsTeamAhead);
    // A team counts as standing as long as one of its members isn't dead.
    if (isForCoins)
        LetStandingLead(m_TeamCombatDataList, [this](const TeamCombatData* team) {
            return std::ranges::any_of(m_playerCombatDataList, [team](const auto* player) {
                return player->TeamType == team->TeamType && !player->IsDeath;
            });
        });
}

// Teams go first, because in PK mode the order of players looks up where their teams stand.
void CombatDataContainer::OrderTeamPlayerRank() {
    OrderTeamRank();
    OrderPlayerRank();
}

// Counts from 0. An unknown team also gives 0, which can't be told from the team in the lead.
int32_t CombatDataContainer::GetTeamIndex(TeamType teamType) const {
    const auto team = std::ranges::find(m_TeamCombatDataList, teamType, &TeamCombatData::TeamType);
    return team == m_TeamCombatDataList.end() ? 0 : static_cast<int32_t>(team - m_TeamCombatDataList.begin());
}

int32_t CombatDataContainer::GetPlayerRank(uint64_t nGuid) const {
    const auto& players = m_playerCombatDataList;
    const auto at = std::find_if(players.begin(), players.end(),
                                 [nGuid](const auto* each) { return each->Guid == nGuid; });
    if (at == players.end()) {
        LogUtil::ErrorLog("can not find player rank with guid {0}", nGuid);
        return -1;
    }
    // In PK mode the third in the list gets 3. Otherwise a player whose team is second gets 2,
    // wherever he stands himself.
    return (CombatUtil::IsCurrentModePK() ? static_cast<int32_t>(at - players.begin())
                                          : GetTeamIndex((*at)->TeamType)) +
           1;
}

// While his team is still in, he can at worst come last of the teams that are left: with four of
// them, his own included, that is 4. Once the team is out, or in PK mode, his present rank is
// taken.
int32_t CombatDataContainer::GetSureRank(const PlayerCombatData& player) const {
    return CombatUtil::IsCurrentModePK() || CheckTeamEliminated(player.TeamType) ? GetPlayerRank(player.Guid)
                                                                                 : GetUneliminatedTeamCount();
}

std::vector<PlayerCombatData*> CombatDataContainer::GetCoinCombatRankUnelimatedList() const {
    std::vector<PlayerCombatData*> list;
    for (PlayerCombatData* player : m_playerCombatDataList)
        if (!player->IsEliminated())
            list.push_back(player);
    return list;
}

int32_t CombatDataContainer::GetHighestCoinPlayerObjID() const {
    return m_playerCombatDataList.empty() ? -1 : m_playerCombatDataList.front()->ObjId;
}

// Takes the front of the ranking, so it is as fresh as the last ordering. In a battle for coins
// this is the leader's number: if a dead player has 50 and the best one standing 40, it gives 40.
int32_t CombatDataContainer::GetHighestCoinCount() const {
    return m_playerCombatDataList.empty() ? 0 : m_playerCombatDataList.front()->CoinNum();
}

int32_t CombatDataContainer::GetHighestTeamCoinCount() const {
    return m_TeamCombatDataList.empty() ? 0 : m_TeamCombatDataList.front()->TotalCoinNum();
}

int32_t CombatDataContainer::GetTeamCoinNum(TeamType teamType) const {
    const TeamCombatData* team = GetTeamCombatData(teamType);
    return team ? team->TotalCoinNum() : 0;
}

// Goes through all tribes and not just the new leader, so that the former one loses his mark. An
// id that no tribe has clears it everywhere.
void CombatDataContainer::UpdateTopPlayer(int32_t nObjId) {
    for (const auto& [objId, obj] : *ObjManager::Instance().GetObjDicByType(ObjType::OBJ_TRIBE))
        if (obj->IsValid())
            static_cast<Obj_Tribe*>(obj)->SetIsTopPlayer(objId == nObjId);
}

// Judges by the live tribes and not by the records, and changes nothing.
bool CombatDataContainer::CalculateIsTeamEliminated(TeamType teamType) {
    const ObjDic* tribes = ObjManager::Instance().GetObjDicByType(ObjType::OBJ_TRIBE);
    if (CombatUtil::IsCurrentModePK() || !tribes)
        return true;
    for (const auto& [objId, obj] : *tribes) {
        const auto& tribe = *static_cast<const Obj_Tribe*>(obj);
        // One such member keeps the team in. Someone who is down still counts if he has a refuge
        // close by: with one member eliminated and the other down, the refuge alone decides.
        if (tribe.IsValid() && tribe.GetTeamType() == teamType && !tribe.IsEliminated() &&
            (!tribe.IsDown() || ObjHelper::GetCloseRefuge(&tribe)))
            return false;
    }
    return true;
}

// Only ever puts a team out, and nothing here brings it back in. In the guide battle teams are
// never put out this way.
void CombatDataContainer::UpdateTeamEliminateState(TeamType teamType) {
    if (CombatUtil::GetCurChooseBattle() == BattleType::GUIDE || !CalculateIsTeamEliminated(teamType))
        return;
    if (TeamCombatData* team = GetTeamCombatData(teamType))
        team->SetIsEliminated(true);
}

// Reads the ghost state from the records, so the players' own must be updated first. A team
// without any members also passes as all ghosts.
bool CombatDataContainer::IsTeamAllGhost(TeamType teamType) const {
    return CombatUtil::IsCurrentModePK() ||
           std::all_of(
               m_playerCombatDataList.begin(), m_playerCombatDataList.end(),
               [teamType](const auto* each) { return each->TeamType != teamType || each->IsGhost(); });
}

// Unlike elimination this is written both ways, so a team stops being a ghost as soon as one
// member does.
void CombatDataContainer::UpdateTeamGhostState(TeamType teamType) {
    TeamCombatData* team = GetTeamCombatData(teamType);
    if (team && CombatUtil::GetCurChooseBattle() != BattleType::GUIDE)
        team->SetIsGhost(IsTeamAllGhost(teamType));
}

bool CombatDataContainer::CheckTeamEliminated(TeamType teamType) const {
    const TeamCombatData* team = GetTeamCombatData(teamType);
    return team && team->IsEliminated();
}

// Whoever has no record isn't held back from reviving.
bool CombatDataContainer::CheckCanRevive(uint64_t nGuid) const {
    const PlayerCombatData* player = GetTribeCombatData(nGuid);
    return !player || !player->IsEliminated();
}

int32_t CombatDataContainer::GetUneliminatedPlayerCount() const {
    return static_cast<int32_t>(std::count_if(m_playerCombatDataList.begin(), m_playerCombatDataList.end(),
                                              [](const auto* each) { return !each->IsEliminated(); }));
}

int32_t CombatDataContainer::GetUneliminatedTeamCount() const {
    return static_cast<int32_t>(std::count_if(m_TeamCombatDataList.begin(), m_TeamCombatDataList.end(),
                                              [](const auto* each) { return !each->IsEliminated(); }));
}

std::vector<int32_t> CombatDataContainer::GetTeamUneliminatedPlayerObjIdList(TeamType teamType) const {
    std::vector<int32_t> list;
    for (const PlayerCombatData* player : m_playerCombatDataList)
        if (player->TeamType == teamType && !player->IsEliminated())
            list.push_back(player->ObjId);
    return list;
}

// Walks the ranking from its end, so this is the lowest placed player who is still in. With
// everyone out it logs an error and gives -1.
int32_t CombatDataContainer::GetLastPlayerObjId() const {
    for (auto player = m_playerCombatDataList.rbegin(); player != m_playerCombatDataList.rend(); ++player)
        if (!(*player)->IsEliminated())
            return (*player)->ObjId;
    LogUtil::ErrorLog("can not find any uneliminated player");
    return -1;
}

TeamType CombatDataContainer::GetLastTeamType() const {
    for (auto team = m_TeamCombatDataList.rbegin(); team != m_TeamCombatDataList.rend(); ++team)
        if (!(*team)->IsEliminated())
            return (*team)->TeamType;
    LogUtil::ErrorLog("can not find any uneliminated team");
    return TeamType::INVALID;
}

// The record tells whether he is out, the live object whether he is human. AI players are passed
// over, so a battle with only them left gives true.
bool CombatDataContainer::IsAllRealPlayerEliminated() const {
    return std::none_of(m_playerCombatDataList.begin(), m_playerCombatDataList.end(),
                        [](const auto* each) { return !each->IsEliminated() && IsHuman(each->ObjId); });
}

// A human who is out himself still counts as in the battle while his team is, for instance when an
// AI teammate fights on.
bool CombatDataContainer::IsAllRealPlayerTeamEliminated() const {
    return std::none_of(
        m_playerCombatDataList.begin(), m_playerCombatDataList.end(),
        [this](const auto* each) { return !CheckTeamEliminated(each->TeamType) && IsHuman(each->ObjId); });
}

bool CombatDataContainer::IsAllRealPlayerEliminatedInOnlineCombat() const {
    return CombatUtil::IsCurrentModePK() ? IsAllRealPlayerEliminated() : IsAllRealPlayerTeamEliminated();
}

} // namespace client
