/*
 * Queues people by battle, opens rooms for them with bots in the free places, and pays them
 * afterwards. Run does the periodic work: it drops those who have gone, begins battles that are
 * full or have waited long enough, serves the rooms and notes standings. Join and Cancel only
 * change the queues. The rooms report back through two callbacks, and what somebody has earned
 * goes through Settle, be it when he leaves, or at his next sign-in from the standing that was
 * noted for him.
 */
#include "local_server/battles/matches.h"

#include "config/rows/text_id.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "config/tables/utils_tables.h"
#include "config/text/text_helper.h"
#include "core/md5_crypto_service_provider.h"
#include "local_server/battles/settlement.h"
#include "local_server/lobby/lobby.h"
#include "local_server/now.h"
#include "local_server/players/goals.h"
#include "local_server/players/letters.h"
#include "local_server/players/possessions.h"
#include "local_server/players/wardrobe.h"
#include "protocol/message_writer.h"

#include <algorithm>
#include <utility>

namespace client {

using namespace ClientLobbyLuaMessage;
using CommonMessage::Msg_User;

namespace {

// Null for an unknown battle and for one that is fought locally. Join lets no such id into
// m_Queues, so PlacesIn, PlacesForPeople and Begin may dereference the result.
const Tab_CopyScene* OnlineBattle(int32_t id) {
    const Tab_CopyScene* row = TableManager::GetCopySceneByID(id, 0);
    return row && !row->IsLocalBattle ? row : nullptr;
}

// With the cards, the words and the tribe that he has chosen.
Msg_User Describe(const Player& player) {
    Msg_User user;
    user.Guid = player.guid;
    user.Nickname = player.name;
    user.SkinId = player.tribe;
    for (const int32_t id : player.cardGroups[static_cast<size_t>(player.cardGroup)]) {
        const auto card = std::ranges::find(player.cards, id, &LuaMsg_TalentCardData::CardId);
        user.TalentInfo.push_back({{}, id, card == player.cards.end() ? 0 : card->CardLevel});
    }
    for (const LuaMsg_CommunicationData& sentence : player.sentences)
        if (sentence.CardIndex >= 0)
            user.CommunicationInfo.push_back({{}, sentence.CardId, sentence.CardIndex});
    user.TribeSkinIds = WornSkins(player, player.tribe);
    const auto [head, body, hand, leg] = ClothesOf(player);
    user.Head = head;
    user.Body = body;
    user.Hand = hand;
    user.Leg = leg;
    user.IconType = player.look.iconType;
    user.IconId = player.look.iconId;
    user.SocialIconUrl = player.look.socialIconUrl;
    user.IconBgId = player.look.iconBgId;
    user.Level = player.level;
    return user;
}

// One that nobody else has, here or in the lobby. Clients would each choose another.
std::string NameOfBot(PlayerStore& players, const std::vector<Msg_User>& users) {
    return TextHelper::GetFreeName([&](const std::string& name) {
        // `users` holds the bots named before this one. People who are seated after it aren't
        // there yet, but FindByName knows them.
        return players.FindByName(name) || std::ranges::count(users, name, &Msg_User::Nickname) > 0;
    });
}

size_t TeamSize(const Tab_CopyScene& row) {
    // At least 1, since Seat steps by it and Begin divides by it.
    return static_cast<size_t>(std::max(row.PlayerNumPerTeam, 1));
}

// Who takes which place, 0 for a bot. Who came as a team stays one, as long as there is room for it.
std::vector<uint64_t> Seat(Teams& teams, const std::vector<uint64_t>& guids, size_t teamSize, size_t size) {
    // With teams of 3 and 6 places, groups of 3, 2 and 1 get the places 0 to 2, 3 to 4, and 5.
    // `size` has to be a multiple of `teamSize`, as freeOf counts whole teams, and there may be no
    // more guids than places, as each find has to meet a free one.
    std::map<const Team*, std::vector<uint64_t>> groups;
    std::vector<std::vector<uint64_t>> order; // the largest first
    for (const uint64_t guid : guids)
        if (const Team* team = teams.Of(guid))
            groups[team].push_back(guid);
        else
            order.push_back({guid});
    for (auto& [team, group] : groups)
        order.push_back(std::move(group));
    // Small groups fit into what the large ones leave; the other way round, single people could
    // take up a place in each team and part a group.
    std::ranges::stable_sort(order, std::greater(), &std::vector<uint64_t>::size);
    std::vector<uint64_t> places(size);
    const auto freeOf = [&](size_t start) {
        return static_cast<size_t>(
            std::count(places.begin() + ssize_t(start), places.begin() + ssize_t(start + teamSize), 0u));
    };
    for (const std::vector<uint64_t>& group : order) {
        size_t start = 0;
        while (start + teamSize < size && freeOf(start) < group.size())
            start += teamSize;
        // The loop stops at the last team without asking whether it has room, so this asks. Parted
        // people take the first free places from the start on.
        if (freeOf(start) < group.size())
            start = 0; // they have to part
        auto place = places.begin() + ssize_t(start);
        for (const uint64_t guid : group)
            *(place = std::find(place, places.end(), 0u)) = guid;
    }
    return places;
}

} // namespace

Matches::Matches(Lobby& lobby) : m_Lobby(lobby) {
    m_Rooms.m_OnLeave = [this](const BattleRoom& room, uint64_t guid) {
        if (room.HasFought(guid)) {
            // Settle comes first: it erases m_ToLike for a battle that it pays, and would take
            // these mates away again.
            Settle(guid, room.StandingOf(guid), room.GetInfo().battleId);
            m_ToLike[guid] = room.MatesOf(guid);
        }
        m_Lobby.TellFriends(*m_Lobby.Players().Find(guid));
    };
    m_Rooms.m_OnResult = [this](const BattleRoom& room, uint64_t guid) {
        NoteStanding(room, guid);
        m_Lobby.NoteChange();
    };
}

bool Matches::Join(uint64_t guid, int32_t battleId) {
    const auto same = m_Queues.find(battleId);
    if (same != m_Queues.end() && std::ranges::count(same->second.guids, guid) > 0)
        return true; // asking again makes nobody wait anew
    // He waits for one battle at a time, and gives up the old place even if the new battle is
    // refused below.
    Cancel(guid);
    if (!OnlineBattle(battleId))
        return false;
    Queue& queue = m_Queues[battleId];
    if (queue.guids.empty())
        queue.start = Now();
    queue.guids.push_back(guid);
    return true;
}

bool Matches::Cancel(uint64_t guid) {
    size_t count = 0;
    for (auto& [battleId, queue] : m_Queues)
        count += std::erase(queue.guids, guid);
    return count > 0;
}

bool Matches::IsWaiting(uint64_t guid) const {
    return std::ranges::any_of(
        m_Queues, [&](const auto& each) { return std::ranges::count(each.second.guids, guid) > 0; });
}

int32_t Matches::WaitingCount(uint64_t guid) const {
    for (const auto& [battleId, queue] : m_Queues)
        if (std::ranges::count(queue.guids, guid) > 0)
            return static_cast<int32_t>(queue.guids.size());
    return 0;
}

size_t Matches::PlacesIn(int32_t battleId) const {
    const auto places = static_cast<size_t>(Utils::GetTeamPlaces(*OnlineBattle(battleId)));
    return places > 0 ? places : m_Tribes;
}

// Waves of bots come for one team alone, and join the other.
size_t Matches::PlacesForPeople(int32_t battleId) const {
    return WaveCount(battleId) > 0 ? TeamSize(*OnlineBattle(battleId)) : PlacesIn(battleId);
}

bool Matches::IsComplete(const Queue& queue, size_t places) const {
    // Free is who has entered the lobby, isn't in a room and doesn't wait in this queue; whoever
    // waits for another battle counts, too. With a call time of 3 seconds, a queue that isn't full
    // begins after 12 seconds if there is such a one, else after 3.
    const bool isAnybodyFree = std::ranges::any_of(m_Lobby.Sessions(), [&](const LobbySession* session) {
        return session->HasEntered() && std::ranges::count(queue.guids, session->Me().guid) == 0 &&
               !m_Rooms.Of(session->Me().guid);
    });
    return Now() - queue.start >= (isAnybodyFree ? 4 : 1) * m_CallTime || queue.guids.size() >= places;
}

void Matches::Run() {
    for (auto& [battleId, queue] : m_Queues) {
        // Has to come before Begin, which dereferences the session of each whom it takes.
        std::erase_if(queue.guids, [&](uint64_t guid) { return !m_Lobby.Find(guid); });
        const size_t places = queue.guids.empty() ? 0 : PlacesForPeople(battleId);
        if (places == 0 || !IsComplete(queue, places))
            continue;
        Begin(battleId, TakeNext(queue.guids, places));
        // Whoever was left over waits a new call time, unless there are already enough for the
        // next battle, which then begins at the next Run.
        queue.start = Now();
    }
    std::erase_if(m_Queues, [](const auto& each) { return each.second.guids.empty(); });
    m_Rooms.Serve();
    NoteStandings();
    for (const BattleRoom& room : m_Rooms.All())
        for (const uint64_t guid : room.Unasked())
            if (m_Lobby.Find(guid)) // else he will ask
                m_Rooms.Leave(guid);
    for (const auto& [one, other] : m_Rooms.TakeDifferent()) {
        NoteDifferent(one, other);
        NoteDifferent(other, one);
    }
}

void Matches::NoteDifferent(uint64_t guid, uint64_t other) {
    Player& player = *m_Lobby.Players().Find(guid);
    player.different += (player.different.empty() ? "" : ", ") + m_Lobby.Players().Find(other)->name;
    // While he is away the names only pile up, as "A, B", until TellDifferent is called for him.
    const bool isBack = !player.isAtBattle && !m_Rooms.Of(guid);
    if (LobbySession* session = m_Lobby.Find(guid); session && isBack)
        TellDifferent(*session);
}

// By the texts' numbers, so that they follow the player's language.
void Matches::TellDifferent(LobbySession& session) {
    // The exchange empties the list, so that nothing is told twice.
    if (const std::string names = std::exchange(session.Me().different, ""); !names.empty())
        session.Send(ClientLobbyCSharpMessage::Msg_Lobby2Client_RequestNoticeMessageResult{
            {},
            std::to_string(TextId::GAMES_DIFFER),
            std::to_string(TextId::GAMES_DIFFER_TEXT) + "\n" + names,
            TimeText()});
}

// By the order in which they came, teams together. For whom there is no room, the next battle comes.
std::vector<uint64_t> Matches::TakeNext(std::vector<uint64_t>& waiting, size_t places) const {
    // With 4 places and a, b, c, d, e waiting, of whom b, d and e are a team: a goes first, then b
    // brings d and e, and the battle is full. c stays in `waiting`, though he came before d.
    std::vector<uint64_t> next;
    for (const uint64_t guid : waiting) {
        if (std::ranges::count(next, guid) > 0)
            continue;
        std::vector<uint64_t> group{guid};
        if (const Team* team = m_Lobby.teams.Of(guid))
            std::ranges::copy_if(waiting, std::back_inserter(group), [&](uint64_t other) {
                return other != guid && m_Lobby.teams.Of(other) == team;
            });
        if (next.empty()) // else a team that is larger than the battle would wait for ever
            group.resize(std::min(group.size(), places));
        if (next.size() + group.size() <= places)
            next.insert(next.end(), group.begin(), group.end());
    }
    std::erase_if(waiting, [&](uint64_t guid) { return std::ranges::count(next, guid) > 0; });
    return next;
}

void Matches::Begin(int32_t battleId, const std::vector<uint64_t>& guids) {
    const Tab_CopyScene& row = *OnlineBattle(battleId);
    BattleRoom::Info info;
    info.battleId = battleId;
    info.rules.isTeamBattle = row.PlayerNumPerTeam > 1;
    info.rules.waveCount = WaveCount(battleId);
    info.turnTime = m_TurnTime.count() > 0 ? m_TurnTime : std::chrono::milliseconds(row.TickTime);
    info.turnCount = m_MostTurns;
    if (row.ExistTime > 0)
        info.longest = std::chrono::milliseconds(row.ExistTime);
    const size_t teamSize = TeamSize(row), size = PlacesIn(battleId);
    const std::vector<uint64_t> places = Seat(m_Lobby.teams, guids, teamSize, size);
    for (size_t i = 0; i < size; ++i) {
        Msg_User& user = info.users.emplace_back();
        int32_t score = 0;
        if (places[i]) {
            const Player& player = *m_Lobby.Players().Find(places[i]);
            user = Describe(player);
            score = std::max(player.score, 1); // 0 is nobody's, and calls no gentle bots
        } else {
            user.Guid = i + 1; // players' own are higher
            user.IsAI = true;
            user.Nickname = NameOfBot(m_Lobby.Players(), info.users);
            user.SkinId = -1; // the clients choose
            user.Level = 1;
        }
        user.UserId = static_cast<int32_t>(i + 1);
        // In teams of 4, i = 5 gives team 1. Without teams, a person there gets his own UserId, 6.
        constexpr int32_t BOTS = 0; // only they share one: who has another's number shows as his friend
        user.TeamType = info.rules.isTeamBattle ? static_cast<int32_t>(i / teamSize)
                        : user.IsAI             ? BOTS
                                                : user.UserId;
        user.RollId = user.CampId = user.TauntId = -1;
        user.RankScore.assign(teamSize, score); // one for each size of team
    }
    const BattleRoom& room = m_Rooms.Open(std::move(info));
    for (uint64_t guid : guids) {
        LobbySession& session = *m_Lobby.Find(guid);
        // Emptied before he is led there, since TellSettlement would otherwise send the result of
        // the battle before.
        session.Me().settlement = {};
        session.hasSettlement = false;
        Lead(session, room);
        if (session.Me().isDoubleExpOn)
            m_Rooms.OnDoubleExp(guid);
        m_Lobby.TellFriends(session.Me());
    }
    m_Lobby.teams.OnBattle(guids);
    m_Lobby.NoteChange();
}

const BattleRoom* Matches::RunningBattle(uint64_t guid) const {
    const BattleRoom* room = m_Rooms.Of(guid);
    // Once his result is there, nothing is left for him to come back to, even if he is still in
    // the room.
    return room && room->Results().ResultOf(guid).empty() ? room : nullptr;
}

void Matches::Lead(LobbySession& session, const BattleRoom& room) {
    // He has to be among the room's users already, as his key is read from there; Begin therefore
    // opens the room first.
    session.Send(LuaMsg_Lobby2Client_MatchResult{{},
                                                 session.OwnAddress(),
                                                 m_Rooms.Port(),
                                                 room.Find(session.Me().guid)->AuthKey,
                                                 room.GetInfo().battleId});
    session.Me().isAtBattle = true;
}

void Matches::NoteDeeds(uint64_t guid, const BattleResults::Deeds& deeds) {
    m_Rooms.NoteDeeds(guid, deeds);
    const BattleRoom* room = m_Rooms.Of(guid);
    // The first standing is noted at once, so that he has one to be paid by, and so is one with a
    // final result. Between them NoteStandings does it, every 10 seconds.
    if (room && (m_Lobby.Players().Find(guid)->standing.empty() || !room->Results().ResultOf(guid).empty()))
        NoteStanding(*room, guid); // else soon
}

// Time is paid, too, whatever he does with it.
void Matches::NoteStandings() {
    constexpr std::chrono::seconds INTERVAL{10}; // each time the players are saved
    const std::chrono::nanoseconds now = Now();
    if (now < m_NextStandings)
        return;
    m_NextStandings = now + INTERVAL;
    for (const BattleRoom& room : m_Rooms.All())
        for (const uint64_t guid : room.People())
            if (room.HasFought(guid)) {
                NoteStanding(room, guid);
                m_Lobby.NoteChange();
            }
}

// What he is paid if this server ends before he has asked for his result, or before there is one: that
// wouldn't be his fault.
void Matches::NoteStanding(const BattleRoom& room, uint64_t guid) {
    Player& player = *m_Lobby.Players().Find(guid);
    player.standing = room.StandingOf(guid);
    player.standingBattle = room.GetInfo().battleId;
    // Without a result yet, his rank is at worst the middle one. Among single tribes 20 becomes
    // 13, which costs no points, while 5 stays 5.
    if (room.Results().ResultOf(guid).empty())
        player.standing[0].Rank =
            std::min(player.standing[0].Rank, MiddlePlace(player.standing, player.standingBattle));
}

void Matches::OnSignIn(uint64_t guid) {
    m_Rooms.OnSignIn(guid);
    const Player& player = *m_Lobby.Players().Find(guid);
    // Who is still in a room is paid when he leaves it, so his noted standing waits.
    if (!player.standing.empty() && !m_Rooms.Of(guid))
        Settle(guid, player.standing, player.standingBattle);
}

static std::string SumOf(const CommonMessage::Msg_PlayerCombatData& record) {
    MD5CryptoServiceProvider sum;
    // Made of the whole serialised record, so that the same battle told again gives the same sum,
    // and one with a differing field another.
    const std::string bytes = WriteMessage(record);
    sum.Add(bytes.data(), bytes.size());
    return sum.CaculateMD5Value().ToString();
}

// `records` is a copy because OnSignIn passes the player's own `standing`, which is cleared here.
// It may not be empty, as the first record is read without a check.
void Matches::Settle(uint64_t guid, Records records, int32_t battleId) {
    std::ranges::for_each(records, &LimitDeeds);
    Player& player = *m_Lobby.Players().Find(guid);
    // Cleared even when nothing is paid again, else the next sign-in would settle it.
    player.standing.clear();
    // Goals::Tell gets the player as he was before the payment, so the copy has to be taken here.
    const Player before = player;
    const std::string sum = SumOf(records.front());
    const bool isToldAgain = battleId == 0 && player.paidSum == sum; // else two battles went alike
    if (!isToldAgain) {
        player.settlement = SettleBattle(player, records, battleId);
        player.paidSum = sum;
        m_ToLike.erase(guid);
        for (LuaMsg_PlayerCombatSettlementData& each : player.settlement.PlayerSettlementDataList)
            each.IsMyFriend = !m_Lobby.Players().Find(each.UserGuid) || // a bot, whom nobody has to ask
                              std::ranges::count(player.friends, each.UserGuid) > 0;
        m_Lobby.NoteChange();
    }
    // Also when nothing new was paid: then he gets the stored settlement once more.
    if (LobbySession* session = m_Lobby.Find(guid)) {
        TellPossessions(*session, {SUPPLY_BOX});
        TellSettlement(*session);
        Goals::Tell(*session, before);
    }
}

void Matches::TellSettlement(LobbySession& session) {
    if (session.Me().settlement.UserGuid == 0)
        return;
    session.Send(session.Me().settlement);
    session.hasSettlement = true;
}

bool Matches::TakeLike(uint64_t guid, uint64_t other) {
    const auto found = m_ToLike.find(guid);
    // erase gives 1 only for the first time, so a second like for the same mate is refused.
    return found != m_ToLike.end() && found->second.erase(other) > 0;
}

} // namespace client
