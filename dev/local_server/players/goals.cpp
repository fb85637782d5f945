/*
 * Keeps what a player strives for: missions, achievements, activity points and the awards for
 * them. Renew sets up a new player and begins each new day, after mailing what was earned and not
 * taken. Count adds a deed wherever it is asked for, and the Finish methods move on what has been
 * rewarded. These change only the player. To show it to his client, a caller copies the player
 * beforehand and hands the copy to Tell, which sends the differences.
 */
#include "local_server/players/goals.h"

#include "config/rows/text_id.h"
#include "config/tables/tab_acticity_award_config.h"
#include "config/tables/tab_login_award.h"
#include "config/tables/tab_star_bonus.h"
#include "config/tables/table_manager.h"
#include "local_server/lobby/lobby.h"
#include "local_server/players/calendar.h"
#include "local_server/players/letters.h"
#include "local_server/players/possessions.h"

#include <algorithm>
#include <chrono>
#include <iterator>

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

// These numbers go to the clients in messages, so they can't be changed on this side alone.
enum MissionState : int32_t { INCOMPLETE = 2, COMPLETE = 3, GOT_AWARD = 4 };
enum MissionType : int32_t { MAIN = 1, DAILY = 3 };
enum AchievementState : int32_t { UNGET = 1, CAN_GET = 2, COMPLETED = 3 }; // of star bonuses, too
// Not in the order of progress: OPEN is more than GOT. Compare for equality only.
enum ActivityState : int32_t { TOO_FEW = 0, GOT = 1, OPEN = 2 };

// The deed's number is the index, so the order has to be that of the enum.
constexpr const char* ICONS[] = {"Crossed", "Skull", "Crown", "Medal", "People"}; // for each deed

// What has a text for each deed, in their order.
std::string TextOf(Deed deed, int32_t firstId) {
    // With a first id of 500, the deed with number 2 gives "502".
    return std::to_string(firstId + static_cast<int32_t>(deed));
}

// The first row reads: two battles in a day bring 60 shells.
struct Mission {
    int32_t id;
    MissionType type;
    Deed deed;
    int32_t target, award, count;
    int32_t next = 0; // comes when this one is done
};
// Players keep only the id and look the row up again, so a row in use must keep its id. Two daily
// rows may share a deed, like 101 and 102; AddDaily sees to it that nobody gets both.
constexpr Mission MISSIONS[] = {
    {101, DAILY, Deed::BATTLES, 2, SHELLS, 60},        {102, DAILY, Deed::BATTLES, 4, SHELLS, 120},
    {103, DAILY, Deed::TRIBES, 3, SHELLS, 80},         {104, DAILY, Deed::TRIBES, 6, SHARDS, 10},
    {105, DAILY, Deed::TOP_FIVE, 1, SHELLS, 80},       {106, DAILY, Deed::TOP_FIVE, 2, SHARDS, 10},
    {107, DAILY, Deed::WARRIORS, 10, SHELLS, 60},      {108, DAILY, Deed::WARRIORS, 25, SHELLS, 120},
    {201, MAIN, Deed::BATTLES, 1, SHELLS, 100, 202},   {202, MAIN, Deed::BATTLES, 5, SHARDS, 20, 203},
    {203, MAIN, Deed::BATTLES, 20, CRYSTALS, 20, 204}, {204, MAIN, Deed::BATTLES, 100, CRYSTALS, 100},
    {211, MAIN, Deed::TRIBES, 5, SHELLS, 200, 212},    {212, MAIN, Deed::TRIBES, 25, SHARDS, 40, 213},
    {213, MAIN, Deed::TRIBES, 100, CRYSTALS, 60},      {221, MAIN, Deed::VICTORIES, 1, CRYSTALS, 20, 222},
    {222, MAIN, Deed::VICTORIES, 10, CRYSTALS, 100},
};
// The heads of the chains. A MAIN row is reached from here or by the next of another, as 201 leads
// to 202, 203 and 204.
constexpr int32_t FIRST_MISSIONS[] = {201, 211, 221};
// Has to stay below the number of daily deeds, now four, so that one is left over for
// ReplaceDaily.
constexpr size_t DAILY_COUNT = 3;
constexpr int32_t DAILY_ACTIVITY = 20; // points for each

// Each level gives a star.
struct Levels {
    Deed deed;
    std::vector<int32_t> targets;
};
// An achievement's id is its place in this list plus one. New ones belong at the end, or the ids
// that players have would mean other deeds.
const std::vector<Levels>& Achievements() {
    static const std::vector<Levels> s_Levels = {
        {Deed::BATTLES, {5, 20, 50, 100, 150, 250, 400, 600, 800, 1000, 1500, 2000}},
        {Deed::TRIBES, {10, 50, 200, 400, 700, 1000, 1500, 2000, 3000, 4000}},
        {Deed::VICTORIES, {1, 5, 20, 50, 100, 150, 200, 300}},
        {Deed::TOP_FIVE, {3, 15, 40, 80, 150, 250, 400, 600}},
        {Deed::WARRIORS, {50, 300, 1000, 2000, 4000, 6000, 9000, 12000, 16000}}};
    return s_Levels;
}

const Mission& RowOf(int32_t missionId) {
    // Its deed is none of the real ones, so Count and HasDeed pass over such a mission.
    static constexpr Mission NEWER{0, MAIN, Deed(-1), 0, 0, 0}; // it waits for the server that gave it
    const auto row = std::ranges::find(MISSIONS, missionId, &Mission::id);
    return row == std::end(MISSIONS) ? NEWER : *row;
}

// None for one of a newer server.
const Levels* LevelsOf(const Msg_Achievement& achievement) {
    // Id 3 gives index 2, the victories. An id of 0 wraps around to the largest size_t and fails
    // the check below like any that is too high.
    const auto row = static_cast<size_t>(achievement.Id) - 1;
    return row < Achievements().size() ? &Achievements()[row] : nullptr;
}

void Add(Player& player, const Mission& mission) {
    player.goals.missions.push_back({{},
                                     mission.id,
                                     mission.type,
                                     INCOMPLETE,
                                     TextOf(mission.deed, TextId::FIRST_GOAL),
                                     ICONS[static_cast<size_t>(mission.deed)],
                                     {{{}, mission.award, mission.count}},
                                     0,
                                     mission.target,
                                     1});
}

// Only daily missions count: a main one for battles doesn't keep a daily one for battles away.
bool HasDeed(const Player& player, Deed deed) {
    return std::ranges::any_of(player.goals.missions, [&](const Msg_MissionInfo& mission) {
        return mission.MissionType == DAILY && RowOf(mission.MissionId).deed == deed;
    });
}

// One that asks for something else than those he has. The day and the player choose, not the moment.
void AddDaily(Player& player, uint64_t choice) {
    std::vector<Mission> others;
    std::ranges::copy_if(MISSIONS, std::back_inserter(others), [&](const Mission& mission) {
        return mission.type == DAILY && !HasDeed(player, mission.deed);
    });
    // There is always something to choose from: he has at most three daily deeds here and the
    // table has four.
    Add(player, others[choice % others.size()]);
}

// Days since the start of 1970 by the local date, so a new day begins at local midnight.
int32_t Today() {
    using namespace std::chrono;
    const CalendarTime now = Calendar::LocalTime();
    return static_cast<int32_t>(sys_days(year(now.year) / now.month / now.day).time_since_epoch().count());
}

int32_t WeekOf(int32_t day) {
    // Weeks begin on Monday: day 3, a Sunday, gives 6 / 7 = 0, and day 4 gives 7 / 7 = 1.
    constexpr int32_t DAYS_FROM_MONDAY = 3; // 1970 began with a Thursday
    return (day + DAYS_FROM_MONDAY) / 7;
}

Msg_Achievement Describe(const Levels& levels, int32_t id) {
    return {{},
            id,
            UNGET,
            TextOf(levels.deed, TextId::FIRST_DEED),
            TextOf(levels.deed, TextId::FIRST_GOAL),
            ICONS[static_cast<size_t>(levels.deed)],
            0,
            levels.targets[0],
            0,
            static_cast<int32_t>(levels.targets.size()),
            false};
}

// What its next level asks for. There may be more of them than when he began.
void AimAtNext(Msg_Achievement& achievement) {
    // An achievement that this server doesn't know is left as it is.
    const Levels* levels = LevelsOf(achievement);
    if (!levels)
        return;
    const std::vector<int32_t>& targets = levels->targets;
    achievement.FullLevel = static_cast<int32_t>(targets.size());
    // The level is also the index of the next target: level 2 of the battles aims at 50. At the
    // full level there is none, so this has to return before the access below.
    if (achievement.Level >= achievement.FullLevel) {
        achievement.State = COMPLETED;
        return;
    }
    achievement.Target = targets[static_cast<size_t>(achievement.Level)];
    // Progress is never set back. With 60 battles, level 1 aims at 20 and can be taken at once,
    // level 3 aims at 100 and has to wait.
    achievement.State = achievement.Progress >= achievement.Target ? CAN_GET : UNGET;
}

// What goes with the day or the week, and was earned, comes by mail.
void SendUntaken(Player& player, bool isNewWeek) {
    Items gifts;
    for (const Msg_MissionInfo& mission : player.goals.missions) {
        if (mission.MissionType != DAILY || mission.State != COMPLETE)
            continue;
        for (const Msg_MissionAward& award : mission.Award)
            Add(gifts, award.ItemId, award.ItemCount);
        // Marks the mission as rewarded and adds its points. For a daily row it removes nothing,
        // so this loop can go on.
        Goals::FinishMission(player, mission.MissionId);
    }
    // After the missions, whose points may just have opened further awards.
    for (const bool isWeekly : {false, true})
        for (const Msg_ActivityAward& award : Goals::ActivityAwards(player, isWeekly))
            if (award.State == OPEN && (isNewWeek || !isWeekly)) {
                const Tab_ActicityAwardConfig* row = TableManager::GetActicityAwardConfigByID(award.Id, 0);
                Add(gifts, row->ItemId, row->ItemCount);
            }
    // The mail is the only place where these gifts are, so it has to be sent before the day's
    // state is cleared.
    if (!gifts.empty())
        SendMail(player, TextId::AWARDS_LEFT, TextId::AWARDS_LEFT_WORDS, gifts);
}

} // namespace

void Goals::Renew(Player& player) {
    constexpr int32_t WEEKLY_DOUBLE_EXP = 3;
    const int32_t today = Today();
    PlayerGoals& goals = player.goals;
    // No achievements means a new player. Later calls leave his main missions to FinishMission.
    if (goals.achievements.empty()) {
        for (const Levels& levels : Achievements())
            goals.achievements.push_back(
                Describe(levels, static_cast<int32_t>(goals.achievements.size()) + 1));
        for (const int32_t id : FIRST_MISSIONS)
            Add(player, RowOf(id));
    }
    // If today is 100, a stored 150 becomes 100 and the next day begins with 101. A stored 101 is
    // left alone, and he gets a new day with 102.
    if (goals.day > today + 1) // the clock was ahead once, which must not stop the days until then
        goals.day = today;
    if (goals.day >= today) // whoever sets the clock back gets no day again
        return;
    // Every day, because the list of targets may have grown: who had completed an achievement then
    // gets a next level.
    std::ranges::for_each(goals.achievements, &AimAtNext);
    // Has to be asked before goals.day is overwritten.
    const bool isNewWeek = WeekOf(goals.day) != WeekOf(today);
    // Reads the missions, points and taken awards of the old day, so it must come before all that
    // is cleared below.
    SendUntaken(player, isNewWeek);
    goals.day = today;
    std::erase_if(goals.missions, [](const Msg_MissionInfo& each) { return each.MissionType == DAILY; });
    // If guid + today * 3 is 10, the first choice is 10 % 8 = 2, mission 103. Without the tribes
    // six rows are left and 11 % 6 = 5 gives 108, then four rows and 12 % 4 = 0 give 101. The
    // factor 3 keeps the choices of two days apart.
    for (size_t i = 0; i < DAILY_COUNT; ++i)
        AddDaily(player, player.guid + static_cast<uint64_t>(today) * 3 + i);
    goals.canReplaceMission = true;
    goals.dailyActivity = 0;
    // Daily awards can be taken again each day, weekly ones with a new week. Ids that have left
    // the table are dropped.
    std::erase_if(goals.takenActivityAwards, [&](int32_t id) {
        const Tab_ActicityAwardConfig* row = TableManager::GetActicityAwardConfigByID(id, 0);
        return isNewWeek || !row || !row->IsWeeklyActivity;
    });
    if (isNewWeek) {
        goals.weeklyActivity = 0;
        player.weeklyDoubleExp = WEEKLY_DOUBLE_EXP;
    }
    const std::vector<int32_t> awards = TableManager::GetLoginAwardKeysList();
    const auto last = std::ranges::find(awards, goals.loginAward);
    // One step on in the table, whether or not the last award was taken. After the last key, or
    // one that is no longer there, it begins again with the first; -1 stands for an empty table.
    goals.loginAward = awards.empty()                                     ? -1
                       : last == awards.end() || last + 1 == awards.end() ? awards[0]
                                                                          : last[1];
    goals.hasLoginAward = false;
}

// Changes only the player. A caller who wants the client to know uses Tell afterwards.
void Goals::Count(Player& player, Deed deed, int32_t times) {
    for (Msg_MissionInfo& mission : player.goals.missions)
        if (mission.State == INCOMPLETE && RowOf(mission.MissionId).deed == deed) {
            // Stops at the target, so the comparison below may ask for equality: 3 of 4 and two
            // more give 4, COMPLETE.
            mission.Process = std::min(mission.Process + times, mission.Target);
            mission.State = mission.Process == mission.Target ? COMPLETE : INCOMPLETE;
        }
    for (Msg_Achievement& achievement : player.goals.achievements)
        if (const Levels* levels = LevelsOf(achievement); levels && levels->deed == deed) {
            achievement.Progress += times; // goes on while an award waits
            // Only from UNGET, so that a completed achievement isn't opened again by further
            // deeds.
            if (achievement.State == UNGET && achievement.Progress >= achievement.Target)
                achievement.State = CAN_GET;
        }
}

// The pointer leads into the player's list and is good only until missions are added or removed.
const Msg_MissionInfo* Goals::Find(const Player& player, int32_t missionId) {
    const auto found = std::ranges::find(player.goals.missions, missionId, &Msg_MissionInfo::MissionId);
    return found == player.goals.missions.end() ? nullptr : &*found;
}

// Once a day, as only Renew allows it again, and not for a mission that is complete or rewarded.
bool Goals::ReplaceDaily(LobbySession& session, int32_t missionId) {
    Player& player = session.Me();
    const Msg_MissionInfo* mission = Find(player, missionId);
    if (!player.goals.canReplaceMission || !mission || mission->MissionType != DAILY ||
        mission->State != INCOMPLETE)
        return false;
    player.goals.canReplaceMission = false;
    // Added while the old one is still there, so that its deed is ruled out for the new one. The
    // list may move in memory by this, so from here on only the id is used and not the pointer.
    AddDaily(player, static_cast<uint64_t>(session.Home().Random(1000)));
    std::erase_if(player.goals.missions,
                  [&](const Msg_MissionInfo& each) { return each.MissionId == missionId; });
    return true;
}

// The caller has to know that the player has this mission and that it is complete; neither is
// checked here. The award itself isn't given here, only the state moves on.
void Goals::FinishMission(Player& player, int32_t missionId) {
    const auto mission = std::ranges::find(player.goals.missions, missionId, &Msg_MissionInfo::MissionId);
    const Mission& row = RowOf(missionId);
    mission->State = GOT_AWARD;
    if (row.type == DAILY) {
        // A rewarded daily mission stays in the list until the next day, so its deed isn't drawn
        // again before that.
        player.goals.dailyActivity += DAILY_ACTIVITY;
        player.goals.weeklyActivity += DAILY_ACTIVITY;
    } else {
        // The iterator is dead after this, but row refers to the constant table and still names
        // the successor.
        player.goals.missions.erase(mission);
        if (row.next)
            Add(player, RowOf(row.next));
    }
}

// The achievement has to exist, and whether its award was due is for the caller to check. The next
// level may be open at once.
void Goals::FinishAchievement(Player& player, int32_t achievementId) {
    Msg_Achievement& achievement =
        *std::ranges::find(player.goals.achievements, achievementId, &Msg_Achievement::Id);
    ++achievement.Level;
    AimAtNext(achievement);
}

std::vector<Msg_ActivityAward> Goals::ActivityAwards(const Player& player, bool isWeekly) {
    std::vector<Msg_ActivityAward> awards;
    for (auto [id, rows] : TableManager::GetActicityAwardConfig()) {
        if ((rows[0]->IsWeeklyActivity != 0) != isWeekly)
            continue;
        const int32_t points = isWeekly ? player.goals.weeklyActivity : player.goals.dailyActivity;
        // Looked at before the points, so an award that was taken shows as GOT however many there
        // are. With 40 points, an untaken one for 20 is OPEN and one for 60 is TOO_FEW.
        const bool isTaken = std::ranges::count(player.goals.takenActivityAwards, id) > 0;
        awards.push_back({{}, id, isTaken ? GOT : points >= rows[0]->TargetActivity ? OPEN : TOO_FEW});
    }
    return awards;
}

// The highest target among the daily awards, or 0 if the table has none.
int32_t Goals::TargetActivity() {
    int32_t target = 0;
    for (auto [id, rows] : TableManager::GetActicityAwardConfig())
        if (!rows[0]->IsWeeklyActivity)
            target = std::max(target, rows[0]->TargetActivity);
    return target;
}

// Main and daily missions count alike. Achievements and star bonuses are left out, as they don't
// travel in the messages that carry this.
bool Goals::CanGetAward(const Player& player) {
    const auto isOpen = [](const Msg_ActivityAward& award) { return award.State == OPEN; };
    return std::ranges::count(player.goals.missions, COMPLETE, &Msg_MissionInfo::State) > 0 ||
           std::ranges::any_of(ActivityAwards(player, false), isOpen) ||
           std::ranges::any_of(ActivityAwards(player, true), isOpen);
}

Msg_StarBonusInfo Goals::Stars(const Player& player) {
    Msg_StarBonusInfo info;
    // One star for each level reached: levels 2, 1 and 0 make 3 stars, and a bonus for 3 can be
    // taken.
    for (const Msg_Achievement& achievement : player.goals.achievements)
        info.Stars += achievement.Level;
    for (auto [id, rows] : TableManager::GetStarBonus()) {
        const bool isTaken = std::ranges::count(player.goals.takenStarBonuses, id) > 0;
        info.StarBonus.push_back({{},
                                  id,
                                  isTaken                          ? COMPLETED
                                  : info.Stars >= rows[0]->StarNum ? CAN_GET
                                                                   : UNGET});
        info.FullStar = std::max(info.FullStar, rows[0]->StarNum);
    }
    return info;
}

// Sends the whole state without comparing. It is for changes that touch no mission, which Tell
// wouldn't notice.
void Goals::TellActivity(LobbySession& session) {
    const Player& player = session.Me();
    Msg_Lobby2Client_UpdateMissionData data;
    data.TargetActivity = TargetActivity();
    data.CurrentDailyActivity = player.goals.dailyActivity;
    data.CurrentWeeklyActivity = player.goals.weeklyActivity;
    data.DailyActivityAwards = ActivityAwards(player, false);
    data.WeeklyActivityAwards = ActivityAwards(player, true);
    data.CanRefresh = player.goals.canReplaceMission;
    data.CanGetAward = CanGetAward(player);
    session.Send(data);
}

// `before` has to be a copy from before the change. Points and awards in each message are those of
// now, also where the mission is an old one.
void Goals::Tell(LobbySession& session, const Player& before) {
    using Update = Msg_Lobby2Client_UpdateMission;
    const Player& player = session.Me();
    const auto tell = [&](const Msg_MissionInfo& mission, Update::ModifiedType type) {
        session.Send(Update{{},
                            mission,
                            TargetActivity(),
                            player.goals.dailyActivity,
                            player.goals.weeklyActivity,
                            ActivityAwards(player, false),
                            ActivityAwards(player, true),
                            type,
                            CanGetAward(player)});
    };
    // Sent from the old copy, since the player no longer has the mission.
    for (const Msg_MissionInfo& mission : before.goals.missions)
        if (!Find(player, mission.MissionId))
            tell(mission, Update::ModifiedType::DELETE);
    for (const Msg_MissionInfo& mission : player.goals.missions) {
        const Msg_MissionInfo* old = Find(before, mission.MissionId);
        if (!old || old->State != mission.State || old->Process != mission.Process)
            tell(mission, Update::ModifiedType::UPDATE); // clients add one that they don't have
    }
    // Compared by position, which works because achievements are only ever added at the end here
    // and never reordered.
    for (size_t i = 0; i < player.goals.achievements.size(); ++i) {
        const Msg_Achievement& now = player.goals.achievements[i];
        // The size is asked first, so that an achievement that `before` lacks is sent as new and
        // not looked up there.
        if (i >= before.goals.achievements.size() || before.goals.achievements[i].Progress != now.Progress ||
            before.goals.achievements[i].Level != now.Level ||
            before.goals.achievements[i].State != now.State)
            session.Send(Msg_Lobby2Client_UpdateAchievementInfo{{}, now, Stars(player)});
    }
}

} // namespace client
