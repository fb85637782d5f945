#pragma once

#include "engine/scene/component.h"

namespace client {

// A sound has no nodes, so this is what its instances are made of.
class SoundInstance : public Component {
    CLIENT_COMPONENT(SoundInstance, Component)
public:
    AssetPtr m_Sound;
};

} // namespace client
