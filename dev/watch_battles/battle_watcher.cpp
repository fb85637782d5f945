/*
 * Plays one battle to its end and keeps what can't be read from the books afterwards. After each
 * turn Run samples the bands: deaths on the turn they happen, positions and activities once a
 * second, and also beasts, totems and truces. Players keep the index of their seat from the first
 * sample on, and it is shared by m_Players, m_Tracks, m_IsDead and m_LastFull, with people first.
 * Ending, IsEndedByPeople and DrawPicture look back at this, but take ranks from CombatManager, so
 * they belong after Run and before another battle.
 */
#include "battle_watcher.h"

#include "battle/ai/ai_logic_tribe.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "core/define/turn_time.h"
#include "core/math/utils_geometry.h"
#include "draw_map/map_picture.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace client {

namespace {

// Turns between two samples; also turns the count of turns since a band was last full into
// seconds.
constexpr uint32_t TURNS_PER_SECOND = 15;
constexpr int32_t GREAT_BAND = 10; // people
// Pixels of the rows beside the map: at 2 for each second, five minutes take 600. DEAD fills the
// seconds without an activity.
constexpr int32_t LINE_HEIGHT = 20, SECOND_WIDTH = 2, DEAD = 0x202020;

// Far apart, so that neighbours in a list differ.
int32_t ColourOf(size_t player) {
    constexpr int32_t COLOURS[] = {0xd02020, 0x2050d0, 0x109030, 0xd08010, 0x9020b0, 0x10a0a0, 0x805030,
                                   0xe04090, 0x506010, 0x4040a0, 0xa03010, 0x108060, 0x707070, 0xb0a010};
    // There are 14 colours, so seat 14 looks like seat 0 again.
    return COLOURS[player % std::size(COLOURS)];
}

} // namespace

// Indexed by the value of the activity, so the order must follow the enum. An activity added at
// its end without a colour here would be drawn black, as the array fills up with zeros.
const std::array<int32_t, static_cast<size_t>(AIPlayerSubStateType::COUNT)> BattleWatcher::ACTIVITY_COLOURS =
    {0xe07060, 0xd00000, 0xa00060, 0x00c0c0, 0xc0c0c0, 0xffa000, 0xf0f000, 0xf0f000,
     0x60a0ff, 0x3060c0, 0xffffff, 0xff70ff, 0x40e080, 0x905020, 0xb08040, 0x7030d0,
     0x809080, 0xffffff, 0xffff90, 0xffffff, 0xffffff, 0x40e080, 0xb080ff, 0x20a0a0};

// Asks the current battle, so the answer for a player holds only until another battle takes its
// place.
int32_t BattleWatcher::RankOf(const PlayerCombatData& player) {
    return CombatManager::Instance().PlayerCombatDataContainer().GetPlayerRank(player.Guid);
}

// One player for each person, in the order of the seats; only the first can be peaceful.
BattleWatcher::BattleWatcher(const LocalBattleInfo& info, bool isFirstPeaceful) : m_Battle(info) {
    for (int32_t i = 0; i < info.PeopleCount; ++i)
        m_People.emplace_back(isFirstPeaceful && i == 0);
}

void BattleWatcher::Run() {
    while (!m_Battle.IsOver()) {
        // People act before the turn that carries out what they do. In the first turn m_Players is
        // still empty, since Sample fills it afterwards, so they begin with the second. TURN_TIME
        // is in milliseconds, and Play gets seconds.
        for (size_t i = 0; i < m_People.size() && i < m_Players.size(); ++i)
            if (Obj_Tribe* person = ObjManager::Instance().Find<Obj_Tribe>(m_Players[i]->ObjId))
                m_People[i].Play(*person, static_cast<float>(TurnCount()) * TURN_TIME * 0.001f);
        m_Battle.RunTurn();
        Sample();
        SampleFinds();
    }
}

// Overwrites the entry on each turn, so the last state seen stands. Beasts that are gone keep
// their entry, which lets SampleLife still recognise them as killers.
void BattleWatcher::SampleFinds() {
    for (const Obj_Npc* beast : ObjRange<Obj_Npc>())
        m_Beasts[beast->ObjID()] = {beast->BaseAttrID(), beast->MaxHp() > 0 && beast->CurHp() == 0};
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>())
        if (unit->IsPickedOnPedestal())
            m_Totems.insert(unit->ObjID());
}

void BattleWatcher::Sample() {
    if (m_Players.empty()) { // the books list them by rank, later
        const auto& players = CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList();
        m_Players.assign(players.begin(), players.end());
        m_Tracks.resize(players.size());
        m_IsDead.resize(players.size());
        m_LastFull.resize(players.size());
    }
    // Deaths are looked for on every turn, the rest only on each fifteenth, so that a death
    // followed by a quick revival isn't missed.
    const bool isSecond = TurnCount() % TURNS_PER_SECOND == 0;
    if (isSecond)
        SampleTruce();
    for (size_t i = 0; i < m_Tracks.size(); ++i) {
        const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(m_Players[i]->ObjId);
        PlayerTrack::Moment now;
        // A band whose object is gone stays where it was last sampled, rather than jumping to the
        // default position in the picture.
        if (!m_Tracks[i].moments.empty())
            now.position = m_Tracks[i].moments.back().position;
        const bool isDead = !tribe || tribe->IsDie();
        if (tribe)
            now.position = tribe->Position().xz();
        SampleLife(i, tribe, now.position);
        if (!isSecond)
            continue;
        if (!isDead) {
            now.bandSize = tribe->GetAliveMercenryCount();
            // Without this kind of AI the moment keeps the activity it was made with.
            if (const auto* brain = dynamic_cast<const AILogic_Tribe*>(tribe->ObjAILogic()))
                now.activity = brain->CurAIType();
        }
        // Dead players get a moment too, so all tracks stay equally long and one index means the
        // same second in each of them.
        m_Tracks[i].moments.push_back(now);
    }
}

void BattleWatcher::SampleLife(size_t player, const Obj_Tribe* tribe, MyInt2 position) {
    const bool isDead = !tribe || tribe->IsDie();
    // Remembers the last turn at which the band had at least 10 living members and nine tenths of
    // its health; 0 stands for none in this life.
    if (!isDead && tribe->GetAliveMercenryCount() >= GREAT_BAND &&
        tribe->ObjAttrLogic()->CurHpPercent() >= MyFactor(9, 10))
        m_LastFull[player] = TurnCount();
    // Only the change from living to dead is a death, so lying dead for many turns adds one entry,
    // and dying again after a revival adds another.
    if (isDead && !m_IsDead[player]) {
        const int32_t killerId = tribe ? tribe->KillerObjId() : -1;
        const auto killer =
            std::ranges::find(m_Players, killerId, [](const PlayerCombatData* each) { return each->ObjId; });
        // Any killer that is not a known beast counts as a blow, even if it is not among the
        // players; its index is then -1.
        const BattleEnding cause = killerId == -1                ? BattleEnding::HUNGER_OR_MIST
                                   : m_Beasts.contains(killerId) ? BattleEnding::BEAST
                                                                 : BattleEnding::BLOW;
        // Cleared for the next life. Last full at turn 400 and dead at 445 gives 45 / 15 = 3.0
        // seconds.
        const uint32_t lastFull = std::exchange(m_LastFull[player], 0);
        // The number of moments so far is the second of the death, so the last moment before it is
        // at second - 1.
        m_Tracks[player].deaths.push_back(
            {m_Tracks[player].moments.size(), position, cause,
             killer != m_Players.end() ? static_cast<int32_t>(killer - m_Players.begin()) : -1,
             lastFull == 0 ? -1.0 : (TurnCount() - lastFull) / double{TURNS_PER_SECOND}});
    }
    m_IsDead[player] = isDead;
}

// Called once a second. It is a truce while at most three bands stand, two enemies among them are
// beside each other, and the damage done by all players together hasn't grown.
void BattleWatcher::SampleTruce() {
    constexpr size_t LAST = 3;
    constexpr int32_t BESIDE = 20;
    std::vector<const Obj_Tribe*> standing;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsDie())
            standing.push_back(tribe);
    bool isBeside = false;
    for (const Obj_Tribe* one : standing)
        for (const Obj_Tribe* other : standing)
            isBeside |= ObjHelper::IsTargetType(one, TargetType::ENEMY, other) &&
                        Utils::GetHorizontalDistance(one->Position(), other->Position()) < BESIDE;
    int64_t harm = 0;
    for (const PlayerCombatData* player : m_Players)
        for (const auto& [weapons, damage] : player->WeaponDamageData)
            harm += damage;
    // The exchange comes last, so m_Harm is renewed only while the first two conditions hold. When
    // bands meet, the first comparison is with an older sum, and damage done since then delays the
    // start of the count.
    const bool isTruce = isBeside && standing.size() <= LAST && harm == std::exchange(m_Harm, harm);
    m_Truce = isTruce ? m_Truce + 1 : 0;
    m_LongestTruce = std::max(m_LongestTruce, m_Truce);
}

// Finds the runner-up whose fall decided the battle, or null if nobody of rank 2 was eliminated.
// Where a team shares the rank, the latest death wins: with rank 2 fallen at 310 and 340 and rank
// 3 at 305, it is the one at 340.
const PlayerTrack* BattleWatcher::LastFallen() const {
    const PlayerTrack* last = nullptr;
    int32_t lastRank = 0;
    for (size_t i = 0; i < m_Players.size(); ++i) {
        const PlayerTrack& track = m_Tracks[i];
        const int32_t rank = RankOf(*m_Players[i]);
        if (rank == 1 || !m_Players[i]->IsEliminated() || track.deaths.empty())
            continue;
        if (!last || rank < lastRank ||
            (rank == lastRank && track.deaths.back().second > last->deaths.back().second)) {
            last = &track;
            lastRank = rank;
        }
    }
    return lastRank == 2 ? last : nullptr;
}

BattleEnding BattleWatcher::Ending() const {
    const CombatManager& combat = CombatManager::Instance();
    const Tab_CopyScene& scene = *TableManager::GetCopySceneByID(combat.CurBattleCopySceneId(), 0);
    const PlayerTrack* last = LastFallen();
    // Comes first, because a battle that ran out of time ended by the clock, whoever had fallen by
    // then. An ExistTime of 0 sets no limit.
    if (scene.ExistTime > 0 && static_cast<int32_t>(combat.GetOpenAccmulatorTickTime()) >= scene.ExistTime)
        return BattleEnding::CLOCK;
    const CombatDataContainer& books = combat.PlayerCombatDataContainer();
    // With more than one player, or team outside of melee, still in it, no death can have ended
    // the battle.
    if (!last ||
        (combat.IsMeleeCombat() ? books.GetUneliminatedPlayerCount() : books.GetUneliminatedTeamCount()) > 1)
        return BattleEnding::RULES;
    return last->deaths.back().cause;
}

// True when two people hold the first two ranks of a melee; being the first seats, they share
// their index with m_Players.
bool BattleWatcher::IsEndedByPeople() const {
    int32_t people = 0;
    for (size_t i = 0; i < m_People.size(); ++i)
        people += RankOf(*m_Players[i]) <= 2;
    return people == 2 && CombatManager::Instance().IsMeleeCombat();
}

// Draws paths and deaths on the map, and beside it a row for each player with the activity of each
// second. Needs at least one sampled second and the ranks of this battle.
bool BattleWatcher::DrawPicture(const char* file) const {
    const size_t seconds = m_Tracks.front().moments.size();
    // The 20 extra seconds are 40 pixels, room for the 8 + 24 before the first second of a row.
    MapPicture map(ObstacleManager::Instance().Map(), 200, static_cast<int32_t>(seconds + 20) * SECOND_WIDTH);
    for (size_t player = 0; player < m_Tracks.size(); ++player) {
        const auto& moments = m_Tracks[player].moments;
        for (size_t i = 1; i < moments.size(); ++i)
            map.DrawLine(moments[i - 1].position, moments[i].position, ColourOf(player));
    }
    for (const PlayerTrack& track : m_Tracks) {
        for (const PlayerTrack::Death& death : track.deaths) {
            // Leads to where the killer stood in the last moment before the death; in second 0
            // there is none.
            if (death.killer >= 0 && death.second > 0)
                map.DrawLine(death.position, m_Tracks[death.killer].moments[death.second - 1].position, 0);
            // The smaller spot on the black one leaves a rim. It has the killer's colour, or white
            // where no player killed.
            map.DrawSpot(death.position, 4, 0);
            map.DrawSpot(death.position, 3, death.killer < 0 ? 0xffffff : ColourOf(death.killer));
        }
    }

    std::vector<size_t> order(m_Tracks.size());
    std::iota(order.begin(), order.end(), 0);
    // The winner gets the top row, and players of the same rank stay in the order of their seats.
    // The colour still follows the seat, so rows match the paths on the map.
    std::ranges::stable_sort(order, {}, [&](size_t player) { return RankOf(*m_Players[player]); });
    for (size_t line = 0; line < order.size(); ++line) {
        const int32_t left = map.MapWidth() + 8, top = static_cast<int32_t>(line) * LINE_HEIGHT;
        map.Picture().Fill(left, top, 20, LINE_HEIGHT - 2, ColourOf(order[line]));
        const auto& moments = m_Tracks[order[line]].moments;
        for (size_t i = 0; i < moments.size(); ++i) {
            const auto activity = static_cast<int32_t>(moments[i].activity);
            // Negative activities have no entry in the table of colours and must be caught before
            // it is indexed.
            map.Picture().Fill(left + 24 + static_cast<int32_t>(i) * SECOND_WIDTH, top, SECOND_WIDTH,
                               LINE_HEIGHT - 2, activity < 0 ? DEAD : ACTIVITY_COLOURS[activity]);
        }
    }
    return map.Picture().Write(file);
}

} // namespace client
