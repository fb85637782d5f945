// What follows each message of the battle server.

#include "net/room/room_handlers.h"

#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"
#include "core/ombrevin/time_utility.h"
#include "event/event_define.h"
#include "event/tell_scripts.h"
#include "lobby/user_game_data.h"
#include "net/net_work_manager.h"
#include "net/room/room_network_system.h"
#include "script/byte_buffer.h"

namespace client {

using namespace ClientBattleCSharpMessage;

namespace {

RoomNetworkSystem& Connection() {
    return RoomNetworkSystem::Instance();
}

void OnPong(const Msg_Pong& msg) {
    Connection().OnPong(Ombrevin::TimeUtility::GetLocalMilliseconds(), msg.SendPingTime);
}

void OnShakeHandsRet(const Msg_ShakeHandsRet& msg) {
    Connection().OnShakeHandsRet(static_cast<ConnectServerResult>(msg.Result));
}

void OnBattleInfo(const Msg_Battle2Client_RequestBattleInfoResult& msg) {
    using Error = Msg_Battle2Client_RequestBattleInfoResult::ErrorNoEnum;
    // A battle that has already started is open too: the player enters it late and has to catch
    // up.
    const bool isOpen = msg.ErrorNo == Error::SUCCESS || msg.ErrorNo == Error::BATTLE_STARTED;
    if (!isOpen)
        LogUtil::DebugLog(msg.ErrorNo == Error::BATTLE_FINISHED ? "Connect failed,  battle finished!!!"
                                                                : "Connect failed, unknonw error!!!");
    // Beyond the lobby's scene the battle is loading or running. An answer that comes then must
    // neither seed the random numbers anew nor fill the players' data again.
    if (!NetHost::Instance().IsOnLobbyScene())
        return;
    if (!isOpen)
        return Connection().QuitBattleServer();
    LogUtil::GenerateLogName();
    // The server's seed is set before the data is filled, so that whatever draws from this
    // generator afterwards follows the server's sequence.
    Singleton<SeedRandom>::GetInstance()->SetSeed(msg.Seed);
    CombatManager::Instance().InitChooseDataByMsg(msg);
    TellScripts(CLEventDefine::UI_MainUIPanel_AllUserReady);
    // Remembers a late entry until OnAllUsersEnter, which turns it into a reconnect.
    Singleton<LockstepReconnector>::GetInstance()->SetSceneLoading(msg.ErrorNo == Error::BATTLE_STARTED);
}

// Whoever is there himself reads whom the battle waits for; nobody, once it begins.
void TellWhoIsAwaited(const std::string& name) {
    GameEventDispatch::DispatchEventToLWithLuaTabName("UIRootControl", "ShowAwaited", name);
}

void OnAllUsersLoadingPercent(const Msg_Battle2Client_AllUsersLoadingPercent& msg) {
    using Loading = Msg_Battle2Client_AllUsersLoadingPercent::Msg_UserLoadingPercent;
    constexpr int32_t ALL = 100;
    // A copy, because the own entry is taken out and the message is const.
    std::vector<Loading> others = msg.UserLoadPercent;
    const TribeChooseData* own =
        CombatManager::Instance().GetTribeChooseDataContainer().GetMainPlayerTribeChooseData();
    std::erase_if(others, // he is there, though the server may not have heard it yet
                  [&](const Loading& each) { return own && each.UserId == own->ObjId; });
    // Of 40, 100 and 70 percent the 40 is found; among equals the first in the list. When nobody
    // but the player himself is listed, there is no slowest and nothing is told.
    const auto slowest = std::ranges::min_element(others, {}, &Loading::Percent);
    if (slowest == others.end())
        return;
    LogUtil::DebugLog("the slowest to load is {0} with {1} percent", slowest->Name.Get(), slowest->Percent);
    // If even the slowest has 100 percent, nobody is awaited. A player who is still loading
    // himself isn't told either.
    if (slowest->Percent < ALL && Connection().IsWaitingForOthers())
        TellWhoIsAwaited(slowest->Name.Get());
}

// Only lets the loaded scene begin. The turns start later, with OnAllUsersEnter.
void OnAllUsersLoadingFinished(const Msg_Battle2Client_AllUsersLoadingFinished&) {
    Connection().SetEntryStep(RoomNetworkSystem::EntryStep::NONE);
    NetHost::Instance().EnableNextSceneActivation();
}

void OnAllUsersEnter(const Msg_Battle2Client_AllUsersEnter&) {
    Connection().SetEntryStep(RoomNetworkSystem::EntryStep::NONE);
    LockstepManager::Instance().StartLockstep();
    LockstepReconnector& reconnector = *Singleton<LockstepReconnector>::GetInstance();
    // True for who entered a battle that had already started. The mark is handed over from loading
    // to reconnecting, once, so that a later battle doesn't inherit it.
    if (reconnector.SceneLoading()) {
        reconnector.SetSceneLoading(false);
        reconnector.SetReconnecting(true);
    }
}

void OnLuaMessage(const Msg_Battle2Client_LuaMessage& msg) {
    GameEventDispatch::DispatchEventToLWithLuaTabName("LuaNetwork", "ReceiveBattleMessage", msg.Id,
                                                      ByteBuffer(msg.Msg));
}

// The line is closed first and its tips are taken away, then the player is told. He stays on the
// scene until he confirms, and only that leads him to the lobby.
void OnKickUser(const Msg_Battle2Client_KickUser&) {
    Connection().QuitBattleServer();
    NetHost::Instance().CloseTips();
    NetWorkManager::Instance().Insist(NetWorkType::TYPE_ROOM, TextId::BATTLE_LOST,
                                      [] { NetHost::Instance().ChangeToLobbyScene(); });
}

void OnQuitVoiceRoom(const Msg_Battle2Client_QuitVoiceRoomNotify& msg) {
    NetHost::Instance().RemoveVoiceMemberGuid(msg.MemberId, msg.Guid);
}

// Handles three audiences: the scripts if it is the player himself, the data of everybody who was
// chosen for the battle, and the display for his team. The mark in the data is only ever added, so
// a message about one player doesn't clear that of another.
void OnUseDoubleExp(const Msg_Battle2Client_UseDoubleExp& msg) {
    constexpr int32_t MILLISECONDS = 3000;
    if (msg.UserGuid == UserGameData::Instance().Guid)
        TellScripts("OwnExpDoubled");
    // Who is about to enter hears it before there is anything that shows it.
    for (TribeChooseData& player :
         CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList())
        player.IsExpDoubled |= player.Guid == msg.UserGuid;
    // Only members of the own team are searched, so a player of another team gets no text. It is
    // shown for three seconds.
    for (const PlayerCombatData* player :
         CombatManager::Instance().PlayerCombatDataContainer().GetMainPlayerTeamDataList())
        if (player->Guid == msg.UserGuid)
            CCEventDefine::UI_UseDoubleExp.Enqueue(
                {.ObjId = player->ObjId,
                 .Text = TextHelper::GetStrDicByID(TextId::DOUBLE_EXPERIENCE),
                 .Duration = MILLISECONDS});
}

} // namespace

// Hands a batch to the lockstep in the order in which it lists its turns and their commands, and
// reports to the reconnector once at the end.
void ReceiveTurns(const TurnBatch& batch) {
    // Being shared by all calls, it serves one thread at a time, and each command overwrites the
    // one before.
    static Msg_LockStepAction s_Action; // keeps its memory
    LockstepManager& lockstep = LockstepManager::Instance();
    for (const TurnBatch::Turn& turn : batch.Turns()) {
        // A turn in which nobody did anything is passed on as well, or the lockstep would not
        // learn that it has come.
        if (turn.count == 0)
            lockstep.ReceiveEmptyTurn(turn.id);
        for (const TurnBatch::Command& command : batch.CommandsOf(turn)) {
            s_Action.ObjId = command.objId;
            s_Action.CmdType = command.type;
            // Only the first paramCount values are meant. The assignment also sets the length:
            // after a command with three parameters, one with a single parameter leaves just that
            // one.
            s_Action.CmdParams.assign(command.params.begin(), command.params.begin() + command.paramCount);
            lockstep.ReceiveLockstepCmd(s_Action, turn.id);
        }
    }
    // Comes after the turns have been delivered. A batch with turns 7, 8 and 9 reports a count of
    // 3 and the last id 9; an empty one reports 0 and 0, so the count must be read before the id.
    Singleton<LockstepReconnector>::GetInstance()->OnTurnsReceived(
        batch.TargetId(), batch.Turns().size(), batch.Turns().empty() ? 0 : batch.Turns().back().id);
}

// The handler is all that Register is given, so its parameter type has to tell which message it
// serves. A new handler needs its line here. ReceiveTurns isn't listed, as it takes a whole batch
// and not a message.
void RegisterRoomHandlers(MessageDispatch& dispatch) {
    dispatch.Register<&OnPong>();
    dispatch.Register<&OnShakeHandsRet>();
    dispatch.Register<&OnBattleInfo>();
    dispatch.Register<&OnAllUsersLoadingPercent>();
    dispatch.Register<&OnAllUsersLoadingFinished>();
    dispatch.Register<&OnAllUsersEnter>();
    dispatch.Register<&OnLuaMessage>();
    dispatch.Register<&OnKickUser>();
    dispatch.Register<&OnQuitVoiceRoom>();
    dispatch.Register<&OnUseDoubleExp>();
}

} // namespace client
