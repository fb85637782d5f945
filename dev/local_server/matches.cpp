/*
 * Brings players who wish for the same online battle together, and keeps how their last battles
 * were settled. Join puts a player into the queue for his battle and version. Run, called in each
 * round of the server, begins the queues that are complete and then serves the rooms. Begin makes
 * a room of a queue, fills it up with bots and sends each player his way in. When a battle is
 * over, Settle works out its settlement and LastSettlement gives it again.
 */
#include "local_server/matches.h"

#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "local_server/lobby.h"
#include "local_server/settlement.h"
#include "protocol/message_writer.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;
using CommonMessage::Msg_User;

namespace {

constexpr size_t TEAMS = 5;

// Null for an unknown battle as well as for one that is fought locally.
const Tab_CopyScene* OnlineBattle(int32_t id) {
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(id, 0);
    return row && !row->IsLocalBattle ? row : nullptr;
}

// With one weapon for each slot; all but the first have to be found in the battle.
Msg_User Describe(const Player& player) {
    constexpr int32_t TRIBE = 1, WEAPON_CARDS[] = {1, 11, 13, 15, 16}, SENTENCE_CARDS[] = {1, 2, 3, 4};
    Msg_User user;
    user.Guid = player.guid;
    user.Nickname = player.name;
    user.SkinId = TRIBE;
    for (int32_t card : WEAPON_CARDS)
        user.TalentInfo.push_back({{}, card, 1});
    // The last value is the list's size before the card is added, so the cards 1 to 4 get 0 to 3.
    for (int32_t card : SENTENCE_CARDS)
        user.CommunicationInfo.push_back({{}, card, static_cast<int32_t>(user.CommunicationInfo.size())});
    user.IconType = player.iconType;
    user.IconId = player.iconId;
    user.SocialIconUrl = player.socialIconUrl;
    user.IconBgId = player.iconBgId;
    user.Level = player.level;
    return user;
}

} // namespace

bool Matches::Join(uint64_t guid, int32_t battleId, uint32_t version) {
    // So a player is in one queue at most. An earlier wish is dropped even if the new one is
    // refused.
    Cancel(guid);
    if (!OnlineBattle(battleId))
        return false;
    Queue& queue = m_Queues[{battleId, version}];
    // The wait counts from the first who joins an empty queue; those who come later don't prolong
    // it.
    if (queue.guids.empty())
        queue.start = Clock::now();
    queue.guids.push_back(guid);
    return true;
}

// Emptied queues stay in the map, and the next Join sets their start anew.
void Matches::Cancel(uint64_t guid) {
    for (auto& [wish, queue] : m_Queues)
        std::erase(queue.guids, guid);
}

int32_t Matches::WaitingCount() const {
    size_t count = 0;
    for (const auto& [wish, queue] : m_Queues)
        count += queue.guids.size();
    return static_cast<int32_t>(count);
}

// A moment for others to join in, longer when somebody is in the lobby who might.
bool Matches::IsComplete(const Queue& queue) const {
    constexpr std::chrono::seconds ALONE{3}, TOGETHER{12};
    // Free is who has entered, isn't in this queue and has no room. One who waits in another queue
    // counts, too.
    const bool isAnybodyFree = std::ranges::any_of(m_Lobby.Sessions(), [&](const LobbySession* session) {
        return session->HasEntered() && std::ranges::count(queue.guids, session->Me().guid) == 0 &&
               !m_Rooms.Of(session->Me().guid);
    });
    // With nobody free a lone player begins after 3 seconds, otherwise after 12; a queue of
    // m_Tribes players begins at once.
    return Clock::now() - queue.start > (isAnybodyFree ? TOGETHER : ALONE) || queue.guids.size() == m_Tribes;
}

void Matches::Run() {
    for (auto& [wish, queue] : m_Queues) {
        // Has to come before Begin, which uses the session of each player without a check.
        std::erase_if(queue.guids, [&](uint64_t guid) { return !m_Lobby.Find(guid); });
        // The exchange empties the queue in the same step, so that nobody in it is begun twice.
        if (!queue.guids.empty() && IsComplete(queue))
            Begin(wish.battleId, std::exchange(queue.guids, {}));
    }
    m_Rooms.Serve();
}

// Friends fill one team after the other.
void Matches::Begin(int32_t battleId, const std::vector<uint64_t>& guids) {
    // Join lets in only battles that have such a row, so the pointer isn't checked.
    const Tab_CopyScene& row = *OnlineBattle(battleId);
    BattleRoom::Info info;
    info.battleId = battleId;
    info.isTeamBattle = row.PlayerNumPerTeam > 1;
    info.turnTime = m_TurnTime.count() > 0 ? m_TurnTime : std::chrono::milliseconds(row.TickTime);
    info.turnCount = m_MostTurns;
    const auto teamSize = static_cast<size_t>(std::max(row.PlayerNumPerTeam, 1));
    // Teams of 4 make 20 places, for instance; without teams it is the number of tribes that was
    // set.
    const size_t size = info.isTeamBattle ? teamSize * TEAMS : m_Tribes;
    int32_t score = 0;
    for (size_t i = 0; i < size; ++i) {
        Msg_User& user = info.users.emplace_back();
        if (i < guids.size()) {
            const Player& player = *m_Lobby.Players().Find(guids[i]);
            user = Describe(player);
            // Outlives its turn of the loop: the bots come after the players and get the score of
            // the last one.
            score = player.score;
        } else {
            user.Guid = i + 1; // players' own are higher
            user.IsAI = true;
            user.SkinId = -1; // the clients choose
            user.Level = 1;
        }
        user.UserId = static_cast<int32_t>(i + 1);
        constexpr int32_t BOTS = 1, OWN[] = {0, 2, 3, 4, 5}; // who has another's number shows as his friend
        // With teams of 4, places 0 to 3 are team 0 and 4 to 7 team 1. Without teams all bots
        // share 1, and players go through OWN, so the sixth has 0 again.
        user.TeamType = info.isTeamBattle ? static_cast<int32_t>(i / teamSize)
                        : user.IsAI       ? BOTS
                                          : OWN[i % std::size(OWN)];
        user.RollId = user.CampId = user.TauntId = -1;
        user.RankScore.assign(teamSize, score);
    }
    // Opened before anyone is told, since each message carries the player's key from the room.
    const BattleRoom& room = m_Rooms.Open(std::move(info));
    for (uint64_t guid : guids) {
        LobbySession& session = *m_Lobby.Find(guid);
        session.Send(LuaMsg_Lobby2Client_MatchResult{
            {}, session.OwnAddress(), m_Rooms.Port(), room.Find(guid)->AuthKey, battleId});
    }
}

// The first record has to be the player's own. If it reads the same as that of his last
// settlement, the kept one is returned and SettleBattle isn't called again, so asking twice
// doesn't count a battle twice.
const Matches::Settlement& Matches::Settle(Player& player, const Records& records) {
    std::string record = WriteMessage(records.front());
    Settled& last = m_Settled[player.guid];
    if (last.record != record)
        last = {std::move(record), SettleBattle(player, records)};
    return last.settlement;
}

const Matches::Settlement* Matches::LastSettlement(uint64_t guid) const {
    const auto found = m_Settled.find(guid);
    return found == m_Settled.end() ? nullptr : &found->second.settlement;
}

} // namespace client
