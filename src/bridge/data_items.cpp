/*
 * Opens the signed-in player's backpack, missions and achievements to scripts. Reads start at
 * UserGameData, go to one of its three managers and call a getter there, either as a copied answer
 * (Ask) or as a view of the manager's own list (Live). Requests go to the lobby message sender
 * instead. ExposeItemData binds both kinds by script name.
 */
#include "bridge/bridge.h"
#include "bridge/signed_in_player.h"
#include "config/tables/tab_buy_box.h"
#include "net/lobby/lobby_msg_sender.h"

#include <algorithm>

// What lobby scripts read and ask of the backpack, missions and achievements.
namespace client {

namespace {

using U = UserGameData;
using Items = BackpackItemManager;
using Missions = MissionManager;
using Achievements = AchievementManager;
using Sender = LobbyMsgSender;

// One getter of the player's manager, as a function.
template <auto Manager, auto Getter>
auto Ask() {
    // The plain auto return type drops references, so a script gets a copy of the answer as it is
    // now. Getter must take no arguments.
    return ((U::Instance().*Manager)().*Getter)();
}
// Shorthands for each manager. They already hold a function's address, which is why the table uses
// them without an ampersand.
template <auto Getter>
constexpr auto OfItems = &Ask<&U::BackpackItemMgr, Getter>;
template <auto Getter>
constexpr auto OfMissions = &Ask<&U::MissionMgr, Getter>;
template <auto Getter>
constexpr auto OfAchievements = &Ask<&U::AchievementMgr, Getter>;

// The player's own list, which lasts as long as the client: it follows what the server tells.
template <auto Manager, auto Getter>
auto Live() {
    // The getter has to return a reference: the address of records is handed out, and that of a
    // temporary would dangle after the return. The owner is null because no script object has to
    // be kept alive for the list.
    const auto& records = ((U::Instance().*Manager)().*Getter)();
    return ScriptPart<std::remove_reference_t<decltype(records)>>(nullptr, &records);
}
template <auto Getter>
constexpr auto LiveItems = &Live<&U::BackpackItemMgr, Getter>;
template <auto Getter>
constexpr auto LiveMissions = &Live<&U::MissionMgr, Getter>;
template <auto Getter>
constexpr auto LiveAchievements = &Live<&U::AchievementMgr, Getter>;

int32_t GetBackpackItemCountByID(int32_t id) {
    const std::vector<BackpackItemPtr>& items = U::Instance().BackpackItemMgr().BackpackItems();
    // Compares ItemId through the projection, which reads through each entry, so the list must not
    // hold null ones. The count is that of the first match, and an id that is not in the backpack
    // gives 0.
    const auto item = std::ranges::find(items, id, [](const auto& each) { return each->ItemId; });
    return item == items.end() ? 0 : (*item)->ItemCount;
}

// The missions are chosen by the player's level at the time of the call and returned as a list of
// their own. Unlike the Live lists, it does not follow later changes, so scripts have to ask
// again.
std::vector<MissionInfoPtr> GetMissions() {
    return U::Instance().MissionMgr().CurrentShowMissions(U::Instance().Lv);
}

// The id is not checked here; the manager decides what an unknown one gives.
MissionInfoPtr GetActivityMissionById(int32_t id) {
    return U::Instance().MissionMgr().GetMissionInfo(id);
}

} // namespace

void ExposeItemData() {
    struct C {};
    // Entries with Live give scripts the manager's list itself, and those with Of give a single
    // answer. Script names may differ from the getters behind them: both the mission and the
    // achievement manager have a CanGetAward, so the latter is exposed as CanGetAchievementAward.
    // The SendMsg entries point straight at the sender's functions, so their arguments are those
    // of the sender.
    static constexpr ScriptMember members[] = {
        SCRIPT_CALL(C, "GetBackpackItems", LiveItems<&Items::BackpackItems>),
        SCRIPT_CALL(C, "GetBackpackItemCountByID", &GetBackpackItemCountByID),
        SCRIPT_CALL(C, "GetSupplyBoxProCards", LiveItems<&Items::ProfCards>),
        SCRIPT_CALL(C, "GetSupplyBoxShopItems", &Items::SupplyBoxAllShopItems),
        SCRIPT_CALL(C, "GetGainedItems", OfItems<&Items::GainedItems>),
        SCRIPT_CALL(C, "SendMsgUpdateItemBeLookOveredState", &Sender::SendItemBeLookOveredMessage),
        SCRIPT_CALL(C, "SendMsgRequestUseItem", &Sender::SendRequestUseItemMessage),
        SCRIPT_CALL(C, "SendMsgRequestSellItem", &Sender::SendRequestSellItemMessage),
        SCRIPT_CALL(C, "SendMsgOpenSupplyBox", &Sender::SendRequestOpenSupplyBoxMessage),

        SCRIPT_CALL(C, "GetMissions", &GetMissions),
        SCRIPT_CALL(C, "GetActivityMissionById", &GetActivityMissionById),
        SCRIPT_CALL(C, "SendMsgRefreshMission", &Sender::SendRefeshDailyMissionMessage),
        SCRIPT_CALL(C, "SendMsgGetMissionAward", &Sender::SendRequestGetMissionAwardMessage),
        SCRIPT_CALL(C, "SendMsgGetActivityAward", &Sender::SendRequestGetActivityAwardMessage),
        SCRIPT_CALL(C, "GetCurrentDailyActivity", OfMissions<&Missions::CurrentDailyActivity>),
        SCRIPT_CALL(C, "GetCurrentWeeklyActivity", OfMissions<&Missions::CurrentWeeklyActivity>),
        SCRIPT_CALL(C, "GetDailyActivityAwards", LiveMissions<&Missions::DailyActivityAwards>),
        SCRIPT_CALL(C, "GetWeeklyActivityAwards", LiveMissions<&Missions::WeeklyActivityAwards>),
        SCRIPT_CALL(C, "GetActivityMax", OfMissions<&Missions::ActivityMax>),
        SCRIPT_CALL(C, "IsGetActivityAward", OfMissions<&Missions::GetActivityAward>),
        SCRIPT_CALL(C, "CanGetAward", OfMissions<&Missions::CanGetAward>),
        SCRIPT_CALL(C, "GetRefreshNewMission", OfMissions<&Missions::NewMissionInfo>),
        SCRIPT_CALL(C, "CanRefresh", OfMissions<&Missions::CanRefresh>),
        SCRIPT_CALL(C, "CanGetActMissioAward", OfMissions<&Missions::CanGetActMissionAward>),

        SCRIPT_CALL(C, "GetAchievements", LiveAchievements<&Achievements::Achievements>),
        SCRIPT_CALL(C, "SendMsgGetAchievementAward", &Sender::SendRequestGetAchievementAwardMessage),
        SCRIPT_CALL(C, "CanGetAchievementAward", OfAchievements<&Achievements::CanGetAward>),
        SCRIPT_CALL(C, "GetStarBonusInfos", LiveAchievements<&Achievements::StarBonusInfos>),
        SCRIPT_CALL(C, "GetCurrentStars", OfAchievements<&Achievements::Stars>),
        SCRIPT_CALL(C, "GetFullStar", OfAchievements<&Achievements::FullStar>),
        SCRIPT_CALL(C, "SendMsgGetStarBonus", &Sender::SendRequestGetStarBonus),
    };
    Expose<C>("Game.Lua.LuaDataUtil", members);
}

} // namespace client
