// What follows the lobby server's messages about items, missions, achievements and awards.

#include "event/event_define.h"
#include "event/show_actions.h"
#include "event/tell_scripts.h"
#include "lobby/statistics_host.h"
#include "lobby/user_game_data.h"
#include "net/lobby/lobby_handlers.h"
#include "net/net_host.h"

namespace client {

using namespace ClientLobbyCSharpMessage;

namespace {

// Everything is stored before the scripts are told, so a panel that reads the data on the event
// finds the new values.
void OnUpdateBackpackItems(const Msg_Lobby2Client_UpdateBackpackItems& msg) {
    UserGameData& data = UserGameData::Instance();
    data.BackpackItemMgr().SetBackpackItems(msg.BackpackItems, false, msg.Source);
    data.Diamond = msg.Diamond;
    data.Lv = msg.Level;
    data.Gold = msg.Gold;
    data.Exp = msg.Exp;
    TellScripts(CLEventDefine::UI_MainUIPanel_SetPlayerInfo);
    TellScripts(CLEventDefine::UI_BackpackPanel_UpdateItemDataList, {msg.Gold});
    TellScripts(CLEventDefine::UI_GloblePanel_UpdateUserData);
}

void OnGainItemResult(const Msg_Lobby2Client_GainItemResult& msg) {
    // The panel is asked for by its name alone, so what was gained has to be in place first.
    UserGameData::Instance().BackpackItemMgr().SetGainedItems(msg.BackpackItemUnits);
    QueueShow(Show::UiShow{"GainItemMessageBoxPanel"});
}

void OnOpenSupplyBox(const Msg_Lobby2Client_ResponseOpenSupplyBox& msg) {
    // The event carries no cards; they have to be stored before it goes out.
    UserGameData::Instance().BackpackItemMgr().SetUpdateProfCardsMsg(msg.BackpackItems);
    TellScripts(CLEventDefine::UI_NewBoxOpenPanel_UpdateSupplyBoxCrad);
}

void OnIconFrameRemoved(const Msg_Lobby2Client_IconFrameRemoved& msg) {
    // The id is taken over as it comes, whatever the player had before.
    UserGameData::Instance().IconBgId = msg.IconFrameId;
    TellScripts(CLEventDefine::UI_MainUIPanel_SetPlayerInfo);
}

void OnGetAdReward(const Msg_Lobby2Client_GetAdRewardResult& msg) {
    const bool isSuccess = msg.Type == Msg_Lobby2Client_GetAdRewardResult::ResultType::SUCESS;
    // The count is taken over after a failure, too; the host learns the outcome from the flag.
    UserGameData::Instance().TodaySeeAdCount = msg.TodaySeeAdCount;
    NetHost::Instance().HandleGetAdReward(isSuccess, msg.Diamond, msg.TodaySeeAdCount);
}

void OnUseDoubleExp(const Msg_Lobby2Client_ResponseUseWeeklyDoubleExp& msg) {
    using M = Msg_Lobby2Client_ResponseUseWeeklyDoubleExp;
    // A refusal changes nothing and raises no event here.
    if (msg.UseResult != M::UseResultCode::SUCCESS)
        return;
    // Only the weekly kind is marked as used. The other kinds just lead to the update event below.
    if (msg.UseType == M::DoubleExpType::WEEKLY)
        UserGameData::Instance().SetUseWeeklyDoubleExpSuccessfully();
    CCEventDefine::UI_UpdateDoubleExp.Enqueue(true);
}

void OnGetLoginAward(const Msg_Lobby2Client_ResponseGetLoginAward& msg) {
    // A refusal leaves the state as it was, but the panel hears of both outcomes.
    if (msg.Result)
        UserGameData::Instance().SetGetLoginAwardStateSuccessfully();
    TellScripts(CLEventDefine::UI_LoginAwardMessageBoxPanel_SetGetAwardResult, {msg.Result, msg.Completed});
}

// Takes over one changed mission together with the activity values. The scripts are told last,
// when the mission, the award flag and the award lists belong to the same message.
void OnUpdateMission(const Msg_Lobby2Client_UpdateMission& msg) {
    MissionManager& missions = UserGameData::Instance().MissionMgr();
    missions.UpdateMission(msg.CurrentDailyActivity, msg.CurrentWeeklyActivity, msg.TargetActivity,
                           msg.ModifiedMission, msg.UpdateType);
    missions.SetCanGetAward(msg.CanGetAward);
    missions.SetActivityAwards(msg.DailyActivityAwards, msg.WeeklyActivityAwards);
    TellScripts(CLEventDefine::UI_MissionPanel_UpdateMissions);
    TellScripts(CLEventDefine::UI_MainUIPanel_SetMissionRedPoint);
}

void OnUpdateMissionData(const Msg_Lobby2Client_UpdateMissionData& msg) {
    UserGameData& data = UserGameData::Instance();
    // The manager gets the whole message here, unlike in OnUpdateMission, which passes a single
    // mission.
    data.MissionMgr().UpdateMissionData(msg);
    data.MissionMgr().SetActivityAwards(msg.DailyActivityAwards, msg.WeeklyActivityAwards);
    // The same count that OnGetAdReward sets; whichever message comes later wins.
    data.TodaySeeAdCount = msg.TodaySeeAdCount;
    TellScripts(CLEventDefine::UI_MissionPanel_UpdateMissions);
    TellScripts(CLEventDefine::UI_MainUIPanel_SetMissionRedPoint);
}

void OnRefeshDailyMission(const Msg_Lobby2Client_ResponseRefeshDailyMission& msg) {
    // After a refusal the old mission stays and the mission panel hears nothing. The waiting panel
    // is still told, since Dispatch does that once the handler has returned.
    if (!msg.RefeshResult)
        return;
    UserGameData::Instance().MissionMgr().SetRefreshNewMissionInfo(msg);
    UserGameData::Instance().MissionMgr().SetCanRefresh(msg.CanRefresh);
    TellScripts(CLEventDefine::UI_MissionPanel_RefreshDailyMissionResult);
}

// Only the statistics are told, and only of a success; the mission data isn't touched here.
void OnGetMissionAward(const Msg_Lobby2Client_ResponseGetMissionAward& msg) {
    if (msg.GetResult)
        StatisticsHost::Instance().CompleteMission(msg.MissionId);
}

void OnGetActivityAward(const Msg_Lobby2Client_ResponseGetActivityAward& msg) {
    MissionManager& missions = UserGameData::Instance().MissionMgr();
    // The result is stored whether or not the award was given, and so are the flag and the award's
    // state, which are the server's in both cases. Both events follow either way.
    missions.SetGetActivityAward(msg.GetResult);
    missions.SetCanGetAward(msg.CanGetAward);
    missions.UpdateActivityAwardState(msg.ActivityAwardId, msg.ActivityAwardState);
    TellScripts(CLEventDefine::UI_MainUIPanel_SetMissionRedPoint);
    TellScripts(CLEventDefine::UI_MissionPanel_UpdateMissions);
}

// Stores the star bonus first and then passes on the whole message; the handler itself raises no
// event.
void OnUpdateAchievementInfo(const Msg_Lobby2Client_UpdateAchievementInfo& msg) {
    AchievementManager& achievements = UserGameData::Instance().AchievementMgr();
    achievements.SetCurrentStarBonus(msg.StarBonusInfo);
    achievements.UpdateAchievementInfo(msg);
}

void OnGetStarBonus(const Msg_Lobby2Client_ResponseGetStarBonus& msg) {
    const bool isGranted = msg.Result == Msg_Lobby2Client_ResponseGetStarBonus::ResultType::SUCCESS;
    // A refusal leaves the stored bonus alone, and the scripts get false instead of true.
    if (isGranted)
        UserGameData::Instance().AchievementMgr().SetCurrentStarBonus(msg.StarBonusInfo);
    TellScripts(CLEventDefine::UI_MissionPanel_UpdateAchievementStarBonus, {isGranted});
}

// Their effects come in messages of their own; the waiting panel still hears of them.
template <AMessage M>
void OnAnswer(const M&) {}

} // namespace

// Each id comes from the type of the handler's parameter, so changing that type changes which
// message arrives. The lobby system registers these after the lobby handlers, and a later entry
// for an id replaces the earlier one: a message belongs in only one of the two sets.
void RegisterRewardHandlers(MessageDispatch& dispatch) {
    dispatch.Register<&OnUpdateBackpackItems>();
    dispatch.Register<&OnGainItemResult>();
    dispatch.Register<&OnOpenSupplyBox>();
    dispatch.Register<&OnIconFrameRemoved>();
    dispatch.Register<&OnGetAdReward>();
    dispatch.Register<&OnUseDoubleExp>();
    dispatch.Register<&OnGetLoginAward>();
    dispatch.Register<&OnUpdateMission>();
    dispatch.Register<&OnUpdateMissionData>();
    dispatch.Register<&OnRefeshDailyMission>();
    dispatch.Register<&OnGetMissionAward>();
    dispatch.Register<&OnGetActivityAward>();
    dispatch.Register<&OnUpdateAchievementInfo>();
    dispatch.Register<&OnGetStarBonus>();
    // These do nothing but must be registered: for an id without a handler Dispatch returns before
    // it tells the waiting panel, which would then never hear of the answer.
    dispatch.Register<&OnAnswer<Msg_Lobby2Client_ResponseUseItem>>();
    dispatch.Register<&OnAnswer<Msg_Lobby2Client_ResponseSellItem>>();
    dispatch.Register<&OnAnswer<Msg_Lobby2Client_ResponseGetAchivementAward>>();
}

} // namespace client
