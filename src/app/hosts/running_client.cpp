/*
 * Brings up what surrounds the game's frames: sound and voice unless the client is headless, then
 * the scripts, once all members exist.
 */
#include "app/hosts/running_client.h"

#include "app/client_data.h"

namespace client {

RunningClient::RunningClient(const ClientOptions& options, Window* window)
    : m_Host(options, window), m_Platform(window) {
    if (!options.isHeadless) {
        OpenSound();
        m_Voice.emplace();
    }
    ClientData::PrepareScripts();
}

// Who has no loudspeakers can still play.
void RunningClient::OpenSound() {
    try {
        // A throw leaves m_Sound empty, and the constructor goes on.
        m_Sound.emplace(SoundDevice::Target::SPEAKERS);
    } catch (const std::runtime_error& error) {
        LogUtil::WarningLog(error.what());
    }
}

} // namespace client
