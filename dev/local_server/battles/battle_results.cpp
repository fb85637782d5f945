/*
 * Gathers what the game of each human player tells about a battle and works out from it how he
 * came out. Report keeps the first record a witness gives of each user, and Compare notes which
 * witnesses contradict each other. ResultOf and StandingOf read these words later, the player's
 * own before those of others. Guids passed in for a witness have to be those of human users, since
 * the lookups with at() throw for others.
 */
#include "local_server/battles/battle_results.h"

#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"

#include <algorithm>

namespace client {

using CommonMessage::Msg_PlayerCombatData;
using CommonMessage::Msg_User;

void LimitDeeds(Msg_PlayerCombatData& record) {
    using Data = Msg_PlayerCombatData;
    constexpr int32_t MOST = 100000;
    for (int32_t Data::* number : {&Data::DieTimes, &Data::EliminateMerNum, &Data::UsedWeaponCount,
                                   &Data::DodgeCount, &Data::HealSelfCount, &Data::Res, &Data::RecoverRes,
                                   &Data::StandTime, &Data::SacrificeCount, &Data::PickUpResourceBoxCount})
        record.*number = std::clamp(record.*number, 0, MOST);
    record.Rank = std::clamp(record.Rank, 1, 100);
    record.EliminateTribeNum = std::clamp(record.EliminateTribeNum, 0, 100);
    record.BattleTime = std::min(record.BattleTime, 3600000u);
    // Both comparisons are false for NaN, so the negation catches it, where asking for "below 0 or
    // above MOST" would let it through. A distance too large becomes 0 too, not MOST.
    if (!(record.TotalMoveDis >= 0 && record.TotalMoveDis <= MOST)) // it may be no number at all
        record.TotalMoveDis = 0;
}

BattleResults::BattleResults(const std::vector<Msg_User>& users, Rules rules)
    : m_Users(users), m_Rules(rules) {
    for (const Msg_User& user : users)
        if (!user.IsAI)
            m_Witnesses[user.Guid];
}

const Msg_User* BattleResults::Find(uint64_t guid) const {
    const auto user = std::ranges::find(m_Users, guid, &Msg_User::Guid);
    return user == m_Users.end() ? nullptr : &*user;
}

// Who shares it comes out together.
int32_t BattleResults::SideOf(const Msg_User& user) const {
    // Without teams each user is a side of his own.
    return m_Rules.isTeamBattle ? user.TeamType : user.UserId;
}

// Who somebody is, only the server says.
void BattleResults::Report(uint64_t from, const Records& records) {
    std::map<uint64_t, Msg_PlayerCombatData>& told = m_Witnesses.at(from).told;
    for (const Msg_PlayerCombatData& record : records) {
        const Msg_User* user = Find(record.UserGuid);
        if (!user || told.contains(user->Guid)) // who computes the battle anew tells all of it again
            continue;
        // A reference into the map, so the limits and names set below change the stored record,
        // and Compare sees it in that form.
        Msg_PlayerCombatData& kept = told[user->Guid] = record;
        LimitDeeds(kept);
        kept.UserName = user->Nickname;
        kept.TeamType = user->TeamType;
        kept.IconType = user->IconType;
        kept.IconId = user->IconId;
        kept.SocialIconUrl = user->SocialIconUrl;
        kept.IconBgId = user->IconBgId;
        // Only for bots, and only if the tribe told has a row; otherwise the icon of the user
        // stays.
        const auto* tribe = user->IsAI ? TableManager::GetObjTribeBaseAttrByID(record.TribeId, 0) : nullptr;
        if (tribe)
            kept.IconId = tribe->IsMale ? 1 : 2; // clients give bots their tribe's head
        Compare(from, kept);
    }
}

void BattleResults::Compare(uint64_t from, const Msg_PlayerCombatData& record) {
    // The witness meets himself here as well, but his own record equals itself and is skipped. The
    // insert comes last in the condition, so it happens only for a real difference, and it fails
    // for a pair already noted: each pair is logged once, whichever of the two told first.
    for (auto& [guid, other] : m_Witnesses) {
        const auto theirs = other.told.find(record.UserGuid);
        if (theirs == other.told.end() ||
            (theirs->second.Rank == record.Rank && theirs->second.BattleTime == record.BattleTime) ||
            !other.differFrom.insert(from).second)
            continue;
        m_Witnesses.at(from).differFrom.insert(guid);
        m_Different.emplace_back(from, guid);
        LogUtil::WarningLog(
            "The games of {0} and {1} differ: {2} came out at place {3} after {4} ms, or {5} after {6}",
            Find(from)->Nickname, Find(guid)->Nickname, record.UserName, record.Rank, record.BattleTime,
            theirs->second.Rank, theirs->second.BattleTime);
    }
}

void BattleResults::NoteDeeds(uint64_t guid, const Deeds& deeds) {
    // Replaces what was noted before, so the deeds have to be totals and not what was added since.
    m_Witnesses.at(guid).deeds = deeds;
}

// The one that this side has if all others who still stand outlast it. Of a team the last to fall knows it.
int32_t BattleResults::PlaceSeenBy(const Witness& witness, int32_t side) const {
    // Against waves the place follows from those survived: of 10 waves, 7 give place 4, all 10
    // place 1 and none place 11.
    if (m_Rules.waveCount > 0)
        return 1 + m_Rules.waveCount - std::clamp(witness.deeds.waves, 0, m_Rules.waveCount);
    // A user without a record still stands, and a side stands as long as one of its users does. If
    // four sides began and one has fallen, a standing side gets place 3, since it counts itself. A
    // fallen side gets the best rank told of its users, which is that of the last to fall.
    std::set<int32_t> standing;
    int32_t place = INT32_MAX;
    for (const Msg_User& user : m_Users) {
        const auto told = witness.told.find(user.Guid);
        if (told == witness.told.end())
            standing.insert(SideOf(user));
        else if (SideOf(user) == side)
            place = std::min(place, told->second.Rank);
    }
    return standing.contains(side) ? static_cast<int32_t>(standing.size()) : place;
}

// Empty means that there is no result yet: the player's own game has to have told of everyone on
// his side. His own record comes first, and the whole side shares one place.
BattleResults::Records BattleResults::ResultOf(uint64_t guid) const {
    const Witness& own = m_Witnesses.at(guid);
    const int32_t side = SideOf(*Find(guid));
    Records team;
    for (const Msg_User& user : m_Users) {
        if (SideOf(user) != side)
            continue;
        const auto told = own.told.find(user.Guid);
        if (told == own.told.end())
            return {};
        team.insert(user.Guid == guid ? team.begin() : team.end(), told->second);
    }
    for (Msg_PlayerCombatData& record : team)
        record.Rank = PlaceSeenBy(own, side);
    return team;
}

// While he is away his battle goes on, maybe to his team's victory. In a true word his place is never worse
// than when he left, so of all words the best one counts.
BattleResults::Records BattleResults::StandingOf(uint64_t guid, uint32_t time, bool isHere) const {
    // Until the whole side is told of, the answer is a single provisional record for the player.
    // It is his own if his game has told it, or else one put together from the user, the given
    // time and the deeds last noted.
    if (Records result = ResultOf(guid); !result.empty())
        return result;
    const Msg_User& user = *Find(guid);
    const Witness& own = m_Witnesses.at(guid);
    Msg_PlayerCombatData record;
    if (const auto told = own.told.find(guid); told != own.told.end()) {
        record = told->second;
    } else {
        record.UserGuid = guid;
        record.UserName = user.Nickname;
        record.TribeId = user.SkinId;
        record.TeamType = user.TeamType;
        record.BattleTime = time;
        record.EliminateTribeNum = own.deeds.tribes;
        record.EliminateMerNum = own.deeds.warriors;
    }
    record.Rank = PlaceSeenBy(own, SideOf(user));
    if (isHere)
        return {record};
    // His own word is among these, so the place can only get better: 5 by his game and 2 by
    // another's make 2.
    for (const auto& [other, witness] : m_Witnesses)
        record.Rank = std::min(record.Rank, PlaceSeenBy(witness, SideOf(user)));
    return {record};
}

} // namespace client
