#include "net/room/room_reconnect.h"

#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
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
    const bool isShown = NetWorkManager::Instance().IsCurReconnectRoomShowType();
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

void RoomReconnect::ShowConnectTip() {
    NetHost::Instance().ShowTips(TextHelper::GetStrDicByID(TextId::JOINING_BATTLE));
}

} // namespace client
