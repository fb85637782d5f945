#include "local_server/lobby/teams.h"

#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "local_server/battles/matches.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/wardrobe.h"

#include <algorithm>

namespace client {

using namespace ClientLobbyLuaMessage;

size_t Teams::SizeFor(int32_t battleId) {
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(battleId, 0);
    return row && row->PlayerNumPerTeam > 1 ? static_cast<size_t>(row->PlayerNumPerTeam) : 0;
}

Team* Teams::Of(uint64_t guid) {
    for (Team& team : m_Teams)
        if (std::ranges::count(team.members, guid, &Team::Member::guid) > 0)
            return &team;
    return nullptr;
}

Team& Teams::Create(uint64_t leader, int32_t battleId) {
    Leave(leader);
    Team& team = m_Teams.emplace_back();
    team.number = ++m_LastNumber;
    team.battleId = battleId;
    team.members.push_back({leader, true});
    return team;
}

void Teams::Join(Team& team, uint64_t guid) {
    Leave(guid);
    team.invited.erase(guid);
    team.members.push_back({guid});
    Tell(team);
}

void Teams::Leave(uint64_t guid) {
    Team* team = Of(guid);
    if (!team)
        return;
    std::erase_if(team->members, [&](const Team::Member& member) { return member.guid == guid; });
    m_Lobby.GetMatches().Cancel(guid);
    if (team->members.empty())
        return m_Teams.remove_if([&](const Team& each) { return &each == team; }), void();
    team->members[0].isReady = true; // who leads always is
    EndMatch(*team);
}

void Teams::EndMatch(Team& team) {
    team.matchStart = 0;
    for (const Team::Member& member : team.members)
        m_Lobby.GetMatches().Cancel(member.guid);
    Tell(team);
}

void Teams::Tell(Team& team) {
    const LuaMsg_Lobby2Client_TeamStateChange_Response state{
        {}, Describe(team), team.matchStart != 0, team.matchStart};
    for (const Team::Member& member : team.members)
        if (LobbySession* session = m_Lobby.Find(member.guid))
            session->Send(state);
}

std::vector<LuaMsg_TeamMember> Teams::Describe(const Team& team) const {
    std::vector<LuaMsg_TeamMember> members;
    for (const Team::Member& member : team.members) {
        const Player& player = *m_Lobby.Players().Find(member.guid);
        LuaMsg_TeamMember& info = members.emplace_back();
        info.MemberGuid = player.guid;
        info.MemberState = member.isReady;
        info.MemberPosition = static_cast<int32_t>(members.size()) - 1;
        info.FriendName = player.name;
        info.SkinId = player.tribe;
        info.Lv = player.level;
        info.headIconId = player.iconId;
        info.TribeSkinIds = WornSkins(player, player.tribe);
    }
    return members;
}

} // namespace client
