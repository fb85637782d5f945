/*
 * Joins a VoiceService to the room's connection: the service sends its packets through
 * RoomNetworkSystem, and a receiver registered there hands it the incoming ones.
 */
#include "app/hosts/client_voice_host.h"

#include "battle/flow/combat_util.h"
#include "config/running_scene.h"
#include "net/room/room_network_system.h"

namespace client {

static void Send(const std::string& packet, bool isReliable) {
    using Delivery = BattleConnection::Delivery;
    RoomNetworkSystem::Instance().SendVoice(packet,
                                            isReliable ? Delivery::RELIABLE_ORDERED : Delivery::UNORDERED);
}

ClientVoiceHost::ClientVoiceHost(MicMaker openMic)
    : m_Service({[] { return RoomNetworkSystem::Instance().CanSendMessage(); }, &Send, std::move(openMic)}) {
    RoomNetworkSystem::Instance().SetVoiceReceiver(
        [this](std::string_view packet) { m_Service.Receive(packet); });
}

ClientVoiceHost::~ClientVoiceHost() {
    // The receiver holds this, so it must be gone before m_Service is destroyed, right after this
    // body.
    RoomNetworkSystem::Instance().SetVoiceReceiver({});
}

VoiceEngine* ClientVoiceHost::GetVoiceEngine() {
    // Outside a battle scene the service is offered too; just a battle that needs no connection
    // gets null.
    const bool isAlone = RunningScene::Current().IsOnBattleScene() && !CombatUtil::IsNeedOnLine();
    return isAlone ? nullptr : &m_Service;
}

} // namespace client
