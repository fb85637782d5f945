#pragma once

#include "core/host.h"

#include <cstdint>

namespace client {

// What the player's data ask of the layers above.
class LobbyHost : public Host<LobbyHost> {
public:
    virtual ~LobbyHost() = default;

    virtual void SendRequestUseItem(int32_t /*itemId*/, int32_t /*itemCount*/) {}
    virtual void SetMusicOn(bool /*isOn*/) {} // goes on or pauses
    virtual void SetSoundEffectsOn(bool /*isOn*/) {}
};

} // namespace client
