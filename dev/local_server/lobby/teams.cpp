/*
 * Keeps the teams of the lobby: who belongs to which, who is ready, and whether the team is
 * waiting for a battle. Players are named by guid, and their sessions are looked up when there is
 * something to send, so a member without a connection stays in his team. Create and Join take a
 * player out of his former team first, which keeps him in one at most. A matchStart other than 0
 * means that the team is matching; StartMatch sets it, and EndMatch or OnBattle clears it. Most
 * changes end in Tell, which sends the whole state to the members, but Create and SetReady leave
 * that to their callers.
 */
#include "local_server/lobby/teams.h"

#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/wardrobe.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;

// A row with 4 players per team gives 4; an unknown id, a local battle or a row with 1 gives 0.
// Callers can refuse all of these with one comparison, as no team has fewer than one member.
size_t Teams::SizeFor(int32_t battleId) {
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(battleId, 0);
    return row && !row->IsLocalBattle && row->PlayerNumPerTeam > 1
               ? static_cast<size_t>(row->PlayerNumPerTeam)
               : 0;
}

// The pointer stays good while other teams come and go, because a list doesn't move its elements.
// It dies with its team, which Leave removes together with the last member.
Team* Teams::Of(uint64_t guid) {
    for (Team& team : m_Teams)
        if (std::ranges::count(team.members, guid, &Team::Member::guid) > 0)
            return &team;
    return nullptr;
}

// Of has already seen the guid among the members, so the search can't run to the end. The pointer
// holds only until the list of members changes.
Team::Member* Teams::Find(uint64_t guid) {
    Team* team = Of(guid);
    return team ? &*std::ranges::find(team->members, guid, &Team::Member::guid) : nullptr;
}

// Who was alone in his team isn't any more, or is again.
void Teams::TellFriends(const Team& team) {
    for (const Team::Member& member : team.members)
        m_Lobby.TellFriends(*m_Lobby.Players().Find(member.guid));
}

// Nobody is told here: the caller either calls Tell or sends the description in its own answer.
// The leader starts out ready, and numbers count up from 1 without being used again.
Team& Teams::Create(uint64_t leader, int32_t battleId) {
    Leave(leader);
    Team& team = m_Teams.emplace_back();
    team.number = ++m_LastNumber;
    team.battleId = battleId;
    team.members.push_back({leader, true});
    return team;
}

// Whoever calls for a battle of his own gives that up, or he would soon fight without his team.
void Teams::EndOwnCall(uint64_t guid) {
    if (m_Lobby.GetMatches().Cancel(guid))
        if (LobbySession* session = m_Lobby.Find(guid))
            session->Send(LuaMsg_Lobby2Client_CancelMatchResult());
}

// He must not be in this very team already: Leave would remove a team of one, and the reference
// would point to nothing.
void Teams::Join(Team& team, uint64_t guid) {
    Leave(guid);
    EndOwnCall(guid);
    // Only while the team isn't matching. Once it is, the leader's place in the queue belongs to
    // the team's own call and has to stay.
    if (team.matchStart == 0)
        EndOwnCall(team.members[0].guid); // he has given up waiting for anybody
    // Other members may have invited him too, and those invitations are settled by his coming.
    std::erase_if(team.invitations, [&](const Team::Invitation& each) { return each.to == guid; });
    team.members.push_back({guid});
    Tell(team);
    if (team.matchStart != 0)
        JoinMatch(team, guid); // or he would stay behind alone
    TellFriends(team);
}

void Teams::Leave(uint64_t guid) {
    Team* team = Of(guid);
    if (!team)
        return;
    // Must come before he is taken out, so that his own waiting is cancelled and he hears of it
    // like the others.
    EndMatch(*team);
    std::erase_if(team->members, [&](const Team::Member& member) { return member.guid == guid; });
    std::erase_if(team->invitations, [&](const Team::Invitation& each) { return each.from == guid; });
    if (team->members.empty()) {
        m_Teams.remove_if([&](const Team& each) { return &each == team; });
    } else {
        // Members keep their order, so when A leaves A, B, C, it is B who leads, and he may not
        // have been ready.
        team->members[0].isReady = true; // who leads always is
        Tell(*team);
        TellFriends(*team);
    }
    // He is no longer among the members that the call above goes through, so his friends are told
    // separately.
    m_Lobby.TellFriends(*m_Lobby.Players().Find(guid));
}

void Teams::SetReady(uint64_t guid, bool isReady) {
    if (Team* team = Of(guid))
        Find(guid)->isReady = isReady || guid == team->members[0].guid; // who leads always is
}

void Teams::EndReadiness(Team& team) {
    for (Team::Member& member : team.members)
        member.isReady = &member == &team.members[0];
}

void Teams::ChooseBattle(Team& team, int32_t battleId) {
    // Ends the wait for the former battle while battleId still names it.
    EndMatch(team);
    team.battleId = battleId;
    EndReadiness(team); // for another one than this
    Tell(team);
}

void Teams::StartMatch(Team& team) {
    // Set before the loop, because JoinMatch sends it to each member. Milliseconds become whole
    // seconds: 5999 gives 5.
    team.matchStart = Clock::UnixMilliseconds() / 1000;
    for (const Team::Member& member : team.members)
        JoinMatch(team, member.guid);
    Tell(team);
}

void Teams::JoinMatch(const Team& team, uint64_t guid) {
    m_Lobby.GetMatches().Join(guid, team.battleId);
    if (LobbySession* session = m_Lobby.Find(guid))
        session->Send(LuaMsg_Lobby2Client_StartTeamMatch_Response{
            {}, team.number, team.members[0].guid, team.matchStart});
}

void Teams::EndMatch(Team& team) {
    // Clears and tests in one step, so Leave, ChooseBattle and OnLoss can call this without asking
    // whether the team is matching.
    if (std::exchange(team.matchStart, 0) == 0)
        return;
    for (const Team::Member& member : team.members) {
        m_Lobby.GetMatches().Cancel(member.guid);
        if (LobbySession* session = m_Lobby.Find(member.guid))
            session->Send(LuaMsg_Lobby2Client_CancelMatchResult());
    }
    Tell(team);
}

void Teams::OnBattle(const std::vector<uint64_t>& guids) {
    for (Team& team : m_Teams) {
        const auto fights = [&](const Team::Member& member) {
            return std::ranges::count(guids, member.guid) > 0;
        };
        if (!std::ranges::any_of(team.members, fights))
            continue;
        // Readiness is used up by fighting. If A leads B and C, and A and B fight, B has to get
        // ready again, C keeps what he had and A stays ready.
        for (Team::Member& member : team.members)
            member.isReady &= !fights(member) || &member == &team.members[0];
        // Part of a team may still be in the queue; the match counts as running until no member
        // waits.
        if (std::ranges::none_of(team.members, [&](const Team::Member& member) {
                return m_Lobby.GetMatches().IsWaiting(member.guid);
            }))
            team.matchStart = 0;
        Tell(team);
    }
}

void Teams::OnLoss(uint64_t guid) {
    Team* team = Of(guid);
    if (!team)
        return;
    // He keeps his place in the team, but the others don't go on matching with somebody who is
    // away. Run takes him out if he doesn't return in time.
    EndMatch(*team);
    Find(guid)->lostAt = Clock::MonotonicNanoseconds();
    SetReady(guid, false);
    Tell(*team);
}

void Teams::OnReturn(uint64_t guid) {
    if (Team::Member* member = Find(guid))
        member->lostAt = 0;
}

void Teams::OnNewLook(uint64_t guid) {
    if (Team* team = Of(guid))
        Tell(*team);
}

void Teams::Run() {
    constexpr int64_t PATIENCE = 60'000'000'000;
    // Collected first, because Leave changes the very lists that these loops go through.
    std::vector<uint64_t> gone;
    // After a loss at second 100 he is gone at the first call past second 160. While he has a room
    // he stays, but the time runs on, so he may go as soon as he is out of it.
    for (const Team& team : m_Teams)
        for (const Team::Member& member : team.members)
            if (member.lostAt > 0 && Clock::MonotonicNanoseconds() > member.lostAt + PATIENCE &&
                !m_Lobby.GetMatches().Rooms().Of(member.guid)) // where his other connection may be a good one
                gone.push_back(member.guid);
    for (const uint64_t guid : gone)
        Leave(guid);
}

// The members' message has no room for the battle, so that goes before it, as an invitation by nobody.
void Teams::Tell(Team& team) {
    const LuaMsg_Lobby2Client_ReceivedTeamInvite_Response battle{{}, std::nullopt, team.battleId};
    const LuaMsg_Lobby2Client_TeamStateChange_Response state{
        {}, Describe(team), team.matchStart != 0, team.matchStart};
    for (const Team::Member& member : team.members)
        if (LobbySession* session = m_Lobby.Find(member.guid)) {
            session->Send(battle);
            session->Send(state);
        }
}

std::vector<LuaMsg_TeamMember> Teams::Describe(const Team& team) const {
    std::vector<LuaMsg_TeamMember> members;
    for (const Team::Member& member : team.members) {
        const Player& player = *m_Lobby.Players().Find(member.guid);
        LuaMsg_TeamMember& info = members.emplace_back();
        info.MemberGuid = player.guid;
        info.MemberState = member.isReady;
        // The size already counts the new entry, so the first member, who leads, gets position 0.
        info.MemberPosition = static_cast<int32_t>(members.size()) - 1;
        info.FriendName = player.name;
        info.SkinId = player.tribe;
        info.Lv = player.level;
        info.headIconId = player.look.iconId;
        info.TribeSkinIds = WornSkins(player, player.tribe);
    }
    return members;
}

} // namespace client
