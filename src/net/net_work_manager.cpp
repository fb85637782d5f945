/*
 * Runs the lobby and the battle connection from the frame and settles between them how a battle is
 * left. Update ticks both, then looks whether the lobby has refused the player, and then reopens a
 * message that he must still answer. QuitBattle marks the quit as unheard until the lobby answers
 * it, and the player leaves on that answer, at once if the lobby can't be reached, or when
 * LeaveUnheard has waited long enough. A result that has arrived stops all of that until the next
 * battle starts.
 */
#include "net/net_work_manager.h"

#include "battle/flow/combat_util.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "engine/scene/coroutine_helper.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/room/room_network_system.h"

namespace client {

namespace {

constexpr const char* LEAVE_ROUTINE = "LeaveBattleUnheard";

LobbyNetworkSystem& Lobby() {
    return LobbyNetworkSystem::Instance();
}
RoomNetworkSystem& Room() {
    return RoomNetworkSystem::Instance();
}

bool IsInSharedBattle() {
    return NetHost::Instance().IsOnBattleScene() && CombatUtil::IsShared();
}

// While it loads.
bool IsOnTheWayToBattle() {
    const NetHost& host = NetHost::Instance();
    return !host.IsOnLobbyScene() && !host.IsOnBattleScene() && Room().IsWanted();
}

} // namespace

void NetWorkManager::Init() {
    m_CurReconnectShowType = NetWorkType::TYPE_LOBBY;
    m_Demand.reset();
    m_IsQuitUnheard = m_HasResult = m_IsPaid = false;
    Lobby().Init();
    Room().Init();
}

void NetWorkManager::Update() {
    Lobby().Tick();
    Room().Tick();
    CheckRefusal();
    // Another box may have replaced the demanded one. It is reopened only when none is shown, so
    // the other question can be answered first.
    if (m_Demand && !NetHost::Instance().IsBoxShown())
        OpenDemand();
}

// There is room for one demand: a later one replaces the former, with its callback.
void NetWorkManager::Insist(NetWorkType about, int32_t text, const MyAction<>& onOK) {
    m_Demand = {about, text, onOK};
    OpenDemand();
}

void NetWorkManager::OpenDemand() {
    // The box holds its own copy of the callback, since the reset destroys the one in m_Demand.
    // The reset comes first because onOK may insist on something new, which a later reset would
    // wipe out.
    NetHost::Instance().OpenOKBox(m_Demand->text, TextId::NOTICE, [this, onOK = m_Demand->onOK] {
        m_Demand.reset();
        onOK();
    });
}

void NetWorkManager::StopInsisting(NetWorkType about) {
    // A demand about the other connection stays, and so does its box.
    if (!m_Demand || m_Demand->about != about)
        return;
    m_Demand.reset();
    NetHost::Instance().CloseBox();
}

bool NetWorkManager::IsResultComing() const {
    return m_HasResult || LobbyMsgSender::IsBattleEndRequested();
}

void NetWorkManager::Release() {
    Lobby().Release();
    Room().Release();
}

void NetWorkManager::OnApplicationPause(bool paused) {
    if (IsInSharedBattle())
        paused ? PauseBattleNetClient() : ResumeBattleNetClient();
}

void NetWorkManager::StartConnectBattleServer(const std::string& ip, int32_t port, uint32_t authKey) {
    // What remains of the former battle must end first: its repeated requests and the leave
    // routine both finish by leading the player out, which would now hit the new battle.
    LobbyMsgSender::StopBattleEndRequests();
    CoroutineHelper::StopCoroutine(LEAVE_ROUTINE);
    m_HasResult = m_IsPaid = false;
    Room().Start(ip, port, authKey);
}

void NetWorkManager::TryCheckRoomInfo() {
    if (m_IsQuitUnheard)
        LobbyMsgSender::SendRequestQuitBattle(); // or he would be led back
    if (GlobalConfig::IsReconnectEnterCombat())
        LobbyMsgSender::SendRequsetRoomInfo();
}

void NetWorkManager::CheckBattle() {
    if (!(IsInSharedBattle() || IsOnTheWayToBattle()) || !Lobby().IsSignedIn())
        return;
    if (m_IsQuitUnheard)
        LobbyMsgSender::SendRequestQuitBattle(); // the answer brings his result
    else
        LobbyMsgSender::SendRequsetRoomInfo();
}

// A lobby that refuses whoever was signed in has begun anew as another version: it knows no battle of the
// former one, nor what that has brought. One on a server of its own may go on.
void NetWorkManager::CheckRefusal() {
    // With the battle's line up and no end requested, the player simply plays on. Once the end is
    // requested he depends on the lobby's answer, so a refusal counts even while that line is up.
    if (!Lobby().IsRefused() || m_HasResult || !(IsInSharedBattle() || IsOnTheWayToBattle()) ||
        (Room().IsConnected() && !LobbyMsgSender::IsBattleEndRequested()))
        return;
    LobbyMsgSender::EndBattleEndRequests();
    PauseBattleNetClient();
    Lobby().GiveUp();
}

void NetWorkManager::OnBattleChecked(bool isRunning) {
    // After his own quit a battle that no longer runs is no news, and the answer to the quit is
    // still to come.
    if (!isRunning && !m_IsQuitUnheard && (IsInSharedBattle() || IsOnTheWayToBattle()))
        Room().OnBattleGone();
}

// Also called when the repeated requests for a battle's end have run out of attempts.
void NetWorkManager::QuitBattle() {
    if (!CombatUtil::IsShared())
        return NetHost::Instance().ChangeToLobbyScene();
    if (m_HasResult)
        return;
    PauseBattleNetClient();
    // Set before the lobby is tried: if it can't be reached now, TryCheckRoomInfo or CheckBattle
    // sends the quit later.
    m_IsQuitUnheard = true;
    if (!Lobby().CanSendMessage())
        return LeaveBattle();
    LobbyMsgSender::SendRequestQuitBattle();
    // A second call thus starts the five seconds anew instead of leaving two routines under one
    // name.
    CoroutineHelper::StopCoroutine(LEAVE_ROUTINE);
    CoroutineHelper::StartCoroutine(LEAVE_ROUTINE, LeaveUnheard());
}

Routine NetWorkManager::LeaveUnheard() {
    constexpr float PATIENCE = 5; // seconds
    co_await Seconds(PATIENCE);
    LeaveBattle();
}

void NetWorkManager::OnQuitBattleResult() {
    m_IsQuitUnheard = false;
    // The scene stays for the result while the leave routine counts on. StayForResult stops it
    // when the result is there.
    if (NetHost::Instance().IsResultDue())
        return QuitBattleServer(); // the lobby tells it next; else he leaves all the same
    CoroutineHelper::StopCoroutine(LEAVE_ROUTINE);
    LeaveBattle();
}

void NetWorkManager::StayForResult() {
    m_HasResult = true;
    NetHost::Instance().CloseBox(); // which may ask whether he leaves
    CoroutineHelper::StopCoroutine(LEAVE_ROUTINE);
}

void NetWorkManager::LeaveBattle() {
    // On the lobby's scene there is nothing to leave, and a late timer must not cut a connection
    // that is being made for the next battle.
    if (NetHost::Instance().IsOnLobbyScene())
        return;
    QuitBattleServer();
    NetHost::Instance().ChangeToLobbyScene();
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
    // Turning to the battle resets both connections' reconnect info, turning to the lobby only the
    // lobby's.
    if (nextType == NetWorkType::TYPE_ROOM)
        Room().ResetReconnectInfo();
    Lobby().ResetReconnectInfo();
}

void NetWorkManager::SendLobbyLuaMessage(int32_t id, const std::string& msg) {
    Lobby().SendMessage(static_cast<Kestlow::ClientLobbyLuaMessageEnum>(id), msg);
}
void NetWorkManager::TellLobbyLuaMessage(int32_t id, const std::string& msg) {
    Lobby().TellMessage(static_cast<Kestlow::ClientLobbyLuaMessageEnum>(id), msg);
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
