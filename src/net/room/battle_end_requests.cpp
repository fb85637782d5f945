// The lobby hears of a battle's end by requests that go out again and again until it answers.

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "engine/scene/coroutine_helper.h"
#include "event/event_define.h"
#include "event/game_event_dispatch.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"
#include "net/room/battle_reports.h"
#include "net/room/room_network_system.h"

namespace client {

namespace {

constexpr const char* SETTLEMENT_ROUTINE = "SendRequestBattleSettlement";
constexpr const char* RESULT_ROUTINE = "SendRequestCombatResultMsg";

bool s_IsRequested = false;

// The lobby answers with what the battle server has heard.
bool IsAnyLineLost() {
    return !LobbyNetworkSystem::Instance().IsSignedIn() ||
           (CombatUtil::IsShared() && !RoomNetworkSystem::Instance().CanSendMessage());
}

void TellThatWaitIsOver() {
    GameEventDispatch::DispatchEventToL(
        CLEventDefine::UI_WaitingPanel_MessagesPair,
        ClientLobbyCSharpMessage::Msg_Client2Lobby_RequestCombatResult::s_Info.id, 1, true);
}

// Both lines come back by themselves, so who loses one at the last moment still reads his result.
Routine SendAgainAndAgain(AnyMessage message) {
    constexpr float INTERVAL = 3;
    constexpr int32_t ATTEMPTS = 6, ATTEMPTS_WITHOUT_LINE = 9;
    LobbyNetworkSystem& lobby = LobbyNetworkSystem::Instance();
    for (int32_t attempts = 0, lost = 0; attempts < ATTEMPTS && lost < ATTEMPTS_WITHOUT_LINE;) {
        co_await Seconds(INTERVAL);
        ++(IsAnyLineLost() ? lost : attempts);
        if (lobby.IsSignedIn()) // what a stranger asks is ignored
            lobby.SendMessage(static_cast<Kestlow::ClientLobbyCSharpMessageEnum>(message.Info()->id),
                              message);
    }
    co_await Seconds(INTERVAL);
    NetWorkManager::Instance().QuitBattle();
    TellThatWaitIsOver();
}

// One that runs on under the same name could no longer be stopped, and would end a later battle.
void Start(const char* name, const AnyMessage& message) {
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_LOBBY);
    GameEventDispatch::DispatchEventToL(CLEventDefine::UI_WaitingPanel_MessagesPair, message.Info()->id, 1,
                                        false);
    s_IsRequested = true;
    LobbyNetworkSystem::Instance().GiveSignOfLife(); // a dead line is found out before it is needed
    CoroutineHelper::StopCoroutine(name);
    CoroutineHelper::StartCoroutine(name, SendAgainAndAgain(message));
}

} // namespace

void LobbyMsgSender::SendRequestBattleSettlement() {
    const CombatManager& combat = CombatManager::Instance();
    const Tab_CopyScene* scene = TableManager::GetCopySceneByID(combat.CurBattleCopySceneId(), 0);
    const CombatDataContainer& books = combat.PlayerCombatDataContainer();
    const PlayerCombatData* own = books.GetMainPlayerData();
    ClientLobbyCSharpMessage::Msg_Client2Lobby_RequestBattleSettlement message;
    for (const PlayerCombatData* player : books.PlayerCombatDataList()) {
        const uint32_t time =
            player->IsEliminated() ? player->EliminatedTime() : combat.GetOpenAccmulatorTickTime();
        const int32_t rank = books.GetPlayerRank(player->Guid);
        if (player == own)
            BattleReports::CountOwnResult(rank, time);
        const bool isCoinScene = scene && scene->CopySceneTypeCoinId != -1;
        if (isCoinScene || (scene && own && own->TeamType == player->TeamType))
            message.PlayerCombatInfos.push_back(CombatUtil::FillMessage(*player, time, rank));
    }
    LogUtil::DebugLog("SendRequestBattleSettlement  PlayerCombatInfoCount: {0}",
                      message.PlayerCombatInfos.size());
    Start(SETTLEMENT_ROUTINE, std::move(message));
}

void LobbyMsgSender::SendRequestCombatResult() {
    Start(RESULT_ROUTINE, ClientLobbyCSharpMessage::Msg_Client2Lobby_RequestCombatResult());
}

bool LobbyMsgSender::IsBattleEndRequested() {
    return s_IsRequested;
}

void LobbyMsgSender::StopBattleEndRequests() {
    s_IsRequested = false;
    CoroutineHelper::StopCoroutine(SETTLEMENT_ROUTINE);
    CoroutineHelper::StopCoroutine(RESULT_ROUTINE);
}

void LobbyMsgSender::EndBattleEndRequests() {
    TellThatWaitIsOver();
    StopBattleEndRequests();
}

} // namespace client
