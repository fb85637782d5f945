#pragma once

#include "app/hosts/client_battle_host.h"
#include "app/hosts/client_host.h"
#include "app/hosts/client_net_host.h"
#include "app/hosts/client_ui_host.h"
#include "app/hosts/client_voice_host.h"
#include "app/platform/linux_platform.h"
#include "engine/assets/bundled_assets.h"
#include "engine/sound/sound_device.h"

#include <optional>

namespace client {

// Whom the layers below ask, while these stand.
struct ClientHosts {
    ClientNetHost Net;
    ClientUIHost UI;
    ClientBattleHost Battle;
};

// All that a program needs around the game's frames. Without a window nothing is drawn.
class RunningClient {
public:
    RunningClient(const ClientOptions& options, Window* window);

private:
    void OpenSound();

    ClientHost m_Host;
    LinuxPlatform m_Platform;
    ClientHosts m_Hosts;
    std::optional<SoundDevice> m_Sound;
    std::optional<ClientVoiceHost> m_Voice;
    BundledAssets m_Assets;
};

} // namespace client
