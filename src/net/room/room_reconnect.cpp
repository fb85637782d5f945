#include "net/room/room_reconnect.h"

#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "event/tell_scripts.h"
#include "net/net_host.h"
#include "net/net_work_manager.h"
#include "net/room/room_network_system.h"

namespace client {

namespace {

void QuitBattle() {
    RoomNetworkSystem::Instance().QuitBattleServer();
    NetHost::Instance().ChangeToLobbyScene();
}

} // namespace

void RoomReconnect::Reset() {
    m_ReconnectCount = 0;
    NetHost::Instance().CloseTips();
}

bool RoomReconnect::UpdateReconnect() {
    if (NetHost::Instance().IsOnLobbyScene())
        return UpdateJoining();
    const NetWorkManager& manager = NetWorkManager::Instance();
    const bool isShown = manager.IsCurReconnectRoomShowType() && !manager.IsResultComing();
    if (m_ReconnectCount >= m_MaxReconnectCount) {
        NetHost::Instance().CloseTips();
        if (isShown)
            NetWorkManager::Instance().Insist(NetWorkType::TYPE_ROOM, TextId::BATTLE_LOST,
                                              MyAction<>::Of<&QuitBattle>());
        return false;
    }
    if (isShown) {
        ++m_ReconnectCount;
        NetHost::Instance().ShowTips(
            TextHelper::GetStrDicByID(TextId::RECONNECTING, m_ReconnectCount, m_MaxReconnectCount));
    }
    return true;
}

// Some networks let nothing through but web pages.
bool RoomReconnect::UpdateJoining() {
    constexpr int32_t ATTEMPTS = 3; // of ten seconds each
    if (++m_ReconnectCount < ATTEMPTS)
        return true;
    GiveUpJoining(TextId::BATTLE_UNREACHABLE);
    return false;
}

void RoomReconnect::GiveUpJoining(int32_t text) {
    NetHost::Instance().CloseTips();
    TellScripts("BattleUnreachable");
    NetHost::Instance().OpenOKBox(text, TextId::NOTICE, {});
}

void RoomReconnect::ShowConnectTip() {
    NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(TextId::JOINING_BATTLE));
}

} // namespace client
