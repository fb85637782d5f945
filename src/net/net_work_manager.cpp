#include "net/net_work_manager.h"

#include "battle/flow/combat_manager.h"
#include "config/settings/global_config.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/room/room_network_system.h"

namespace client {

namespace {

LobbyNetworkSystem& Lobby() {
    return LobbyNetworkSystem::Instance();
}
RoomNetworkSystem& Room() {
    return RoomNetworkSystem::Instance();
}

} // namespace

void NetWorkManager::Init() {
    m_CurReconnectShowType = NetWorkType::TYPE_LOBBY;
    Lobby().Init();
    Room().Init();
}

void NetWorkManager::Update() {
    Lobby().Tick();
    Room().Tick();
}

void NetWorkManager::Release() {
    Lobby().Release();
    Room().Release();
}

void NetWorkManager::OnApplicationPause(bool paused) {
    const CombatManager& combat = CombatManager::Instance();
    if (!NetHost::Instance().IsOnBattleScene() || combat.IsLocalBattle() || !combat.IsNeedOnLine())
        return;
    paused ? PauseBattleNetClient() : ResumeBattleNetClient();
}

void NetWorkManager::StartConnectBattleServer(const std::string& ip, int32_t port, uint32_t authKey) {
    LobbyMsgSender::StopBattleEndRequests();
    Room().Start(ip, port, authKey);
}

void NetWorkManager::TryCheckRoomInfo() {
    if (GlobalConfig::IsReconnectEnterCombat())
        LobbyMsgSender::SendRequsetRoomInfo();
}

void NetWorkManager::QuitBattle() {
    if (CombatManager::Instance().IsLocalBattle() || !CombatManager::Instance().IsNeedOnLine())
        return NetHost::Instance().ChangeToLobbyScene();
    PauseBattleNetClient();
    LobbyMsgSender::SendRequestQuitBattle();
}

void NetWorkManager::PauseLobbyNetClient() {
    Lobby().PauseNetClient();
}
void NetWorkManager::PauseBattleNetClient() {
    Room().PauseNetClient();
}
void NetWorkManager::ResumeLobbyNetClient() {
    Lobby().ResumeNetClient();
}
void NetWorkManager::ResumeBattleNetClient() {
    Room().ResumeNetClient();
}
void NetWorkManager::QuitBattleServer() {
    Room().QuitBattleServer();
}
void NetWorkManager::DisconnectLobbyServer() {
    Lobby().Disconnect();
}

void NetWorkManager::ChangeReconnectShowType(NetWorkType nextType) {
    NetHost::Instance().CloseTips();
    m_CurReconnectShowType = nextType;
    if (nextType == NetWorkType::TYPE_ROOM)
        Room().ResetReconnectInfo();
    else
        Lobby().ResetReconnectInfo();
}

void NetWorkManager::SendLobbyLuaMessage(int32_t id, const std::string& msg) {
    Lobby().SendMessage(static_cast<Kestlow::ClientLobbyLuaMessageEnum>(id), msg);
}
void NetWorkManager::SendBattleLuaMessage(int32_t id, const std::string& msg) {
    Room().SendMessage(static_cast<Kestlow::ClientBattleLuaMessageEnum>(id), msg);
}

void NetWorkManager::SetLoginType(LoginType loginType) {
    Lobby().SetLoginType(loginType);
}
int32_t NetWorkManager::GetLoginType() const {
    return static_cast<int32_t>(Lobby().GetLoginType());
}

} // namespace client
